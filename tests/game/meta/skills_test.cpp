/*
 * Checks a hero's progress rules in a running test game: unlocking by level, breakthrough rewards,
 * skill upgrades and resets, skill chips, and buying heroes. The tests change records or item
 * counts, call a manager, then read the results again. Writing to a saved record unlocks nothing
 * by itself, so the fixture sends the module's text through a reload for that. Refusals matter as
 * much as successes, so balances are often set to exact amounts first.
 */
#include "engine/app/settings.h"
#include "game/battle/actors/role_chips.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/setting_keys.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/heroes/chip_system_manager.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/save/views/role_view.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

// Tests what a hero's breakthroughs unlock: skills with levels and chips, and rewards.
namespace {

constexpr int Daric = 1001, Volleys = 10012, Julia = 1007;

// Members are initialised in the order of declaration, so Game exists before the managers are
// looked up and must stay first.
struct SkillsTest : testing::Test {
    TestGame Game;
    NewRoleManager& Roles = The<NewRoleManager>();
    ItemManager& Items = The<ItemManager>();
    ChipSystemManager& Chips = The<ChipSystemManager>();
    // Looks the record up on every call, because a reload may replace it. Writing to it changes
    // the live data without any check or cost.
    DBNewRoleInfo& Hero() { return *Roles.GetDBRoleInfo(Daric); }
    // Sets the hero Daric to this level, then reloads the saved data of all heroes.
    void LoadAt(int level)
    {
        Hero().roleLevel = level;
        Roles.LoadText(Roles.ModuleText());
    }
    // Returns a copy, so call it again after each change. Index 0 is the skill Volleys.
    const VONewRoleSkillInfo Skill(size_t i) { return Roles.GetUnlockRoleInfo(Daric)->SkillInfoList[i]; }
    std::vector<int> Rewards() { return *Roles.GetRoleBreakthroughRewardInfo(Daric).BreakthroughRewardReceivedState; }
};

}

TEST_F(SkillsTest, LoadingUnlocksSkillsOfPassedBreakthroughs)
{
    // Holds one state for each of nine breakthroughs: 2 means not reached, 1 means ready to
    // collect. Level 16 passes the first two, so their states turn to 1 and the first two skills
    // unlock.
    EXPECT_EQ(Rewards(), (std::vector{2, 2, 2, 2, 2, 2, 2, 2, 2}));
    LoadAt(16);
    EXPECT_TRUE(Skill(0).IsUnlock && Skill(1).IsUnlock);
    EXPECT_FALSE(Skill(2).IsUnlock);
    EXPECT_EQ(Rewards(), (std::vector{1, 1, 2, 2, 2, 2, 2, 2, 2}));
    EXPECT_TRUE(Roles.HasBreakthroughReward(Daric));

    Hero().roleSkillInfoList[0].skillLevel = 7; // the player paid for this level
    Hero().roleSkillInfoList.pop_back();        // simulates a skill that was added to the tables later
    LoadAt(16);
    EXPECT_EQ(Skill(0).SkillLevel, 7);
    EXPECT_FALSE(Skill(2).IsUnlock);
    EXPECT_FALSE(The<engine::Settings>().Get(Constant::Setting::IsUpateDB, true));

    std::vector<DBReceiveBreakthroughRewardEvent> taken;
    engine::Scope events;
    events.On<DBReceiveBreakthroughRewardEvent>([&](const auto& event) { taken.push_back(event); });
    Roles.ReceiveBreakthroughReward(Daric, 5); // refused: breakthrough 5 is not reached yet
    Roles.ReceiveBreakthroughReward(Daric, 1); // collects all rewards that are ready
    Roles.ReceiveBreakthroughReward(Daric, 1);
    Game.Run(0.1f);
    // Refused requests answer with an event too, so three calls give three events. The one
    // accepted call brings both ready rewards, and the third finds nothing left.
    ASSERT_EQ(taken.size(), 3u);
    EXPECT_EQ(taken[0].ResponseResult, DBResponseResultEnum::FAILURE);
    EXPECT_EQ(taken[1].Data.OriginUIItemInfos.size(), 2u);
    EXPECT_EQ(taken[2].ResponseResult, DBResponseResultEnum::FAILURE);
    EXPECT_EQ(Items.GetItemNum(ItemIdEnum::ROLE_SKILL_POINT), 2);
    // Loading works out the passed breakthroughs again, but it must not offer rewards that were
    // already collected.
    LoadAt(16);
    EXPECT_FALSE(Roles.HasBreakthroughReward(Daric));
}

// An older version of the game has fewer levels and stars than the save of a newer one.
TEST_F(SkillsTest, HeroAboveTheTablesUsesTheHighestRows)
{
    const VONewRoleInfo highest(Daric, true);
    DBNewRoleInfo newer = Hero();
    newer.roleLevel = highest.RoleLevel + 100;
    // The copied hero still shares its weapon object with the live hero, so a new object is
    // needed; writing through the pointer would change the running game.
    newer.weaponInfo = std::make_shared<DBNewWeaponInfo>(
        DBNewWeaponInfo{newer.weaponInfo->weaponId, 3, highest.WeaponInfo.WeaponStar + 2, 4});
    NewRoleSave save;
    save.RoleInfoDict.Set(Daric, newer);
    save.CurrentTeamRoleIdList = {Daric};
    Roles.LoadText(ModuleText(save));
    EXPECT_TRUE(Roles.IsInTeam(Daric, 0));
    EXPECT_EQ(Roles.GetUnlockRoleInfo(Daric)->RoleLevel, highest.RoleLevel);
    EXPECT_EQ(Roles.GetUnlockRoleInfo(Daric)->WeaponInfo.WeaponStar, highest.WeaponInfo.WeaponStar);
    // The saved phase 4 belongs to a star that the tables lack, so it must not be applied to the
    // highest star they have.
    EXPECT_EQ(Roles.GetUnlockRoleInfo(Daric)->WeaponInfo.WeaponStarPhase, 0);

    // The newer version finds its levels again, and those that the player has bought meanwhile.
    Hero().roleStar = 2;
    Hero().weaponInfo->weaponLevel = 4;
    // Overwrites save with what the game would write now. Values that were cut to the tables must
    // come out as they came in (level highest + 100, weapon star highest + 2, phase 4), while star
    // 2 and weapon level 4 replace the old values.
    ReadModule(Roles.ModuleText(), save);
    const DBNewRoleInfo& saved = *save.RoleInfoDict.Find(Daric);
    EXPECT_EQ(saved.roleLevel, newer.roleLevel);
    EXPECT_EQ(saved.roleStar, 2);
    EXPECT_EQ(saved.weaponInfo->weaponLevel, 4);
    EXPECT_EQ(saved.weaponInfo->weaponStar, newer.weaponInfo->weaponStar);
    EXPECT_EQ(saved.weaponInfo->weaponStarPhase, 4);
    EXPECT_EQ(Hero().weaponInfo->weaponStar, highest.WeaponInfo.WeaponStar) << "changed by saving";
}

TEST_F(SkillsTest, SkillUpgradesCanBeReset)
{
    constexpr int improvement = int(ItemIdEnum::ROLE_SKILL_ENHABCEMENT);
    EXPECT_FALSE(Roles.RoleSkillLevelUp(Daric, Volleys)); // refused: skill locked
    LoadAt(6);
    EXPECT_FALSE(Roles.RoleSkillLevelUp(Daric, Volleys)); // refused: items missing
    Game.Run(0.1f);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::PropInfoForm)); // shows where to get the missing item
    // Going from level 1 to 2 costs one item and from 2 to 3 costs two, so three items pay for
    // exactly two upgrades.
    Items.AddItem(improvement, 1 + 2, "test");
    EXPECT_TRUE(Roles.IsCanRoleSkillUp(Daric, Volleys));
    EXPECT_TRUE(Roles.RoleSkillLevelUp(Daric, Volleys));
    EXPECT_TRUE(Roles.RoleSkillLevelUp(Daric, Volleys));
    EXPECT_EQ(Skill(0).SkillLevel, 3);
    EXPECT_EQ(Items.GetItemNum(improvement), 0);

    Items.RemoveItemHas(int(ItemIdEnum::Diamond), "test");
    Roles.RoleSkillReSet(Daric, Volleys); // refused: no diamonds
    EXPECT_EQ(Skill(0).SkillLevel, 3);
    Items.AddItem(ItemIdEnum::Diamond, GameConfig().SkillReSetCost, "test");
    // Read after the diamonds are added, so that the difference below is the price alone. The
    // reset takes level 3 back to 1, returns the 1 + 2 upgrade items and leaves the skill
    // unlocked.
    const int held = Items.GetItemNum(ItemIdEnum::Diamond);
    Roles.RoleSkillReSet(Daric, Volleys);
    EXPECT_EQ(Skill(0).SkillLevel, 1);
    EXPECT_TRUE(Skill(0).IsUnlock);
    EXPECT_EQ(Items.GetItemNum(improvement), 3);
    EXPECT_EQ(held - Items.GetItemNum(ItemIdEnum::Diamond), GameConfig().SkillReSetCost);

    // Enough items, so that only worn relics limit the skill level: a hero without relics cannot exceed level 3.
    Items.AddItem(improvement, 1000, "test");
    engine::Scope wearing;
    int worn = 0;
    GetRoleRelicNum.SetHandler(wearing, [&worn](int) { return worn; });
    std::string reached;
    // Each round buys until a purchase is refused. The handler reads worn by reference, so the
    // next round has one relic more. The results follow 3 + 2 × worn, cut at the skill's highest
    // level: three relics give 9, and four would give 11 but stop at 10.
    for (; worn < 5; ++worn) {
        while (Roles.RoleSkillLevelUp(Daric, Volleys)) {}
        EXPECT_FALSE(Roles.IsCanRoleSkillUp(Daric, Volleys));
        reached += std::to_string(Skill(0).SkillLevel) + " ";
    }
    EXPECT_EQ(reached, "3 5 7 9 10 ");
    EXPECT_EQ(Skill(0).SkillLevel, GetRoleSkillLevelMax(Volleys));
    EXPECT_FALSE(Roles.IsCanRoleSkillUp(Daric, Volleys)); // the red dot and the button use the same condition
}

// The last levels change nothing while relics add them. They can still be bought, because the relics can come off.
TEST_F(SkillsTest, LevelsThatRelicsAddAreNotAdvertised)
{
    LoadAt(6);
    Items.AddItem(ItemIdEnum::ROLE_SKILL_ENHABCEMENT, 1000, "test");
    engine::Scope wearing;
    int relicLevels = 0;
    GetRoleRelicNum.SetHandler(wearing, [](int) { return 6; });
    GetRoleRelicTalentAddition.SetHandler(wearing, [&](int, int) { return relicLevels; });
    while (Skill(0).SkillLevel < GetRoleSkillLevelMax(Volleys) - 1) Roles.RoleSkillLevelUp(Daric, Volleys);
    EXPECT_TRUE(Roles.IsCanRoleSkillUp(Daric, Volleys));
    // The skill is one level below its highest. One level from relics already fills that gap, so
    // the hint must go away although the purchase still succeeds.
    relicLevels = 1;
    EXPECT_FALSE(Roles.IsCanRoleSkillUp(Daric, Volleys));
    EXPECT_TRUE(Roles.RoleSkillLevelUp(Daric, Volleys));
}

TEST_F(SkillsTest, ChipIsBoughtOnceAndEquippedFreely)
{
    const DRSkillChipLib& chip = *Chips.GetSkillDrChipData(Volleys).front();
    const int held = Items.GetItemNum(ItemIdEnum::Diamond);
    Items.RemoveItem(ItemIdEnum::Diamond, held, "test");
    Items.AddItem(ItemIdEnum::Diamond, chip.UnlockDiamonds - 1, "test");
    Chips.BuyChip(Daric, Volleys, chip.Id);
    EXPECT_TRUE(Chips.GetUnlockChips(Volleys).empty());
    // The balance becomes twice the price. With a price of 100 it goes 99, 200, then 100 after the
    // first purchase. The second could be paid for, so its refusal comes from the chip being
    // owned.
    Items.AddItem(ItemIdEnum::Diamond, 1 + chip.UnlockDiamonds, "test");
    const int power = Skill(0).SkillCE;
    int owned = 0;
    engine::Scope events;
    events.On<DBSkillChipRelatedEvent>([&](const auto& event) { owned = std::max(owned, event.UnlockCount); });
    Chips.BuyChip(Daric, Volleys, chip.Id);
    Chips.BuyChip(Daric, Volleys, chip.Id); // refused: already bought
    EXPECT_EQ(Items.GetItemNum(ItemIdEnum::Diamond), chip.UnlockDiamonds);
    EXPECT_EQ(Skill(0).SkillCE, power + chip.ChipCE);
    // Buying also equips the chip. Removing it later takes away its power but not the ownership.
    ASSERT_EQ(GetEquippedChips(Volleys).size(), 1u);
    EXPECT_EQ(GetEquippedChips(Volleys)[0].Value, chip.Chipvalue);

    Chips.UninstallChip(Daric, Volleys, chip.Id);
    EXPECT_EQ(Skill(0).SkillCE, power);
    EXPECT_TRUE(GetEquippedChips(Volleys).empty());
    Chips.EquipChip(Daric, Volleys, chip.Id);
    EXPECT_EQ(Chips.GetEquipChipDbInfos(Volleys).size(), 1u);
    Chips.UninstallAllChip(Daric, Volleys);
    EXPECT_EQ(Chips.GetEquipChipDbInfos(Volleys).size(), 0u);
    EXPECT_EQ(Chips.GetUnlockChips(Volleys).size(), 1u);
    Game.Run(0.1f);
    EXPECT_EQ(owned, 1);
}

TEST_F(SkillsTest, HeroCanBeBoughtForDiamonds)
{
    std::string message;
    const int price = GetDRRoleBaseNew(Julia).RolePieceUnlock;
    Items.RemoveItemHas(int(ItemIdEnum::Diamond), "test");
    EXPECT_FALSE(Roles.CheckRoleUnLuck(Julia, message));
    EXPECT_EQ(message, "Not enough: Diamonds");
    Items.AddItem(ItemIdEnum::Diamond, price, "test");
    EXPECT_TRUE(Roles.RoleUnlock(Julia));
    EXPECT_TRUE(Roles.IsRoleUnLock(Julia));
    EXPECT_EQ(Items.GetItemNum(ItemIdEnum::Diamond), 0);
    EXPECT_FALSE(Roles.RoleUnlock(Julia));
    // Daric is owned from the start. The message says "already unlocked", although there are no
    // diamonds left either.
    EXPECT_FALSE(Roles.CheckRoleUnLuck(Daric, message));
    EXPECT_EQ(message, "已解锁");
}

// Buys a missing hero with the page's buttons. The new hero is shown, then the hero's page opens for upgrades.
TEST_F(SkillsTest, BoughtHeroIsShownAndCanBeUpgraded)
{
    constexpr int jarrow = 1002;
    The<ChapterManager>().StagePass(1011);
    Items.AddItem(ItemIdEnum::Diamond, GetDRRoleBaseNew(jarrow).RolePieceUnlock, "test");
    // The hero is still locked here, so the page offers the purchase and hides the upgrade panel.
    ASSERT_TRUE(Game.Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{2, jarrow, {jarrow}}));
    Game.Run(0.5f);
    EXPECT_FALSE(Game.At("RoleEquipCultivateForm.rolePanel.upBtnPanel").IsShown());
    Game.Press("RoleEquipCultivateForm.lockInfo.buyBtn");
    EXPECT_TRUE(Roles.IsRoleUnLock(jarrow));
    Game.Run(3);
    Game.Press("RecruitGetRoleForm.BlockTouch"); // closes the page of the new hero
    Game.Run(1);
    EXPECT_TRUE(Game.At("RoleEquipCultivateForm.rolePanel.upBtnPanel").IsShown());
    EXPECT_EQ(Game.At("RoleEquipCultivateForm.topPanel").CellCount(), 2);
}
