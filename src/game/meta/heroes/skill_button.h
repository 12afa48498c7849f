#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/view.h"

#include <functional>

namespace game {

// A skill button, using the template SkillButton: shows the skill's level, or the hero level that unlocks the skill.
class SkillButton : public View {
public:
    using View::View;
    std::function<void()> OnPick;

    void Show(const VONewRoleSkillInfo& skill);

private:
    void Bind() override;
};

std::string SkillLevelText(const VONewRoleSkillInfo& skill); // level and bonus from relics: "3 +1"

}
