#pragma once
#include "engine/base/assets.h"
#include "engine/base/scope.h"
#include "engine/draw/drawing.h"
#include "game/battle/enemies/troupemesh.h"

namespace game {

// Draws all figures of the crowd, each model with one call for each of its meshes.
class TroupemeshMgr {
public:
    TroupemeshMgr();
    void AddInstance(Troupemesh& figure) { m_Figures.push_back(&figure); }
    void RemoveInstance(Troupemesh& figure) { std::erase(m_Figures, &figure); }
    std::span<Troupemesh* const> Instances() const { return m_Figures; } // in the order of their appearance

private:
    struct Group { // of one model, layer and picture of bones
        std::string Prototype;
        int Picture, Layer;
        engine::Asset<engine::ModelData> Model;
        engine::MaterialRef Look;
        std::vector<engine::CrowdInstance> Instances[engine::Meshes::Levels]; // keep their memory from frame to frame
    };
    void Gather();
    Group* GroupOf(const Troupemesh& figure);

    std::vector<Troupemesh*> m_Figures;
    std::vector<Group> m_Groups;
    engine::Scope m_Scope;
};

}
