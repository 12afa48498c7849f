#include "engine/draw/context.h"
#include "engine/draw/program.h"
#include "engine/draw/texture.h"
#include "engine/gui/glyphs.h"
#include "engine/gui/painter.h"

#include <cmath>
#include <cstddef>

namespace engine::gui {

namespace {
constexpr const char* VertexShader = R"(
layout(location = 0) in vec2 a_Place;
layout(location = 1) in vec2 a_At;
layout(location = 2) in vec4 a_Color;
layout(location = 3) in vec4 a_Shape;
layout(location = 4) in vec4 a_Kind;
layout(location = 5) in vec4 a_Wiped;
uniform vec2 u_Window;
out vec2 v_At;
out vec4 v_Color;
flat out vec4 v_Shape;
flat out vec4 v_Kind;
out vec4 v_Wiped;
void main()
{
    v_At = a_At;
    v_Color = a_Color;
    v_Shape = a_Shape;
    v_Kind = a_Kind;
    v_Wiped = a_Wiped;
    gl_Position = vec4(a_Place.x / u_Window.x * 2.0 - 1.0, 1.0 - a_Place.y / u_Window.y * 2.0, 0.0, 1.0);
}
)";

constexpr const char* FragmentShader = R"(
precision highp float;
in vec2 v_At;
in vec4 v_Color;
flat in vec4 v_Shape;
flat in vec4 v_Kind;
in vec4 v_Wiped;
uniform sampler2D u_Letters;
uniform sampler2D u_Page;
uniform float u_Seconds;
out vec4 o_Color;

float Noise(vec2 p)
{
    vec2 cell = floor(p), part = fract(p);
    part = part * part * (3.0 - 2.0 * part);
    vec4 corners = fract(sin(vec4(dot(cell, vec2(127.1, 311.7)), dot(cell + vec2(1, 0), vec2(127.1, 311.7)),
        dot(cell + vec2(0, 1), vec2(127.1, 311.7)), dot(cell + vec2(1, 1), vec2(127.1, 311.7)))) * 43758.5453);
    return mix(mix(corners.x, corners.y, part.x), mix(corners.z, corners.w, part.x), part.y);
}

void main()
{
    vec4 color; // already multiplied by its alpha
    if (v_Kind.x < 2.5) {
        vec2 beyond = abs(v_At) - v_Shape.xy + v_Shape.z;
        float off = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - v_Shape.z;
        float cover = clamp(0.5 - off, 0.0, 1.0);
        if (v_Kind.x > 1.5) {
            cover = 1.0 - smoothstep(-v_Shape.w, v_Shape.w, off);
            cover *= cover;
        } else if (v_Kind.x > 0.5) {
            cover *= clamp(0.5 + off + v_Shape.w, 0.0, 1.0);
        }
        color = vec4(v_Color.rgb, 1.0) * (v_Color.a * cover);
    } else if (v_Kind.x < 3.5) {
        color = texture(u_Page, v_At, -0.7);
        if (v_Shape.w > 0.5) color.rgb *= color.a;
        color *= vec4(v_Color.rgb * v_Color.a, v_Color.a);
        if (v_Shape.z > 0.5) { // round corners
            vec2 beyond = abs(v_Wiped.xy * 2.0 - 1.0) * v_Shape.xy - v_Shape.xy + v_Shape.z;
            color *= clamp(0.5 - length(max(beyond, 0.0)) + v_Shape.z, 0.0, 1.0);
        }
    } else if (v_Kind.x < 4.5) {
        color = vec4(v_Color.rgb, 1.0) * (v_Color.a * texture(u_Letters, v_At).r);
    } else {
        float off = (length(v_At / v_Shape.xy) - 1.0) * min(v_Shape.x, v_Shape.y);
        color = vec4(v_Color.rgb, 1.0) * (v_Color.a * clamp(0.5 + off, 0.0, 1.0));
    }
    if (v_Kind.w > 0.5) { // a light passes every three seconds
        float way = fract(u_Seconds / 3.0) * 3.0 - 0.3;
        float light = smoothstep(0.16, 0.0, abs(v_Wiped.x + v_Wiped.y * 0.25 - way));
        color.rgb += light * 0.32 * color.a;
    }
    if (v_Kind.z > 0.5) {
        float amount = v_Wiped.z;
        if (v_Kind.z < 1.5) {
            float left = Noise(v_Wiped.xy * 9.0) * 0.75 + Noise(v_Wiped.xy * 31.0) * 0.25 - amount * 1.1 + 0.05;
            color.rgb = mix(vec3(1.0, 0.55, 0.12) * color.a, color.rgb, smoothstep(0.02, 0.09, left));
            color *= smoothstep(0.0, 0.02, left);
        } else {
            vec2 dot_ = fract(v_Wiped.xy * vec2(18.0)) - 0.5;
            float hole = clamp(amount * 1.9 - v_Wiped.y * 0.9, 0.0, 1.0) * 0.75;
            color *= smoothstep(hole - 0.04, hole + 0.04, length(dot_) + (hole <= 0.0 ? 1.0 : 0.0));
        }
    }
    if (v_Kind.y > 0.5) color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), 0.9) * 0.9;
    o_Color = color;
}
)";
}

Canvas::Canvas() = default;
Canvas::~Canvas() = default;

void Canvas::Show(const Painter& painter, Glyphs& glyphs, Vec2 window, float seconds,
                  const std::function<void(const Painter::Batch&)>& drawObject)
{
    if (!HasDisplay()) return;
    if (!m_Program) {
        m_Program = std::make_unique<Program>("interface", VertexShader, FragmentShader);
        using Type = engine::Attribute::Type;
        m_Geometry = std::make_unique<Geometry>(
            int(sizeof(Corner)),
            std::initializer_list<engine::Attribute>{{0, 2, Type::Float, int(offsetof(Corner, X))},
                                                     {1, 2, Type::Float, int(offsetof(Corner, U))},
                                                     {2, 4, Type::UnitByte, int(offsetof(Corner, Color))},
                                                     {3, 4, Type::Float, int(offsetof(Corner, HalfWidth))},
                                                     {4, 4, Type::Byte, int(offsetof(Corner, Kind))},
                                                     {5, 4, Type::UnitShort, int(offsetof(Corner, AcrossWiped))}},
            Usage::OftenChanged);
    }
    const auto corners = painter.Corners();
    const int rectangles = int(corners.size() / 4);
    if (rectangles > m_Rectangles) {
        m_Rectangles = std::max(rectangles, 1024);
        std::vector<uint32_t> indices;
        indices.reserve(size_t(m_Rectangles) * 6);
        for (uint32_t i = 0; i < uint32_t(m_Rectangles); ++i) {
            for (const uint32_t corner : {0u, 1u, 2u, 2u, 1u, 3u}) indices.push_back(i * 4 + corner);
        }
        m_Geometry->SetIndices(indices);
    }
    m_Geometry->SetCorners(corners.data(), int(corners.size()));

    // Both are there before anything is bound: making a texture binds it.
    const std::shared_ptr<Texture> letters = glyphs.Picture(), white = Texture::White();
    const DrawState state{Blend::Premultiplied, Depth::None, Cull::None};
    bool isReady = false;
    for (const Painter::Batch& batch : painter.Batches()) {
        if (batch.Clip.Right <= batch.Clip.Left || batch.Clip.Bottom <= batch.Clip.Top) continue;
        const int left = int(std::floor(batch.Clip.Left)), right = int(std::ceil(batch.Clip.Right));
        const int top = int(std::floor(batch.Clip.Top)), bottom = int(std::ceil(batch.Clip.Bottom));
        const PixelRect clip{left, int(window.Y) - bottom, right - left, bottom - top};
        if (batch.Object) {
            SetScissor(&clip);
            drawObject(batch);
            ForgetDrawState();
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
        m_Program->Set("u_Page", batch.Page ? *batch.Page : *white, 1);
        m_Geometry->Draw(batch.First * 6, batch.Count * 6);
    }
    SetScissor(nullptr);
}

}
