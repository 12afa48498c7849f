/*
 * Connects the running battle with its forms: it opens them, tells them about poisoning and keeps
 * report values up to date. Init must run first, because it stores the battle's scope, to which
 * the event handlers and the finish form are tied. Merges and revivals arrive as events and share
 * one counter. Where a form that the game waits for fails to open, a fallback lets the game go on.
 */
#include "game/battle/hud/battle_ui_manager.h"

#include "engine/app/forms.h"
#include "engine/app/values.h"
#include "engine/base/clock.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/finish/finish_data.h"
#include "game/battle/finish/finish_rewards.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/role_events.h"
#include "game/core/constants.h"
#include "game/core/form_ids.h"
#include "game/core/scene_events.h"
#include "game/save/views/role_view.h"

namespace game {

using engine::Forms;
namespace Key = Constant::ProcedureData;

void BattleUIManager::Init(Scope& battle)
{
    m_Battle = &battle;
    m_Heads.Init(battle);
    auto& values = The<engine::Values>();
    // Resets what an earlier battle left behind. The revival handler also relies on its value
    // being there, because it reads the old text before it appends to it.
    for (const char* key :
         {Key::SDKReportRoleSwitch, Key::SDKReportAttrGrowth, Key::SDKReportRoleRevive, Key::SDKReportAirDropCount})
        values.Set<std::string>(key, "0");
    battle.On<BattleUIRolePoisoningUpdateRequestEventArgs>([this](const auto& event) {
        // A running sum of changes, not a flag: with two active poisonings, the end of one leaves
        // 1, and the team still counts as poisoned.
        m_GlobalPoisoningState += event.ChangeNumber;
        Fire(BattleUIRolePoisoningResponseEventArgs{IsPoisoned()});
    });
    battle.On<BattleRoleComposeRequestEventArgs>([this](const BattleRoleComposeRequestEventArgs& merge) {
        CountAirDrop();
        // Overwrites the value, so only the latest merge is kept.
        The<engine::Values>().Set(Key::SDKReportAttrGrowth,
                                  Format("{0} 合成等级:{1}", merge.RoleId, merge.ComposeLevelAfter));
    });
    battle.On<engine::EntityShown>([this](const engine::EntityShown& event) {
        const auto* role = engine::FastCast<const RoleBase>(event.Entity.Get());
        // The event also comes for entities that are not roles, and for roles that were not
        // created by a revival.
        if (!role || role->GetRoleData().CreateType != RoleCreateType::Revive) return;
        CountAirDrop();
        auto& values = The<engine::Values>();
        // Appends to the initial "0": after revivals of types 3 and 5 the text is "0,3,5".
        values.Set(Key::SDKReportRoleRevive,
                   Format("{0},{1}", values.Need<std::string>(Key::SDKReportRoleRevive), role->GetRoleData().TypeId));
    });
}

void BattleUIManager::CountAirDrop()
{
    The<engine::Values>().Set(Key::SDKReportAirDropCount, std::to_string(++m_AirDropCount));
}

Loading BattleUIManager::OpenBattleForm(const VOStageInfo& voStageInfo)
{
    return The<Forms>().Open(UIFormId::BattleForm, BattleFormData{voStageInfo});
}

void BattleUIManager::ShowBattleForm(bool isShow)
{
    if (The<Forms>().Find(UIFormId::BattleForm)) The<Forms>().SetVisible(UIFormId::BattleForm, isShow);
}

void BattleUIManager::ShowPlotGroup(Scope& scope, int groupId, std::function<void()> callBack,
                                    std::vector<int> roleIdList)
{
    // Shared by the normal end of the dialogue and by a failed opening. The clock resumes before
    // the callback, so the callback may pause it again.
    const auto played = [callBack = std::move(callBack)] {
        The<engine::Clock>().Resume();
        callBack();
    };
    scope.When(The<Forms>().Open(UIFormId::PlotForm, PlotFormData{std::move(roleIdList), groupId, played}),
               [played](const Loading& opened) {
                   if (opened.IsFailed()) played();
               });
}

void BattleUIManager::OpenFinishForm(std::shared_ptr<FinishedBattle> battle)
{
    // The shared pointer goes along with the result and the stage, so the finished battle lives at
    // least as long as this data.
    const FinishFormData data{battle->Result, battle->Stage, battle};
    m_Battle->When(The<Forms>().Open(UIFormId::FinishForm, data), [](const Loading& opened) {
        if (opened.IsFailed()) Fire(BackToMenu{}); // without this form the player could not leave the battle
    });
}

// The qualifier is needed: without it the name would mean this method, which would call itself
// without end.
void BattleUIManager::OpenBossWarningForm(int type, int monsterId) { game::OpenBossWarningForm(type, monsterId); }

void BattleUIManager::SelectSpeed(float speed)
{
    m_SelectedSpeed = speed;
    The<engine::Clock>().SetSpeed(speed);
}

void BattleUIManager::UpdateLeftEnemyNumber(int enemyNumber) { m_LeftEnemyNumber = enemyNumber; }

}
