#pragma once
#include "engine/base/fields.h"
#include "engine/base/ordered_map.h"
#include "engine/base/type_names.h"

// The records in tables/growth.json.
namespace pack {

// How far a weapon reaches, in metres. Weapons that hit a rectangle also have a width to each side.
struct WeaponReach {
    float Length = 0, Width = 1;
    void Serialize(engine::Archive& a)
    {
        if (a.IsReading() && !a.IsList()) return a.Serialize(Length);
        engine::Vec2 both{Length, Width};
        a.Serialize(both);
        Length = both.X;
        Width = both.Y;
    }
};

// What improves at three stars. Weapons that do not push enemies must use `range`.
enum class ThirdStar { push, range };
constexpr auto EnumNames(ThirdStar) { return engine::NamesUpTo<ThirdStar::range>(); }

struct WeaponGrowth {
    std::vector<int> Hands; // a weapon model for each hand; the first is also the weapon's id
    int Attack = 0, Hp = 0, Defense = 0, Pierce = 0;
    WeaponReach Range;
    float Push = 0;
    pack::ThirdStar ThirdStar = {};
    void Fields(engine::Archive& a)
    {
        a("hands", Hands)("attack", Attack)("hp", Hp)("defense", Defense)("range", Range)("pierce", Pierce);
        a("push", Push)("thirdStar", ThirdStar);
    }
    int Id() const { return Hands.empty() ? 0 : Hands.front(); }
};

struct HeroGrowth {
    int Attack = 0, Hp = 0, Defense = 0;
    float Interval = 0, Speed = 0;
    std::vector<int> Crit; // chance and additional damage of critical hits, in percent
    WeaponGrowth Weapon;
    void Fields(engine::Archive& a)
    {
        a("attack", Attack)("interval", Interval)("hp", Hp)("defense", Defense);
        a("crit", Crit)("speed", Speed)("weapon", Weapon);
    }
};

constexpr int MaxLevel = 100, MaxStar = 5; // of heroes and weapons

using Growth = engine::OrderedMap<int, HeroGrowth>; // growth of each hero, by hero id

std::vector<int> SkillCost(int level); // returns the cost of reaching this level: [kind, item, count]

}
