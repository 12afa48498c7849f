/*
 * Draws the stored bars and flying numbers with widgets that are created on demand and later
 * hidden instead of removed, so that they can be reused. Draw gives bars to fighters first, then
 * to buildings, and hides the bars left over. After that it starts a text for each new number,
 * empties that list and moves the visible "Miss" texts. Fly takes a free text, computes its size,
 * looks for a place beside the other visible texts and lets the end of the animation hide it.
 */
#include "game/battle/hud/head_bars_view.h"

#include "engine/base/random.h"
#include "engine/gui/gui.h"
#include "game/battle/actors/targetable_object.h"
#include "game/battle/control/battle_events.h"

#include <algorithm>
#include <cmath>

namespace game {

namespace {
constexpr int m_ReducePointsListCount = 10;
constexpr float CONST_OFFSET = 75; // interface units between a fighter's head and its damage numbers
constexpr size_t MaxTexts = 60;
constexpr float AboveHead = 30, AboveCrit = 70; // units from the head up to new numbers; AboveCrit: critical hits
constexpr Vec2 BesideHead{68, 34};              // moves healing numbers to the right of the head, beside the HP bar

// Indexes 0 to 9 cover -135 to 135 degrees in steps of 30. The sine loses its sign and y is
// negated, so the point is never below the head: index 0 gives about (-53, -53), index 4 about
// (72, -19).
Vec2 GetReducePoint(int index) // returns a point on a half circle above the head
{
    const float angle = float(index) * 4.712389f / (m_ReducePointsListCount - 1) - 2.3561945f;
    return {std::cos(angle) * CONST_OFFSET, -std::abs(std::sin(angle)) * CONST_OFFSET};
}

// Returns the size factor of a damage number. It grows with the lost share of the maximum HP, up to an eighth.
float SizeOf(const FlyTextData& text, const TargetableObject* owner)
{
    if (!owner || (text.Type != FlyTextTypeEnum::REDUCE && text.Type != FlyTextTypeEnum::REDUCE_CRIT)) return 1;
    // The lower limit of 1 prevents a division by zero.
    const float cost = float(text.Number) / std::max(float(owner->MaxHp()), 1.f);
    // Example: 100 damage to a fighter with 3200 maximum HP costs 1/32, times 8 is 0.25, the root
    // is 0.5, and the factor is 0.925. From an eighth of the maximum HP upwards it stays at 1.15.
    return 0.7f + 0.45f * std::sqrt(std::min(cost * 8, 1.f));
}

// Healing numbers and "Miss" share one component, so a hidden text of either type can be reused
// for the other.
const char* ItemOf(FlyTextTypeEnum type)
{
    return type == FlyTextTypeEnum::REDUCE        ? "Battle/FlyReduce"
           : type == FlyTextTypeEnum::REDUCE_CRIT ? "Battle/FlyCrit"
                                                  : "Battle/FlyAdd";
}
}

void HeadBarsView::Draw(HeadBars& heads)
{
    const auto& gui = The<engine::Gui>();
    size_t shown = 0;
    const auto show = [&](Vec3 position, const HPController& hp, int page, int pips) {
        const auto top = gui.FromWorld(position);
        // Leaves before a bar is taken, so objects without a screen position use no widget and the
        // indexes passed to Bar have no gaps.
        if (!top) return;
        Widget& bar = Bar(shown++);
        bar.SetPage(page);                                  // called first, because the page changes the bar's size
        bar.SetMiddle(*top - Vec2{0, bar.Height() * 1.1f}); // draws the bar above the object
        bar.At("Hp_Top").SetAmount(hp.HpShare());
        bar.At("Hp_Cost").SetAmount(hp.RecentHpShare());
        bar.At("Hp_Shield").SetAmount(hp.HpAndShieldShare());
        if (bar.At("pips").CellCount() != pips) bar.At("pips").SetCells(pips);
    };
    // Armour points alone are enough to draw a fighter's bar. Page 0 is for heroes, 1 for other
    // fighters and 2 for buildings.
    for (const HeadBars::Head& head : heads.Heads()) {
        if (head.Owner && (head.IsBarShown() || head.Durability > 0))
            show(head.Top(), head.Bar, head.Owner->IsHero() ? 0 : 1, head.Durability);
    }
    for (const HeadBars::Building& building : heads.Buildings()) {
        if (building.Owner) show(building.Top(), building.Bar, 2, 0);
    }
    // Hides bars that an earlier call needed but this one does not.
    for (size_t i = shown; i < m_Bars.size(); ++i) m_Bars[i]->SetVisible(false);

    for (const HeadBars::FlyingText& flyingText : heads.NewTexts()) {
        if (const auto from = gui.FromWorld(flyingText.Position)) Fly(flyingText, *from);
    }
    // Also drops numbers that found no screen position or no free text. Without this, the next
    // call would start the same numbers again.
    heads.NewTexts().clear();

    for (const FlyTextItem& text : m_Texts) { // moves each "Miss" with its hero
        if (text.Type != FlyTextTypeEnum::INVINCIBLE || !text.Item->IsVisible() || !text.Owner) continue;
        const auto head = gui.FromWorld(text.Owner->Object().Position() + Vec3{0, text.Height, 0});
        if (head) text.Item->SetMiddle(*head - Vec2{0, AboveHead});
    }
}

// Adds at most one widget per call, so i must not be greater than the current number of bars.
Widget& HeadBarsView::Bar(size_t i)
{
    if (i == m_Bars.size()) m_Bars.push_back(&Root().Add("Battle/HP"));
    m_Bars[i]->SetVisible(true);
    return *m_Bars[i];
}

HeadBarsView::FlyTextItem* HeadBarsView::GetFreeText(FlyTextTypeEnum type)
{
    for (FlyTextItem& text : m_Texts) {
        if (!text.Item->IsVisible() && ItemOf(text.Type) == ItemOf(type)) return &text;
    }
    // The limit counts texts of all types together. When it is reached and no matching text is
    // hidden, the caller gets null and drops the number.
    if (m_Texts.size() >= MaxTexts) return nullptr;
    return &m_Texts.emplace_back(FlyTextItem{type, &Root().Add(ItemOf(type))});
}

// Returns the wished middle if it is free, otherwise the nearest free place directly above, left
// or right of a visible text. If there is none within 1000 units, it returns the wished position
// and the texts overlap.
Vec2 HeadBarsView::FindFreePosition(Vec2 position, Vec2 size) const
{
    const auto isFree = [&](Vec2 there) {
        return std::none_of(m_Texts.begin(), m_Texts.end(), [&](const FlyTextItem& text) {
            // Two texts overlap if their middles are closer than half the summed sizes, less 0.5.
            // Widths of 100 and 60 give 79.5, so texts 80 apart count as free. Without this
            // tolerance, rounding could reject the places below, which touch their neighbour
            // exactly.
            const Vec2 gap = text.Position - there, room = (text.Size + size) * 0.5f - Vec2{0.5f, 0.5f};
            return text.Item->IsVisible() && std::abs(gap.X) < room.X && std::abs(gap.Y) < room.Y;
        });
    };
    if (isFree(position)) return position;
    Vec2 best = position;
    float nearest = 1000;
    for (const FlyTextItem& text : m_Texts) {
        if (!text.Item->IsVisible()) continue;
        const Vec2 room = (text.Size + size) * 0.5f, above{position.X, text.Position.Y - room.Y},
                   left{text.Position.X - room.X, position.Y}, right{text.Position.X + room.X, position.Y};
        for (const Vec2 there : {above, left, right}) {
            const float distance = Length(there - position);
            if (distance < nearest && isFree(there)) {
                best = there;
                nearest = distance;
            }
        }
    }
    return best;
}

void HeadBarsView::Fly(const HeadBars::FlyingText& flyingText, Vec2 position)
{
    const FlyTextData& text = flyingText.Text;
    const auto isMiss = [](const FlyTextItem& textItem) {
        return textItem.Type == FlyTextTypeEnum::INVINCIBLE && textItem.Item->IsVisible();
    };
    // Shows only one "Miss" at a time for all heroes.
    if (text.Type == FlyTextTypeEnum::INVINCIBLE && std::any_of(m_Texts.begin(), m_Texts.end(), isMiss)) return;
    FlyTextItem* textItem = GetFreeText(text.Type);
    if (!textItem) return;
    // A reused text may have had another type with the same component, so the type is set again.
    textItem->Type = text.Type;
    textItem->Owner = flyingText.Owner;
    // Stores the height above the owner's origin, so that Draw can keep a "Miss" over a moving
    // hero.
    textItem->Height = flyingText.Position.Y - (flyingText.Owner ? flyingText.Owner->Object().Position().Y : 0);

    const char* motion = "Fly";
    position.Y -= text.Type == FlyTextTypeEnum::REDUCE_CRIT ? AboveCrit : AboveHead;
    if (text.Type == FlyTextTypeEnum::REDUCE) {
        m_ReducePointIndex = The<engine::VisualRandom>().Int(0, m_ReducePointsListCount);
        position = position + GetReducePoint(m_ReducePointIndex);
        motion = m_ReducePointIndex % 2 ? "FlyRight" : "FlyLeft";
        textItem->Item->SetPage(flyingText.Owner && !flyingText.Owner->EnemyKind() ? 0 : 1);
    } else if (text.Type == FlyTextTypeEnum::ADD) {
        position = position + BesideHead;
    }
    Widget& item = *textItem->Item;
    item.At("text").SetText(text.Number > 0 ? std::to_string(text.Number) : "Miss");
    const float size = SizeOf(text, flyingText.Owner.Get());
    item.At("text").SetScale(size);
    // Includes space for the text's animation.
    textItem->Size = Vec2{item.At("text").Width() * size * 1.5f + 52, item.At("text").Height() * size + 8};
    // Runs before the item is made visible, so that a reused text, still hidden, is no obstacle to
    // itself.
    textItem->Position = FindFreePosition(position, textItem->Size);
    item.SetVisible(true);
    item.SetMiddle(textItem->Position);
    item.At("text").SetColor(text.Color);
    item.Play(motion, [&item] { item.SetVisible(false); }); // hides the text when its animation ends
}

void HeadBarsView::Bind()
{
    On<ClearBattleEvent>([this] { HideAll(); }); // fighters of the old battle no longer exist
}

// Hidden texts are skipped by Draw and count as free in GetFreeText, so the next battle reuses
// them.
void HeadBarsView::HideAll()
{
    for (Widget* bar : m_Bars) bar->SetVisible(false);
    for (const FlyTextItem& text : m_Texts) text.Item->SetVisible(false);
}

}
