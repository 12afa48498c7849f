#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/form_ids.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/relics/relic_manager.h"
#include "tests/game/battle/battle_game.h"

using namespace game;
using engine::The;

// If the player leaves the page before the box is open, the relics must still be shown, and only once.
TEST(RelicForms, RelicsAreShownAfterLeavingThePage)
{
    battles::BattleGame game;
    The<PlayerManager>().AddPlayerExp(240);
    The<ItemManager>().AddItem(6001, 20, "test");
    game.ClearLobby();
    game.Press("MenuForm.bottomCom.relic");
    game.Run(0.5f);
    game.Press("RelicForm.boxPanel.openBtnCom.btn_1");
    game.Press("MenuForm.bottomCom.battle");
    game.Run(1);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::RelicGetPopupForm));
    game.Run(2);
    game.Press("RelicGetPopupForm.panel.btn_0"); // opens ten more boxes, and shows their relics without the page
    game.Run(2);
    EXPECT_TRUE(CanPress(game.At("RelicGetPopupForm.panel.btn_0")));
    The<engine::Forms>().Close(UIFormId::RelicGetPopupForm);
    game.Press("MenuForm.bottomCom.relic");
    game.Run(2);
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::RelicGetPopupForm));

    The<FunctionUnlockManager>().UnlockAll(); // unlocks the shop, which opens because the player has no keys left
    game.Press("RelicForm.boxPanel.openBtnCom.btn_0");
    game.Run(0.5f);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::MallForm));
    EXPECT_TRUE(game.At("TipsForm.inexactEnunciation").IsVisible());
    EXPECT_EQ(game.At("TipsForm.inexactEnunciation.content").Text(), engine::Text("text_relics_insufficient"));
}

TEST(RelicForms, NewRelicsKeepAppearingAfterAPageAboveHasClosed)
{
    TestGame game;
    game.Open(UIFormId::RelicGetPopupForm, The<engine::Forms>().Sample(UIFormId::RelicGetPopupForm));
    game.Run(0.2f);
    game.Open(UIFormId::PropsTipsForm);
    The<engine::Forms>().Close(UIFormId::PropsTipsForm);
    game.Run(0.2f);
    engine::Widget& relics = game.At("RelicGetPopupForm.panel.list");
    EXPECT_EQ(relics.Cell(9).Alpha(), 0);
    game.Run(2);
    EXPECT_EQ(relics.Cell(9).Alpha(), 1);
}

// Opens relic boxes, lets a hero wear a relic, merges relics and checks the bonus in the next battle, using the
// player's buttons.
TEST(RelicForms, RelicFromABoxStrengthensItsHero)
{
    battles::BattleGame game;
    const auto opens = [&](UIFormId form) {
        game.RunUntil([form] { return The<engine::Forms>().Find(form) != nullptr; }, 10);
        game.Run(0.3f);
    };
    The<PlayerManager>().AddPlayerExp(240); // experience of the first six stages
    EXPECT_EQ(The<PlayerManager>().GetPlayerLevel(), 3);
    The<ItemManager>().AddItem(6001, 10, "test");
    game.ClearLobby();

    game.Press("MenuForm.bottomCom.relic");
    opens(UIFormId::RelicForm);
    game.Press("RelicForm.boxPanel.openBtnCom.btn_1");
    opens(UIFormId::RelicGetPopupForm);
    game.Run(2);
    EXPECT_EQ(game.At("RelicGetPopupForm.panel.list").CellCount(), 10);
    game.Press("RelicGetPopupForm.panel.btn_0"); // no keys left: the popup stays open
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::RelicGetPopupForm));
    The<engine::Forms>().Close(UIFormId::RelicGetPopupForm);
    game.Press("RelicForm.boxPanel.progress.receiveBtn"); // collects the reward of the first box level
    game.Run(2);
    EXPECT_GT(The<ItemManager>().GetItemNum(6004), 0);
    The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);

    The<RelicManager>().AddRelic({{21651, 3}}); // three radios, because drawn relics are random
    game.Press("RelicForm.switch.wearRelic");
    game.Press("RelicForm.rolePanel.role.Role_1001");
    opens(UIFormId::RelicWearForm);
    game.Press("RelicWearForm.mainPanel.relicGrid.grid_1"); // empty slot: shows how to fill it
    game.Run(0.2f);
    EXPECT_EQ(game.At("TipsForm.inexactEnunciation.content").Text(), engine::Text("text_relics_ChooseRelic"));
    if (game.App->HasWindow()) game.Picture("relic_pocket");
    const int power = The<NewRoleManager>().GetRoleAttack(1001);
    int radio = 0;
    const auto bag = The<RelicManager>().GetRoleAllRelicInfo(1001);
    while (bag.at(size_t(radio)).RelicItem.Id != 21651) ++radio;
    game.Press(Format("RelicWearForm.mainPanel.relicBag.relic_{0}.relic", radio));
    game.Press("RelicWearForm.reilcInfoPanel.panel.wear");
    game.Press("RelicWearForm.mainPanel.relicGrid.grid_1.wearBtn");
    EXPECT_EQ(The<RelicManager>().GetRoleRelicNum(1001), 1);
    EXPECT_GT(The<NewRoleManager>().GetRoleAttack(1001), power);
    game.Press("RelicWearForm.mainPanel.relicGrid.grid_1.relic");
    game.Press("RelicWearForm.reilcInfoPanel.panel.upLevel");
    game.Press("RelicWearForm.relicLevelUpPanel.panel.levelUp");
    game.Run(1);
    EXPECT_EQ(The<RelicManager>().GetHaveRelicNumber(21652), 1);
    The<engine::Forms>().Close(UIFormId::RelicGetPopupForm);
    game.Press("RelicWearForm.mainPanel.allUp"); // merges all relics that can still be merged
    game.Run(0.1f);
    The<engine::Forms>().Close(UIFormId::RelicGetPopupForm);
    game.Press("RelicWearForm.mainPanel.infoBtn");
    opens(UIFormId::RelicPokedexForm);
    game.Press("RelicPokedexForm.bottom.type_5");
    EXPECT_EQ(game.At("RelicPokedexForm.mainPanel.list").CellCount(), 1);
    game.Press("RelicPokedexForm.returnBtn");
    game.Press("RelicWearForm.mainPanel.returnBtn");

    game.Fight(1011);
    const Attributes& daric = game.Battle().BattleRoleGroup().GetMainRole()->GetAttributes();
    // Daric wears a radio, a relic that raises the attack by 2.6%.
    EXPECT_FLOAT_EQ(daric.GetAttack(), daric.BaseAttr.Get(AttributeTypeEnum::ATTACK) * 1.026f);
}
