#pragma once
#include "engine/base/lists.h"
#include "engine/world/object.h"

#include <memory>
#include <typeinfo>
#include <unordered_map>

namespace engine {

struct Template;
struct NavMesh;

// Owns all objects of all loaded scenes, and calls the functions of their components.
class World {
public:
    World();
    ~World();

    // Find, FindTagged, AllTagged, First and All ignore inactive objects and search in the order of creation. They
    // are fast enough for every step.
    SceneObject* Find(std::string_view nameOrPath) const; // "A/B" is a path that starts at an object without a parent
    SceneObject* FindTagged(Name tag) const;
    std::vector<SceneObject*> AllTagged(Name tag) const;
    template <class T>
    T* First() const
    {
        const auto& all = ListOf<T>();
        return all.empty() ? nullptr : dynamic_cast<T*>(all.front());
    }
    template <class T>
    PooledVector<T*> All() const
    {
        PooledVector<T*> found;
        for (Component* component : ListOf<T>()) found.push_back(dynamic_cast<T*>(component));
        return found;
    }

    SceneObject& Make(const std::string& name, SceneObject* parent = nullptr); // creates an empty object
    // Creates a copy of a template. If `first` is given, the copy gets this component before the template's own ones,
    // and is inactive until the caller activates it.
    SceneObject& Make(const Template& from, SceneObject* parent = nullptr,
                      std::unique_ptr<Component> first = nullptr);
    void KeepAfterUnload(SceneObject& object); // keeps the object when its scene is unloaded

    // BeginObject creates an object of a scene or template without calling its components. CompleteObject then calls
    // OnCreate and OnEnable of all of them.
    SceneObject& BeginObject(const std::string& name, SceneObject* parent = nullptr);
    void CompleteObject(SceneObject& whole) { CompleteObject(std::vector{&whole}); }

    int BeginScene(const std::string& name); // from now on, objects created without a parent belong to this scene
    // Adds the template's objects and its walkable mesh to the scene of the last BeginScene.
    void MakeScene(const Template& from);
    void EndScene(int scene);
    std::span<SceneObject* const> Roots() const { return m_Roots; }

    // Called by the main loop only.
    void Frame(float realSeconds); // calls OnFrame of all components
    // Calls OnStart of new components and OnPhysics of all components. Then moves agents and bodies and reports
    // contacts.
    void StepPhysics(float elapsed);
    void Step(float elapsed); // calls OnStep of all components
    void LateStep(float elapsed);
    void EndFrame(); // frees the memory of destroyed objects

private:
    struct Scene {
        int Id;
        std::string Name;
        std::shared_ptr<const engine::NavMesh> NavMesh;
    };
    struct TypeList { // the live components of a type that was searched for
        bool (*Matches)(Component&);
        std::vector<Component*> Live;
    };
    struct Kind { // for one component class: the lists that contain its components
        size_t Known = 0;
        std::vector<TypeList*> Lists;
    };

    template <class T>
    const std::vector<Component*>& ListOf() const
    {
        const auto found = m_ListsByType.find(&typeid(T));
        if (found != m_ListsByType.end()) return found->second->Live;
        return NewList(&typeid(T), [](Component& component) { return dynamic_cast<T*>(&component) != nullptr; });
    }
    const std::vector<Component*>& NewList(const std::type_info* type, bool (*is)(Component&)) const;
    Kind& KindOf(Component& component);
    static void Insert(std::vector<Component*>& all, Component* component);

    template <class F>
    void Each(const char* hook, F call);
    void Start();
    void Add(Component& component);
    void Remove(Component& component);
    void AddToSearch(SceneObject& object); // adds the object to the search lists by name and tag
    void RemoveFromSearch(SceneObject& object);
    void Rename(SceneObject& object, std::string_view name);
    void CompleteObject(const std::vector<SceneObject*>& wholes);

    PooledVector<SceneObject*> m_Roots, m_Destroyed;
    UnownedList<Component, &Component::m_LiveIndex> m_Live;
    UnownedList<Component, &Component::m_NewIndex> m_New; // live components whose OnStart was not called yet
    struct TextHash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    PooledMap<std::string, PooledVector<SceneObject*>, TextHash, std::equal_to<>> m_ByName;
    std::unordered_map<Name, std::vector<SceneObject*>> m_ByTag;
    mutable std::vector<std::unique_ptr<TypeList>> m_Lists;
    // The key is an address, because std::type_index would hash the class name each time a component is enabled.
    mutable std::unordered_map<const std::type_info*, TypeList*> m_ListsByType;
    std::unordered_map<const std::type_info*, Kind> m_Kinds;
    std::vector<Scene> m_Scenes;
    int64_t m_LastNumber = 0;
    int m_LastScene = 0;
    friend class SceneObject;
    friend class Component;
};

}
