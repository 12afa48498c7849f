#pragma once
#include "engine/world/object.h"
#include "game/core/engine_names.h"

#include <memory>
#include <vector>

// Events between heroes, their team, the battle modes and the HUD.
namespace game {

struct VONewRoleInfo;
enum class BattleRoleForwardTipsEnum;

struct BattleRoleCreateRequestEventArgs {
    std::shared_ptr<const VONewRoleInfo> RoleInfo;
    Vec3 BornPos;
    int CreateType = 1, ComposeLevel = 0;
};
struct BattleRoleDeadResponseEventArgs {
    int RoleId = 0, RoleEntityId = 0, ComposeLevel = 0;
    bool DiedInWarningArea = false; // true: hits in red areas took at least half of the hero's maximum HP
};
struct BattleRoleAllDeadResponseEventArgs {};
struct BattleRoleChangeMainRequestEventArgs {
    int RoleId = 0, RoleEntityId = 0;
};
struct BattleRoleChangeMainResponseEventArgs {};
struct BattleRoleReviveRequestEventArgs {
    int RoleId = 0; // ignored: a random dead hero is revived
    Vec3 RevivePosition;
};
struct BattleRoleComposeInfo { // identifies equal heroes for merging
    int RoleId = 0, ComposeLevel = 0;
};
struct BattleRoleComposeRequestEventArgs { // requests that copies of the same hero merge into one stronger hero
    int RoleId = 0, ComposeLevelBefore = 0, ComposeLevelAfter = 0;
    std::vector<BattleRoleComposeInfo> RemovedRoleComposeInfoList; // heroes removed by the merge, recruit included
    Vec3 BornPos;
};
struct BattleRoleStrengthRequestEventArgs {
    int RoleId = 0;
};
struct BattleRoleActivateEventArgs {
    int RoleId = 0;
};
struct BattleRoleStartUseSkill2EventArgs { // a hero starts an ultimate or another active skill
    int RoleEntityId = 0, RoleId = 0, SkillId = 0;
    Ref<engine::SceneObject> Target; // null: the skill has no target
};
struct BattleRoleEndUseSkill2EventArgs {
    int RoleEntityId = 0, RoleId = 0, SkillId = 0;
};

struct UIRoleMoveDirArgs { // shows or hides the direction arrow beside a hero, or sets the arrow's target
    BattleRoleForwardTipsEnum eventType = {};
    Ref<engine::SceneObject> FollowObj, DirObject;
};

}
