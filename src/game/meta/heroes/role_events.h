#pragma once
#include "game/data/cell_readers.h"
#include "game/save/response_event.h"
#include "game/save/reward_data.h"
#include "game/save/views/attribute_view.h"

#include <memory>
#include <vector>

// What happens to heroes, for whoever shows or counts it. The state before a step comes with its event, for by the
// time it is heard the hero may be further.
namespace game {

struct VONewRoleInfo;

struct RoleReached { // where a hero and his weapon stood when the event was fired
    int RoleLevel = 0, RoleStar = 0, RoleStarPhase = 0;
    int WeaponLevel = 0, WeaponStar = 0, WeaponStarPhase = 0;
    int MaxSkill = 0; // his highest skill level
};

struct DBRoleUnlockEvent : DBResponseEvent {
    int RoleId = 0;
};
struct DBRoleGrowthEvent : DBResponseEvent {
    int RoleId = 0;
    RoleReached Role;
    std::shared_ptr<const VONewRoleInfo> NewPrevRoleInfo; // before it, his weapon too; none: no such hero
};
struct DBRoleLevelUpEvent : DBRoleGrowthEvent {};
struct DBRoleBreakThroughEvent : DBRoleGrowthEvent {
    int SkillId = 0; // 0: it concerns no skill
    enum { RaisesSkill, OpensSkill };
    int SkillHandleType = RaisesSkill;
};
struct DBRoleStarUpEvent : DBRoleGrowthEvent {
    bool IsUp = false; // a whole star
    VOAttributeInfo PrevAttrInfo;
};
struct DBRoleWeaponLevelUpEvent : DBRoleGrowthEvent {
    int Type = 0; // see LevelWay
};
struct DBRoleWeaponStarUpEvent : DBRoleGrowthEvent {};

struct DBRoleSkillUnlockEvent : DBResponseEvent {
    int RoleId = 0, SkillId = 0;
    bool IsMax = false; // his first
};
struct DBRoleSkillLevelUpEvent : DBResponseEvent {
    int RoleId = 0, SkillId = 0;
    int MaxSkill = 0; // his highest skill level now
};
struct DBRoleSkillLevelReSetEvent : DBRoleSkillLevelUpEvent {};
struct DBReceiveBreakthroughRewardEvent : DBResponseEvent {
    int RoleId = 0, Index = 0;
    CommonGetRewardFormData Data; // what was taken
};
enum class ChipNotifyEnum { NONE, BUY, EQUIPMENT, UNINSTALL };
struct DBSkillChipRelatedEvent : DBResponseEvent {
    ChipNotifyEnum notifyEnum = ChipNotifyEnum::NONE;
    int RoleId = 0;
    int UnlockCount = 0; // of a purchase: how many he has now
};

struct DBRoleAddTeamEvent : DBResponseEvent {
    int RoleId = 0, TeamIndex = 0;
};
struct DBRoleRemoveTeamEvent : DBResponseEvent {
    int RoleId = 0;
};

struct CultivateReport { // a step of growth, for whoever counts what players do
    enum What { Role = 1, Weapon, Skill };
    enum Property { Level = 1, Star };
    What Type = Role;
    Property PropertyType = Level;
    std::vector<Reward> Costs;
    int RoleId = 0, DesId = 0;   // the hero; what grew: he, his weapon or a skill
    int Reached = 0, Stage = -1; // the level or star, and the phase of the star
};

}
