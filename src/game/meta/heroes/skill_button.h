#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/view.h"

#include <functional>

namespace game {

// One of a hero's skills, over the template SkillButton: its level, or what opens it.
class SkillButton : public View {
public:
    using View::View;
    std::function<void()> OnPick;

    void Show(const VONewRoleSkillInfo& skill);

private:
    void Bind() override;
};

std::string SkillLevelText(const VONewRoleSkillInfo& skill); // with what relics add: "3 +1"

}
