/*
 * Simulates runs through the tower and prints for each floor how many runs cleared it, how long
 * that took and how healthy the weakest hero was. Climb plays one run and notes the values
 * whenever a floor ends; Tower repeats this for both settings of IsBrave and averages over the
 * runs. A floor time of 0 links the two: it marks a floor that was not reached or not cleared.
 */
#include "balance/tower.h"

#include "engine/base/clock.h"
#include "engine/base/scope.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "players/game.h"
#include "players/runs.h"

#include <array>
#include <cstdio>

using namespace game;
using engine::The;

namespace {

constexpr int Layers = 10;

struct Run {                                       // result of one tower run; array index: floor
    std::array<float, Layers> Seconds{}, Health{}; // Health: of the weakest hero; Seconds 0: floor not cleared
};

Run Climb(uint64_t seed, bool isBrave, int difficulty)
{
    Game game(seed);
    game.IsBrave = isBrave;
    game.WaitForLobby();
    int reached = 0;
    if (difficulty > 1) { // unlock this tower: clear the previous one and all stages
        reached = GetTrialLandLibByDiff(difficulty).front()->Difficultyunlocked;
        for (const DRChapterStage* stage : GetDRChapterStageList()) The<ChapterManager>().StagePass(stage->Id);
        The<TrialLandManager>().UpdateDbData(Layers - 1, 0);
        The<TrialLandManager>().SetPass();
    }
    game.ToBattle(500001, reached);
    Run run;
    int layer = 0;
    double since = The<engine::Clock>().GameTime();
    // Closes the current floor and starts the clock of the next one. It runs at each layer event
    // and once more after a won fight; the check at the top keeps a call after the tenth floor
    // from writing past the arrays.
    const auto clear = [&] {
        if (layer >= Layers) return;
        const double now = The<engine::Clock>().GameTime();
        const auto heroes = The<BattleManager>().BattleRoleGroup().GetAllAliveRoles();
        // With fewer than two heroes alive the health counts as 0. Otherwise it starts at 1 and
        // the loop lowers it: 0.8, 0.35 and 1 give 0.35.
        float& health = run.Health[size_t(layer)] = heroes.size() < 2 ? 0 : 1;
        for (const RoleBase* hero : heroes) health = std::min(health, hero->HpRatio());
        run.Seconds[size_t(layer++)] = float(now - since);
        since = now;
    };
    // Declared after the variables that `clear` refers to, so it is destroyed before them.
    engine::Scope events;
    events.On<TrialRoadLayerEvent>(clear);
    if (game.PlayFight(Tactic::StepsBack).Won) clear();
    return run;
}

}

bool Tower(int runs, int difficulty)
{
    bool hasSucceeded = true;
    for (const bool isBrave : {false, true}) {
        std::vector<Run> all;
        hasSucceeded &= PlayRuns<Run>(
            runs, all, [&](int run, const auto& send) { send(Climb(uint64_t(run) + 1, isBrave, difficulty)); });
        std::printf("%s stairs\n%-8s %8s %8s %8s\n", isBrave ? "loud" : "quiet", "layer", "cleared", "seconds",
                    "health");
        for (size_t layer = 0; layer < Layers; ++layer) {
            float cleared = 0, seconds = 0, health = 0;
            for (const Run& run : all) {
                if (run.Seconds[layer] == 0) continue;
                ++cleared;
                seconds += run.Seconds[layer];
                health += run.Health[layer];
            }
            // Time and health are averaged over the runs that cleared the floor, the share over
            // all runs: 5 of 20 print as 25 %, with the mean time of those 5. At least 1, for
            // floors that nobody cleared.
            const float n = std::max(cleared, 1.f);
            std::printf("%-8d %7.0f%% %8.0f %7.0f%%\n", int(layer) + 1, cleared / float(runs) * 100, seconds / n,
                        health / n * 100);
        }
    }
    return hasSucceeded;
}
