/*
 * Keeps one list of requested scenes and moves every entry forward whenever Frame runs. Load
 * starts reading the asset and appends an entry; Unload only marks entries. Frame then creates the
 * objects in World, settles the promises and removes entries that failed or were unloaded, so a
 * caller's Loading depends on Frame being called.
 */
#include "engine/app/scenes.h"

#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/world/template.h"
#include "engine/world/world.h"

#include <algorithm>

namespace engine {

Loading Scenes::Load(const std::string& name)
{
    // An entry being unloaded is passed over: Load directly after Unload appends a second entry of
    // the same name, with its own promises.
    for (const Scene& scene : m_Scenes) {
        if (scene.Name == name && !scene.IsUnloading) return scene.Loaded.Loading();
    }
    m_Scenes.push_back({name, The<Assets>().Load<Template>(name, 0)});
    return m_Scenes.back().Loaded.Loading();
}

Loading Scenes::Unload(const std::string& name)
{
    Loading unloaded;
    for (Scene& scene : m_Scenes) { // a scene can be in the list twice: the last match is used
        if (scene.Name != name) continue;
        scene.IsUnloading = true;
        unloaded = scene.Unloaded.Loading();
    }
    return unloaded;
}

std::vector<std::string> Scenes::LoadedScenes() const
{
    std::vector<std::string> names;
    for (const Scene& scene : m_Scenes) {
        if (scene.Loaded.IsSet() && !scene.IsUnloading) names.push_back(scene.Name);
    }
    return names;
}

void Scenes::Frame()
{
    World& world = The<World>();
    for (size_t i = 0; i < m_Scenes.size();) {
        Scene& scene = m_Scenes[i];
        if (scene.IsUnloading) {
            // Moved out first, because erase overwrites this slot with the entries behind it. `i`
            // stays the same, as it now refers to the next scene.
            const Scene unloaded = std::move(scene);
            m_Scenes.erase(m_Scenes.begin() + long(i));
            if (unloaded.Id) world.EndScene(unloaded.Id);
            unloaded.Loaded.Fail("unloaded before it was loaded");
            unloaded.Unloaded.Succeed();
            continue;
        }
        if (scene.Content.IsFailed()) {
            const Scene missing = std::move(scene);
            m_Scenes.erase(m_Scenes.begin() + long(i));
            missing.Loaded.Fail(missing.Content.Reason());
            continue;
        }
        if (!scene.Id && scene.Content.IsDone()) {
            scene.Id = world.BeginScene(scene.Name);
            // Objects created in step 7 count as loaded in the first frame that sees step 8 or
            // later.
            scene.CreatedInStep = The<Clock>().StepCount();
            world.MakeScene(*scene.Content.Get());
        } else if (scene.Id && The<Clock>().StepCount() > scene.CreatedInStep) {
            scene.Loaded.Succeed(); // the previous step has started the scene's objects
        }
        ++i;
    }
}

}
