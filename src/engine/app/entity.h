#pragma once
#include "engine/base/lists.h"
#include "engine/base/loading.h"
#include "engine/base/type_names.h"
#include "engine/world/object.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {

class Entities;

// Describes a kind of entity, such as enemies. AssetName returns the full name of an asset: it adds the kind's
// folder.
struct EntityKind {
    const char* Group;
    const std::string& (*AssetName)(const std::string&);
    int Priority;
};

class EntityData { // data passed to Show; create a new object for each call
public:
    EntityData(); // takes the next id: -1, -2, …
    virtual ~EntityData() = default;

    const int Id;
    engine::Name AssetName; // name of the asset without its folder, see EntityKind
    Vec3 Position;
    Quat Rotation;
};

// A component that controls its scene object; `object.Get<Enemy>()` returns it. Hidden entities are reused:
// references to a hidden entity are null and stay null. To reset all members of an entity, keep them in a struct and
// assign a new one in OnShow.
class Entity : public Component {
public:
    int Id() const { return m_Id; } // id of the shown entity; 0: the entity is hidden
    const char* Group() const;
    Entity* Parent() const { return m_Parent.Get(); } // entity that this one is attached to; null: not attached

    // True while game time stands still for this entity: it is not updated, and its timers, tweens and routines wait.
    virtual bool IsTimeStopped() const { return m_Parent && m_Parent->IsTimeStopped(); }

protected:
    virtual void OnInit() {} // called once, when the entity object is created
    virtual void OnShow(EntityData& data) {}
    virtual void OnUpdate(float elapsed, float realElapsed) {}
    // called when IsTimeStopped changes: stops or continues own movements
    virtual void OnTimeStopped(bool isTimeStopped) {}
    virtual void OnHide(bool isShutdown) {}
    virtual void OnAttached(Entity& child) {}
    virtual void OnAttachTo(Entity& parent) {}
    virtual void OnDetached(Entity& child) {} // not called while the parent or the child is being hidden
    virtual void OnDetachFrom(Entity& parent) {}

    Scope m_Scope; // open from OnShow to OnHide

private:
    void OnDestroy() final;
    using PoolKey = std::pair<engine::Name, engine::Name>; // names of the asset and of the class
    int m_Id = 0, m_ListIndex = -1;
    bool m_IsHiding = false, m_IsTimeStopped = false;
    const EntityKind* m_Kind = nullptr;
    PoolKey m_Pool{};
    Ref<Entity> m_Parent;
    PooledVector<Ref<Entity>> m_Attached;
    std::shared_ptr<EntityData> m_Data;
    friend class Entities;
};

struct EntityShown { // event: the entity is visible, and its OnShow has finished
    int Id;
    Ref<engine::Entity> Entity;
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

// Classes of entities by the names that content files use.
class EntityClasses {
public:
    template <class... T>
    void Add() // registers classes under their own names
    {
        (Add(EntityClass::Of<T>()), ...);
    }
    void Add(EntityClass entityClass) { m_Classes[entityClass.Name.Text()] = entityClass; }
    const EntityClass* Find(std::string_view name) const; // null: unknown class
    std::vector<std::string> Names() const;

private:
    std::map<std::string, EntityClass, std::less<>> m_Classes;
};

class Entities {
public:
    ~Entities();

    // Shows an entity at the beginning of the next step (during a pause: of the next frame), in the order of the
    // calls.
    template <class T>
    Loading Show(std::shared_ptr<EntityData> data)
    {
        return Show(EntityClass::Of<T>(), std::move(data));
    }
    Loading Show(const std::string& className, std::shared_ptr<EntityData> data); // unknown class: logs it and fails
    Loading Show(const EntityClass& entityClass, std::shared_ptr<EntityData> data);

    Entity* Find(int id) const; // null: no shown entity has this id
    template <class T>
    T* Find(int id) const
    {
        return dynamic_cast<T*>(Find(id));
    }
    PooledVector<Entity*> InGroup(std::string_view group) const; // the group's entities, in the order of showing
    int Count() const { return int(m_ById.size()); }
    bool IsPending(int id) const; // Show was called, but the entity is not visible yet

    bool Hide(int id); // hides immediately, or cancels a pending Show; false: unknown id
    bool Hide(Entity& entity) { return Hide(entity.Id()); }
    void HideAll(); // also cancels pending Show calls

    // Moves the child's object below the parent's object or `node`. Its position in the world does not change. False:
    // one of the entities is hidden, or both are the same.
    bool Attach(Entity& child, Entity& parent, Ref<SceneObject> node = {});
    void Detach(Entity& child);

    // Only App calls ShowPending, Update, End and ReleaseUnused.
    void ShowPending(); // shows pending entities
    void Update(float elapsed, float realElapsed);
    void End();           // hides all entities; OnHide receives isShutdown = true
    void ReleaseUnused(); // destroys hidden entities that are kept for reuse

private:
    struct PendingShow {
        EntityClass Class;
        std::shared_ptr<EntityData> Data;
        engine::LoadPromise Promise;
    };
    struct Spare {
        SceneObject* Object;
        engine::Entity* Entity;
        int64_t HiddenAt; // value of m_ShowCount when the entity was hidden
    };
    void Show(PendingShow& pending);
    void Hide(Entity& entity, bool isShutdown);
    void Forget(Entity& entity); // called when the entity's object is destroyed
    void ReleaseHiddenData();

    struct PoolHash {
        size_t operator()(const Entity::PoolKey& key) const
        {
            return size_t(key.first.Number()) << 32 ^ size_t(key.second.Number());
        }
    };

    PooledDeque<PendingShow> m_Pending;
    int64_t m_ShowCount = 0;        // number of ShowPending calls
    PooledVector<Entity*> m_Hidden; // hidden entities whose ShortLivedData the next ShowPending releases
    UnownedList<Entity, &Entity::m_ListIndex> m_Shown; // visible entities, in the order of showing
    PooledMap<int, Entity*> m_ById;
    PooledMap<Entity::PoolKey, PooledDeque<Spare>, PoolHash> m_Spare;
    friend class Entity;
};

}
