/*
 * Plays a dialogue line by line on a left or right speaker panel while the game is paused.
 * OnOpened loads the lines and hides the battle form, then StartPlay fills a panel, whose start
 * motion triggers the typing. A tap goes through OnBgClick, which completes the line, moves on to
 * the next or starts the closing motions. Each way out leads through Finish, which resumes the
 * game, calls the callback and closes the form; OnClosed then shows the battle form again.
 */
#include "game/battle/hud/plot_form.h"

#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/hud/pause_form.h"
#include "game/core/form_ids.h"
#include "game/core/test_component.h"
#include "game/data/rows/battles.h"
#include "game/data/tables.h"
#include "game/save/views/pictures.h"

#include <algorithm>

namespace game {

using engine::Forms;

// ---- PlotRolePanel

void PlotRolePanel::PlayStart(const std::string& roleName, const std::string& icon, const std::string& content,
                              bool isFlipped)
{
    At("speech.roleName").SetText(roleName.empty() ? "" : roleName + ":");
    At("roleCom.roleIcon").SetVisible(!icon.empty());
    if (!icon.empty()) At("roleCom.roleIcon").SetPicture(icon);
    // A negative scale mirrors the picture. The panel is reused for later lines, so the normal
    // scale must be set again too.
    At("roleCom.roleIcon").SetScale(isFlipped ? -1.f : 1.f);
    Widget& text = At("speech.content.content");
    text.SetText(content);
    // The text stays hidden until the start motion reaches its "StarText" call, which begins the
    // typing.
    text.SetVisibleLetters(0);
    m_IsPlayingTyping = true;
    Root().OnMotionCall("StarText", [this] { TypeWriter(); });
    Root().Play("Start");
}

namespace {
// "[b]Go[/b] on" gives 2 and 5: tags count nothing, and the space counts towards the second word.
// A space inside a tag does not end a word.
std::vector<int> WordEnds(const std::string& text) // for each word: number of letters up to its end, without markup
{
    std::vector<int> ends;
    int letters = 0;
    bool isMarkup = false;
    for (const char c : text) {
        if (c == '[') isMarkup = true;
        if (c == ' ' && !isMarkup) ends.push_back(letters);
        // Bytes of the form 10xxxxxx continue a UTF-8 character, so a character of several bytes
        // counts once.
        if (!isMarkup && (c & 0xC0) != 0x80) ++letters;
        if (c == ']') isMarkup = false;
    }
    ends.push_back(letters);
    return ends;
}
}

void PlotRolePanel::TypeWriter()
{
    constexpr float SecondsForWord = 0.05f;
    Widget& text = At("speech.content.content");
    const std::vector<int> ends = WordEnds(text.Text());
    const int words = int(ends.size());
    const Ref<Widget> shown = &text;
    // Counts words from 0 up at 0.05 seconds each, so 40 words take 2 seconds. It runs in real
    // time because the form has paused the game clock.
    m_PrintTweener = engine::TweenTo(
                         m_Scope, [] { return 0; },
                         [this, shown, ends](int word) {
                             if (!shown || word < 1) return;
                             shown->SetVisibleLetters(ends[size_t(word - 1)]);
                             // An empty text has a single end of 0, which must not become the
                             // divisor.
                             ScrollToText(float(ends[size_t(word - 1)]) / float(std::max(ends.back(), 1)));
                         },
                         words, float(words) * SecondsForWord)
                         .Ease(engine::Ease::Linear)
                         .RealTime()
                         .Then([this] { ForceEnd(); });
}

// Scrolls to the line that is being written. `share`: written part of the text, 0–1.
void PlotRolePanel::ScrollToText(float share)
{
    constexpr float Line = 40;
    Widget& page = At("speech.content");
    const float range = page.ScrollRange(), seen = page.Height();
    // Keeps one line of space below the written part. With 200 visible and a range of 100, half
    // the text gives -10, so the page stays at 0; the full text gives 140, limited to 100.
    page.SetScrollPosition(std::clamp((seen + range) * share + Line - seen, 0.f, std::max(range, 0.f)));
}

void PlotRolePanel::ForceEnd()
{
    // Reached by a tap as well as by the end of the typing. After a tap the tween must stop, or it
    // would shorten the visible text again.
    m_PrintTweener.Kill();
    At("speech.content.content").SetVisibleLetters(-1);
    ScrollToText(1);
    m_IsPlayingTyping = false;
    OnTyped();
}

// ---- PlotForm

void PlotForm::Bind()
{
    m_LeftPanel = &Panel<PlotRolePanel>("left");
    m_RightPanel = &Panel<PlotRolePanel>("right");
    m_LeftPanel->OnTyped = m_RightPanel->OnTyped = [this] { At("bg").IgnoreDoubleTap(); };
    BindClick("bg", [this] { OnBgClick(); });
}

void PlotForm::OnOpened()
{
    const auto& data = Need<PlotFormData>();
    m_IsOuting = false;
    m_NowNumb = 0;
    m_CurrentPanel = nullptr;
    const auto rows = GetDRPlotByGroup(data.GroupId);
    m_PlotRoleInfoList.assign(rows.begin(), rows.end());
    const engine::Form* battle = The<Forms>().Find(UIFormId::BattleForm);
    // Remembered so that OnClosed shows the battle form only if this form has hidden it.
    m_HasHiddenBattle = battle && battle->IsVisible();
    if (m_HasHiddenBattle) The<Forms>().SetVisible(UIFormId::BattleForm, false);
    PauseForm::PauseGame(true);
    Root().SetPage(0);
    // A group without lines still runs the callback, so whatever waits for the dialogue goes on.
    if (m_PlotRoleInfoList.empty()) return Finish();
    Root().Play("Bg_start", [this] { StartPlay(); });
}

void PlotForm::StartPlay()
{
    const DRPlot& line = *m_PlotRoleInfoList[m_NowNumb];
    const auto& heroes = Need<PlotFormData>().RoleIdList;
    int roleId = line.RoleId;
    // Values from 0 to 10 are positions in the list of heroes: with heroes 101, 105 and 107, a 2
    // means 107. A position past the end becomes 0, which shows neither name nor picture.
    if (roleId >= 0 && roleId <= 10) roleId = roleId < int(heroes.size()) ? heroes[size_t(roleId)] : 0;
    const bool isLeft = line.PlotPosition == 0;
    m_CurrentPanel = isLeft ? m_LeftPanel : m_RightPanel;
    Root().SetPage(isLeft ? 1 : 2);
    std::string name, picture;
    if (roleId > 0) {
        name = engine::Text(Format("text_name_role_{0}", roleId));
        picture = Pictures::RoleVertan(roleId);
    }
    m_CurrentPanel->PlayStart(name, picture, engine::Text("plot" + line.PlotContent), line.RoleIsFlip && roleId > 0);
}

void PlotForm::OnBgClick()
{
    if (The<Test::TestComponent>().IsTestData) return Finish();
    if (!m_CurrentPanel || m_IsOuting || m_CurrentPanel->IsPlayingTransition()) return;
    if (m_CurrentPanel->IsPlayingTyping()) return m_CurrentPanel->ForceEnd();
    if (++m_NowNumb < m_PlotRoleInfoList.size()) return m_CurrentPanel->PlayEnd([this] { StartPlay(); });
    // The panel's own motion is over while "Bg_end" plays, so this flag is what blocks further
    // taps until Finish.
    m_IsOuting = true;
    m_CurrentPanel->PlayEnd([this] { Root().Play("Bg_end", [this] { Finish(); }); });
}

void PlotForm::Finish()
{
    PauseForm::PauseGame(false);
    const auto callBack = Need<PlotFormData>().CallBack;
    // Called before Close, so the battle form has not yet been shown again by OnClosed.
    if (callBack) callBack();
    Close();
}

void PlotForm::OnClosed()
{
    if (m_HasHiddenBattle) The<Forms>().SetVisible(UIFormId::BattleForm, true);
}

std::any PlotForm::Sample() { return PlotFormData{{}, 1, {}}; }

}
