#pragma once
#include "engine/trees/tree.h"
#include "engine/world/navigation.h"
#include "game/battle/actors/targetable_object.h"
#include "game/battle/enemies/enemy_data.h"
#include "game/core/entity_kinds.h"

namespace game {

class ActorBody;
class AgentLinkMover;
class SkillEffectControl;

enum class AnimName { Show, Up, KO, Idle, Walk, Run, Atk, Hit, Die, Drop, DropUp, Jump, Paoku, Skill, Down };
constexpr auto EnumNames(AnimName) { return engine::NamesUpTo<AnimName::Down>(); }

// On an enemy's object: the trees that a monster's BehaviorType puts in the place of its own.
class EnemyBehaviorTreeConfig : public engine::Component {
public:
    std::vector<std::string> ExternalBehaviors; // "Trees/zombie"
    void Fields(engine::Archive& a) override { a("ExternalBehaviors", ExternalBehaviors); }
    const std::string* GetExternalBehavior(int index) const; // the nearest one there is; none in an empty list
};

// What the tree's tasks and others mark on an enemy. Every showing begins with these.
struct EnemyLife {
    bool IsBorn = false, IsHurtting = false, IsOverturn = false;
    bool IsSpecialDead = false; // its death is a show of its own: the tree plays none
    bool IsCanUsedSkill = true;
    bool IsCharm = false;
    bool DiedInAir = false;
    engine::Ref<engine::SceneObject> CharmObject; // a corpse, a decoy, a taunting hero
    float InjuryFreeRate = 0;                     // share of each loss of HP that it is spared
    int DefenseDurability = 0;                    // pips left
};

// Everybody on the other side: shown asleep, woken by EnemyToBeBorn, driven by its tree, told dead once.
class Enemy : public TargetableObject, public EnemyLife {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Enemy;
    static const engine::Name Event_BeingAttack_Name; // the variable that holds the name of the tree's hit event

    game::EnemyData& GetEnemyData() const;
    std::optional<game::EnemyType> EnemyKind() const override;
    engine::Tree& BTree() const { return *m_BTree; }
    engine::NavAgent& Agent() const { return *m_Agent; }
    virtual ActorBody& Body() const = 0;
    engine::Scope& Clock() { return m_Clock; } // from show to hide; held while time is stopped for this enemy
    engine::SceneObject* GetRallyPointObject() const;
    std::vector<engine::Ref<engine::SceneObject>> GetPatrolPoints() const;

    int AttackSoundId() const; // of its kind

    virtual void EnemyToBeBorn();        // its manager wakes it
    void HideSelf(bool isClear = false); // cleared: no death is told
    void EnemyDie();                     // empties its HP
    // Call when its HP are empty. Ice delays the death, stopped time until the next update; it dies once, as this hit
    // says.
    void Kill(const Hit& hit);
    void DeathEffect(); // the body sinks and goes

    void EnableBTree(bool isEnable);
    void EnableAgent(bool isEnable);    // whether it is to have one; whoever only borrows it holds NoAgent,
    void EnableCollider(bool isEnable); // NoCollider
    void EnableObstacle(bool isEnable);
    void SetEnemySeekSpeed(float speed);
    void SetEnemyCanKnockDown(bool isKnockDown);
    virtual void ShowRenderer(bool isActive) {}

    // Links of the walkable mesh
    bool IsOffLink() const;
    bool IsDropDownHeight(bool isSelf) const; // from itself, or from the link's start, more than 1.3 down to its end
    AgentLinkMover& LinkMover() const { return *m_AgentLinkMover; }

    // Skills
    void AddSkill(int skillId);
    int GetOneValidSkill(float distance); // the best that is ready for a target so far away; 0: none
    virtual float UseSkill(int skillId, const std::string& actionName, float crossFadeTime = 0); // its seconds
    virtual void OnUseSkillEnd() {}
    int CurrentSkillId() const { return m_Now.SkillId; }
    bool IsQuickLockTarget();

    // Clips
    virtual int GetAttackAniType() { return 1; }
    virtual int GetRunAniType() { return 1; }
    virtual int GetWalkAniType() { return 1; }
    virtual int GetDeathAniType() { return 1; }
    virtual int GetBornAniType() { return 1; }
    virtual int GetHurtAniType(const DamageInfo& hit) { return 1; }
    virtual std::string GetAnimationName(AnimName family) { return {}; }
    virtual float AnimationSpeed(const std::string& clip) const;
    virtual void SetPlaySpeed(float speed);

    // Pushed by the tree's reactions
    virtual void BackToAttack(float backDis) {}
    virtual void UpToAir(float upDis, float maxHeight) {}
    virtual bool BackToGround() { return true; } // a step down; true: it stands
    virtual void CharmEnemy(engine::SceneObject* target) {}
    virtual void RidiculeEnemy(engine::SceneObject* target); // none ends it
    virtual void FindTarget(engine::SceneObject* target, bool isWander) {}

    // Hits
    virtual void OnHit(const Hit& hit);
    void BeBomb(const Hit& hit); // not in the air
    using TargetableObject::ConsumeHP;
    void ConsumeHP(int hp) override;
    void AddBuff(TargetableObject* caster, int buffId, float addTime = 0) override;
    void OnAddBuff(BuffType type, BuffEffectEnum effect) override;
    virtual void SetFightState(FightStateEnum state);
    FightStateEnum FightState() const { return m_Now.FightState; }
    void SetDefenseDurability(int durability);
    bool CheckDefenseDurability(DamageType type); // whether the hit may take HP

    // Sounds and effects; those of clip events come by their names
    int PlaySound(int soundId, float probability = 100);
    virtual void PlayEffect_Event(const std::string& clipName);
    virtual void PlayAudio_Event_1(int audioId) { PlaySound(audioId); }
    virtual void PlayAudio_Event_3(int audioId) { PlaySound(audioId); }
    void PlayRoarSound(), PlayHitSound(), PlayHitBodySound(), PlayDeathSound(), PlayDropDownSound();
    void DropDownEffect(), BoomDeathEffect(), MachineGunEffect(), Effect_DeathBlood(), Effect_BrokenHand();
    void FreezeBodyBrokenEffect(), VariantEffect();
    bool OnCall(engine::Name operation, const engine::CallValues& values) override;

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;

    void StopAction() override;
    void ResumeAction() override;
    void StopMove() override;
    void ResumeMove() override;
    void StopTime(bool isStopTime) override;
    void Frozen(bool isFreeze) override;
    void Dizziness(bool isDizziness) override;
    void UpdateBody() override;

    void InitTreeVariables();
    virtual void PlayHitEffect(const DamageInfo& hit);
    virtual void PlayHitSound(const DamageInfo& hit) {}
    void SendHitEventToTree(const Hit& hit);
    void NotifityRole(const DamageInfo& hit);
    bool Weaken(DamageInfo& hit); // by defence and shields; whether it was critical
    void Report(const DamageInfo& hit) const;

    virtual void ProDead(const Hit& hit);     // dies now
    virtual void OnDead();                    // what all deaths have in common
    virtual void AfterDead(const Hit& hit) {} // what this one looks like; the hit may be none
    void BoomDead(), MachineGunDead();
    void Burst(engine::Vec3 centre);            // hits all heroes in reach of its blows
    virtual int DeathType() const { return DeathType::LeavesItems; }

    bool IsShattered() const { return m_Now.IsInvisible; } // died in ice: no body is left

    float downDis = 1, downTime = 3; // how far and how long a body sinks

    int ShowEffect(int effectId, float lifeTime, bool isTurned = false, float scale = 1); // where it stands

private:
    struct Life {
        FightStateEnum FightState = FightStateEnum::SELECTED_AND_HURT;
        HeldState CannotBeSelected, CannotBeHurt;
        HeldState FrozenAction, FrozenMove, DizzyMove, StoppedAction, StoppedMove;
        bool IsQuackLockTarget = false, IsFireDieEvent = false, IsClearHide = false;
        bool WantsAgent = false, WantsCollider = false;
        bool IsInvisible = false, HasDurabilityBar = false;
        int AtkCount = 0; // hits towards the next pip
        int SkillId = 0;
        float HeldSpeed = 0; // of its agent, while it must not walk
        engine::Ref<engine::SceneObject> RallyPoint;
        Hit KillingHit;
        engine::Ref<engine::GameTimer> FreezeDeath;
    };
    void DeathResponse();
    void StandStill();
    void ShowDurability();

    engine::Scope m_Clock{m_Scope};
    engine::Tree* m_BTree = nullptr;
    engine::NavAgent* m_Agent = nullptr;
    engine::NavObstacle* m_Obstacle = nullptr;
    engine::Collider* m_Collider = nullptr;
    AgentLinkMover* m_AgentLinkMover = nullptr;
    SkillEffectControl* m_SkillEffectControl = nullptr;
    Life m_Now;
};

// Lets an enemy lock a hero at once: in small rests and large crowds.
namespace CommonEnemyBehaviourStrategy {
bool IsCanQuickLockTarget(const Enemy& enemy);
}

}
