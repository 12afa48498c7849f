#pragma once
#include "game/battle/combat/damage.h"
#include "game/core/enums/fighting.h"

#include <functional>

namespace game {

struct ShieldData {
    ShieldTypeEnum type = ShieldTypeEnum::COMMON;
    int numberMax = 0;                     // initial strength of the shield
    int number = 0;                        // remaining strength of the shield
    Hit damage = MakeHit();                // dealt to enemies nearby when a frost shield breaks
    float lifeDuration = 0, lifeTimer = 0; // duration and age of the shield in seconds; duration 0: unlimited
    // The shield loses decayIntervalValue percent of its initial strength every decayInterval seconds.
    float decayInterval = 0, decayIntervalTimer = 0, decayIntervalValue = 0;
    int brokenAddHp = 0; // HP that the fighter gets when the shield breaks

    ShieldData CopySelf() const;
};

// The shields of one fighter, at most one of each type. They absorb damage in the order in which they were added.
class ShieldManager : public engine::Pooled {
public:
    explicit ShieldManager(TargetableObject& owner) : m_Owner(owner) {}

    // Adds a shield. An existing shield of the same type remains, but gets the strength and damage of `shield` if
    // `shield` is stronger.
    void AddShield(const ShieldData& shield);
    int ConsumeShield(int damage); // returns the damage that was not absorbed
    void Update(float elapsed);
    void Clear();

    bool HasShied() const { return !m_Shields.empty(); } // also true for a broken shield until the next step
    const ShieldData* GetShield(ShieldTypeEnum type) const;
    int GetShield() const;                            // returns the remaining strength of all shields
    std::function<void(ShieldTypeEnum)> ShieldRemove; // called when the visual effect of a shield is removed

private:
    void Show(ShieldTypeEnum type);
    void RemoveEffect(ShieldTypeEnum type);
    void ShieldBroken(ShieldData shield);

    TargetableObject& m_Owner;
    engine::PooledVector<ShieldData> m_Shields;
    engine::PooledSortedMap<ShieldTypeEnum, int> m_Effects;
};

}
