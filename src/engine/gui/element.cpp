/*
 * Parses XML text into a tree of Element values and expands templates by filling the `$parameters`
 * in a copy of the model. FillTemplate collects the parameter names first, because filling
 * replaces them, then lets FillAll work through the whole copy, and last adds what the use says
 * beyond its parameters. Collecting and filling share one scanner, ForParameters, so they agree on
 * what a parameter is. Locations travel with the values, so errors can name the place that
 * supplied a value.
 */
#include "engine/gui/element.h"

#include "engine/base/text.h"

#include <pugixml.hpp>

#include <algorithm>
#include <set>

namespace engine::gui {

// The pointer leads into `Attributes`, so it is invalid once Set adds an attribute or Drop removes
// one.
const Attribute* Element::Find(std::string_view name) const
{
    const auto found = std::find_if(Attributes.begin(), Attributes.end(),
                                    [&](const Attribute& attribute) { return attribute.Name == name; });
    return found == Attributes.end() ? nullptr : &*found;
}

std::string Element::Get(std::string_view name, std::string_view fallback) const
{
    const Attribute* found = Find(name);
    return found ? found->Value : std::string(fallback);
}

void Element::Set(const std::string& name, const std::string& value, const FileLocation& location)
{
    for (Attribute& attribute : Attributes) {
        if (attribute.Name != name) continue;
        attribute.Value = value;
        attribute.Location = location;
        return;
    }
    Attributes.push_back({name, value, location});
}

void Element::Drop(std::string_view name)
{
    std::erase_if(Attributes, [&](const Attribute& attribute) { return attribute.Name == name; });
}

namespace {
struct Lines {
    explicit Lines(std::string_view text)
    {
        for (size_t at = 0; at < text.size(); ++at) {
            if (text[at] == '\n') Ends.push_back(at);
        }
    }
    int At(ptrdiff_t offset) const
    {
        return int(std::lower_bound(Ends.begin(), Ends.end(), size_t(std::max<ptrdiff_t>(offset, 0))) -
                   Ends.begin()) +
               1;
    }
    std::vector<size_t> Ends;
};

void Copy(const pugi::xml_node& node, const std::shared_ptr<const std::string>& file, const Lines& lines,
          Element& element)
{
    element.Tag = node.name();
    element.Location = {file, lines.At(node.offset_debug())};
    for (const pugi::xml_attribute& attribute : node.attributes())
        element.Attributes.push_back({attribute.name(), attribute.value(), element.Location});
    for (const pugi::xml_node& child : node.children()) {
        if (child.type() == pugi::node_element) Copy(child, file, lines, element.Children.emplace_back());
    }
}
}

Element ReadElements(const std::string& file, std::string_view text, const ErrorHandler& onError)
{
    const auto name = std::make_shared<const std::string>(file);
    const Lines lines(text);
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(text.data(), text.size());
    Element root;
    root.Location = {name, 1};
    if (!result) onError({name, lines.At(result.offset)}, result.description());
    if (document.document_element()) Copy(document.document_element(), name, lines, root);
    return root;
}

namespace {
bool IsWordLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Calls `each(name, fallback, hasFallback)` for every `$parameter` in `text`. Returns `text` with the parameters
// replaced by the results.
template <class F>
std::string ForParameters(const std::string& text, F each)
{
    std::string filled;
    for (size_t at = 0; at < text.size();) {
        if (text[at] != '$' || at + 1 >= text.size() || !IsWordLetter(text[at + 1])) {
            filled += text[at++];
            continue;
        }
        size_t end = at + 1;
        while (end < text.size() && IsWordLetter(text[end])) ++end;
        const std::string name = text.substr(at + 1, end - at - 1);
        std::string fallback;
        const bool hasFallback = end < text.size() && text[end] == '|';
        if (hasFallback) {
            // A fallback runs to the next space or the end of the text, so it can't contain
            // spaces. In "$size|12 px" the name is "size", the fallback is "12", and scanning goes
            // on at the space.
            const size_t stop = std::min(text.find(' ', end), text.size());
            fallback = text.substr(end + 1, stop - end - 1);
            end = stop;
        }
        // The result is not scanned again, so a `$` inside a value or fallback stays as it is.
        filled += each(name, fallback, hasFallback);
        at = end;
    }
    return filled;
}

void CollectParameters(const Element& element, std::set<std::string>& names)
{
    for (const Attribute& attribute : element.Attributes) {
        ForParameters(attribute.Value, [&](const std::string& name, const std::string&, bool) {
            names.insert(name);
            return "";
        });
    }
    for (const Element& child : element.Children) CollectParameters(child, names);
}

// Replaces the parameters in an attribute. Returns false if a parameter has no value and the attribute is empty
// without it: the caller then removes the attribute.
bool Fill(Attribute& attribute, const Element& use, const Element* page = nullptr)
{
    bool isMissing = false;
    const std::string before = attribute.Value;
    FileLocation location = attribute.Location;
    // A value in `page` wins over one in `use`; the fallback applies if neither has the parameter.
    // The location moves to the given value, so errors point to the use instead of the template.
    attribute.Value = ForParameters(before, [&](const std::string& name, const std::string& fallback, bool has) {
        const Attribute* given = page ? page->Find(name) : nullptr;
        if (!given) given = use.Find(name);
        if (given) {
            location = given->Location;
            return given->Value;
        }
        isMissing |= !has;
        return fallback;
    });
    attribute.Location = location;
    // Without a value for `icon`, "$icon" becomes empty and the attribute goes, but "$icon.png"
    // becomes ".png" and stays. A value that is given but empty does not count as missing, nor
    // does a fallback.
    return !(isMissing && attribute.Value.empty());
}

void FillAll(Element& element, const Element& use)
{
    // If an <on> element in `use` changes a parameter for some pages, copy this change to each element of the
    // template whose attributes contain the parameter.
    std::vector<Element> pages;
    // This must run before the attributes are filled below, since filling removes the `$` marks
    // that show which attributes a page changes. If the template says width="$w" and a page of the
    // use sets w to 5, the element gets its own page with width 5.
    for (const Element& page : use.Children) {
        if (page.Tag != "on") continue;
        Element here;
        here.Tag = "on";
        here.Location = page.Location;
        for (const Attribute& attribute : element.Attributes) {
            bool isChanged = false;
            ForParameters(attribute.Value, [&](const std::string& name, const std::string&, bool) {
                isChanged |= page.Find(name) != nullptr;
                return "";
            });
            Attribute changed = attribute;
            if (isChanged && Fill(changed, use, &page)) here.Attributes.push_back(std::move(changed));
        }
        if (here.Attributes.empty()) continue;
        // Added after the check for emptiness, because a page with just a condition or a fade
        // changes nothing.
        for (const char* kept : {"if", "fade"}) {
            if (const Attribute* attribute = page.Find(kept)) here.Attributes.push_back(*attribute);
        }
        pages.push_back(std::move(here));
    }
    std::erase_if(element.Attributes, [&](Attribute& attribute) { return !Fill(attribute, use); });
    // Erasing a child steps the index back, because the next child moves into its place. At 0 the
    // unsigned index wraps around, and ++i brings it back to 0.
    for (size_t i = 0; i < element.Children.size(); ++i) {
        Element& child = element.Children[i];
        const bool hasPage = child.Tag == "on" && child.Find("if");
        FillAll(child, use);
        // Remove an <on> element if its condition is a template parameter without a value: it can never apply.
        if (hasPage && !child.Find("if")) element.Children.erase(element.Children.begin() + ptrdiff_t(i--));
    }
    // Added after the loop, so that these pages, already filled, are not filled a second time.
    for (Element& page : pages) element.Children.push_back(std::move(page));
}
}

Element FillTemplate(const Element& model, const Element& use)
{
    std::set<std::string> mentioned;
    CollectParameters(model, mentioned);

    Element made = model;
    made.Drop("name");
    FillAll(made, use);
    made.Tag = made.Get("kind", "box");
    made.Drop("kind");
    made.Location = use.Location;
    for (const Attribute& attribute : use.Attributes) {
        if (mentioned.contains(attribute.Name)) continue;
        // The use replaces the template's own value, but `pages` are joined: "a" in the use and
        // "b" in the template give "a b".
        const std::string own = attribute.Name == "pages" ? made.Get("pages") : "";
        made.Set(attribute.Name, own.empty() ? attribute.Value : attribute.Value + " " + own, attribute.Location);
    }
    for (const Element& child : use.Children) {
        Element& added = made.Children.emplace_back(child);
        if (child.Tag != "on") continue;
        // FillAll has already handed these parameters to the elements that mention them. The rest
        // applies to the outermost element; a page left with nothing beyond `if` and `fade` is
        // removed again.
        std::erase_if(added.Attributes,
                      [&](const Attribute& attribute) { return mentioned.contains(attribute.Name); });
        const bool saysNothing = std::all_of(added.Attributes.begin(), added.Attributes.end(), [](const auto& item) {
            return item.Name == "if" || item.Name == "fade";
        });
        if (saysNothing) made.Children.pop_back();
    }
    return made;
}

}
