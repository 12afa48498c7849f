#pragma once
#include "engine/base/json.h"
#include "engine/base/math.h"
#include "pack/job.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace pack {

using engine::Json;

// A component in a content file: its class, and the fields that differ from their defaults.
struct ComponentData {
    std::string Class; // "BoxCollider#2" is the second one of its class
    Json Fields;
};

// An object in a scene or template, with its children. Contains the objects that its key `use` names.
struct Node {
    std::string Name, Tag, Layer;
    bool IsInactive = false;
    engine::Vec3 Position, Rotation, Scale{1, 1, 1};
    std::vector<ComponentData> Components;
    std::vector<Node> Children;

    Node* FindChild(std::string_view name);
    const Node* FindChild(std::string_view name) const { return const_cast<Node*>(this)->FindChild(name); }
    const Node* FindInChildren(std::string_view name) const; // finds a node by name, at any depth
    Node& GetOrCreate(std::string_view path);                // returns the child at this path; creates it if missing
    ComponentData* FindComponent(std::string_view component);
    engine::Matrix Transform() const { return engine::Matrix::Of(Position, engine::Euler(Rotation), Scale); }
};

// Reads keys that only scenes have, such as "build". false: unknown key.
using ExtraKey = std::function<bool(const std::string& key, const Json& value)>;
void ReadNode(Job& job, const std::string& file, const Json& json, Node& node, const ExtraKey& extra = {});
// Reads a node from a file and gives it the file's name.
void ReadNodeFile(Job& job, const std::string& file, Node& node, const ExtraKey& extra = {});
Node ReadObject(Job& job, const std::string& object);
Node ReadScene(Job& job, const std::string& scene); // reads a scene without its pieces of scenery
// Reports paths in components, like "/Points/A" or "../Look", that lead to no object.
void CheckPaths(Job& job, const std::string& file, const Node& top);
void CheckCutscenes(Job& job, const Node& node); // reports tracks of cutscenes whose object does not exist
std::string NodeText(const Node& node);          // returns the node as text, as packed for the game

Json NumberJson(float value);
Json ListJson(std::initializer_list<float> values);
Json TextJson(const std::string& text);
Json FieldsJson(std::initializer_list<std::pair<std::string, Json>> members);
bool ReadNumbers(const Json& json, std::vector<float>& numbers); // false: `json` is no number or list of numbers

}
