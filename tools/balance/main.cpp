// Plays the first stages many times with two simple players and prints how they fared, beside what we want.
//     balance [fights [stage]]   100 of each stage unless given; all processors take part
//     balance sounds             measures a minute of battle and a minute of the lobby
#include "balance/game.h"
#include "balance/listen.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <string_view>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using engine::The;

namespace {

struct Fight {
    int Won = 0, Fell = 0;         // heroes that fell
    float Seconds = 0, Health = 0; // of the weaker hero at the end, as a share
    float Around = 0;              // enemies on the screen, on average
};

Fight Play(int stageId, Player player, uint64_t seed)
{
    Game game(seed);
    game.ToLobby();
    game.ToBattle(stageId);
    auto& battle = The<game::BattleManager>().Battle();
    const double began = The<engine::Clock>().Game();
    Fight fight;
    int frames = 0, around = 0;
    for (; frames < 60 * 600 && !game.IsDecided(); ++frames) {
        const auto heroes = battle.BattleRoleGroup().GetAllAliveRoles();
        fight.Fell = 2 - int(heroes.size());
        fight.Health = fight.Fell > 0 ? 0 : 1;
        for (const game::RoleBase* hero : heroes) fight.Health = std::min(fight.Health, hero->HpRatio());
        around += game.EnemiesInSight();
        game.Frame(player);
    }
    fight.Around = float(around) / float(std::max(frames, 1));
    fight.Won = battle.BattleFinishResult() == game::BattleFinishResultEnum::MISSION_SUCESS;
    fight.Seconds = float(The<engine::Clock>().Game() - began);
    return fight;
}

}

int main(int count, char** arguments)
{
    if (count > 1 && arguments[1] == std::string_view("sounds")) return Listen();
    constexpr std::array stages{1011, 1021, 1031, 1041, 1051};
    constexpr const char* wanted[][2] = {{"wins, 96 %", "wins, 85 %"},
                                         {"wins, 94 %", "wins, 62 %"},
                                         {"wins, 73 %", "wins 15 of 100"},
                                         {"wins, 57 %", "loses"},
                                         {"wins 99 of 100", "loses"}};
    const int fights = count > 1 ? engine::ToInt(arguments[1]) : 100;
    const int only = count > 2 ? engine::ToInt(arguments[2]) : 0;
    const int workers = int(std::max(std::thread::hardware_concurrency(), 1u));
    std::printf("%-6s %-13s %6s %8s %8s %6s %7s   %s\n", "stage", "player", "won", "seconds", "health", "fell",
                "around", "wanted");
    for (size_t stage = 0; stage < stages.size(); ++stage) {
        if (only != 0 && only != stages[stage]) continue;
        for (const Player player : {Player::StepsBack, Player::StandsStill}) {
            int ends[2];
            if (::pipe(ends) != 0) return 1;
            std::fflush(stdout);
            for (int worker = 0; worker < workers; ++worker) {
                if (::fork() != 0) continue;
                engine::ListenToLog([](const engine::LogLine&) {});
                for (int i = worker; i < fights; i += workers) {
                    const Fight fight = Play(stages[stage], player, uint64_t(i) + 1);
                    if (::write(ends[1], &fight, sizeof fight) != sizeof fight) ::_exit(1);
                }
                ::_exit(0);
            }
            ::close(ends[1]);
            Fight sum, fight;
            int played = 0;
            for (; ::read(ends[0], &fight, sizeof fight) == sizeof fight; ++played) {
                sum.Won += fight.Won, sum.Fell += fight.Fell;
                sum.Seconds += fight.Seconds, sum.Health += fight.Health, sum.Around += fight.Around;
            }
            ::close(ends[0]);
            while (::wait(nullptr) > 0) {}
            const float n = float(std::max(played, 1));
            std::printf("%-6d %-13s %5.0f%% %8.0f %7.0f%% %6.2f %7.1f   %s\n", stages[stage],
                        player == Player::StepsBack ? "steps back" : "stands still", float(sum.Won) / n * 100,
                        sum.Seconds / n, sum.Health / n * 100, float(sum.Fell) / n, sum.Around / n,
                        wanted[stage][int(player)]);
        }
    }
    return 0;
}
