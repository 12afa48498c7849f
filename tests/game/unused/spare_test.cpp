/*
 * Builds single objects from short templates, or adds single pages to the open menu, then drives
 * them by calls and presses and checks the events, texts and visibility that follow. Each test has
 * its own TestGame. Time has to run between a press or the start of a movement and its check,
 * because the result comes in a later frame. Small subclasses inside the tests stand in for the
 * forms that would normally own the page.
 */
#include "engine/world/world.h"
#include "game/lobby/chapter_events.h"
#include "game/sdk/reports.h"
#include "game/unused/equip_resolve_form.h"
#include "game/unused/path_line.h"
#include "game/unused/stage_items.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

// Tests for pages and components that no feature uses yet.

TEST(Spare, RoadIsDrawnInSections)
{
    TestGame game;
    auto& map =
        The<engine::World>().Make(*engine::Template::Read("test", R"({"name":"Map","has":[["PathLine",{}]],"in":[
        {"name":"Points","in":[{"name":"1","at":[0,0,0]},{"name":"2","at":[4,0,0]},{"name":"3","at":[4,0,4]}]}]})"));
    // The template gives the map this component. Its three points make two sections: 0 from "1" to
    // "2", and 1 from "2" to "3".
    auto& road = map.Need<PathLine>();
    int arrived = 0;
    std::array<Vec3, 2> arrow;
    engine::Scope events;
    events.On<SceneChapterUpDateCompletEvent>([&] { ++arrived; });
    // Fills the road up to point 2: section 0 is then complete, section 1 still empty, and the
    // arrow stands at {4, 0, 0}. The handler writes to a local variable, which lives until the end
    // of the test.
    road.ProgressAni(2, [&](const auto& pos) { arrow = pos; });
    game.Run(1);
    EXPECT_EQ(arrived, 1);
    EXPECT_EQ(arrow[0], (Vec3{4, 0, 0}));
    EXPECT_EQ(road.Progress(0), 1);
    EXPECT_EQ(road.Progress(1), 0);
    road.MoveNextProgress(1, {}); // no effect: no section of the road leads to the first stage
    // Stage 3 is reached through section 1. Its arrival raises the count to 2, which also shows
    // that the call before it sent no event.
    road.MoveNextProgress(3, {});
    game.Run(1.2f);
    EXPECT_EQ(arrived, 2);
    EXPECT_EQ(road.Progress(1), 1);

    auto& line = map.Add<DrawPathLine>();
    line.ActiveLine(true);
    game.Run(1.1f);
    EXPECT_FLOAT_EQ(line.Progress(), 0.2f);
    line.ClearLine();
    EXPECT_EQ(line.Progress(), 0);
}

TEST(Spare, CarOpensTheListOfChapters)
{
    TestGame game;
    auto& car = The<engine::World>().Make(*engine::Template::Read("test", R"({"name":"Car","has":[
        ["Animator",{"model":"Role1001"}],["ChapterCarAni",{"camera":"Eye"}]],"in":[{"name":"Eye","off":true}]})"));
    bool isOpen = false;
    auto& film = car.Need<ChapterCarAni>();
    film.OpenChapterForm([&] { isOpen = true; });
    EXPECT_TRUE(car.Find("Eye")->IsSelfActive());
    // Sends by hand the message that the film waits for. It runs the stored callback and switches
    // the camera object "Eye" off again.
    car.Call(engine::Name("OpenChapter"), {});
    EXPECT_TRUE(isOpen);
    EXPECT_FALSE(car.Find("Eye")->IsSelfActive());
}

TEST(Spare, StageCellsShowTheirState)
{
    TestGame game;
    std::string log;
    engine::Scope events;
    events.On<ClickReport>([&](const ClickReport& click) { log += std::to_string(click.Result); });
    // Puts a space and a number into the log, so the exact "10" below also proves that no chapter
    // was selected by the clicks.
    events.On<UISelectChapterEventArgs>([&](const auto& event) { log += " " + std::to_string(event.ChapterId); });
    const auto chapter = The<ChapterManager>().GetAllVOChapterInfo(1).front();
    engine::Widget& page = game.At("MenuForm").Add("Ui_Menu/ChapterItem");
    struct Chapter : ChapterItem { // forms can also use a subclass of ChapterItem
        using ChapterItem::ChapterItem;
    };
    page.SetY(400);
    page.Logic<Chapter>().SetShow(chapter.VOStageInfoList, 1);
    EXPECT_EQ(page.At("StageGroup.0").PageIndex("ani"), 1);
    for (const char* stage : {"StageGroup.0", "StageGroup.1"}) {
        game.Run(0.4f);
        PressWidget(page.At(stage));
    }
    game.Run(0.1f);
    EXPECT_EQ(log, "10"); // results of the two clicks: the first stage is open, the second is locked
    EXPECT_EQ(The<ChapterManager>().GetStagePage(1021), "1-2");
    EXPECT_FALSE(The<ChapterManager>().GetStageRewardList(1021).empty());
}

TEST(Spare, EquipmentCanBeSelectedAndTakenApart)
{
    TestGame game;
    engine::Widget& window = game.At("MenuForm").Add("EquipResolveForm/EquipResolveWindow");
    window.SetY(300);
    // The window is added without Forms, so nobody else calls Bind and OnOpened. Show does it in
    // the order of a real opening: the widgets are bound before OnOpened uses them.
    struct Draft : EquipResolveForm {
        using EquipResolveForm::EquipResolveForm;
        void Show()
        {
            Bind();
            OnOpened();
        }
    };
    window.Logic<Draft>().Show();
    EXPECT_EQ(window.At("ItemList.0.n0.title").Text(), "10");
    for (const char* button : {"ItemList.2.n0", "resolveButton"}) { // deselects one item and takes the others apart
        game.Run(0.4f);
        PressWidget(window.At(button));
    }
    game.Run(0.1f);
    // The deselected third item is the only one that stays. It moves up to cell 0, whose title
    // changes from "10" to "8".
    EXPECT_EQ(window.At("ItemList").CellCount(), 1);
    EXPECT_EQ(window.At("ItemList.0.n0.title").Text(), "8");
    PressWidget(window.At("closeButton"));
    game.Run(0.1f);
    EXPECT_FALSE(window.IsVisible());
}
