#include "faults/newcomer.h"

#include "players/game.h"
#include "players/runs.h"
#include "players/stages.h"

#include <algorithm>
#include <cstdio>
#include <exception>

namespace {

constexpr int Last = 1101, Patience = 20; // Last: id of stage 1-10; Patience: maximum number of fights for one stage
constexpr int Out = 0;                    // value of `back`: the player gives up a fight instead of leaving a page
// The number of values of `back`. If `back` is n > 0, the player once presses the back button, on the n-th page that
// has one.
constexpr int Ways = 8;

struct Passed {
    int Player = 0, Stage = 0, Fights = 0;
    char Stuck[400] = {}; // reason why the player is stuck; empty: not stuck
};

void Play(int player, const std::function<void(const Passed&)>& tell)
{
    constexpr float Reads[] = {5, 15, 60};
    const int back = player / int(std::size(Reads)) % Ways;
    Passed now{.Player = player};
    try {
        Game game(uint64_t(player) + 1, true,
                  {.IsCareful = player % 2 == 0,
                   .Reads = Reads[size_t(player) % std::size(Reads)],
                   .TapsTwice = true,
                   .GoesBack = back});
        bool hasLost = false, hasGoneBack = back != Out;
        while (const int stage = game.ToNextBattle(hasLost)) {
            if (stage != now.Stage) {
                now.Stage = stage;
                now.Fights = 0;
            }
            if (stage != 1011 && !std::exchange(hasGoneBack, true)) {
                game.GiveUp();
                game.LeaveBattle();
                continue;
            }
            hasLost = !game.ToTheEnd(hasLost ? Tactic::AvoidsDanger : Tactic::StepsBack).Won;
            game.LeaveBattle();
            if (++now.Fights == Patience && hasLost)
                std::snprintf(now.Stuck, sizeof now.Stuck, "has lost this stage too often");
            if (!hasLost || now.Stuck[0]) tell(now);
            if (now.Stuck[0] || (!hasLost && stage == Last)) return;
        }
    } catch (const std::exception& error) {
        std::snprintf(now.Stuck, sizeof now.Stuck, "%s", error.what());
        tell(now);
    }
}

}

bool Newcomers(int players)
{
    std::vector<Passed> heard;
    bool hasSucceeded =
        PlayRuns<Passed>(players, heard, [](int run, const auto& tell) { Play(FirstPlayer() + run, tell); });
    std::printf("%-10s %5s %5s %5s\n", "stage", "won", "lost", "most");
    for (const int stage : AllStages()) {
        int won = 0, lost = 0, max = 0;
        for (const Passed& one : heard) {
            if (one.Stage != stage || one.Stuck[0]) continue;
            ++won;
            lost += one.Fights > 1;
            max = std::max(max, one.Fights);
        }
        if (won > 0) std::printf("%-10s %5d %5d %5d\n", Title(stage).c_str(), won, lost, max);
    }
    int stuck = 0, through = 0;
    for (const Passed& one : heard) {
        through += one.Stage == Last && !one.Stuck[0];
        if (!one.Stuck[0]) continue;
        ++stuck;
        std::printf("player %d is stuck after %s: %s\n", one.Player,
                    one.Stage > 0 ? Title(one.Stage).c_str() : "the start", one.Stuck);
    }
    std::printf("%d players, %d have won %s, %d are stuck\n", players, through, Title(Last).c_str(), stuck);
    return hasSucceeded && through == players;
}
