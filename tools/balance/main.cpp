// Measures the difficulty and the rewards of the game. The table at the end lists the commands. FIRST=1000 before a
// command uses other random players, from number 1000 on. Prints logged warnings and errors, and then ends with exit
// code 1.
#include "balance/album.h"
#include "balance/enemies.h"
#include "balance/heroes.h"
#include "balance/journey.h"
#include "balance/listen.h"
#include "balance/player_saves.h"
#include "balance/tower.h"
#include "balance/tune.h"
#include "balance/watch.h"
#include "engine/base/commands.h"
#include "engine/base/files.h"
#include "engine/base/text.h"
#include "players/game.h"
#include "players/runs.h"
#include "players/stages.h"

#include <algorithm>
#include <cstdio>
#include <iterator>

namespace {

// Expected results for each kind of player. The first seven stages teach the game; from 1-8 on players should lose
// about every third stage once.
struct Expectation {
    // The id to look up. 0 marks the fallback row: it holds for each stage without a row of its
    // own, and it also ends the search in Play.
    int Stage;
    // Indexed by the number of the Tactic, so the texts have to keep the order of that enum. They
    // are only printed beside the results; nothing compares them with the measured values.
    const char* Players[6];
};
// The row with stage 0 has to stay last. The search stops there, so rows below it would not be
// found, and without it the search would run past the end of the table.
constexpr Expectation Expectations[] = {
    {1011, {"wins, 96 %", "wins", "wins, 85 %", "wins, 95 %", "wins", ""}},
    {1021, {"wins, 94 %", "wins", "wins, 62 %", "wins, 95 %", "wins", ""}},
    {1031, {"wins, 73 %", "wins", "wins 15 %", "wins, 83 %", "wins", ""}},
    {1041, {"wins, 57 %", "wins", "loses", "wins, 67 %", "wins", ""}},
    {1051, {"wins 99 %", "wins 80 %", "loses", "wins", "wins", ""}},
    {1061, {"wins", "wins", "", "wins", "wins", ""}},
    {1071, {"wins", "wins", "", "wins", "wins", ""}},
    {0, {"wins 80 %", "wins 60 %", "loses", "wins 80 %", "wins 90 %", "loses"}},
};

// A simulated player in one fight. If Power is 0, the team is as strong as usual for the stage: it comes from the
// saves of another simulated player who has reached this stage, or in missions from `Game::ToBattle`.
struct PlayerSetup {
    // Runs with a given power leave this at its default, so they are also compared with the first
    // column of the expectations if StepsBack is 0.
    Tactic FightTactic = Tactic::StepsBack;
    int Power = 0; // combat power of the team; 0: as strong as usual for the stage
};

// Plays all fights of one table row and prints their averages. The result tells whether the runs
// went through, not whether players won as often as wanted: a missed expectation still returns
// true.
bool Play(int stage, PlayerSetup player, int fights, const std::string& saves = "")
{
    std::vector<Fight> fought;
    const bool hasSucceeded = PlayRuns<Fight>(fights, fought, [&](int run, const auto& send) {
        const auto fight = [&](Game& game) { send(game.PlayFight(player.FightTactic)); };
        // StartFight brings the game to the stage and then calls `fight` with it. The other branch
        // does the same for a team of fixed power and needs no saves. Both use run + 1 as the
        // seed, so that a run number always stands for the same random player.
        if (player.Power == 0) return StartFight(saves, stage, run, player.FightTactic, fight);
        Game game(uint64_t(run) + 1);
        game.WaitForLobby();
        game.ToMission(stage, player.Power);
        fight(game);
    });
    // Holds totals at first; the division by the number of fights comes in the printout.
    Fight sum;
    for (const Fight& fight : fought) {
        sum.Won += fight.Won;
        sum.DeadHeroes += fight.DeadHeroes;
        sum.Seconds += fight.Seconds;
        sum.Health += fight.Health;
        sum.TeamHealth += fight.TeamHealth;
        sum.EnemiesOnScreen += fight.EnemiesOnScreen;
        sum.CollectedItems += fight.CollectedItems;
        sum.BossSeconds += fight.BossSeconds;
    }
    // Counts the results that arrived, not those asked for, so missing runs don't lower the
    // averages. At least 1, so that a row without results shows zeros instead of dividing by zero.
    const float n = float(std::max<size_t>(fought.size(), 1));
    // Stage 1031 stops at its own row, while 1081 has none and ends at the row with 0.
    const Expectation* expectation = Expectations;
    while (expectation->Stage != stage && expectation->Stage != 0) ++expectation;
    const std::string name = player.Power > 0 ? "power " + std::to_string(player.Power) : Name(player.FightTactic);
    // Won counts fights and the health values are shares, hence the factor 100: 37 wins in 50
    // fights print as 74 %.
    std::printf("%-10s %-14s %5.0f%% %8.0f %7.0f%% %5.0f%% %6.2f %7.1f %6.1f %5.0f   %s\n", Title(stage).c_str(),
                name.c_str(), float(sum.Won) / n * 100, sum.Seconds / n, sum.Health / n * 100,
                sum.TeamHealth / n * 100, float(sum.DeadHeroes) / n, sum.EnemiesOnScreen / n,
                float(sum.CollectedItems) / n, sum.BossSeconds / n, expectation->Players[size_t(player.FightTactic)]);
    return hasSucceeded;
}

// The widths have to match the row that Play prints. A percent column is one wider here than its
// number there, because the sign takes a place: 6 here, 5 and the sign there.
void PrintHead()
{
    std::printf("%-10s %-14s %6s %8s %8s %6s %6s %7s %6s %5s   %s\n", "stage", "player", "won", "seconds", "weakest",
                "team", "fell", "around", "found", "boss", "wanted");
}

using engine::Arguments, engine::NumberAt, engine::NumbersFrom;

// The first argument is the number of fights, so stages can only be given after it.
int Stages(Arguments arguments)
{
    const int fights = NumberAt(arguments, 0, 100);
    std::vector<int> stages = NumbersFrom(arguments, 1), chapterStages;
    if (stages.empty()) stages = StagesInPlayOrder();
    PrintHead();
    // Missions are left out because StartFight plays them without saves. They stay in `stages` and
    // are fought below.
    std::copy_if(stages.begin(), stages.end(), std::back_inserter(chapterStages),
                 [](int stage) { return !IsMission(stage); });
    // Has to outlive the loop below, since each fight of a chapter stage starts from the saves in
    // this folder.
    const engine::TemporaryFolder saves;
    // The check for an empty list matters: CreateSaves takes an empty list as all stages, so
    // missions alone would start the whole journey. An empty result means that the saves failed,
    // and no fight could start from them.
    if (!chapterStages.empty() && CreateSaves(saves.Path, chapterStages).empty()) return 1;
    bool hasSucceeded = true;
    for (const int stage : stages) {
        for (const Tactic tactic : {Tactic::StepsBack, Tactic::WaitsTooLong, Tactic::StandsStill, Tactic::Fetches,
                                    Tactic::AvoidsDanger, Tactic::Untrained})
            if (tactic != Tactic::Untrained || !IsMission(stage))
                hasSucceeded &= Play(stage, {tactic}, fights, saves.Path);
    }
    return !hasSucceeded;
}

int Missions(Arguments arguments)
{
    std::vector<int> stages = NumbersFrom(arguments, 1);
    if (stages.empty()) stages = StagesInPlayOrder();
    PrintHead();
    bool hasSucceeded = true;
    for (const int stage : stages) {
        // 0 for a stage that is no mission. Such stages are passed over below, which is why the
        // full list can serve as the default here.
        const int asked = RecommendedPower(stage);
        // Whole numbers: 4501 is fought with 4501 and with 2250.
        for (const int power : {asked, asked / 2})
            hasSucceeded &= asked == 0 || Play(stage, {.Power = power}, NumberAt(arguments, 0, 20));
    }
    return !hasSucceeded;
}

// Each function returns an exit code, where 0 is success, so the entries turn round the bool of
// the measurement they call. The last argument of NumberAt is the value used when the player of
// the command gives none.
constexpr engine::Command Commands[] = {
    {"stages", "[FIGHTS [STAGE …]]",
     "Six simple players fight in each stage, 100 times unless given. Prints how often they win and what is wanted.\n"
     "The word \"stages\" can be left out.",
     Stages},
    {"power", "[FIGHTS [STAGE …]]",
     "Fights missions with a team of the recommended power, and with a team of half of it.", Missions},
    {"journey", "[PLAYERS [STAGE]]", "New players play from the first stage to the last, or to the given one.",
     [](Arguments given) -> int { return !Journey(NumberAt(given, 0, 20), NumberAt(given, 1, 0), false); }},
    {"growth", "[PLAYERS [STAGE]]",
     "The same with harmless enemies, in a minute: what players earn, spend and lack in each stage.",
     [](Arguments given) -> int { return !Journey(NumberAt(given, 0, 4), NumberAt(given, 1, 0), true); }},
    {"album", "[STAGE]", "Takes a picture of everything new on the way to a stage, into build/album.",
     [](Arguments given) -> int { return !MakeAlbum(NumberAt(given, 0, 0)); }},
    {"tune", "[FIGHTS [STAGE …]]",
     "Prints values for content/tables/StageDifficulty.tsv, found in 24 fights for each stage.",
     [](Arguments given) -> int { return !Tune(NumberAt(given, 0, 24), NumbersFrom(given, 1)); }},
    {"compare-heroes", "[FIGHTS [HERO …]]",
     "Fights with each hero beside Daric, and compares what the heroes achieve.",
     [](Arguments given) -> int { return !CompareHeroes(NumberAt(given, 0, 100), NumbersFrom(given, 1)); }},
    {"compare-enemies", "[FIGHTS [ENEMY …]]",
     "Fights each kind of enemy together with ten Shamblers, and compares time, distance and damage.",
     [](Arguments given) -> int { return !CompareEnemies(NumberAt(given, 0, 100), NumbersFrom(given, 1)); }},
    {"tower", "[RUNS [DIFFICULTY]]", "Prints how high players climb in the tower.",
     [](Arguments given) -> int { return !Tower(NumberAt(given, 0, 20), NumberAt(given, 1, 1)); }},
    {"watch", "[STAGE [PLAYER [FIGHT]]]",
     "Prints one fight of the command \"stages\" second by second. PLAYER is 0 to 5, in the order of its table.",
     [](Arguments given) -> int {
         // The number becomes a Tactic without a check of its range. Watch reports no success or
         // failure, so the code is 0 whenever it returns.
         Watch(NumberAt(given, 0, 1011), Tactic(NumberAt(given, 1, 0)), NumberAt(given, 2, 1));
         return 0;
     }},
    {"sounds", "[STAGE]",
     "Measures how loud the game is and whether warnings can be heard. With a stage: also each of its sounds.",
     [](Arguments given) -> int { return !Listen(NumberAt(given, 0, -1)); }},
};

}

// The try block spans the whole function, so an exception from a command ends here as a message
// and exit code 1.
int main(int count, char** words)
try {
    // Skips the first word, the name of the program.
    return engine::RunCommand("balance", Commands, {words + 1, words + count});
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
