#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/item_manager.h"
#include "tests/game/battle/battle_game.h"

using namespace battles;

namespace {

int Held(ItemIdEnum item) { return The<ItemManager>().GetItemNum(item); }

const std::string Page = "DailyMissionDetailsForm.", First = Page + "list.Item_0.";

// What a stage offers, from its place, its neighbour and the day's sweeps.
TEST(Adventure, TheButtonOfAStage)
{
    using enum StageOffer;
    const struct {
        std::vector<int> States;
        int Sweeps, Most;
        std::vector<StageOffer> Offers;
    } cases[] = {{{1, 1, 0}, 3, 3, {Challenge, Challenge, Locked}},
                 {{2, 2, 1}, 3, 3, {Nothing, Sweep, Challenge}},
                 {{2, 2, 0}, 2, 3, {Nothing, PaidSweep, Locked}},
                 {{2, 2}, 0, 3, {AdSweep, AdSweep}},
                 {{2, 2}, 0, 0, {Nothing, Sweep}},
                 {{0}, 3, 3, {Locked}}};
    for (const auto& it : cases) {
        VODailyMissionInfo mission;
        mission.SweepTimes = it.Sweeps, mission.MaxSweepTimes = it.Most;
        for (const int state : it.States) mission.DailyMissionStageInfoList.emplace_back().State = state;
        std::vector<StageOffer> offers;
        for (size_t i = 0; i < it.States.size(); ++i) offers.push_back(mission.OfferOf(i));
        EXPECT_EQ(offers, it.Offers);
    }
}

// As a player goes: the tab opens, the card, the stage, the team, the spiders; then he is where he came from, richer,
// and the next time somebody else may go.
TEST(Adventure, ToTheSpidersAndBack)
{
    BattleGame game;
    const auto tab = [&] { return game.At("MenuForm.bottomCom.adventure").Page(); };
    EXPECT_EQ(tab(), 0);
    for (int stage = 1011; stage <= 1081; stage += 10) The<ChapterManager>().StagePass(stage);
    game.ClearLobby();
    EXPECT_EQ(tab(), 1);
    game.Press("MenuForm.bottomCom.adventure");
    game.Run(1);
    EXPECT_EQ(game.At("DailyMissionForm.list").Count(), 2); // the others wait for their battles
    game.Press("DailyMissionForm.list.Item_0.click");
    game.Run(1);
    const auto state = [&] { return StageOffer(game.At(Page + "list.Item_0").Page("state")); };
    EXPECT_EQ(state(), StageOffer::Challenge);
    const int parts = Held(ItemIdEnum(2002));
    const_cast<DRBattleBaseSpider&>(GetDRBattleBaseSpider(100001)).TargetKillNumber = 5;
    game.Press(First + "challenge");
    game.Run(0.5f);
    game.Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
    game.RunTo<ProcedureBattle>();
    game.ToFight();
    game.RunUntil([&] { return !game.Awake().empty(); });
    game.KillAll();
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr; });
    game.Run(4);
    EXPECT_EQ(game.At("FinishForm.ContentText").Text(), "5 of 5 put down");
    game.Press("FinishForm.ContinueBtn");
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::DailyMissionDetailsForm) != nullptr; });
    game.Run(1);
    EXPECT_EQ(Held(ItemIdEnum(2002)), parts + 2);

    // The first sweep of a day is free, the next one costs.
    EXPECT_EQ(state(), StageOffer::Sweep);
    game.Press(First + "sweep");
    game.Run(1);
    The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
    EXPECT_EQ(Held(ItemIdEnum(2002)), parts + 4);
    EXPECT_EQ(state(), StageOffer::PaidSweep);
    EXPECT_EQ(game.At(First + "diamond.num").Text(), "10");
    const int gems = Held(ItemIdEnum::Diamond);
    game.Press(First + "diamond");
    game.Run(1);
    EXPECT_EQ(Held(ItemIdEnum::Diamond), gems - 10);
    EXPECT_EQ(Held(ItemIdEnum(2002)), parts + 6);
}

}
