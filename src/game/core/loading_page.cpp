/*
 * Covers the screen during a change of scene and uncovers it again, with wipes that run in real
 * time. ShowLoadingPage wipes the picture in, then starts the progress bar and completes its
 * Loading. CloseLoadingPage waits for the assets, then Uncover wipes the picture out, hides the
 * page and completes the second Loading. The dots, the wipe and the bar each have their own scope,
 * so that HideLoadingPage can end the dots and the bar without touching the wipe.
 */
#include "game/core/loading_page.h"

#include "engine/app/texts.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/gui/gui.h"
#include "engine/motion/tween.h"
#include "game/core/chosen_battle.h"
#include "game/core/constants.h"

#include <array>

namespace game {

namespace {
constexpr float FullyWiped = 0.8f; // `from` or `to` of WipeCover at which the cover is invisible
constexpr std::array m_Point{".", "..", "..."};
}

Loading LoadingPageComponent::ShowLoadingPage(Cover cover)
{
    const engine::LoadPromise covered;
    if (!m_Panel) m_Panel = &The<engine::Gui>().Make("Start/LoadingPage");
    m_Panel->SetOrder(LoadingPageOrder);
    m_Panel->SetVisible(true);
    m_Panel->SetPage("state", 0);
    m_Panel->At("LoadingImg").SetPicture(CoverPicture());
    m_Panel->At("LoadingImg")
        .SetColor(cover == Cover::White ? engine::Color{1, 1, 1, 1} : engine::Color{0.34f, 0.38f, 0.5f, 1});
    m_Panel->At("ProgressCom").SetVisible(false);
    loadingStr = engine::Text("text_loading_intro");
    UpdateText();

    // The wipe starts at 0.5, with the cover already partly visible, and reaches full cover after
    // half a second. Only then does the caller's Loading finish, so the scene can change unseen.
    WipeCover(m_Wipe, m_Panel->At("LoadingImg"), 0.5f, 0, 0.5f, [this, covered] {
        m_Panel->SetPage("state", 1);
        m_Panel->At("ProgressCom")
            .SetVisible(The<ChosenBattle>().CurrentBattleStageId() != Const::StageId::CHAPTER_SIMPLE_1_1);
        m_Bar.Begin();
        m_Bar.Run([this]() -> Routine {
            // m_Timer is not reset here but in HideLoadingPage, so the bar starts at 0% only if
            // the page was hidden since its last use.
            for (; m_Timer < m_Interval; m_Timer += The<engine::Clock>().Elapsed()) {
                UpdateText();
                co_await NextFrame{};
            }
        });
        covered.Succeed();
    });
    const auto showNextDots = [this] {
        m_Panel->At("LoadingText").SetText(loadingStr + m_Point[size_t(m_NowIndex)]);
        // The index runs 0, 1, 2 and back to 0, which shows one, two and three dots in turn.
        m_NowIndex = (m_NowIndex + 1) % int(m_Point.size());
    };
    m_Dots.Begin();
    showNextDots();
    m_Dots.Every(0.5f, showNextDots, engine::Time::Real);
    return covered.Loading();
}

void WipeCover(Scope& scope, engine::Widget& picture, float from, float to, float seconds, std::function<void()> done)
{
    scope.Begin();
    // Converts the range 0 to 0.8 into the widget's 0 to 1: 0.5 becomes 0.625, and 0.8 becomes 1.
    picture.SetWipe(from / FullyWiped);
    // Both functions below test this reference, because the picture may be gone before the
    // animation ends.
    const Ref<engine::Widget> shown = &picture;
    engine::TweenTo(
        scope, [shown] { return shown ? shown->Wipe() : 0; },
        [shown](float amount) {
            if (shown) shown->SetWipe(amount);
        },
        to / FullyWiped, seconds)
        .Ease(to > from ? engine::Ease::InSine : engine::Ease::OutQuad)
        .RealTime()
        .Then(std::move(done));
}

void LoadingPageComponent::UpdateText()
{
    // The cap keeps the text at 99% at most, even when the timer has passed the interval.
    const float share = std::min(m_Timer / m_Interval, 0.999f);
    m_Panel->At("ProgressCom.ImgProgress").SetAmount(share);
    m_Panel->At("ProgressCom.TextProgress").SetText(Format("{0}%", int(share * 100)));
}

void LoadingPageComponent::Uncover(const engine::LoadPromise& closed, float seconds)
{
    m_Panel->SetPage("state", 0);
    m_Panel->At("ProgressCom").SetVisible(false);
    WipeCover(m_Wipe, m_Panel->At("LoadingImg"), 0, FullyWiped, seconds, [this, closed] {
        // Hidden before the promise succeeds, so that code waiting for it finds the page closed
        // and the timer at 0.
        HideLoadingPage();
        closed.Succeed();
    });
}

Loading LoadingPageComponent::CloseLoadingPage(float seconds)
{
    if (!IsShown()) return {};
    const engine::LoadPromise closed;
    m_Wipe.Begin();
    m_Wipe.Run([this, closed, seconds]() -> Routine {
        constexpr double MaxWaitSeconds = 3; // maximum time to wait for models, in real seconds
        const auto& clock = The<engine::Clock>();
        // After three seconds the page is uncovered even if assets are still loading, so a slow
        // load cannot keep the player behind the cover.
        const double start = clock.RealTime();
        while (!The<engine::Assets>().IsIdle() && clock.RealTime() < start + MaxWaitSeconds) co_await NextFrame{};
        Uncover(closed, seconds);
    });
    return closed.Loading();
}

void LoadingPageComponent::HideLoadingPage()
{
    if (m_Panel) m_Panel->SetVisible(false);
    m_Timer = 0;
    m_Dots.End();
    m_Bar.End();
}

}
