#pragma once
#include "engine/draw/material.h"
#include "engine/world/object.h"

namespace engine {

struct PointRay {
    Vec3 Origin, Direction;
};

// What a camera clears before it draws. All: colour (sky or background) and depth.
enum class ClearMode { All, Depth, Nothing };
constexpr auto EnumNames(ClearMode) { return std::array{"All", "Depth", "Nothing"}; }

// Reads or writes a layer mask as a list of layer names. An empty list leaves `layers` unchanged.
void LayersField(Archive& a, const char* name, LayerMask& layers);

// A camera that looks along its object's forward axis. Screen positions are in pixels, y up; they are also correct
// without a display.
class Camera : public Component {
public:
    static Camera* Main(); // the main camera of the loaded scenes; null: no camera

    void SetDepth(float depth) { m_Depth = depth; } // drawing order: the lowest is drawn first
    float Depth() const { return m_Depth; }
    ClearMode GetClearMode() const { return m_Clear; }
    void SetBackground(const Color& color) { m_Background = color; }
    const Color& Background() const { return m_Background; }
    void SetLayers(LayerMask layers) { m_Layers = layers; }
    LayerMask Layers() const { return m_Layers & ~m_HiddenLayers; }
    // never draws these layers, whatever SetLayers says
    void SetHiddenLayers(LayerMask layers) { m_HiddenLayers = layers; }
    void SetFov(float degrees) // vertical field of view; switches to perspective
    {
        m_Fov = degrees;
        m_OrthographicSize = 0;
    }
    float Fov() const { return m_OtherFov > 0 ? m_OtherFov : m_Fov; }
    void ReplaceFov(float degrees) { m_OtherFov = degrees; } // shows another field of view; 0: that of SetFov again
    // half the visible height; switches to a view without perspective
    void SetOrthographicSize(float metres) { m_OrthographicSize = metres; }
    float OrthographicSize() const { return m_OrthographicSize; }
    void SetNear(float metres) { m_Near = metres; }
    float Near() const { return m_Near; }
    void SetFar(float metres) { m_Far = metres; }
    float Far() const { return m_Far; }

    void SetTarget(std::shared_ptr<RenderTarget> target) { m_Target = std::move(target); } // null: the window
    const std::shared_ptr<RenderTarget>& Target() const { return m_Target; }
    // Draws all objects with this shader; empty: with their own shaders.
    void SetReplacement(Name shader) { m_Replacement = shader; }
    Name Replacement() const { return m_Replacement; }
    // Adds an image effect for the finished picture, which the effect reads as _MainTex. Effects run in the order in
    // which they were added.
    void AddEffect(Scope& scope, MaterialRef effect);
    std::span<const MaterialRef> Effects() const { return m_Effects; }
    // Provides four blurred copies of the solid objects' picture to shaders: _GrabBlurTexture_0…3.
    void SetBlurredCopies(bool isOn) { m_HasBlurredCopies = isOn; }
    bool HasBlurredCopies() const { return m_HasBlurredCopies; }

    Vec3 ToScreen(Vec3 world) const; // z: distance ahead of the camera in metres; negative: behind it
    Vec3 ToWorld(Vec3 screen) const; // z: distance ahead of the camera in metres; 0: the camera's own position
    PointRay RayAt(Vec2 screen) const;
    bool Sees(Vec3 centre, float radius) const;
    Vec2 PictureSize() const;
    // Returns the metres from the middle of the picture to its right and upper edge, at a distance of `depth`.
    Vec2 HalfSizeAt(float depth) const;

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    float m_Depth = 0, m_Fov = 60, m_OtherFov = 0, m_OrthographicSize = 0, m_Near = 0.3f, m_Far = 200;
    ClearMode m_Clear = ClearMode::All;
    Color m_Background{0.624f, 0.706f, 0.78f, 1};
    LayerMask m_Layers = AllLayers, m_HiddenLayers = 0;
    std::shared_ptr<RenderTarget> m_Target;
    Name m_Replacement;
    std::vector<MaterialRef> m_Effects;
    bool m_HasBlurredCopies = false;
};

}
