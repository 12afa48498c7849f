/*
 * Shows the launch page with a progress bar that follows time, not the actual loading. The page
 * disappears when two things have happened, in either order: the bar's routine has finished, and
 * HideLaunchPage was called. Each sets its own flag and then calls TryHide. If the start fails,
 * Fail restarts the program, switches the same panel to its failure page, or prints the reasons
 * and quits.
 */
#include "game/core/launch_page.h"

#include "engine/app/app.h"
#include "engine/app/texts.h"
#include "engine/app/updates.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/gui/gui.h"
#include "game/core/loading_page.h"
#include "game/core/setting_manager.h"

#include <cstdio>

namespace game {

namespace {
struct FailureTexts { // texts in the program itself, because the text files may be missing
    const char *Title, *Advice, *Retry, *Quit;
};
// Languages other than the two Chinese ones get the English texts.
FailureTexts FailureTextsIn(engine::Language language)
{
    if (language == engine::Language::ChineseSimplified)
        return {"游戏无法启动：", "请再试一次。如果是游戏文件损坏，请重新安装，进度会保留。", "再试一次", "退出"};
    if (language == engine::Language::ChineseTraditional)
        return {"遊戲無法啟動：", "請再試一次。如果是遊戲檔案損壞，請重新安裝，進度會保留。", "再試一次", "退出"};
    return {"The game cannot start:",
            "Try again. If the game's own files are damaged, install it again: your progress stays.", "Again",
            "Quit"};
}
}

void LaunchPageComponent::ShowLaunchPage()
{
    using engine::Language;
    if (!m_Panel) m_Panel = &The<engine::Gui>().Make("Start/LaunchPage");
    m_Panel->SetOrder(LoadingPageOrder + 1);
    m_Panel->SetVisible(true);
    m_Panel->At("Version").SetText("version：" + The<SettingManager>().GetGameVersion());
    const Language language = engine::MachineLanguage();
    enum { English, Simplified, Traditional };
    m_Panel->SetPage("logo", language == Language::ChineseSimplified    ? Simplified
                             : language == Language::ChineseTraditional ? Traditional
                                                                        : English);
    m_Panel->SetPage("state", 0);
    m_Timer = 0;
    // Both flags are cleared together with the timer, so that a repeated call again waits for the
    // full second and for a new HideLaunchPage.
    m_LoadOv = m_LoadOv2 = false;
    m_Scope.Begin();
    m_Scope.Run([this]() -> Routine {
        // The loop ends before the share reaches 1: at 0.25 seconds the page shows 25%, and the
        // text never shows 100%.
        for (; m_Timer < m_Interval; m_Timer += The<engine::Clock>().Elapsed()) {
            const float share = m_Timer / m_Interval;
            m_Panel->At("PercentageImg").SetAmount(share);
            m_Panel->At("Percentage").SetText(Format("{0}%", int(share * 100)));
            co_await NextFrame{};
        }
        m_LoadOv = true;
        TryHide();
    });
}

void LaunchPageComponent::HideLaunchPage()
{
    m_LoadOv2 = true;
    TryHide();
}

void LaunchPageComponent::TryHide()
{
    // Called by both sides; the first call finds the other flag still false and does nothing.
    if (m_Panel && m_LoadOv && m_LoadOv2) m_Panel->SetVisible(false);
}

void LaunchPageComponent::Fail(const std::vector<std::string>& reasons)
{
    engine::App& app = engine::TheApp();
    // If this returns true, the rest is skipped and the player sees no message, since the next
    // start may succeed.
    if (The<engine::Updates>().DisableUpdate()) return app.Restart(); // try again without the downloaded update
    const FailureTexts texts = FailureTextsIn(The<engine::Texts>().CurrentLanguage());
    std::string text = texts.Title;
    // At most four reasons are listed, each on its own line below the title.
    for (size_t i = 0; i < reasons.size() && i < 4; ++i) text += "\n" + reasons[i];
    Log(engine::Level::Warning, "{0}", text);
    if (!app.HasWindow() || !m_Panel) {
        std::fprintf(stderr, "%s\n", text.c_str());
        return app.Quit(1);
    }
    app.SetExitCode(1); // exit code if the player closes the window
    // Needed because TryHide may already have hidden the panel.
    m_Panel->SetVisible(true);
    m_Panel->SetPage("state", 1);
    // The limit of 240 counts bytes, not characters: a Chinese character takes three bytes, so
    // about 80 of them fit. The log has already received the longer text.
    size_t length = std::min<size_t>(text.size(), 240);
    while (length < text.size() && (text[length] & 0xC0) == 0x80) ++length; // do not cut within a UTF-8 character
    // The right side is evaluated before the assignment, so the length is compared with the size
    // of the uncut text.
    text = text.substr(0, length) + (length < text.size() ? "…" : "");
    m_Panel->At("Failure.Reason").SetText(text + "\n\n" + texts.Advice);
    m_Panel->At("Failure.QuitBtn.Quit").SetText(texts.Quit);
    m_Panel->At("Failure.AgainBtn.Again").SetText(texts.Retry);
    m_Panel->At("Failure.QuitBtn").OnClick([] { engine::TheApp().Quit(); });
    m_Panel->At("Failure.AgainBtn").OnClick([] { engine::TheApp().Restart(); }); // loads all files again
}

}
