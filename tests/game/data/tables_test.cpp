/*
 * Checks lookups in game tables and the reading of structured cells, on rows that the tests make
 * themselves. PutRows encodes rows and reads them into the table service, which free functions
 * such as GetDRItem then query; the cell readers get a row and lists of numbers directly and need
 * no table. ErrorOf turns an exception into its message, so tests can compare the exact text.
 */
#include "game/data/tables.h"

#include "game/data/cell_readers.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/data/put_rows.h"

using namespace engine;
using namespace game;

namespace {

std::string ErrorOf(const std::function<void()>& call)
{
    try {
        call();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "";
}

struct LookUps : BaseTest {};

TEST_F(LookUps, RegularSkillLevelsEndAtFirstOtherLevel)
{
    // Group 10012 gets levels 1 to 7, of which 6 and 7 are marked as other levels; group 10013 has
    // one row.
    PutRows<DRNewRoleSkill>(8, [](auto& row, int i) {
        row.Id = i + 1;
        row.SkillGroup = i < 7 ? 10012 : 10013;
        row.SkillLevel = i < 7 ? i + 1 : 1;
        row.IsOtherlevel = i == 5 || i == 6;
    });
    EXPECT_EQ(GetRoleSkillLevelMax(10012), 5);
    // Level 7 has a row of its own, but it lies beyond the regular maximum, so the lookup falls
    // back to level 5.
    EXPECT_EQ(GetDRRoleSkillNew(10012, 7)->SkillLevel, 5);
    EXPECT_EQ(GetDRRoleSkillNew(10012, 2)->SkillLevel, 2);
    EXPECT_EQ(GetRoleSkillLevelMax(99), 0);
    EXPECT_EQ(GetDRRoleSkillNew(99, 1), nullptr);
    EXPECT_EQ(ErrorOf([] { GetDRRoleSkills(99); }), "New角色技能表.xlsx 中没找到 SkillGroup=99 的数据组！请检查！");
}

TEST_F(LookUps, CardPoolUsesLastRowReached)
{
    PutRows<DRCardPool>(4, [](auto& row, int i) {
        row.Id = i + 1;
        row.CardRewardGroup = i < 3 ? 40 : 41;
        // Within group 40 the unlock levels are 1, 20 and 10, so table order differs from level
        // order. Level 15 reaches rows 1 and 3, and the later one wins.
        row.CardRewardUnlock = std::array{1, 20, 10, 1}[size_t(i)];
    });
    EXPECT_EQ(GetDrCardPool(40, 9).Id, 1);
    EXPECT_EQ(GetDrCardPool(40, 15).Id, 3);
    // Several rows of the group are unlocked at player level 20. The last one in the table is used, not the one that
    // needs the highest player level.
    EXPECT_EQ(GetDrCardPool(40, 20).Id, 3);
    EXPECT_EQ(ErrorOf([] { GetDrCardPool(40, 0); }), "卡池表.xlsx中40组卡池找不到玩家等级为0级的数据！");
}

TEST_F(LookUps, GiftConditionsMatchByPrefix)
{
    PutRows<DRGiftReward>(3, [](auto& row, int i) {
        row.Id = i + 1;
        row.Condition = std::array<IntLists, 3>{{{{1001, 10}, {1007, 20}}, {{1011, 2, 1}}, {{1007}}}}[size_t(i)];
    });
    // Row 3 holds a bare 1007 and must not match: a condition shorter than the question does not
    // count, or the question (1007, 1) below would find that row too.
    EXPECT_EQ(GetDRGiftRewardForCondition(1007, 20).size(), 1u);
    EXPECT_EQ(GetDRGiftRewardForCondition(1011, 2, 1).front()->Id, 2);
    EXPECT_TRUE(GetDRGiftRewardForCondition(1011, 2, 3).empty());
    EXPECT_TRUE(GetDRGiftRewardForCondition(1007, 1).empty());
}

TEST_F(LookUps, ErrorsNameSheetOfMissingRow)
{
    PutRows<DRItem>(1, [](auto& row, int) {
        row.Id = 1001;
        row.TransformDiamond = 1.5f;
    });
    PutRows<DRBattleBaseStory>(3, [](auto& row, int i) { row.Id = 3 - i; });
    PutRows<DRSignin>(1, [](auto& row, int) { row.Id = 1001; });
    EXPECT_EQ(GetItemTransformDiamond(1001, 3), 4);
    EXPECT_EQ(ErrorOf([] { GetDRItem(7); }), "道具表.xlsx 中没找到id=7的数据！请检查！");
    // The result follows the table, whose ids run 3, 2, 1, and not the argument; the repeated 1
    // yields one row.
    EXPECT_EQ(GetDRBattleBaseStoryList({1, 3, 1}).front()->Id, 3);
    EXPECT_EQ(GetDRBattleBaseStoryList({1, 3, 1}).size(), 2u);
    EXPECT_EQ(ErrorOf([] {
                  GetDRBattleBaseStoryList({8, 9});
              }),
              "战斗配置表-剧情副本.xlsx 中没找到idList=8,9的数据！请检查！");
    // The day is added to 1000 to get the id, so day 3 asks for row 1003.
    EXPECT_EQ(GetDRSigninByDayIndex(1).Id, 1001);
    EXPECT_EQ(ErrorOf([] { GetDRSigninByDayIndex(3); }), "签到配置表.xlsx 中找不到id=1003的配置！");
    EXPECT_EQ(ErrorOf([] { GetDRMonsterManual(1); }), "the table MonsterManual is not loaded");
}

TEST(CellReaders, InvalidCellsThrowWithRowAndKind)
{
    DRItem row;
    row.Id = 5001;
    EXPECT_EQ(ReadRewards(row, {{2, 1001, 1}, {1002, 30}}),
              (std::vector<Reward>{{RoleReward, 1001, 1}, {ItemReward, 1002, 30}}));
    EXPECT_EQ(ReadLevelRewards(row, {{1, 1002, 30}, {4, 1}}),
              (std::vector<Reward>{{LevelItem, 1002, 30}, {LevelFunctionLevel, 1, 1}}));
    EXPECT_EQ(ReadLibrary(row, {{1101, 75}, {1001, 4, 8, 25}}), (Library{{1101, 1, 1, 75}, {1001, 4, 8, 25}}));
    EXPECT_EQ(ReadDrops(row, {{1, 1001, 4, 8, 100}}), (Library{{1001, 4, 8, 100}}));
    EXPECT_EQ(ReadWaves(row, {{12, 1, 4, 0, 8, 0, 3}}), (std::vector<Wave>{{12, 1, 4, 0, 8, 0, 3}}));
    // With a width of 6, the seventh value of the wave is filled with 0.
    EXPECT_EQ(ReadWaves(row, {{12, 1, 4, 0, 8, 0}}, 6), (std::vector<Wave>{{12, 1, 4, 0, 8, 0, 0}}));
    EXPECT_EQ(ErrorOf([&] { ReadRewards(row, {{3, 1001, 1}}); }), "DRItem 5001: [3,1001,1] is not a valid reward");
    EXPECT_EQ(ErrorOf([&] { ReadWaves(row, {{12, 1}}); }), "DRItem 5001: [12,1] is not a valid wave");
}

}
