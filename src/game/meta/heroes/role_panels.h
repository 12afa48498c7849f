#pragma once
#include "game/data/cell_types.h"
#include "game/save/views/role_view.h"
#include "game/ui/view.h"

#include <functional>
#include <vector>

// Parts of the hero's page.
namespace game {

// The list of heroes at the top of the page, to switch between them.
class RoleSwitchList : public View {
public:
    using View::View;
    std::function<void(int roleId)> OnSwitch;

    void Show(const std::vector<int>& roles, int current);
    void SingleSwitch(int step); // 1: next hero, −1: previous hero; continues at the other end of the list

private:
    void Choose(int roleId);
    std::vector<int> m_Roles;
    int m_Current = 0;
};

// The tabs at the bottom of the hero's page: hero and weapon. The weapon tab is locked until weapons are unlocked.
class RoleBottomPanel : public View {
public:
    using View::View;
    std::function<void(int page)> OnPage;
    void Choose(int page);

private:
    void Bind() override;
    void Refresh() override;
};

// Lists where the player can get a hero.
class JumpPanel : public View {
public:
    using View::View;
    void Open(const IntLists& sources); // entries are [text id, form id, shop page], from the hero's table row
    // opens the page of `source`; if it is locked, only shows a tip
    static void JumpToForm(const std::vector<int>& source);

private:
    void Bind() override;
    void OnOpened() override;
};

// Replaces the upgrade buttons for heroes that the player does not own: shows the price and where to get the hero.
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
