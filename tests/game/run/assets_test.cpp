/*
 * Reads real assets of each listed class through AssetReaders::Run while no services exist, and
 * expects a result without an error. The second test checks the guard that the first one relies
 * on: a reader that asks for a service must end with an error that names it. Both tests end the
 * services first, because earlier tests in the same process may have left some.
 */
#include "engine/base/asset_readers.h"
#include "engine/gui/pictures.h"
#include "engine/motion/controller.h"
#include "engine/motion/model.h"
#include "engine/motion/timeline.h"
#include "engine/sound/sounds.h"
#include "engine/trees/tree.h"
#include "engine/world/nav_mesh.h"
#include "engine/world/template.h"
#include "game/battle/enemies/baked_clips.h"
#include "game/data/sceneconfig/scene_config.h"
#include "game/scene/scene_presets.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

using namespace engine;

namespace {

// Gives the readers one common signature, so that classes with different result types fit into one
// table. A shared_ptr<void> still deletes the object as its real type.
template <class T>
std::shared_ptr<void> ReadAs(const std::string& name, std::string_view bytes)
{
    return T::Read(name, bytes);
}

// An empty Folder means the whole asset tree. Ending is compared with the end of the path, so it
// can include a part of the name, as in "Night.style".
struct AssetClass {
    const char *Folder, *Ending;
    std::shared_ptr<void> (*Read)(const std::string&, std::string_view);
};

const AssetClass Classes[] = {
    {"Models", ".model", ReadAs<ModelData>},
    {"Models", ".controller", ReadAs<Controller>},
    {"", ".object", ReadAs<Template>},
    {"Scenes", ".scene", ReadAs<Template>},
    {"Scenes", ".walk", ReadAs<NavMesh>},
    {"Scenes/Styles", "Night.style", ReadAs<game::IStyleScene>},
    {"Timelines", ".timeline", ReadAs<TimelineData>},
    {"", ".tree", ReadAs<TreeAsset>},
    {"UI", ".pics", ReadAs<gui::PictureSheet>},
    {"", ".ogg", ReadAs<SoundAsset>},
    {"Configs/SceneConfig/ChapterMode", ".asset", ReadAs<game::ChapterModeSceneConfigInfo>},
    {"Animations", ".bytes", ReadAs<game::BakedModel>},
    {"Configs/DataTables", ".bytes", ReadAs<TextAsset>},
};

// Assets are read in other threads, but services belong to the game's thread. Without services, reading an asset must
// not create one.
TEST(AssetClassesTest, AreReadWithoutServices)
{
    namespace fs = std::filesystem;
    EndServices();
    for (const AssetClass& one : Classes) {
        int count = 0;
        for (const auto& entry :
             fs::recursive_directory_iterator(fs::path("build/assets/Assets/GameMain") / one.Folder)) {
            // The count rises only for files with the right ending, because the first condition is
            // checked before it. At most 20 files of a class are read.
            if (!entry.path().native().ends_with(one.Ending) || ++count > 20) continue;
            std::ostringstream bytes;
            bytes << std::ifstream(entry.path(), std::ios::binary).rdbuf();
            // Turns "build/assets/Assets/GameMain/UI/a.pics" into "Assets/GameMain/UI/a.pics".
            const std::string name = entry.path().lexically_relative("build/assets").generic_string();
            const auto result = AssetReaders::Run([&] { return one.Read(name, bytes.str()); });
            EXPECT_TRUE(result.Value && result.Error.empty()) << name << ": " << result.Error;
        }
        // Without this check a wrong folder or ending would pass, as nothing would be read.
        EXPECT_GT(count, 0) << one.Folder << " " << one.Ending;
    }
}

TEST(AssetClassesTest, ServiceAccessWhileReadingIsAnError)
{
    // A local type, so that no other code can have created this service before.
    struct Service {};
    EndServices();
    const auto result = AssetReaders::Run([] {
        The<Service>();
        return nullptr;
    });
    EXPECT_NE(result.Error.find("Service"), std::string::npos);
}

}
