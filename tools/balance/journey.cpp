#include "balance/journey.h"

#include "balance/game.h"
#include "balance/runs.h"
#include "balance/stages.h"
#include "engine/base/log.h"
#include "game/core/enums/items.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"

#include <algorithm>
#include <cstdio>
#include <map>

using engine::The;

namespace {

constexpr int Patience = 20; // fights for one stage

struct Passed {
    int Stage = 0, Fights = 0;
    float Minutes = 0;                   // of fighting, since the beginning
    int Level = 0, Hero = 0, Weapon = 0; // the player's, his hero's …
    int Bills = 0, Diamonds = 0;
};

void Travel(int seed, Player player, int last, const std::function<void(const Passed&)>& tell)
{
    Game game(uint64_t(seed) + 1, true);
    Passed now;
    while (const int stage = game.ToNextBattle()) {
        if (stage != now.Stage) now.Stage = stage, now.Fights = 0;
        const Fight fight = game.ToTheEnd(player);
        ++now.Fights, now.Minutes += fight.Seconds / 60;
        game.LeaveBattle();
        if (!fight.Won && now.Fights < Patience) continue;
        now.Level = The<game::PlayerManager>().GetPlayerLevel();
        const game::DBNewRoleInfo& hero = *The<game::NewRoleManager>().GetDBRoleInfo(1001);
        now.Hero = hero.roleLevel, now.Weapon = hero.weaponInfo->weaponLevel;
        now.Bills = The<game::ItemManager>().GetItemNum(game::ItemIdEnum::Bill);
        now.Diamonds = The<game::ItemManager>().GetItemNum(game::ItemIdEnum::Diamond);
        tell(now);
        if (stage == last) return;
        if (!fight.Won) return engine::Log(engine::Level::Error, "player {0} is stuck in {1}", seed, Title(stage));
    }
}

}

bool Journey(int players, Player player, int last)
{
    std::vector<Passed> heard;
    const bool isWell =
        PlayRuns<Passed>(players, heard, [=](int run, const auto& tell) { Travel(run, player, last, tell); });
    std::printf("Who %s:\n", Name(player));
    std::printf("%-11s %7s %6s %5s %8s %6s %5s %7s %7s %9s\n", "stage", "players", "fights", "most", "minutes",
                "level", "hero", "weapon", "bills", "diamonds");
    for (const int stage : AllStages()) {
        int passed = 0, most = 0;
        float fights = 0, minutes = 0, level = 0, hero = 0, weapon = 0, bills = 0, diamonds = 0;
        for (const Passed& one : heard) {
            if (one.Stage != stage) continue;
            ++passed, most = std::max(most, one.Fights);
            fights += float(one.Fights), minutes += one.Minutes;
            level += float(one.Level), hero += float(one.Hero), weapon += float(one.Weapon),
                bills += float(one.Bills), diamonds += float(one.Diamonds);
        }
        if (passed == 0) break; // nobody came so far
        const float n = float(passed);
        std::printf("%-11s %7d %6.2f %5d %8.0f %6.1f %5.1f %7.1f %7.0f %9.0f\n", Title(stage).c_str(), passed,
                    fights / n, most, minutes / n, level / n, hero / n, weapon / n, bills / n, diamonds / n);
    }
    return isWell;
}
