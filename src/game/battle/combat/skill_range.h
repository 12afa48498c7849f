#pragma once
#include "engine/base/fields.h"
#include "game/battle/actors/scene_entity.h"
#include "game/core/entity_kinds.h"

namespace game {

enum class SkillDamageCountType { SECTOR = 1, RECTANGLE };

struct ShowSkillRangeData : SceneEntityData {
    SkillDamageCountType RangeType = SkillDamageCountType::SECTOR;
    float RangeNumber_1 = 0, RangeNumber_2 = 0; // radius (metres) and angle (degrees), or length and width (metres)
    bool IsRound = false;                       // true: a rectangle with a half circle at both ends
    float CompleteTime = 0;                     // seconds until the red area disappears, usually when the skill hits
};

// A red area on the ground. It warns the player that a skill will hit there.
class ShowSkillRange : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillRange;

    bool Covers(engine::Vec3 position) const;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void Draw(); // creates the red area and its edge

    ShowSkillRangeData* m_Data = nullptr;
    float m_ShowTime = 0;
};

namespace SkillUtility {
void ShowSkillRange(float showTime, engine::Vec3 showPoint, SkillDamageCountType rangeType, float range1,
                    float range2, engine::Vec3 dir);
// Warns of an attack that moves from one point to another and hits everything within `radius` metres of its path.
void ShowSkillPath(float showTime, engine::Vec3 from, engine::Vec3 to, float radius);
}

}
