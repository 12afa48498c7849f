#pragma once
#include "game/battle/actors/targetable_object.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/queries.h"
#include "game/core/engine_names.h"
#include "game/core/enums/battles.h"
#include "game/core/enums/states.h"

// Events that the battle's forms show as bars, numbers and banners. Fighters send them.
namespace game {

// Shows or hides the HP bar above a fighter. The bar is visible only while the fighter is active and alive.
struct HeadBarRequestEventArgs {
    Ref<TargetableObject> Owner;
    float Height = 2;
    bool IsShown = true;
};

struct BuildingBarEventArgs { // HP bar of an object that can be destroyed; sent after each hit
    Ref<const engine::SceneObject> Owner;
    float Height = 3, Hp = 0, MaxHp = 0;
    bool IsShown = true;
};

struct FlyTextEventArgs { // a number above a fighter; above 0: healing, below 0: damage
    Ref<TargetableObject> Owner;
    int Number = 0;
    bool IsCrit = false;
    bool IsInvincible = false; // true: shows "Miss" instead of the number
};

struct DurabilityEventArgs { // armour points above an enemy; 0: hides them
    Ref<TargetableObject> Owner;
    int Number = 0;
    float Height = 2.5f;
};

struct BattleBossHpUptadeEventArgs {
    int BossId = 0; // the boss's monster id
    int Hp = 0, MaxHp = 0;
    bool IsAddHp = false;
};

struct UIShowBossWarningFormEventArgs {
    int Type = 0; // see BossWarning
    int MonsterId = 0;
};

inline void OpenBossWarningForm(int type, int monsterId) // does nothing in story and tower battles
{
    const BattleModeEnum mode = CurrentBattleMode();
    if (mode != BattleModeEnum::STORY && mode != BattleModeEnum::ROADOFTRIAL)
        Fire(UIShowBossWarningFormEventArgs{type, monsterId});
}

struct BattleShowGuidePointEventArgs { // positions of all targets of one kind; the battle form shows markers for them
    GuideTypeEnum GuideType = GuideTypeEnum::LittleMonster;
    GuidePoints ShowPointDict;
};

struct CameraFollowBossEventArgs { // sent when a boss's death ends the battle
    Ref<engine::SceneObject> Boss;
};

struct BattleReportRecordDamageRequestEvent { // a hit of a hero's skill, for its damage report
    int SkillId = 0, EnemyEntityId = 0, Damage = 0;
};

struct BattleReportStartRecordRequestEvent { // sent when a hero's skill begins
    int SkillId = 0;
};
struct BattleReportEndRecordRequestEvent {
    int SkillId = 0;
};
struct ShowReportDamage { // total damage of one cast of an ultimate skill
    int RoleId = 0;
    int64_t TotalDamage = 0;
};

struct BattleUIRolePoisoningUpdateRequestEventArgs {
    int ChangeNumber = 0; // +1: a hero was poisoned, -1: a poison ended
};
struct BattleUIRolePoisoningResponseEventArgs {
    bool IsActive = false; // true: at least one hero is poisoned
};

struct BattleComposeSignEventArgs { // sent when a recruit begins to wait for a hero
    Ref<SceneEntity> Friend;
};

struct BattleGearSignEventArgs { // shows how to collect gears when the first one appears
    Ref<SceneEntity> Gear;
};

struct BattleFormBossPopupBubbleArgs { // shows a speech bubble above a boss
    std::string BossText;
    Ref<engine::SceneObject> BossTransform;
};

}
