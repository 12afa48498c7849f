#pragma once
#include "engine/world/object.h"
#include "game/core/engine_names.h"

namespace game {

class Enemy;

// Lists the effects and sounds of an enemy's animation clips, baked or with bones, and when they start.
class SkillEffectControl : public engine::Component {
public:
    struct SkillEfffectMapping {
        std::string SkillClipName;
        float At = 0.45f; // share of the clip at which the effect starts; attacks hit at 0.45
        int EffecID = 0, Sound = 0;
        std::string Call, Node;  // Call: operation to run; Node: child object with the effect, empty: the enemy
        engine::Vec3 Offset;     // offset of the effect in metres, z: forward
        float LifeTime = 3;      // seconds until the effect disappears
        bool IsAttached = false; // the effect moves with the enemy
        int LastEffectId = 0;    // id of the last attached effect
        int WhileBuff = 0;       // buff that the enemy must have; negative: buff it must not have; 0: no condition
        void Fields(engine::Archive& a);
    };
    int AttackSoundId = 0; // sound when an attack begins
    std::vector<SkillEfffectMapping> SkillEfffectMappingList;

    int GetEffectIDbySkillName(const std::string& skillName) const; // 0: not found
    void Show(Enemy& enemy, const std::string& skillName);          // immediately shows effects of clip `skillName`
    void ShowDueEffects(Enemy& enemy); // call in every step: shows the effects that are due
    void Fields(engine::Archive& a) override;

private:
    void Show(Enemy& enemy, SkillEfffectMapping& mapping);
    std::string m_Clip;
    float m_HandledProgress = -1; // part of m_Clip, 0–1, whose effects have been shown
};

}
