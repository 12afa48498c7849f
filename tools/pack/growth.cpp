/*
 * Expands a few base numbers for each hero into rows of six tables, using the same formulas for
 * heroes and weapons. PackGrowth reads the records, matches skills from NewRoleBase to
 * breakthrough levels, and passes both to GrowthTables::AddHero, which also adds the rows of the
 * weapon. The tables gather the rows of all heroes and are written once at the end. Row ids are
 * put together from decimal digits of hero or weapon, level, star and phase, so the ranges of
 * these numbers are tied to the factors in the ids.
 */
#include "pack/growth.h"

#include "game/data/rows/drops.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "pack/records.h"
#include "pack/table.h"
#include "pack/weapon_models.h"

#include <deque>

namespace pack {

using namespace engine;

// Makes the rows for all levels and stars of heroes and their weapons from growth.json (one line for each hero).
namespace {

// Phase and strength each have one decimal digit in row ids, so neither count may exceed 10.
constexpr int Phases = 5, Strengths = 4;
// Ids of items.
constexpr int Bill = 1001, HeroExperience = 2001, HeroStone = 2007, WeaponExperience = 3001, WeaponStone = 3007,
              SkillImprovement = 6004;

// Adds 6% of the first value for each level: 55 becomes 55 * 106 / 100 = 58 at level 2, and level
// 100 gives 694%. Multiplying first keeps the precision, but values above about 3 million would
// overflow at level 100.
int ValueAtLevel(int value, int level) { return value * (100 + 6 * (level - 1)) / 100; } // rounded down
// True for 5, 15, 25 and so on. Costs, LevelWay and the check of skill unlocks all rely on this
// one rule.
bool IsBreakthrough(int level) { return level % 10 == 5; }
// Five phases of 0.04 make up the 0.2 of a star, so steps are even: 1.16 at star 0, phase 4, then
// 1.2 at star 1, phase 0. Changing Phases alone would break this.
float StarFactor(int star, int phase) { return float(star * 20 + phase * 4 + 100) / 100; }
// From 25 without stars to 100 at five stars, which is just MaxLevel.
int LevelLimit(int star) { return std::min(25 + 15 * star, MaxLevel); }

// Returns the cost of one level of a hero or weapon. The first levels cost about as much as a stage pays; later costs
// rise slowly, like the rewards of stages. A breakthrough costs badges (weapons: parts), with a new kind every 20
// levels.
game::IntLists LevelCost(int level, int experience)
{
    // Badge ids follow the id of the experience item: 2002 for levels 1 to 20, up to 2006 from
    // level 81. The upper bound keeps them below the stone, 2007 (weapons: 3007).
    const int kind = std::min(experience + 1 + (level - 1) / 20, experience + 5);
    // Each kind is needed twice, first one piece, then two. Level 35 costs 1400 of Bill and two of
    // item 2003.
    if (IsBreakthrough(level)) return {{1, Bill, 40 * level}, {1, kind, level % 20 < 10 ? 1 : 2}};
    const bool isEarly = level < 5;
    // Each entry is [kind, item, count]. Level 4 costs 240 and 80, level 6 costs 260 and 90.
    return {{1, Bill, isEarly ? 60 * level : 200 + 10 * level},
            {1, experience, isEarly ? 20 * level : 60 + 5 * level}};
}

// A deque doesn't move its elements when it grows at the end, so a reference returned by Add stays
// valid after further calls.
template <class Row>
struct Rows : std::deque<Row> {
    Row& Add(int id)
    {
        this->emplace_back().Id = id;
        return this->back();
    }
};

struct GrowthTables {
    Rows<game::DRNewRoleLevel> RoleLevels;
    Rows<game::DRNewRoleStar> RoleStars;
    Rows<game::DRRoleComposeLevel> Strength;
    Rows<game::DRNewWeaponLevel> WeaponLevels;
    Rows<game::DRNewWeaponStar> WeaponStars;
    Rows<game::DRNewWeaponFeature> Features;

    // Key of `skills`: level of the hero; value: id of the skill that this level unlocks.
    void AddHero(int hero, const HeroGrowth& growth, const std::map<int, int>& skills)
    {
        for (int level = 1; level <= MaxLevel; ++level) {
            // Levels take three digits, as MaxLevel is 100.
            auto& row = RoleLevels.Add(hero * 1000 + level);
            row.RoleId = hero;
            row.RoleLevel = level;
            row.Attack = ValueAtLevel(growth.Attack, level);
            row.Hp = ValueAtLevel(growth.Hp, level);
            row.Defense = ValueAtLevel(growth.Defense, level);
            row.AttackSpeed = growth.Interval;
            // Reads two entries without a check; PackGrowth passes on only heroes whose `Crit` has
            // exactly two.
            row.CritRate = float(growth.Crit[0]);
            row.CritBoost = growth.Crit[1];
            row.MoveSpeed = growth.Speed;
            row.LevelWay = IsBreakthrough(level) ? 2 : 1;
            // 0 stands for a level that unlocks no skill.
            row.SkillGroup = skills.contains(level) ? skills.at(level) : 0;
            row.RoleLevelCost = LevelCost(level, HeroExperience);
            row.RoleCE = ValueAtLevel(100, level);
        }
        for (int star = 0; star <= MaxStar; ++star) {
            for (int phase = 0; phase < Phases; ++phase) {
                auto& row = RoleStars.Add(hero * 100 + star * 10 + phase);
                row.RoleId = hero;
                row.RoleStar = star;
                row.RoleStarPhase = phase;
                row.RoleStarFactor = StarFactor(star, phase);
                row.RoleLeveLimit = LevelLimit(star);
                row.RoleStarCostFirst = 4 + 6 * star;
                row.RoleStarCostSecond = {{1, HeroStone, 2 + 2 * star}};
            }
        }
        // Must have a value for each strength: missing ones would silently be 0.
        constexpr float added[Strengths] = {0, 0.25f, 0.5f, 0.8f};
        for (int strength = 0; strength < Strengths; ++strength) {
            auto& row = Strength.Add(hero * 10 + strength);
            row.RoleId = hero;
            row.RankId = strength;
            row.AttackAdd = row.HpAdd = added[strength];
        }
        AddWeapon(hero, growth.Weapon);
    }

private:
    // Rows are keyed by the weapon's id, which is the model in its first hand, so two heroes can't
    // share that model without getting the same row ids.
    void AddWeapon(int hero, const WeaponGrowth& growth)
    {
        const int skill = hero * 10 + 1;
        for (int level = 1; level <= MaxLevel; ++level) {
            auto& row = WeaponLevels.Add(growth.Id() * 1000 + level);
            row.WeaponId = growth.Id();
            row.WeaponLevel = level;
            row.Attack = ValueAtLevel(growth.Attack, level);
            row.Hp = ValueAtLevel(growth.Hp, level);
            row.Defense = ValueAtLevel(growth.Defense, level);
            row.LevelWay = IsBreakthrough(level) ? 2 : 1;
            row.WeaponLevelCost = LevelCost(level, WeaponExperience);
            row.WeaponCE = ValueAtLevel(50, level);
        }
        for (int star = 0; star <= MaxStar; ++star) {
            for (int phase = 0; phase < Phases; ++phase) {
                auto& row = WeaponStars.Add(growth.Id() * 100 + star * 10 + phase);
                row.WeaponId = growth.Id();
                // The model depends on the star but not on the phase, and keeps the order of the
                // hands.
                for (const int hand : growth.Hands) row.WeaponAssetId.push_back(WeaponModelId(hand, star));
                row.WeaponStar = star;
                row.WeaponStarPhase = phase;
                // Together with the skill group, this points to the feature row made below for the
                // same star.
                row.SkillLevel = star + 1;
                row.WeaponStarFactor = StarFactor(star, phase);
                row.WeaponLeveLimit = LevelLimit(star);
                row.WeaponStarCostFirst = 4 + 6 * star;
                row.WeaponStarCostSecond = {{1, WeaponStone, 2 + 2 * star}};
            }
            // One row for each star, not for each phase. For hero 1001 the skill is 10011 and the
            // rows are 100111 to 100116.
            auto& feature = Features.Add(skill * 10 + star + 1);
            feature.SkillGroup = skill;
            feature.SkillLevel = star + 1;
            feature.Attack = 100;
            feature.Penetrate = growth.Pierce;
            // If you change these effects of weapon stars, also change their texts text_sp_weapon_{hero}_{star}.
            const bool isFarther = star >= 3 && growth.ThirdStar == ThirdStar::range;
            const bool isHarder = star >= 3 && growth.ThirdStar == ThirdStar::push;
            // Each true condition adds one metre. A length of 6 becomes 7 at one star and 8 at
            // five, or 8 at three and 9 at five if the third star improves range.
            feature.Range = growth.Range.Length + float(star >= 1) + float(isFarther) + float(star >= 5);
            feature.Repel = growth.Push + (isHarder ? 0.15f : 0);
            feature.BulletNum = feature.BulletRow = 1;
            feature.ExplosionRange = growth.Range.Width;
        }
    }
};

}

std::vector<int> SkillCost(int level)
{
    // Level 1 is free but still has three entries; level 4 costs 3 items.
    return level == 1 ? std::vector{0, 0, 0} : std::vector{1, SkillImprovement, level - 1};
}

void PackGrowth(Job& job)
{
    Growth heroes;
    ReadRecord(job, job.Source(), heroes, FieldCheck::All);
    const Table<game::DRNewRoleBase> bases(job);
    GrowthTables tables;
    for (const auto& [hero, growth] : heroes) {
        std::map<int, int> skills;
        // A hero without a row there still gets all levels, only without skills.
        if (const game::DRNewRoleBase* base = bases.Find(hero)) {
            // The two lists belong together by index; entries beyond the shorter one are ignored.
            for (size_t i = 0; i < std::min(base->RoleSkill.size(), base->RoleSkillUnlock.size()); ++i) {
                const int level = base->RoleSkillUnlock[i];
                // The order matters: only a breakthrough level is entered in the map. `second` is
                // false if the level is already taken, so unlocks at 15 and 15 report the later
                // skill and keep the earlier one.
                if (!IsBreakthrough(level) || !skills.emplace(level, base->RoleSkill[i]).second)
                    bases.Error(base, "RoleSkillUnlock",
                                "{0}: each skill needs a breakthrough level of its own (5, 15, 25 ...)", level);
            }
        }
        // Guards the access to both entries in AddHero; a hero with another count gets no rows at
        // all.
        if (growth.Crit.size() != 2)
            job.Error(job.Source(), 0, Format("{0}: crit must be [chance, boost]", hero));
        else
            tables.AddHero(hero, growth, skills);
    }
    WriteTable(job, "NewRoleLevel", tables.RoleLevels);
    WriteTable(job, "NewRoleStar", tables.RoleStars);
    WriteTable(job, "RoleComposeLevel", tables.Strength);
    WriteTable(job, "NewWeaponLevel", tables.WeaponLevels);
    WriteTable(job, "NewWeaponStar", tables.WeaponStars);
    WriteTable(job, "NewWeaponFeature", tables.Features);
}

}
