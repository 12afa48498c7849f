/*
 * Builds forms from markup and checks the resulting widgets: layout, names and paths, templates,
 * page sets, motions, tweens, texts and coordinates. Most tests call Show, change the form through
 * its widgets, let time pass with Advance and read the values back. Content is therefore tested
 * through the same functions that a program uses. The last test needs no form at all: it gives
 * markup with mistakes to the package checker and compares the messages and their lines.
 */
#include "engine/gui/package.h"
#include "engine/gui/pictures.h"
#include "engine/gui/text_block.h"
#include "tests/engine/gui/forms.h"
#include "tests/pack/folder.h"

using namespace engine;

namespace {

struct WidgetTest : FormsTest {};

// The form measures 720 × 1440 units.
TEST_F(WidgetTest, PositionsAndSizesFollowTheAttributes)
{
    struct Case {
        const char* Attributes;
        float X, Y, Width, Height;
    };
    // cx and cy are distances from the middle: (720 - 660) / 2 = 30 and (1440 - 1036) / 2 - 44 =
    // 158. right and bottom measure from the far edge: 720 - 24 - 100 = 596. Without a size the
    // widget fills what is left: with x = 20 it is 700 wide.
    const Case cases[] = {
        {"", 0, 0, 720, 1440},
        {"x='24' y='10' w='100' h='50'", 24, 10, 100, 50},
        {"right='24' bottom='10' w='100' h='50'", 596, 1380, 100, 50},
        {"cx='0' cy='-44' w='660' h='1036'", 30, 158, 660, 1036},
        {"x='24' right='36' h='50%'", 24, 0, 660, 720},
        {"w='100%-40' h='10' cx='10'", 30, 0, 680, 10},
        {"x='50%' w='10' h='10'", 360, 0, 10, 10},
        {"x='20'", 20, 0, 700, 1440},
    };
    for (const Case& testCase : cases) {
        const std::string text =
            std::string("<form name='F'><box><box name='it' ") + testCase.Attributes + "/></box></form>";
        const Widget& it = Show(text).At("it");
        EXPECT_EQ(it.X(), testCase.X) << testCase.Attributes;
        EXPECT_EQ(it.Y(), testCase.Y) << testCase.Attributes;
        EXPECT_EQ(it.Width(), testCase.Width) << testCase.Attributes;
        EXPECT_EQ(it.Height(), testCase.Height) << testCase.Attributes;
    }
}

TEST_F(WidgetTest, HiddenWidgetsTakeNoSpaceInRows)
{
    Widget& form = Show(R"(<form name="F" pages="more">
        <box y="100" h="60" flow="x" gap="10" align="center">
          <box name="a" w="100" h="40"/><box name="b" w="50" h="60" show="more:1"/><box name="c" w="100" h="40"/>
        </box></form>)");
    // Two boxes and one gap take 210 units, so the row starts at (720 - 210) / 2 = 255 and "c"
    // follows at 255 + 110.
    EXPECT_EQ(form.At("a").X(), 255);
    EXPECT_EQ(form.At("c").X(), 365);
    EXPECT_EQ(form.At("a").Y(), 10) << "centred in its row";
    form.SetPage(1);
    // With "b" the row takes 270 units and starts at 225. Once "a" is hidden, 160 units are left
    // and "b" starts at 280.
    EXPECT_EQ(form.At("a").X(), 225);
    EXPECT_EQ(form.At("c").X(), 395);
    form.At("a").SetVisible(false);
    EXPECT_EQ(form.At("b").X(), 280);
}

// The list is as high as its cells until the space is used up. Then it scrolls.
TEST_F(WidgetTest, FittingListGrowsWithItsCellsUpToItsSpace)
{
    Widget& list = Show(R"(<form name="F">
        <list name="list" y="100" bottom="1000" w="100" scroll="y" fit="yes"><item w="100" h="80"/></list></form>)")
                       .At("list");
    // The space is 1440 - 100 - 1000 = 340. Three cells need 240 and fit; nine would need 720 and
    // are cut to 340.
    for (const auto& [cells, height] : {std::pair(0, 0), std::pair(3, 240), std::pair(9, 340)}) {
        list.SetCells(cells, [](int, Widget&) {});
        Advance();
        EXPECT_EQ(list.Height(), float(height)) << cells;
        EXPECT_EQ(list.Y(), 100);
    }
}

// The window is as high as its content, up to the height of the screen. Then the list inside it scrolls.
TEST_F(WidgetTest, FittingBoxIsAsHighAsItsContent)
{
    Widget& form = Show(R"(<form name="F" pages="more">
        <box y="100" bottom="1000" touch="pass"><box name="window" cy="0" w="300" fit="yes">
          <box fill="#000000"/><box name="title" y="-20" h="40"/>
          <list name="list" x="0" right="0" y="50" bottom="70" scroll="y" fit="yes"><item w="100" h="80"/></list>
          <box show="more:1" y="0" h="300"/><box name="button" bottom="10" h="50"/>
        </box></box></form>)");
    struct Case {
        int Cells, Page;
        float Height, ListHeight;
    };
    // The list keeps 50 units above and 70 below, so two cells give 160 + 120 = 280. On page 1 the
    // box of 300 is higher than 80 + 120 and decides. Nine cells reach the limit of 340, which
    // leaves 220 for the list. The title above the upper edge and the black box without a size add
    // nothing.
    for (const Case& testCase :
         {Case{0, 0, 120, 0}, Case{2, 0, 280, 160}, Case{1, 1, 300, 80}, Case{9, 0, 340, 220}}) {
        form.SetPage(testCase.Page);
        form.At("window.list").SetCells(testCase.Cells, [](int, Widget&) {});
        Advance();
        EXPECT_EQ(form.At("window").Height(), testCase.Height) << testCase.Cells;
        // cy="0" keeps the window in the middle of the 340 units while its height changes.
        EXPECT_EQ(form.At("window").Y(), (340 - testCase.Height) / 2) << testCase.Cells;
        EXPECT_EQ(form.At("window.list").Height(), testCase.ListHeight) << testCase.Cells;
        EXPECT_EQ(form.At("window.button").Y(), testCase.Height - 60) << testCase.Cells;
    }
}

TEST_F(WidgetTest, RefillingCellsJumpsToTheEndOfTheirMotions)
{
    Widget& list = Show(R"(<form name="F"><list name="list"><item w="100" h="80"><text name="spent" alpha="0"/>
        <motion name="spend"><do of="spent" alpha="1>0" for="0.8"/></motion></item></list></form>)")
                       .At("list");
    list.SetCells(1);
    list.Cell(0).Play("spend");
    Advance(0.1f);
    EXPECT_GT(list.Cell(0).At("spent").Alpha(), 0.5f);
    // The motion has run for 0.1 of its 0.8 seconds. The refill must apply its end value, or the
    // text would stay half visible on a cell that may now show something else.
    list.SetCells(1);
    EXPECT_EQ(list.Cell(0).At("spent").Alpha(), 0);
}

TEST_F(WidgetTest, PathsSkipWidgetsWithoutAName)
{
    Widget& form = Show(R"(<form name="F">
        <box><box name="window"><box flow="x"><text name="title"/><box><box name="btn"><text name="title"/></box></box></box></box></box>
        <box name="redTag"><box name="effect"/></box></form>)");
    EXPECT_EQ(form.At("window.btn.title").Path(), "F.window.btn.title");
    // Numbers, too, count the named widgets and look through unnamed boxes: "window" has "title"
    // as 0 and "btn" as 1, although "btn" lies two boxes deeper.
    EXPECT_EQ(&form.At("window.1"), &form.At("window.btn"));
    EXPECT_EQ(&form.At("0.1.0"), &form.At("window.btn.title"));
    EXPECT_EQ(&form.At(""), &form);
    EXPECT_EQ(form.ChildCount(), 2);
    // "effect" exists, but under "redTag". Find returns null for a path that leads nowhere,
    // whereas At throws and names both the widget and the path.
    EXPECT_EQ(form.Find("window.effect"), nullptr);
    try {
        form.At("window").At("btn.icon");
        ADD_FAILURE() << "At must throw for a missing child";
    } catch (const std::exception& error) {
        EXPECT_STREQ(error.what(), "F.window: there is no \"btn.icon\"");
    }
    EXPECT_THROW(form.At("window").SetText("x"), std::exception);
    EXPECT_THROW(form.SetPage("statu", 1), std::exception);
}

TEST_F(WidgetTest, TemplatesReplaceTheirParameters)
{
    // The texts have to be there before Show, because the form looks up its keys while it is made.
    Texts = {{"text_pay", "Pay"}, {"text_wait", "Wait"}};
    // <Big> stands for the item in the third argument. Its attributes replace those of the item,
    // such as w, and fill the places marked with $. "$ty|-2" means -2 unless ty is given.
    Widget& form = Show(
        R"(<form name="F">
          <Big name="pay" key="text_pay" pages="statu" w="300">
            <on if="statu:1" key="text_wait" skin="plate"/><text name="time" show="statu:1"/></Big>
          <Big name="plain" ty="5"/></form>)",
        "",
        R"(<item name="Big" kind="button" w="260" h="88" skin=""><text name="title" key="$key" y="$ty|-2"/></item>)");
    Widget& pay = form.At("pay");
    EXPECT_EQ(pay.Width(), 300);
    EXPECT_EQ(pay.Height(), 88);
    EXPECT_EQ(pay.At("title").Text(), "Pay");
    EXPECT_EQ(pay.At("title").Y(), -2);
    // "plain" gives no key, and a parameter without a value or default leaves the text empty.
    EXPECT_EQ(form.At("plain.title").Text(), "");
    EXPECT_EQ(form.At("plain.title").Y(), 5);
    pay.SetPage(1);
    EXPECT_EQ(pay.At("title").Text(), "Wait") << "a page changes the attribute that uses the parameter";
    EXPECT_TRUE(pay.At("time").IsVisible());
    pay.SetPage(0);
    EXPECT_EQ(pay.At("title").Text(), "Pay");
}

TEST_F(WidgetTest, PagesChangeOnlyTheNamedAttributes)
{
    // Two page sets: "reward" starts at 0 and "statu" at 2. "c" has a "statu" of its own that
    // starts at 0, so the form's page does not affect its child.
    Widget& form = Show(R"(<form name="F" pages="reward statu:2">
        <box name="a" show="statu:1,2" alpha="0.5"><on if="reward:1" alpha="1" x="30"/></box>
        <box name="b" show="!statu:2"/>
        <box name="c" pages="statu"><box name="in" show="statu:0"/></box></form>)");
    EXPECT_EQ(form.PageIndex("statu"), 2);
    EXPECT_TRUE(form.At("a").IsVisible());
    EXPECT_FALSE(form.At("b").IsVisible());
    EXPECT_TRUE(form.At("c.in").IsVisible()) << "conditions use the nearest page set";
    // A position set by code survives a change of "statu", because the condition on x depends on
    // "reward". Page 1 of "reward" names x and replaces it.
    form.At("a").SetX(99);
    form.SetPage("statu", 77); // a page number that no element uses is allowed
    EXPECT_FALSE(form.At("a").IsVisible());
    EXPECT_TRUE(form.At("b").IsVisible());
    EXPECT_EQ(form.At("a").X(), 99) << "attributes that the page does not name stay";
    form.SetPage("reward", 1);
    EXPECT_EQ(form.At("a").X(), 30);
    EXPECT_EQ(form.At("a").Alpha(), 1);
}

TEST_F(WidgetTest, PageChangesFadeGradually)
{
    Widget& form = Show(R"(<form name="F" pages="on"><box name="a" w="10" h="10" skin="plate">
        <on if="on:1" x="100" alpha="0" skin="dark" fade="0.2"/></box></form>)",
                        "<skin name='dark' fill='#000000'/>");
    Widget& a = form.At("a");
    form.SetPage(1);
    EXPECT_EQ(a.X(), 100) << "X() returns the final position at once";
    Advance(0.1f);
    // The ease gives 1 - 0.5 * 0.5 = 0.75 at half the time, so alpha has fallen to 0.25 and x has
    // come to 75.
    EXPECT_NEAR(a.Alpha(), 0.25f, 0.05f); // after half the time of the "out-quad" ease
    EXPECT_NEAR(a.X(), 75, 5);
    Advance(0.15f);
    EXPECT_EQ(a.Alpha(), 0);
    EXPECT_EQ(a.X(), 100);
    // The way back has no fade of its own, so alpha is 1 again without any time passing.
    form.SetPage(0);
    EXPECT_EQ(a.Alpha(), 1);
}

TEST_F(WidgetTest, MotionsRunInPausesAndCallTheirHandlers)
{
    Widget& form = Show(R"(<form name="F" pages="state">
        <box name="number" x="10" w="10" h="10"/>
        <motion name="go"><do of="number" dx="40>0" alpha="0>1" for="0.2" ease="linear"/><do at="0.1" call="half"/>
          <do at="0.3" call="Out"/></motion>
        <motion on="state:1"><do of="number" rot=">90" for="0.1"/></motion></form>)");
    Widget& number = form.At("number");
    std::string log;
    form.OnMotionCall("half", [&] { log += "half "; });
    form.OnMotionCall("Out", [&] { log += "out "; });
    // The clock stands still from here on, and the motions have to run all the same.
    The<Clock>().Pause();
    form.Play("go", [&] { log += "done"; });
    EXPECT_EQ(number.Alpha(), 0) << "the first step applies at once";
    Advance(0.15f);
    EXPECT_EQ(log, "half ");
    EXPECT_NEAR(number.Alpha(), 0.75f, 0.01f);
    EXPECT_EQ(number.X(), 10) << "motions do not change X()";
    // Starting the motion again begins it from its start, so "half" is logged a second time. "Out"
    // comes at 0.3 seconds, after the visible change has ended at 0.2, and the handler of Play
    // follows the last step.
    form.Play("go", [&] { log += "again"; }); // the `done` handler of the first Play is not called
    Advance(0.5f);
    EXPECT_EQ(log, "half half out again");
    EXPECT_FALSE(form.IsPlaying("go"));

    form.Play("go", [&] { log += "!"; });
    // With false, Finish applies the end values but calls no handlers, so the log does not change.
    form.Finish("go", false);
    EXPECT_EQ(number.Alpha(), 1);
    EXPECT_EQ(log, "half half out again");
    // No Play is needed: the second motion starts when "state" turns to 1. Its rot=">90" gives
    // just the end value.
    form.SetPage(1);
    Advance(0.2f);
    EXPECT_EQ(number.Rotation(), 90);
    EXPECT_THROW(form.Play("gone"), std::exception);
}

TEST_F(WidgetTest, MistakesInContentAreLogged)
{
    const TestFolder folder;
    gui::PictureSheet sheet;
    // The sheet itself can be read, but its page is not an image, so the failure comes from
    // decoding the page.
    sheet.Pages = {"no PNG"};
    sheet.Entries.push_back({"star", 0, 0, 0, 1, 1, 1, 1});
    folder.Write("Assets/GameMain/UI/Broken.pics", sheet.Write());
    The<Assets>().Mount(folder.Path.string());
    Widget& form =
        Show(R"(<form name="F"><motion name="fill"><do for="0.1" amount="0>1" alpha="0>1"/></motion></form>)");
    The<Gui>().Pictures().Load("Broken");
    form.Play("fill");
    Advance(0.2f);
    // The form cannot take an amount, which is reported. Alpha in the same step still reaches its
    // end.
    EXPECT_EQ(form.Alpha(), 1) << "the rest of the motion still plays";
    EXPECT_FALSE(The<Gui>().Pictures().Find("Broken/star", ""));
    ASSERT_EQ(Errors.size(), 2u);
    EXPECT_NE(Errors[0].find("motion fill"), std::string::npos) << Errors[0];
    EXPECT_NE(Errors[1].find("UI/Broken.pics"), std::string::npos) << Errors[1];
    // Both messages were expected and have been checked, so they are taken out of the list of
    // errors.
    Errors.clear();
}

TEST_F(WidgetTest, TweensMoveWidgetsDuringPauses)
{
    Widget& form =
        Show(R"(<form name="F"><box name="a" cx="0" w="100" h="100"/><box name="b" w="10" h="10"/></form>)");
    Scope scope;
    The<Clock>().Pause();
    MoveXTo(scope, form.At("a"), 10, 0.2f);
    FadeTo(scope, form.At("a"), 0, 0.2f);
    // The time is for each leg of the path: after 0.75 seconds the first leg to (100, 0) is done
    // and the second is halfway down, at y = 25.
    MoveAlong(scope, form.At("b"), {{100, 0}, {100, 50}}, 0.5f);
    Advance(0.1f);
    // The box starts at (720 - 100) / 2 = 310 and has to be on its way to 10.
    EXPECT_LT(form.At("a").X(), 310);
    EXPECT_GT(form.At("a").X(), 10);
    Advance(0.65f);
    EXPECT_EQ(form.At("a").X(), 10);
    EXPECT_EQ(form.At("a").Alpha(), 0);
    EXPECT_EQ(form.At("b").X(), 100);
    EXPECT_NEAR(form.At("b").Y(), 25, 1);
    form.At("b").Remove(); // its tween must end without an error
    Advance(0.5f);
}

TEST_F(WidgetTest, TextsFitTheirContentAndIgnoreMarkup)
{
    Widget& form = Show(R"(<form name="F"><text name="fits" w="100" text="[color=gold]abc[/color][/size] [3/5]"/>
        <text name="free" text="abc [3/5]"/><text name="wraps" w="80" wrap="yes" text="one two three"/>
        <text name="key" key="text_left"/></form>)");
    Texts["text_left"] = "{0} left";
    // What remains is "abc [3/5]". The [/size] without a beginning is dropped as well, while [3/5]
    // is ordinary text.
    EXPECT_EQ(form.At("fits").LetterCount(), 9) << "tags do not count as letters, other brackets do";
    EXPECT_GT(form.At("free").Width(), 60);
    const float oneLine = form.At("free").Height();
    EXPECT_EQ(form.At("wraps").Height(), oneLine * 3);
    // The text was entered after the form was made, so SetValues has to look up the key again
    // before it replaces {0}.
    form.At("key").SetValues(3);
    EXPECT_EQ(form.At("key").Text(), "3 left");
    const float before = form.At("free").Width();
    form.At("free").SetText("a much longer text");
    EXPECT_GT(form.At("free").Width(), before) << "a text without a width is as wide as its letters";
}

TEST_F(WidgetTest, LetteringIsAsWideAsItsText)
{
    Texts["text_tasks"] = "Tasks";
    // The picture "Test/title" is no image file but the <lettering> in the same package, drawn
    // from the text of its key.
    Widget& form =
        Show(R"(<form name="F"><pic name="a" src="Test/title"/><pic name="b" src="Test/title" h="20"/></form>
        <lettering name="title" key="text_tasks"/>)");
    EXPECT_GT(form.At("a").Width(), 30) << "as wide as the text";
    EXPECT_GT(form.At("a").Height(), 20);
    EXPECT_LT(form.At("b").Height(), form.At("a").Height());
}

TEST_F(WidgetTest, WrappedTextsHaveNoShortLastLine)
{
    auto& gui = The<Gui>();
    // Returns the number of letters in each line. Letters of one line share their Y, so a new Y
    // starts a new count; y begins at -1 so that the first letter starts one too.
    const auto lines = [&](const char* words, gui::Align align, float width) {
        gui::TextBlock text;
        gui::TextStyle style;
        style.Size = 20;
        text.SetStyle(style, true, align);
        text.SetText(words);
        text.Arrange({width, 200}, true, gui.Theme(), gui.Glyphs());
        std::vector<int> letters;
        float y = -1;
        for (const auto& letter : text.Letters()) {
            if (letter.Y != y) letters.push_back(0);
            y = letter.Y;
            ++letters.back();
        }
        return letters;
    };
    using Lines = std::vector<int>;
    // 360 units hold about 18 letters of size 20. Filling the first line would leave three of the
    // 21 letters for the second, so the break moves to the end of the sentence.
    EXPECT_EQ(lines("桥断了，车十分钟后就开。还是让队伍出发吗？", gui::Align::Center, 360), (Lines{12, 9}))
        << "one line per sentence";
    // Without punctuation the 18 letters are divided evenly, where a full first line of 16 would
    // leave two.
    EXPECT_EQ(lines("桥断了车十分钟后就开还是让队伍出发吗", gui::Align::Center, 330), (Lines{9, 9}));
    EXPECT_EQ(lines("训练照样收没人问是谁印的。", gui::Align::Left, 220).size(), 2u);
    EXPECT_GE(lines("训练照样收没人问是谁印的。", gui::Align::Left, 220).back(), 3);
    // The space at the break counts for the first line: 11 letters and the space, then 5.
    EXPECT_EQ(lines("unbreakable or so", gui::Align::Center, 130), (Lines{12, 5}))
        << "words are not split to even out the lines";
}

TEST_F(WidgetTest, PointsConvertBetweenWidgetsAndScreen)
{
    Widget& form = Show(
        R"(<form name="F"><box name="a" x="100" y="100" w="100" h="100"><box name="in" x="10" y="20" w="10" h="10"/></box>
        <box name="b" x="50" y="60" w="10" h="10"/></form>)");
    // "in" lies at (110, 120) in the form; less the position of "b", (50, 60), that is (60, 60).
    EXPECT_EQ(form.At("a.in").PointIn(form.At("b")), (Vec2{60, 60}));
    form.At("a").SetScale(2); // the widget grows around its middle
    // The middle of "a" is (150, 150). Doubled distances from it give 150 - 2 * 40 = 70 and 150 -
    // 2 * 30 = 90.
    EXPECT_EQ(form.At("a.in").PointIn(form), (Vec2{70, 90}));
    auto& gui = The<Gui>();
    gui.SetWindow({1536, 2048}); // wider than 0.6 of the height: the interface is a column in the middle
    // The column is 1024 pixels wide, half the height, which leaves (1536 - 1024) / 2 = 256 on
    // each side. The top of the form is the highest pixel row, because pixels count upwards.
    EXPECT_NEAR(gui.ToPixels({0, 0}).X, 256, 0.01);
    EXPECT_NEAR(gui.ToPixels({0, 0}).Y, 2048, 0.01);
    EXPECT_NEAR(gui.FromPixels({256 + 1024, 0}).X, 720, 0.01);
    gui.SetWindow({540, 1200});
    // In a narrow window the width stays 720 units and the height follows: 720 * 1200 / 540 =
    // 1600.
    EXPECT_EQ(form.Height(), 1600);
    EXPECT_EQ(form.Width(), 720);
}

TEST(Packages, ReportsEachMistakeWithItsLine)
{
    FormsTest::Written source;
    source.Packages["Look"] = "<look/>";
    source.Packages["Common"] = "<package/>";
    source.Packages["Test"] = R"(<package>
<form name="F">
<Nothing/>
<box widht="3"/>
<text style="h9"/>
<box name="a"/><box>
<box name="a"/></box>
<box show="statu:1"/>
<list item="Cell"/>
<box skin="gold" fill="#12345"/>
<motion name="m"><do scale="x"/></motion>
</form>
</package>)";
    std::vector<std::string> said;
    gui::Packages packages(source, [&](const gui::FileLocation& location, const std::string& text) {
        said.push_back(Format("{0}:{1} {2}", *location.File, location.Line, text));
    });
    packages.Check("Test");
    std::sort(said.begin(), said.end());
    const std::vector<std::string> expected = {
        "ui/Test.xml:10 fill: no colour \"#12345\"",
        "ui/Test.xml:10 no skin \"gold\"",
        "ui/Test.xml:11 scale: \"x\" is not a number",
        "ui/Test.xml:3 no template <Nothing>",
        "ui/Test.xml:4 <box> has no \"widht\"",
        "ui/Test.xml:5 no text style \"h9\"",
        "ui/Test.xml:7 two elements in the same parent have the name \"a\"",
        "ui/Test.xml:8 no page set \"statu\" on this element or its parents",
        "ui/Test.xml:9 a list needs an item",
        "ui/Test.xml:9 no item \"Cell\"",
    };
    EXPECT_EQ(said, expected);

    said.clear();
    source.Packages["Broken"] = "<package>\n<form name='F'>\n</package>";
    packages.Check("Broken");
    ASSERT_EQ(said.size(), 1u);
    EXPECT_EQ(said[0].substr(0, 16), "ui/Broken.xml:3 ");
}

}
