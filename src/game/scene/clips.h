#pragma once
#include "engine/base/name.h"
#include "engine/motion/animator.h"
#include "engine/motion/timeline.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

#include <functional>

namespace game {

// Plays the film on its object. Its markers call the operations that OnCall knows.
class TimeLineClipPlay : public engine::Component {
public:
    void PlayBegin();
    void Stop();
    // Once, when it has stopped: at its end, or because somebody stopped it.
    void SetPlayEndCallBack(std::function<void()> call) { m_PlayEnd = std::move(call); }
    void SetDealOther(std::function<void()> call) { m_DealOther = std::move(call); } // at a marker

    void Fields(Archive& a) override { a("timeScale", m_TimeScale); }
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    bool OnCall(engine::Name operation, const engine::CallValues&) override;

private:
    void ClipTimeScaleBegin(); // the whole game goes slower; again: slower still
    void ClipTimeScaleEnd();   // all of it ends
    void PlayComplete();
    void OnKeypadDown(); // developers: P plays it again, once it is over
    virtual void PlayAgain() { PlayBegin(); }

    engine::Timeline* m_PlayableDirector = nullptr;
    float m_TimeScale = 0.8f, m_Slow = 1;
    bool m_IsCanOnClick = true;
    Scope m_Slowed;
    std::function<void()> m_PlayEnd, m_DealOther;
};

class ClipPlay : public TimeLineClipPlay {}; // one that its scene begins

// The boss changes before our eyes.
class ClipPlay_BossChangeState : public TimeLineClipPlay {
public:
    void SetChangeCamera(std::function<void()> call) { m_ChangeCamera = std::move(call); }
    bool OnCall(engine::Name operation, const engine::CallValues&) override;

private:
    void PlayAgain() override;
    std::function<void()> m_ChangeCamera;
};

// One cutscene serves all bosses. Its figure is the one that is named like the boss's AssetName.
class ArtsTimelineBossSkinController : public engine::Component {
public:
    void SetBossEnemyId(int enemyId);
    void SetBossChangeStateEnemyId(int enemyId);

    void Fields(Archive& a) override
    {
        a("m_AnimatorList", m_AnimatorList)("voices", m_Voices)("sizes", m_Sizes)("View", m_View);
    }
    bool OnCall(engine::Name operation, const engine::CallValues&) override; // "Cry": his voice

private:
    // Returns the index of the boss's figure; without one, the last digit of its id.
    size_t SkinOf(int enemyId) const;
    void Cast(int enemyId, std::initializer_list<const char*> tracks);
    std::vector<engine::Tied<engine::Animator>> m_AnimatorList;
    std::vector<int> m_Voices;                // sounds, one for each figure
    std::vector<float> m_Sizes;               // how far away the film is taken; none: 1
    engine::Tied<engine::SceneObject> m_View; // all places from which it is taken and seen
    size_t m_Skin = 0;
};

}
