/*
 * Presses at most one button per call, chosen by which form is open; without either form the path
 * stays empty and nothing happens. The talent form needs two presses in different calls: the first
 * item, then, once its panel shows, the confirm button.
 */
#include "game/dev/tower_choices.h"

#include "engine/app/forms.h"
#include "engine/gui/widget.h"
#include "game/core/form_ids.h"
#include "game/dev/press.h"

#include <string>

namespace game {

void ChooseInTower(bool isBrave)
{
    const auto& forms = engine::The<engine::Forms>();
    std::string button;
    if (forms.Find(UIFormId::TrialLandBuffSelectForm)) {
        const std::string page = "TrialLandBuffSelectForm.";
        const bool isChosen = WidgetAt(page + "confirmPanel").IsVisible();
        button = page + (isChosen ? "confirmPanel.confirmBtn" : "main.itemCom.item_0");
    } else if (forms.Find(UIFormId::TrialLandMonsterSelectForm)) {
        button = std::string("TrialLandMonsterSelectForm.groups.") + (isBrave ? "monster_1" : "monster_0") +
                 ".challengeBtn";
    }
    if (!button.empty() && CanPress(WidgetAt(button))) Press(button);
}

}
