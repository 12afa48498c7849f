#pragma once
#include "engine/base/lists.h"
#include "engine/base/loading.h"
#include "engine/base/spelled.h"
#include "engine/world/object.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class Entities;

// Where the assets of a kind lie, and with whom it is grouped.
struct EntityKind {
    const char* Group;
    const std::string& (*AssetName)(const std::string&);
    int Priority;
};

class EntityData { // a new one for each showing
public:
    EntityData(); // takes the next id: -1, -2, …
    virtual ~EntityData() = default;

    const int Id;
    engine::Name AssetName; // short: its kind knows the folder
    Vec3 Position;
    Quat Rotation;
};

// The first component of its object: `Get<Enemy>()` finds it. Hidden entities are reused: references made during one
// showing are null afterwards. Keep the members of one showing in a struct and assign a new one in OnShow.
class Entity : public Component {
public:
    int Id() const { return m_Id; } // 0: hidden
    const char* Group() const;
    Entity* Parent() const { return m_Parent.Get(); } // what it is attached to

    // True while game time stands still for this entity: it is not updated, and its scope is held.
    virtual bool StandsStill() const { return m_Parent && m_Parent->StandsStill(); }

protected:
    virtual void OnInit() {} // once per instance
    virtual void OnShow(EntityData& data) {}
    virtual void OnUpdate(float elapsed, float realElapsed) {}
    virtual void OnStill(bool isStill) {} // for components that move it by themselves
    virtual void OnHide(bool isShutdown) {}
    virtual void OnAttached(Entity& child) {}
    virtual void OnAttachTo(Entity& parent) {}
    virtual void OnDetached(Entity& child) {} // only while both stay shown
    virtual void OnDetachFrom(Entity& parent) {}

    Scope m_Scope; // from show to hide

private:
    void OnDestroy() final;
    using PoolKey = std::pair<engine::Name, engine::Name>; // asset and class
    int m_Id = 0, m_Place = -1;
    bool m_IsHiding = false, m_IsStill = false;
    const EntityKind* m_Kind = nullptr;
    PoolKey m_Pool{};
    Ref<Entity> m_Parent;
    PooledVector<Ref<Entity>> m_Attached;
    std::shared_ptr<EntityData> m_Data;
    friend class Entities;
};

struct EntityShown { // an event: the entity stands there and OnShow has run
    int Id;
    Ref<Entity> Shown;
};

struct EntityClass {
    engine::Name Name;
    const EntityKind* Kind;
    std::unique_ptr<Entity> (*Make)();

    template <class T>
    static EntityClass Of()
    {
        static const engine::Name name{TypeName<T>()};
        return {name, &T::Kind, [] { return std::unique_ptr<Entity>(std::make_unique<T>()); }};
    }
};

// Entities that data names by their class.
class EntityClasses {
public:
    template <class... T>
    void Add() // by their own names
    {
        (Add(EntityClass::Of<T>()), ...);
    }
    void Add(EntityClass one) { m_Classes[one.Name.Text()] = one; }
    const EntityClass* Find(std::string_view name) const; // or none
    std::vector<std::string> Names() const;

private:
    std::map<std::string, EntityClass, std::less<>> m_Classes;
};

class Entities {
public:
    ~Entities();

    // Appears at the beginning of the next step (in a pause, of the next frame), in the order asked.
    template <class T>
    Loading Show(std::shared_ptr<EntityData> data)
    {
        return Show(EntityClass::Of<T>(), std::move(data));
    }
    Loading Show(const std::string& className, std::shared_ptr<EntityData> data); // unknown: it fails and is logged
    Loading Show(const EntityClass& one, std::shared_ptr<EntityData> data);

    Entity* Find(int id) const; // shown, else none
    template <class T>
    T* Find(int id) const
    {
        return dynamic_cast<T*>(Find(id));
    }
    PooledVector<Entity*> InGroup(std::string_view group) const; // in the order of showing
    int Count() const { return int(m_ById.size()); }
    bool IsComing(int id) const; // asked for, not shown yet

    bool Hide(int id); // works inside the call; one still to appear is cancelled; an unknown id is false
    bool Hide(Entity& entity) { return Hide(entity.Id()); }
    void HideAll(); // those still to appear too

    // The child keeps its place in the world. False: one of the two is gone.
    bool Attach(Entity& child, Entity& parent, Ref<SceneObject> node = {});
    void Detach(Entity& child);

    // For the run's loop alone.
    void Appear(); // those that were asked for
    void Update(float elapsed, float realElapsed);
    void End();           // hides all with isShutdown
    void ReleaseUnused(); // instances that wait for their next use

private:
    struct Wanted {
        EntityClass Class;
        std::shared_ptr<EntityData> Data;
        engine::Answer Answer;
    };
    struct Spare {
        SceneObject* Object;
        Entity* Logic;
        int64_t Since; // the Appear after which it was hidden
    };
    void Show(Wanted& wanted);
    void Hide(Entity& entity, bool isShutdown);
    void Forget(Entity& entity); // called when its object is destroyed
    void ReleaseHiddenData();

    struct PoolHash {
        size_t operator()(const Entity::PoolKey& key) const
        {
            return size_t(key.first.Number()) << 32 ^ size_t(key.second.Number());
        }
    };

    PooledDeque<Wanted> m_Wanted;
    int64_t m_Appears = 0;
    PooledVector<Entity*> m_Hidden; // since the last Appear: the call that hid an entity may still read its data
    GuestList<Entity, &Entity::m_Place> m_Shown; // in the order of showing
    PooledMap<int, Entity*> m_ById;
    PooledMap<Entity::PoolKey, PooledDeque<Spare>, PoolHash> m_Spare;
    friend class Entity;
};

}
