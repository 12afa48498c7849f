/*
 * Checks the page that follows a battle: its rewards, doubling them by advert or ticket, the
 * advice after a defeat, and the ways back to the lobby. Only the first test reaches the page by
 * playing a battle to its end; the others open it directly with a FinishFormData made of a result
 * and a stage. This works because opening the page after a victory is itself what grants the
 * rewards. Each test builds its own TestGame, lets game time pass with Run so that the page can
 * animate, and then compares the widgets with the state of the managers behind The<>.
 */
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "game/battle/finish/finish_data.h"
#include "game/core/adverts.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/scene_events.h"
#include "game/core/setting_manager.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/lobby_entry.h"
#include "game/meta/activities/task_popups.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/records/activity_records.h"
#include "game/sdk/sdk_component.h"
#include "tests/game/data/put_rows.h"
#include "tests/game/held_advert.h"
#include "tests/game/lobby/won_stages.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

static int ItemCount(ItemIdEnum item) { return The<ItemManager>().GetItemNum(item); }

// The whole loop: lobby, team, battle, rewards, and the map with its progress.
TEST(Loop, FirstStagePaysOnce)
{
    // The checks below need this battle to be won, so its course must not depend on chance.
    TestGame game({.Seed = 7});
    int opened = 0, passed = 0;
    // Declared after the counters, so it is destroyed before them; the handlers hold references to
    // both.
    engine::Scope events;
    events.On<engine::FormOpened>([&](const auto& form) { opened += form.Id == int(UIFormId::FinishForm); });
    events.On<StagePassEvent>([&](const auto&) { ++passed; });
    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    game.Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
    game.RunTo<ProcedureBattle>();
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr; }, 300);
    game.Run(4);
    EXPECT_EQ(game.At("FinishForm").PageIndex(), 1); // 1: won, and no advert is offered to double the rewards
    EXPECT_EQ(game.At("FinishForm.ExpPanel.ExpAddText").Text(), "+40");
    // Read while the page is still open and compared again in the lobby: leaving must not pay a
    // second time.
    const int bills = ItemCount(ItemIdEnum::Bill);
    EXPECT_GE(bills, 120);
    EXPECT_GE(ItemCount(ItemIdEnum::ROLE_EXP), 50);
    // A new game has no bills, so the amount in the first reward cell equals the whole balance.
    EXPECT_EQ(game.At("FinishForm.RewardsPanel.RewardsList.0.number").Text(), std::to_string(bills));
    EXPECT_EQ(The<PlayerManager>().GetPlayerInfo().PlayerExp, 40);

    game.Press("FinishForm.ContinueBtn");
    ASSERT_TRUE(game.ToLobby());
    game.Run(1);
    EXPECT_EQ(opened, 1);
    EXPECT_EQ(passed, 1);
    EXPECT_FALSE(The<engine::Clock>().IsPaused());
    EXPECT_EQ(ItemCount(ItemIdEnum::Bill), bills);
    EXPECT_EQ(The<ChapterManager>().GetUnlockedHighestStageId(1), 1021);
}

// A watched advert doubles the rewards once, even if its end is reported several times or after the page has closed.
TEST(Finish, WatchedAdvertDoublesOnce)
{
    TestGame game;
    The<engine::Forms>().Close(UIFormId::MenuForm); // else the lobby would announce the player's new level
    // The test itself answers the advert through this object, so it can choose when the end is
    // reported, and how often.
    HeldAdvert advert;
    struct {
        const char* Name;
        // One entry for each report of the advert's end; true means that the reward was earned.
        std::vector<bool> Outcomes;
        bool IsPageClosed;
        // Bills is the gain since before the page opened: 100 from the page, plus 100 if doubled.
        // Two successful reports therefore give 200, not 300. Cells is not read when the page has
        // been closed.
        int Bills, Cells;
    } cases[] = {{"closed early", {false}, false, 100, 3},
                 {"watched, and told twice", {true, true}, false, 200, 4},
                 {"watched, but the page has gone", {true}, true, 200, 0}};
    for (const auto& testCase : cases) {
        SCOPED_TRACE(testCase.Name);
        // All cases share one game and the balance keeps growing, so each case measures only its
        // own gain.
        const int before = ItemCount(ItemIdEnum::Bill);
        game.Open(UIFormId::FinishForm,
                  FinishFormData{BattleFinishResultEnum::MISSION_SUCESS, The<ChapterManager>().GetVOStageInfo(1031)});
        game.Run(3);
        // The page has paid the plain reward before the button is pressed, so the advert only has
        // to add the second 100.
        EXPECT_EQ(ItemCount(ItemIdEnum::Bill) - before, 100);
        game.Press("FinishForm.DoubleRewardBtn");
        // Closes the page between the request and its answer. The answer then finds no page to
        // update, but the bills must still arrive.
        if (testCase.IsPageClosed) The<engine::Forms>().Close(UIFormId::FinishForm);
        game.Run(0.2f);
        for (const bool isEarned : testCase.Outcomes) advert.Answer(isEarned ? Outcome::Done : Outcome::Failed);
        game.Run(1);
        EXPECT_EQ(ItemCount(ItemIdEnum::Bill) - before, testCase.Bills);
        if (testCase.IsPageClosed) continue;
        EXPECT_EQ(game.At("FinishForm.RewardsPanel.RewardsList").CellCount(), testCase.Cells);
        // Expected after a failed advert as well as a successful one, so the player is not stuck
        // on the page.
        EXPECT_TRUE(game.At("FinishForm.Receive").IsShown());
        // The next case needs a newly opened page; the short run lets this one finish closing.
        The<engine::Forms>().Close(UIFormId::FinishForm);
        game.Run(0.1f);
    }
}

// The player declines to use a ticket, and can then choose again.
TEST(Finish, DecliningATicketKeepsTheOffer)
{
    TestGame game;
    // No advert is answered in this test, so the extra bills at the end can come only from the
    // ticket.
    HeldAdvert advert;
    The<ItemManager>().AddItem(ItemIdEnum::ADS_TICKET, 1, "test");
    game.Open(UIFormId::FinishForm,
              FinishFormData{BattleFinishResultEnum::MISSION_SUCESS, The<ChapterManager>().GetVOStageInfo(1031)});
    game.Run(3);
    // Taken after the page has paid, so the comparisons below see the doubling alone.
    const int bills = ItemCount(ItemIdEnum::Bill);
    game.Press("FinishForm.DoubleRewardBtn");
    game.Run(0.3f);
    // The Escape key closes the question about the ticket.
    The<engine::Input>().Feed({.Kind = engine::InputEvent::Type::KeyDown, .Key = engine::KeyCode::Escape});
    game.Run(0.3f);
    // Closing the question pays nothing. The second press below then shows that the button still
    // works.
    EXPECT_EQ(ItemCount(ItemIdEnum::Bill), bills);
    game.Press("FinishForm.DoubleRewardBtn");
    game.Run(0.3f);
    game.Press("AdsTicketForm.TipPanel.UseBtn");
    game.Run(0.3f);
    EXPECT_EQ(ItemCount(ItemIdEnum::Bill), bills + 100);
    EXPECT_EQ(ItemCount(ItemIdEnum::ADS_TICKET), 0);
    EXPECT_FALSE(game.At("FinishForm.DoubleRewardBtn").IsShown());
}

// The page after a defeat can open while the finger still steers.
TEST(Finish, DefeatPageIgnoresTheSteeringFinger)
{
    TestGame game;
    int left = 0;
    engine::Scope events;
    events.On<BackToMenu>([&] { ++left; });
    game.Open(UIFormId::FinishForm,
              FinishFormData{BattleFinishResultEnum::ROLE_ALL_DEAD, The<ChapterManager>().GetVOStageInfo(1031)});
    const std::string advice = "FinishForm.DefeateTipsPanel.List.0";
    // Taps at 0.25, 0.5 and 0.75 after opening must all be ignored. The press that follows a
    // further 0.1 must be accepted, and must leave exactly once.
    for (int i = 0; i < 3; ++i) {
        game.Run(0.25f);
        Press(advice);
    }
    game.Run(0.1f);
    EXPECT_EQ(left, 0);
    game.Press(advice);
    game.Run(0.1f);
    EXPECT_EQ(left, 1);
}

// A defeat pays nothing and stops the clock while the page is open. Challenging again must close
// the page and let the clock run, or the next battle would stand still.
TEST(Finish, DefeatShowsAdvice)
{
    TestGame game;
    int again = 0;
    engine::Scope events;
    events.On<Rechallenge>([&] { ++again; });
    game.Open(UIFormId::FinishForm,
              FinishFormData{BattleFinishResultEnum::ROLE_ALL_DEAD, The<ChapterManager>().GetVOStageInfo(1031)});
    game.Run(1);
    EXPECT_EQ(ItemCount(ItemIdEnum::Bill), 0);
    EXPECT_EQ(game.At("FinishForm.DefeateTipsPanel.List").CellCount(), 1); // the only advice is to change the team
    EXPECT_TRUE(The<engine::Clock>().IsPaused());
    game.Press("FinishForm.ChallengeAgainButton");
    game.Run(0.2f);
    EXPECT_EQ(again, 1);
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::FinishForm));
    EXPECT_FALSE(The<engine::Clock>().IsPaused());
}

// After giving up, the page shows no reason for a defeat.
TEST(Finish, GivingUpShowsNoReason)
{
    TestGame game;
    // TIME_OVER is the contrast: an ordinary defeat has another title and keeps the list of advice
    // that GIVE_UP hides.
    for (const auto& [result, title] : {std::pair{BattleFinishResultEnum::GIVE_UP, "text_giveup_title"},
                                        {BattleFinishResultEnum::TIME_OVER, "text_defeat_title"}}) {
        game.Open(UIFormId::FinishForm, FinishFormData{result, The<ChapterManager>().GetVOStageInfo(1011)});
        EXPECT_EQ(game.At("FinishForm.def").Text(), engine::Text(title));
        EXPECT_EQ(game.At("FinishForm.DefeateTipsPanel.List").IsShown(), result != BattleFinishResultEnum::GIVE_UP);
        The<engine::Forms>().Close(UIFormId::FinishForm);
        game.Run(0.1f);
    }
}

// If a hero was left out, the advice opens the team page of the lost stage.
TEST(Finish, AdviceOpensTheTeamPage)
{
    TestGame game;
    auto& heroes = The<NewRoleManager>();
    // The hero has to be owned but outside the team, which is the state that leads to this advice.
    // Hero 1007 is the one whose name the hint below must contain.
    heroes.RewardRoleUnlock(1007, "test");
    heroes.RemoveFromTeam(1007, 0);
    The<ChapterManager>().SetCurrentStage(1011);
    // Enters a battle for real, so that pressing the advice has to leave it and load the lobby.
    Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    ASSERT_TRUE(game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::BattleForm) != nullptr; }));
    game.Run(3);
    game.Open(UIFormId::FinishForm,
              FinishFormData{BattleFinishResultEnum::ROLE_ALL_DEAD, The<ChapterManager>().GetVOStageInfo(1011)});
    game.Run(2);
    ASSERT_EQ(game.At("FinishForm.DefeateTipsPanel.List").CellCount(), 1);
    EXPECT_EQ(game.At("FinishForm.DefeateTipsPanel.DaricSays.hint").Text(),
              engine::Text("text_defeat_hint_team", "Julia"));
    game.Open(UIFormId::TaskCompleteTipForm, TaskCompleteTipForm::Sample());
    game.Run(0.5f);
    EXPECT_FALSE(game.At("TaskCompleteTipForm.banner").IsShown()) << "a feat waits for the lobby";
    game.Press("FinishForm.DefeateTipsPanel.DaricSays");
    ASSERT_TRUE(game.RunUntil(IsLobbyOpen));
    game.Run(0.5f);
    game.CloseEnemyTip();
    EXPECT_TRUE(game.At("MenuReadyBattleForm.RoleLibPanel.RoleLibList.Role_1007").IsShown());
    // The first return leads from the team page to the page of the lost stage, and the second one
    // to the main menu.
    game.Press("MenuReadyBattleForm.ReturnBtn");
    EXPECT_EQ(game.At("MenuReadyBattleForm.TitlePanel.TitleText").Text(),
              The<ChapterManager>().GetVOStageInfo(1011).StageName);
    game.Press("MenuReadyBattleForm.ReturnBtn");
    game.Run(0.3f);
    EXPECT_TRUE(CanPress(game.At("MenuForm.main.beginBattle")));
}

// A player who taps from the start sees all rewards before the page closes.
TEST(Finish, ButtonsAppearAfterTheRewards)
{
    TestGame game;
    game.Open(UIFormId::FinishForm,
              FinishFormData{BattleFinishResultEnum::MISSION_SUCESS, The<ChapterManager>().GetVOStageInfo(1011)});
    const engine::Widget& button = game.At("FinishForm.ContinueBtn");
    // Stops as soon as the button is shown, the earliest moment at which a tap could close the
    // page. The rewards must already be fully opaque then.
    ASSERT_TRUE(game.RunUntil([&] { return button.IsShown(); }, 3));
    engine::Widget& rewards = game.At("FinishForm.RewardsPanel.RewardsList");
    // Without any cells the loop below would pass without checking anything.
    ASSERT_GT(rewards.CellCount(), 0);
    for (int i = 0; i < rewards.CellCount(); ++i) EXPECT_EQ(rewards.Cell(i).Alpha(), 1) << i;
    EXPECT_EQ(game.At("FinishForm.RewardsPanel").Alpha(), 1);
}

// After a victory that grants a hero, a page shows this hero before the lobby opens.
TEST(Finish, WonHeroIsShownBeforeTheLobby)
{
    TestGame game;
    int left = 0;
    engine::Scope events;
    events.On<BackToMenu>([&] { ++left; });
    // A local copy of the stage, which gets hero 1007 as an additional reward before it is handed
    // to the page.
    VOStageInfo stage = The<ChapterManager>().GetVOStageInfo(1011);
    stage.RewardCommon.push_back(
        RewardUtility::VORewardInfoToVOUIItemInfo(VORewardInfo(DBRewardInfo(std::vector{2, 1007, 1}))));
    game.Open(UIFormId::FinishForm, FinishFormData{BattleFinishResultEnum::MISSION_SUCESS, stage});
    game.Run(4);
    // The hero is already unlocked before the player continues; the page that follows only
    // presents him.
    EXPECT_TRUE(The<NewRoleManager>().IsRoleUnLock(1007));
    game.Press("FinishForm.ContinueBtn");
    game.Run(1);
    // Continuing must not leave yet: BackToMenu waits until the hero's page has been tapped.
    EXPECT_EQ(left, 0);
    game.Press("RecruitGetRoleForm.BlockTouch");
    game.Run(0.1f);
    EXPECT_EQ(left, 1);
}

namespace {
// Answers each getCloudConfig call with "true", whatever its arguments, and any other call with an
// empty value.
struct Store : SdkChannel {
    SdkValue Call(const std::string& method, const std::vector<SdkValue>&) override
    {
        return method == "getCloudConfig" ? SdkValue("true") : SdkValue();
    }
};
}

// After a victory, players with a VIP grade are offered the pack that removes adverts.
TEST(Finish, PackWithoutAdvertsIsOffered)
{
    TestGame game;
    The<SDKComponent>().InitSDK({}, std::make_unique<Store>());
    // Progress is the same in both rounds below, so only the VIP experience can make the
    // difference.
    WinAllBefore(2011);
    The<ChapterManager>().StagePass(2011);
    game.Run(0.1f);
    // The round without payment must come first, because the experience collected in the second is
    // not taken back.
    for (const bool hasPaid : {false, true}) {
        if (hasPaid) The<VipManager>().CollectExp(60);
        game.Open(UIFormId::FinishForm,
                  FinishFormData{BattleFinishResultEnum::MISSION_SUCESS, The<ChapterManager>().GetVOStageInfo(1031)});
        game.Run(4);
        EXPECT_EQ(game.At("FinishForm.SkipBtn").IsShown(), hasPaid);
        if (hasPaid) game.Press("FinishForm.SkipBtn");
        game.Run(0.1f);
        EXPECT_EQ(The<engine::Forms>().Find(UIFormId::PermanentAdFreeForm) != nullptr, hasPaid);
        The<engine::Forms>().Close(UIFormId::FinishForm);
        game.Run(0.1f);
    }
}

// The stage lists several forms; the lobby opens the first one whose feature is unlocked.
TEST(Finish, LobbyOpensTheOfferOfTheStage)
{
    TestGame game;
    The<SDKComponent>().InitSDK({}, std::make_unique<Store>());
    auto& entries = The<LobbyEntries>();
    entries.Add(
        {.Slot = LobbySlot::AfterBattle, .Form = UIFormId::ChapterSelectForm, .CanShow = [] { return false; }});
    entries.Add({.Slot = LobbySlot::AfterBattle, .Form = UIFormId::SettingForm, .NeedsStore = true});
    // CommonBuyTimeForm gets no entry in this test, and the entry of ChapterSelectForm refuses to
    // show. SettingForm needs the store, which InitSDK has provided, so the third name is the
    // first that can open.
    Edit(GetDRChapterStage(1011)).WillOpenForms = {"CommonBuyTimeForm", "ChapterSelectForm", "SettingForm"};
    Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    game.RunTo<ProcedureBattle>();
    game.Open(UIFormId::FinishForm,
              FinishFormData{BattleFinishResultEnum::MISSION_SUCESS, The<ChapterManager>().GetVOStageInfo(1011)});
    Fire(BackToMenu{});
    ASSERT_TRUE(game.RunUntil(IsLobbyOpen));
    game.Run(0.1f);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::SettingForm));
}

// The player levels up on the page. The bar must first fill for the old level and then stop at the
// remainder in the new one.
TEST(Finish, ExperienceBarEndsAtTheNewLevel)
{
    TestGame game;
    auto& player = The<PlayerManager>();
    // Leaves the player 10 short of level 2. The stage gives 40, so 10 complete level 1 and 30
    // count towards level 2.
    player.AddPlayerExp(player.GetPlayerInfo().PlayerExpMax - 10);
    game.Open(UIFormId::FinishForm,
              FinishFormData{BattleFinishResultEnum::MISSION_SUCESS, The<ChapterManager>().GetVOStageInfo(1011)});
    // Stops in the middle of the animation, while the panel still shows the old level.
    game.Run(0.9f);
    engine::Widget& panel = game.At("FinishForm.ExpPanel");
    EXPECT_EQ(panel.At("LevelText").Text(), "1");
    EXPECT_EQ(panel.At("ExpNumText").Text(), "") << "the numbers belong to the next level";
    game.Run(2);
    EXPECT_EQ(panel.At("LevelText").Text(), "2");
    // PlayerExpMax is read anew here: it now holds the need of level 2, not the value used at the
    // start.
    EXPECT_EQ(panel.At("ExpNumText").Text(), "30/" + std::to_string(player.GetPlayerInfo().PlayerExpMax));
    // The bar starts at 0.05 rather than 0. If the level needed 100, for example, 30 would give
    // 0.05 + 0.285 = 0.335.
    EXPECT_NEAR(panel.At("ExpProgress").Amount(), 0.05f + 0.95f * 30 / float(player.GetPlayerInfo().PlayerExpMax),
                0.01f);
}
