#pragma once
#include "engine/gui/widget.h"
#include "engine/motion/tween.h"
#include "game/core/adverts.h"
#include "game/core/engine_names.h"
#include "game/core/sounds.h"
#include "game/save/response_event.h"
#include "game/ui/entrance.h"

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

// Code over one widget: a form, a panel of it or a cell. What `Bind` declares starts with each opening and ends with
// it. A path that is missing is an error; in `Bind` all missing ones come together.
class View {
public:
    explicit View(Widget& root);
    View(const View&) = delete;
    virtual ~View() = default;

    void Dirty() { m_IsDirty = true; } // Refresh once before the next drawing, when the view is shown
    void Renew();                      // Dirty, and the next Refresh is a first one again: for a panel that opens
    void SetVisible(bool isVisible) { Root().SetVisible(isVisible); }
    Widget& Root() const;

protected:
    View();
    Widget& At(std::string_view path) const;

    virtual void Bind() {}    // once: declare clicks, events, timers, panels
    virtual void Opened() {}  // each opening
    virtual void Refresh() {} // fill everything from the managers; a hidden panel when it is shown
    bool IsFirstFill() const { return m_IsFirstFill; } // in Refresh: true for the first one since the view opened
    virtual void Update(float elapsed, float realElapsed) {}
    virtual void Closed() {}

    // Buttons
    static constexpr float SameTap = 0.3f; // seconds between the two taps of a double tap, at most
    struct TabButton {
        TabButton(const char* name, int sound = UISounds::Click) : Name(name), Sound(sound) {}
        std::string Name;
        int Sound;
    };
    void Click(std::string_view path, Handler handler);
    void Click(std::string_view path, int sound, Handler handler);
    // Ignores the second tap of a double tap: for switches, and for buttons that offer something new after each tap.
    // Sound 0: silent.
    void ClickOnce(std::string_view path, int sound, Handler handler);
    void CloseBy(std::string_view path, int sound = UISounds::Close); // closes the form
    // The chosen one does nothing. None is chosen before Choose.
    void Tabs(std::string_view path, const std::vector<TabButton>& tabs, std::function<void(int tab)> chosen);
    void Choose(std::string_view path, int tab); // as its click does
    int Chosen(std::string_view path) const;     // -1: none

    // A tap acts on its click. Held down, the step is done after half a second and then five times a second while it
    // says that it may go on; the click after that does nothing, nor a quick second tap after the last step. It ends
    // with the press, the opening or StopHold.
    void Hold(std::string_view path, std::function<bool()> step);
    void StopHold();

    // A reward for a rewarded video or a film ticket: `earned` is called for a watched one only, also when the form
    // has closed meanwhile. The button is dressed by ShowAdvertWay, and disabled while `isLeft` returns false.
    void Offer(std::string_view path, const std::string& placement, Handler earned, std::function<bool()> isLeft,
               const AdvertTerms& terms = {});
    // Its looks alone, for a button that does more.
    void DressOffer(std::string_view path, std::function<bool()> isLeft, const AdvertTerms& terms);

    // Events
    template <class E, class F>
    void On(F handler, const engine::Place& place = engine::Place::current())
    {
        Declare([this, handler, place] { m_Scope.On<E>(handler, place); });
    }
    template <class E, class F>
    void OnSuccess(F handler, const engine::Place& place = engine::Place::current()) // skips refusals
    {
        On<E>(
            [handler](const E& event) mutable {
                if (event.ResponseResult == DBResponseResultEnum::SUCCESS) handler(event);
            },
            place);
    }
    template <class E, class F>
    void OnSuccessOrTip(F handler, const engine::Place& place = engine::Place::current()) // floats their message
    {
        On<E>(
            [handler](const E& event) mutable {
                if (event.ResponseResult == DBResponseResultEnum::SUCCESS)
                    handler(event);
                else
                    FloatText(event.Message);
            },
            place);
    }
    template <class... E>
    void RefreshOn(const engine::Place& place = engine::Place::current())
    {
        (On<E>([this](const E&) { Dirty(); }, place), ...);
    }

    // Time, real: also in a pause
    void Every(float seconds, Handler call, const engine::Place& place = engine::Place::current()); // and at once
    void After(float seconds, Handler call, const engine::Place& place = engine::Place::current());
    // Written when the second changes, as the only value of `key`, or alone.
    void Countdown(std::string_view path, std::function<DateTime()> until, const std::string& key = "");
    // A number runs up 0.8 s later and ends exactly on `to`; a new one ends the old.
    void CountUp(std::string_view path, float from, float to, std::function<std::string(float)> text = {});

    // Parts: made once for their widget and kept with it.
    template <class T>
    T& As(Widget& widget)
    {
        T& part = widget.Logic<T>();
        Take(part);
        return part;
    }
    template <class T>
    T& Panel(std::string_view path)
    {
        Widget* widget = FindOrMiss(path);
        if (widget) return As<T>(*widget);
        return Root().Logic<T>(); // its form will not open
    }
    // One cell for each item: draw(Widget& cell, const Item& item).
    template <class List, class F>
    requires std::invocable<F&, Widget&, decltype(*std::begin(std::declval<const List&>()))>
    void Cells(std::string_view path, const List& list, F draw, const Entrance& entrance = {})
    {
        auto item = std::begin(list);
        Widget& cells = At(path);
        cells.SetCells(int(std::size(list)), [&](int, Widget& cell) { draw(cell, *item++); });
        Enter(cells, entrance);
    }
    template <class T, class List> // each cell is a T, whose Show gets the item
    void Cells(std::string_view path, const List& list, const Entrance& entrance = {})
    {
        Cells(
            path, list, [this](Widget& cell, const auto& item) { As<T>(cell).Show(item); }, entrance);
    }

    void Enter(Widget& list, const Entrance& entrance); // for lists that scroll between filling and entrance
    void ShowWhileMore(std::string_view sign, std::string_view list); // visible until the list is scrolled to its end
    // The items in the list's cells fly to their counters.
    void FlyItems(std::string_view list);
    virtual const VOUIItemInfo* FlyingItem() const { return nullptr; } // of a cell: what it shows

    // Shown while the node of the red-dot tree is lit. For one opening; the newest marker of a node wins.
    void Dot(int node, std::string_view path);

    void CloseForm();

    Scope m_Scope; // one opening

private:
    static void FloatText(const std::string& text);
    void Declare(Handler start);
    void Take(View& part);
    Widget* FindOrMiss(std::string_view path) const;

    // For the form
    void BindAll();
    [[noreturn]] void FailMissing() const;
    void Start();
    void OpenParts();
    void RefreshParts();
    void Fill();
    void Frame(float elapsed, float realElapsed);
    void Stop(bool isShutdown);

    struct Part { // gone with its widget
        Ref<Widget> Root;
        View* Logic;
    };
    struct TabRow {
        std::string Path;
        std::vector<std::string> Names;
        std::function<void(int)> Handler;
        int Chosen = -1;
    };
    struct Entered {
        Ref<Widget> List;
        engine::Tween Coming;
    };
    struct Counting {
        Ref<Widget> Text;
        engine::Tween Run;
    };
    template <class F>
    void EachPart(F call);

    Ref<Widget> m_Root;
    Ref<engine::Form> m_Form;
    std::vector<Handler> m_Starts;    // what Bind declared
    std::vector<Handler> m_First;     // to be called before the next drawing
    std::vector<Handler> m_EachFrame; // of this opening
    std::vector<Part> m_Parts;
    std::vector<TabRow> m_Tabs;
    std::vector<Entered> m_Entered;
    std::vector<Counting> m_Counting;
    Ref<engine::RoutineRun> m_Held; // the button that is held down
    mutable std::vector<std::string> m_Missing;
    bool m_IsBound = false, m_IsBinding = false, m_IsOpened = false, m_IsDirty = false, m_IsFirstFill = true;
    friend class GameForm;
};

}
