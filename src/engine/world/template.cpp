#include "engine/world/template.h"

#include "engine/base/fields.h"
#include "engine/base/log.h"
#include "engine/base/registry.h"
#include "engine/world/world.h"

namespace engine {

std::shared_ptr<Template> Template::Read(const std::string&, std::string_view bytes)
{
    auto read = std::make_shared<Template>(Template{ParseJson(bytes)});
    if (read->Source.Is != Json::Kind::Object) Fail("an object was expected");
    return read;
}

namespace {

std::string Text(const Json& node, const char* key)
{
    const Json* value = node.Find(key);
    return value ? value->Text : "";
}

void Add(SceneObject& object, const Json& part)
{
    const std::string& name = part.Members.at(0).second.Text;
    std::unique_ptr<Component> component = The<Registry<Component>>().Make(name);
    if (part.Members.size() > 1) ReadJson(part.Members[1].second, *component);
    object.Add(std::move(component));
}

void Fill(const Json& node, SceneObject& object)
{
    Vec3 at, turn, scale{1, 1, 1};
    if (const Json* value = node.Find("at")) ReadJson(*value, at);
    if (const Json* value = node.Find("turn")) ReadJson(*value, turn);
    if (const Json* value = node.Find("scale")) ReadJson(*value, scale);
    object.SetLocalPosition(at);
    object.SetLocalRotation(Euler(turn.X, turn.Y, turn.Z));
    object.SetLocalScale(scale);
    if (node.Find("tag")) object.SetTag(Name(Text(node, "tag")));
    if (node.Find("layer")) object.SetLayer(Name(Text(node, "layer")));
    if (const Json* off = node.Find("off")) object.SetActive(off->Is != Json::Kind::True);
    if (const Json* has = node.Find("has")) {
        for (const auto& [none, part] : has->Members) Guard(object.Path(), [&] { Add(object, part); });
    }
    if (const Json* in = node.Find("in")) {
        for (const auto& [none, child] : in->Members) Fill(child, The<World>().Begin(Text(child, "name"), &object));
    }
}

}

SceneObject& World::Make(const Template& from, SceneObject* parent, std::unique_ptr<Component> first)
{
    SceneObject& object = Begin(Text(from.Source, "name"), parent);
    const bool isEntity = first != nullptr;
    if (isEntity) object.Add(std::move(first));
    Fill(from.Source, object);
    if (isEntity) object.SetActive(false); // until it is placed
    Complete(object);
    return object;
}

void World::MakeScene(const Template& from)
{
    std::vector<SceneObject*> tops;
    const Json* in = from.Source.Find("in");
    for (size_t i = 0; in && i < in->Members.size(); ++i) {
        const Json& child = in->Members[i].second;
        tops.push_back(&Begin(Text(child, "name")));
        Fill(child, *tops.back());
    }
    for (SceneObject* top : tops) Complete(*top);
}

}
