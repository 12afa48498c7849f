/*
 * Holds a fighter's skills and decides which of them can be used. For timed skills, Update raises
 * the charge, IsCanUsedSkill compares it with TriggerNumber, and UsedSkill starts it again below
 * 0. A skill requested with SetNextValidDisposeSkill takes precedence in the next GetCanUseSKills,
 * which also clears the request. Choosing a skill does not restart its charge, so the caller must
 * report its use with UsedSkill.
 */
#include "game/battle/combat/skill_manager.h"

#include "engine/base/random.h"
#include "engine/base/services.h"
#include "game/battle/actors/targetable_object.h"

namespace game {

using engine::Fail;
using engine::Random;
using engine::The;
using enum AttributeTypeEnum;

float SkillData::TriggerNumber() const
{
    // The share is limited to half, the seconds are subtracted afterwards without a limit. A value
    // of 10 with a share of 0.3 and 1 second gives 6. The result can reach 0 or less.
    return NormalTriggerNumber * (1 - std::clamp(ReducePercent, 0.f, 0.5f)) - ReduceCDTime;
}

float SkillData::ChargeShare() const
{
    const float needed = TriggerNumber();
    // Avoids dividing by 0 when reductions have removed the whole charging time. Such a skill
    // counts as full once its Number has risen to the needed value.
    return needed > 0 ? Number / needed : Number >= needed ? 1 : 0;
}

void SkillManager::AddSKill(const SkillData& skill)
{
    if (HasSkill(skill.ID)) Fail("skill {0} was added twice", skill.ID);
    m_Skills.push_back(skill);
}

void SkillManager::RemoveSkill(int id)
{
    std::erase_if(m_Skills, [id](const SkillData& skill) { return skill.ID == id; });
}

// The pointer leads into m_Skills, so it must not be kept after a skill is added or removed.
SkillData* SkillManager::GetSkillDataByID(int id)
{
    for (SkillData& skill : m_Skills) {
        if (skill.ID == id) return &skill;
    }
    return nullptr;
}

constexpr int UltimateNumber = 2; // last digit of a hero's skill id

void SkillManager::Update(float elapsed)
{
    if (m_Owner->IsBeStopTime()) return;
    for (SkillData& skill : m_Skills) {
        if (skill.TriggerType != SkillData::Trigger::Time) continue;
        // The ultimate does not charge while its owner may not use it. It is recognised by its id
        // here: 10112 % 10 is 2.
        if (!m_Owner->IsCanUltimateSkill() && skill.ID % 10 == UltimateNumber) continue;
        if (skill.Number < skill.TriggerNumber()) skill.Number += elapsed;
    }
}

// What TriggerNumber means depends on the trigger: a charge to reach, a chance in percent, or a
// limit that `number` must stay below. A chance skill is rolled anew in each call, so two calls
// can disagree.
bool SkillManager::IsCanUsedSkill(int id, float number) const
{
    const SkillData* skill = GetSkillDataByID(id);
    if (!skill || (skill->SkillType == SkillType::Ultimate && !m_Owner->IsCanUltimateSkill())) return false;
    switch (skill->TriggerType) {
    // The small tolerance allows for rounding when many short steps are added up.
    case SkillData::Trigger::Time: return skill->Number >= skill->TriggerNumber() - 1e-4f;
    case SkillData::Trigger::Chance: return The<Random>().Float(0, 100) < skill->TriggerNumber();
    case SkillData::Trigger::Condition: return number < skill->TriggerNumber();
    }
    return false;
}

void SkillManager::UsedSkill(int id)
{
    SkillData* skill = GetSkillDataByID(id);
    // Starting below 0 makes the skill's duration pass before it charges: with a duration of 3 and
    // a trigger of 8, it is ready again after 11 seconds.
    if (skill && skill->TriggerType == SkillData::Trigger::Time) skill->Number = -skill->Duration();
}

void SkillManager::GetCanUseSKills(std::vector<const SkillData*>& ready)
{
    ready.clear();
    // The request is valid for one call. The requested skill is then the only result and skips the
    // readiness test. If it was removed in the meantime, the list stays empty.
    const int forced = std::exchange(m_NextTrigSkillId, 0);
    for (const SkillData& skill : m_Skills) {
        if (forced ? skill.ID == forced : IsCanUsedSkill(skill.ID)) ready.push_back(&skill);
    }
}

int SkillManager::GetOneCanUseSKill()
{
    std::vector<const SkillData*> ready;
    GetCanUseSKills(ready);
    return ready.empty() ? 0 : The<Random>().OneOf(ready)->ID;
}

void SkillManager::SetNextValidDisposeSkill(int skillId)
{
    SkillData* skill = GetSkillDataByID(skillId);
    if (!skill) Fail("skill {0} missing, it cannot be used next", skillId);
    // With a full charge, a timed skill still counts as charged after the request itself has been
    // consumed.
    skill->Number = skill->TriggerNumber();
    m_NextTrigSkillId = skillId;
}

void SkillManager::ReduceRoleBigSkillCD(float percent)
{
    for (SkillData& skill : m_Skills) {
        // Uses the normal value, not the reduced one: 20 percent of 30 adds 6 seconds of charge.
        if (skill.SkillType == SkillType::Ultimate) skill.Number += percent * 0.01f * skill.NormalTriggerNumber;
    }
}

void SkillManager::PermanentReduceRoleSkillCd(float share)
{
    // Here 0.1 means 10 percent. The sum is stored in full and limited in TriggerNumber, so 0.3
    // and 0.4 together act as 0.5.
    for (SkillData& skill : m_Skills) skill.ReducePercent += share;
}

void SkillManager::PermanentReduceSpecifyRoleSkillCd(int skillId, float seconds)
{
    if (SkillData* skill = GetSkillDataByID(skillId)) skill->ReduceCDTime += seconds;
}

void SkillManager::AddSkillDuration(int id, float seconds)
{
    if (SkillData* skill = GetSkillDataByID(id)) skill->DurationAddition += seconds;
}

void SkillManager::ClearBigSkillCD()
{
    for (SkillData& skill : m_Skills) {
        if (skill.SkillType == SkillType::Ultimate) skill.Number = skill.TriggerNumber();
    }
}

const SkillData* SkillManager::FindByType(int skillType) const
{
    for (const SkillData& skill : m_Skills) {
        if (skill.SkillType == skillType) return &skill;
    }
    return nullptr;
}

float SkillManager::GetSkillCDTime(int id) const
{
    const SkillData* skill = GetSkillDataByID(id);
    if (!skill || skill->TriggerType != SkillData::Trigger::Time) return 0;
    // While the skill is in use, its negative charge counts as 0. With a trigger of 8, a charge of
    // -3 gives 8 and a charge of 5 gives 3.
    return skill->TriggerNumber() - std::max(skill->Number, 0.f);
}

void SkillManager::AddAllSkillAttr()
{
    std::vector<const SkillData*> ready;
    // Also consumes a request for the next skill, in which case that skill alone adds its
    // attributes.
    GetCanUseSKills(ready);
    for (const SkillData* skill : ready) AddOneSkillAttr(*skill);
}

void SkillManager::AddOneSkillAttr(const SkillData& skill)
{
    Attributes& attributes = m_Owner->GetAttributes();
    // Takes the percentage from the base value and adds it to the buffs, so bonuses do not build
    // on each other: 15 percent of 200 adds 30.
    const auto addShare = [&](AttributeTypeEnum type, float percent) {
        attributes.BuffAttr.AddAttr(type, percent * attributes.BaseAttr.Get(type) * 0.01f);
    };
    for (const auto& pair : skill.SkillAddAttr) {
        if (pair.size() != 2) Fail("技能【{0}】属性加成配置数据有问题！", skill.ID);
        const float value = pair[1];
        switch (AttributeTypeEnum(int(pair[0]))) {
        case ATTACK: addShare(ATTACK, value); break;
        case ATTACK_SPEED: addShare(ATTACK_SPEED, value); break;
        case AttributeTypeEnum::HP:
            // Raises the maximum and the current HP together, each by a share of its own base
            // value.
            addShare(MAX_HP, value);
            addShare(HP, value);
            break;
        case DEFENSE: addShare(DEFENSE, value); break;
        // The critical values are added as they are, not as a share of the base value.
        case CRIT_RATE: attributes.BuffAttr.AddAttr(CRIT_RATE, value); break;
        case CRIT_BOOST: attributes.BuffAttr.AddAttr(CRIT_BOOST, value); break;
        default: break;
        }
    }
}

}
