#pragma once
#include "engine/world/object.h"

#include <unordered_map>

namespace engine {

struct Template;

// All objects of all loaded scenes, and the hooks of their components.
class World {
public:
    World();
    ~World();

    // Searches see active objects only, in scene order.
    SceneObject* Find(std::string_view nameOrPath) const;
    SceneObject* FindTagged(Name tag) const;
    std::vector<SceneObject*> AllTagged(Name tag) const;
    template <class T>
    T* First() const;
    template <class T>
    std::vector<T*> All() const;

    SceneObject& Make(const std::string& name, SceneObject* parent = nullptr); // an empty one
    // A copy. With `first`, which comes before the template's own components, it begins switched off.
    SceneObject& Make(const Template& from, SceneObject* parent = nullptr, std::unique_ptr<Component> first = {});
    void MakeScene(const Template& from); // what lies in it, without a parent
    double Time() const;            // game seconds since the last scene was loaded
    void Keep(SceneObject& object); // stays when its scene goes

    // While a scene or template is being put together no hook runs; Complete calls OnCreate and OnEnable of all.
    SceneObject& Begin(const std::string& name, SceneObject* parent = nullptr);
    void Complete(SceneObject& whole);

    int BeginScene(const std::string& name); // what is made without a parent belongs to it from now on
    void EndScene(int scene);
    std::span<SceneObject* const> Roots() const { return m_Roots; }

    // For the run's loop alone.
    void Frame(float realSeconds); // OnFrame
    void Physics(float elapsed);   // OnPhysics; then agents, bodies and contacts move on
    void Step(float elapsed);      // OnStart of the new ones, OnStep
    void Late(float elapsed);
    void EndFrame(); // frees what was destroyed

private:
    struct Scene {
        int Id;
        std::string Name;
    };
    template <class F>
    void Each(const char* hook, F call);
    void Add(Component& component);
    void Remove(Component& component);

    std::vector<SceneObject*> m_Roots, m_Destroyed;
    std::vector<Component*> m_Live; // those that were removed while it is walked leave a gap
    std::vector<Scene> m_Scenes;
    int m_LastScene = 0, m_Walking = 0;
    bool m_HasGaps = false;
    double m_SceneBegan = 0;
    friend class SceneObject;
    friend class Component;
};

template <class T>
T* World::First() const
{
    for (Component* component : m_Live) {
        if (T* found = component ? dynamic_cast<T*>(component) : nullptr) return found;
    }
    return nullptr;
}

template <class T>
std::vector<T*> World::All() const
{
    std::vector<T*> found;
    for (Component* component : m_Live) {
        if (T* one = component ? dynamic_cast<T*>(component) : nullptr) found.push_back(one);
    }
    return found;
}

}
