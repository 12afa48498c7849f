#pragma once
#include <span>
#include <string>
#include <vector>

namespace game {

// What a task of a tree wants of the figure that it moves, and of its skill's row. Packing looks whether it is there.
struct FigureNeeds {
    std::vector<std::string> Clips, Parts;
    size_t Numbers = 0; // entries of OtherParams
    // That its first clip must last, or what is planned last never comes. Without a clip: its row's SkillDuration.
    float Seconds = 0;
    int Called = -1; // which of these numbers is an enemy
};
class NeedsFigure {
public:
    virtual ~NeedsFigure() = default;
    virtual void Tell(FigureNeeds& needs) const = 0;
};

// The parts that an enemy's class looks for.
std::span<const char* const> PartsOf(const std::string& className);

}
