#pragma once
#include "game/battle/control/battle_mode_base.h"

#include <any>

// The phases of a battle. Each mode lists its phases in order. A phase decides when it is complete, and calls the
// mode for everything that differs between modes. This file contains the phases of battles in chapters. Other modes
// use most of them too.
namespace game {

struct FinishPageArranged;

// Returns true only for the first call with this key, also across restarts. For what each player sees once.
bool ClaimFirstTime(const std::string& key);

class BattlePhaseBase : public engine::State<BattleModeBase> {
protected:
    void Continue(); // starts the phase that the mode names as the next one
    std::function<void()> WhileActive(std::function<void()> call); // wraps `call`: it then only runs in this phase
    // Opens a form. Calls `fallback` if the form cannot be opened.
    void OpenOrElse(UIFormId form, std::any data, std::function<void()> fallback);
    void HideRings();                // hides the rings of all heroes; called when the player loses control
    void TurnWinners(bool isPosing); // turns heroes to the camera after a victory
    // The winners run to their positions for the last picture, then pose. The camera follows after `cameraDelay` real
    // seconds. `goal`: where they gather; empty: beside the leader.
    Routine GatherWinners(float cameraDelay, std::optional<Vec3> goal = {});
};

// Loads the heroes and the first enemies behind the loading page.
class BattlePhasePreload : public BattlePhaseBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    std::optional<LoadGate> m_Gate;
    float m_WaitTimer = 0;
};

// Closes the loading page and plays the entrance cutscene, if the battle has one.
class BattlePhaseEntrance : public BattlePhaseBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void CameraFollowMainRole();
    Routine AfterCutscene(bool doesZoom);

    bool m_IsEntranceComplete = false;
};

// Shows the dialogue before the fight.
class BattlePhasePrePlot : public BattlePhaseBase {
public:
    void OnEnter() override { Show(Owner().PrePlot()); }
    void OnUpdate(float elapsed, float realElapsed) override;

protected:
    void Show(const Plot& plot);

private:
    bool m_IsPlotComplete = false;
};

// Shows the dialogue after a part of the battle, when another part follows.
class BattlePhaseNextPlot : public BattlePhasePrePlot {
public:
    void OnEnter() override { Show(Owner().NextPlot()); }
};

// Loads the scene of the next part behind a black page.
class BattlePhasePartChange : public BattlePhaseBase {
public:
    void OnEnter() override;

private:
    Routine LoadNextPart();
};

// Shows instructions for the mode, if the player has not read them yet.
class BattlePhaseTeach : public BattlePhaseBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    bool m_IsTeached = false;
};

// Shows the count-down before the fight.
class BattlePhaseReady : public BattlePhaseBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    bool m_IsReadyComplete = false;
};

// In a player's first battle, waits until the player has moved the leader.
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

// Shows the battlefield once more, then a dialogue if there is one, then the finish form. Implemented in
// battle_phase_finish.cpp.
class BattlePhaseFinish : public BattlePhaseBase {
public:
    void OnEnter() override;

private:
    Routine ZoomCamera();
    std::vector<Vec3> ShownHeroes() const;
    void ShowHeroes(const FinishPageArranged& page);
    void HideZombiesInFrontOf(Vec3 position);
    void PushZombiesBack(); // moves zombies away from the heroes after a defeat
    void Finish();
    void OpenFinishForm();
};

}
