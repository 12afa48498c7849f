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
enum class AttackKind;

// The two behaviour trees of a hero: one for leading the team, one for following the leader.
class RoleBehaviorTreeConfig : public engine::Component {
public:
    std::string RoleMainBTree, RoleFollowBTree; // for example "Trees/1001-lead"
    void Fields(engine::Archive& a) override;
};

struct RoleHand { // a point on the hero's body to which a weapon is attached
    std::string Mount = "WeaponR";
    int Weapon = 0; // index of the hero's weapon; selects its model and its class
    void Fields(engine::Archive& a);
};

// Settings in a hero's scene object that distinguish him from other heroes.
class RoleTraits : public engine::Component {
public:
    std::vector<RoleHand> Hands{RoleHand()}; // first: main weapon, second: secondary weapon
    float BarHeight = 2;                     // height of the HP bar above the hero's feet, in metres
    float AimTime = 0.2f;                    // seconds from the start of aiming to the first shot
    float RotateSpeed = 10;                  // turning speed: share of the remaining angle per second
    float SightBeyondRange = 3;              // metres that the hero sees beyond his weapon's range
    void Fields(engine::Archive& a) override;
};

// State that trees, the team and skills set on a hero. Reset whenever the hero is shown.
struct RoleState {
    bool IsMainRole = false;
    bool IsInputMove = false; // the player steers this hero
    int MoveType = 1;         // MoveType::Run or MoveType::RunAndShoot
    float m_attack_time = 0;  // seconds until the hero may shoot
};

// Base of all heroes. A behaviour tree controls the hero, a RoleMotionController moves him.
class RoleBase : public TargetableObject, public RoleState {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Role;

    game::RoleData& GetRoleData() const { return static_cast<game::RoleData&>(GetObjectData()); }
    const VONewRoleInfo& VORoleInfo() const { return *GetRoleData().VORoleInfo; }
    const DRNewRoleSkill& SkillRow(int skillId) const; // row for the hero's skill level; throws if he lacks the skill
    int SkillDamage(int skillId, AttackKind attack) const; // includes the hero's chips for this skill
    int Attack(AttackKind attack) const;
    void StoreInitialAttack() { m_State.Attack = GetRoleData().Attack(); } // call when the hero enters the battle
    bool IsHero() const override { return true; }
    engine::NavAgent& NavMeshAgent() const { return *m_NavMeshAgent; }
    RoleAnimController& AnimController() { return m_AnimController; }
    RoleMotionController& MotionController() { return m_MotionController; }
    RoleBonuses& Bonuses() { return m_Bonuses; }
    const RoleBonuses& Bonuses() const { return m_Bonuses; }
    const RoleTraits& Traits() const { return *m_Traits; }
    engine::SceneObject& GetRoleAngleGameObj() const { return *m_Model; } // the model turns, the root object does not
    WeaponBase* MainWeapon() const { return m_Weapon_Main.Get(); }
    WeaponBase* SecondaryWeapon() const { return m_Weapon_Secondary.Get(); }

    // Called by the hero's team
    void SetMainRoleOrFollow(bool isMainRole, bool isFirst);
    void SetActivate(bool isActive);
    void EnableNavMeshAgent(bool isEnable);
    void ShowHp(bool isShow);
    void MarkInDangerArea(); // call when a warning area covers the hero
    // Makes the hero one strength level stronger, whatever the reason: a crate, an item or a merge. A hero who has
    // the highest level keeps it. footMarkDelay: seconds until the mark at his feet shows the new level.
    void RoleStrength(float footMarkDelay = 1.5f);
    bool CanRoleStrength() const;    // false: the hero has the highest strength level
    void SetComposeLevel(int level); // call when another hero has merged into this one: also makes him stronger
    // Returns the hero's position in the formation. If no path leads there: the leader's position.
    Vec3 GetRoleResetPosition() const;
    void ShowSelection(bool isShow, bool isFirst); // shows or hides the leader's ring; isFirst: without an effect
    void ShowFriendRing(bool isShown);             // shows the blue ring under a hero
    Vec3 SelectionForward() const;                 // direction of the leader's ring: where the player steered last

    // Moving and shooting
    bool IsMoving() const { return m_IsMoving; }
    void SetIsMoving(bool isMoving);
    bool IsUsingSkill() const { return Has(StatusEffect::UsingSkill); }
    bool IsLockingTarget() const { return Has(StatusEffect::LockingTarget); }
    bool IsAttacking() const { return m_IsAttacking; }
    void SetAttackState(bool isAttacking); // true: the hero starts to aim, and can shoot after his AimTime
    void PlayIdle();
    void PlayIdleAttack();
    // returns a hit with the properties of all shots of this hero
    std::shared_ptr<DamageInfo> MakeShotHit(int damage);
    float AttackRange() const { return m_AttackRange; }  // metres
    bool CanReach(const TargetableObject& target) const; // true: heroes may aim at the target, and it is in range
    // True if the hero can shoot at the target now: he reaches it, and nothing prevents him from shooting.
    bool CanFire(const TargetableObject& target) const;
    // Shoots at the target. False: the hero cannot shoot now. This base version only checks that and turns the hero.
    virtual bool Fire(TargetableObject& target);
    // For weapons that shoot at several targets. No hero has one, so this only returns whether the hero could shoot.
    virtual bool Fire(const std::vector<Ref<engine::SceneObject>>& targetList);
    // Attacks without a target, as Lycuris does with his bombs. False: no attack.
    virtual bool Fire() { return false; }
    // Returns the clip's length in seconds; 0: the skill is not ready. Only code in game/unused calls this function, so
    // its result prevents no cast.
    virtual float UseSkill(int skillId, const std::string& actionName);
    bool CheckSkillCastDistance(int skillId) const;
    void TowardsTarget(Vec3 point, int type = 0) { m_MotionController.TowardsTarget(point, type); }
    void TowardsTargetDirectly(Vec3 point) { m_MotionController.TowardsTargetDirectly(point); }
    void TowardsInput();
    void MoveToDestination(Vec3 destination, float moveSpeed); // the hero stops fighting and becomes invincible

    void AddHPPercent(float addHpPercent); // despite its name, a share of the maximum HP: 0.01 adds 1 %
    void ApplyDamage(const Hit& hit) override;
    void ReduceHP(const Hit& hit) { DoHit(hit); } // ignores defence, shields and other reductions
    void RecoverRememberHp(int curHp, int maxHp); // restores a saved loss: subtracts maxHp − curHp from full HP
    using TargetableObject::AddHP;
    void AddHP(int hp) override;
    void AddShield(const ShieldData& shield) override;
    void OnAddBuff(BuffType type, BuffEffectEnum effect) override;
    void OnRemoveBuff(BuffType type, BuffEffectEnum effect) override;
    void OnBuffAttrChange(AttributeTypeEnum type, float value) override;

    int AddGameEffect(int effectId, float lifeTime); // effect on the hero; lifeTime < 0: until he dies
    bool OnCall(engine::Name operation, const engine::CallValues& values) override; // handles animation events

protected:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;
    void OnAttached(engine::Entity& child) override;
    void OnPhysics(float elapsed) override;
    virtual void ComposeShow(); // shows a hero that results from merging
    virtual void DoHit(const Hit& hit);
    virtual void StopAttack();
    void SetAttackRange(float range);   // also sets how far the hero sees, see SightBeyondRange
    virtual void OnMoveStateChange() {} // called by SetIsMoving, even if IsMoving() stays the same
    virtual void OnAttackStateChange() {}

    void StopAction() override { UpdateStopped(); }
    void ResumeAction() override { UpdateStopped(); }
    void StopMove() override { SetIsMoving(false); }
    void StopTime(bool) override { UpdateStopped(); }
    void Frozen(bool) override { UpdateStopped(); }
    void Dizziness(bool) override { UpdateStopped(); }
    void SymbolTarget(bool isSymbol) override;

    // How a hero protects other heroes: takes a share (in percent) of each hit, or a heavy hit completely.
    enum class Protection { Nothing, Share, All };
    virtual Protection ProtectionKind() const { return Protection::Nothing; }
    virtual float BearDamagePercent() { return 0; }
    // Returns true if this hero suffers `hit` in place of `roleBase`.
    virtual bool BearDamage(RoleBase& roleBase, const Hit& hit) { return false; }
    virtual void AddHitTriggerCount() {} // called when any hero of the team is hit, including this one

    // For a passive skill that works while the hero's HP are below a certain share. Its effect can grow if the HP
    // fall further. Heroes with such a skill call this in OnShow.
    void Init50PerSkill(const DRNewRoleSkill& skillInfo, AttributeTypeEnum attrType, float addTriggerHpRatio);
    float Get50PerSkillEffect() const; // bonus of the hero's passive skill for low HP; 0: the HP are not low enough
    // Returns how much the hero's chips add to the effect of his passive skill for low HP.
    virtual float GetAddChipAttr(AttributeTypeEnum type, int skillId) const { return 0; }

private:
    void InitSkill();
    void InitShow();
    void ActivateAtPosition();
    void ShowWeapon();
    void ApplyComposeLevel(); // applies the strength level that the hero has from merging
    void ShowStrength(int firstEffectId, float footMarkDelay);
    void ReviveShow();
    void ReturnTeam(bool isBack);
    Routine ReturnToMainRole();
    void OnDead();
    void StopFighting(); // called when the hero dies or is hidden
    void UpdateStopped();
    bool IsBehindHouse() const; // true: a house hides the hero from the camera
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
    float m_AttackRange = 0;

    struct {            // values that are reset when the hero is shown
        int Attack = 0; // attack of the hero when he entered the battle
        int Poisons = 0;
        double InDangerUntil = 0; // game time in seconds until which the hero is in a danger area
        int LostInDanger = 0;     // HP that the hero lost in danger areas
        int StrengthFootMarkEffectId = 0;
        float AnimationSpeed = 1;
        float ForwardTipsCD = 0, StopTipsCD = 0;
        bool IsShowDirTips = false;
        Ref<engine::RoutineRun> Flash;
        StatusHold LeavingHold; // makes the hero invincible while he leaves the scene

        struct {
            int SkillId = 0; // 0: the hero has no skill for low HP
            AttributeTypeEnum Attribute = {};
            float ActiveHPPercent = 0; // the skill works below this share of HP, 0–1
            float BaseEffect = 0, IntervalGap = 0, IntervalEffect = 0, IntervalEffectMax = 0;
            float LastValue = 0;
            AttributeChange Gain;
            int EffectId = 0; // entity id of the skill's visible effect
        } Passive;
    } m_State;
    mutable int64_t m_ResetStep = -1; // step in which m_ResetPosition was calculated
    mutable Vec3 m_ResetPosition;
    std::array<StatusHold, 4> m_AwayHolds; // while the hero returns to his team or does not belong to it
};

}
