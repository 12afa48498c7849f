#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/view.h"

namespace game {

struct DRSkillChipLib;

// A hero's skills: what each does now and at its next level, its chips, and how to take it all back.
class RoleSkillContentPanel : public View {
public:
    using View::View;
    void Show(const VONewRoleInfo& role, bool isOwned);
    void Open(int place); // on this one of his skills
    bool GoBack();        // from the chips or the reset to the skill; false: the skill is shown

private:
    enum Page { Skill, ReSet, Chips };
    enum Upgrade { Possible, WantsRelics, Highest };

    void Bind() override;
    void Refresh() override;
    void ShowSteps(const VONewRoleSkillInfo& skill); // the levels that bring something new
    void ShowUpgrade(const VONewRoleSkillInfo& skill);
    void ShowChips(const VONewRoleSkillInfo& skill);
    void ShowChip(Widget& cell, const VONewRoleSkillInfo& skill, const DRSkillChipLib& chip);
    void Turn(Page page); // with its sound
    int SkillId() const { return m_Role.SkillInfoList.at(size_t(m_Place)).SkillId; }

    VONewRoleInfo m_Role;
    bool m_IsOwned = false;
    int m_Place = 0;
    int m_JustWorn = 0; // a chip; it shines once
};

}
