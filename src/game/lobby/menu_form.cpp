#include "game/lobby/menu_form.h"

#include "engine/gui/widget.h"
#include "game/core/names.h"
#include "game/core/scene_events.h"
#include "game/core/sounds.h"

namespace game {

void MenuForm::OnInit()
{
    Widgets()->At("battleBtn").OnClick([] {
        PlayUISound(10001);
        Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    });
}

}
