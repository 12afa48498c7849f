#include "balance/tune.h"

#include "balance/player_saves.h"
#include "engine/app/tables.h"
#include "engine/base/lists.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/progress.h"
#include "players/game.h"
#include "players/runs.h"
#include "players/stages.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace {

struct Tuned {
    int Stage = 0, Power = 0; // Power: combat power of the team
    float Attack = 0, Health = 0;
    int Careful = 0, Careless = 0; // fights won while tuning, by careful and by careless players
    // Fights won with the final values, by tactic.
    int AvoidsDanger = 0, StandsStill = 0, Untrained = 0;
};
constexpr int FirstTest = 1081; // first stage to tune; earlier stages teach the game
constexpr int FinalFights = 4;  // fights per tactic after the tuning

// Returns whether the stage has dust spiders, which split when they die. Their health is not tuned, because the
// factor would apply again to each smaller spider.
bool DoesSplit(int stage)
{
    constexpr int DustSpider = 32010, MiddleDustSpider = 20200; // ids of monsters
    const auto& who = engine::Rows<game::DRChapterStage>().Get(stage).MonsterInfo;
    return std::any_of(who.begin(), who.end(),
                       [](int kind) { return kind == DustSpider || kind == MiddleDustSpider; });
}

// Makes the enemies a little stronger after each victory, and weaker by twice as much after each defeat. Their
// strength therefore settles where players lose about one third of the fights. If a player wins by standing still,
// the enemies hit harder but have less health: this hardly changes anything for players who step back.
Tuned TuneStage(int stage, const std::string& saves, int fights)
{
    constexpr float step = 1.06f, tiltStep = 1.03f, maxTilt = 1.5f;
    Tuned tuned{.Stage = stage};
    float factor = 1, tilt = 1; // tilt: factor for the attack, divisor for the health
    const auto play = [&](int fight, Tactic tactic) {
        Game game(uint64_t(fight) + 1, SavesFolder(saves, stage, fight / 2, tactic));
        game.WaitForLobby();
        game::DRStageDifficulty& row = Difficulty(stage); // changes only this process: each has its own tables
        tuned.Attack = row.AttackAdd *= factor * tilt;
        tuned.Health = row.HpAdd *= DoesSplit(stage) ? 1 : factor / tilt;
        if (tactic != Tactic::Untrained) tuned.Power = game.TeamPower(stage);
        game.ToStage(stage);
        return game.PlayFight(tactic).Won;
    };
    float factors = 0, tilts = 0; // sums of logarithms
    int counted = 0;
    for (int fight = 0; fight < fights; ++fight) {
        const bool isCareful = fight % 2 == 0;
        const int hasWon = play(fight, isCareful ? Tactic::StepsBack : Tactic::WaitsTooLong);
        (isCareful ? tuned.Careful : tuned.Careless) += hasWon;
        const bool isFar = tuned.Careful + tuned.Careless == fight + 1; // no defeat yet: strengthen enemies faster
        factor *= !hasWon ? 1 / step / step : isFar ? step * step : step;
        if (isCareful) { // settles where standing still wins every fourth fight
            tilt *= play(fight, Tactic::StandsStill) ? tiltStep * tiltStep * tiltStep : 1 / tiltStep;
            tilt = std::clamp(tilt, 1.f, maxTilt);
        }
        if (fight >= fights / 3) {
            factors += std::log(factor);
            tilts += std::log(tilt);
            ++counted;
        }
    }
    factor = std::exp(factors / float(std::max(counted, 1)));
    tilt = std::exp(tilts / float(std::max(counted, 1)));
    for (int fight = 0; fight < FinalFights; ++fight) {
        tuned.AvoidsDanger += play(fight, Tactic::AvoidsDanger);
        tuned.StandsStill += play(fight, Tactic::StandsStill);
        tuned.Untrained += play(fight, Tactic::Untrained);
    }
    return tuned;
}

}

bool Tune(int fights, const std::vector<int>& only)
{
    const engine::TemporaryFolder saves;
    std::vector<int> stages = CreateSaves(saves.Path, only);
    if (stages.empty()) return false;
    if (only.empty())
        stages.erase(stages.begin(), std::find(stages.begin(), stages.end(), FirstTest));
    else
        std::erase_if(stages, [&](int stage) { return !engine::Contains(only, stage); });
    std::vector<Tuned> all;
    const bool hasSucceeded = PlayRuns<Tuned>(int(stages.size()), all, [&](int run, const auto& send) {
        const int stage = stages[size_t(run)];
        send(TuneStage(stage, saves.Path, fights));
    });
    std::sort(all.begin(), all.end(), [&](const Tuned& a, const Tuned& b) {
        return std::find(stages.begin(), stages.end(), a.Stage) < std::find(stages.begin(), stages.end(), b.Stage);
    });
    std::printf("won of %d each: careful, careless; of %d each: once lost, standing still, untrained\n", fights / 2,
                FinalFights);
    for (const Tuned& record : all)
        std::printf("%d %-10s attack %5.2f  health %5.2f  power %4d   %2d %2d   %d %d %d\n", record.Stage,
                    Title(record.Stage).c_str(), record.Attack, record.Health, record.Power, record.Careful,
                    record.Careless, record.AvoidsDanger, record.StandsStill, record.Untrained);
    return hasSucceeded;
}
