#pragma once
#include "engine/base/assets.h"

#include <string>
#include <vector>

namespace engine {

struct Template;

// Several scenes may be loaded, and load and unload at a time. Names are full names of assets.
class Scenes {
public:
    Loading Load(const std::string& name);   // done when its objects have started; waits during a pause
    Loading Unload(const std::string& name); // what is not loaded is done at once
    std::vector<std::string> Loaded() const; // without the start scene
    void Frame();                            // for the run's loop alone

private:
    struct Scene {
        std::string Name;
        Asset<Template> What;
        int Id = 0;        // of the world; 0: still to be loaded
        int64_t Since = 0; // the step after which its objects were made
        bool IsLeaving = false;
        engine::Answer Loaded = {}, Unloaded = {};
    };
    std::vector<Scene> m_Scenes;
};

}
