#pragma once
#include "engine/base/assets.h"
#include "engine/base/scope.h"
#include "game/data/sceneconfig/scene_config.h"

#include <map>
#include <tuple>

namespace game {

struct SceneConfigLoadSuccessEventArgs {
    int SceneConfigId, SubType;
    BattleModeEnum BattleMode;
};
struct SceneConfigLoadFailureEventArgs {
    int SceneConfigId;
    std::string ErrorMessage;
};

// Loads scene configurations and keeps a changeable copy of each until the game exits.
class SceneConfigComponent {
public:
    // The returned Loading is done when the getters below can return the configuration; a success or failure event
    // follows. Story battles have two scenes: in the scene with subType 1 the heroes guard a car, in the other one
    // (any other subType) they search for its missing gears.
    engine::Loading LoadSceneConfig(int id, BattleModeEnum mode, int subType = 0);
    static std::string GetSubDirName(BattleModeEnum mode);

    // GetCommonInfo and the getters below it throw an error with the id if the configuration is not loaded.
    const SaveBaseConfigInfo& GetCommonInfo(int id, BattleModeEnum mode, int subType = 0); // fields all modes have
    ChapterModeSceneConfigInfo& GetChapterModeSceneConfig(int id) { return Get<ChapterModeSceneConfigInfo>(id); }
    SpiderModeSceneConfigInfo& GetSpiderModeSceneConfig(int id) { return Get<SpiderModeSceneConfigInfo>(id); }
    GuardModeSceneConfigInfo& GetStoryGuardModeSceneConfig(int id) { return Get<GuardModeSceneConfigInfo>(id); }
    SearchModeSceneConfigInfo& GetStorySearchModeSceneConfig(int id) { return Get<SearchModeSceneConfigInfo>(id); }
    MiniGunModeSceneConfigInfo& GetMachineGuardModeSceneConfig(int id) { return Get<MiniGunModeSceneConfigInfo>(id); }
    RunawayModeSceneConfigInfo& GetRunawayModeSceneConfig(int id) { return Get<RunawayModeSceneConfigInfo>(id); }
    RoadOfTrialModeSceneConfigInfo& GetRoadOfTrialModeSceneConfig(int id)
    {
        return Get<RoadOfTrialModeSceneConfigInfo>(id);
    }
    bool HasRoadOfTrialSceneConfigInfo(int id) const;

private:
    template <class Config>
    using Cache = std::map<int, Config>;
    template <class Config>
    Config& Get(int id);
    template <class Config>
    engine::Loading Load(int id, BattleModeEnum mode, int subType);

    std::tuple<Cache<ChapterModeSceneConfigInfo>, Cache<SpiderModeSceneConfigInfo>, Cache<GuardModeSceneConfigInfo>,
               Cache<SearchModeSceneConfigInfo>, Cache<MiniGunModeSceneConfigInfo>, Cache<RunawayModeSceneConfigInfo>,
               Cache<RoadOfTrialModeSceneConfigInfo>>
        m_Configs;
    engine::Scope m_Scope;
};

}
