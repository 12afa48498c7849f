#include "engine/app/tables.h"

#include "engine/base/files.h"
#include "tests/engine/base/base_test.h"

using namespace engine;

namespace {

struct DRThing : DataRow {
    static constexpr const char* Missing = "no thing {0}";
    int Group = 0, Level = 0;
    std::string Name;
    std::vector<std::vector<int>> Cost;
    void Fields(Archive& a) override { a("Id", Id)("Group", Group)("Level", Level)("Name", Name)("Cost", Cost); }
};

const char* const Text = "#\tId\tremark\tGroup\tLevel\tName\tCost\n"
                         "\t3\tlast of all\t7\t2\t\"second\"\t[1,1001,5][1,1002,1]\r\n"
                         "\n"
                         "\t1\t\t7\t1\tfirst\t\n"
                         "\t2\t\t7\t2\ttoo late\t\tsurplus\n";

struct LoadedTables : BaseTest {
    Tables& All = The<Tables>();
    LoadedTables() { All.Classes.Add<DRThing>("DRThing"); }

    static std::string Binary()
    {
        std::string bytes;
        for (const auto& row : The<Tables>().Need("Thing").Rows) {
            const std::string record = WriteBinaryRow(*row) + "+"; // surplus bytes are skipped
            AppendVarInt(bytes, int(record.size()));
            bytes += record;
        }
        return bytes;
    }
};

TEST_F(LoadedTables, TextAndBinaryTablesContainTheSameRows)
{
    All.ReadText("Thing", Text);
    All.Read("Thing_b", Binary());
    for (const std::string name : {"", "b"}) {
        const Table<DRThing>* table = &Rows<DRThing>(name);
        ASSERT_EQ(table->All().size(), 3u);
        EXPECT_EQ(table->All()[0]->Id, 3);
        EXPECT_EQ(table->Get(3).Name, "second");
        EXPECT_EQ(table->Get(3).Cost, (std::vector<std::vector<int>>{{1, 1001, 5}, {1, 1002, 1}}));
        EXPECT_EQ((table->Find<&DRThing::Group, &DRThing::Level>(7, 2)->Id), 3); // returns the first matching row
        EXPECT_EQ((table->Where<&DRThing::Group, &DRThing::Level>(7, 2).size()), 2u);
        EXPECT_EQ(table->Where<&DRThing::Group>(8).size(), 0u);
        EXPECT_EQ(table->Find<&DRThing::Name>("first")->Id, 1);
        EXPECT_EQ(table->Find(4), nullptr);
        EXPECT_THROW(table->Get(4), std::runtime_error);
    }
}

TEST_F(LoadedTables, RejectsInvalidTablesWithTheRowAndColumn)
{
    const auto error = [&](const std::string& table, const std::string& text) -> std::string {
        try {
            All.ReadText(table, text);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    };
    EXPECT_EQ(error("Thing", "\t1\t\t7\t1\ta\t\n\t2\t\tseven\t1\tb\t\n").rfind("Thing, row 2: Group", 0), 0u);
    EXPECT_EQ(error("Thing", "\t1\t\t7\t1\ta\t\n\t1\t\t7\t1\tb\t\n"), "Thing, row 2: Id: 1 is used twice");
    EXPECT_EQ(error("Nothing", ""), "Nothing: there is no row class of this name");
    EXPECT_EQ(error("Thing_a_b", ""), "Thing_a_b: there is no row class of this name");
    EXPECT_EQ(All.Find("Thing"), nullptr);
    EXPECT_EQ(error("Thing_", ""), ""); // no error: the part behind "_" and the file may be empty
    EXPECT_TRUE(Rows<DRThing>().All().empty());
    EXPECT_EQ(error("Thing", ""), "Thing: the table is already loaded");
}

TEST_F(LoadedTables, TruncatedTablesFailWithTheirName)
{
    All.ReadText("Thing", Text);
    const std::string bytes = Binary();
    int good = 0;
    for (size_t length = 0; length <= bytes.size(); ++length) {
        const std::string name = "Thing_" + std::to_string(length);
        try {
            All.Read(name, std::string_view(bytes).substr(0, length));
            ++good; // the file was cut between two rows, so it is readable
        } catch (const std::exception& error) {
            EXPECT_EQ(std::string(error.what()).rfind(name + ", row ", 0), 0u) << error.what();
        }
    }
    EXPECT_EQ(good, 4);
}

TEST_F(LoadedTables, LoadingFinishesLaterAndReportsItsFailure)
{
    const TemporaryFolder folder;
    WriteFile(folder.Path + "/Thing.txt", Text);
    WriteFile(folder.Path + "/Thing_c.bytes", "");
    The<Assets>().Mount(folder.Path);
    const Loading good = All.Load("Thing", "Thing.txt"), missing = All.Load("Thing_b", "Thing_b.bytes"),
                  empty = All.Load("Thing_c", "Thing_c.bytes"); // a table without rows
    EXPECT_FALSE(good.IsDone());
    Run(0.1f);
    EXPECT_TRUE(good.IsDone() && !good.IsFailed()) << good.Reason();
    EXPECT_TRUE(empty.IsDone() && !empty.IsFailed()) << empty.Reason();
    EXPECT_TRUE(Rows<DRThing>("c").All().empty());
    EXPECT_TRUE(missing.IsFailed());
    EXPECT_NE(missing.Reason().find("Thing_b.bytes"), std::string::npos);
    EXPECT_EQ(Errors.size(), 1u); // Assets logs the missing file
    Errors.clear();
}

}
