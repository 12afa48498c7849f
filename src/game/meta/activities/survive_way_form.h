#pragma once
#include "game/meta/activities/survive_way_manager.h"
#include "game/ui/window_form.h"

#include <functional>

namespace game {

class SurviveWayTaskItem : public View {
public:
    using View::View;
    std::function<void()> OpenJump; // more heroes: there are several ways to them
    void Show(const VOSurviveWayTaskInfo& task);

private:
    void Bind() override;
    void Jump();
    int m_TaskId = 0, m_TargetId = 0;
    SurviveWayTaskEnum m_Kind = {};
};

// Where heroes are to be had.
class SurviveJumpPanel : public View {
public:
    using View::View;
    void Open();

private:
    void Bind() override;
    void Opened() override { SetVisible(false); }
    void Refresh() override;
};

// The page of the road on which the player is, and what it brings as a whole.
class SurviveWayForm : public WindowForm {
    void Bind() override;
    void Refresh() override;
    void ReceiveTotalReward(bool video);
    void CloseBtn() override;
    SurviveJumpPanel* m_JumpPanel = nullptr;
};

}
