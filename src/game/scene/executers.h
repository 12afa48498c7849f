#pragma once
#include "engine/motion/animator.h"
#include "engine/world/template.h"
#include "game/scene/scene_triggers.h"

#include <string>
#include <vector>

namespace engine {
template <class Base>
class Registry;
}

// Components that react to a trigger in the scene, such as spawning enemies or playing a sound.
namespace game {

void RegisterExecuters(engine::Registry<engine::Component>& components);

using Objects = std::vector<engine::PathRef<engine::SceneObject>>;
void ShowAll(const Objects& objects, bool isShown); // shows or hides all objects that still exist
// Does nothing if the animator or the clip is missing.
void PlayClip(const engine::PathRef<engine::Animator>& animator, const std::string& clip);

// Switches objects while a hero is inside the trigger. isTriggerActive: their state while a hero is inside; otherwise
// they have the opposite state. `SetState`: member function that switches an object.
template <class T, void (T::*SetState)(bool)>
class SwitchExecuter : public SceneObjectExecuter {
public:
    void Fields(engine::Archive& a) override { a("isTriggerActive", m_IsTriggerActive); }
    void OnStart() override { Set(!m_IsTriggerActive); }
    void OnTriggerEnterExecute() override { Set(m_IsTriggerActive); }
    void OnTriggerExitExecute() override { Set(!m_IsTriggerActive); }

protected:
    void Set(bool isOn)
    {
        for (const auto& item : m_Targets) {
            if (item) (*item.*SetState)(isOn);
        }
    }
    std::vector<engine::PathRef<T>> m_Targets;
    bool m_IsTriggerActive = false;
};

template <class T, void (T::*SetState)(bool)>
class SwitchOneExecuter : public SwitchExecuter<T, SetState> {
public:
    SwitchOneExecuter() { this->m_Targets.resize(1); }
    void Fields(engine::Archive& a) override
    {
        SwitchExecuter<T, SetState>::Fields(a);
        a("target", this->m_Targets[0]);
    }
};
}
