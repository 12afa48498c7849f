#pragma once
#include "engine/world/object.h"
#include "game/core/engine_names.h"

namespace game {

class Enemy;

// Lists the effects and sounds of an enemy's animation clips, with their times. Works for baked clips and for bones.
class SkillEffectControl : public engine::Component {
public:
    struct SkillEfffectMapping {
        std::string SkillClipName;
        float At = 0.45f; // when the effect starts, as a share of the clip; 0.45: attacks hit
        int EffecID = 0, Sound = 0;
        std::string Call, Node;  // operation of the enemy; child object, empty: the enemy itself
        engine::Vec3 Place;      // offset in metres, z: forward
        float LifeTime = 3;      // seconds
        bool IsAttached = false; // the effect moves with the enemy
        int Shown = 0;           // id of the last attached effect
        int WhileBuff = 0;       // buff type that the enemy must have; below 0: must not have
        void Fields(engine::Archive& a);
    };
    int AttackSoundId = 0; // sound when an attack begins
    std::vector<SkillEfffectMapping> SkillEfffectMappingList;

    int GetEffectIDbySkillName(const std::string& skillName) const; // 0: not found
    void Show(Enemy& enemy, const std::string& skillName);          // shows all effects of this clip immediately
    void Follow(Enemy& enemy); // call in every step: shows the effects that are due
    void Fields(engine::Archive& a) override;

private:
    void Show(Enemy& enemy, SkillEfffectMapping& mapping);
    std::string m_Clip;
    float m_HandledShare = -1; // share of m_Clip whose effects were shown
};

}
