#include "game/ui/dialogs.h"

#include "engine/app/forms.h"
#include "engine/base/services.h"
#include "game/core/form_ids.h"

namespace game {

using engine::Forms;
using engine::The;

void Confirm(ConfirmTipsFormData data) { The<Forms>().Open(UIFormId::CommonConfirmTipsForm, std::move(data)); }
void ConfirmOnTop(ConfirmTipsFormData data)
{
    The<Forms>().Open(UIFormId::CommonConfirmTipsForm_Top2, std::move(data));
}
void ShowGetReward(CommonGetRewardFormData data)
{
    The<Forms>().Open(UIFormId::CommonGetRewardForm, std::move(data));
}

}
