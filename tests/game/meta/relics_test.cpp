#include "engine/app/tables.h"
#include "game/battle/actors/role_chips.h"
#include "game/core/queries.h"
#include "game/data/rows/relics.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/relics/card_utility.h"
#include "game/meta/relics/relic_manager.h"
#include "game/save/views/role_view.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {

constexpr int Daric = 1001, Julia = 1007;

struct RelicsTest : testing::Test {
    TestGame Game;
    RelicManager& Relics = The<RelicManager>();
    ItemManager& Items = The<ItemManager>();

    // Returns the id of the relic of this kind, with this number of stars, for this hero.
    int Relic(int kind, int star = 1, int role = Daric)
    {
        for (const DRRelicStarLevelLib* row : GetAllDRRelicStarLevelLib()) {
            if (row->RelicRole == role && row->RelicType == kind && row->RelicStar == star) return row->Id;
        }
        return 0;
    }
    void Give(int relic, int number = 1) { Relics.AddRelic({{relic, number}}); }
    // Returns one character for each slot: x locked, . empty, otherwise the last digit of the relic type.
    std::string Worn(int role = Daric)
    {
        std::string signs;
        for (const VORelicGridInfo& grid : Relics.GetRelicWearInfo(role).GridList)
            signs += grid.GridStatus == DBRelicGridInfo::Locked  ? "x"
                     : grid.GridStatus == DBRelicGridInfo::Empty ? "."
                                                                 : std::to_string(grid.RelicInfo.RelicType % 10);
        return signs;
    }
    void ToLevel(int level)
    {
        The<NewRoleManager>().GetDBRoleInfo(Daric)->roleLevel = level;
        Fire(DBRoleLevelUpEvent{{{}, Daric, {}, nullptr}});
        Game.Run(0.1f);
    }
};

}

TEST_F(RelicsTest, SlotsUnlockByHeroLevelOrDiamonds)
{
    EXPECT_EQ(Relics.GetHaveRelicNumber(21601), 1); // new players have one relic
    EXPECT_EQ(Worn(), ".xxxxx");
    Items.RemoveItemHas(1002, "test");
    Relics.UnlockGridByDiamond(Daric, 3);
    EXPECT_EQ(Worn(), ".xxxxx");
    Items.AddItem(1002, 150, "test");
    Relics.UnlockGridByDiamond(Daric, 3);
    Relics.UnlockGridByDiamond(Daric, 3); // the player must not pay twice
    EXPECT_EQ(Worn(), ".x.xxx");
    EXPECT_EQ(Items.GetItemNum(1002), 50);
    ToLevel(15);
    EXPECT_EQ(Worn(), "....xx");
    The<NewRoleManager>().RewardRoleUnlock(Julia, "test");
    Game.Run(0.1f);
    EXPECT_EQ(Worn(Julia), ".xxxxx");
}

TEST_F(RelicsTest, HeroWearsOneRelicOfEachType)
{
    ToLevel(10);
    for (const int kind : {2, 3}) Give(Relic(kind));
    Give(Relic(2, 2));
    Relics.RelicWear(Relic(2), 1);
    Relics.RelicWear(Relic(3), 2);
    EXPECT_EQ(Worn(), "23.xxx");
    Relics.RelicWear(Relic(2), 3); // moves the relic to another slot
    EXPECT_EQ(Worn(), ".32xxx");
    Relics.RelicWear(Relic(2, 2), 1); // replaces the worn relic of the same type
    EXPECT_EQ(Worn(), "23.xxx");
    Relics.RelicWear(Relic(3), 1); // replaces the relic in slot 1
    EXPECT_EQ(Worn(), "3..xxx");
    Relics.RelicWear(Relic(2), 4); // refused: slot locked
    Relics.RelicWear(Relic(5), 2); // refused: relic not owned
    EXPECT_EQ(Worn(), "3..xxx");
    EXPECT_TRUE(Relics.RoleIsRelicWear(Daric));
    Relics.RelicUninstall(Relic(3));
    EXPECT_EQ(Worn(), "...xxx");
    EXPECT_FALSE(Relics.GetRoleAllRelicInfo(Daric)[0].ShowWearTip);
}

TEST_F(RelicsTest, ThreeEqualRelicsMergeIntoOne)
{
    Give(Relic(4), 7);
    Give(Relic(6), 2);
    Give(Relic(9, 3), 5); // highest level: cannot be merged
    Relics.RelicWear(Relic(4), 1);
    EXPECT_EQ(Relics.GetRoleAllRelicInfo(Daric).size(), 15u);
    EXPECT_TRUE(Relics.CanRelicLevelUp(Daric));
    Relics.AllRelicLevelUp(Daric);
    EXPECT_EQ(Relics.GetHaveRelicNumber(Relic(4)), 1);
    EXPECT_EQ(Relics.GetHaveRelicNumber(Relic(4, 2)), 2);
    EXPECT_EQ(Relics.GetHaveRelicNumber(Relic(9, 3)), 5);
    const auto bag = Relics.GetRoleAllRelicInfo(Daric);
    EXPECT_EQ(bag[0].RelicItem.Id, Relic(4, 2)); // the result is worn in place of the merged relics
    EXPECT_TRUE(bag[0].ShowWearTip);
    EXPECT_FALSE(Relics.CanRelicLevelUp(Daric));
    int merged = 0;
    engine::Scope events;
    Game.Run(0.1f);
    events.On<DBRelicLevelUpEvent>([&](const auto&) { ++merged; });
    Relics.AllRelicLevelUp(Daric);
    Relics.RelicLevelUp(Relic(6));
    Relics.RelicLevelUp(Relic(9, 3));
    Game.Run(0.1f);
    EXPECT_EQ(merged, 0);
    Give(Relic(6));
    Relics.RelicLevelUp(Relic(6));
    EXPECT_EQ(Relics.GetHaveRelicNumber(Relic(6, 2)), 1);
}

// A hero with six relics gains 10% combat power with one star each, and 50% with three stars, in addition to the
// talents.
TEST_F(RelicsTest, WornRelicsAddPowerAndTalents)
{
    ToLevel(40);
    const int before = The<NewRoleManager>().GetRoleAttack(Daric);
    for (const int star : {1, 3}) {
        for (int kind = 5; kind <= 10; ++kind) {
            Give(Relic(kind, star));
            Relics.RelicWear(Relic(kind, star), kind - 4);
        }
        int attack = 0;
        for (const auto& [kind, value] : game::GetRelicPropertyAddition(Daric)) attack += kind == 1 ? value : 0;
        EXPECT_EQ(attack, star == 1 ? 50 : 250);
        EXPECT_NEAR(float(The<NewRoleManager>().GetRoleAttack(Daric)) / float(before), star == 1 ? 1.1f : 1.5f,
                    0.01f);
    }
    EXPECT_EQ(game::GetRoleRelicTalentAddition(Daric, 40001), 50); // five of the six relics have this talent
    EXPECT_EQ(game::GetRoleRelicTalentAddition(Daric, 40002), 100);
    EXPECT_EQ(game::GetRoleRelicTalentAddition(Daric, 40003), 2);
    EXPECT_EQ(game::GetRoleRelicNum(Daric), 6);
    EXPECT_EQ(The<NewRoleManager>().GetUnlockRoleInfo(Daric)->SkillInfoList[0].OtherLevel, 2);
    EXPECT_EQ(game::GetRoleRelicTalentAddition(Julia, 40001), 0);

    EXPECT_TRUE(Relics.ShowRelicTalentRedtag(Daric, RelicTalentTypeEnum::KillMonster));
    const auto popup = Relics.GetRelicTalentPopupInfo(Daric, RelicTalentTypeEnum::KillMonster);
    ASSERT_EQ(popup.AdditionList.size(), 3u);
    EXPECT_TRUE(popup.AdditionList[1].Achieve);
    EXPECT_FALSE(popup.AdditionList[2].Achieve);
    EXPECT_EQ(popup.AdditionList[2].Addition, 8);
}

TEST_F(RelicsTest, KeysOpenTheBoxAndRaiseItsLevel)
{
    Relics.OpenRelicBox(6001, 1);
    EXPECT_EQ(Relics.GetRelicInfo().CurrentExp, 0);
    Items.AddItem(6001, 12, "test");
    Items.AddItem(6003, 1, "test");
    std::vector<DBRelicBoxOpenEvent> opened;
    engine::Scope events;
    events.On<DBRelicBoxOpenEvent>([&](const auto& event) { opened.push_back(event); });
    Relics.OpenRelicBox(6001, 10);
    Relics.OpenRelicBox(6001, 10); // refused: only two keys left
    Game.Run(0.1f);
    ASSERT_EQ(opened.size(), 3u);
    EXPECT_EQ(opened[1].RelicPopupData.RelicList.size(), 10u);
    EXPECT_EQ(opened[2].ResponseResult, DBResponseResultEnum::FAILURE);
    EXPECT_EQ(Items.GetItemNum(6001), 2);
    int found = 0;
    for (const VORelicRoleInfo& role : Relics.GetRelicRoleInfo())
        found += int(Relics.GetRoleAllRelicInfo(role.RoleId).size());
    EXPECT_EQ(found, 11); // 1 relic of a new player and 10 from the box, all for heroes that the player owns
    EXPECT_EQ(Relics.GetRelicInfo().BoxLevel, 1);
    EXPECT_EQ(Relics.GetRelicInfo().CurrentExp, 0);

    Relics.OpenRelicBox(6003, 1);
    EXPECT_EQ(Relics.GetRelicInfo().CurrentExp, 12);
    Relics.CalculateBoxLevel(8 + 30 + 5);
    EXPECT_EQ(Relics.GetRelicInfo().BoxLevel, 3);
    EXPECT_EQ(Relics.GetRelicInfo().CurrentExp, 5);
    EXPECT_TRUE(Relics.HasBoxLevelReward());
    const int before = Items.GetItemNum(6004);
    size_t received = 0;
    events.On<DBRelicBoxLevelRewardReceiveEvent>(
        [&](const auto& event) { received = event.Reward.OriginUIItemInfos.size(); });
    Relics.ReceiveBoxLevelReward();
    EXPECT_GT(Items.GetItemNum(6004), before);
    Game.Run(0.1f);
    EXPECT_GT(received, 0u);
    EXPECT_FALSE(Relics.HasBoxLevelReward());
    EXPECT_EQ(Relics.GetBoxLevelList()[2].RewardStatus, 0);
    EXPECT_EQ(Relics.GetBoxLevelList()[3].RewardStatus, 2);
    Relics.CalculateBoxLevel(1000000);
    EXPECT_EQ(Relics.GetRelicInfo().BoxLevel, Relics.GetRelicInfo().TotalLevel);
    EXPECT_EQ(Relics.GetRelicInfo().TotalExp, 0);
}

// An older version that does not know a worn relic lets the hero put on another one of the same type. Back in this
// version, the hero wears only one of them, but owns both.
TEST_F(RelicsTest, LoadedHeroWearsOneRelicOfEachType)
{
    const int first = Relic(2), second = Relic(2, 2);
    RelicSave save;
    save.GridInfo[Daric] = {{1, DBRelicGridInfo::Empty, first}, {2, DBRelicGridInfo::Filled, second}};
    Relics.LoadText(ModuleText(save));
    EXPECT_EQ(Worn(), "2.xxxx");
    EXPECT_EQ(Relics.GetRoleRelicNum(Daric), 1);
    for (const int relic : {first, second}) EXPECT_EQ(Relics.GetHaveRelicNumber(relic), 1);
    const auto bag = Relics.GetRoleAllRelicInfo(Daric);
    EXPECT_EQ(std::count_if(bag.begin(), bag.end(), [](const auto& relic) { return relic.ShowWearTip; }), 1);
}

// Unknown relics and slots of a later version must stay in the save. Missing data must be added.
TEST_F(RelicsTest, DamagedSaveIsRepaired)
{
    Relics.LoadText(R"({"GridInfo":"{\"1001\":[{\"Id\":1,\"Status\":1,\"RelicId\":21612},{\"Id\":2,\"Status\":1,)"
                    R"(\"RelicId\":99999},{\"Id\":77,\"Status\":0,\"RelicId\":0}]}",)"
                    R"("AllHaveRelic":"{\"99999\":{\"RelicId\":99999,\"HaveNumber\":4,\"Wear\":true}}"})");
    EXPECT_EQ(Worn(), "2.xxxx");
    EXPECT_EQ(Relics.GetHaveRelicNumber(21612), 1);
    EXPECT_EQ(Relics.GetRoleAllRelicInfo(Daric).size(), 1u);
    EXPECT_NE(Relics.ModuleText().find("99999"), std::string::npos);
    Relics.RelicWear(21612, 2);
    EXPECT_EQ(Worn(), ".2xxxx");
}
