#pragma once
#include "engine/base/fast_cast.h"
#include "engine/base/log.h"
#include "engine/base/math.h"
#include "engine/base/name.h"
#include "engine/base/ref.h"
#include "engine/base/scope.h"

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

class Archive;
class Body;
class Collider;
class SceneObject;
class World;

using LayerMask = uint32_t;
int LayerNumber(Name layer); // returns 0–31; the first use of a name assigns the next free number; "Default" is 0
Name LayerName(int number);
template <class... N>
LayerMask Layers(const N&... names)
{
    return (0u | ... | (1u << LayerNumber(Name(names))));
}
inline constexpr LayerMask AllLayers = ~0u;

using CallValue = std::variant<std::monostate, int, float, std::string>;
struct CallValues { // arguments of an animation event or a timeline marker
    int Int = 0;
    float Float = 0;
    std::string Text;
    Ref<SceneObject> Object;
};

enum class Keep { World, Local };
enum class Inactive { Skip, Include };

// Behaviour or appearance of an object. If a virtual function of a component throws, the error is logged, and the
// function is still called the next time.
class Component : public RefTarget {
public:
    virtual ~Component() = default;

    SceneObject& Object() const { return *m_Object; }
    void SetEnabled(bool isEnabled);
    bool IsEnabled() const { return m_IsEnabled; }
    bool IsLive() const { return m_IsLive; } // true: enabled, and its object is active

    virtual void Fields(Archive&) {} // reads the values from scene and template files
    virtual void OnCreate() {}       // called once, when its whole scene or template has been created
    virtual void OnEnable() {}
    virtual void OnStart() {}         // called once, before the component's first step
    virtual void OnPhysics(float) {}  // called each step, before physics moves objects
    virtual void OnStep(float) {}     // called each step, after OnEnter, OnStay and OnExit
    virtual void OnLateStep(float) {} // called each step, after tweens and animations
    virtual void OnFrame(float) {} // called before the steps of each frame, also in pauses; parameter: real seconds
    virtual void OnEnter(Collider&) {}
    virtual void OnStay(Collider&) {}
    virtual void OnExit(Collider&) {}
    virtual void OnParticle(Collider&) {} // a particle of this object has touched the collider
    // Handles an operation by its name. False: unknown operation.
    virtual bool OnCall(Name, const CallValues&) { return false; }
    virtual void OnReset() {} // its entity was hidden: reset everything that must not last until it is shown again
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

protected:
    Scope m_Scope; // open while the object is active

private:
    SceneObject* m_Object = nullptr;
    bool m_IsEnabled = true, m_IsLive = false, m_IsCreated = false, m_IsStarted = false;
    int m_LiveIndex = -1, m_NewIndex = -1; // indices in World::m_Live and World::m_New; −1: not in the list
    int64_t m_LiveSince = 0;               // number of the step in which the component became live
    friend class SceneObject;
    friend class World;
};

// Names a virtual function of a component. TryCall uses it to log an exception of this function: only once per class,
// with the path of the first object.
struct Hook {
    const engine::Component& Component;
    const char* Name;
};
void LogException(const Hook& hook, const std::exception* error);

// A named object with a position and components.
class SceneObject final : public RefTarget {
public:
    ~SceneObject(); // created by World::Make, deleted by Destroy

    const std::string& Name() const { return m_Name; }
    void SetName(std::string_view name);
    engine::Name Tag() const { return m_Tag; }
    void SetTag(engine::Name tag);
    int Layer() const { return m_Layer; }
    void SetLayer(int layer, bool withChildren = false);
    void SetLayer(engine::Name layer, bool withChildren = false) { SetLayer(LayerNumber(layer), withChildren); }
    bool IsActive() const { return m_IsActive; } // true: the object and all its parents are switched on
    // true: the object's own switch is on, even if a parent is switched off
    bool IsSelfActive() const { return m_IsSelfActive; }
    void SetActive(bool isOn);

    Vec3 Position() const { return UpdateTransform().m_Position; }
    Quat Rotation() const { return UpdateTransform().m_Rotation; }
    Vec3 Scale() const { return UpdateTransform().m_Scale; }
    Vec3 Forward() const { return Rotation() * engine::Forward; }
    Vec3 Right() const { return Rotation() * engine::Right; }
    void SetPosition(Vec3 position);
    void SetRotation(const Quat& rotation);
    void SetScale(Vec3 scale);
    void SetForward(Vec3 forward) { SetRotation(LookRotation(forward)); }
    Vec3 LocalPosition() const { return m_LocalPosition; }
    Quat LocalRotation() const { return m_LocalRotation; }
    Vec3 LocalScale() const { return m_LocalScale; }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(const Quat& rotation);
    void SetLocalScale(Vec3 scale);
    Matrix ToWorld() const; // returns the matrix from local space to world space
    void LookAt(Vec3 point);
    void Turn(float degrees, Vec3 axis = Up); // rotates around the object's own axis
    // incremented when the world position may have changed
    uint32_t TransformVersion() const { return m_TransformVersion; }

    SceneObject* Parent() const { return m_Parent; }
    void SetParent(SceneObject* parent, Keep keep = Keep::World);
    const PooledVector<SceneObject*>& Children() const { return m_Children; }
    // Searches all levels, including inactive children; "A/B" is a path.
    SceneObject* Find(std::string_view nameOrPath) const;
    std::string Path() const; // path for messages: names of all parents and the object, joined by "/"

    template <class T>
    T* Get() const; // returns a component of type T or of a class derived from T
    template <class T>
    T* FindInParents() const; // searches this object, then its parents
    template <class T>
    T* FindInChildren(Inactive inactive = Inactive::Skip) const;
    template <class T>
    std::vector<T*> FindAllInChildren(Inactive inactive = Inactive::Skip) const;
    // Calls `call` for each component of type T, without creating a list. `call` must not add or remove any.
    template <class T, class F>
    void ForEachInChildren(F&& call, Inactive inactive = Inactive::Skip) const;
    template <class T>
    T& GetOrAdd()
    {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    template <class T>
    T& Need() const; // throws if the object has no such component
    template <class T, class... A>
    T& Add(A&&... arguments)
    {
        auto component = std::make_unique<T>(std::forward<A>(arguments)...);
        T& added = *component;
        Add(std::move(component));
        return added;
    }
    Component& Add(std::unique_ptr<Component> component);
    const std::vector<std::unique_ptr<Component>>& Components() const { return m_Components; }

    // Calls OnCall of all components. If no component handles the operation, logs a warning once.
    bool Call(engine::Name operation, const CallValues& values);
    void Destroy(); // deactivates the object now; its memory is freed at the end of the frame
    bool IsDestroyed() const { return m_IsDestroyed; }

    // Only for Entities, which reuses objects. BeginUse and Reset also apply to all children.
    void BeginUse(); // from now on references to the object are valid
    void Reset();    // resets appearance and active flags; references to the object are null until BeginUse

private:
    SceneObject(std::string name, SceneObject* parent);
    const SceneObject& UpdateTransform() const; // calculates the world position if it is outdated
    void InvalidateTransform();
    void InvalidateColliders(); // marks the object's colliders as changed
    void UpdateActive(bool isActive);
    void End();
    bool CanChange(const char* what) const;
    [[noreturn]] void ThrowMissing(const std::string& component) const;

    std::string m_Name;
    engine::Name m_Tag;
    int m_Layer = 0;
    bool m_IsSelfActive = true, m_IsActive = false, m_IsDestroyed = false;
    bool m_HasFirstUse = false, m_WasOn = true; // `m_WasOn`: own switch at the first BeginUse
    SceneObject* m_Parent = nullptr;
    PooledVector<SceneObject*> m_Children; // children, owned by this object
    std::vector<std::unique_ptr<Component>> m_Components;
    Vec3 m_LocalPosition, m_LocalScale{1, 1, 1};
    Quat m_LocalRotation;
    mutable Vec3 m_Position, m_Scale{1, 1, 1};
    mutable Quat m_Rotation;
    mutable bool m_IsTransformStale = false;
    uint32_t m_TransformVersion = 0;
    int m_Scene = 0;
    int64_t m_Number = 0;            // serial number, higher for newer objects; searches return objects in this order
    bool m_IsCreating = false;       // true: its scene or template is still being created
    bool m_HasCollider = false;      // true: the object has a collider, enabled or disabled
    Collider* m_Colliders = nullptr; // list of the enabled colliders, newest first
    Body* m_Body = nullptr;          // the enabled body; null: no enabled body
    friend class Body;
    friend struct PhysicsWorld;
    friend class World;
    friend class Component;
};

template <class T>
T* SceneObject::Get() const
{
    for (const auto& component : m_Components) {
        if (T* found = FastCast<T>(component.get())) return found;
    }
    return nullptr;
}

template <class T>
T* SceneObject::FindInParents() const
{
    for (const SceneObject* object = this; object; object = object->m_Parent) {
        if (T* found = object->Get<T>()) return found;
    }
    return nullptr;
}

template <class T>
T* SceneObject::FindInChildren(Inactive inactive) const
{
    if (inactive == Inactive::Skip && !m_IsActive) return nullptr;
    if (T* found = Get<T>()) return found;
    for (const SceneObject* child : m_Children) {
        if (T* found = child->FindInChildren<T>(inactive)) return found;
    }
    return nullptr;
}

template <class T, class F>
void SceneObject::ForEachInChildren(F&& call, Inactive inactive) const
{
    if (inactive == Inactive::Skip && !m_IsActive) return;
    for (const auto& component : m_Components) {
        if (T* item = dynamic_cast<T*>(component.get())) call(*item);
    }
    for (const SceneObject* child : m_Children) child->ForEachInChildren<T>(call, inactive);
}

template <class T>
std::vector<T*> SceneObject::FindAllInChildren(Inactive inactive) const
{
    std::vector<T*> found;
    ForEachInChildren<T>([&](T& item) { found.push_back(&item); }, inactive);
    return found;
}

template <class T>
T& SceneObject::Need() const
{
    if (T* found = Get<T>()) return *found;
    ThrowMissing(TypeName<T>());
}

}
