#include "engine/base/calendar.h"
#include "engine/draw/camera.h"
#include "game/core/adverts.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/lobby/ads_reward_manager.h"
#include "game/lobby/chapter_map.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/item_manager.h"
#include "tests/game/data/put_rows.h"
#include "tests/game/held_advert.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

// The first supply box of a day is available at once, then one every ten minutes until the day's limit. After the
// last one, the next box comes with the daily refresh. The player opens the first box with an advert ticket instead
// of watching an advert.
TEST(SupplyBox, BoxesFollowTheDailySchedule)
{
    TestGame game({.Date = "2024-05-01 10:00", .HasPicture = true});
    HeldAdvert advert;
    auto& row = Edit(GetDRGameBasic());
    auto& boxes = The<AdsRewardManager>();
    auto& calendar = The<engine::Calendar>();
    auto& bag = The<ItemManager>();
    const std::string button = "MenuForm.main.adsBox";
    game.Run(1);
    EXPECT_FALSE(game.At(button).IsShown()); // supply boxes are still locked
    row.AdBoxUnlock = {1};
    row.AdBoxTime = 2;
    boxes.LoadText("{}"); // a save without supply boxes
    The<FunctionUnlockManager>().FunctionUnlockCheck();
    The<ChapterMap>().UpDateSceneChapterProgress();
    game.Run(1);
    const engine::Vec3 lobbyCamera = engine::Camera::Main()->Object().Position();

    const auto openBoxPage = [&] {
        game.Picture("box_0");
        game.Press(button);
        game.Run(2);
        game.Picture("box_1");
        EXPECT_LT(engine::Camera::Main()->Object().Position().Y, lobbyCamera.Y / 2);
    };
    const auto checkReward = [&] {
        game.Run(0.85f);
        game.Picture("box_2");
        const auto isOpen = [] { return The<engine::Forms>().Find(UIFormId::CommonGetRewardForm) != nullptr; };
        if (!game.RunUntil(isOpen, 5)) return;
        EXPECT_EQ(game.At("CommonGetRewardForm.window.itemList").CellCount(), 1);
        game.RunUntil([&] { return game.At("CommonGetRewardForm.tips").IsVisible(); }, 5);
        The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
        game.Run(2);
        EXPECT_EQ(engine::Camera::Main()->Object().Position(), lobbyCamera);
        EXPECT_TRUE(CanPress(game.At("MenuForm.main.beginBattle")));
        EXPECT_FALSE(game.At(button).IsShown());
    };
    bag.AddItem(ItemIdEnum::ADS_TICKET, 1, "test");
    openBoxPage();
    game.Press("AdsForm.btnPlay");
    game.Run(0.5f);
    const auto held = [&bag] {
        int all = 0;
        for (const VOItemInfo& item : bag.GetAllItemInfo())
            all += item.Id == int(ItemIdEnum::ADS_TICKET) ? 0 : item.Num;
        return all;
    };
    const int before = held();
    game.Press("AdsTicketForm.TipPanel.UseBtn");
    EXPECT_EQ(bag.GetItemNum(ItemIdEnum::ADS_TICKET), 0);
    EXPECT_GT(held(), before); // the content is granted when the ticket is used, not when the box has opened
    checkReward();

    calendar.Set(calendar.Now() + engine::TimeSpan::Minutes(9));
    game.Run(1.5f);
    EXPECT_FALSE(game.At(button).IsShown());
    calendar.Set(calendar.Now() + engine::TimeSpan::Minutes(1));
    game.Run(1.5f);
    EXPECT_EQ(boxes.BoxesLeft(), 1);
    openBoxPage();
    for (const Outcome outcome : {Outcome::NotStarted, Outcome::Failed, Outcome::Done}) {
        game.Press("AdsForm.btnPlay"); // the player can try again after a failed advert
        advert.Answer(outcome);
        game.Run(0.3f);
    }
    checkReward();

    calendar.Set(calendar.Now() + engine::TimeSpan::Hours(1));
    game.Run(1.5f);
    openBoxPage();
    game.Press("AdsForm.btnReturn"); // leaves the box closed; then the box is removed
    game.Run(2);
    EXPECT_FALSE(game.At(button).IsShown());
    calendar.Set(calendar.Now() + engine::TimeSpan::Hours(5));
    game.Run(1.5f);
    EXPECT_FALSE(game.At(button).IsShown()); // no new box after the last one of the day
    calendar.Set(engine::DateTime(2024, 5, 2, 5, 0, 1));
    game.Run(1.5f);
    EXPECT_TRUE(game.At(button).IsShown());
    EXPECT_EQ(boxes.BoxesLeft(), 2);
    openBoxPage();
    calendar.Set(engine::DateTime(2024, 5, 3, 5, 0, 1));
    game.Run(1.5f);
    game.Press("AdsForm.btnReturn");
    game.Run(2);
    EXPECT_TRUE(game.At(button).IsShown()); // the new day's box replaces the one that the player left
}

// A supply box that becomes available while the lobby is closed lowers BoxesLeft only once, also after a restart.
TEST(SupplyBox, DueBoxIsCountedOnce)
{
    engine::TemporaryFolder folder;
    for (const bool isNew : {true, false}) {
        TestGame game({.Date = isNew ? "2024-05-01 10:00" : "2024-05-01 12:00", .DataFolder = folder.Path});
        auto& row = Edit(GetDRGameBasic());
        row.AdBoxUnlock = {1};
        The<FunctionUnlockManager>().FunctionUnlockCheck();
        auto& boxes = The<AdsRewardManager>();
        if (isNew) boxes.SetBoxAlready(false);
        The<engine::Calendar>().Set(The<engine::Calendar>().Now() + engine::TimeSpan::Minutes(20));
        for (int second = 0; second < 10; ++second) boxes.Tick();
        EXPECT_EQ(boxes.BoxesLeft(), row.AdBoxTime - 1);
        EXPECT_TRUE(boxes.IsRefreshBox());
    }
}
