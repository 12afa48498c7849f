#pragma once
#include "engine/base/assets.h"
#include "engine/base/scope.h"
#include "engine/draw/drawing.h"
#include "game/battle/enemies/troupemesh.h"

namespace game {

// Draws all enemies with baked clips, with one call for each mesh of a model.
class TroupemeshMgr {
public:
    TroupemeshMgr();
    void AddInstance(Troupemesh& figure) { m_Instances.push_back(&figure); }
    void RemoveInstance(Troupemesh& figure) { std::erase(m_Instances, &figure); }

private:
    struct Group { // enemies with the same model, layer and bone texture
        std::string Prototype;
        int TextureIndex, Layer;
        engine::Asset<engine::ModelData> Model;
        engine::MaterialRef Material;
        std::vector<engine::CrowdInstance> Instances[engine::Meshes::LevelCount]; // lists are reused in every frame
    };
    void DrawInstances();
    Group* GroupOf(const Troupemesh& figure);

    std::vector<Troupemesh*> m_Instances;
    std::vector<Group> m_Groups;
    engine::Scope m_Scope;
};

}
