/*
 * Opens the pages that show rewards and makes popups wait for a suitable moment. The waiting
 * routines run in the scope of PendingPopups, not of a page. ShowGetRewardInLobby waits for a free
 * lobby first and then hands over to ShowGetReward, so its popup also passes the checks for other
 * popups and battles.
 */
#include "game/meta/items/reward_popup.h"

#include "engine/app/forms.h"
#include "game/battle/control/battle_manager.h"
#include "game/core/engine_names.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/loading_page.h"
#include "game/lobby/new_guide_manager.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/items/prop_info_data.h"
#include "game/meta/recruit/recruit_data.h"

#include <algorithm>

namespace game {

namespace {
struct PendingPopups { // popups that wait for their turn; kept when the page that granted the reward closes
    Scope Popups;
};

bool IsLobbyFree() // true if no page covers the lobby and no guide step is waiting
{
    const auto forms = The<engine::Forms>().OpenedForms();
    return CurrentMenuPanel() == MenuPanelIndexEnum::MenuMain && The<NewGuideManager>().FindCanGuideId() <= 0 &&
           std::none_of(forms.begin(), forms.end(), [](const engine::Form* form) {
               // The lobby's own form does not count as a cover, nor do forms in groups other than
               // Middle and Top.
               return form->Id() != int(UIFormId::MenuForm) && (form->Group() == "Middle" || form->Group() == "Top");
           });
}

}

void ShowReward(const VOUIItemInfo& reward)
{
    auto& forms = The<engine::Forms>();
    if (reward.Type == UIItemTypeEnum::Role)
        forms.Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{2, reward.ID, {reward.ID}}, "Top");
    else
        forms.Open(UIFormId::PropInfoForm, PropInfoFormData{reward});
}

void ShowGetReward(CommonGetRewardFormData data)
{
    The<PendingPopups>().Popups.Run([data = std::move(data)]() -> Routine {
        // A form that has been requested but is not open yet counts as shown. Otherwise two
        // waiting routines could both find the screen free and open their popups together.
        const auto isShown = [](UIFormId form) {
            return The<engine::Forms>().Find(form) || The<engine::Forms>().IsPending(form);
        };
        const auto isFighting = [] {
            return !The<BattleManager>().IsBattleFinish() || The<LoadingPageComponent>().IsShown();
        };
        if (data.Delay > 0) co_await RealSeconds{data.Delay};
        // Tests again in every frame, since a battle or another popup can begin during the wait.
        while (isShown(UIFormId::CommonGetRewardForm) || isShown(UIFormId::RecruitGetRoleForm) || isFighting())
            co_await NextFrame{};
        RevealHeroes(data.OriginUIItemInfos,
                     [data] { The<engine::Forms>().Open(UIFormId::CommonGetRewardForm, data); });
    });
}

void ShowGetRewardInLobby(CommonGetRewardFormData data)
{
    The<PendingPopups>().Popups.Run([data = std::move(data)]() -> Routine {
        // Waits before the first test too, so a page that opens just after the call can still hold
        // the popup back. Then it tests every half second.
        do co_await RealSeconds{0.5f};
        while (!IsLobbyFree());
        ShowGetReward(data);
    });
}

}
