#include "game/core/adverts.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/setting_manager.h"
#include "game/meta/items/item_manager.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

// The game asks whether to use a ticket instead of an advert, until the player chooses "always". The ticket is
// removed after its reward was granted.
TEST(AdsTickets, ReplaceAnAdvert)
{
    TestGame game;
    auto& items = The<ItemManager>();
    items.AddItem(ItemIdEnum::ADS_TICKET, 3, "test");
    EXPECT_EQ(GetAdsTicketNum(), 3);
    int adverts = 0, tickets = 0, neither = 0, held = 0;
    const auto offer = [&](const char* button = nullptr) {
        OpenTicketFormOrJustUse([&] { ++adverts; },
                                [&] {
                                    ++tickets;
                                    held = GetAdsTicketNum();
                                },
                                [&] { ++neither; });
        game.Run(0.4f);
        EXPECT_EQ(The<engine::Forms>().Find(UIFormId::AdsTicketForm) != nullptr, button != nullptr);
        if (button) game.Press(button);
        return std::tuple(adverts, tickets, GetAdsTicketNum());
    };
    EXPECT_EQ(offer("AdsTicketForm.TipPanel.AdsBtn"), std::tuple(1, 0, 3));
    EXPECT_EQ(offer("AdsTicketForm.TipPanel.UseBtn"), std::tuple(1, 1, 2));
    EXPECT_EQ(offer("AdsTicketForm.TipPanel.defaultUseBtn"), std::tuple(1, 1, 2));
    EXPECT_TRUE(The<SettingManager>().GetAdsTicketSetting());
    The<engine::Forms>().Close(UIFormId::AdsTicketForm);
    EXPECT_EQ(offer(), std::tuple(1, 2, 1));
    EXPECT_EQ(offer(), std::tuple(1, 3, 0));
    EXPECT_EQ(held, 1);
    EXPECT_EQ(neither, 1);                   // the form was closed without choosing an advert or a ticket
    EXPECT_EQ(offer(), std::tuple(1, 3, 0)); // no ticket is left
    EXPECT_EQ(neither, 2);
}
