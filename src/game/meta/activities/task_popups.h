#pragma once
#include "game/meta/activities/task_view.h"
#include "game/save/views/item_view.h"
#include "game/ui/window_form.h"

#include <any>
#include <deque>
#include <functional>

// What belongs to the tasks and opens over other pages.
namespace game {

// Tasks grow with the player: what his level of them brings, and the next one.
class TaskLevelDetailsFrom : public WindowForm {
    void Bind() override;
    void Refresh() override;
    void CloseBtn() override;
};

// An achievement is reached. Several are told one after the other.
class TaskCompleteTipForm : public GameForm {
public:
    static std::any Sample();

private:
    void Opened() override;
    void Update(float elapsed, float realElapsed) override;
    void Closed() override;
    void Announce();
    bool ClearsTip() const override { return false; }
    std::deque<std::string> m_Waiting; // the first is on the screen
};

struct VOTaskBoxTipViewData {
    std::vector<VOItemInfo> ViewData;
    std::function<void(bool isDouble)> DoubleCollect;
};

// What is in a box, taken once or, after an advert, twice.
class TaskBoxTipForm : public WindowForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Refresh() override;
    void Collect(bool isDouble);
};

}
