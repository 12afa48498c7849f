/*
 * Opens the common dialogs by their form id, and holds back a reward form until the previous one
 * is gone.
 */
#include "game/ui/dialogs.h"

#include "engine/app/forms.h"
#include "game/core/form_ids.h"
#include "game/core/names.h"

namespace game {

using engine::Forms;

namespace {
struct Waiting { // outlives whoever gave the reward
    Scope Popups;
};
}

void Confirm(ConfirmTipsFormData data) { The<Forms>().Open(UIFormId::CommonConfirmTipsForm, std::move(data)); }
void ConfirmOnTop(ConfirmTipsFormData data)
{
    The<Forms>().Open(UIFormId::CommonConfirmTipsForm_Top2, std::move(data));
}
void ShowGetReward(CommonGetRewardFormData data)
{
    The<Waiting>().Popups.Run([data = std::move(data)]() -> Routine {
        // Looks again in each frame. Once one waiting routine has opened the form, Find or
        // IsComing holds back the others, so rewards don't replace each other.
        constexpr auto form = UIFormId::CommonGetRewardForm;
        while (The<Forms>().Find(form) || The<Forms>().IsComing(form)) co_await NextFrame{};
        The<Forms>().Open(form, data);
    });
}

}
