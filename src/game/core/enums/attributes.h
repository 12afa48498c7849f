#pragma once

namespace game {

// The attributes of fighters. The numbers are used in tables and saves.
enum class AttributeTypeEnum {
    ATTACK = 1,
    ATTACK_SPEED, // seconds between two attacks: a lower value is faster
    HP,
    DEFENSE,
    SHIELD,
    CRIT_RATE,
    CRIT_BOOST,
    CRIT_RESIST,
    MOVE_SPEED,
    MAX_HP,
    MAX_HP_MULTIPLE = 101,
    ATTACK_SPEED_MULTIPLE,
    ATTACK_MULTIPLE,
    DEFENSE_MULTIPLE,
    MOVE_SPEED_MULTIPLE,
    ADD_DAMAGE_MULTIPLE
};

}
