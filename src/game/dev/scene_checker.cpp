/*
 * Tests scene configurations against the scenes they name. CheckScenes lists the configuration
 * assets, picks the record and view types by folder, and hands each text to one SceneChecker,
 * which owns the App and keeps a scene loaded between calls. A check reads the record, opens its
 * scene, resolves the names to objects and turns these back into names; a name that got lost on
 * the way belongs to a missing object. The walkable area of a scene is tested once, when the scene
 * is first opened.
 */
#include "game/dev/scene_checker.h"

#include "engine/app/scenes.h"
#include "engine/base/assets.h"
#include "engine/base/content_json.h"
#include "engine/base/files.h"
#include "engine/world/world.h"
#include "game/core/asset_names.h"
#include "game/dev/scene_config_views.h"
#include "game/dev/walkable_area.h"
#include "game/run/register.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <set>

namespace game {

namespace {

class SceneChecker {
public:
    explicit SceneChecker(engine::RunOptions options) : m_App(std::move(options)) {}

    // Checks one scene configuration. False: Open found a fault in the scene, or the configuration names an object
    // that the scene lacks. If `saveTo` is not empty, such names are no error: a copy without them is written there.
    template <class Record, class View>
    bool Check(const std::string& name, const std::string& text, const std::string& saveTo)
    {
        Record record;
        engine::ReadJson(text, record);
        // The scene must be open before the view is built and filled, because the view looks up
        // its objects in the world.
        const bool isWalkable = Open(record.commonInfo.sceneName);
        View view;
        LoadInfo(view, record);
        const auto saved = SaveInfo<Record>(view);
        // Compared with the record written again, not with the text, so the layout of the file
        // makes no difference.
        const bool isComplete = engine::WriteJson(saved) == engine::WriteJson(record);
        std::printf("%s  %s: %s\n", name.c_str(), record.commonInfo.sceneName.c_str(),
                    isComplete ? "complete" : "objects are missing, see above");
        // Without saveTo a missing object is a failure; with it the copy is written, and just the
        // walkable area decides.
        if (isComplete || saveTo.empty()) return isComplete && isWalkable;
        if (!engine::WriteFile(saveTo, engine::WriteContentJson(saved)))
            engine::Fail("{0} cannot be written", saveTo);
        std::printf("%s: written without the missing objects\n", saveTo.c_str());
        return isWalkable;
    }

private:
    bool Open(const std::string& scene) // false: invisible obstacles, or positions out of view
    {
        // A scene that is open or was checked earlier gives true, even if it had faults: these are
        // reported once and count against the first configuration that uses the scene.
        if (scene == m_Open) return true;
        auto& scenes = The<engine::Scenes>();
        if (!m_Open.empty()) Wait(scenes.Unload(AssetUtility::GetSceneAsset(m_Open)));
        Wait(scenes.Load(AssetUtility::GetSceneAsset(scene)));
        m_Open = scene;
        return !m_CheckedScenes.insert(scene).second || CheckWalkableArea();
    }
    bool CheckWalkableArea() const
    {
        std::vector<engine::Vec3> starts, ends; // start positions of the team; ends of the roads
        for (const engine::SceneObject* object : The<engine::World>().Roots()) {
            if (object->Name().starts_with("PlayerBorn")) starts.push_back(object->Position());
            if (object->Name().ends_with("Point") || object->Name() == "Bend") ends.push_back(object->Position());
            if (object->Name() == "结束点") ends.push_back(object->Find("End")->Position());
            for (const engine::SceneObject* group : object->Children()) {
                // Each group that is not empty adds just its first child as an end.
                const bool isGroup = object->Name() == "BornPosRoot" && !group->Children().empty();
                if (isGroup) ends.push_back(group->Children().front()->Position());
            }
        }
        const auto obstacles = FindInvisibleObstacles(starts, ends);
        for (const InvisibleObstacle& obstacle : obstacles)
            std::printf("%s: invisible obstacle at %g, %g on the way to %g, %g\n", m_Open.c_str(),
                        obstacle.Position.X, obstacle.Position.Z, obstacle.Position.X + obstacle.Direction.X,
                        obstacle.Position.Z + obstacle.Direction.Z);
        const auto unseen = FindPositionsOutOfView(starts);
        for (const engine::Vec3 position : unseen)
            std::printf("%s: the camera cannot show the heroes at %g, %g\n", m_Open.c_str(), position.X, position.Z);
        return obstacles.empty() && unseen.empty();
    }
    // Runs the app until the load has finished, then throws if it failed, so callers can go on as
    // if it had succeeded.
    void Wait(const Loading& loading)
    {
        while (!loading.IsDone()) m_App.Frame(1 / 60.f);
        if (loading.IsFailed()) engine::Fail("{0}", loading.Reason());
    }

    engine::App m_App;
    std::string m_Open;
    std::set<std::string> m_CheckedScenes;
};

using Checking = bool (SceneChecker::*)(const std::string& name, const std::string& text, const std::string& saveTo);
// Links a configuration folder with the instance of Check for its record and view types.
struct Kind {
    const char* Folder;
    Checking Check;
    const char* Field = nullptr; // field that only this kind has, if a folder contains two kinds of configurations
    static const Kind All[];
};
// The first match wins. A StoryMode text with CarShowPointNameList takes the guard entry; one
// without it falls through to the search entry, which has no Field and would match both, so it
// must stay second.
const Kind Kind::All[] = {
    {"ChapterMode", &SceneChecker::Check<SaveChapterModeBaseConfigInfo, ShowChapterModeBaseConfigInfo>},
    {"SpiderMode", &SceneChecker::Check<SaveSpiderModeBaseConfigInfo, ShowSpiderModeBaseConfigInfo>},
    {"StoryMode", &SceneChecker::Check<SaveGuardModeBaseInfo, ShowGuardModeSceneConfigInfo>, "CarShowPointNameList"},
    {"StoryMode", &SceneChecker::Check<SaveSearchModeSceneConfigInfo, ShowSearchModeSceneConfigInfo>},
    {"MiniGunMode", &SceneChecker::Check<SaveMiniGunModeBaseConfigInfo, ShowMiniGunModeBaseConfigInfo>},
    {"RunawayMode", &SceneChecker::Check<SaveRunawayModeBaseConfigInfo, ShowRunawayModeBaseConfigInfo>},
    {"RoadOfTrialMode", &SceneChecker::Check<SaveRoadOfTrialModeBaseConfigInfo, ShowRoadOfTrialModeBaseConfigInfo>},
};

}

int CheckScenes(engine::RunOptions options, std::span<const std::string> words)
{
    std::vector<std::string> wanted(words.begin(), words.end());
    // Taken out wherever it stands, so that just the folder and the number remain: no words mean
    // all configurations, two mean one.
    const bool isSaved = std::erase(wanted, "--save") > 0;
    if (wanted.size() == 1 || wanted.size() > 2) engine::Fail("street, or street ChapterMode 101 [--save]");

    options.HasWindow = false;
    options.Begin = [](engine::App&) { RegisterAll(); };
    // Creates the App, so it must come before The<engine::Assets>() is used below.
    SceneChecker checker(std::move(options));
    const std::string folder = "Assets/GameMain/Configs/SceneConfig/";
    bool hasSucceeded = true;
    int checked = 0;
    for (const std::string& asset : The<engine::Assets>().List(folder)) {
        // For "ChapterMode/SceneConfig_101.json" below the folder, mode is "ChapterMode" and id is
        // "101".
        const std::string mode = asset.substr(folder.size(), asset.find('/', folder.size()) - folder.size());
        const std::string id = engine::Replace(std::filesystem::path(asset).stem().string(), "SceneConfig_", "");
        if (!wanted.empty() && wanted != std::vector{mode, id}) continue;
        const std::string text = The<engine::Assets>().Bytes(asset).value();
        const auto kind = std::find_if(std::begin(Kind::All), std::end(Kind::All), [&](const Kind& one) {
            return one.Folder == mode && (!one.Field || text.find(one.Field) != text.npos);
        });
        if (kind == std::end(Kind::All)) engine::Fail("{0}: unknown kind of configuration", asset);
        const std::string file = Format("content/config/{0}/{1}.json", mode, id);
        // The call stands on the right of &=, so later configurations are checked even after one
        // has failed.
        hasSucceeded &= (checker.*kind->Check)(mode + " " + id, text, isSaved ? file : "");
        ++checked;
    }
    if (checked == 0) engine::Fail("there is no configuration {0} {1}", wanted.at(0), wanted.at(1));
    return hasSucceeded ? 0 : 1;
}

}
