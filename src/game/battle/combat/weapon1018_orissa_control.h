#pragma once
#include "engine/world/object.h"
#include "game/battle/combat/damage.h"
#include "game/core/engine_names.h"

namespace game {

// On Orissa's hammer: what her hits are, for whoever gives it a collider that asks.
class Weapon1018Attack : public engine::Component {
public:
    void SetDamage(const Hit& damage) { m_Damage = damage; }
    const Hit& Damage() const { return m_Damage; }

private:
    Hit m_Damage;
};

// Swings the hammer in her hand. She herself deals the blows.
class Weapon1018Control : public engine::Component {
public:
    void PlayAttack(const Hit& damage); // there and back
    void StartSpecilAttack();
    void EndSpecilAttack();
    void PlaySkill4();
    void SetDamage(const Hit& damage);

    void OnDisable() override;

private:
    Routine AttackEffect();
    Scope m_Swing{m_Scope};
};

}
