#pragma once
#include "engine/base/loading.h"

#include <string>
#include <vector>

namespace engine {

// Several scenes may be loaded, and load and unload at a time. Names are full names of assets.
class Scenes {
public:
    ~Scenes();
    Loading Load(const std::string& name);   // done when its objects have started; loaded already: done
    Loading Unload(const std::string& name); // what is not loaded is done at once
    std::vector<std::string> Loaded() const; // without the start scene
    void Frame();                            // for the run's loop alone

private:
    struct Scene {
        std::string Name;
        int Id = 0; // 0: still to be loaded
        bool IsLeaving = false;
        int64_t StartsIn = 0;
        engine::Answer Loaded, Unloaded;
    };
    std::vector<Scene> m_Scenes;
};

}
