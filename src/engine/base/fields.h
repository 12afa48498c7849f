#pragma once
#include "engine/base/date.h"
#include "engine/base/math.h"
#include "engine/base/ordered_map.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// A record lists its fields once, in `Fields(Archive&)`. All readers and writers use that function.
namespace engine {

class Archive;

template <class T>
concept Record = requires(T& value, Archive& a)
{
    value.Fields(a);
};
// A type that reads a field with its own function Field, such as Shared<T> in behaviour trees.
template <class T>
concept HasFieldFunction = requires(T value, Archive& a)
{
    value.Field(a, "");
};
// A type whose Serialize reads or writes it as a single value. It can also be an item of a list.
template <class T>
concept HasSerialize = requires(T value, Archive& a)
{
    value.Serialize(a);
};
template <class T>
concept NamedEnum = std::is_enum_v<T> && requires(T value)
{
    EnumNames(value);
};

class Archive {
public:
    virtual ~Archive() = default;

    template <class T>
    Archive& operator()(const char* name, T& value)
    {
        if constexpr (HasFieldFunction<T>) {
            value.Field(*this, name);
        } else if (BeginField(name)) {
            Serialize(value);
            EndField();
        }
        return *this;
    }
    virtual Archive& SkipToCell(int cell) { return *this; } // for text rows: the next field uses this cell
    virtual bool IsReading() const = 0;

    // Records do not call the functions below. Readers, writers and types with their own format use them.
    template <class T>
    void Serialize(T& value);                      // reads or writes `value`, see IsReading
    virtual bool BeginField(const char* name) = 0; // false: the field is missing and keeps its value
    virtual void EndField() {}
    virtual void Value(bool& value) = 0;
    virtual void Value(int& value) = 0;
    virtual void Value(int64_t& value) = 0;
    virtual void Value(float& value) = 0;
    virtual void Value(double& value) = 0;
    virtual void Value(std::string& value) = 0;
    virtual void Value(DateTime& value) = 0;
    virtual void Value(TimeSpan& value) = 0;
    virtual void Value(Color& value) = 0;
    virtual void Floats(std::span<float> values) = 0; // reads or writes the numbers of a vector or rotation
    virtual void Enum(int& value, std::span<const std::string_view> names) = 0;
    virtual void BeginRecord() {}
    virtual void EndRecord() {}
    // Writers return `count`, readers the number of items found. `depth`: levels of lists, 1 for a plain list.
    virtual int BeginList(int count, int depth) = 0;
    virtual void Item(int i) {}
    virtual void EndList() {}
    virtual int BeginMap(int count) = 0;
    virtual void Key(int i, std::string& key) = 0;
    virtual bool EndKey() { return true; } // false: the value was invalid, skip this entry
    virtual void EndMap() {}
    virtual bool Null(bool isNull) = 0;          // stores `isNull` when writing; returns the stored value
    virtual bool IsList() const { return true; } // JSON: false if there is a single value instead of a list
};

struct DataRow {
    int Id = 0;
    virtual ~DataRow() = default;
    virtual void Fields(Archive& a) = 0;
};

// Checks of the names in JSON. Loose: no checks, for saves; Known: an unknown name is an error; All: a missing name
// is an error, too.
enum class FieldCheck { Loose, Known, All };
struct Problem {
    int Line = 0;
    std::string Text;
};
struct Json;

namespace detail {
void ReadJson(std::string_view text, FieldCheck check, std::vector<Problem>* problems, void* value,
              void (*serialize)(Archive&, void*));
void ReadJson(const Json& json, FieldCheck check, std::vector<Problem>* problems, void* value,
              void (*serialize)(Archive&, void*));
std::string WriteJson(void* value, void (*serialize)(Archive&, void*));
void ReadBinary(std::string_view bytes, void* value, void (*serialize)(Archive&, void*));
std::string WriteBinary(void* value, void (*serialize)(Archive&, void*));
template <class T>
void SerializeAs(Archive& a, void* value)
{
    a.Serialize(*static_cast<T*>(value));
}
}

// Reads JSON into `value`. Without `problems`, throws the first error. With `problems`, collects all errors with
// their lines; fields with invalid values remain unchanged.
template <class T>
void ReadJson(std::string_view text, T& value, FieldCheck check = FieldCheck::Loose,
              std::vector<Problem>* problems = nullptr)
{
    detail::ReadJson(text, check, problems, &value, detail::SerializeAs<T>);
}
template <class T>
void ReadJson(const Json& json, T& value, FieldCheck check = FieldCheck::Loose,
              std::vector<Problem>* problems = nullptr)
{
    detail::ReadJson(json, check, problems, &value, detail::SerializeAs<T>);
}
template <class T>
std::string WriteJson(const T& value)
{
    return detail::WriteJson(const_cast<T*>(&value), detail::SerializeAs<T>);
}

// Binary format: the fields in the order of `Fields`; ints, counts and lengths 7-bit encoded, floats 4 bytes, dates 8
// bytes.
template <class T>
void ReadBinary(std::string_view bytes, T& value)
{
    detail::ReadBinary(bytes, &value, detail::SerializeAs<T>);
}
template <class T>
std::string WriteBinary(const T& value)
{
    return detail::WriteBinary(const_cast<T*>(&value), detail::SerializeAs<T>);
}

void ReadTextRow(std::string_view line, DataRow& row);
void ReadBinaryRow(std::string_view bytes, DataRow& row);
std::string WriteBinaryRow(const DataRow& row);
// Appends a row to a binary file, which contains length, row, length, row …
void AppendRow(std::string& out, const DataRow& row);
std::string_view NextRow(std::string_view bytes, size_t& at); // returns the row at `at`; moves `at` to the next row
int ReadVarInt(std::string_view bytes, size_t& at);           // reads one 7-bit encoded int; moves `at` behind it
void AppendVarInt(std::string& out, int value);
std::vector<std::string> ColumnNames(DataRow& row); // index: cell number; "": no field uses the cell

namespace detail {

template <class T>
inline constexpr int ListDepth = 0;
template <class T>
inline constexpr int ListDepth<std::vector<T>> = 1 + ListDepth<T>;
template <class T>
inline constexpr bool IsMap = false;
template <class K, class V>
inline constexpr bool IsMap<OrderedMap<K, V>> = true;
template <class T>
inline constexpr bool IsPointer = false;
template <class T>
inline constexpr bool IsPointer<std::shared_ptr<T>> = true;
template <class T>
inline constexpr int FloatCount = 0;
template <>
inline constexpr int FloatCount<Vec2> = 2;
template <>
inline constexpr int FloatCount<Vec3> = 3;
template <>
inline constexpr int FloatCount<Vec4> = 4;
template <>
inline constexpr int FloatCount<Quat> = 4;

}

template <class T>
void Archive::Serialize(T& value)
{
    if constexpr (HasSerialize<T>) {
        value.Serialize(*this);
    } else if constexpr (detail::FloatCount < T >> 0) {
        Floats({&value.X, size_t(detail::FloatCount<T>)});
    } else if constexpr (std::is_enum_v<T>) {
        int number = int(value);
        if constexpr (NamedEnum<T>) {
            static constexpr auto given = EnumNames(T{});
            static const std::vector<std::string_view> names(std::begin(given), std::end(given));
            Enum(number, names);
        } else {
            Value(number);
        }
        value = T(number);
    } else if constexpr (detail::ListDepth<T> > 0) {
        const int count = BeginList(int(value.size()), detail::ListDepth<T>);
        if (IsReading()) { // reserve little: the count in a damaged file can be huge
            value.clear();
            value.reserve(std::min(size_t(count), 1 + 4096 / sizeof(typename T::value_type)));
        }
        for (int i = 0; i < count; ++i) {
            Item(i);
            if (IsReading()) value.emplace_back();
            if constexpr (std::is_same_v<T, std::vector<bool>>) {
                bool item = value[size_t(i)];
                Value(item);
                value[size_t(i)] = item;
            } else {
                Serialize(value[size_t(i)]);
            }
        }
        EndList();
    } else if constexpr (detail::IsMap<T>) {
        using K = typename T::key_type;
        const int count = BeginMap(value.Count());
        if (IsReading()) {
            value.Clear();
            for (int i = 0; i < count; ++i) {
                std::string text;
                Key(i, text);
                typename T::mapped_type item{};
                Serialize(item);
                if (!EndKey()) continue;
                if constexpr (std::is_same_v<K, std::string>)
                    value.Set(text, std::move(item));
                else
                    value.Set(K(ToInt(text)), std::move(item));
            }
        } else {
            int i = 0;
            for (auto& [key, item] : value) {
                std::string text;
                if constexpr (std::is_same_v<K, std::string>)
                    text = key;
                else
                    text = std::to_string(int(key));
                Key(i++, text);
                Serialize(item);
                EndKey();
            }
        }
        EndMap();
    } else if constexpr (detail::IsPointer<T>) {
        if (Null(!value)) {
            value = nullptr;
        } else {
            if (!value) value = std::make_shared<std::remove_const_t<typename T::element_type>>();
            Serialize(const_cast<std::remove_const_t<typename T::element_type>&>(*value));
        }
    } else if constexpr (Record<T>) {
        BeginRecord();
        value.Fields(*this);
        EndRecord();
    } else {
        Value(value);
    }
}

}
