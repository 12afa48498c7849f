/*
 * Drives the steps between fights in the tower: load the scenes, let the player choose, then load
 * the layer. Each phase starts work in OnEnter or in an update, polls a gate, flag or timer, and
 * calls Continue when it is done. The choice phase pauses the clock and the loading phase resumes
 * it, so the world stands still from the first form until the new layer is ready.
 */
#include "game/battle/control/road_of_trial_phases.h"

#include "engine/app/forms.h"
#include "engine/base/clock.h"
#include "game/battle/control/battle_mode_road_of_trial.h"
#include "game/core/form_ids.h"
#include "game/core/input_manager.h"
#include "game/lobby/lobby_forms.h"
#include "game/meta/activities/trial_land_choice_forms.h"
#include "game/meta/activities/trial_land_manager.h"

namespace game {

using engine::Clock;

BattleModeRoadOfTrial& BattlePhaseRoadOfTrialBase::Mode() const
{
    // The cast is to a reference, so using these phases with another battle mode throws instead of
    // returning null.
    return dynamic_cast<BattleModeRoadOfTrial&>(Owner());
}

void BattlePhaseRoadOfTrialDataPreload::OnEnter()
{
    m_Gate.emplace("the tower");
    Mode().LoadScenes(*m_Gate);
}

void BattlePhaseRoadOfTrialDataPreload::OnUpdate(float, float)
{
    if (m_Gate->IsOpen()) Continue();
}

// ---- Choice of a talent and of the enemies. If the forms cannot open: no talent, and the first group of enemies.

void BattlePhaseRoadOfTrialBattleChance::OnEnter()
{
    m_IsOpen = m_MonsterSelectComplete = false;
    // Only a cleared layer earns a rest of 2.5 s; otherwise the forms open in the first update.
    m_PauseSeconds = Mode().IsCleared() ? 2.5f : 0;
}

void BattlePhaseRoadOfTrialBattleChance::OnUpdate(float elapsed, float)
{
    if (m_MonsterSelectComplete || Owner().IsBattleFinish()) return Continue();
    m_PauseSeconds -= elapsed;
    if (m_IsOpen || m_PauseSeconds > 0) return;
    // The team may have been lost during the rest, so defeat is checked right before the forms
    // open and the clock stops.
    Owner().CheckDefeat();
    if (Owner().IsBattleFinish()) return Continue();
    // Set before anything opens, so that later updates do not open the forms again.
    m_IsOpen = true;
    The<InputManager>().DisableInput();
    Mode().OpenLayer();
    The<Clock>().Pause();
    SelectTalent();
}

void BattlePhaseRoadOfTrialBattleChance::SelectTalent()
{
    // Serves as both the form's result and the fallback, so the enemy choice follows even when no
    // talent can be offered.
    const std::function<void()> onDone = WhileActive([this] { SelectMonster(); });
    Mode().HasTalents() ? OpenOrElse(UIFormId::TrialLandBuffSelectForm, onDone, onDone) : onDone();
}

void BattlePhaseRoadOfTrialBattleChance::SelectMonster()
{
    const TrialLandMonsterSelectForm::Callback choose = [this](const VOTrialLandMonsterSelectInfo& group) {
        Mode().ChooseGroup(group);
        m_MonsterSelectComplete = true;
    };
    // The fallback looks up the first group only if the form cannot open, and then takes the same
    // path as a real choice.
    OpenOrElse(UIFormId::TrialLandMonsterSelectForm, choose,
               [choose] { choose(The<TrialLandManager>().GetVOTrialLandMonsterSelelctInfo().at(0)); });
}

// ---- Loading a layer

void BattlePhaseRoadOfTrialReady::OnEnter()
{
    // An empty gate makes OnUpdate wait until the clouds have closed and loading has begun.
    m_Gate.reset();
    m_IsLoadEnemyComplete = false;
    m_WaitTime = 0.5f;
    const auto onCovered = WhileActive([this] {
        m_Gate.emplace("a layer of the tower");
        Mode().EnterLayer(*m_Gate);
    });
    // Without the cloud form nothing would report that the screen is covered, so loading starts
    // directly.
    if (The<engine::Forms>().Find(UIFormId::CloudAnimForm))
        Fire(UICloudAnimEventArgs{UICloudAnimEventArgs::Close, onCovered});
    else
        onCovered();
}

void BattlePhaseRoadOfTrialReady::OnUpdate(float, float realElapsed)
{
    if (!m_Gate || !m_Gate->IsOpen()) return;
    // The exchange returns the old value, so this block runs once per layer, in the first update
    // with an open gate.
    if (!std::exchange(m_IsLoadEnemyComplete, true)) {
        Mode().LayerLoaded();
        The<Clock>().Resume();
    }
    // Counts only after loading, in real time, and gives the new layer half a second behind the
    // clouds.
    m_WaitTime -= realElapsed;
    if (m_WaitTime <= 0) Continue();
}

void BattlePhaseRoadOfTrialReady::OnLeave(bool isShutdown)
{
    // Parts the clouds that OnEnter closed, except during a shutdown.
    if (!isShutdown) Fire(UICloudAnimEventArgs{UICloudAnimEventArgs::Open, {}});
}

}
