#pragma once
#include "game/battle/actors/targetable_object.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

namespace engine {
class MeshRenderer;
}

namespace game {

namespace Story {
struct BattleStoryCarHpUpdateResponseEventArgs { // after each hit
    int CurrentHp = 0;
};
}

class BattleStoryGuardCarEntityData : public TargetableObjectData {
public:
    BattleStoryGuardCarEntityData(int curHp, int maxHp);
};

// How the car looks, from whole to wreck: a mesh for each stage, and something that smokes or burns.
class BattleStoryGuardCarDamageControl : public engine::Component {
public:
    void OnStart() override;
    void ChangeDamage(int index);
    void Fields(Archive& a) override;

private:
    std::string m_DefaultMesh;
    std::vector<std::string> m_DamageMeshArr;   // models
    std::vector<std::string> m_DamageEffectArr; // children
    int m_CurDamageIndex = -1;
};

// What the heroes guard. The dead beat on its children with the tag "GuardAttackTarget".
class BattleStoryGuardCarEntity : public TargetableObject {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;

    void ApplyDamage(const Hit& hit) override;
    void AddEffect(); // it burns a little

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
