#pragma once
#include "engine/world/template.h"
#include "game/core/engine_names.h"

namespace game {

// Loads the large objects of its scene and reports when all of them are loaded or have failed.
class ScenePrefabLoadController : public engine::Component {
public:
    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnStart() override;

private:
    void Show(const std::string& name, const engine::Template& art);

    std::string m_SceneName; // name of the scene in logs and in the event that reports the end of loading
    engine::PathRef<engine::SceneObject> m_InstanceParent;
    std::vector<std::string> m_AssetNames;
    engine::Scope m_Loading; // active until all objects are loaded
};

}
