/*
 * Builds trees of nodes from the JSON of content files, checks the references in them and writes
 * them as compact JSON for the game. Reader fills one node and calls itself for the children under
 * "in". A "use" leads through ReadObject to a complete tree of another file, which the keys beside
 * it then change. PackObject does this for one source file and writes the results. Wrong content
 * is reported to the job and reading goes on, so one run can show several mistakes.
 */
#include "pack/objects.h"

#include "engine/base/fields.h"
#include "engine/base/lists.h"
#include "pack/components.h"
#include "pack/pieces.h"
#include "pack/scenery.h"
#include "pack/unreadable.h"
#include "pack/weapon_models.h"

#include <algorithm>

namespace pack {

using namespace engine;

namespace {

void AppendJson(std::string& out, const Json& json)
{
    switch (json.Kind) {
    case engine::JsonKind::Null: out += "null"; return;
    case engine::JsonKind::True: out += "true"; return;
    case engine::JsonKind::False: out += "false"; return;
    // The number is copied as it was written, so it is not rounded on the way.
    case engine::JsonKind::Number: out += json.Text; return;
    case engine::JsonKind::Text: AppendJsonText(out, json.Text); return;
    default: break;
    }
    const bool isObject = json.Kind == engine::JsonKind::Object;
    out += isObject ? '{' : '[';
    for (const auto& [name, member] : json.Members) {
        // The address tells the first member from the others, because equal values can occur twice
        // in a list.
        if (&member != &json.Members.front().second) out += ',';
        if (isObject) {
            AppendJsonText(out, name);
            out += ':';
        }
        AppendJson(out, member);
    }
    out += isObject ? '}' : ']';
}

void ForgetLines(Json& json)
{
    json.Line = 0;
    for (auto& [name, member] : json.Members) ForgetLines(member);
}
void ForgetLines(Node& node)
{
    for (ComponentData& component : node.Components) ForgetLines(component.Fields);
    for (Node& child : node.Children) ForgetLines(child);
}

// Keeps references to the file name and to the extra keys, so both must outlive it. ReadNode uses
// it as a temporary for this reason.
class Reader {
public:
    Reader(Job& job, const std::string& file, const ExtraKey& extra) : m_Job(job), m_File(file), m_Extra(extra) {}

    void Read(const Json& json, Node& node, bool isTop)
    {
        if (json.Kind != engine::JsonKind::Object) return ReportError(json, "an object was expected");
        // This must come first, because it replaces the whole node and would wipe out keys read
        // earlier.
        if (const Json* use = json.Find("use")) IncludeObject(*use, node);
        if (const Json* has = json.Find("has")) { // read "has" before "model", which needs a component
            for (const auto& [component, fields] : has->Members) AddComponent(component, fields, node);
        }
        // The other keys are read in the order of Members. A "model" that comes before "in"
        // therefore sees the children from "use", but not those that "in" is going to create.
        for (const auto& [key, value] : json.Members) {
            if (key == "use" || key == "has") continue;
            if (key == "at") {
                ReadPosition(value, node.Position);
            } else if (key == "turn") {
                ReadRotation(value, node.Rotation);
            } else if (key == "scale") {
                ReadScale(value, node.Scale);
            } else if (key == "tag") {
                node.Tag = Text(key, value);
            } else if (key == "layer") {
                node.Layer = Text(key, value);
            } else if (key == "off") {
                if (!value.IsBool()) ReportError(value, "off: true or false was expected");
                // "off": false is useful too: it switches on an object that is inactive in the
                // file named by "use".
                node.IsInactive = value.Kind == engine::JsonKind::True;
            } else if (key == "model") {
                SetModel(Text(key, value), value, node);
            } else if (key == "in") {
                // A path that exists already, for example from "use", leads to that child, and the
                // keys change it. Missing steps are created.
                for (const auto& [path, child] : value.Members) Read(child, node.GetOrCreate(path), false);
            } else if (!isTop || !m_Extra || !m_Extra(key, value)) {
                ReportError(value, Format("there is no key {0}", key));
            }
        }
    }

private:
    void ReportError(const Json& value, const std::string& text) { m_Job.Error(m_File, value.Line, text); }

    // Returns the text even after an error, so that the caller can go on.
    std::string Text(const std::string& key, const Json& value)
    {
        if (value.Kind != engine::JsonKind::Text) ReportError(value, key + ": a text was expected");
        return value.Text;
    }

    void IncludeObject(const Json& use, Node& node)
    {
        const std::string file = "objects/" + Text("use", use) + ".json";
        if (!m_Job.Has(file)) return ReportError(use, Format("use: there is no object {0}", use.Text));
        // The files that are being included right now, outermost first. Each thread has its own
        // list, since jobs run in parallel. If A uses B and B uses A, the list grows to B, A; then
        // A asks for B again and the circle is reported instead of recursing without end.
        static thread_local std::vector<std::string> open;
        if (Contains(open, file)) return ReportError(use, Format("use: {0} uses itself", use.Text));
        open.push_back(file);
        // The name comes from the path in the file that says "use", and paths of components look
        // for this name, so it has to survive the replacement.
        const std::string name = node.Name;
        node = ReadObject(m_Job, use.Text);
        ForgetLines(node); // they are lines of another file
        node.Name = name;
        open.pop_back();
    }

    // Two numbers lie on the ground: [3, 4] becomes 3, 0, 4. After an error the position stays as
    // it was.
    void ReadPosition(const Json& value, Vec3& at)
    {
        std::vector<float> n;
        if (!ReadNumbers(value, n) || n.size() < 2 || n.size() > 3)
            ReportError(value, "at: [x, z] or [x, y, z] was expected");
        else
            at = n.size() == 2 ? Vec3{n[0], 0, n[1]} : Vec3{n[0], n[1], n[2]};
    }
    // A single number turns about the Y axis: 90 becomes 0, 90, 0.
    void ReadRotation(const Json& value, Vec3& turn)
    {
        std::vector<float> n;
        if (!ReadNumbers(value, n) || (n.size() != 1 && n.size() != 3))
            ReportError(value, "turn: degrees or [x, y, z] was expected");
        else
            turn = n.size() == 1 ? Vec3{0, n[0], 0} : Vec3{n[0], n[1], n[2]};
    }
    // A single number applies to all three axes: 2 becomes 2, 2, 2.
    void ReadScale(const Json& value, Vec3& scale)
    {
        std::vector<float> n;
        if (!ReadNumbers(value, n) || (n.size() != 1 && n.size() != 3))
            ReportError(value, "scale: a number or [x, y, z] was expected");
        else
            scale = n.size() == 1 ? Vec3{n[0], n[0], n[0]} : Vec3{n[0], n[1], n[2]};
    }

    // Adds a component or merges the fields into the one that the node has from "use". If that has
    // a = 1 and b = 2, and b = 3 is written here, the result is a = 1 and b = 3.
    void AddComponent(const std::string& component, const Json& fields, Node& node)
    {
        if (fields.Kind != engine::JsonKind::Object)
            return ReportError(fields, component + ": its fields were expected, in { }");
        // Checks just the fields written here, before they are merged, so that errors point to
        // this file.
        CheckComponent(m_Job, m_File, component, fields);
        ComponentData* part = node.FindComponent(component);
        if (!part) {
            node.Components.push_back({component, fields});
            return;
        }
        for (const auto& [name, value] : fields.Members) {
            const auto same = std::find_if(part->Fields.Members.begin(), part->Fields.Members.end(),
                                           [&](const auto& member) { return member.first == name; });
            if (same == part->Fields.Members.end())
                part->Fields.Members.emplace_back(name, value);
            else
                same->second = value;
        }
    }

    // Sets the model of the components that can show one: those of this node, or otherwise of the first child that
    // has any. false: no such component.
    bool SetFirstModel(const std::string& model, int line, Node& node)
    {
        bool isGiven = false;
        for (ComponentData& component : node.Components) {
            if (!HasField(component.Class, "model")) continue;
            // The component gets the line of the "model" key, because a later error about this
            // field should lead there.
            Json text = TextJson(model);
            text.Line = line;
            // The old field goes first; otherwise a model from "use" would stay in the list beside
            // the new one.
            std::erase_if(component.Fields.Members, [](const auto& member) { return member.first == "model"; });
            component.Fields.Members.emplace_back("model", text);
            isGiven = true;
        }
        // any_of stops at the first child that took the model. The search goes down into a child
        // before it tries the next one.
        return isGiven || std::any_of(node.Children.begin(), node.Children.end(),
                                      [&](Node& child) { return SetFirstModel(model, line, child); });
    }
    void SetModel(const std::string& model, const Json& value, Node& node)
    {
        std::string name = model;
        // A piece comes before a file of the same name, and gets the folder that tells the two
        // apart.
        if (FindPiece(model))
            name = "Pieces/" + model;
        else if (!HasModel(m_Job, model))
            ReportError(value, Format("model: there is no figure, piece or file {0}", model));
        if (SetFirstModel(name, value.Line, node)) return;
        // Nothing here or below can show a model, so this node itself gets a renderer.
        node.Components.push_back({"MeshRenderer", FieldsJson({{"model", TextJson(name)}})});
    }

    Job& m_Job;
    const std::string& m_File;
    const ExtraKey& m_Extra;
};

// Leaves out a value equal to its default. Whoever reads the text must assume the same defaults,
// which are also those of a new Node.
void AppendVector(std::string& out, const char* name, Vec3 value, Vec3 defaultValue)
{
    if (value != defaultValue) out += Format(",\"{0}\":[{1},{2},{3}]", name, value.X, value.Y, value.Z);
}

void AppendNode(std::string& out, const Node& node)
{
    out += "{\"name\":";
    AppendJsonText(out, node.Name);
    if (!node.Tag.empty()) {
        out += ",\"tag\":";
        AppendJsonText(out, node.Tag);
    }
    if (!node.Layer.empty()) {
        out += ",\"layer\":";
        AppendJsonText(out, node.Layer);
    }
    if (node.IsInactive) out += ",\"off\":true";
    AppendVector(out, "at", node.Position, {});
    AppendVector(out, "turn", node.Rotation, {});
    AppendVector(out, "scale", node.Scale, {1, 1, 1});
    if (!node.Components.empty()) {
        out += ",\"has\":[";
        // Components are pairs of class and fields in a list, not members of an object, so that a
        // class can occur more than once.
        for (const ComponentData& component : node.Components) {
            if (&component != &node.Components.front()) out += ',';
            out += '[';
            AppendJsonText(out, ClassOf(component.Class));
            out += ',';
            AppendJson(out, component.Fields);
            out += ']';
        }
        out += ']';
    }
    if (!node.Children.empty()) {
        out += ",\"in\":[";
        for (const Node& child : node.Children) {
            if (&child != &node.Children.front()) out += ",\n";
            AppendNode(out, child);
        }
        out += ']';
    }
    out += '}';
}

}

// Looks at direct children and returns the first of that name. The pointer becomes invalid when
// Children grows.
Node* Node::FindChild(std::string_view name)
{
    for (Node& child : Children) {
        if (child.Name == name) return &child;
    }
    return nullptr;
}

// Goes depth first: a match deep below the first child wins over the second child itself. The node
// on which it is called is not compared.
const Node* Node::FindInChildren(std::string_view name) const
{
    for (const Node& child : Children) {
        if (child.Name == name) return &child;
        if (const Node* found = child.FindInChildren(name)) return found;
    }
    return nullptr;
}

// On a node without children, "Body/Head" creates Body and then Head in it. Adding a child can
// move its siblings in memory, so a reference returned earlier for one of them must not be used
// afterwards.
Node& Node::GetOrCreate(std::string_view path)
{
    Node* node = this;
    for (const std::string_view step : Split(path, '/')) {
        Node* child = node->FindChild(step);
        if (!child) {
            child = &node->Children.emplace_back();
            child->Name = step;
        }
        node = child;
    }
    return *node;
}

// Compares the full name with its number, so "BoxCollider" and "BoxCollider#2" are two components.
ComponentData* Node::FindComponent(std::string_view component)
{
    const auto found = std::find_if(Components.begin(), Components.end(),
                                    [&](const ComponentData& part) { return part.Class == component; });
    return found == Components.end() ? nullptr : &*found;
}

void ReadNode(Job& job, const std::string& file, const Json& json, Node& node, const ExtraKey& extra)
{
    Reader(job, file, extra).Read(json, node, true);
}

void ReadNodeFile(Job& job, const std::string& file, Node& node, const ExtraKey& extra)
{
    // A "use" at the top of the file replaces the node but keeps this name.
    node.Name = Stem(file);
    ReadNode(job, file, ParseFile(job, file), node, extra);
}

namespace {
Node WithPieces(LayoutFile layout, const std::string& object)
{
    // The loose pieces become one child. The model name given here must match the asset
    // "Models/Objects/…" that PackObject writes.
    if (!layout.Pieces.IsEmpty()) layout.Top.Children.push_back(layout.Pieces.MakeNode(object, "Objects/" + object));
    return std::move(layout.Top);
}
}

// Does not write the joined model of the pieces; that is left to the job that packs this object.
Node ReadObject(Job& job, const std::string& object)
{
    return WithPieces(LayoutFile(job, "objects/" + object + ".json"), object);
}

namespace {

// Returns whether the game would find an object at this path. The last name can be at any depth below the others.
bool HasObjectAt(const Node& node, std::string_view path)
{
    const size_t slash = path.find('/');
    if (slash == path.npos) return node.FindInChildren(path) != nullptr;
    // Follows the first child of this name; a second one with the same name is not tried.
    const Node* child = node.FindChild(path.substr(0, slash));
    return child && HasObjectAt(*child, path.substr(slash + 1));
}

// Checks the paths in components: "/Points/A" begins at the top of the scene, "../A" at the parent of the component's
// object.
void CheckPaths(Job& job, const std::string& file, const Node& top, const Node& parent, const std::string& field,
                const Json& value)
{
    // Items of a list have no name and keep that of the list, so messages read like "Class.field".
    for (const auto& [name, member] : value.Members)
        CheckPaths(job, file, top, parent, name.empty() ? field : field + "." + name, member);
    const std::string_view path = value.Text;
    // Other texts, including paths that go up two levels, are not checked.
    const bool isAbove = path.starts_with("../") && !path.starts_with("../..");
    if (value.Kind != engine::JsonKind::Text || !(isAbove || path.starts_with('/'))) return;
    // Cuts off everything up to the first slash: "/Points/A" becomes "Points/A" and "../Look"
    // becomes "Look".
    if (!HasObjectAt(isAbove ? parent : top, path.substr(path.find('/') + 1)))
        job.Error(file, value.Line, Format("{0}: there is no object {1}", field, path));
}

void CheckPathsBelow(Job& job, const std::string& file, const Node& top, const Node& parent, const Node& node)
{
    for (const ComponentData& component : node.Components)
        CheckPaths(job, file, top, parent, component.Class, component.Fields);
    for (const Node& child : node.Children) CheckPathsBelow(job, file, top, node, child);
}

// Checks that the objects exist that a cutscene moves. Their paths begin at `node`, which has the cutscene.
void CheckCutscene(Job& job, const Node& node, const std::string& cutscene)
{
    const std::string file = "timelines/" + cutscene + ".json";
    const Json written = job.Has(file) ? ParseFile(job, file) : Json(); // CheckComponent reports a missing file
    const Json* tracks = written.Find("tracks");
    if (!tracks) return;
    for (const auto& [none, track] : tracks->Members) {
        const Json* object = track.Find("object");
        // A track without an object, or with an empty name, is skipped.
        if (object && !object->Text.empty() && !HasObjectAt(node, object->Text))
            job.Error(file, object->Line, Format("object: {0} has no object {1}", node.Name, object->Text));
    }
}

}

// The top has no parent, so it stands in for its own: "../A" in one of its components is looked up
// below the top.
void CheckPaths(Job& job, const std::string& file, const Node& top) { CheckPathsBelow(job, file, top, top, top); }

void CheckCutscenes(Job& job, const Node& node)
{
    for (const ComponentData& component : node.Components) {
        const Json* cutscene = component.Class == "Timeline" ? component.Fields.Find("film") : nullptr;
        if (cutscene) CheckCutscene(job, node, cutscene->Text);
    }
    for (const Node& child : node.Children) CheckCutscenes(job, child);
}

std::string NodeText(const Node& node)
{
    std::string text;
    AppendNode(text, node);
    return text;
}

Json NumberJson(float value)
{
    Json json;
    json.Kind = engine::JsonKind::Number;
    json.Text = NumberText(value);
    return json;
}

Json ListJson(std::initializer_list<float> values)
{
    Json json;
    json.Kind = engine::JsonKind::List;
    // Items get an empty name, by which CheckPaths knows them.
    for (const float value : values) json.Members.emplace_back("", NumberJson(value));
    return json;
}

Json TextJson(const std::string& text)
{
    Json json;
    json.Kind = engine::JsonKind::Text;
    json.Text = text;
    return json;
}

Json FieldsJson(std::initializer_list<std::pair<std::string, Json>> members)
{
    Json json;
    json.Kind = engine::JsonKind::Object;
    json.Members = members;
    return json;
}

// A single number counts as a list of one. An empty list succeeds with no numbers, so callers must
// check the size. After false, the numbers before the wrong item may remain.
bool ReadNumbers(const Json& json, std::vector<float>& numbers)
{
    numbers.clear();
    if (json.Kind == engine::JsonKind::Number) {
        numbers.push_back(ToFloat(json.Text));
        return true;
    }
    if (json.Kind != engine::JsonKind::List) return false;
    for (const auto& [name, member] : json.Members) {
        if (member.Kind != engine::JsonKind::Number) return false;
        numbers.push_back(ToFloat(member.Text));
    }
    return true;
}

namespace {
// Returns a hero who waits in a battle to be recruited: the same appearance, but without components for fighting.
Node Recruit(const Node& hero)
{
    Node recruit;
    recruit.Name = hero.Name;
    for (const ComponentData& component : hero.Components) {
        if (component.Class == "Oval") recruit.Components.push_back(component);
    }
    // The first child is taken as the appearance, so the order of children in a hero's file
    // matters. Tag, layer and position are not copied.
    if (!hero.Children.empty()) recruit.Children.push_back(hero.Children.front());
    return recruit;
}
}

void PackObject(Job& job)
{
    const std::string name = NameInFolder("objects/", job.Source());
    LayoutFile layout(job, job.Source());
    // The model has to be made before the next step, which moves the layout away.
    if (!layout.Pieces.IsEmpty())
        job.Write("Models/Objects/" + name + ".model", WriteModel(layout.Pieces.MakeModel()));
    const Node top = WithPieces(std::move(layout), name);
    CheckCutscenes(job, top);
    const std::string text = NodeText(top);
    // "Effects/Fire" keeps its folder, while "Door" becomes "Prefabs/Door.object".
    job.Write((name.starts_with("Effects/") ? name : "Prefabs/" + name) + ".object", text);
    if (name.starts_with("Weapon/")) { // the weapon's models for higher stars get the same components
        for (const int star : StarsWithNewModels) {
            const std::string stars = std::to_string(star);
            // The quotes belong to the searched text: "Bow" becomes "Bow3" for star 3, but
            // "BowString" stays as it is.
            job.Write("Prefabs/" + name + stars + ".object",
                      Replace(text, '"' + Stem(name) + '"', '"' + Stem(name) + stars + '"'));
        }
    }
    // "Role/Knight" gives a second asset, "Prefabs/RoleCompose/Knight.object".
    if (name.starts_with("Role/")) job.Write("Prefabs/RoleCompose/" + Stem(name) + ".object", NodeText(Recruit(top)));
}

}
