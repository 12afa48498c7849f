#pragma once
#include "engine/world/object.h"
#include "game/core/engine_names.h"

namespace game {

class Enemy;

// On an enemy's object: what is seen and heard of its clips, and when. One list for bodies with bones and baked ones.
class SkillEffectControl : public engine::Component {
public:
    struct SkillEfffectMapping {
        std::string SkillClipName;
        float At = 0.45f; // a share of the clip; this is when blows land
        int EffecID = 0, Sound = 0;
        std::string Call, Node;  // an operation of the enemy; a part of its figure, none: where it stands
        engine::Vec3 Place;      // from there, in metres, ahead is z
        float LifeTime = 3;      // seconds
        bool IsAttached = false; // the effect goes with it
        int Shown = 0;           // the attached effect of the last time
        int WhileBuff = 0;       // only while it holds a buff of this type; below 0: only without it
        void Fields(engine::Archive& a);
    };
    int AttackSoundId = 0; // it lifts its arm for a blow
    std::vector<SkillEfffectMapping> SkillEfffectMappingList;

    int GetEffectIDbySkillName(const std::string& skillName) const; // 0: none
    void Show(Enemy& enemy, const std::string& skillName);          // all of that name, now
    void Follow(Enemy& enemy); // in every step: what its running clip has come to
    void Fields(engine::Archive& a) override;

private:
    void Show(Enemy& enemy, SkillEfffectMapping& mapping);
    std::string m_Clip;
    float m_Told = -1; // how much of it
};

}
