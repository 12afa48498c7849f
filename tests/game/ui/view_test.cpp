/*
 * Checks the life of forms and their views: binding, opening, refreshing, hiding, closing, and the
 * subscriptions and timers that go with them. The tests describe widgets as text, show that text,
 * register a class for the form with AddForm and then open it, in this order, because the form
 * takes its widgets from the package made from the text. Sample forms and views record their
 * callbacks in one shared story, which the tests compare with the expected order. Opening and
 * refreshing happen while time advances, so a step that changes something is followed by Advance,
 * directly or through Open and Press.
 */
#include "game/core/form_ids.h"
#include "game/save/views/item_view.h"
#include "game/ui/prop_collect_anim.h"
#include "game/ui/ugui_form.h"
#include "game/ui/window_form.h"
#include "tests/game/ui/game_form_test.h"

using namespace engine;
using namespace game;

namespace {

struct Coins {
    int Count;
};
// Stands for an answer to a request. By default it reports success, so Refused{} reaches an
// OnSuccess handler and one with FAILURE does not.
struct Refused {
    DBResponseResultEnum ResponseResult = DBResponseResultEnum::SUCCESS;
    std::string Message;
};

// Shared by the tests of this file. Calls() returns the lines and empties the story in one step,
// so an expectation covers just what happened since the previous Calls(). A test that doesn't care
// about earlier lines calls it once and drops the result.
std::vector<std::string> Story;
void RecordCall(const std::string& line) { Story.push_back(line); }
std::vector<std::string> Calls() { return std::exchange(Story, {}); }
using Lines = std::vector<std::string>;

// Remembers the number it shows. The handlers are bound once and read m_Number when they run, so
// filling the cell again needs no new binding.
struct Cell : View {
    using View::View;
    // Must be set before the first click, because calling an empty std::function throws.
    std::function<void(int)> OnPick;
    void Show(int number)
    {
        m_Number = number;
        At("num").SetText(std::to_string(number));
    }
    void Bind() override
    {
        BindClick("", [this] { OnPick(m_Number); });
        // The product shows both which cell answered and what it received: Coins{2} gives "cell 6"
        // for the cell with 3 and "cell 10" for the cell with 5.
        On<Coins>([this](const Coins& coins) { RecordCall("cell " + std::to_string(m_Number * coins.Count)); });
    }
    int m_Number = 0;
};

struct SidePanel : View {
    using View::View;
    void Bind() override
    {
        // The first tick comes right with the opening, not a second later; the expected lines
        // below include it.
        Every(1, [] { RecordCall("tick"); });
    }
    void OnOpened() override { RecordCall("side opened"); }
    void Refresh() override { RecordCall("side refreshed"); }
    void OnClosed() override { RecordCall("side closed"); }
};

// Uses a panel, clicks, a close button, two subscriptions and a list, so that one form shows when
// each of them starts and ends. Bind runs at preloading and isn't repeated when the form opens.
struct ShopForm : GameForm {
    void Bind() override
    {
        RecordCall("bound");
        Panel<SidePanel>("side");
        BindClick("buy", [] { RecordCall("buy"); });
        BindCloseButton("close");
        On<Coins>([](const Coins& coins) { RecordCall("coins " + std::to_string(coins.Count)); });
        OnSuccess<Refused>([](const Refused&) { RecordCall("done"); });
    }
    // Data<int>() is null when the form was opened without a number; the story then says -1.
    void OnOpened() override { RecordCall("opened with " + std::to_string(Data<int>() ? *Data<int>() : -1)); }
    void Refresh() override
    {
        RecordCall("refreshed");
        // Runs for each cell on every refresh, so OnPick is replaced rather than added, and a
        // click is recorded once however often the list was filled.
        FillList("list", std::vector{3, 5}, [this](Widget& widget, int number) {
            auto& cell = ViewOf<Cell>(widget);
            cell.OnPick = [this](int picked) {
                RecordCall("picked " + std::to_string(picked));
                // Asks for a refresh of this form alone: the story goes on with "refreshed" but
                // without "side refreshed".
                Invalidate();
            };
            cell.Show(number);
        });
    }
    void OnClosed() override { RecordCall("closed"); }
};

// The parts lie in separate bands from top to bottom, so a tap in the middle of one can't hit
// another.
constexpr auto Shop = R"(<form name="ShopForm">
  <box name="side" w="100" h="100"/><button name="buy" y="200" w="100" h="100"/>
  <button name="close" y="400" w="100" h="100"/>
  <list name="list" y="600" w="720" h="100" cols="4"><item w="100" h="100" kind="button"><text name="num"/></item></list>
</form>)";

TEST_F(GameFormTest, DeclarationsLastFromOpeningToClosing)
{
    // Needed for the definitions in the text. The widget that Show puts on the screen is removed,
    // because the forms under test make their own.
    Show(Shop).Remove();
    AddForm<ShopForm>(1, "ShopForm");
    The<Forms>().Preload(1);
    Advance();
    EXPECT_EQ(Calls(), Lines{"bound"});
    // Counted after preloading and before opening. Closing must bring the number back to exactly
    // this, or subscriptions have outlived the form.
    const int before = Events::HandlerCount();

    Widget& form = Open(1, 7);
    // The panel is opened before its form but refreshed after it.
    EXPECT_EQ(Calls(), (Lines{"side opened", "opened with 7", "refreshed", "side refreshed", "tick"}));
    Press(form.At("buy"));
    Press(form.At("list").Cell(1));
    EXPECT_EQ(Calls(), (Lines{"buy", "picked 5", "refreshed"})); // refreshed once, before the next frame
    Fire(Coins{2});
    Fire(Refused{DBResponseResultEnum::FAILURE, ""});
    Fire(Refused{});
    Advance();
    // The form hears the coins before its cells, and the cells answer in the order of the list. Of
    // the two Refused events only the successful one leaves a line.
    EXPECT_EQ(Calls(), (Lines{"coins 2", "cell 6", "cell 10", "done"}));
    const int open = Events::HandlerCount();

    Open(1, 8); // opening an open form again restarts it, without duplicate subscriptions
    EXPECT_EQ(Calls(), (Lines{"side opened", "opened with 8", "refreshed", "side refreshed", "tick"}));
    EXPECT_EQ(Events::HandlerCount(), open);
    for (int i = 0; i < 5; ++i) {
        Press(form.At("close"));
        // Two seconds are enough for the panel's one-second timer to record a "tick" if it had
        // survived the closing.
        Advance(2);
        EXPECT_EQ(Calls(), (Lines{"closed", "side closed"}));
        EXPECT_EQ(Events::HandlerCount(), before);
        Open(1);
        Advance(0.4f); // wait: quick taps at the position of the last tap are ignored
        Calls();
    }
    Fire(Coins{1});
    Press(form.At("buy"));
    EXPECT_EQ(Calls(), (Lines{"coins 1", "cell 3", "cell 5", "buy"}));
    The<Forms>().End();
    // Ending Forms while the form is open records neither "closed" nor "side closed".
    EXPECT_EQ(Calls(), Lines{});
}

// A hidden panel is opened with its form and its timer runs, but its Refresh waits until the panel
// becomes visible.
TEST_F(GameFormTest, HiddenPanelsAreFilledWhenShown)
{
    Show(Shop).Remove();
    AddForm<ShopForm>(1, "ShopForm");
    Widget& form = Open(1);
    // Hidden before the form is opened a second time, so that the restart meets a panel that is
    // already invisible.
    form.At("side").SetVisible(false);
    Calls();
    Open(1);
    EXPECT_EQ(Calls(), (Lines{"side opened", "opened with -1", "refreshed", "tick"}));
    form.At("side").SetVisible(true);
    Advance();
    EXPECT_EQ(Calls(), Lines{"side refreshed"});
}

// The player may have changed something on the form that closes.
TEST_F(GameFormTest, ClosedFormRefreshesTheFormsBelowIt)
{
    struct Message : GameForm {
        void Refresh() override { RecordCall("message refreshed"); }
    };
    Show(Shop + std::string("<form name='Page'/><form name='Message'/>")).Remove();
    AddForm<ShopForm>(1, "ShopForm");
    AddForm<GameForm>(2, "Page");
    AddForm<Message>(3, "Message");
    for (const int form : {1, 2, 3}) Open(form);
    Calls();
    The<Forms>().Close(2);
    Advance();
    // Form 1 lies below the closed one and is refreshed with its panel. Message lies above it and
    // stays silent.
    EXPECT_EQ(Calls(), (Lines{"refreshed", "side refreshed"}));
}

TEST_F(GameFormTest, MissingWidgetsAreReportedTogetherAndOtherFormsOpen)
{
    struct BrokenForm : GameForm {
        void Bind() override
        {
            BindClick("buy", [] {});
            BindRedDot(1002, "price.dot");
            Panel<SidePanel>("aside");
        }
    };
    Show(R"(<form name="BrokenForm"/>)" + std::string(Shop)).Remove();
    AddForm<ShopForm>(1, "ShopForm");
    AddForm<BrokenForm>(2, "BrokenForm");
    // Only asks for the form. The failure happens while Open(1) lets a frame pass, so the result
    // is checked after that.
    const Loading opening = The<Forms>().Open(2);
    Open(1);
    ASSERT_TRUE(opening.IsFailed());
    // One reason must name the three missing widgets, which means that Bind has to go on after the
    // first of them.
    for (const char* name : {"buy", "price.dot", "aside"}) EXPECT_NE(opening.Reason().find(name), std::string::npos);
    // Takes the expected error out of the log and fails if it was not there.
    EXPECT_TRUE(TakeError("BrokenForm"));

    AddForm<ShopForm>(3, "LostForm"); // the form's package does not exist
    const Loading lost = The<Forms>().Open(3);
    // Pressing also lets a frame pass, in which the opening of form 3 is tried and fails.
    Press(The<Forms>().Find(1)->RootWidget()->At("buy"));
    EXPECT_EQ(Calls().back(), "buy"); // the form that is already open still works
    EXPECT_TRUE(lost.IsFailed() && TakeError("LostForm"));
    // An id without a row in the table is refused at once with an exception, not with a failed
    // Loading.
    EXPECT_THROW(The<Forms>().Open(4), std::runtime_error);
}

TEST_F(GameFormTest, CellsAppearOnceAndLaterOnlyNewOnes)
{
    struct RewardForm : GameForm {
        int Count = 3;
        void Refresh() override
        {
            CellAnimation entrance = PopIn(0.2f);
            // Matters from the second filling on. At the first one, cells 0 to 2 still start
            // invisible although this returns false for them.
            entrance.IsNewCell = [](int cell) { return cell >= 3; };
            entrance.OnDone = [] { RecordCall("all in"); };
            FillList(
                "list", std::vector<int>(size_t(Count)), [](Widget&, int) {}, entrance);
        }
    };
    Show(Shop + std::string("<form name='RewardForm'><list name='list' w='720' h='100' cols='6'><item w='100' "
                            "h='100'/></list></form>"))
        .Remove();
    AddForm<RewardForm>(1, "RewardForm");
    Calls();
    Widget& list = Open(1).At("list");
    EXPECT_EQ(list.Cell(0).Alpha(), 0);
    Advance(0.25f);
    EXPECT_EQ(list.Cell(0).Alpha(), 1);
    // After a quarter of a second the first cell is larger than its final size while the third is
    // still invisible: the cells start one after another and overshoot before they settle.
    EXPECT_GT(list.Cell(0).Scale(), 1);
    EXPECT_EQ(list.Cell(2).Alpha(), 0);
    EXPECT_EQ(Calls(), Lines{});
    Advance(0.35f);
    EXPECT_EQ(list.Cell(2).Scale(), 1);
    EXPECT_EQ(Calls(), Lines{"all in"});

    auto* form = The<Forms>().Find<RewardForm>(1);
    form->Count = 4;
    // Changing Count alone shows nothing; the list is filled again because of this call.
    form->Invalidate();
    Advance();
    // Cell 2 was there before and stays visible, while the added cell 3 starts its entrance from
    // zero.
    EXPECT_EQ(list.Cell(2).Alpha(), 1);
    EXPECT_EQ(list.Cell(3).Alpha(), 0);
    Advance(0.4f);
    EXPECT_EQ(list.Cell(3).Alpha(), 1);
    EXPECT_EQ(Calls(), Lines{"all in"});
}

// A page behind a tab is filled once. Its cells play their entrance each time the tab opens it.
TEST_F(GameFormTest, RenewedPanelsFillOnceAndTheirCellsAppearAgain)
{
    struct Page : View {
        using View::View;
        void Open()
        {
            SetVisible(true);
            InvalidateAsNew();
        }
        // Starts hidden, so opening the form doesn't fill the page. The first line in the story
        // comes from Open().
        void OnOpened() override { SetVisible(false); }
        void Refresh() override
        {
            // InvalidateAsNew makes the next filling count as the first again, while a plain
            // Invalidate gives "again".
            RecordCall(IsFirstFill() ? "first" : "again");
            FillList(
                "list", std::vector{1, 2}, [](Widget&, int) {}, GrowIn());
        }
    };
    struct TabForm : GameForm {
        Page* Shown = nullptr;
        void Bind() override { Shown = &Panel<Page>("page"); }
    };
    Show("<form name='TabForm'><box name='page'><list name='list' w='720' h='100' cols='6'><item w='100' h='100'/>"
         "</list></box></form>")
        .Remove();
    AddForm<TabForm>(1, "TabForm");
    Widget& list = Open(1).At("page.list");
    Page& page = *The<Forms>().Find<TabForm>(1)->Shown;
    // The second round proves that hiding and opening the page gives the same "first" and the same
    // entrance as before.
    for (int i = 0; i < 2; ++i) {
        page.Open();
        Advance();
        EXPECT_EQ(Calls(), Lines{"first"});
        EXPECT_EQ(list.Cell(1).Alpha(), 0);
        Advance(0.1f);
        EXPECT_EQ(Calls(), Lines{});
        EXPECT_EQ(list.Cell(1).Alpha(), 1);
        EXPECT_EQ(list.Cell(1).Scale(), 1);
        page.Invalidate();
        Advance();
        EXPECT_EQ(Calls(), Lines{"again"});
        EXPECT_EQ(list.Cell(1).Alpha(), 1);
        page.SetVisible(false);
    }
}

// A tap calls the step once. Holding the button repeats it until the step returns false, the finger leaves or the
// form closes. The click at the end of holding does nothing.
TEST_F(GameFormTest, HeldButtonRepeatsItsStep)
{
    // Steps counts the calls since the last look. Left is how many calls remain until the step
    // returns false.
    static int Steps, Left;
    struct TrainForm : GameForm {
        void Bind() override
        {
            RepeatWhilePressed("up", [] {
                Steps++;
                // With Left = 2 the first call leaves 1 and returns true, the second leaves 0 and
                // returns false, so holding gives two steps.
                return --Left > 0;
            });
        }
    };
    Show("<form name='TrainForm'><button name='up' w='100' h='100'/></form>").Remove();
    AddForm<TrainForm>(1, "TrainForm");
    Widget& up = Open(1).At("up");
    const auto steps = [] { return std::exchange(Steps, 0); };
    const Vec2 finger = Middle(up);
    Left = 100;
    Press(up);
    EXPECT_EQ(steps(), 1);
    Down(finger);
    Advance(0.4f);
    EXPECT_EQ(steps(), 0);
    // Together with the 0.4 seconds above the button is held for 0.95, after the third call at 0.9
    // and before another could follow. The second that passes after lifting the finger must add
    // none.
    Advance(0.55f); // a button that is held down calls its handler after 0.5, 0.7 and 0.9 seconds
    Up(finger);
    Advance(1);
    EXPECT_EQ(steps(), 3);
    Down(finger);
    Left = 2;
    Advance(2);
    Up(finger);
    EXPECT_EQ(steps(), 2);
    Left = 100;
    Down(finger);
    // Long enough for the call at 0.5 seconds but not for the one at 0.7. The finger stays down
    // while the form closes, so closing alone has to stop the repetition.
    Advance(0.6f);
    The<Forms>().Close(1);
    Advance(1);
    EXPECT_EQ(steps(), 1);
}

// Items must start from the positions of their cells.
TEST_F(GameFormTest, ItemsFlyFromTheirCells)
{
    struct Item : View {
        using View::View;
        VOUIItemInfo Shown;
        void Show(int id) { Shown.ID = id; }
        // Tells FlyItems which item the cell shows. The pointer refers to a member and is valid as
        // long as the view.
        const VOUIItemInfo* FlyingItem() const override { return &Shown; }
    };
    struct GiftForm : GameForm {
        void Refresh() override { FillList<Item>("list", std::vector{7, 8}); }
        void Fly() { FlyItems("list"); }
    };
    Show("<form name='GiftForm'><list name='list' x='100' y='50' w='80' gap='10'><item w='80' h='40'/></list></form>")
        .Remove();
    AddForm<GiftForm>(1, "GiftForm");
    Open(1);
    std::vector<VOPropCollectAnimInfo> flying;
    Scope events;
    events.On<PropCollectAnimEventArgs>([&](const auto& event) { flying = event.FlyData; });
    The<Forms>().Find<GiftForm>(1)->Fly();
    Advance();
    ASSERT_EQ(flying.size(), 2u);
    EXPECT_EQ(flying[1].Prop.ID, 8);
    // The list starts at y = 50, and one cell of 40 with a gap of 10 comes before the second cell:
    // 50 + 40 + 10 = 100.
    EXPECT_EQ(flying[1].BeginPos, (Vec2{100, 100}));
}

TEST_F(GameFormTest, ClosingAFormShowsTheFormsItReveals)
{
    Show("<form name='MenuForm'/><form name='MallForm'/><form name='VipForm' reveals='MenuForm MallForm'/>").Remove();
    auto& forms = The<Forms>();
    for (const UIFormId id : {UIFormId::MenuForm, UIFormId::MallForm, UIFormId::VipForm}) {
        AddForm<GameForm>(int(id), FormName(id));
        Open(int(id));
        // Both forms are hidden by hand, so nothing but the `reveals` list of the closing VipForm
        // can account for their being visible at the end.
        if (id != UIFormId::VipForm) forms.SetVisible(id, false);
    }
    forms.Close(UIFormId::VipForm);
    EXPECT_TRUE(forms.Find(UIFormId::MenuForm)->IsVisible());
    EXPECT_TRUE(forms.Find(UIFormId::MallForm)->IsVisible());
}

TEST_F(GameFormTest, DialogFadesInAgainAfterBeingCovered)
{
    struct Dialog : UGuiForm {
        int Completed = 0;
        void OnFadeComplete() override { ++Completed; }
    };
    Show("<form name='Dialog'><box name='Root' w='100%' h='100%'/></form><form name='Page'/>").Remove();
    AddForm<Dialog>(1, "Dialog");
    // With this setting the dialog is hidden as long as Page covers it.
    AddForm<GameForm>(2, "Page", {.PauseCoveredUIForm = true});
    Widget& dialog = Open(1);
    EXPECT_LT(dialog.Alpha(), 0.5f);
    Advance(0.3f);
    EXPECT_EQ(dialog.Alpha(), 1);
    Open(2);
    Advance(0.3f);
    EXPECT_FALSE(dialog.IsVisible());
    The<Forms>().Close(2);
    Advance();
    // The fade starts over when the dialog is uncovered, so one frame later it is still less than
    // half visible.
    EXPECT_LT(dialog.Alpha(), 0.5f);
    Advance(0.3f);
    EXPECT_EQ(dialog.Alpha(), 1);
    EXPECT_EQ(The<Forms>().Find<Dialog>(1)->Completed, 1); // OnFadeComplete is only called when the form opens
}

TEST_F(GameFormTest, CloseAllCameraHidesAllFormsExceptTheMask)
{
    // Makes SetUiSize callable from the test.
    struct Wide : GameForm {
        using GameForm::SetUiSize;
    };
    Show("<form name='Page' w='900' h='400'/><form name='Mask'/><form name='Late'/>").Remove();
    AddForm<Wide>(1, "Page", {.Group = "Top"});
    AddForm<GameForm>(2, "Mask", {.Group = "IpadMask"});
    AddForm<GameForm>(3, "Late", {.Group = "Tips"});
    Widget &page = Open(1), &mask = Open(2);
    auto& forms = The<Forms>();
    forms.Find<Wide>(1)->SetUiSize();
    // A width of 900 on a screen 720 wide gives (720 - 900) / 2 = -90.
    EXPECT_EQ(page.X(), -90); // the form is centred
    forms.CloseAllCamera();
    // Opened while the cameras are closed, so the hiding must also reach forms that come later.
    // The group "IpadMask" is exempt.
    Widget& late = Open(3);
    EXPECT_FALSE(page.IsVisible() || late.IsVisible());
    EXPECT_TRUE(mask.IsVisible());
    forms.OpenAllCamera();
    EXPECT_TRUE(page.IsVisible() && late.IsVisible());
}

}
