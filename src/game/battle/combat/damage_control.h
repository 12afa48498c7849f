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

struct ObstacleUIHp {}; // from now on hits show the obstacles' bars

// A thing of the scene that enemies break: a barricade, what a turret defends. It looks worse from half its HP on,
// and its places to be beaten at, children with the tag "Obstructions", go with it.
class DamageControl : public engine::Component, public IBeInjure {
public:
    using HpAction = std::function<void(int hp, int maxHp)>;

    void BeInjure(float damageValue) override;
    void SetHp(float hp); // full and current
    void BindUpdateHPAction(HpAction action) { m_UpdateHPAction = std::move(action); }
    void UpdateHpAction() const;
    float Hp() const { return hpNum; }

    void Fields(Archive& a) override;
    void OnStart() override;

private:
    void GetAttackTargetList();
    void DamageChangeLit(), DamageChangeIntense(), DamageChangeEx();
    void ShowBar(bool isShown) const;
    void ShowMesh(const std::string& model);
    void PlayAll(const std::vector<int>& effects, float seconds) const;
    Routine HitFlash();

    float tempHpNum = 100, hpNum = 100;
    std::vector<int> damageSoundId1, damageSoundId2, damageSoundId3; // a hit, a step towards ruin, the end
    std::vector<int> litEffect, damageEffect, exEffect;              // likewise; as many steps as damageEffect
    std::vector<std::string> damageMeshs;                            // models, one after another
    std::string exDamageMesh;                                        // the wreck; none: nothing is left

    engine::MeshRenderer* m_Render = nullptr;
    Ref<engine::ParticleSystem> m_InitialPS; // burns or smokes as long as it stands
    Ref<engine::SceneObject> m_AttackTargetParent;
    Ref<engine::RoutineRun> m_Flash;
    size_t m_StepsDone = 0;
    bool m_IsShowHp = false;
    HpAction m_UpdateHPAction;
};

}
