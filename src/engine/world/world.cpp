/*
 * Keeps the objects of all scenes, finds them by name, tag or component type, and calls the hooks
 * of live components. An object is begun, filled and then completed, which calls OnCreate and
 * applies its active state. Add and Remove keep the live list, the list of components waiting for
 * OnStart and the lists by type in agreement. StepPhysics calls waiting OnStart hooks before it
 * runs the physics hooks, navigation and physics. Destroyed objects are deleted in EndFrame, so
 * pointers to them last until then.
 */
#include "engine/world/world.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"

namespace engine {

namespace {

// Inserts `one` in the order in which the objects were created. That is nearly always at the end.
template <class List, class T, class F>
void InsertBy(List& all, T* item, F number)
{
    // Searches from the back. With the numbers 1, 4 and 7, a 5 passes the 7 and lands behind the
    // 4. Equal numbers keep the order of insertion, as for several components of one object.
    auto at = all.end();
    while (at != all.begin() && number(**(at - 1)) > number(*item)) --at;
    all.insert(at, item);
}

}

void World::Insert(std::vector<Component*>& all, Component* component)
{
    InsertBy(all, component, [](const Component& one) { return one.Object().m_Number; });
}

// Reused enemies get a new number in their name. Reuse the map entry, so that renaming needs no memory allocation.
void World::Rename(SceneObject& object, std::string_view name)
{
    const auto named = m_ByName.find(object.m_Name);
    // The map entry can only be moved if this object is alone under its old name and the new name
    // is free. Otherwise other objects would be renamed with it, or the key would already be
    // taken.
    if (named->second.size() > 1 || m_ByName.contains(name)) {
        RemoveFromSearch(object);
        object.m_Name = name;
        return AddToSearch(object);
    }
    auto entry = m_ByName.extract(named);
    entry.key() = object.m_Name = name;
    m_ByName.insert(std::move(entry));
}

// The object needs its number first, because the lists are sorted by it. This order lets Find and
// FindTagged return the oldest match.
void World::AddToSearch(SceneObject& object)
{
    const auto number = [](const SceneObject& one) { return one.m_Number; };
    InsertBy(m_ByName[object.m_Name], &object, number);
    if (!object.m_Tag.IsEmpty()) InsertBy(m_ByTag[object.m_Tag], &object, number);
}

// Call this before changing the name or tag: the lists are looked up by the current values.
void World::RemoveFromSearch(SceneObject& object)
{
    const auto named = m_ByName.find(object.m_Name);
    std::erase(named->second, &object);
    if (named->second.empty()) m_ByName.erase(named); // names with a number are often not used again
    if (!object.m_Tag.IsEmpty()) std::erase(m_ByTag[object.m_Tag], &object);
}

World::World()
{
    // Create Physics and Navigation first, so that they are destroyed after all objects that use them.
    The<engine::Physics>();
    The<Navigation>();
}

// The loop relies on Destroy taking each root out of m_Roots. EndFrame then deletes the objects
// waiting in m_Destroyed.
World::~World()
{
    while (!m_Roots.empty()) m_Roots.back()->Destroy();
    EndFrame();
}

template <class F>
void World::Each(const char* hook, F call)
{
    const int64_t step = The<Clock>().StepCount();
    m_Live.ForEach([&](Component& component) { TryCall(Hook{component, hook}, [&] { call(component, step); }); });
}

const std::vector<Component*>& World::NewList(const std::type_info* type, bool (*is)(Component&)) const
{
    // Each list has its own allocation, so the returned reference stays valid when m_Lists grows.
    // Components that are live already are entered here, later ones by Add.
    TypeList& list = *m_Lists.emplace_back(new TypeList{is, {}});
    m_ListsByType.emplace(type, &list);
    for (Component* component : m_Live.All()) {
        if (component && is(*component)) Insert(list.Live, component);
    }
    return list.Live;
}

World::Kind& World::KindOf(Component& component)
{
    Kind& kind = m_Kinds[&typeid(component)];
    // `Known` counts the lists that this class has been tested against. If it was 3 and there are
    // now 5 lists, only those at 3 and 4 are tested, so most calls cost just the map lookup.
    for (; kind.Known < m_Lists.size(); ++kind.Known) {
        if (m_Lists[kind.Known]->Matches(component)) kind.Lists.push_back(m_Lists[kind.Known].get());
    }
    return kind;
}

void World::Add(Component& component)
{
    if (component.m_IsLive) return;
    // The flag and all lists are set before OnEnable, so the hook already finds its component in
    // them and can disable it again.
    component.m_IsLive = true;
    component.m_LiveSince = The<Clock>().StepCount();
    m_Live.Add(component);
    // A component that was started before is not entered again, so enabling it a second time does
    // not repeat OnStart.
    if (!component.m_IsStarted) m_New.Add(component);
    for (TypeList* list : KindOf(component).Lists) Insert(list->Live, &component);
    TryCall(Hook{component, "OnEnable"}, [&] { component.OnEnable(); });
}

void World::Remove(Component& component)
{
    if (!component.m_IsLive) return;
    component.m_IsLive = false;
    m_Live.Remove(component);
    // If it is disabled before its first step, it no longer waits for OnStart; Add enters it
    // again.
    if (!component.m_IsStarted) m_New.Remove(component);
    for (TypeList* list : KindOf(component).Lists) std::erase(list->Live, &component);
    TryCall(Hook{component, "OnDisable"}, [&] { component.OnDisable(); });
}

SceneObject& World::Make(const std::string& name, SceneObject* parent)
{
    SceneObject& object = BeginObject(name, parent);
    CompleteObject(object);
    return object;
}

SceneObject& World::BeginObject(const std::string& name, SceneObject* parent)
{
    if (parent && parent->m_IsDestroyed)
        Fail("{0} cannot be made below {1}, which is destroyed", name, parent->Name());
    auto* object = new SceneObject(name, parent);
    object->m_IsCreating = true;
    if (!parent) {
        m_Roots.push_back(object);
        // Only roots get a scene here, and EndScene only checks roots. 0 stands for no scene.
        object->m_Scene = m_Scenes.empty() ? 0 : m_Scenes.back().Id;
    }
    object->m_Number = ++m_LastNumber;
    AddToSearch(*object);
    return *object;
}

void World::CompleteObject(const std::vector<SceneObject*>& wholes)
{
    std::vector<SceneObject*> all;
    // Collects the whole tree before the first hook runs, parents before children, so that an
    // OnCreate which adds or removes children cannot disturb the walk.
    const auto gather = [&](const auto& self, SceneObject& object) -> void {
        object.m_IsCreating = false;
        all.push_back(&object);
        for (SceneObject* child : object.m_Children) self(self, *child);
    };
    for (SceneObject* whole : wholes) gather(gather, *whole);
    for (SceneObject* object : all) {
        CallEach(object->m_Components, [](Component& component) {
            // The flag is set before the call, so OnCreate runs at most once per component, even
            // if the hook leads back here.
            if (!std::exchange(component.m_IsCreated, true))
                TryCall(Hook{component, "OnCreate"}, [&] { component.OnCreate(); });
        });
    }
    // Activation has its own pass, so every OnCreate in the group comes before it. A hook may have
    // destroyed an object in the meantime.
    for (SceneObject* whole : wholes) {
        if (!whole->m_IsDestroyed) whole->SetActive(whole->m_IsSelfActive);
    }
}

int World::BeginScene(const std::string& name)
{
    m_Scenes.push_back({++m_LastScene, name});
    return m_LastScene;
}

void World::EndScene(int scene)
{
    std::erase_if(m_Scenes, [scene](const Scene& one) { return one.Id == scene; });
    for (size_t i = m_Roots.size(); i-- > 0;) {
        // Destroying one root can remove others. If 5 roots shrink to 2 at index 4, index 3 no
        // longer exists and must be skipped.
        if (i < m_Roots.size() && m_Roots[i]->m_Scene == scene) m_Roots[i]->Destroy();
    }
    std::shared_ptr<const NavMesh> walk;
    // The last remaining scene with a mesh wins. If none has one, navigation gets null.
    for (const Scene& one : m_Scenes) walk = one.NavMesh ? one.NavMesh : walk;
    The<Navigation>().SetMesh(walk);
}

void World::KeepAfterUnload(SceneObject& object) { object.m_Scene = 0; }

// A plain name matches at any depth, with or without a leading slash. A path must start at a root:
// for "Box/Lid", "Box" is looked up by name and "Lid" is searched below it. Inactive objects are
// passed over.
SceneObject* World::Find(std::string_view nameOrPath) const
{
    const std::string_view rest = nameOrPath.starts_with('/') ? nameOrPath.substr(1) : nameOrPath;
    const size_t slash = rest.find('/');
    const auto named = m_ByName.find(rest.substr(0, slash));
    if (named == m_ByName.end()) return nullptr;
    for (SceneObject* object : named->second) {
        if (!object->m_IsActive) continue;
        if (slash == rest.npos) return object;
        SceneObject* found = object->m_Parent ? nullptr : object->Find(rest.substr(slash + 1));
        if (found && found->m_IsActive) return found;
    }
    return nullptr;
}

std::vector<SceneObject*> World::AllTagged(Name tag) const
{
    const auto tagged = m_ByTag.find(tag);
    if (tagged == m_ByTag.end()) return {};
    // This is a copy, so the caller can create or destroy tagged objects while going through it.
    std::vector<SceneObject*> found = tagged->second;
    std::erase_if(found, [](const SceneObject* object) { return !object->m_IsActive; });
    return found;
}

SceneObject* World::FindTagged(Name tag) const
{
    const auto tagged = m_ByTag.find(tag);
    if (tagged == m_ByTag.end()) return nullptr;
    const auto found = std::find_if(tagged->second.begin(), tagged->second.end(),
                                    [](const SceneObject* object) { return object->m_IsActive; });
    return found == tagged->second.end() ? nullptr : *found;
}

// There is no check for the start here, so OnFrame can come before OnStart.
void World::Frame(float realSeconds)
{
    Each("OnFrame", [&](Component& component, int64_t) { component.OnFrame(realSeconds); });
}

void World::Start()
{
    const int64_t step = The<Clock>().StepCount();
    m_New.ForEach([&](Component& component) {
        // A component enabled in step 7 is skipped while the count is 7 and started when it is 8.
        if (component.m_LiveSince >= step) return; // enabled in this step: OnStart is called in the next one
        // Leaves the list before the hook runs: with m_IsStarted set, Remove would no longer take
        // it out.
        m_New.Remove(component);
        component.m_IsStarted = true;
        TryCall(Hook{component, "OnStart"}, [&] { component.OnStart(); });
    });
}

void World::StepPhysics(float elapsed)
{
    Start();
    Each("OnPhysics", [&](Component& component, int64_t step) {
        // Uses the same condition as Start, so a component enabled in this step waits for the next
        // one, and OnStart comes before its first OnPhysics.
        if (component.m_LiveSince < step) component.OnPhysics(elapsed);
    });
    The<Navigation>().Step(elapsed);
    The<engine::Physics>().Step(elapsed);
}

void World::Step(float elapsed)
{
    Each("OnStep", [&](Component& component, int64_t step) {
        if (component.m_LiveSince < step) component.OnStep(elapsed);
    });
}

void World::LateStep(float elapsed)
{
    Each("OnLateStep", [&](Component& component, int64_t) {
        // Unlike OnStep, this asks only for the start. A started component that is enabled again
        // during this step gets OnLateStep at once, but OnStep only from the next step.
        if (component.m_IsStarted) component.OnLateStep(elapsed);
    });
}

void World::EndFrame()
{
    PooledVector<SceneObject*> destroyed;
    // The list is swapped out first, so objects that are destroyed during these deletions go into
    // the empty one and wait for the next call.
    std::swap(destroyed, m_Destroyed);
    for (SceneObject* object : destroyed) delete object;
}

}
