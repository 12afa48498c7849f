#pragma once
#include "engine/base/living.h"
#include "engine/base/math.h"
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

// Shapes, pictures and letters as corners of one format for one shader. The painter only writes lists: it works, and
// is measured, without a display.
namespace engine::gui {

class Glyphs;
class TextBlock;

// A flat place, turn and scale: a point is (x, y, 1) times these columns.
struct Flat {
    Vec2 X{1, 0}, Y{0, 1}, Place;
    Vec2 Point(Vec2 p) const { return X * p.X + Y * p.Y + Place; }
    Flat operator*(const Flat& inner) const
    {
        return {X * inner.X.X + Y * inner.X.Y, X * inner.Y.X + Y * inner.Y.Y, Point(inner.Place)};
    }
    Flat Moved(Vec2 by) const { return {X, Y, Point(by)}; }
    Flat Inverse() const;
    float Size() const { return Length(X); }
};

struct Area { // left, top, right, bottom in pixels, y down
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
    bool operator==(const Area&) const = default;
    bool Meets(const Area& other) const
    {
        return Left < other.Right && other.Left < Right && Top < other.Bottom && other.Top < Bottom;
    }
    Area Within(const Area& other) const;
};
Area AreaOf(const Flat& matrix, Vec2 size);

// What a widget hands down to all in it.
struct Frame {
    Flat Matrix; // units to pixels, y down
    float Alpha = 1;
    bool IsGrey = false;
    const Color* Ink = nullptr; // of texts on the nearest filled shape
    WipeKind Wipe = WipeKind::None;
    float Wiped = 0;
    Flat InWiped; // pixels to 0…1 of the wiped widget
    Area Seen;
};

struct Corner {
    float X, Y;
    float U, V; // of a picture; of a shape the pixels from its middle
    uint32_t Color;
    float HalfWidth, HalfHeight, Radius, Edge;
    uint8_t Kind, IsGrey, Wipe, HasSheen;
    uint16_t AcrossWiped, DownWiped, Wiped, Free;
};

struct PictureRef { // a part of a texture
    std::shared_ptr<Texture> Page;
    float Left = 0, Top = 0, Right = 1, Bottom = 1;
    Vec2 Units;              // its size as drawn
    bool IsStraight = false; // its colours are not yet multiplied by their alpha
    bool IsStandIn = false;  // for what is not drawn yet
};

class Painter {
public:
    struct Batch {
        int First = 0, Count = 0; // in rectangles
        std::shared_ptr<Texture> Page;
        Area Clip;
        Ref<SceneObject> Object; // drawn instead
        Flat ObjectPlace;
        float ObjectAlpha = 1;
    };

    explicit Painter(Glyphs& glyphs) : m_Glyphs(glyphs) {}
    void Begin(Area window);
    void DrawSkin(const Frame& frame, Vec2 size, const Skin& skin, const Color& tint, float pressed, bool hasSheen);
    void DrawShape(const Frame& frame, Vec2 at, Vec2 size, float radius, float skew, Color top, Color bottom,
                   bool hasSheen = false);
    void DrawPicture(const Frame& frame, Vec2 at, Vec2 size, const PictureRef& picture, const Color& tint,
                     bool hasSheen = false, float radius = 0);
    void DrawHole(const Frame& frame, Vec2 size, const Skin& skin, Vec2 middle, Vec2 radii); // all but an ellipse
    void DrawText(const Frame& frame, const TextBlock& text, const Color& color, bool hasOutline, Vec2 at = {});
    void DrawObject(const Frame& frame, Vec2 middle, Ref<SceneObject> object);
    void SetClip(const Area& clip) { m_Clip = clip; }
    const Area& Clip() const { return m_Clip; }

    std::span<const Batch> Batches() const { return m_Batches; }
    std::span<const Corner> Corners() const { return m_Corners; }

private:
    enum Kind : uint8_t { Fill, Ring, Shadow, PictureKind, LetterKind, Hole };
    Corner* Rectangle(const Frame& frame, Kind kind, const std::shared_ptr<Texture>* page);
    void Shape(const Frame& frame, Kind kind, Vec2 at, Vec2 size, float radius, float skew, float edge, Color top,
               Color bottom, bool hasSheen = false);

    Glyphs& m_Glyphs;
    std::vector<Corner> m_Corners;
    std::vector<Batch> m_Batches;
    Area m_Clip;
};

// Where interface and world meet.
void DrawHosted(const Painter::Batch& batch, Vec2 window); // the object that a form shows
void WriteSigns();                                         // signs in the world take the interface's letters

// Brings a painter's lists onto the screen.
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
