#pragma once
#include "engine/motion/particles.h"
#include "game/core/engine_names.h"

#include <vector>

namespace engine {
class Renderer;
}

namespace game {

// On the camera of a battle: what stands between it and the leader turns to glass, and back when the view is free.
// It knows what lies on the layer "TransparentObj".
class OcclusionTransparent : public engine::Component {
public:
    void Fields(Archive& a) override { a("fadeInTime", m_FadeInTime); }
    void OnFrame(float elapsed) override;
    engine::SceneObject* TargetObject() const { return m_TargetObject.Get(); }

private:
    struct FadeParam {
        Ref<engine::Renderer> Who;
        Ref<engine::ParticleSystem> InitialPS; // its smoke or sparks, which stop meanwhile
        bool isTransparent = false;            // it blocks the view
        bool wasTransparent = false;           // in the previous frame
        float currentFadeTime = 0;             // since it last changed between the two
    };
    void FindBlockers();
    void Add(engine::SceneObject& blocker);
    bool Fade(FadeParam& one, float elapsed) const; // false: it is whole again

    Ref<engine::SceneObject> m_TargetObject;
    std::vector<FadeParam> m_Faded;
    float m_FadeInTime = 1; // seconds until it is glass
};

}
