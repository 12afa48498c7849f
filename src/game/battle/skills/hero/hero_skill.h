#pragma once
#include "engine/base/pool.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/skills/skill_reader.h"
#include "game/battle/tree_tasks.h"
#include "game/save/views/role_view.h"

namespace game {

// Options of a cast.
struct CastRules {
    bool IsBusy = true; // true: the hero cannot shoot, and the player cannot turn him
    bool ReportsStart = true, ReportsEnd = true;
    bool RecordsDamage = true; // true: the battle report adds up the skill's damage from the call of Cast::Begin on
};

// While this object exists, the battle report adds up the damage of a skill, to show it in a banner.
class DamageRecord {
public:
    DamageRecord() = default; // records nothing
    explicit DamageRecord(int skillId);
    DamageRecord(DamageRecord&& other) noexcept : m_SkillId(std::exchange(other.m_SkillId, 0)) {}
    DamageRecord& operator=(DamageRecord&& other) noexcept;
    ~DamageRecord() { End(); }
    void End();

private:
    int m_SkillId = 0;
};

// One use of a skill. It marks the hero as busy, reports its start and end, and reverts its changes at the end. Its
// owner is the routine that plays the skill, or an entity that it was moved to. It always ends with its owner.
class Cast {
public:
    Cast() = default; // no skill in use
    Cast(RoleBase& role, int skillId, engine::SceneObject* target, CastRules rules = {});
    Cast(Cast&&) noexcept = default;
    Cast& operator=(Cast&& other) noexcept;
    ~Cast() { End(); }

    void Begin(); // shows the glow of an ultimate and starts the damage record
    // lets the caller also record damage after the cast's end
    DamageRecord TakeDamageRecord();
    void ReportStart(engine::SceneObject* target) const; // reports the cast's start; call if ReportsStart is false
    void UsedSkill();                                    // the skill charges from now on, not after the cast
    void AllowShooting();                                // the hero can shoot again while the cast continues
    // puts `fighter` into the state `effect` until the cast ends
    void Hold(TargetableObject& fighter, StatusEffect effect);
    void AtEnd(engine::PooledCall call); // runs `call` when the cast ends; last added, first run
    void End();
    explicit operator bool() const { return bool(m_State); }

private:
    struct State : engine::Pooled {
        Ref<RoleBase> Role;
        int SkillId = 0, RoleId = 0, EntityId = 0;
        CastRules Rules;
        bool IsUsed = false;
        DamageRecord Record;
        StatusHold Busy;
        engine::PooledVector<StatusHold> Holds;
        engine::PooledVector<engine::PooledCall> EndCalls;
    };
    std::unique_ptr<State> m_State;
};

struct SkillTask {
    void (*Add)(engine::Tasks& tasks);
};
using SkillTasks = engine::StaticRegistry<SkillTask>;

// A task that uses a hero's skill when it is ready. The task ends immediately, but its routine continues. Behaviour
// trees refer to it by the class name `Skill`.
template <class Skill, class Role, class Numbers>
struct HeroSkill : Action<Role> {
    static constexpr int SKILL_ID = Numbers::Skill;
    virtual bool UseSkill() = 0; // false: not possible now, nothing has changed
    void OnAwake() override
    {
        m_Numbers = ReadSkill<Numbers>(this->Self());
        this->Self().StoreInitialAttack();
        this->template Listen<int>(Name("UseSkill"), [this](int skillId) { // sent by SkillTest of the heroes
            if (skillId == SKILL_ID) OnUpdate();
        });
    }
    Status OnUpdate() override
    {
        m_Numbers = ReadSkill<Numbers>(this->Self()); // read each time: the team may have a new talent
        return UseSkill() ? Status::Success : Status::Failure;
    }

protected:
    virtual Routine Play(Cast&) { co_return; }                           // plays the skill until the cast ends
    bool StartCast(const TargetableObject* target, CastRules rules = {}) // target null: no single target
    {
        this->Run([this, cast = Cast(this->Self(), SKILL_ID, target ? &target->Object() : nullptr, rules)]() mutable {
            return Play(cast);
        });
        return true;
    }
    const DRNewRoleSkill& Row() const { return this->Self().SkillRow(SKILL_ID); }
    int Damage() const { return DamageOf<Numbers>(this->Self()); }
    // Returns the hero's attack, for skills that calculate their damage themselves.
    int Attack() const { return this->Self().Attack(AttackKindOf<Numbers>()); }
    // True if the hero can begin this skill now. Buffs can block ultimate skills.
    bool CanStart() const
    {
        const RoleBase& role = this->Self();
        const SkillData* skill = role.Skills().GetSkillDataByID(SKILL_ID);
        return !role.IsUsingSkill() &&
               (role.IsCanUltimateSkill() || (skill && skill->SkillType != SkillType::Ultimate));
    }

    Numbers m_Numbers;

private:
    static void AddTask(engine::Tasks& tasks) { tasks.Add<Skill>(); }
    static inline const SkillTasks Registered{{AddTask}};
    using Registration = engine::Instantiated<Registered>;
};

// Shows an effect at a position, in the hero's direction. isAttached: it moves with the hero.
void ShowSkillEffect(RoleBase& role, int effectId, float lifeTime, Vec3 position, bool isAttached = false);

}
