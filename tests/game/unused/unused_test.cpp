/*
 * Checks small parts of the game at their edges: the text of saved records, the type of a bag
 * slot, the life of pages, models and effects, and the positions of a guiding finger. Each test
 * builds its own game, form or plain values and shares nothing with the others. Records and slots
 * are checked at once, but removals are checked only after the game's clock has run on, so the
 * calls of Run and Advance are part of what is tested.
 */
#include "engine/world/world.h"
#include "game/save/views/item_view.h"
#include "game/unused/gift_records.h"
#include "game/unused/log_on_form.h"
#include "game/unused/ui_effect.h"
#include "game/unused/ui_extension.h"
#include "game/unused/views.h"
#include "tests/game/ui/game_form_test.h"
#include "tests/test_game.h"

using namespace game;
using engine::Widget;

TEST(Unused, GiftRecordsAreReadAsWritten)
{
    TestGame game({.Date = "2024-05-01 10:00", .IsToLobby = false});
    DBGiftBag bag(90, 1007);
    // The 90 counts seconds from the game's clock, not from the real time: 10:00:00 and 90 s give
    // 10:01:30.
    EXPECT_EQ(bag.endTime.TimeOfDay().Text(), "10:01:30");
    bag.freeGift = true;
    DBTimeLimitGiftInfo limited;
    limited.PurchasedDic.Set(5, 2);
    limited.CurrentGiftId = 7;
    // The parts are compared as text, so the spelling and the order of the keys count. Fields that
    // were not set, such as HasGift, must be written too.
    for (const auto& [written, part] :
         {std::pair{engine::WriteJson(bag), R"("enbled":true,"freeGift":true,"RoleOrBattleId":1007)"},
          {engine::WriteJson(limited), R"("PurchasedDic":{"5":2})"},
          {engine::WriteJson(limited), R"("CurrentGiftId":7,"HasGift":false)"}})
        EXPECT_NE(written.find(part), written.npos) << written;
}

TEST(Unused, BagSlotsHoldItemsAndChips)
{
    VOUIItemInfo cell;
    cell.ID = 3001;
    cell.StoreHouseSort = 2;
    VOChipInfo chip;
    chip.ChipID = 21;
    for (const auto& [slot, id, type] :
         {std::tuple{VOBagItemInfo(cell), 3001, 2}, {VOBagItemInfo(chip), 21, VOBagItemInfo::Chip}}) {
        // A cell passes on its own sort, here 2, as the slot's type; a chip gets the constant
        // Chip.
        EXPECT_EQ(slot.ItemId, id);
        EXPECT_EQ(slot.ItemType, type);
    }
}

TEST(Unused, PageIsVisibleWithItsObject)
{
    TestGame game({.IsToLobby = false});
    auto& object = The<engine::World>().Make(
        *engine::Template::Read("test", R"({"name":"Page","has":[["LogOnForm",{"m_UIPanel":"Developer/Fps"}]]})"));
    // The Ref turns false when the widget is gone, so it can still be asked after the object is
    // destroyed.
    const engine::Ref<Widget> page = object.Need<LogOnForm>().UI();
    EXPECT_TRUE(page->IsShown());
    object.Destroy();
    game.Run(0.1f);
    EXPECT_FALSE(page);
}

// Both buttons show the same object, one after the other, so removing the first button must not destroy the object.
TEST(Unused, ModelIsDrawnIntoAPicture)
{
    TestGame game;
    auto& entities = The<engine::Entities>();
    engine::SceneObject* first = nullptr;
    for (int again = 0; again < 2; ++again) {
        Widget& button = game.At("MenuForm").Add("Ui_Menu/SideButton");
        const auto data = std::make_shared<UIEntitytData>(10006, button.At("icon"), &button.At("name"));
        entities.Show<UIEntity>(data);
        game.Run(0.1f);
        engine::SceneObject& model = entities.Find(data->Id)->Object();
        if (!first) first = &model;
        // The first round only stores the address; the second round shows that the object is used
        // again.
        EXPECT_EQ(&model, first);
        EXPECT_EQ(model.Layer(), engine::ModelView::Layer());
        button.Remove(); // removing the button also removes the model that it shows
        game.Run(0.1f);
        EXPECT_FALSE(entities.Find(data->Id));
    }
}

TEST(Unused, EffectsInFormsEnd)
{
    TestGame game;
    Widget& button = game.At("MenuForm").Add("Ui_Menu/SideButton");
    const auto data = std::make_shared<UIEffectData>(10006, button);
    data->IsResetPositionAndRotation = true;
    data->ResetPosition = {30, 40};
    The<engine::Entities>().Show<UIEffect>(data);
    // The effect must still be there after 0.5 s and be gone after 1.2 s in all.
    game.Run(0.5f);
    EXPECT_TRUE(button.Hosted());
    EXPECT_EQ(Vec2(button.X(), button.Y()), Vec2(30, 40));
    game.Run(0.7f);
    EXPECT_FALSE(The<engine::Entities>().Find(data->Id));
}

TEST_F(FormsTest, GuidePositionsAndPaths)
{
    Widget& form = Show(R"(<form name="Page"><box name="far" x="100" y="200" w="400" h="400">
        <list name="list" x="10" w="100" h="100" scroll="y"><item w="100" h="60"/></list></box>
        <box name="finger" x="40" y="50" w="20" h="20"/></form>)");
    form.At("far.list").SetCells(5);
    // Row 2 starts at 2 * 60 - 60 = 60 in the list. Its centre is at x = 100 + 10 + 50 = 160 and y
    // = 200 + 60 + 30 = 290.
    form.At("far.list").SetScrollPosition(60);
    Advance();
    const Widget &cell = form.At("far.list").Cell(2), &finger = form.At("finger");
    EXPECT_EQ(UIExtension::GuidePointChange(cell, finger), (Vec2{160, 290})); // centre of the second visible row
    EXPECT_EQ(UIExtension::GuidePointChange(cell, cell.X(), cell.Y() + 60, finger), (Vec2{160, 350}));

    engine::Scope scope;
    // The finger is checked after 0.11, 0.61 and 1.21 s. The last is later than 0.1 + 1 s, so the
    // finger must be exactly at the last point.
    UIExtension::TweenPath(scope, form.At("finger"), {{100, 0}, {0, 0}}, {0.1f, 1});
    Advance(0.11f);
    EXPECT_NEAR(finger.X(), 100, 5);
    Advance(0.5f);
    EXPECT_GT(finger.X(), 5);
    Advance(0.6f);
    EXPECT_EQ(finger.X(), 0);
}
