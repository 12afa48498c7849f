#pragma once
#include "game/battle/actors/role_chips.h"
#include "game/battle/actors/targetable_object.h"
#include "game/battle/combat/skill_manager.h"
#include "game/core/engine_names.h"

#include <memory>

namespace game {

struct VONewRoleInfo;

// Skills and chips that a merged hero takes over from an earlier hero. They are copies, so they remain usable after
// the earlier hero is removed.
struct RoleComposeSkillData {
    SkillManager roleComposeSkillManager;
    RoleSkillChipManager roleSkillChipManager;
};

struct BattleRoleMemento { // a hero's state, kept between two parts of a battle
    int RoleId = 0, CurHp = 0, MaxHp = 0, AttrStrengthLv = 0;
};

class RoleData : public TargetableObjectData {
public:
    explicit RoleData(std::shared_ptr<const VONewRoleInfo> roleInfo);
    // Restores the hero's state from the previous part of the battle.
    RoleData(std::shared_ptr<const VONewRoleInfo> roleInfo, const BattleRoleMemento& roleMemento);

    int RoleIndexInTeam = 0; // 0: the leader
    int RoleAttrStrengthLevel = 0, ComposeLevel = 0;
    int LostHp = 0;     // HP that the hero lost in the previous part of the battle
    int TeamMoves = 0;  // how often the team had been moved to another position before this hero began to load
    int CreateType = 0; // how the hero enters the battle, see RoleCreateType
    std::shared_ptr<const RoleComposeSkillData> ComposeSkillData; // only set for merged heroes
    const std::shared_ptr<const VONewRoleInfo> VORoleInfo;

    float GetWeaponRange() const;
};

}
