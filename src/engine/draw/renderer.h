#pragma once
#include "engine/draw/draw_list.h"
#include "engine/world/object.h"

namespace engine {

class Animator;

// All that shows something in the world. It is drawn while it is live, on its object's layer.
class Renderer : public Component {
public:
    const MaterialRef& Shared(int slot = 0) const; // may be other renderers' too; none when there is no such slot
    void SetShared(MaterialRef material, int slot = 0);
    Material& Own(int slot = 0); // a copy for this renderer, made on first use
    int Slots() const { return int(m_Slots.size()); }
    void Override(Name property, const Value& value) { m_Overrides.Set(property, value); } // for this renderer only
    bool Seen() const; // by any camera in the last frame

    void OnCreate() override; // a derived class calls it first
    void OnEnable() override;
    void OnDisable() override;
    void OnRenew() override; // back to the shared materials, without overrides

    virtual void Show(DrawList& list) = 0; // for one camera

protected:
    virtual const char* UsualShader() const { return "Picture"; }
    struct Slot {
        MaterialRef Shared, Own;
    };
    const Material& Look(int slot = 0) const;
    const Properties* Overrides() const { return m_Overrides.IsEmpty() ? nullptr : &m_Overrides; }
    const Value& Read(Name property) const; // what counts: the override, the own or the shared material's value
    Color Tint() const;                     // _Color, _MainColor and _FadeAlpha, for what is drawn flat
    void MarkSeen() const;

    std::vector<Slot> m_Slots;
    Properties m_Overrides;

private:
    mutable int64_t m_SeenIn = -2;
    int m_Place = -1; // in Drawing's list
    friend class Drawing;
};

// The meshes of a model, or a single mesh.
class MeshRenderer : public Renderer {
public:
    void SetModel(const std::string& name); // "Scenes/Street_01"
    void SetMesh(MeshRef mesh);
    std::span<const MeshRef> Parts() const;

    void Fields(Archive& a) override;
    void OnCreate() override;
    void Show(DrawList& list) override;

private:
    const char* UsualShader() const override { return m_Shader.c_str(); }
    std::string m_ModelName, m_Shader = "Scenery";
    Asset<ModelData> m_Model;
    MeshRef m_Mesh;
};

// The figure of the animator on this object or above it, in its present pose.
class SkinnedRenderer : public Renderer {
public:
    MeshRef Snapshot() const; // the present pose in the world; none until the model is there
    float Radius() const;     // of the figure, standing

    void Fields(Archive& a) override;
    void OnCreate() override;
    void Show(DrawList& list) override;

private:
    const char* UsualShader() const override { return m_Shader.c_str(); }
    Animator* Find() const;
    std::string m_Shader = "Figure";
    mutable Ref<Animator> m_Animator;
    float m_Outline = 1.6f; // pixels of a screen 1440 high
};

// A picture that faces the camera, or its object's own way.
class Sprite : public Renderer {
public:
    void SetPicture(TextureRef picture) { m_Picture = std::move(picture); }
    const TextureRef& Picture() const { return m_Picture; }
    void SetColor(const Color& color) { m_Color = color; }
    const Color& GetColor() const { return m_Color; }
    float Fill() const { return m_Fill; }
    void SetSize(Vec2 metres) { m_Size = metres; }

    void Fields(Archive& a) override;
    void OnCreate() override;
    void Show(DrawList& list) override;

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

// Joins points in the world, as wide as its ends say.
class Line : public Renderer {
public:
    void SetPoints(std::span<const Vec3> points) { m_Points.assign(points.begin(), points.end()); }
    void SetPoint(int i, Vec3 point);
    std::span<const Vec3> Points() const { return m_Points; }
    void SetWidth(float start, float end) { m_Start = start, m_End = end; }
    void SetColors(const Color& start, const Color& end) { m_StartColor = start, m_EndColor = end; }
    void SetLocal(bool isLocal) { m_IsLocal = isLocal; } // its points lie in its object's space

    void Fields(Archive& a) override;
    void Show(DrawList& list) override;

private:
    const char* UsualShader() const override { return "MyShader/SimpleLine"; }
    void Show(DrawList& list, const Material& look, Color tint);
    std::vector<Vec3> m_Points;
    float m_Start = 0.1f, m_End = 0.1f, m_Hidden = 0; // how much of it is seen through a crowd
    Color m_StartColor, m_EndColor;
    TextureRef m_Texture;
    bool m_IsTiled = false, m_FacesCamera = true, m_IsLocal = false;
};

// Words in the world.
class Text3D : public Renderer {
public:
    void SetText(const std::string& text) { m_Text = text; }
    const std::string& Text() const { return m_Text; }
    void SetColor(const Color& color) { m_Color = color; }
    const Color& GetColor() const { return m_Color; }
    void SetSize(float metres) { m_Size = metres; } // of the letters

    // Who knows letters (the interface) says where they lie: rectangles in units of the size, from the middle.
    struct Letter {
        Vec2 LowerLeft, UpperRight, UvLowerLeft, UvUpperRight;
    };
    struct Letters {
        std::vector<Letter> All;
        TextureRef Picture;
    };
    static void SetWriter(std::function<Letters(const std::string& text)> writer);

    void Fields(Archive& a) override;
    void Show(DrawList& list) override;

private:
    std::string m_Text;
    Color m_Color;
    float m_Size = 0.3f;
    bool m_FacesCamera = false;
};

// The shadow under feet.
class Oval : public Renderer {
public:
    void SetRadius(float metres) { m_Radius = metres; }
    void Fields(Archive& a) override;
    void Show(DrawList& list) override;

private:
    float m_Radius = 0.45f, m_Dark = 0.45f;
};

enum class LightKind { Directional, Point };
constexpr auto EnumNames(LightKind) { return std::array{"Directional", "Point"}; }

// The directional one shines along its object's forward. Point lights are data: scene code hands them to the shaders.
class Light : public Component {
public:
    LightKind Kind() const { return m_Kind; }
    void SetColor(const Color& color) { m_Color = color; }
    const Color& GetColor() const { return m_Color; }
    void SetIntensity(float intensity) { m_Intensity = intensity; }
    float Intensity() const { return m_Intensity; }
    float Range() const { return m_Range; }
    void SetShadow(float strength) { m_Shadow = strength; } // 0…1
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
