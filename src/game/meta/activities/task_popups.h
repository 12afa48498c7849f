#pragma once
#include "game/meta/activities/task_view.h"
#include "game/save/views/item_view.h"
#include "game/ui/window_form.h"

#include <any>
#include <deque>
#include <functional>

// Task popups that open above other pages.
namespace game {

// Compares the player's task level with the next one. A higher task level has harder tasks and better rewards.
class TaskLevelDetailsFrom : public WindowForm {
    void Bind() override;
    void Refresh() override;
    void CloseBtn() override;
};

// Announces reached achievements, one after the other. Waits while a page is open on which the banner would cover
// texts.
class TaskCompleteTipForm : public GameForm {
public:
    static std::any Sample();
    bool ClearsTip() const override { return false; }

private:
    void OnOpened() override;
    void Update(float elapsed, float realElapsed) override;
    void OnClosed() override;
    void Announce();
    std::deque<std::string> m_PendingNames; // names of achievements; the first is being shown
    float m_SlotSeconds = 0;                // seconds since the current page has a slot for the banner
};

struct VOTaskBoxTipViewData {
    std::vector<VOItemInfo> ViewData;
    std::function<void(bool isDouble)> DoubleCollect;
};

// Shows the content of a box, which can be doubled for an advert.
class TaskBoxTipForm : public WindowForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Refresh() override;
    void Collect(bool isDouble);
};

}
