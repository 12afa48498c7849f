/*
 * Covers the screen with a wipe, shows a text with moving dots, and wipes again before closing
 * when CloseLoadingForm arrives.
 */
#include "game/ui/loading_form.h"

#include "engine/app/texts.h"
#include "game/core/loading_page.h"

namespace game {

void UITextLoadingEffect::OnOpened()
{
    m_PassTime = 0;
    m_NowIndex = 0;
    Root().SetText(m_FixedString);
}

void UITextLoadingEffect::Update(float, float realElapsed)
{
    m_PassTime += realElapsed;
    if (m_PassTime <= Intervals) return;
    m_PassTime -= Intervals;
    // With ".." the index runs 0, 1, 2, 0, so one to three dots show, the first being part of the
    // fixed text.
    m_NowIndex = m_NowIndex < tweenString.size() ? m_NowIndex + 1 : 0;
    Root().SetText(m_FixedString + tweenString.substr(0, m_NowIndex));
}

void LoadingForm::Bind()
{
    auto& dots = Panel<UITextLoadingEffect>("content");
    dots.m_FixedString = engine::Text("text_loading_intro") + ".";
    dots.Intervals = 0.5f;
    On<CloseLoadingForm>([this](const CloseLoadingForm& event) {
        At("content").SetVisible(false);
        WipeCover(m_Wipe, At("n19"), 0, 0.8f, event.Seconds, [this] { Close(); });
    });
}

void LoadingForm::OnOpened()
{
    At("content").SetVisible(false);
    // The callback waits for the end of the wipe, because what it changes should happen behind the
    // cover.
    WipeCover(m_Wipe, At("n19"), 0.5f, 0, 0.5f, [this] {
        At("content").SetVisible(true);
        if (const auto& call = Need<LoadingFormData>().OpenCompleteCallback) call();
    });
}

}
