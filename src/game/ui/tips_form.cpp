#include "game/ui/tips_form.h"

#include "engine/app/texts.h"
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
}

void TipsForm::OnOpened()
{
    At("inexactEnunciation").SetVisible(false);
    if (const auto* text = Data<std::string>()) Play(*text);
}

void TipsForm::Play(const std::string& content)
{
    Widget& tip = At("inexactEnunciation");
    tip.SetVisible(true);
    tip.At("content").SetText(content);
    Root().Play("effect", [this] { At("inexactEnunciation").SetVisible(false); });
}

std::any TipsForm::Sample() { return engine::Text("text_core_noscene"); }

}
