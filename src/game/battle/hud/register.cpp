#include "game/battle/hud/register.h"

#include "engine/app/forms.h"
#include "game/battle/hud/pause_form.h"

namespace game {

void RegisterBattleForms(engine::Forms& forms) { forms.Add<PauseForm>("PauseForm"); }

}
