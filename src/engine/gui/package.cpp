/*
 * Reads packages of forms and items from XML and builds node trees from them that several users
 * can share. Open parses a package once and keeps its raw elements. Find takes one of them, lets
 * Fill replace the templates in it, lets Make turn the result into nodes, and keeps the tree for
 * later calls. Make checks and stores the attributes that can change at run time; PropsOf turns
 * them into Props for a given set of active changes. Errors go to m_OnError, and building goes on
 * with what is left.
 */
#include "engine/gui/package.h"

#include "engine/base/text.h"
#include "engine/base/type_names.h"

#include <algorithm>

namespace engine::gui {

namespace {
// PropsOf uses it, because Make has already reported the faults of the same attributes.
const ErrorHandler Silent = [](const FileLocation&, const std::string&) {};

bool IsYes(const Attribute& attribute) { return attribute.Value != "0" && attribute.Value != "no"; }

// "50%-10" gives Fraction 0.5 and Units -10, "50%" sets the fraction alone and "24" the units
// alone. IsSet tells an explicit 0 from a missing attribute.
Offset OffsetOf(const Attribute& attribute, const ErrorHandler& onError)
{
    Offset length;
    length.IsSet = true;
    std::string_view text = Trim(attribute.Value);
    if (const size_t percent = text.find('%'); percent != text.npos) {
        length.Fraction = ReadFloat(attribute, text.substr(0, percent), onError) / 100;
        text = Trim(text.substr(percent + 1));
        if (text.empty()) return length;
    }
    length.Units = ReadFloat(attribute, text, onError);
    return length;
}

// An unknown word is reported and gives the enumerator with the value 0, so building can go on.
template <class E>
E OneOf(const Attribute& attribute, const ErrorHandler& onError)
{
    const std::optional<E> found = FromName<E>(attribute.Value);
    if (!found) onError(attribute.Location, Format("{0}: \"{1}\" is unknown", attribute.Name, attribute.Value));
    return found.value_or(E());
}

// The cast is needed: std::isupper is undefined for negative values, which a char of a UTF-8 name
// can have.
bool IsTemplate(const std::string& tag) { return !tag.empty() && std::isupper(static_cast<unsigned char>(tag[0])); }
}

Packages::Packages(PackageSource& source, ErrorHandler onError) : m_Source(source)
{
    // Remembers the messages passed on, by file, line and text, so the same fault met ten times is
    // reported once.
    m_OnError = [said = std::set<std::string>(), complain = std::move(onError)](const FileLocation& location,
                                                                                const std::string& text) mutable {
        const std::string file = location.File ? *location.File : "";
        if (said.insert(Format("{0}:{1} {2}", file, location.Line, text)).second) complain(location, text);
    };
    if (const auto text = source.Read("Look")) m_Theme.Read(ReadElements("ui/Look.xml", *text, m_OnError), m_OnError);
}

Packages::Package& Packages::Open(const std::string& name)
{
    if (const auto known = m_Packages.find(name); known != m_Packages.end()) return known->second;
    // The entry is made before reading, so a package that cannot be read stays known as an empty
    // one and is not read again.
    Package& package = m_Packages[name];
    package.Name = name;
    const std::optional<std::string> text = m_Source.Read(name);
    if (!text) return package;
    const Element root = ReadElements("ui/" + name + ".xml", *text, m_OnError);
    for (const Element& element : root.Children) {
        Element item = element;
        const std::string itemName = element.Get("name");
        if (element.Tag == "lettering") { // a <lettering> is text used as a picture, the same in every language
            item.Set("kind", "text", element.Location);
        } else if (element.Tag != "form" && element.Tag != "item") {
            m_OnError(element.Location, Format("a package has no <{0}>", element.Tag));
            continue;
        }
        // The first item with a name stays; a second one is reported and does not enter Order, so
        // Order has no name twice.
        if (itemName.empty()) {
            m_OnError(element.Location, Format("a <{0}> needs a name", element.Tag));
        } else if (!package.Items.emplace(itemName, std::move(item)).second) {
            m_OnError(element.Location, Format("the name \"{0}\" is used twice", itemName));
        } else {
            package.Order.push_back(itemName);
        }
    }
    return package;
}

// An item of the package hides one with the same name in Common. Null means that neither has it.
const Element* Packages::TemplateFor(const Package& package, const std::string& name)
{
    if (const auto own = package.Items.find(name); own != package.Items.end()) return &own->second;
    const Package& common = Open("Common");
    const auto shared = common.Items.find(name);
    return shared == common.Items.end() ? nullptr : &shared->second;
}

// Returns true if the template uses itself, directly or through other templates: filling it in would never end.
bool Packages::ContainsItself(Package& package, const std::string& name)
{
    const auto [known, isNew] = package.Recursive.try_emplace(name, false);
    if (!isNew) return known->second;
    std::set<std::string> seen;
    std::vector<const Element*> left{TemplateFor(package, name)};
    while (!left.empty()) {
        const Element* element = left.back();
        left.pop_back();
        for (const Element& child : element->Children) {
            left.push_back(&child);
            if (!IsTemplate(child.Tag)) continue;
            if (child.Tag == name) return known->second = true;
            const Element* model = TemplateFor(package, child.Tag);
            // `seen` lets the search enter another template once, so it ends even if others form a
            // circle. Example: Row uses Cell and Cell uses Row; starting at Row, Cell is entered
            // and its child Row gives true.
            if (model && seen.insert(child.Tag).second) left.push_back(model);
        }
    }
    return false;
}

// Replaces the templates in the element and below it. The depth grows with each template inside a
// template, not with plain nesting, so 21 replacements can follow each other before the limit of
// 20 is passed.
Element Packages::Fill(Package& package, Element element, int depth)
{
    if (IsTemplate(element.Tag)) {
        const Element* model = TemplateFor(package, element.Tag);
        if (!model || depth > 20 || ContainsItself(package, element.Tag)) {
            m_OnError(element.Location, Format(model ? "<{0}> contains itself" : "no template <{0}>", element.Tag));
            // Make knows this tag, so the rest of the form can still be built, and the attributes
            // meant for the template cause no further messages.
            element.Tag = "box";
            element.Attributes.clear();
            return element;
        }
        // The template's outermost element may be a template use too, so the result goes through
        // Fill again.
        return Fill(package, FillTemplate(*model, element), depth + 1);
    }
    for (Element& child : element.Children) child = Fill(package, std::move(child), depth);
    return element;
}

bool Packages::Has(const std::string& package, const std::string& name) { return Open(package).Items.contains(name); }

std::vector<std::string> Packages::FormsOf(const std::string& package)
{
    std::vector<std::string> forms;
    const Package& opened = Open(package);
    for (const std::string& name : opened.Order) {
        if (opened.Items.find(name)->second.Tag == "form") forms.push_back(name);
    }
    return forms;
}

std::shared_ptr<const Node> Packages::Find(const std::string& packageName, const std::string& name)
{
    Package& package = Open(packageName);
    if (const auto made = package.Nodes.find(name); made != package.Nodes.end()) return made->second;
    const auto item = package.Items.find(name);
    if (item == package.Items.end()) return nullptr;
    // Making holds the items under construction. If a list inside item A names A as its item,
    // MakeList gets back here before A is finished; the insert fails and null ends the recursion.
    if (!package.Making.insert(name).second) {
        m_OnError(item->second.Location, Format("\"{0}\" contains itself", name));
        return nullptr;
    }
    Element filled = FillTemplate(item->second, Element{});
    filled.Location = item->second.Location;
    // The stack starts empty, so conditions in a named item cannot use page sets of the form
    // around it. Items written inside a list can, because MakeList passes its own ancestors on.
    std::vector<const Node*> ancestors;
    std::shared_ptr<Node> node = Make(package, Fill(package, std::move(filled), 0), ancestors);
    node->Name = name;
    package.Making.erase(name);
    package.Nodes[name] = node;
    return node;
}

void Packages::Check(const std::string& name)
{
    for (const std::string& item : Open(name).Order) Find(name, item);
}

// Returns false if the name is no property, and leaves the message to Make, which knows the
// element's tag.
bool Packages::SetProp(Props& props, const Attribute& attribute, const ErrorHandler& onError) const
{
    const std::string& name = attribute.Name;
    struct Side {
        AxisLayout Props::*Axis;
        Offset AxisLayout::*End;
    };
    static const std::map<std::string_view, Side> sides{
        {"x", {&Props::LayoutX, &AxisLayout::Near}},    {"right", {&Props::LayoutX, &AxisLayout::Far}},
        {"cx", {&Props::LayoutX, &AxisLayout::Middle}}, {"w", {&Props::LayoutX, &AxisLayout::Size}},
        {"y", {&Props::LayoutY, &AxisLayout::Near}},    {"bottom", {&Props::LayoutY, &AxisLayout::Far}},
        {"cy", {&Props::LayoutY, &AxisLayout::Middle}}, {"h", {&Props::LayoutY, &AxisLayout::Size}}};
    static const std::map<std::string_view, float Props::*> numbers{
        {"alpha", &Props::Alpha}, {"scale", &Props::Scale}, {"rot", &Props::Rot}, {"amount", &Props::Amount}};
    static const std::map<std::string_view, bool Props::*> flags{
        {"grey", &Props::IsGrey}, {"sheen", &Props::HasSheen}, {"wrap", &Props::IsWrapped}};
    static const std::map<std::string_view, std::string Props::*> texts{
        {"key", &Props::Key}, {"text", &Props::Text}, {"src", &Props::Src}};

    if (const auto side = sides.find(name); side != sides.end()) {
        // `Axis` picks the layout and `End` the value in it, so "right" writes props.LayoutX.Far.
        props.*side->second.Axis.*side->second.End = OffsetOf(attribute, onError);
    } else if (const auto number = numbers.find(name); number != numbers.end()) {
        props.*number->second = ReadFloat(attribute, attribute.Value, onError);
    } else if (const auto flag = flags.find(name); flag != flags.end()) {
        props.*flag->second = IsYes(attribute);
    } else if (const auto text = texts.find(name); text != texts.end()) {
        props.*text->second = attribute.Value;
    } else if (name == "color") {
        props.Color = props.Style.Color = m_Theme.ColorOf(attribute, attribute.Value, onError);
        props.HasOwnColor = true;
    } else if (name == "wipe") {
        props.Wipe = OneOf<WipeKind>(attribute, onError);
    } else if (name == "touch") {
        props.Touch = OneOf<Touching>(attribute, onError);
    } else if (name == "flow") {
        props.Flow = OneOf<Axis>(attribute, onError);
    } else if (name == "align") {
        props.Align = OneOf<Align>(attribute, onError);
    } else if (name == "gap") {
        // "10 4" gives GapX 10 and GapY 4, "10" gives 10 for both, an empty value 0 for both.
        const auto words = Words(attribute.Value);
        props.GapX = words.empty() ? 0 : ReadFloat(attribute, words[0], onError);
        props.GapY = words.size() > 1 ? ReadFloat(attribute, words[1], onError) : props.GapX;
    } else {
        return m_Theme.SetStyle(props.Style, attribute, onError) || m_Theme.SetSkin(props.Skin, attribute, onError);
    }
    return true;
}

namespace {
// Sorts skins and styles first: the other attributes change single values of them.
int Rank(const Attribute& attribute) { return attribute.Name == "skin" || attribute.Name == "style" ? 0 : 1; }
}

// Bit i of `changes` switches node.Changes[i] on: 5, binary 101, applies the changes 0 and 2.
// Where several set the same attribute, the last one wins.
Props Packages::PropsOf(const Node& node, uint32_t changes) const
{
    std::vector<Attribute> all = node.Attributes;
    for (size_t i = 0; i < node.Changes.size(); ++i) {
        if (!(changes >> i & 1)) continue;
        for (const Attribute& changed : node.Changes[i].Attributes) {
            std::erase_if(all, [&](const Attribute& one) { return one.Name == changed.Name; });
            all.push_back(changed);
        }
    }
    // The sort must be stable, so that the other attributes keep their order. With style after
    // color in the XML, the style is still applied first and color then replaces its colour.
    std::stable_sort(all.begin(), all.end(),
                     [](const Attribute& a, const Attribute& b) { return Rank(a) < Rank(b); });
    Props props;
    for (const Attribute& attribute : all) SetProp(props, attribute, Silent);
    return props;
}

// Takes the attributes that no change can alter later; Make tries the others as properties. The
// kind must be set before, because some names count for certain kinds only: `max` on a box gives
// false.
bool Packages::SetNode(Node& node, const Attribute& attribute)
{
    const std::string& name = attribute.Name;
    const auto number = [&] { return ReadFloat(attribute, attribute.Value, m_OnError); };
    if (name == "name") {
        node.Name = attribute.Value;
        if (node.Name.find('.') != std::string::npos)
            m_OnError(attribute.Location, Format("a name must not contain a point: \"{0}\"", node.Name));
    } else if (name == "show") {
        node.ShowCondition = ReadCondition(attribute, m_OnError);
    } else if (name == "pages") {
        // "state:2 tab" gives the page sets state, starting at page 2, and tab, starting at page
        // 0.
        for (const std::string_view word : Words(attribute.Value)) {
            const size_t colon = word.find(':');
            const int start = colon == word.npos ? 0 : int(ReadFloat(attribute, word.substr(colon + 1), m_OnError));
            node.Pages.push_back({std::string(word.substr(0, colon)), start});
        }
    } else if (name == "scroll") {
        node.ScrollableAxis = OneOf<Axis>(attribute, m_OnError);
        // A scrollable element is clipped too; a `clip` that follows in the XML can still change
        // this.
        node.IsClipped |= node.ScrollableAxis != Axis::None;
    } else if (name == "clip") {
        node.IsClipped = IsYes(attribute);
    } else if (name == "hole") {
        node.Hole = attribute.Value;
    } else if (name == "bleed") {
        node.Bleeds = IsYes(attribute);
    } else if (name == "effect") {
        node.Effect = int(number());
        if (!m_Source.HasEffect(node.Effect)) m_OnError(attribute.Location, Format("no effect {0}", node.Effect));
    } else if (name == "wait") {
        node.WaitsForEffect = IsYes(attribute);
    } else if (name == "reveals") {
        node.Reveals = attribute.Value;
    } else if (name == "back") {
        node.LeadsBack = IsYes(attribute);
    } else if (name == "sample") {
        node.Sample = attribute;
    } else if (name == "check" && node.Kind == Kind::Button) {
        node.IsCheck = IsYes(attribute);
    } else if (name == "sets" && node.Kind == Kind::Button) {
        node.PageToSelect = ReadCondition(attribute, m_OnError);
    } else if (name == "max" && node.Kind == Kind::Input) {
        node.MaxLetters = int(number());
    } else if (name == "cols" && node.Kind == Kind::List) {
        node.Columns = std::max(int(number()), 1);
    } else if (name == "snap" && node.Kind == Kind::List) {
        node.IsSnapping = IsYes(attribute);
    } else if (name == "fit" && (node.Kind == Kind::List || node.Kind == Kind::Box)) {
        node.IsFitting = IsYes(attribute);
    } else if (name != "item" || node.Kind != Kind::List) {
        return false;
    }
    return true;
}

void Packages::CheckCondition(const std::vector<const Node*>& ancestors, const Condition& condition,
                              const FileLocation& location)
{
    const bool isKnown = std::any_of(ancestors.begin(), ancestors.end(), [&](const Node* node) {
        return std::any_of(node->Pages.begin(), node->Pages.end(),
                           [&](const PageSet& pages) { return pages.Name == condition.PageSetName; });
    });
    if (!isKnown)
        m_OnError(location, Format("no page set \"{0}\" on this element or its parents", condition.PageSetName));
}

void Packages::CheckValue(const Attribute& attribute)
{
    if (attribute.Value.empty()) return;
    if (attribute.Name == "key" && !m_Source.HasText(attribute.Value))
        m_OnError(attribute.Location, Format("no text \"{0}\"", attribute.Value));
    if (attribute.Name != "src") return;
    const size_t slash = attribute.Value.find('/');
    // A picture can also be an item of a package. HasPicture is asked first, because Has may have
    // to read that package.
    if (slash == std::string::npos || (!m_Source.HasPicture(attribute.Value) &&
                                       !Has(attribute.Value.substr(0, slash), attribute.Value.substr(slash + 1))))
        m_OnError(attribute.Location, Format("no picture \"{0}\"", attribute.Value));
}

namespace {
// Goes through unnamed elements but stops at named ones, whose content has names of its own: for
// an unnamed box with Title and a Row that contains another Title, it finds the first Title and
// Row.
void CollectNames(const Node& node, std::vector<const Node*>& named)
{
    for (const auto& child : node.Children) {
        if (child->Name.empty())
            CollectNames(*child, named);
        else
            named.push_back(child.get());
    }
}

std::optional<Kind> KindOf(const std::string& tag)
{
    static const std::map<std::string_view, Kind> kinds{
        {"box", Kind::Box},   {"form", Kind::Box},      {"item", Kind::Box},
        {"text", Kind::Text}, {"pic", Kind::Pic},       {"list", Kind::List},
        {"bar", Kind::Bar},   {"button", Kind::Button}, {"input", Kind::Input}};
    const auto found = kinds.find(tag);
    return found == kinds.end() ? std::nullopt : std::optional(found->second);
}
}

void Packages::CheckNames(const Package& package, const Node& node)
{
    std::vector<const Node*> named;
    CollectNames(node, named);
    std::map<std::string_view, const Node*> names;
    const std::string file = "ui/" + package.Name + ".xml";
    for (const Node* child : named) {
        // Skips elements that come from a template. Their names may repeat, because their paths also contain the name
        // of the element that uses the template.
        if (*child->Location.File != file) continue;
        const Node*& first = names[child->Name];
        if (first && first->Location.Line != child->Location.Line)
            m_OnError(child->Location, Format("two elements in the same parent have the name \"{0}\"", child->Name));
        first = child;
    }
}

// `element` must come from Fill, as a template's tag would be reported as unknown. `ancestors` is
// a stack of the nodes from the outermost one to the parent.
std::unique_ptr<Node> Packages::Make(Package& package, const Element& element, std::vector<const Node*>& ancestors)
{
    auto node = std::make_unique<Node>();
    node->Location = element.Location;
    if (const auto kind = KindOf(element.Tag))
        node->Kind = *kind;
    else
        m_OnError(element.Location, Format("no element <{0}>", element.Tag));

    // Sets the attribute on a Props that is thrown away, to learn whether the name is known. The
    // attribute itself is kept, since PropsOf needs it to apply changes.
    const auto take = [&](std::vector<Attribute>& attributes, const Attribute& attribute) {
        Props tried;
        if (!SetProp(tried, attribute, m_OnError)) {
            m_OnError(attribute.Location, Format("<{0}> has no \"{1}\"", element.Tag, attribute.Name));
        } else {
            attributes.push_back(attribute);
            CheckValue(attribute);
        }
    };
    for (const Attribute& attribute : element.Attributes) {
        if (!SetNode(*node, attribute)) take(node->Attributes, attribute);
    }
    // The node itself is on the stack, so its conditions can use its own page sets; they are
    // checked after the loop because `pages` may follow `show` in the XML.
    ancestors.push_back(node.get());
    if (node->ShowCondition) CheckCondition(ancestors, *node->ShowCondition, element.Find("show")->Location);
    if (node->PageToSelect) CheckCondition(ancestors, *node->PageToSelect, element.Find("sets")->Location);

    for (const Element& child : element.Children) {
        if (child.Tag == "on") {
            Node::Change change;
            for (const Attribute& attribute : child.Attributes) {
                if (attribute.Name == "if")
                    change.If = ReadCondition(attribute, m_OnError).value_or(Condition{});
                else if (attribute.Name == "fade")
                    change.Fade = ReadFloat(attribute, attribute.Value, m_OnError);
                else
                    take(change.Attributes, attribute);
            }
            CheckCondition(ancestors, change.If, child.Location);
            // The position in Changes is the bit number that PropsOf expects.
            node->Changes.push_back(std::move(change));
        } else if (child.Tag == "motion") {
            node->Motions.push_back(m_Theme.ReadMotion(child, m_OnError));
            if (node->Motions.back().Trigger)
                CheckCondition(ancestors, *node->Motions.back().Trigger, child.Location);
        } else if (node->Kind != Kind::List) {
            node->Children.push_back(Make(package, child, ancestors));
        } else if (child.Tag != "sample" && child.Tag != "item") {
            m_OnError(child.Location, Format("a list can only contain items, not <{0}>", child.Tag));
        }
    }
    // Runs while the node is still on the stack, so that items written inside the list can use its
    // page sets.
    if (node->Kind == Kind::List) MakeList(package, element, *node, ancestors);
    ancestors.pop_back();
    node->Base = PropsOf(*node, 0);
    CheckNames(package, *node);
    return node;
}

// Items and ItemNames grow together, so the same index gives a cell and its name. The `item`
// attribute comes first, before the elements inside the list.
void Packages::MakeList(Package& package, const Element& element, Node& node, std::vector<const Node*>& ancestors)
{
    if (const Attribute* item = element.Find("item")) {
        const bool isOwn = package.Items.contains(item->Value);
        if (auto found = Find(isOwn ? package.Name : "Common", item->Value)) {
            node.Items.push_back(std::move(found));
            node.ItemNames.push_back(item->Value);
        } else {
            m_OnError(item->Location, Format("no item \"{0}\"", item->Value));
        }
    }
    for (const Element& child : element.Children) {
        if (child.Tag == "item") {
            Element cell = child;
            // `kind` becomes the tag before Fill runs, so it can also name a template. An item of
            // kind button becomes a button, one without a kind a box.
            cell.Tag = child.Get("kind", "box");
            cell.Drop("kind");
            cell.Drop("name"); // this name only says which item a row uses; it is not the cell's own name
            node.Items.push_back(Make(package, Fill(package, std::move(cell), 0), ancestors));
            node.ItemNames.push_back(child.Get("name"));
        } else if (child.Tag == "sample") {
            node.Samples.push_back({child.Attributes});
        }
    }
    if (node.Items.empty()) m_OnError(element.Location, "a list needs an item");
}

}
