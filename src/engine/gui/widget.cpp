/*
 * Builds a tree of widgets from the nodes of a package and handles their paths, contents, motions,
 * clicks and effects. The constructor sets up one widget from its node; Make must follow once the
 * widget is in its place, and builds the children. State that only some widgets need is in Parts,
 * created on demand. Finding, counting and naming children share one rule: an element outside
 * paths is replaced by its own children. Shared services such as motions, text sources and the
 * theme come from the Gui, which also keeps removed widgets until they can be destroyed.
 */
#include "engine/gui/widget.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/gui/gui.h"
#include "engine/gui/motions.h"
#include "engine/gui/parts.h"
#include "engine/gui/pictures.h"
#include "engine/gui/text_block.h"
#include "engine/gui/touch_handler.h"
#include "engine/motion/particles.h"
#include "engine/motion/timeline.h"
#include "engine/world/object.h"

#include <algorithm>

namespace engine {

using namespace gui;

Widget::Widget(const std::shared_ptr<const Node>& root, const Node& node, Widget* parent)
    : m_Root(root), m_Node(&node), m_Props(&node.Base), m_Parent(parent), m_Name(node.Name), m_Alpha(node.Base.Alpha),
      m_Amount(node.Base.Amount), m_ChangedAt(The<Clock>().WallTime())
{
    const Props& props = node.Base;
    // The sign stays in the horizontal part only: -0.5 becomes (-0.5, 0.5), as in SetScale.
    m_Scale = {props.Scale, std::abs(props.Scale)};
    m_Rotation = props.Rot;
    m_IsGrey = props.IsGrey;
    m_IsTouchable = props.Touch != Touching::None;
    const bool isText = node.Kind == Kind::Text || node.Kind == Kind::Input;
    m_Color = isText ? props.Style.Color : props.Color;
    if (isText) {
        m_Text = std::make_unique<TextBlock>();
        m_Text->SetStyle(props.Style, props.IsWrapped, props.Align.value_or(Align::Left));
        WriteText();
    }
    for (const gui::PageSet& pages : node.Pages) EnsureParts().Pages.push_back({&pages, pages.Start, {}});
    // Remove reads the List part of a list without checking for it, so it must exist from the
    // start.
    if (node.Kind == Kind::List) EnsureParts().List.emplace();
    if (node.ScrollableAxis != Axis::None) EnsureParts().Scroll.emplace();
    if (node.Kind == Kind::Pic) {
        // SetPicture relies on this part for every picture node, even one without a source. An
        // empty source is not passed on, because SetPicture would log a warning.
        EnsureParts().Picture.emplace();
        if (!props.Src.empty()) SetPicture(props.Src);
    }
}

Widget::~Widget()
{
    // The children are members and outlive this body, so a controller destroyed here can still
    // reach them.
    if (m_Parts) m_Parts->LogicObjects.clear(); // destroy controllers first: they may still use this widget
    if (m_Parts && m_Parts->Hosted) m_Parts->Hosted->Destroy();
    EndLife();
}

void Widget::Make()
{
    FollowPages();
    m_Children.reserve(m_Node->Children.size());
    for (const auto& node : m_Node->Children) {
        m_Children.push_back(std::unique_ptr<Widget>(new Widget(m_Root, *node, this)));
        // The child is already in m_Children when its own Make runs, so lookups from above find it
        // while it is being built.
        m_Children.back()->Make();
    }
    // IsShown is false in a tree that does not hang from the root of the Gui, such as the widget
    // inside a picture, so no effect starts there.
    if (m_Node->Effect > 0 && !m_Node->WaitsForEffect && IsShown()) PlayEffect();
}

Parts& Widget::EnsureParts()
{
    if (!m_Parts) m_Parts = std::make_unique<Parts>();
    return *m_Parts;
}

std::vector<Widget::LogicObject>& Widget::LogicObjects() { return EnsureParts().LogicObjects; }

void Widget::Fail(std::string_view what) const { engine::Fail("{0}: {1}", Path(), what); }

// Functions for names and paths

void Widget::CollectChildren(std::vector<Widget*>& links) const
{
    // Unused children are left out with everything in them. An element outside paths gives its
    // place to its children: a, (b, c), d is listed as a, b, c, d.
    for (const auto& child : m_Children) {
        if (child->m_IsUnused) continue;
        if (child->IsInPaths())
            links.push_back(child.get());
        else
            child->CollectChildren(links);
    }
}

// A name wins over a number: the search goes through all candidates for the name, and only then
// falls back to the child at that place. `index` runs on through nested elements, so the numbers
// match the order of CollectChildren. A negative number matches no place.
Widget* Widget::FindByNameOrIndex(std::string_view name, int number)
{
    int index = 0;
    Widget* byPlace = nullptr;
    const auto search = [&](const auto& self, const Widget& within) -> Widget* {
        for (const auto& child : within.m_Children) {
            if (child->m_IsUnused) continue;
            if (!child->IsInPaths()) {
                if (Widget* found = self(self, *child)) return found;
                continue;
            }
            if (child->m_Name == name && !name.empty()) return child.get();
            if (index++ == number) byPlace = child.get();
        }
        return nullptr;
    };
    Widget* named = search(search, *this);
    return named ? named : byPlace;
}

Widget* Widget::Find(std::string_view path)
{
    Widget* widget = this;
    while (widget && !path.empty()) {
        const size_t point = path.find('.');
        const std::string_view name = path.substr(0, point);
        path = point == path.npos ? std::string_view() : path.substr(point + 1);
        // Becomes -1 for anything but a plain number: "12" gives 1, then 12, while "a1" fails at
        // the first letter and stays -1. The limit of 100000 stops long digits before they
        // overflow an int. An empty name, as in "a..b", matches nothing, so Find returns null; a
        // final point is ignored.
        int number = name.empty() ? -1 : 0;
        for (const char c : name)
            number = number >= 0 && c >= '0' && c <= '9' && number < 100000 ? number * 10 + c - '0' : -1;
        widget = widget->FindByNameOrIndex(name, number);
    }
    return widget;
}

Widget& Widget::At(std::string_view path)
{
    if (Widget* found = Find(path)) return *found;
    Fail(Format("there is no \"{0}\"", path));
}

Widget& Widget::Child(int i)
{
    // Without a name only the number counts, in the same numbering as paths and ChildCount.
    if (Widget* found = FindByNameOrIndex({}, i)) return *found;
    Fail(Format("there is no child {0}", i));
}

int Widget::ChildCount() const
{
    std::vector<Widget*> links;
    CollectChildren(links);
    return int(links.size());
}

bool Widget::IsWithin(const Widget& ancestor) const
{
    // Follows m_Parent directly, so elements that paths skip count as ancestors too.
    const Widget* widget = this;
    while (widget && widget != &ancestor) widget = widget->m_Parent;
    return widget != nullptr;
}

Widget* Widget::Parent() const
{
    Widget* parent = m_Parent;
    while (parent && parent->m_Parent && !parent->IsInPaths()) parent = parent->m_Parent;
    return parent && parent->m_Parent ? parent : nullptr; // the parent of a form is internal: return null
}

std::string Widget::Path() const
{
    const Widget* parent = Parent();
    // A form uses its own name, then the name of its node. The root has neither and gets a fixed
    // text.
    if (!parent) return m_Name.empty() ? m_Node->Name.empty() ? "the screen" : m_Node->Name : m_Name;
    std::string name = m_Name;
    if (name.empty()) {
        std::vector<Widget*> links;
        parent->CollectChildren(links);
        const auto place = std::find(links.begin(), links.end(), this) - links.begin();
        // The place is the number that Find accepts, so a nameless cell gives a path like
        // "Bag.list.3". An element that paths skip, or an unused cell, is not among the links and
        // gets "…".
        name = place == ptrdiff_t(links.size()) ? "…" : std::to_string(place);
    }
    return parent->Path() + "." + name;
}

Widget& Widget::Add(std::string_view address)
{
    m_Children.push_back(The<Gui>().MakeFrom(address, this));
    InvalidateLayout();
    // Taken before SortChildren, after which the new widget may no longer be last. The reference
    // stays valid because sorting moves the pointers, not the widgets.
    Widget& added = *m_Children.back();
    SortChildren();
    added.Make();
    return added;
}

void Widget::Remove()
{
    auto& gui = The<Gui>();
    // Touches and motions are ended before Detach, which turns the refs to these widgets into
    // null.
    gui.m_TouchHandler->ReleaseButtonsIn(*this);
    gui.m_Motions->Stop(*this, nullptr);
    Detach();
    // No parent: this is the root, or a widget that was removed before.
    if (!m_Parent) return;
    auto& siblings = m_Parent->m_Children;
    const auto me =
        std::find_if(siblings.begin(), siblings.end(), [&](const auto& item) { return item.get() == this; });
    if (m_Parent->m_Node->Kind == Kind::List) {
        ListPart& list = *m_Parent->m_Parts->List;
        // TemplateIndices runs parallel to the children of the list, so the entry at the same
        // place must go too. Count covers only cells in use: with five cells, three of them used,
        // removing an unused one leaves it at 3.
        list.TemplateIndices.erase(list.TemplateIndices.begin() + (me - siblings.begin()));
        if (!m_IsUnused) --list.Count;
    }
    gui.m_Removed.push_back(std::move(*me)); // destroyed later, because one of its handlers may be running
    // The move above left a null pointer among the siblings. It must be gone before the calls
    // below go through the children.
    siblings.erase(me);
    m_Parent->SortChildren();
    m_Parent->InvalidateLayout();
    m_Parent->InvalidateSize();
    // Cleared last, since the steps above need it. From now on IsShown is false and a second
    // Remove stops early.
    m_Parent = nullptr;
}

// Removes the widget and its children from the page sets of their ancestors. Refs to the removed widgets become null.
void Widget::Detach()
{
    // Each widget climbs from itself to the root and leaves every page set on the way, so this
    // must run while m_Parent is still set. Its life ends only after its children have done the
    // same.
    const auto leave = [](const auto& self, Widget& widget) -> void {
        for (Widget* ancestor = &widget; ancestor; ancestor = ancestor->m_Parent) {
            if (!ancestor->m_Parts) continue;
            for (PageSetState& pages : ancestor->m_Parts->Pages) std::erase(pages.Dependents, &widget);
        }
        for (const auto& child : widget.m_Children) self(self, *child);
        widget.EndLife();
    };
    leave(leave, *this);
}

// Functions for texts and pictures

void Widget::WriteText()
{
    std::string text = m_Props->Key.empty() ? m_Props->Text : The<Gui>().Sources.Text(m_Props->Key);
    // Only a text from a key is formatted; a literal text keeps its braces.
    if (!m_Props->Key.empty() && text.find('{') != text.npos) text = FormatValues(text, {});
    m_Text->SetText(text);
}

void Widget::SetText(std::string_view text)
{
    if (!m_Text) Fail("not a text");
    if (m_Text->Text() == text) return;
    m_Text->SetText(text);
    // Only a fitted widget takes its size from the text, so others need no new layout.
    if (m_IsFitted) InvalidateSize();
}

const std::string& Widget::Text() const
{
    if (!m_Text) Fail("not a text");
    return m_Text->Text();
}

void Widget::SetValueList(std::span<const FormatValue> values)
{
    if (!m_Text || m_Props->Key.empty()) Fail("not a text with a key");
    // Starts from the source text each time, not from the text on display, where the placeholders
    // are already replaced. "{0}/{1}" can thus become 3/5 and later 4/5.
    SetText(FormatValues(The<Gui>().Sources.Text(m_Props->Key), values));
}

void Widget::SetVisibleLetters(int letters)
{
    if (!m_Text) Fail("not a text");
    m_Text->VisibleLetters = letters;
}

int Widget::LetterCount() const
{
    if (!m_Text) Fail("not a text");
    auto& gui = The<Gui>();
    // The width is not used; the call is made for what it does to the text block before the
    // letters are counted.
    m_Text->NaturalWidth(gui.Theme(), gui.Glyphs());
    return m_Text->LetterCount();
}

void Widget::SetPicture(std::string_view address)
{
    if (m_Node->Kind != Kind::Pic) Fail("not a picture");
    PicturePart& picture = *m_Parts->Picture;
    // Setting the same address again changes nothing, so a running figure is not restarted.
    if (picture.Address == address && !address.empty()) return;
    picture.Address = address;
    picture.LoadCount = -1;
    picture.Picture = {};
    picture.PictureWidget.reset();
    picture.Figure.reset();
    picture.Cutscene.reset();
    // An address of the form "package/name" is tried as a figure first, then as an item of a
    // package. If neither fits, or there is no slash, only the address is kept here and the fields
    // cleared above stay empty.
    const size_t slash = address.find('/');
    if (address.empty()) {
        LogOnce(Level::Warning, "{0}: the address of the picture is empty", Path());
    } else if (slash != address.npos) {
        auto& gui = The<Gui>();
        const std::string package(address.substr(0, slash)), name(gui::WithoutLanguage(address.substr(slash + 1)));
        if (const std::string model = gui.Sources.Figure(picture.Address); !model.empty()) {
            picture.Figure = std::make_unique<Figure>(model);
            picture.Figure->Play("Idle", true); // default animation until code starts another
        } else if (gui.Packages().Has(package, name)) {
            // Built without a parent, so paths and child counts of this widget do not include it.
            // As in Add, Make must follow MakeFrom.
            picture.PictureWidget = gui.MakeFrom(package + "/" + name, nullptr);
            picture.PictureWidget->Make();
        }
    }
    // The size depends on the picture if the widget is fitted or the package sets no width.
    if (m_IsFitted || m_Props->LayoutX.Size.IsSet == false) InvalidateSize();
}

void Widget::SetPicture(std::shared_ptr<const Texture> picture)
{
    if (m_Node->Kind != Kind::Pic) Fail("not a picture");
    PicturePart& part = *m_Parts->Picture;
    // Must be cleared: otherwise a later SetPicture with the former address would look unchanged
    // and return early, leaving this texture on display.
    part.Address.clear();
    part.PictureWidget.reset();
    part.Figure.reset();
    part.Cutscene.reset();
    part.LoadCount = 0;
    part.Picture = {};
    part.Picture.Page = std::const_pointer_cast<Texture>(std::move(picture));
    part.Picture.HasStraightAlpha = true;
    InvalidateSize();
}

Figure* Widget::GetFigure() const { return m_Parts && m_Parts->Picture ? m_Parts->Picture->Figure.get() : nullptr; }

bool Widget::HasAmount() const { return m_Node->Kind == Kind::Bar || m_Node->Kind == Kind::Pic; }

void Widget::SetAmount(float amount)
{
    if (!HasAmount()) Fail("neither a bar nor a picture");
    m_Amount = Clamp01(amount);
}

void Widget::SetColor(engine::Color color) { m_Color = color; }

void Widget::SetColor(std::string_view name)
{
    const auto color = The<Gui>().Theme().FindColor(name);
    // Unlike a wrong kind of widget, an unknown name does not throw: the old colour stays.
    if (!color) return LogOnce(Level::Error, "{0}: no colour \"{1}\"", Path(), name);
    m_Color = *color;
}

// Functions for motions

namespace {
// An index of 0 or more decides alone, and gives null beyond the end. Otherwise the first motion
// with the name is used.
const MotionPlan* MotionOf(const Node& node, NameOrIndex key)
{
    if (key.Index >= 0) return size_t(key.Index) < node.Motions.size() ? &node.Motions[size_t(key.Index)] : nullptr;
    for (const MotionPlan& motion : node.Motions) {
        if (motion.Name == key.Name) return &motion;
    }
    return nullptr;
}
}

bool Widget::HasMotion(NameOrIndex motion) const { return MotionOf(*m_Node, motion) != nullptr; }

void Widget::Play(NameOrIndex motion, Handler done)
{
    const MotionPlan* plan = MotionOf(*m_Node, motion);
    if (!plan) Fail(Format("there is no motion \"{0}\"", motion.Name));
    The<Gui>().m_Motions->Play(*this, *plan, std::move(done));
}

void Widget::Stop(NameOrIndex motion)
{
    // Unlike Play, which throws, Stop, Finish and IsPlaying accept an unknown motion and treat it
    // as not playing.
    if (const MotionPlan* plan = MotionOf(*m_Node, motion)) The<Gui>().m_Motions->Stop(*this, plan);
}

bool Widget::IsPlaying(NameOrIndex motion) const
{
    const MotionPlan* plan = MotionOf(*m_Node, motion);
    return plan && The<Gui>().m_Motions->IsPlaying(*this, *plan);
}

void Widget::Finish(NameOrIndex motion, bool withCalls)
{
    if (const MotionPlan* plan = MotionOf(*m_Node, motion)) The<Gui>().m_Motions->Finish(*this, *plan, withCalls);
}

void Widget::OnMotionCall(std::string_view call, Handler handler)
{
    // There is one handler for each call name; setting it again replaces the former one.
    for (auto& [name, hooked] : EnsureParts().MotionCalls) {
        if (name == call) {
            hooked = std::move(handler);
            return;
        }
    }
    EnsureParts().MotionCalls.emplace_back(call, std::move(handler));
}

void Widget::FinishMotions() { The<Gui>().m_Motions->FinishAllIn(*this); }

void Widget::PlayAll(std::string_view motion)
{
    // Checked first, because Play throws if the widget lacks the motion.
    if (HasMotion(motion)) Play(motion);
    if (m_Node->Kind == Kind::List) return;
    for (const auto& child : m_Children) child->PlayAll(motion);
}

// Functions for touches

void Widget::OnClick(Handler handler) { EnsureParts().Click = std::move(handler); }
void Widget::OnPress(Handler handler) { EnsureParts().Press = std::move(handler); }
void Widget::OnRelease(Handler handler) { EnsureParts().Release = std::move(handler); }

void Widget::WatchClicks(Scope& scope, Handler handler)
{
    if (!scope.IsOpen()) return;
    // Shared by the widget and the scope. The end of the scope only sets a flag and never touches
    // the widget, so either may go first.
    auto watcher = std::make_shared<ClickWatcher>(ClickWatcher{std::move(handler)});
    EnsureParts().ClickWatchers.push_back(watcher);
    scope.AtEnd([watcher] { watcher->IsOver = true; }); // the next click removes the watcher
}

// Both times are set, because a change of reachability in the same frame makes SetFlag restore
// m_PreviousChange, which would bring back an older time.
void Widget::IgnoreDoubleTap() { m_ChangedAt = m_PreviousChange = The<Clock>().WallTime(); }

void Widget::SetFlag(bool Widget::*flag, bool value)
{
    const bool wasReachable = IsReachable();
    this->*flag = value;
    // A flag may change without effect on touches, for example the touchable flag of a hidden
    // widget. That does not count as a change.
    if (IsReachable() == wasReachable) return;
    const double now = The<Clock>().WallTime();
    // Example: the last change was at 8. Hiding at 10 stores 10 and keeps 8 as the previous one;
    // showing again at 10 restores 8.
    if (m_ChangedAt == now)
        m_ChangedAt = m_PreviousChange; // changed back in the same frame: the player sees no change
    else
        m_PreviousChange = std::exchange(m_ChangedAt, now);
}

void Widget::SetVisible(bool isVisible)
{
    if (m_IsVisible == isVisible) return;
    SetFlag(&Widget::m_IsVisible, isVisible);
    InvalidateSize();
    if (m_Parent && !m_Parent->m_Parent) PlayEffects(isVisible); // the widget is a form: start or stop its effects
}

bool Widget::IsShown() const
{
    for (const Widget* widget = this; widget; widget = widget->m_Parent) {
        if (!widget->IsVisible() || widget->m_IsUnused) return false;
        // The chain must end at the root of the Gui. A removed widget has no parent either, but is
        // not shown.
        if (!widget->m_Parent) return widget == The<Gui>().m_Root.get();
    }
    return false;
}

// Functions for effects and models

void Widget::PlayEffects(bool areOn)
{
    if (m_Node->Effect > 0 && areOn && !m_Node->WaitsForEffect) PlayEffect();
    // WaitsForEffect only prevents the start: an effect that code started on such a node is
    // stopped here too. Nodes that name no effect keep what code gave them.
    if (m_Node->Effect > 0 && !areOn && m_Parts) {
        m_Parts->HostScope.End(); // cancels an effect that is still loading
        Host(nullptr);
    }
    for (const auto& child : m_Children) child->PlayEffects(areOn);
}

bool Widget::HasEffect() const { return m_Parts && m_Parts->Hosted; }
Ref<SceneObject> Widget::Hosted() const { return m_Parts ? m_Parts->Hosted : nullptr; }

void Widget::Host(Ref<SceneObject> object)
{
    Parts& parts = EnsureParts();
    // The same object may be passed again to restart it, so only a different one is destroyed.
    if (parts.Hosted && parts.Hosted != object) parts.Hosted->Destroy();
    parts.Hosted = std::move(object);
    parts.HostedEffect = 0;
    if (!parts.Hosted) return;
    // Put the object far above the world, where no camera sees it. Activate it there, so that its particles start
    // there.
    SceneObject& shown = *parts.Hosted;
    shown.SetActive(false);
    shown.SetLayer("UI", true);
    shown.SetPosition({0, 5000, 0});
    // The object was just deactivated, so the search must include inactive parts.
    shown.ForEachInChildren<ParticleSystem>([](auto& particles) { particles.SetRealTime(true); }, Inactive::Include);
    shown.ForEachInChildren<Timeline>([](auto& timeline) { timeline.SetRealTime(true); }, Inactive::Include);
    shown.SetActive(true);
}

void Widget::PlayEffect(int id)
{
    if (id == 0) id = m_Node->Effect;
    const auto& effect = The<Gui>().Sources.Effect;
    if (id == 0 || !effect) return;
    EnsureParts().HostScope.Begin();
    const auto host = [self = Ref<Widget>(this), id](Ref<SceneObject> object) {
        // Loading may end after the widget is gone, so the callback holds a Ref. Nobody would own
        // the object then, and it is destroyed at once.
        if (!self) return object ? object->Destroy() : void();
        self->Host(std::move(object));
        // Must come after Host, which resets the id to 0.
        self->m_Parts->HostedEffect = id;
    };
    // Host keeps an object it already has and switches it off and on, so nothing is loaded again.
    // If loading gave null, Hosted is empty and the next call loads anew.
    if (m_Parts->Hosted && m_Parts->HostedEffect == id) return host(m_Parts->Hosted); // restart the same effect
    effect(id, m_Parts->HostScope, host);
}

}
