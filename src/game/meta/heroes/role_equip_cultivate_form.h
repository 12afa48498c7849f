#pragma once
#include "game/meta/heroes/cultivate_data.h"
#include "game/save/views/role_view.h"
#include "game/ui/game_form.h"

#include <any>
#include <optional>

namespace game {

class RoleArmsPanel;
class RoleBottomArmsPanel;
class RoleBottomPanel;
class RoleInfoBanner;
class RoleSkillContentPanel;
class RoleSwitchList;
class RoleUpPanel;
struct DBRoleBreakThroughEvent;

// Where a hero grows: what he is worth, what he can do, and what it takes to make him better. Whoever is not owned is
// shown as he could become, and where he is to be found.
class RoleEquipCultivateForm : public GameForm {
public:
    static std::any Sample();
    Widget& GetSkillPos(int skillId); // where a new skill has its place
    void PlayUnLockSkillAni();        // it has arrived there

private:
    void Bind() override;
    void BindGrowth();
    void Opened() override;
    void Closed() override;
    void Refresh() override;
    void OnRoleSwitch(int roleId);
    void OnReturn();
    void BindDots(); // of the hero who is shown

    void Shine(const char* effect); // about his figure
    void Grown(const char* effect); // the light, his pose, the new numbers
    void ShowGains(const VONewRoleInfo& before, const VONewRoleInfo& now);
    void PlayFigureAni();
    void BreakThrough(const DBRoleBreakThroughEvent& event);

    RoleEquipCultivateFormData m_Data;
    bool m_IsOwn = false;
    std::optional<VONewRoleInfo> m_Shown; // to count from
    bool m_IsSkillWon = false;            // the skills wait until it has flown to them
    bool m_IsCanUpLoadArchives = false;   // something was changed here
    double m_PoseEnds = 0;                // real time

    RoleSwitchList* m_Switch = nullptr;
    RoleInfoBanner* m_Banner = nullptr;
    RoleBottomPanel* m_Bottom = nullptr;
    RoleBottomArmsPanel* m_Lock = nullptr;
    RoleUpPanel* m_Up = nullptr;
    RoleArmsPanel* m_Arms = nullptr;
    RoleSkillContentPanel* m_Skills = nullptr;
};

}
