/*
 * Draws the bars over fighters' heads and the numbers that fly off them. In each frame Draw
 * projects the heads to the screen, gives bar widgets out in list order, then passes the released
 * texts to Fly and empties their list. A bar therefore belongs to no fighter and is filled anew
 * each time. Bars and texts are hidden rather than removed, and a hidden one is taken before a new
 * one is added.
 */
#include "game/battle/hud/heads_view.h"

#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/gui/gui.h"
#include "game/battle/actors/targetable_object.h"
#include "game/battle/hud/actor_heads.h"

#include <cmath>

namespace game {

namespace {
constexpr int m_ReducePointsListCount = 10;
constexpr float CONST_OFFSET = 75; // of numbers around a head
// Limit for all kinds of text together. Once it is reached, a text with no hidden widget of its
// own kind is dropped.
constexpr size_t MostTexts = 60;

Vec2 GetReducePoint(int index) // on a half circle above the head
{
    // Index 0 gives -135 degrees and each further index adds 30. Index 4 is thus at -15 degrees,
    // about 72 to the right and 19 up, as negative Y points upwards.
    const float angle = float(index) * 4.712389f / (m_ReducePointsListCount - 1) - 2.3561945f;
    return {std::cos(angle) * CONST_OFFSET, -std::abs(std::sin(angle)) * CONST_OFFSET};
}

const char* ItemOf(FlyTextTypeEnum type)
{
    return type == FlyTextTypeEnum::REDUCE        ? "Battle/FlyReduce"
           : type == FlyTextTypeEnum::REDUCE_CRIT ? "Battle/FlyCrit"
                                                  : "Battle/FlyAdd";
}
}

void HeadsView::Draw(ActorHeads& heads)
{
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    const auto& gui = The<engine::Gui>();
    size_t shown = 0;
    for (const ActorHeads::Head& head : heads.Heads()) {
        if (!head.Owner || (!head.IsBarShown() && head.Durability < 1)) continue;
        const Vec3 place = camera->ToScreen(head.Top());
        // A depth of zero or less is behind the camera, where the projected X and Y would be
        // meaningless.
        if (place.Z <= 0) continue;
        const Vec2 at = gui.FromScreen({place.X, place.Y});
        Widget& bar = Bar(shown++);
        bar.SetX(at.X - bar.Width() / 2);
        bar.SetY(at.Y - bar.Height() * 1.6f); // over the hood, not across it
        bar.SetPage(head.Owner->IsHero() ? 0 : 1);
        bar.At("Hp_Top").SetAmount(head.Bar.Top());
        bar.At("Hp_Cost").SetAmount(head.Bar.Cost());
        bar.At("Hp_Shield").SetAmount(head.Bar.Shield());
        // Cells are rebuilt only when their number changes, not in each frame.
        if (bar.At("pips").Count() != head.Durability) bar.At("pips").SetCells(head.Durability, [](int, Widget&) {});
    }
    // Bars left over from a frame with more heads would otherwise stay on the screen.
    for (size_t i = shown; i < m_Bars.size(); ++i) m_Bars[i]->SetVisible(false);

    for (const ActorHeads::Flying& flying : heads.Released()) {
        const Vec3 place = camera->ToScreen(flying.From);
        if (place.Z > 0) Fly(flying.Text, gui.FromScreen({place.X, place.Y}));
    }
    // Texts behind the camera are discarded too, so they do not appear late when the camera turns.
    heads.Released().clear();
}

Widget& HeadsView::Bar(size_t i)
{
    if (i == m_Bars.size()) m_Bars.push_back(&Root().Add("Battle/HP"));
    m_Bars[i]->SetVisible(true);
    return *m_Bars[i];
}

void HeadsView::Fly(const FlyTextData& text, Vec2 place)
{
    Widget* item = nullptr;
    for (const FlyTextItem& one : m_Texts) {
        if (one.Item->IsVisible() || ItemOf(one.Type) != ItemOf(text.Type)) {
            // One "Miss" at a time, whoever it was
            if (one.Item->IsVisible() && one.Type == text.Type && text.Type == FlyTextTypeEnum::INVINCIBLE) return;
            continue;
        }
        item = one.Item;
        break;
    }
    if (!item) {
        if (m_Texts.size() >= MostTexts) return;
        item = &Root().Add(ItemOf(text.Type));
        m_Texts.push_back({text.Type, item});
    }
    const char* motion = "Fly";
    place.Y -= text.Type == FlyTextTypeEnum::REDUCE_CRIT ? 70 : 30;
    if (text.Type == FlyTextTypeEnum::REDUCE) {
        m_ReducePointIndex = The<engine::LookRandom>().Int(0, m_ReducePointsListCount);
        place = place + GetReducePoint(m_ReducePointIndex);
        motion = m_ReducePointIndex % 2 ? "FlyRight" : "FlyLeft";
    }
    item->SetVisible(true);
    item->SetX(place.X - item->Width() / 2);
    item->SetY(place.Y - item->Height() / 2);
    item->At("text").SetText(text.Number > 0 ? std::to_string(text.Number) : "Miss");
    item->At("text").SetColor(text.Color);
    // The widget may be gone before its motion ends, so the reference is tested first. Hiding it
    // makes it free for the next text.
    item->Play(motion, [shown = Ref<Widget>(item)] {
        if (shown) shown->SetVisible(false);
    });
}

void HeadsView::Closed()
{
    for (Widget* bar : m_Bars) bar->SetVisible(false);
    for (const FlyTextItem& one : m_Texts) one.Item->SetVisible(false);
}

}
