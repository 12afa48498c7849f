#pragma once
#include "game/battle/actors/targetable_object.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

namespace engine {
class MeshRenderer;
}

namespace game {

namespace Story {
struct BattleStoryCarHpUpdateResponseEventArgs { // sent after each hit on the car
    int CurrentHp = 0;
};
}

class BattleStoryGuardCarEntityData : public TargetableObjectData {
public:
    BattleStoryGuardCarEntityData(int curHp, int maxHp);
};

// Shows the car's damage: a model and an effect (smoke or fire) for each damage stage.
class BattleStoryGuardCarDamageControl : public engine::Component {
public:
    void OnStart() override;
    void ChangeDamage(int index);
    void Fields(Archive& a) override;

private:
    std::string m_DefaultMesh;
    std::vector<std::string> m_DamageMeshArr;   // names of the models, one per damage stage
    std::vector<std::string> m_DamageEffectArr; // names of the children with the effects, one per damage stage
    int m_CurDamageIndex = -1;
};

// The car that the heroes guard. Zombies attack its children with the tag "GuardAttackTarget".
class BattleStoryGuardCarEntity : public TargetableObject {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;

    void ApplyDamage(const Hit& hit) override;
    void AddEffect(); // shows a fire on the car

private:
    void OnInit() override;
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    Routine HitFlash();

    engine::MeshRenderer* m_Renderer = nullptr;
    BattleStoryGuardCarDamageControl* m_DamageControl = nullptr;
    Ref<engine::RoutineRun> m_HitSequence;
    int m_EffectId = 0;
    bool m_IsBoomed = false;
};

}
