#pragma once
#include <span>

namespace game {

class SkillNumbers;

// Every skill whose numbers are named, for whoever checks its line in the content.
struct SkillForm {
    int Skill;
    void (*Read)(SkillNumbers& row);
};
std::span<const SkillForm> HeroSkills();

}
