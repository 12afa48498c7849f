/*
 * Runs the life of a view and of the parts nested in it. Bind runs once and stores start
 * functions; Start runs them at each opening, which fills the scope and the lists of per-frame
 * functions. In each frame UpdateParts calls those functions, then Update, then Refresh if the
 * view is dirty and shown, and then does the same for the parts. Stop ends the scope and with it
 * the events, timers and tweens that were started in it. The helpers for buttons, countdowns and
 * lists all build on this cycle.
 */
#include "game/ui/view.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "engine/base/clock.h"
#include "engine/gui/package.h"
#include "engine/gui/tweens.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/text_utility.h"
#include "game/ui/advert_button.h"
#include "game/ui/prop_collect_anim.h"
#include "game/ui/red_tag_markers.h"

#include <algorithm>
#include <cmath>

namespace game {

constexpr UISoundId CountSound = 10101;

// The scope stays closed until Start begins it, so nothing can run in it before the view opens.
View::View() { m_Scope.End(); }
View::View(Widget& root) : View() { m_Root = &root; }

Widget& View::Root() const { return *m_Root; }

// Returns null only while Bind runs, after noting the full path in m_Missing. At other times a
// missing path is left to Widget::At, so the null checks in the callers matter only during Bind.
Widget* View::FindOrNoteMissing(std::string_view path) const
{
    Widget* widget = Root().Find(path);
    if (!widget && m_IsBinding) m_Missing.push_back(Root().Path() + "." + std::string(path));
    return widget ? widget : m_IsBinding ? nullptr : &Root().At(path);
}

Widget& View::At(std::string_view path) const
{
    Widget* widget = FindOrNoteMissing(path);
    return widget ? *widget : Root(); // a missing widget must not stop Bind, which collects all missing paths
}

template <class F>
void View::ForEachPart(F call)
{
    // A part's Logic lives only as long as its widget, so entries whose widget is gone must go
    // before Logic is used.
    std::erase_if(m_Parts, [](const Part& part) { return !part.Root; });
    for (size_t i = 0; i < m_Parts.size(); ++i) { // `call` may add parts
        // Checked again because `call` may have destroyed the widget of a later part.
        if (m_Parts[i].Root) call(*m_Parts[i].Logic);
    }
}

// ---- Binding: clicks, events and timers declared in Bind ----

void View::BindAll()
{
    m_Starts.clear();
    m_Missing.clear();
    m_IsBinding = true;
    try {
        Bind();
    } catch (const std::exception&) {
        // Reset before the exception leaves, or later lookups would go on noting missing paths.
        m_IsBinding = false;
        if (m_Missing.empty()) throw; // not empty: a missing path caused the exception
    }
    m_IsBinding = false;
    // One missing path leaves the view unbound; the caller then passes m_Missing on or fails with
    // it.
    m_IsBound = m_Missing.empty();
}

void View::FailMissing() const { engine::Fail("missing in its package: {0}", engine::Join(m_Missing, ", ")); }

void View::AddPart(View& part)
{
    // Filling a list again returns the same views for its cells; a bound one is already in m_Parts
    // and must not enter it twice.
    if (part.m_IsBound) return;
    part.m_Form = m_Form;
    part.BindAll();
    // This view is still binding, so it takes over the part's missing paths and the outermost view
    // can report them all at once.
    if (!part.m_IsBound && m_IsBinding) {
        m_Missing.insert(m_Missing.end(), part.m_Missing.begin(), part.m_Missing.end());
        return;
    }
    if (!part.m_IsBound) part.FailMissing();
    m_Parts.push_back({&part.Root(), &part});
    // A part created while the view is open, such as a cell filled in Refresh, has missed the
    // opening. It catches up here, and the dirty flag gets it filled in its next UpdateParts.
    if (!m_IsOpened) return;
    part.Start();
    part.OpenParts();
    part.m_IsDirty = true;
}

// During Bind the function is kept for every opening. In an open view it runs at once and counts
// for this opening only; in a closed view outside Bind it is dropped.
void View::RunWhenOpened(Handler start)
{
    if (m_IsBinding)
        m_Starts.push_back(std::move(start));
    else if (m_IsOpened)
        start();
}

// ---- Opening, refreshing and closing a view ----

void View::Start()
{
    m_Scope.Begin();
    m_NextFrame.clear();
    m_EachFrame.clear();
    m_ListAnimations.clear();
    m_NumberAnimations.clear();
    // Without this reset, a click on the tab selected last time would be ignored after reopening.
    for (TabRow& row : m_Tabs) row.Selected = -1;
    // Set before the start functions run, because RunWhenOpened drops what they declare while the
    // view is not open.
    m_IsOpened = m_IsFirstFill = true;
    for (const Handler& start : m_Starts) start();
    ForEachPart([](View& part) { part.Start(); });
}

// Parts open before their parent, so a view's OnOpened can already use its panels.
void View::OpenParts()
{
    ForEachPart([](View& part) { part.OpenParts(); });
    OnOpened();
}

void View::RefreshParts()
{
    // A hidden view only stays dirty; UpdateParts fills it in the first frame in which it is
    // shown.
    m_IsDirty = !Root().IsShown();
    if (!m_IsDirty) Fill();
    ForEachPart([](View& part) { part.RefreshParts(); });
}

void View::InvalidateParts()
{
    Invalidate();
    ForEachPart([](View& part) { part.InvalidateParts(); });
}

void View::Fill()
{
    m_IsDirty = false; // reset before Refresh, because Refresh may call Invalidate
    Refresh();
    // Reset only after Refresh, which reads it through IsFirstFill. If Refresh throws, the next
    // one still counts as the first.
    m_IsFirstFill = false;
}

void View::InvalidateAsNew()
{
    // With its entry gone, a list counts as new in AnimateCells, so all its cells can make their
    // entrance again and not just those that IsNewCell picks.
    for (ListAnimation& one : m_ListAnimations) one.Animation.Kill();
    m_ListAnimations.clear();
    m_IsDirty = m_IsFirstFill = true;
}

void View::UpdateParts(float elapsed, float realElapsed)
{
    // The queue is emptied before the calls, so a function that queues another one defers it to
    // the next frame and does not disturb this loop.
    for (const Handler& call : std::exchange(m_NextFrame, {})) engine::TryCall(m_Form->Name(), call);
    // A function may close the form, so m_IsOpened is checked before each call here and before the
    // steps below.
    for (size_t i = 0; i < m_EachFrame.size() && m_IsOpened; ++i) engine::TryCall(m_Form->Name(), m_EachFrame[i]);
    if (!m_IsOpened) return;
    engine::TryCall(m_Form->Name(), [&] { Update(elapsed, realElapsed); });
    if (m_IsDirty && m_IsOpened && Root().IsShown()) engine::TryCall(m_Form->Name(), [&] { Fill(); });
    ForEachPart([&](View& part) {
        if (m_IsOpened) part.UpdateParts(elapsed, realElapsed);
    });
}

void View::Stop(bool isShutdown)
{
    if (!m_IsOpened) return;
    // Cleared first, so that a Stop caused by OnClosed returns at once. The scope ends last and is
    // still open during OnClosed.
    m_IsOpened = false;
    if (!isShutdown) engine::TryCall(m_Form->Name(), [&] { OnClosed(); });
    ForEachPart([&](View& part) { part.Stop(isShutdown); });
    m_Scope.End();
}

void View::CloseForm()
{
    if (m_Form) m_Form->Close();
}

// ---- Buttons ----

void View::BindClick(std::string_view path, Handler handler)
{
    if (Widget* widget = FindOrNoteMissing(path)) widget->OnClick(std::move(handler));
}

void View::BindClick(std::string_view path, int sound, Handler handler)
{
    BindClick(path, [sound, handler = std::move(handler)] {
        PlayUISound(sound);
        handler();
    });
}

void View::BindCloseButton(std::string_view path, int sound)
{
    BindClick(path, sound, [this] { CloseForm(); });
}

void View::BindTabs(std::string_view path, const std::vector<TabButton>& tabs, std::function<void(int)> onSelected)
{
    const std::string row(path);
    std::vector<std::string> names;
    for (const auto& [name, sound] : tabs) {
        // `tab` is the number of names collected so far, so the first button gets 0. With the path
        // "tabs" and the name "shop" the button is "tabs.shop"; with an empty path it is "shop".
        BindClick(row + (row.empty() ? "" : ".") + name, [this, row, tab = int(names.size()), sound = sound] {
            if (SelectedTab(row) == tab) return;
            PlayUISound(sound);
            SelectTab(row, tab);
        });
        names.push_back(name);
    }
    m_Tabs.push_back({row, std::move(names), std::move(onSelected)});
}

// `path` must be the same string as in BindTabs. Unlike a click, this also runs the handler when
// the tab is already selected.
void View::SelectTab(std::string_view path, int tab)
{
    const auto row = std::find_if(m_Tabs.begin(), m_Tabs.end(), [&](const TabRow& one) { return one.Path == path; });
    if (row == m_Tabs.end()) engine::Fail("{0} has no tabs \"{1}\"", Root().Path(), path);
    // Set before the handler runs, so that SelectedTab already returns the new tab inside it.
    row->Selected = tab;
    for (size_t i = 0; i < row->Names.size(); ++i) At(path).At(row->Names[i]).SetSelected(int(i) == tab);
    row->Handler(tab);
}

int View::SelectedTab(std::string_view path) const
{
    for (const TabRow& row : m_Tabs) {
        if (row.Path == path) return row.Selected;
    }
    return -1;
}

void View::RepeatWhilePressed(std::string_view path, std::function<bool()> step)
{
    Widget* button = FindOrNoteMissing(path);
    if (!button) return;
    struct Touch {
        bool HasRepeated = false;
        double LastTap = -10; // real time in seconds
    };
    // Shared by the three handlers below, so that the click at the end of a touch knows whether
    // the touch has already repeated.
    const auto touch = std::make_shared<Touch>();
    button->OnPress([this, touch, step] {
        // A view has one repetition at a time; pressing a second button ends that of the first.
        StopRepeating();
        touch->HasRepeated = false;
        // Holding for one second gives three steps, at about 0.5, 0.7 and 0.9 seconds.
        m_Repeating = m_Scope.Run([touch, step]() -> Routine {
            co_await RealSeconds{0.5f};
            touch->HasRepeated = true;
            while (step()) co_await RealSeconds{0.2f};
        });
    });
    button->OnRelease([this] { StopRepeating(); });
    button->OnClick([button, touch, step] {
        if (touch->HasRepeated) return;
        if (!step()) return button->IgnoreDoubleTap(); // ignore further quick taps: they were meant for this step
        const double now = The<engine::Clock>().RealTime();
        // Two successful taps less than a second apart show the tip: after 5.0, a tap at 5.6 is
        // below 6.0. The initial −10 keeps the first tap from counting as a second one.
        if (now < std::exchange(touch->LastTap, now) + 1) FloatText(engine::Text("text_Tips_Upgrade"));
    });
}

void View::StopRepeating()
{
    if (m_Repeating) m_Repeating->Stop();
}

void View::BindAdvertButton(std::string_view path, const std::string& placement, Handler onEarned,
                            std::function<bool()> hasReward, const AdvertTerms& terms)
{
    Widget* button = FindOrNoteMissing(path);
    if (!button) return;
    BindAdvertAppearance(path, hasReward, terms);
    button->OnClick([=, onEarned = std::move(onEarned)] {
        // Asked again at the click, because the reward may have gone since the button was last
        // drawn. `hasReward` must not be empty here, though BindAdvertAppearance accepts that and
        // then offers the advert at all times.
        if (!hasReward()) return;
        PlayUISound(UISounds::Click);
        WatchAdvert(
            placement, hasReward,
            [onEarned](Outcome outcome) {
                if (outcome == Outcome::Done) onEarned();
            },
            terms);
    });
}

void View::BindAdvertAppearance(std::string_view path, std::function<bool()> hasReward, const AdvertTerms& terms)
{
    const auto show = [button = Ref<Widget>(FindOrNoteMissing(path)), hasReward = std::move(hasReward), terms] {
        if (!button) return;
        const bool isOffered = !hasReward || hasReward();
        ShowAdvertState(*button, isOffered, terms);
        if (!isOffered) button->SetEnabled(false);
    };
    RunWhenOpened([this, show] {
        // Start functions run before OnOpened. Waiting for the next update lets `hasReward` see
        // what OnOpened has set.
        m_NextFrame.push_back(show);
        m_Scope.On<AdsLoadedRefreshEvent>(show);
    });
}

// ---- Timers, countdowns and counting numbers ----

void View::Every(float seconds, Handler call, const engine::SourceLocation& caller)
{
    RunWhenOpened([this, seconds, call = std::move(call), caller] {
        // The first call waits for the next update, when OnOpened has already run.
        m_NextFrame.push_back(call);
        m_Scope.Every(seconds, call, engine::Time::Real, caller);
    });
}

void View::After(float seconds, Handler call, const engine::SourceLocation& caller)
{
    RunWhenOpened([this, seconds, call = std::move(call), caller] {
        m_Scope.After(seconds, call, engine::Time::Real, caller);
    });
}

void View::ShowCountdown(std::string_view path, std::function<DateTime()> until, const std::string& key)
{
    const Ref<Widget> text = FindOrNoteMissing(path);
    RunWhenOpened([this, text, until = std::move(until), key] {
        // Each opening makes a new function with `written` at −1, which no clamped second equals,
        // so the text is written in the first frame. `until` is asked in each frame and may change
        // its answer.
        m_EachFrame.push_back([text, until, key, written = int64_t(-1)]() mutable {
            if (!text) return;
            const TimeSpan remaining = until() - The<engine::Calendar>().Now();
            // Rounded up, so 59.2 seconds count as 60; a time in the past counts as 0 and is
            // written once.
            const int64_t second = std::max<int64_t>(0, int64_t(std::ceil(remaining.TotalSeconds())));
            if (second == written) return;
            written = second;
            const std::string time = TextUtility::GetRefreshTimeing(remaining);
            text->SetText(key.empty() ? time : engine::Text(key, time));
        });
    });
}

void View::CountUp(std::string_view path, float from, float to, std::function<std::string(float)> text)
{
    Widget& widget = At(path);
    if (!text) text = [](float number) { return std::to_string(int(number)); };
    // Two animations on one text would overwrite each other's numbers, so the old one is stopped.
    // Entries whose text is gone are dropped as well.
    std::erase_if(m_NumberAnimations, [&](NumberAnimation& one) {
        if (one.Text == &widget) one.Animation.Kill();
        return one.Text == &widget || !one.Text;
    });
    // Shows the starting number during the delay of 0.8 seconds; the count then takes 0.3.
    widget.SetText(text(from));
    const Ref<Widget> shown = &widget;
    engine::Tween run = engine::TweenTo(
        m_Scope, [from] { return from; },
        [shown, text](float number) {
            if (shown) shown->SetText(text(number));
        },
        to, 0.3f);
    run.Delay(0.8f).RealTime();
    m_NumberAnimations.push_back({shown, run});
}

// ---- Entrance animations of list cells ----

void View::AnimateCells(Widget& list, const CellAnimation& entrance)
{
    if (entrance.Interval == 0) return;
    const auto known = std::find_if(m_ListAnimations.begin(), m_ListAnimations.end(),
                                    [&](const ListAnimation& one) { return one.List == &list; });
    // The first time, all cells may animate; after that only those that IsNewCell accepts. The
    // entry outlives its animation and is what marks the list as known, until Start or
    // InvalidateAsNew clears it.
    const bool isFirst = known == m_ListAnimations.end();
    if (!isFirst) known->Animation.Kill();

    const bool scrolls = entrance.IsLoud && list.GetNode().ScrollableAxis != engine::gui::Axis::None;
    const Ref<Widget> cells = &list;
    engine::Sequence sequence(m_Scope);
    sequence.RealTime();
    // Keeps OnDone waiting for the delay even if no cell animates.
    sequence.Wait(entrance.Delay);
    constexpr int CellsPerPage = 11; // number of cells that appear before the list scrolls to the next ones
    const int count = list.CellCount();
    float begin = entrance.Delay;
    for (int n = 0; n < count; ++n) {
        const int i = entrance.IsBottomUp ? count - 1 - n : n;
        // Skipped cells do not advance `begin`, so they leave no pause between those that do
        // animate.
        if (!isFirst && !(entrance.IsNewCell && entrance.IsNewCell(i))) continue;
        if (entrance.OnlyInView && !list.IsInView(i)) continue;
        Widget& cell = list.Cell(i);
        const float finalX = cell.X();
        // Invisible until its turn; the call below then sets the starting state. Without a fade,
        // `alpha` is 1 and the cell appears at once.
        cell.SetAlpha(0);
        sequence.CallAt(begin,
                        [=, shown = Ref<Widget>(&cell), alpha = float(entrance.FadeDuration == 0),
                         scale = entrance.StartScale, x = finalX - entrance.SlideDistance, isLoud = entrance.IsLoud] {
                            if (!shown) return;
                            // Scrolls when cells 0, 11, 22 and so on appear, so that each new page
                            // is in view.
                            if (scrolls && i % CellsPerPage == 0) cells->ScrollTo(i, true);
                            shown->SetAlpha(alpha);
                            shown->SetScale(scale);
                            shown->SetX(x);
                            if (isLoud) PlayUISound(CountSound);
                        });
        // With StartScale 0.5, PeakScale 1.2 and Duration 0.3, the cell grows to 1.2 in 0.2
        // seconds and settles at 1 in the remaining 0.1.
        const float growDuration = entrance.PeakScale > 0 ? entrance.Duration * 2 / 3 : 0;
        if (growDuration > 0) sequence.At(begin, engine::ScaleTo(m_Scope, cell, entrance.PeakScale, growDuration));
        if (entrance.StartScale != 1)
            sequence.At(begin + growDuration, engine::ScaleTo(m_Scope, cell, 1, entrance.Duration - growDuration));
        if (entrance.SlideDistance != 0)
            sequence.At(begin, engine::MoveXTo(m_Scope, cell, finalX, entrance.Duration));
        if (entrance.FadeDuration > 0) sequence.At(begin, engine::FadeTo(m_Scope, cell, 1, entrance.FadeDuration));
        // With Delay 0.2 and Interval 0.05, the third animated cell begins at 0.3. Cells overlap
        // when Interval is shorter than their animation.
        begin += entrance.Interval;
    }
    if (scrolls && count > CellsPerPage) { // when all cells have appeared, scroll back to the first ones
        sequence.Call([cells] {
            if (cells && cells->CellCount() > 0) cells->ScrollTo(0, true, true);
        });
    }
    if (entrance.OnDone) sequence.Call(entrance.OnDone);
    if (isFirst)
        m_ListAnimations.push_back({cells, sequence});
    else
        known->Animation = sequence;
}

void View::ShowUntilListEnd(std::string_view sign, std::string_view list)
{
    const Ref<Widget> shown = FindOrNoteMissing(sign), scrolled = FindOrNoteMissing(list);
    constexpr float Tolerance = 20; // distance in units; a list this close to its end is treated as read
    RunWhenOpened([this, shown, scrolled] {
        m_EachFrame.push_back([shown, scrolled] {
            // With a range of 500, the sign is shown at position 470 and hidden at 485, where only
            // 15 units remain.
            if (shown && scrolled)
                shown->SetVisible(scrolled->ScrollRange() - scrolled->ScrollPosition() > Tolerance);
        });
    });
}

void View::FlyItems(std::string_view list)
{
    Widget& cells = At(list);
    const Widget& form = *m_Form->RootWidget();
    PropCollectAnimEventArgs event;
    for (int i = 0; i < cells.CellCount(); ++i) {
        ForEachPart([&, cell = &cells.Cell(i)](View& part) {
            const VOUIItemInfo* item = part.FlyingItem();
            // A part belongs to the cell if it controls the cell itself or a direct child of it;
            // deeper ones are not found. The position is taken in the form's coordinates, so cells
            // of different lists are comparable.
            if (item && (&part.Root() == cell || part.Root().Parent() == cell))
                event.FlyData.push_back({*item, part.Root().PointIn(form)});
        });
    }
    Fire(std::move(event));
}

void View::BindRedDot(int node, std::string_view path)
{
    const Ref<Widget> marker = FindOrNoteMissing(path);
    RunWhenOpened([this, node, marker] {
        if (marker) The<RedTagMarkers>().Bind(m_Scope, node, *marker);
    });
}

void View::FloatText(const std::string& text) { CommonUtility::FlyUIText(text); }

}
