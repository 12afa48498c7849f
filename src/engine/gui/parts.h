#pragma once
#include "engine/base/log.h"
#include "engine/draw/model_view.h"
#include "engine/gui/painter.h"
#include "engine/gui/widget.h"

#include <optional>

// What only some widgets have; made when it is first needed.
namespace engine::gui {

struct PageSetState {
    const PageSet* Set = nullptr;
    int Now = 0;
    std::vector<Widget*> Followers; // whose conditions ask for it
};

struct Watcher {
    engine::Handler Handler;
    bool IsOver = false;
};

// Along an axis: 0 across, 1 down.
inline float& On(int axis, Vec2& v) { return axis ? v.Y : v.X; }
inline float On(int axis, const Vec2& v) { return axis ? v.Y : v.X; }

// A copy is called: the handler may set another one, or remove its widget.
inline void Tell(std::string_view what, const Handler handler)
{
    if (handler) Guard(what, handler);
}

struct ListPart {
    int Count = 0;
    int Filling = 0;        // grows with each SetCells: a cell that fills its own list ends the outer one
    std::vector<int> Kinds; // which item each child was made of
};

struct ScrollPart {
    float At = 0, Range = 0, Speed = 0;
    std::optional<float> Target; // glides there
    bool IsHeld = false, IsMoving = false;
};

struct PicturePart {
    std::string Address; // as asked for
    PictureRef Shown;
    std::unique_ptr<Widget> Drawn;          // an item, instead
    std::unique_ptr<engine::Figure> Figure; // or something that moves
    std::unique_ptr<engine::Film> Film;
    int Round = -1; // of the pictures, when it was last looked for
};

struct Parts {
    std::vector<PageSetState> Pages;
    Handler Click, Press, Release, Scrolled;
    std::vector<std::shared_ptr<Watcher>> Watchers;
    std::vector<std::pair<std::string, Handler>> Hooks;
    std::vector<Widget::Driver> Drivers;
    std::optional<ListPart> List;
    std::optional<ScrollPart> Scroll;
    std::optional<PicturePart> Picture;
    std::optional<Skin> Between; // while one glides into the next
    std::optional<Span> Own[2];  // the place that code gave
    std::vector<Widget*> DrawOrder;
    Ref<SceneObject> Hosted;
    int HostedEffect = 0; // 0: code gave the object
    Scope HostScope;
    double WakesAt = 0, WakesAtLast = 0; // real time; see Widget::WakeAfter
    double ShownAt = -1;                 // real time of the frame in which a form was shown last
    bool TakesTouches() const { return Click || Press || Release; }
};

}
