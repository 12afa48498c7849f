#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/view.h"

#include <functional>

namespace game {

enum class RedTagTypeEnum;

// A hero in a list, using the template HeroCell.
class HeroCell : public View {
public:
    using View::View;
    std::function<void(int roleId)> OnPick;

    void Show(const VONewRoleInfo& role, RedTagTypeEnum dot);

private:
    void Bind() override;
    int m_RoleId = 0;
};

}
