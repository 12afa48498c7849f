/*
 * Tests how heroes and their weapons grow by levels, breakthroughs and stars, both through
 * NewRoleManager and through the pages. Most tests write the hero's saved level and stars
 * directly, add the items that the current price list asks for, and then either ask a check for
 * its reason or try the upgrade. Prices and limits depend on the hero's state, so they must be
 * read after that state is set. The last test upgrades nothing: it compares the costs in the
 * tables with the rewards in the tables.
 */
#include "engine/app/tables.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/finish/finish_data.h"
#include "game/core/enums/attributes.h"
#include "game/core/form_ids.h"
#include "game/core/scene_events.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/weapons.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/heroes/role_formula.h"
#include "game/meta/heroes/role_info_banner.h"
#include "game/meta/items/item_manager.h"
#include "game/save/views/role_view.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

#include <set>

using namespace game;
using engine::The;

namespace {

// A new game already owns this hero, which the fixture needs when it dereferences his record. Hero
// 1007 serves as the one that the player does not own.
constexpr int Daric = 1001;

// Members are initialized in the order of their declaration, so Game must stay first: the
// references below it are taken from the running game.
struct GrowthTest : testing::Test {
    TestGame Game;
    NewRoleManager& Roles = The<NewRoleManager>();
    ItemManager& Items = The<ItemManager>();
    // Refers to the saved record itself, so a test can set the hero's state through it and also
    // see what an upgrade has changed.
    DBNewRoleInfo& Role = *Roles.GetDBRoleInfo(Daric);
    // Filled by the IsCan checks with the text that explains a refusal.
    std::string Message;

    // Adds the exact price to what the player already has. From an empty bag this pays for one
    // upgrade, which lets the tests expect that a second one is refused.
    void Give(const std::vector<VOItemInfo>& costs)
    {
        for (const VOItemInfo& cost : costs) Items.AddItem(cost.Id, cost.Num, "test");
    }
    // Returns a copy that fits the hero's state at the time of the call. Call it again after each
    // change, or the prices and limits will be those of the earlier level.
    VONewRoleInfo View() { return *Roles.GetUnlockRoleInfo(Daric); }
    // Pays nothing and goes around the upgrade methods. Stars and phase that are left out become
    // 0, so a test that wants to keep them has to pass them again.
    void ToLevel(int level, int star = 0, int phase = 0)
    {
        Role.roleLevel = level;
        Role.roleStar = star;
        Role.roleStarPhase = phase;
    }
};

}

TEST_F(GrowthTest, UpgradesTakeItemsAndRefusalsHaveReasons)
{
    using enum RoleTryUpResultEnum;
    EXPECT_EQ(Roles.IsCanRoleLevelUp(Daric, Message), PropInsufficient);
    EXPECT_EQ(Message, "Not enough: Bills");
    Roles.RoleLevelUpOnce(Daric);
    Game.Run(0.1f);
    EXPECT_EQ(Role.roleLevel, 1);
    // The page shows the missing item and where to get it.
    EXPECT_EQ(Game.At("PropInfoForm.gotoPanel.name").Text(), "Bills");
    Give(View().UpgradeItemList);
    Roles.RoleLevelUpOnce(Daric);
    // The items covered one upgrade only, so this second call must be refused: the level stays at
    // 2 and the bills stop at 0.
    Roles.RoleLevelUpOnce(Daric);
    EXPECT_EQ(Role.roleLevel, 2);
    EXPECT_EQ(Items.GetItemNum(ItemIdEnum::Bill), 0);

    ToLevel(4);
    // A breakthrough is possible only at certain levels. Level 4 is too early for one, while level
    // 5 allows nothing else: there the normal level-up is refused, and the breakthrough itself
    // raises the hero to 6 and unlocks the first skill.
    EXPECT_EQ(Roles.IsCanRoleBreakThrough(Daric, Message), RoleNeedLevelUp);
    EXPECT_EQ(Message, "Role Can't Be Strong！");
    ToLevel(5);
    EXPECT_EQ(Roles.IsCanRoleLevelUp(Daric, Message), RoleNeddBreakThrough);
    EXPECT_FALSE(View().SkillInfoList[0].IsUnlock);
    Give(View().UpgradeItemList);
    Roles.RoleBreakThrough(Daric);
    EXPECT_EQ(Role.roleLevel, 6);
    EXPECT_TRUE(View().SkillInfoList[0].IsUnlock);

    ToLevel(25);
    // The level limit is reported first, although a breakthrough is also required.
    EXPECT_EQ(Roles.IsCanRoleLevelUp(Daric, Message), RoleLevelLimit);
    EXPECT_EQ(Roles.IsCanRoleBreakThrough(Daric, Message), RoleLevelLimit);
    // In phase 4 the next upgrade completes the star.
    ToLevel(25, 0, 4);
    Give(View().RisingStarItemList);
    Roles.RoleStarUpOnce(Daric);
    // Puts star and phase into one number: star 1 and phase 0 give 10. Without the upgrade it
    // would be 4, and a phase that went on counting would give 5.
    EXPECT_EQ(Role.roleStar * 10 + Role.roleStarPhase, 10);
    // The second number of RoleStar is the highest star.
    ToLevel(25, GetDRRoleBaseNew(Daric).RoleStar.at(1));
    EXPECT_EQ(Roles.IsCanRoleStarUp(Daric, Message), RoleStarLimit);
    EXPECT_EQ(Roles.IsCanRoleLevelUp(1007, Message), RoleLock);
}

// Events must contain the values before and after the upgrade, even if the hero has changed again since then.
TEST_F(GrowthTest, EventsContainValuesBeforeAndAfter)
{
    std::vector<DBRoleBreakThroughEvent> broken;
    std::vector<DBRoleStarUpEvent> stars;
    std::vector<CultivateReport> reports;
    // Declared after the vectors, and so destroyed before them, because its handlers write into
    // them.
    engine::Scope events;
    events.On<DBRoleBreakThroughEvent>([&](const auto& event) { broken.push_back(event); });
    events.On<DBRoleStarUpEvent>([&](const auto& event) { stars.push_back(event); });
    events.On<CultivateReport>([&](const auto& report) { reports.push_back(report); });
    ToLevel(5);
    Give(View().UpgradeItemList);
    Roles.RoleBreakThrough(Daric);
    ToLevel(25, 0, 4);
    Give(View().RisingStarItemList);
    // Must be read before the upgrade, to be compared with the earlier attributes that the event
    // carries.
    const float attack = RoleFormula::GetRoleTotalAttributeInfo(View()).GetValue(AttributeTypeEnum::ATTACK);
    Roles.RoleStarUpOnce(Daric);
    Roles.RoleStarUpOnce(Daric); // refused: no items left
    // Changes the record once more before the next frame. An event that read the live record would
    // now report level 30 instead of 5 and 6.
    ToLevel(30);
    Game.Run(0.1f);
    ASSERT_EQ(broken.size(), 1u);
    EXPECT_EQ(broken[0].NewPrevRoleInfo->RoleLevel, 5);
    EXPECT_EQ(broken[0].Role.RoleLevel, 6);
    EXPECT_EQ(broken[0].SkillHandleType, 1);
    EXPECT_EQ(broken[0].Message, "角色升级成功！roleId=1001");
    // The refused attempt sends an event too, with IsUp set to false, so listeners must check that
    // field. It makes no CultivateReport: the two reports come from the breakthrough and the
    // successful star upgrade.
    ASSERT_EQ(stars.size(), 2u);
    EXPECT_TRUE(stars[0].IsUp);
    EXPECT_EQ(stars[0].NewPrevRoleInfo->RoleStarPhase, 4);
    EXPECT_EQ(stars[0].Role.RoleStar, 1);
    EXPECT_EQ(stars[0].PrevAttrInfo.GetValue(AttributeTypeEnum::ATTACK), attack);
    EXPECT_FALSE(stars[1].IsUp);
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_EQ(reports[0].NewValue, 6);
    EXPECT_EQ(reports[1].NewValue * 10 + reports[1].StarPhase, 10);
    EXPECT_EQ(reports[1].Costs.size(), 1u);
}

TEST_F(GrowthTest, UpgradesAreRefusedAtTheHighestLevel)
{
    using enum RoleTryUpResultEnum;
    // Unlocks the weapon. Otherwise its checks would answer WeaponLock instead of naming a limit.
    for (int stage = 1011; stage <= 1031; stage += 10) The<ChapterManager>().StagePass(stage);
    Game.Run(0.1f);
    ToLevel(1, GetDRRoleBaseNew(Daric).RoleStar.at(1));
    // The stars raise the highest level above 25, so they are set first and the limit is read
    // afterwards. They are passed again here because ToLevel would reset them to 0.
    ToLevel(View().RoleMaxLevel, Role.roleStar);
    Role.weaponInfo->weaponStar = GetDRWeaponBaseNew(Role.weaponInfo->weaponId).WeaponStar.at(1);
    // Read after the weapon's stars are set, for the same reason as the hero's level.
    Role.weaponInfo->weaponLevel = View().WeaponInfo.WeaponMaxLevel;
    // Far more than any price here, so that a refusal can only come from a limit.
    for (const int item : {1001, 2001, 3001}) Items.AddItem(item, 1000000, "test");
    const int level = Role.roleLevel, weaponLevel = Role.weaponInfo->weaponLevel;
    EXPECT_GT(level, 25);
    EXPECT_EQ(Roles.IsCanRoleLevelUp(Daric, Message), RoleLevelLimit);
    EXPECT_EQ(Roles.IsCanRoleStarUp(Daric, Message), RoleStarLimit);
    EXPECT_EQ(Roles.IsCanWeaponLevelUp(Daric, Message), WeaponLevelLimit);
    EXPECT_EQ(Roles.IsCanWeaponStarUp(Daric, Message), WeaponStarLimit);
    // None of these six calls may change a level or take bills, although the player could pay.
    Roles.RoleLevelUpOnce(Daric);
    Roles.RoleBreakThrough(Daric);
    Roles.RoleStarUpOnce(Daric);
    Roles.WeaponLevelUp(Daric);
    Roles.WeaponBreakThrough(Daric);
    Roles.WeaponStarUp(Daric);
    EXPECT_EQ(Role.roleLevel, level);
    EXPECT_EQ(Role.weaponInfo->weaponLevel, weaponLevel);
    EXPECT_EQ(Items.GetItemNum(1001), 1000000);

    The<engine::Forms>().Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{0, Daric, {Daric}});
    Game.Run(0.5f);
    EXPECT_EQ(Game.At("RoleEquipCultivateForm.rolePanel.roleInfoPanel.level").Text(), Format("{0} / Max", level));
    EXPECT_EQ(Game.At("RoleEquipCultivateForm.rolePanel.upBtnPanel").PageIndex("LevelMax"), 1);
    Game.Press("RoleEquipCultivateForm.bottomPanel.armsBtn");
    EXPECT_EQ(Game.At("RoleEquipCultivateForm.armsPanel.armsUpLevel").PageIndex("LevelMax"), 1);

    // A new version has fewer levels than the stars allow.
    Edit(GetDRRoleBaseNew(Daric)).RoleLevel.at(1) = Role.roleLevel = level - 1;
    // Like the line above for the hero, this lowers both the table's highest level and the current
    // level by one. The stars still allow the old level, so the checks must also respect the end
    // of the table.
    Edit(GetDRWeaponBaseNew(Role.weaponInfo->weaponId)).WeaponLevel.at(1) = Role.weaponInfo->weaponLevel = level - 1;
    EXPECT_EQ(Roles.IsCanRoleLevelUp(Daric, Message), RoleLevelLimit);
    EXPECT_EQ(Roles.IsCanWeaponLevelUp(Daric, Message), WeaponLevelLimit);
    // The smaller of the two limits is shown. If level were 50, the arguments would be 48, 50 and
    // 49, and the text "48 / 49".
    EXPECT_EQ(LevelText(level - 2, level, level - 1), Format("{0} / {1}", level - 2, level - 1));
}

TEST_F(GrowthTest, WeaponUpgradesNeedTheirUnlock)
{
    using enum RoleTryUpResultEnum;
    // Given before the unlock, so that the first refusal can only be due to the lock. The same
    // items then pay for the single upgrade below, after which they are missing.
    Give(View().WeaponInfo.UpgradeItemList);
    EXPECT_EQ(Roles.IsCanWeaponLevelUp(Daric, Message), WeaponLock);
    for (int stage = 1011; stage <= 1031; stage += 10) The<ChapterManager>().StagePass(stage);
    Game.Run(0.1f);
    const int before = View().RoleCE;
    Roles.WeaponLevelUp(Daric);
    EXPECT_EQ(View().WeaponInfo.WeaponLevel, 2);
    EXPECT_GT(View().RoleCE, before);
    EXPECT_EQ(Roles.IsCanWeaponLevelUp(Daric, Message), PropInsufficient);
}

// Upgrades a hero from the lobby, at the end by holding the button.
TEST_F(GrowthTest, HeldButtonRepeatsUpgradesUntilItemsRunOut)
{
    // 0 means that no hero in the list can be upgraded, here because the player has no items yet.
    EXPECT_EQ(FindHeroToUpgrade(FailTitleType::UpLevel, {Daric}), 0);
    The<ChapterManager>().StagePass(1011);
    // The prices of the upgrades to levels 2, 3 and 4. The single press spends 60, and holding the
    // button spends 120 and 180. The other item is plentiful, so the bills decide when the
    // upgrades stop.
    Items.AddItem(1001, 60 + 120 + 180, "test");
    Items.AddItem(2001, 1000, "test");
    Game.Run(1);
    EXPECT_EQ(FindHeroToUpgrade(FailTitleType::UpLevel, {Daric}), Daric);
    EXPECT_TRUE(Game.At("MenuForm.bottomCom.role.com.effect").IsVisible());
    Game.Press("MenuForm.bottomCom.role");
    Game.Run(0.3f);
    Game.Press("RoleForm.List.unlockedList.Role_1001");
    Game.Run(0.3f);
    const std::string page = "RoleEquipCultivateForm.", button = page + "rolePanel.upBtnPanel.upBtn";
    Game.Press(button);
    EXPECT_EQ(Role.roleLevel, 2);
    const engine::Widget& spent = Game.At(page + "rolePanel.upBtnPanel.items.0.spent");
    // The text begins with a minus sign, not with a hyphen.
    EXPECT_EQ(spent.Text(), "−60");
    EXPECT_GT(spent.Alpha(), 0.5f);
    Game.Press(page + "rolePanel.upBtnPanel.tabs.upStar"); // shows other prices and hides the amount just paid
    EXPECT_EQ(spent.Alpha(), 0);
    Game.Press(page + "rolePanel.upBtnPanel.tabs.upLevel");
    auto& input = The<engine::Input>();
    auto& widget = Game.At(button);
    auto& gui = The<engine::Gui>();
    // Input expects pixels, so the point on the button is converted to the coordinates of the root
    // first and then to pixels.
    const engine::Vec2 position = gui.ToPixels(widget.PointIn(gui.Root(), {widget.Width() / 2, 20}));
    // No TouchUp follows for two seconds, which makes this a held button and not a tap.
    input.Feed({.Kind = engine::InputEvent::Type::TouchDown, .Position = position});
    Game.Run(2);
    input.Feed({.Kind = engine::InputEvent::Type::TouchUp, .Position = position});
    Game.Run(0.3f);
    EXPECT_EQ(Role.roleLevel, 4); // the upgrades stop when the player has no bills left
    Game.Run(0.6f);
    EXPECT_EQ(spent.Alpha(), 0);
    EXPECT_EQ(Game.At(page + "rolePanel.roleInfoPanel.level").Text(), "4 / 25");
    EXPECT_EQ(Game.At(button).PageIndex("CtrlEnable"), 0);
    const auto isAsking = [] { return The<engine::Forms>().Find(UIFormId::PropInfoForm) != nullptr; };
    EXPECT_FALSE(isAsking()); // holding the button must not open the page for missing items
    Give(View().UpgradeItemList);
    Game.Run(0.5f);
    Game.Press(button);
    Press(button); // a quick second tap does nothing: the player had items for one upgrade only
    Game.Run(0.1f);
    EXPECT_EQ(Role.roleLevel, 5);
    EXPECT_FALSE(isAsking());
    // Half a second later a tap counts as deliberate again, and now the missing items are
    // explained.
    Game.Run(0.5f);
    Game.Press(button);
    EXPECT_TRUE(isAsking());
    Game.Run(0.2f);
    EXPECT_FALSE(Game.At("TipsForm.inexactEnunciation").IsVisible()) << "the tip would cover the explanation";
    The<engine::Forms>().Close(UIFormId::PropInfoForm);
    Game.Press(page + "backBtn");
    Game.Press("MenuForm.bottomCom.battle");
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::RoleForm));
}

// After a defeat, the advice "Train a hero" must open the page of a hero that can be upgraded.
TEST_F(GrowthTest, DefeatAdviceOpensAHeroThatCanBeUpgraded)
{
    The<ChapterManager>().StagePass(1011);
    // Enough for Daric's first upgrade. Without these items the advice would have no hero to open.
    Items.AddItem(1001, 60, "test");
    Items.AddItem(2001, 20, "test");
    // Chooses the stage that the event below starts.
    The<ChapterManager>().SetCurrentStage(1011);
    engine::Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    ASSERT_TRUE(Game.RunTo<ProcedureBattle>());
    ASSERT_TRUE(Game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::BattleForm) != nullptr; }));
    Game.Run(3);
    // Ends the battle as a defeat directly, so the test does not depend on how the fight goes.
    The<BattleManager>().BattleFinish(BattleFinishResultEnum::ROLE_ALL_DEAD);
    ASSERT_TRUE(Game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr; }));
    Game.Run(2);
    Game.Press("FinishForm.DefeateTipsPanel.List.0");
    ASSERT_TRUE(Game.RunUntil(IsLobbyOpen, 60));
    Game.Run(1);
    EXPECT_EQ(Game.At("MenuForm.bottomCom.role").PageIndex(), 2);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::RoleForm));
    // The defeat page's advice opens the page of Daric, because he can be upgraded.
    EXPECT_EQ(Game.At("RoleEquipCultivateForm.rolePanel.roleInfoPanel.roleName").Text(), "Daric");
}

TEST_F(GrowthTest, MissingHeroesAreShownAtTheHighestLevel)
{
    ASSERT_TRUE(Game.Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{2, 1007, {1007}}));
    Game.Run(1.5f);
    EXPECT_EQ(Game.At("RoleEquipCultivateForm.rolePanel.roleInfoPanel.roleName").Text(), "Julia");
    // The player does not own Julia, so the page shows her highest possible level.
    EXPECT_EQ(Game.At("RoleEquipCultivateForm.rolePanel.roleInfoPanel.level").Text(), "100 / Max");
    EXPECT_FALSE(Game.At("RoleEquipCultivateForm.rolePanel.upBtnPanel").IsShown());
    // The list passed to the page contains only Julia, so there is no next hero to switch to.
    EXPECT_FALSE(Game.At("RoleEquipCultivateForm.btnRight").IsShown());
}

// All items needed for upgrades must be available without the shop: from stages, missions, player levels, boxes or
// recruiting.
TEST_F(GrowthTest, UpgradeItemsAreAvailableWithoutTheShop)
{
    std::set<int> won;
    // A reward is a list of kind, item and amount, so the item is at index 1: {1, 1001, 10} adds
    // 1001. A row that is too short makes at() throw, which fails the test.
    const auto take = [&](const IntLists& rewards) {
        for (const auto& reward : rewards) won.insert(reward.at(1));
    };
    // In these libraries an entry starts with the item, unlike in the reward lists above.
    const auto draw = [&](const LibraryRow& row) {
        for (const IntLists* library : {&row.NormalLib, &row.ExpItemLib, &row.StarItemLib, &row.RoleCardLib})
            for (const auto& entry : *library) won.insert(entry.at(0));
    };
    for (const auto* row : engine::Rows<DRChapterStage>().All()) take(row->RewardCommon);
    for (const auto* row : engine::Rows<DRDailyMissionStage>().All()) take(row->StageRewards);
    for (const auto* row : engine::Rows<DRPlayerLevel>().All()) take(row->PlayerReward);
    for (const auto* row : engine::Rows<DRRecruitLib>().All()) draw(*row);
    for (const auto* row : engine::Rows<DRCardPool>().All()) draw(*row);

    // Costs have the item at index 1 as well. EXPECT does not stop the test, so one run lists
    // every missing item with its table and row. All rewards must have been collected before the
    // first call.
    const auto ask = [&](const IntLists& costs, const char* table, int id) {
        for (const auto& cost : costs) EXPECT_TRUE(won.contains(cost.at(1))) << table << " " << id << ": " << cost[1];
    };
    for (const auto* row : engine::Rows<DRNewRoleLevel>().All()) ask(row->RoleLevelCost, "a hero's level", row->Id);
    for (const auto* row : engine::Rows<DRNewRoleStar>().All())
        ask(row->RoleStarCostSecond, "a hero's star", row->Id);
    for (const auto* row : engine::Rows<DRNewWeaponLevel>().All())
        ask(row->WeaponLevelCost, "a weapon's level", row->Id);
    for (const auto* row : engine::Rows<DRNewWeaponStar>().All())
        ask(row->WeaponStarCostSecond, "a weapon's star", row->Id);
    // A skill has one cost instead of a list of costs, so it is wrapped in a list for ask. Rows
    // without three numbers, or with 0 as the item, are skipped, and the size is tested first so
    // that index 1 exists.
    for (const auto* row : engine::Rows<DRNewRoleSkill>().All())
        if (row->UpgradeConsumption.size() == 3 && row->UpgradeConsumption[1])
            ask({row->UpgradeConsumption}, "a skill", row->Id);
}
