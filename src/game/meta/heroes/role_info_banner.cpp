/*
 * Fills the hero banner from a role view and lets numbers count up from an earlier state of the
 * same hero. Show writes the texts, passes the attributes to ShowAttributes and stores the skills
 * in m_Skills. The skill buttons are built from that stored list by UnLockAni, either at once or
 * later when the caller asks for it, and GetSkillPos searches the same list. So Show has to come
 * before both.
 */
#include "game/meta/heroes/role_info_banner.h"

#include "engine/app/texts.h"
#include "game/core/enums/attributes.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/meta/heroes/role_formula.h"
#include "game/meta/heroes/skill_button.h"
#include "game/ui/number_text.h"

#include <algorithm>

namespace game {

using engine::Text;

namespace {

struct AttributeRow {
    AttributeTypeEnum Type;
    const char *Title, *Suffix;
};
// The order sets the order of the cells and must match the order of RoleScore in the hero's table
// row, because ShowAttributes uses one index for both.
constexpr AttributeRow AttributeRows[] = {{AttributeTypeEnum::ATTACK, "text_role_attribute_attack", ""},
                                          {AttributeTypeEnum::HP, "text_role_attribute_hp", ""},
                                          {AttributeTypeEnum::DEFENSE, "text_role_attribute_defense", ""},
                                          {AttributeTypeEnum::ATTACK_SPEED, "text_role_attribute_attackspeed", ""},
                                          {AttributeTypeEnum::CRIT_RATE, "text_role_attribute_critrate", "%"},
                                          {AttributeTypeEnum::CRIT_BOOST, "text_role_attribute_criticaldamage", "%"}};

// Returns an attribute as the player sees it: attacks per second, not seconds per attack; others as whole numbers.
float DisplayedValue(const VOAttributeInfo& info, AttributeTypeEnum type)
{
    const float value = info.GetValue(type);
    // A stored 0.5 seconds per attack becomes 2; zero or less gives 0 and avoids the division. The
    // other values lose their decimals here, so a change from 10.2 to 10.9 counts as no change in
    // ShowAttributes.
    return type == AttributeTypeEnum::ATTACK_SPEED ? (value > 0 ? 1 / value : 0) : float(int(value));
}

const char* Grade(int score)
{
    constexpr const char* grades[] = {"text_role_attribute_score_c", "text_role_attribute_score_b",
                                      "text_role_attribute_score_a", "text_role_attribute_score_s",
                                      "text_role_attribute_score_ss"};
    // Scores 3 to 7 pick c, b, a, s and ss, so 5 reads grades[2], which is a. Scores outside this
    // range get d, which also keeps the index inside the array.
    return score < 3 || score > 7 ? "text_role_attribute_score_d" : grades[score - 3];
}

}

std::string LevelText(int level, int limit, int highest)
{
    // The second number is the lower of both limits: level 5 with limit 40 and highest 30 reads "5
    // / 30". At the highest level a text replaces it.
    return Format("{0} / {1}", level,
                  level == highest ? Text("text_role_1_levelmax") : std::to_string(std::min(limit, highest)));
}

void RoleInfoBanner::Show(const VONewRoleInfo& role, const VONewRoleInfo* before, bool isSkillArriving)
{
    At("roleName").SetText(role.RoleName);
    At("roleType").SetPicture(role.RoleProfessionImage);
    At("roleTypeText").SetText(role.LocationCareer);
    At("roleStar").SetPage(role.RoleStar);
    At("level").SetText(LevelText(role.RoleLevel, role.RoleMaxLevel, GetDRRoleBaseNew(role.RoleId).RoleLevel.at(1)));
    // Without an earlier state the count starts at its own end value, so the number stands still.
    CountUp("combatPower_value", float((before ? before : &role)->RoleCE), float(role.RoleCE));
    ShowAttributes(role, before ? *before : role);
    // Stored even if the list must not change yet, because UnLockAni fills the list from it later.
    m_Skills = role.SkillInfoList;
    if (!isSkillArriving) UnLockAni();
}

void RoleInfoBanner::ShowAttributes(const VONewRoleInfo& role, const VONewRoleInfo& before)
{
    const VOAttributeInfo now = RoleFormula::GetRoleTotalAttributeInfo(role),
                          previous = RoleFormula::GetRoleTotalAttributeInfo(before);
    const Ints& scores = GetDRRoleBaseNew(role.RoleId).RoleScore;
    At("propertyList").SetCells(int(std::size(AttributeRows)), [&](int i, Widget& cell) {
        const float from = DisplayedValue(previous, AttributeRows[i].Type),
                    to = DisplayedValue(now, AttributeRows[i].Type);
        // Pages count from 0 and scores from 1: score 3 selects page 2.
        cell.SetPage("quality", scores.at(size_t(i)) - 1);
        cell.At("propertyName").SetText(Text(AttributeRows[i].Title));
        cell.At("typeLevel").SetText(Text(Grade(scores[size_t(i)])));
        CountUp("propertyList." + std::to_string(i) + ".typeValue", from, to,
                [end = AttributeRows[i].Suffix](float value) { return UIExtension::GetString(value, 1) + end; });
        // Compares the rounded values that the player sees, so the effect doesn't play for a
        // change that is invisible in the text.
        if (from == to) return;
        cell.Play("up");
        cell.At("effect_d").PlayEffect();
    });
}

void RoleInfoBanner::UnLockAni()
{
    FillList("skills", m_Skills, [this](Widget& cell, const VONewRoleSkillInfo& skill, int index) {
        cell.SetName("skill_" + std::to_string(index));
        auto& button = ViewOf<SkillButton>(cell);
        button.OnPick = [this, index] { OnSkill(index); };
        button.Show(skill);
    });
}

Widget& RoleInfoBanner::GetSkillPos(int skillId)
{
    const auto skill =
        std::find_if(m_Skills.begin(), m_Skills.end(), [&](const auto& item) { return item.SkillId == skillId; });
    // A skill that the hero doesn't have falls back to the first button.
    const int index = skill == m_Skills.end() ? 0 : int(skill - m_Skills.begin());
    At("skills").ScrollTo(index);
    return At("skills").Cell(index);
}

}
