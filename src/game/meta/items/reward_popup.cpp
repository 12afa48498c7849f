#include "game/meta/items/reward_popup.h"

#include "engine/app/forms.h"
#include "game/core/form_ids.h"
#include "game/core/names.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/items/prop_info_data.h"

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
        constexpr auto form = UIFormId::CommonGetRewardForm;
        auto& forms = The<engine::Forms>();
        while (forms.Find(form) || forms.IsComing(form)) co_await NextFrame{};
        forms.Open(form, data);
    });
}

}
