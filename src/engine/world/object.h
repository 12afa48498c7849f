#pragma once
#include "engine/base/living.h"
#include "engine/base/log.h"
#include "engine/base/math.h"
#include "engine/base/name.h"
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
int LayerNumber(Name layer); // 0…31, given out on first use; "Default" is 0
Name LayerName(int number);
template <class... N>
LayerMask Layers(const N&... names)
{
    return (0u | ... | (1u << LayerNumber(Name(names))));
}
inline constexpr LayerMask AllLayers = ~0u;

using CallValue = std::variant<std::monostate, int, float, std::string>;
struct CallValues { // what a clip event or a timeline marker hands on
    int Int = 0;
    float Float = 0;
    std::string Text;
    Ref<SceneObject> Object;
};

enum class Keep { World, Local };
enum class Inactive { Skip, Too };

// Behaviour and looks of an object. All hooks are guarded: one that throws is logged and called again next time.
class Component : public Living {
public:
    virtual ~Component() = default;

    SceneObject& Object() const { return *m_Object; }
    void SetEnabled(bool isEnabled);
    bool Enabled() const { return m_IsEnabled; }
    bool IsLive() const { return m_IsLive; } // enabled, and its object active

    virtual void Fields(Archive&) {} // values set in scene and template files
    virtual void OnCreate() {}       // once, when its whole scene or template exists
    virtual void OnEnable() {}
    virtual void OnStart() {}        // once, before its first step
    virtual void OnPhysics(float) {} // each step, before anything is moved
    virtual void OnStep(float) {}    // each step, after contacts, with the entities
    virtual void OnLate(float) {}    // each step, after tweens and animation
    virtual void OnFrame(float) {}   // each frame before its steps, paused or not; real seconds
    virtual void OnEnter(Collider&) {}
    virtual void OnStay(Collider&) {}
    virtual void OnExit(Collider&) {}
    virtual void OnParticle(Collider&) {}                          // a particle of this object touched it
    virtual bool OnCall(Name, const CallValues&) { return false; } // an operation by name; false: not one of mine
    virtual void OnRenew() {} // its entity was hidden: resets what belongs to one showing
    virtual void OnDisable() {}
    virtual void OnDestroy() {}

protected:
    Scope m_Scope; // while its object is active

private:
    SceneObject* m_Object = nullptr;
    bool m_IsEnabled = true, m_IsLive = false, m_IsCreated = false, m_IsStarted = false;
    int m_Place = -1, m_NewPlace = -1; // in the world's lists of live components and of those not started
    int64_t m_LiveSince = 0;           // the step in which it was switched on
    friend class SceneObject;
    friend class World;
};

// For Guard: a hook of a component. Its exceptions are logged once per class, with the first object.
struct Hook {
    const Component& Of;
    const char* Name;
};
void LogThrown(const Hook& hook, const std::exception* error);

// A named place with components.
class SceneObject final : public Living {
public:
    ~SceneObject(); // made by World::Make, ended by Destroy

    const std::string& Name() const { return m_Name; }
    void SetName(std::string_view name);
    engine::Name Tag() const { return m_Tag; }
    void SetTag(engine::Name tag);
    int Layer() const { return m_Layer; }
    void SetLayer(int layer, bool withAllBelow = false);
    void SetLayer(engine::Name layer, bool withAllBelow = false) { SetLayer(LayerNumber(layer), withAllBelow); }
    bool Active() const { return m_IsActive; } // it and all above it
    bool IsOn() const { return m_IsOn; }       // its own switch
    void SetActive(bool isOn);

    Vec3 Position() const { return Update().m_Place; }
    Quat Rotation() const { return Update().m_Turn; }
    Vec3 Scale() const { return Update().m_Scale; }
    Vec3 Forward() const { return Rotation() * engine::Forward; }
    Vec3 Right() const { return Rotation() * engine::Right; }
    void SetPosition(Vec3 place);
    void SetRotation(const Quat& turn);
    void SetScale(Vec3 scale);
    void SetForward(Vec3 forward) { SetRotation(LookRotation(forward)); }
    Vec3 LocalPosition() const { return m_LocalPlace; }
    Quat LocalRotation() const { return m_LocalTurn; }
    Vec3 LocalScale() const { return m_LocalScale; }
    void SetLocalPosition(Vec3 place);
    void SetLocalRotation(const Quat& turn);
    void SetLocalScale(Vec3 scale);
    Matrix ToWorld() const; // local space to world space
    void LookAt(Vec3 point);
    void Turn(float degrees, Vec3 axis = Up);  // about its own axis
    uint32_t Moves() const { return m_Moves; } // changes whenever its place in the world may have

    SceneObject* Parent() const { return m_Parent; }
    void SetParent(SceneObject* parent, Keep keep = Keep::World);
    const PooledVector<SceneObject*>& Children() const { return m_Children; }
    SceneObject* Child(std::string_view nameOrPath) const; // depth first, inactive ones too; "A/B" is a path
    std::string Path() const;                              // for messages

    template <class T>
    T* Get() const; // by base class too
    template <class T>
    T* Above() const; // begins with the object itself, as Below
    template <class T>
    T* Below(Inactive inactive = Inactive::Skip) const;
    template <class T>
    std::vector<T*> AllBelow(Inactive inactive = Inactive::Skip) const;
    // Like AllBelow, but builds no list. `call` must not add or destroy objects or components.
    template <class T, class F>
    void EachBelow(F&& call, Inactive inactive = Inactive::Skip) const;
    template <class T>
    T& GetOrAdd()
    {
        T* found = Get<T>();
        return found ? *found : Add<T>();
    }
    template <class T>
    T& Need() const; // missing: an error that names both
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

    bool Call(engine::Name operation, const CallValues& values); // OnCall of all; nobody answered: logged once
    void Destroy(); // deactivates it now and frees its memory at the end of the frame
    bool IsDestroyed() const { return m_IsDestroyed; }

    // For Entities alone, which reuse objects. Both include everything below.
    void BeginUse(); // references can be made from now on
    void Renew();    // restores looks and active flags; references become null until the next BeginUse

private:
    SceneObject(std::string name, SceneObject* parent);
    const SceneObject& Update() const; // the place in the world, worked out when it is asked for
    void Moved();
    void Touch(); // its colliders are looked at anew
    void Switch(bool isActive);
    void End();
    bool CanChange(const char* what) const;
    [[noreturn]] void Missing(const std::string& component) const;

    std::string m_Name;
    engine::Name m_Tag;
    int m_Layer = 0;
    bool m_IsOn = true, m_IsActive = false, m_IsDestroyed = false;
    bool m_HasFirstUse = false, m_WasOn = true; // m_WasOn: its own switch at the first BeginUse
    SceneObject* m_Parent = nullptr;
    PooledVector<SceneObject*> m_Children; // owned
    std::vector<std::unique_ptr<Component>> m_Components;
    Vec3 m_LocalPlace, m_LocalScale{1, 1, 1};
    Quat m_LocalTurn;
    mutable Vec3 m_Place, m_Scale{1, 1, 1};
    mutable Quat m_Turn;
    mutable bool m_IsMoved = false;
    uint32_t m_Moves = 0;
    int m_Scene = 0;
    int64_t m_Number = 0;            // rises with each object made: the scene's order
    bool m_IsCreating = false;       // its template or scene is not complete yet
    bool m_HasCollider = false;      // also one that is off
    Collider* m_Colliders = nullptr; // the live ones, the newest first
    Body* m_Body = nullptr;          // the live one
    friend class Body;
    friend struct PhysicsWorld;
    friend class World;
    friend class Component;
};

template <class T>
T* SceneObject::Get() const
{
    for (const auto& component : m_Components) {
        if (T* found = dynamic_cast<T*>(component.get())) return found;
    }
    return nullptr;
}

template <class T>
T* SceneObject::Above() const
{
    for (const SceneObject* object = this; object; object = object->m_Parent) {
        if (T* found = object->Get<T>()) return found;
    }
    return nullptr;
}

template <class T>
T* SceneObject::Below(Inactive inactive) const
{
    if (inactive == Inactive::Skip && !m_IsActive) return nullptr;
    if (T* found = Get<T>()) return found;
    for (const SceneObject* child : m_Children) {
        if (T* found = child->Below<T>(inactive)) return found;
    }
    return nullptr;
}

template <class T, class F>
void SceneObject::EachBelow(F&& call, Inactive inactive) const
{
    if (inactive == Inactive::Skip && !m_IsActive) return;
    for (const auto& component : m_Components) {
        if (T* one = dynamic_cast<T*>(component.get())) call(*one);
    }
    for (const SceneObject* child : m_Children) child->EachBelow<T>(call, inactive);
}

template <class T>
std::vector<T*> SceneObject::AllBelow(Inactive inactive) const
{
    std::vector<T*> found;
    EachBelow<T>([&](T& one) { found.push_back(&one); }, inactive);
    return found;
}

template <class T>
T& SceneObject::Need() const
{
    if (T* found = Get<T>()) return *found;
    Missing(TypeName<T>());
}

}
