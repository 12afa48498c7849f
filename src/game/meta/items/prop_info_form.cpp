/*
 * Shows the details of one item in one of three layouts: plain, with a list of sources, or as a
 * box with its possible contents. Refresh chooses the layout from the item's type, the caller's
 * ShowGoTo flag and the source table, then fills only the matching panel. OnOpened keeps a
 * floating message about the same item from covering the popup.
 */
#include "game/meta/items/prop_info_form.h"

#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/lobby/go_to.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/prop_info_data.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/items/reward_utility.h"
#include "game/sdk/sdk_component.h"
#include "game/ui/number_text.h"

namespace game {

using engine::Text;

std::any PropInfoForm::Sample()
{
    return PropInfoFormData{RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(ItemIdEnum::Bill, 1)), true};
}

void PropInfoForm::Refresh()
{
    const auto* data = Data<PropInfoFormData>();
    if (!data) return;
    const VOUIItemInfo& item = data->ItemInfo;
    const bool isBox = item.Type == UIItemTypeEnum::SelectBox;
    // An empty list stands for each reason not to show sources: the caller did not ask, the item
    // is a box, or the switch is off. The code below then needs a single test.
    const IntLists sources =
        data->ShowGoTo && !isBox && The<SDKComponent>().GetInpSwitch() ? GetItemGotoInfo(item.ID) : IntLists();
    // A first source that starts with 0 means that the item has none, so a cell {{0}} leads to the
    // plain layout.
    const bool hasSources = !sources.empty() && sources[0].at(0) != 0;
    enum { Plain, WithSources, Box };
    // The page number and the panel name below are chosen by the same conditions and must stay in
    // step, or the texts go into a hidden panel.
    Root().SetPage(isBox ? Box : hasSources ? WithSources : Plain);
    Widget& panel = At(isBox ? "boxPanel" : hasSources ? "gotoPanel" : "normalPanel");
    panel.At("name").SetText(item.ItemName);
    panel.At("details").SetText(item.ItemDes);
    // Converts the bare id again to get the item's regular name, which is compared with the name
    // that the caller passed.
    const std::string itsName = RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(item.ID, 1)).ItemName;
    const bool isSurprise = item.ItemName != itsName; // surprise goods have another name until they are bought
    const bool isInBag = item.ID != int(ItemIdEnum::PLAYER_EXP) && !isSurprise;
    panel.At("number").SetVisible(isInBag);
    panel.At("number").SetText(Text("text_item_own") +
                               UIExtension::GetString(The<ItemManager>().GetItemNum(item.ID)));
    ViewOf<PropDetailsItem>(panel.At("item")).SetShow(item);
    if (isBox) FillList<PropItem>("boxPanel.list", The<ItemManager>().GetSelectBoxReward(item.ID));
    if (!hasSources) return;
    // The list of pages to close is copied into the cells, so a later click does not depend on the
    // form's data.
    FillList(
        "gotoPanel.gotoList", sources,
        [close = data->CloseForm](Widget& cell, const Ints& source) {
            // A source holds the number of its title and then its destination: {3, 12} shows
            // text_access_3 and jumps to 12. An empty lock reason means that the destination is
            // open.
            const std::string lockReason = WhyLocked(source.at(1));
            cell.At("title").SetText(Text("text_access_" + std::to_string(source.at(0))));
            cell.At("opens").SetText(lockReason);
            cell.SetPage("isShut", !lockReason.empty());
            cell.At("goto").OnClick([close, to = source.at(1)] {
                PlayUISound(UISounds::Click);
                GoToForm(to, close);
            });
        },
        CellAnimation{.Delay = 0.3f, .Interval = 0.1f, .Duration = 0.2f, .FadeDuration = 0.3f, .SlideDistance = 80});
}

void PropInfoForm::OnOpened()
{
    // Clears a message that is already floating when the popup opens; the subscription handles
    // those that come later.
    Fire(UIFlyTextEventArgs{});
    // Hides the floating message "Not enough …", because it would cover the text of this popup.
    m_Scope.On<UIFlyTextEventArgs>([this](const UIFlyTextEventArgs& event) {
        const auto* data = Data<PropInfoFormData>();
        if (data && event.Content == Text("text_role_1_prompt_lackitem", data->ItemInfo.ItemName))
            Fire(UIFlyTextEventArgs{});
    });
}

void PropInfoForm::CloseBtn()
{
    PlayUISound(UISounds::Click);
    Close();
}

}
