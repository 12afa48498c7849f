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
    explicit TargetableObjectData(const VOAttributeInfo& numbers, int typeId = 0);

    bool IsActive = false; // takes part in the fight; its creator says so
    game::Attributes Attributes;
    float ShapeFactor = 1; // how large effects and areas are on this body

    // Whole numbers, cut off
    int Attack() const { return int(Attributes.GetAttack()); }
    int MaxHp() const { return int(Attributes.GetMaxHP()); }
    int Hp() const { return int(Attributes.GetHP()); }
    int Defense() const { return int(Attributes.GetDefense()); }
    int Shield() const { return int(Attributes.GetShield()); }
    int CritResist() const { return int(Attributes.GetCritResist()); }
    float AttackSpeed() const { return Attributes.GetAttackSpeed(); }
    float MoveSpeed() const { return Attributes.BaseAttr.Get(AttributeTypeEnum::MOVE_SPEED); } // before any buff
    float MoveSpeedMultiple() const { return Attributes.FinalAttr().Get(AttributeTypeEnum::MOVE_SPEED_MULTIPLE); }
    float AnimationSpeedMultiple() const { return MoveSpeedMultiple(); }
    float AddDamageMultiple() const { return Attributes.FinalAttr().Get(AttributeTypeEnum::ADD_DAMAGE_MULTIPLE); }
    float HpRatio() const { return Hp() < 1 ? 0 : float(Hp()) / float(MaxHp()); }

    void AddHP(int hp) { Attributes.AddHP(float(hp)); }
    void ConsumeHP(float hp) { Attributes.ConsumeHP(hp); }
    void EmtyHP() { ConsumeHP(float(MaxHp())); } // kills
    void FullHP() { AddHP(MaxHp()); }
};

// States that several causes may hold at once; each lasts until the last of them lets go.
enum class Held {
    CannotBeSelected,
    CannotBeHurt,
    CannotAttack,
    CannotCast,
    CannotMove,
    Invincible,
    MissControl,
    InAir,
    Action, // stands still altogether: StopAction, ResumeAction
    Move,   // does not walk: StopMove, ResumeMove
    TimeStopped,
    Frozen,
    Slowed,
    Dizzy,
    Paralysed,
    Marked,
    UsingSkill,    // a hero: no shots, no turns by the stick
    LockingTarget, // a hero: keeps the target that he has
    Inactive,      // takes no part in the fight
    NoAgent,       // off its feet: it neither walks nor is walked around
    NoCollider,    // nothing can touch it
    Count
};

// One cause's hold on a state. It ends with this object, by hand, or with the life or death of the fighter.
class HeldState {
public:
    HeldState() = default;
    HeldState(HeldState&& other) noexcept { *this = std::move(other); }
    HeldState& operator=(HeldState&& other) noexcept;
    ~HeldState() { End(); }
    void End();
    explicit operator bool() const { return bool(m_Who); }

private:
    HeldState(TargetableObject* who, Held what, int round) : m_Who(who), m_What(what), m_Round(round) {}
    engine::Ref<TargetableObject> m_Who;
    Held m_What{};
    int m_Round = 0;
    friend class TargetableObject;
};

// Whoever can be aimed at, hurt, healed, buffed, shielded and frozen: heroes, enemies, the turret, the guarded car.
class TargetableObject : public SceneEntity {
public:
    TargetableObject();
    ~TargetableObject() override;

    TargetableObjectData& GetObjectData() const { return *m_Data; }
    game::Attributes& Numbers() const { return m_Data->Attributes; }
    BattleBuffManager& Buffs() const { return *m_BattleBuffManager; }
    ShieldManager& Shields() const { return *m_ShieldManager; }
    SkillManager& Skills() const { return *m_SkillManager; }

    bool IsDead() const { return !m_Data || m_Data->Hp() < 1; }
    bool IsActive() const { return m_Data && m_Data->IsActive && !Is(Held::Inactive); }
    bool IsDeaded() const { return m_IsDeaded; }         // put to death: no heal brings it back
    engine::Scope& UntilDeath() { return m_UntilDeath; } // ends with its death, or when it is hidden alive
    int CurHp() const { return m_Data->Hp(); }
    int MaxHp() const { return m_Data->MaxHp(); }
    float HpRatio() const { return m_Data->HpRatio(); }
    float ShapeFactor() const { return m_Data->ShapeFactor; }
    float Shield() const;

    [[nodiscard]] HeldState Hold(Held what);
    bool Is(Held what) const { return m_Held[size_t(what)] > 0; }
    bool IsCanSelected() const { return !Is(Held::CannotBeSelected); }
    bool IsCanHurt() const { return !Is(Held::CannotBeHurt); }
    bool IsCanAttack() const { return !Is(Held::CannotAttack); }
    bool IsCanUltimateSkill() const { return !Is(Held::CannotCast); }
    bool IsCanMove() const { return !Is(Held::CannotMove); }
    bool IsInvincible() const { return Is(Held::Invincible); }
    bool IsCanValidDeBuff() const { return !IsInvincible(); }
    bool IsInAir() const { return Is(Held::InAir); }
    // What heroes may aim at and hit. A frozen enemy without health still stands, but is none.
    bool IsValidTarget() const { return !IsDead() && IsCanHurt() && IsCanSelected() && !IsInAir(); }
    bool IsBeStopTime() const { return Is(Held::TimeStopped); }

    virtual bool IsHero() const { return false; }
    virtual std::optional<game::EnemyType> EnemyKind() const { return {}; } // none: not an enemy
    virtual bool IsOrdinaryZombie() const { return false; }
    virtual bool HasQuietBlows() const { return false; } // no number tells what they did: there are hundreds

    virtual void ApplyDamage(const Hit& hit) = 0;
    virtual void AddHP(int hp);
    virtual void ConsumeHP(int hp);
    void AddHP(float hp) { AddHP(int(hp)); }
    void ConsumeHP(float hp) { ConsumeHP(int(hp)); }
    virtual void AddHpOverflow(int hp) {} // healed beyond the maximum
    virtual void AddShield(const ShieldData& shield);
    virtual BulletHitType GetBeHitType() const { return BulletHitType::NORMAL; }

    // The dead take freezing and stopped time only.
    virtual void AddBuff(TargetableObject* caster, int buffId, float addTime = 0);
    void AddBuffList(const BuffDatas& buffs);
    void RemoveBuff(int buffId);
    bool IsHaveBuff(BuffType type) const;

    // What buffs do to whom they come to and leave.
    virtual void OnAddBuff(BuffType type, BuffEffectEnum effect) {}
    virtual void OnRemoveBuff(BuffType type, BuffEffectEnum effect) {}
    virtual void OnBuffAttrChange(AttributeTypeEnum type, float value) {}

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;

    // Called when the first cause takes hold and when the last lets go.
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
    virtual void UpdateBody() {} // its agent or its collider was taken or given back

    // The steps of a hit. Each receiver copies the record, then takes them in its own order.
    bool Defend(DamageInfo& hit) const;               // the damage rule; whether it was critical
    void Scale(DamageInfo& hit) const;                // what this fighter takes more or less of
    int ConsumeShield(int damage);                    // what is left for the HP
    void ShowLoss(const DamageInfo& hit, int damage); // as a number over its head
    void PutToDeath(); // call once: ends UntilDeath and with it buffs, shields, skills and held states

private:
    void Change(Held what, bool begins);
    void ReleaseAll();

    TargetableObjectData* m_Data = nullptr;
    std::unique_ptr<BattleBuffManager> m_BattleBuffManager;
    std::unique_ptr<SkillManager> m_SkillManager;
    std::unique_ptr<ShieldManager> m_ShieldManager;
    std::array<int, size_t(Held::Count)> m_Held{};
    engine::Scope m_UntilDeath{m_Scope};
    int m_HeldRound = 0; // holds of an earlier round end without effect
    bool m_IsDeaded = false;
    friend class HeldState;

protected:
    void AdoptSkills(std::unique_ptr<SkillManager> skills); // a merged hero's slots go on
};

}
