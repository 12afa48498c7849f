#include "game/data/rows/relics.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "pack/records.h"
#include "pack/table.h"

#include <deque>

namespace pack {

using namespace engine;

// Makes the tables of all relics, and of the boxes that contain them, from relics.json. It has one line for each kind
// of relic. Each hero in the table of heroes gets one relic of each kind, so new heroes need no changes here.
namespace {

constexpr int FirstHero = 1001, FirstRelic = 21600, Copies = 3;
constexpr std::array StarFactors{1.f, 2.2f, 5.f}; // relic strength at 1, 2 and 3 stars; three stars cost nine copies
constexpr std::array PowerOf{6, 9, 12, 16, 22};   // power of a relic by quality, in thousandths of a hero's power
// The table rows contain a number instead of the property's name: 1 means "attack", 6 means "luckyHit".
constexpr std::array Properties{"attack", "speed", "health", "defense", "luck", "luckyHit"};
constexpr auto Talents = []<int... I>(std::integer_sequence<int, I...>) // names in RelicTalentTypeEnum, from 40001 on
{
    return std::array{engine::detail::ValueName<game::RelicTalentTypeEnum(40001 + I)>()...};
}
(std::make_integer_sequence<int, 50>());

template <class Names>
int FindIndex(const Names& names, const std::string& name)
{
    const auto found = std::find(names.begin(), names.end(), name);
    if (found == names.end()) {
        std::vector<std::string_view> allowed(names.begin(), names.end());
        std::erase(allowed, "");
        Fail("unknown name {0}; allowed are {1}", name, Join(allowed, ", "));
    }
    return int(found - names.begin());
}

struct Kind {
    int Quality = 0;
    OrderedMap<std::string, int> Gives;
    std::vector<std::string> Talents; // talents of the relic; each star activates one more
    void Fields(Archive& a) { a("quality", Quality)("gives", Gives)("talents", Talents); }
};

struct RelicLines {
    OrderedMap<int, Kind> Kinds;
    OrderedMap<int, std::vector<int>> Boxes;
    void Fields(Archive& a) { a("kinds", Kinds)("boxes", Boxes); }
};

// Each hero has 100 relic ids: ten for kinds 1 and 11 (five each), ten for kinds 2 and 12, and so on.
int RelicId(int hero, int kind, int star)
{
    return FirstRelic + (hero - FirstHero) * 100 + (kind - 1) % 10 * 10 + (kind - 1) / 10 * 5 + star;
}

game::DRRelicStarLevelLib MakeRelic(int hero, int type, const Kind& kind, int star)
{
    const auto grown = [&](int value) { return int(float(value) * StarFactors[size_t(star - 1)] + 0.01f); };
    const bool isLast = star == int(StarFactors.size());
    game::DRRelicStarLevelLib row;
    row.Id = RelicId(hero, type, star);
    row.RelicRole = hero;
    row.RelicType = type;
    row.RelicQuality = kind.Quality;
    row.RelicStar = star;
    for (const auto& [name, value] : kind.Gives)
        row.RelicProperties.push_back({FindIndex(Properties, name) + 1, grown(value)});
    for (size_t i = 0; i < std::min(kind.Talents.size(), size_t(star)); ++i)
        row.Relicctalent.push_back(int(game::RelicTalentTypeEnum::KillMonster) + FindIndex(Talents, kind.Talents[i]));
    row.Reliccombatpower = grown(PowerOf.at(size_t(kind.Quality - 1)));
    row.RelicRisingstar = Copies;
    row.Previouslevel = star == 1 ? 0 : row.Id - 1;
    row.Nextlevel = isLast ? 0 : row.Id + 1;
    return row;
}

}

// Packs the tables of relics. Also packs the card pools of the shop, which have their own file.
void PackRelics(Job& job)
{
    RelicLines lines;
    if (!ReadRecord(job, job.Source(), lines, FieldCheck::All)) return;
    std::deque<game::DRRelicStarLevelLib> relics;
    std::array<game::IntLists, PowerOf.size()> libraries; // relics that boxes can contain, by quality
    const Json written = ParseFile(job, job.Source());
    for (const auto& [type, kind] : lines.Kinds) {
        const Json* known = written.Find("kinds")->Find(std::to_string(type));
        try {
            if (kind.Quality < 1 || kind.Quality > int(PowerOf.size()) || type < 1 || type > 20)
                Fail("the quality must be 1 to 5, the number of the kind 1 to 20");
            MakeRelic(FirstHero, type, kind, int(StarFactors.size())); // throws at unknown names
        } catch (const std::exception& error) {
            return job.Error(job.Source(), known ? known->Line : 0, Format("kind {0}: {1}", type, error.what()));
        }
    }
    const Table<game::DRNewRoleBase> table(job);
    std::vector<const game::DRNewRoleBase*> heroes(table.begin(), table.end());
    // The handbook shows the last relic of each kind. Reverse the heroes, so that this is the first hero's relic.
    std::reverse(heroes.begin(), heroes.end());
    for (const game::DRNewRoleBase* hero : heroes) {
        for (const auto& [type, kind] : lines.Kinds) {
            for (int star = 1; star <= int(StarFactors.size()); ++star)
                relics.push_back(MakeRelic(hero->Id, type, kind, star));
            libraries[size_t(kind.Quality - 1)].push_back({RelicId(hero->Id, type, 1), 1, 1, 10});
        }
    }
    std::map<int, game::DRCardPool> pools;
    for (const TableRow& row : ReadTable(job, "tables/CardPool.tsv"))
        pools.emplace(row.Row->Id, static_cast<const game::DRCardPool&>(*row.Row));
    for (const auto& [group, weights] : lines.Boxes) {
        const auto [entry, isNew] = pools.try_emplace(group * 1000);
        if (!isNew)
            return job.Error(job.Source(), 0,
                             Format("boxes: pool {0} already exists in tables/CardPool.tsv", entry->first));
        game::DRCardPool& pool = entry->second;
        pool.Id = entry->first;
        pool.CardRewardGroup = group;
        pool.CardRewardUnlock = 1;
        pool.LibWeight = weights;
        pool.NormalLib = libraries[0];
        pool.ExpItemLib = libraries[1];
        pool.StarItemLib = libraries[2];
        pool.RoleCardLib = libraries[3];
        pool.EquipCardLib = libraries[4];
        for (size_t i = 0; i < std::max(weights.size(), libraries.size()); ++i) {
            if (i >= weights.size() || i >= libraries.size() || (weights[i] > 0 && libraries[i].empty()))
                return job.Error(
                    job.Source(), 0,
                    Format("box {0}: expected 5 weights, one for each quality, and 0 for qualities without relics",
                           group));
        }
    }
    WriteTable(job, "RelicStarLevelLib", relics);
    WriteTable(job, "CardPool", pools);
}

}
