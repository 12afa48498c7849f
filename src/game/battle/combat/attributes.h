#pragma once
#include "engine/base/ref.h"
#include "game/core/enums/attributes.h"

#include <array>
#include <initializer_list>
#include <utility>

namespace game {

class VOAttributeInfo;

// One layer of Attributes: 16 values. Factors such as MAX_HP_MULTIPLE are 1 in the base layer. The values of all
// other layers are added to the base layer.
class AttributeData {
public:
    float Get(AttributeTypeEnum type) const { return float(m_Values[Index(type)]); }
    void Set(AttributeTypeEnum type, float value)
    {
        m_Values[Index(type)] = value;
        InvalidateSum();
    }
    void AddAttr(AttributeTypeEnum type, double value)
    {
        m_Values[Index(type)] += value;
        InvalidateSum();
    }
    void Reset()
    {
        m_Values = {};
        InvalidateSum();
    }

private:
    static size_t Index(AttributeTypeEnum type) { return size_t(type) <= 10 ? size_t(type) - 1 : size_t(type) - 91; }
    void InvalidateSum()
    {
        if (m_IsSummed) *m_IsSummed = false;
    }

    std::array<double, 16> m_Values{}; // of type double, so that subtracting an added value restores the old one
    bool* m_IsSummed = nullptr;
    friend class Attributes;
};

// All attributes of a fighter. Each source of changes writes its own layer. FinalAttr returns the sum of all layers,
// recalculated on the first call after a change.
class Attributes : public engine::RefTarget {
public:
    Attributes();
    explicit Attributes(const VOAttributeInfo& base);
    Attributes(const Attributes&) = delete;

    AttributeData BaseAttr, BuffAttr, StrengthAttr, ConsumeAttr, TalentAttr, ChipAttr, RelicAttr;
    const AttributeData& FinalAttr() const;

    float GetMaxHP() const;
    float GetHP() const; // returns the current HP (0–GetMaxHP()), the sum of the HP in BaseAttr, BuffAttr and so on
    float GetAttack() const;
    float GetAttackSpeed() const; // returns an interval, not a speed: the seconds between two attacks
    float GetBaseAttackSpeed() const { return BaseAttr.Get(AttributeTypeEnum::ATTACK_SPEED); }
    float GetDefense() const;
    float GetMoveSpeed() const;
    float GetShield() const;
    float GetCritRate() const; // percent, like GetCritBoost and GetCritResist
    float GetCritBoost() const;
    float GetCritResist() const;

    void SetShield(float value); // sets the shield; the value is lost when any attribute changes
    // Every change of HP uses this function. It does not heal above the maximum. Returns the actual change.
    float ChangeHP(float value, AttributeData Attributes::*layer = &Attributes::ConsumeAttr);
    void AddHP(float value) { ChangeHP(value); }
    void ConsumeHP(float value) { ChangeHP(-value); }
    void AddShield(float value) { ConsumeAttr.AddAttr(AttributeTypeEnum::SHIELD, value); }
    void ConsumeShield(float value) { ConsumeAttr.AddAttr(AttributeTypeEnum::SHIELD, -value); }

private:
    mutable AttributeData m_FinalAttr;
    mutable bool m_IsSummed = false;
};

// Adds values to one layer of a fighter's attributes. Its destructor subtracts them again.
class AttributeChange {
public:
    using Values = std::initializer_list<std::pair<AttributeTypeEnum, float>>;

    AttributeChange() = default;
    AttributeChange(Attributes& attributes, AttributeData Attributes::*layer, Values values = {});
    AttributeChange(AttributeChange&& other) noexcept { *this = std::move(other); }
    AttributeChange& operator=(AttributeChange&& other) noexcept;
    ~AttributeChange() { End(); }

    void Add(AttributeTypeEnum type, float value);
    void MakePermanent() { m_Attributes = {}; } // makes the change permanent: the destructor no longer subtracts it
    void End();

private:
    engine::Ref<Attributes> m_Attributes;
    AttributeData Attributes::*m_Layer = nullptr;
    std::array<std::pair<AttributeTypeEnum, double>, 6> m_Changes; // changes, at most 6; Add throws if there are more
    int m_Count = 0;
};

}
