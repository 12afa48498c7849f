#include "engine/base/cells.h"
#include "engine/base/fields.h"
#include "engine/base/json.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

enum class Lamp { Red, Green };
constexpr auto EnumNames(Lamp) { return std::array<std::string_view, 2>{"Red", "Green"}; }

struct Inner {
    float Weight = 1.5f;
    void Fields(Archive& a) { a("Weight", Weight); }
};

struct Everything {
    int Count = 3;
    float Whole = 2, Third = 1 / 3.f, None = std::numeric_limits<float>::quiet_NaN();
    bool Is = true;
    std::string Name = "玩家 \"7\"\n";
    DateTime Never;
    DateTime At = DateTime(2024, 5, 1, 5, 0, 0, DateTime::Zone::Utc) + TimeSpan{1234500};
    TimeSpan Span = -(TimeSpan::Days(1) + TimeSpan::Seconds(3723.5));
    Lamp Kind = Lamp::Green;
    std::vector<std::vector<int>> Lists{{1, 2}, {}};
    OrderedMap<int, Inner> Map{{7, {}}, {3, {2}}};
    std::shared_ptr<Inner> Nobody, Somebody = std::make_shared<Inner>();
    void Fields(Archive& a)
    {
        a("Count", Count)("Whole", Whole)("Third", Third)("None", None)("Is", Is)("Name", Name)("Never", Never);
        a("At", At);
        a("Span", Span)("Kind", Kind)("Lists", Lists)("Map", Map)("Nobody", Nobody)("Somebody", Somebody);
    }
};

const char* const Written =
    R"({"Count":3,"Whole":2.0,"Third":0.33333334,"None":"NaN","Is":true,"Name":"玩家 \"7\"\n",)"
    R"("Never":"0001-01-01T00:00:00","At":"2024-05-01T05:00:00.12345Z","Span":"-1.01:02:03.5","Kind":1,)"
    R"("Lists":[[1,2],[]],"Map":{"7":{"Weight":1.5},"3":{"Weight":2.0}},"Nobody":null,"Somebody":{"Weight":1.5}})";

TEST(Fields, WritesAndReadsTheExactSaveFormat)
{
    EXPECT_EQ(WriteJson(Everything{}), Written);
    Everything read;
    read.Count = 0;
    read.Map.Clear();
    read.Somebody = nullptr;
    read.Name.clear();
    ReadJson(Written, read);
    EXPECT_EQ(WriteJson(read), Written);
}

TEST(Fields, ReportsAllProblemsWithTheirLines)
{
    Inner inner;
    std::vector<Problem> problems;
    ReadJson("{ // a comment\n \"Weight\": \"heavy\",\n \"Wieght\": 2 }", inner, FieldCheck::Known, &problems);
    ASSERT_EQ(problems.size(), 2u);
    EXPECT_EQ(problems[0].Line, 2);
    EXPECT_EQ(problems[0].Text, "Weight: a number was expected");
    EXPECT_EQ(problems[1].Line, 3);
    EXPECT_EQ(problems[1].Text, "there is no field Wieght");
    EXPECT_THROW(ReadJson("{}", inner, FieldCheck::All), JsonError);
    Everything read;
    ReadJson(R"({"Kind": "Red", "Map": {"1": {"Weight": 4}}})", read, FieldCheck::Known);
    EXPECT_EQ(read.Kind, Lamp::Red);
    EXPECT_EQ(read.Map.Get(1).Weight, 4);
    EXPECT_EQ(read.Count, 3);
}

TEST(Fields, SkipsOnlyInvalidMapEntries)
{
    OrderedMap<int, Inner> map;
    std::vector<Problem> problems;
    ReadJson(R"({"1": {"Weight": 1}, "2": {"Weight": "x"}, "3": {"Weight": 3}})", map, FieldCheck::Loose, &problems);
    EXPECT_EQ(map.Count(), 2);
    EXPECT_FALSE(map.Has(2));
    EXPECT_EQ(problems.size(), 1u);
}

struct Row : DataRow {
    int Number = 0;
    std::string Text;
    std::vector<int> Flat;
    std::vector<std::vector<int>> Pairs;
    std::vector<std::vector<std::vector<int>>> Deep;
    bool Is = false;
    void Fields(Archive& a) override
    {
        a("Id", Id)("Number", Number)("Text", Text)("Flat", Flat)("Pairs", Pairs)("Deep", Deep)("Is", Is);
    }
};

TEST(Fields, TextAndBinaryRowsContainTheSameValues)
{
    Row row;
    ReadTextRow("\t\"7\"\tremark\t 12 \t a, b\t1,2,3\t[1,2][3,4]\t[1,2][3]*[4]\tTRUE", row);
    EXPECT_EQ(row.Id, 7);
    EXPECT_EQ(row.Number, 12);
    EXPECT_EQ(row.Text, " a, b");
    EXPECT_EQ(row.Flat, (std::vector{1, 2, 3}));
    EXPECT_EQ(row.Pairs, (std::vector<std::vector<int>>{{1, 2}, {3, 4}}));
    EXPECT_EQ(row.Deep, (std::vector<std::vector<std::vector<int>>>{{{1, 2}, {3}}, {{4}}}));
    EXPECT_TRUE(row.Is);

    const std::string bytes = WriteBinaryRow(row);
    Row again;
    ReadBinaryRow(bytes + "surplus", again);
    EXPECT_EQ(WriteBinaryRow(again), bytes);
    for (size_t size = 0; size < bytes.size(); ++size)
        EXPECT_THROW(ReadBinaryRow(bytes.substr(0, size), again), std::runtime_error);

    for (const char* bad : {"\t7\t\t\t\t\t\t\ttrue", "\t7\t\t1\t\t\t\t\t", "\t7\t\t1",
                            "\t7\t\t1\t\t\t[1,2],[3]\t\ttrue", "\tx\t\t1\t\t\t\t\ttrue"})
        EXPECT_THROW(ReadTextRow(bad, again), std::runtime_error) << bad;
    ReadTextRow("\t7\t\t1\t\t \t\t\tfalse", again);
    EXPECT_TRUE(again.Flat.empty() && again.Pairs.empty() && again.Deep.empty());
    EXPECT_EQ(ColumnNames(again),
              (std::vector<std::string>{"", "Id", "", "Number", "Text", "Flat", "Pairs", "Deep", "Is"}));
}

struct Painted : DataRow {
    ByteColor Bytes;
    Color Floats;
    Rect Place;
    void Fields(Archive& a) override { a("Id", Id)("Bytes", Bytes)("Floats", Floats)("Place", Place); }
};

TEST(Fields, ReadsCellsOfFourNumbers)
{
    Painted row, again;
    ReadTextRow("\t1\t\t255,128,0,255\t0.5,1,0,1\t1,2,30,40.5", row);
    EXPECT_EQ(row.Bytes, (ByteColor{255, 128, 0, 255}));
    EXPECT_EQ(row.Floats, (Color{0.5f, 1, 0, 1}));
    EXPECT_EQ(row.Place, (Rect{1, 2, 30, 40.5f}));
    const std::string bytes = WriteBinaryRow(row);
    EXPECT_EQ(bytes.size(), 1u + 4 + 16 + 16);
    ReadBinaryRow(bytes, again);
    EXPECT_EQ(WriteBinaryRow(again), bytes);
    EXPECT_EQ(again.Bytes, row.Bytes);

    ReadTextRow("\t1\t\t\t\t1,2,3,4", again);
    EXPECT_EQ(again.Bytes, ByteColor());
    EXPECT_EQ(again.Floats, (Color{0, 0, 0, 0}));
    for (const char* bad : {"\t1\t\t256,0,0,0\t\t1,2,3,4", "\t1\t\t1,2,3\t\t1,2,3,4", "\t1\t\t\t\t"})
        EXPECT_THROW(ReadTextRow(bad, again), std::runtime_error) << bad;
}

TEST(Fields, EncodesIntsInSevenBitGroups)
{
    const std::pair<int, std::string> cases[] = {
        {0, {0}}, {127, "\x7F"}, {128, "\x80\x01"}, {300, "\xAC\x02"}, {-1, "\xFF\xFF\xFF\xFF\x0F"}};
    for (const auto& [value, bytes] : cases) {
        std::string out;
        AppendVarInt(out, value);
        EXPECT_EQ(out, value == 0 ? std::string(1, '\0') : bytes);
        size_t at = 0;
        EXPECT_EQ(ReadVarInt(out, at), value);
    }
    size_t at = 0;
    EXPECT_THROW(ReadVarInt("\xFF\xFF\xFF\xFF\xFF\x0F", at), std::runtime_error);
}

TEST(Text, FormatNeverFails)
{
    EXPECT_EQ(Format("{0} of {1:D3}", 7, 42), "7 of 042");
    EXPECT_EQ(Format("{0}{1}", 20.f, 1.5f), "201.5");
    EXPECT_EQ(Format("a{5}b {x} {", 1), "ab {x} {");
    EXPECT_EQ(Format("{0:F1} {0:0.00} {0:0.##} {1:00}", 2.5f, 3), "2.5 2.50 2.5 03");
    EXPECT_EQ(Format("{0} {0:boss/bosses}, {1} {1:boss/bosses}", 1, 2), "1 boss, 2 bosses");
    EXPECT_EQ(Format("{0}"), "{0}");
    EXPECT_THROW(ToInt("12a"), std::runtime_error);
    EXPECT_EQ(ToInt(" -12 "), -12);
}

}
