#include "game/meta/heroes/skill_button.h"

#include "game/data/rows/heroes.h"

namespace game {

std::string SkillLevelText(const VONewRoleSkillInfo& skill)
{
    const int added = skill.DRRoleSkill->SkillLevel - skill.SkillLevel; // levels added by relics, within the maximum
    return std::to_string(skill.SkillLevel) + (added > 0 ? Format(" [color=green]+{0}[/color]", added) : "");
}

void SkillButton::Bind()
{
    At("redTag.effect").SetVisible(false); // hidden until a red dot is bound to it
    BindClick("", [this] {
        if (OnPick) OnPick();
    });
}

void SkillButton::Show(const VONewRoleSkillInfo& skill)
{
    Root().SetPage("skillUnLuck", skill.IsUnlock);
    At("skillIcon").SetPicture(skill.SkillIcon);
    At("skillLevel").SetText(SkillLevelText(skill));
    At("title").SetValues(skill.SkillUnlock);
}

}
