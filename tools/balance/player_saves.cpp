/*
 * Plays simulated players through the stages once and keeps their saves from just before each
 * battle, so that many fights can later start in the middle of the game. CreateSaves has to run
 * first for a chapter stage; StartFight then picks one of the stored folders through SavesFolder
 * and opens a game on it.
 */
#include "balance/player_saves.h"

#include "engine/base/text.h"
#include "game/data/rows/battles.h"
#include "players/game.h"
#include "players/runs.h"
#include "players/stages.h"

#include <algorithm>

static constexpr int Careful = 5; // number of careful players; the last one never trains

static std::string SavesOfOne(const std::string& saves, int stage, int traveller)
{
    return engine::Format("{0}/{1}-{2}", saves, stage, traveller);
}

// Fight 7 uses player 7 % 5 = 2. Untrained fights all share the saves of player 5.
std::string SavesFolder(const std::string& saves, int stage, int fight, Tactic tactic)
{
    return SavesOfOne(saves, stage, tactic == Tactic::Untrained ? Careful : fight % Careful);
}

std::vector<int> CreateSaves(const std::string& saves, const std::vector<int>& targetStages)
{
    const bool isToTheEnd = targetStages.empty();
    std::vector<int> stages;
    const bool hasSucceeded = PlayRuns<int>(Careful + 1, stages, [&](int traveller, const auto& send) {
        const bool isTrained = traveller < Careful;
        std::vector<int> missing = targetStages; // a copy for each traveller: several can share a process
        Game game(uint64_t(traveller) + 1, true, Habits{.IsCareful = isTrained, .NeverTrains = !isTrained});
        while (const int stage = game.ToNextBattle()) {
            // Copied before the fight, so the saves hold the state in which a player arrives.
            game.CopySavesTo(SavesOfOne(saves, stage, traveller));
            // One player reports the stages; otherwise each would be listed six times.
            if (traveller == 0) send(stage);
            std::erase(missing, stage);
            // Ends the journey once the last wanted stage is stored, without fighting it.
            if (missing.empty() && !isToTheEnd) return;
            Difficulty(stage).AttackAdd = 0.01f;
            Difficulty(stage).HpAdd = 0.05f;
            game.PlayFight(Tactic::StepsBack);
            game.LeaveBattle();
        }
    });
    return hasSucceeded ? stages : std::vector<int>();
}

void StartFight(const std::string& saves, int stage, int fight, Tactic tactic, const std::function<void(Game&)>& then)
{
    const uint64_t seed = uint64_t(fight) + 1;
    const bool isMission = IsMission(stage);
    Game game = isMission ? Game(seed) : Game(seed, SavesFolder(saves, stage, fight, tactic));
    game.WaitForLobby();
    isMission ? game.ToBattle(stage) : game.ToStage(stage);
    then(game);
}
