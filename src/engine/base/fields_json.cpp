/*
 * Turns records into JSON text and back by handing one of two archives to a `serialize` callback,
 * which calls it for the fields. The writer appends to a single string as the calls arrive; the
 * reader moves a pointer through a parsed tree and keeps stacks for the values, records and map
 * entries it has entered. Both need properly nested calls: whatever is begun inside a value must
 * be ended before its parent goes on. Reading problems either throw at once or gather in the
 * caller's list, in which case reading goes on past them.
 */
#include "engine/base/content_json.h"
#include "engine/base/json.h"
#include "engine/base/lists.h"

#include <charconv>

namespace engine {

namespace {

// Text already in `Out` is not changed later, so the calls must come in the order of the document.
// The references are non-const because reading shares the interface; the writer leaves the values
// as they are.
class JsonWriter : public Archive {
public:
    std::string Out;
    // True: each field goes on its own indented line, and enums are written by name where they
    // have one. Lists and maps add no line breaks of their own. False: compact text with enums as
    // numbers.
    bool IsForPeople = false;

    bool IsReading() const override { return false; }
    bool BeginField(const char* name) override
    {
        // The comma must come before the line break: Comma looks for `{` at the end of `Out`, and
        // the spaces from Line would hide it, giving `{,`.
        Comma();
        Line();
        AppendJsonText(Out, name);
        Out += ':';
        return true;
    }
    void Value(bool& value) override { Out += value ? "true" : "false"; }
    void Value(int& value) override { Out += std::to_string(value); }
    void Value(int64_t& value) override { Out += std::to_string(value); }
    void Value(float& value) override { Number(value); }
    void Value(double& value) override { Number(value); }
    void Value(std::string& value) override { AppendJsonText(Out, value); }
    void Value(DateTime& value) override { AppendJsonText(Out, value.Text()); }
    void Value(TimeSpan& value) override { AppendJsonText(Out, value.Text()); }
    // Written as a list of four numbers, which relies on four floats lying in a row from `R` on.
    void Value(Color& value) override { Floats({&value.R, 4}); }
    void Floats(std::span<float> values) override
    {
        Out += '[';
        for (float& value : values) {
            if (&value != values.data()) Out += ',';
            Number(value);
        }
        Out += ']';
    }
    void Enum(int& value, std::span<const std::string_view> names) override
    {
        // A negative value becomes a huge size_t, so the same comparison rejects it too. A value
        // without a name is written as a number, which JsonReader::Enum also accepts.
        if (IsForPeople && size_t(value) < names.size() && !names[size_t(value)].empty())
            AppendJsonText(Out, names[size_t(value)]);
        else
            Value(value);
    }
    void BeginRecord() override
    {
        Out += '{';
        ++m_Depth;
    }
    void EndRecord() override
    {
        // The depth drops before the line break so that `}` is indented like the line that opened
        // the record: fields at depth 1 get two spaces, their closing brace none.
        --m_Depth;
        Line();
        Out += '}';
    }
    int BeginList(int count, int) override
    {
        Out += '[';
        return count;
    }
    void Item(int i) override
    {
        if (i > 0) Out += ',';
    }
    void EndList() override { Out += ']'; }
    int BeginMap(int count) override
    {
        Out += '{';
        return count;
    }
    void Key(int i, std::string& key) override
    {
        if (i > 0) Out += ',';
        AppendJsonText(Out, key);
        Out += ':';
    }
    void EndMap() override { Out += '}'; }
    // After true, `null` is the complete value, and nothing more may be written for it.
    bool Null(bool isNull) override
    {
        if (isNull) Out += "null";
        return isNull;
    }

private:
    void Line()
    {
        if (IsForPeople) Out.append("\n").append(size_t(m_Depth) * 2, ' ');
    }
    void Comma()
    {
        // The last character is enough to recognise the first field: a finished value ends in a
        // quote, digit, letter or closing bracket. Even a text that ends in `{` is followed by its
        // quote.
        if (!Out.ends_with('{')) Out += ',';
    }
    int m_Depth = 0;
    // Writes the shortest digits that read back as the same T, so 0.1f gives `0.1`. Whole numbers
    // keep a sign of being floating-point: 3 becomes `3.0`, while `1e+20` stays because of its
    // `e`. JSON has no numbers for NaN and infinity, so they become texts that ReadFloat turns
    // back.
    template <class T>
    void Number(T value)
    {
        if (!std::isfinite(value)) {
            Out += std::isnan(value) ? "\"NaN\"" : value > 0 ? "\"Infinity\"" : "\"-Infinity\"";
            return;
        }
        char buffer[64];
        const auto end = std::to_chars(buffer, buffer + sizeof buffer, value);
        const std::string_view text(buffer, size_t(end.ptr - buffer));
        Out += text;
        if (text.find_first_of(".e") == text.npos) Out += ".0";
    }
};

// `m_Current` is the value that the next call reads. BeginField and BeginItems save it on
// `m_Stack` before going deeper, and EndField brings it back. The pointers lead into the Json
// tree, which must outlive the reader and stay unchanged meanwhile.
class JsonReader : public Archive {
public:
    JsonReader(const Json& json, FieldCheck check, std::vector<Problem>* problems)
        : m_Check(check), m_Problems(problems), m_Current(&json)
    {}

    bool IsReading() const override { return true; }
    bool BeginField(const char* name) override
    {
        Record& record = m_Records.back();
        // EndRecord takes members that are not in this list for unknown, so a field must pass
        // through here before the record ends, whether or not it is found.
        record.FieldNames.push_back(name);
        const Json* member = nullptr;
        if (record.Object) {
            // Search from the last field found, because files mostly have the same order as `Fields`.
            const auto& members = record.Object->Members;
            for (size_t i = 0; i < members.size() && !member; ++i) {
                // Wraps around so that no member is missed: with three members and `NextMember` 2,
                // the order is 2, 0, 1. An empty object ends the loop before the division by zero.
                const size_t at = (record.NextMember + i) % members.size();
                if (members[at].first == name) {
                    member = &members[at].second;
                    record.NextMember = at + 1;
                }
            }
        }
        // Nothing is pushed for a missing field, so EndField must not follow a false result.
        if (!member) {
            if (m_Check == FieldCheck::All)
                Report(record.Object ? record.Object->Line : 0, Format("{0} is missing", name));
            return false;
        }
        m_Stack.push_back(m_Current);
        m_Current = member;
        m_Field = name;
        return true;
    }
    void EndField() override
    {
        m_Current = m_Stack.back();
        m_Stack.pop_back();
    }
    void Value(bool& value) override
    {
        if (m_Current->IsBool())
            value = m_Current->Kind == JsonKind::True;
        else
            ReportExpected("true or false");
    }
    void Value(int& value) override { ReadInteger(value); }
    void Value(int64_t& value) override { ReadInteger(value); }
    void Value(float& value) override { ReadFloat(value); }
    void Value(double& value) override { ReadFloat(value); }
    // `null` counts as an empty text and is no problem.
    void Value(std::string& value) override
    {
        if (m_Current->Kind == JsonKind::Text)
            value = m_Current->Text;
        else if (m_Current->Kind == JsonKind::Null)
            value.clear();
        else
            ReportExpected("a text");
    }
    void Value(DateTime& value) override { ReadTime(value, "a date"); }
    void Value(TimeSpan& value) override { ReadTime(value, "a length of time"); }
    void Value(Color& value) override
    {
        // Values that are not texts go to Floats, which accepts the list of four numbers that
        // JsonWriter produces and reports anything else.
        if (m_Current->Kind != JsonKind::Text) return Floats({&value.R, 4});
        if (const auto color = ReadColor(m_Current->Text))
            value = *color;
        else
            ReportExpected("a colour such as #FFC83A");
    }
    void Floats(std::span<float> values) override
    {
        // Each element becomes `m_Current` in turn, so that a problem is reported with the
        // element's own line. The list is put back afterwards.
        const Json* list = m_Current;
        if (list->Kind != JsonKind::List || list->Members.size() != values.size())
            return ReportExpected(Format("a list of {0} numbers", int(values.size())));
        for (size_t i = 0; i < values.size(); ++i) {
            m_Current = &list->Members[i].second;
            ReadFloat(values[i]);
        }
        m_Current = list;
    }
    void Enum(int& value, std::span<const std::string_view> names) override
    {
        // Numbers are not compared with `names`, so a value that was written as a number for lack
        // of a name can be read back.
        if (m_Current->Kind != JsonKind::Text) return ReadInteger(value);
        for (size_t i = 0; i < names.size(); ++i) {
            if (names[i] == m_Current->Text) return void(value = int(i));
        }
        std::string all;
        for (const std::string_view name : names) {
            // Empty names are gaps in the numbering and stay out of the message: `A`, an empty
            // name and `C` give "one of A, C".
            if (!name.empty()) all.append(all.empty() ? "" : ", ").append(name);
        }
        ReportExpected("one of " + all);
    }
    void BeginRecord() override
    {
        const bool fits = m_Current->Kind == JsonKind::Object;
        if (!fits) ReportExpected("a record");
        // A value of the wrong kind gets an entry too, with a null `Object`: EndRecord then has
        // something to pop, and BeginField finds no members.
        m_Records.push_back({fits ? m_Current : nullptr, 0, {}});
    }
    void EndRecord() override
    {
        const Record& record = m_Records.back();
        if (m_Check != FieldCheck::Loose && record.Object) {
            for (const auto& [name, member] : record.Object->Members) {
                if (!Contains(record.FieldNames, name)) Report(member.Line, Format("there is no field {0}", name));
            }
        }
        m_Records.pop_back();
    }
    int BeginList(int, int) override { return BeginItems(JsonKind::List, "a list"); }
    // The list stays on top of `m_Stack` while its items are read, because an item pops whatever
    // it pushed. Each item is therefore looked up from the list and not from the item before it.
    void Item(int i) override { m_Current = &m_Stack.back()->Members[size_t(i)].second; }
    void EndList() override { EndField(); }
    int BeginMap(int) override { return BeginItems(JsonKind::Object, "a map"); }
    void Key(int i, std::string& key) override
    {
        const auto& [name, member] = m_Stack.back()->Members[size_t(i)];
        key = name;
        m_Current = &member;
        m_Field = name.c_str();
        // The counts form a stack because an entry can itself contain a map.
        m_ProblemCounts.push_back(m_Problems ? m_Problems->size() : 0);
    }
    bool EndKey() override
    {
        const size_t before = m_ProblemCounts.back();
        m_ProblemCounts.pop_back();
        // Tells whether this entry was read without problems: 2 problems at Key and 3 now give
        // false. Without a problem list, a problem would have thrown before this point.
        return !m_Problems || m_Problems->size() == before;
    }
    void EndMap() override { EndField(); }
    bool Null(bool) override { return m_Current->Kind == JsonKind::Null; }
    bool IsList() const override { return m_Current->Kind == JsonKind::List; }

    // Can return or throw, depending on `m_Problems`, so callers must leave the reader in a usable
    // state for both.
    void Report(int line, const std::string& text)
    {
        if (!m_Problems) throw JsonError(line, text);
        m_Problems->push_back({line, text});
    }
    const Json& Now() const { return *m_Current; }

private:
    struct Record {
        const Json* Object;
        size_t NextMember;
        std::vector<std::string_view> FieldNames;
    };

    void ReportExpected(const std::string& wanted)
    {
        Report(m_Current->Line, Format("{0}: {1} was expected", m_Field, wanted));
    }
    // `null` gives 0 items without a problem; a wrong kind is reported and gives 0 items as well.
    // The value is pushed in each case, because EndList and EndMap pop without asking.
    int BeginItems(JsonKind kind, const char* wanted)
    {
        const bool isNull = m_Current->Kind == JsonKind::Null;
        const bool fits = m_Current->Kind == kind;
        if (!fits && !isNull) ReportExpected(wanted);
        m_Stack.push_back(m_Current);
        return fits ? int(m_Current->Members.size()) : 0;
    }
    // Converts the original digits, so a large int64_t loses nothing by passing through a double.
    // `12.0` leaves the rest `.0` and is accepted; `12.5`, `1e3` and numbers too large for T are
    // reported. `value` changes only on success.
    template <class T>
    void ReadInteger(T& value)
    {
        const std::string& text = m_Current->Text;
        T number{};
        const auto end = std::from_chars(text.data(), text.data() + text.size(), number);
        const std::string_view rest(end.ptr, size_t(text.data() + text.size() - end.ptr));
        if (m_Current->Kind == JsonKind::Number && end.ec == std::errc{} && (rest.empty() || rest == ".0"))
            value = number;
        else
            ReportExpected("a whole number");
    }
    template <class T>
    void ReadFloat(T& value)
    {
        const std::string& text = m_Current->Text;
        if (m_Current->Kind == JsonKind::Text) {
            if (text == "NaN") return void(value = std::numeric_limits<T>::quiet_NaN());
            if (text == "Infinity") return void(value = std::numeric_limits<T>::infinity());
            if (text == "-Infinity") return void(value = -std::numeric_limits<T>::infinity());
        }
        if (m_Current->Kind != JsonKind::Number) return ReportExpected("a number");
        std::from_chars(text.data(), text.data() + text.size(), value);
    }
    template <class T>
    void ReadTime(T& value, const char* wanted)
    {
        if (m_Current->Kind != JsonKind::Text) return ReportExpected(wanted);
        // Turns a parsing exception into a problem with a line, so that one bad date does not stop
        // a reading that gathers problems.
        try {
            value = T::Parse(m_Current->Text);
        } catch (const std::exception&) {
            ReportExpected(wanted);
        }
    }

    FieldCheck m_Check;
    std::vector<Problem>* m_Problems;
    const Json* m_Current;
    // Name of the field or map key begun last, for messages. It is borrowed, not copied; for keys
    // it points into the tree.
    const char* m_Field = "";
    std::vector<const Json*> m_Stack;
    std::vector<Record> m_Records;
    std::vector<size_t> m_ProblemCounts;
};

}

// With `problems`, this returns normally even if values did not fit, so the caller has to look
// into the list.
void detail::ReadJson(const Json& json, FieldCheck check, std::vector<Problem>* problems, void* value,
                      void (*serialize)(Archive&, void*))
{
    JsonReader reader(json, check, problems);
    serialize(reader, value);
}

void detail::ReadJson(std::string_view text, FieldCheck check, std::vector<Problem>* problems, void* value,
                      void (*serialize)(Archive&, void*))
{
    Json json;
    try {
        json = ParseJson(text);
    } catch (const JsonError& error) {
        // A syntax error leaves no tree to read from: `value` stays untouched and this is the one
        // problem added.
        if (!problems) throw;
        problems->push_back({error.Line, error.what()});
        return;
    }
    ReadJson(json, check, problems, value, serialize);
}

std::string detail::WriteJson(void* value, void (*serialize)(Archive&, void*))
{
    JsonWriter writer;
    serialize(writer, value);
    // `Out` is a member of a local object, so without std::move the text would be copied.
    return std::move(writer.Out);
}

std::string detail::WriteContentJson(void* value, void (*serialize)(Archive&, void*))
{
    JsonWriter writer;
    writer.IsForPeople = true;
    serialize(writer, value);
    return std::move(writer.Out) + "\n";
}

}
