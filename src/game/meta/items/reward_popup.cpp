#include "game/meta/items/reward_popup.h"

#include "engine/app/forms.h"
#include "game/core/form_ids.h"
#include "game/core/names.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/items/prop_info_data.h"
#include "game/meta/recruit/recruit_data.h"

namespace game {

namespace {
struct Waiting { // outlives whoever gave the reward
    Scope Popups;
};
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
    The<Waiting>().Popups.Run([data = std::move(data)]() -> Routine {
        const auto isShown = [](UIFormId form) {
            return The<engine::Forms>().Find(form) || The<engine::Forms>().IsComing(form);
        };
        while (isShown(UIFormId::CommonGetRewardForm) || isShown(UIFormId::RecruitGetRoleForm)) co_await NextFrame{};
        RevealHeroes(data.OriginUIItemInfos,
                     [data] { The<engine::Forms>().Open(UIFormId::CommonGetRewardForm, data); });
    });
}

}
