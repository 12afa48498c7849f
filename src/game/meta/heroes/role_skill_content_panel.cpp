/*
 * Shows one selected skill of a hero, with its upgrade, reset and chips. Show stores the role and
 * Open the index of the skill; both end in Refresh, which rebuilds the page from these two. The
 * buttons call the role and chip managers with the ids and don't change the stored role
 * themselves, so new levels appear only when Show passes a new role. A skill has two levels here:
 * SkillLevel, which upgrades raise, and the level of DRRoleSkill, which also includes relics.
 */
#include "game/meta/heroes/role_skill_content_panel.h"

#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/lobby/go_to.h"
#include "game/meta/heroes/chip_system_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/heroes/skill_button.h"
#include "game/meta/items/cost_cell.h"
#include "game/meta/items/item_manager.h"
#include "game/save/views/pictures.h"

#include <algorithm>

namespace game {

using engine::Text;

namespace {

// Returns the table row of the skill's next level. null: the skill has its highest level.
const DRNewRoleSkill* NextOf(const VONewRoleSkillInfo& skill)
{
    // Goes by the skill's own level, without relics, because that is the level an upgrade raises.
    // The check keeps the lookup inside the table.
    return skill.SkillLevel < GetRoleSkillLevelMax(skill.SkillId)
               ? GetDRRoleSkillNew(skill.SkillId, skill.SkillLevel + 1)
               : nullptr;
}

// True if relics already raise the skill to its highest level: another level would change nothing.
bool IsMaxedByRelics(const VONewRoleSkillInfo& skill)
{
    // Example with a highest level of 10: own level 8 plus 2 from relics gives a row of level 10,
    // while NextOf still finds level 9, so the result is true. At own level 10 NextOf is null and
    // the result is false.
    return NextOf(skill) && skill.DRRoleSkill->SkillLevel == GetRoleSkillLevelMax(skill.SkillId);
}

// Returns the skill's description. Values that the next level changes are followed by the new value.
std::string Describe(const VONewRoleSkillInfo& skill)
{
    if (!skill.IsUnlock || !NextOf(skill)) return skill.SkillDesc;
    // Must come before the lookup below: with 8 own levels and 2 from relics out of 10, it would
    // ask for level 11.
    if (IsMaxedByRelics(skill))
        return skill.SkillDesc + "\n[color=gold]" + Text("text_Skillupgrade_lifted") + "[/color]";
    // The next level is the current level plus the levels that relics add, plus one.
    const DRNewRoleSkill* next =
        GetDRRoleSkillNew(skill.SkillId, skill.SkillLevel + 1 + std::max(skill.OtherLevel, 0));
    std::vector<engine::FormatValue> values;
    std::vector<std::string> texts;
    for (size_t i = 0; i < next->SkillBuffValue.size(); ++i) {
        // Both rows list their values in the same order. The current row needs at least as many as
        // the next one, otherwise at() throws. Values "10" and "12" become a blue 10 followed by a
        // green (12).
        const std::string &now = skill.DRRoleSkill->SkillBuffValue.at(i), &then = next->SkillBuffValue[i];
        texts.push_back(now == then ? Format("[color=blue]{0}[/color]", now)
                                    : Format("[color=blue]{0}[/color] [color=green]({1})[/color]", now, then));
    }
    values.assign(texts.begin(), texts.end());
    // The text ending in _0 is the general description; ShowSteps uses the same key with a level
    // instead.
    return engine::TextWithValues(Format("text_des_skill_{0}_0", skill.SkillId), values);
}

}

void RoleSkillContentPanel::Bind()
{
    BindClick("ChipBtn", [this] { ShowPage(Chips); });
    BindClick("ReSetBtn", [this] { ShowPage(ReSet); });
    BindClick("SkillReSetPanel.CloseBtn", [this] { ShowPage(Skill); });
    BindClick("SkillReSetPanel.ReSetBtn", [this] {
        The<NewRoleManager>().RoleSkillReSet(m_Role.RoleId, SkillId());
        // Returns to the skill whatever came of the reset.
        ShowPage(Skill);
    });
    BindClick("Btn_Upgrade.Btn_GoTo", UISounds::Skill,
              [] { GoTo(Jump::Relics, {UIFormId::RoleEquipCultivateForm}); });
    RepeatWhilePressed("Btn_Upgrade.Btn_Upgrade", [this] {
        const bool isDone = The<NewRoleManager>().RoleSkillLevelUp(m_Role.RoleId, SkillId());
        PlayUISound(isDone ? UISounds::Skill : UISounds::Refused);
        if (isDone) At("skillDescribe.Effect").PlayEffect();
        // The result tells whether the held button may go on. Asking for the next level here ends
        // the repetition before a refusal, so the refusal sound doesn't follow the last possible
        // upgrade.
        return isDone && The<NewRoleManager>().IsCanRoleSkillUp(m_Role.RoleId, SkillId());
    });
}

void RoleSkillContentPanel::ShowPage(Page page)
{
    // Code that must change the page silently, such as Open and Show, calls SetPage itself.
    PlayUISound(page == Skill ? UISounds::BackToHero : UISounds::Skill);
    Root().SetPage("FunctionShowCtrl", page);
}

bool RoleSkillContentPanel::GoBack()
{
    if (Root().PageIndex("FunctionShowCtrl") == Skill) return false;
    ShowPage(Skill);
    return true;
}

void RoleSkillContentPanel::Open(int index)
{
    // The index must exist in the current skill list, because Refresh reads it with at().
    m_SkillIndex = index;
    Root().SetPage("FunctionShowCtrl", Skill);
    Refresh();
}

void RoleSkillContentPanel::Show(const VONewRoleInfo& role, bool isOwned)
{
    // Compared before m_Role is replaced. For the same hero, the selected skill, the page and a
    // held upgrade button stay as they are, so the repetition survives the update after each
    // level.
    if (role.RoleId != m_Role.RoleId) {
        StopRepeating(); // the player may still hold the upgrade button for the previous hero
        // The old index could lie beyond the end of the new hero's skill list.
        m_SkillIndex = 0;
        Root().SetPage("FunctionShowCtrl", Skill);
    }
    m_Role = role;
    m_IsOwned = isOwned;
    Refresh();
}

void RoleSkillContentPanel::Refresh()
{
    // Before the first Show there is no skill to select, and at() below would throw.
    if (m_Role.SkillInfoList.empty()) return;
    FillList("skills", m_Role.SkillInfoList, [this](Widget& cell, const VONewRoleSkillInfo& skill, int index) {
        cell.SetName("skillBtn_" + std::to_string(index));
        cell.SetPage("select", index == m_SkillIndex);
        auto& button = ViewOf<SkillButton>(cell);
        button.OnPick = [this, index] {
            PlayUISound(UISounds::Skill);
            Open(index);
        };
        button.Show(skill);
    });
    const VONewRoleSkillInfo& skill = m_Role.SkillInfoList.at(size_t(m_SkillIndex));
    At("skillDescribe.currentSelect").SetPicture(skill.SkillIcon);
    At("skillDescribe.skillName").SetText(skill.SkillName);
    At("skillDescribe.skillLevel").SetText("LV." + SkillLevelText(skill));
    At("skillDescribe.skillContent").SetText(Describe(skill));
    ShowSteps(skill);
    ShowUpgrade(skill);
    ShowChips(skill);
}

void RoleSkillContentPanel::ShowSteps(const VONewRoleSkillInfo& skill)
{
    const auto all = GetDRRoleSkills(skill.SkillId);
    std::vector<const DRNewRoleSkill*> steps(all.begin(), all.end());
    // Removes pointers from a local list only; the table rows stay untouched.
    std::erase_if(steps, [](const DRNewRoleSkill* row) { return !row->IsUnlockSpecialAttr; });
    FillList("skillDescribe.skillLevelContent", steps, [&](Widget& cell, const DRNewRoleSkill* row) {
        const auto& numbers = row->SkillBuffValue;
        // Compares the skill's own level, so levels that come from relics don't mark a step as
        // reached.
        cell.SetPage("current", skill.SkillLevel >= row->SkillLevel);
        cell.At("skillLevel").SetText(Format("LV.{0}", row->SkillLevel));
        cell.At("levelContent")
            .SetText(engine::TextWithValues(Format("text_des_skill_{0}_{1}", skill.SkillId, row->SkillLevel),
                                            std::vector<engine::FormatValue>(numbers.begin(), numbers.end())));
    });
}

void RoleSkillContentPanel::ShowUpgrade(const VONewRoleSkillInfo& skill)
{
    const DRNewRoleSkill* next = NextOf(skill);
    // Next can be null at the highest level, so it is tested first. If the next level asks for 3
    // relics and the hero has 2, the page shows the relic hint instead of the upgrade.
    const bool needsRelics = next && GetRoleRelicNum(m_Role.RoleId) < next->Upgradetounlock;
    Root().SetPage("UnlockCtrl", m_IsOwned && skill.IsUnlock);
    // The order matters: the highest level wins over missing relics. The enum values are the page
    // indexes of UpGradeCtrl.
    Root().SetPage("UpGradeCtrl", !next ? Highest : needsRelics ? NeedsRelics : Possible);
    At("UnlockTipsText").SetText(Text("text_role_skill_learnt", m_Role.RoleName, skill.SkillUnlock));
    At("UnlockTipsText").SetVisible(skill.SkillUnlock > 1); // otherwise the hero has the skill from the start
    At("ReSetBtn").SetVisible(m_IsOwned && skill.SkillLevel > 1);
    if (needsRelics)
        At("Btn_Upgrade.WarnningText").SetText(Text("text_Skillupgrade_wearrelic", next->Upgradetounlock));
    if (next) {
        auto& cost = ViewOf<CostCell>(At("Btn_Upgrade.cost"));
        cost.CloseForm = {UIFormId::RoleEquipCultivateForm};
        // The price stands in the row of the level to be reached, not in that of the current
        // level.
        cost.Show({next->UpgradeConsumption.at(1), next->UpgradeConsumption.at(2)}, 1);
        At("Btn_Upgrade.Btn_Upgrade")
            .SetPage("CtrlEnable", The<NewRoleManager>().IsCanRoleSkillUp(m_Role.RoleId, skill.SkillId));
    }
    // The rest belongs to the reset page, whose button is hidden for heroes that the player
    // doesn't own.
    if (!m_IsOwned) return;
    At("SkillReSetPanel.NumText")
        .SetText("×" + std::to_string(The<NewRoleManager>().GetSkillRefund(m_Role.RoleId, skill.SkillId)));
    At("SkillReSetPanel.ReSetBtn.CostNum.num").SetText(std::to_string(GameConfig().SkillReSetCost));
}

// ---- Chips

void RoleSkillContentPanel::ShowChips(const VONewRoleSkillInfo& skill)
{
    const auto chips = The<ChipSystemManager>().GetSkillDrChipData(skill.SkillId);
    At("ChipBtn").SetVisible(!chips.empty());
    // Shared by two lists below. It returns whether the chip is equipped, so that the second list
    // can decide about the effect.
    const auto showIcon = [&](Widget& cell, const DRSkillChipLib* chip) {
        const DBChipInfo* owned = The<ChipSystemManager>().GetChip(chip->Id);
        // A chip opens with the skill's own level: one with UnlockLevel 5 stays locked at skill
        // level 4, even if relics lift the skill to 5.
        const bool isOpen = m_IsOwned && skill.IsUnlock && skill.SkillLevel >= chip->UnlockLevel;
        const bool isEquipped = owned && owned->IsEquipment;
        enum { Locked, Open, Equipped };
        // Equipped is tested first, so a chip that is worn shows as such whatever isOpen says.
        cell.SetPage("state", isEquipped ? Equipped : isOpen ? Open : Locked);
        cell.At("ChipIcon").SetPicture(Pictures::Chip(chip->ChipIcon));
        cell.At("UnLockLevel").SetText(Format("LV.{0}", chip->UnlockLevel));
        // Also marks open chips that the player still has to buy.
        cell.At("redTag.effect").SetVisible(isOpen && !isEquipped);
        return isEquipped;
    };
    FillList("ChipList", chips, [&](Widget& cell, const DRSkillChipLib* chip) {
        showIcon(cell, chip);
        cell.OnClick([this] { ShowPage(Chips); });
    });
    At("SkillChipPanel.TitleText").SetText(skill.SkillName);
    ViewOf<SkillButton>(At("SkillChipPanel.SkillIcon")).Show(skill);
    FillList("SkillChipPanel.ChipItemList", chips, [&](Widget& cell, const DRSkillChipLib* chip) {
        // showIcon stands first so that it runs for each chip; the other way round, the icons of
        // other chips would stay unset. Clearing m_NewChip keeps the next refresh from playing the
        // effect again.
        if (showIcon(cell, chip) && chip->Id == m_NewChip) {
            m_NewChip = 0;
            cell.At("Effect").PlayEffect();
        }
    });
    FillList("SkillChipPanel.ChipList", chips,
             [&](Widget& cell, const DRSkillChipLib* chip) { ShowChip(cell, skill, *chip); });
}

void RoleSkillContentPanel::ShowChip(Widget& cell, const VONewRoleSkillInfo& skill, const DRSkillChipLib& chip)
{
    enum ChipAction { Equip, Remove, Buy, Nothing };
    const DBChipInfo* owned = The<ChipSystemManager>().GetChip(chip.Id);
    const bool isOpen = m_IsOwned && skill.IsUnlock && skill.SkillLevel >= chip.UnlockLevel;
    // Read from left to right: a locked chip allows nothing, a chip without a record must be
    // bought, and an owned chip switches between worn and not worn. The values are also the pages
    // of the button.
    const ChipAction action = !isOpen ? Nothing : !owned ? Buy : owned->IsEquipment ? Remove : Equip;
    const std::string id = std::to_string(chip.Id);
    // Unless the type says to show the number as it is, the table holds tenths: 25 is shown as
    // 2.5.
    const float value = chip.CalculationType == chip.ShownAsItIs ? chip.Chipvalue : chip.Chipvalue * 0.1f;
    cell.At("ChipIcon").SetPicture(Pictures::Chip(chip.ChipIcon));
    // Without a text key in the table, the key is built from the id: chip 12 gives
    // text_Chiptitle_12. The description works the same way.
    cell.At("ItemName").SetText(Text(chip.Name.empty() ? "text_Chiptitle_" + id : chip.Name));
    cell.At("ChipDis").SetText(Text(chip.Describe.empty() ? "text_Chipdescription_" + id : chip.Describe, value));
    Widget& button = cell.At("ItemBtn");
    button.SetPage("does", action);
    button.At("Text").SetText(action == Nothing
                                  ? Text("text_chip_unlock", chip.UnlockLevel, Text("text_chip_unlock_skill"))
                              : action == Buy    ? std::to_string(chip.UnlockDiamonds)
                              : action == Remove ? Text("text_chip_remove")
                                                 : Text("text_chip_wear"));
    const std::string why = Text("text_chip_locked", skill.SkillName, chip.UnlockLevel);
    // The action and ids are copied, because skill and chip are references that may end before the
    // click. The click does what the button showed when it was last filled.
    button.OnClick([this, &button, action, why, role = m_Role.RoleId, skill = skill.SkillId, chip = chip.Id] {
        // After each step the button takes on the next action, so a double tap could buy a chip
        // and equip it at once.
        button.IgnoreDoubleTap(); // buy, then equip, then remove
        PlayUISound(action == Nothing ? UISounds::Refused : UISounds::Skill);
        if (action == Nothing) CommonUtility::FlyUIText(why);
        auto& chips = The<ChipSystemManager>();
        if (action == Buy) chips.BuyChip(role, skill, chip);
        if (action == Equip) {
            // Set before EquipChip, so that a refresh during that call already finds the id and
            // plays the effect.
            m_NewChip = chip;
            chips.EquipChip(role, skill, chip);
        }
        if (action == Remove) chips.UninstallChip(role, skill, chip);
    });
}

}
