#pragma once
#include "engine/base/fields.h"
#include "engine/draw/mesh.h"
#include "game/battle/actors/scene_entity.h"
#include "game/core/kinds.h"

#include <tuple>

namespace game {

enum class SkillDamageCountType { SECTOR = 1, RECTANGLE };

struct ShowSkillRangeData : SceneEntityData {
    SkillDamageCountType RangeType = SkillDamageCountType::SECTOR;
    float RangeNumber_1 = 0, RangeNumber_2 = 0; // radius and angle, or length and width
    float CompleteTime = 0;                     // seconds until it is full, which is when the skill lands
};

// The red warning on the ground: leave this place.
class ShowSkillRange : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillRange;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void Draw(); // its edge and area

    ShowSkillRangeData* m_Data = nullptr;
    std::tuple<SkillDamageCountType, float, float> m_Drawn; // the form that it has already
    engine::MeshRef m_Shape;
    float m_ShowTime = 0;
};

namespace SkillUtility {
void ShowSkillRange(float showTime, engine::Vec3 showPoint, SkillDamageCountType rangeType, float range1,
                    float range2, engine::Vec3 dir);
}

// On an enemy's object: which effect goes with a clip or a skill, and where.
class SkillEffectControl : public engine::Component {
public:
    struct SkillEfffectMapping {
        std::string SkillClipName;
        int EffecID = 0;
        float LifeTime = 3, Ahead = 0; // seconds, metres
        bool IsAttached = false;       // goes with the enemy
        void Fields(engine::Archive& a)
        {
            a("SkillClipName", SkillClipName)("EffecID", EffecID)("LifeTime", LifeTime)("Ahead", Ahead);
            a("IsAttached", IsAttached);
        }
    };
    std::vector<SkillEfffectMapping> SkillEfffectMappingList;

    int GetEffectIDbySkillName(const std::string& skillName) const; // 0: none
    void Show(const std::string& skillName) const;                  // by its marks in the clips
    void Fields(engine::Archive& a) override { a("SkillEfffectMappingList", SkillEfffectMappingList); }
};

}
