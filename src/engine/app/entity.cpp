/*
 * Shows, updates, hides and reuses entities. Show only queues a request; ShowPending later takes a
 * spare entity of the same asset and class or builds a new one, and settles the caller's promise.
 * Hide takes the entity out of the lists and puts it among the spares, unless its object was
 * destroyed. Callbacks may show, hide or destroy entities at almost any point, so the code checks
 * ids again after calling them and loops over lists that it has first moved away.
 */
#include "engine/app/entity.h"

#include "engine/app/short_lived_data.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/base/registry.h"
#include "engine/world/template.h"
#include "engine/world/world.h"

namespace engine {

namespace {
struct EntityIds { // creates entity ids: -1, -2, …; starts again in each run
    int Last = 0;
};
}

// Ids of data are negative, so they never equal 0, the id of a hidden entity.
EntityData::EntityData() : Id(--The<EntityIds>().Last) {}

const char* Entity::Group() const { return m_Kind ? m_Kind->Group : ""; }

void Entity::OnDestroy()
{
    // At the end of a run, objects may be destroyed after the Entities service; The would then
    // create a new one.
    if (Has<Entities>()) The<Entities>().Forget(*this);
}

const EntityClass* EntityClasses::Find(std::string_view name) const
{
    const auto found = m_Classes.find(ShortClassName(name));
    return found == m_Classes.end() ? nullptr : &found->second;
}
std::vector<std::string> EntityClasses::Names() const
{
    std::vector<std::string> names;
    for (const auto& [name, entityClass] : m_Classes) names.push_back(name);
    return names;
}

Entities::~Entities() { End(); }

Loading Entities::Show(const std::string& className, std::shared_ptr<EntityData> data)
{
    if (const EntityClass* entityClass = The<EntityClasses>().Find(className))
        return Show(*entityClass, std::move(data));
    LogOnce(Level::Error, "entity class \"{0}\" is unknown, showing nothing", className);
    // Queued although it cannot succeed: ShowPending sees the null Make and fails the promise, so
    // the caller learns of it in the same way as of other failures. Kind is null too, and the
    // check of Make comes before its use.
    return Show(EntityClass{className, nullptr, nullptr}, std::move(data));
}

Loading Entities::Show(const EntityClass& entityClass, std::shared_ptr<EntityData> data)
{
    m_Pending.push_back({entityClass, std::move(data), {}});
    return m_Pending.back().Promise.Loading();
}

void Entities::ReleaseHiddenData()
{
    // Drops the entity's share of the data; other owners of the shared_ptr keep it alive.
    for (Entity* entity : std::exchange(m_Hidden, {})) entity->m_Data = nullptr;
}

void Entities::ShowPending()
{
    ++m_ShowCount;
    // Comes before the showing, so that the list holds only hidden entities and no new data is
    // dropped.
    ReleaseHiddenData();
    // The count is taken once: of three requests, the first may queue a fourth in its OnShow, and
    // that one waits for the next call. The check for an empty queue is needed because OnShow may
    // also cancel requests.
    for (size_t count = m_Pending.size(); count > 0 && !m_Pending.empty(); --count) {
        PendingShow pending = std::move(m_Pending.front());
        m_Pending.pop_front();
        try {
            if (!pending.Class.Make) Fail("unknown entity class");
            Show(pending);
        } catch (const std::exception& error) {
            LogOnce(Level::Error, "{0} \"{1}\": {2}", pending.Class.Name, pending.Data->AssetName, error.what());
            pending.Promise.Fail(error.what());
        }
    }
}

void Entities::Show(PendingShow& pending)
{
    EntityData& data = *pending.Data;
    const EntityKind& kind = *pending.Class.Kind;
    const Entity::PoolKey pool{data.AssetName, pending.Class.Name};
    auto& spare = m_Spare[pool];
    Entity* entity = nullptr;
    // An entity hidden during pass 5 has HiddenAt 5 and becomes reusable in pass 6. Spares are
    // added at the back, so if the first is too recent, the others are as well.
    if (!spare.empty() && spare.front().HiddenAt < m_ShowCount) { // reuse only after the Hide call has returned
        entity = spare.front().Entity;
        spare.pop_front();
    } else {
        std::unique_ptr<Entity> logic = pending.Class.Make();
        entity = logic.get();
        entity->m_Kind = &kind;
        entity->m_Pool = pool;
        // The scope is open only while the entity is shown; it begins again just before OnShow.
        entity->m_Scope.End();
        World& world = The<World>();
        if (data.AssetName.IsEmpty()) { // no asset: create an empty object
            SceneObject& bare = world.BeginObject(pending.Class.Name.Text());
            bare.Add(std::move(logic));
            // Stays inactive until position, data and id are set below.
            bare.SetActive(false);
            world.CompleteObject(bare);
        } else {
            const std::string& name = kind.AssetName(data.AssetName.Text());
            const Asset<Template> asset = The<Assets>().LoadNow<Template>(name);
            if (!asset) Fail("{0}", asset.Reason());
            world.Make(*asset.Get(), nullptr, std::move(logic));
        }
        world.KeepAfterUnload(entity->Object());
        TryCall(Hook{*entity, "OnInit"}, [&] { entity->OnInit(); });
    }
    SceneObject& object = entity->Object();
    if (object.IsDestroyed()) Fail("OnInit destroyed its object");
    object.BeginUse();
    // From here the entity counts as shown. It gets its id and its place in the lists before
    // SetActive, so that components can already find or hide it.
    entity->m_Id = data.Id;
    entity->m_IsTimeStopped = false;
    entity->m_Data = pending.Data;
    object.SetPosition(data.Position);
    object.SetRotation(data.Rotation);
    m_Shown.Add(*entity);
    m_ById[data.Id] = entity;
    object.SetActive(true);
    // Hide sets m_Id to 0, so a different id means that the entity is gone again.
    if (entity->m_Id != data.Id) return pending.Promise.Fail("hidden by one of its own components");
    entity->m_Scope.Begin();
    try {
        // Called without TryCall, so that an exception reaches the catch below and then
        // ShowPending, which fails the promise.
        entity->OnShow(data);
    } catch (...) { // do not keep an entity that is only partly set up
        if (entity->m_Id == data.Id) Hide(*entity, false);
        throw;
    }
    // OnShow may have hidden the entity: then there is no event, but the promise still succeeds.
    if (entity->m_Id == data.Id) Fire(EntityShown{data.Id, entity});
    pending.Promise.Succeed();
}

Entity* Entities::Find(int id) const
{
    const auto found = m_ById.find(id);
    return found == m_ById.end() ? nullptr : found->second;
}

PooledVector<Entity*> Entities::InGroup(std::string_view group) const
{
    PooledVector<Entity*> found;
    for (Entity* entity : m_Shown.All()) {
        if (entity && group == entity->Group()) found.push_back(entity);
    }
    return found;
}

bool Entities::IsPending(int id) const
{
    return std::any_of(m_Pending.begin(), m_Pending.end(), [id](const PendingShow& w) { return w.Data->Id == id; });
}

bool Entities::Hide(int id)
{
    // A hidden entity has the id 0, which matches neither a shown nor a pending one, so hiding it
    // again returns false.
    if (Entity* entity = Find(id)) {
        Hide(*entity, false);
        return true;
    }
    const auto pending =
        std::find_if(m_Pending.begin(), m_Pending.end(), [id](const PendingShow& w) { return w.Data->Id == id; });
    if (pending == m_Pending.end()) return false;
    pending->Promise.Fail("hidden before it appeared");
    m_Pending.erase(pending);
    return true;
}

void Entities::Hide(Entity& entity, bool isShutdown)
{
    if (entity.m_IsHiding) return; // the entity's own OnHide called Hide
    entity.m_IsHiding = true;
    // OnHide runs first, while id, parent, children and data are still in place.
    TryCall(Hook{entity, "OnHide"}, [&] { entity.OnHide(isShutdown); });
    // The list is moved away, because hiding a child erases it from its parent's list. The parent
    // is compared again, since an earlier child's OnHide may have attached this one elsewhere.
    for (const Ref<Entity>& child : std::exchange(entity.m_Attached, {})) {
        if (child && child->m_Parent == &entity) Hide(*child, isShutdown);
    }
    entity.m_Scope.End();
    if (Entity* parent = entity.m_Parent.Get()) std::erase(parent->m_Attached, Ref<Entity>(&entity));
    entity.m_Parent = nullptr;
    m_ById.erase(entity.m_Id);
    m_Shown.Remove(entity);

    SceneObject& object = entity.Object();
    if (!object.IsDestroyed()) object.SetActive(false); // calls OnDisable, which may destroy the object
    if (!object.IsDestroyed()) {
        // Without this, the object would stay below its former parent and share that object's
        // fate.
        object.SetParent(nullptr, Keep::Local);
        object.Reset();
    }
    entity.m_Id = 0;
    if (!object.IsDestroyed()) {
        m_Spare[entity.m_Pool].push_back({&object, &entity, m_ShowCount});
        // Other data stays with the entity until its next showing replaces it.
        if (dynamic_cast<const ShortLivedData*>(entity.m_Data.get())) m_Hidden.push_back(&entity);
    }
    entity.m_IsHiding = false;
}

// Removes the raw pointers to the entity from all lists before it disappears; one that is still
// shown is hidden first, with its callbacks.
void Entities::Forget(Entity& entity)
{
    if (entity.m_Id != 0) Hide(entity, false);
    std::erase(m_Hidden, &entity);
    const auto pool = m_Spare.find(entity.m_Pool);
    if (pool != m_Spare.end()) std::erase_if(pool->second, [&](const Spare& one) { return one.Entity == &entity; });
}

void Entities::HideAll()
{
    for (const PendingShow& pending : std::exchange(m_Pending, {})) pending.Promise.Fail("hidden before it appeared");
    m_Shown.ForEach([&](Entity& entity) { Hide(entity, false); });
}

bool Entities::Attach(Entity& child, Entity& parent, Ref<SceneObject> node)
{
    if (child.m_Id == 0 || parent.m_Id == 0 || child.m_IsHiding || parent.m_IsHiding || &child == &parent)
        return false;
    // A change of parent does not call the detach hooks of the previous one.
    if (Entity* previous = child.m_Parent.Get()) std::erase(previous->m_Attached, Ref<Entity>(&child));
    child.Object().SetParent(node ? node.Get() : &parent.Object());
    child.m_Parent = &parent;
    parent.m_Attached.push_back(&child);
    TryCall(Hook{child, "OnAttachTo"}, [&] { child.OnAttachTo(parent); });
    TryCall(Hook{parent, "OnAttached"}, [&] { parent.OnAttached(child); });
    return true;
}

void Entities::Detach(Entity& child)
{
    Entity* parent = child.m_Parent.Get();
    if (!parent) return;
    // Both sides are unlinked before the hooks, which therefore already see Parent() as null.
    std::erase(parent->m_Attached, Ref<Entity>(&child));
    child.m_Parent = nullptr;
    child.Object().SetParent(nullptr);
    TryCall(Hook{child, "OnDetachFrom"}, [&] { child.OnDetachFrom(*parent); });
    TryCall(Hook{*parent, "OnDetached"}, [&] { parent->OnDetached(child); });
}

void Entities::Update(float elapsed, float realElapsed)
{
    m_Shown.ForEach([&](Entity& entity) {
        TryCall(Hook{entity, "OnUpdate"}, [&] {
            const bool isTimeStopped = entity.IsTimeStopped();
            // exchange returns the old state, so OnTimeStopped is called only on a change. In the
            // step in which time continues, OnUpdate follows it at once. Show resets the state to
            // false, so an entity shown while time stands still is told in its first update.
            if (std::exchange(entity.m_IsTimeStopped, isTimeStopped) != isTimeStopped) {
                entity.m_Scope.SetSuspended(isTimeStopped);
                entity.OnTimeStopped(isTimeStopped);
            }
            if (!isTimeStopped) entity.OnUpdate(elapsed, realElapsed);
        });
    });
}

void Entities::End()
{
    for (const PendingShow& pending : std::exchange(m_Pending, {})) pending.Promise.Fail("the run is over");
    m_Shown.ForEach([&](Entity& entity) { Hide(entity, true); });
}

void Entities::ReleaseUnused()
{
    ReleaseHiddenData();
    // Destroying an object leads to Forget, which erases from m_Spare; the loop therefore runs
    // over a list moved out of it.
    for (const auto& [pool, spare] : std::exchange(m_Spare, {})) {
        for (const Spare& one : spare) one.Object->Destroy();
    }
}

}
