/*
 * Adds the shared dialogs, the loading page and the floating tips to the form system in a single
 * call.
 */
#include "game/ui/register.h"

#include "engine/app/forms.h"
#include "game/ui/common_confirm_tips_form.h"
#include "game/ui/common_dialogs.h"
#include "game/ui/loading_form.h"
#include "game/ui/props_tips_form.h"
#include "game/ui/tips_form.h"

namespace game {

void RegisterUiForms(engine::Forms& forms)
{
    forms.Add<CommonConfirmTipsForm, CommonDialogConfirmForm, CommonDialogTextForm, LoadingForm, PropsTipsForm,
              TipsForm>();
}

}
