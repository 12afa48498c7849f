#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

#include <span>

namespace game {

class TargetableObject;

// Ids of rows in Residue.tsv. An id that only one source file uses is a constant of that file.
using ResidueId = int;
namespace Residues {
inline constexpr ResidueId SmallFire = 1001;
inline constexpr ResidueId LargeVenomPool = 2006;
}

// Data of a pool, fire or fog that stays on the ground or on a fighter after a hit. It harms fighters with its buffs.
class ResidueBaseData : public SceneEntityData {
public:
    explicit ResidueBaseData(int typeId); // 0: uses no table row

    float DurationTime = 0; // duration in seconds; 0: adds no buffs, stays until other code hides it
    float DamageRate = 0;   // seconds until the residue adds its buffs again
    float DamageRange = 0;  // radius in metres in which the residue harms fighters
    std::span<const int> BuffList;
    int SoundId = 0;
    int OtherDamageValue = 0;                // damage of the residue's explosion
    std::vector<int> ApplyDamageObjectTypes; // targets of the explosion, see SkillUtility::ApplyTypes

    Ref<engine::Entity> ParentEntity; // the residue is attached to this entity or to its child ParentTransform
    Ref<engine::SceneObject> ParentTransform;
    bool IsResetPositionAndRotation = false;
    Vec3 ResetPosition;
    Quat ResetRotation;
};

class ResidueBase : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Residue;
    // Creates a residue on the ground.
    static void Create(int residueId, Vec3 position, TargetableObject* attacker, engine::LayerMask targets);
    bool HurtsHeroes(Vec3 position) const;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnHide(bool isShutdown) override;
    ResidueBaseData& Data() const { return *m_Data; }
    void ExplodeAfter(float seconds); // after `seconds`, hits all targets in range once

private:
    void AddBuff(); // adds the residue's buffs to all targets in range
    bool IsForHeroes() const;

    ResidueBaseData* m_Data = nullptr;
    float m_IntervalTimer = 0, m_LifeTimer = 0;
    bool m_IsFading = false;
    int m_SoundEntityId = 0;
};

class Role1011SuperBombResidue : public ResidueBase { // a ring attached to a target; explodes after 2 s
protected:
    void OnShow(engine::EntityData& data) override;
};

class Boss_41010_Skill_3_Residue : public ResidueBase { // a fire where the Saw Man landed; explodes after 1.5 s
protected:
    void OnShow(engine::EntityData& data) override;
};

}
