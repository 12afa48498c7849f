#pragma once
#include "game/save/views/role_view.h"
#include "game/save/views/stage_view.h"
#include "game/ui/view.h"

#include <functional>
#include <memory>
#include <vector>

// The panels of the page before a battle. They show the given data and report touches.
namespace game {

using RolePredicate = std::function<bool(int roleId)>;

// A cell for one slot of the team: a hero, a free slot or a locked slot.
class MenuReadyBattleFormRoleItem : public View {
public:
    using View::View;
    std::function<void(int roleId)> OnPick; // called when the cell is touched; 0: a free slot

    enum Badge { Captain, Other, Lent };
    void ShowRole(const VONewRoleInfo& role, bool isRecommend, Badge badge, bool isDisable);
    void ShowFreeSlot(bool hasHeroes); // true: there are heroes to add
    void ShowLockedSlot(int limit);    // limit: maximum of heroes in this stage

private:
    void Bind() override;
    int m_RoleId = 0;
    bool m_IsDisable = false;
    std::string m_Reason; // shown when a disabled hero is touched; empty: no text
};

class MenuReadyBattleFormTeamPanel : public View {
public:
    using View::View;
    std::function<void(int roleId)> OnPick;

    // `roles` has one entry for each slot; null: empty. Slots beyond `limit` are locked, and show the heroes that the
    // stage lends.
    void Show(const VOStageInfo::Team& roles, const VOStageInfo::Team& lent, int limit, bool hasFreeHeroes,
              const RolePredicate& isRecommend);
};

// The heroes who can be added to the team. The hero in the centre is drawn larger.
class MenuReadyBattleFormRoleLibPanel : public View {
public:
    using View::View;
    std::function<void(int roleId)> OnPick;

    void Show(std::vector<VONewRoleInfo> roles, const std::vector<int>& disabled, const RolePredicate& isRecommend);

private:
    void Bind() override;
    void DoSpecialEffect();
};

}
