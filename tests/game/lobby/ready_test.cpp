#include "game/lobby/chapter_manager.h"
#include "game/lobby/ready_data.h"
#include "game/meta/heroes/new_role_manager.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

static const std::string Form = "MenuReadyBattleForm.";

// Heroes close up before the places behind the limit are emptied, and whoever leaves leaves a gap.
TEST(ReadyBattle, TheTeam)
{
    TestGame game;
    auto& roles = The<NewRoleManager>();
    roles.RewardRoleUnlock(1007, "");
    int hits = 0;
    engine::Scope hearing;
    hearing.On<EnterToBattle>([&](const auto&) { ++hits; });
    const auto ids = [&] { return roles.GetTeam(0).Ids(); };
    roles.RemoveFromTeam(1001, 0);
    roles.GetTeam(0).Limit(0);
    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    game.Press(Form + "BottomPanel.BattleBtn"); // nobody goes
    EXPECT_EQ(hits, 0);

    game.Press(Form + "TeamPanel.RoleSelectList.Role_4"); // shut here
    EXPECT_EQ(game.At("MenuReadyBattleForm").Page("SelectRoleCtrl"), 0);
    game.Press(Form + "TeamPanel.RoleSelectList.Role_0");
    EXPECT_EQ(game.At("MenuReadyBattleForm").Page("SelectRoleCtrl"), 1);
    game.Press(Form + "RoleLibPanel.RoleLibList.Role_1007");
    game.Press(Form + "RoleLibPanel.RoleLibList.Role_1001");
    EXPECT_EQ(ids(), (std::vector<int>{1007, 1001, 0, 0, 0}));
    game.Press(Form + "TeamPanel.RoleSelectList.Role_0");
    EXPECT_EQ(ids(), (std::vector<int>{0, 1001, 0, 0, 0}));
    game.Press(Form + "ReturnBtn");
    game.Press(Form + "ReturnBtn");
    game.Run(0.3f);

    roles.RemoveFromTeam(1001, 0);
}
