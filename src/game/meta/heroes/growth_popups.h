#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/game_form.h"

#include <any>
#include <functional>
#include <vector>

// Popups for upgrades of heroes and weapons: questions before a breakthrough, and messages after it.
namespace game {

struct RoleLevelUpTipsFormData {
    std::string RoleName;
    std::vector<int> RoleCEList; // combat power before and after the breakthrough
    std::vector<VOItemInfo> ConsumeItemInfoList;
    // Skill that the breakthrough unlocks; an already unlocked skill keeps its level.
    std::vector<VONewRoleSkillInfo> SkillInfoList;
    std::function<void()> ConfirmAction;
};
// Asks the player to confirm a hero's breakthrough.
class RoleLevelUpTipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
};

struct RoleLevelUpSuccessTipsFormData {
    std::vector<VONewRoleInfo> VORoleInfoList;           // the hero before and after the breakthrough
    std::vector<VONewRoleSkillInfo> VORoleSkillInfoList; // skill that the breakthrough unlocked or improved
    int ShowType = 0;                                    // SkillHandleType of DBRoleBreakThroughEvent
};
// Shown after a hero's breakthrough. The icon of a new skill flies to its button on the hero's page.
class RoleLevelUpSuccessTipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void OnCloseClick();
    void FlyTo(Widget& skillButton, std::function<void()> onArrival);
};

struct UpgradeSuccessTipsFormData {
    std::vector<VONewRoleInfo> VORoleInfos; // the hero before and after the upgrade
};
// Shown when a hero has reached a new star.
class UpgradeSuccessTipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
};

struct WeaponStarUpSuccessTipsFormData {
    int RoleId = 0, BeforeLvLimit = 0;
    VONewWeaponInfo WeaponInfo;
};
// Shown when a weapon has reached a new star.
class WeaponStarUpSuccessTipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
};

struct WeaponUpgradeGalleryData {
    VONewWeaponInfo VoNewWeaponInfo;
    int roleId = 0;
};
// Shows the weapon's appearance and special effects at higher stars.
class WeaponUpgradeGalleryForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Refresh() override;
    void ToggleDetails(int index); // shows or hides the details of an entry
};

// Lists the rewards for a hero's breakthroughs. Open needs a VOBreakthroughRewardInfo.
class BreakthroughRewardForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Refresh() override;
};

}
