#include "balance/tune.h"

#include "balance/game.h"
#include "balance/runs.h"
#include "balance/stages.h"
#include "balance/travel.h"
#include "engine/app/tables.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/progress.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace {

struct Tuned {
    int Stage = 0, Power = 0; // Power: combat power of the team
    float Attack = 0, Health = 0;
    int Careful = 0, Careless = 0; // fights won while tuning, by careful and by careless players
    // Fights won with the final Attack and Health, by tactic.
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
// strength therefore settles where players lose about one third of the fights.
Tuned Settle(int stage, const std::string& saves, int fights)
{
    constexpr float step = 1.06f;
    Tuned tuned{.Stage = stage};
    const auto play = [&](int fight, Tactic tactic, float factor) {
        Game game(uint64_t(fight) + 1, SavesOf(saves, stage, fight / 2, tactic));
        game.ToLobby();
        game::DRStageDifficulty& row = Difficulty(stage); // changes only this process: each has its own tables
        tuned.Attack = row.AttackAdd *= factor;
        tuned.Health = row.HpAdd *= DoesSplit(stage) ? 1 : factor;
        if (tactic != Tactic::Untrained) tuned.Power = game.TeamPower(stage);
        game.ToStage(stage);
        return game.ToTheEnd(tactic);
    };
    float factor = 1, sum = 0;
    int counted = 0;
    for (int fight = 0; fight < fights; ++fight) {
        const bool isCareful = fight % 2 == 0;
        const Fight fought = play(fight, isCareful ? Tactic::StepsBack : Tactic::WaitsTooLong, factor);
        (isCareful ? tuned.Careful : tuned.Careless) += fought.Won;
        const bool isFar = tuned.Careful + tuned.Careless == fight + 1; // no defeat yet: strengthen enemies faster
        factor *= !fought.Won ? 1 / step / step : isFar ? step * step : step;
        if (fight >= fights / 3) sum += std::log(factor), ++counted;
    }
    factor = std::exp(sum / float(std::max(counted, 1)));
    for (int fight = 0; fight < FinalFights; ++fight) {
        tuned.AvoidsDanger += play(fight, Tactic::AvoidsDanger, factor).Won;
        tuned.StandsStill += play(fight, Tactic::StandsStill, factor).Won;
        tuned.Untrained += play(fight, Tactic::Untrained, factor).Won;
    }
    return tuned;
}

}

bool Tune(int fights)
{
    const engine::TemporaryFolder saves;
    std::vector<int> stages = Travel(saves.Path);
    if (stages.empty()) return false;
    stages.erase(stages.begin(), std::find(stages.begin(), stages.end(), FirstTest));
    std::vector<Tuned> all;
    const bool isWell = PlayRuns<Tuned>(int(stages.size()), all, [&](int run, const auto& tell) {
        const int stage = stages[size_t(run)];
        tell(Settle(stage, saves.Path, fights));
    });
    std::sort(all.begin(), all.end(), [&](const Tuned& a, const Tuned& b) {
        return std::find(stages.begin(), stages.end(), a.Stage) < std::find(stages.begin(), stages.end(), b.Stage);
    });
    std::printf("won of %d each: careful, careless; of %d each: once lost, standing still, untrained\n", fights / 2,
                FinalFights);
    for (const Tuned& one : all)
        std::printf("%d %-10s attack %5.2f  health %5.2f  power %4d   %2d %2d   %d %d %d\n", one.Stage,
                    Title(one.Stage).c_str(), one.Attack, one.Health, one.Power, one.Careful, one.Careless,
                    one.AvoidsDanger, one.StandsStill, one.Untrained);
    return isWell;
}
