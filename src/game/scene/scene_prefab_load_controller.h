#pragma once
#include "engine/world/template.h"
#include "game/core/engine_names.h"

namespace game {

// Fetches the heavy art of its scene and tells when all of it is there, or known to be missing.
class ScenePrefabLoadController : public engine::Component {
public:
    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnStart() override;

private:
    void Show(const std::string& name, const engine::Template& art);

    std::string m_SceneName; // as the change of scene knows it
    engine::Tied<engine::SceneObject> m_InstanceParent;
    std::vector<std::string> m_AssetNames;
    engine::Scope m_Coming; // until all is there
};

}
