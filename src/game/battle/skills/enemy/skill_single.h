#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/battle/combat/damage.h"
#include "game/battle/combat/skill_range.h"
#include "game/core/engine_names.h"
#include "game/core/entity_kinds.h"

#include <span>

namespace game {

class TargetableObject;

enum class SkillMoveType { NONE, STRAIGHT_LINE, BEZIER_CURVE, FOLLOW_MOVE };
enum class SkillDamageType { NONE, TIMEINTERVAL, MOVEEND }; // when a projectile deals damage

// A kind of projectile that enemies throw, shoot or drop: its movement, its effects and what it leaves behind.
struct SkillSingleKind {
    const char* Name; // name of the kind, for example "SkillAcidMucusEntity"
    int SkillId = 0;  // id of the only skill that uses this kind of projectile; 0: all other skills
    SkillMoveType MoveType = SkillMoveType::BEZIER_CURVE;
    SkillDamageType DamageType = SkillDamageType::MOVEEND;
    bool IsShowSkillRange = false;            // true: shows a red warning area where the projectile will land
    int TrailEffect = 0, TrailSound = 0;      // ids of the effect and sound while the projectile flies
    int LandingEffect = 0, LandingSound = 0;  // effect and sound where the projectile deals damage
    int Residue = 0;                          // id of the residue that the projectile leaves; 0: no residue
    bool HasDirectDamage = true;              // false: only the residue on the ground does damage
    float DamageDelay = 0.1f;                 // seconds from the projectile's hit to the damage
    float DamageDepth = 0;                    // metres from the projectile down to its damage area
    float BezierHight = 0;                    // height of the flight curve in metres; 0: set by the throwing skill
    engine::EntityClass (*Class)() = nullptr; // subclass, must call SkillOver; null: SkillSingleBaseEntity
    static const SkillSingleKind& Get(std::string_view name, int skillId = 0);
};

struct SkillSingleBaseData : SceneEntityData {
    SkillSingleBaseData(std::string_view kind, std::string_view assetName, int skillId = 0);

    const SkillSingleKind& Kind;
    int SkillId; // id of the skill; 0: the projectile does not damage objects in the scene
    Ref<engine::SceneObject> TargetTrans;
    // The projectile ends after MoveTime seconds or MaxDistance metres; 0: no limit. If MoveTime is 0, the duration
    // of a curved flight depends on Speed.
    float Speed = 0, MoveTime = 0, MaxDistance = 0;
    float RotaSpeed = 0;   // turn towards the target in degrees per step
    float BezierHight = 2; // metres: height of the flight curve; 0: depends on the curve's length
    Vec3 TargetPos;        // end of the flight curve, if MaxDistance is 0
    float DamageIntervalTime = 0;
    SkillDamageCountType SkillDamageType = SkillDamageCountType::SECTOR;
    float DamageRange1 = 0, DamageRange2 = 360;
    Hit damageInfo;
    std::span<const int> ApplyDamageObjectTypes; // types of targets from the skill's row; empty: all on TargetLayer
    std::vector<int> OtherParams;                // more values from the skill's row, for projectiles with own classes
};
float FlightSeconds(float speed, float distance); // duration of a flight on a curve, in seconds
// Shows a red warning area on the path of a projectile, from its first hit to its last hit, for `seconds`.
void ShowHitWarning(const SkillSingleBaseData& thrown, float seconds);
void ShowSingleSKill(std::shared_ptr<SkillSingleBaseData> data);

class SkillSingleBaseEntity : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillObject;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

    virtual void InitProperty() {} // called before the projectile aims
    virtual void MoveOver() {}     // called when the projectile's movement ends
    virtual void OnApplySkill();
    void SkillOver() { m_Flight.IsSkillOver = true; }
    // hits the targets at `position`, or the obstacle at which the projectile was thrown
    void SkillDamage(Vec3 position);
    void StrikeAround(Vec3 position, SkillDamageCountType shape, float first, float second);
    bool StrikeGuarded(); // hits the object that heroes guard; false: the projectile has another target
    SkillSingleBaseData& Data() const { return *m_Data; }

private:
    struct Flight {
        float MoveDis = 0, MoveTicker = 0, InterValTimeCount = 0;
        float Progress = 0, Offset = 0; // progress on the flight curve, 0–1; its increase per step
        Vec3 StartPoint, CenterPoint, EndPoint;
        bool IsEndMove = false, IsSkillOver = false, IsApplyDamage = false;
    };
    void Aim();
    void Move(float elapsed);
    void MoveOnCurve();

    SkillSingleBaseData* m_Data = nullptr;
    Flight m_Flight;
};

}
