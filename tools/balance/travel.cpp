/*
 * Sends a single careful player from battle to battle and copies the saves on arrival, before the
 * fight changes them.
 */
#include "balance/travel.h"

#include "balance/game.h"
#include "balance/runs.h"
#include "balance/stages.h"
#include "game/data/rows/battles.h"

#include <algorithm>

std::string SavesOf(const std::string& saves, int stage) { return saves + "/" + std::to_string(stage); }

std::vector<int> Travel(const std::string& saves, std::vector<int> to)
{
    // Has to be noted before the loop: erasing visited stages empties the list too, and would then
    // look like a journey without a goal.
    const bool isToTheEnd = to.empty();
    std::vector<int> stages;
    const bool isWell = PlayRuns<int>(1, stages, [&](int, const auto& tell) {
        Game game(1, true, Habits{.IsCareful = true});
        while (const int stage = game.ToNextBattle()) {
            game.CopySavesTo(SavesOf(saves, stage));
            tell(stage);
            std::erase(to, stage);
            if (to.empty() && !isToTheEnd) return;
            Difficulty(stage).AttackAdd = 0.01f, Difficulty(stage).HpAdd = 0.1f;
            game.ToTheEnd(Player::StepsBack);
            game.LeaveBattle();
        }
    });
    return isWell ? stages : std::vector<int>();
}
