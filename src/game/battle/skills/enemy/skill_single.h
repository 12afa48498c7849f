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
enum class SkillDamageType { NONE, TIMEINTERVAL, MOVEEND }; // when it applies

// What enemies throw, fire and drop. A kind is a row that says how it moves, what is seen of it and what it leaves.
struct SkillSingleKind {
    const char* Name; // "SkillAcidMucusEntity"
    int SkillId = 0;  // the row of this skill alone; 0: of all others
    SkillMoveType MoveType = SkillMoveType::BEZIER_CURVE;
    SkillDamageType DamageType = SkillDamageType::MOVEEND;
    bool IsShowSkillRange = false;            // red ground where it will land
    int Trail = 0, TrailSound = 0;            // while it flies
    int Landing = 0, Sound = 0;               // where it applies
    int Residue = 0;                          // stays there
    bool IsHit = true;                        // else only what it leaves does harm
    float Wait = 0.1f;                        // seconds from the landing to the hit
    float Below = 0;                          // metres below itself that it hits
    float BezierHight = 0;                    // of its curve, whoever throws it; 0: he says
    engine::EntityClass (*Class)() = nullptr; // those that do more: they end themselves
    static const SkillSingleKind& Get(std::string_view name, int skillId = 0);
};

struct SkillSingleBaseData : SceneEntityData {
    SkillSingleBaseData(std::string_view kind, std::string_view assetName, int skillId = 0);

    const SkillSingleKind& Kind;
    int SkillId; // 0: spares the scene
    Ref<engine::SceneObject> TargetTrans;
    // The object ends after MoveTime seconds or MaxDistance metres. 0: no limit; a curve then takes its time from
    // Speed.
    float Speed = 0, MoveTime = 0, MaxDistance = 0;
    float RotaSpeed = 0;   // degrees per step towards its target
    float BezierHight = 2; // of a curve's control point; 0: by its length
    Vec3 TargetPos;        // a curve's end, without MaxDistance
    float DamageIntervalTime = 0;
    SkillDamageCountType SkillDamageType = SkillDamageCountType::SECTOR;
    float DamageRange1 = 0, DamageRange2 = 360;
    Hit damageInfo;
    std::span<const int> ApplyDamageObjectTypes; // of its row; empty: everybody on its layers
    std::vector<int> OtherParams;                // of those that do more
};
float FlightSeconds(float speed, float distance); // over a curve
// Red ground where something that strikes as it flies does so: from its first blow to the end of its last.
void AnnounceBlows(const SkillSingleBaseData& thrown, float seconds);
void ShowSingleSKill(std::shared_ptr<SkillSingleBaseData> data);

class SkillSingleBaseEntity : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillObject;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

    virtual void InitProperty() {} // shown, before it aims
    virtual void MoveOver() {}     // its way has ended
    virtual void OnApplySkill();
    void SkillOver() { m_Now.IsSkillOver = true; }
    void SkillDamage(Vec3 place); // its area from there, or what it was thrown at
    void StrikeAround(Vec3 place, SkillDamageCountType shape, float first, float second);
    bool StrikeGuarded(); // the thing that the heroes guard
    SkillSingleBaseData& Data() const { return *m_Data; }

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

    SkillSingleBaseData* m_Data = nullptr;
    Flight m_Now;
};

}
