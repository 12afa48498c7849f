/*
 * Drives shared dialogs, tips, the reward popup, save warnings and touch bursts in a running
 * TestGame and checks what the player would see; number formatting is tested without a game. A
 * typical test opens a form through a game function, lets time pass with Run, presses widgets by
 * their path, and then reads texts, pages and the values that callbacks left in local variables.
 * The length of a Run matters, because several checks depend on whether an animation, a message or
 * a reveal has already finished. Adverts and grants are replaced by handlers, so a test decides
 * when and how an advert ends.
 */
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "game/core/adverts.h"
#include "game/core/common_utility.h"
#include "game/core/dialogs.h"
#include "game/core/form_ids.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/db_service.h"
#include "game/save/records/activity_records.h"
#include "game/save/records/progress_records.h"
#include "game/save/saved_module.h"
#include "game/save/views/item_view.h"
#include "game/ui/common_dialogs.h"
#include "game/ui/number_text.h"
#include "game/ui/screen_click_effect.h"
#include "tests/engine/base/obstacles.h"
#include "tests/test_game.h"

using namespace engine;
using namespace game;

namespace {

// Uses the game's own conversion from an item id and a count, so the popup gets the same kind of
// data as in play.
VOUIItemInfo Cell(int item, int count) { return RewardUtility::VOItemInfoToVOUIItemInfo({item, count}); }
bool IsOpen(UIFormId form) { return The<Forms>().Find(form) != nullptr; }

// The second question is opened inside the first one's callback and uses the same form. Closing
// the first dialog must therefore not close or overwrite the second.
TEST(Dialogs, AnswerMayOpenTheNextQuestion)
{
    TestGame game;
    int answers = 0;
    Confirm({.ConfirmCallBack =
                 [&] {
                     ++answers;
                     Confirm({.CancelCallback = [&] { answers += 10; }, .Title = "Second", .Content = "And now?"});
                 },
             .Title = "First",
             .OkText = "Go"});
    game.Run(0.3f);
    EXPECT_EQ(game.At("CommonConfirmTipsForm.window.btnConfirm.title").Text(), "Go");
    // No cancel text was given, so the button must fall back to this default text.
    EXPECT_EQ(game.At("CommonConfirmTipsForm.window.btnCancel.title").Text(),
              engine::Text("text_recruit_2_btn_cancle"));
    game.Press("CommonConfirmTipsForm.window.btnConfirm");
    game.Run(0.3f);
    EXPECT_EQ(game.At("CommonConfirmTipsForm.window.TipsTitle.TitleText").Text(), "Second");
    game.Press("CommonConfirmTipsForm.window.btnCancel");
    EXPECT_FALSE(IsOpen(UIFormId::CommonConfirmTipsForm));
    // The first confirmation adds 1 and the second cancellation adds 10. Any other sum means that
    // a callback was lost, repeated or mixed up, for example 21 if the cancellation ran twice.
    EXPECT_EQ(answers, 11);
}

TEST(Dialogs, BackKeyGivesTheHarmlessAnswer)
{
    TestGame game;
    using Data = ConfirmTipsFormData;
    // NoAnswer ignores the key, Cancel closes the dialog and runs its callback, and Later closes
    // it without running either callback, so the result stays empty.
    for (const auto& [harmless, expected] :
         {std::pair{Data::NoAnswer, "still open"}, {Data::Cancel, "cancelled"}, {Data::Later, ""}}) {
        std::string result;
        Confirm({.ConfirmCallBack = [&] { result = "confirmed"; },
                 .CancelCallback = [&] { result = "cancelled"; },
                 .Title = "Go out?",
                 .BackKeyAnswer = harmless});
        game.Run(0.5f);
        for (const auto type : {InputEvent::Type::KeyDown, InputEvent::Type::KeyUp})
            The<Input>().Feed({.Kind = type, .Key = KeyCode::Escape});
        game.Run(0.1f);
        // Appends instead of assigning, so a dialog that runs its callback but stays open gives
        // "cancelledstill open" and fails the comparison.
        if (IsOpen(UIFormId::CommonConfirmTipsForm)) result += "still open";
        EXPECT_EQ(result, expected);
        // The NoAnswer case leaves the dialog open. It must be gone before the next case, and
        // before the string that its callbacks refer to is destroyed.
        The<Forms>().Close(UIFormId::CommonConfirmTipsForm);
    }
}

// The form table has no rows for CommonDialogConfirmForm and CommonDialogTextForm, so the test provides them.
TEST(Dialogs, UnusedDialogsWorkToo)
{
    TestGame game;
    const std::string names[] = {"CommonDialogConfirmForm", "CommonDialogTextForm"};
    // Static because the table function hands out pointers to these entries and uses them without
    // a capture.
    static const FormInfo infos[] = {{names[0], "Tips"}, {names[1], "Tips"}};
    auto& forms = The<Forms>();
    // Id 9001 maps to entry 0 and 9002 to entry 1; other ids get no row.
    forms.SetTable([](int id) { return id >= 9001 && id <= 9002 ? &infos[id - 9001] : nullptr; });
    int pressed = 0;
    forms.Open(9001, CommonDialogConfirmFormData{"Bridge", "It is gone.", "Swim", "Wait", [&] { pressed += 100; },
                                                 [&] { ++pressed; }, [&] { forms.Close(9001); }});
    game.Run(0.5f);
    // No button has been pressed yet: the first callback runs by itself after the dialog opens.
    // The two buttons use the callbacks after it.
    EXPECT_EQ(pressed, 100);
    game.Press(names[0] + ".Root.window.m_Btn1");
    EXPECT_EQ(pressed, 101);
    EXPECT_TRUE(forms.Find(9001)); // the dialog stays open until the action of a button closes it
    game.Press(names[0] + ".Root.window.m_Btn2");
    EXPECT_FALSE(forms.Find(9001));
    forms.Open(9002, CommonDialogTextFormData{"Bridge", "It was a good bridge."});
    game.Run(0.5f);
    game.Press(names[1] + ".Root.window.m_BtnClose");
    EXPECT_FALSE(forms.Find(9002));
}

TEST(Tips, FirstMessageStaysUntilAnotherPageOpensOrAFormCloses)
{
    TestGame game;
    const auto isShown = [&] { return game.At("TipsForm.inexactEnunciation").IsVisible(); };
    CommonUtility::FlyUIText("one");
    CommonUtility::FlyUIText("two");
    game.Run(0.2f);
    // The second call came while the first message was visible and must not replace it.
    EXPECT_EQ(game.At("TipsForm.inexactEnunciation.content").Text(), "one");
    game.Run(3);
    EXPECT_FALSE(isShown());
    // No frame runs between this message and the dialog, so the message counts as belonging to the
    // new page and stays. The message "four" below is already 0.6 seconds old when its page opens,
    // and is hidden.
    CommonUtility::FlyUIText("three");
    Confirm({.Title = "x"});
    game.Run(0.3f);
    EXPECT_TRUE(isShown());
    game.Press("CommonConfirmTipsForm.window.btnConfirm");
    EXPECT_FALSE(isShown());
    CommonUtility::FlyUIText("four");
    game.Run(0.6f);
    EXPECT_TRUE(isShown());
    Confirm({.Title = "x"});
    game.Run(0.1f);
    EXPECT_FALSE(isShown()); // the message is older than the page and would cover its title
}

TEST(RewardPopup, ClosesOnceAfterAllRewardsAreVisible)
{
    TestGame game;
    int closed = 0;
    CommonGetRewardFormData data;
    for (int i = 0; i < 12; ++i) data.OriginUIItemInfos.push_back(Cell(1001, 100 + i));
    // Starts as a full copy, so only the last cell differs between the original and the converted
    // rewards.
    data.NewUIItemInfos = data.OriginUIItemInfos;
    data.NewUIItemInfos->back() = Cell(1005, 7); // the last reward was converted into this one
    data.CallBack = [&] { ++closed; };
    data.PanelStatu = 1;
    // With the game clock paused, the reveal, the conversion and the closing must still work,
    // since the popup can appear during a pause.
    The<Clock>().Pause();
    ShowGetReward(data);
    game.Run(1.2f);
    game.Press("CommonGetRewardForm.receive");
    EXPECT_TRUE(IsOpen(UIFormId::CommonGetRewardForm)); // stays open until all rewards are visible
    EXPECT_TRUE(game.At("CommonGetRewardForm.window.effect").HasEffect());
    // Cell 11 still shows its original count, 100 + 11. A quarter of a second later the conversion
    // has replaced it with 7.
    EXPECT_EQ(game.At("CommonGetRewardForm.window.itemList.11.number").Text(), "111");
    game.Run(0.25f);
    EXPECT_EQ(game.At("CommonGetRewardForm.window.itemList.11.number").Text(), "7");
    game.Press("CommonGetRewardForm.receive");
    EXPECT_FALSE(IsOpen(UIFormId::CommonGetRewardForm));
    // Leaves time for a second, late callback, which the count below would reveal.
    game.Run(1);
    EXPECT_EQ(closed, 1);
}

// Also checks that hero 1007 (Julia) is not shown as item 1007, the advert-free pack: ids of heroes and items
// overlap.
TEST(RewardPopup, QuickTapsDoNotSkipTheOffer)
{
    TestGame game;
    CommonGetRewardFormData data;
    data.OriginUIItemInfos = {
        RewardUtility::VORewardInfoToVOUIItemInfo(VORewardInfo(DBRewardInfo(std::vector{2, 1007, 1}))),
        Cell(1001, 5)};
    data.PanelStatu = 1;
    The<Forms>().Open(UIFormId::CommonGetRewardForm, data);
    // Feeds raw touches at a fixed position instead of pressing a named widget, so whatever lies
    // there receives the tap, as with a real finger.
    const auto tapBeside = [&] {
        for (const auto type : {InputEvent::Type::TouchDown, InputEvent::Type::TouchUp})
            The<Input>().Feed({.Kind = type, .Position = {360, 1140}});
        game.Run(0.2f);
    };
    // Four taps take 0.8 seconds, which is too early to close the popup. Four more bring the total
    // to 1.6 seconds, and by then a tap must have closed it.
    for (int i = 0; i < 4; ++i) tapBeside();
    EXPECT_TRUE(IsOpen(UIFormId::CommonGetRewardForm));
    EXPECT_EQ(game.At("CommonGetRewardForm.window.itemList.0.number").Text(), "1");
    for (int i = 0; i < 4; ++i) tapBeside();
    EXPECT_FALSE(IsOpen(UIFormId::CommonGetRewardForm)) << "repeated taps must close the popup";
}

TEST(RewardPopup, TwoRewardsAreShownOneAfterTheOther)
{
    TestGame game;
    std::string closed;
    // Both requests come before any frame runs, so the second must wait for the first. The
    // callback copies the pointer "one", because the loop variable is gone when it runs.
    for (const char* one : {"first ", "second "})
        ShowGetReward(
            {.OriginUIItemInfos = {Cell(1001, 1), Cell(1002, 1)}, .CallBack = [&closed, one] { closed += one; }});
    for (const char* soFar : {"first ", "first second "}) {
        game.Run(1);
        game.Press("CommonGetRewardForm.window"); // a tap anywhere except on the rewards
        EXPECT_EQ(closed, soFar);
    }
    game.Run(0.1f);
    EXPECT_FALSE(IsOpen(UIFormId::CommonGetRewardForm));
}

TEST(RewardPopup, DoublesOnlyAfterAWatchedAdvert)
{
    TestGame game;
    Scope scope;
    std::vector<VOUIItemInfo> granted;
    AdvertCallback result; // callback of the current advert
    bool hasVideo = false;
    HasAdvert.SetHandler(scope, [&] { return hasVideo; });
    // Keeps the callback instead of calling it, so the test can end the advert later, with either
    // outcome, even after the popup has closed.
    ShowAds.SetHandler(scope, [&](AdvertCallback then, std::string, BattleModeEnum, int) {
        result = std::move(then);
        return true;
    });
    Grant.SetHandler(scope, [&](std::vector<VOUIItemInfo> rewards, std::string) {
        granted.insert(granted.end(), rewards.begin(), rewards.end());
        return CommonGetRewardFormData{.OriginUIItemInfos = rewards};
    });
    CommonGetRewardFormData data;
    data.OriginUIItemInfos = {Cell(1001, 50), Cell(1002, 5)};
    data.OriginUIItemInfos[1].IsVip = true;
    data.PanelStatu = 1;
    ShowGetReward(data);
    game.Run(1);
    EXPECT_EQ(game.At("CommonGetRewardForm.double.advert").PageIndex(), 1);
    EXPECT_FALSE(game.At("CommonGetRewardForm.double").IsEnabled());
    // The handler's answer must change before the event is fired, so that a popup that asks again
    // on the event finds a video.
    hasVideo = true;
    Fire(AdsLoadedRefreshEvent{true});
    game.Run(0.1f);
    EXPECT_EQ(game.At("CommonGetRewardForm.double.advert").PageIndex(), 0);

    game.Press("CommonGetRewardForm.double");
    ASSERT_TRUE(result);
    // A failed advert grants nothing and must leave the button usable: the next press asks for
    // another advert and replaces the stored callback.
    result(Outcome::Failed);
    game.Run(0.5f);
    EXPECT_TRUE(granted.empty());
    game.Press("CommonGetRewardForm.double");
    result(Outcome::Done);
    game.Run(0.1f);
    ASSERT_EQ(granted.size(), 1u); // the advert doubles the normal reward, but not the VIP bonus
    EXPECT_EQ(granted[0].Number, 50);
    // Two original cells plus the granted one, which is appended at index 2.
    EXPECT_EQ(game.At("CommonGetRewardForm.window.itemList").CellCount(), 3);
    EXPECT_EQ(game.At("CommonGetRewardForm.window.itemList.2").PageIndex("isFarst"), 3);
    EXPECT_FALSE(game.At("CommonGetRewardForm.double").IsShown());

    // The advert ends after the popup was closed. The player still gets the reward.
    The<Forms>().Close(UIFormId::CommonGetRewardForm);
    ShowGetReward(data);
    game.Run(1);
    game.Press("CommonGetRewardForm.double");
    The<Forms>().Close(UIFormId::CommonGetRewardForm);
    result(Outcome::Done);
    game.Run(0.5f);
    // The list still holds the grant from the first popup, so 2 means exactly one more.
    EXPECT_EQ(granted.size(), 2u);
}

TEST(Saves, DamagedSaveIsReportedOnceInTheLobby)
{
    // Loading fails during Prepare, so the failure must be remembered until the lobby can show it.
    // The folder is set first, so the bad text goes into this test's own data.
    TestGame game({.Prepare = [] {
        The<DBService>().SetFolder(TheApp().Options().DataFolder);
        for (int copy = 0; copy < 2; ++copy) The<DBService>().Save("Chapter", "not what was there");
        ChapterSave chapters;
        EXPECT_FALSE(LoadModule("Chapter", chapters));
    }});
    game.Run(1.5f);
    const std::string words = game.At("CommonConfirmTipsForm.window.content").Text();
    EXPECT_NE(words.find("your stages"), std::string::npos) << words;
    EXPECT_FALSE(game.At("CommonConfirmTipsForm.window.btnCancel").IsShown());
    game.Press("CommonConfirmTipsForm.window.btnConfirm");
    game.Run(1);
    EXPECT_FALSE(IsOpen(UIFormId::CommonConfirmTipsForm));
}

TEST(Saves, FailedSavingIsReportedInEachLobby)
{
    // Created before the game so that saving fails from the start, and optional so that the test
    // can free the disk midway.
    std::optional<FullDisk> full(std::in_place);
    TestGame game;
    // Changes state as well as answering: it lets 2.5 seconds pass and confirms the dialog, so a
    // later true means a new report.
    const auto isReported = [&] {
        game.Run(2.5f);
        if (!IsOpen(UIFormId::CommonConfirmTipsForm)) return false;
        game.Press("CommonConfirmTipsForm.window.btnConfirm");
        return true;
    };
    EXPECT_TRUE(isReported());
    EXPECT_FALSE(isReported());
    Fire(FormOpened{int(UIFormId::MenuForm), {}}); // simulates the return from a battle
    EXPECT_TRUE(isReported());
    full.reset();
    Fire(FormOpened{int(UIFormId::MenuForm), {}});
    EXPECT_FALSE(isReported());
    // The items that could not be saved earlier must reach the disk once there is space again.
    EXPECT_TRUE(std::filesystem::exists(TheApp().Options().DataFolder + "/Item.txt"));
    EXPECT_TRUE(game.TakeError(""));
}

TEST(TouchBursts, BurstsAppearAtTouchesInTurn)
{
    TestGame game;
    const auto burst = [](int i) -> Widget& { return The<Gui>().Root().At("ScreenClickEffect").Child(i); };
    const int pool = The<Gui>().Root().At("ScreenClickEffect").ChildCount();
    auto& bursts = The<ScreenClickEffectComponent>();
    // Starts one more effect than the pool contains.
    for (int i = 0; i <= pool; ++i) bursts.PlayEffect({100.f + 10 * float(i), 400});
    const auto middle = [&](int i) { return burst(i).X() + burst(i).Width() / 2; };
    EXPECT_NEAR(middle(0), 100 + 10 * float(pool), 0.1f);
    EXPECT_NEAR(middle(1), 110, 0.1f);
    EXPECT_TRUE(burst(1).IsPlaying("burst"));
    game.Run(1);
    EXPECT_FALSE(burst(1).IsPlaying("burst"));
    // Burst 0 was used last, so burst 1 is next in turn and would play if the press below still
    // started an effect.
    bursts.EnableClickEffect(false);
    Confirm({.Title = "x"});
    game.Run(0.3f);
    game.Press("CommonConfirmTipsForm.window.btnConfirm");
    EXPECT_FALSE(burst(1).IsPlaying("burst"));
}

TEST(Numbers, NumbersAboveTenThousandAreShortened)
{
    using UIExtension::GetString;
    // Values up to 10000 stay whole, K starts above that and M at ten million. Digits are cut, not
    // rounded: 9999999 is 9999.999K and becomes 9999.99K with two decimals.
    const std::vector<std::tuple<float, int, std::string>> cases{
        {10000, 0, "10000"},      {10001, 0, "10K"},    {1999.99f, 1, "1999.9"},
        {9999999, 2, "9999.99K"}, {10000000, 0, "10M"}, {1234567, 0, "1234K"},
        {2.5e10f, 0, "25B"},      {0.5f, 0, "0"},       {12345678, 0, "12M"},
    };
    for (const auto& [value, decimals, text] : cases) EXPECT_EQ(GetString(value, decimals), text);
    EXPECT_EQ(GetString(123, ","), "123");
    EXPECT_EQ(GetString(1000, ","), "1,000");
    EXPECT_EQ(GetString(1234567, ","), "1,234,567");
}

}
