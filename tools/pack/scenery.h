#pragma once
#include "engine/motion/model.h"
#include "engine/world/walk.h"
#include "pack/objects.h"
#include "pack/pieces.h"

#include <functional>
#include <map>

namespace pack {

// All pieces of a scene or object: one model, what blocks as colliders, lamps, and the ground that is walked on.
class Scenery {
public:
    void Place(const Piece& piece, Vec2 at, float turn);
    bool IsEmpty() const { return m_Placed.empty(); }
    engine::ModelData Model(); // without what was split off
    Node Show(const std::string& name, const std::string& model) const;
    Node Lamps(); // the shaders know ten: those nearest to the middle

    // Tall pieces that somebody can stand behind. Each has a mesh of its own, so that it can turn to glass; its foot
    // stays with the others, for he still stops before it.
    struct Single {
        std::string Name; // "house 3"
        engine::MeshData Mesh;
        Node Show(const std::string& model) const; // in a trigger on the layer "TransparentObj"
    };
    std::vector<Single> Split(const std::function<bool(Vec3)>& isWalked);

    engine::WalkSource Walk;

private:
    struct Placed {
        const Piece* What;
        Vec2 At;
        float Turn;
        engine::MeshData Mesh; // where it stands
    };
    void Draw();
    std::vector<Shape::Area> StreetsAcross(const Placed& piece) const;

    std::vector<Placed> m_Placed;
    std::vector<Node> m_Blocks;
    struct Lamp {
        Vec3 At;
        bool IsNeon;
    };
    std::vector<Lamp> m_Lamps;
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
