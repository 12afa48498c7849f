#pragma once
#include "engine/draw/mesh.h"
#include "engine/draw/shaders_inner.h"

namespace engine {

struct ScreenMatrix { // maps world positions to clip space; stored as rows
    Vec4 Rows[4];
    Vec4 TransformPoint(Vec3 p) const;
    // `slope` is half the visible width and height at a distance of 1 m.
    static ScreenMatrix Perspective(const Matrix& eye, Vec2 slope, float near, float far);
    static ScreenMatrix Orthographic(const Matrix& eye, Vec2 half, float near, float far);
};

struct FlatVertex { // a vertex of a sprite, text, line, trail or particle, in world space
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
        Blot,
        Alert
    };
    Vec3 Position;
    Vec2 Uv;
    uint8_t Color[4];
    // Additivity: 0 (the shape covers its background) to 255 (it only brightens it). Seed: varies the shape.
    uint8_t Shape = Picture, Additivity = 0, Seed = 0, Padding = 0;

    void SetColor(const engine::Color& c)
    {
        const float values[] = {c.R, c.G, c.B, c.A};
        for (int i = 0; i < 4; ++i) Color[i] = uint8_t(Clamp01(values[i]) * 255 + 0.5f);
    }
};

// The objects that one camera will draw. Renderers fill the list; Draw sorts and draws it.
class DrawList {
public:
    void Begin(const Matrix& eye, const ScreenMatrix& toScreen);
    bool Sees(Vec3 centre, float radius) const;
    const Matrix& Eye() const { return m_Eye; }

    void Add(const Mesh& mesh, const Material& material, const Properties* overrides, const Matrix& transform,
             std::span<const Matrix> skin = {});
    void Add(const Mesh& mesh, const Material& material, std::span<const CrowdInstance> instances);
    // Returns four vertices per rectangle, in the order lower left, upper left, upper right, lower right. The pointer
    // is valid until the next AddFlat call.
    FlatVertex* AddFlat(const Material& material, const Texture* texture, int rectangles, Vec3 middle);

    // Shadow textures for the ground, with sharp and soft edges; null: no shadows.
    void SetShadowMaps(const Texture* sharp, const Texture* soft)
    {
        m_ShadowMap = sharp;
        m_SoftShadowMap = soft;
    }
    void Draw(Name replacement = {}, const std::function<void()>& afterSolid = {});
    size_t Items() const { return m_Items.size(); }

private:
    struct Item {
        const engine::Material* Material = nullptr;
        const Properties* Overrides = nullptr;
        const engine::Mesh* Mesh = nullptr; // null: rectangles from m_Flat
        Matrix Transform;
        std::span<const Matrix> SkinMatrices;
        std::span<const CrowdInstance> Crowd;
        const Texture* Picture = nullptr;
        int First = 0, Count = 0; // index of the first rectangle, number of rectangles
        float Distance = 0;
        int Queue = 0;
    };
    // Draws the parts of figures that are covered by objects drawn before.
    void DrawHidden(Name shaderName, bool isForemostOnly);
    void DrawMesh(const Item& item, const ShaderInfo& shader, Pass pass);
    void SetValues(Program& program, const Item& item, const ShaderInfo& shader);

    const Texture *m_ShadowMap = nullptr, *m_SoftShadowMap = nullptr;
    Matrix m_Eye;
    ScreenMatrix m_ToScreen;
    Vec4 m_Planes[5];
    std::vector<Item> m_Items;
    std::vector<int> m_Order;
    std::vector<FlatVertex> m_Flat;
    std::vector<uint32_t> m_Indices;
    std::unique_ptr<Geometry> m_FlatGeometry;
    std::unique_ptr<UniformBlock> m_Skin;
    std::vector<Vec4> m_SkinRows;
};

}
