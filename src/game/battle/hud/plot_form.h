#pragma once
#include "game/ui/game_form.h"

namespace game {

struct DRPlot;

// Who speaks on one side of the screen.
class PlotRolePanel : public View {
public:
    using View::View;
    void PlayStart(const std::string& roleName, const std::string& icon, const std::string& content, bool isFlipped);
    void PlayEnd(Handler done) { Root().Play("End", std::move(done)); }
    void ForceEnd(); // the whole line at once
    bool IsPlayingTyping() const { return m_IsPlayingTyping; }
    bool IsPlayingTransition() const { return Root().IsPlaying("Start") || Root().IsPlaying("End"); }

private:
    void TypeWriter();
    void KeepInView(float share);
    bool m_IsPlayingTyping = false;
    engine::Tween m_PrintTweener;
};

// A few lines before or after a fight. The game stands still; a tap completes a line, the next one goes on.
class PlotForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Closed() override;
    void OnBgClick();
    void StartPlay();
    void Finish();

    PlotRolePanel *m_LeftPanel = nullptr, *m_RightPanel = nullptr, *m_CurrentPanel = nullptr;
    std::vector<const DRPlot*> m_PlotRoleInfoList; // the lines
    size_t m_NowNumb = 0;
    bool m_IsOuting = false, m_HasHiddenBattle = false;
};

}
