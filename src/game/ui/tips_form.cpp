/*
 * Shows one floating message at a time and hides it when its effect ends, when an event asks for
 * it, or when a suitable page opens.
 */
#include "game/ui/tips_form.h"

#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "game/core/common_utility.h"

namespace game {

void TipsForm::Bind()
{
    On<UIFlyTextEventArgs>([this](const UIFlyTextEventArgs& event) {
        Widget& tip = At("inexactEnunciation");
        if (!event.FlyActive)
            tip.SetVisible(false);
        else if (!tip.IsVisible() && !event.Content.empty())
            Play(event.Content);
    });
    On<engine::FormOpened>([this](const engine::FormOpened& event) {
        constexpr double NewSeconds = 0.3; // a newer message belongs to the page that opens
        // Null for a form that is not a GameForm, which then leaves the message alone. For other
        // pages its age decides: after 0.1 seconds it stays, after 0.5 it goes.
        const auto* page = dynamic_cast<const GameForm*>(event.Form.Get());
        if (page && page->ClearsTip() && The<engine::Clock>().RealTime() - m_StartTime > NewSeconds)
            At("inexactEnunciation").SetVisible(false);
    });
}

void TipsForm::OnOpened()
{
    At("inexactEnunciation").SetVisible(false);
    // The text is optional; without one the form opens with nothing visible and waits for events.
    if (const auto* text = Data<std::string>()) Play(*text);
}

void TipsForm::Play(const std::string& content)
{
    m_StartTime = The<engine::Clock>().RealTime();
    Widget& tip = At("inexactEnunciation");
    tip.SetVisible(true);
    tip.At("content").SetText(content);
    Root().Play("effect", [this] { At("inexactEnunciation").SetVisible(false); });
}

std::any TipsForm::Sample() { return engine::Text("text_core_noscene"); }

}
