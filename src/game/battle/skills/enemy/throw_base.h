#pragma once
#include "game/battle/skills/enemy/enemy_skill.h"
#include "game/battle/skills/enemy/skill_single.h"

namespace game {

// The setup task of all skills that throw or shoot something at the heroes. ClassName: the name of a SkillSingleKind.
// AssetName: an asset in the folder Skill.
struct ThrowBase : EnemySkillBaseAction {
    std::string ClassName, AssetName;
    float Speed = 5;
    void Fields(Archive& a) override;

    std::shared_ptr<SkillSingleBaseData> MakeProjectile(Vec3 from) const;
};

}
