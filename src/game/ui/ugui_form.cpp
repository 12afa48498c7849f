#include "game/ui/ugui_form.h"

#include "engine/gui/gui.h"
#include "engine/motion/tween.h"

namespace game {

void UGuiForm::Opened()
{
    Widget* root = Root().Find("Root");
    if (!root) engine::Fail("请在你的页面下创建一个Root节点，以此存放需要进行屏幕适配的节点");
    const Widget& screen = The<engine::Gui>().Screen();
    const float lower = screen.Width() / screen.Height() < 0.5f ? 50 : 0;
    root->SetY(lower);
    root->SetHeight(Root().Height() - lower);

    Root().SetAlpha(FadeTime > 0 ? 0 : 1);
    if (FadeTime <= 0) return OnFadeComplete();
    engine::To(
        m_Scope, [this] { return Root().Alpha(); }, [this](float alpha) { Root().SetAlpha(alpha); }, 1.f, FadeTime)
        .RealTime()
        .Then([this] { OnFadeComplete(); });
}

}
