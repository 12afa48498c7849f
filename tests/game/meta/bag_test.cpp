#include "engine/app/tables.h"
#include "game/core/form_ids.h"
#include "game/core/red_tags.h"
#include "game/data/rows/goods.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {
constexpr int Locker = 5002; // choice box: 3 badges or 3 weapon parts
constexpr int Badges = 2002, Parts = 3002;
}

// The player opens three boxes and chooses the first reward twice and the second reward once. The player must get
// exactly these rewards, and the boxes are removed.
TEST(Bag, ChoiceBoxesGrantTheChosenRewards)
{
    TestGame game;
    std::vector<size_t> received; // number of rewards in each event
    engine::Scope events;
    events.On<DBSelectBoxExchangeEvent>(
        [&](const auto& event) { received.push_back(event.Reward.OriginUIItemInfos.size()); });
    auto& items = The<ItemManager>();
    items.AddItem(Locker, 3, "test");
    game.Open(UIFormId::BackpackForm);
    game.Run(1);
    const auto& list = game.At("BackpackForm.main.list");
    ASSERT_EQ(list.CellCount(), 1);
    const std::string popup = "BackpackForm.selectPopup.", panel = popup + "panel.", choice = panel + "selectList.";
    game.Press("BackpackForm.main.list.0");
    game.Run(0.3f);
    EXPECT_EQ(game.At(panel + "selectList").CellCount(), 2);
    const auto chosen = [&] { return game.At(panel + "number").Text(); };
    game.Press(choice + "0.reduce"); // no effect: the amount is already 0
    game.Press(panel + "use");       // no effect: no reward is chosen
    EXPECT_FALSE(game.At(popup + "confirmPopup").IsVisible());
    // The fourth press is ignored, because the player has only 3 boxes.
    for (const char* button : {"0.add", "0.add", "1.add", "1.add"}) game.Press(choice + button);
    EXPECT_EQ(chosen(), "3/3");
    EXPECT_EQ(game.At(choice + "1.num").Text(), "1");
    game.Press(panel + "use");
    game.Run(0.3f);
    game.Press(popup + "confirmPopup.panel.cancel");
    EXPECT_EQ(items.GetItemNum(Locker), 3);
    game.Press(panel + "use");
    game.Run(0.3f);
    game.Press(popup + "confirmPopup.panel.confirm");
    game.Run(0.3f);
    EXPECT_EQ(items.GetItemNum(Badges), 6);
    EXPECT_EQ(items.GetItemNum(Parts), 3);
    EXPECT_EQ(items.GetItemNum(Locker), 0);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::CommonGetRewardForm));
    EXPECT_FALSE(game.At("BackpackForm.selectPopup").IsVisible());
    EXPECT_EQ(list.CellCount(), 2); // the two chosen rewards

    items.UseSelectBox(Locker, 0, {}); // refused: it would open 0 boxes; the next call is refused too: no box is left
    items.UseSelectBox(Locker, 1, {VOItemInfo(Badges, 3)});
    game.Run(0.1f);
    EXPECT_EQ(items.GetItemNum(Badges), 6);
    EXPECT_EQ(received, (std::vector<size_t>{2, 0, 0}));
}

// The player opens two of three boxes for one reward and the third for another. When only one box is left, a click on
// a reward chooses it without entering a number.
TEST(Bag, RemainingChoiceBoxesCanBeUsedLater)
{
    TestGame game;
    auto& items = The<ItemManager>();
    items.AddItem(Locker, 3, "test");
    The<RedTags>().Refresh();
    EXPECT_TRUE(The<RedTags>().GetRedTag(112));
    game.Open(UIFormId::BackpackForm);
    game.Run(1);
    const std::string popup = "BackpackForm.selectPopup.", panel = popup + "panel.", choice = panel + "selectList.";
    game.Press("BackpackForm.main.list.0");
    game.Run(0.3f);
    for (const char* button : {"selectList.0.add", "selectList.0.add", "use"}) game.Press(panel + button);
    game.Run(0.3f);
    game.Press(popup + "confirmPopup.panel.confirm");
    game.Run(0.3f);
    The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
    game.Run(0.1f);
    EXPECT_EQ(game.At(panel + "number").Text(), "0/1");
    game.Press(choice + "1.selectBtn");
    game.Run(0.3f);
    game.Press(popup + "confirmPopup.panel.confirm");
    game.Run(0.3f);
    EXPECT_EQ(items.GetItemNum(Badges), 6);
    EXPECT_EQ(items.GetItemNum(Parts), 3);
    The<RedTags>().Refresh();
    EXPECT_FALSE(The<RedTags>().GetRedTag(112));
}

// The bag must open at the top, even with many items, and all visible cells must appear within 1.2 seconds.
TEST(Bag, OpensAtTheTopOfALongList)
{
    TestGame game;
    for (const DRItem* item : engine::Rows<DRItem>().All()) The<ItemManager>().AddItem(item->Id, 1, "test");
    game.Open(UIFormId::BackpackForm);
    game.Run(1.2f);
    engine::Widget& list = game.At("BackpackForm.main.list");
    ASSERT_GT(list.CellCount(), 40);
    EXPECT_GT(list.ScrollRange(), 0);
    EXPECT_EQ(list.ScrollPosition(), 0);
    for (int i = 0; i < list.CellCount(); ++i) EXPECT_EQ(list.Child(i).Alpha(), 1) << i;
}
