#pragma once
#include "game/data/cell_readers.h"
#include "game/save/response_event.h"
#include "game/save/reward_data.h"
#include "game/save/views/attribute_view.h"

#include <memory>
#include <vector>

// Events of heroes. Upgrade events contain copies of the hero's values, because the hero may have changed again when
// a handler runs.
namespace game {

struct VONewRoleInfo;

// State of a hero and its weapon when the event was fired.
struct RoleLevels {
    int RoleLevel = 0, RoleStar = 0, RoleStarPhase = 0;
    int WeaponLevel = 0, WeaponStar = 0, WeaponStarPhase = 0;
    int MaxSkill = 0; // highest level among the hero's skills
};

struct DBRoleUnlockEvent : DBResponseEvent {
    int RoleId = 0;
};
struct DBRoleGrowthEvent : DBResponseEvent {
    int RoleId = 0;
    RoleLevels Role;
    std::shared_ptr<const VONewRoleInfo> NewPrevRoleInfo; // hero before the upgrade; null: hero not owned
};
struct DBRoleLevelUpEvent : DBRoleGrowthEvent {};
struct DBRoleBreakThroughEvent : DBRoleGrowthEvent {
    int SkillId = 0; // 0: no skill affected
    enum { RaisesSkill, UnlocksSkill };
    int SkillHandleType = RaisesSkill;
};
struct DBRoleStarUpEvent : DBRoleGrowthEvent {
    bool IsUp = false; // true: the upgrade completed a star, not only a phase of it
    VOAttributeInfo PrevAttrInfo;
};
struct DBRoleWeaponLevelUpEvent : DBRoleGrowthEvent {
    int Type = 0; // values: see LevelWay
};
struct DBRoleWeaponStarUpEvent : DBRoleGrowthEvent {};

struct DBRoleSkillUnlockEvent : DBResponseEvent {
    int RoleId = 0, SkillId = 0;
    bool IsMax = false; // not a maximum: true if this is the first skill that the hero unlocked
};
struct DBRoleSkillLevelUpEvent : DBResponseEvent {
    int RoleId = 0, SkillId = 0;
    int MaxSkill = 0; // highest level among the hero's skills
};
struct DBRoleSkillLevelReSetEvent : DBRoleSkillLevelUpEvent {};
struct DBReceiveBreakthroughRewardEvent : DBResponseEvent {
    int RoleId = 0, Index = 0;
    CommonGetRewardFormData Data; // the granted rewards
};
enum class ChipNotifyEnum { NONE, BUY, EQUIPMENT, UNINSTALL };
struct DBSkillChipRelatedEvent : DBResponseEvent {
    ChipNotifyEnum notifyEnum = ChipNotifyEnum::NONE;
    int RoleId = 0;
    int UnlockCount = 0; // number of the hero's chips; only set after a chip was bought
};

struct DBRoleAddTeamEvent : DBResponseEvent {
    int RoleId = 0, TeamIndex = 0;
};
struct DBRoleRemoveTeamEvent : DBResponseEvent {
    int RoleId = 0;
};

// An upgrade of a hero, weapon or skill, reported for statistics.
struct CultivateReport {
    enum Target { Role = 1, Weapon, Skill };
    enum Property { Level = 1, Star };
    Target Type = Role;
    Property PropertyType = Level;
    std::vector<Reward> Costs;
    int RoleId = 0, UpgradedId = 0;   // ids of the hero, and of the upgraded hero, weapon or skill
    int NewValue = 0, StarPhase = -1; // new level or star; phase of the star, −1 for levels
};

}
