#pragma once
#include "game/meta/activities/survive_way_manager.h"
#include "game/ui/pop_panel.h"
#include "game/ui/window_form.h"

#include <functional>

namespace game {

class SurviveWayTaskItem : public View {
public:
    using View::View;
    std::function<void()> OpenJump; // called for tasks that require more heroes: shows where to get heroes
    void Show(const VOSurviveWayTaskInfo& task);

private:
    void Bind() override;
    void Jump();
    int m_TaskId = 0, m_TargetId = 0;
    SurviveWayTaskEnum m_Kind = {};
};

// Lists the sources of new heroes.
class SurviveJumpPanel : public PopPanel {
    using PopPanel::PopPanel;
    void Bind() override;
    void Refresh() override;
};

// Shows the current page of the beginner's tasks and the reward for completing the page.
class SurviveWayForm : public WindowForm {
    void Bind() override;
    void Refresh() override;
    void ReceiveTotalReward(bool video);
    void CloseBtn() override;
    SurviveJumpPanel* m_JumpPanel = nullptr;
};

}
