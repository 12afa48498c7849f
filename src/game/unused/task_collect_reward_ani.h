#pragma once
#include "engine/motion/tween.h"
#include "game/ui/view.h"

#include <span>

// Animates rewards that fly from their cells to the counters of bills, points and the hero. Needs the layer
// "Ui_Task/CollectLayer", which no page has yet; the current pages use FlyItems.
namespace game {

struct TaskCollectAniInfo { // the displayed number of an item; rewards fly to it
    int Id = 0;             // id of the item that this counter shows
    std::vector<Widget*> FlyCom;
    Widget* TargetCom = nullptr;     // grows for a moment when a reward arrives
    Widget* TargetShowCom = nullptr; // only visible while rewards fly to the counter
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
    void Init(Vec2 activePos); // `activePos`: position of the counter for daily task points
    void FlyAni(std::span<const Cell> cells);
    // Moves the pictures of a reward one after the other to the counter `target`.
    void FlyAni(std::span<Widget* const> images, Vec2 first, Vec2 to, Widget& target, engine::Sequence& flight,
                bool isUp);

private:
    std::vector<TaskCollectAniInfo> m_Ani;
    Scope m_Flights; // moves the reward pictures, also after the form has closed
};

}
