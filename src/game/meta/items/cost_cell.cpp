/*
 * Draws a price next to the owned amount and reacts to clicks and payments. Show stores the cost
 * in m_Cost, which the handlers from Bind read later, so a reused cell follows its latest item.
 */
#include "game/meta/items/cost_cell.h"

#include "engine/app/forms.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/test_component.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/prop_info_data.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/pictures.h"
#include "game/ui/number_text.h"

namespace game {

constexpr UISoundId CostSound = 50113;

void CostCell::Bind()
{
    BindClick("", [this] {
        auto& forms = The<engine::Forms>();
        const int owned = The<ItemManager>().GetItemNum(m_Cost.Id);
        // With test data, a click also adds items. The count was read before, so the details still
        // use the old amount.
        if (The<Test::TestComponent>().IsTestData) The<ItemManager>().AddItem(m_Cost.Id, 1000000, "测试");
        if (forms.Find(UIFormId::PropInfoForm)) return;
        PlayUISound(CostSound);
        const VOUIItemInfo item = RewardUtility::VOItemInfoToVOUIItemInfo({m_Cost.Id, owned});
        forms.Open(UIFormId::PropInfoForm,
                   owned < m_Cost.Num ? PropInfoFormData{item, true, CloseForm} : PropInfoFormData{item});
    });
    // Shows how much was paid, because a rounded amount such as "12K" hides small changes.
    On<DBItemUpdateEvent>([this](const DBItemUpdateEvent& event) {
        if (event.Statu != DBItemUpdateEvent::Used || event.ItemId != m_Cost.Id) return;
        At("spent").SetText(Format("−{0}", event.ItemNum));
        At("spent").Play("spend"); // animates a child, because refilling the list ends the cell's own animation
    });
}

void CostCell::Show(const VOItemInfo& cost, int spare)
{
    // Ends the animation of the previous item. For the same item it keeps running, because a
    // redraw often follows the payment.
    if (m_Cost.Id != cost.Id) At("spent").Finish("spend");
    m_Cost = cost;
    const int owned = The<ItemManager>().GetItemNum(cost.Id);
    const auto number = [&](int count) {
        // Diamonds are shown exactly, other amounts in the shortened form.
        return cost.Id == int(ItemIdEnum::Diamond) ? std::to_string(count) : UIExtension::GetString(float(count));
    };
    At("iconBg").SetPicture(Pictures::Frame(cost.ItemQuality));
    At("icon").SetPicture(cost.Icon);
    // With a cost of 100 and a spare of 20, owning 110 is red although it covers the price; 120 is
    // green.
    At("number").SetText(Format("[color={0}]{1}[/color]/{2}", owned >= cost.Num + spare ? "green" : "red",
                                number(owned), number(cost.Num)));
}

}
