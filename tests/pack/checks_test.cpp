/*
 * Puts mistakes into a copy of the game's content and checks that the packer reports them. Each
 * Break function edits one file and notes how the message should begin; ExpectErrors then packs
 * once and looks for all these beginnings. The edits of a test pile up in the same folder, so a
 * later edit reads what earlier ones have written. Line numbers are noted at the time of the edit,
 * so no edit may add or remove lines above a place that is already noted. Errors beyond the
 * expected ones do not fail ExpectErrors, because one mistake can cause several messages.
 */
#include "engine/base/text.h"
#include "pack/figures.h"
#include "pack/packer.h"
#include "tests/pack/folder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <regex>

using namespace pack;
using Texts = std::vector<std::string>;

namespace {

// A copy of the game's content, into which tests put errors.
struct BadContent : testing::Test {
    // Content is the input that tests change, Assets the folder that the packer writes to.
    // GoogleTest builds a new fixture for each test, so no mistake reaches another test.
    TestFolder Content, Assets;
    // Beginnings of messages, in the order of the edits. Tests replace the last one when the
    // packer reports a mistake in another place than the edited one.
    Texts Expected;

    // The source path is relative, so the tests must run in the folder that holds `content`.
    BadContent() { std::filesystem::copy("content", Content.Path, std::filesystem::copy_options::recursive); }

    // Changes a cell in the row `id` and expects that the packer reports `error` for it.
    void BreakCell(const std::string& table, const std::string& id, const std::string& column,
                   const std::string& value, const std::string& error)
    {
        const std::string file = "tables/" + table + ".tsv", text = Content.Read(file);
        // The first line holds the names of the columns; the position of a name there is the
        // position of its cell in each row.
        auto lines = engine::Split(text, '\n');
        const auto columns = engine::Split(lines[0], '\t');
        const size_t at = size_t(std::find(columns.begin(), columns.end(), column) - columns.begin());
        // An unknown column gives at == columns.size(). The assertion leaves only this function,
        // so the test goes on with its other mistakes and still fails.
        ASSERT_LT(at, columns.size()) << column;
        std::string changed;
        bool isFound = false;
        for (size_t i = 0; i < lines.size(); ++i) {
            auto cells = engine::Split(lines[i], '\t');
            // A row counts only if its first cell is empty and its second is the id. The header
            // and lines with text in the first cell are copied as they are.
            const bool isIt = i > 0 && cells.size() > 1 && cells[0].empty() && cells[1] == id;
            if (isIt) {
                // A row can have fewer cells than the header. With 3 cells and at = 5 it grows to
                // 6, so that the new value lands in its column.
                cells.resize(std::max(cells.size(), at + 1));
                cells[at] = value;
                isFound = true;
            }
            // Only cells after the first get a tab before them, so an unchanged row is written as
            // it was read.
            for (size_t k = 0; k < cells.size(); ++k) changed.append(k ? "\t" : "").append(cells[k]);
            changed += '\n';
            // The index i starts at 0 but messages count lines from 1: the row at i = 4 is
            // expected as `tables/MonsterBase.tsv:5 Hp: ...`. The loop does not stop at a match,
            // so a second row with the same id would be changed and expected too.
            if (isIt) Expected.push_back(engine::Format("{0}:{1} {2}: {3}", file, int(i + 1), column, error));
        }
        // Without a matching row nothing is written.
        ASSERT_TRUE(isFound) << file << " " << id;
        Content.Write(file, changed);
    }
    void BreakText(const std::string& file, const std::string& from, const std::string& to, const std::string& error)
    {
        std::string text = Content.Read(file);
        // Only the first occurrence is changed, so `from` needs enough text around it to hit the
        // right place.
        const size_t at = text.find(from);
        ASSERT_NE(at, text.npos) << file << " " << from;
        const int line = int(std::count(text.begin(), text.begin() + long(at), '\n')) + 1;
        Content.Write(file, text.replace(at, from.size(), to));
        // With an empty `error`, only the file and line are expected. Callers that pass one set
        // Expected.back() right after the call, while the last entry is still theirs.
        Expected.push_back(engine::Format("{0}:{1} {2}", file, line, error));
    }
    void ExpectErrors()
    {
        // Packs once for all mistakes, so this also checks that one error does not hide the
        // others.
        const Texts errors = PackContent();
        for (const std::string& expected : Expected)
            EXPECT_TRUE(std::any_of(errors.begin(), errors.end(), [&](const auto& error) {
                return error.starts_with(expected); // the error can end with a suggestion
            })) << expected;
        // HasFailure also counts failed edits from earlier in the test. The whole list then shows
        // what the packer said instead of an expected message.
        if (HasFailure()) {
            for (const std::string& error : errors) std::cout << error << "\n";
        }
    }
    Texts PackContent()
    {
        std::vector<Rule> rules;
        const std::string skipped = "ui sounds"; // packing them is slow, and other tests check them
        for (const Rule& rule : Rules) {
            // A rule with an empty folder must be let through first: an empty text is found at
            // position 0 of every text, so the search alone would drop it.
            if (rule.Folder[0] == '\0' || skipped.find(rule.Folder) == skipped.npos) rules.push_back(rule);
        }
        return Pack(Content.Path, Assets.Path, rules).Errors;
    }
};

}

TEST_F(BadContent, AllErrorsAreReportedTogether)
{
    // Otherwise an error that was there before could pass for one that the test caused. The
    // assertion ends the test, as the rest would prove nothing.
    ASSERT_EQ(PackContent(), Texts{}); // the unchanged content has no errors

    // Waves are separated by `*`. This value has one part, but the battle has 5 waves.
    BreakCell("BattleBase", "1", "NaturalRefreshLibNormal", "[1101,100]", "1 libraries for 5 waves");
    BreakCell("BattleBase", "2", "NaturalRefresh", "[8,0,0,0,0,0]",
              "DRBattleBase 2: [8,0,0,0,0,0] is not a valid wave");
    BreakCell("BattleBase", "3", "NaturalRefresh", "[0,0,0,0,0,0,0]", "the first wave needs at least 1 normal enemy");
    BreakCell("BattleBase", "4", "NaturalRefreshLibBoss", "4109", "no row 4109 in MonsterBase");
    // Five waves, as needed, but the weights of the first are 1 + 1 = 2; each of the other four
    // has 100.
    BreakCell("BattleBase", "5", "NaturalRefreshLibNormal",
              "[1101,1][1102,1]*[1101,100]*[1101,100]*[1101,100]*[1101,100]",
              "the weights of wave 0 sum to 2; expected about 100 in all");
    BreakCell("BattleRoleComposeStrategy", "1", "IntervalTime", "4,5", "2 waiting times for 1 drops in RefreshLib");
    BreakCell("MonsterBase", "1101", "Skill", "31012", "no row 31012 in MonsterSkill");
    BreakCell("MonsterBase", "1102", "AssetName", "Nobody", "there is no objects/Enemy/Nobody.json");
    BreakCell("MonsterBase", "1103", "Hp", "", "\"\" is not a whole number");
    BreakCell("MonsterBase", "3101", "DropReward", "[99,100]", "no row 99 in DropLib");
    BreakCell("ChapterStage", "1011", "BattleId", "77", "no row 77 in BattleBase");
    BreakCell("ChapterStage", "1021", "SceneConfigId", "199", "there is no config/ChapterMode/199.json");
    // The 5 places are valid by themselves. With the hero that this stage lends, there are 6.
    BreakCell("ChapterStage", "1031", "BattleRoleLimited", "5",
              "5 places and 1 lent heroes; together at most 5 are allowed");
    BreakCell("ChapterStage", "1041", "RewardCommon", "[1,999,1]", "no row 999 in Item");
    // Neither file is wrong alone: battle 5 has a boss, and only together with scene file 101,
    // which names no place for one, is it an error.
    BreakCell("ChapterStage", "1051", "SceneConfigId", "101",
              "battle 5 has a boss, but bossBornPosNameList in config/ChapterMode/101.json is empty");
    BreakCell("ChapterStage", "1071", "SceneConfigId", "104", "same scene and start positions as the previous stage");
    BreakCell("ChapterStage", "1021", "WillOpenForms", "MailForm",
              "no MailForm in UIForm.AssetName; did you mean MallForm?");
    BreakCell("BattlePass", "101", "BattlePassCondition", "77", "no row 77 in ChapterStage");
    // Prices are compared between goods: 300 pieces cost 50 here and 40 elsewhere.
    BreakCell("RechargeLib", "10409", "RechargePrice", "3,1002,50",
              "50 for 300 pieces of item 2001; other goods cost 40 for 300");
    BreakCell("RechargeLib", "10305", "RechargeItem", "[2,3,1]",
              "the price is fixed, but 150 to 300 pieces of item 1001");
    // The expected text stops at `or`, because only the beginning of the message is compared.
    BreakCell("RechargeLib", "1001", "RechargePrice", "1,0", "[1,0]: [1-2, value, price] or [3, Item, price] or");
    BreakCell("ChapterStage", "1061", "RewardCommon", "[4,1001,1]",
              "[4,1001,1]: [1, Item, count] or [2, NewRoleBase, count]");
    BreakCell("BattleBase", "10", "TriggerRefresh", "[Tens,10,4]",
              "triggerNameList in config/ChapterMode/106.json has no Tens; did you mean Tents?");
    BreakCell("BattleBaseRunaway", "400001", "TriggerStackGroup", "[K1,8,0][K2,8,0][K4,8,0]",
              "triggerNameList in config/RunawayMode/400001.json has no K4");
    // The first pair is valid, so the message must name the point of the second.
    BreakCell("BattleBaseRunaway", "400002", "PickThingConfig", "[1,1][22,1]",
              "pickupPoints in config/RunawayMode/400002.json has no 22");
    BreakCell("BattleBaseRunaway", "400003", "DropBattleItemPointGroup", "A,C",
              "Runaway_01 has no C below 战斗道具点");
    BreakCell("MonsterSkill", "30101", "OtherParams", "3,1199", "no row 1199 in MonsterBase");
    // The list leaves out 41010, which the battle's own waves contain, so the stage would not
    // announce it.
    BreakCell("ChapterStage", "1101", "MonsterInfo", "1101,1103",
              "41010 is missing: battle 10 has this elite or boss");
    BreakCell("GameBasic", "10000", "HardModeUnlock", "1,1,11", "there is no stage 1-11 of difficulty 1");
    static const std::regex shut("(\"ROLE_LIST_NOT_USE\": )\\[.*\\]");
    // This edit is valid and notes no error. It shuts out hero 1002, which turns the next two
    // cells into mistakes, so it must stay in this test together with them. The dot does not match
    // line breaks, so the change stays within one line.
    Content.Write("config/game.json", std::regex_replace(Content.Read("config/game.json"), shut, "$1[1002]"));
    BreakCell("ChapterStage", "1091", "TryRole", "[1002,5,0,5,0,1]", "hero 1002 is not allowed: ROLE_LIST_NOT_USE");
    // The reward contains fragments of this hero.
    BreakCell("DropLib", "2", "Reward", "[1,10021,1,1,100]", "hero 1002 is not allowed: ROLE_LIST_NOT_USE");
    BreakCell("NewRoleBase", "1007", "RoleSkillUnlock", "5,15,20",
              "20: each skill needs a breakthrough level of its own");
    BreakCell("NewRoleBase", "1001", "RoleWeapon", "10099", "no row 10099 in NewWeaponBase");
    BreakCell("Item", "1001", "GetWay", "", "empty; expected where players get this item, or [0,0]: nowhere");
    // Grades follow the order of the rows, so the message names the one number that fits this row.
    BreakCell("PlayerLevel", "1003", "PlayerGrade", "4", "3 was expected here");
    // 3: the reward is a hero
    BreakCell("PlayerLevel", "1004", "PlayerReward", "[3,1003]", "no row 1003 in NewRoleBase");
    // The task counts floors of the tower.
    BreakCell("TaskLib", "324", "TaskValues", "5,10,999", "999 can never be reached");
    // This task counts the skill chips of a hero.
    BreakCell("SurviveWayTask", "505", "SurvivalTaskValues", "999", "999 can never be reached");
    // The task counts hard stages.
    BreakCell("SurviveWayTask", "504", "SurvivalTaskValues", "999", "999 can never be reached");
    BreakCell("ChapterBase", "1002", "Chapter", "4", "the chapter needs stages of both difficulties");
    // Both tabs stay, so the English cell becomes empty and the later languages keep their
    // columns.
    BreakText("texts/battle.tsv", "\tPaused\t", "\t\t", "text_pause_title: no text in English");
    BreakText("texts/items.tsv", "\tDiamonds\t", "\tDiamonds 💎\t", "text_name_item_1002: no font can draw 💎");
    // Removes the whole field; the line is still right, because the line break stays.
    BreakText("tables/growth.json", "\"interval\": 0.65, ", "", "interval is missing");
    BreakText("config/game.json", "\"ROLE_MAX_STAR_PHASE\"", "\"ROLE_STAR_PHASE\"",
              "there is no field ROLE_STAR_PHASE");
    BreakText("config/ChapterMode/102.json", "\"Dusk\"", "\"Evening\"",
              "artType: one of Daytime, Dusk, Night was expected");
    BreakText("config/ChapterMode/104.json", "\"WeatherRain\"", "\"WeatherFrogs\"",
              "weatherInfo: there is no scenes/styles/WeatherFrogs.json");
    BreakText("config/RunawayMode/400001.json", "\"End\"", "\"\"",
              "endPointName: empty; expected the point at the end of the road");
    BreakText("scenes/styles/WeatherSnow.json", "\"Snow\"", "\"Sleet\"", "");
    // The message has no line number here, so the beginning that BreakText noted would not match.
    Expected.back() = "scenes/styles/WeatherSnow.json there is no objects/Effects/Sleet.json";
    BreakText("scenes/Street_01.json", "[\"lamp\"", "[\"lantern\"", "build: there is no piece lantern");
    BreakText("scenes/Yard_01.json", "[[0, 14]]", "[[0, 94]]", "Boss: the point 0, 94 is not on walkable ground");
    BreakText("objects/Hero.json", "\"Body\"", "\"Bodi\"", "there is no component Bodi");
    BreakText("objects/Enemy/IronRam.json", "Trees/mechman", "Trees/machine", "tree: there is no trees/machine.json");
    BreakText("objects/Battle.json", "\"Dusk\"", "\"Dawn\"", "styleScenes: there is no scenes/styles/Dawn.json");
    BreakText("objects/Battle.json", "\"/LookatPoint\"", "\"/Lookat\"", "");
    // The path is written in the object but looked up in the scenes that use it, so the message
    // names a scene.
    Expected.back() = "scenes/Yard_01.json VirtualCamera.follow: there is no object /Lookat";
    BreakText("objects/Enemy/IronRam.json", "\"AttackSoundId\": 52302", "\"AttackSoundId\": 3",
              "AttackSoundId: no row 3 in sounds/game.tsv");
    BreakText("objects/Crowd.json", "\"centre\"", "\"center\"", "CapsuleCollider: there is no field center");
    BreakText("objects/Enemy/Doctor.json", "\"Doctor\"", "\"Dentist\"",
              "model: there is no figure, piece or file Dentist");
    // Errors in the figures, objects and rows of enemies.
    BreakCell("MonsterSkill", "2002", "OtherParams", "1.3,8", "SetSkillDeathChainsaw needs 7 numbers");
    // The skill needs 0.45 s, so 0.4 s is too short by itself, without a look at its clip.
    BreakCell("MonsterSkill", "1001", "SkillDuration", "0.4", "SetSkillChop needs at least 0.45 s");
    BreakText("trees/bride.json", "\"SkillAniName\": \"Skill_1\"", "\"SkillAniName\": \"Skill_9\"",
              "SetSkillDeathClaw: Bride has no clip Skill_9");
    BreakText("models/motions/giants.txt", "film salvo 3", "film salvo 2.5", "");
    // The clip is shortened in the motion file, but the message belongs to the tree that casts the
    // skill: 2.5 s are less than the 2.6 s that the skill needs.
    Expected.back() = "trees/alloy-mecha.json:17 SetSkillAMMissiles: clip Skill_4 of AlloyMecha lasts 2.5 s, but the "
                      "skill needs 2.6 s";
    BreakText("objects/Enemy/DoorMan.json", "\"Elite_Bigman_CarDoor_02\"", "\"Door\"", "");
    Expected.back() = "objects/Enemy/DoorMan.json:1 Elite_BigMan needs a bone or object Elite_Bigman_CarDoor_02";
    BreakText("trees/boomer.json", "\"StartPosName\": \"SkillStartPos\"", "\"StartPosName\": \"Mouth\"", "");
    Expected.back() = "trees/boomer.json:6 SetSkillCommonThrowByEnemy: Boomer has no bone or object Mouth";
    BreakText("scenes/Flats_01.json", "\"EntranceFlats_01\"", "\"EntranceFlat\"",
              "film: there is no timelines/EntranceFlat.json");
    BreakText("scenes/Wreck_01.json", "\"../Look\"", "\"../Door\"",
              "VirtualCamera.lookAt: there is no object ../Door");
    BreakText("timelines/EntranceQuay_01.json", "\"object\": \"Eye\"", "\"object\": \"Eyes\"",
              "object: Entrance has no object Eyes");
    // Puts one more number before the three of the first key, which then has 4.
    BreakText("timelines/EntranceYard_01.json", "\"values\": [", "\"values\": [1, ", "");
    Expected.back() = "timelines/EntranceYard_01.json:5 track Eye: a key has 4 values; expected 3";
    BreakText("timelines/HeroFilm.json", "\"does\": \"clip\"", "\"does\": \"clips\"",
              "does: one of clip, active, place");
    BreakText("timelines/BossEnter.json", "/52107.ogg", "/5210.ogg",
              "there is no sound Assets/GameMain/Sounds/GameSound/5210.ogg");
    BreakText("timelines/Roadblock.json", "[0, 0, 76]", "[0, 0, 180]",
              "track Left: half a turn or more since the key before");
    // The end of the cutscene does not move with its keys: a key moved from 4.4 s to 5.4 s lies
    // after the end and is reported.
    BreakText("timelines/EntranceRampart_01.json", "\"time\": 4.4, \"values\": [0, 15.8",
              "\"time\": 5.4, \"values\": [0, 15.8", "track Eye: a key at 5.4 s, but the cutscene ends after 4.4 s");
    BreakText("config/SpiderMode/100003.json", "\"8\"", "\"FarEast\"",
              "poisonTrapPointNameList: SpiderLand has no FarEast below 毒物陷阱位置");
    // The name of the text is made from the number, so 9 fails only because no text ends with
    // panel9.
    BreakCell("RechargeLib", "10401", "Storetype", "9", "there is no text text_shop_1_title_panel9");
    BreakText("texts/lobby.tsv", "text_settings_language_9\t", "text_settings_language_90\t", "");
    Expected.back() = "texts/lobby.tsv:1 no text text_settings_language_9, the name of ChineseTraditional";
    BreakText("objects/Enemy/Captain.json", "\"Node\": \"Bip001 Prop1\"", "\"Node\": \"Muzzle\"",
              "Node: there is no bone or object Muzzle");

    BreakText("models/figures.json", "\"tank*1.6\"", "\"tonk\"", "Doctor: there is no gear \"tonk\"");
    BreakText("effects/game.tsv", "\tmuzzle\tshot\t", "\tmuzle\tshot\t", "there is no family muzle");
    // Replaces the name with itself: the file stays the same, and the call only finds the line and
    // notes the message. The mistake itself is the model file written below.
    BreakText("models/figures.json", "\"Role1007\"", "\"Role1007\"", "Role1007 (models/Role1007.glb) lacks clip Run");
    figures::FigureDesign figure;
    figure.motion = "soldier";
    // The scripts come from the original folder, not from the changed copy, so the mistakes put
    // into the motions and figures above cannot disturb this model.
    engine::ModelData handmade = figures::BuildFigure("Role1007", figure, figures::Scripts::Read("content"));
    // The model keeps its other clips, so the message must name Run.
    std::erase_if(handmade.Clips, [](const engine::ClipData& clip) { return clip.Name == "Run"; });
    Content.Write("models/Role1007.glb", figures::WriteGltf(handmade));

    // Must come after the last edit, as it packs the folder in its present state.
    ExpectErrors();
}

// Errors that the packer once accepted: the game did not start, a battle never ended or a page stayed closed.
TEST_F(BadContent, NumbersThatStopTheGameAreReported)
{
    BreakCell("GameBasic", "10000", "FunctionRefresh", "5 o clock", "5 o clock is not a time of day like 05:00:00");
    BreakCell("NewWeaponBase", "10010", "WeaponStar", "5", "[5]: [lowest, highest] was expected");
    // The highest number allowed is left out of the expected text, so the test does not depend on
    // it.
    BreakCell("NewWeaponBase", "10020", "WeaponStar", "0,9", "0,9; expected a lowest and a highest number from 0 to");
    BreakCell("NewWeaponBase", "10020", "WeaponLevel", "1,999",
              "1,999; expected a lowest and a highest number from 1 to");
    BreakCell("NewRoleBase", "1001", "RoleStar", "0,9", "0,9; expected a lowest and a highest number from 0 to");
    BreakCell("NewRoleBase", "1001", "RoleLevel", "1,999", "1,999; expected a lowest and a highest number from 1 to");
    BreakCell("StageDifficulty", "1011", "HpAdd", "0", "0: factor>0 was expected");
    BreakCell("DailyMissionStage", "100001", "BattleId", "0", "0: id>0 was expected");
    // 9 is a valid number here; the error is that the text named after it does not exist.
    BreakCell("DailyMissionStage", "100001", "Order", "9", "there is no text text_Dailycopy_Difficulty9");
    BreakCell("MonsterSkill", "1001", "ReleaseDis", "4", "[4]: [least, most] was expected");
    BreakCell("TaskDaily", "1", "DailyActivityRewards", "[1001,60]*[2001,30]*[1002,10]*[3001,30]",
              "4 entries; expected 5");
    BreakCell("TaskDaily", "7", "Tasktype", "0", "0: 1-2 was expected");
    BreakCell("TaskDaily", "3", "DailyTaskLevel", "9", "2 was expected here");
    BreakCell("TaskLib", "101", "TaskCategory", "0", "0: 1-3 was expected");
    BreakCell("OffLineReward", "2", "Offlinelevel", "0", "2 was expected here");
    // The cell counts seconds, so 12 is far below the 3600 of an hour.
    BreakCell("OffLineReward", "3", "Hanguptime", "12", "12 seconds; expected at least an hour");
    BreakCell("TrialLandRewardLib", "101", "Typeofactivity", "0", "0: 1-2 was expected");
    BreakCell("BattleBaseRoadOfTrial", "11", "Difficultyunlocked", "0", "no row 0 in ChapterStage");
    BreakCell("DailyMissionBase", "10002", "Type", "0", "0: type>0 was expected");
    BreakCell("NewRoleBase", "1004", "RoleLevel", "0,100", "0: lowest>0 was expected");
    BreakCell("RechargeLib", "1001", "RechargePrice", "0,0,0.99",
              "[0,0,0.99]: [1-2, value, price] or [3, Item, price] or");
    BreakCell("Vip", "10003", "VIPgiftbag", "0", "no row 0 in RechargeLib");
    BreakCell("RecruitCard", "101", "RecruitGroup", "0", "there is no text text_recruit_title_0");
    BreakCell("Vip", "10001", "VIPgrade", "0", "1 was expected for this Id");
    BreakCell("CardPool", "101", "LibWeight", "50,40,3,4",
              "[50,40,3,4]: [normal, exp, star, hero, weapon] was expected");
    BreakCell("BattleBase", "10", "TriggerRefresh", "[Tents,10]",
              "[Tents,10]: none or [trigger, enemies, seconds] was expected");
    BreakCell("NewGuide", "20001", "RolePosition", "6", "[6]: none or [x, y] was expected");
    BreakCell("RoadOfTrialStrategy", "10", "MonsterConfiguration", "",
              "[]: [RoadOfTrialEnemyLib, weight] was expected");
    // Puts an empty name before the first one; the names that follow stay valid.
    BreakText("config/ChapterMode/103.json", "\"airDropPointNameList\": [\"", "\"airDropPointNameList\": [\"\", \"",
              "airDropPointNameList: an empty name");
    // The minus sign lands directly before the number and makes it negative, whatever the number
    // is.
    BreakText("config/game.json", "\"BATTLE_ENEMY_ACTIVE_COUNT\": ", "\"BATTLE_ENEMY_ACTIVE_COUNT\": -",
              "BATTLE_ENEMY_ACTIVE_COUNT: more than 0 was expected");
    // The stage exists, but its scene has no entrance to film. The check goes from the list
    // through the stage to the scene.
    BreakText("config/game.json", "ENTRANCE_STAGE_ID_LIST\": [1051", "ENTRANCE_STAGE_ID_LIST\": [1021",
              "BATTLE_CHAPTER_CAMERA_ENTRANCE_STAGE_ID_LIST: stage 1021: Street_01 has no object TimeLine/Entrance");
    // From here to the end of this test, each mistake creates content that players can never reach or see.
    BreakCell("BattlePass", "102", "BattlePassCondition", "1021", "stage 1021 is in pass 1 already");
    BreakCell("RoadOfTrialTalentStrategy", "1", "Talentrare", "1002", "");
    // The changed cell is in another table than the reported rows. Only the file is expected, so
    // any row of it will do.
    Expected.back() = "tables/RoadOfTrialTalentLib.tsv:";
    // `*` separates the goals, and one goal can have several rewards: the first two brackets
    // belong together, which leaves 3 groups for 4 goals.
    BreakCell("TaskLib", "301", "TaskReward", "[1,1002,20][1,1002,40]*[1,1002,60]*[1,1002,100]",
              "3 rewards for 4 goals");
    // The second 5 is not higher than the first, so equal goals are refused too.
    BreakCell("TaskLib", "302", "TaskValues", "3,5,5,12", "each goal must be higher than the one before");
    BreakCell("DailyMissionStage", "100004", "UnlockStageStr", "7", "\"7\"; expected 6, as in UnlockPlayerLevel");
    BreakCell("DailyMissionBase", "10003", "UnlockStageStr", "", "\"\"; expected 4, as in UnlockPlayerLevel");
    BreakCell("NewGuide", "20002", "DialogPosition", "150,1600", "150,1600; expected a position on a screen of");
    BreakCell("RelicTalentLib", "13", "Talentunlocked", "7", "7 can never be reached: a hero wears at most");
    BreakCell("MonsterBase", "4101", "Skill", "3001,3002,3003,3004,3005,6001", "trees/doctor.json never casts 6001");
    // With no text given, any message about this cell is accepted.
    BreakCell("MonsterBase", "3101", "IsShowTimeLine", "true", "");
    BreakCell("MonsterManual", "1010", "UnlockMonsterId", "1101", "");
    // The manual's row now points to 1101, so the enemy that it named before has no row. The
    // message is about that enemy and stands in its own table.
    Expected.back() = "tables/MonsterBase.tsv:31 Id: this elite or boss has no row in MonsterManual";
    BreakCell("ChapterStage", "1071", "MonsterInfo", "1101", "3103 is missing: battle 7 has this elite or boss");
    BreakCell("DailyMissionStage", "100003", "Order", "2", "stage 100002 of this mission already has 2");
    BreakCell("DailyMissionStage", "300002", "MonsterInfo", "1121",
              "3101 is missing: battle 300002 has this elite or boss");
    // 100001 is a valid number, but it must match the file's name, which is 100002.
    BreakText("config/SpiderMode/100002.json", "\"SceneConfigId\": 100002", "\"SceneConfigId\": 100001",
              "SceneConfigId: 100001 is not the number of this file");
    BreakText("texts/relics.tsv", "text_RelicEquipment_3\t", "text_RelicEquipment_33\t", "");
    // Any message about this file is accepted, with or without a line number.
    Expected.back() = "tables/relics.json";
    BreakText("texts/talents.tsv", "text_name_talent_1003\t", "text_name_talent_9003\t", "");
    // The text is missing in one file, but the message names the row of the talent that needs it.
    Expected.back() = "tables/RoadOfTrialTalentLib.tsv:5 Id: there is no text text_name_talent_1003";
    ExpectErrors();
}

TEST_F(BadContent, BoxesMayContainThemselves)
{
    // The empty texts note beginnings that are never compared, because this test looks at the list
    // of errors itself.
    BreakCell("AdsReward", "1001", "NormalLib", "[1001,200,300,50][5001,1,1,50]", "");
    BreakCell("ChapterStage", "1011", "RewardCommon", "[1,5001,1]", "");
    const Texts errors = PackContent();
    // Packing must come to an end and report one error only. The assertion also keeps errors[0]
    // below from being read in an empty list.
    ASSERT_EQ(errors.size(), 1u);
    // Looks for the text anywhere in the message, so the file and line before it are left open.
    EXPECT_NE(errors[0].find("GetWay: no way is listed, but way 1 gives this item"), std::string::npos);
}
