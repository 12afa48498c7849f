/*
 * Carries out one action of the guide per call by feeding touches to the input. The lobby's own
 * hand comes first, then the start button of the page before a battle, then the guide form
 * according to its page. It has to be called repeatedly, because a drag begun in one call is only
 * released by the next.
 */
#include "game/dev/follow_guide.h"

#include "engine/app/forms.h"
#include "engine/gui/gui.h"
#include "engine/gui/widget.h"
#include "engine/input/input.h"
#include "game/core/engine_names.h"
#include "game/core/form_ids.h"
#include "game/dev/press.h"

namespace game {

using EventType = engine::InputEvent::Type;

bool FollowGuide()
{
    auto& input = The<engine::Input>();
    // Ends the drag of an earlier call before a new touch can begin.
    if (input.Stick().IsHeld()) input.Feed({.Kind = EventType::TouchUp});
    const auto tap = [&input](const engine::Widget& widget) {
        const Vec2 position = The<engine::Gui>().MiddleOf(widget);
        input.Feed({.Kind = EventType::TouchDown, .Position = position});
        input.Feed({.Kind = EventType::TouchUp, .Position = position});
        return true;
    };
    if (const engine::Form* lobby = The<engine::Forms>().Find(UIFormId::MenuForm)) { // lobby has its own guide hand
        engine::Widget& hand = lobby->RootWidget()->At("main.Hand");
        engine::Widget& button = lobby->RootWidget()->At("main.beginBattle");
        if (hand.IsShown() && CanPress(button)) return tap(button);
    }
    const engine::Form* guide = The<engine::Forms>().Find(UIFormId::NewGuideForm);
    if (const engine::Form* ready = The<engine::Forms>().Find(UIFormId::MenuReadyBattleForm); ready && !guide) {
        // No guide hand points at this button, but the player has to press it.
        engine::Widget& out = ready->RootWidget()->At("BottomPanel.BattleBtn");
        return CanPress(out) && tap(out);
    }
    if (!guide) return false;
    engine::Widget& page = *guide->RootWidget();
    if (page.PageIndex() == 1) return tap(page);
    if (page.PageIndex() == 2) {
        // The finger goes down at (360, 300) and moves to (360, 400). No TouchUp follows, so the
        // stick stays held while the game runs on.
        const Vec2 middle{360, 300};
        input.Feed({.Kind = EventType::TouchDown, .Position = middle});
        input.Feed({.Kind = EventType::TouchMove, .Position = middle + Vec2{0, 100}});
        return true; // the next call releases the finger
    }
    engine::Widget& ring = page.At("window.mask.pointCircle");
    return ring.IsShown() && tap(ring);
}

}
