#pragma once
#include "engine/motion/model.h"
#include "engine/world/walk.h"
#include "pack/objects.h"
#include "pack/pieces.h"

#include <array>
#include <map>

namespace pack {

// All pieces of a scene or object: one model, what blocks as colliders, lamps, and the ground that is walked on.
class Scenery {
public:
    void Place(const Piece& piece, Vec2 at, float turn);
    bool IsEmpty() const { return m_Placed.empty(); }
    engine::ModelData Model();
    Node Show(const std::string& name, const std::string& model) const;
    Node Lamps(); // the shaders know ten: those nearest to the middle

    engine::WalkSource Walk;

private:
    struct Placed {
        const Piece* What;
        Vec2 At;
        float Turn;
    };
    engine::MeshData& Mesh(Vec2 at); // one for each 15 m, so that what is out of sight need not be drawn
    std::vector<Shape::Area> StreetsAcross(const Placed& piece) const;

    std::vector<Placed> m_Placed;
    std::vector<Node> m_Blocks;
    std::vector<Vec3> m_Lamps;
    std::map<std::array<int, 2>, engine::MeshData> m_Meshes;
};

// A file of scenes/ or objects/, which may use the short forms `build` and `points`.
class PlaceFile {
public:
    PlaceFile(Job& job, std::string file);

    Node Top;
    Scenery Pieces;
    std::map<std::string, int> PointLines; // by their paths

private:
    void Bad(const Json& where, const std::string& text) { m_Job.Error(m_File, where.Line, text); }
    void Build(const Json& list);
    void Points(const std::string& path, const Json& places);

    Job& m_Job;
    const std::string m_File;
};

}
