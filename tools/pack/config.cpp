/*
 * Turns the JSON files under config/ into the configuration assets of the game and reports
 * mistakes in them on the way. PackConfig picks a packer by file name or by folder; the packer
 * reads the file into a game record, compares it with scenes, tables and other files, and returns
 * it as text, which PackConfig writes. The scene packers share CheckCommon, which reads the scene
 * once and hands back a SceneChecks for the checks of their own mode. Mistakes found by these
 * checks go through Report, which adds a line number, and they do not stop the packing.
 */
#include "game/core/test_component.h"
#include "game/core/time_stamp.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/system.h"
#include "game/data/sceneconfig/scene_config.h"
#include "game/sdk/desktop_channel.h"
#include "game/sdk/sdk_component.h"
#include "pack/objects.h"
#include "pack/records.h"
#include "pack/table.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

namespace pack {

using namespace engine;

namespace {

int LineOf(const std::string& field, const Json& json) // returns the line of the first such field; 0: not found
{
    // Direct members are tried before nested ones, so a field at this level wins over one of the
    // same name that stands earlier in the text but deeper.
    if (const Json* found = json.Find(field)) return found->Line;
    int line = 0;
    for (size_t i = 0; i < json.Members.size() && line == 0; ++i) line = LineOf(field, json.Members[i].second);
    return line;
}

void Report(Job& job, const std::string& field, const std::string& text)
{
    const std::string& file = job.Source();
    job.Error(file, LineOf(field, ParseFile(job, file)), Format("{0}: {1}", field, text));
}

// Checks that the objects that a scene configuration names exist in its scene.
class SceneChecks {
public:
    // If the scene is missing, this one error is all that is reported about it: m_HasScene stays
    // false, and the object checks then return at once instead of blaming each name in turn.
    SceneChecks(Job& job, const std::string& scene) : m_Job(job), m_Name(scene)
    {
        if (!job.Has("scenes/" + scene + ".json")) {
            Error("sceneName", "there is no scene " + scene);
        } else {
            m_Scene = ReadScene(job, scene);
            m_HasScene = true;
        }
    }

    void CheckObject(const char* field, const std::string& name, const char* below = nullptr)
    {
        // An empty name passes without an error, because many of these fields are optional. A
        // caller that needs the name has to test for an empty one itself, as PackRunawayScene
        // does.
        if (!m_HasScene || name.empty()) return;
        // With `below`, the search starts at that child of the scene, so an object of the right
        // name elsewhere in the scene does not count. A missing parent gives the same error as a
        // missing object.
        const Node* top = below ? m_Scene.FindChild(below) : &m_Scene;
        if (!top || !top->FindInChildren(name))
            Error(field, Format("{0} has no {1}{2}{3}", m_Name, name, below ? " below " : "", below ? below : ""));
    }
    void CheckObjects(const char* field, const game::Texts& names, const char* below = nullptr)
    {
        for (const std::string& name : names) {
            // CheckObject ignores empty names, so an empty entry in a list must be reported here.
            if (name.empty()) Error(field, "an empty name");
            CheckObject(field, name, below);
        }
    }
    // checks that this group exists and has spawn points
    void CheckSpawnGroup(const char* field, const std::string& name)
    {
        // Unlike CheckObject, this does not skip an empty name. The group has to be found directly
        // through BornPosRoot, and its children are the points where enemies appear, so a group
        // without children is an error too.
        if (!m_HasScene) return;
        const Node* groups = m_Scene.FindChild("BornPosRoot");
        const Node* group = groups ? groups->FindChild(name) : nullptr;
        if (!group)
            Error(field, Format("{0} has no born group {1}", m_Name, name));
        else if (group->Children.empty())
            Error(field, Format("the born group {0} of {1} has no points", name, m_Name));
    }
    void CheckWeather(const game::WeatherInfo& weather)
    {
        // Both names refer to the same folder: a preset "Rain" needs scenes/styles/Rain.json. An
        // empty name means no preset. This check does not need the scene, so it also works when
        // the scene is missing.
        for (const std::string& preset : {weather.styleScene, weather.iWeather}) {
            const std::string file = "scenes/styles/" + preset + ".json";
            if (!preset.empty() && !m_Job.Has(file)) Error("weatherInfo", "there is no " + file);
        }
    }
    void Error(const char* field, const std::string& text) { Report(m_Job, field, text); }

private:
    Job& m_Job;
    std::string m_Name;
    Node m_Scene;
    bool m_HasScene = false;
};

// Runs the checks for commonInfo, which the records of all scene modes contain. The checker is
// returned by value, so the caller can go on with its own fields without reading the scene again.
SceneChecks CheckCommon(Job& job, const game::SaveBaseConfigInfo& info)
{
    SceneChecks checks(job, info.sceneName);
    // The id must equal the file name, because CheckEntrances and the name of the packed asset
    // both rely on it: 1203.json needs SceneConfigId 1203. The comparison is one of texts, so a
    // file named 007.json fails with id 7.
    if (std::to_string(info.SceneConfigId) != Stem(job.Source()))
        checks.Error("SceneConfigId", Format("{0} is not the number of this file", info.SceneConfigId));
    checks.CheckObject("guidPointName", info.guidPointName);
    checks.CheckObjects("playerBornPosNameList", info.playerBornPosNameList);
    if (info.playerBornPosNameList.empty())
        checks.Error("playerBornPosNameList", "empty; expected the start positions of the heroes");
    checks.CheckObjects("triggerNameList", info.triggerNameList, "触发器");
    checks.CheckObjects("modeNameList", info.modeNameList);
    checks.CheckObjects("airDropPointNameList", info.airDropPointNameList, "BornPosRoot");
    for (const auto& group : info.bornInfoList) {
        // The group must exist in the scene and have points; the rally point may be left empty,
        // because CheckObject accepts that.
        checks.CheckSpawnGroup("bornInfoList", group.bornGroupName);
        checks.CheckObject("rallyPointName", group.rallyPointName);
        if (int(group.bornType) == 0)
            checks.Error("bornType", Format("the born group {0} has no type", group.bornGroupName));
    }
    const auto& war = info.bossWarInfo;
    // Names of boss groups are checked even if isBossWar is off; only an empty list depends on
    // that switch.
    for (const std::string& group : war.bossBornPosNameList) checks.CheckSpawnGroup("bossBornPosNameList", group);
    if (info.isBossWar && war.bossBornPosNameList.empty())
        checks.Error("bossBornPosNameList", "a boss needs a born group");
    checks.CheckObjects("transferPosNameList", war.transferPosNameList);
    checks.CheckObjects("closeIntersectionNameList", war.closeIntersectionNameList);
    checks.CheckObjects("bossSecondPosNameList", war.bossChangeStateInfo.bossSecondPosNameList);
    checks.CheckObjects("playerSecondPosNameList", war.bossChangeStateInfo.playerSecondPosNameList);
    checks.CheckObjects("effectObjNameList", war.bossChangeStateInfo.effectObjNameList);
    // A scene can have three weathers: the normal one, the one of the boss fight and the one after
    // the boss changes its state. All three follow the same rules.
    for (const auto* weather : {&info.weatherInfo, &war.weatherInfo, &war.bossChangeStateInfo.weatherInfo}) {
        checks.CheckWeather(*weather);
        // True if exactly one of the two is set. This rule stands here and not in CheckWeather,
        // because PackTowerScene calls CheckWeather with one name at a time.
        if (weather->styleScene.empty() != weather->iWeather.empty())
            checks.Error("weatherInfo", "styleScene and iWeather take effect only together");
    }
    return checks;
}

template <class Record>
std::string PackBattleScene(Job& job)
{
    Record record;
    // If the record cannot be read, the checks are skipped, since they would only report the
    // consequences of the first error.
    if (ReadRecord(job, job.Source(), record)) {
        SceneChecks checks = CheckCommon(job, record.commonInfo);
        if (record.commonInfo.bornInfoList.empty())
            checks.Error("bornInfoList", "empty; expected born groups for the enemies");
        // Only some of the records used with this template have this member. For the others the
        // condition is false at compile time and the call is dropped, so they still compile.
        if constexpr (requires { record.poisonTrapPointNameList; })
            checks.CheckObjects("poisonTrapPointNameList", record.poisonTrapPointNameList, "毒物陷阱位置");
    }
    return WriteJson(record);
}

// Packs a scene configuration of the trial tower. Such a configuration also has a second area, and lists of styles
// and weathers from which each layer of the tower chooses.
std::string PackTowerScene(Job& job)
{
    game::SaveRoadOfTrialModeBaseConfigInfo record;
    if (ReadRecord(job, job.Source(), record)) {
        SceneChecks checks = CheckCommon(job, record.commonInfo);
        // The lists directly in the record belong to the second area. They name objects of the
        // same scene, so the checker from CheckCommon serves for them too.
        checks.CheckObjects("playerBornPosNameList", record.playerBornPosNameList);
        for (const auto& group : record.bornInfoList) checks.CheckSpawnGroup("bornInfoList", group.bornGroupName);
        // Only one of the two names is filled in for each call; the other stays empty and is
        // skipped. Styles and weathers are separate lists here, so no pairs can be checked.
        for (const std::string& style : record.styleScenes) checks.CheckWeather({.styleScene = style});
        for (const std::string& weather : record.weathers) checks.CheckWeather({.iWeather = weather});
    }
    return WriteJson(record);
}

// Packs a scene configuration of the escape missions: players win when they reach its end point.
std::string PackRunawayScene(Job& job)
{
    game::SaveRunawayModeBaseConfigInfo record;
    if (ReadRecord(job, job.Source(), record)) {
        SceneChecks checks = CheckCommon(job, record.commonInfo);
        // CheckObject would accept the empty name, but without an end point players could not win.
        if (record.endPointName.empty())
            checks.Error("endPointName", "empty; expected the point at the end of the road");
        checks.CheckObject("endPointName", record.endPointName);
        checks.CheckObjects("pickupPoints", record.pickupPoints, "拾取物点");
        // No field names these two objects, yet this mode needs them in its scene. An error is
        // therefore shown at sceneName.
        for (const char* needed : {"角色点", "Wave9-1"}) checks.CheckObject("sceneName", needed);
    }
    return WriteJson(record);
}

// Packs a scene configuration of the story missions. There are two kinds: scenes in which the player guards a car,
// which have CarShowPointNameList, and scenes in which the player searches for gears.
std::string PackStoryScene(Job& job)
{
    // This first read only decides the kind of the scene. The file is then read once more with
    // ReadRecord as the right type, so that mistakes are reported against the fields of that type.
    // A missing or empty CarShowPointNameList means a search scene.
    if (!ReadQuietly<game::SaveGuardModeBaseInfo>(job, job.Source()).CarShowPointNameList.empty()) {
        game::SaveGuardModeBaseInfo guard;
        if (!ReadRecord(job, job.Source(), guard)) return "";
        SceneChecks checks = CheckCommon(job, guard.commonInfo);
        checks.CheckObjects("CarShowPointNameList", guard.CarShowPointNameList);
        for (const auto& circle : guard.MonsterRefreshCircleInfoList) {
            checks.CheckSpawnGroup("MonsterRefreshCircleInfoList", circle.bornGroupObjectName);
            const auto& groups = guard.commonInfo.bornInfoList;
            // It is not enough that the group exists in the scene: a refresh circle must also name
            // a group that is listed in bornInfoList, where its type and rally point are set.
            if (std::none_of(groups.begin(), groups.end(),
                             [&](const auto& group) { return group.bornGroupName == circle.bornGroupObjectName; }))
                checks.Error("MonsterRefreshCircleInfoList",
                             Format("{0} is not in bornInfoList", circle.bornGroupObjectName));
        }
        return WriteJson(guard);
    }
    game::SaveSearchModeSceneConfigInfo search;
    if (!ReadRecord(job, job.Source(), search)) return "";
    SceneChecks checks = CheckCommon(job, search.commonInfo);
    checks.CheckObjects("CollectionRefreshPointNameList", search.CollectionRefreshPointNameList);
    for (const auto& patrol : search.PatrolRefreshInfoList) {
        // Despite its name, the group is checked as a plain object: it may be anywhere in the
        // scene and needs no points below it.
        checks.CheckObject("PatrolRefreshInfoList", patrol.bornGroupObjectName);
        checks.CheckObject("PatrolRefreshInfoList", patrol.PatrolPointName);
    }
    // A search scene needs both lists, and one message covers both cases. It is placed at
    // CollectionRefreshPointNameList even if only the patrols are missing.
    if (search.CollectionRefreshPointNameList.empty() || search.PatrolRefreshInfoList.empty())
        checks.Error("CollectionRefreshPointNameList",
                     "empty, or no PatrolRefreshInfoList; expected positions of gears and patrols");
    return WriteJson(search);
}

// Packs files for which reading the fields is the whole check. `Needed` is a template parameter so
// that each instance has the plain signature that ConfigPackers stores.
template <class Record, FieldCheck Needed>
std::string PackRecord(Job& job)
{
    Record record;
    ReadRecord(job, job.Source(), record, Needed);
    return WriteJson(record);
}

// Checks that the stages exist that begin with a cutscene, and that their scenes have it.
void CheckEntrances(Job& job, const game::Ints& stages)
{
    constexpr const char* field = "BATTLE_CHAPTER_CAMERA_ENTRANCE_STAGE_ID_LIST";
    const Table<game::DRChapterStage> known(job);
    for (const int id : stages) {
        // The path goes from the stage to its scene: the row gives SceneConfigId, that number
        // gives the file in config/ChapterMode/, and this file gives the name of the scene.
        const game::DRChapterStage* stage = known.Find(id);
        if (!stage) {
            Report(job, field, Format("no row {0} in {1}", id, known.Name()));
            continue;
        }
        const std::string file = Format("config/ChapterMode/{0}.json", stage->SceneConfigId);
        const auto config = ReadQuietly<game::SaveChapterModeBaseConfigInfo>(job, file);
        const std::string& scene = config.commonInfo.sceneName;
        if (!job.Has("scenes/" + scene + ".json")) continue; // another job reports this
        const Node top = ReadScene(job, scene);
        const Node* cutscenes = top.FindChild("TimeLine");
        const Node* entrance = cutscenes ? cutscenes->FindChild("Entrance") : nullptr;
        // The object must exist and be switched off in the scene. A missing TimeLine, a missing
        // Entrance and an Entrance that is on all lead to the same error.
        if (!entrance || !entrance->IsInactive)
            Report(job, field, Format("stage {0}: {1} has no object TimeLine/Entrance that is off", id, scene));
    }
}

std::string PackGameConfig(Job& job)
{
    game::GameConfigInfo info;
    if (!ReadRecord(job, job.Source(), info, FieldCheck::All)) return "";
    // Only the number of values is checked here, not their order.
    if (info.BATTLE_AUTO_CREATE_OUT_SIGHT_DISTANCE_LIST.size() != 2)
        Report(job, "BATTLE_AUTO_CREATE_OUT_SIGHT_DISTANCE_LIST", "[least, most] was expected");
    if (info.BATTLE_ENEMY_ACTIVE_COUNT < 1) Report(job, "BATTLE_ENEMY_ACTIVE_COUNT", "more than 0 was expected");
    CheckEntrances(job, info.BATTLE_CHAPTER_CAMERA_ENTRANCE_STAGE_ID_LIST);
    const Table<game::DRMusic> pieces(job);
    // Collects the scenes of all pieces, so that a scene listed under two pieces is noticed.
    std::set<std::string> withMusic;
    for (const auto& [piece, scenes] : info.BATTLE_BGM_DICT) {
        if (!pieces.Find(piece)) Report(job, "BATTLE_BGM_DICT", Format("no row {0} in {1}", piece, pieces.Name()));
        for (const std::string& scene : scenes) {
            if (!job.Has("scenes/" + scene + ".json"))
                Report(job, "BATTLE_BGM_DICT", "there is no scenes/" + scene + ".json");
            // insert returns false in `second` if the scene was already in the set. A scene
            // written twice under the same piece is reported as well.
            if (!withMusic.insert(scene).second) Report(job, "BATTLE_BGM_DICT", scene + " has two pieces of music");
        }
    }
    return WriteJson(info);
}

// Adds all goods that cost real money to the products of the test store.
std::string PackPlatformConfig(Job& job)
{
    game::PlatformInfo info;
    ReadRecord(job, job.Source(), info, FieldCheck::Known);
    // Products already written in the file stay; those from the table are added after them, so a
    // new row in the table needs no change in the configuration.
    for (const auto* goods : Table<game::DRRechargeLib>(job)) {
        const auto& price = goods->RechargePrice;
        // The first value is the kind of payment and the third the amount, so a row with fewer
        // than three values cannot be sold for money and is left out.
        if (price.size() < 3 || int(price[0]) != game::DRRechargeLib::ForMoney) continue;
        const std::string id = std::to_string(goods->Id);
        // The price is a whole number of hundredths: 19.99 becomes "1999". lround is needed
        // because the product can come out slightly too small, such as 1998.9999, which a plain
        // conversion would cut to 1998.
        info.Products.push_back({.goodsId = id,
                                 .item = game::SDKComponent::m_ProductId + id,
                                 .price = std::to_string(std::lround(price[2] * 100)),
                                 .currency = "CNY"});
    }
    return WriteJson(info);
}

// For each configuration file or folder: the function that checks a file and returns its packed text.
const std::map<std::string, std::string (*)(Job&)> ConfigPackers{
    {"game", PackGameConfig},
    {"web", PackRecord<game::TimeSourceInfo, FieldCheck::All>},
    {"build", PackRecord<game::BuildSettings, FieldCheck::All>},
    {"platform", PackPlatformConfig},
    {"test", PackRecord<game::Test::TestComponent, FieldCheck::All>},
    {"ChapterMode/", PackBattleScene<game::SaveChapterModeBaseConfigInfo>},
    {"StoryMode/", PackStoryScene},
    {"SpiderMode/", PackBattleScene<game::SaveSpiderModeBaseConfigInfo>},
    {"MiniGunMode/", PackBattleScene<game::SaveMiniGunModeBaseConfigInfo>},
    {"RoadOfTrialMode/", PackTowerScene},
    {"RunawayMode/", PackRunawayScene},
};

}

void PackConfig(Job& job)
{
    // For config/ChapterMode/1203.json the name is "ChapterMode/1203" and the mode "ChapterMode/".
    // For config/game.json there is no slash: find returns npos, adding 1 wraps it to 0, and the
    // mode is empty.
    const std::string name = NameInFolder("config/", job.Source()), mode = name.substr(0, name.find('/') + 1);
    // Files directly in config/ are looked up by their name, files in folders by the folder with
    // its slash. A new mode therefore needs an entry that ends in "/".
    const auto record = ConfigPackers.find(mode.empty() ? name : mode);
    if (record == ConfigPackers.end())
        Fail("the game does not use a configuration named {0}", mode.empty() ? name : mode);
    // The mode brings its own slash, so the example above becomes
    // Configs/SceneConfig/ChapterMode/SceneConfig_1203.asset. The packer runs while the arguments
    // are evaluated, so its errors are reported before anything is written.
    job.Write(mode.empty() ? Format("Configs/{0}.txt", name)
                           : Format("Configs/SceneConfig/{0}SceneConfig_{1}.asset", mode, Stem(job.Source())),
              record->second(job));
}

}
