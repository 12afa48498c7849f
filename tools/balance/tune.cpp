#include "balance/tune.h"

#include "balance/game.h"
#include "balance/runs.h"
#include "balance/stages.h"
#include "engine/app/tables.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/progress.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace {

struct Tuned {
    int Stage = 0, Power = 0, Won = 0; // Power: of his team
    float Attack = 0, Health = 0;
    int Still = 0, Untrained = 0; // fights won there by somebody who stands still, or has not trained since 1-8
};
constexpr int FirstTest = 1081; // those before it teach
constexpr int Idlers = 2;       // fights of each

game::DRStageDifficulty& Difficulty(int stage)
{
    return const_cast<game::DRStageDifficulty&>(engine::Rows<game::DRStageDifficulty>().Get(stage));
}

// From the first stage to the last, with enemies that cannot stop him; what he had at each is kept.
void Travel(const std::string& saves, const std::function<void(int stage)>& tell)
{
    constexpr Habits careful{.IsCareful = true};
    Game game(1, true, careful);
    while (const int stage = game.ToNextBattle()) {
        game.CopySavesTo(saves + "/" + std::to_string(stage));
        game::DRStageDifficulty& row = Difficulty(stage);
        row.AttackAdd = std::min(row.AttackAdd, 1.f), row.HpAdd = std::min(row.HpAdd, 1.f);
        game.ToTheEnd(Player::StepsBack);
        game.LeaveBattle();
        tell(stage);
    }
}

// A spider's young take its factor on health once more, and their young again.
bool DoesSplit(int stage)
{
    const auto& who = engine::Rows<game::DRChapterStage>().Get(stage).MonsterInfo;
    return std::any_of(who.begin(), who.end(), [](int kind) { return kind == 32010 || kind == 20200; });
}

// Won: a little stronger; lost: weaker by more. So it settles where seven of ten are won.
Tuned Settle(int stage, const std::string& saves, int fights)
{
    constexpr float up = 1.1f, down = 0.8f;
    Tuned tuned{.Stage = stage};
    const auto arm = [&](float factor) { // the rows are new in each game
        game::DRStageDifficulty& row = Difficulty(stage);
        tuned.Attack = row.AttackAdd *= factor;
        tuned.Health = row.HpAdd *= DoesSplit(stage) ? 1 : factor;
    };
    float factor = 1, sum = 0;
    int counted = 0;
    for (int fight = 0; fight < fights; ++fight) {
        Game game(uint64_t(fight) + 1, saves + "/" + std::to_string(stage));
        game.ToLobby();
        arm(factor);
        tuned.Power = game.Power(stage);
        game.ToStage(stage);
        const Fight fought = game.ToTheEnd(fight % 2 == 0 ? Player::StepsBack : Player::WaitsTooLong);
        tuned.Won += fought.Won;
        const bool isFar = tuned.Won == fight + 1 && fought.Health > 0.4f; // never in danger until now
        factor *= !fought.Won ? down : isFar ? up * up * up : up;
        if (fight >= fights / 2) sum += std::log(factor), ++counted;
    }
    factor = std::exp(sum / float(std::max(counted, 1)));
    const auto wins = [&](int fight, int as, Player player) {
        Game game(uint64_t(fight) + 1, saves + "/" + std::to_string(as));
        game.ToLobby();
        arm(factor);
        game.ToStage(stage);
        return game.ToTheEnd(player).Won;
    };
    for (int fight = 0; fight < Idlers; ++fight) {
        tuned.Still += wins(fight, stage, Player::StandsStill);
        tuned.Untrained += wins(fight, FirstTest, Player::StepsBack);
    }
    return tuned;
}

}

bool Tune(int fights)
{
    const engine::TemporaryFolder saves;
    std::vector<int> stages;
    bool isWell =
        PlayRuns<int>(1, stages, [&](int, const auto& tell) { Travel(saves.Path, [&](int stage) { tell(stage); }); });
    stages.erase(stages.begin(), std::find(stages.begin(), stages.end(), FirstTest));
    std::vector<Tuned> all;
    isWell &= PlayRuns<Tuned>(int(stages.size()), all, [&](int run, const auto& tell) {
        const int stage = stages[size_t(run)];
        tell(Settle(stage, saves.Path, fights));
    });
    std::sort(all.begin(), all.end(), [&](const Tuned& a, const Tuned& b) {
        return std::find(stages.begin(), stages.end(), a.Stage) < std::find(stages.begin(), stages.end(), b.Stage);
    });
    for (const Tuned& one : all)
        std::printf(
            "%d %-10s attack %.2f  health %.2f  (won %d of %d, power %d; standing still %d, untrained %d of %d)\n",
            one.Stage, Title(one.Stage).c_str(), one.Attack, one.Health, one.Won, fights, one.Power, one.Still,
            one.Untrained, Idlers);
    return isWell;
}
