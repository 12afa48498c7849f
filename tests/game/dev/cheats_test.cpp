/*
 * Checks the developer cheats from both sides: with switches turned on they unlock progress at the
 * start and react to keys in battle, and in a game without them the keys leave speed, tickets and
 * battle alone. Switches writes a TestComponent as JSON into a temporary folder, and Options adds
 * that folder to the content, so the switches are in place before the game starts. The long key
 * test uses a single battle, so the order of its steps matters: later keys act on the enemies,
 * heroes and time that earlier ones have left behind.
 */
#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "game/battle/control/battle_skill_stop_time_manager.h"
#include "game/core/enums/buffs.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/data/rows/progress.h"
#include "game/dev/cheats.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "tests/game/battle/battle_game.h"

using namespace battles;
using engine::KeyCode;

namespace {

// A file with test switches.
struct Switches {
    // Lives as long as this object, which tests declare before the game so that the folder is
    // still there while the game runs.
    const engine::TemporaryFolder Folder;

    explicit Switches(const game::Test::TestComponent& on)
    {
        engine::WriteFile(Folder.Path + "/Assets/GameMain/Configs/test.txt", engine::WriteJson(on));
    }
    TestGameOptions Options() const { return {.Content = {"build/assets", Folder.Path}}; }
};

// Holds the key for a thirtieth of a second and then lets as much time pass without it, so a
// second call with the same key counts as a new press.
void Type(TestGame& game, KeyCode key)
{
    The<engine::Input>().Feed({.Kind = engine::InputEvent::Type::KeyDown, .Key = key});
    game.Run(2 / 60.f);
    The<engine::Input>().Feed({.Kind = engine::InputEvent::Type::KeyUp, .Key = key});
    game.Run(2 / 60.f);
}

}

TEST(Cheats, StartUnlocksWhatTheFileNames)
{
    game::Test::TestComponent on;
    on.IsTestData = on.IsUnlockAllRoles = on.IsAllRoleMaxLevel = on.IsUnlockAllFunction = true;
    on.TestChapters = {1};
    on.m_TestStage = {2011};
    const Switches file(on);
    TestGame game(file.Options());
    auto& heroes = The<NewRoleManager>();
    for (const int role : heroes.GetAllRoleId()) EXPECT_TRUE(heroes.IsRoleUnLock(role)) << role;
    EXPECT_EQ(heroes.GetDBRoleInfo(heroes.GetAllRoleId().back())->roleLevel, 100);
    for (const DRChapterStage* stage : GetDRChapterStageList(1, 1))
        EXPECT_TRUE(The<ChapterManager>().IsStagePassed(stage->Id)) << stage->Id;
    EXPECT_TRUE(The<ChapterManager>().IsStagePassed(2011));
    EXPECT_TRUE(The<FunctionUnlockManager>().IsUnlocked(Function::TrialLandShop));
    EXPECT_TRUE(The<PlayerManager>().IsMaxPlayerLevel());

    game.At("MenuForm.main.EnterStage.StageNum").SetText("2021"); // number of the stage that the button opens
    game.Press("MenuForm.main.EnterStage.EnterStage");
    game.Run(0.5f);
    // Must stop the test if the form has not opened, because the next check looks up a widget
    // inside it.
    ASSERT_TRUE(The<engine::Forms>().Find(UIFormId::MenuReadyBattleForm));
    EXPECT_EQ(game.At("MenuReadyBattleForm.TitlePanel.TitleText").Text(),
              The<ChapterManager>().GetVOStageInfo(2021).StageName);
}

TEST(Cheats, EmptyNumberOpensTheEndlessBattle)
{
    game::Test::TestComponent on;
    on.IsTestData = true;
    const Switches file(on);
    BattleGame game(file.Options());
    // Unlike "2021" in the test above, 0 names no stage, and the same button then leads to the
    // endless battle.
    game.At("MenuForm.main.EnterStage.StageNum").SetText("0");
    game.Press("MenuForm.main.EnterStage.EnterStage");
    game.Run(0.5f);
    game.Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
    game.RunTo<ProcedureBattle>();
    game.WaitForFight();
    // Having no enemies left would be the moment to win. The result must still be NONE ten seconds
    // later, so the test has to leave by giving up.
    game.KillUntil([&] { return game.Battle().Verdict().RemainingEnemies() == 0; }, 200);
    game.Run(10);
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::NONE);
    game.Press("BattleForm.btnPause");
    game.Press("PauseForm.window.botton_pause_GiveUp");
    game.ToLobby();
}

TEST(Cheats, EachKeyHasItsEffect)
{
    game::Test::TestComponent on;
    on.IsTestData = on.IsCanChangeGameSpeed = true;
    const Switches file(on);
    BattleGame game(file.Options());
    // Brings twelve enemies into the battle, two more than the ten that Z and X are expected to
    // change, so the counts below also show that these cheats stop at ten.
    game.SetBattleRow(1, "[12,0,0,0,0,0,0]\t[1101,100]\t[3101,100]\t0\t\t");
    game.Fight(1011);
    game.RunUntil([&] { return game.ActivatedEnemies().size() == 12; });
    game.Run(5); // until all enemies have climbed out of the ground
    auto& team = BattleGame::Battle().BattleRoleGroup();
    const size_t heroes = team.GetAllAliveRoles().size();
    Type(game, KeyCode::D);
    Type(game, KeyCode::D);
    Type(game, KeyCode::A);
    // Compared with a tolerance, since repeated steps in floating point need not give exactly 0.9.
    EXPECT_FLOAT_EQ(The<engine::Clock>().SpeedSetting(), 0.9f);
    Type(game, KeyCode::A);
    // Letter keys do not move the team.
    EXPECT_EQ(team.GetMainRole()->GetRoleData().Position, team.GetMainRole()->Object().Position());

    const int tickets = The<ItemManager>().GetItemNum(ItemIdEnum::ADS_TICKET);
    // L is pressed without a release, so it is still down while F is typed: the ticket comes from
    // the two keys together.
    The<engine::Input>().Feed({.Kind = engine::InputEvent::Type::KeyDown, .Key = KeyCode::L});
    Type(game, KeyCode::F);
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::ADS_TICKET), tickets + 1);

    Type(game, KeyCode::Z);
    int tough = 0;
    for (const Enemy* enemy : game.ActivatedEnemies()) tough += enemy->DefenseDurability == 5;
    EXPECT_EQ(tough, 10);
    Type(game, KeyCode::X);
    int changed = 0;
    for (const Enemy* enemy : game.ActivatedEnemies()) changed += enemy->IsHaveBuff(BuffType::MAX_HP_UP);
    EXPECT_EQ(changed, 10);

    Type(game, KeyCode::V);
    EXPECT_TRUE(team.GetMainRole()->IsBeStopTime());
    // The stop has to wear off by itself before Digit7 is tried, which stops the enemies instead
    // of the team.
    game.RunUntil([&] { return !team.GetMainRole()->IsBeStopTime(); }, 8);
    game.Run(2);
    Type(game, KeyCode::Digit7);
    EXPECT_TRUE(game.ActivatedEnemies().front()->IsBeStopTime());

    Type(game, KeyCode::J);
    game.RunUntil([&] { return team.GetAllAliveRoles().size() == heroes + 1; }, 10);
    // Cleared before K, which must bring the number of living heroes back from heroes + 1 to
    // heroes.
    The<game::Test::TestComponent>().IsRoleInvincible = false;
    Type(game, KeyCode::K);
    game.RunUntil([&] { return team.GetAllAliveRoles().size() == heroes; }, 5);
    Type(game, KeyCode::H);
    Type(game, KeyCode::C);
    Type(game, KeyCode::Digit2);
    game.RunUntil([] { return !BattleGame::Battle().RoleCompose().GetAllRoleComposeEntityPos().empty(); }, 20);
    game.RunUntil([] { return !The<engine::Entities>().InGroup("Drop").empty(); }, 20);
    // Nothing is checked behind these keys; the test only shows that the game keeps running when
    // they are typed.
    for (const KeyCode item : {KeyCode::Digit6, KeyCode::Digit8, KeyCode::Digit9}) Type(game, item);
    Type(game, KeyCode::Digit1);
    game.RunUntil([] { return The<BattleManager>().IsBattleFinish(); }, 10);
    Type(game, KeyCode::V); // the cheat that stops time must not fail without enemies
}

TEST(Cheats, PlayersHaveNoCheats)
{
    BattleGame game;
    game.Fight(1011, false);
    // Goes through the key codes by number, so it depends on the order of the enumeration. Each
    // key is released before the next one is pressed, so combinations such as L with F are not
    // tried here.
    for (int key = int(KeyCode::A); key <= int(KeyCode::F2); ++key) {
        if (KeyCode(key) != KeyCode::W && KeyCode(key) != KeyCode::S) Type(game, KeyCode(key));
    }
    EXPECT_FALSE(The<BattleManager>().IsBattleFinish());
    EXPECT_EQ(The<engine::Clock>().SpeedSetting(), 1);
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::ADS_TICKET), 0);
}
