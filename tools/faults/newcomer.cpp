/*
 * Plays the game as a series of new players and prints how far they get. Each run calls Play(),
 * which drives one Game from battle to battle and sends a StageResult when a stage is won or the
 * player is stuck. PlayRuns gathers these in `records`, from which Newcomers() prints a table by
 * stage, a line for each stuck player and a summary.
 */
#include "faults/newcomer.h"

#include "players/game.h"
#include "players/runs.h"
#include "players/stages.h"

#include <algorithm>
#include <cstdio>
#include <exception>

namespace {

constexpr int Last = 1101, MaxFights = 20; // Last: id of stage 1-10; MaxFights: maximum number for one stage
constexpr int Out = 0;                     // value of `back`: the player gives up a fight instead of leaving a page
// The number of values of `back`. If `back` is n > 0, the player once presses the back button, on the n-th page that
// has one.
constexpr int Ways = 8;

struct StageResult {
    int Player = 0, Stage = 0, Fights = 0;
    // snprintf cuts a longer reason to 399 characters.
    char Stuck[400] = {}; // reason why the player is stuck; empty: not stuck
};

void Play(int player, const std::function<void(const StageResult&)>& send)
{
    constexpr float Reads[] = {5, 15, 60};
    // The player's number works like two digits: the remainder by 3 picks the reading time, the
    // quotient modulo 8 the way back. Player 7 reads for 15 seconds and has `back` 2; 24 players
    // in a row cover all combinations.
    const int back = player / int(std::size(Reads)) % Ways;
    StageResult result{.Player = player};
    try {
        Game game(uint64_t(player) + 1, true,
                  {.IsCareful = player % 2 == 0,
                   .ReadingSeconds = Reads[size_t(player) % std::size(Reads)],
                   .TapsTwice = true,
                   .PageToLeave = back});
        bool hasLost = false, hasGoneBack = back != Out;
        while (const int stage = game.ToNextBattle(hasLost)) {
            if (stage != result.Stage) {
                result.Stage = stage;
                result.Fights = 0;
            }
            // The stage is tested first, so stage 1011 does not use up the one retreat. The fight
            // given up is not added to Fights.
            if (stage != 1011 && !std::exchange(hasGoneBack, true)) {
                game.GiveUp();
                game.LeaveBattle();
                continue;
            }
            hasLost = !game.PlayFight(hasLost ? Tactic::AvoidsDanger : Tactic::StepsBack).Won;
            game.LeaveBattle();
            // Winning the 20th fight still counts as a normal win; losing it ends the run.
            if (++result.Fights == MaxFights && hasLost)
                std::snprintf(result.Stuck, sizeof result.Stuck, "has lost this stage too often");
            if (!hasLost || result.Stuck[0]) send(result);
            if (result.Stuck[0] || (!hasLost && stage == Last)) return;
        }
    } catch (const std::exception& error) {
        // `result` still holds the last stage reached, or 0 if the first battle was not reached,
        // which is printed as "the start".
        std::snprintf(result.Stuck, sizeof result.Stuck, "%s", error.what());
        send(result);
    }
}

}

bool Newcomers(int players)
{
    std::vector<StageResult> records;
    bool hasSucceeded = PlayRuns<StageResult>(
        players, records, [](int run, const auto& send) { Play(FirstPlayerNumber() + run, send); });
    std::printf("%-10s %5s %5s %5s\n", "stage", "won", "lost", "most");
    for (const int stage : StagesInPlayOrder()) {
        int won = 0, lost = 0, max = 0;
        for (const StageResult& result : records) {
            if (result.Stage != stage || result.Stuck[0]) continue;
            ++won;
            // Fights includes the won one, so above 1 means an earlier loss. This counts players,
            // not lost fights.
            lost += result.Fights > 1;
            max = std::max(max, result.Fights);
        }
        if (won > 0) std::printf("%-10s %5d %5d %5d\n", Title(stage).c_str(), won, lost, max);
    }
    int stuck = 0, through = 0;
    for (const StageResult& result : records) {
        through += result.Stage == Last && !result.Stuck[0];
        if (!result.Stuck[0]) continue;
        ++stuck;
        std::printf("player %d is stuck after %s: %s\n", result.Player,
                    result.Stage > 0 ? Title(result.Stage).c_str() : "the start", result.Stuck);
    }
    std::printf("%d players, %d have won %s, %d are stuck\n", players, through, Title(Last).c_str(), stuck);
    return hasSucceeded && through == players;
}
