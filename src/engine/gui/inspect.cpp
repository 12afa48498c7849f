/*
 * Walks the visible widgets of a form and writes a sentence about each fault that a player would
 * notice. Look goes down the tree, passes on the area that clipping parents leave visible, and
 * remembers buttons, texts, bars and inputs with their visible part. LookForOverlaps compares
 * these remembered widgets in pairs, so it has to run after Look. Both add to Found, which Inspect
 * hands to its caller.
 */
#include "engine/gui/inspect.h"

#include "engine/base/text.h"
#include "engine/gui/gui.h"
#include "engine/gui/parts.h"
#include "engine/gui/text_block.h"

#include <algorithm>

namespace engine::gui {

class Inspector {
public:
    std::vector<std::string> Found;

    // `seen` is the area that clipped ancestors leave visible. A hidden, unused or fully
    // transparent widget ends the descent, so its children are not examined either.
    void Look(const Widget& widget, const Area& seen, bool isScrolled = false)
    {
        if (!widget.IsVisible() || widget.m_IsUnused || widget.m_Alpha <= 0) return;
        const Area area = AreaOf(widget.ToScreen(), widget.m_Size);
        // Example: a widget from 650 to 750 in a list seen up to 700 keeps 650 to 700. Without a
        // visible part, the widget and its children are skipped.
        const Area left = area.Intersection(seen);
        if (left.Right <= left.Left || left.Bottom <= left.Top) return;
        const Kind kind = widget.m_Node->Kind;
        if (widget.m_Text && !widget.m_Text->Text().empty()) LookAtText(widget, area);
        if (kind == Kind::Pic) LookAtPicture(widget);
        if (kind == Kind::Button) {
            // Measures the whole button, not its visible part, so that a button scrolled halfway
            // out of a list is not reported as too small.
            if (area.Right - area.Left < Smallest || area.Bottom - area.Top < Smallest)
                Say(widget, Format("is {0} × {1}, too small to touch", int(area.Right - area.Left),
                                   int(area.Bottom - area.Top)));
        }
        // Boxes, pictures and lists are left out, so a button on top of a background picture does
        // not count as an overlap.
        const bool isThing = kind == Kind::Button || kind == Kind::Text || kind == Kind::Bar || kind == Kind::Input;
        if (isThing) m_Things.push_back({&widget, left});
        if (isThing && !isScrolled &&
            (area.Left < -1 || area.Top < -1 || area.Right > m_Screen.X + 1 || area.Bottom > m_Screen.Y + 1))
            Say(widget, "is partly outside the screen");
        for (const auto& child : widget.m_Children)
            Look(*child, widget.m_Node->IsClipped ? left : seen,
                 isScrolled || widget.m_Node->ScrollableAxis != Axis::None);
    }

    void LookForOverlaps()
    {
        for (const Thing& button : m_Things) {
            if (button.Target->m_Node->Kind != Kind::Button) continue;
            for (const Thing& other : m_Things) {
                if (other.Target->IsWithin(*button.Target) || button.Target->IsWithin(*other.Target)) continue;
                if (other.Target->m_Node->Kind == Kind::Button && &other < &button) continue; // pair already reported
                const Area both = button.Where.Intersection(other.Where);
                if (both.Right - both.Left > 4 && both.Bottom - both.Top > 4)
                    Say(*button.Target, Format("overlaps {0}", other.Target->Path()));
            }
        }
    }

private:
    static constexpr float Smallest = 71.5f;
    struct Thing {
        const Widget* Target;
        Area Where;
    };

    void Say(const Widget& widget, const std::string& text) { Found.push_back(widget.Path() + " " + text); }

    void LookAtText(const Widget& widget, const Area& area)
    {
        auto& gui = The<Gui>();
        TextBlock& text = *widget.m_Text;
        const std::string shown = text.Text().substr(0, 24);
        if (CountPlaceholders(text.Text()) > 0)
            Say(widget, Format("shows a placeholder without a value: \"{0}\"", shown));
        if (text.IsCut()) Say(widget, Format("is cut: \"{0}\"", text.Text()));
        if (text.IsWrapped() && text.HeightIn(widget.m_Size.X, gui.Theme(), gui.Glyphs()) > widget.m_Size.Y + 1)
            Say(widget, Format("is higher than its box: \"{0}\"", shown));
        if (text.Style().Size * text.ShrinkFactor() < 15.5f) Say(widget, Format("is hard to read: \"{0}\"", shown));
        // Looks for the nearest ancestor with a filled skin and compares the width with that one
        // alone; the root, which has no parent, is not tried.
        for (const Widget* ancestor = widget.m_Parent; ancestor && ancestor->m_Parent;
             ancestor = ancestor->m_Parent) {
            if (!ancestor->m_Props->Skin.IsFilled()) continue;
            const Area box = AreaOf(ancestor->ToScreen(), ancestor->m_Size);
            if (area.Left < box.Left - 1 || area.Right > box.Right + 1)
                Say(widget, Format("is wider than its box: \"{0}\"", shown));
            break;
        }
    }

    void LookAtPicture(const Widget& widget)
    {
        const PicturePart& picture = *widget.m_Parts->Picture;
        // Such a picture is built from widgets, so its direct children of kind Pic are checked in
        // its place, and theirs in turn.
        if (picture.PictureWidget) {
            for (const auto& part : picture.PictureWidget->m_Children) {
                if (part->m_Node->Kind == Kind::Pic) LookAtPicture(*part);
            }
            return;
        }
        if (picture.Address.empty() || picture.Address.ends_with("/plain")) return;
        if (!picture.Picture.Page && !picture.Figure && !picture.Cutscene)
            Say(widget, Format("cannot find the picture \"{0}\"", picture.Address));
        else if (picture.Picture.IsPlaceholder)
            Say(widget, Format("shows a placeholder for the missing picture \"{0}\"", picture.Address));
    }

    Vec2 m_Screen{The<Gui>().Root().Width(), The<Gui>().Root().Height()};
    std::vector<Thing> m_Things;
};

std::vector<std::string> Inspect(const Widget& form)
{
    The<Gui>().CollectShapes(); // CollectShapes also breaks the texts into lines, which the inspector checks
    Inspector inspector;
    // These bounds are far wider than the screen, so widgets outside it still get through the
    // first clipping test and can be reported.
    inspector.Look(form, {-1e6f, -1e6f, 1e6f, 1e6f});
    inspector.LookForOverlaps();
    return std::move(inspector.Found);
}

}
