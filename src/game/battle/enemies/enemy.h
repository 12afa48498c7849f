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

// Behaviour trees that can replace an enemy's default tree. BehaviorType in the monster's row chooses one.
class EnemyBehaviorTreeConfig : public engine::Component {
public:
    std::vector<std::string> ExternalBehaviors; // names of behaviour trees, for example "Trees/zombie"
    void Fields(engine::Archive& a) override { a("ExternalBehaviors", ExternalBehaviors); }
    const std::string* GetExternalBehavior(int index) const; // index is limited to the valid range; null: empty list
};

// State that tree tasks and other code set on an enemy. Reset whenever the enemy is shown.
struct EnemyState {
    bool IsBorn = false, IsHurtting = false, IsOverturn = false;
    bool IsSpecialDead = false; // true: the enemy's class shows its death, so the tree plays no death clip
    bool IsCanUsedSkill = true;
    bool IsCharm = false;
    bool DiedInAir = false;
    engine::Ref<engine::SceneObject> CharmObject; // what attracts the enemy: a corpse, a decoy or a taunting hero
    float InjuryFreeRate = 0;                     // share of damage that the enemy ignores, 0–1
    int DefenseDurability = 0;                    // armour points left, see CheckDefenseDurability
};

// Base of all enemies. Inactive when shown, until EnemyToBeBorn starts its behaviour tree. Reports its death once.
class Enemy : public TargetableObject, public EnemyState {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Enemy;
    static const engine::Name Event_BeingAttack_Name; // tree variable: name of the event that a hit sends

    game::EnemyData& GetEnemyData() const;
    std::optional<game::EnemyType> EnemyKind() const override;
    engine::Tree& BTree() const { return *m_BTree; }
    engine::NavAgent& Agent() const { return *m_Agent; }
    virtual ActorBody& Body() const = 0;
    // ends when the enemy is hidden; paused while its time is stopped
    engine::Scope& PausableScope() { return m_PausableScope; }
    engine::SceneObject* GetRallyPointObject() const;
    std::vector<engine::Ref<engine::SceneObject>> GetPatrolPoints() const;

    int AttackSoundId() const; // sound of each attack; 0: no sound

    virtual void EnemyToBeBorn();        // starts the behaviour tree; call it after the enemy was shown
    void HideSelf(bool isClear = false); // isClear true: does not report a death
    void EnemyDie();                     // sets the enemy's HP to 0
    // Call when the HP are 0. `hit` is the killing hit. A frozen enemy dies just before the ice ends, an enemy with
    // stopped time in its next update. It dies only once.
    void Kill(const Hit& hit);
    void DeathEffect(); // the body sinks into the ground, then disappears

    void EnableBTree(bool isEnable);
    // Enables or disables the navigation agent permanently; EnableCollider does the same for the collider. To disable
    // them for a while, hold StatusEffect::NoAgent or StatusEffect::NoCollider.
    void EnableAgent(bool isEnable);
    void EnableCollider(bool isEnable);
    void EnableObstacle(bool isEnable);
    void SetEnemySeekSpeed(float speed);
    void SetEnemyCanKnockDown(bool isKnockDown);
    virtual void ShowRenderer(bool isActive) {}

    // True while the enemy crosses an off-mesh link, a connection between separate parts of the navigation mesh.
    bool IsOffLink() const;
    // True if the enemy's off-mesh link ends more than 1.3 m below the enemy (isSelf) or below the link's start.
    bool IsDropDownHeight(bool isSelf) const;
    AgentLinkMover& LinkMover() const { return *m_AgentLinkMover; }

    void AddSkill(int skillId);
    int GetOneValidSkill(float distance); // the best skill that is ready for a target at this distance; 0: no skill
    // Starts the skill with this clip and returns the clip's length in seconds. 0: the skill is not ready.
    virtual float UseSkill(int skillId, const std::string& actionName, float crossFadeTime = 0);
    virtual void OnUseSkillEnd() {}
    int CurrentSkillId() const { return m_State.SkillId; }
    bool IsQuickLockTarget();

    // Choice and speed of the enemy's animation clips
    virtual int GetAttackAniType() { return 1; }
    virtual int GetRunAniType() { return 1; }
    virtual int GetWalkAniType() { return 1; }
    virtual int GetDeathAniType() { return 1; }
    virtual int GetBornAniType() { return 1; }
    virtual int GetHurtAniType(const DamageInfo& hit) { return 1; }
    virtual std::string GetAnimationName(AnimName family) { return {}; }
    virtual float AnimationSpeed(const std::string& clip) const;
    virtual void SetPlaySpeed(float speed);

    // Called by the tree tasks that react to hits
    virtual void BackToAttack(float backDis) {}
    virtual void UpToAir(float upDis, float maxHeight) {}
    virtual bool BackToGround() { return true; } // each call lowers the enemy further; true: it is on the ground
    virtual void CharmEnemy(engine::SceneObject* target) {}
    virtual void RidiculeEnemy(engine::SceneObject* target); // target null: ends the taunt
    virtual void FindTarget(engine::SceneObject* target, bool isWander) {}

    virtual void OnHit(const Hit& hit);
    void BeBomb(const Hit& hit); // ignored while the enemy is in the air
    using TargetableObject::ConsumeHP;
    void ConsumeHP(int hp) override;
    void AddBuff(TargetableObject* caster, int buffId, float addTime = 0) override;
    void OnAddBuff(BuffType type, BuffEffectEnum effect) override;
    virtual void SetFightState(FightStateEnum state);
    void SetDefenseDurability(int durability);
    bool CheckDefenseDurability(DamageType type); // false: an armour point absorbs the hit

    // PlaySound and the functions below play sounds or show effects. Animation clips call some by name, see OnCall.
    int PlaySound(int soundId, float probability = 100);
    virtual void PlayEffect_Event(const std::string& clipName);
    virtual void PlayAudio_Event_1(int audioId) { PlaySound(audioId); }
    virtual void PlayAudio_Event_3(int audioId) { PlaySound(audioId); }
    void PlayRoarSound();
    void PlayHitSound();
    void PlayHitBodySound();
    void PlayDeathSound();
    void PlayDropDownSound();
    void DropDownEffect();
    void BoomDeathEffect();
    void MachineGunEffect();
    void Effect_DeathBlood();
    void Effect_BrokenHand();
    void FreezeBodyBrokenEffect();
    void VariantEffect();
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
    void UpdateAgentAndCollider() override;

    void InitTreeVariables();
    virtual void PlayHitEffect(const DamageInfo& hit);
    virtual void PlayHitSound(const DamageInfo& hit) {}
    void SendHitEventToTree(const Hit& hit);
    void NotifityRole(const DamageInfo& hit);
    bool ReduceDamage(DamageInfo& hit); // applies defence and shields; true: critical hit
    void ReportDamage(const DamageInfo& hit) const;

    virtual void ProDead(const Hit& hit);     // kills the enemy immediately
    virtual void OnDead();                    // the steps that all deaths have in common
    virtual void AfterDead(const Hit& hit) {} // shows the death effects of this class; `hit` may be null
    void BoomDead();
    void MachineGunDead();
    void DamageNearbyHeroes(engine::Vec3 centre); // damages all heroes within DamageDistance
    virtual int DeathType() const { return DeathType::LeavesItems; }

    // true: the enemy died while frozen, its body is invisible
    bool IsShattered() const { return m_State.IsInvisible; }

    float downDis = 1, downTime = 3; // how deep a dead body sinks, in metres, and for how many seconds

    // Shows an effect at the enemy's position and returns its id. isTurned: it points backwards.
    int ShowEffect(int effectId, float lifeTime, bool isTurned = false, float scale = 1);

private:
    struct State {
        FightStateEnum FightState = FightStateEnum::SELECTED_AND_HURT;
        StatusHold CannotBeSelected, CannotBeHurt;
        StatusHold FrozenAction, FrozenMove, DizzyMove, StoppedAction, StoppedMove;
        bool IsQuackLockTarget = false, IsFireDieEvent = false, IsClearHide = false;
        bool WantsAgent = false, WantsCollider = false;
        bool IsInvisible = false, HasDurabilityBar = false;
        int AtkCount = 0; // hits that the current armour point has absorbed
        int SkillId = 0;
        float SpeedBeforeStop = 0; // speed of the navigation agent before it was stopped
        engine::Ref<engine::SceneObject> RallyPoint;
        Hit KillingHit;
        engine::Ref<engine::GameTimer> FrozenDeathTimer;
    };
    void DeathResponse();
    void StopWalking();
    void ShowDurability();

    engine::Scope m_PausableScope{m_Scope};
    engine::Tree* m_BTree = nullptr;
    engine::NavAgent* m_Agent = nullptr;
    engine::NavObstacle* m_Obstacle = nullptr;
    engine::Collider* m_Collider = nullptr;
    AgentLinkMover* m_AgentLinkMover = nullptr;
    SkillEffectControl* m_SkillEffectControl = nullptr;
    State m_State;
};

namespace CommonEnemyBehaviourStrategy {
// True if `enemy` may target heroes at any distance: a trigger created it, few are left to kill, or many are active.
bool IsCanQuickLockTarget(const Enemy& enemy);
}

}
