#pragma once
#include "game/meta/recruit/recruit_data.h"
#include "game/ui/game_form.h"

namespace game {

// New heroes, one after the other.
class RecruitGetRoleForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void ShowRole();
    void CloseOnce();

    RecruitGetRoleFormData m_Data;
    size_t m_Index = 0; // of the next one
    bool m_IsClose = false;
};

// The box that a draw brings. It opens at a touch, and its colour tells what is in it.
class OpenBoxForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Closed() override;
    int m_Quality = 1;
    bool m_IsOpen = false, m_IsDone = false;
};

}
