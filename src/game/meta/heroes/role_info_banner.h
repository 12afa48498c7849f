#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/view.h"

#include <functional>
#include <vector>

namespace game {

std::string LevelText(int level, int limit, int highest); // of a hero or his weapon

// Who the hero is and what he is worth: stars, power, attributes with their grades, skills.
class RoleInfoBanner : public View {
public:
    using View::View;
    std::function<void(int place)> OnSkill;

    // Numbers run up from those before. A skill that is just won waits for UnLockAni.
    void Show(const VONewRoleInfo& role, const VONewRoleInfo* before, bool isSkillWon);
    void UnLockAni();
    Widget& GetSkillPos(int skillId); // the button of that skill

private:
    void ShowAttributes(const VONewRoleInfo& role, const VONewRoleInfo& before);

    std::vector<VONewRoleSkillInfo> m_Skills;
};

}
