#pragma once
#include "engine/base/fields.h"
#include "game/core/enums/battles.h"
#include "game/core/enums/fighting.h"
#include "game/data/cell_types.h"

// What a battle needs to know of its scene. Points, groups and triggers are named, never placed, so somebody can move
// them in the scene without touching this.
namespace game {

using engine::Archive;

struct WeatherInfo {
    SceneStyle artType = SceneStyle::Daytime; // these two count unless both presets are named
    WEATHERLEVEL weatherLevel = WEATHERLEVEL::小雨;
    bool openWeather = false, isOpenThunder = false;
    std::string styleScene, iWeather; // presets

    void Fields(Archive& a)
    {
        a("artType", artType)("openWeather", openWeather)("weatherLevel", weatherLevel);
        a("isOpenThunder", isOpenThunder)("styleScene", styleScene)("iWeather", iWeather);
    }
};

struct SaveMonsterBornInfo {
    std::string bornGroupName;
    EnemyBronType bornType = {};
    std::string rallyPointName; // where they go first
    EnemyRallyType rallyType = EnemyRallyType::WALK;

    void Fields(Archive& a)
    {
        a("bornGroupName", bornGroupName)("bornType", bornType)("rallyPointName", rallyPointName);
        a("rallyType", rallyType);
    }
};

struct SaveBossChangeInfo {                               // the boss's second state
    Texts bossSecondPosNameList, playerSecondPosNameList; // one of each is drawn
    Texts effectObjNameList;
    WeatherInfo weatherInfo;

    void Fields(Archive& a)
    {
        a("bossSecondPosNameList", bossSecondPosNameList)("playerSecondPosNameList", playerSecondPosNameList);
        a("effectObjNameList", effectObjNameList)("weatherInfo", weatherInfo);
    }
};

struct SaveBossWarInfo {
    Texts bossBornPosNameList;       // groups; the boss comes in the first, without one there is none
    Texts transferPosNameList;       // the heroes are moved to one of these
    Texts closeIntersectionNameList; // what closes the way behind them
    WeatherInfo weatherInfo;
    SaveBossChangeInfo bossChangeStateInfo;

    void Fields(Archive& a)
    {
        a("bossBornPosNameList", bossBornPosNameList)("transferPosNameList", transferPosNameList);
        a("closeIntersectionNameList", closeIntersectionNameList)("weatherInfo", weatherInfo);
        a("bossChangeStateInfo", bossChangeStateInfo);
    }
};

struct SaveBaseConfigInfo {
    int SceneConfigId = 0;
    std::string sceneName;
    CameraPosType cameraPosType = CameraPosType::BACK;
    std::string guidPointName; // where the first arrow points
    WeatherInfo weatherInfo;
    bool isBossWar = false;
    SaveBossWarInfo bossWarInfo;
    Texts playerBornPosNameList; // the team starts at one of these
    int stageTriggerNum = 2;     // as many triggers release enemies
    Texts triggerNameList;       // the others are switched off
    Texts modeNameList;          // models that are hidden here
    std::vector<SaveMonsterBornInfo> bornInfoList;
    Texts airDropPointNameList; // groups

    void Fields(Archive& a)
    {
        a("SceneConfigId", SceneConfigId)("sceneName", sceneName)("cameraPosType", cameraPosType);
        a("guidPointName", guidPointName)("weatherInfo", weatherInfo)("isBossWar", isBossWar);
        a("bossWarInfo", bossWarInfo)("playerBornPosNameList", playerBornPosNameList);
        a("stageTriggerNum", stageTriggerNum)("triggerNameList", triggerNameList)("modeNameList", modeNameList);
        a("bornInfoList", bornInfoList)("airDropPointNameList", airDropPointNameList);
    }
};

struct SaveChapterModeBaseConfigInfo {
    SaveBaseConfigInfo commonInfo;
    void Fields(Archive& a) { a("commonInfo", commonInfo); }
};

struct SaveMiniGunModeBaseConfigInfo { // the first three groups lie ahead, left and right
    SaveBaseConfigInfo commonInfo;
    void Fields(Archive& a) { a("commonInfo", commonInfo); }
};

struct SaveMonsterRefreshCircleInfo {
    int RefreshId = 0; // as waves name it; the first of an id counts
    std::string bornGroupObjectName;
    void Fields(Archive& a) { a("RefreshId", RefreshId)("bornGroupObjectName", bornGroupObjectName); }
};

struct SaveGuardModeBaseInfo {
    SaveBaseConfigInfo commonInfo;
    Texts CarShowPointNameList; // one is drawn
    std::vector<SaveMonsterRefreshCircleInfo> MonsterRefreshCircleInfoList;

    void Fields(Archive& a)
    {
        a("commonInfo", commonInfo)("CarShowPointNameList", CarShowPointNameList);
        a("MonsterRefreshCircleInfoList", MonsterRefreshCircleInfoList);
    }
};

struct SavePatrolRefreshInfo {
    std::string bornGroupObjectName, PatrolPointName; // the children of the second are the way
    void Fields(Archive& a) { a("bornGroupObjectName", bornGroupObjectName)("PatrolPointName", PatrolPointName); }
};

struct SaveSearchModeSceneConfigInfo {
    SaveBaseConfigInfo commonInfo;
    Texts CollectionRefreshPointNameList;
    std::vector<SavePatrolRefreshInfo> PatrolRefreshInfoList; // taken in turn

    void Fields(Archive& a)
    {
        a("commonInfo", commonInfo)("CollectionRefreshPointNameList", CollectionRefreshPointNameList);
        a("PatrolRefreshInfoList", PatrolRefreshInfoList);
    }
};

struct SaveRunawayModeBaseConfigInfo {
    SaveBaseConfigInfo commonInfo;
    Texts pickupPoints;
    std::string endPointName;
    void Fields(Archive& a)
    {
        a("commonInfo", commonInfo)("pickupPoints", pickupPoints)("endPointName", endPointName);
    }
};

struct SaveSpiderModeBaseConfigInfo {
    SaveBaseConfigInfo commonInfo;
    Texts spiderCocoonPointNameList, poisonTrapPointNameList;

    void Fields(Archive& a)
    {
        a("commonInfo", commonInfo)("spiderCocoonPointNameList", spiderCocoonPointNameList);
        a("poisonTrapPointNameList", poisonTrapPointNameList);
    }
};

struct SaveRoadOfTrialModeBaseConfigInfo {
    SaveBaseConfigInfo commonInfo;
    Texts styleScenes, weathers; // presets; a layer picks one of each by its place
    Texts playerBornPosNameList; // these two instead of the common ones, in the special area
    std::vector<SaveMonsterBornInfo> bornInfoList;

    void Fields(Archive& a)
    {
        a("commonInfo", commonInfo)("styleScenes", styleScenes)("weathers", weathers);
        a("playerBornPosNameList", playerBornPosNameList)("bornInfoList", bornInfoList);
    }
};

// The records as assets.
template <class Record>
struct SceneConfigOf {
    Record baseInfo;
    static std::shared_ptr<SceneConfigOf> Read(const std::string&, std::string_view bytes)
    {
        auto config = std::make_shared<SceneConfigOf>();
        engine::ReadJson(bytes, config->baseInfo, engine::Names::Known);
        return config;
    }
};
using ChapterModeSceneConfigInfo = SceneConfigOf<SaveChapterModeBaseConfigInfo>;
using SpiderModeSceneConfigInfo = SceneConfigOf<SaveSpiderModeBaseConfigInfo>;
using GuardModeSceneConfigInfo = SceneConfigOf<SaveGuardModeBaseInfo>;
using SearchModeSceneConfigInfo = SceneConfigOf<SaveSearchModeSceneConfigInfo>;
using MiniGunModeSceneConfigInfo = SceneConfigOf<SaveMiniGunModeBaseConfigInfo>;
using RunawayModeSceneConfigInfo = SceneConfigOf<SaveRunawayModeBaseConfigInfo>;
using RoadOfTrialModeSceneConfigInfo = SceneConfigOf<SaveRoadOfTrialModeBaseConfigInfo>;

}
