#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/game_form.h"

#include <any>
#include <functional>
#include <vector>

// What asks before a hero's great steps, and what celebrates them.
namespace game {

struct RoleLevelUpTipsFormData {
    std::string RoleName;
    std::vector<int> RoleCEList; // his power now and then
    std::vector<VOItemInfo> ConsumeItemInfoList;
    std::vector<VONewRoleSkillInfo> SkillInfoList; // what it opens; open already: it stays as it is
    std::function<void()> ConfirmAction;
};
// Shall he break through?
class RoleLevelUpTipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
};

struct RoleLevelUpSuccessTipsFormData {
    std::vector<VONewRoleInfo> VORoleInfoList;           // before and now
    std::vector<VONewRoleSkillInfo> VORoleSkillInfoList; // what it names
    int ShowType = 0;                                    // SkillHandleType of the breakthrough
};
// He has. A new skill flies to its place on his page.
class RoleLevelUpSuccessTipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Leave();
    void FlyTo(Widget& place, std::function<void()> there);
};

struct UpgradeSuccessTipsFormData {
    std::vector<VONewRoleInfo> VORoleInfos; // before and now
};
class UpgradeSuccessTipsForm : public GameForm { // his new star
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
};

struct WeaponStarUpSuccessTipsFormData {
    int RoleId = 0, BeforeLvLimit = 0;
    VONewWeaponInfo WeaponInfo;
};
class WeaponStarUpSuccessTipsForm : public GameForm { // his weapon's
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
};

struct WeaponUpgradeGalleryData {
    VONewWeaponInfo VoNewWeaponInfo;
    int roleId = 0;
};
class WeaponUpgradeGalleryForm : public GameForm { // how it looks with more stars, and what it learns
public:
    static std::any Sample();

private:
    void Bind() override;
    void Refresh() override;
    void Unfold(int place); // or fold it again
};

// What the breakthroughs of a hero have earned.
class BreakthroughRewardForm : public GameForm { // opened with a VOBreakthroughRewardInfo
public:
    static std::any Sample();

private:
    void Bind() override;
    void Refresh() override;
};

}
