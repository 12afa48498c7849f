/*
 * Shows the player's diamonds and offers the way to the shop, which the opener supplies as a
 * function.
 */
#include "game/ui/props_tips_form.h"

#include "game/core/asset_ids.h"
#include "game/core/enums/items.h"
#include "game/core/queries.h"

namespace game {

void PropsTipsForm::Bind()
{
    BindClick("window.btnCancel", [this] { CloseBtn(); });
    BindClick("window.btnConfirm", [this] { OpenShop(); });
}

void PropsTipsForm::Refresh()
{
    At("window.propsTip.num").SetText(std::to_string(GetItemNum(int(ItemIdEnum::Diamond))));
}

void PropsTipsForm::CloseBtn()
{
    PlayUISound(UISounds::Cancelled);
    Close();
}

void PropsTipsForm::OpenShop()
{
    PlayUISound(UISounds::Confirmed);
    const auto* data = Data<std::function<void()>>();
    // Copied before Close, so the call doesn't depend on the form's data afterwards. Without a
    // function the button just closes.
    const auto go = data ? *data : nullptr;
    Close();
    if (go) go();
}

}
