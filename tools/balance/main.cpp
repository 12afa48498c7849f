// Plays the stages many times with two simple players and prints how they fared, beside what we want.
//     balance [fights [stage …]]   100 of each stage unless given; all processors take part
//     balance journey [players]    new players, from the first stage to the last
//     balance sounds               measures a minute of battle and a minute of the lobby
// What the game logs as wrong is printed, and the program then ends with 1.
#include "balance/game.h"
#include "balance/journey.h"
#include "balance/listen.h"
#include "balance/runs.h"
#include "balance/stages.h"
#include "engine/base/text.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <string_view>

namespace {

constexpr const char* Names[] = {"steps back", "waits too long", "stands still"};
const std::map<int, std::array<const char*, 3>> Wanted{{1011, {"wins, 96 %", "", "wins, 85 %"}},
                                                       {1021, {"wins, 94 %", "", "wins, 62 %"}},
                                                       {1031, {"wins, 73 %", "", "wins 15 of 100"}},
                                                       {1041, {"wins, 57 %", "", "loses"}},
                                                       {1051, {"wins 99 of 100", "", "loses"}}};

bool Play(int stage, Player player, int fights)
{
    std::vector<Fight> fought;
    const bool isWell = PlayRuns<Fight>(fights, fought, [&](int run, const auto& tell) {
        Game game(uint64_t(run) + 1);
        game.ToLobby();
        game.ToBattle(stage);
        tell(game.ToTheEnd(player));
    });
    Fight sum;
    for (const Fight& fight : fought) {
        sum.Won += fight.Won, sum.Fell += fight.Fell;
        sum.Seconds += fight.Seconds, sum.Health += fight.Health, sum.Around += fight.Around;
    }
    const float n = float(std::max<size_t>(fought.size(), 1));
    const auto wanted = Wanted.find(stage);
    std::printf("%-10s %-13s %5.0f%% %8.0f %7.0f%% %6.2f %7.1f   %s\n", Title(stage).c_str(), Names[size_t(player)],
                float(sum.Won) / n * 100, sum.Seconds / n, sum.Health / n * 100, float(sum.Fell) / n, sum.Around / n,
                wanted == Wanted.end() ? "" : wanted->second[size_t(player)]);
    return isWell;
}

}

int main(int count, char** words)
{
    const std::string_view what = count > 1 ? words[1] : "100";
    if (what == "sounds") return Listen();
    if (what == "journey") return Journey(count > 2 ? engine::ToInt(words[2]) : 20) ? 0 : 1;

    std::vector<int> stages;
    for (int i = 2; i < count; ++i) stages.push_back(engine::ToInt(words[i]));
    if (stages.empty()) stages = AllStages();
    std::printf("%-10s %-13s %6s %8s %8s %6s %7s   %s\n", "stage", "player", "won", "seconds", "health", "fell",
                "around", "wanted");
    bool isWell = true;
    for (const int stage : stages) {
        for (const Player player : {Player::StepsBack, Player::WaitsTooLong, Player::StandsStill})
            isWell &= Play(stage, player, engine::ToInt(what));
    }
    return isWell ? 0 : 1;
}
