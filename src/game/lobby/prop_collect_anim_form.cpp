/*
 * Plays the flight of granted rewards over the lobby, from the places named in an event to the
 * widgets that receive them. PlayFlyAnimEvent sends each reward down one of two paths: items
 * listed in Counters fly as a swarm of icons along curves, the rest fly as one cell each into the
 * bag. Both paths call BeginFlight before they start and EndFlight on arrival. These two share the
 * counts in m_Flights, which decide when a target fades in and when it may be hidden again.
 */
#include "game/lobby/prop_collect_anim_form.h"

#include "engine/base/random.h"
#include "engine/gui/tweens.h"
#include "game/core/common_utility.h"
#include "game/core/enums/items.h"
#include "game/core/queries.h"
#include "game/lobby/go_to.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/items/reward_utility.h"
#include "game/ui/number_text.h"

#include <algorithm>

namespace game {

// Bill and Diamond name the same panel, so their flights add up in one entry of m_Flights and the
// panel stays until both have landed.
const PropCollectAnimForm::Counter PropCollectAnimForm::Counters[] = {
    {ItemIdEnum::Bill, "money", "money.moneyImg"},
    {ItemIdEnum::Diamond, "money", "money.diamondImg"},
    {ItemIdEnum::DAILY_MISSION_SCORE, "task", "task"},
};
// Serves both as the widget's name and as its key in m_Flights, like Counter::Panel.
static constexpr const char* Bag = "backpack";

// Covers both paths: Bill and Diamond have a counter, ROLE_EXP has none and goes to the bag.
// std::exchange hands out the old x and then advances it, so the items start at x = 100, 230 and
// 360.
std::any PropCollectAnimForm::Sample()
{
    PropCollectAnimEventArgs event;
    float x = 100;
    for (const ItemIdEnum item : {ItemIdEnum::Bill, ItemIdEnum::Diamond, ItemIdEnum::ROLE_EXP})
        event.FlyData.push_back(
            {RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(item, 20)), {std::exchange(x, x + 130), 900}});
    return event;
}

void PropCollectAnimForm::Bind()
{
    On<PropCollectAnimEventArgs>([this](const PropCollectAnimEventArgs& event) { PlayFlyAnimEvent(event); });
}

void PropCollectAnimForm::OnOpened()
{
    // A count left over from an earlier opening would make BeginFlight return early, and the
    // target hidden below would never appear. For the same reason the leftover icons are removed
    // here.
    m_Flights.clear();
    for (const char* target : {"money", "task", Bag}) At(target).SetVisible(false);
    while (Widget* left = At("itemroot").ChildCount() ? &At("itemroot").Child(0) : nullptr) left->Remove();
    if (const auto* sample = Data<PropCollectAnimEventArgs>()) PlayFlyAnimEvent(*sample);
}

void PropCollectAnimForm::PlayFlyAnimEvent(const PropCollectAnimEventArgs& event)
{
    At("money").SetPage("open", CanGoTo(Jump::DiamondShop)); // as in the lobby, where "+" then follows the number
    At("money.diamond").SetText(std::to_string(GetItemNum(int(ItemIdEnum::Diamond))));
    At("money.money").SetText(UIExtension::GetString(float(GetItemNum(int(ItemIdEnum::Bill)))));
    // Counts only the items without a counter, so that rewards flying to a counter do not delay
    // the bag's queue.
    int before = 0;
    for (const VOPropCollectAnimInfo& info : event.FlyData) {
        const auto counter = std::find_if(std::begin(Counters), std::end(Counters),
                                          [&](const Counter& one) { return int(one.Item) == info.Prop.ID; });
        if (counter != std::end(Counters))
            FlyIcons(info, *counter);
        else
            FlyIntoBag(info, before++);
    }
}

// Makes several icons of a collected item fly to the item's counter, each on its own curve.
void PropCollectAnimForm::FlyIcons(const VOPropCollectAnimInfo& info, const Counter& counter)
{
    // One flight stands for the whole swarm, so EndFlight must run once, from the icon with the
    // highest index, and not once per icon.
    BeginFlight(counter.Panel);
    Widget& root = At("itemroot");
    Widget& icons = root.Add("Ui_PropCollectAnim/item");
    const Vec2 to = At(counter.Image).PointIn(root);
    auto& random = The<engine::VisualRandom>();
    for (int i = 0; i < icons.ChildCount(); ++i) {
        Widget& icon = icons.Child(i);
        icon.SetPicture(info.Prop.Icon);
        icon.SetX(info.BeginPos.X);
        icon.SetY(info.BeginPos.Y);
        // Even icons swerve towards larger x and odd ones towards smaller x, which spreads the
        // swarm to both sides. Both inner control points get the same shift: with a start of (100,
        // 900) and a shift of (50, 150), the first one is (150, 1050).
        const Vec2 aside{float(i % 2 ? -random.Int(0, 200) : random.Int(0, 200)), float(random.Int(100, 200))};
        const auto flat = [](Vec2 position) { return Vec3{position.X, position.Y, 0}; };
        std::array<Vec3, 40> curve;
        CommonUtility::GetBezier3Path(curve, flat(info.BeginPos), flat(info.BeginPos + aside), flat(to + aside),
                                      flat(to));
        std::vector<Vec2> positions;
        for (const Vec3& position : curve) positions.push_back({position.X, position.Y});
        const bool isLast = i == icons.ChildCount() - 1;
        // The last argument grows by 0.003 per icon (0.025, 0.028, 0.031 and so on), so that the
        // icons do not move in step.
        engine::MoveAlong(m_Scope, icon, std::move(positions), 0.025f + 0.12f * float(i) / 40)
            .Ease(engine::Ease::InOutQuint)
            .Then([this, isLast, icons = Ref(&icons), icon = Ref(&icon), counter] {
                if (icon) icon->SetVisible(false);
                Pulse(counter.Image);
                if (!isLast) return;
                if (icons) icons->Remove();
                EndFlight(counter.Panel);
            });
    }
}

void PropCollectAnimForm::FlyIntoBag(const VOPropCollectAnimInfo& info, int before)
{
    BeginFlight(Bag);
    Widget& root = At("itemroot");
    Widget& cell = root.Add("Ui_PropCollectAnim/backpackItem");
    ViewOf<PropItem>(cell.Child(0)).Show(info.Prop);
    cell.SetX(info.BeginPos.X);
    cell.SetY(info.BeginPos.Y);
    cell.SetAlpha(0);
    engine::Sequence flight(m_Scope);
    // Cells start 0.2 seconds apart: the third one has `before` = 2 and stays invisible for 0.4
    // seconds. The references are checked because OnOpened can remove a cell in the meantime.
    flight.Wait(0.2f * float(before)).Call([cell = Ref(&cell)] {
        if (cell) cell->SetAlpha(1);
    });
    flight.Add(engine::MoveTo(m_Scope, cell, At(Bag).PointIn(root), 1).Ease(engine::Ease::InQuad));
    flight.With(engine::ScaleTo(m_Scope, cell, 0.8f, 1));
    flight.Call([this, cell = Ref(&cell)] {
        if (cell) cell->Remove();
        Pulse(Bag);
        EndFlight(Bag);
    });
    flight.RealTime();
}

void PropCollectAnimForm::Pulse(const std::string& image)
{
    // Returns to the fixed scale 1 and not to the scale found at the start, so overlapping pulses
    // do not make the image grow step by step.
    engine::Sequence pulse(m_Scope);
    pulse.Add(engine::ScaleTo(m_Scope, At(image), 1.3f, 0.06f)).Add(engine::ScaleTo(m_Scope, At(image), 1, 0.06f));
    pulse.RealTime();
}

void PropCollectAnimForm::BeginFlight(const std::string& target)
{
    // Only the first flight to a target fades it in. Later ones just raise the count, otherwise
    // the alpha of 0 below would make a visible target blink.
    if (m_Flights[target]++ > 0) return;
    Widget& shown = At(target);
    shown.SetVisible(true);
    shown.SetAlpha(0);
    engine::FadeTo(m_Scope, shown, 1, 0.5f).Delay(0.5f);
}

void PropCollectAnimForm::EndFlight(const std::string& target)
{
    if (--m_Flights[target] > 0) return;
    engine::FadeTo(m_Scope, At(target), 0, 0.3f).Then([this, target] {
        // Another flight may have begun during the 0.3 seconds of fading. The count is then above
        // 0 and the target must stay visible.
        if (m_Flights[target] == 0) At(target).SetVisible(false);
    });
}

}
