#pragma once
#include "game/meta/activities/task_view.h"
#include "game/ui/pop_panel.h"
#include "game/ui/window_form.h"

namespace game {

// One task: how far it is, what it brings, and the way there.
class TaskNode : public View {
public:
    using View::View;
    void Show(const VOTaskProgressInfo& task);

private:
    void Bind() override;
    std::optional<VOTaskProgressInfo> m_Task;
};

// What is in a box that is still shut.
class BoxContents : public PopPanel {
public:
    using PopPanel::PopPanel;
    void Open(const std::vector<VOItemInfo>& rewards);

private:
    void Bind() override;
};

// The tasks of the day and of the week with their boxes, and achievements.
class TaskFrom : public WindowForm {
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void ShowPoints(); // and the boxes that they open
    void Update(float elapsed, float realElapsed) override;
    void CloseBtn() override;
    int TaskType() const { return Chosen("window.taskSwitchItem") + 1; } // 1 daily, 2 weekly, 3 achievements
    std::string m_Left;                                                  // until there are new ones
    BoxContents* m_Contents = nullptr;
    bool m_PointsWait = false; // they are still flying there
};

}
