#include "engine/draw/camera.h"
#include "engine/draw/context.h"
#include "engine/draw/drawing.h"
#include "engine/draw/renderer.h"
#include "engine/gui/gui.h"
#include "engine/gui/painter.h"
#include "engine/gui/text_block.h"

// Connects interface and world: scene objects shown in forms, and the interface's fonts on signs in the world.
namespace engine {

using namespace gui;

namespace {
constexpr float PerMetre = 100; // interface units per metre of the object
constexpr float Deep = 20;      // metres in front of and behind the object's middle that are visible

Text3D::Letters WriteInWorld(const std::string& text)
{
    auto& gui = The<Gui>();
    constexpr float size = 48; // letter size in pixels, sharp enough for text in the 3D scene
    TextBlock block;
    TextStyle style;
    style.IsTitle = true;
    style.Size = size;
    block.SetStyle(style, false, Align::Center);
    block.SetText(text);
    const float width = block.NaturalWidth(gui.Theme(), gui.Glyphs());
    const float height = block.HeightIn(width, gui.Theme(), gui.Glyphs());
    block.Arrange({width, height}, false, gui.Theme(), gui.Glyphs());

    Text3D::Letters letters;
    const float side = float(gui.Glyphs().TextureWidth());
    for (const TextBlock::Letter& letter : block.Letters()) {
        if (letter.Code <= ' ') continue;
        const auto& drawn = gui.Glyphs().Draw(letter.Style, letter.Code, letter.Size);
        const float left = letter.X + drawn.Left - width / 2, top = height / 2 - letter.Y + drawn.Up;
        const float x = float(drawn.X), y = float(drawn.Y), right = x + drawn.Width, bottom = y + drawn.Height;
        letters.All.push_back({Vec2{left, top - drawn.Height} / size, Vec2{left + drawn.Width, top} / size,
                               Vec2{x, bottom} / side, Vec2{right, y} / side});
    }
    letters.Picture = gui.Glyphs().Picture();
    return letters;
}
}

std::optional<Vec2> Gui::FromWorld(Vec3 position) const
{
    const Camera* camera = Camera::Main();
    const Vec3 seen = camera ? camera->ToScreen(position) : Vec3();
    return seen.Z > 0 ? std::optional(FromPixels({seen.X, seen.Y})) : std::nullopt;
}

void gui::SetText3DLayout() { Text3D::SetLayoutFunction(WriteInWorld); }

void gui::DrawHosted(const Painter::Batch& batch, Vec2 window)
{
    const SceneObject* object = batch.Object.Get();
    if (!object || !object->IsActive()) return;
    static const Name tint{"_Color"};
    for (Renderer* renderer : object->FindAllInChildren<Renderer>()) { // fade the object together with its widget
        const MaterialRef& material = renderer->SharedMaterial();
        const Value* written = material ? material->OwnValues().Find(tint) : nullptr;
        Color color = written ? written->Color() : Color{};
        color.A *= batch.ObjectAlpha;
        renderer->Override(tint, color);
    }
    Clear(nullptr, true); // clears the depth buffer, so that only the form's own objects hide each other
    // Maps metres around the object's position (y up) to clip space.
    const Transform2D& at = batch.ObjectTransform;
    const Vec3 middle = object->Position();
    const auto row = [&](Vec2 across, float half, float place, float sign) {
        const Vec2 scale = across * (PerMetre * sign / half);
        return Vec4{scale.X, -scale.Y, 0, place - scale.X * middle.X + scale.Y * middle.Y};
    };
    const Vec2 half = window * 0.5f;
    ScreenMatrix toScreen;
    toScreen.Rows[0] = row({at.X.X, at.Y.X}, half.X, at.Position.X / half.X - 1, 1);
    toScreen.Rows[1] = row({at.X.Y, at.Y.Y}, half.Y, 1 - at.Position.Y / half.Y, -1);
    toScreen.Rows[2] = {0, 0, 1 / Deep, -middle.Z / Deep};
    toScreen.Rows[3] = {0, 0, 0, 1};
    The<Drawing>().DrawAlone(*object, toScreen, middle - Forward * Deep);
}

}
