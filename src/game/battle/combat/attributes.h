#pragma once
#include "engine/base/living.h"
#include "game/core/enums/attributes.h"

#include <array>
#include <initializer_list>
#include <utility>

namespace game {

class VOAttributeInfo;

// Sixteen numbers of one source. In the base layer the multiples are 1, in the others what is added to them.
class AttributeData {
public:
    float Get(AttributeTypeEnum type) const { return float(m_Values[Place(type)]); }
    void Set(AttributeTypeEnum type, float value) { m_Values[Place(type)] = value, Changed(); }
    void AddAttr(AttributeTypeEnum type, double value) { m_Values[Place(type)] += value, Changed(); }
    void Reset() { m_Values = {}, Changed(); }

private:
    static size_t Place(AttributeTypeEnum type) { return size_t(type) <= 10 ? size_t(type) - 1 : size_t(type) - 91; }
    void Changed()
    {
        if (m_IsSummed) *m_IsSummed = false;
    }

    std::array<double, 16> m_Values{}; // so that what was added and taken back leaves no trace
    bool* m_IsSummed = nullptr;
    friend class Attributes;
};

// A fighter's numbers: each source of change writes its own layer, and the final one is their sum, worked out when it
// is read after a change.
class Attributes : public engine::Living {
public:
    Attributes();
    explicit Attributes(const VOAttributeInfo& base);
    Attributes(const Attributes&) = delete;

    AttributeData BaseAttr, BuffAttr, StrengthAttr, ConsumeAttr, TalentAttr, ChipAttr, RelicAttr;
    const AttributeData& FinalAttr() const;

    float GetMaxHP() const;
    float GetHP() const; // 0 to the maximum; the consume layer keeps the whole sum
    float GetAttack() const;
    float GetAttackSpeed() const; // seconds from one attack to the next
    float GetBaseAttackSpeed() const { return BaseAttr.Get(AttributeTypeEnum::ATTACK_SPEED); }
    float GetDefense() const;
    float GetMoveSpeed() const;
    float GetShield() const;
    float GetCritRate() const; // percent, as the boost and its resistance
    float GetCritBoost() const;
    float GetCritResist() const;

    void SetShield(float value); // until the next change
    // The only way to change health. Adds no more than is missing; returns the change.
    float ChangeHP(float value, AttributeData Attributes::*layer = &Attributes::ConsumeAttr);
    void AddHP(float value) { ChangeHP(value); }
    void ConsumeHP(float value) { ChangeHP(-value); }
    void AddShield(float value) { ConsumeAttr.AddAttr(AttributeTypeEnum::SHIELD, value); }
    void ConsumeShield(float value) { ConsumeAttr.AddAttr(AttributeTypeEnum::SHIELD, -value); }

private:
    mutable AttributeData m_FinalAttr;
    mutable bool m_IsSummed = false;
};

// A change that lasts as long as this: it takes back exactly what it gave.
class AttributeChange {
public:
    using Values = std::initializer_list<std::pair<AttributeTypeEnum, float>>;

    AttributeChange() = default;
    AttributeChange(Attributes& attributes, AttributeData Attributes::*layer, Values values = {});
    AttributeChange(AttributeChange&& other) noexcept { *this = std::move(other); }
    AttributeChange& operator=(AttributeChange&& other) noexcept;
    ~AttributeChange() { End(); }

    void Add(AttributeTypeEnum type, float value);
    void Keep() { m_Attributes = {}; } // the change becomes permanent
    void End();

private:
    engine::Ref<Attributes> m_Attributes;
    AttributeData Attributes::*m_Layer = nullptr;
    std::array<std::pair<AttributeTypeEnum, double>, 6> m_Given; // no change touches more
    int m_Count = 0;
};

}
