#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The XML elements of an interface package. Each element knows its file and line, so that every error can name them.
namespace engine::gui {

struct FileLocation {
    std::shared_ptr<const std::string> File;
    int Line = 0;
};

using ErrorHandler = std::function<void(const FileLocation&, const std::string&)>;

struct Attribute {
    std::string Name, Value;
    FileLocation Location;
};

struct Element {
    std::string Tag;
    std::vector<Attribute> Attributes;
    std::vector<Element> Children;
    FileLocation Location;

    const Attribute* Find(std::string_view name) const;
    std::string Get(std::string_view name, std::string_view fallback = "") const;
    void Set(const std::string& name, const std::string& value, const FileLocation& location);
    void Drop(std::string_view name);
};

// Parses XML and returns its root element. If `text` is invalid, calls `onError` and returns the part that could be
// read.
Element ReadElements(const std::string& file, std::string_view text, const ErrorHandler& onError);

// Replaces one use of a template by the template's content. In the template, `$key` and `$key|default` become the
// attributes of `use`. All other attributes and the children of `use` are added to the outermost element.
Element FillTemplate(const Element& model, const Element& use);

}
