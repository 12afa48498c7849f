#include "balance/journey.h"

#include "balance/game.h"
#include "balance/runs.h"
#include "balance/stages.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "engine/base/log.h"
#include "engine/base/scope.h"
#include "game/core/enums/items.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/progress.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/heroes/role_events.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/save/views/role_view.h"

#include <algorithm>
#include <cstdio>
#include <set>

using engine::The;

namespace {

constexpr int Patience = 20;  // fights for one stage
constexpr int FightsADay = 8; // a quarter of an hour

struct Passed {
    int Kind = 0; // of player
    int Stage = 0, Fights = 0;
    float Health = 0;                                           // of his weaker hero after the fight that was won
    float Minutes = 0;                                          // of fighting, since the beginning
    int Level = 0, Power = 0, Heroes = 0, Hero = 0, Weapon = 0; // the player's; his team's; his first hero's …
    int Bills = 0, Diamonds = 0;                                // that he did not spend
    int Steps = 0;                                              // of growth that he could afford before it
    char News[120] = {};
    char Lacks[80] = {}; // what his first hero and the weapon wait for
};

// What a player has not met before.
class News {
public:
    std::string In(int stageId)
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

std::string Lacks()
{
    using Roles = game::NewRoleManager;
    const auto& heroes = The<Roles>();
    constexpr int Daric = 1001;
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
    Player Fights;
    Habits Between;
};
constexpr Kind Kinds[] = {{"careful, with adverts", Player::StepsBack, {true, true}},
                          {"careless, without adverts", Player::WaitsTooLong, {false, false}},
                          {"careful, without adverts", Player::StepsBack, {true, false}},
                          {"careless, with adverts", Player::WaitsTooLong, {false, true}}};

// Nobody there can hurt him or stands long.
void Disarm(int stage)
{
    auto& row = const_cast<game::DRStageDifficulty&>(engine::Rows<game::DRStageDifficulty>().Get(stage));
    row.AttackAdd = 0.01f, row.HpAdd = 0.1f;
}

void Travel(int seed, int last, bool isSafe, const std::function<void(const Passed&)>& tell)
{
    const int kind = seed % int(std::size(Kinds));
    Game game(uint64_t(seed) + 1, true, Kinds[kind].Between);
    News news;
    Passed now{.Kind = kind};
    int fights = 0;
    bool hasLost = false;
    engine::Scope listening;
    listening.On<game::CultivateReport>([&now](const auto&) { ++now.Steps; });
    while (const int stage = game.ToNextBattle(hasLost)) {
        if (isSafe) Disarm(stage);
        if (stage != now.Stage) now.Stage = stage, now.Fights = 0;
        std::snprintf(now.Lacks, sizeof now.Lacks, "%s", Lacks().c_str());
        if (++fights % FightsADay == 0)
            The<engine::Calendar>().Set(The<engine::Calendar>().Now() + engine::TimeSpan::Hours(24));
        now.Power = game.Power(stage), now.Heroes = 0;
        for (const int hero : The<game::NewRoleManager>().GetTeam(game.Team()).Ids()) now.Heroes += hero != 0;
        const Fight fight = game.ToTheEnd(Kinds[kind].Fights);
        hasLost = !fight.Won;
        ++now.Fights, now.Minutes += fight.Seconds / 60;
        game.LeaveBattle();
        if (!fight.Won && now.Fights < Patience) continue;
        now.Health = fight.Health;
        now.Level = The<game::PlayerManager>().GetPlayerLevel();
        const game::DBNewRoleInfo& hero = *The<game::NewRoleManager>().GetDBRoleInfo(1001);
        now.Hero = hero.roleLevel, now.Weapon = hero.weaponInfo->weaponLevel;
        now.Bills = The<game::ItemManager>().GetItemNum(game::ItemIdEnum::Bill);
        now.Diamonds = The<game::ItemManager>().GetItemNum(game::ItemIdEnum::Diamond);
        std::snprintf(now.News, sizeof now.News, "%s", news.In(stage).c_str());
        tell(now);
        now.Steps = 0;
        if (stage == last) return;
        if (!fight.Won) return engine::Log(engine::Level::Error, "player {0} is stuck in {1}", seed, Title(stage));
    }
}

void Print(const std::vector<Passed>& heard)
{
    std::printf("%-11s %7s %6s %5s %5s %6s %8s %6s %6s %5s %5s %7s %7s %9s %5s  %s\n", "stage", "players", "fights",
                "most", "lost", "health", "minutes", "level", "power", "team", "hero", "weapon", "bills", "diamonds",
                "steps", "new (waits for)");
    for (const int stage : AllStages()) {
        int passed = 0, most = 0, lost = 0;
        float fights = 0;
        Passed sum;
        const char *news = "", *lacks = "";
        for (const Passed& one : heard) {
            if (one.Stage != stage) continue;
            ++passed, most = std::max(most, one.Fights), lost += one.Fights > 1;
            fights += float(one.Fights), sum.Minutes += one.Minutes, sum.Health += one.Health, news = one.News,
                                                                                               lacks = one.Lacks;
            sum.Level += one.Level, sum.Power += one.Power, sum.Heroes += one.Heroes, sum.Hero += one.Hero,
                sum.Weapon += one.Weapon;
            sum.Bills += one.Bills, sum.Diamonds += one.Diamonds, sum.Steps += one.Steps;
        }
        if (passed == 0) continue;
        const auto mean = [passed](auto all) { return double(all) / passed; };
        std::printf(
            "%-11s %7d %6.2f %5d %4.0f%% %5.0f%% %8.0f %6.1f %6.0f %5.1f %5.1f %7.1f %7.0f %9.0f %5.1f  %s (%s)\n",
            Title(stage).c_str(), passed, mean(fights), most, mean(lost * 100), mean(sum.Health * 100),
            mean(sum.Minutes), mean(sum.Level), mean(sum.Power), mean(sum.Heroes), mean(sum.Hero), mean(sum.Weapon),
            mean(sum.Bills), mean(sum.Diamonds), mean(sum.Steps), news, lacks);
    }
}

}

bool Journey(int players, int last, bool isSafe)
{
    std::vector<Passed> heard;
    const bool isWell =
        PlayRuns<Passed>(players, heard, [=](int run, const auto& tell) { Travel(run, last, isSafe, tell); });
    for (int kind = 0; kind < std::min(players, int(std::size(Kinds))); ++kind) {
        std::vector<Passed> those;
        std::copy_if(heard.begin(), heard.end(), std::back_inserter(those),
                     [kind](const Passed& one) { return one.Kind == kind; });
        std::printf("\n%s:\n", Kinds[kind].Name);
        Print(those);
    }
    return isWell;
}
