/*
 * Adds up a fighter's attributes from seven layers and keeps the sum until a layer changes.
 * Writing to a layer clears a flag that all layers share, and the next getter makes FinalAttr
 * build the sum again. Current HP is such a sum too: damage and healing are added to a layer.
 * AttributeChange writes to one layer and remembers what it added, so that End can subtract it.
 */
#include "game/battle/combat/attributes.h"

#include "engine/base/text.h"
#include "game/core/exact_share.h"
#include "game/save/views/attribute_view.h"

#include <algorithm>

namespace game {

using enum AttributeTypeEnum;

Attributes::Attributes()
{
    // m_FinalAttr is left out, because writing to the sum must not mark it as outdated.
    for (AttributeData* layer :
         {&BaseAttr, &BuffAttr, &StrengthAttr, &ConsumeAttr, &TalentAttr, &ChipAttr, &RelicAttr})
        layer->m_IsSummed = &m_IsSummed;
    // Bonuses to a factor add up instead of multiplying: two buffs of 0.2 give 1.4.
    for (const auto multiple : {MAX_HP_MULTIPLE, ATTACK_SPEED_MULTIPLE, ATTACK_MULTIPLE, DEFENSE_MULTIPLE,
                                MOVE_SPEED_MULTIPLE, ADD_DAMAGE_MULTIPLE})
        BaseAttr.Set(multiple, 1);
}

Attributes::Attributes(const VOAttributeInfo& base) : Attributes()
{
    for (const auto type :
         {ATTACK, ATTACK_SPEED, DEFENSE, SHIELD, CRIT_RATE, CRIT_BOOST, CRIT_RESIST, MOVE_SPEED, MAX_HP, HP})
        BaseAttr.Set(type, base.GetValue(type));
}

const AttributeData& Attributes::FinalAttr() const
{
    if (m_IsSummed) return m_FinalAttr;
    // Set before the sum is ready, because GetMaxHP below calls FinalAttr again and would
    // otherwise recurse without end.
    m_IsSummed = true;
    auto sum = BaseAttr.m_Values; // a copy, so that the compiler adds several values at once
    for (const AttributeData* layer : {&StrengthAttr, &BuffAttr, &TalentAttr, &ConsumeAttr, &ChipAttr, &RelicAttr}) {
        for (size_t i = 0; i < sum.size(); ++i) sum[i] += layer->m_Values[i];
    }
    m_FinalAttr.m_Values = sum;
    // std::clamp needs an upper limit of at least 0 here, even if the maximum HP is negative.
    m_FinalAttr.Set(HP, std::clamp(m_FinalAttr.Get(HP), 0.f, std::max(GetMaxHP(), 0.f)));
    m_FinalAttr.Set(ADD_DAMAGE_MULTIPLE, std::max(m_FinalAttr.Get(ADD_DAMAGE_MULTIPLE), 0.f));
    return m_FinalAttr;
}

static float Multiplied(const AttributeData& all, AttributeTypeEnum value, AttributeTypeEnum multiple)
{
    return float(ExactShareOf(all.Get(multiple), all.Get(value))); // exact, because callers discard the fraction
}

float Attributes::GetMaxHP() const { return Multiplied(FinalAttr(), MAX_HP, MAX_HP_MULTIPLE); }
float Attributes::GetHP() const { return FinalAttr().Get(HP); }
float Attributes::GetAttack() const { return Multiplied(FinalAttr(), ATTACK, ATTACK_MULTIPLE); }
float Attributes::GetAttackSpeed() const
{
    // A higher factor shortens the interval: 0.5 s with a factor of 1.25 gives 0.4 s.
    return FinalAttr().Get(ATTACK_SPEED) / FinalAttr().Get(ATTACK_SPEED_MULTIPLE);
}
float Attributes::GetDefense() const { return Multiplied(FinalAttr(), DEFENSE, DEFENSE_MULTIPLE); }
float Attributes::GetMoveSpeed() const { return FinalAttr().Get(MOVE_SPEED) * FinalAttr().Get(MOVE_SPEED_MULTIPLE); }
float Attributes::GetShield() const { return FinalAttr().Get(SHIELD); }
float Attributes::GetCritRate() const { return FinalAttr().Get(CRIT_RATE); }
float Attributes::GetCritBoost() const { return FinalAttr().Get(CRIT_BOOST); }
float Attributes::GetCritResist() const { return FinalAttr().Get(CRIT_RESIST); }

float Attributes::ChangeHP(float value, AttributeData Attributes::*layer)
{
    // Limits healing only; negative values pass unchanged. With 90 of 100 HP, healing 30 adds and
    // returns 10.
    value = std::min(value, std::max(GetMaxHP() - GetHP(), 0.f));
    (this->*layer).AddAttr(HP, value);
    return value;
}

void Attributes::SetShield(float value)
{
    // Brings the sum up to date first; otherwise the next getter would rebuild it and overwrite
    // the shield.
    FinalAttr();
    m_FinalAttr.Set(SHIELD, value);
}

AttributeChange::AttributeChange(Attributes& attributes, AttributeData Attributes::*layer, Values values)
    : m_Attributes(&attributes), m_Layer(layer)
{
    for (const auto& [type, value] : values) Add(type, value);
}

AttributeChange& AttributeChange::operator=(AttributeChange&& other) noexcept
{
    if (this == &other) return *this;
    // Subtracts the changes held so far before taking over new ones. `other` is left empty, so its
    // destructor subtracts nothing.
    End();
    m_Attributes = std::exchange(other.m_Attributes, {});
    m_Layer = other.m_Layer;
    m_Changes = other.m_Changes;
    m_Count = std::exchange(other.m_Count, 0);
    return *this;
}

void AttributeChange::Add(AttributeTypeEnum type, float value)
{
    if (!m_Attributes) return;
    (m_Attributes.Get()->*m_Layer).AddAttr(type, value);
    // Merges repeated types, so the 6 places limit the number of different types, not of calls.
    for (int i = 0; i < m_Count; ++i) {
        if (m_Changes[size_t(i)].first == type) return void(m_Changes[size_t(i)].second += value);
    }
    m_Changes.at(size_t(m_Count)) = {type, value};
    ++m_Count;
}

void AttributeChange::End()
{
    if (Attributes* attributes = m_Attributes.Get()) {
        for (int i = 0; i < m_Count; ++i)
            (attributes->*m_Layer).AddAttr(m_Changes[size_t(i)].first, -m_Changes[size_t(i)].second);
    }
    // With both members cleared, a second End or the destructor subtracts nothing more.
    m_Count = 0;
    m_Attributes = {};
}

}
