#include "balance/journey.h"

#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/log.h"
#include "engine/base/scope.h"
#include "game/core/enums/heroes.h"
#include "game/core/enums/items.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/progress.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/heroes/role_events.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/relics/relic_manager.h"
#include "game/save/views/role_view.h"
#include "players/game.h"
#include "players/runs.h"
#include "players/stages.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <set>

using engine::The;

namespace {

constexpr int MaxFights = 20; // maximum number of fights for one stage

enum Column {
    Health,  // health of the weakest hero after the won fight, 0–1
    Minutes, // minutes of fighting since the player's first battle
    Level,
    Power, // combat power of the team
    Team,
    Hero,   // level of Daric, the first hero
    Star,   // stars of the first hero; each phase between two stars adds 0.2
    Weapon, // level of the first hero's weapon
    WeaponStar,
    Heroes, // number of owned heroes
    Relics, // number of relics that the first hero wears
    Bills,  // number of unspent bills
    Diamonds,
    Steps, // number of upgrades since the previous stage was won
    Columns
};
constexpr struct {
    const char* Name;
    int Width, Digits;
} Heads[Columns] = {{"health", 6, 2}, {"minutes", 7, 0}, {"level", 5, 0},    {"power", 5, 0}, {"team", 4, 1},
                    {"hero", 4, 0},   {"star", 4, 1},    {"weapon", 6, 0},   {"star", 4, 1},  {"heroes", 6, 1},
                    {"relics", 6, 1}, {"bills", 6, 0},   {"diamonds", 8, 0}, {"steps", 5, 1}};

struct StageResult {
    int Kind = 0; // kind of player: careful or not, with or without adverts
    int Stage = 0, Fights = 0;
    bool IsWon = false;             // false: the player lost all fights and is stuck
    float AttackAdd = 0, HpAdd = 0; // strength of the enemies: values of StageDifficulty
    std::array<float, Columns> Numbers{};
    char News[120] = {};
    char MissingItems[80] = {}; // items that the first hero and its weapon need next
};

// Lists the enemies and lent heroes of a stage that the player has not met before.
class News {
public:
    std::string FindNew(int stageId)
    {
        const auto& stage = engine::Rows<game::DRChapterStage>().Get(stageId);
        std::vector<std::string> news;
        for (const int monster : stage.MonsterInfo) Meet(monster, "text_name_monster_{0}", news);
        for (const auto& lent : stage.TryRole) Meet(lent.at(0), "text_name_role_{0}", news);
        return engine::Join(news, ", ");
    }

private:
    void Meet(int id, const char* name, std::vector<std::string>& news)
    {
        if (m_Known.insert(id).second) news.push_back(engine::Text(engine::Format(name, id)));
    }
    std::set<int> m_Known;
};

constexpr int Daric = 1001;

void ReadProgress(std::array<float, Columns>& now, int team)
{
    auto& heroes = The<game::NewRoleManager>();
    const auto& items = The<game::ItemManager>();
    const auto star = [](int whole, int phase) { return float(whole) + float(phase) / 5; };
    const auto heroIds = heroes.GetTeam(team).HeroIdsBySlot();
    const game::DBNewRoleInfo& hero = *heroes.GetDBRoleInfo(Daric);
    now[Level] = float(The<game::PlayerManager>().GetPlayerLevel());
    now[Team] = float(heroIds.size() - size_t(std::count(heroIds.begin(), heroIds.end(), 0)));
    now[Hero] = float(hero.roleLevel);
    now[Star] = star(hero.roleStar, hero.roleStarPhase);
    now[Weapon] = float(hero.weaponInfo->weaponLevel);
    now[WeaponStar] = star(hero.weaponInfo->weaponStar, hero.weaponInfo->weaponStarPhase);
    now[Heroes] = float(heroes.GetUnlockRoleInfoCount());
    now[Relics] = float(The<game::RelicManager>().GetRoleRelicNum(Daric));
    now[Bills] = float(items.GetItemNum(game::ItemIdEnum::Bill));
    now[Diamonds] = float(items.GetItemNum(game::ItemIdEnum::Diamond));
}

std::string MissingItems()
{
    using Roles = game::NewRoleManager;
    const auto& heroes = The<Roles>();
    std::set<std::string> all;
    const auto ask = [&](auto level, auto breakThrough, auto star) {
        std::string missing;
        using enum game::RoleTryUpResultEnum;
        auto result = (heroes.*level)(Daric, missing);
        if (result == RoleNeddBreakThrough || result == WeaponNeedBreakThrough)
            result = (heroes.*breakThrough)(Daric, missing);
        if (result == RoleLevelLimit || result == WeaponLevelLimit) (heroes.*star)(Daric, missing);
        if (!missing.empty()) all.insert(missing);
    };
    ask(&Roles::IsCanRoleLevelUp, &Roles::IsCanRoleBreakThrough, &Roles::IsCanRoleStarUp);
    ask(&Roles::IsCanWeaponLevelUp, &Roles::IsCanWeaponBreakThrough, &Roles::IsCanWeaponStarUp);
    return engine::Join(std::vector<std::string>(all.begin(), all.end()), "; ");
}

struct Kind {
    const char* Name;
    Tactic FightTactic;
    Habits LobbyHabits;
};
constexpr Kind Kinds[] = {{"careful, with adverts", Tactic::StepsBack, {true, true}},
                          {"careless, without adverts", Tactic::WaitsTooLong, {false, false}},
                          {"careful, without adverts", Tactic::StepsBack, {true, false}},
                          {"careless, with adverts", Tactic::WaitsTooLong, {false, true}}};

void PlayCampaign(int seed, int last, bool areEnemiesHarmless, const std::function<void(const StageResult&)>& send)
{
    const int kind = seed % int(std::size(Kinds));
    // In every second group of four, players who have lost a stage once follow the advice on the defeat page. The
    // others fight as before until they have lost it five times: they show which stages are too hard without advice.
    const int defeatsBeforeAdvice = seed / int(std::size(Kinds)) % 2 == 1 ? 1 : 5;
    Game game(uint64_t(seed) + 1, true, Kinds[kind].LobbyHabits);
    News news;
    StageResult result{.Kind = kind};
    bool hasLost = false;
    engine::Scope events;
    events.On<game::CultivateReport>([&result](const auto&) { ++result.Numbers[Steps]; });
    while (const int stage = game.ToNextBattle(hasLost)) {
        if (areEnemiesHarmless) {
            Difficulty(stage).AttackAdd = 0.01f;
            Difficulty(stage).HpAdd = 0.1f;
        }
        if (stage != result.Stage) {
            result.Stage = stage;
            result.Fights = 0;
        }
        std::snprintf(result.MissingItems, sizeof result.MissingItems, "%s", MissingItems().c_str());
        result.Numbers[Power] = float(game.TeamPower(stage));
        const Fight fight =
            game.PlayFight(result.Fights >= defeatsBeforeAdvice ? Tactic::AvoidsDanger : Kinds[kind].FightTactic);
        hasLost = !fight.Won;
        ++result.Fights;
        result.Numbers[Minutes] += fight.Seconds / 60;
        game.LeaveBattle();
        if (!fight.Won && result.Fights < MaxFights) continue;
        result.IsWon = fight.Won;
        result.Numbers[Health] = fight.Health;
        ReadProgress(result.Numbers, game.CurrentTeam());
        std::snprintf(result.News, sizeof result.News, "%s", news.FindNew(stage).c_str());
        result.AttackAdd = Difficulty(stage).AttackAdd;
        result.HpAdd = Difficulty(stage).HpAdd;
        send(result);
        result.Numbers[Steps] = 0;
        if (!fight.Won) return engine::Log(engine::Level::Error, "player {0} is stuck in {1}", seed, Title(stage));
        if (stage == last) return;
    }
}

void Print(const std::vector<StageResult>& records)
{
    std::printf("%-10s %5s %4s", "stage", "tries", "most");
    for (const auto& head : Heads) std::printf(" %*s", head.Width, head.Name);
    std::printf("  new (waits for)\n");
    int stages = 0, lost = 0, won = 0, worst = 0;
    for (const int stage : StagesInPlayOrder()) {
        std::vector<const StageResult*> results;
        for (const StageResult& result : records) {
            if (result.Stage == stage) results.push_back(&result);
        }
        if (results.empty()) continue;
        int fights = 0, max = 0;
        std::array<float, Columns> sum{};
        for (const StageResult* result : results) {
            fights += result->Fights;
            max = std::max(max, result->Fights);
            lost += result->IsWon && result->Fights > 1;
            won += result->IsWon;
            for (size_t i = 0; i < sum.size(); ++i) sum[i] += result->Numbers[i];
        }
        ++stages;
        worst = std::max(worst, max);
        const double n = double(results.size());
        std::printf("%-10s %5.1f %4d", Title(stage).c_str(), fights / n, max);
        for (size_t i = 0; i < sum.size(); ++i) std::printf(" %*.*f", Heads[i].Width, Heads[i].Digits, sum[i] / n);
        std::printf("  %s (%s)\n", results.back()->News, results.back()->MissingItems);
    }
    std::printf("%d stages; of %d that were won, %d were lost before; most tries %d\n", stages, won, lost, worst);
}

// Prints a line for each stage: its difficulty, how many players lost their first fight there, and for each kind of
// player the number of fights, the health of the weakest hero after the won fight, and the combat power of the team.
void PrintTogether(const std::vector<StageResult>& records)
{
    std::printf("%-10s %6s %6s %5s", "stage", "attack", "health", "lost");
    for (const Kind& kind : Kinds) std::printf("  %-25s", kind.Name);
    std::printf("\n");
    std::array<int, std::size(Kinds)> lost{}, all{};
    for (const int stage : StagesInPlayOrder()) {
        std::vector<const StageResult*> results;
        for (const StageResult& result : records) {
            if (result.Stage == stage) results.push_back(&result);
        }
        if (results.empty()) continue;
        std::printf("%-10s %6.2f %6.2f %2d/%2d", Title(stage).c_str(), results[0]->AttackAdd, results[0]->HpAdd,
                    int(std::count_if(results.begin(), results.end(),
                                      [](const StageResult* result) { return result->Fights > 1; })),
                    int(results.size()));
        for (int kind = 0; kind < int(std::size(Kinds)); ++kind) {
            int count = 0, fights = 0, max = 0;
            float health = 0, power = 0;
            for (const StageResult* result : results) {
                if (result->Kind != kind) continue;
                ++count;
                fights += result->Fights;
                max = std::max(max, result->Fights);
                health += result->Numbers[Health];
                power += result->Numbers[Power];
                all[size_t(kind)] += !IsLesson(stage);
                lost[size_t(kind)] += !IsLesson(stage) && result->Fights > 1;
            }
            const float n = float(std::max(count, 1));
            std::printf("  %4.1f/%2d %4.2f %4.0f        ", float(fights) / n, max, health / n, power / n);
        }
        std::printf("\n");
    }
    std::printf("lost first, from 1-8 on:      ");
    for (size_t kind = 0; kind < std::size(Kinds); ++kind)
        std::printf("  %3.0f %%                    ", 100 * float(lost[kind]) / float(std::max(all[kind], 1)));
    std::printf("\n");
}

}

bool Journey(int players, int last, bool areEnemiesHarmless)
{
    std::vector<StageResult> records;
    const bool hasSucceeded = PlayRuns<StageResult>(players, records, [=](int run, const auto& send) {
        PlayCampaign(FirstPlayerNumber() + run, last, areEnemiesHarmless, send);
    });
    PrintTogether(records);
    for (int kind = 0; kind < int(std::size(Kinds)); ++kind) {
        std::vector<StageResult> those;
        std::copy_if(records.begin(), records.end(), std::back_inserter(those),
                     [kind](const StageResult& result) { return result.Kind == kind; });
        if (those.empty()) continue;
        std::printf("\n%s:\n", Kinds[kind].Name);
        Print(those);
    }
    return hasSucceeded;
}
