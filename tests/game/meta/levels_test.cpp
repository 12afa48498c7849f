/*
 * Follows a jump over several player levels from the announcement to the collected reward. The
 * test first rewrites the reward rows, then adds the experience and closes the popups in the order
 * in which they appear, with waits between them. Last, it collects the item on the level page and
 * checks the red dot that leads there.
 */
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

// Gains three levels at once, which grant an item, a hero and a feature.
TEST(PlayerLevels, LevelUpsAreAnnouncedAndGrantRewards)
{
    TestGame game;
    // Changes the table row itself, so this must happen before the experience is added.
    const auto brings = [](int level, const IntLists& reward) {
        Edit(GetDRPlayerLevelByLevel(level)).PlayerReward = reward;
    };
    brings(2, {{1, 1002, 20}});
    brings(3, {{3, 1007}});
    brings(4, {{2, 2}});
    int need = 0;
    // A row holds the experience needed to leave its level, so the rows 1, 2 and 3 together lead
    // from level 1 to level 4.
    for (const int level : {1, 2, 3}) need += GetDRPlayerLevelByLevel(level).PlayerEXP;
    The<PlayerManager>().AddPlayerExp(need);
    game.Run(2);
    const std::string news = "PlayerUpgradeTipsForm.mainPanel.";
    // The old level "1" and the new level "4", joined into one text.
    EXPECT_EQ(game.At(news + "lv1").Text() + game.At(news + "lv2").Text(), "14");
    EXPECT_EQ(game.At(news + "function.functionName").Text(), "Relics");
    EXPECT_EQ(game.At("MenuForm.bottomCom.relic").Alpha(), 0); // hidden until the new feature's icon has flown here
    game.Press(news + "close");
    game.Run(1);
    EXPECT_EQ(game.At("MenuForm.bottomCom.relic").Alpha(), 1);
    game.Run(2);
    game.Press("RecruitGetRoleForm.BlockTouch"); // closes the page of the new hero
    game.Run(1);
    EXPECT_EQ(game.At("CommonGetRewardForm.window.itemList").CellCount(), 1); // the popup only lists the hero
    The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);

    const std::string badge = "MenuForm.main.top.top.playerLevel.playerLevelBtn",
                      node = "PlayerLevelForm.list.Level_2";
    EXPECT_TRUE(game.At(badge + ".redTag.effect").IsVisible());
    game.Press(badge);
    game.Run(1.5f);
    // Read only now, to show that the diamonds arrive with the press and not with the level-up.
    const int diamonds = The<ItemManager>().GetItemNum(ItemIdEnum::Diamond);
    game.Press(node + ".collect");
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::Diamond), diamonds + 20);
    game.Run(1);
    The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
    // Status 2 marks a collected reward, and status 0 a level that is not reached yet.
    EXPECT_EQ(game.At(node).PageIndex("status"), 2);
    EXPECT_EQ(game.At("PlayerLevelForm.list.Level_5").PageIndex("status"), 0);
    game.Press("PlayerLevelForm.close");
    game.Run(1);
    // The diamonds were the only reward left to collect, so the dot must go out.
    EXPECT_FALSE(game.At(badge + ".redTag.effect").IsVisible());
}
