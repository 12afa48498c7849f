/*
 * Turns the text of a behaviour tree, and of the files it uses, into a TreeDefinition, and
 * collects problems with their lines instead of stopping at the first one. TreeReader walks the
 * JSON depth first and appends nodes and leaves; for each task with fields, a FieldReader goes
 * through the task's own Fields method. Pointers to variables, globals and other tasks are only
 * recorded as offsets within the task. Labels are resolved at the end of each use of a file,
 * variables after the last file. The functions at the end wrap the definition in a TreeAsset or
 * throw all problems as one error.
 */
#include "engine/base/asset_readers.h"
#include "engine/base/content_json.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/type_names.h"
#include "engine/trees/definition.h"
#include "engine/trees/tree.h"

namespace engine {

namespace {

using detail::NodeKind;
using detail::TreeDefinition;
using detail::TreeNode;
using detail::ValueType;

// A sequence has no name here, because it is written as a plain list. ReadNode relies on the order
// of NodeKind: kinds before Repeat take a list of nodes, Repeat and the kinds after it take a
// single node.
constexpr std::pair<std::string_view, NodeKind> Composites[] = {
    {"selector", NodeKind::Selector}, {"priority", NodeKind::Priority}, {"while", NodeKind::While},
    {"parallel", NodeKind::Parallel}, {"race", NodeKind::Race},         {"random", NodeKind::Random},
    {"repeat", NodeKind::Repeat},     {"not", NodeKind::Not},           {"try", NodeKind::Try}};

bool IsText(const Json& json, std::string_view beginning)
{
    return json.Kind == JsonKind::Text && json.Text.starts_with(beginning);
}

// While a tree is read, a line number is: number of the file × LinesPerFile + line in this file. This is necessary
// because a file can pass nodes to another file.
constexpr int LinesPerFile = 1 << 16;
// Takes the number of the file out of a combined location. The line must stay below LinesPerFile,
// or it would count as a line of the next file.
int FileOf(int location) { return location / LinesPerFile; }
int LineOf(int location) { return location % LinesPerFile; }

// One use of a file in the tree. A file that is used twice has separate labels for each use.
struct Source {
    // A field that names another task by its label. It is kept until the whole file has been read,
    // because the labelled task may come later than the field. `Fits` tells whether a task has the
    // class that the field's pointer needs.
    struct LabelUse {
        std::string Label, Field;
        int Leaf, Location;
        size_t Offset;
        bool (*Fits)(Task*);
    };
    int File = 0;
    std::string UsedIn; // line that uses this file: "zombie.json:31"; "": the tree's own file
    // Label without "@" → index in TreeDefinition::Leaves.
    std::map<std::string, int> Labels;
    std::vector<LabelUse> References;
};

// Builds one definition. The members gather nodes, variables and uses across all files, so a
// reader serves for a single call of Read.
class TreeReader {
public:
    TreeReader(const std::function<std::optional<std::string>(const std::string&)>& file, const Tasks& tasks,
               std::vector<TreeProblem>& problems)
        : m_File(file), m_Tasks(tasks), m_Problems(problems)
    {}

    std::shared_ptr<const TreeDefinition> Read(const std::string& name)
    {
        // The caller's list may already contain problems of other trees; only those added from
        // here on make this tree fail.
        const size_t before = m_Problems.size();
        // ReadFile returns false before it adds the name to Files. Report therefore gets the name
        // directly: location 0 would look up Files[0], which does not exist yet.
        if (!ReadFile(name, nullptr, {})) Report({}, 0, "the file is missing", name);
        // Runs even if there are problems already, so that the caller gets those of the variables
        // in the same pass.
        ResolveVariables();
        if (m_Problems.size() != before) return nullptr;
        m_Tree->CalculateOffsets();
        return m_Tree;
    }

    // Adds a problem at a combined location. "(used in …)" is added only if the location lies in
    // the file of `source`: a node that was passed in through "with" has a location in another
    // file, for which that chain of uses would be wrong.
    void Report(const Source& source, int location, const std::string& text, const std::string& file = "")
    {
        TreeProblem problem{file.empty() ? m_Tree->Files[size_t(FileOf(location))] : file, LineOf(location), text};
        if (!source.UsedIn.empty() && FileOf(location) == source.File)
            problem.Text += " (used in " + source.UsedIn + ")";
        // A node that "with" inserts in several places is read several times and would repeat its
        // problems.
        const auto isSame = [&](const TreeProblem& other) {
            return other.File == problem.File && other.Line == problem.Line && other.Text == problem.Text;
        };
        if (std::none_of(m_Problems.begin(), m_Problems.end(), isSame)) m_Problems.push_back(std::move(problem));
    }

    // Binds a field of the leaf that was read last to a global or a variable. Variables are checked later, when all
    // files have been read.
    void BindVariable(Source& source, const std::string& variable, const std::string& field, int location,
                      size_t offset, const ValueType& type)
    {
        // ReadTask adds the leaf before it reads the fields, so the last leaf is the one that owns
        // this field.
        const int leaf = int(m_Tree->Leaves.size()) - 1;
        const std::string origin = m_Tree->Leaves.back().Name + ": " + field;
        if (variable.starts_with("$$")) {
            // Types are compared by the address of their ValueType, so each type needs exactly one
            // such object. The binding is complete at once, because globals come from Tasks and
            // not from the tree files.
            const ValueType* global = m_Tasks.FindGlobal(variable.substr(2));
            if (!global)
                Report(source, location, Format("{0}: there is no global {1}", origin, variable));
            else if (global != &type)
                Report(source, location, Mismatch(origin, variable, *global, type));
            else
                m_Tree->GlobalBindings.push_back({leaf, offset, Name(variable.substr(2)), global});
            return;
        }
        // File and UsedIn are copied, because the Source belongs to one call of ReadFile and is
        // gone when ResolveVariables reports problems.
        m_Uses.push_back({variable.substr(1), origin, source.UsedIn, source.File, location, leaf, offset, &type});
    }

private:
    // A variable from the "variables" of a file. Its index in m_Variables is also its index in
    // TreeDefinition::Variables.
    struct ListedVariable {
        std::string Name;
        Json Default;
        int File;
    };
    // A field that names a variable, with all that is needed to bind it or to report it later.
    struct VariableUse {
        std::string Variable, Field, UsedIn;
        int File, Location, Leaf;
        size_t Offset;
        const detail::ValueType* Type;
    };

    static std::string Mismatch(const std::string& origin, const std::string& variable, const ValueType& is,
                                const ValueType& wanted)
    {
        return Format("{0}: {1} is {2}, not {3}", origin, variable, TypeName(is.Info), TypeName(wanted.Info));
    }

    // Reads one use of a file and appends its nodes at the current end of the tree. `with` holds
    // the values passed to the file, or null; `from` is the chain of uses for messages. Returns
    // false only if the file was not found; other problems are reported here and return true, so
    // that the caller does not add a second message.
    bool ReadFile(const std::string& name, const Json* with, const std::string& from)
    {
        const std::optional<std::string> text = m_File(name);
        if (!text) return false;
        Source source;
        source.UsedIn = from;
        const auto known = std::find(m_Tree->Files.begin(), m_Tree->Files.end(), name);
        // For a new file this is the index that it gets in the next line. A file that is used
        // again keeps its number, so its locations stay the same.
        source.File = int(known - m_Tree->Files.begin());
        if (known == m_Tree->Files.end()) m_Tree->Files.push_back(name);
        const int firstLine = source.File * LinesPerFile;
        // A file that is still open would be read without end. If "a" uses "b" and "b" uses "a",
        // the open files are {0, 1} when "a" is asked for again. Two uses side by side are
        // allowed, because the first is closed before the second begins.
        if (std::count(m_OpenFiles.begin(), m_OpenFiles.end(), source.File) > 0) {
            Report(source, firstLine + 1, "the file uses itself");
            return true;
        }
        Json json;
        try {
            json = ParseJson(*text);
        } catch (const JsonError& error) {
            Report(source, firstLine + error.Line, error.what());
            return true;
        }
        // Must come before Replace: values in `with` already carry the location of the file that
        // wrote them and must not be shifted again.
        OffsetLines(json, firstLine);
        Json* tree = nullptr;
        for (auto& [key, value] : json.Members) {
            if (key == "tree" && json.Kind == JsonKind::Object)
                tree = &value;
            else if (key == "variables" && value.Kind == JsonKind::Object)
                ListVariables(source, value);
            else
                Report(source, value.Line, Format("\"{0}\" is neither \"tree\" nor \"variables\"", key));
        }
        if (!tree) {
            Report(source, json.Line, "\"tree\" is missing");
            return true;
        }
        if (with) {
            std::vector<bool> used(with->Members.size());
            // Done before any node is read, so the code that reads nodes and tasks sees the
            // inserted values as if they were written in this file.
            Replace(*tree, *with, used);
            for (size_t i = 0; i < used.size(); ++i) {
                if (!used[i])
                    Report(source, tree->Line, Format("this file does not use ${0}", with->Members[i].first));
            }
        }
        m_OpenFiles.push_back(source.File);
        // Inserted nodes are read with this file's `source` too, so their labels belong to this
        // use of the file and not to the file that passed them.
        ReadNode(*tree, source);
        m_OpenFiles.pop_back();
        ResolveLabels(source);
        return true;
    }

    // Called before the nodes are read, and thus before any file that these nodes use. The default
    // values cannot be read yet, because only the fields that use a variable give it a type.
    void ListVariables(const Source& source, const Json& variables)
    {
        for (const auto& [name, value] : variables.Members) {
            const auto isSame = [&name = name](const ListedVariable& listed) { return listed.Name == name; };
            // If several files list the variable, the default value of the outermost file is used; that file is read
            // first.
            if (std::none_of(m_Variables.begin(), m_Variables.end(), isSame))
                m_Variables.push_back({name, value, source.File});
        }
    }

    static void OffsetLines(Json& json, int firstLine)
    {
        json.Line += firstLine;
        for (auto& [name, member] : json.Members) OffsetLines(member, firstLine);
    }

    // Replaces "$Clip" with the value of "Clip" in `with`. An inserted node keeps its own line number; a simple value
    // gets the line of the field that it fills.
    void Replace(Json& json, const Json& with, std::vector<bool>& used)
    {
        // The whole text must match: with "Clip" given, "$Clip" is replaced, but "$Clip2" and the
        // global "$$Clip" are not. A name that `with` does not contain stays in place and is read
        // as a variable later. Only values are replaced, not the names of members.
        if (IsText(json, "$")) {
            for (size_t i = 0; i < with.Members.size(); ++i) {
                if (json.Text.compare(1, json.Text.npos, with.Members[i].first) != 0) continue;
                const int location = json.Line;
                json = with.Members[i].second;
                if (json.Members.empty()) json.Line = location;
                used[i] = true;
                // The inserted value is not searched again: a "$Clip" inside it was written by the
                // outer file and has that file's meaning.
                return;
            }
        }
        for (auto& [name, member] : json.Members) Replace(member, with, used);
    }

    // Returns an index and not a reference, because the vector may move its nodes while children
    // are added.
    size_t BeginNode(NodeKind kind)
    {
        m_Tree->Nodes.push_back({kind});
        return m_Tree->Nodes.size() - 1;
    }
    // Must be called after all descendants have been added and ended, and before the parent ends.
    // The loops over children jump from End to End; a child whose End is still 0 would send them
    // back to the start.
    void EndNode(size_t node)
    {
        TreeNode& ended = m_Tree->Nodes[node];
        ended.End = uint16_t(m_Tree->Nodes.size());
        if (ended.Kind == NodeKind::Task) return;
        // Parallel, Race, Random and Repeat never count as conditions. The other composites do if
        // all their children do. Direct children are enough, because each has already summed up
        // its own. If node 4 has the children 5 and 8, and 5 contains 6 and 7, then node 5 has End
        // 8 and the loop visits 5 and 8.
        ended.IsCondition = ended.Kind <= NodeKind::While || ended.Kind >= NodeKind::Not;
        for (size_t i = node + 1; i < ended.End; i = m_Tree->Nodes[i].End) {
            if (!m_Tree->Nodes[i].IsCondition) ended.IsCondition = false;
        }
    }

    // Reads a composite that takes a list. An empty list is a problem, but the node is still
    // ended, so that the parent can step over it.
    void ReadNodes(NodeKind kind, const Json& json, Source& source, const std::string& name)
    {
        const size_t node = BeginNode(kind);
        if (json.Kind != JsonKind::List || json.Members.empty())
            Report(source, json.Line, name + " needs a list of nodes");
        else
            for (const auto& [none, child] : json.Members) ReadNode(child, source);
        EndNode(node);
        if (kind != NodeKind::While) return;
        for (size_t i = node + 1; i < m_Tree->Nodes.size(); i = m_Tree->Nodes[i].End) {
            const TreeNode& child = m_Tree->Nodes[i];
            // In `while`, all children except the last must be conditions. The node has just
            // ended, so the child whose End is the size of the list is the last one. With `while`
            // at 1 and tasks at 2, 3 and 4, the size is 5: 2 and 3 are checked, 4 may be an
            // action.
            if (child.IsCondition || child.End == m_Tree->Nodes.size()) continue;
            // Leaves are in the order of their nodes, so this is the first task at or after the
            // child. It lies outside the child if the child has no task, for example because its
            // task is unknown.
            const auto leaf = std::find_if(m_Tree->Leaves.begin(), m_Tree->Leaves.end(),
                                           [&](const auto& item) { return item.Node >= int(i); });
            const bool isNamed = leaf != m_Tree->Leaves.end() && leaf->Node < child.End;
            Report(source,
                   isNamed && leaf->File == FileOf(json.Line) ? leaf->File * LinesPerFile + leaf->Line : json.Line,
                   Format("{0} is an action among the conditions of while", isNamed ? leaf->Name : "this"));
        }
    }

    // Reads any form of a node: a list is a sequence, a text is a task with default values, and an
    // object names a task, a composite or a tree. A node that cannot be read is reported and
    // mostly left out, while its siblings are still read.
    void ReadNode(const Json& json, Source& source)
    {
        // TreeNode::End has 16 bits and can hold at most 65535.
        if (m_Tree->Nodes.size() > 60000) return;
        if (json.Kind == JsonKind::List) return ReadNodes(NodeKind::Sequence, json, source, "a sequence");
        if (json.Kind == JsonKind::Text) return ReadTask(json.Text, nullptr, json.Line, "", source);
        const Json* label = json.Find("as");
        const Json* with = json.Find("with");
        if (json.Kind != JsonKind::Object ||
            json.Members.size() != 1 + size_t(label != nullptr) + size_t(with != nullptr))
            return Report(source, json.Line, "a node is a task's name, a list, or an object with one name");
        // The label may stand before or after the name: in {"as": "blast", "Explode": {}} the
        // first member is the label, so the last one is the node itself.
        const auto& [name, value] = label == &json.Members[0].second || with == &json.Members[0].second
                                        ? json.Members.back()
                                        : json.Members[0];
        const bool isTree = name == "tree";
        if (with && (!isTree || with->Kind != JsonKind::Object))
            return Report(source, with->Line, "\"with\" is an object beside \"tree\"");
        if (isTree) {
            // The place is taken from the value and not from `source`, because a passed node was
            // written in another file. The innermost use comes first: "shared/go.json:12,
            // zombie.json:31".
            const std::string origin =
                Format("{0}.json:{1}", m_Tree->Files[size_t(FileOf(value.Line))], LineOf(value.Line));
            const std::string from = source.UsedIn.empty() ? origin : origin + ", " + source.UsedIn;
            if (label) Report(source, label->Line, "only tasks have labels");
            // A used tree gets no node of its own: ReadFile puts its root exactly where this node
            // stands.
            if (value.Kind != JsonKind::Text || !ReadFile(value.Text, with, from))
                Report(source, value.Line, Format("there is no tree \"{0}\"", value.Text));
            return;
        }
        for (const auto& [composite, kind] : Composites) {
            if (name != composite) continue;
            if (label) Report(source, label->Line, "only tasks have labels");
            if (kind < NodeKind::Repeat) return ReadNodes(kind, value, source, name);
            const size_t node = BeginNode(kind);
            ReadNode(value, source);
            return EndNode(node);
        }
        // Without an object, "is" falls through to ReadTask and is looked up like any other task
        // name.
        if (name == "is" && value.Kind == JsonKind::Object) return ReadComparison(value, source);
        ReadTask(name, &value, value.Line, label ? label->Text : "", source);
    }

    void ReadComparison(const Json& json, Source& source) // reads, for example, {"is": {"$Skill": 3001}}
    {
        if (json.Members.size() != 1 || !json.Members[0].first.starts_with('$'))
            return Report(source, json.Line, "is: a variable or one with its number was expected");
        // Rewrites {"$Skill": 3001} as {"variable": "$Skill", "number": 3001}, so that ReadTask
        // can handle it like any other task. Both parts start as copies and keep their lines for
        // messages.
        Json fields = json;
        fields.Members = {{"variable", json}, {"number", json.Members[0].second}};
        Json& variable = fields.Members[0].second;
        variable.Kind = JsonKind::Text;
        variable.Text = json.Members[0].first;
        ReadTask(detail::EqualityTaskName, &fields, json.Line, "", source);
    }

    void ReadTask(const std::string& name, const Json* fields, int location, const std::string& label,
                  Source& source);
    void ResolveLabels(const Source& source);
    void ResolveVariables();

    const std::function<std::optional<std::string>(const std::string&)>& m_File;
    const Tasks& m_Tasks;
    std::vector<TreeProblem>& m_Problems;
    std::shared_ptr<TreeDefinition> m_Tree = std::make_shared<TreeDefinition>();
    std::vector<ListedVariable> m_Variables;
    std::vector<VariableUse> m_Uses;
    std::vector<int> m_OpenFiles; // files being read; each one is used by the file before it
};

// Reads a task's fields: plain fields with the JSON reader, Shared and TaskRef fields itself. Without JSON, only
// collects the names of the fields.
class FieldReader : public Archive {
public:
    // Filled only while there is no m_Target, that is, when the names of the fields are collected.
    std::vector<std::string> Names;

    FieldReader() = default;
    FieldReader(TreeReader& reader, Source& source, Task& task, size_t size, const std::string& name)
        : m_Reader(&reader), m_Source(&source), m_Task(&task), m_Size(size), m_Name(name)
    {}

    // The JSON reader drives the process, and this object stands between it and the task: it
    // passes plain fields on and handles Shared and TaskRef fields itself. The outer record is
    // begun on `json` directly, so m_Depth stays 0 for the task's own fields.
    void Read(const Json& fields)
    {
        std::vector<Problem> problems;
        m_Fields = &fields;
        detail::ReadJson(fields, engine::FieldCheck::Known, &problems, this, [](Archive& json, void* self) {
            auto& reader = *static_cast<FieldReader*>(self);
            reader.m_Target = &json;
            json.BeginRecord();
            reader.m_Task->Fields(reader);
            json.EndRecord();
        });
        for (const Problem& problem : problems) Report(problem.Line, problem.Text);
    }

    void Write(Archive& json, Task& task)
    {
        m_Target = &json;
        m_IsWriting = true;
        task.Fields(*this);
    }

    // `own` is the field's constant value and `variable` its pointer to a variable. A text with
    // "$" only records a binding, any other value is read into `own`, and a missing field keeps
    // its default.
    void ReadShared(const char* name, void* own, void** variable, const ValueType& type)
    {
        if (m_IsWriting) return WriteShared(name, own, type);
        const Json* json = Member(name);
        if (!json) return;
        if (IsText(*json, "$"))
            return m_Reader->BindVariable(*m_Source, json->Text, name, json->Line, Offset(variable), type);
        // Comes before the check of type.Read, so that null is also allowed for types that have no
        // written form.
        if (json->Kind == JsonKind::Null) return;
        if (!type.Read) return Report(json->Line, Format("{0}: only a variable is allowed here", name));
        std::vector<Problem> problems;
        type.Read(*json, own, problems);
        for (const Problem& problem : problems)
            Report(problem.Line, (problem.Text.starts_with(':') ? "" : ": ") + problem.Text, name);
    }

    // Records the label; the pointer itself is set when a TreeState is created. This object does
    // not know the index of its leaf, so it stores 0 and ReadTask fills in the right one.
    void ReadReference(const char* name, Task** reference, bool (*fits)(Task*))
    {
        if (m_IsWriting) return WriteWord(name, "@");
        const Json* json = Member(name);
        if (!json) return;
        if (!IsText(*json, "@"))
            return Report(json->Line, Format("{0}: a label such as \"@blast\" was expected", name));
        m_Source->References.push_back(
            {json->Text.substr(1), m_Name + ": " + name, 0, json->Line, Offset(reference), fits});
    }

    bool IsReading() const override { return !m_IsWriting; }
    // Without a target it notes the name and returns false, so that the value is not visited.
    // Inside a record and when writing, it just passes the call on.
    bool BeginField(const char* name) override
    {
        if (!m_Target) {
            Names.push_back(name);
            return false;
        }
        if (m_Depth > 0 || m_IsWriting) return m_Target->BeginField(name);
        const Json* json = m_Fields->Find(name);
        // A plain field has no pointer that could be bound to a variable or task. The field is
        // still opened and closed, so that the JSON reader learns that the task has it, and false
        // skips its value.
        if (json && (IsText(*json, "$") || IsText(*json, "@"))) {
            Report(json->Line, Format("{0}: a variable is not allowed here", name));
            if (m_Target->BeginField(name)) m_Target->EndField();
            return false;
        }
        return m_Target->BeginField(name);
    }
    void EndField() override { m_Target->EndField(); }
    // The calls from here on use m_Target unchecked: without a target, BeginField returns false
    // and no value follows.
    void Value(bool& value) override { m_Target->Value(value); }
    void Value(int& value) override { m_Target->Value(value); }
    void Value(int64_t& value) override { m_Target->Value(value); }
    void Value(float& value) override { m_Target->Value(value); }
    void Value(double& value) override { m_Target->Value(value); }
    void Value(std::string& value) override { m_Target->Value(value); }
    void Value(DateTime& value) override { m_Target->Value(value); }
    void Value(TimeSpan& value) override { m_Target->Value(value); }
    void Value(Color& value) override { m_Target->Value(value); }
    void Floats(std::span<float> values) override { m_Target->Floats(values); }
    void Enum(int& value, std::span<const std::string_view> names) override { m_Target->Enum(value, names); }
    void BeginRecord() override
    {
        // Counts only records inside the task's fields. Above 0, a name no longer refers to a
        // member of m_Fields.
        ++m_Depth;
        m_Target->BeginRecord();
    }
    void EndRecord() override
    {
        --m_Depth;
        m_Target->EndRecord();
    }
    int BeginList(int count, int depth) override { return m_Target->BeginList(count, depth); }
    void Item(int i) override { m_Target->Item(i); }
    void EndList() override { m_Target->EndList(); }
    int BeginMap(int count) override { return m_Target->BeginMap(count); }
    void Key(int i, std::string& key) override { m_Target->Key(i, key); }
    bool EndKey() override { return m_Target->EndKey(); }
    void EndMap() override { m_Target->EndMap(); }
    bool Null(bool isNull) override { return m_Target->Null(isNull); }

private:
    void WriteWord(const char* name, std::string word)
    {
        if (!m_Target->BeginField(name)) return;
        m_Target->Value(word);
        m_Target->EndField();
    }
    void WriteShared(const char* name, void* own, const ValueType& type)
    {
        // The casts below try each type in turn; the value is accessed only after type.Info has
        // matched. Other types get a placeholder: "…" if a constant can be written, "$" if only a
        // variable is possible.
        const auto isIt = [&]<class T>(T* value) {
            if (type.Info != typeid(T)) return false;
            (*m_Target)(name, *value);
            return true;
        };
        if (!isIt(static_cast<bool*>(own)) && !isIt(static_cast<int*>(own)) && !isIt(static_cast<float*>(own)) &&
            !isIt(static_cast<std::string*>(own)))
            WriteWord(name, type.Read ? "…" : "$");
    }
    void Report(int location, const std::string& text, const std::string& field = "")
    {
        m_Reader->Report(*m_Source, location, m_Name + ": " + field + text);
    }
    const Json* Member(const char* name)
    {
        if (!m_Target) {
            Names.push_back(name);
            return nullptr;
        }
        // m_Fields is searched only at the top level, so a field inside a record would get the
        // value of an outer field with the same name.
        if (m_Depth > 0) Fail("{0}: {1}: a variable cannot lie inside a record", m_Name, name);
        // The value is read by this class, but the field is opened and closed in the JSON reader
        // as well, so that it knows the name.
        if (!m_Target->BeginField(name)) return nullptr;
        m_Target->EndField();
        return m_Fields->Find(name);
    }
    size_t Offset(void* pointer) const
    {
        // The cast to void* gives the start of the complete object, even if Task is not its first
        // base. The offset must hold for another instance of the class, so the pointer has to lie
        // inside the object. A pointer before the start becomes a huge unsigned number and fails
        // the same check.
        const auto* task = static_cast<const char*>(dynamic_cast<void*>(m_Task));
        const auto offset = size_t(static_cast<const char*>(pointer) - task);
        if (offset >= m_Size) Fail("{0}: its variables must be members", m_Name);
        return offset;
    }

    TreeReader* m_Reader = nullptr;
    Source* m_Source = nullptr;
    Task* m_Task = nullptr;
    size_t m_Size = 0;
    std::string m_Name;
    const Json* m_Fields = nullptr;
    Archive* m_Target = nullptr;
    bool m_IsWriting = false;
    int m_Depth = 0;
};

// Adds a node and a leaf for the task and reads its fields; null `fields` keep the default values.
// An unknown task returns before BeginNode and thus leaves no node without an End.
void TreeReader::ReadTask(const std::string& name, const Json* fields, int location, const std::string& label,
                          Source& source)
{
    const detail::TaskClass* found = m_Tasks.Find(name);
    if (!found) return Report(source, location, Format("there is no task {0}", name));
    const size_t node = BeginNode(NodeKind::Task);
    const int leaf = int(m_Tree->Leaves.size());
    m_Tree->Nodes[node].IsCondition = found->IsCondition;
    // Must come before the fields are read, because BindVariable takes the last leaf. The task is
    // owned through a pointer, so the reference below stays valid when the vector grows.
    m_Tree->Leaves.push_back({name, found->Make(), *found, int(node), FileOf(location), LineOf(location)});
    Task& task = *m_Tree->Leaves.back().Task;
    if (!label.empty() && !source.Labels.emplace(label, leaf).second)
        Report(source, location, Format("the label {0} is used twice", label));
    Json single;
    // Short form for tasks with a single field: if the only field is "seconds", {"Wait": 3} is
    // read as {"Wait": {"seconds": 3}}. An object is taken as named fields, so it cannot be the
    // short form.
    if (fields && fields->Kind != JsonKind::Object) {
        FieldReader lister;
        task.Fields(lister);
        if (lister.Names.size() != 1) {
            Report(source, location,
                   Format(lister.Names.empty() ? "{0} has no fields" : "{0} has several fields: name them", name));
            return EndNode(node);
        }
        single.Kind = JsonKind::Object;
        single.Line = location;
        single.Members.emplace_back(lister.Names[0], *fields);
        fields = &single;
    }
    if (fields) {
        const size_t references = source.References.size();
        FieldReader(*this, source, task, found->Size, name).Read(*fields);
        // Gives the references that this task has just added the index of its leaf.
        for (size_t i = references; i < source.References.size(); ++i) source.References[i].Leaf = leaf;
    }
    EndNode(node);
}

// Runs once for each use of a file, after its last node, so a label can refer to a later task but
// not to one in another use. Stores the index of the target leaf and leaves the pointer to
// TreeState.
void TreeReader::ResolveLabels(const Source& source)
{
    for (const Source::LabelUse& wanted : source.References) {
        const auto found = source.Labels.find(wanted.Label);
        if (found == source.Labels.end())
            Report(source, wanted.Location, Format("{0}: no task is called {1}", wanted.Field, wanted.Label));
        else if (!wanted.Fits(m_Tree->Leaves[size_t(found->second)].Task.get()))
            Report(source, wanted.Location,
                   Format("{0}: the task {1} has the wrong class", wanted.Field, wanted.Label));
        else
            m_Tree->References.push_back({wanted.Leaf, wanted.Offset, found->second});
    }
}

// Runs after all files, in two passes: the uses give each variable its type, then the default
// values are read with that type. Variables are created in the order of m_Variables, so one index
// serves for both lists.
void TreeReader::ResolveVariables()
{
    for (const ListedVariable& listed : m_Variables)
        m_Tree->Variables.push_back({Name(listed.Name), nullptr, nullptr});
    for (const VariableUse& use : m_Uses) {
        // Rebuilt from the stored use, so that Report can name the file and the chain of uses.
        Source source;
        source.File = use.File;
        source.UsedIn = use.UsedIn;
        const auto isIt = [&](const ListedVariable& listed) { return listed.Name == use.Variable; };
        const auto at = std::find_if(m_Variables.begin(), m_Variables.end(), isIt) - m_Variables.begin();
        if (at == int(m_Variables.size())) {
            Report(source, use.Location, Format("{0}: there is no variable ${1}", use.Field, use.Variable));
            continue;
        }
        TreeDefinition::Variable& variable = m_Tree->Variables[size_t(at)];
        // The first use in reading order decides the type. If an int field comes first and a float
        // field later uses the same variable, the float field is reported.
        if (!variable.Type) variable.Type = use.Type;
        if (variable.Type == use.Type)
            m_Tree->VariableBindings.push_back({use.Leaf, use.Offset, int(at)});
        else
            Report(source, use.Location, Mismatch(use.Field, "$" + use.Variable, *variable.Type, *use.Type));
    }
    for (size_t i = 0; i < m_Variables.size(); ++i) {
        const ListedVariable& listed = m_Variables[i];
        TreeDefinition::Variable& variable = m_Tree->Variables[i];
        Source source;
        source.File = listed.File;
        if (!variable.Type) {
            Report(source, listed.Default.Line, Format("no field uses the variable {0}", listed.Name));
            continue;
        }
        // Creates the type's own default value, which stays if the file gives null.
        variable.Default = variable.Type->MakeShared(nullptr);
        if (listed.Default.Kind == JsonKind::Null) continue;
        if (!variable.Type->Read) {
            Report(source, listed.Default.Line, Format("variable {0}: only null can be written", listed.Name));
            continue;
        }
        std::vector<Problem> problems;
        variable.Type->Read(listed.Default, variable.Default.get(), problems);
        for (const Problem& problem : problems)
            Report(source, problem.Line, Format("variable {0}{1}", listed.Name, problem.Text));
    }
}

}

// The FieldReader has no TreeReader here, which is enough because writing reports no problems. The
// outer record is begun on `json`, as in FieldReader::Read.
std::string WriteFields(Task& task)
{
    return detail::WriteContentJson(&task, [](Archive& json, void* task) {
        json.BeginRecord();
        FieldReader().Write(json, *static_cast<Task*>(task));
        json.EndRecord();
    });
}

void detail::ReadShared(Archive& a, const char* name, void* own, void** variable, const ValueType& type)
{
    // The cast requires that `a` is a FieldReader, so Shared fields can only be passed to the
    // archive that reads or writes a task.
    static_cast<FieldReader&>(a).ReadShared(name, own, variable, type);
}

void detail::ReadReference(Archive& a, const char* name, Task** reference, bool (*fits)(Task*))
{
    static_cast<FieldReader&>(a).ReadReference(name, reference, fits);
}

void detail::ReadLayers(const Json& json, LayerMask& mask, std::vector<Problem>& problems)
{
    std::vector<std::string> layers;
    ReadJson(json, layers, FieldCheck::Known, &problems);
    // The mask is built up from nothing, so the names replace an earlier value and an empty list
    // gives 0.
    mask = 0;
    for (const std::string& layer : layers) mask |= Layers(layer);
}

std::shared_ptr<const TreeDefinition> ReadTree(
    const std::string& name, const std::function<std::optional<std::string>(const std::string&)>& file,
    const Tasks& tasks, std::vector<TreeProblem>& problems)
{
    return TreeReader(file, tasks, problems).Read(name);
}

namespace {
// Returns the asset, or throws a single error with one line for each problem if there is no
// definition.
std::shared_ptr<TreeAsset> Finish(std::shared_ptr<const TreeDefinition> definition,
                                  const std::vector<TreeProblem>& problems)
{
    if (definition) return std::make_shared<TreeAsset>(TreeAsset{std::move(definition)});
    throw std::runtime_error(Join(problems, "\n", [](const TreeProblem& problem) {
        return Format("{0}.json:{1}: {2}", problem.File, problem.Line, problem.Text);
    }));
}
}

// The packed file contains the text of the tree, followed by the texts of all files that it uses.
std::shared_ptr<TreeAsset> TreeAsset::Read(const std::string&, std::string_view bytes)
{
    OrderedMap<std::string, std::string> files;
    ReadJson(bytes, files);
    // The first entry is the tree itself, so there must be at least one.
    if (files.Count() == 0) Fail("the file contains no tree");
    // Returned now and filled later: the function below keeps a shared pointer and assigns the
    // finished tree to the same object, so those who hold it then see the definition.
    auto tree = std::make_shared<TreeAsset>();
    // runs on the game thread, because it needs the service Tasks
    FinishOnGameThread([tree, files = std::move(files)] {
        // Only files from the pack are found; a file that is missing there becomes a problem of
        // the tree.
        const auto find = [&](const std::string& name) -> std::optional<std::string> {
            const std::string* text = files.Find(name);
            return text ? std::optional(*text) : std::nullopt;
        };
        std::vector<TreeProblem> problems;
        *tree = *Finish(engine::ReadTree((*files.begin()).first, find, The<Tasks>(), problems), problems);
    });
    return tree;
}

// Reads a tree from a text in memory. Its name is "tree", as in messages such as "tree.json:5: …".
// No other name is found, so the text cannot use further files.
Asset<TreeAsset> ReadTree(std::string_view text)
{
    const auto find = [&](const std::string& name) {
        return name == "tree" ? std::optional(std::string(text)) : std::nullopt;
    };
    std::vector<TreeProblem> problems;
    const auto tree = Finish(ReadTree("tree", find, The<Tasks>(), problems), problems);
    return Asset<TreeAsset>(Loading(), std::make_shared<detail::AssetEntry>(detail::AssetEntry{"tree", tree}));
}

}
