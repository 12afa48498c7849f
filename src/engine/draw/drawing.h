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

// What lies around everything: changed at once, kept from scene to scene.
struct Surroundings {
    Color Ambient{0.498f, 0.561f, 0.659f, 1}; // one flat colour from all sides
    Color Fog{0.48f, 0.55f, 0.63f, 1};
    Color Overhead{0.62f, 0.71f, 0.78f, 1}; // the sky that puddles show
    float FogFrom = 26, FogDepth = 30;      // metres from the camera; metres until it is thick
    MaterialRef Sky;                        // none: the camera's background, paler towards the horizon
};

// Draws the frame. Without a display all but the pixels is done.
class Drawing {
public:
    Drawing();
    ~Drawing();

    void Draw(bool isSeen = true); // moves the camera rig, then draws all cameras
    // Each frame, paused or not: for DrawCrowd and DrawMesh.
    void Before(Scope& scope, std::function<void()> fill, const Place& place = Place::current())
    {
        m_Before.Add(scope, std::move(fill), place);
    }
    Surroundings& Around() { return m_Around; }
    Light* MainLight() const; // the directional one, tagged "MainLight" if there are several; may be none
    void SetSmooth(int samples) { m_Samples = samples; } // edges; 4 is usual, 0 is fastest

    void SetSharpness(float share) { m_Sharpness = share; } // of the window's width and height; the interface has all

    // An object with all below it, alone: into the target that is drawn into now, over what is there. `toScreen`
    // takes metres to clip space. For forms and model views.
    void DrawAlone(const SceneObject& object, const ScreenMatrix& toScreen, Vec3 eye);

    // For what is drawn.
    void Add(Renderer& renderer) { m_Renderers.Add(renderer); }
    void Remove(Renderer& renderer) { m_Renderers.Remove(renderer); }
    void Add(Camera& camera) { m_Cameras.push_back(&camera); }
    void Remove(Camera& camera) { std::erase(m_Cameras, &camera); }
    void Add(Light& light) { m_Lights.push_back(&light); }
    void Remove(Light& light) { std::erase(m_Lights, &light); }
    void Queue(const MeshRef& mesh, const Matrix& place, const MaterialRef& material, int layer);
    void Queue(const MeshRef& mesh, const MaterialRef& material, std::span<const CrowdInstance> instances, int layer);
    void Add(ModelView& view) { m_ModelViews.push_back(&view); }
    void Remove(ModelView& view) { std::erase(m_ModelViews, &view); }
    std::span<Camera* const> Cameras() const { return m_Cameras; }

private:
    struct Inner;
    void Gather(DrawList& list, LayerMask layers);
    void DrawSilhouettes(const Camera& camera);
    void DrawCamera(Camera& camera, RenderTarget& picture);
    void DrawSky(const Camera& camera, float up);
    void DrawGlass(RenderTarget& picture);
    void Finish(RenderTarget& picture);
    void DrawModelView(ModelView& view);

    GuestList<Renderer, &Renderer::m_Place> m_Renderers;
    std::vector<Camera*> m_Cameras;
    std::vector<Light*> m_Lights;
    std::vector<ModelView*> m_ModelViews;
    Hearers m_Before;
    Surroundings m_Around;
    std::unique_ptr<Inner> m_Inner;
    float m_Sharpness = 1;
    int m_Samples = 4;
};

// For one frame; asked for in `Before`.
void DrawMesh(const MeshRef& mesh, const Matrix& place, const MaterialRef& material, int layer = 0);
void DrawCrowd(const MeshRef& mesh, const MaterialRef& material, std::span<const CrowdInstance> instances,
               int layer = 0);

}
