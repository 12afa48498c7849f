/*
 * Fills the engine's registries with the game's table rows, components, tasks, entities and forms.
 * Each registry is fetched as a shared service and passed to the register functions of the game's
 * folders.
 */
#include "game/run/register.h"

#include "engine/app/entity.h"
#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/trees/tasks.h"
#include "game/battle/hud/register.h"
#include "game/battle/register.h"
#include "game/core/engine_names.h"
#include "game/data/register.h"
#include "game/lobby/register.h"
#include "game/meta/register.h"
#include "game/run/components.h"
#include "game/run/tasks.h"
#include "game/ui/register.h"

namespace game {

void RegisterAll()
{
    RegisterRows(The<engine::Tables>().Classes);
    RegisterComponents(The<engine::Registry<engine::Component>>());
    RegisterTasks(The<engine::Tasks>());
    // Enemies, heroes and air drops go into the same registry of entity classes.
    RegisterEnemies(The<engine::EntityClasses>());
    RegisterHeroes(The<engine::EntityClasses>());
    RegisterAirDrops(The<engine::EntityClasses>());
    auto& forms = The<engine::Forms>();
    RegisterUiForms(forms);
    RegisterLobbyForms(forms);
    RegisterMetaForms(forms);
    RegisterBattleForms(forms);
}

}
