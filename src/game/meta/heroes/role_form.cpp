#include "game/meta/heroes/role_form.h"

#include "engine/app/texts.h"
#include "game/core/common_utility.h"
#include "game/core/form_ids.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/save/views/pictures.h"
#include "game/save/views/role_view.h"
#include "game/sdk/reports.h"
#include "game/ui/red_tag_markers.h"

#include <algorithm>
#include <tuple>

namespace game {

void RoleForm::Bind()
{
    Tabs("tabBar", {"btn1", "btn2", "btn3", "btn4"}, [this](int tab) {
        m_NowType = std::array{0, 2, 3, 1}[size_t(tab)];
        Dirty();
    });
    RefreshOn<DBRoleUnlockEvent, DBRoleLevelUpEvent, DBRoleStarUpEvent, DBRoleBreakThroughEvent>();
}

void RoleForm::Opened()
{
    Choose("tabBar", 0);
    CheckGuide();
}

void RoleForm::Refresh()
{
    auto& manager = The<NewRoleManager>();
    auto roles = manager.GetUnlockRoleInfoList();
    std::erase_if(roles, [this](const auto& role) { return m_NowType && role.RoleProfession != m_NowType; });
    const auto rank = [](const VONewRoleInfo& role) {
        return std::tuple(-role.RoleLevel, -role.RoleStar, role.RoleId);
    };
    std::sort(roles.begin(), roles.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
    std::vector<int> ids;
    for (const VONewRoleInfo& role : roles) ids.push_back(role.RoleId);

    const auto& all = manager.GetAllRoleId();
    Root().SetPage("isEmpty", roles.empty());
    Cells("List.unlockedList", roles, [&](Widget& cell, const VONewRoleInfo& role) {
        cell.SetName("Role_" + std::to_string(role.RoleId));
        cell.At("QualityLoader").SetPicture(Pictures::Of("Icon_Common/bg_role_", role.RoleStar + 1));
        cell.At("RoleIcon.RoleIconLoader").SetPicture(role.RoleImage);
        cell.At("LocationLoader").SetPicture(role.RoleProfessionImage);
        cell.At("LevelText").SetText(std::to_string(role.RoleLevel));
        cell.At("RoleNameText").SetText(role.RoleName);
        cell.At("StarNode").SetPage(role.RoleStar);
        const int place = int(std::find(all.begin(), all.end(), role.RoleId) - all.begin());
        The<RedTagMarkers>().Bind(m_Scope, CommonUtility::RoleId2RedTagId(place, int(RedTagTypeEnum::RoleListBtn)),
                                  cell.At("redtag.effect"));
        cell.OnClick([id = role.RoleId, ids] {
            PlayUISound(50002);
            The<engine::Forms>().Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{0, id, ids});
            Fire(
                ClickReport{CommonUtility::GetRoleId2Index(id, 14, 0), "角色列表点击角色：" + std::to_string(id), 1});
        });
    });
}

}
