#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/view.h"

#include <functional>
#include <vector>

namespace game {

// Text for the level of a hero or weapon: "5 / 20".
std::string LevelText(int level, int limit, int highest);

// Shows a hero's name, stars, combat power, attributes with their grades, and skills.
class RoleInfoBanner : public View {
public:
    using View::View;
    std::function<void(int index)> OnSkill;

    // `before`: the hero before the upgrade, from whose values the numbers count up; null: no animation.
    // isSkillArriving: keeps the skill list unchanged until UnLockAni is called.
    void Show(const VONewRoleInfo& role, const VONewRoleInfo* before, bool isSkillArriving);
    void UnLockAni();
    Widget& GetSkillPos(int skillId); // the button of this skill

private:
    void ShowAttributes(const VONewRoleInfo& role, const VONewRoleInfo& before);

    std::vector<VONewRoleSkillInfo> m_Skills;
};

}
