#include "game/core/register.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "game/core/components.h"
#include "game/core/names.h"
#include "game/data/register.h"
#include "game/lobby/menu_form.h"

namespace game {

void RegisterAll()
{
    RegisterRows(The<engine::Tables>().Classes);
    RegisterComponents(The<engine::Registry<engine::Component>>());
    The<engine::Forms>().Add<MenuForm>("MenuForm");
}

}
