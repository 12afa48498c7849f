#pragma once
#include "engine/base/pool.h"
#include "engine/base/spelled.h"
#include "game/core/enums/states.h"

#include <string>
#include <vector>

namespace game {

class TargetableObject;

// One skill of a fighter, with what makes it ready. A hero's skill id is the hero's id × 10 + its number; number 2 is
// the ultimate.
struct SkillData {
    enum class Trigger { Time = 1, Chance = 2, Condition = 3 };

    int ID = 0;
    Trigger TriggerType = Trigger::Time;
    float Number = 0;              // charge in seconds; below 0 while the last use lasts
    float NormalTriggerNumber = 0; // seconds, percent or threshold
    float NormalDuration = 0;
    int SkillType = 0; // see SkillType
    float SkillCastDistance = 0;
    float ReducePercent = 0, ReduceCDTime = 0, DurationAddition = 0;
    std::vector<std::vector<float>> SkillAddAttr; // [attribute code, value]
    std::string SkillIcon;

    float TriggerNumber() const;
    float Duration() const { return NormalDuration + DurationAddition; }
    float Share() const; // of its charge; 1 and 0 when no charge is needed
};

class SkillManager : public engine::Pooled {
public:
    explicit SkillManager(TargetableObject& owner) : m_Owner(&owner) {}
    void SetOwner(TargetableObject& owner) { m_Owner = &owner; } // handed over to a merged hero

    void AddSKill(const SkillData& skill); // a second one of its id is an error
    void RemoveSkill(int id);
    bool HasSkill(int id) const { return GetSkillDataByID(id) != nullptr; }
    SkillData* GetSkillDataByID(int id);
    const SkillData* GetSkillDataByID(int id) const { return const_cast<SkillManager*>(this)->GetSkillDataByID(id); }
    const engine::PooledVector<SkillData>& All() const { return m_Skills; } // in the order in which they were added
    void ClearSkill() { m_Skills.clear(), m_NextTrigSkillId = 0; }

    void Update(float elapsed);
    bool IsCanUsedSkill(int id, float number = 0) const; // a chance is drawn anew at each question
    void UsedSkill(int id);                              // a timed one charges again
    void GetCanUseSKills(std::vector<const SkillData*>& ready);
    int GetOneCanUseSKill();                    // any of them; 0 when none
    void SetNextValidDisposeSkill(int skillId); // ready now, and the only one offered next

    void ReduceRoleBigSkillCD(float percent); // charge for each ultimate
    void PermanentReduceRoleSkillCd(float share);
    void PermanentReduceSpecifyRoleSkillCd(int skillId, float seconds);
    void AddSkillDuration(int id, float seconds);
    void ClearBigSkillCD(); // each ultimate is ready

    const SkillData* OfType(int skillType) const; // the first; none when it is locked
    const SkillData* BigSkill() const { return OfType(SkillType::Ultimate); }
    const SkillData* ActiveSkill() const { return OfType(SkillType::Active); }
    float GetSkillCDTime(int id) const; // seconds until a timed one is ready, at most its charge

    void AddAllSkillAttr(); // what the skills that are ready now add to their owner
    void AddOneSkillAttr(const SkillData& skill);

private:
    TargetableObject* m_Owner;
    engine::PooledVector<SkillData> m_Skills; // a handful: a search costs nothing
    int m_NextTrigSkillId = 0;
};

}
