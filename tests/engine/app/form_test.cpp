/*
 * Tests how forms open, reopen, cover each other, fail and close. Page records its callbacks with
 * its letter through the pointer Calls, and the fixture gives Forms a table of four rows and
 * classes for three of them. Tests open and close forms by row number, run frames and compare the
 * recorded order: + stands for OnOpen, "stands" for OnOpenComplete and a bare letter for an
 * update.
 */
#include "tests/engine/app/run.h"
#include "tests/engine/gui/forms.h"

using namespace engine;

namespace {

std::vector<std::string>* Calls = nullptr;

template <char N>
struct Page : Form {
    std::function<void()> Do;
    std::string Tag(const char* what) const { return std::string(what) + N; }
    void OnInit() override { Calls->push_back(Tag("init ")); }
    void OnOpen(const std::any& data) override
    {
        // The pointer form of any_cast gives null for missing or other data instead of throwing,
        // so data without a number is recorded as just +a.
        const int* number = std::any_cast<int>(&data);
        Calls->push_back(Tag("+") + (number ? std::to_string(*number) : ""));
        m_Scope.On<int>([this] { Calls->push_back(Tag("heard ")); });
        if (number && *number == 13) Fail("no form");
    }
    void OnOpenComplete() override { Calls->push_back(Tag("stands ")); }
    void OnUpdate(float, float) override { Calls->push_back(std::string(1, N)); }
    void OnClose(bool isShutdown) override { Calls->push_back(Tag(isShutdown ? "!" : "-")); }
};

struct FormTest : RunTest {
    void SetUp() override
    {
        RunTest::SetUp();
        ::Calls = &Calls;
        auto& forms = The<Forms>();
        forms.SetTable([](int id) -> const FormInfo* {
            // The returned pointers stay valid because the array is static. Row 3 has no class, so
            // its loading fails later; number 9 has no row, so Open throws at once.
            static const FormInfo infos[] = {
                {"A", "Middle"}, {"B", "Middle", false, true}, {"Many", "Top", true}, {"Missing", "Top"}};
            return id >= 0 && id < 4 ? &infos[id] : nullptr;
        });
        forms.Add<Page<'a'>>("A");
        forms.Add<Page<'b'>>("B");
        forms.Add<Page<'m'>>("Many");
    }
};

}

TEST_F(FormTest, OpensInTheNextFrameAndAcceptsNewDataWhileOpen)
{
    auto& forms = The<Forms>();
    const Loading first = forms.Open(0, 1), again = forms.Open(0, 1), other = forms.Open(0, 2);
    forms.Open(0);
    EXPECT_EQ(forms.Find(0), nullptr);
    Frames(2);
    EXPECT_EQ(TakeCalls(), "init a +a1 +a2 a stands a a"); // a repeated call of Open with the same data is ignored
    EXPECT_TRUE(first.IsDone() && again.IsDone() && other.IsDone());
    forms.Open(0, 3);
    Fire(1);
    Frames(2);
    EXPECT_EQ(TakeCalls(), "+a3 heard a a stands a a"); // one "heard": reopening has ended the first handler
    forms.Close(0);
    forms.Open(0, 4);
    forms.Open(0, 5);
    forms.Close(0); // cancels both pending calls of Open
    Frames();
    EXPECT_EQ(TakeCalls(), "-a");
}

TEST_F(FormTest, CoveredFormsReceiveEventsButNoUpdates)
{
    auto& forms = The<Forms>();
    forms.Preload(1);
    Frames();
    EXPECT_EQ(TakeCalls(), "init b");
    forms.Open(0);
    forms.Open(1);
    Frames(2);
    TakeCalls();
    Fire(1);
    Frames();
    // Both forms hear the event, but only b is updated, because its row sets the last flag and it
    // was opened over a.
    EXPECT_EQ(TakeCalls(), "heard a heard b b");
    forms.Find(1)->Close();
    Frames();
    EXPECT_EQ(TakeCalls(), "-b a");
}

TEST_F(FormTest, SeveralInstancesOpenAndFailingFormsStayClosed)
{
    auto& forms = The<Forms>();
    forms.Open(2, 1);
    forms.Open(2, 2);
    Frames(2);
    EXPECT_EQ(forms.OpenedForms().size(), 2u);
    forms.Close(2);
    EXPECT_EQ(forms.OpenedForms().size(), 1u);
    TakeCalls();

    const Loading missing = forms.Open(3), broken = forms.Open(0, 13);
    Frames(2);
    EXPECT_TRUE(missing.IsFailed() && broken.IsFailed());
    EXPECT_EQ(forms.Find(0), nullptr);
    EXPECT_EQ(forms.OpenedForms().size(), 1u); // the form that was open stays open
    EXPECT_EQ(Errors.size(), 2u);
    Errors.clear();
    EXPECT_THROW(forms.Open(9), std::exception);
    TakeCalls();
    // The end of the app closes the remaining form with isShutdown set, recorded as !m.
    App = nullptr;
    EXPECT_EQ(TakeCalls(), "!m");
}

struct LongFrameTest : FormsOn<RunTest> {};

TEST_F(LongFrameTest, OpeningAnimationsAreVisibleAfterALongFrame)
{
    Widget& form = Show("<form name='F'><motion name='open'><do for='0.3' alpha='0>1'/></motion></form>");
    RunOnGameThread([&] { form.Play("open"); });
    // One frame of 2 s is longer than the whole motion of 0.3 s, yet must not finish it; the next
    // 20 frames add 0.33 s and do.
    Frames(1, 2);
    EXPECT_LT(form.Alpha(), 1);
    Frames(20);
    EXPECT_EQ(form.Alpha(), 1);
}
