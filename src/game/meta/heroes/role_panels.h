#pragma once
#include "game/data/cell_types.h"
#include "game/save/views/role_view.h"
#include "game/ui/view.h"

#include <functional>
#include <vector>

// The small parts of the page on which heroes grow.
namespace game {

// The heroes above the page, to turn it to another.
class RoleSwitchList : public View {
public:
    using View::View;
    std::function<void(int roleId)> OnSwitch;

    void Show(const std::vector<int>& roles, int current);
    void SingleSwitch(int step); // to the next one or the one before, round and round

private:
    void Choose(int roleId);
    std::vector<int> m_Roles;
    int m_Current = 0;
};

// Below it: the hero or his weapon, which stays shut for a while.
class RoleBottomPanel : public View {
public:
    using View::View;
    std::function<void(int page)> OnPage;
    void Choose(int page);

private:
    void Bind() override;
    void Refresh() override;
};

// Where somebody is to be found.
class JumpPanel : public View {
public:
    using View::View;
    void Open(const IntLists& ways);                     // of a hero's row: text, form, place in the shop
    static void JumpToForm(const std::vector<int>& way); // shut: a tip says so, and the player stays

private:
    void Bind() override;
    void Opened() override;
};

// In place of the growth of a hero whom the player only looks at.
class RoleBottomArmsPanel : public View {
public:
    using View::View;
    JumpPanel* Jump = nullptr;
    void Show(const VONewRoleInfo& role);

private:
    void Bind() override;
    void BuyRole();
    int m_RoleId = 0, m_Price = 0;
};

}
