#pragma once
#include "game/lobby/menu_ready_battle_panels.h"
#include "game/lobby/ready_data.h"
#include "game/ui/game_form.h"

#include <any>

namespace game {

// The last page before a battle: what waits there, what it brings, and who goes.
class MenuReadyBattleForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void Closed() override;

    void ShowTip();
    void ShowMonsters();
    void OpenRoleLib(bool isOpen);
    void OnTeamRoleItemClick(int roleId);
    void RoleAddToTeam(int roleId);
    void OnBottomBtnBackClick();
    void OnBottomBtnBattleClick();
    void EnterBattle();
    std::vector<int>::const_iterator FindEmptyTeam() const; // among m_Teams
    void ShowTeam(size_t place);

    BattleModeEnum m_BattleMode = BattleModeEnum::CHAPTER;
    VOStageInfo m_StageInfo;
    VOStageInfo::Team m_Lent;
    std::vector<int> m_Teams; // that go, one after the other
    int m_CurTeamIndex = 0;   // the one that is shown
    int m_BattleRoleLimited = 0;
    bool m_IsEnterBattle = false; // it goes off: no more changes
    MenuReadyBattleFormRoleLibPanel* m_RoleLib = nullptr;
    MenuReadyBattleFormTeamPanel* m_Team = nullptr;
};

}
