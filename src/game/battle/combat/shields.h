#pragma once
#include "game/battle/combat/damage.h"
#include "game/core/enums/fighting.h"

#include <functional>

namespace game {

struct ShieldData {
    ShieldTypeEnum type = ShieldTypeEnum::COMMON;
    int numberMax = 0;                     // the full amount, for the decay
    int number = 0;                        // what is left
    Hit damage = MakeHit();                // what a frost shield deals when it breaks
    float lifeDuration = 0, lifeTimer = 0; // seconds; a duration of 0 is endless
    float decayInterval = 0, decayIntervalTimer = 0, decayIntervalValue = 0; // percent of the full amount each time
    int brokenAddHp = 0;                                                     // healed when it breaks

    ShieldData CopySelf() const;
};

// The shields of one fighter: at most one of a kind, absorbing in the order in which they came.
class ShieldManager : public engine::Pooled {
public:
    explicit ShieldManager(TargetableObject& owner) : m_Owner(owner) {}

    void AddShield(const ShieldData& shield); // a weaker one of its kind takes over its amount and its burst
    int ConsumeShield(int damage);            // what is left for the HP
    void Update(float elapsed);
    void Clear();

    bool HasShied() const { return !m_Shields.empty(); } // broken ones included, until the next step
    const ShieldData* GetShield(ShieldTypeEnum type) const;
    int GetShield() const;              // all together
    std::function<void()> ShieldRemove; // the effect of a kind went

private:
    void Show(ShieldTypeEnum type);
    void RemoveEffect(ShieldTypeEnum type);
    void ShieldBroken(ShieldData shield);

    TargetableObject& m_Owner;
    engine::PooledVector<ShieldData> m_Shields;
    engine::PooledSorted<ShieldTypeEnum, int> m_Effects;
};

}
