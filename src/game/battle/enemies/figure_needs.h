#pragma once
#include <span>
#include <string>
#include <vector>

namespace game {

// What a tree task requires of the enemy's model and of its skill's row. The packer checks this.
struct FigureNeeds {
    std::vector<std::string> Clips, Parts;
    size_t Numbers = 0; // number of values required in OtherParams
    // Minimum seconds of the first clip, so that the last step still runs. Without a clip: of SkillDuration.
    float Seconds = 0;
    int Called = -1; // index in OtherParams of a monster's id; −1: no such value
};
class NeedsFigure {
public:
    virtual ~NeedsFigure() = default;
    virtual void Tell(FigureNeeds& needs) const = 0;
};

// Returns the child objects that an enemy class uses in its model.
std::span<const char* const> PartsOf(const std::string& className);

}
