#pragma once
#include "engine/motion/model.h"
#include "engine/world/nav_mesh.h"
#include "pack/objects.h"
#include "pack/pieces.h"

#include <functional>
#include <map>

namespace pack {

// All pieces of scenery in a scene or object. Makes their model, colliders, lamps and walkable ground.
class Scenery {
public:
    void Add(const Piece& piece, Vec2 at, float turn);
    bool IsEmpty() const { return m_Pieces.empty(); }
    engine::ModelData MakeModel(); // returns one model of all pieces, without the parts removed by SplitTallPieces
    Node MakeNode(const std::string& name, const std::string& model) const;
    Node MakeLamps(); // returns the ten lamps nearest to the origin (0, 0, 0); shaders support no more

    // A tall piece that can hide a figure. It has its own mesh, so that it can become transparent. Its lowest part
    // stays in the common model, to show players where it blocks the way.
    struct TallPiece {
        std::string Name; // name of the piece, for example "house 3"
        engine::MeshData Mesh;
        // Returns an object that shows `model` and has a trigger, on the layer "TransparentObj".
        Node MakeNode(const std::string& model) const;
    };
    // Returns the upper parts of the tall pieces that can hide figures, and removes them from the common model.
    // `isWalkable`: whether figures can walk at a point.
    std::vector<TallPiece> SplitTallPieces(const std::function<bool(Vec3)>& isWalkable);

    engine::NavMeshSource NavMesh;

private:
    struct PlacedPiece {
        const pack::Piece* Piece;
        Vec2 Position;
        float Rotation;
        engine::MeshData Mesh; // mesh of the piece in the space of the scene
    };
    void DrawPieces();
    std::vector<Shape::Area> FindCrossingStreets(const PlacedPiece& piece) const;

    std::vector<PlacedPiece> m_Pieces;
    std::vector<Node> m_Walls;
    struct Lamp {
        Vec3 Position;
        bool IsNeon;
    };
    std::vector<Lamp> m_Lamps;
};

// A file in scenes/ or objects/. Besides the usual keys, it can have `build` for pieces and `points` for positions.
class LayoutFile {
public:
    LayoutFile(Job& job, std::string file);

    Node Top;
    Scenery Pieces;
    std::map<std::string, int> PointLines; // for each path of points: its line number in the file

private:
    void ReportError(const Json& value, const std::string& text) { m_Job.Error(m_File, value.Line, text); }
    void AddPieces(const Json& list);
    void AddPoints(const std::string& path, const Json& places);

    Job& m_Job;
    const std::string m_File;
};

}
