#pragma once
#include "engine/draw/draw_list.h"
#include "engine/world/object.h"

namespace engine {

class Animator;

// Base of all components that draw something in the world. They draw while they are active, on their object's layer.
class Renderer : public Component {
public:
    // Returns a material that other renderers may share. Null if the slot does not exist.
    const MaterialRef& SharedMaterial(int slot = 0) const;
    void SetSharedMaterial(MaterialRef material, int slot = 0);
    Material& OwnMaterial(int slot = 0); // returns a copy for this renderer only, created on first use
    int SlotCount() const { return int(m_Slots.size()); }
    // Changes a value of the material for this renderer only.
    void Override(Name property, const Value& value) { m_Overrides.Set(property, value); }
    bool WasVisible() const; // true: visible to a camera in the last frame

    void OnCreate() override; // overrides must call this function first
    void OnEnable() override;
    void OnDisable() override;
    void OnReset() override; // removes this renderer's own materials and the values set by Override

    virtual void AddToDrawList(DrawList& list) = 0; // adds the visible parts to the list of one camera

protected:
    virtual const char* DefaultShader() const { return "Picture"; }
    struct Slot {
        MaterialRef Shared, Own;
    };
    const Material& ActiveMaterial(int slot = 0) const;
    const Properties* Overrides() const { return m_Overrides.IsEmpty() ? nullptr : &m_Overrides; }
    // Returns the value of the override, else of the own material, else of the shared one.
    const Value& ActiveValue(Name property) const;
    Color Tint() const; // product of _Color, _MainColor and _FadeAlpha, for flat shapes
    void MarkVisible() const;

    std::vector<Slot> m_Slots;
    Properties m_Overrides;

private:
    mutable int64_t m_VisibleFrame = -2;
    int m_ListIndex = -1; // index of this renderer in Drawing's list
    friend class Drawing;
};

// Draws all meshes of a model, or a single mesh.
class MeshRenderer : public Renderer {
public:
    void SetModel(const std::string& name); // name of the model, for example "Scenes/Street_01"
    void SetMesh(MeshRef mesh);
    std::span<const MeshRef> Parts() const;

    void Fields(Archive& a) override;
    void OnCreate() override;
    void AddToDrawList(DrawList& list) override;

private:
    const char* DefaultShader() const override { return m_Shader.c_str(); }
    std::string m_ModelName, m_Shader = "Scenery";
    Asset<ModelData> m_Model;
    MeshRef m_Mesh;
};

// Draws the model of an animator in its current pose. Uses the animator on this object or, if it has none, on the
// nearest parent that has one.
class SkinnedRenderer : public Renderer {
public:
    MeshRef Snapshot() const; // copy of the current pose in world space; null until the model is loaded
    float Radius() const;     // radius of the model in its rest pose

    void Fields(Archive& a) override;
    void OnCreate() override;
    void AddToDrawList(DrawList& list) override;

private:
    const char* DefaultShader() const override { return m_Shader.c_str(); }
    Animator* FindAnimator() const;
    std::string m_Shader = "Figure";
    mutable Ref<Animator> m_Animator;
    float m_Outline = 1.6f; // width of the outline in pixels, on a screen 1440 pixels high
};

// A picture in the world that faces the camera or its object's direction.
class Sprite : public Renderer {
public:
    void SetColor(const Color& color) { m_Color = color; }
    const Color& GetColor() const { return m_Color; }

    void Fields(Archive& a) override;
    void OnCreate() override;
    void AddToDrawList(DrawList& list) override;

private:
    TextureRef m_Picture;
    std::string m_PictureName;
    Asset<Texture> m_Asset;
    Color m_Color;
    Vec2 m_Size{1, 1};
    float m_Fill = 1;
    int m_Order = 0;
    bool m_IsRound = false, m_FacesCamera = true;
};

// A line through several points in the world. Its width changes evenly from start to end.
class Line : public Renderer {
public:
    void SetPoints(std::span<const Vec3> points) { m_Points.assign(points.begin(), points.end()); }
    void SetPoint(int i, Vec3 point);
    std::span<const Vec3> Points() const { return m_Points; }
    void SetWidth(float start, float end)
    {
        m_Start = start;
        m_End = end;
    }
    void SetColors(const Color& start, const Color& end)
    {
        m_StartColor = start;
        m_EndColor = end;
    }
    void SetLocal(bool isLocal) { m_IsLocal = isLocal; } // true: the points are relative to the object

    void Fields(Archive& a) override;
    void AddToDrawList(DrawList& list) override;

private:
    const char* DefaultShader() const override { return "MyShader/SimpleLine"; }
    void AddToDrawList(DrawList& list, const Material& material, Color tint);
    std::vector<Vec3> m_Points;
    float m_Start = 0.1f, m_End = 0.1f, m_Hidden = 0; // m_Hidden: opacity where a crowd covers the line, 0–1
    Color m_StartColor, m_EndColor;
    TextureRef m_Texture;
    bool m_IsTiled = false, m_FacesCamera = true, m_IsLocal = false;
};

// A text in the world.
class Text3D : public Renderer {
public:
    void SetText(const std::string& text) { m_Text = text; }
    const std::string& Text() const { return m_Text; }
    void SetColor(const Color& color) { m_Color = color; }
    const Color& GetColor() const { return m_Color; }

    // The user interface has the fonts, so it provides the function that positions the letters of a text. A letter is
    // a rectangle; its position is measured from the middle of the text, and 1 unit is the letter size.
    struct Letter {
        Vec2 LowerLeft, UpperRight, UvLowerLeft, UvUpperRight;
    };
    struct Letters {
        std::vector<Letter> All;
        TextureRef Picture;
    };
    static void SetLayoutFunction(std::function<Letters(const std::string& text)> writer);

    void Fields(Archive& a) override;
    void AddToDrawList(DrawList& list) override;

private:
    std::string m_Text;
    Color m_Color;
    float m_Size = 0.3f;
    bool m_FacesCamera = false;
};

// The round shadow under a character's feet.
class Oval : public Renderer {
public:
    void SetRadius(float metres) { m_Radius = metres; }
    void Fields(Archive& a) override;
    void AddToDrawList(DrawList& list) override;

private:
    float m_Radius = 0.45f, m_Dark = 0.45f;
};

enum class LightKind { Directional, Point };
constexpr auto EnumNames(LightKind) { return std::array{"Directional", "Point"}; }

// A directional light shines along its object's forward axis. Point lights only store data: scene code passes them to
// the shaders.
class Light : public Component {
public:
    LightKind Kind() const { return m_Kind; }
    void SetColor(const Color& color) { m_Color = color; }
    const Color& GetColor() const { return m_Color; }
    void SetIntensity(float intensity) { m_Intensity = intensity; }
    float Intensity() const { return m_Intensity; }
    float Range() const { return m_Range; }
    void SetShadow(float strength) { m_Shadow = strength; } // 0: no shadow; 1: darkest shadow
    float Shadow() const { return m_Shadow; }

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    LightKind m_Kind = LightKind::Directional;
    Color m_Color;
    float m_Intensity = 1, m_Range = 8, m_Shadow = 1;
};

}
