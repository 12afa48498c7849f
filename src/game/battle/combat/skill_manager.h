#pragma once
#include "engine/base/pool.h"
#include "engine/base/type_names.h"
#include "game/core/enums/states.h"

#include <string>
#include <vector>

namespace game {

class TargetableObject;

// One skill of a fighter and what makes it ready. A hero's skill id is the hero's id × 10 + the skill's number.
// Number 2 is the ultimate.
struct SkillData {
    enum class Trigger { Time = 1, Chance = 2, Condition = 3 };

    int ID = 0;
    Trigger TriggerType = Trigger::Time;
    float Number = 0;              // charge of the skill in seconds; below 0 while the skill is in use
    float NormalTriggerNumber = 0; // value at which the skill is ready; its unit depends on TriggerType
    float NormalDuration = 0;
    int SkillType = 0; // a constant of SkillType, for example Ultimate
    float SkillCastDistance = 0;
    float ReducePercent = 0, ReduceCDTime = 0, DurationAddition = 0;
    std::vector<std::vector<float>> SkillAddAttr; // attributes that the skill adds: pairs of attribute code and value
    std::string SkillIcon;

    float TriggerNumber() const;
    float Duration() const { return NormalDuration + DurationAddition; }
    float ChargeShare() const; // charge, 0–1: Number / TriggerNumber(); skills without a charge: 1, or 0 while in use
};

class SkillManager : public engine::Pooled {
public:
    explicit SkillManager(TargetableObject& owner) : m_Owner(&owner) {}
    void SetOwner(TargetableObject& owner) { m_Owner = &owner; } // called after copying skills to a merged hero

    void AddSKill(const SkillData& skill); // throws if the fighter already has a skill with this id
    void RemoveSkill(int id);
    bool HasSkill(int id) const { return GetSkillDataByID(id) != nullptr; }
    SkillData* GetSkillDataByID(int id);
    const SkillData* GetSkillDataByID(int id) const { return const_cast<SkillManager*>(this)->GetSkillDataByID(id); }
    const engine::PooledVector<SkillData>& All() const { return m_Skills; } // skills in order of addition
    void ClearSkill()
    {
        m_Skills.clear();
        m_NextTrigSkillId = 0;
    }

    void Update(float elapsed);
    bool IsCanUsedSkill(int id, float number = 0) const; // true: ready; with Trigger::Chance, the result is random
    void UsedSkill(int id);                              // restarts the charge of a timed skill
    void GetCanUseSKills(std::vector<const SkillData*>& ready);
    int GetOneCanUseSKill();                    // returns the id of a random ready skill; 0: no skill is ready
    void SetNextValidDisposeSkill(int skillId); // makes this skill ready, as the next one that the fighter uses

    void ReduceRoleBigSkillCD(float percent); // adds percent of a full charge to each ultimate
    void PermanentReduceRoleSkillCd(float share);
    void PermanentReduceSpecifyRoleSkillCd(int skillId, float seconds);
    void AddSkillDuration(int id, float seconds);
    void ClearBigSkillCD(); // makes each ultimate ready

    const SkillData* FindByType(int skillType) const; // returns the first skill of this type; null: not unlocked yet
    const SkillData* BigSkill() const { return FindByType(SkillType::Ultimate); }
    const SkillData* ActiveSkill() const { return FindByType(SkillType::Active); }
    float GetSkillCDTime(int id) const; // seconds until a timed skill is ready; at most its full charging time

    void AddAllSkillAttr(); // adds to the owner's attributes those of each skill that the owner can use now
    void AddOneSkillAttr(const SkillData& skill);

private:
    TargetableObject* m_Owner;
    engine::PooledVector<SkillData> m_Skills; // a linear search is fast: only a few skills
    int m_NextTrigSkillId = 0;
};

}
