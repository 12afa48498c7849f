#include "game/meta/items/prop_info_form.h"

#include "engine/app/texts.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/prop_info_data.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/items/reward_utility.h"
#include "game/ui/number_text.h"

namespace game {

std::any PropInfoForm::Sample()
{
    return PropInfoFormData{RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(ItemIdEnum::Bill, 1))};
}

void PropInfoForm::Refresh()
{
    const auto* data = Data<PropInfoFormData>();
    if (!data) return;
    const VOUIItemInfo& item = data->ItemInfo;
    Widget& panel = At("normalPanel");
    panel.At("name").SetText(item.ItemName);
    panel.At("details").SetText(item.ItemDes);
    panel.At("number").SetVisible(item.ID != int(ItemIdEnum::PLAYER_EXP)); // it goes into the level, not into the bag
    panel.At("number").SetText(engine::Text("text_item_own") +
                               UIExtension::GetString(The<ItemManager>().GetItemNum(item.ID)));
    As<PropDetailsItem>(panel.At("item")).SetShow(item);
}

void PropInfoForm::CloseBtn()
{
    PlayUISound(10001);
    Close();
}

}
