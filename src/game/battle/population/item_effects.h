#pragma once
#include <optional>
#include <span>
#include <string_view>

namespace game {

enum class AirDropItemTypeEnum;

// The effect of an item that a hero picks up. It is the same for items from crates and from killed enemies.
struct ItemEffect {
    std::string_view EntityLogic;     // name of the effect in the table of battle items
    AirDropItemTypeEnum AirDropType;  // type in crates; NONE: never in a crate
    void (*Apply)(int validValue);    // validValue: percent to heal or charge, if the effect does that
    std::optional<float> Height = {}; // height to which the item moves, in metres; empty: unchanged
    bool (*IsUsable)() = [] { return true; };

    void Use(int validValue) const;                        // also explains the item to players who are new to it
    static bool IsUseful(AirDropItemTypeEnum airDropType); // false: the item would have no effect now

    static std::span<const ItemEffect> All();
    static const ItemEffect* Find(std::string_view entityLogic);
    static const ItemEffect* Find(AirDropItemTypeEnum airDropType);
};

}
