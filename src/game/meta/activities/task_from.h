#pragma once
#include "game/meta/activities/task_view.h"
#include "game/ui/pop_panel.h"
#include "game/ui/window_form.h"

namespace game {

// Shows a task with its progress and rewards, and a button that opens the page where the player can do it.
class TaskNode : public View {
public:
    using View::View;
    void Show(const VOTaskProgressInfo& task);

private:
    void Bind() override;
    std::optional<VOTaskProgressInfo> m_Task;
};

// Shows the content of a box that is still locked.
class BoxContents : public PopPanel {
public:
    using PopPanel::PopPanel;
    void Open(const std::vector<VOItemInfo>& rewards);

private:
    void Bind() override;
};

// Lists daily tasks, weekly tasks and achievements. Daily and weekly tasks give points that unlock boxes.
class TaskFrom : public WindowForm {
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void ShowPoints(); // updates the player's points and the reward boxes
    void Update(float elapsed, float realElapsed) override;
    void CloseBtn() override;
    int TaskType() const { return SelectedTab("window.taskSwitchItem") + 1; } // 1: daily, 2: weekly, 3: achievements
    std::string m_RemainingTime;                                              // time until the tasks are replaced
    BoxContents* m_Contents = nullptr;
    bool m_ArePointsFlying = false; // true while the points fly to the progress bar
};

}
