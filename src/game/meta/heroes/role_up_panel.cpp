/*
 * Offers the next growth step of a hero or of the hero's weapon: a level, a breakthrough or a star
 * phase. The selected tab and NextGrowthKind pick an entry of UpgradeActions, whose Check and Run
 * are methods of NewRoleManager. Refresh uses Check to draw the button and costs; Upgrade uses it
 * to decide on the sound, on repeating and on the confirmation dialog. Show must pass a role
 * first, since a RoleId of 0 means that there is nothing to display.
 */
#include "game/meta/heroes/role_up_panel.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/form_ids.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "game/data/tables.h"
#include "game/meta/heroes/growth_popups.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/cost_cell.h"
#include "game/sdk/reports.h"

namespace game {

constexpr UISoundId BreakthroughSound = 30205;
constexpr UISoundId LevelUpSound = 50106;
constexpr UISoundId WeaponBreakthroughSound = 50107;
constexpr UISoundId StarUpSound = 50109;

using engine::Text;

namespace {

// The values are the first index of UpgradeActions, so both must keep the same order.
enum GrowthKind { LevelUp, BreakThrough, StarUp };
// The values must match the order of the tabs passed to BindTabs.
enum GrowthTab { LevelTab, StarTab };
// One way to grow. Check reports whether it is possible and writes a message; Run returns nothing,
// so callers learn about success only through Check.
struct UpgradeAction {
    RoleTryUpResultEnum (NewRoleManager::*Check)(int, std::string&) const;
    void (NewRoleManager::*Run)(int);
    const char* Text;
    int Sound;
};
using M = NewRoleManager;
// The second index is 0 for heroes, 1 for weapons.
constexpr UpgradeAction UpgradeActions[][2] = {
    {{&M::IsCanRoleLevelUp, &M::RoleLevelUpOnce, "text_role_1_btn_levelup", LevelUpSound},
     {&M::IsCanWeaponLevelUp, &M::WeaponLevelUp, "text_role_1_btn_levelup", LevelUpSound}},
    {{&M::IsCanRoleBreakThrough, &M::RoleBreakThrough, "text_role_1_btn_breakthrough", BreakthroughSound},
     {&M::IsCanWeaponBreakThrough, &M::WeaponBreakThrough, "text_role_1_btn_breakthrough", WeaponBreakthroughSound}},
    {{&M::IsCanRoleStarUp, &M::RoleStarUpOnce, "text_role_1_btn_risestar", StarUpSound},
     {&M::IsCanWeaponStarUp, &M::WeaponStarUp, "text_role_1_btn_risestar", StarUpSound}}};
constexpr UISoundId LevelTabSound = 50105;
constexpr UISoundId StarTabSound = 50108;
constexpr UISoundId StarCompletedSound = 50110;

GrowthKind NextGrowthKind(int roleId, bool isWeapon, bool isStar)
{
    const auto& roles = The<NewRoleManager>();
    // Stars don't depend on a pending breakthrough, so the star tab skips that question.
    if (isStar) return StarUp;
    return (isWeapon ? roles.IsWeaponNeedBreakThrough(roleId) : roles.IsRoleNeedBreakThrough(roleId)) ? BreakThrough
                                                                                                      : LevelUp;
}

struct StarPhase {
    int Now, Max;
    // True if the next phase completes the star: with Max 5, that is at Now 4.
    bool IsLast() const { return Now + 1 >= Max; }
};
StarPhase PhaseOf(const VONewRoleInfo& role, bool isWeapon)
{
    const auto& config = GameConfig();
    return isWeapon ? StarPhase{role.WeaponInfo.WeaponStarPhase, config.WEAPON_MAX_STAR_PHASE}
                    : StarPhase{role.RoleStarPhase, config.ROLE_MAX_STAR_PHASE};
}

}

void RoleUpPanel::Bind()
{
    BindTabs("tabs", {{"upLevel", LevelTabSound}, {"upStar", StarTabSound}}, [this](int tab) {
        // The tab can be selected before Show has passed a hero; then there is nothing to report
        // or draw.
        if (m_Role.RoleId == 0) return;
        if (tab == StarTab)
            Fire(ClickReport{CommonUtility::GetRoleId2Index(m_Role.RoleId, m_IsWeapon ? 42 : 21, m_IsWeapon ? 4 : 1),
                             (m_IsWeapon ? "角色武器升星" : "角色升星") + std::to_string(m_Role.RoleId), 1});
        Refresh();
    });
    RepeatWhilePressed("upBtn", [this] { return Upgrade(); });
}

void RoleUpPanel::Show(const VONewRoleInfo& role, bool isWeapon)
{
    // Worked out before m_Role is replaced. It is also true while no tab is selected, so the first
    // call selects one. For the same hero the tab and a held button are kept, which lets the
    // repetition go on after each upgrade.
    const bool isOther = role.RoleId != m_Role.RoleId || SelectedTab("tabs") < 0;
    m_Role = role;
    m_IsWeapon = isWeapon;
    if (!isOther) return Refresh();
    StopRepeating(); // the player may still hold the upgrade button for the previous hero
    // No Refresh here, because the tab callback from Bind does it.
    SelectTab("tabs", LevelTab);
}

void RoleUpPanel::ShowStars() { SelectTab("tabs", StarTab); }

void RoleUpPanel::Refresh()
{
    if (m_Role.RoleId == 0 || SelectedTab("tabs") < 0) return;
    const bool isStar = SelectedTab("tabs") == StarTab;
    // Looks up the kind on each refresh, since a level-up can lead to a level that needs a
    // breakthrough. The bool serves as index: 0 for the hero, 1 for the weapon.
    const UpgradeAction& action = UpgradeActions[NextGrowthKind(m_Role.RoleId, m_IsWeapon, isStar)][m_IsWeapon];
    std::string message;
    const auto result = (The<NewRoleManager>().*action.Check)(m_Role.RoleId, message);
    using enum RoleTryUpResultEnum;
    // Missing items don't count as stuck: the costs stay visible, so the player sees what to
    // collect. With other failures the costs are removed and the message is set.
    const bool isStuck = result != Success && result != PropInsufficient;
    const StarPhase phase = PhaseOf(m_Role, m_IsWeapon);
    Widget& button = At("upBtn");
    button.SetPage("CtrlEnable", result == Success);
    button.SetPage("CtrlMode", isStar && !isStuck);
    // Until the last phase the button speaks of a phase, and only then of a star.
    button.At("btnContent").SetText(Text(isStar && !phase.IsLast() ? "text_role_1_btn_risesphase" : action.Text));
    // The casts avoid integer division, which would give 0 for 2 of 5 instead of 0.4.
    button.At("starfill").SetAmount(float(phase.Now) / float(phase.Max));
    button.At("level").SetText(Format("{0} / {1}", phase.Now, phase.Max));
    const VONewWeaponInfo& weapon = m_Role.WeaponInfo;
    const bool isTop = m_IsWeapon ? weapon.WeaponLevel >= GetDRWeaponBaseNew(weapon.WeaponId).WeaponLevel.at(1)
                                  : m_Role.RoleLevel >= GetDRRoleBaseNew(m_Role.RoleId).RoleLevel.at(1);
    Root().SetPage("LevelMax", isStuck);
    // On the level tab, the text for the highest level replaces the message from Check.
    At("levelMax").SetText(!isStar && isTop ? Text("text_role_1_prompt_levelmax") : message);

    // A copy, so clearing and cutting it below doesn't change the costs stored in m_Role.
    auto costs = isStar ? (m_IsWeapon ? weapon.RisingStarItemList : m_Role.RisingStarItemList)
                        : (m_IsWeapon ? weapon.UpgradeItemList : m_Role.UpgradeItemList);
    if (isStuck) costs.clear();
    // At most three costs are shown; further entries are dropped.
    if (costs.size() > 3) costs.resize(3);
    FillList("items", costs, [this](Widget& cell, const VOItemInfo& cost) {
        auto& shown = ViewOf<CostCell>(cell);
        shown.CloseForm = {UIFormId::RoleEquipCultivateForm};
        shown.Show(cost);
    });
}

bool RoleUpPanel::Upgrade()
{
    const bool isStar = SelectedTab("tabs") == StarTab;
    const GrowthKind kind = NextGrowthKind(m_Role.RoleId, m_IsWeapon, isStar);
    const UpgradeAction& action = UpgradeActions[kind][m_IsWeapon];
    const auto canUpgrade = [&] {
        std::string message;
        return (The<NewRoleManager>().*action.Check)(m_Role.RoleId, message) == RoleTryUpResultEnum::Success;
    };
    const bool hasSucceeded = canUpgrade();
    // Read before Run, because it describes the step about to be taken and the phase may differ
    // afterwards.
    const bool completesStar = isStar && PhaseOf(m_Role, m_IsWeapon).IsLast();
    PlayUISound(!hasSucceeded ? UISounds::Refused : completesStar ? StarCompletedSound : action.Sound);
    // A hero's breakthrough waits for the player's consent, a weapon's doesn't. Returning false
    // ends the repetition, so a held button doesn't open the dialog twice.
    if (hasSucceeded && kind == BreakThrough && !m_IsWeapon) {
        ConfirmBreakThrough();
        return false;
    }
    (The<NewRoleManager>().*action.Run)(m_Role.RoleId);
    // Repeats only while the same kind of step stays possible. Holding the button thus stops at a
    // completed star, and also at a level that needs a breakthrough, instead of starting that
    // breakthrough unasked.
    return hasSucceeded && !completesStar && kind == NextGrowthKind(m_Role.RoleId, m_IsWeapon, isStar) &&
           canUpgrade();
}

void RoleUpPanel::ConfirmBreakThrough()
{
    // The row of the current level names the skill that this breakthrough unlocks; 0 or less means
    // none.
    const int skillId = GetDRRoleLevelByRoleNew(m_Role.RoleId, m_Role.RoleLevel).SkillGroup;
    // The preview works on a copy, so m_Role keeps its level and its locked skill until the player
    // confirms.
    VONewRoleInfo next = m_Role;
    next.SetRoleLevel(next.RoleLevel + 1);
    // The combat power after the breakthrough includes the skill that it unlocks.
    for (VONewRoleSkillInfo& skill : next.SkillInfoList) skill.IsUnlock |= skill.SkillId == skillId;
    RoleLevelUpTipsFormData data{.RoleName = m_Role.RoleName,
                                 .RoleCEList = {m_Role.RoleCE, next.CalculateRoleCE()},
                                 .ConsumeItemInfoList = m_Role.UpgradeItemList,
                                 .ConfirmAction = [id = m_Role.RoleId] {
                                     // Runs at the confirmation. Only the id is captured, so the
                                     // right hero is upgraded even if the panel shows another one
                                     // by then.
                                     PlayUISound(WeaponBreakthroughSound);
                                     The<NewRoleManager>().RoleBreakThrough(id);
                                 }};
    // Without a new skill the list stays empty, and no skill is looked up for an id that doesn't
    // exist.
    if (skillId > 0) data.SkillInfoList = {m_Role.GetSkillInfoBySkillGroup(skillId)};
    The<engine::Forms>().Open(UIFormId::RoleLevelUpTipsForm, std::move(data));
}

}
