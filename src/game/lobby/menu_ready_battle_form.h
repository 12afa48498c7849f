#pragma once
#include "game/lobby/menu_ready_battle_panels.h"
#include "game/lobby/ready_data.h"
#include "game/ui/game_form.h"

#include <any>

namespace game {

// The last page before a battle: its enemies, its rewards and the team.
class MenuReadyBattleForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void OnClosed() override;

    void ShowTip();
    void ShowMonsters();
    void OpenRoleLib(bool isOpen);
    void OnTeamRoleItemClick(int roleId);
    void RoleAddToTeam(int roleId);
    void OnBottomBtnBackClick();
    void OnBottomBtnBattleClick();
    void EnterBattle();
    std::vector<int>::const_iterator FindEmptyTeam() const; // returns the position of an empty team in m_Teams
    void ShowTeam(size_t index);

    BattleModeEnum m_BattleMode = BattleModeEnum::CHAPTER;
    VOStageInfo m_StageInfo;
    VOStageInfo::Team m_Lent;
    std::vector<int> m_Teams; // teams of this battle, in the order in which they fight
    int m_CurTeamIndex = 0;   // the shown team: an id from m_Teams, not an index
    int m_BattleRoleLimited = 0;
    bool m_IsEnterBattle = false; // the battle is starting: the team cannot be changed now
    MenuReadyBattleFormRoleLibPanel* m_RoleLib = nullptr;
    MenuReadyBattleFormTeamPanel* m_Team = nullptr;
};

}
