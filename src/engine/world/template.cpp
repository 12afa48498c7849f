/*
 * Turns JSON into a tree of template nodes, and such trees into live objects. Reading is strict
 * and fails on a malformed node, while creation logs a bad component and carries on. Creation has
 * a fixed order: Fill builds the objects with their components, ResolvePathRefs then turns stored
 * paths into references, and CompleteObject calls OnCreate last, when the whole tree can be used.
 * References are resolved through the components' normal field visit, with an archive that
 * PutPathRef recognises.
 */
#include "engine/world/template.h"

#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/base/registry.h"
#include "engine/world/nav_mesh.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"

namespace engine {

namespace {

Vec3 ReadVector(const Json& json)
{
    Vec3 v;
    ReadJson(json, v);
    return v;
}

Template::Node ReadNode(const Json& json, int depth)
{
    // The top node has depth 0, so 200 levels below it are accepted and the next one fails. Fill
    // recurses over the same tree, so this also limits its depth.
    if (depth > 200) Fail("objects are nested too deeply");
    if (json.Kind != JsonKind::Object) Fail("line {0}: an object was expected", json.Line);
    Template::Node node;
    for (const auto& [key, value] : json.Members) {
        if (key == "name") {
            node.Name = value.Text;
        } else if (key == "tag") {
            node.Tag = Name(value.Text);
        } else if (key == "layer") {
            node.Layer = Name(value.Text);
        } else if (key == "off") {
            // Only the JSON value true switches the object off; a number or a text leaves it
            // active.
            node.IsInactive = value.Kind == JsonKind::True;
        } else if (key == "at") {
            node.Position = ReadVector(value);
        } else if (key == "turn") {
            node.Rotation = Euler(ReadVector(value));
        } else if (key == "scale") {
            node.Scale = ReadVector(value);
        } else if (key == "has") {
            for (const auto& [none, part] : value.Members) {
                // The two members are read by position, not by key: first the class, then its
                // fields. The fields stay JSON here, because the component is only created in
                // Fill, anew for each copy.
                if (part.Members.size() != 2) Fail("line {0}: a class and its fields were expected", part.Line);
                node.Components.push_back({part.Members[0].second.Text, part.Members[1].second});
            }
        } else if (key == "in") {
            for (const auto& [none, child] : value.Members) node.Children.push_back(ReadNode(child, depth + 1));
        } else {
            Fail("line {0}: an object has no \"{1}\"", value.Line, key);
        }
    }
    return node;
}

}

std::shared_ptr<Template> Template::Read(const std::string& name, std::string_view bytes)
{
    auto read = std::make_shared<Template>();
    read->Name = name;
    read->Top = ReadNode(ParseJson(bytes), 0);
    return read;
}

namespace {

// Expects an object that BeginObject has just made. Children are begun after the components of
// their parent, so creation numbers follow the file from top to bottom, each child with its whole
// subtree before the next child.
void Fill(SceneObject& object, const Template::Node& node, const std::string& file)
{
    const auto& classes = The<Registry<Component>>();
    if (!node.Tag.IsEmpty()) object.SetTag(node.Tag);
    if (!node.Layer.IsEmpty()) object.SetLayer(node.Layer);
    if (node.IsInactive) object.SetActive(false);
    object.SetLocalPosition(node.Position);
    object.SetLocalRotation(node.Rotation);
    object.SetLocalScale(node.Scale);
    for (const Template::ComponentData& part : node.Components) {
        // Report missing or invalid components, and create the others.
        if (!classes.Has(part.Class)) {
            LogOnce(Level::Error, "{0}: {1}: there is no component {2}", file, object.Path(), part.Class);
            continue;
        }
        std::unique_ptr<Component> component = classes.Make(part.Class);
        std::vector<Problem> problems;
        // Problems with fields are collected instead of ending the creation, so the component is
        // added even if some of its fields were wrong.
        ReadJson(part.Fields, *component, FieldCheck::Known, &problems);
        for (const Problem& problem : problems)
            LogOnce(Level::Error, "{0}: {1}: {2}: {3}", file, object.Path(), part.Class, problem.Text);
        object.Add(std::move(component));
    }
    for (const Template::Node& child : node.Children)
        Fill(The<World>().BeginObject(child.Name, &object), child, file);
}

// Visits the fields of a component to resolve its PathRef members; ignores all other fields.
class PathRefResolver : public Archive {
public:
    PathRefResolver(SceneObject& object, std::span<SceneObject* const> tops) : m_Object(object), m_Tops(tops) {}

    // Accepts "../Box" (relative to the object) and "/Points/A" (from the top of the scene or template).
    SceneObject* Find(std::string_view path) const
    {
        // Without a leading slash, the object itself follows the path.
        if (!path.starts_with('/')) return m_Object.Find(path);
        path.remove_prefix(1);
        // For "/Points/A", `path` is now "Points/A" and `first` is "Points". For "/Points" there
        // is no further slash, so `first` is the whole path and the top object itself is the
        // result.
        const std::string_view first = path.substr(0, path.find('/'));
        for (SceneObject* top : m_Tops) {
            if (top->Name() != first) continue;
            if (first.size() == path.size()) return top;
            // Several top objects can have the same name. If the rest of the path is not below
            // this one, the next one is tried.
            if (SceneObject* found = top->Find(path.substr(first.size() + 1))) return found;
        }
        return nullptr;
    }
    std::string ObjectPath() const { return m_Object.Path(); }

    // Acts as a writing archive that writes nothing: the fields keep their values, and lists and
    // maps keep the counts passed in, so that references inside them are reached too.
    bool IsReading() const override { return false; }
    bool BeginField(const char*) override { return true; }
    void Value(bool&) override {}
    void Value(int&) override {}
    void Value(int64_t&) override {}
    void Value(float&) override {}
    void Value(double&) override {}
    void Value(std::string&) override {}
    void Value(DateTime&) override {}
    void Value(TimeSpan&) override {}
    void Value(Color&) override {}
    void Floats(std::span<float>) override {}
    void Enum(int&, std::span<const std::string_view>) override {}
    int BeginList(int count, int) override { return count; }
    int BeginMap(int count) override { return count; }
    void Key(int, std::string&) override {}
    bool Null(bool isNull) override { return isNull; }

private:
    SceneObject& m_Object;
    std::span<SceneObject* const> m_Tops;
};

// Needs the complete tree, because a path can lead to an object that comes later in the file.
// `tops` stays the same at all depths, so absolute paths start from the same place everywhere.
void ResolvePathRefs(SceneObject& object, std::span<SceneObject* const> tops)
{
    for (const auto& component : object.Components()) {
        PathRefResolver resolver(object, tops);
        component->Fields(resolver);
    }
    for (SceneObject* child : object.Children()) ResolvePathRefs(*child, tops);
}

}

SceneObject& World::Make(const Template& from, SceneObject* parent, std::unique_ptr<Component> first)
{
    SceneObject& object = BeginObject(from.Top.Name, parent);
    const bool isEntity = first != nullptr;
    if (isEntity) object.Add(std::move(first));
    Fill(object, from.Top, from.Name);
    if (isEntity) object.SetActive(false); // the entity activates it after setting its position
    // The children serve as tops, so "/Points/A" starts at a child "Points" of the template's top
    // object. The name of the top object itself is not part of an absolute path.
    ResolvePathRefs(object, object.Children());
    CompleteObject(object);
    return object;
}

void World::MakeScene(const Template& from)
{
    // Topmost objects have no parent. The scene's own node only becomes one of them if it has components.
    std::vector<SceneObject*> tops;
    if (!from.Top.Components.empty()) {
        Template::Node alone = from.Top;
        // Without this, Fill would create the children below the scene's own node, and the loop
        // below would create them again as topmost objects.
        alone.Children.clear();
        tops.push_back(&BeginObject(alone.Name));
        Fill(*tops.back(), alone, from.Name);
    }
    for (const Template::Node& node : from.Top.Children) {
        tops.push_back(&BeginObject(node.Name));
        Fill(*tops.back(), node, from.Name);
    }
    // This waits until all topmost objects are filled, since a path in one of them can lead into
    // another.
    for (SceneObject* top : tops) ResolvePathRefs(*top, tops);
    // A scene "town.json" gets "town.walk". If the name has no dot, rfind returns npos and the
    // ending is added to the whole name.
    const std::string walk = from.Name.substr(0, from.Name.rfind('.')) + ".walk";
    if (!m_Scenes.empty() && The<Assets>().Has(walk)) {
        const Asset<NavMesh> mesh = The<Assets>().LoadNow<NavMesh>(walk);
        // The pointer leads to the mesh but shares ownership of a copy of the asset handle, so the
        // handle lives as long as anyone holds the mesh.
        if (mesh) m_Scenes.back().NavMesh = {std::make_shared<Asset<NavMesh>>(mesh), mesh.Get()};
        The<Navigation>().SetMesh(m_Scenes.back().NavMesh);
    }
    CompleteObject(tops);
}

// Any other archive treats the reference as a plain string, which is how the path gets in from
// JSON before the resolver comes. An empty path is skipped without a message and leaves the
// reference as it was.
void detail::PutPathRef(Archive& a, std::string& path, const std::string& type,
                        const std::function<bool(SceneObject*)>& take)
{
    const auto* resolver = dynamic_cast<PathRefResolver*>(&a);
    if (!resolver) return a.Value(path);
    if (!path.empty() && !take(resolver->Find(path)))
        LogOnce(Level::Error, "{0}: there is no {1} at \"{2}\"", resolver->ObjectPath(), type, path);
}

}
