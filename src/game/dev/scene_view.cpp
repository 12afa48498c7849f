/*
 * Loads one scene and either runs the window loop on it or saves a single picture of it. The start
 * function goes into the options before the app is constructed, because the options are moved into
 * the app. From then on the settings are read through app.Options().
 */
#include "game/dev/scene_view.h"

#include "engine/app/scenes.h"
#include "engine/base/assets.h"
#include "engine/gui/gui.h"
#include "game/core/asset_names.h"
#include "game/core/engine_names.h"
#include "game/data/read_tables.h"
#include "game/run/game_entry.h"

#include <cstdio>

namespace game {

void BeginScene(engine::App&)
{
    GameEntry::Register();
    ReadTables({"UIForm", "UISound", "UIEffect"});
    ReadTexts();
}

int ShowScene(engine::RunOptions options, std::span<const std::string> words)
{
    if (words.empty()) engine::Fail("name a scene, for example Workshop");
    const std::string asset = AssetUtility::GetSceneAsset(words[0]);
    options.Begin = BeginScene;
    engine::App app(std::move(options));
    if (!The<engine::Assets>().Has(asset)) engine::Fail("there is no scene \"{0}\"", words[0]);
    const Loading scene = The<engine::Scenes>().Load(asset);
    if (!app.Options().DrawsOnlySavedPictures) {
        app.Loop();
        return app.ExitCode();
    }
    // Draws at least 90 frames, 1.5 seconds at this step, even if loading ends sooner, and goes on
    // for as long as loading takes.
    for (int frame = 0; frame < 90 || !scene.IsDone(); ++frame) app.Frame(1 / 60.f);
    if (scene.IsFailed()) engine::Fail("{0}", scene.Reason());
    const std::string file = Format("build/pictures/{0}.png", words[0]);
    if (!app.SavePicture(file)) engine::Fail("there is no picture without a display");
    std::printf("%s\n", file.c_str());
    return 0;
}

}
