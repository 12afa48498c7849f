/*
 * Holds the tree of interface widgets and connects it with packages, touches, motions and drawing.
 * Make builds a form from a package and hangs it below the root widget, Frame advances pictures,
 * touches and motions, and Draw lays out the tree, paints it and shows the result. SetWindow
 * derives the scale and the column offset; painting and the conversions FromPixels and ToPixels
 * share them, so that touches meet the widgets where they are drawn.
 */
#include "engine/gui/gui.h"

#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/draw/context.h"
#include "engine/gui/motions.h"
#include "engine/gui/parts.h"
#include "engine/gui/pictures.h"
#include "engine/gui/sheen.h"
#include "engine/gui/text_block.h"
#include "engine/gui/touch_handler.h"

#include <algorithm>

namespace engine {

using namespace gui;

namespace {
// Reads packages from the game's assets.
class AssetSource : public PackageSource {
public:
    std::optional<std::string> Read(const std::string& package) override
    {
        return The<Assets>().Bytes("Assets/GameMain/UI/" + package + ".xml");
    }
};

constexpr float Wide = 720, High = 1440; // size of the screen in interface units
}

struct Gui::PropsCache { // cached properties for each element and set of changes, see Packages::PropsOf
    std::map<std::pair<const Node*, uint32_t>, std::unique_ptr<gui::Props>> All;
};

Gui::Gui()
    : m_Glyphs(std::make_unique<gui::Glyphs>()), m_Pictures(std::make_unique<gui::Pictures>()),
      m_Painter(std::make_unique<Painter>(*m_Glyphs)), m_Canvas(std::make_unique<Canvas>()),
      m_Motions(std::make_unique<Motions>()), m_TouchHandler(std::make_unique<TouchHandler>(*this)),
      m_PropsCache(std::make_unique<PropsCache>())
{
    SetPackageSource(std::make_unique<AssetSource>());
    static const auto screen = std::make_shared<const Node>();
    m_Root.reset(new Widget(screen, *screen, nullptr));
    SetWindow(WindowSize());
    SetText3DLayout();
}

Gui::~Gui()
{
    // The widgets go while the other members still exist. The root goes first, since destroying
    // its widgets may put more into m_Removed.
    m_Root.reset();
    m_Removed.clear();
}

void Gui::SetPackageSource(std::unique_ptr<PackageSource> source)
{
    // Packages was made with a reference to the old source, so it must go before that source does.
    // Clearing m_Forms makes FullAddress read the list of forms again.
    m_Packages = nullptr;
    m_Forms.clear();
    m_Source = std::move(source);
    m_Packages =
        std::make_unique<gui::Packages>(*m_Source, [](const FileLocation& location, const std::string& text) {
            LogOnce(Level::Error, "{0}:{1} {2}", location.File ? *location.File : "", location.Line, text);
        });
}

const gui::Theme& Gui::Theme() const { return m_Packages->Theme(); }

const Props& Gui::PropsOf(const Node& node, uint32_t changes)
{
    if (changes == 0) return node.Base;
    auto& props = m_PropsCache->All[{&node, changes}];
    if (!props) props = std::make_unique<Props>(m_Packages->PropsOf(node, changes));
    return *props;
}

bool Gui::Has(std::string_view address)
{
    const std::string full = FullAddress(address);
    const size_t slash = full.find('/');
    return slash != full.npos && m_Packages->Has(full.substr(0, slash), full.substr(slash + 1));
}

// Returns "package/form" for a form that is given by its name alone; "": no package has this form.
std::string Gui::FullAddress(std::string_view address)
{
    if (address.find('/') != address.npos) return std::string(address);
    // The line "Shop/Buy" lets "Buy" stand for "Shop/Buy". If two packages have a form of the same
    // name, emplace keeps the first one. Lines without a slash are skipped.
    if (m_Forms.empty()) {
        const auto list = The<Assets>().Bytes("Assets/GameMain/UI/forms.txt");
        for (const std::string_view line : Split(list ? std::string_view(*list) : "", '\n')) {
            const size_t slash = line.find('/');
            if (slash != line.npos) m_Forms.emplace(line.substr(slash + 1), line.substr(0, slash));
        }
    }
    const auto package = m_Forms.find(std::string(address));
    return package == m_Forms.end() ? "" : package->second + "/" + package->first;
}

std::unique_ptr<Widget> Gui::MakeFrom(std::string_view address, Widget* parent)
{
    const size_t slash = address.find('/');
    std::shared_ptr<const Node> node;
    if (slash != address.npos)
        node = m_Packages->Find(std::string(address.substr(0, slash)), std::string(address.substr(slash + 1)));
    if (!node) Fail("the interface item \"{0}\" does not exist", address);
    std::unique_ptr<Widget> made(new Widget(node, *node, parent));
    made->m_IsItem = true;
    if (!parent) { // without a parent, the item is used as a picture and keeps its own size
        made->UpdateLayout();
        const Vec2 size{made->Measure(node->Base.LayoutX, 0, Wide, 0, true),
                        made->Measure(node->Base.LayoutY, 1, High, 0, true)};
        made->m_Size = size;
        made->InvalidateLayout();
    }
    return made;
}

Widget& Gui::Make(std::string_view address)
{
    const std::string full = FullAddress(address);
    if (full.empty()) Fail("no package has a form \"{0}\"", address);
    m_Root->m_Children.push_back(MakeFrom(full, m_Root.get()));
    // The children are held by pointer, so this reference stays valid when they are sorted below.
    Widget& form = *m_Root->m_Children.back();
    form.m_IsVisible = false;
    form.Make();
    m_Root->InvalidateLayout();
    m_Root->SortChildren();
    return form;
}

void Gui::SetWindow(Vec2 pixels)
{
    // A window can report a size of zero, for example while it is minimised; the last layout then
    // stays in place.
    if (pixels.X <= 0 || pixels.Y <= 0) return;
    m_Window = pixels;
    m_Scale = PixelsPerUnit(pixels);
    // In a wide window the column of 720 units is centred. At 1920 pixels and a scale of 0.75 it
    // is 540 pixels wide, which leaves (1920 - 540) / 2 = 690 pixels on the left.
    m_Column = {IsWide(pixels) ? (pixels.X - Wide * m_Scale) / 2 : 0, 0};
    m_Root->m_Size = {Wide, pixels.Y / m_Scale};
    m_Root->InvalidateLayout();
    const auto stale = [](const auto& self, Widget& widget) -> void { // invalidates the layout of full-window widgets
        if (widget.m_Node->Bleeds && widget.m_Parent) widget.m_Parent->InvalidateLayout();
        for (const auto& child : widget.m_Children) self(self, *child);
    };
    stale(stale, *m_Root);
}

// Pixels and interface units count Y from opposite edges, hence the subtraction. With a window
// height of 1440, a scale of 2 and no column offset, pixel (100, 1040) becomes (50, 200), and
// ToPixels leads back.
Vec2 Gui::FromPixels(Vec2 pixels) const { return (Vec2{pixels.X, m_Window.Y - pixels.Y} - m_Column) / m_Scale; }

Vec2 Gui::ToPixels(Vec2 point) const
{
    const Vec2 pixels = point * m_Scale + m_Column;
    return {pixels.X, m_Window.Y - pixels.Y};
}

Widget* Gui::WidgetAt(Vec2 pixels) { return m_TouchHandler->WidgetAt(FromPixels(pixels)); }
bool Gui::IsTyping() const { return m_TouchHandler->FocusedInput() != nullptr; }
Vec2 Gui::MiddleOf(const Widget& widget)
{
    return ToPixels(widget.PointIn(*m_Root, {widget.Width() / 2, widget.Height() / 2}));
}
bool Gui::CanTouch(const Widget& widget)
{
    // Tests just the middle: a widget that is covered there can't be touched by this measure, even
    // if its edges are free. A hidden widget gives false without a search.
    const Widget* touched = widget.IsShown() ? WidgetAt(MiddleOf(widget)) : nullptr;
    return touched && touched->IsWithin(widget);
}
bool Gui::IsNew(const Widget& widget)
{
    return !m_TouchHandler->IsTapValid(FromPixels(MiddleOf(widget)), The<Clock>().WallTime());
}
bool Gui::HandleTouch(const Touch& touch) { return m_TouchHandler->HandleTouch(touch); }
void Gui::StartScrolling(Widget& list) { m_TouchHandler->StartScrolling(list); }

void Gui::Frame(float realSeconds)
{
    decltype(m_Removed)().swap(m_Removed); // swapped: destructors may remove more widgets
    if (HasDisplay() && WindowSize() != m_Window) SetWindow(WindowSize());
    const int loads = m_Pictures->LoadCount();
    m_Pictures->Frame();
    // Pictures were loaded in this frame, so the same window size is set again to invalidate the
    // layouts.
    if (loads != m_Pictures->LoadCount()) SetWindow(m_Window);
    m_TouchHandler->Frame(realSeconds);
    m_Motions->Frame(realSeconds);
}

void Gui::CollectShapes()
{
    m_Root->UpdateLayout();
    gui::PaintState state;
    state.Matrix = {{m_Scale, 0}, {0, m_Scale}, m_Column};
    // When the letter texture is full it is cleared, and letters painted before are lost: paint everything again.
    for (int again = 0, clears = -1; again < 3 && clears != m_Glyphs->ClearCount(); ++again) {
        // The count is taken before painting, so a clear during the pass shows up afterwards: if
        // it goes from 4 to 5, the tree is painted again. The start value -1 lets the first pass
        // run, and after three passes the last result is used as it is.
        clears = m_Glyphs->ClearCount();
        m_Painter->Begin({0, 0, m_Window.X, m_Window.Y});
        m_Root->Draw(*m_Painter, state);
    }
}

void Gui::Draw()
{
    CollectShapes();
    // The time is reduced to less than an hour while it is still a double, because a float loses
    // the fractions of a second when the number of seconds grows large.
    m_Canvas->Show(*m_Painter, *m_Glyphs, m_Window,
                   float(std::fmod(The<Clock>().RealTime() - The<Sheen>().Since, 3600)),
                   [this](const Painter::Batch& batch) { DrawHosted(batch, m_Window); });
}

}
