// Plays the stages many times with six simple players and prints how they fared, beside what we want.
//     balance [fights [stage …]]   100 of each stage unless given; all processors take part
//     balance journey [players [stage]]   new players, from the first stage to the last or to this one
//     balance growth [players [stage]]    the same without danger: what they earn, spend and lack, in a minute
//     balance album [stage]        the way there in pictures of whatever is new
//     balance tune [fights]        what StageDifficulty should say, after 24 fights in each street
//     balance heroes [fights [hero …]]   each beside Daric, and what he is good for
//     balance enemies [fights [kind …]]   each with ten Shamblers: how long, how near, and what red ground is worth
//     balance tower [runs [difficulty]]   how high they climb
//     balance kills [times]        new players, and the program dies at random moments: 200 times unless given
//     balance bits [times]         one bit of a save turns over, and the game starts three times: 1000 unless given
//     balance deals                each way to pay and to earn, killed at each operation on files
//     balance values               each kind of saved number becomes a wrong one, and twenty pages are opened
//     balance newcomer [players]   who read everything, tap twice and go back once, until 1-10 is won: is one stuck?
//     balance finger [presses]     at random on all pages: no error, an answer to each, a battle at the end
//     balance power [fights [stage …]]    missions: a team of the power that their pages ask for, and one of half
//     balance watch [stage [player [fight]]]   one fight of the table, second by second; players are numbered from 0
//     balance sounds [stage]       how loud it is, and whether warnings are heard; with a stage, each of its sounds
// FIRST=1000 before a command plays with other random players, from number 1000 on.
// What the game logs as wrong is printed, and the program then ends with 1.
#include "balance/album.h"
#include "balance/bits.h"
#include "balance/deals.h"
#include "balance/enemies.h"
#include "balance/finger.h"
#include "balance/game.h"
#include "balance/heroes.h"
#include "balance/journey.h"
#include "balance/kills.h"
#include "balance/listen.h"
#include "balance/newcomer.h"
#include "balance/runs.h"
#include "balance/stages.h"
#include "balance/tower.h"
#include "balance/travel.h"
#include "balance/tune.h"
#include "balance/values.h"
#include "balance/watch.h"
#include "engine/base/files.h"
#include "engine/base/text.h"

#include <algorithm>
#include <cstdio>
#include <iterator>
#include <string_view>

namespace {

// By player. The first seven teach; from 1-8 on about every third street is lost once, and then won.
struct Wish {
    int Stage;
    const char* Players[6];
};
constexpr Wish Wishes[] = {
    {1011, {"wins, 96 %", "wins", "wins, 85 %", "wins, 95 %", "wins", ""}},
    {1021, {"wins, 94 %", "wins", "wins, 62 %", "wins, 95 %", "wins", ""}},
    {1031, {"wins, 73 %", "wins", "wins 15 %", "wins, 83 %", "wins", ""}},
    {1041, {"wins, 57 %", "wins", "loses", "wins, 67 %", "wins", ""}},
    {1051, {"wins 99 %", "wins 80 %", "loses", "wins", "wins", ""}},
    {1061, {"wins", "wins", "", "wins", "wins", ""}},
    {1071, {"wins", "wins", "", "wins", "wins", ""}},
    {0, {"wins 80 %", "wins 60 %", "loses", "wins 80 %", "wins 90 %", "loses"}},
};

// As strong as those who have come so far: a traveller, whose saves these are, or what `ToBattle` makes.
struct Who {
    Tactic Plays = Tactic::StepsBack;
    int Power = 0; // else so strong
};

bool Play(int stage, Who who, int fights, const std::string& saves = "")
{
    std::vector<Fight> fought;
    const bool isWell = PlayRuns<Fight>(fights, fought, [&](int run, const auto& tell) {
        const auto fight = [&](Game& game) { tell(game.ToTheEnd(who.Plays)); };
        if (who.Power == 0) return InFight(saves, stage, run, who.Plays, fight);
        Game game(uint64_t(run) + 1);
        game.ToLobby();
        game.ToMission(stage, who.Power);
        fight(game);
    });
    Fight sum;
    for (const Fight& fight : fought) {
        sum.Won += fight.Won, sum.Fell += fight.Fell;
        sum.Seconds += fight.Seconds, sum.Health += fight.Health, sum.Team += fight.Team;
        sum.Around += fight.Around, sum.Found += fight.Found, sum.Boss += fight.Boss;
    }
    const float n = float(std::max<size_t>(fought.size(), 1));
    const Wish* wish = Wishes;
    while (wish->Stage != stage && wish->Stage != 0) ++wish;
    const std::string name = who.Power > 0 ? "power " + std::to_string(who.Power) : Name(who.Plays);
    std::printf("%-10s %-14s %5.0f%% %8.0f %7.0f%% %5.0f%% %6.2f %7.1f %6.1f %5.0f   %s\n", Title(stage).c_str(),
                name.c_str(), float(sum.Won) / n * 100, sum.Seconds / n, sum.Health / n * 100, sum.Team / n * 100,
                float(sum.Fell) / n, sum.Around / n, float(sum.Found) / n, sum.Boss / n,
                wish->Players[size_t(who.Plays)]);
    return isWell;
}

}

int main(int count, char** words)
{
    const std::string_view what = count > 1 ? words[1] : "100";
    if (what == "heroes" || what == "enemies") {
        std::vector<int> ids;
        for (int i = 3; i < count; ++i) ids.push_back(engine::ToInt(words[i]));
        const int fights = count > 2 ? engine::ToInt(words[2]) : 100;
        return (what == "heroes" ? Heroes : MeetEnemies)(fights, std::move(ids)) ? 0 : 1;
    }
    const auto number = [&](int place, int otherwise) {
        return count > place ? engine::ToInt(words[place]) : otherwise;
    };
    if (what == "sounds") return Listen(number(2, -1)) ? 0 : 1;
    if (what == "album") return MakeAlbum(number(2, 0)) ? 0 : 1;
    if (what == "kills") return Kills(number(2, 200)) ? 0 : 1;
    if (what == "bits") return Bits(number(2, 1000)) ? 0 : 1;
    if (what == "deals") return Deals() ? 0 : 1;
    if (what == "values") return Values() ? 0 : 1;
    if (what == "finger") return Finger(number(2, 10000)) ? 0 : 1;
    if (what == "newcomer") return Newcomers(number(2, 100)) ? 0 : 1;
    if (what == "watch") return Watch(number(2, 1011), Tactic(number(3, 0)), number(4, 1)), 0;
    if (what == "tune") return Tune(number(2, 24)) ? 0 : 1;
    if (what == "tower") return Tower(number(2, 20), number(3, 1)) ? 0 : 1;
    if (what == "journey" || what == "growth")
        return Journey(number(2, what == "growth" ? 4 : 20), number(3, 0), what == "growth") ? 0 : 1;

    const bool isByPower = what == "power";
    const int fights = isByPower ? number(2, 20) : engine::ToInt(what);
    std::vector<int> stages;
    for (int i = isByPower ? 3 : 2; i < count; ++i) stages.push_back(engine::ToInt(words[i]));
    if (stages.empty()) stages = AllStages();
    std::printf("%-10s %-14s %6s %8s %8s %6s %6s %7s %6s %5s   %s\n", "stage", "player", "won", "seconds", "weakest",
                "team", "fell", "around", "found", "boss", "wanted");
    std::vector<int> streets;
    std::copy_if(stages.begin(), stages.end(), std::back_inserter(streets),
                 [&](int stage) { return !isByPower && !IsMission(stage); });
    const engine::TemporaryFolder saves;
    if (!streets.empty() && Travel(saves.Path, streets).empty()) return 1;
    bool isWell = true;
    for (const int stage : stages) {
        if (isByPower) {
            const int asked = RecommendedPower(stage);
            for (const int power : {asked, asked / 2}) isWell &= asked == 0 || Play(stage, {.Power = power}, fights);
            continue;
        }
        for (const Tactic tactic : {Tactic::StepsBack, Tactic::WaitsTooLong, Tactic::StandsStill, Tactic::Fetches,
                                    Tactic::LooksOut, Tactic::Untrained})
            if (tactic != Tactic::Untrained || !IsMission(stage)) isWell &= Play(stage, {tactic}, fights, saves.Path);
    }
    return isWell ? 0 : 1;
}
