#include "engine/base/files.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/core/scene_events.h"
#include "game/lobby/chapter_manager.h"
#include "tests/pack/folder.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {

// Each incomplete file is reported once, and the battle runs without it.
TEST(BrokenContent, BattleContinuesWithoutBrokenFiles)
{
    const TestFolder broken;
    const std::vector<std::string> files = {
        "Models/Role1001.model", "Models/Weapon10010.model", "Models/Scenes/Street_01.model",
        "Animations/AnimaData/EnemyBakeData/ZB_Shambler.bytes", "Scenes/Styles/Day.style"};
    for (const std::string& file : files) broken.Write("Assets/GameMain/" + file, "half a f");
    // Scene models are only read if the game draws pictures.
    TestGame game({.Content = {"build/assets", broken.Path.string()}, .HasPicture = true});
    The<ChapterManager>().SetCurrentStage(1031); // stage with Runners, and with Shamblers, whose clips are damaged
    Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    game.RunTo<ProcedureBattle>();
    game.RunUntil([] { return The<BattleManager>().IsBattleFinish(); }, 300);
    EXPECT_EQ(The<BattleManager>().BattleFinishResult(), BattleFinishResultEnum::MISSION_SUCESS);
    EXPECT_GT(The<BattleManager>().BattleEnemyManager().KillNumber(), 0);
    EXPECT_TRUE(game.TakeError("ZB_Shambler has no clips")); // the battle was won without these enemies
    for (const std::string& file : files) {
        const auto names = [&](const std::string& line) { return line.starts_with("Assets/GameMain/" + file); };
        EXPECT_EQ(std::count_if(game.LogLines.begin(), game.LogLines.end(), names), 1) << file;
        game.TakeError(file);
    }
}

}
