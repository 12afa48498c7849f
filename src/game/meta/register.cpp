#include "game/meta/register.h"

#include "engine/app/forms.h"
#include "game/meta/items/prop_info_form.h"

namespace game {

void RegisterMetaForms(engine::Forms& forms) { forms.Add<PropInfoForm>(); }

}
