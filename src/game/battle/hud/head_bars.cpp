/*
 * Keeps what is displayed above fighters and buildings during a battle. Events registered in Init
 * create and change the entries. Update then drops entries whose owner is gone, reads HP and
 * shield from each remaining fighter, and moves queued numbers into the list that the drawing code
 * empties. Buildings are not polled: their HP changes only through events.
 */
#include "game/battle/hud/head_bars.h"

#include "game/battle/actors/targetable_object.h"
#include "game/battle/hud_events.h"
#include "game/core/enums/fighting.h"

#include <cstdlib>

namespace game {

// Dereferences Owner, so callers must first check that it still exists.
Vec3 HeadBars::Head::Top() const { return Owner->Object().Position() + Vec3{0, Height, 0}; }
Vec3 HeadBars::Building::Top() const { return Owner->Position() + Vec3{0, Height, 0}; }

// Bars of heroes and special enemies appear after damage, those of elites and bosses are always visible.
bool HeadBars::Head::IsBarShown() const
{
    const TargetableObject* owner = Owner.Get();
    if (!HasBar || !owner || !owner->IsActive() || owner->IsDead()) return false;
    const bool isAlways = !owner->IsHero() && owner->EnemyKind() != EnemyType::SPECIAL;
    return isAlways || Bar.IsWorthShowing();
}

// Finds the owner's entry or adds one whose bar starts with the owner's maximum HP. The owner must
// exist, because a new entry reads from it. Use the returned reference at once: adding another
// entry can move the vector's elements.
HeadBars::Head& HeadBars::HeadOf(const Ref<TargetableObject>& owner)
{
    for (Head& head : m_Heads) {
        if (head.Owner == owner) return head;
    }
    Head& head = m_Heads.emplace_back();
    head.Owner = owner;
    head.Bar.InitHp(owner->MaxHp());
    return head;
}

void HeadBars::Show(const BuildingBarEventArgs& event)
{
    auto found = std::find_if(m_Buildings.begin(), m_Buildings.end(),
                              [&](const Building& building) { return building.Owner == event.Owner; });
    if (!event.IsShown || !event.Owner) {
        if (found != m_Buildings.end()) m_Buildings.erase(found);
        return;
    }
    if (found == m_Buildings.end()) {
        // insert returns an iterator to the new element, so the two updates below serve new and
        // known buildings alike.
        found = m_Buildings.insert(found, {event.Owner, event.Height, {}});
        found->Bar.InitHp(int(event.MaxHp));
    }
    found->Bar.UpdateMaxHp(int(event.MaxHp));
    found->Bar.UpdateHp(int(event.Hp));
}

void HeadBars::Init(Scope& battle)
{
    battle.On<HeadBarRequestEventArgs>([this](const HeadBarRequestEventArgs& event) {
        if (!event.Owner) return;
        Head& head = HeadOf(event.Owner);
        head.HasBar = event.IsShown;
        head.Height = event.Height;
    });
    battle.On<BuildingBarEventArgs>([this](const BuildingBarEventArgs& event) { Show(event); });
    battle.On<DurabilityEventArgs>([this](const DurabilityEventArgs& event) {
        if (!event.Owner) return;
        Head& head = HeadOf(event.Owner);
        // A fighter with a bar keeps the height from its bar request.
        if (!head.HasBar) head.Height = event.Height;
        // A rise makes the new number the maximum, a drop keeps the old maximum: 0 to 3 gives 3,
        // then 2 still gives 3. The result is at least 1. This must run before Durability is
        // overwritten, because it compares with the previous number.
        head.DurabilityCount = std::max(event.Number > head.Durability ? event.Number : head.DurabilityCount, 1);
        head.Durability = event.Number;
    });
    battle.On<FlyTextEventArgs>([this](const FlyTextEventArgs& event) {
        if (!event.Owner) return;
        FlyTextData text;
        // The sign only separates healing from damage, so the text gets the absolute value.
        text.Number = std::abs(event.Number);
        if (event.IsInvincible) {
            text = {FlyTextTypeEnum::INVINCIBLE, "#fed133", 0};
        } else if (event.Number > 0) {
            text.Type = FlyTextTypeEnum::ADD;
            text.Color = "#5fcf79";
        } else if (event.IsCrit) {
            text.Type = FlyTextTypeEnum::REDUCE_CRIT;
            text.Color = "#fda632";
        } else {
            text.Color = event.Owner->EnemyKind() ? "#FFFFFF" : "#e33548"; // damage to heroes is shown in red
        }
        // A change of 0 is dropped unless the fighter is invincible, because 0 would be drawn as
        // "Miss".
        if (event.IsInvincible || text.Number > 0) HeadOf(event.Owner).Texts.AddFlyText(text);
    });
}

void HeadBars::Update(float elapsed)
{
    // Must come first, because the loops below use the owners without checking them.
    std::erase_if(m_Heads, [](const Head& head) { return !head.Owner; });
    std::erase_if(m_Buildings, [](const Building& building) { return !building.Owner; });
    for (Building& building : m_Buildings) building.Bar.Step(elapsed);
    for (Head& head : m_Heads) {
        head.Bar.UpdateMaxHp(head.Owner->MaxHp());
        head.Bar.UpdateHp(head.Owner->CurHp());
        head.Bar.UpdateShield(head.Owner->Shield());
        head.Bar.Step(elapsed);
        if (head.Owner->IsDead()) head.Texts.Clear(); // numbers of dead fighters are discarded
        head.Texts.Update(elapsed, [&](const FlyTextData& text) {
            // The position is taken when the number leaves its queue, not when the hit happened.
            m_NewTexts.push_back({head.Top(), text, head.Owner});
        });
    }
    // The list is emptied completely: 64 numbers stay, 65 are all discarded.
    if (m_NewTexts.size() > 64) m_NewTexts.clear(); // discard numbers that no open form draws
}

}
