#pragma once
#include "engine/base/math.h"
#include "engine/base/ref.h"
#include "engine/gui/package.h"

#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace engine {
class Geometry;
class Program;
class SceneObject;
class Texture;
}

// Collects the shapes, pictures and letters of one frame as vertices of one format for one shader. The painter only
// fills lists, so it also works, and can be measured, without a display.
namespace engine::gui {

class Glyphs;
class TextBlock;

// A 2D transform with position, rotation and scale. Its columns are X, Y and Position: a point p maps to X * p.X + Y
// * p.Y + Position.
struct Transform2D {
    Vec2 X{1, 0}, Y{0, 1}, Position;
    Vec2 TransformPoint(Vec2 p) const { return X * p.X + Y * p.Y + Position; }
    Transform2D operator*(const Transform2D& inner) const
    {
        return {X * inner.X.X + Y * inner.X.Y, X * inner.Y.X + Y * inner.Y.Y, TransformPoint(inner.Position)};
    }
    Transform2D Moved(Vec2 by) const { return {X, Y, TransformPoint(by)}; }
    Transform2D Inverse() const;
    float Size() const { return Length(X); }
};

struct Area { // a rectangle in pixels, y down
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
    bool operator==(const Area&) const = default;
    bool Intersects(const Area& other) const
    {
        return Left < other.Right && other.Left < Right && Top < other.Bottom && other.Top < Bottom;
    }
    Area Intersection(const Area& other) const;
};
Area AreaOf(const Transform2D& matrix, Vec2 size);

// Drawing state that a widget passes on to its children.
struct PaintState {
    Transform2D Matrix; // converts interface units to pixels, y down
    float Alpha = 1;
    bool IsGrey = false;
    const Color* Ink = nullptr; // text colour of the nearest parent with a background; null: texts keep their colour
    WipeKind Wipe = WipeKind::None;
    float WipeAmount = 0;
    Transform2D ToWipedWidget; // converts pixels to positions 0–1 in the widget that Wipe partly hides
    Area Seen;
};

struct Vertex {
    float X, Y;
    float U, V; // pictures: position in the texture, 0–1; shapes: pixels from the middle
    uint32_t Color;
    float HalfWidth, HalfHeight, Radius, Edge;
    uint8_t Kind, IsGrey, Wipe, HasSheen;
    uint16_t AcrossWiped, DownWiped, WipeAmount, Padding;
};

struct TextureRegion { // a rectangular part of a texture
    std::shared_ptr<Texture> Page;
    float Left = 0, Top = 0, Right = 1, Bottom = 1;
    Vec2 Size;                     // intended size of the picture in interface units
    bool HasStraightAlpha = false; // true: colours are not multiplied by alpha
    bool IsPlaceholder = false;    // true: a placeholder for a missing picture
};

class Painter {
public:
    struct Batch {
        int First = 0, Count = 0; // index of the first rectangle, number of rectangles
        std::shared_ptr<Texture> Page;
        Area Clip;
        Ref<SceneObject> Object; // if set, this object is drawn instead of rectangles
        Transform2D ObjectTransform;
        float ObjectAlpha = 1;
    };

    explicit Painter(Glyphs& glyphs) : m_Glyphs(glyphs) {}
    void Begin(Area window);
    void DrawSkin(const PaintState& state, Vec2 size, const Skin& skin, const Color& tint, float pressed,
                  bool hasSheen);
    void DrawShape(const PaintState& state, Vec2 at, Vec2 size, float radius, float skew, Color top, Color bottom,
                   bool hasSheen = false);
    void DrawPicture(const PaintState& state, Vec2 at, Vec2 size, const TextureRegion& picture, const Color& tint,
                     bool hasSheen = false, float radius = 0);
    // Fills the widget except for an ellipse.
    void DrawHole(const PaintState& state, Vec2 size, const Skin& skin, Vec2 middle, Vec2 radii);
    void DrawText(const PaintState& state, const TextBlock& text, const Color& color, bool hasOutline, Vec2 at = {});
    void DrawObject(const PaintState& state, Vec2 middle, Ref<SceneObject> object);
    void SetClip(const Area& clip) { m_Clip = clip; }
    const Area& Clip() const { return m_Clip; }

    std::span<const Batch> Batches() const { return m_Batches; }
    std::span<const Vertex> Vertices() const { return m_Vertices; }

private:
    enum Kind : uint8_t { Fill, Ring, Shadow, PictureKind, LetterKind, Hole };
    Vertex* Rectangle(const PaintState& state, Kind kind, const std::shared_ptr<Texture>* page);
    void Shape(const PaintState& state, Kind kind, Vec2 at, Vec2 size, float radius, float skew, float edge,
               Color top, Color bottom, bool hasSheen = false);

    Glyphs& m_Glyphs;
    std::vector<Vertex> m_Vertices;
    std::vector<Batch> m_Batches;
    Area m_Clip;
};

// Defined in in_world.cpp, which connects the interface with the world.
void DrawHosted(const Painter::Batch& batch, Vec2 window); // draws the object that a form shows
void SetText3DLayout();                                    // lets signs in the world use the interface's fonts

// Draws the rectangles and objects of a Painter on the screen.
class Canvas {
public:
    Canvas();
    ~Canvas();
    void Show(const Painter& painter, Glyphs& glyphs, Vec2 window, float seconds,
              const std::function<void(const Painter::Batch&)>& drawObject);

private:
    std::unique_ptr<Program> m_Program;
    std::unique_ptr<Geometry> m_Geometry;
    int m_Rectangles = 0;
};

}
