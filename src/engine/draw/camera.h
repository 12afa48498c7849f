#pragma once
#include "engine/draw/material.h"
#include "engine/world/object.h"

namespace engine {

struct PointRay {
    Vec3 From, Way; // Way has length 1
};

enum class ClearMode { All, Depth, Nothing }; // All: sky or background, and depth
constexpr auto EnumNames(ClearMode) { return std::array{"All", "Depth", "Nothing"}; }

void LayersField(Archive& a, const char* name, LayerMask& layers); // a list of names; none: as they were

// Looks along its object's forward. Places on the screen are pixels, y up; they are true without a display too.
class Camera : public Component {
public:
    static Camera* Main(); // of the loaded scenes; may be none

    void SetDepth(float depth) { m_Depth = depth; } // the lower is drawn first
    float Depth() const { return m_Depth; }
    ClearMode Clear() const { return m_Clear; }
    void SetBackground(const Color& color) { m_Background = color; }
    const Color& Background() const { return m_Background; }
    void SetLayers(LayerMask layers) { m_Layers = layers; }
    LayerMask Layers() const { return m_Layers & ~m_Hidden; }
    void SetHidden(LayerMask layers) { m_Hidden = layers; }     // for as long as a film wants it so
    void SetFov(float degrees) { m_Fov = degrees, m_Size = 0; } // from the lower to the upper edge
    float Fov() const { return m_Fov; }
    void SetSize(float metres) { m_Size = metres; } // half its height, without perspective
    float Size() const { return m_Size; }
    void SetNear(float metres) { m_Near = metres; }
    float Near() const { return m_Near; }
    void SetFar(float metres) { m_Far = metres; }
    float Far() const { return m_Far; }

    void SetTarget(std::shared_ptr<RenderTarget> target) { m_Target = std::move(target); } // none: the window
    const std::shared_ptr<RenderTarget>& Target() const { return m_Target; }
    void SetReplacement(Name shader) { m_Replacement = shader; } // for all it sees; empty: as they are
    Name Replacement() const { return m_Replacement; }
    void AddEffect(Scope& scope, MaterialRef effect); // over the finished picture, as _MainTex; in this order
    std::span<const MaterialRef> Effects() const { return m_Effects; }
    void SetGlass(bool isOn) { m_HasGlass = isOn; } // four blurred copies of the solid picture: _GrabBlurTexture_0…3
    bool HasGlass() const { return m_HasGlass; }

    Vec3 ToScreen(Vec3 world) const; // z: metres ahead, negative behind
    Vec3 ToWorld(Vec3 screen) const; // z as above; 0 is the camera's own plane
    PointRay RayAt(Vec2 screen) const;
    bool Sees(Vec3 centre, float radius) const;
    Vec2 PictureSize() const;
    Vec2 Slope(float depth) const; // metres from the middle to the right and upper edge, so far ahead

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    float m_Depth = 0, m_Fov = 60, m_Size = 0, m_Near = 0.3f, m_Far = 200;
    ClearMode m_Clear = ClearMode::All;
    Color m_Background{0.624f, 0.706f, 0.78f, 1};
    LayerMask m_Layers = AllLayers, m_Hidden = 0;
    std::shared_ptr<RenderTarget> m_Target;
    Name m_Replacement;
    std::vector<MaterialRef> m_Effects;
    bool m_HasGlass = false;
};

}
