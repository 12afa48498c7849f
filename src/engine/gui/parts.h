#pragma once
#include "engine/base/log.h"
#include "engine/draw/model_view.h"
#include "engine/gui/painter.h"
#include "engine/gui/widget.h"

#include <optional>

// Data that only some widgets need. Widget::EnsureParts() creates it on first use.
namespace engine::gui {

struct PageSetState {
    const PageSet* Set = nullptr;
    int Page = 0;
    std::vector<Widget*> Dependents; // widgets whose conditions depend on this page set
};

struct ClickWatcher {
    engine::Handler Handler;
    bool IsOver = false;
};

// Returns the component of `v` along an axis: 0 is X, 1 is Y.
inline float& AlongAxis(int axis, Vec2& v) { return axis ? v.Y : v.X; }
inline float AlongAxis(int axis, const Vec2& v) { return axis ? v.Y : v.X; }

// Calls `handler`, if set, and logs its exceptions. The handler is passed by value, because it may replace itself or
// remove its widget.
inline void CallHandler(std::string_view what, const Handler handler)
{
    if (handler) TryCall(what, handler);
}

struct ListPart {
    int Count = 0;
    // Incremented by each SetCells call, so that a call notices when one of its cells refills the same list.
    int Filling = 0;
    std::vector<int> TemplateIndices; // for each cell: index of its template in Node::Items
};

struct ScrollPart {
    float Position = 0, Range = 0, Speed = 0;
    std::optional<float> Target; // position to which the list scrolls smoothly
    bool IsHeld = false, IsMoving = false;
};

struct PicturePart {
    std::string Address; // address of the picture, as passed to SetPicture
    TextureRegion Picture;
    // the picture as a widget, if an interface package defines it as one
    std::unique_ptr<Widget> PictureWidget;
    std::unique_ptr<engine::Figure> Figure; // set if the address names an animated figure
    std::unique_ptr<engine::Cutscene> Cutscene;
    int LoadCount = -1; // Pictures::LoadCount() when the picture was last searched for; -1: not searched yet
};

struct Parts {
    std::vector<PageSetState> Pages;
    Handler Click, Press, Release, Scrolled;
    std::vector<std::shared_ptr<ClickWatcher>> ClickWatchers;
    std::vector<std::pair<std::string, Handler>> MotionCalls;
    std::vector<Widget::LogicObject> LogicObjects;
    std::optional<ListPart> List;
    std::optional<ScrollPart> Scroll;
    std::optional<PicturePart> Picture;
    std::optional<Skin> ChangingSkin;        // set while one skin fades into the next
    std::optional<AxisLayout> OwnLayouts[2]; // position and size set by code; they replace those of the package
    std::vector<Widget*> DrawOrder;
    Ref<SceneObject> Hosted;
    int HostedEffect = 0; // id of the shown effect; 0: the shown object was passed to Widget::Host
    Scope HostScope;
    bool TakesTouches() const { return Click || Press || Release; }
};

}
