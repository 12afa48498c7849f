#pragma once
#include "engine/trees/tree.h"
#include "game/battle/actors/role_anim_controller.h"
#include "game/battle/actors/role_bonuses.h"
#include "game/battle/actors/role_data.h"
#include "game/battle/actors/role_motion_controller.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

namespace engine {
class NavAgent;
class SkinnedRenderer;
}

namespace game {

struct DRNewRoleSkill;
class WeaponBase;
enum class AttackOf;

// On a hero's object: the trees that it has as the leader and behind one.
class RoleBehaviorTreeConfig : public engine::Component {
public:
    std::string RoleMainBTree, RoleFollowBTree; // "Trees/1001-lead"
    void Fields(engine::Archive& a) override;
};

struct RoleHand { // or another place on his body where a weapon lies
    std::string Mount = "WeaponR";
    int Weapon = 0; // which of his weapon's models and classes
    void Fields(engine::Archive& a);
};

// On a hero's object: in what he differs from the others before he has a line of code of his own.
class RoleTraits : public engine::Component {
public:
    std::vector<RoleHand> Hands{RoleHand()}; // the first has his main weapon, the next the secondary one
    float BarHeight = 2;                     // of his health, above his feet
    float AimTime = 0.2f;                    // seconds from the decision to shoot to the first shot
    float RotateSpeed = 10;                  // parts of the way in a second
    float SightBeyondRange = 3;              // metres that he sees farther than he shoots
    void Fields(engine::Archive& a) override;
};

// What the trees, the team and skills mark on a hero. Every showing begins with these.
struct RoleLife {
    bool IsMainRole = false;
    bool IsInputMove = false; // the player steers it
    int MoveType = 1;         // see MoveType
    float m_attack_time = 0;  // seconds until it may shoot
};

// A hero: driven by its tree, moved by its motion controller, armed with its weapon.
class RoleBase : public TargetableObject, public RoleLife {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Role;

    game::RoleData& GetRoleData() const { return static_cast<game::RoleData&>(GetObjectData()); }
    const VONewRoleInfo& VORoleInfo() const { return *GetRoleData().VORoleInfo; }
    const DRNewRoleSkill& SkillRow(int skillId) const;   // at its level; a skill that is not its own is an error
    int SkillDamage(int skillId, AttackOf attack) const; // its share of that, with his chips for it
    int Attack(AttackOf attack) const;
    void RememberAttack() { m_Now.Attack = GetRoleData().Attack(); } // he comes
    bool IsHero() const override { return true; }
    engine::NavAgent& NavMeshAgent() const { return *m_NavMeshAgent; }
    RoleAnimController& AnimController() { return m_AnimController; }
    RoleMotionController& MotionController() { return m_MotionController; }
    RoleBonuses& Bonuses() { return m_Bonuses; }
    const RoleBonuses& Bonuses() const { return m_Bonuses; }
    const RoleTraits& Traits() const { return *m_Traits; }
    engine::SceneObject& GetRoleAngleGameObj() const { return *m_Model; } // it turns, the root does not
    WeaponBase* MainWeapon() const { return m_Weapon_Main.Get(); }
    WeaponBase* SecondaryWeapon() const { return m_Weapon_Secondary.Get(); }

    // For its team
    void SetMainRoleOrFollow(bool isMainRole, bool isFirst);
    void SetActivate(bool isActive);
    void EnableNavMeshAgent(bool isEnable);
    void ShowHp(bool isShow);
    void StandInDanger();              // red ground covers its place now
    void RoleStrength();               // a level more
    void SetComposeLevel(int level);   // he has merged where he stands
    Vec3 GetRoleResetPosition() const; // its place in the formation; the leader's when there is no way to it
    void ShowSelection(bool isShow, bool isFirst); // the ring of who leads
    void ShowFriendRing(bool isShown);             // the blue one that all heroes have
    Vec3 SelectionForward() const;                 // where the ring under it points: the way it was last steered

    // Moving and shooting
    bool IsMoving() const { return m_IsMoving; }
    void SetIsMoving(bool isMoving);
    bool IsUsingSkill() const { return Is(Held::UsingSkill); }
    bool IsLockingTarget() const { return Is(Held::LockingTarget); }
    bool IsAttacking() const { return m_IsAttacking; }
    void SetAttackState(bool isAttacking); // it takes aim first
    void PlayIdle();
    void PlayIdleAttack();
    std::shared_ptr<DamageInfo> MakeShot(int damage);   // what all shots of its weapon have
    bool CanFire(const TargetableObject& target) const; // nothing keeps him from it, and nothing is in the way
    // Shoots at the target. False: cannot shoot now. The base only checks this and turns the hero to the target.
    virtual bool Fire(TargetableObject& target);
    // For weapons that shoot at several targets. No hero has one, so this only returns whether the hero could shoot.
    virtual bool Fire(const std::vector<Ref<engine::SceneObject>>& targetList);
    // Attacks without a target, as Lycuris does with his bombs. False: no attack.
    virtual bool Fire() { return false; }
    virtual float UseSkill(int skillId, const std::string& actionName); // seconds of the clip, 0 when it is not ready
    bool CheckSkillCastDistance(int skillId) const;
    void TowardsTarget(Vec3 point, int type = 0) { m_MotionController.TowardsTarget(point, type); }
    void TowardsTargetDirectly(Vec3 point) { m_MotionController.TowardsTargetDirectly(point); }
    void TowardsInput();
    void MoveToDestination(Vec3 destination, float moveSpeed); // out of the scene; it fights no more

    void AddHPPercent(float addHpPercent);
    void ApplyDamage(const Hit& hit) override;
    void ReduceHP(const Hit& hit) { DoHit(hit); } // as it is
    void RecoverRememberHp(int curHp, int maxHp); // as hurt as it was then
    using TargetableObject::AddHP;
    void AddHP(int hp) override;
    void AddShield(const ShieldData& shield) override;
    void OnAddBuff(BuffType type, BuffEffectEnum effect) override;
    void OnRemoveBuff(BuffType type, BuffEffectEnum effect) override;
    void OnBuffAttrChange(AttributeTypeEnum type, float value) override;

    int AddGameEffect(int effectId, float lifeTime); // attached; without end: until its death. The effect's entity id
    bool OnCall(engine::Name operation, const engine::CallValues& values) override; // marks in its clips

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;
    void OnAttached(engine::Entity& child) override;
    void OnPhysics(float elapsed) override;
    virtual void ComposeShow(); // comes out of heroes that merged
    virtual void DoHit(const Hit& hit);
    virtual void StopAttack();
    void SetReach(float range);         // he shoots so far, and sees farther
    virtual void OnMoveStateChange() {} // said anew, whatever it was
    virtual void OnAttackStateChange() {}

    void StopAction() override { UpdateHeld(); }
    void ResumeAction() override { UpdateHeld(); }
    void StopMove() override { SetIsMoving(false); }
    void StopTime(bool) override { UpdateHeld(); }
    void Frozen(bool) override { UpdateHeld(); }
    void Dizziness(bool) override { UpdateHeld(); }
    void SymbolTarget(bool isSymbol) override;

    // Heroes who stand in for others: with a share (percent) of each hit, or with the whole of a heavy one.
    enum class Bears { Nothing, Share, All };
    virtual Bears WhatItBears() const { return Bears::Nothing; }
    virtual float BearDamagePrecent() { return 0; }
    virtual bool BearDamage(RoleBase& roleBase, const Hit& hit) { return false; } // whether it takes that now
    virtual void AddHitTriggerCount() {} // one of the team is struck, perhaps himself

    // A passive that wakes when the HP fall below a share and grows as they fall on. Whoever has one says so in its
    // show.
    void Init50PerSkill(const DRNewRoleSkill& skillInfo, AttributeTypeEnum attrType, float addTriggerHpRatio);
    float Get50PerSkillEffect() const;                                                    // 0 above that share
    virtual float GetAddChipAttr(AttributeTypeEnum type, int skillId) const { return 0; } // on top of it

private:
    void InitSkill();
    void InitShow();
    void Arrive();
    void ShowWeapon();
    void TakeComposeLevel(); // begins as strong as it is merged
    void ShowStrength(int firstEffectId, float footMarkDelay);
    void ReviveShow();
    void ReturnTeam(bool isBack);
    Routine ReturnToMainRole();
    void OnDead();
    void StopFighting(); // when it dies or is hidden
    void UpdateHeld();
    bool IsBehindHouse() const; // as the player sees it
    void UpdateDirectionTips(float elapsed);
    void ShowDirectionTip(bool isShown);
    void ChangePoison(int number);
    void GetOhterRoleApportionDamage(const Hit& hit);
    bool GetOhterRoleBearDamage(const Hit& hit);
    void Update50PerSkill();
    Routine HitFlash();
    void SetShine(float alpha);

    const RoleTraits* m_Traits = nullptr;
    engine::NavAgent* m_NavMeshAgent = nullptr;
    engine::Tree* m_BTree = nullptr;
    engine::Collider* m_Collider = nullptr;
    engine::SkinnedRenderer* m_MeshRenderer = nullptr;
    engine::SceneObject *m_Model = nullptr, *m_SelectionGo = nullptr;
    engine::Asset<engine::TreeAsset> m_RoleMainBTree, m_RoleFollowBTree;
    RoleAnimController m_AnimController;
    RoleMotionController m_MotionController{*this};
    RoleBonuses m_Bonuses{*this};
    Ref<WeaponBase> m_Weapon_Main, m_Weapon_Secondary;
    bool m_IsMoving = false, m_IsAttacking = false;

    struct {            // of this showing
        int Attack = 0; // when he came
        int Poisons = 0;
        double InDangerUntil = 0; // game time
        int LostInDanger = 0;     // health
        int StrengthFootMarkEffectId = 0;
        float AnimationSpeed = 1;
        float ForwardTipsCD = 0, StopTipsCD = 0;
        bool IsShowDirTips = false;
        Ref<engine::RoutineRun> Flash;
        HeldState Leaving; // invincible while it walks out of the scene

        struct {
            int SkillId = 0; // 0: he has none
            AttributeTypeEnum Attribute = {};
            float ActiveHPPercent = 0; // shares, all of them
            float BaseEffect = 0, IntervalGap = 0, IntervalEffect = 0, IntervalEffectMax = 0;
            float LastValue = 0;
            AttributeChange Gain;
            int EffectId = 0; // of the entity that shows it
        } Passive;
    } m_Now;
    mutable int64_t m_ResetStep = -1; // when its place was worked out
    mutable Vec3 m_ResetPosition;
    std::array<HeldState, 4> m_Away; // while it returns to its team, or is no member of it
};

}
