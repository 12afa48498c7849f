#pragma once
#include "engine/motion/particles.h"
#include "engine/world/template.h"
#include "game/battle/combat/areas.h"
#include "game/core/engine_names.h"

#include <functional>

namespace engine {
class MeshRenderer;
}

namespace game {

struct ObstacleUIHp {}; // event: from now on, hits on obstacles show their HP bars

// An obstacle that enemies can destroy, such as a barricade. Below half of its HP its damage is visible. Its children
// with the tag "Obstructions" are the points that enemies attack; they are removed when it is destroyed.
class DamageControl : public engine::Component, public IBeInjure {
public:
    using HpAction = std::function<void(int hp, int maxHp)>;

    void BeInjure(float damageValue) override;
    void SetHp(float hp); // sets the maximum and the current HP
    void BindUpdateHPAction(HpAction action) { m_UpdateHPAction = std::move(action); }
    void UpdateHpAction() const;
    float Hp() const { return hpNum; }

    void Fields(Archive& a) override;
    void OnStart() override;

private:
    void GetAttackTargetList();
    void DamageChangeLit();
    void DamageChangeIntense();
    void DamageChangeEx();
    void ShowBar(bool isShown) const;
    void ShowMesh(const std::string& model);
    void PlayAll(const std::vector<int>& effects, float seconds) const;
    Routine HitFlash();

    float tempHpNum = 100, hpNum = 100;                              // maximum and current HP
    std::vector<int> damageSoundId1, damageSoundId2, damageSoundId3; // sounds when hit, visibly damaged, destroyed
    std::vector<int> litEffect, damageEffect, exEffect;              // effects when hit, visibly damaged, destroyed
    std::vector<std::string> damageMeshs; // models of damaged obstacles; each next one is used by the next obstacle
    std::string exDamageMesh;             // model of the destroyed obstacle; empty: invisible

    engine::MeshRenderer* m_Render = nullptr;
    Ref<engine::ParticleSystem> m_InitialPS; // fire or smoke that stops when the obstacle is destroyed
    Ref<engine::SceneObject> m_AttackTargetParent;
    Ref<engine::RoutineRun> m_Flash;
    size_t m_StepsDone = 0; // number of times that the damage became visible; maximum: damageEffect.size()
    bool m_IsShowHp = false;
    HpAction m_UpdateHPAction;
};

}
