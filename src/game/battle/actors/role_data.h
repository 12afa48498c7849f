#pragma once
#include "game/battle/actors/role_chips.h"
#include "game/battle/actors/targetable_object.h"
#include "game/battle/combat/skill_slots.h"
#include "game/core/engine_names.h"

#include <memory>

namespace game {

struct VONewRoleInfo;

// What heroes that merge hand on. The new one takes a copy, so its death leaves the others' skills alone.
struct RoleComposeSkillData {
    SkillManager roleComposeSkillManager;
    RoleSkillChipManager roleSkillChipManager;
};

struct BattleRoleMemento { // what a hero takes from one part of a battle into the next
    int RoleId = 0, CurHp = 0, MaxHp = 0, AttrStrengthLv = 0;
};

class RoleData : public TargetableObjectData {
public:
    explicit RoleData(std::shared_ptr<const VONewRoleInfo> roleInfo);
    RoleData(std::shared_ptr<const VONewRoleInfo> roleInfo, const BattleRoleMemento& roleMemento); // as he was

    int RoleIndexInTeam = 0; // 0 leads
    int RoleAttrStrengthLevel = 0, ComposeLevel = 0;
    int LostHp = 0;                                               // in the part before; it begins with as much lost
    int TeamMoves = 0;                                            // of his team, when he set out for it
    int CreateType = 0;                                           // how it comes, see RoleCreateType
    std::shared_ptr<const RoleComposeSkillData> ComposeSkillData; // of a merged hero
    const std::shared_ptr<const VONewRoleInfo> VORoleInfo;

    float GetWeaponRange() const;
};

}
