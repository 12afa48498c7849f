#pragma once
#include "engine/base/assets.h"
#include "engine/base/scope.h"
#include "engine/draw/texture.h"
#include "engine/world/template.h"

#include <memory>

namespace engine {

class Animator;
class Timeline;

// Draws a small separate scene, usually one model, into a picture for a form. A page should use at most two.
class ModelView {
public:
    explicit ModelView(int width = 512, int height = 768); // size of the picture in pixels
    ~ModelView();
    ModelView(const ModelView&) = delete;
    static int Layer(); // layer of all objects in model views; normal cameras ignore it

    SceneObject& Root() { return *m_Root; } // parent of the objects to draw
    void SetCamera(Vec3 position, Vec3 lookAt, float fov = 30)
    {
        m_Eye = position;
        m_LookAt = lookAt;
        m_Fov = fov;
    }
    void SetBackground(const Color& color) { m_Background = color; } // the default background is transparent
    // Must be called in each frame in which the picture is visible. Otherwise the scene is not drawn and its
    // animations stop.
    void RequestDrawing();
    bool IsVisible() const; // true: the picture was requested in this frame or the previous one
    const TextureRef& Picture() const { return m_Picture->Picture(); } // upright; colours are not multiplied by alpha
    Vec2 Size() const { return {float(m_Picture->Width()), float(m_Picture->Height())}; }

private:
    Ref<SceneObject> m_Root;
    std::unique_ptr<RenderTarget> m_Picture;
    Vec3 m_Eye{0, 1.2f, 5}, m_LookAt{0, 0.95f, 0};
    float m_Fov = 30;
    Color m_Background{0, 0, 0, 0};
    int64_t m_RequestedFrame; // number of the frame in which the picture was last requested
    friend class Drawing;
};

// An animated hero on a transparent background, for forms. It also moves without a display and during pauses.
class Figure {
public:
    explicit Figure(const std::string& model); // name of the model, for example "Role1001"
    // Size of the figure's picture in pixels, then the margins for weapons (on both sides) and hats (at the top).
    static constexpr float Width = 512, Height = 768, SideMargin = 112, TopMargin = 96;

    void Play(Name clip, bool loop = false);
    void Queue(Name clip, bool loop = false); // plays `clip` after the current one
    void Clear();                             // stops at the current pose and empties the queue
    Animator& GetAnimator() const;
    void RequestDrawing() { m_View.RequestDrawing(); }
    const TextureRef& Picture() const { return m_View.Picture(); }

private:
    class Player;
    ModelView m_View;
    Player* m_Player;
};

// A cutscene in a model view, played in a loop. Its scene, with timeline and camera, is
// "Assets/GameMain/Prefabs/Film/NAME.object".
class Cutscene {
public:
    explicit Cutscene(const std::string& name, int width = 660, int height = 210);
    void Play();
    void RequestDrawing() { m_View.RequestDrawing(); }
    const TextureRef& Picture() const { return m_View.Picture(); }

private:
    class CutscenePauser;
    void Run();

    ModelView m_View;
    Scope m_Scope;
    Ref<SceneObject> m_Set;
    Ref<Timeline> m_Timeline;
    bool m_IsPlaying = false;
};

}
