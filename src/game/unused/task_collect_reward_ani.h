#pragma once
#include "engine/motion/tween.h"
#include "game/ui/view.h"

#include <span>

// Rewards fly from their cells to the bills, to the points for the boxes and to the hero. The layer is
// "Ui_Task/CollectLayer"; no page has it yet: those of today fly by FlyItems.
namespace game {

struct TaskCollectAniInfo { // one counter
    int Id = 0;             // of its item
    std::vector<Widget*> FlyCom;
    Widget* TargetCom = nullptr;     // it swells when they arrive
    Widget* TargetShowCom = nullptr; // seen during the flight
    Widget* Effect = nullptr;
    Vec2 TargetPos;

    void FlyAni(Scope& scope, Vec2 first, engine::Sequence& flight) const;
};

class TaskCollectRewardAni : public View {
public:
    using View::View;
    struct Cell {
        Widget* Shown;
        int ItemId;
    };
    void Init(Vec2 activePos); // where the points go
    void FlyAni(std::span<const Cell> cells);
    // Any pictures, one after the other.
    void FlyAni(std::span<Widget* const> images, Vec2 first, Vec2 to, Widget& target, engine::Sequence& flight,
                bool isUp);

private:
    std::vector<TaskCollectAniInfo> m_Ani;
    Scope m_Flights; // also without a form
};

}
