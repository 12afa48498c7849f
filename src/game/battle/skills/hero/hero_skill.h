#pragma once
#include "engine/base/pool.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/skills/skill_numbers.h"
#include "game/battle/tree_tasks.h"
#include "game/save/views/role_view.h"

namespace game {

// In what a cast differs from the others.
struct CastRules {
    bool IsBusy = true; // he neither shoots nor turns by the stick
    bool TellsStart = true, TellsEnd = true;
    bool HasRecord = true; // its damage is counted, from its glow on
};

// While there is one, what a skill does is added up for the banner.
class SkillRecord {
public:
    SkillRecord() = default; // none
    explicit SkillRecord(int skillId);
    SkillRecord(SkillRecord&& other) noexcept : m_SkillId(std::exchange(other.m_SkillId, 0)) {}
    SkillRecord& operator=(SkillRecord&& other) noexcept;
    ~SkillRecord() { End(); }
    void End();

private:
    int m_SkillId = 0;
};

// One cast of a hero: it marks him busy and tells that it begins, and takes all of that back when it ends. It belongs
// to the routine that plays it, or to the thing that it is moved into, so it ends however that ends.
class Cast {
public:
    Cast() = default; // none
    Cast(RoleBase& role, int skillId, engine::SceneObject* target, CastRules rules = {});
    Cast(Cast&&) noexcept = default;
    Cast& operator=(Cast&& other) noexcept;
    ~Cast() { End(); }

    void Begin();                                      // the glow of an ultimate
    SkillRecord TakeRecord();                          // of what goes on hurting after its end
    void TellStart(engine::SceneObject* target) const; // for those that tell it later
    void UsedSkill();                                  // it charges from now on, not from its end
    void Free();                                       // he shoots again, though it goes on
    void Take(TargetableObject& who, Held what);       // until it ends
    void AtEnd(engine::PooledCall giveBack);           // whatever else it takes; the last first
    void End();
    explicit operator bool() const { return bool(m_State); }

private:
    struct State : engine::Pooled {
        Ref<RoleBase> Role;
        int SkillId = 0, RoleId = 0, EntityId = 0;
        CastRules Rules;
        bool IsUsed = false;
        SkillRecord Record;
        HeldState Busy;
        engine::PooledVector<HeldState> Taken;
        engine::PooledVector<engine::PooledCall> GiveBack;
    };
    std::unique_ptr<State> m_State;
};

struct SkillTask {
    void (*Add)(engine::Tasks& tasks);
};
using SkillTasks = engine::Joins<SkillTask>;

// A skill that the tree casts when it is ready. The task is over at once; its routine plays on. Trees know it by the
// name of its class, `Skill`.
template <class Skill, class Role, class Numbers>
struct HeroSkill : Action<Role> {
    static constexpr int SKILL_ID = Numbers::Skill;
    virtual bool UseSkill() = 0; // false: not now, and nothing has changed
    void OnAwake() override
    {
        m_Numbers = ReadSkill<Numbers>(this->Self());
        this->Self().RememberAttack();
    }
    Status OnUpdate() override
    {
        m_Numbers = ReadSkill<Numbers>(this->Self()); // the team may have won a talent since
        return UseSkill() ? Status::Success : Status::Failure;
    }

protected:
    virtual Routine Play(Cast&) { co_return; }                           // what a cast does, until its end
    bool StartCast(const TargetableObject* target, CastRules rules = {}) // no target: it is for all
    {
        this->Run([this, cast = Cast(this->Self(), SKILL_ID, target ? &target->Object() : nullptr, rules)]() mutable {
            return Play(cast);
        });
        return true;
    }
    const DRNewRoleSkill& Row() const { return this->Self().SkillRow(SKILL_ID); }
    int Damage() const { return DamageOf<Numbers>(this->Self()); }
    // For skills that calculate their damage themselves.
    int Attack() const { return this->Self().Attack(AttackFor<Numbers>()); }
    // True if the hero can begin this skill now. Buffs can block ultimate skills.
    bool IsFree() const
    {
        const RoleBase& role = this->Self();
        const SkillData* skill = role.Skills().GetSkillDataByID(SKILL_ID);
        return !role.IsUsingSkill() &&
               (role.IsCanUltimateSkill() || (skill && skill->SkillType != SkillType::Ultimate));
    }

    Numbers m_Numbers;

private:
    static void AddTask(engine::Tasks& tasks) { tasks.Add<Skill>(); }
    static inline const SkillTasks Joined{{AddTask}};
    using Is = engine::Made<Joined>;
};

// An effect at a place, turned as the hero looks.
void ShowSkillEffect(RoleBase& role, int effectId, float lifeTime, Vec3 position, bool isHis = false);

}
