/*
 * Changes the scene in one coroutine, which suspends while the cover appears, the old scenes
 * unload and the new one loads. One gate waits for the unloading and another for the loading; the
 * failures of the second are handed to the caller.
 */
#include "game/core/scene_change.h"

#include "engine/app/entity.h"
#include "engine/app/forms.h"
#include "engine/app/scenes.h"
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/draw/mesh.h"
#include "engine/sound/sounds.h"
#include "game/core/asset_names.h"
#include "game/core/scene_events.h"
#include "game/core/setting_manager.h"

namespace game {

Routine ChangeScene(SceneChange change, std::vector<std::string>& failures)
{
    failures.clear();
    if (change.Cover) co_await The<LoadingPageComponent>().ShowLoadingPage(*change.Cover);
    for (const UIFormId form : change.FormsToClose) The<engine::Forms>().Close(form);
    The<engine::Sounds>().StopAll(change.SoundFadeTime);
    The<engine::Entities>().HideAll();
    The<engine::Entities>().ReleaseUnused();
    if (change.OnHidden) change.OnHidden();

    auto& scenes = The<engine::Scenes>();
    LoadGate unloading("leaving the scene");
    for (const std::string& scene : scenes.LoadedScenes()) unloading.Await(scene, scenes.Unload(scene));
    co_await unloading;
    The<engine::Meshes>().Forget();
    The<engine::Assets>().ReleaseUnused();
    The<engine::Clock>().Resume(); // reset pauses and changes of speed from the old scene
    The<engine::Clock>().SetSpeed(1);
    The<SettingManager>().SetGameSoundActive(true); // the page after a battle mutes the game's sounds

    Scope events;
    bool isArtLoaded = false;
    // Listens before the load starts, so that an event sent during loading is not missed.
    events.On<LoadSceneResCompleteArgs>([&isArtLoaded] { isArtLoaded = true; });
    LoadGate gate("loading " + change.SceneName);
    const Loading scene = scenes.Load(AssetUtility::GetSceneAsset(change.SceneName));
    gate.Await(change.SceneName, scene);
    // Starting at -1 makes 0 percent count as a change. After that, only a new whole percent is
    // sent: 0.424 and 0.429 both give 42, so the second is skipped.
    for (int reported = -1; !gate.IsOpen();) {
        const int progress = int(scene.Progress() * 100);
        if (change.ReportsProgress && progress != reported)
            Fire(LoadingFormUpdateProgressEventArgs{reported = progress});
        co_await NextFrame{};
    }
    // Waits only if the scene loaded and its additional objects are still on the way; otherwise
    // the awaited event might never come.
    if (!scene.IsFailed() && !isArtLoaded && IsSceneArtLoading()) {
        const engine::LoadPromise art = gate.Await("what the scene fetches");
        events.On<LoadSceneResCompleteArgs>([art] { art.Succeed(); });
        co_await gate;
    }
    failures = gate.Failures();
}

}
