/*
 * Opens the two forms of the common dialog with the caller's data, which each function takes by
 * value and moves on.
 */
#include "game/core/dialogs.h"

#include "engine/app/forms.h"
#include "game/core/engine_names.h"
#include "game/core/form_ids.h"

namespace game {

void Confirm(ConfirmTipsFormData data)
{
    The<engine::Forms>().Open(UIFormId::CommonConfirmTipsForm, std::move(data));
}
void ConfirmOnTop(ConfirmTipsFormData data)
{
    The<engine::Forms>().Open(UIFormId::CommonConfirmTipsForm_Top2, std::move(data));
}

}
