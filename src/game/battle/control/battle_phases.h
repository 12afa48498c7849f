#pragma once
#include "game/battle/control/battle_mode_base.h"

#include <any>

// The way of a battle. A mode names its phases in their order; each knows when it is through and asks its mode for
// what differs. These are those of a chapter, and any mode may take them.
namespace game {

// What is shown once to each player: false from the second question on, also after a restart.
bool IsFirstTime(const std::string& key);

class BattlePhaseBase : public engine::State<BattleModeBase> {
protected:
    void Continue(); // starts the phase that the mode names as the next one
    std::function<void()> WhileActive(std::function<void()> call); // `call`, which does nothing after this phase
    void OpenOrElse(UIFormId form, std::any data, std::function<void()> otherwise); // otherwise: called if it fails
    void HideRings();                // of all heroes, when the player no longer steers
    void TurnWinners(bool isPosing); // after a victory, heroes turn to the camera
};

// Heroes and the first enemies come behind the loading page.
class BattlePhasePreload : public BattlePhaseBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    std::optional<LoadGate> m_Gate;
    float m_WaitTimer = 0;
};

// The page opens on them, or on a film.
class BattlePhaseEntrance : public BattlePhaseBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void CameraFollowMainRole();
    Routine AfterFilm(bool doesZoom);

    bool m_IsEntranceComplete = false;
};

// Somebody has something to say, before the fight …
class BattlePhasePrePlot : public BattlePhaseBase {
public:
    void OnEnter() override { Show(Owner().PrePlot()); }
    void OnUpdate(float elapsed, float realElapsed) override;

protected:
    void Show(const Plot& plot);

private:
    bool m_IsPlotComplete = false;
};

// … or after it, when another part follows.
class BattlePhaseNextPlot : public BattlePhasePrePlot {
public:
    void OnEnter() override { Show(Owner().NextPlot()); }
};

// The next part plays in another place: behind a black page the scenes change.
class BattlePhasePartChange : public BattlePhaseBase {
public:
    void OnEnter() override;

private:
    Routine Travel();
};

// Who has not learnt it yet reads how it goes.
class BattlePhaseTeach : public BattlePhaseBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    bool m_IsTeached = false;
};

// Three, two, one.
class BattlePhaseReady : public BattlePhaseBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    bool m_IsReadyComplete = false;
};

// A player's very first battle waits until he has walked a step.
class BattlePhaseGuide : public BattlePhaseBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    bool m_HasGuide = false;
};

class BattlePhaseBattle : public BattlePhaseBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnLeave(bool isShutdown) override;
};

// Shows the field once more, then a dialogue if there is one, then the finish form. Implemented in
// battle_phase_finish.cpp.
class BattlePhaseFinish : public BattlePhaseBase {
public:
    void OnEnter() override;

private:
    Routine ZoomCamera();
    Routine GatherWinners(); // they run to where the last picture shows each of them whole, then pose for it
    std::vector<engine::SceneObject*> DeadHeroes() const; // empty after a victory
    void KeepDeadHeroes();  // copies their bodies, which vanish soon, for the picture behind the finish form
    void PushZombiesBack(); // away from dead heroes
    void Finish();
    void OpenFinishForm();
};

}
