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

// The page where the player upgrades a hero, with tabs for attributes, weapon and skills. For a hero that the player
// does not own, it shows the highest attributes and how to get the hero.
class RoleEquipCultivateForm : public GameForm {
public:
    static std::any Sample();
    Widget& GetSkillPos(int skillId); // button of this skill; the icon of a new skill flies to it
    void PlayUnLockSkillAni();        // called when the icon of a new skill has reached its button

private:
    void Bind() override;
    void BindGrowth();
    void OnOpened() override;
    void OnClosed() override;
    void Refresh() override;
    void OnRoleSwitch(int roleId);
    void OnReturn();
    void BindDots(); // connects the shown hero's red dots to their markers

    void PlayLightEffect(const char* effect); // plays a light effect around the hero
    void ShowUpgrade(const char* effect);     // after an upgrade: plays effect and animation, shows the new values
    void ShowGains(const VONewRoleInfo& before, const VONewRoleInfo& now);
    void PlayFigureAni();
    void BreakThrough(const DBRoleBreakThroughEvent& event);

    RoleEquipCultivateFormData m_Data;
    bool m_IsOwn = false;
    std::optional<VONewRoleInfo> m_ShownHero; // hero as last shown; the numbers count up from its values
    Ref<Widget> m_Gains;                      // panel with the gains of the last upgrades
    VONewRoleInfo m_HeroBeforeGains;          // hero before the first of these upgrades
    bool m_IsSkillArriving = false;           // true: delay the skill list until the new skill's icon has arrived
    bool m_IsCanUpLoadArchives = false;       // true after a change on this page: closing it starts a cloud backup
    double m_AnimationEndTime = 0;            // real time in seconds when the upgrade animation ends

    RoleSwitchList* m_Switch = nullptr;
    RoleInfoBanner* m_Banner = nullptr;
    RoleBottomPanel* m_Bottom = nullptr;
    RoleBottomArmsPanel* m_NotOwnedPanel = nullptr;
    RoleUpPanel* m_UpgradePanel = nullptr;
    RoleArmsPanel* m_Arms = nullptr;
    RoleSkillContentPanel* m_Skills = nullptr;
};

}
