/*
 * Loads configuration files through the mounted assets and checks what the components keep of them
 * when a file is whole, lacks fields or misspells one. A test writes JSON into the fixture's
 * temporary folder, calls the loader and reads the result back through the game's accessors. The
 * global configuration is loaded within the call, while scene configurations need frames to run
 * and report their outcome through events.
 */
#include "engine/base/files.h"
#include "game/core/asset_names.h"
#include "game/data/config/game_config.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "tests/engine/base/base_test.h"

using namespace engine;
using namespace game;

namespace {

struct ConfigTest : BaseTest {
    TemporaryFolder Folder;

    ConfigTest() { The<Assets>().Mount(Folder.Path); }
    void Write(const std::string& name, const std::string& text) { WriteFile(Folder.Path + "/" + name, text); }
};

TEST_F(ConfigTest, ErrorNamesAllMissingFields)
{
    GameConfigInfo info;
    info.BATTLE_BGM_DICT = {{2001, {"Street_01"}}};
    const std::string whole = WriteJson(info), name = AssetUtility::GetConfigAsset("game");
    Write(name, whole);
    The<GameConfigComponent>().InitAssetData();
    EXPECT_EQ(GameConfig().BATTLE_BGM_DICT.Get(2001), Texts{"Street_01"});

    std::string less = whole;
    // Each piece must match the written JSON to the letter, since erase throws if find returns
    // npos. The comma goes with its field, so the rest stays valid JSON and only the missing names
    // can cause the error.
    for (const std::string_view field : {R"("TEST_CHAPTER_INDEX":0,)", R"("BATTLE_BGM_BOSS":[],)"})
        less.erase(less.find(field), field.size());
    Write(name, less);
    try {
        The<GameConfigComponent>().InitAssetData();
        // Leaves the test as failed, so the check behind the handler is reached only if loading
        // threw.
        FAIL();
    } catch (const std::exception& error) {
        const std::string text = error.what();
        EXPECT_NE(text.find("TEST_CHAPTER_INDEX"), std::string::npos) << text;
        EXPECT_NE(text.find("BATTLE_BGM_BOSS"), std::string::npos) << text;
    }
    EXPECT_EQ(GameConfig().BATTLE_BGM_DICT.Count(), 1); // the valid configuration is kept
}

TEST_F(ConfigTest, ReloadingKeepsChangesToSceneConfigurations)
{
    auto& configs = The<SceneConfigComponent>();
    Write(
        AssetUtility::GetSceneConfigAsset(101, "ChapterMode"),
        R"({"commonInfo": {"sceneName": "Street_01", "cameraPosType": "STRAIGHT_BACKWARD", "weatherInfo": {"weatherLevel": "大雪"},
              "bornInfoList": [{"bornGroupName": "North", "bornType": "CLIMBOUT", "rallyType": "RUN"}]}})");
    Write(AssetUtility::GetSceneConfigAsset(102, "ChapterMode"), R"({"commonInfo": {"scenName": "Street_01"}})");

    std::vector<std::string> events;
    Scope scope;
    scope.On<SceneConfigLoadSuccessEventArgs>(
        [&](const auto& e) { events.push_back(std::to_string(e.SceneConfigId)); });
    scope.On<SceneConfigLoadFailureEventArgs>([&](const auto& e) { events.push_back(e.ErrorMessage); });

    const Loading first = configs.LoadSceneConfig(101, BattleModeEnum::CHAPTER);
    // The load has only begun, so the getter must throw until a frame has completed it.
    EXPECT_THROW(configs.GetChapterModeSceneConfig(101), std::runtime_error);
    Run(0.1f);
    ASSERT_TRUE(first.IsDone() && !first.IsFailed()) << first.Reason();
    // Refers to the stored configuration itself, so the assignment below is a change that the
    // second load of 101 could overwrite.
    auto& common = configs.GetChapterModeSceneConfig(101).baseInfo.commonInfo;
    EXPECT_EQ(common.cameraPosType, CameraPosType::STRAIGHT_BACKWARD);
    EXPECT_EQ(common.weatherInfo.weatherLevel, WEATHERLEVEL::大雪);
    EXPECT_EQ(common.bornInfoList.at(0).bornType, EnemyBronType::CLIMBOUT);
    EXPECT_EQ(common.stageTriggerNum, 2);

    common.cameraPosType = CameraPosType::LEFT;
    configs.LoadSceneConfig(101, BattleModeEnum::CHAPTER);
    const Loading broken = configs.LoadSceneConfig(102, BattleModeEnum::CHAPTER);
    Run(0.1f);
    EXPECT_EQ(configs.GetChapterModeSceneConfig(101).baseInfo.commonInfo.cameraPosType, CameraPosType::LEFT);
    EXPECT_TRUE(broken.IsFailed());
    ASSERT_EQ(events.size(), 3u);
    // Loading 101 again still announces success, which makes "101" + "101"; the failure of 102
    // comes third.
    EXPECT_EQ(events[0] + events[1], "101101");
    EXPECT_NE(events[2].find("scenName"), std::string::npos) << events[2];
    EXPECT_FALSE(configs.HasRoadOfTrialSceneConfigInfo(101));
    Errors.clear(); // expected: loading the broken file also logs an error
}

}
