#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/view.h"

namespace game {

struct DRSkillChipLib;

// Shows a hero's skills: their current and next level, their chips, and the page that resets a skill.
class RoleSkillContentPanel : public View {
public:
    using View::View;
    void Show(const VONewRoleInfo& role, bool isOwned);
    void Open(int index); // shows the skill at this index of the hero's skill list
    bool GoBack();        // goes back to the page of the skill; false: this page was already open

private:
    enum Page { Skill, ReSet, Chips };
    enum Upgrade { Possible, NeedsRelics, Highest };

    void Bind() override;
    void Refresh() override;
    void ShowSteps(const VONewRoleSkillInfo& skill); // lists the levels with a new special effect
    void ShowUpgrade(const VONewRoleSkillInfo& skill);
    void ShowChips(const VONewRoleSkillInfo& skill);
    void ShowChip(Widget& cell, const VONewRoleSkillInfo& skill, const DRSkillChipLib& chip);
    void ShowPage(Page page); // plays a sound and changes the page
    int SkillId() const { return m_Role.SkillInfoList.at(size_t(m_SkillIndex)).SkillId; }

    VONewRoleInfo m_Role;
    bool m_IsOwned = false;
    int m_SkillIndex = 0;
    int m_NewChip = 0; // id of a chip that was just equipped: plays its effect once
};

}
