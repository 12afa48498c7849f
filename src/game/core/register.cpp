/*
 * Fills the engine's registries with the game's table rows, components, tasks, entity classes and
 * forms. RegisterAll passes each registry to the functions that add to it, and adds some forms
 * itself.
 */
#include "game/core/register.h"

#include "engine/app/entity.h"
#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/trees/tasks.h"
#include "game/battle/hud/register.h"
#include "game/battle/register.h"
#include "game/core/components.h"
#include "game/core/names.h"
#include "game/core/tasks.h"
#include "game/data/register.h"
#include "game/lobby/finish_form.h"
#include "game/lobby/lobby_forms.h"
#include "game/lobby/menu_form.h"
#include "game/lobby/menu_ready_battle_form.h"
#include "game/lobby/setting_form.h"
#include "game/meta/items/prop_info_form.h"
#include "game/ui/register.h"

namespace game {

void RegisterAll()
{
    RegisterRows(The<engine::Tables>().Classes);
    RegisterComponents(The<engine::Registry<engine::Component>>());
    RegisterTasks(The<engine::Tasks>());
    RegisterEnemies(The<engine::EntityClasses>());
    RegisterHeroes(The<engine::EntityClasses>());
    // The string is the form's registered name and is independent of the C++ class name, so
    // renaming a class does not change it. Code that looks a form up by name needs exactly this
    // spelling.
    The<engine::Forms>().Add<MenuForm>("MenuForm");
    The<engine::Forms>().Add<MenuReadyBattleForm>("MenuReadyBattleForm");
    The<engine::Forms>().Add<ChapterSelectForm>("ChapterSelectForm");
    The<engine::Forms>().Add<CloudAnimForm>("CloudAnimForm");
    The<engine::Forms>().Add<MaskForm>("MaskForm");
    The<engine::Forms>().Add<IpadMaskForm>("IpadMaskForm");
    The<engine::Forms>().Add<FinishForm>("FinishForm");
    The<engine::Forms>().Add<SettingForm>("SettingForm");
    The<engine::Forms>().Add<PropInfoForm>("PropInfoForm");
    // The remaining forms come from the interface and battle modules, which add them to the same
    // registry.
    RegisterUiForms(The<engine::Forms>());
    RegisterBattleForms(The<engine::Forms>());
}

}
