#pragma once
#include "engine/world/object.h"
#include "game/core/engine_names.h"
#include "game/data/sceneconfig/cluster_info.h"
#include "game/data/sceneconfig/scene_config.h"

// Editable views of the records in a scene configuration. Where a record contains the name of a scene object, its
// view refers to the object. Both have the same fields, so LoadInfo and SaveInfo convert them through JSON.
namespace game {

struct SceneSlot { // an object of the scene; null: not set
    Ref<engine::SceneObject> Object;
    void Serialize(Archive& a);
};
struct SceneSlots { // scene objects; reading logs and skips names of missing objects; writing skips null
    std::vector<Ref<engine::SceneObject>> Objects;
    const char* Parent = nullptr; // the object that has them all, as the game expects; null: anywhere in the scene
    void Serialize(Archive& a);
};

template <class Record, class View>
void LoadInfo(View& view, const Record& record)
{
    engine::ReadJson(engine::WriteJson(record), view, engine::FieldCheck::All);
}
template <class Record, class View>
Record SaveInfo(const View& view)
{
    Record record;
    engine::ReadJson(engine::WriteJson(view), record, engine::FieldCheck::All);
    return record;
}

struct ShowMonsterBornInfo {
    SceneSlot bornGroupObject, rallyPointObject;
    EnemyBronType bornType = EnemyBronType::STANDOUT;
    EnemyRallyType rallyType = EnemyRallyType::RUN;
    void Fields(Archive& a);
};

struct ShowMonsterRefreshCircleInfo {
    int RefreshId = 0;
    SceneSlot bornGroupObject;
    void Fields(Archive& a);
};

struct PatrolRefreshInfo {
    SceneSlot bornGroupObject, PatrolPoint;
    void Fields(Archive& a);
};

struct ClusterInfo {
    SceneSlot bornGroupObject;
    ClusterType clusterType = {};
    void Fields(Archive& a);
};

struct BossChangeStateInfo {
    SceneSlots bossSecondPosList, playerSecondPosList, effectObjList;
    WeatherInfo weatherInfo;
    void Fields(Archive& a);
};

struct BossWarInfo {
    SceneSlots bossBornObjList, transferObjList, closeIntersectionObjList{{}, "碰撞体"};
    WeatherInfo weatherInfo;
    BossChangeStateInfo bossChangeStateInfo;
    void Fields(Archive& a);
};

struct ShowBaseConfigInfo {
    int sceneConfigId = 0;
    std::string sceneName; // name of the open scene
    CameraPosType cameraPosType = CameraPosType::BACK;
    SceneSlot guidPoint;
    WeatherInfo weatherInfo;
    bool isBossWar = false;
    BossWarInfo bossWarInfo;
    SceneSlots playerBornObjList;
    int stageTriggerNum = 2;
    SceneSlots stageTriggerList, modeList;
    std::vector<ShowMonsterBornInfo> bornInfoList;
    SceneSlots airDropPointObjList;
    SceneSlots tempModelList; // models hidden by OnRefresh; this list stays when another configuration is loaded

    ShowBaseConfigInfo();
    void Fields(Archive& a);

    void OnRefresh(); // hides the models of modeList, and shows those that were removed from it
    void ReSet();     // shows the models that the preview has hidden, and enables their colliders
};

struct ShowChapterModeBaseConfigInfo {
    ShowBaseConfigInfo showInfo;
    void Fields(Archive& a) { a("commonInfo", showInfo); }
};
struct ShowMiniGunModeBaseConfigInfo : ShowChapterModeBaseConfigInfo {};

struct ShowGuardModeSceneConfigInfo : ShowChapterModeBaseConfigInfo {
    SceneSlots CarShowPointList;
    std::vector<ShowMonsterRefreshCircleInfo> MonsterRefreshCircleInfoList;
    void Fields(Archive& a);
};

struct ShowSearchModeSceneConfigInfo : ShowChapterModeBaseConfigInfo {
    SceneSlots CollectionRefreshPointList;
    std::vector<PatrolRefreshInfo> PatrolRefreshInfoList;
    void Fields(Archive& a);
};

struct ShowRunawayModeBaseConfigInfo : ShowChapterModeBaseConfigInfo {
    SceneSlots pickupPoints{{}, "拾取物点"};
    SceneSlot endPoint;
    void Fields(Archive& a);
};

struct ShowSpiderModeBaseConfigInfo : ShowChapterModeBaseConfigInfo {
    SceneSlots spiderCocoonPointList, poisonTrapPointList{{}, "毒物陷阱位置"};
    void Fields(Archive& a);
};

struct ShowRoadOfTrialModeBaseConfigInfo : ShowChapterModeBaseConfigInfo {
    Texts styleScenes, weathers;
    SceneSlots playerBornObjList;
    std::vector<ShowMonsterBornInfo> bornInfoList;
    void Fields(Archive& a);
};

}
