#pragma once
#include "engine/draw/mesh.h"
#include "engine/draw/shaders_inner.h"

namespace engine {

struct ScreenMatrix { // world to clip space, by rows
    Vec4 Rows[4];
    Vec4 Point(Vec3 p) const;
    static ScreenMatrix Perspective(const Matrix& eye, Vec2 slope, float near, float far); // slope: edge at 1 m
    static ScreenMatrix Flat(const Matrix& eye, Vec2 half, float near, float far);
};

struct FlatCorner { // of sprites, letters, lines, trails and particles; in the world
    enum Shape : uint8_t {
        Picture,
        Spark,
        Smoke,
        Ring,
        Drop,
        Flame,
        Star,
        Streak,
        Shard,
        Disc,
        Letters,
        Soft,
        Arc,
        Blot
    };
    Vec3 Place;
    Vec2 Uv;
    uint8_t Colour[4];
    uint8_t Shape = Picture, Adds = 0, Seed = 0, Free = 0; // Adds: 255 only brightens

    void SetColour(const Color& c)
    {
        const float values[] = {c.R, c.G, c.B, c.A};
        for (int i = 0; i < 4; ++i) Colour[i] = uint8_t(Clamp01(values[i]) * 255 + 0.5f);
    }
};

// What one camera is about to draw: filled by the renderers, then sorted and drawn.
class DrawList {
public:
    void Begin(const Matrix& eye, const ScreenMatrix& toScreen);
    bool Sees(Vec3 centre, float radius) const;
    const Matrix& Eye() const { return m_Eye; }

    void Add(const Mesh& mesh, const Material& material, const Properties* overrides, const Matrix& place,
             std::span<const Matrix> skin = {});
    void Add(const Mesh& mesh, const Material& material, std::span<const CrowdInstance> instances);
    // Four corners for each rectangle, in the order lower left, upper left, upper right, lower right. They may be
    // written until the next call.
    FlatCorner* AddFlat(const Material& material, const Texture* texture, int rectangles, Vec3 middle);

    // What the ground reads, sharp and soft; none: no shadows.
    void SetSilhouettes(const Texture* sharp, const Texture* soft)
    {
        m_Silhouettes = sharp, m_SoftSilhouettes = soft;
    }
    void Draw(Name replacement = {}, const std::function<void()>& afterSolid = {});
    size_t Items() const { return m_Items.size(); }

private:
    struct Item {
        const Material* Look = nullptr;
        const Properties* Overrides = nullptr;
        const Mesh* What = nullptr; // none: flat
        Matrix Place;
        std::span<const Matrix> Skin;
        std::span<const CrowdInstance> Crowd;
        const Texture* Picture = nullptr;
        int First = 0, Count = 0; // rectangles
        float Distance = 0;
        int Queue = 0;
    };
    void DrawHidden(Name look, bool isForemostOnly); // what stands behind what is drawn already
    void DrawMesh(const Item& item, const ShaderInfo& shader, Pass pass);
    void SetValues(Program& program, const Item& item, const ShaderInfo& shader);

    const Texture *m_Silhouettes = nullptr, *m_SoftSilhouettes = nullptr;
    Matrix m_Eye;
    ScreenMatrix m_ToScreen;
    Vec4 m_Planes[5];
    std::vector<Item> m_Items;
    std::vector<int> m_Order;
    std::vector<FlatCorner> m_Flat;
    std::vector<uint32_t> m_Indices;
    std::unique_ptr<Geometry> m_FlatGeometry;
    std::unique_ptr<UniformBlock> m_Skin;
    std::vector<Vec4> m_SkinRows;
};

}
