/*
 * Turns the recruiting settings and the table of heroes into the rows of RecruitLib, one row for
 * each pool. Heroes are sorted into three tiers by their stars, then empty tiers are filled, and
 * then the featured heroes are chosen from the filled tiers, so this order matters. The rows share
 * these lists of heroes and fragments and differ in id, weights and the three lists of their pool.
 * An error in the settings ends the work before a table is written.
 */
#include "engine/base/lists.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "pack/records.h"
#include "pack/table.h"

#include <deque>

namespace pack {

using namespace engine;

// Makes the table of what players can draw when they recruit. The items are from recruit.json.
namespace {

constexpr int Daric = 1001, Tiers = 3, Featured = 3;

struct Pool {
    std::vector<int> Weights;
    game::IntLists Supplies, Training, Parts;
    void Fields(Archive& a) { a("weights", Weights)("supplies", Supplies)("training", Training)("parts", Parts); }
};

struct RecruitLines {
    std::vector<int> Rare;      // ids of heroes whom special offers also sell
    std::vector<int> Fragments; // minimum and maximum number of fragments in a draw
    OrderedMap<int, Pool> Pools;
    void Fields(Archive& a) { a("rare", Rare)("fragments", Fragments)("pools", Pools); }
};

}

void PackRecruiting(Job& job)
{
    RecruitLines lines;
    if (!ReadRecord(job, job.Source(), lines, FieldCheck::All)) return;
    if (lines.Fragments.size() != 2) return job.Error(job.Source(), 0, "fragments: expected [minimum, maximum]");
    // Without config/game.json this list is empty, so no hero is left out.
    const auto closed = ReadQuietly<game::GameConfigInfo>(job, "config/game.json").ROLE_LIST_NOT_USE;
    std::array<game::IntLists, Tiers> heroes; // for each tier: a list of [hero, weight]
    game::IntLists roleFragments, weaponFragments;
    for (const game::DRNewRoleBase* hero : Table<game::DRNewRoleBase>(job)) {
        if (Contains(closed, hero->Id)) continue;
        roleFragments.push_back({hero->RoleFragment, lines.Fragments[0], lines.Fragments[1], 10});
        weaponFragments.push_back({hero->RoleFragment + 1, lines.Fragments[0], lines.Fragments[1], 10});
        // Stars outside the range count as the nearest tier: 5 stars go to tier 3, 0 stars to tier
        // 1.
        const int tier = std::clamp(hero->RoleStar.at(0), 1, Tiers);
        // Daric gives fragments like the others but is put in no tier, and so is not featured
        // either.
        if (hero->Id != Daric)
            heroes[size_t(tier - 1)].push_back({hero->Id, Contains(lines.Rare, hero->Id) ? 10 : 100});
    }
    for (size_t tier = 1; tier < heroes.size(); ++tier) { // a tier without heroes uses those of the next lower tier
        if (heroes[tier].empty()) heroes[tier] = heroes[tier - 1];
    }
    // After the loop above, only the lowest tiers can still be empty. If only tier 3 has heroes,
    // tier 2 copies them first, then tier 1 copies tier 2.
    for (size_t tier = heroes.size() - 1; tier-- > 0;) {
        if (heroes[tier].empty()) heroes[tier] = heroes[tier + 1];
    }
    std::vector<int> featured; // heroes of the best tier first, those of special offers last
    for (const bool areRare : {false, true}) {
        for (size_t tier = heroes.size(); tier-- > 0;) {
            for (const game::Ints& hero : heroes[tier]) {
                // Filled tiers repeat the heroes of another tier, so skip those that are already
                // in the list.
                if (featured.size() < Featured && Contains(lines.Rare, hero[0]) == areRare &&
                    !Contains(featured, hero[0]))
                    featured.push_back(hero[0]);
            }
        }
    }

    std::deque<game::DRRecruitLib> libraries;
    for (const auto& [id, pool] : lines.Pools) {
        if (pool.Weights.size() != 8) return job.Error(job.Source(), 0, Format("pool {0}: expected 8 weights", id));
        game::DRRecruitLib& row = libraries.emplace_back();
        row.Id = id;
        row.LibWeight = pool.Weights;
        row.NormalLib = pool.Supplies;
        row.ExpItemLib = pool.Training;
        row.StarItemLib = pool.Parts;
        row.RoleCardLib = roleFragments;
        row.EquipCardLib = weaponFragments;
        row.Role1Lib = heroes[0];
        row.Role2Lib2 = heroes[1];
        row.Role3Lib = heroes[2];
        row.ProbabilityUp = featured;
        // Featured heroes who are not in the list of tier 3 get no entry here.
        for (const int hero : featured) {
            const auto isHe = [hero](const game::Ints& one) { return one[0] == hero; };
            if (std::any_of(heroes[2].begin(), heroes[2].end(), isHe)) row.BigGuarantLib.push_back({hero, 100});
        }
    }
    WriteTable(job, "RecruitLib", libraries);
}

}
