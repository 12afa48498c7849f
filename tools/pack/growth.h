#pragma once
#include "engine/base/fields.h"
#include "engine/base/ordered_map.h"

// Lines of tables/growth.json.
namespace pack {

struct WeaponGrowth {
    int Id = 0, Attack = 0, Hp = 0, Defense = 0, Pierce = 0;
    float Range = 0, Push = 0;
    void Fields(engine::Archive& a)
    {
        a("id", Id)("attack", Attack)("hp", Hp)("defense", Defense)("range", Range)("pierce", Pierce)("push", Push);
    }
};

struct HeroGrowth {
    int Attack = 0, Hp = 0, Defense = 0;
    float Interval = 0, Speed = 0;
    std::vector<int> Crit; // chance and boost, percent
    WeaponGrowth Weapon;
    void Fields(engine::Archive& a)
    {
        a("attack", Attack)("interval", Interval)("hp", Hp)("defense", Defense);
        a("crit", Crit)("speed", Speed)("weapon", Weapon);
    }
};

using Growth = engine::OrderedMap<int, HeroGrowth>; // by hero

}
