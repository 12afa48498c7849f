#include "balance/travel.h"

#include "balance/game.h"
#include "balance/runs.h"
#include "balance/stages.h"
#include "game/data/rows/battles.h"

#include <algorithm>

std::string SavesOf(const std::string& saves, int stage) { return saves + "/" + std::to_string(stage); }

std::vector<int> Travel(const std::string& saves, std::vector<int> to)
{
    const bool isToTheEnd = to.empty();
    std::vector<int> stages;
    const bool isWell = PlayRuns<int>(1, stages, [&](int, const auto& tell) {
        Game game(1, true, Habits{.IsCareful = true});
        while (const int stage = game.ToNextBattle()) {
            game.CopySavesTo(SavesOf(saves, stage));
            tell(stage);
            std::erase(to, stage);
            if (to.empty() && !isToTheEnd) return;
            game::DRStageDifficulty& row = Difficulty(stage);
            row.AttackAdd = std::min(row.AttackAdd, 1.f), row.HpAdd = std::min(row.HpAdd, 1.f);
            game.ToTheEnd(Player::StepsBack);
            game.LeaveBattle();
        }
    });
    return isWell ? stages : std::vector<int>();
}
