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

// Loads scene configurations and keeps its own copy of each for the run.
class SceneConfigComponent {
public:
    // Done when the getter answers; the event comes too. A story has two scenes: sub type 1 is the one to guard,
    // any other the one to search.
    engine::Loading LoadSceneConfig(int id, BattleModeEnum mode, int subType = 0);
    static std::string GetSubDirName(BattleModeEnum mode);

    // Not loaded: an error with the id.
    const SaveBaseConfigInfo& GetCommonInfo(int id, BattleModeEnum mode, int subType = 0); // what all modes have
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
