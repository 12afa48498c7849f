#pragma once
#include "engine/gui/widget.h"
#include "engine/motion/tween.h"
#include "game/core/adverts.h"
#include "game/core/engine_names.h"
#include "game/core/sounds.h"
#include "game/save/response_event.h"
#include "game/ui/cell_animation.h"

#include "game/core/asset_ids.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {
class Form;
}

namespace game {

struct VOUIItemInfo;

using engine::Handler;
using engine::Widget;

// Controls one widget: a form, a panel or a cell of a list. Everything declared in `Bind` starts each time the form
// opens, and ends when it closes. Missing widgets are errors; those in `Bind` are reported together.
class View {
public:
    explicit View(Widget& root);
    View(const View&) = delete;
    virtual ~View() = default;

    void Invalidate() { m_IsDirty = true; } // calls Refresh before the next frame, if the view is visible
    // like Invalidate, but with IsFirstFill = true in Refresh; call when a panel opens
    void InvalidateAsNew();
    void SetVisible(bool isVisible) { Root().SetVisible(isVisible); }
    Widget& Root() const;

protected:
    View();
    Widget& At(std::string_view path) const;

    virtual void Bind() {}     // called once: declares clicks, events, timers and panels
    virtual void OnOpened() {} // called each time the form opens
    // Fills the widgets with current data; for a hidden panel, called when it is shown. Also called when a page above
    // has closed: reset, choose or draw at random in OnOpened, or here behind `if (IsFirstFill())`.
    virtual void Refresh() {}
    bool IsFirstFill() const { return m_IsFirstFill; } // true in the first Refresh since the view opened
    virtual void Update(float elapsed, float realElapsed) {}
    virtual void OnClosed() {}

    struct TabButton {
        TabButton(const char* name, int sound = UISounds::Click) : Name(name), Sound(sound) {}
        std::string Name;
        int Sound;
    };
    // Calls `handler` when the player clicks the widget at `path` inside this view.
    void BindClick(std::string_view path, Handler handler);
    void BindClick(std::string_view path, int sound, Handler handler);
    // makes the button at `path` close the form
    void BindCloseButton(std::string_view path, int sound = UISounds::Close);
    // Turns buttons into tabs. A click on the selected tab does nothing. No tab is selected before the first call of
    // SelectTab.
    void BindTabs(std::string_view path, const std::vector<TabButton>& tabs, std::function<void(int tab)> onSelected);
    void SelectTab(std::string_view path, int tab); // selects a tab as if the player had clicked it
    int SelectedTab(std::string_view path) const;   // index of the selected tab; −1: no tab is selected

    // Calls `step` for each tap. While the button is held, calls it after half a second and then five times per
    // second, until `step` returns false, the finger leaves, the form closes or StopRepeating is called. Ignores the
    // click when the button is released.
    void RepeatWhilePressed(std::string_view path, std::function<bool()> step);
    void StopRepeating();

    // Offers a reward for watching an advert or using an advert ticket. `onEarned` is only called if the advert was
    // watched to the end, even if the form has closed before. ShowAdvertState sets the appearance of the button. The
    // button is disabled while there is no reward.
    void BindAdvertButton(std::string_view path, const std::string& placement, Handler onEarned,
                          std::function<bool()> hasReward, const AdvertTerms& terms = {});
    // Gives a button the appearance that BindAdvertButton gives it, but no click handler. For buttons with their own
    // handler.
    void BindAdvertAppearance(std::string_view path, std::function<bool()> hasReward, const AdvertTerms& terms);

    // Calls `handler` for each event of type E while the form is open.
    template <class E, class F>
    void On(F handler, const engine::SourceLocation& caller = engine::SourceLocation::current())
    {
        RunWhenOpened([this, handler, caller] { m_Scope.On<E>(handler, caller); });
    }
    // skips failed requests' events
    template <class E, class F>
    void OnSuccess(F handler, const engine::SourceLocation& caller = engine::SourceLocation::current())
    {
        On<E>(
            [handler](const E& event) mutable {
                if (event.ResponseResult == DBResponseResultEnum::SUCCESS) handler(event);
            },
            caller);
    }
    template <class E, class F>
    // Like OnSuccess, but shows the error message of a failed request.
    void OnSuccessOrTip(F handler, const engine::SourceLocation& caller = engine::SourceLocation::current())
    {
        On<E>(
            [handler](const E& event) mutable {
                if (event.ResponseResult == DBResponseResultEnum::SUCCESS)
                    handler(event);
                else
                    FloatText(event.Message);
            },
            caller);
    }
    template <class... E>
    void RefreshOn(const engine::SourceLocation& caller = engine::SourceLocation::current())
    {
        (On<E>([this](const E&) { Invalidate(); }, caller), ...);
    }

    // Every calls `call` at once and then every `seconds`; After calls it once, after `seconds`. Both use real time,
    // also during pauses.
    void Every(float seconds, Handler call, const engine::SourceLocation& caller = engine::SourceLocation::current());
    void After(float seconds, Handler call, const engine::SourceLocation& caller = engine::SourceLocation::current());
    // Shows the time left, updated once per second: as {0} of the text `key`, or alone if `key` is empty.
    void ShowCountdown(std::string_view path, std::function<DateTime()> until, const std::string& key = "");
    // Shows a number that increases to exactly `to`, starting after 0.8 seconds. A new call for the same text
    // replaces the old one.
    void CountUp(std::string_view path, float from, float to, std::function<std::string(float)> text = {});

    // Returns a part: the view of a widget inside this view. Each part is created once and exists as long as its
    // widget.
    template <class T>
    T& ViewOf(Widget& widget)
    {
        T& part = widget.Logic<T>();
        AddPart(part);
        return part;
    }
    template <class T>
    T& Panel(std::string_view path)
    {
        Widget* widget = FindOrNoteMissing(path);
        if (widget) return ViewOf<T>(*widget);
        return Root().Logic<T>(); // reached only if the widget is missing; then the form does not open
    }
    // Creates a cell for each item and calls draw(Widget& cell, const Item& item) or draw(cell, item, int index).
    template <class List, class F>
    void FillList(std::string_view path, const List& list, F draw, const CellAnimation& entrance = {})
    {
        auto item = std::begin(list);
        Widget& cells = At(path);
        cells.SetCells(int(std::size(list)), [&](int index, Widget& cell) {
            if constexpr (std::invocable<F&, Widget&, decltype(*item), int>)
                draw(cell, *item++, index);
            else
                draw(cell, *item++);
        });
        AnimateCells(cells, entrance);
    }
    template <class T, class List> // shows each entry of `list` in a cell: calls Show of the cell's view T
    void FillList(std::string_view path, const List& list, const CellAnimation& entrance = {})
    {
        FillList(
            path, list, [this](Widget& cell, const auto& item) { ViewOf<T>(cell).Show(item); }, entrance);
    }

    // Starts the entrance animation of a list's cells. FillList also starts it; call AnimateCells only if the list
    // must scroll first.
    void AnimateCells(Widget& list, const CellAnimation& entrance);
    // Shows `sign` until the list is scrolled to its end.
    void ShowUntilListEnd(std::string_view sign, std::string_view list);
    // Shows how the items in the list's cells fly to their counters.
    void FlyItems(std::string_view list);
    // For cells: returns the item that the cell shows; null: no item.
    virtual const VOUIItemInfo* FlyingItem() const { return nullptr; }

    // Shows the widget while this node of the red-dot tree is active, until the form closes. Each node has only one
    // widget: a new call replaces the previous one.
    void BindRedDot(int node, std::string_view path);

    void CloseForm();

    Scope m_Scope; // scope that is open while the form is open

private:
    static void FloatText(const std::string& text);
    void RunWhenOpened(Handler start);
    void AddPart(View& part);
    Widget* FindOrNoteMissing(std::string_view path) const;

    // The functions below are called by GameForm and by parent views.
    void BindAll();
    [[noreturn]] void FailMissing() const;
    void Start();
    void OpenParts();
    void RefreshParts();
    void InvalidateParts(); // calls Invalidate for this view and all its parts
    void Fill();
    void UpdateParts(float elapsed, float realElapsed);
    void Stop(bool isShutdown);

    struct Part { // a view inside this view; removed when its widget is destroyed
        Ref<Widget> Root;
        View* Logic;
    };
    struct TabRow {
        std::string Path;
        std::vector<std::string> Names;
        std::function<void(int)> Handler;
        int Selected = -1;
    };
    struct ListAnimation {
        Ref<Widget> List;
        engine::Tween Animation;
    };
    struct NumberAnimation {
        Ref<Widget> Text;
        engine::Tween Animation;
    };
    template <class F>
    void ForEachPart(F call);

    Ref<Widget> m_Root;
    Ref<engine::Form> m_Form;
    std::vector<Handler> m_Starts;    // functions declared in Bind, called at each opening
    std::vector<Handler> m_NextFrame; // functions called once before the next frame
    std::vector<Handler> m_EachFrame; // functions called in each frame until the form closes
    std::vector<Part> m_Parts;
    std::vector<TabRow> m_Tabs;
    std::vector<ListAnimation> m_ListAnimations;
    std::vector<NumberAnimation> m_NumberAnimations;
    Ref<engine::RoutineRun> m_Repeating; // repeats the action of the button that is held down
    mutable std::vector<std::string> m_Missing;
    bool m_IsBound = false, m_IsBinding = false, m_IsOpened = false, m_IsDirty = false, m_IsFirstFill = true;
    friend class GameForm;
};

}
