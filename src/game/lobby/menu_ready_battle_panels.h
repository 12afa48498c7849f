#pragma once
#include "game/save/views/role_view.h"
#include "game/save/views/stage_view.h"
#include "game/ui/view.h"

#include <functional>
#include <memory>
#include <vector>

// The parts of the page before a battle. They show what they are given and tell of touches.
namespace game {

using RoleQuestion = std::function<bool(int roleId)>;

// A hero, or a place for one.
class MenuReadyBattleFormRoleItem : public View {
public:
    using View::View;
    std::function<void(int roleId)> OnPick; // 0: an empty place

    enum Top { Captain, Other, Lent };
    void ShowRole(const VONewRoleInfo& role, bool isRecommend, Top top, bool isDisable);
    void ShowFreePlace(bool hasHeroes); // true: there are heroes to add
    void ShowLockedPlace(int limit);    // heroes that the stage allows

private:
    void Bind() override;
    int m_RoleId = 0;
    bool m_IsDisable = false;
    std::string m_Reason; // shown when a disabled one is touched; empty: nothing happens
};

class MenuReadyBattleFormTeamPanel : public View {
public:
    using View::View;
    std::function<void(int roleId)> OnPick;

    // One entry for each place, none for an empty one. Those behind the limit are shut: there stands whom the stage
    // lends.
    void Show(const VOStageInfo::Team& roles, const VOStageInfo::Team& lent, int limit, bool isSomebodyFree,
              const RoleQuestion& isRecommend);
};

// Who else could come. The hero in front stands out.
class MenuReadyBattleFormRoleLibPanel : public View {
public:
    using View::View;
    std::function<void(int roleId)> OnPick;

    void Show(std::vector<VONewRoleInfo> roles, const std::vector<int>& disabled, const RoleQuestion& isRecommend);

private:
    void Bind() override;
    void DoSpecialEffect();
};

}
