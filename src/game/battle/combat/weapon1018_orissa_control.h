#pragma once
#include "engine/world/object.h"
#include "game/battle/combat/damage.h"
#include "game/core/engine_names.h"

namespace game {

// A component of Orissa's hammer that holds the damage of her current attack, for colliders on the hammer.
class Weapon1018Attack : public engine::Component {
public:
    void SetDamage(const Hit& damage) { m_Damage = damage; }
    const Hit& Damage() const { return m_Damage; }

private:
    Hit m_Damage;
};

// Plays the animations of the hammer in Orissa's hand. Her own class deals the damage.
class Weapon1018Control : public engine::Component {
public:
    void PlayAttack(const Hit& damage); // swings the hammer forward and back
    void StartSpecilAttack();
    void EndSpecilAttack();
    void PlaySkill4();
    void SetDamage(const Hit& damage);
    Routine Attack(); // enables the hammer's collider for 1.5 seconds; nothing uses this yet

    void OnEnable() override;
    void OnDisable() override;

private:
    Routine AttackEffect();
    Scope m_Swing{m_Scope};
};

}
