/*
 * Runs the page shown before a battle: it prepares the teams, draws enemies, rewards and heroes,
 * and starts the fight. OnOpened copies the mode and stage from the form data and lets the rules
 * of that mode choose the teams; Refresh then draws from these members. Pressing a hero asks
 * NewRoleManager to change the team, and the resulting events cause the redraw. The battle button
 * passes through the checks for empty teams and substitutes before EnterBattle, which selects the
 * stage and fires the event for the battle. From then on m_IsEnterBattle blocks further input
 * until loading fails or the page is opened again.
 */
#include "game/lobby/menu_ready_battle_form.h"

#include "engine/app/texts.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/dialogs.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/scene_events.h"
#include "game/data/rows/progress.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/menue_ready_mask_component.h"
#include "game/lobby/mode_rules.h"
#include "game/lobby/substitutes.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/monster_utility.h"
#include "game/meta/items/prop_item.h"
#include "game/save/views/pictures.h"
#include "game/sdk/reports.h"
#include "game/ui/number_text.h"

namespace game {

using engine::Text;

// Hard stages with another boss than the normal stage have their own description.
static std::string DescriptionOf(const VOStageInfo& stage)
{
    // Chapter 3, stage 5 gives the key "text_des_stage_3_5_hard". A hard stage without such a text
    // falls back to the description stored in the stage.
    const std::string own = Format("text_des_stage_{0}_{1}_hard", stage.ChapterIndex, stage.StageNumber);
    return stage.IsHardChapter() && The<engine::Texts>().Has(own) ? Text(own) : stage.StageDesc;
}

void OpenMenuReadyBattleForm(int stageId)
{
    The<engine::Forms>().Open(
        UIFormId::MenuReadyBattleForm,
        MenuReadyBattleFormData{BattleModeEnum::CHAPTER, The<ChapterManager>().GetVOStageInfo(stageId)});
}

std::any MenuReadyBattleForm::Sample()
{
    return MenuReadyBattleFormData{BattleModeEnum::CHAPTER, The<ChapterManager>().GetVOStageInfo(1031)};
}

void MenuReadyBattleForm::Bind()
{
    m_Team = &Panel<MenuReadyBattleFormTeamPanel>("TeamPanel");
    // Both panels only report the id of the pressed hero. This form decides what the press means,
    // so the rules about full teams and a starting battle stay in one place.
    m_Team->OnPick = [this](int roleId) { OnTeamRoleItemClick(roleId); };
    m_RoleLib = &Panel<MenuReadyBattleFormRoleLibPanel>("RoleLibPanel");
    m_RoleLib->OnPick = [this](int roleId) { RoleAddToTeam(roleId); };
    BindClick("BottomPanel.BattleBtn", [this] { OnBottomBtnBattleClick(); });
    BindClick("BottomPanel.LastTeamBtn", [this] { ShowTeam(0); });
    BindClick("BottomPanel.NextTeamBtn", [this] { ShowTeam(1); });
    BindClick("ReturnBtn", [this] { OnBottomBtnBackClick(); });

    ShowUntilListEnd("RewardsPanel.more", "RewardsPanel.RewardsList");
    // The handlers of presses do not redraw the page themselves. A changed team becomes visible
    // through these two events.
    OnSuccessOrTip<DBRoleAddTeamEvent>([this](const auto&) { Refresh(); });
    OnSuccessOrTip<DBRoleRemoveTeamEvent>([this](const auto&) { Refresh(); });
    On<SceneConfigLoadFailureEventArgs>([this](const auto&) { m_IsEnterBattle = false; }); // let the player try again
}

void MenuReadyBattleForm::OnOpened()
{
    m_IsEnterBattle = false;
    // Done before the check for data, so the list of heroes is closed even when the form was
    // opened without any.
    OpenRoleLib(false);
    const auto* data = Data<MenuReadyBattleFormData>();
    if (!data) return;
    m_BattleMode = data->BattleMode;
    m_StageInfo = data->StageInfo;
    const ModeRules& rules = GetModeRules(m_BattleMode);
    m_Teams = rules.TeamsOf(m_StageInfo);
    // The mode must supply at least one team, because the first one is taken without a check.
    m_CurTeamIndex = m_Teams[0];

    auto& roles = The<NewRoleManager>();
    // Every team of the battle is prepared, not just the shown one. Ids of heroes who may not join
    // are gathered first and handed over in one call after the loop, so the team is not altered
    // while it is being walked. A position in a team can be null and is skipped.
    for (const int team : m_Teams) {
        std::vector<int> others;
        for (const auto& role : roles.GetCurrentTeamRoleInfoList(team)) {
            if (role && !rules.CanJoin(*role, team)) others.push_back(role->RoleId);
        }
        roles.ResetCurrentTeam(team, others);
        // Moves the heroes to the first positions, because a stage may limit the team to these positions.
        roles.ResetCurrentTeamOrder(team);
    }
    m_BattleRoleLimited = SlotsPerTeam(m_BattleMode, m_StageInfo);
    // A limit of 0 leaves the team as it is. This has to follow the reordering above, which moves
    // the heroes to the first positions, where the limit applies.
    if (m_BattleMode == BattleModeEnum::CHAPTER && m_BattleRoleLimited > 0)
        roles.ResetCurrentTeam(m_CurTeamIndex, m_BattleRoleLimited);
    OpenRoleLib(data->ShowsHeroes);
    m_Lent = m_StageInfo.GetTryRoleInfoList();
    CheckGuide();
    The<MenueReadyMaskComponent>().ShowMask(0, [this] { ShowTip(); });
}

// Shows the card of a new enemy of this stage.
void MenuReadyBattleForm::ShowTip()
{
    // This runs as a callback of the mask, so the page may have been closed or the battle started
    // in the meantime. A MonsterTipId of 0 means that the stage has no card to show.
    if (IsOpen() && !m_IsEnterBattle && m_StageInfo.MonsterTipId != 0)
        The<engine::Forms>().Open(UIFormId::BattleTeachingForm,
                                  BattleTeachingFormData{5, {}, m_StageInfo.MonsterTipId});
}

void MenuReadyBattleForm::OnClosed() { OpenRoleLib(false); }

void MenuReadyBattleForm::Refresh()
{
    // Team events can call this as well as the form itself, so it must cope with a page that has
    // no data.
    if (!Data<MenuReadyBattleFormData>()) return;
    const ModeRules& rules = GetModeRules(m_BattleMode);
    const auto isRecommend = [this](int roleId) { return Contains(m_StageInfo.RecommendRole, roleId); };
    const auto team = The<NewRoleManager>().GetCurrentTeamRoleInfoList(m_CurTeamIndex);
    At("BottomPanel").SetPage("isEmpty", FindEmptyTeam() != m_Teams.end()); // true if any team of the battle is empty
    int power = 0;
    // An empty position counts as 0: heroes with 1200 and 800 and a null between them give 2000.
    for (const auto& role : team) power += role ? role->RoleCE : 0;

    At("TitlePanel.TitleText").SetText(m_StageInfo.StageName);
    // A hero who weakens the teams takes priority: the hint with the hero's name replaces the
    // stage description.
    const auto weak = FindWeakeningHero(m_BattleMode, m_Teams);
    At("TitlePanel.DescText")
        .SetText(weak ? "[color=gold]" + Text("text_defeat_hint_gun", weak->RoleName) + "[/color]"
                      : DescriptionOf(m_StageInfo));
    ShowMonsters();
    FillList("RewardsPanel.RewardsList", m_StageInfo.RewardCommon, [&](Widget& cell, const VOUIItemInfo& reward) {
        auto& item = ViewOf<PropItem>(cell);
        item.SetShowNumber(rules.ShowsRewardNumbers);
        item.Show(reward);
    });
    // The comparison selects page 1 only when the team is below the recommended power. With 5000
    // recommended, 4999 gives page 1 and 5000 gives page 0.
    At("MyTeamTitlePanel.CombatPower").SetPage(power < m_StageInfo.RecommendBattle);
    At("MyTeamTitlePanel.CombatPower.NumText").SetText(UIExtension::GetString(power));
    At("TeamPanel.TipsText").SetVisible(rules.ShowsTeamTips);
    if (m_Teams.size() > 1) {
        const bool isFirst = m_CurTeamIndex == m_Teams[0];
        At("BottomPanel").SetPage("BtnShowCtrl", isFirst ? 2 : 1);
        At("MyTeamTitlePanel").SetPage("TeamTagCtrl", isFirst ? 0 : 1);
    }
    At("MyTeamTitlePanel").SetPage("TeamTitleCtrl", m_Teams.size() > 1);
    const auto others = HeroesWithoutTeam(m_BattleMode, m_StageInfo);
    std::vector<int> disabled;
    // Depends on the shown team, so the disabled heroes are worked out again at each refresh: a
    // hero barred from one team may be allowed in the other.
    for (const VONewRoleInfo& role : others) {
        if (!rules.CanJoin(role, m_CurTeamIndex)) disabled.push_back(role.RoleId);
    }
    m_Team->Show(team, m_Lent, m_BattleRoleLimited, !others.empty(), isRecommend);
    m_RoleLib->Show(others, disabled, isRecommend);
}

void MenuReadyBattleForm::ShowTeam(size_t index)
{
    if (m_IsEnterBattle) return;
    PlayUISound(UISounds::Dismissed);
    // The argument is a position in m_Teams, while the member keeps the id found there. With teams
    // {4, 7}, ShowTeam(1) stores 7. A position past the end makes at() throw.
    m_CurTeamIndex = m_Teams.at(index);
    Refresh();
}

void MenuReadyBattleForm::ShowMonsters()
{
    Widget& panel = At("MonsterPanel");
    // A mode can replace the enemy power by a text; a null key means that the recommended number
    // is shown.
    const char* line = GetModeRules(m_BattleMode).PowerTextKey;
    panel.At("CombatPower.NumText").SetText(line ? Text(line) : UIExtension::GetString(m_StageInfo.RecommendBattle));
    const auto& monsters = m_StageInfo.MonsterInfo;
    // The boss layout needs both a boss stage and a boss among its monsters. If either is missing,
    // the value is 0 and the ordinary list is filled instead.
    const int boss = m_StageInfo.StageType == StageType::Boss ? MonsterUtility::TryGetBoss(monsters) : 0;
    panel.SetPage(boss ? 0 : 1);
    if (boss) {
        const std::string id = std::to_string(boss);
        panel.At("BossInfo.EnemyItem.MonsterItem.icon.icon").SetPicture(Pictures::Monster(boss));
        panel.At("BossInfo.MonsterNameText").SetText(Text("text_name_monster_" + id));
        panel.At("BossInfo.MonsterIntroductionText").SetText(Text("text_des_monster_" + id));
        return;
    }
    FillList("MonsterPanel.MonsterList", monsters, [](Widget& cell, int monster) {
        cell.At("MonsterItem.icon.icon").SetPicture(Pictures::Monster(monster));
        cell.SetPage(MonsterUtility::IsBoss(monster) || MonsterUtility::IsElite(monster));
        // The id is captured by value because the click comes long after this call has filled the
        // cell.
        cell.OnClick([id = std::to_string(monster)] {
            PlayUISound(UISounds::Click);
            Fire(UIFlyTextEventArgs{}); // removes the tip about the previous enemy
            CommonUtility::FlyUIText(Text("text_name_monster_" + id) + "\n" + Text("text_des_monster_" + id));
        });
    });
}

// ---- The team

void MenuReadyBattleForm::OpenRoleLib(bool isOpen)
{
    // This page index is the only record of whether the list is open. The handlers for team
    // members and the return button compare it with 1, so the pages must keep their order.
    Root().SetPage("SelectRoleCtrl", isOpen);
    At("ReturnBtn").IgnoreDoubleTap(); // it closes the list of heroes first, and only then the page
}

void MenuReadyBattleForm::OnTeamRoleItemClick(int roleId)
{
    if (m_IsEnterBattle) return;
    PlayUISound(UISounds::PickHero);
    // A hero is removed only while the list is open. With the list closed, or on a position with
    // id 0, the press opens the list instead.
    if (roleId && Root().PageIndex("SelectRoleCtrl") == 1)
        The<NewRoleManager>().RemoveFromTeam(roleId, m_CurTeamIndex);
    else
        OpenRoleLib(true);
}

void MenuReadyBattleForm::RoleAddToTeam(int roleId)
{
    if (m_IsEnterBattle) return;
    auto& roles = The<NewRoleManager>();
    if (roles.IsTeamFull(m_CurTeamIndex, m_BattleRoleLimited))
        return CommonUtility::FlyUIText(Text("text_chapter_2_prompt_reachlimit"));
    PlayUISound(UISounds::PickHero);
    roles.AddToTeam(roleId, m_CurTeamIndex);
}

// ---- Buttons

void MenuReadyBattleForm::OnBottomBtnBackClick()
{
    // Read once before anything changes, so that the sound and the action agree.
    const bool isLibOpen = Root().PageIndex("SelectRoleCtrl") == 1;
    PlayUISound(isLibOpen ? UISounds::Dismissed : UISounds::CloseTeam);
    if (isLibOpen)
        OpenRoleLib(false);
    else
        CloseForm();
}

std::vector<int>::const_iterator MenuReadyBattleForm::FindEmptyTeam() const
{
    // Gives the first empty team in fighting order, or m_Teams.end() if each has a hero. The
    // iterator is valid only until m_Teams is assigned again.
    return std::find_if(m_Teams.begin(), m_Teams.end(),
                        [](int team) { return The<NewRoleManager>().IsTeamEmpty(team); });
}

void MenuReadyBattleForm::OnBottomBtnBattleClick()
{
    if (m_IsEnterBattle) return;
    // An empty team stops the start completely, whereas possible substitutes below only lead to a
    // question. With two teams the message also names the empty one, and the first is named if
    // both are empty.
    if (const auto empty = FindEmptyTeam(); empty != m_Teams.end()) {
        PlayUISound(UISounds::Dismissed);
        const char* which = empty == m_Teams.begin() ? "text_dailymission_btn_previous" : "text_dailymission_second";
        const std::string why = Text("text_chapter_1_prompt_notenough");
        return CommonUtility::FlyUIText(m_Teams.size() > 1 ? Format("{0}: {1}", Text(which), why) : why);
    }
    if (FindSubstitutes(m_BattleMode, m_StageInfo, m_Teams).empty()) return EnterBattle();

    PlayUISound(UISounds::Dismissed);
    // Confirming opens the list of heroes to improve the team; cancelling goes on to the battle
    // with the team unchanged.
    Confirm({.ConfirmCallBack = [this] { OpenRoleLib(true); },
             .CancelCallback = [this] { EnterBattle(); },
             .Title = Text("text_settings_title_prompt"),
             .Content = Text("text_Notenough_1"),
             .CancelText = Text("text_Notenough_3"),
             .OkText = Text("text_Notenough_2"),
             .BackKeyAnswer = ConfirmTipsFormData::Later,
             .CancelSound = UISounds::Confirmed}); // this button starts the battle
}

void MenuReadyBattleForm::EnterBattle()
{
    // Checked again because the dialog can call this later than the press that opened it.
    if (m_IsEnterBattle) return;
    // The stage must be selected before the events below announce the battle. If the daily mission
    // does not have it, the method leaves before setting the flag, and the page keeps accepting
    // input.
    if (m_BattleMode == BattleModeEnum::CHAPTER)
        The<ChapterManager>().SetCurrentStage(m_StageInfo.StageId);
    else if (!ChooseDailyStage(m_StageInfo.ChapterIndex, m_StageInfo.StageId))
        return Log(engine::Level::Warning, "daily mission {0} has no stage {1}", m_StageInfo.ChapterIndex,
                   m_StageInfo.StageId);
    Fire(EnterBattleReport{m_StageInfo});
    Fire(EnterToBattle{m_BattleMode});
    PlayUISound(UISounds::ToBattle);
    m_IsEnterBattle = true; // ignore further presses until the change of scene closes the page
}

}
