#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/battle/combat/damage.h"
#include "game/battle/combat/skill_range.h"
#include "game/core/kinds.h"
#include "game/core/names.h"

namespace game {

class TargetableObject;

enum class SkillMoveType { NONE, STRAIGHT_LINE, BEZIER_CURVE, FOLLOW_MOVE };
enum class SkillDamageType { NONE, TIMEINTERVAL, MOVEEND }; // when it applies

// What enemies throw, fire and drop is one class; a kind is a row that says how it moves and what it leaves.
struct SkillSingleKind {
    const char* Name; // "SkillAcidMucusEntity"
    SkillMoveType MoveType = SkillMoveType::BEZIER_CURVE;
    SkillDamageType DamageType = SkillDamageType::MOVEEND;
    bool IsShowSkillRange = false; // red ground where it will land
    int Trail = 0, Landing = 0;    // effects: while it flies, where it applies
    float Wait = 0.1f;             // seconds from the effect to the hit
    static const SkillSingleKind& Get(const std::string& name);
};

struct SkillSingleBaseData : SceneEntityData {
    SkillSingleBaseData(const std::string& kind, const std::string& assetName);

    const SkillSingleKind& Kind;
    int SkillId = 0; // 0: spares the scene
    Ref<TargetableObject> AttackObject;
    engine::LayerMask TargetLayer = 0;
    Ref<engine::SceneObject> TargetTrans;
    float Speed = 0, MoveTime = 0, MaxDistance = 0; // metres and seconds after which it is over; 0: no limit
    float RotaSpeed = 0;                            // degrees a step towards its target
    float BezierHight = 2;                          // of a curve's control point; 0: by its length
    Vec3 TargetPos;                                 // a curve's end, without MaxDistance
    float DamageIntervalTime = 0;
    SkillDamageCountType SkillDamageType = SkillDamageCountType::SECTOR;
    float DamageRange1 = 0, DamageRange2 = 360;
    Hit damageInfo;
    std::vector<int> ApplyDamageObjectTypes; // empty: everybody on its layers
};

class SkillSingleBaseEntity : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillObject;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    struct Flight {
        float MoveDis = 0, MoveTicker = 0, InterValTimeCount = 0;
        float Progress = 0, Offset = 0; // along the curve, and what each step adds
        Vec3 StartPoint, CenterPoint, EndPoint;
        bool IsEndMove = false, IsSkillOver = false, IsApplyDamage = false;
    };
    void Aim();
    void Move(float elapsed);
    void MoveOnCurve();
    void OnApplySkill();
    void SkillDamage();

    SkillSingleBaseData* m_Data = nullptr;
    Flight m_Now;
};

}
