#pragma once
#include "engine/base/scope.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/renderer.h"

#include <memory>

namespace engine {

class Light;
class Renderer;
class ModelView;

// Environment of all scenes. Changes apply at once and are kept when the scene changes.
struct Environment {
    Color Ambient{0.498f, 0.561f, 0.659f, 1}; // colour of the light that comes from all directions
    Color Fog{0.48f, 0.55f, 0.63f, 1};
    Color Overhead{0.62f, 0.71f, 0.78f, 1}; // colour of the sky overhead, as reflected in puddles
    float FogFrom = 26, FogDepth = 30;      // metres from the camera where fog begins; metres from there to full fog
    MaterialRef Sky;                        // null: the camera's background, paler towards the horizon
};

// Draws the frames of the world. Without a display it does everything except the pixels.
class Drawing {
public:
    Drawing();
    ~Drawing();

    void Draw(bool isSeen = true); // moves the camera; then draws everything, but only if `isSeen`
    // Calls `fill` before each frame, also during pauses. Use it for DrawCrowd.
    void BeforeFrame(Scope& scope, std::function<void()> fill,
                     const SourceLocation& caller = SourceLocation::current())
    {
        m_BeforeFrame.Add(scope, std::move(fill), caller);
    }
    Environment& GetEnvironment() { return m_Environment; }
    Light* MainLight() const; // the directional light tagged "MainLight", or else the first one; null: no light
    // samples per pixel for smooth edges; default: 4; fastest: 0
    void SetSampleCount(int samples) { m_Samples = samples; }

    // Sets the resolution of the world as a fraction of the window's. The interface always uses the full resolution.
    void SetResolutionScale(float share) { m_ResolutionScale = share; }

    // Prepares one thing that drawing needs later, such as a shader program. Call it once per frame while the start
    // page is visible, so that the game does not freeze at the first shot. False: everything is prepared.
    bool PrepareNext();

    // Draws one object and its children over the current render target. `toScreen` maps metres to clip space. Used
    // for forms and model views.
    void DrawAlone(const SceneObject& object, const ScreenMatrix& toScreen, Vec3 eye);

    // Called by the drawn objects to register themselves.
    void Add(Renderer& renderer) { m_Renderers.Add(renderer); }
    void Remove(Renderer& renderer) { m_Renderers.Remove(renderer); }
    void Add(Camera& camera) { m_Cameras.push_back(&camera); }
    void Remove(Camera& camera) { std::erase(m_Cameras, &camera); }
    void Add(Light& light) { m_Lights.push_back(&light); }
    void Remove(Light& light) { std::erase(m_Lights, &light); }
    void Queue(const MeshRef& mesh, const MaterialRef& material, std::span<const CrowdInstance> instances, int layer);
    void Add(ModelView& view) { m_ModelViews.push_back(&view); }
    void Remove(ModelView& view) { std::erase(m_ModelViews, &view); }
    std::span<Camera* const> Cameras() const { return m_Cameras; }

private:
    struct Inner;
    void Gather(DrawList& list, LayerMask layers);
    void DrawShadowMap(const Camera& camera);
    void DrawCamera(Camera& camera, RenderTarget& picture);
    void DrawSky(const Camera& camera, float up);
    void DrawBlurredCopies(RenderTarget& picture);
    void PostProcess(RenderTarget& picture);
    void DrawModelView(ModelView& view);

    UnownedList<Renderer, &Renderer::m_ListIndex> m_Renderers;
    std::vector<Camera*> m_Cameras;
    std::vector<Light*> m_Lights;
    std::vector<ModelView*> m_ModelViews;
    Callbacks m_BeforeFrame;
    Environment m_Environment;
    std::unique_ptr<Inner> m_Inner;
    float m_ResolutionScale = 1;
    int m_Samples = 4;
};

// Draws for one frame only. Call it from a handler added by Drawing::BeforeFrame.
void DrawCrowd(const MeshRef& mesh, const MaterialRef& material, std::span<const CrowdInstance> instances,
               int layer = 0);

}
