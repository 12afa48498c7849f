/*
 * Flattens a tree of widgets into a map from path to visible state, so that two moments of a form
 * can be compared entry by entry.
 */
#pragma once
#include "engine/base/text.h"
#include "engine/gui/package.h"
#include "engine/gui/widget.h"

#include <map>
#include <string>

using VisibleTexts = std::map<std::string, std::string>; // for each path: what the player sees of the widget

inline void ReadVisibleTexts(engine::Widget& widget, const std::string& path, VisibleTexts& texts)
{
    // Leaves out the whole branch, so hidden widgets have no entry.
    if (!widget.IsVisible()) return;
    // Creates the entry even if nothing is added to it, so a widget without text is still known to
    // be visible.
    std::string& seen = texts[path];
    if (widget.GetNode().Kind == engine::gui::Kind::Text) seen = widget.Text();
    for (const engine::gui::PageSet& pages : widget.GetNode().Pages)
        seen += engine::Format(" {0}={1}", pages.Name, widget.PageIndex(pages.Name));
    if (!widget.IsEnabled()) seen += " disabled";
    // The index in the path keeps children with equal names apart.
    for (int i = 0; i < widget.ChildCount(); ++i)
        ReadVisibleTexts(widget.Child(i), engine::Format("{0}.{1}{2}", path, widget.Child(i).Name(), i), texts);
}

inline VisibleTexts ReadVisibleTexts(engine::Widget& form)
{
    VisibleTexts texts;
    ReadVisibleTexts(form, "", texts);
    return texts;
}
