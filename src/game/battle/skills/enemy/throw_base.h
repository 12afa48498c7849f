#pragma once
#include "game/battle/skills/enemy/enemy_skill.h"
#include "game/battle/skills/enemy/skill_single.h"

namespace game {

// The first half of all skills that send something at the heroes. ClassName is a kind of SkillSingleKind, the asset
// lies below Skill/.
struct ThrowBase : EnemySkillBaseAction {
    std::string ClassName, AssetName;
    float Speed = 5;
    void Fields(Archive& a) override;

    float Number(size_t i) const; // of its row
    std::shared_ptr<SkillSingleBaseData> Make(Vec3 from) const;
};

}
