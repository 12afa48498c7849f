#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

#include <span>

namespace game {

class TargetableObject;

// Ids of Residue.tsv. Those that only one source file uses are constants of that file.
using ResidueId = int;
namespace Residues {
inline constexpr ResidueId SmallFire = 1001;
inline constexpr ResidueId LargeVenomPool = 2006;
}

// What stays on the ground, or on somebody, after a hit: a pool, a fire, a fog. Its buffs do the harm.
class ResidueBaseData : public SceneEntityData {
public:
    explicit ResidueBaseData(int typeId); // 0: without a row

    float DurationTime = 0; // seconds; without them it only lies there, until somebody hides it
    float DamageRate = 0;   // seconds from one hand-out of its buffs to the next
    float DamageRange = 0;  // metres
    std::span<const int> BuffList;
    int SoundId = 0;
    int OtherDamageValue = 0;                // of a burst
    std::vector<int> ApplyDamageObjectTypes; // whom a burst may hit, as in the rows of skills

    Ref<engine::Entity> ParentEntity; // it rides on that one, or on the child below; when that is gone it lies
    Ref<engine::SceneObject> ParentTransform;
    bool IsResetPositionAndRotation = false;
    Vec3 ResetPosition;
    Quat ResetRotation;
};

class ResidueBase : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Residue;
    // Places a residue on the ground.
    static void Leave(int residueId, Vec3 place, TargetableObject* attacker, engine::LayerMask targets);
    bool HurtsHeroes(Vec3 place) const;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;
    ResidueBaseData& Data() const { return *m_Data; }
    void BurstAfter(float seconds); // hits everybody in its range, once

private:
    void AddBuff(); // to everybody who stands there
    bool IsForHeroes() const;

    ResidueBaseData* m_Data = nullptr;
    float m_IntervalTimer = 0, m_LifeTimer = 0;
    bool m_IsFading = false;
    int m_SoundEntityId = 0;
};

class Role1011SuperBombResidue : public ResidueBase { // a ring on its target, which bursts after 2 s
protected:
    void OnShow(engine::EntityData& data) override;
};

class Boss_41010_Skill_3_Residue : public ResidueBase { // where the Saw Man came down: it glows, and goes off
protected:
    void OnShow(engine::EntityData& data) override;
};

}
