/*
 * Draws the user interface that a Painter has collected. The first Show with a display builds the
 * program and the vertex layout; each later one uploads all vertices at once and goes through the
 * batches in their order, so later ones cover earlier ones. Batches of rectangles share one
 * program and draw state, while a batch with an object is handed to the caller's drawObject, after
 * which that state must be set again.
 */
#include "engine/draw/context.h"
#include "engine/draw/program.h"
#include "engine/draw/shader_texts.h"
#include "engine/draw/texture.h"
#include "engine/gui/glyphs.h"
#include "engine/gui/painter.h"

#include <cmath>
#include <cstddef>

namespace engine::gui {

Canvas::Canvas() = default;
Canvas::~Canvas() = default;

void Canvas::Show(const Painter& painter, Glyphs& glyphs, Vec2 window, float seconds,
                  const std::function<void(const Painter::Batch&)>& drawObject)
{
    if (!HasDisplay()) return;
    if (!m_Program) {
        m_Program = std::make_unique<Program>("interface", ShaderText("interface_vertex"), ShaderText("interface"));
        using Type = engine::VertexAttribute::Type;
        // Each row holds location, number of components, type and offset. Fields read together,
        // such as the two floats from X on, must stay next to each other in Vertex, and the
        // locations must match the vertex shader.
        m_Geometry = std::make_unique<Geometry>(int(sizeof(Vertex)),
                                                std::initializer_list<engine::VertexAttribute>{
                                                    {0, 2, Type::Float, int(offsetof(Vertex, X))},
                                                    {1, 2, Type::Float, int(offsetof(Vertex, U))},
                                                    {2, 4, Type::UnitByte, int(offsetof(Vertex, Color))},
                                                    {3, 4, Type::Float, int(offsetof(Vertex, HalfWidth))},
                                                    {4, 4, Type::Byte, int(offsetof(Vertex, Kind))},
                                                    {5, 4, Type::UnitShort, int(offsetof(Vertex, AcrossWiped))}},
                                                Usage::OftenChanged);
    }
    const auto corners = painter.Vertices();
    const int rectangles = int(corners.size() / 4);
    // The indices depend only on the number of rectangles, so they are rebuilt just when more are
    // needed than ever before.
    if (rectangles > m_Rectangles) {
        m_Rectangles = std::max(rectangles, 1024);
        std::vector<uint32_t> indices;
        indices.reserve(size_t(m_Rectangles) * 6);
        for (uint32_t i = 0; i < uint32_t(m_Rectangles); ++i) {
            // Two triangles that share the edge between corners 1 and 2. Rectangle 1 gets 4, 5, 6
            // and 6, 5, 7.
            for (const uint32_t corner : {0u, 1u, 2u, 2u, 1u, 3u}) indices.push_back(i * 4 + corner);
        }
        m_Geometry->SetIndices(indices);
    }
    m_Geometry->SetVertices(corners.data(), int(corners.size()));

    // Get both textures before binding any: creating a texture binds it.
    const std::shared_ptr<Texture> letters = glyphs.Picture(), white = Texture::White();
    const DrawState state{Blend::Premultiplied, Depth::None, Cull::None};
    bool isReady = false;
    for (const Painter::Batch& batch : painter.Batches()) {
        if (batch.Clip.Right <= batch.Clip.Left || batch.Clip.Bottom <= batch.Clip.Top) continue;
        // Rounds outwards to keep pixels that are partly covered: 10.4 to 20.2 becomes 10 to 21.
        const int left = int(std::floor(batch.Clip.Left)), right = int(std::ceil(batch.Clip.Right));
        const int top = int(std::floor(batch.Clip.Top)), bottom = int(std::ceil(batch.Clip.Bottom));
        // OpenGL counts from the bottom edge: in a window 720 high, top 100 and bottom 150 give y
        // = 570 and height 50.
        const PixelRect clip{left, int(window.Y) - bottom, right - left, bottom - top};
        if (batch.Object) {
            SetScissor(&clip);
            drawObject(batch);
            ForgetDrawState();
            // drawObject may have left another program, textures or draw state behind.
            isReady = false;
            continue;
        }
        if (!isReady) {
            SetDrawState(state);
            m_Program->Use();
            m_Program->Set("u_Window", window);
            m_Program->Set("u_Seconds", seconds);
            m_Program->Set("u_Letters", *letters, 0);
            isReady = true;
        }
        SetScissor(&clip);
        // Without a page the white texture replaces the page of the batch before.
        m_Program->Set("u_Page", batch.Page ? *batch.Page : *white, 1);
        // First and Count are in rectangles of six indices: 10 and 3 draw 18 indices from index 60
        // on.
        m_Geometry->Draw(batch.First * 6, batch.Count * 6);
    }
    SetScissor(nullptr);
}

}
