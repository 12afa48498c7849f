/*
 * Maps the exact name of an enemy class to the child objects that its model must contain; a class
 * that is not listed gets an empty span.
 */
#include "game/battle/enemies/model_requirements.h"

namespace game {

std::span<const char* const> ModelPartsOf(const std::string& className)
{
    // The arrays are static because a span does not own its elements: the result must stay valid
    // after the return.
    static constexpr const char* door[] = {"ShieldObj", "Elite_Bigman_CarDoor_01", "Elite_Bigman_CarDoor_02"};
    static constexpr const char* hands[] = {"Bip001 R Finger1", "Bip001 L Finger1"};
    static constexpr const char* threads[] = {"Thread1", "Thread2"};
    static constexpr const char* shield[] = {"ShieldCollider"};
    static constexpr const char* fires[] = {"Boss_41010_Skill_2_2", "Boss_41010_Skill_2_2_Fire"};
    if (className == "Elite_BigMan") return door;
    if (className == "Elite_Priestess") return hands;
    if (className == "Elite_Witcher") return threads;
    if (className == "Special_Shields") return shield;
    if (className == "Boss_EleSawMan") return fires;
    return {};
}

}
