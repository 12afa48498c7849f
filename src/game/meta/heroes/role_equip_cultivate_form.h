#pragma once
#include "game/meta/heroes/cultivate_data.h"
#include "game/save/views/attribute_view.h"
#include "game/ui/game_form.h"

#include <any>

namespace game {

// What the next step of a hero or of his weapon costs, and the button that takes it. Held down, it goes on.
class RoleUpPanel : public View {
public:
    using View::View;
    void SetInfo(int roleId, bool isWeapon);
    void StopTouch() { StopHold(); }

private:
    void Bind() override;
    void Refresh() override;
    bool Up(); // true: it was taken, and another of its kind may follow

    int m_RoleId = 0;
    bool m_IsWeapon = false;
};

// Where a hero grows: what he is worth, what he can do, and what it takes to make him better.
class RoleEquipCultivateForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void OnRoleSwitch(int step); // to the next hero, or to the one before
    void Grown(const char* effect);

    RoleEquipCultivateFormData m_Data;
    RoleUpPanel* m_Up = nullptr;
    int m_ShownRole = 0, m_ShownCE = 0; // to count from
    VOAttributeInfo m_Shown;
};

}
