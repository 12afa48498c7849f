#pragma once
#include "engine/base/fields.h"
#include "game/core/enums/battles.h"
#include "game/core/enums/fighting.h"
#include "game/data/cell_types.h"

// Configuration of a battle's scene. It refers to points, groups and triggers by their name in the scene, so that
// moving them there needs no change here.
namespace game {

using engine::Archive;

struct WeatherInfo {
    // The values artType and weatherLevel apply unless styleScene and iWeather are both set.
    SceneStyle artType = SceneStyle::Daytime;
    WEATHERLEVEL weatherLevel = WEATHERLEVEL::小雨;
    bool openWeather = false, isOpenThunder = false;
    std::string styleScene, iWeather; // names of the presets for style and weather

    void Fields(Archive& a)
    {
        a("artType", artType)("openWeather", openWeather)("weatherLevel", weatherLevel);
        a("isOpenThunder", isOpenThunder)("styleScene", styleScene)("iWeather", iWeather);
    }
};

struct SaveMonsterBornInfo {
    std::string bornGroupName;
    EnemyBronType bornType = {};
    std::string rallyPointName; // point to which the enemies walk first
    EnemyRallyType rallyType = EnemyRallyType::WALK;

    void Fields(Archive& a)
    {
        a("bornGroupName", bornGroupName)("bornType", bornType)("rallyPointName", rallyPointName);
        a("rallyType", rallyType);
    }
};

// What changes in the scene when the boss enters its second state.
struct SaveBossChangeInfo {
    Texts bossSecondPosNameList, playerSecondPosNameList; // one name of each list is chosen at random
    Texts effectObjNameList;
    WeatherInfo weatherInfo;

    void Fields(Archive& a)
    {
        a("bossSecondPosNameList", bossSecondPosNameList)("playerSecondPosNameList", playerSecondPosNameList);
        a("effectObjNameList", effectObjNameList)("weatherInfo", weatherInfo);
    }
};

struct SaveBossWarInfo {
    Texts bossBornPosNameList;       // spawn groups; the boss appears in the first. Empty: no boss
    Texts transferPosNameList;       // the heroes are moved to one of these points
    Texts closeIntersectionNameList; // objects that block the way back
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
    std::string guidPointName; // target of the first direction arrow
    WeatherInfo weatherInfo;
    bool isBossWar = false;
    SaveBossWarInfo bossWarInfo;
    Texts playerBornPosNameList; // the team starts at one of these points
    int stageTriggerNum = 2;     // number of triggers that spawn enemies
    Texts triggerNameList;       // triggers used in this battle; all others are switched off
    Texts modeNameList;          // models hidden in this battle
    std::vector<SaveMonsterBornInfo> bornInfoList;
    Texts airDropPointNameList; // groups of points for supply boxes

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

struct SaveMiniGunModeBaseConfigInfo { // commonInfo: first three spawn groups are ahead, left and right of the gun
    SaveBaseConfigInfo commonInfo;
    void Fields(Archive& a) { a("commonInfo", commonInfo); }
};

struct SaveMonsterRefreshCircleInfo {
    int RefreshId = 0; // id that the waves use; if several entries have the same id, the first is used
    std::string bornGroupObjectName;
    void Fields(Archive& a) { a("RefreshId", RefreshId)("bornGroupObjectName", bornGroupObjectName); }
};

struct SaveGuardModeBaseInfo {
    SaveBaseConfigInfo commonInfo;
    Texts CarShowPointNameList; // the car is placed at a random one of these points
    std::vector<SaveMonsterRefreshCircleInfo> MonsterRefreshCircleInfoList;

    void Fields(Archive& a)
    {
        a("commonInfo", commonInfo)("CarShowPointNameList", CarShowPointNameList);
        a("MonsterRefreshCircleInfoList", MonsterRefreshCircleInfoList);
    }
};

struct SavePatrolRefreshInfo {
    // PatrolPointName: object whose children are the points of the patrol path.
    std::string bornGroupObjectName, PatrolPointName;
    void Fields(Archive& a) { a("bornGroupObjectName", bornGroupObjectName)("PatrolPointName", PatrolPointName); }
};

struct SaveSearchModeSceneConfigInfo {
    SaveBaseConfigInfo commonInfo;
    Texts CollectionRefreshPointNameList;
    std::vector<SavePatrolRefreshInfo> PatrolRefreshInfoList; // the entries are used one after another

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
    Texts styleScenes, weathers; // preset names; the SceneConfig of each tower layer contains an index for each list
    // Battles against enemies of Monsterdifficulty 1 use this list and bornInfoList instead of those in commonInfo.
    Texts playerBornPosNameList;
    std::vector<SaveMonsterBornInfo> bornInfoList;

    void Fields(Archive& a)
    {
        a("commonInfo", commonInfo)("styleScenes", styleScenes)("weathers", weathers);
        a("playerBornPosNameList", playerBornPosNameList)("bornInfoList", bornInfoList);
    }
};

// A configuration as an asset that can be loaded from its JSON file.
template <class Record>
struct SceneConfigOf {
    Record baseInfo;
    static std::shared_ptr<SceneConfigOf> Read(const std::string&, std::string_view bytes)
    {
        auto config = std::make_shared<SceneConfigOf>();
        engine::ReadJson(bytes, config->baseInfo, engine::FieldCheck::Known);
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
