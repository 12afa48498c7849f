#pragma once
#include "game/battle/actors/targetable_object.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/questions.h"
#include "game/core/engine_names.h"
#include "game/core/enums/battles.h"
#include "game/core/enums/states.h"

// What a fight has to show. Fighters fire these and know nothing of bars, numbers and banners.
namespace game {

// A bar over a fighter's head. It follows the fighter's HP and is seen while the fighter is active and alive.
struct HeadBarRequestEventArgs {
    Ref<TargetableObject> Owner;
    float Height = 2;
    bool IsShown = true;
};

struct BuildingBarEventArgs { // over a thing that can break: asked for anew with each hit
    Ref<const engine::SceneObject> Owner;
    float Height = 3, Hp = 0, MaxHp = 0;
    bool IsShown = true;
};

struct FlyTextEventArgs { // a number over its head: healed above 0, lost below
    Ref<TargetableObject> Owner;
    int Number = 0;
    bool IsCrit = false;
    bool IsInvincible = false; // "Miss", whatever the number
};

struct DurabilityEventArgs { // the pips of an enemy's defence; 0 hides them
    Ref<TargetableObject> Owner;
    int Number = 0;
    float Height = 2.5f;
};

struct BattleBossHpUptadeEventArgs {
    int BossId = 0; // the monster's
    int Hp = 0, MaxHp = 0;
    bool IsAddHp = false;
};

struct UIShowBossWarningFormEventArgs {
    int Type = 0; // see BossWarning
    int MonsterId = 0;
};

inline void OpenBossWarningForm(int type, int monsterId) // story and tower do without
{
    const BattleModeEnum mode = CurrentBattleMode();
    if (mode != BattleModeEnum::STORY && mode != BattleModeEnum::ROADOFTRIAL)
        Fire(UIShowBossWarningFormEventArgs{type, monsterId});
}

struct BattleShowGuidePointEventArgs { // where all of a kind are, for those that are out of sight
    GuideTypeEnum GuideType = GuideTypeEnum::LittleMonster;
    GuidePoints ShowPointDict;
};

struct CameraFollowBossEventArgs { // its death ended the battle
    Ref<engine::SceneObject> Boss;
};

struct BattleReportRecordDamageRequestEvent { // a hit of a hero's skill, for its report
    int SkillId = 0, EnemyEntityId = 0, Damage = 0;
};

struct BattleReportStartRecordRequestEvent { // a hero's skill begins
    int SkillId = 0;
};
struct BattleReportEndRecordRequestEvent {
    int SkillId = 0;
};
struct ShowReportDamage { // what one cast did
    int RoleId = 0;
    int64_t TotalDamage = 0;
};

struct BattleUIRolePoisoningUpdateRequestEventArgs {
    int ChangeNumber = 0; // a hero got a poison, or lost one: +1, -1
};
struct BattleUIRolePoisoningResponseEventArgs {
    bool IsActive = false; // any hero has one
};

struct BattleComposeSignEventArgs { // a recruit waits for a hero
    Ref<SceneEntity> Friend;
};

struct BattleGearSignEventArgs { // the first gear; players do not know yet how to get it loose
    Ref<SceneEntity> Gear;
};

struct BattleFormBossPopupBubbleArgs { // a boss says something
    std::string BossText;
    Ref<engine::SceneObject> BossTransform;
};

}
