#pragma once
#include "engine/base/name.h"
#include "engine/motion/animator.h"
#include "engine/motion/timeline.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

#include <functional>

namespace game {

// Plays the cutscene on its object. Markers in the cutscene call the operations that OnCall handles.
class TimeLineClipPlay : public engine::Component {
public:
    void PlayBegin();
    void Stop();
    // Sets a function that is called once when the cutscene ends or is stopped.
    void SetPlayEndCallBack(std::function<void()> call) { m_PlayEnd = std::move(call); }
    void SetDealOther(std::function<void()> call) { m_DealOther = std::move(call); } // called by marker "DealOther"

    void Fields(Archive& a) override { a("timeScale", m_TimeScale); }
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    bool OnCall(engine::Name operation, const engine::CallValues&) override;

private:
    void ClipTimeScaleBegin(); // slows the game down; each further call slows it down more
    void ClipTimeScaleEnd();   // ends all slow motion
    void PlayComplete();
    void OnKeypadDown(); // for developers: key P repeats the cutscene after its end
    virtual void PlayAgain() { PlayBegin(); }

    engine::Timeline* m_PlayableDirector = nullptr;
    float m_TimeScale = 0.8f, m_SpeedFactor = 1;
    bool m_IsCanOnClick = true;
    Scope m_SlowMotion;
    std::function<void()> m_PlayEnd, m_DealOther;
};

class ClipPlay : public TimeLineClipPlay {}; // a cutscene started by its scene

// The cutscene in which a boss changes to its second state.
class ClipPlay_BossChangeState : public TimeLineClipPlay {
public:
    void SetChangeCamera(std::function<void()> call) { m_ChangeCamera = std::move(call); }
    bool OnCall(engine::Name operation, const engine::CallValues&) override;

private:
    void PlayAgain() override;
    std::function<void()> m_ChangeCamera;
};

// A cutscene used for all bosses. It contains a figure for each boss, named like the boss's AssetName.
class ArtsTimelineBossSkinController : public engine::Component {
public:
    void SetBossEnemyId(int enemyId);
    void SetBossChangeStateEnemyId(int enemyId);

    void Fields(Archive& a) override
    {
        a("m_AnimatorList", m_AnimatorList)("voices", m_Voices)("sizes", m_Sizes)("View", m_View);
    }
    // The operation "Cry" plays the boss's voice.
    bool OnCall(engine::Name operation, const engine::CallValues&) override;

private:
    // Returns the index of the figure named like the boss's model; not found: the last digit of `enemyId`.
    size_t FigureIndex(int enemyId) const;
    void ShowFigure(int enemyId, std::initializer_list<const char*> tracks);
    std::vector<engine::PathRef<engine::Animator>> m_AnimatorList;
    std::vector<int> m_Voices;  // sound ids, one per figure
    std::vector<float> m_Sizes; // scale of the camera's distance, one value per figure; empty: 1 for all figures
    engine::PathRef<engine::SceneObject> m_View; // parent of all camera positions and targets
    size_t m_Figure = 0;
};

}
