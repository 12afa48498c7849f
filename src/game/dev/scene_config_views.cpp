/*
 * Converts between the names stored in scene configurations and the objects of the loaded scene.
 * The Fields methods pass pairs of key and member to an Archive, and the same code serves reading
 * and writing. SceneSlot and SceneSlots do the conversion: they write the names of their objects
 * and, when reading, look the names up in the world, so the scene must be loaded first.
 * ShowBaseConfigInfo also previews the listed models: OnRefresh applies SetNodeObsOrCol to them,
 * and ReSet undoes it.
 */
#include "game/dev/scene_config_views.h"

#include "engine/app/scenes.h"
#include "engine/world/world.h"
#include "game/scene/passages.h"

#include <algorithm>
#include <filesystem>

namespace game {

using engine::SceneObject;

// ---- Names and objects

static SceneObject* Find(const std::string& name, SceneObject* found)
{
    // An empty name is no error, so it gives no warning.
    if (!found && !name.empty()) Log(engine::Level::Warning, "the scene has no \"{0}\"", name);
    return found;
}

static SceneObject* InScene(const std::string& name)
{
    const engine::World& world = The<engine::World>();
    // A hit by the world comes first; the roots are searched just if it finds none, and the first
    // root with a hit wins.
    SceneObject* found = world.Find(name);
    for (const SceneObject* root : world.Roots()) {
        if (!found && !name.empty()) found = root->Find(name); // also finds inactive objects
    }
    return found;
}

static std::string NameOf(const Ref<SceneObject>& object) { return object ? object->Name() : ""; }

void SceneSlot::Serialize(Archive& a)
{
    std::string name = NameOf(Object);
    a.Serialize(name);
    // If the name is not found, Object becomes null, and the next writing gives an empty name.
    if (a.IsReading()) Object = Find(name, InScene(name));
}

void SceneSlots::Serialize(Archive& a)
{
    Texts names;
    for (const auto& object : Objects) {
        if (object) names.push_back(NameOf(object));
    }
    a.Serialize(names);
    if (!a.IsReading()) return;
    Objects.clear();
    const SceneObject* parent = Parent ? The<engine::World>().Find(Parent) : nullptr;
    for (const std::string& name : names) {
        // With a Parent the search stays below it; if the Parent itself is missing, every name
        // fails instead of being sought in the whole scene.
        SceneObject* found = parent ? parent->Find(name) : Parent ? nullptr : InScene(name);
        // Missing objects leave no gap: A, B, C without B in the scene becomes A, C. SceneChecker
        // relies on this to notice the loss.
        if (Find(name, found)) Objects.emplace_back(found);
    }
}

// ---- The fields of each record

void ShowMonsterBornInfo::Fields(Archive& a)
{
    a("bornGroupName", bornGroupObject)("bornType", bornType)("rallyPointName", rallyPointObject);
    a("rallyType", rallyType);
}

void ShowMonsterRefreshCircleInfo::Fields(Archive& a)
{
    a("RefreshId", RefreshId)("bornGroupObjectName", bornGroupObject);
}

void PatrolRefreshInfo::Fields(Archive& a)
{
    a("bornGroupObjectName", bornGroupObject)("PatrolPointName", PatrolPoint);
}

void ClusterInfo::Fields(Archive& a) { a("bornGroupObjectName", bornGroupObject)("clusterType", clusterType); }

void BossChangeStateInfo::Fields(Archive& a)
{
    a("bossSecondPosNameList", bossSecondPosList)("playerSecondPosNameList", playerSecondPosList);
    a("effectObjNameList", effectObjList)("weatherInfo", weatherInfo);
}

void BossWarInfo::Fields(Archive& a)
{
    a("bossBornPosNameList", bossBornObjList)("transferPosNameList", transferObjList);
    a("closeIntersectionNameList", closeIntersectionObjList)("weatherInfo", weatherInfo);
    a("bossChangeStateInfo", bossChangeStateInfo);
}

ShowBaseConfigInfo::ShowBaseConfigInfo()
{
    const auto open = The<engine::Scenes>().LoadedScenes();
    // Starts with the file name of the scene loaded last, without its extension; a sceneName read
    // later through Fields replaces it.
    if (!open.empty()) sceneName = std::filesystem::path(open.back()).stem().string();
}

void ShowBaseConfigInfo::Fields(Archive& a)
{
    a("SceneConfigId", sceneConfigId)("sceneName", sceneName)("cameraPosType", cameraPosType);
    a("guidPointName", guidPoint)("weatherInfo", weatherInfo)("isBossWar", isBossWar)("bossWarInfo", bossWarInfo);
    a("playerBornPosNameList", playerBornObjList)("stageTriggerNum", stageTriggerNum);
    a("triggerNameList", stageTriggerList)("modeNameList", modeList)("bornInfoList", bornInfoList);
    a("airDropPointNameList", airDropPointObjList);
}

void ShowGuardModeSceneConfigInfo::Fields(Archive& a)
{
    ShowChapterModeBaseConfigInfo::Fields(a);
    a("CarShowPointNameList", CarShowPointList)("MonsterRefreshCircleInfoList", MonsterRefreshCircleInfoList);
}

void ShowSearchModeSceneConfigInfo::Fields(Archive& a)
{
    ShowChapterModeBaseConfigInfo::Fields(a);
    a("CollectionRefreshPointNameList", CollectionRefreshPointList)("PatrolRefreshInfoList", PatrolRefreshInfoList);
}

void ShowRunawayModeBaseConfigInfo::Fields(Archive& a)
{
    ShowChapterModeBaseConfigInfo::Fields(a);
    a("pickupPoints", pickupPoints)("endPointName", endPoint);
}

void ShowSpiderModeBaseConfigInfo::Fields(Archive& a)
{
    ShowChapterModeBaseConfigInfo::Fields(a);
    a("spiderCocoonPointNameList", spiderCocoonPointList)("poisonTrapPointNameList", poisonTrapPointList);
}

void ShowRoadOfTrialModeBaseConfigInfo::Fields(Archive& a)
{
    ShowChapterModeBaseConfigInfo::Fields(a);
    a("styleScenes", styleScenes)("weathers", weathers)("playerBornPosNameList", playerBornObjList);
    a("bornInfoList", bornInfoList);
}

// ---- The preview

void ShowBaseConfigInfo::OnRefresh()
{
    // tempModelList remembers the models treated by earlier refreshes, so that one taken out of
    // modeList can be made active again.
    auto& hidden = tempModelList.Objects;
    for (const auto& model : modeList.Objects) {
        if (!model) continue;
        SetNodeObsOrCol(*model, false);
        if (!Contains(hidden, model)) hidden.push_back(model);
    }
    std::erase_if(hidden, [this](const Ref<SceneObject>& model) {
        // Compared by name: with A and B remembered and just A listed, B is made active and
        // dropped from the list.
        const bool isListed = std::any_of(modeList.Objects.begin(), modeList.Objects.end(),
                                          [&](const auto& item) { return item && NameOf(item) == NameOf(model); });
        if (!isListed && model) model->SetActive(true);
        return !isListed;
    });
}

void ShowBaseConfigInfo::ReSet()
{
    // The list itself is left as it is, so a later OnRefresh still finds the models there.
    for (const auto& model : tempModelList.Objects) {
        if (!model) continue;
        model->SetActive(true);
        SetNodeObsOrCol(*model, true);
    }
}

}
