#pragma once
#include "engine/base/assets.h"
#include "engine/base/scope.h"
#include "engine/draw/texture.h"
#include "engine/world/template.h"

#include <memory>

namespace engine {

class Animator;
class Timeline;

// Draws a small scene of its own, usually one model, into a picture for a form. A page should need two at most.
class ModelView {
public:
    explicit ModelView(int width = 512, int height = 768); // pixels
    ~ModelView();
    ModelView(const ModelView&) = delete;
    static int Layer(); // of all objects in model views; the cameras of the scene ignore it

    SceneObject& Top() { return *m_Top; } // parent of the objects to draw
    void SetCamera(Vec3 place, Vec3 seen, float fov = 30) { m_Eye = place, m_Seen = seen, m_Fov = fov; }
    void SetBackground(const Color& color) { m_Background = color; } // clear at first
    void Show();            // asked anew for each frame; what nobody shows is not drawn, and stands still
    bool IsWatched() const; // in this frame or the last one
    const TextureRef& Picture() const { return m_Picture->Picture(); } // upright, with straight alpha
    Vec2 Size() const { return {float(m_Picture->Width()), float(m_Picture->Height())}; }

private:
    Ref<SceneObject> m_Top;
    std::unique_ptr<RenderTarget> m_Drawn, m_Picture;
    Vec3 m_Eye{0, 1.2f, 5}, m_Seen{0, 0.95f, 0};
    float m_Fov = 30;
    Color m_Background{0, 0, 0, 0};
    int64_t m_ShownIn; // of the clock's frames
    friend class Drawing;
};

// A hero's own model before a clear background, for forms. Its clips run without a display too.
class Figure {
public:
    explicit Figure(const std::string& model); // "Role1001"
    // Pixels of his picture that count as its size. Weapons and hats may reach beyond: so far they are drawn too.
    static constexpr float Width = 512, Height = 768, Beside = 112, Above = 96;

    void Play(Name clip, bool loop = false);
    void Queue(Name clip, bool loop = false); // after the one that plays
    void Clear();                             // holds the pose and forgets what waits
    void SetRealTime(bool isReal);            // so at first
    Animator& Body() const;
    ModelView& On() { return m_View; }
    void Show() { m_View.Show(); }
    const TextureRef& Picture() const { return m_View.Picture(); }

private:
    class Player;
    ModelView m_View;
    Player* m_Player;
};

// A cutscene in a model view, played as a loop: "Assets/GameMain/Prefabs/Film/NAME.object" with its timeline and
// camera. After Stop, Play starts from the beginning.
class Film {
public:
    explicit Film(const std::string& name, int width = 660, int height = 210);
    void Play();
    void Stop();
    bool Playing() const { return m_IsPlaying; }
    void Show() { m_View.Show(); }
    const TextureRef& Picture() const { return m_View.Picture(); }

private:
    class Projector;
    void Run();

    ModelView m_View;
    Scope m_Scope;
    Ref<SceneObject> m_Set;
    Ref<Timeline> m_Timeline;
    bool m_IsPlaying = false;
};

}
