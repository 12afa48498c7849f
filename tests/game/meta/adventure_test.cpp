/*
 * Tests the daily missions, first the rule for a stage's button on hand-made data, then whole
 * missions played through the lobby's own buttons. A played test notes an item count, starts the
 * mission from its page, brings the battle to an end by killing enemies or moving the hero, and
 * continues from the finish form. Only then does it compare the count and the button's new state.
 * AdventureGame holds the steps that these tests share, to be called in the order OpenCard,
 * StartMission, ReturnTo. Some tests edit a data row before the start to make the battle short.
 */
#include "engine/app/settings.h"
#include "engine/world/world.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/setting_keys.h"
#include "game/data/rows/progress.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/data/put_rows.h"

using namespace battles;

namespace {

int OwnedCount(ItemIdEnum item) { return The<ItemManager>().GetItemNum(item); }

// Page is initialised before First, which is built from it. Both end with a dot, so the name of a
// child can be appended directly.
const std::string Page = "DailyMissionDetailsForm.", First = Page + "list.Item_0.";

// The button of a stage depends on its state, the state of the next stage and the sweeps left today.
TEST(Adventure, StageButtonDependsOnProgressAndSweeps)
{
    using enum StageButton;
    // In these rows, state 0 is locked, 1 can be challenged and 2 is won. In the second row, {2,
    // 2, 1} with 3 of 3 sweeps left, the first stage offers nothing because the next one is won
    // too, the second can be swept, and the third is still to be challenged. With 2 of 3 left, the
    // sweep has to be paid; with 0 of 3, even the first stage offers one for an advert. A maximum
    // of 0 gives the plain sweep again.
    const struct {
        std::vector<int> States;
        int Sweeps, MaxSweeps;
        std::vector<StageButton> Offers;
    } cases[] = {{{1, 1, 0}, 3, 3, {Challenge, Challenge, Locked}},
                 {{2, 2, 1}, 3, 3, {Nothing, Sweep, Challenge}},
                 {{2, 2, 0}, 2, 3, {Nothing, PaidSweep, Locked}},
                 {{2, 2}, 0, 3, {AdSweep, AdSweep}},
                 {{2, 2}, 0, 0, {Nothing, Sweep}},
                 {{0}, 3, 3, {Locked}}};
    for (const auto& it : cases) {
        VODailyMissionInfo mission;
        mission.SweepTimes = it.Sweeps;
        mission.MaxSweepTimes = it.MaxSweeps;
        for (const int state : it.States) mission.DailyMissionStageInfoList.emplace_back().State = state;
        std::vector<StageButton> offers;
        // Asked only after the list is complete, because a button also depends on the stage behind
        // it.
        for (size_t i = 0; i < it.States.size(); ++i) offers.push_back(mission.ButtonOf(i));
        EXPECT_EQ(offers, it.Offers);
    }
}

// Presses the same buttons as a player: starts the first spider mission, wins it and returns with the reward.
TEST(Adventure, SpiderMissionGrantsRewardAndReturnsToItsPage)
{
    BattleGame game;
    const auto tab = [&] { return game.At("MenuForm.bottomCom.adventure").PageIndex(); };
    EXPECT_EQ(tab(), 0);
    // Passes eight stages: 1011, 1021 and so on up to 1081. The adventure tab must change from
    // page 0 to page 1 through this.
    for (int stage = 1011; stage <= 1081; stage += 10) The<ChapterManager>().StagePass(stage);
    game.ClearLobby();
    EXPECT_EQ(tab(), 1);
    game.Press("MenuForm.bottomCom.adventure");
    game.Run(1);
    EXPECT_EQ(game.At("DailyMissionForm.list").CellCount(), 5);
    game.Press("DailyMissionForm.list.Item_0.click");
    game.Run(1);
    // Reads the widget anew on each call, so the same lambda serves before the battle and after
    // each sweep. The cast requires that the controller's pages have the same order as
    // StageButton.
    const auto state = [&] { return StageButton(game.At(Page + "list.Item_0").PageIndex("state")); };
    EXPECT_EQ(state(), StageButton::Challenge);
    const int parts = OwnedCount(ItemIdEnum(2002));
    // Must precede the start of the mission. The text "5 of 5 put down" on the finish form depends
    // on this number.
    Edit(GetDRBattleBaseSpider(100001)).TargetKillNumber = 5;
    game.Press(First + "challenge");
    game.Run(0.5f);
    game.Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
    game.RunTo<ProcedureBattle>();
    game.WaitForFight();
    // KillAll needs enemies that are already active, so the test waits for the first of them.
    game.RunUntil([&] { return !game.ActivatedEnemies().empty(); });
    game.KillAll();
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr; });
    game.Run(4);
    EXPECT_EQ(game.At("FinishForm.ContentText").Text(), "5 of 5 put down");
    game.Press("FinishForm.ContinueBtn");
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::DailyMissionDetailsForm) != nullptr; });
    game.Run(1);
    EXPECT_EQ(OwnedCount(ItemIdEnum(2002)), parts + 2);

    // The first sweep of a day is free, further sweeps cost diamonds.
    EXPECT_EQ(state(), StageButton::Sweep);
    game.Press(First + "sweep");
    game.Run(1);
    // The reward form must be gone before the next button on the page below is pressed.
    The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
    EXPECT_EQ(OwnedCount(ItemIdEnum(2002)), parts + 4);
    EXPECT_EQ(state(), StageButton::PaidSweep);
    EXPECT_EQ(game.At(First + "diamond.num").Text(), "10");
    const int diamonds = OwnedCount(ItemIdEnum::Diamond);
    game.Press(First + "diamond");
    game.Run(1);
    EXPECT_EQ(OwnedCount(ItemIdEnum::Diamond), diamonds - 10);
    EXPECT_EQ(OwnedCount(ItemIdEnum(2002)), parts + 6);
}

// A player who has unlocked the adventure page and has the player level that its missions require.
struct AdventureGame : BattleGame {
    explicit AdventureGame(int level = 6)
    {
        for (int stage = 1011; stage <= 1081; stage += 10) The<ChapterManager>().StagePass(stage);
        Grow(level);
    }
    // Adds experience in steps of 200 until the level is reached. A player who already has the
    // level gets none, but the lobby is still cleared, so the menu can be used afterwards.
    void Grow(int level)
    {
        while (The<PlayerManager>().GetPlayerLevel() < level) The<PlayerManager>().AddPlayerExp(200);
        Run(0.5f);
        ClearLobby();
    }
    // Expects the menu to be in front. The card is an index into the list: 1 is the escape
    // mission, 2 the gun mission and 3 the tower. Scrolling comes before the press to bring the
    // cell into view.
    void OpenCard(int card)
    {
        Press("MenuForm.bottomCom.adventure");
        Run(1);
        At("DailyMissionForm.list").ScrollTo(card);
        Press(Format("DailyMissionForm.list.Item_{0}.click", card));
        Run(1);
    }
    // Takes the full path of the button, because the tower starts from another page than the other
    // missions. It returns as soon as the battle procedure is entered; the caller still has to
    // wait for the fight.
    void StartMission(const std::string& button)
    {
        Press(button);
        Run(0.5f);
        Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
        RunTo<ProcedureBattle>();
    }
    // Leaves the battle with the button of the finish form, which must reopen `page`.
    void ReturnTo(UIFormId page)
    {
        RunUntil([] { return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr; });
        Run(4);
        Press("FinishForm.ContinueBtn");
        RunUntil([page] { return The<engine::Forms>().Find(page) != nullptr; });
        Run(1);
    }
};

// Player level 4 unlocks the escape mission. Items collected during the battle are granted in addition to its reward.
TEST(Adventure, EscapeMissionGrantsCollectedItemsToo)
{
    AdventureGame game;
    The<engine::Settings>().Set(Constant::Setting::IsPlotUsedRunaway, true);
    game.OpenCard(1);
    game.StartMission(First + "challenge");
    game.WaitForFight();
    game.Run(0.5f);
    const int bills = OwnedCount(ItemIdEnum::Bill);
    // The order matters: reaching "End" wins the mission, so the pickup has to be visited first.
    // The short run after each move gives the game time to notice the new position.
    for (const char* path : {"拾取物点/1", "End"}) {
        The<BattleManager>().GetMainRole()->Object().SetPosition(The<engine::World>().Find(path)->Position());
        game.Run(0.2f);
    }
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
    game.ReturnTo(UIFormId::DailyMissionDetailsForm);
    // A lower bound of 265 more bills, so picking up further ones does no harm.
    EXPECT_GE(OwnedCount(ItemIdEnum::Bill), bills + 250 + 15);
    EXPECT_EQ(StageButton(game.At(Page + "list.Item_0").PageIndex("state")), StageButton::Sweep);
}

// Player level 5 unlocks the gun mission.
TEST(Adventure, GunMissionGrantsRewardAndReturnsToItsPage)
{
    AdventureGame game;
    game.OpenCard(2);
    const int experience = OwnedCount(ItemIdEnum(2001));
    // Leaves a single entry in the list, so that one KillAll is enough to win.
    Edit(GetDRBattleBaseMiniGun(300001)).NaturalRefresh = {{4, 0, 0, 0, 0, 0}};
    game.StartMission(First + "challenge");
    game.WaitForFight();
    game.KillAll();
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
    game.ReturnTo(UIFormId::DailyMissionDetailsForm);
    EXPECT_EQ(OwnedCount(ItemIdEnum(2001)), experience + 300);
    EXPECT_EQ(StageButton(game.At(Page + "list.Item_0").PageIndex("state")), StageButton::Sweep);
}

// The trial tower has its own page, where a run starts and ends.
TEST(Adventure, TowerRunGrantsGoldAndReturnsToItsPage)
{
    // Level 1 keeps the tower locked for the first check. Grow(6) then unlocks it in the same
    // game.
    AdventureGame game(1);
    game.Press("MenuForm.bottomCom.adventure");
    game.Run(1);
    // locked: needs a higher player level
    EXPECT_EQ(game.At("DailyMissionForm.list.Item_3.click.com").PageIndex(), 0);
    game.Press("MenuForm.bottomCom.battle");
    game.Grow(6);
    auto& test = The<::game::Test::TestComponent>();
    test.RoleStopFire = test.IsRoleInvincible = true;
    game.OpenCard(3);
    EXPECT_EQ(game.At("TrialLandForm.currentLayer.layer").Text(), "1/10");
    const int gold = OwnedCount(ItemIdEnum::Gold);
    game.StartMission("TrialLandForm.currentLayer.beginBattleBtn");
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::TrialLandMonsterSelectForm) != nullptr; });
    game.Run(0.5f);
    game.Press("TrialLandMonsterSelectForm.groups.monster_1.challengeBtn");
    game.RunUntil([&] { return !game.ActivatedEnemies().empty(); });
    // All enemies must spawn beyond x = 30.
    for (const Enemy* enemy : game.ActivatedEnemies()) EXPECT_GT(enemy->Object().Position().X, 30);
    EXPECT_GT(The<BattleManager>().GetMainRole()->Object().Position().X, 30);
    int frame = 0;
    // The condition plays the run: each poll acts with a rising frame number and kills enemies
    // before it asks whether the battle is over.
    game.RunUntil(
        [&] {
            ActInBattle(frame++);
            game.Kill();
            return The<BattleManager>().IsBattleFinish();
        },
        400);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
    // Read while the battle still exists, since ReturnTo leaves it. The check against 150 makes
    // sure that the comparison of the gold below isn't met by an empty purse.
    const int purse = The<BattleManager>().Battle().StageConfig().RewardCommon.at(0).Number;
    EXPECT_GT(purse, 150);
    game.ReturnTo(UIFormId::TrialLandForm);
    EXPECT_EQ(OwnedCount(ItemIdEnum::Gold), gold + purse);
    // page 1: another run is allowed today
    EXPECT_EQ(game.At("TrialLandForm.currentLayer.beginBattleBtn").PageIndex(), 1);
}

}
