#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// What people wrote in a package, with the line where it stands, so that every complaint can name its place.
namespace engine::gui {

struct Spot {
    std::shared_ptr<const std::string> File;
    int Line = 0;
};

using Complain = std::function<void(const Spot&, const std::string&)>;

struct Attribute {
    std::string Name, Value;
    Spot Where;
};

struct Element {
    std::string Tag;
    std::vector<Attribute> Attributes;
    std::vector<Element> Children;
    Spot Where;

    const Attribute* Find(std::string_view name) const;
    std::string Get(std::string_view name, std::string_view otherwise = "") const;
    void Set(const std::string& name, const std::string& value, const Spot& where);
    void Drop(std::string_view name);
};

// The root element; a text that is no XML is complained of, and what could be read is given.
Element ReadElements(const std::string& file, std::string_view text, const Complain& complain);

// One use of a template becomes what the template says: `$key` and `$key|otherwise` stand for the use's attributes,
// the others go to the outermost element, and so do the use's own children.
Element FillTemplate(const Element& model, const Element& use);

}
