/*
 * Places a form's content below the notch on tall screens and fades the form in, again after any
 * gap in its updates.
 */
#include "game/ui/ugui_form.h"

#include "engine/base/clock.h"
#include "engine/gui/gui.h"
#include "engine/gui/tweens.h"

namespace game {

void UGuiForm::OnOpened()
{
    Widget* root = Root().Find("Root");
    if (!root) engine::Fail("请在你的页面下创建一个Root节点，以此存放需要进行屏幕适配的节点");
    const Widget& screen = The<engine::Gui>().Root();
    // A ratio of 0.45 moves the content down by 50 and makes it 50 shorter, so its lower edge
    // stays in place.
    const float lower = screen.Width() / screen.Height() < 0.5f ? 50 : 0;
    root->SetY(lower);
    root->SetHeight(Root().Height() - lower);
    // Without this, the first OnUpdate could take the time before opening for a gap and start a
    // second fade.
    m_LastFrame = The<engine::Clock>().FrameCount();
    FadeIn([this] { OnFadeComplete(); });
}

void UGuiForm::OnUpdate(float elapsed, float realElapsed)
{
    const int64_t frame = The<engine::Clock>().FrameCount();
    if (std::exchange(m_LastFrame, frame) < frame - 1) FadeIn({}); // frames were skipped: the form was covered
    GameForm::OnUpdate(elapsed, realElapsed);
}

void UGuiForm::FadeIn(std::function<void()> done)
{
    Root().SetAlpha(FadeTime > 0 ? 0 : 1);
    if (FadeTime > 0)
        engine::FadeTo(m_Scope, Root(), 1, FadeTime).Then(std::move(done));
    else if (done)
        done();
}

}
