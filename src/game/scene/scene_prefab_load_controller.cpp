/*
 * Loads a list of templates in parallel and places each one in the scene as soon as it arrives.
 * OnEnable first opens m_Loading, whose handler answers that the scene is still loading. OnStart
 * then starts the loads and a routine that waits for all of them, logs the failures and ends that
 * state.
 */
#include "game/scene/scene_prefab_load_controller.h"

#include "engine/base/assets.h"
#include "engine/world/world.h"
#include "game/core/asset_names.h"
#include "game/core/scene_change.h"
#include "game/core/scene_events.h"

namespace game {

using namespace engine;

void ScenePrefabLoadController::Fields(Archive& a)
{
    a("m_SceneName", m_SceneName)("InstanceParent", m_InstanceParent)("assetNames", m_AssetNames);
}

void ScenePrefabLoadController::OnEnable()
{
    m_Loading.Begin();
    IsSceneArtLoading.SetHandler(m_Loading, [] { return true; });
}

void ScenePrefabLoadController::OnStart()
{
    // The gate is shared because OnStart returns before loading ends and the routine still needs
    // it.
    auto gate = std::make_shared<LoadGate>("loading the objects of " + m_SceneName);
    for (const std::string& name : m_AssetNames) {
        const auto art = The<Assets>().Load<Template>(AssetUtility::GetScenePrefabEntityAsset(name));
        gate->Await(name, art);
        m_Scope.When(art, [this, name](const Asset<Template>& loaded) {
            if (loaded) Show(name, *loaded.Get());
        });
    }
    m_Scope.Run([this, gate]() -> Routine {
        co_await *gate;
        for (const std::string& missing : gate->Failures()) LogOnce(Level::Error, "{0}: {1}", m_SceneName, missing);
        // The loading state ends before the event is sent, so listeners no longer get "loading"
        // from this object.
        m_Loading.End();
        Fire(LoadSceneResCompleteArgs{m_SceneName + "_Res", true});
    });
}

void ScenePrefabLoadController::Show(const std::string& name, const Template& art)
{
    SceneObject& parent = m_InstanceParent ? *m_InstanceParent : Object();
    SceneObject& shown = The<World>().Make(art, &parent);
    shown.SetName(name);
    // Position and rotation are reset, so the object sits exactly on its parent.
    shown.SetLocalPosition({});
    shown.SetLocalRotation({});
}

}
