#pragma once

#include <string>

// A weapon changes its appearance at 1, 3 and 5 stars. Each appearance has its own model, object and name.
namespace pack {

inline constexpr int StarsWithNewModels[] = {1, 3, 5};

// Returns the number of a weapon's model: 10010 becomes 100103 at 3 stars.
constexpr int WeaponModelId(int model, int star)
{
    int modelId = model;
    for (const int from : StarsWithNewModels) {
        if (star >= from) modelId = model * 10 + from;
    }
    return modelId;
}

// Returns the name of a weapon without its stars: "Weapon10010" for "Weapon100103".
inline std::string WithoutStars(std::string name)
{
    if (name.size() > std::string_view("Weapon10010").size()) name.pop_back();
    return name;
}

}
