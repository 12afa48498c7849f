/*
 * Draws skinned models in plain CPU code and edits the pictures that result. DrawFigures moves
 * each vertex by its bones, lights it, projects it onto a Canvas with three samples per pixel in
 * each direction, and fills triangles against a depth buffer. It then merges each block of nine
 * samples into one RGBA pixel whose alpha is the share of covered samples. Colours are not
 * multiplied by alpha, and Picture::Draw relies on that when it blends. The Canvas lives for one
 * call, so calls share no state.
 */
#include "pack/picture.h"

#include "engine/draw/png.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace pack {

using namespace engine;

// The position may be negative or lie partly outside. The loops cover the overlap of both pictures
// alone: with y = -3 the first three rows of `other` are skipped and its row 3 lands on row 0.
void Picture::Draw(const Picture& other, int x, int y)
{
    for (int row = std::max(0, -y); row < other.Height && y + row < Height; ++row) {
        for (int column = std::max(0, -x); column < other.Width && x + column < Width; ++column) {
            const auto& over = other.Pixels[size_t(row * other.Width + column)];
            auto& under = Pixels[size_t((y + row) * Width + x + column)];
            // For example, 200 at alpha 128 over an opaque 100 gives (200 * 128 + 100 * 127) / 255
            // = 150, and alpha stays 128 + 127 = 255.
            const int a = over[3], left = 255 - a;
            for (size_t i = 0; i < 3; ++i) under[i] = uint8_t((over[i] * a + under[i] * left) / 255);
            under[3] = uint8_t(a + under[3] * left / 255);
        }
    }
}

// Spreads the alpha of the picture outwards by `width` pixels, fills that area with `color`, and
// puts the picture back on top. The size stays the same, so an outline is cut off where the figure
// touches the border.
Picture Picture::Outlined(float width, std::array<uint8_t, 3> color) const
{
    Picture lined(Width, Height);
    const int reach = int(std::ceil(width));
    for (int y = 0; y < Height; ++y) {
        for (int x = 0; x < Width; ++x) {
            float max = 0;
            for (int dy = std::max(-reach, -y); dy <= std::min(reach, Height - 1 - y); ++dy) {
                for (int dx = std::max(-reach, -x); dx <= std::min(reach, Width - 1 - x); ++dx) {
                    // The outline fades over one pixel. With a width of 1.5, a neighbour at
                    // distance 1 counts fully, a diagonal one at 1.41 counts 0.59, and one at 2
                    // counts nothing.
                    const float near = std::clamp(width + 0.5f - std::hypot(float(dx), float(dy)), 0.f, 1.f);
                    max = std::max(max, near * float(Pixels[size_t((y + dy) * Width + x + dx)][3]));
                }
            }
            // Transparent pixels get the colour too, so that the soft edges of the figure blend
            // with the outline colour and not with black.
            lined.Pixels[size_t(y * Width + x)] = {color[0], color[1], color[2], uint8_t(max)};
        }
    }
    lined.Draw(*this, 0, 0);
    return lined;
}

std::string Picture::Png() const { return WritePng(Width, Height, Pixels.data(), 6); }

namespace {

constexpr int SamplesPerSide = 3; // samples per pixel, in each direction

// A smaller depth is nearer. Both lists hold Width * Height samples, row by row, and must have
// that size before the first call of Triangle.
struct Canvas {
    int Width, Height;
    std::vector<float> Depth;
    std::vector<Vec3> Color;

    void Triangle(const std::array<Vec3, 3>& at, const std::array<Vec3, 3>& colors)
    {
        // Twice the signed area of a triangle. As y points down, it is positive when the corners
        // run clockwise on the screen.
        const auto area = [](Vec3 a, Vec3 b, float x, float y) {
            return (b.X - a.X) * (y - a.Y) - (b.Y - a.Y) * (x - a.X);
        };
        const float whole = area(at[0], at[1], at[2].X, at[2].Y);
        // This also drops triangles without area, by which the weights below could not be divided.
        if (whole <= 0) return; // the triangle is seen from behind
        const auto [left, right] = std::minmax({at[0].X, at[1].X, at[2].X});
        const auto [above, below] = std::minmax({at[0].Y, at[1].Y, at[2].Y});
        for (int y = std::max(0, int(above)); y <= std::min(Height - 1, int(below)); ++y) {
            for (int x = std::max(0, int(left)); x <= std::min(Width - 1, int(right)); ++x) {
                const float px = float(x) + 0.5f, py = float(y) + 0.5f;
                // Each weight is the area opposite a corner as a share of the whole. For corners
                // (0, 0), (4, 0) and (0, 4), the sample at (0.5, 0.5) gets 12 / 16 = 0.75, 0.125
                // and 0.125.
                const float a = area(at[1], at[2], px, py) / whole, b = area(at[2], at[0], px, py) / whole,
                            c = 1 - a - b;
                if (a < 0 || b < 0 || c < 0) continue;
                const float depth = at[0].Z * a + at[1].Z * b + at[2].Z * c;
                const auto i = size_t(y * Width + x);
                // At equal depth the surface that was drawn first stays.
                if (depth >= Depth[i]) continue;
                Depth[i] = depth;
                Color[i] = colors[0] * a + colors[1] * b + colors[2] * c;
            }
        }
    }
};

}

Picture DrawFigures(const std::vector<PosedModel>& figures, const PictureCamera& camera, int width, int height)
{
    constexpr float Far = std::numeric_limits<float>::max();
    Canvas canvas{width * SamplesPerSide, height * SamplesPerSide, {}, {}};
    // Far marks samples that no triangle has covered. The merge below compares with exactly this
    // value.
    canvas.Depth.assign(size_t(canvas.Width * canvas.Height), Far);
    canvas.Color.resize(canvas.Depth.size());

    const Quat rotation = LookRotation(camera.Target - camera.Position);
    const Quat back = rotation.Inverse();
    const float distance = Distance(camera.Position, camera.Target), scale = float(canvas.Height) / camera.Height;
    const Vec3 sun = Normalize(camera.Sun);
    const auto toScreen = [&](Vec3 position) {
        const Vec3 seen = back * (position - camera.Position);
        // At the distance of the target the factor equals `scale`, so camera.Height is the visible
        // height there; twice as far away, things are half as large. The lower limit prevents a
        // division by zero and mirrored points behind the camera.
        const float f = camera.IsOrthographic ? scale : scale * distance / std::max(seen.Z, 0.05f);
        return Vec3{float(canvas.Width) / 2 + seen.X * f, float(canvas.Height) / 2 - seen.Y * f, seen.Z};
    };
    std::vector<Vec3> positions, colors;
    std::vector<Matrix> skin;
    for (const PosedModel& figure : figures) {
        skin.clear();
        for (size_t i = 0; i < figure.ModelPose.size(); ++i)
            skin.push_back(figure.Transform * SkinMatrix(figure.Model->Bones[i], figure.ModelPose[i]));
        // A figure without a pose still needs one matrix, which vertices bound to bone 0 use.
        if (skin.empty()) skin.push_back(figure.Transform);
        for (const MeshData& mesh : figure.Model->Meshes) {
            positions.clear();
            colors.clear();
            for (const MeshVertex& vertex : mesh.Vertices) {
                Vec3 position, normal;
                for (size_t i = 0; i < 4; ++i) {
                    // Weights are bytes, with 255 for the whole. The bone index of an unused
                    // weight is not read.
                    if (vertex.Weights[i] == 0) continue;
                    const float weight = float(vertex.Weights[i]) / 255;
                    position += skin[vertex.Bones[i]].TransformPoint(vertex.Position) * weight;
                    normal += skin[vertex.Bones[i]].TransformDirection(vertex.Normal) * weight;
                }
                positions.push_back(toScreen(position));
                // Blending shortens the normal, so it is normalised again. Surfaces turned away
                // from the sun keep the ambient light.
                const float lit = std::max(Dot(Normalize(normal), sun), 0.f), glow = float(vertex.Color[3]) / 255;
                const Vec3 light = Vec3{camera.Ambient.R, camera.Ambient.G, camera.Ambient.B} +
                                   Vec3{camera.SunColor.R, camera.SunColor.G, camera.SunColor.B} * (lit * 0.62f);
                const Vec3 own{float(vertex.Color[0]), float(vertex.Color[1]), float(vertex.Color[2])};
                // At full glow the light no longer matters: a channel of 100 becomes 110 in sun
                // and in shade.
                colors.push_back(own * Lerp(light, Vec3{1.1f, 1.1f, 1.1f}, glow));
            }
            for (size_t i = 0; i + 2 < mesh.Triangles.size(); i += 3) {
                const uint32_t* t = &mesh.Triangles[i];
                canvas.Triangle({positions[t[0]], positions[t[1]], positions[t[2]]},
                                {colors[t[0]], colors[t[1]], colors[t[2]]});
            }
        }
    }

    Picture picture(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            Vec3 sum;
            int seen = 0;
            for (int sy = 0; sy < SamplesPerSide; ++sy) {
                for (int sx = 0; sx < SamplesPerSide; ++sx) {
                    const int cx = x * SamplesPerSide + sx, cy = y * SamplesPerSide + sy;
                    const auto i = size_t(cy * canvas.Width + cx);
                    bool isEdge = false;
                    if (camera.Outline > 0) { // draw the outline next to surfaces that are much nearer
                        for (const auto& [dx, dy] : {std::pair{-SamplesPerSide, 0},
                                                     {SamplesPerSide, 0},
                                                     {0, -SamplesPerSide},
                                                     {0, SamplesPerSide}}) {
                            const int nx = cx + dx, ny = cy + dy;
                            if (nx < 0 || ny < 0 || nx >= canvas.Width || ny >= canvas.Height) continue;
                            // The neighbour is one whole pixel away. The outline falls on the
                            // farther surface or the background, never on the nearer one: with an
                            // Outline of 0.1, a sample at 2.5 m beside one at 2 m is an edge.
                            isEdge |= canvas.Depth[size_t(ny * canvas.Width + nx)] < canvas.Depth[i] - camera.Outline;
                        }
                    }
                    if (canvas.Depth[i] == Far && !isEdge) continue;
                    ++seen;
                    if (!camera.IsSilhouette) sum += isEdge ? Vec3{20, 22, 34} : canvas.Color[i];
                }
            }
            if (seen == 0) continue;
            // The sum is divided by the covered samples, not by nine, so that edges do not darken.
            // Partial cover goes into alpha instead: 4 of 9 samples give 113.
            const auto part = [&](float f) { return uint8_t(std::clamp(f / float(seen), 0.f, 255.f)); };
            picture.Pixels[size_t(y * width + x)] = {part(sum.X), part(sum.Y), part(sum.Z),
                                                     uint8_t(seen * 255 / (SamplesPerSide * SamplesPerSide))};
        }
    }
    return picture;
}

}
