#pragma once
#include "engine/base/assets.h"

#include <string>
#include <vector>

namespace engine {

struct Template;

// Loads and unloads scenes, several at the same time. Names are full names of assets.
class Scenes {
public:
    Loading Load(const std::string& name);   // finishes when the scene's objects have started; waits during a pause
    Loading Unload(const std::string& name); // a scene that is not loaded: finishes immediately
    std::vector<std::string> LoadedScenes() const; // names of all loaded scenes except the start scene
    void Frame();                                  // only App calls this

private:
    struct Scene {
        std::string Name;
        Asset<Template> Content;
        int Id = 0;                // the scene's id in World; 0: not created yet
        int64_t CreatedInStep = 0; // when the scene's objects were created
        bool IsUnloading = false;
        engine::LoadPromise Loaded = {}, Unloaded = {};
    };
    std::vector<Scene> m_Scenes;
};

}
