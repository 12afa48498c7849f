#include "engine/app/tables.h"
#include "engine/base/calendar.h"
#include "engine/base/clock.h"
#include "game/core/adverts.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/trial.h"
#include "game/dev/self_play.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/role_talent_manager.h"
#include "game/meta/activities/trial_land_choice_forms.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/items/item_manager.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

#include <set>

using namespace game;
using engine::The;

namespace {

// A trial tower with six layers in two difficulties; the second difficulty unlocks with stage 1021. The test reports
// results without real battles.
struct TowerTest : testing::Test {
    TestGame Game{{.IsToLobby = false}}; // does not enter the lobby yet, so that table rows can be replaced first
    TrialLandManager& Tower = The<TrialLandManager>();
    engine::Scope Events;
    std::string Calls;

    TowerTest()
    {
        PutRows<DRDailyMissionBase>(1, [](DRDailyMissionBase& row, int) {
            row.Id = DailyMissionManager::TrialLand;
            row.Type = DailyMissionType::ROADOFTRIAL;
            row.DailyChallengeTimes = 2;
        });
        PutRows<DRBattleBaseRoadOfTrial>(6, [](DRBattleBaseRoadOfTrial& row, int i) {
            row.Id = 100 + i;
            row.PushTowerlayers = i + 1;
            row.PushTowerdifficulty = i < 3 ? 1 : 2;
            row.Difficultyunlocked = i < 3 ? 0 : 1021;
            row.DifficultyId = 50 + i;
            row.PushTowertalent = i ? 1 : 0;
            row.Talentrefresh = {0, 20, -1};
            row.PushTowermonstergroup = {1};
            row.CombatPowerAdd = 1.5f;
        });
        PutRows<DRRoadOfTrialTalentStrategy>(1, [](DRRoadOfTrialTalentStrategy& row, int) {
            row.Id = 1;
            row.TalentWeights = {80, 20};
            row.Talentordinary = {1, 2, 5};
            row.Talentrare = {3, 4};
        });
        PutRows<DRRoadOfTrialTalentLib>(5, [](DRRoadOfTrialTalentLib& row, int i) {
            // The last talent needs a hero that the player does not own.
            row.Id = i + 1;
            row.TalentWeights = 10;
            row.TalentRole = i == 4 ? 1005 : 0;
            row.TalentType = TalentTypeEnum::AddRocketNumber_1011;
            row.Talentvalue = 2;
            row.Talentaddition = 100;
        });
        PutRows<DRRoadOfTrialStrategy>(1, [](DRRoadOfTrialStrategy& row, int) {
            row.Id = 1;
            row.MonsterConfiguration = {{9, 1}};
            row.Integral = 40;
            row.CombatPower = 101;
        });
        PutRows<DRRoadOfTrialEnemyLib>(1, [](DRRoadOfTrialEnemyLib& row, int) {
            row.Id = 9;
            row.MonsterInfo = {{1101, 30}};
        });
        // Two daily rewards and three packs for sale.
        PutRows<DRTrialLandRewardLib>(5, [](DRTrialLandRewardLib& row, int i) {
            row.Id = i + 1;
            row.Typeofactivity = i < 2 ? 1 : 2;
            row.PushTowerdifficulty = 1;
            row.ClimbthetowerLayers = 100 + (i < 2 ? i : i - 2);
            row.Climbthetoweraward = {{1, 1001, 10}};
            row.Purchases = 2;
            row.Currentpricediamonds = 30;
        });
        Game.ToLobby();
        Events.On<TrialRoadLayerEvent>(
            [this](const auto& event) { Calls += Format("layer {0};", event.CurrentLayer); });
        Events.On<TrialRoadChallengeEvent>(
            [this](const auto& event) { Calls += Format("run {0};", event.ChallengeNum); });
    }
    void Restart() { Tower.LoadText(Tower.ModuleText()); }
    void Clear(int layers)
    {
        for (int i = 0; i < layers; ++i) {
            Tower.UpdateTalentAndRoleInfo();
            Tower.UpdateDbData(1, 40);
        }
    }
};

}

TEST_F(TowerTest, InterruptedRunCanBeResumedUntilTheNextDay)
{
    Tower.ReSetLayer();
    The<RoleTalentManager>().AddTalent(3);
    Clear(2);
    The<RoleTalentManager>().ClearTalent(); // simulates a restart of the game
    Restart();
    EXPECT_TRUE(CanResumeTower());
    Tower.ReSetLayer();
    The<RoleTalentManager>().DealReconnectTalent(Tower.GetTalentInfos());
    EXPECT_TRUE(The<RoleTalentManager>().HasTalentById(3));
    EXPECT_EQ(Tower.GetCurrentLayer(), 3);
    EXPECT_TRUE(Tower.IsTopLayer());
    EXPECT_EQ(Tower.GetRewardInfo()->Number, 80);

    // A run that is not resumed counts as one of today's runs, and the next run starts at the first layer.
    const int gold = The<ItemManager>().GetItemNum(ItemIdEnum::Gold);
    Tower.RefuseReConnect();
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::Gold), gold + 80);
    EXPECT_FALSE(CanResumeTower() || Tower.GetRewardInfo());
    EXPECT_EQ(Tower.GetCurrentLayer(), 1);
    Clear(1);
    Tower.UpdateChalleng();
    Tower.UpdateChalleng(); // the second call is ignored: no runs are left today
    EXPECT_FALSE(Tower.HasChalleng());
    Game.Run(0.1f);
    EXPECT_EQ(Calls, "layer 1;layer 2;run 1;layer 1;run 2;");

    The<engine::Calendar>().Set(DateTime::Parse("2024-05-02 06:00"));
    const int bills = The<ItemManager>().GetItemNum(1001);
    Tower.Tick(); // pays the gold of the interrupted run and the rewards of two layers
    Tower.Tick();
    EXPECT_FALSE(CanResumeTower() || Tower.GetRewardInfo());
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::Gold), gold + 80 + 40);
    EXPECT_EQ(The<ItemManager>().GetItemNum(1001), bills + 20);
    EXPECT_EQ(Tower.GetSweepChalleng(), 2);
    EXPECT_EQ(Tower.GetCurrentLayer(), 1);
    EXPECT_EQ(Tower.GetTrialLandHelpRewardInfo().HighestLayer, 2);
    EXPECT_EQ(Tower.GetTrialLandDailyRewardInfo().CurrentLayer, 0);
    Clear(1); // counts as today's progress, although layer 2 was reached before
    EXPECT_EQ(Tower.GetTrialLandDailyRewardInfo().CurrentLayer, 1);
    EXPECT_EQ(Tower.GetHighestLayer(), 2);
}

TEST_F(TowerTest, NextDifficultyNeedsItsStage)
{
    Clear(2);
    Tower.SetPass();
    const auto info = Tower.GetVOTrialLandInfo();
    EXPECT_TRUE(info.Pass);
    EXPECT_EQ(info.NextLayerUnlockStage, "1-2 Corner Shop");
    The<ChapterManager>().StagePass(1011);
    Game.Run(0.1f);
    EXPECT_EQ(Tower.GetVOTrialLandInfo().TotalLayer, 3);
    The<engine::Calendar>().Set(DateTime::Parse("2024-05-02 06:00")); // layer 4 is still locked on the next day
    Tower.Tick();
    The<ChapterManager>().StagePass(1021);
    Game.Run(0.1f);
    EXPECT_EQ(Tower.GetCurrentLayer(), 4);
    EXPECT_EQ(Tower.GetVOTrialLandInfo().TotalLayer, 6);
    // Rewards of the previous difficulty are no longer available.
    EXPECT_TRUE(Tower.GetTrialLandDailyRewardInfo().DailyReward.empty());
    Clear(2);
    Tower.SetPass(); // wins the top layer of the highest difficulty
    EXPECT_FALSE(Tower.GetVOTrialLandInfo().Pass);
}

// A newer version of the game can have more layers than this one.
TEST_F(TowerTest, TopLayerNeverLowersTheRecord)
{
    TrialLandSave save;
    ReadModule(Tower.ModuleText(), save);
    save.TrialLandInfo.HighestLayer = 28;
    Tower.LoadText(ModuleText(save));
    Clear(2);
    Tower.SetPass();
    EXPECT_EQ(Tower.GetHighestLayer(), 28);
    EXPECT_EQ(Tower.GetCurrentPassLayer(), 3);
}

// Clearing the top layer starts the next difficulty at once, but rewards that are ready must remain.
TEST_F(TowerTest, NextDifficultyKeepsReadyRewards)
{
    The<ChapterManager>().StagePass(1011);
    The<ChapterManager>().StagePass(1021);
    Clear(2);
    Tower.SetPass();
    EXPECT_EQ(Tower.GetCurrentLayer(), 4);
    const int bills = The<ItemManager>().GetItemNum(1001);
    EXPECT_TRUE(Tower.DailyRewardRedTag());
    Tower.ReceiveDailyReward();
    EXPECT_EQ(The<ItemManager>().GetItemNum(1001), bills + 20);
    EXPECT_TRUE(Tower.GetTrialLandDailyRewardInfo().DailyReward.empty());

    The<engine::Calendar>().Set(DateTime::Parse("2024-05-02 06:00"));
    Tower.Tick();
    EXPECT_FALSE(Tower.DailyRewardRedTag()); // rewards of the previous difficulty are no longer available
}

TEST_F(TowerTest, OffersOnlyTalentsNotTakenYet)
{
    EXPECT_FALSE(Tower.ExtractTalentInfo(3, 0)); // the first layer offers no talents
    Clear(1);
    for (int redrawn = 0; redrawn < 4; ++redrawn) {
        const auto offer = Tower.ExtractTalentInfo(3, redrawn);
        std::set<int> ids;
        for (const auto& card : offer->TalentList) ids.insert(card.TalentId);
        EXPECT_EQ(ids.size(), 3u);
        EXPECT_FALSE(ids.contains(5));
        EXPECT_GE(ids.contains(3) + ids.contains(4), std::min(redrawn, 2));
    }
    auto& talents = The<RoleTalentManager>();
    size_t left = 4;
    for (const int taken : {1, 3, 4, 2}) {
        talents.AddTalent(taken);
        EXPECT_EQ(Tower.ExtractTalentInfo(3, 1)->TalentList.size(), std::min<size_t>(--left, 3));
    }
    talents.AddTalent(2);
    EXPECT_EQ(talents.GetTalentValueByType(TalentTypeEnum::AddRocketNumber_1011), 10);
    const auto lists = talents.GetVOHaveTalentInfo();
    EXPECT_EQ(lists.back().RoleId, 0);
    ASSERT_EQ(lists.back().TalentList.size(), 4u);
    EXPECT_EQ(lists.back().TalentList[3].Number, 2);
    const int power = talents.GetAttckNumber();
    talents.ClearTalent();
    EXPECT_NEAR(float(talents.GetAttckNumber()) * 1.5f, float(power), 2);

    const auto groups = Tower.GetVOTrialLandMonsterSelelctInfo();
    ASSERT_EQ(groups.size(), 1u);
    EXPECT_EQ(groups[0].AttackValue, 151);
    EXPECT_EQ(groups[0].Monsters[0].MonsterNumber, 30);
    EXPECT_EQ(groups[0].Reward.Num, 40);
}

TEST_F(TowerTest, RewardsNeedTheirLayerAndPrice)
{
    auto& bag = The<ItemManager>();
    bag.RemoveItemHas(1002, "test");
    EXPECT_FALSE(Tower.DailyRewardRedTag() || Tower.HelpRewardRedTag());
    Clear(2);
    EXPECT_TRUE(Tower.DailyRewardRedTag());
    EXPECT_FALSE(Tower.HelpRewardRedTag()); // no red dot: too few diamonds
    const int bills = bag.GetItemNum(1001);
    // Collects both rewards at once; the second call does nothing.
    Tower.ReceiveDailyReward();
    Tower.ReceiveDailyReward();
    EXPECT_EQ(bag.GetItemNum(1001), bills + 20);

    EXPECT_FLOAT_EQ(Tower.GetTrialLandHelpRewardInfo().Progress, 2);
    EXPECT_FALSE(Tower.BuyHelpReward(3)); // refused: too few diamonds
    bag.AddItem(1002, 100, "test");
    EXPECT_TRUE(Tower.HelpRewardRedTag());
    EXPECT_FALSE(Tower.BuyHelpReward(5)); // refused: layer not reached
    EXPECT_TRUE(Tower.BuyHelpReward(3) && Tower.BuyHelpReward(3));
    EXPECT_FALSE(Tower.BuyHelpReward(3)); // refused: sold out
    EXPECT_EQ(bag.GetItemNum(1002), 40);
    EXPECT_EQ(bag.GetItemNum(1001), bills + 40);
    EXPECT_EQ(Tower.GetTrialLandHelpRewardInfo().Rewards[0].RewardStatus, 3);
}

// Uses the pages of a run during a battle: redraws three talents, takes one twice, chooses one of two enemy groups,
// and pauses.
TEST(Tower, RunPagesCallBackWithTheChoice)
{
    TestGame game({.IsToLobby = false}); // does not enter the lobby yet, so that table rows can be replaced first
    PutRows<DRBattleBaseRoadOfTrial>(2, [](DRBattleBaseRoadOfTrial& row, int i) {
        row.Id = 100 + i;
        row.PushTowerlayers = i + 1;
        row.PushTowerdifficulty = 1;
        row.PushTowertalent = 1;
        row.Talentrefresh = {0, -1};
        row.DoubletalentWay = 30;
        row.PushTowermonstergroup = {1, 2};
    });
    PutRows<DRRoadOfTrialStrategy>(2, [](DRRoadOfTrialStrategy& row, int i) {
        row.Id = i + 1;
        row.MonsterConfiguration = {{9, 1}};
        row.Integral = 40 * (i + 1);
        row.Monsterdifficulty = i;
    });
    PutRows<DRRoadOfTrialEnemyLib>(1, [](auto& row, int) {
        row.Id = 9;
        row.MonsterInfo = {{1101, 30}};
    });
    PutRows<DRTrialLandRewardLib>(2, [](DRTrialLandRewardLib& row, int i) {
        row.Id = i + 1;
        row.Typeofactivity = i + 1;
        row.PushTowerdifficulty = 1;
        row.ClimbthetowerLayers = 100;
        row.IconID = 1;
        row.Climbthetoweraward = {{1, 1001, 10}};
        row.Purchases = 2;
        row.Currentpricediamonds = 30;
    });
    game.ToLobby();
    auto& forms = The<engine::Forms>();
    ASSERT_TRUE(game.Open(UIFormId::TrialLandForm));
    EXPECT_EQ(game.At("TrialLandForm.currentLayer.layer").Text(), "1/2");
    game.Press("TrialLandForm.dailyRewardBtn");
    engine::Widget& tip = game.At("TrialLandForm.dailyReward.dailyReward.rewardInfo");
    game.Press("TrialLandForm.dailyReward.dailyReward.rewardList.0");
    EXPECT_TRUE(tip.IsShown());
    EXPECT_EQ(tip.At("list").CellCount(), 1);
    game.Press("TrialLandForm.dailyReward.dailyReward.tipsClose");
    EXPECT_FALSE(tip.IsShown());
    game.Press("TrialLandForm.dailyReward.dailyReward.close");
    game.Press("TrialLandForm.helpRewardBtn");
    EXPECT_EQ(game.At("TrialLandForm.helpReward.panel.reward").CellCount(), 1);
    forms.Close(UIFormId::TrialLandForm);

    EnterStage(1011);
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::BattleForm) != nullptr; });
    game.Run(1);
    The<ItemManager>().AddItem(ItemIdEnum::Diamond, 100, "test");
    const int diamonds = The<ItemManager>().GetItemNum(ItemIdEnum::Diamond);
    int chosen = 0;
    const std::string talents = "TrialLandBuffSelectForm.";
    engine::Scope adverts;
    Outcome outcome{};
    HasAdvert.SetHandler(adverts, [] { return true; });
    ShowAds.SetHandler(adverts, [&](AdvertCallback callback, const std::string&, BattleModeEnum, int) {
        callback(outcome);
        return true;
    });
    game.Open(UIFormId::TrialLandBuffSelectForm, std::function<void()>([&] { ++chosen; }));
    game.Press(talents + "main.changeBtn");
    for (const Outcome next :
         // The button that replaces the offered talents stays visible until the player has watched an advert.
         {Outcome::NotStarted, Outcome::Failed, Outcome::Done}) {
        outcome = next;
        game.Run(0.3f); // wait: the button ignores quick second taps
        EXPECT_TRUE(game.At(talents + "main.changeBtn").IsVisible());
        game.Press(talents + "main.changeBtn");
    }
    EXPECT_FALSE(game.At(talents + "main.changeBtn").IsVisible());
    for (const std::string card : {"item_0", "item_1"}) { // a tap on another card replaces the choice
        game.Press(talents + "main.itemCom." + card);
        game.Run(0.4f);
        EXPECT_EQ(game.At(talents + "confirmPanel.confirmItem.name").Text(),
                  game.At(talents + "main.itemCom." + card + ".name").Text());
    }
    EXPECT_EQ(chosen, 0);
    const bool isDouble = game.At(talents + "confirmPanel").PageIndex("double") == 1;
    game.Press(talents + (isDouble ? "confirmPanel.doubleBtn" : "confirmPanel.confirmBtn"));
    EXPECT_EQ(chosen, 1);
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::Diamond), diamonds - (isDouble ? 30 : 0));
    const auto taken = The<RoleTalentManager>().GetTalentIdLibs();
    EXPECT_EQ(taken.Count(), 1);

    int gold = 0;
    game.Open(UIFormId::TrialLandMonsterSelectForm,
              TrialLandMonsterSelectForm::Callback([&](const auto& group) { gold = group.Reward.Num; }));
    game.Press("TrialLandMonsterSelectForm.groups.monster_1.challengeBtn");
    EXPECT_EQ(gold, 80);

    game.Open(UIFormId::TrialLandPauseForm);
    EXPECT_TRUE(The<engine::Clock>().IsPaused());
    game.Press("TrialLandPauseForm.panel.closeBtn");
    EXPECT_FALSE(The<engine::Clock>().IsPaused() || forms.Find(UIFormId::TrialLandPauseForm));
}
