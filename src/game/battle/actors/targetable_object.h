#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/battle/combat/attributes.h"
#include "game/battle/combat/damage.h"

#include <array>
#include <memory>
#include <optional>

namespace game {

class BattleBuffManager;
class ShieldManager;
class SkillManager;
struct ShieldData;
enum class BuffEffectEnum;
enum class BuffType;
enum class EnemyType;

enum class BulletHitType { NORMAL, SHIELD, ARMOR };

class TargetableObjectData : public SceneEntityData {
public:
    explicit TargetableObjectData(const VOAttributeInfo& attributes, int typeId = 0);

    bool IsActive = false; // true: the fighter takes part in the fight
    game::Attributes Attributes;
    float ShapeFactor = 1; // scale of effects and areas on the fighter's body

    // The functions from Attack to CritResist round down to whole numbers.
    int Attack() const { return int(Attributes.GetAttack()); }
    int MaxHp() const { return int(Attributes.GetMaxHP()); }
    int Hp() const { return int(Attributes.GetHP()); }
    int Defense() const { return int(Attributes.GetDefense()); }
    int Shield() const { return int(Attributes.GetShield()); }
    int CritResist() const { return int(Attributes.GetCritResist()); }
    float AttackSpeed() const { return Attributes.GetAttackSpeed(); }
    float MoveSpeed() const { return Attributes.BaseAttr.Get(AttributeTypeEnum::MOVE_SPEED); } // without buffs
    float MoveSpeedMultiple() const { return Attributes.FinalAttr().Get(AttributeTypeEnum::MOVE_SPEED_MULTIPLE); }
    float AnimationSpeedMultiple() const { return MoveSpeedMultiple(); }
    float AddDamageMultiple() const { return Attributes.FinalAttr().Get(AttributeTypeEnum::ADD_DAMAGE_MULTIPLE); }
    float HpRatio() const { return Hp() < 1 ? 0 : float(Hp()) / float(MaxHp()); }

    void AddHP(int hp) { Attributes.AddHP(float(hp)); }
    void ConsumeHP(float hp) { Attributes.ConsumeHP(hp); }
    void EmtyHP() { ConsumeHP(float(MaxHp())); } // sets the HP to 0
    void FullHP() { AddHP(MaxHp()); }
};

// States that several effects can hold at the same time. A state ends when no effect holds it any more.
enum class StatusEffect {
    CannotBeSelected, // the fighter cannot be aimed at
    CannotBeHurt,     // hits do no damage, and area attacks skip the fighter
    CannotAttack,     // the hero does not shoot
    CannotCast,       // the hero can neither use nor charge ultimate skills
    CannotMove,       // the hero cannot walk
    Invincible,       // hits do no damage; a hero then shows "Miss"
    ImmuneToControl,
    InAir,
    ActionStopped,   // the fighter cannot act: calls StopAction when this state begins and ResumeAction when it ends
    MovementStopped, // blocks movement: calls StopMove when the block begins and ResumeMove when it ends
    TimeStopped,
    Frozen,
    Slowed,
    Dizzy,
    Paralysed,
    BiochemicalMark,
    UsingSkill,    // the hero cannot shoot, and the stick does not turn him
    LockingTarget, // the hero keeps his current target
    Inactive,      // the fighter takes no part in the fight
    NoAgent,       // disables the navigation agent: other agents ignore the fighter
    NoCollider,    // disables the collider: nothing can hit the fighter
    Count
};

// Keeps a fighter in a state such as Frozen until End or the destructor is called, or the fighter dies or is hidden.
class StatusHold {
public:
    StatusHold() = default;
    StatusHold(StatusHold&& other) noexcept { *this = std::move(other); }
    StatusHold& operator=(StatusHold&& other) noexcept;
    ~StatusHold() { End(); }
    void End();
    explicit operator bool() const { return bool(m_Fighter); }

private:
    StatusHold(TargetableObject* fighter, StatusEffect effect, int version)
        : m_Fighter(fighter), m_Effect(effect), m_Version(version)
    {}
    engine::Ref<TargetableObject> m_Fighter;
    StatusEffect m_Effect{};
    int m_Version = 0;
    friend class TargetableObject;
};

// Base of everything that can be targeted, hurt, healed and buffed: heroes, enemies, the turret, the guarded car.
class TargetableObject : public SceneEntity {
public:
    TargetableObject();
    ~TargetableObject() override;

    TargetableObjectData& GetObjectData() const { return *m_Data; }
    game::Attributes& GetAttributes() const { return m_Data->Attributes; }
    BattleBuffManager& Buffs() const { return *m_BattleBuffManager; }
    ShieldManager& Shields() const { return *m_ShieldManager; }
    SkillManager& Skills() const { return *m_SkillManager; }

    bool IsDead() const { return !m_Data || m_Data->Hp() < 1; }
    bool IsActive() const { return m_Data && m_Data->IsActive && !Has(StatusEffect::Inactive); }
    bool IsDeaded() const { return m_IsDeaded; }         // true: the death was handled, healing has no effect
    engine::Scope& UntilDeath() { return m_UntilDeath; } // ends when the object dies or is hidden
    int CurHp() const { return m_Data->Hp(); }
    int MaxHp() const { return m_Data->MaxHp(); }
    float HpRatio() const { return m_Data->HpRatio(); }
    float ShapeFactor() const { return m_Data->ShapeFactor; }
    float Shield() const; // remaining strength of all shields together

    [[nodiscard]] StatusHold Hold(StatusEffect effect);
    bool Has(StatusEffect effect) const { return m_EffectCounts[size_t(effect)] > 0; }
    bool IsCanSelected() const { return !Has(StatusEffect::CannotBeSelected); }
    bool IsCanHurt() const { return !Has(StatusEffect::CannotBeHurt); }
    bool IsCanAttack() const { return !Has(StatusEffect::CannotAttack); }
    bool IsCanUltimateSkill() const { return !Has(StatusEffect::CannotCast); }
    bool IsCanMove() const { return !Has(StatusEffect::CannotMove); }
    bool IsInvincible() const { return Has(StatusEffect::Invincible); }
    bool IsCanValidDeBuff() const { return !IsInvincible(); }
    bool IsInAir() const { return Has(StatusEffect::InAir); }
    // True if hits reach this object. An invincible object counts, because it shows "Miss". False for a frozen enemy
    // without HP, although it is still visible.
    bool CanBeHit() const { return IsActive() && !IsDead() && IsCanHurt(); }
    bool IsValidTarget() const { return CanBeHit() && IsCanSelected() && !IsInAir(); } // true: heroes may aim at it
    bool IsBeStopTime() const { return Has(StatusEffect::TimeStopped); }

    virtual bool IsHero() const { return false; }
    virtual std::optional<game::EnemyType> EnemyKind() const { return {}; } // empty: not an enemy
    virtual bool IsOrdinaryZombie() const { return false; }
    virtual bool HasNoDamageNumbers() const { return false; } // true: hits by this fighter show no damage numbers
    virtual bool IsCanChangeState() const { return false; } // true: not yet in its second form, and cannot die before

    virtual void ApplyDamage(const Hit& hit) = 0;
    virtual void AddHP(int hp);
    virtual void ConsumeHP(int hp);
    void AddHP(float hp) { AddHP(int(hp)); }
    void ConsumeHP(float hp) { ConsumeHP(int(hp)); }
    virtual void AddHpOverflow(int hp) {} // called for healing beyond the maximum HP
    virtual void AddShield(const ShieldData& shield);
    virtual BulletHitType GetBeHitType() const { return BulletHitType::NORMAL; }

    // Dead objects accept only buffs for freezing and stopped time.
    virtual void AddBuff(TargetableObject* caster, int buffId, float addTime = 0);
    void AddBuffList(const BuffDatas& buffs);
    void RemoveBuff(int buffId);
    bool IsHaveBuff(BuffType type) const;

    // Called when a buff begins (OnAddBuff), ends (OnRemoveBuff) or changes an attribute (OnBuffAttrChange).
    virtual void OnAddBuff(BuffType type, BuffEffectEnum effect) {}
    virtual void OnRemoveBuff(BuffType type, BuffEffectEnum effect) {}
    virtual void OnBuffAttrChange(AttributeTypeEnum type, float value) {}

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;

    // Called in pairs: StopAction when the first effect forbids actions, ResumeAction when the last such effect ends.
    virtual void StopAction() {}
    virtual void ResumeAction() {}
    virtual void StopMove() {}
    virtual void ResumeMove() {}
    virtual void StopTime(bool isStopTime) {}
    virtual void Frozen(bool isFreeze) {}
    virtual void FrozenReduceSpeed(bool isSlowed) {}
    virtual void Dizziness(bool isDizziness) {}
    virtual void Paralysis(bool isParalysis) {}
    virtual void SymbolTarget(bool isSymbol) {}
    virtual void UpdateAgentAndCollider() {} // called when StatusEffect::NoAgent or StatusEffect::NoCollider changes

    // The functions from ApplyDefense to MarkDead are the steps of a hit. ApplyDamage copies the hit and calls them
    // in the order that its class needs.
    bool ApplyDefense(DamageInfo& hit) const;                 // applies the damage formula; true: critical hit
    void ScaleDamage(DamageInfo& hit) const;                  // applies the target's damage multiplier
    int ConsumeShield(int damage);                            // returns the damage left for the HP
    void ShowDamageNumber(const DamageInfo& hit, int damage); // shows the lost HP, see HasNoDamageNumbers
    void MarkDead(); // call once: ends all buffs, shields, skills and status effects

private:
    void NotifyEffectChange(StatusEffect effect, bool hasBegun);
    void ReleaseAll();

    TargetableObjectData* m_Data = nullptr;
    std::unique_ptr<BattleBuffManager> m_BattleBuffManager;
    std::unique_ptr<SkillManager> m_SkillManager;
    std::unique_ptr<ShieldManager> m_ShieldManager;
    std::array<int, size_t(StatusEffect::Count)> m_EffectCounts{};
    engine::Scope m_UntilDeath{m_Scope};
    int m_HoldVersion = 0; // incremented on death or hiding: older StatusHolds then have no effect
    bool m_IsDeaded = false;
    friend class StatusHold;

protected:
    void AdoptSkills(std::unique_ptr<SkillManager> skills); // keeps an earlier hero's skills and charge after a merge
};

}
