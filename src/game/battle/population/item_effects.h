#pragma once
#include <optional>
#include <span>
#include <string_view>

namespace game {

enum class AirDropItemTypeEnum;

// What a find does: the same, whether a crate held it or the dead left it.
struct ItemEffect {
    std::string_view EntityLogic;     // its name among the battle items
    AirDropItemTypeEnum AirDropType;  // in crates; NONE: none holds it
    void (*Do)(int validValue);       // percent, where it heals or charges
    std::optional<float> Height = {}; // to which it rises or falls where it lies; none: it stays
    bool (*IsUsable)() = [] { return true; };

    void Use(int validValue) const;                        // the first time a player is told what it is
    static bool IsUseful(AirDropItemTypeEnum airDropType); // false: lost if it came out of a crate now

    static std::span<const ItemEffect> All();
    static const ItemEffect* Of(std::string_view entityLogic);
    static const ItemEffect* Of(AirDropItemTypeEnum airDropType);
};

}
