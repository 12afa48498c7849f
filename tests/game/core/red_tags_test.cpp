#include "game/core/red_tags.h"

#include "game/data/rows/heroes.h"
#include "game/data/rows/system.h"
#include "game/ui/game_form.h"
#include "game/ui/red_tag_markers.h"
#include "tests/game/data/put_rows.h"
#include "tests/game/ui/game_form_test.h"

using namespace engine;
using namespace game;

namespace {

// The tree of red dots in these tests: node 1 is the parent of 100, 10104 and 20104. 100 has the children 1002 and
// 1018. 10104 and its child 10008 belong to the first hero, 20104 and 20008 to the second.
struct RedTagsTest : GameFormTest {
    RedTags& Tags = The<RedTags>();
    RedTagsTest()
    {
        PutRows<DRRedTag>(6, [](DRRedTag& row, int i) {
            row.Id = std::array{1, 100, 1002, 1018, 10008, 10104}[size_t(i)];
            row.ParentId = std::array<std::vector<int>, 6>{{{}, {1}, {100}, {100}, {10104}, {1, 0}}}[size_t(i)];
        });
        PutRows<DRNewRoleBase>(2, [](DRNewRoleBase& row, int i) { row.Id = 1001 + i; });
    }
    void WaitForRefresh()
    {
        Tags.RefreshRedTag();
        Advance(0.6f);
    }
};

TEST_F(RedTagsTest, LitLeafLightsAllParents)
{
    bool reward = true;
    int isNew = 1002;
    Tags.Check(1002, [&] { return reward; });
    Tags.Check(1018, [] { return false; });
    Tags.CheckRole(RedTagTypeEnum::GetNewRole, [&](int role) { return role == isNew; });
    Tags.Init();
    Tags.OpenRedCheck();
    WaitForRefresh();
    EXPECT_TRUE(Tags.GetRedTag(1002) && Tags.GetRedTag(100) && Tags.GetRedTag(1));
    EXPECT_FALSE(Tags.GetRedTag(10008) || Tags.GetRedTag(10104) || Tags.GetRedTag(1018));
    EXPECT_TRUE(Tags.GetRedTag(20008) && Tags.GetRedTag(20104)); // the second hero's nodes are lit
    reward = false;
    WaitForRefresh();
    EXPECT_TRUE(!Tags.GetRedTag(100) && Tags.GetRedTag(1)); // the new hero's node keeps node 1 lit
    isNew = 0;
    WaitForRefresh();
    EXPECT_FALSE(Tags.GetRedTag(1));
    Tags.UpdateRedTag(100, true); // ignored: only nodes without children can be set
    EXPECT_FALSE(Tags.GetRedTag(100));
    Tags.UpdateRedTag(1018, true);
    EXPECT_TRUE(Tags.GetRedTag(1));
}

TEST_F(RedTagsTest, ChecksRunOnlyInLobbyAndContinueAfterErrors)
{
    int calls = 0;
    std::optional<bool> tower = true;
    Tags.Check(1002, [&]() -> bool { throw std::runtime_error("no row 7"); });
    Tags.Check(1018, [&] {
        ++calls;
        return tower;
    });
    Tags.RefreshRedTag(); // the refresh waits until Init has built the tree
    Advance(1);
    EXPECT_EQ(calls, 0);
    Tags.Init();
    Tags.OpenRedCheck();
    Advance(3);
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(Tags.GetRedTag(1018));
    tower = std::nullopt; // no result: the node keeps its state
    for (int i = 0; i < 20; ++i) {
        Tags.RefreshRedTag();
        Advance(0.1f);
    }
    EXPECT_LE(calls, 6); // the check runs at most twice per second
    EXPECT_TRUE(Tags.GetRedTag(1018));
    EXPECT_EQ(Errors.size(), 1u); // the error is logged only once
    EXPECT_TRUE(TakeError("no row 7"));

    const int before = calls;
    Tags.CloseRedCheck();
    WaitForRefresh();
    EXPECT_EQ(calls, before);
    Tags.OpenRedCheck();
    Advance(0.6f);
    EXPECT_EQ(calls, before + 1);
}

TEST_F(RedTagsTest, MarkersUpdateWhileFormIsOpen)
{
    struct MenuForm : GameForm {
        void Bind() override { BindRedDot(100, "dot"); }
    };
    struct OtherForm : MenuForm {};
    Show("<form name='MenuForm'><box name='dot'/></form><form name='OtherForm'><box name='dot'/></form>").Remove();
    AddForm<MenuForm>(1, "MenuForm");
    AddForm<OtherForm>(2, "OtherForm");
    bool reward = false;
    Tags.Check(1002, [&] { return reward; });
    Tags.Init();
    Tags.OpenRedCheck();
    Widget& dot = Open(1).At("dot");
    EXPECT_FALSE(dot.IsVisible());
    reward = true;
    WaitForRefresh();
    EXPECT_TRUE(dot.IsVisible());
    Widget& newer = Open(2).At("dot");
    The<Forms>().Close(1); // the red dot in form 2 must still be updated
    reward = false;
    WaitForRefresh();
    EXPECT_FALSE(newer.IsVisible());
}

// A list cell that now shows another entry must not show the red dot of its former entry.
TEST_F(RedTagsTest, MarkerShowsOnlyItsLastNode)
{
    Widget& cells = Show("<form name='MenuForm'><box name='first'/><box name='second'/></form>");
    Tags.Check(1002, [] { return true; });
    Tags.Init();
    Tags.Refresh();
    Scope opening;
    auto& markers = The<RedTagMarkers>();
    markers.Bind(opening, 1002, cells.At("first"));
    EXPECT_TRUE(cells.At("first").IsVisible());
    markers.Bind(opening, 1018, cells.At("first"));
    markers.Bind(opening, 1002, cells.At("second"));
    WaitForRefresh();
    EXPECT_FALSE(cells.At("first").IsVisible());
    EXPECT_TRUE(cells.At("second").IsVisible());
}

}
