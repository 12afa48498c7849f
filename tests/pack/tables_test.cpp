/*
 * Writes tables, texts and JSON files into a temporary content folder, packs them, and checks the
 * rows and errors that come out. RowsOf turns packed bytes back into the game's row types, so the
 * tests see the values as the game reads them. Tests of valid input compare rows with
 * hand-calculated numbers; tests of faulty input look for messages with file and line. The last
 * test instead starts from the game's own skills.json, and RequiredNumbers tells it which numbers
 * to remove.
 */
#include "engine/base/fields.h"
#include "engine/base/files.h"
#include "game/battle/skills/skill_reader.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/system.h"
#include "game/data/rows/weapons.h"
#include "pack/growth.h"
#include "tests/pack/packed.h"

#include <regex>

using namespace pack;
using Texts = std::vector<std::string>;

namespace {

// Reads rows until the bytes are used up. The loop has no step of its own: NextRow moves the
// position to the following row, and emplace_back supplies the empty row that ReadBinaryRow fills.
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
    // The comment and the empty line at the end must not become rows, so exactly one row is
    // expected below.
    Content.Write("tables/Music.tsv",
                  "#\tId\tremark\tAssetName\tVolume\n\t1001\tlobby\tlobby\t0.5\n#\ta comment\n\n");
    Content.Write(
        "texts/forms.tsv",
        "#\tkey\tEnglish\tChineseSimplified\tChineseTraditional\tKorean\n"
        "\ttext_pause_title\tPaused\t暂停\t暫停\t\n\ttext_wave\tWave {0}|of {1}\t第{0}波|共{1}波\t第{0}波|共{1}波\n");
    // The Korean cells are empty or absent, and this is not an error, unlike a gap in the two
    // Chinese columns.
    EXPECT_EQ(PackContent(), Texts{});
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
    // Hero 1009 stands before 1007, and the packed rows keep this order instead of sorting by id.
    // The checks below therefore find hero 1009 at the start of each table.
    Content.Write("tables/growth.json", R"({ "1009": { "attack": 56, "interval": 0.45, "hp": 850, "defense": 12,
        "crit": [10, 150], "speed": 4.8, "weapon": { "hands": [10090, 10091], "attack": 14, "hp": 150, "defense": 3,
        "range": [9, 2], "pierce": 2, "push": 0.15, "thirdStar": "range" } },
        "1007": { "attack": 56, "interval": 0.45, "hp": 850, "defense": 12, "crit": [10, 150], "speed": 4.8,
        "weapon": { "hands": [10070], "attack": 14, "hp": 150, "defense": 3, "range": 8, "pierce": 2, "push": 0.25,
        "thirdStar": "push" } } })");
    Content.Write(
        "tables/NewRoleBase.tsv",
        "#\tId\tremark\tRoleFragment\tRolePieceUnlock\tRoleTransformPiece\tRoleProfession\tRoleLevel\tRoleStar\t"
        "RoleSkill\tRoleSkillUnlock\tRoleWeapon\tRoleScore\tRoleBasesort\tGetWay\n"
        "\t1009\t\t0\t0\t0\t1\t1,100\t0,5\t10095,10092,10094\t5,15,35\t10090\t1,1,1,1,1,1\t1\t\n");
    PackContent(); // expected errors: other data of this hero is missing
    const auto levels = RowsOf<game::DRNewRoleLevel>(Files["Configs/DataTables/NewRoleLevel.bytes"]);
    ASSERT_EQ(levels.size(), size_t(2 * MaxLevel));
    // Index 4 is level 5. Both values are 1.24 times those of level 1: 850 becomes 1054, and 56
    // becomes 69.44, stored as 69.
    EXPECT_EQ(levels[4].Attack, 69);
    EXPECT_EQ(levels[4].Hp, 1054);
    // The skills and their levels come from RoleSkill and RoleSkillUnlock: 5, 15 and 35. Level 25
    // shows that LevelWay depends on the last digit alone, because it is 2 there without a skill.
    for (const auto& [level, skill] : std::map<int, int>{{4, 0}, {5, 10095}, {15, 10092}, {25, 0}, {35, 10094}}) {
        EXPECT_EQ(levels[size_t(level - 1)].SkillGroup, skill) << level;
        EXPECT_EQ(levels[size_t(level - 1)].LevelWay, level % 10 == 5 ? 2 : 1) << level;
    }
    constexpr size_t starCount = MaxStar + 1; // with 0
    EXPECT_EQ(RowsOf<game::DRNewRoleStar>(Files["Configs/DataTables/NewRoleStar.bytes"]).size(), 2 * starCount * 5);
    const auto stars = RowsOf<game::DRNewWeaponStar>(Files["Configs/DataTables/NewWeaponStar.bytes"]);
    EXPECT_EQ(stars.at(0).WeaponAssetId, (game::Ints{10090, 10091}));
    // The looks of a weapon with more stars have one more digit in their id: 10090 becomes 100903.
    EXPECT_EQ(stars.at(24).WeaponAssetId, (game::Ints{100903, 100913})) << "four stars look like three";
    const auto features = RowsOf<game::DRNewWeaponFeature>(Files["Configs/DataTables/NewWeaponFeature.bytes"]);
    // The second number of "range": [9, 2] is the radius of the explosion, the first is the range
    // itself.
    EXPECT_EQ(features.at(0).ExplosionRange, 2);
    ASSERT_EQ(features.size(), 2 * starCount);
    // Six numbers for each hero, for 0 to 5 stars. Both weapons gain 1 with the first and 1 with
    // the fifth star. The first hero has "range" as thirdStar and so gains another 1 from the
    // third star on: 9, 10, 10, 11, 11, 12.
    const std::array ranges{9, 10, 10, 11, 11, 12, 8, 9, 9, 9, 9, 10};
    for (size_t i = 0; i < ranges.size(); ++i) {
        // Skips the rows of the first hero for the second half of the list: i = 7 gives starCount
        // + 1, the second hero with one star.
        const game::DRNewWeaponFeature& feature = features[i / 6 * starCount + i % 6];
        EXPECT_EQ(feature.Range, ranges[i]) << i;
        // The second hero has "push" as thirdStar, so its 0.25 rises by 0.15 to 0.4 at three
        // stars, while the first hero keeps 0.15.
        EXPECT_FLOAT_EQ(feature.Repel, i < 6 ? 0.15f : i < 9 ? 0.25f : 0.4f) << i;
    }
}

// Hero 1099 has no code in the game, so the test can choose any numbers for the hero's skills.
TEST_F(TablesTest, OneLineMakesAllLevelsTextsAndChipsOfASkill)
{
    const std::string buffs =
        "#\tId\tremark\tBuffName\tBuffType\tBuffStorey\tBuffFigureType\tBuffFigureList\tBuffSec\t"
        "BuffDot\tBuffDamage\tBuffCategory\tBuffExclusiveList\tBuffWeedOutList\n";
    // The 7 is BuffSec. It comes back below as the number that {lasts1} names in the text of skill
    // 10992.
    Content.Write("tables/Buff.tsv", buffs + "\t6\t\tPoison\t6\t0\t0\t2\t7\t1\t0\tDEBUFF\t0\t0\n");
    // Gives the list 0, 2, 4 and so on, with MaxStar + 1 numbers, because a weapon skill has a row
    // for 0 stars too.
    std::string attacks = "0"; // for each number of stars
    for (int star = 1; star <= MaxStar; ++star) attacks += engine::Format(", {0}", 2 * star);
    Content.Write("tables/skills.json", R"({
        "10991": { "kind": "weapon", "at": 4, "with": { "Attack": [)" +
                                            attacks + R"(] } },
        "10992": { "kind": "ultimate", "every": 20, "damage": 160, "buffs": { "6": 50 }, "power": 30,
                   "with": { "Storms": 4, "Interval": 0.5 }, "adds": { "DEFENSE": 2 },
                   "grows": { "damage": 8, "DEFENSE": 10 }, "chips": { "AddKeepTime": 2, "AttackPercent": 50 } } })");
    Content.Write("texts/a.tsv",
                  "#\tkey\tEnglish\tChineseSimplified\tChineseTraditional\tKorean\n"
                  "\ttext_des_skill_10992_0\t{damage}% for {lasts1} s\t{lasts1}秒{damage}%\t{lasts1}秒{damage}%\n"
                  "\ttext_Chiptitle_3\tA\t甲\t甲\n\ttext_Chipdescription_3\t{0} s\t{0}秒\t{0}秒\n"
                  "\ttext_Chiptitle_10\tB\t乙\t乙\n\ttext_Chipdescription_10\t{0}%\t{0}%\t{0}%\n"
                  "\ttext_Chipdescription_10_10992\t{0}% more\t多{0}%\t多{0}%\n");
    PackContent(); // expected errors: texts are missing
    const auto skills = RowsOf<game::DRNewRoleSkill>(Files["Configs/DataTables/NewRoleSkill.bytes"]);
    ASSERT_EQ(skills.size(), size_t(MaxStar + 1 + 10)); // levels of the weapon and of the ultimate
    // The weapon's rows come first and start with 0 stars, so index MaxStar is its last row and
    // the ultimate starts at the next index.
    EXPECT_EQ(skills[MaxStar].OtherParams, Texts{std::to_string(2 * MaxStar)});
    EXPECT_EQ(skills[MaxStar].SkillTrigger, 3);
    const game::DRNewRoleSkill &first = skills[MaxStar + 1], &last = skills.back();
    // The id of a row is the skill's number followed by two digits for the level: 10992 and 01.
    EXPECT_EQ(first.Id, 1099201);
    EXPECT_EQ(first.SkillTriggerValue, 20);
    EXPECT_EQ(first.OtherParams, (Texts{"4", "0.5"}));
    EXPECT_EQ(first.SkillBuffAddRate, game::Ints{50});
    EXPECT_EQ(first.UpgradeConsumption, (game::Ints{0, 0, 0}));
    EXPECT_EQ(last.SkillLevel, 10);
    EXPECT_EQ(last.SkillValue, Texts{"275"}); // 160, and nine times 8 % of it
    // DEFENSE starts at 2 and grows by 10 % of that for each of nine levels: 2 + 9 * 0.2 = 3.8.
    EXPECT_EQ(last.SkillAttrAdd, (game::FloatLists{{4, 3.8f}}));

    // In the texts, the packer has replaced the name of each number by the number's index in SkillBuffValue.
    const std::string& texts = Files["Configs/DataTables/Localization.bytes"];
    // Looks the index up instead of fixing it, so the test does not depend on the order in which
    // the packer lists the numbers. A value that is absent gives the length of the list.
    const auto indexOf = [&last](const char* value) {
        return std::to_string(std::find(last.SkillBuffValue.begin(), last.SkillBuffValue.end(), value) -
                              last.SkillBuffValue.begin());
    };
    EXPECT_NE(texts.find("{" + indexOf("275") + "}% for {" + indexOf("7") + "}"), texts.npos) << texts;

    const auto chips = RowsOf<game::DRSkillChipLib>(Files["Configs/DataTables/SkillChipLib.bytes"]);
    ASSERT_EQ(chips.size(), 2u);
    EXPECT_EQ(chips[0].CalculationType, 1); // 1: pages show the chip's value unchanged; 2: divided by 10
    EXPECT_EQ(chips[1].CalculationType, 2);
    EXPECT_EQ(chips[1].Chiptype, game::ChipType::AttackPercent);
    // The text made for this skill is preferred to the general text_Chipdescription_10, which also
    // exists.
    EXPECT_EQ(chips[1].Describe, "text_Chipdescription_10_10992");
}

TEST_F(TablesTest, ErrorsInSkillsAreReported)
{
    Content.Write("tables/skills.json", R"({
        "10091": { "every": 4 },
        "10092": { "kind": "ultimate", "every": 20, "chance": 5 },
        "10093": { "kind": "passive", "grows": { "damage": 8 }, "with": { "Hits": [1, 2] } },
        "10094": { "kind": "active",
                   "dammage": 5 } })");
    Content.Write("texts/a.tsv", "#\tkey\tEnglish\tChineseSimplified\tChineseTraditional\tKorean\n"
                                 "\ttext_des_skill_10093_0\t{Blows}\t{Blows}\n");
    const Texts errors = PackContent();
    // Other errors may be in the list too, so the test looks for these and does not compare the
    // count.
    for (const char* wanted : {
             "tables/skills.json:2 10091: kind is missing",
             "tables/skills.json:3 10092: only one of every, chance and at is allowed",
             "tables/skills.json:4 10093: Hits: expected one number, or 10 for 10 levels",
             "tables/skills.json:4 10093: grows: the skill has no number damage",
             "tables/skills.json:6 there is no field dammage",
             "texts/a.tsv:2 text_des_skill_10093_0: skill 10093 has no Blows",
         })
        EXPECT_NE(std::find(errors.begin(), errors.end(), wanted), errors.end()) << wanted;
}

TEST_F(TablesTest, ErrorsInTablesAndTextsAreReported)
{
    Content.Write("tables/Music.tsv", "#\tId\tremark\tAssetName\tVolume\n\t1\t\ta\tloud\n\t2\t\ta\t1\n\t2\t\ta\t1\n");
    Content.Write("tables/Musik.tsv", "#\tId\tremark\tAssetName\tVolume\n");
    Content.Write("tables/UIEffect.tsv", "#\tId\tremark\tAssetNam\n");
    Content.Write("tables/growth.json", "{ \"1001\": {\n \"atack\": 90 } }");
    Content.Write("texts/a.tsv", "#\tkey\tEnglish\tChineseSimplified\tChineseTraditional\tKorean\n"
                                 "\ttext_a\tA\t\n\ttext_b\t{0} B\t乙\n\ttext_a\tA\t甲\n");
    const Texts errors = PackContent();
    for (const std::string wanted : {
             "tables/Music.tsv:2 Volume: ",
             "tables/Music.tsv:4 Id: 2 is already used in line 3",
             "tables/Musik.tsv the game has no table",
             "tables/UIEffect.tsv:1 column 3 must be AssetName, but is AssetNam",
             "tables/growth.json:2 there is no field atack",
             "texts/a.tsv:2 text_a: no text in ChineseSimplified",
             "texts/a.tsv:3 text_b: no text in ChineseTraditional",
             "texts/a.tsv:3 text_b: \"乙\" has other placeholders than the English text",
             "texts/a.tsv:4 text_a: already defined in texts/a.tsv:2",
         }) {
        EXPECT_TRUE(std::any_of(errors.begin(), errors.end(), [&](const std::string& error) {
            // Compares only the beginning, because the end of some messages, such as the reason
            // after "Volume: ", is not fixed here.
            return error.starts_with(wanted);
        })) << wanted;
    }
}

namespace {
// Collects the names of the numbers that a skill asks for. Passed to SkillEntry::Read, it answers
// each request for a number with 0 and notes the name, so the list follows the game's code and
// needs no upkeep here.
struct RequiredNumbers final : game::SkillReader {
    std::vector<std::string> All;

private:
    float Number(std::string_view name, game::ChipType, game::TalentTypeEnum, float) override
    {
        // A number without a name cannot be removed from the JSON, so it is left out.
        if (!name.empty()) All.emplace_back(name);
        return 0;
    }
};
}

// Removes one number at a time from a copy of the game's skills.json. The packer must report each missing number.
TEST_F(TablesTest, MissingNumbersOfSkillsAreReported)
{
    // The path is relative, so the test must run in the folder that contains content. A missing
    // file throws at value().
    const std::string lines = engine::ReadFile("content/tables/skills.json").value();
    for (const char* file : {"tables/Buff.tsv", "texts/skills.tsv"})
        Content.Write(file, engine::ReadFile(std::string("content/") + file).value());
    int tried = 0;
    for (const game::SkillEntry& entry : game::SkillEntries::All()) {
        RequiredNumbers required;
        entry.Read(required);
        // Finds the skill's part of the file by its layout: keys of skills are indented by exactly
        // two spaces. The last skill has no successor, so find gives npos and min picks the
        // closing brace of the file instead.
        const size_t begin = lines.find("\n  \"" + std::to_string(entry.Skill) + "\""),
                     end = std::min(lines.find("\n  \"", begin + 1), lines.rfind("\n}"));
        for (const std::string& name : required.All) {
            // The value is either a whole list in brackets or everything up to a comma, brace or
            // space.
            const std::string pair = "\"" + name + "\": (\\[[^\\]]*\\]|[^,} ]+)";
            // Takes one comma away together with the number, so the JSON stays valid. In { "A": 1,
            // "B": 2 }, removing B also removes the comma before it, and removing A, which has
            // none before it, removes the one after it.
            const std::regex number(", " + pair + "|" + pair + "(, )?");
            const std::string line = std::regex_replace(lines.substr(begin, end - begin), number, "");
            Content.Write("tables/skills.json", lines.substr(0, begin) + line + lines.substr(end));
            const Texts errors = PackContent();
            EXPECT_TRUE(std::any_of(errors.begin(), errors.end(),
                                    [&](const std::string& error) {
                                        return error.find(engine::Format("{0}: {1} is missing", entry.Skill, name)) !=
                                               error.npos;
                                    }))
                << entry.Skill << " " << name;
            ++tried;
        }
    }
    // Without this check the test would pass when no names were collected and nothing was tried.
    EXPECT_GT(tried, 20);
}
