#include "engine/base/fields.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/system.h"
#include "tests/pack/packed.h"

using namespace pack;
using Texts = std::vector<std::string>;

namespace {

template <class Row>
std::vector<Row> RowsOf(const std::string& bytes)
{
    std::vector<Row> rows;
    for (size_t at = 0; at < bytes.size();) engine::ReadBinaryRow(engine::NextRow(bytes, at), rows.emplace_back());
    return rows;
}

using TablesTest = PackedContent;

}

TEST_F(TablesTest, RowsTextsAndLists)
{
    Content.Write("tables/Music.tsv",
                  "#\tId\tremark\tAssetName\tVolume\n\t1001\tlobby\tlobby\t0.5\n#\ta comment\n\n");
    Content.Write("texts/forms.tsv",
                  "#\tkey\tEnglish\tChineseSimplified\tChineseTraditional\tKorean\n"
                  "\ttext_pause_title\tPaused\t暂停\t\t\n\ttext_wave\tWave {0}|of {1}\t第{0}波|共{1}波\n");
    EXPECT_EQ(Errors(), Texts{});
    const auto music = RowsOf<game::DRMusic>(Files["Configs/DataTables/Music.bytes"]);
    ASSERT_EQ(music.size(), 1u);
    EXPECT_EQ(music[0].Id, 1001);
    EXPECT_EQ(music[0].Volume, 0.5f);
    EXPECT_NE(Files["Configs/DataTables/Localization.bytes"].find("Wave {0}|of {1}"), std::string::npos);
    EXPECT_EQ(Files["Configs/DataTableListConfig.json"], R"({"Localization":"Localization","Music":"Music"})");
    EXPECT_EQ(Files["Configs/FGUIPackageListConfig.json"], "[]");
}

TEST_F(TablesTest, Growth)
{
    Content.Write("tables/growth.json", R"({ "1007": { "attack": 56, "interval": 0.45, "hp": 850, "defense": 12,
        "crit": [10, 150], "speed": 4.8, "weapon": { "id": 10070, "attack": 14, "hp": 150, "defense": 3, "range": 9,
        "pierce": 2, "push": 0.15 } } })");
    EXPECT_EQ(Errors(), Texts{});
    const auto levels = RowsOf<game::DRNewRoleLevel>(Files["Configs/DataTables/NewRoleLevel.bytes"]);
    ASSERT_EQ(levels.size(), 100u);
    EXPECT_EQ(levels[4].Attack, 69);
    EXPECT_EQ(levels[4].Hp, 1054);
    for (const auto& [level, skill] : std::map<int, int>{{4, 0}, {5, 10072}, {15, 10073}, {25, 10074}, {35, 0}}) {
        EXPECT_EQ(levels[size_t(level - 1)].SkillGroup, skill) << level;
        EXPECT_EQ(levels[size_t(level - 1)].LevelWay, level % 10 == 5 ? 2 : 1) << level;
    }
    EXPECT_EQ(RowsOf<game::DRNewRoleStar>(Files["Configs/DataTables/NewRoleStar.bytes"]).size(), 30u);
}

TEST_F(TablesTest, MistakesOfTablesAndTexts)
{
    Content.Write("tables/Music.tsv", "#\tId\tremark\tAssetName\tVolume\n\t1\t\ta\tloud\n\t2\t\ta\t1\n\t2\t\ta\t1\n");
    Content.Write("tables/Musik.tsv", "#\tId\tremark\tAssetName\tVolume\n");
    Content.Write("tables/UIEffect.tsv", "#\tId\tremark\tAssetNam\n");
    Content.Write("tables/growth.json", "{ \"1001\": {\n \"atack\": 90 } }");
    Content.Write("texts/a.tsv", "#\tkey\tEnglish\tChineseSimplified\tChineseTraditional\tKorean\n"
                                 "\ttext_a\tA\t\n\ttext_b\t{0} B\t乙\n\ttext_a\tA\t甲\n");
    const Texts errors = Errors();
    for (const std::string wanted : {
             "tables/Music.tsv:2 Volume: ",
             "tables/Music.tsv:4 Id: 2 stands in line 3 already",
             "tables/Musik.tsv there is no row class",
             "tables/UIEffect.tsv:1 AssetName: column 3 is AssetNam",
             "tables/growth.json:2 there is no field atack",
             "texts/a.tsv:2 text_a: no text in simplified Chinese",
             "texts/a.tsv:3 text_b: \"乙\" has other places than the English",
             "texts/a.tsv:4 text_a: it stands in texts/a.tsv:2 already",
         }) {
        EXPECT_TRUE(std::any_of(errors.begin(), errors.end(), [&](const std::string& error) {
            return error.starts_with(wanted);
        })) << wanted;
    }
}
