#pragma once
#include "engine/base/fields.h"
#include "game/battle/actors/scene_entity.h"
#include "game/core/entity_kinds.h"

namespace game {

enum class SkillDamageCountType { SECTOR = 1, RECTANGLE };

struct ShowSkillRangeData : SceneEntityData {
    SkillDamageCountType RangeType = SkillDamageCountType::SECTOR;
    float RangeNumber_1 = 0, RangeNumber_2 = 0; // radius and angle, or length and width
    bool IsRound = false;                       // a strip with a half circle before and after it
    float CompleteTime = 0;                     // seconds until it is full, which is when the skill lands
};

// The red warning on the ground: leave this place.
class ShowSkillRange : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillRange;

    bool Covers(engine::Vec3 place) const;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void Draw(); // its edge and area

    ShowSkillRangeData* m_Data = nullptr;
    float m_ShowTime = 0;
};

namespace SkillUtility {
void ShowSkillRange(float showTime, engine::Vec3 showPoint, SkillDamageCountType rangeType, float range1,
                    float range2, engine::Vec3 dir);
// What goes from here to there and strikes so far around itself.
void ShowSkillWay(float showTime, engine::Vec3 from, engine::Vec3 to, float radius);
}

}
