#pragma once
#include "game/ui/game_form.h"

namespace game {

struct DRPlot;

// The speaker on one side of the screen, with his text.
class PlotRolePanel : public View {
public:
    using View::View;
    void PlayStart(const std::string& roleName, const std::string& icon, const std::string& content, bool isFlipped);
    void PlayEnd(Handler done) { Root().Play("End", std::move(done)); }
    void ForceEnd(); // shows the rest of the current line immediately
    Handler OnTyped; // called when the whole line is visible: a tap then shows the next one
    bool IsPlayingTyping() const { return m_IsPlayingTyping; }
    bool IsPlayingTransition() const { return Root().IsPlaying("Start") || Root().IsPlaying("End"); }

private:
    void TypeWriter();
    void ScrollToText(float share);
    bool m_IsPlayingTyping = false;
    engine::Tween m_PrintTweener;
};

// A dialogue before or after a fight; the game is paused. A tap completes the line that is being written, or shows
// the next line. A double tap only completes the line, so that players do not skip lines by accident.
class PlotForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void OnClosed() override;
    void OnBgClick();
    void StartPlay();
    void Finish();

    PlotRolePanel *m_LeftPanel = nullptr, *m_RightPanel = nullptr, *m_CurrentPanel = nullptr;
    std::vector<const DRPlot*> m_PlotRoleInfoList; // lines of the dialogue
    size_t m_NowNumb = 0;
    bool m_IsOuting = false, m_HasHiddenBattle = false;
};

}
