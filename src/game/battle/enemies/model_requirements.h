#pragma once
#include <span>
#include <string>
#include <vector>

namespace game {

class EnemySkillReader;

// What a tree task requires of the enemy's model and of its skill's row. The packer checks this.
struct ModelRequirements {
    std::vector<std::string> Clips, Parts;
    // Minimum length of the skill's first clip in seconds, so that the task's last step still runs. For a skill
    // without a clip: minimum value of SkillDuration.
    float MinSeconds = 0;
    int MonsterIdIndex = -1; // index of a monster id in OtherParams; −1: OtherParams has no monster id
};

// A tree task that needs certain clips or parts of the enemy's model.
class ModelUser {
public:
    virtual ~ModelUser() = default;
    virtual void GetRequirements(ModelRequirements& requirements) const = 0;
    virtual void Read(EnemySkillReader&) {} // default: the task uses no numbers of the skill's row
};

// Returns the child objects that an enemy class uses in its model.
std::span<const char* const> ModelPartsOf(const std::string& className);

}
