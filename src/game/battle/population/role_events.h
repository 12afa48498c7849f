#pragma once
#include "engine/world/object.h"
#include "game/core/engine_names.h"

#include <memory>
#include <vector>

// Between heroes, their team, the modes and the HUD.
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
    bool IsByDanger = false; // red ground took at least half of its health
};
struct BattleRoleAllDeadResponseEventArgs {};
struct BattleRoleChangeMainRequestEventArgs {
    int RoleId = 0, RoleEntityId = 0;
};
struct BattleRoleChangeMainResponseEventArgs {};
struct BattleRoleReviveRequestEventArgs {
    int RoleId = 0; // not asked for: any of the fallen comes
    Vec3 RevivePosition;
};
struct BattleRoleComposeInfo { // a hero as merges know him
    int RoleId = 0, ComposeLevel = 0;
};
struct BattleRoleComposeRequestEventArgs { // several of one hero become one
    int RoleId = 0, ComposeLevelBefore = 0, ComposeLevelAfter = 0;
    std::vector<BattleRoleComposeInfo> RemovedRoleComposeInfoList; // the recruit too
    Vec3 BornPos;
};
struct BattleRoleStrengthRequestEventArgs {
    int RoleId = 0;
};
struct BattleRoleActivateEventArgs {
    int RoleId = 0;
};
struct BattleRoleStartUseSkill2EventArgs { // an ultimate begins
    int RoleEntityId = 0, RoleId = 0, SkillId = 0;
    Ref<engine::SceneObject> Target; // may be none
};
struct BattleRoleEndUseSkill2EventArgs {
    int RoleEntityId = 0, RoleId = 0, SkillId = 0;
};

struct UIRoleMoveDirArgs { // where to go: the guide's point is set, shown beside a hero, or hidden
    BattleRoleForwardTipsEnum eventType = {};
    Ref<engine::SceneObject> FollowObj, DirObject;
};

}
