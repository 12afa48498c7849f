/*
 * Loads the scene configuration of a battle from JSON, stores a copy of it by id and hands out
 * references to that copy. The battle mode, and for story battles the subType, select the
 * configuration type, and each type has its own map in m_Configs. A lookup must therefore use the
 * same mode and subType as the load before it, and that load must have succeeded.
 */
#include "game/data/sceneconfig/scene_config_component.h"

#include "engine/base/events.h"
#include "game/core/asset_names.h"

namespace game {

using namespace engine;

std::string SceneConfigComponent::GetSubDirName(BattleModeEnum mode)
{
    switch (mode) {
    case BattleModeEnum::CHAPTER: return "ChapterMode";
    case BattleModeEnum::SPIDER: return "SpiderMode";
    case BattleModeEnum::STORY: return "StoryMode";
    case BattleModeEnum::MINIGUN: return "MiniGunMode";
    case BattleModeEnum::RUNAWAY: return "RunawayMode";
    case BattleModeEnum::ROADOFTRIAL: return "RoadOfTrialMode";
    }
    // Reached only by a mode without a case above. LoadSceneConfig never gets here with such a
    // mode, because WithConfigType fails first.
    return "";
}

constexpr int GuardPart = 1; // subType of the scene with the car to guard, as in BattleModeStory

// Calls `call` with the type of the mode's configuration.
template <class F>
static decltype(auto) WithConfigType(BattleModeEnum mode, int subType, F call)
{
    // The std::type_identity argument carries only the type, so no configuration is constructed to
    // make the choice. All branches must return the same type, since decltype(auto) deduces a
    // single one.
    switch (mode) {
    case BattleModeEnum::CHAPTER: return call(std::type_identity<ChapterModeSceneConfigInfo>());
    case BattleModeEnum::SPIDER: return call(std::type_identity<SpiderModeSceneConfigInfo>());
    case BattleModeEnum::STORY:
        return subType == GuardPart ? call(std::type_identity<GuardModeSceneConfigInfo>())
                                    : call(std::type_identity<SearchModeSceneConfigInfo>());
    case BattleModeEnum::MINIGUN: return call(std::type_identity<MiniGunModeSceneConfigInfo>());
    case BattleModeEnum::RUNAWAY: return call(std::type_identity<RunawayModeSceneConfigInfo>());
    case BattleModeEnum::ROADOFTRIAL: return call(std::type_identity<RoadOfTrialModeSceneConfigInfo>());
    }
    Fail("unknown battle mode {0}", mode);
}

Loading SceneConfigComponent::LoadSceneConfig(int id, BattleModeEnum mode, int subType)
{
    return WithConfigType(mode, subType,
                          [&]<class Config>(std::type_identity<Config>) { return Load<Config>(id, mode, subType); });
}

template <class Config>
Loading SceneConfigComponent::Load(int id, BattleModeEnum mode, int subType)
{
    const auto asset = The<Assets>().Load<Config>(AssetUtility::GetSceneConfigAsset(id, GetSubDirName(mode)));
    const LoadPromise promise;
    m_Scope.When(asset, [this, id, mode, subType, promise](const Asset<Config>& loaded) {
        // A failed load stores nothing, so the getters keep throwing for this id unless an earlier
        // load filled the map.
        if (!loaded) {
            promise.Fail(loaded.Reason());
            return Fire(SceneConfigLoadFailureEventArgs{id, loaded.Reason()});
        }
        std::get<Cache<Config>>(m_Configs).try_emplace(id, *loaded.Get()); // keeps an existing copy and its changes
        // Succeeds only after the copy is stored, so that code waiting for the Loading can call
        // the getters at once.
        promise.Succeed();
        Fire(SceneConfigLoadSuccessEventArgs{id, subType, mode});
    });
    return promise.Loading();
}

template <class Config>
Config& SceneConfigComponent::Get(int id)
{
    auto& configs = std::get<Cache<Config>>(m_Configs);
    const auto found = configs.find(id);
    if (found == configs.end()) Fail("场景配置数据id={0}没找到！", id);
    return found->second;
}

const SaveBaseConfigInfo& SceneConfigComponent::GetCommonInfo(int id, BattleModeEnum mode, int subType)
{
    // The explicit return type keeps this a reference. Without it the lambda would return a copy,
    // and GetCommonInfo would refer to a destroyed temporary.
    return WithConfigType(mode, subType, [&]<class Config>(std::type_identity<Config>) -> const SaveBaseConfigInfo& {
        return Get<Config>(id).baseInfo.commonInfo;
    });
}

// The getters in the header call Get from other source files while its body is only here, so each
// configuration type needs an instantiation or linking fails. Load needs none because it is used
// only in this file.
template ChapterModeSceneConfigInfo& SceneConfigComponent::Get(int);
template SpiderModeSceneConfigInfo& SceneConfigComponent::Get(int);
template GuardModeSceneConfigInfo& SceneConfigComponent::Get(int);
template SearchModeSceneConfigInfo& SceneConfigComponent::Get(int);
template MiniGunModeSceneConfigInfo& SceneConfigComponent::Get(int);
template RunawayModeSceneConfigInfo& SceneConfigComponent::Get(int);
template RoadOfTrialModeSceneConfigInfo& SceneConfigComponent::Get(int);

// Lets callers test for a loaded configuration without the error that Get would throw.
bool SceneConfigComponent::HasRoadOfTrialSceneConfigInfo(int id) const
{
    return std::get<Cache<RoadOfTrialModeSceneConfigInfo>>(m_Configs).contains(id);
}

}
