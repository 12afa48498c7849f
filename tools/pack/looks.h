#pragma once

#include <string>

// A weapon shows its stars: at 1, 3 and 5 it gets new looks, with a model, an object and a name of their own.
namespace pack {

inline constexpr int StarsWithLooks[] = {1, 3, 5};

// 10010 is 100103 from star 3 on.
constexpr int WeaponLook(int model, int star)
{
    int look = model;
    for (const int from : StarsWithLooks) {
        if (star >= from) look = model * 10 + from;
    }
    return look;
}

// "Weapon10010" of "Weapon100103".
inline std::string FirstLook(std::string name)
{
    if (name.size() > std::string_view("Weapon10010").size()) name.pop_back();
    return name;
}

}
