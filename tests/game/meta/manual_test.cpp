#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/red_tags.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/monster_manual_manager.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

// Winning a stage adds its monsters to the monster manual. Each monster grants one reward.
TEST(MonsterManual, EachMonsterGrantsOneReward)
{
    TestGame game;
    auto& manual = The<MonsterManualManager>();
    const auto hasDot = [] {
        The<RedTags>().Refresh();
        return The<RedTags>().GetRedTag(102);
    };
    EXPECT_FALSE(hasDot());
    for (const int stage : {1011, 1021}) The<ChapterManager>().StagePass(stage);
    EXPECT_TRUE(hasDot());
    game.Run(0.5f);
    game.Press("MenuForm.main.top.right.itemList.0"); // the first button of this column is the bag
    game.Run(0.5f);
    const std::string shambler = "MonsterManualForm.list.Monster_1101", ram = "MonsterManualForm.list.Monster_3101";
    EXPECT_EQ(game.At(shambler).PageIndex(), 1);
    EXPECT_EQ(game.At(ram).PageIndex(), 0);
    EXPECT_EQ(game.At(ram).PageIndex("hard"), 0);
    // The samurai first appears in hard stage 1-5.
    EXPECT_EQ(game.At("MonsterManualForm.list.Monster_4102").PageIndex("hard"), 1);
    const int before = The<ItemManager>().GetItemNum(ItemIdEnum::Diamond);
    game.Press(shambler + ".collect");
    game.Run(0.5f);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::CommonGetRewardForm));
    manual.ReceiveManualReward(1001); // refused: already collected
    manual.ReceiveManualReward(1004); // refused: monster not met yet
    game.Run(0.1f);
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::Diamond), before + 10);
    EXPECT_EQ(game.At(shambler).PageIndex(), 2);
    EXPECT_TRUE(hasDot()); // the reward for monster 1002 can still be collected
    manual.ReceiveManualReward(1002);
    EXPECT_FALSE(hasDot());

    EXPECT_FALSE(manual.IsCheckShowMonster(3101)); // false: the player has not met this monster before
    EXPECT_TRUE(manual.IsCheckShowMonster(3101));
}
