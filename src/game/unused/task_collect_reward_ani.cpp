/*
 * Lets reward icons scatter from a starting point and then fly to a counter, which grows when they
 * arrive. Init must run first, because it looks up the widgets of three counters and fills m_Ani.
 * FlyAni for cells finds the counter of each item there and puts all flights into one sequence,
 * whose end hides everything again. The other FlyAni adds to a sequence of its caller and does not
 * use m_Ani.
 */
#include "game/unused/task_collect_reward_ani.h"

#include "engine/base/random.h"
#include "engine/gui/tweens.h"
#include "game/core/enums/items.h"
#include "game/core/queries.h"
#include "game/ui/number_text.h"

#include <algorithm>

namespace game {

// Index 1 with x 30 and y 40 gives (-30, 40) if isUp, else (-30, -40).
static Vec2 RandomOffset(size_t index, bool isUp) // to the left for odd indices, else to the right
{
    auto& random = The<engine::VisualRandom>();
    const int x = random.Int(0, 100), y = random.Int(0, 100);
    return {float(index % 2 ? -x : x), float(isUp ? y : -y)};
}

// Icons scatter until 0.4 seconds and reach the counter at 0.8. The effect starts at 0.7, just
// before they land; then the counter grows until 0.9 and is back at its size at 1.0.
void TaskCollectAniInfo::FlyAni(Scope& scope, Vec2 first, engine::Sequence& flight) const
{
    TargetShowCom->SetVisible(true);
    TargetCom->SetScale(1);
    for (size_t i = 0; i < FlyCom.size(); ++i) {
        Widget& icon = *FlyCom[i];
        icon.SetX(first.X);
        icon.SetY(first.Y);
        icon.SetVisible(true);
        flight.At(0, engine::MoveTo(scope, icon, first + RandomOffset(i, true), 0.4f));
        flight.At(0.4f, engine::MoveTo(scope, icon, TargetPos, 0.4f));
    }
    // Holds a Ref, since the widget may be gone when the sequence gets here.
    flight.CallAt(0.7f, [effect = Ref(Effect)] {
        if (effect) effect->PlayEffect();
    });
    flight.At(0.8f, engine::ScaleTo(scope, *TargetCom, 1.2f, 0.1f));
    flight.At(0.9f, engine::ScaleTo(scope, *TargetCom, 1, 0.1f));
}

void TaskCollectRewardAni::Init(Vec2 activePos)
{
    m_Ani.clear();
    const auto add = [this](ItemIdEnum item, const char* shown, const char* target) {
        TaskCollectAniInfo one{int(item), {}, &At(target), &At(shown), &At(std::string(shown) + "_eff")};
        // The number of counters added so far names the group of icons: icons0, icons1, icons2.
        // Reordering the calls of add below would swap the groups.
        Widget& icons = At(engine::Format("icons{0}", m_Ani.size()));
        for (int i = 0; i < icons.ChildCount(); ++i) one.FlyCom.push_back(&icons.Child(i));
        one.TargetPos = one.TargetCom->PointIn(Root());
        m_Ani.push_back(std::move(one));
    };
    add(ItemIdEnum::Bill, "money", "money.moneyImg");
    add(ItemIdEnum::DAILY_MISSION_SCORE, "active", "active");
    add(ItemIdEnum::ROLE_EXP, "role", "role");
    // Index 1 is the counter for DAILY_MISSION_SCORE, the second one added. Its place comes from
    // the caller, so the position that add measured is replaced.
    m_Ani[1].TargetPos = activePos;
    m_Ani[1].TargetCom->SetX(activePos.X);
    m_Ani[1].TargetCom->SetY(activePos.Y);
    Root().SetVisible(false);
}

void TaskCollectRewardAni::FlyAni(std::span<const Cell> cells)
{
    At("money.money").SetText(UIExtension::GetString(float(GetItemNum(int(ItemIdEnum::Bill)))));
    At("money.diamond").SetText(std::to_string(GetItemNum(int(ItemIdEnum::Diamond))));
    Root().SetVisible(true);
    engine::Sequence flight(m_Flights);
    for (const Cell& cell : cells) {
        const auto counter =
            std::find_if(m_Ani.begin(), m_Ani.end(), [&](const auto& item) { return item.Id == cell.ItemId; });
        // Items without a counter are skipped. Start and target are both in the coordinates of
        // Root(), as the icons need.
        if (counter != m_Ani.end()) counter->FlyAni(m_Flights, cell.Shown->PointIn(Root()), flight);
    }
    flight.RealTime();
    flight.Then([this] {
        for (const TaskCollectAniInfo& counter : m_Ani) {
            counter.TargetShowCom->SetVisible(false);
            for (Widget* icon : counter.FlyCom) icon->SetVisible(false);
        }
        Root().SetVisible(false);
    });
}

void TaskCollectRewardAni::FlyAni(std::span<Widget* const> images, Vec2 first, Vec2 to, Widget& target,
                                  engine::Sequence& flight, bool isUp)
{
    target.SetVisible(true);
    for (size_t i = 0; i < images.size(); ++i) {
        // Each picture starts 0.1 seconds after the one before. Picture 2 starts at 0.2, turns to
        // the counter at 0.7 and arrives at 1.2.
        const float begin = 0.1f * float(i);
        images[i]->SetX(first.X);
        images[i]->SetY(first.Y);
        flight.At(begin, engine::MoveTo(m_Flights, *images[i], first + RandomOffset(i, isUp), 0.5f));
        flight.At(begin + 0.5f, engine::MoveTo(m_Flights, *images[i], to, 0.5f));
        // Back to normal size first, so that each arrival makes the counter grow anew. The growth
        // takes 0.08 seconds and so ends before the next arrival.
        flight.CallAt(begin + 1, [target = Ref(&target)] {
            if (target) target->SetScale(1);
        });
        flight.At(begin + 1, engine::ScaleTo(m_Flights, target, 1.2f, 0.08f));
    }
}

}
