#pragma once
#include "engine/base/lists.h"
#include "engine/world/object.h"

#include <memory>
#include <typeinfo>
#include <unordered_map>

namespace engine {

struct Template;
struct WalkMesh;

// All objects of all loaded scenes, and the hooks of their components.
class World {
public:
    World();
    ~World();

    // Searches see active objects only, in the order in which they were made. Cheap enough for every step.
    SceneObject* Find(std::string_view nameOrPath) const; // "A/B" begins with an object that has no parent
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

    SceneObject& Make(const std::string& name, SceneObject* parent = nullptr); // an empty one
    // A copy. With `first`, which comes before the template's own components, it begins switched off.
    SceneObject& Make(const Template& from, SceneObject* parent = nullptr,
                      std::unique_ptr<Component> first = nullptr);
    void Keep(SceneObject& object); // stays when its scene goes

    // While a scene or template is being put together no hook runs; Complete calls OnCreate and OnEnable of all.
    SceneObject& Begin(const std::string& name, SceneObject* parent = nullptr);
    void Complete(SceneObject& whole) { Complete(std::vector{&whole}); }

    int BeginScene(const std::string& name); // what is made without a parent belongs to it from now on
    void MakeScene(const Template& from);    // its objects, into the scene begun last, and its walkable mesh
    void EndScene(int scene);
    std::span<SceneObject* const> Roots() const { return m_Roots; }

    // For the run's loop alone.
    void Frame(float realSeconds); // OnFrame
    void Physics(float elapsed);   // OnStart of the new ones, OnPhysics; then agents, bodies and contacts move on
    void Step(float elapsed);      // OnStep
    void Late(float elapsed);
    void EndFrame(); // frees what was destroyed

private:
    struct Scene {
        int Id;
        std::string Name;
        std::shared_ptr<const WalkMesh> Walk;
    };
    struct TypeList { // the live components of one asked-for type
        bool (*Is)(Component&);
        std::vector<Component*> Live;
    };
    struct Kind { // an exact class, and the lists that it stands in
        size_t Known = 0;
        std::vector<TypeList*> In;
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
    void List(SceneObject& object); // by name and tag
    void Unlist(SceneObject& object);
    void Rename(SceneObject& object, std::string_view name);
    void Complete(const std::vector<SceneObject*>& wholes);

    PooledVector<SceneObject*> m_Roots, m_Destroyed;
    GuestList<Component, &Component::m_Place> m_Live;
    GuestList<Component, &Component::m_NewPlace> m_New; // live, but not started
    struct TextHash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    PooledMap<std::string, PooledVector<SceneObject*>, TextHash, std::equal_to<>> m_ByName;
    std::unordered_map<Name, std::vector<SceneObject*>> m_ByTag;
    mutable std::vector<std::unique_ptr<TypeList>> m_Lists;
    // By address: a std::type_index would hash the name of the class whenever a component is switched on.
    mutable std::unordered_map<const std::type_info*, TypeList*> m_ListsByType;
    std::unordered_map<const std::type_info*, Kind> m_Kinds;
    std::vector<Scene> m_Scenes;
    int64_t m_LastNumber = 0;
    int m_LastScene = 0;
    friend class SceneObject;
    friend class Component;
};

}
