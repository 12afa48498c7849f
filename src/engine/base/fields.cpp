/*
 * Turns records into compact binary data and back, and reads them from lines of tab-separated
 * cells. A record lists its fields in one function, and the archive passed to it decides whether
 * that call reads, writes or collects column names. The functions at the end create such an
 * archive for a single call and pass it on. Binary data holds neither names nor types, so reader
 * and writer must visit the same fields in the same order; a changed order makes stored data
 * unreadable or wrong.
 */
#include "engine/base/cells.h"

#include <cstring>

namespace engine {

// ---- Binary format ----

void AppendVarInt(std::string& out, int value)
{
    // Unsigned, so that the shifts bring in zeros: a negative value ends after five bytes, while a
    // signed -1 would stay -1 forever. Example: 300 becomes AC 02, the low seven bits with the
    // continuation bit, then the remaining 2.
    uint32_t rest = uint32_t(value);
    for (; rest >= 0x80; rest >>= 7) out += char(rest | 0x80);
    out += char(rest);
}

int ReadVarInt(std::string_view bytes, size_t& at)
{
    uint32_t value = 0;
    // Shifts of 0, 7, 14, 21 and 28 allow five bytes, enough for 32 bits. A fifth byte that still
    // has its high bit set leads to the error below.
    for (int shift = 0; shift < 35; shift += 7) {
        if (at >= bytes.size()) Fail("the data ends too early");
        const uint8_t byte = uint8_t(bytes[at++]);
        value |= uint32_t(byte & 0x7F) << shift;
        if (!(byte & 0x80)) return int(value);
    }
    Fail("a number of more than five bytes");
}

namespace {

class BinaryWriter : public Archive {
public:
    std::string Out;

    bool IsReading() const override { return false; }
    bool BeginField(const char*) override { return true; }
    void Value(bool& value) override { Out += value ? '\1' : '\0'; }
    void Value(int& value) override { AppendVarInt(Out, value); }
    void Value(int64_t& value) override { Raw(value); }
    void Value(float& value) override { Raw(value); }
    void Value(double& value) override { Raw(value); }
    void Value(std::string& value) override
    {
        // The length counts bytes and comes first, so the text may contain any byte, including
        // zero.
        AppendVarInt(Out, int(value.size()));
        Out += value;
    }
    // Stores the ticks without Kind; the reader returns the date with Zone::Unspecified.
    void Value(DateTime& value) override { Raw(value.Ticks); }
    void Value(TimeSpan& value) override { Raw(value.Ticks); }
    void Value(Color& value) override { Floats({&value.R, 4}); }
    void Floats(std::span<float> values) override
    {
        for (float value : values) Raw(value);
    }
    // Stores the number and ignores the names, so renumbering an enum changes the meaning of
    // existing data.
    void Enum(int& value, std::span<const std::string_view>) override { AppendVarInt(Out, value); }
    int BeginList(int count, int) override
    {
        AppendVarInt(Out, count);
        return count;
    }
    int BeginMap(int count) override
    {
        AppendVarInt(Out, count);
        return count;
    }
    void Key(int, std::string& key) override { Value(key); }
    bool Null(bool isNull) override
    {
        // The byte says "a value follows", the opposite of isNull; BinaryReader::Null compares
        // with 0 to turn it back.
        Out += isNull ? '\0' : '\1';
        return isNull;
    }

private:
    template <class T>
    void Raw(T value)
    {
        // Copies the value as it lies in memory, so the byte order is that of the machine.
        char bytes[sizeof value];
        std::memcpy(bytes, &value, sizeof value);
        Out.append(bytes, sizeof value);
    }
};

class BinaryReader : public Archive {
public:
    // Keeps only a view: the bytes must outlive the reader.
    explicit BinaryReader(std::string_view bytes) : m_Bytes(bytes) {}

    bool IsReading() const override { return true; }
    bool BeginField(const char* name) override
    {
        Name = name;
        return true;
    }
    void Value(bool& value) override { value = Raw<char>() != 0; }
    void Value(int& value) override { value = ReadVarInt(m_Bytes, m_At); }
    void Value(int64_t& value) override { value = Raw<int64_t>(); }
    void Value(float& value) override { value = Raw<float>(); }
    void Value(double& value) override { value = Raw<double>(); }
    void Value(std::string& value) override
    {
        // Count moves m_At behind the length, so it must run before the text is cut out. It has
        // also checked that the whole text is there.
        const size_t size = size_t(Count());
        value = m_Bytes.substr(m_At, size);
        m_At += size;
    }
    void Value(DateTime& value) override
    {
        const int64_t ticks = Raw<int64_t>();
        if (ticks < 0 || ticks > DateTime::MaxTicks) Fail("a date outside the years 1 to 9999");
        value = DateTime(ticks);
    }
    void Value(TimeSpan& value) override { value.Ticks = Raw<int64_t>(); }
    void Value(Color& value) override { Floats({&value.R, 4}); }
    void Floats(std::span<float> values) override
    {
        for (float& value : values) value = Raw<float>();
    }
    void Enum(int& value, std::span<const std::string_view>) override { Value(value); }
    int BeginList(int, int) override { return Count(); }
    int BeginMap(int) override { return Count(); }
    void Key(int, std::string& key) override { Value(key); }
    bool Null(bool) override { return Raw<char>() == 0; }

    void Bytes(std::span<uint8_t> values)
    {
        for (uint8_t& value : values) value = Raw<uint8_t>();
    }

    const char* Name = ""; // field being read, for error messages

private:
    // Reads a count or length. Every item has at least one byte, so a count greater than the remaining bytes is an
    // error.
    int Count()
    {
        const int count = ReadVarInt(m_Bytes, m_At);
        // A negative length counts as empty, which also keeps the conversion to size_t below from
        // giving a huge number.
        if (count <= 0) return 0;
        if (size_t(count) > m_Bytes.size() - m_At)
            Fail("a length of {0} with {1} bytes left", count, int64_t(m_Bytes.size() - m_At));
        return count;
    }
    template <class T>
    T Raw()
    {
        // m_At never exceeds the size, so the subtraction cannot wrap around; comparing m_At +
        // sizeof(T) would need more care.
        if (m_Bytes.size() - m_At < sizeof(T)) Fail("the data ends too early");
        T value;
        std::memcpy(&value, m_Bytes.data() + m_At, sizeof value);
        m_At += sizeof value;
        return value;
    }
    std::string_view m_Bytes;
    size_t m_At = 0;
};

// ---- Format of text rows ----

class TextRowReader : public Archive {
public:
    // The cells are views into `line`, which must outlive the reader.
    explicit TextRowReader(std::string_view line)
    {
        for (std::string_view cell : Split(line, '\t')) {
            while (cell.starts_with('"')) cell.remove_prefix(1);
            while (cell.ends_with('"')) cell.remove_suffix(1);
            m_Cells.push_back(cell);
        }
    }

    bool IsReading() const override { return true; }
    Archive& SkipToCell(int cell) override
    {
        // Later fields continue from this cell. The first field of a row ignores it, see
        // BeginField.
        m_Next = cell;
        return *this;
    }
    bool BeginField(const char* name) override
    {
        const bool isId = m_IsFirst;
        m_IsFirst = false;
        // The first field takes cell 1 and does not advance m_Next; the others count up from 3.
        // Three fields without SkipToCell therefore read cells 1, 3 and 4.
        const size_t cell = size_t(isId ? 1 : m_Next++);
        if (cell >= m_Cells.size()) Fail("{0}: the row has only {1} cells", name, int(m_Cells.size()));
        m_Name = name;
        m_Cell = m_Cells[cell];
        // BeginList takes an empty stack as the sign of an outermost list, so nothing may remain
        // from an earlier field.
        m_Items.clear();
        return true;
    }
    void Value(bool& value) override
    {
        std::string word(Trim(m_Cell));
        for (char& c : word) c = char(std::tolower(c));
        if (word != "true" && word != "false") ThrowExpected("true or false");
        value = word == "true";
    }
    void Value(int& value) override
    {
        ReadCell([&] { value = ToInt(m_Cell); });
    }
    void Value(int64_t& value) override
    {
        ReadCell([&] { value = int64_t(ToDouble(m_Cell)); });
    }
    void Value(float& value) override
    {
        ReadCell([&] { value = ToFloat(m_Cell); });
    }
    void Value(double& value) override
    {
        ReadCell([&] { value = ToDouble(m_Cell); });
    }
    void Value(std::string& value) override { value = m_Cell; }
    void Value(DateTime& value) override
    {
        ReadCell([&] { value = DateTime::Parse(m_Cell); });
    }
    void Value(TimeSpan& value) override
    {
        ReadCell([&] { value = TimeSpan::Parse(m_Cell); });
    }
    void Value(Color& value) override
    {
        if (m_Cell.empty())
            value = {0, 0, 0, 0};
        else
            Floats({&value.R, 4});
    }
    void Floats(std::span<float> values) override
    {
        const auto pieces = Split(m_Cell, ',');
        // Surplus numbers are ignored: "1,2,3" read into two floats gives 1 and 2.
        if (pieces.size() < values.size()) ThrowExpected("enough numbers");
        for (size_t i = 0; i < values.size(); ++i) ReadCell([&] { values[i] = ToFloat(pieces[i]); });
    }
    void Enum(int& value, std::span<const std::string_view> names) override // reads a name or a number
    {
        // The position in `names` is the enum's number. An empty entry does not count as a match,
        // even for an empty cell. A number is accepted without a check that it has a name.
        const auto named = std::find(names.begin(), names.end(), Trim(m_Cell));
        if (named != names.end() && !named->empty())
            value = int(named - names.begin());
        else if (names.empty() || ReadNumber<int>(m_Cell))
            Value(value);
        else
            ThrowExpected("one of its names");
    }

    // Format of a list: 1,2; of a list of lists: [1,2][3,4]; with three levels: [1,2][3]*[4]
    int BeginList(int, int depth) override
    {
        std::vector<std::string_view> items;
        // An outermost list is trimmed, so a blank cell is an empty list. A plain list inside
        // another keeps its blanks: "[ ]" as a list of lists of strings gives one list with the
        // item " ".
        const std::string_view text = depth == 1 && !m_Items.empty() ? m_Cell : Trim(m_Cell);
        if (!text.empty()) {
            if (depth == 1)
                items = Split(text, ',');
            else if (depth == 3)
                items = Split(text, '*');
            else
                for (size_t begin = 0; begin <= text.size();) {
                    // Cuts at either bracket: "[1,2][3,4]" gives "", "1,2", "", "3,4" and "". The
                    // empty pieces are erased below, so an empty inner list disappears too:
                    // "[1][][2]" has two lists.
                    const size_t end = std::min(text.find_first_of("[]", begin), text.size());
                    items.push_back(text.substr(begin, end - begin));
                    begin = end + 1;
                }
            if (depth > 1) std::erase_if(items, [](std::string_view item) { return item.empty(); });
        }
        // One entry per open level. When EndList removes an inner list, Item continues with the
        // outer one.
        m_Items.push_back(std::move(items));
        return int(m_Items.back().size());
    }
    // The item takes the place of the cell, so the Value functions and inner lists read it like a
    // whole cell.
    void Item(int i) override { m_Cell = m_Items.back()[size_t(i)]; }
    void EndList() override { m_Items.pop_back(); }
    int BeginMap(int) override { Fail("{0}: a row has no maps", m_Name); }
    void Key(int, std::string&) override {}
    bool Null(bool) override { return Trim(m_Cell).empty(); }

private:
    [[noreturn]] void ThrowExpected(const char* wanted) const
    {
        Fail("{0}: \"{1}\" is not {2}", m_Name, m_Cell, wanted);
    }
    // Adds the field's name to the error of a failed conversion, which knows only the text.
    template <class F>
    void ReadCell(F read)
    {
        try {
            read();
        } catch (const std::exception& error) {
            Fail("{0}: {1}", m_Name, error.what());
        }
    }
    std::vector<std::string_view> m_Cells;
    std::vector<std::vector<std::string_view>> m_Items;
    std::string_view m_Cell;
    const char* m_Name = "";
    int m_Next = 3;
    bool m_IsFirst = true;
};

// Collects the names of a row's fields by cell number; writes nothing.
class ColumnLister : public BinaryWriter {
public:
    std::vector<std::string> Columns{""};

    Archive& SkipToCell(int cell) override
    {
        m_Next = size_t(cell);
        return *this;
    }
    bool BeginField(const char* name) override
    {
        // Must number the cells exactly as TextRowReader::BeginField does, including the start at
        // 3, or the names shift against the data.
        const size_t cell = m_IsFirst ? 1 : m_Next++;
        m_IsFirst = false;
        // Skipped cells get "". Three fields a, b and c give "", a, "", b, c.
        if (Columns.size() <= cell) Columns.resize(cell + 1);
        Columns[cell] = name;
        // False makes Archive::operator() skip the value, so nothing is written.
        return false;
    }

private:
    size_t m_Next = 3;
    bool m_IsFirst = true;
};

}

void ByteColor::Serialize(Archive& a)
{
    // Treats R, G, B and A as one array of four bytes, so they must stay adjacent and in this
    // order. Binary data holds just these bytes.
    const std::span parts(&R, 4);
    if (auto* writer = dynamic_cast<BinaryWriter*>(&a)) {
        writer->Out.append(parts.begin(), parts.end());
    } else if (auto* reader = dynamic_cast<BinaryReader*>(&a)) {
        reader->Bytes(parts);
    } else {
        // Works in both directions: a reader replaces `color`, a writer leaves it alone and the
        // loop stores the same bytes again.
        Color color{float(R), float(G), float(B), float(A)};
        a.Value(color);
        const float* from = &color.R;
        for (uint8_t& part : parts) {
            const float value = *from++;
            // Clamps first because converting a float outside the range of uint8_t is undefined.
            // The comparison then finds any change: 300 becomes 255 and 12.5 becomes 12, and both
            // fail.
            part = uint8_t(std::clamp(value, 0.f, 255.f));
            if (float(part) != value) Fail("{0} is not a whole number from 0 to 255", value);
        }
    }
}

void detail::ReadBinary(std::string_view bytes, void* value, void (*serialize)(Archive&, void*))
{
    BinaryReader reader(bytes);
    serialize(reader, value);
}

std::string detail::WriteBinary(void* value, void (*serialize)(Archive&, void*))
{
    BinaryWriter writer;
    serialize(writer, value);
    // A member of a local object is not moved implicitly on return; without std::move the whole
    // string would be copied.
    return std::move(writer.Out);
}

void ReadTextRow(std::string_view line, DataRow& row)
{
    TextRowReader reader(line);
    row.Fields(reader);
}

void ReadBinaryRow(std::string_view bytes, DataRow& row)
{
    // Declared outside the try block because the handler needs Name, the field begun last. After
    // an error the row keeps the fields already read.
    BinaryReader reader(bytes);
    try {
        row.Fields(reader);
    } catch (const std::exception& error) {
        Fail("{0}: {1}", reader.Name, error.what());
    }
}

std::string WriteBinaryRow(const DataRow& row)
{
    BinaryWriter writer;
    // Fields is not const because it also reads into the row; with a BinaryWriter the archive only
    // takes values from it.
    const_cast<DataRow&>(row).Fields(writer);
    return std::move(writer.Out);
}

void AppendRow(std::string& out, const DataRow& row)
{
    // The row is written separately first, because its length must precede it.
    const std::string bytes = WriteBinaryRow(row);
    AppendVarInt(out, int(bytes.size()));
    out += bytes;
}

std::string_view NextRow(std::string_view bytes, size_t& at)
{
    // Fails at the end of the data, so callers must stop when `at` reaches bytes.size(). The
    // returned row is a view into `bytes`.
    const int length = ReadVarInt(bytes, at);
    if (length < 0 || size_t(length) > bytes.size() - at) Fail("the data ends too early");
    const std::string_view row = bytes.substr(at, size_t(length));
    at += row.size();
    return row;
}

std::vector<std::string> ColumnNames(DataRow& row)
{
    ColumnLister lister;
    row.Fields(lister);
    return std::move(lister.Columns);
}

}
