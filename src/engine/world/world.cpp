#include "engine/world/world.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/world/physics.h"

namespace engine {

World::World()
{
    // Both outlive the objects that ask them.
    The<engine::Physics>();
    m_SceneBegan = The<Clock>().Game();
}

World::~World()
{
    while (!m_Roots.empty()) m_Roots.back()->Destroy();
    EndFrame();
}

template <class F>
void World::Each(const char* hook, F call)
{
    ++m_Walking;
    const int64_t step = The<Clock>().Steps();
    for (size_t i = 0, count = m_Live.size(); i < count; ++i) {
        Component* component = m_Live[i];
        if (component) Guard(hook, [&] { call(*component, step); });
    }
    if (--m_Walking > 0 || !m_HasGaps) return;
    m_HasGaps = false;
    std::erase(m_Live, nullptr);
    for (size_t i = 0; i < m_Live.size(); ++i) m_Live[i]->m_Place = int(i);
}

void World::Add(Component& component)
{
    if (component.m_IsLive) return;
    component.m_IsLive = true;
    component.m_LiveSince = The<Clock>().Steps();
    component.m_Place = int(m_Live.size());
    m_Live.push_back(&component);
    Guard(component.Object().Name(), [&] { component.OnEnable(); });
}

void World::Remove(Component& component)
{
    if (!component.m_IsLive) return;
    component.m_IsLive = false;
    m_Live[size_t(component.m_Place)] = nullptr;
    m_HasGaps = true;
    Guard(component.Object().Name(), [&] { component.OnDisable(); });
}

SceneObject& World::Make(const std::string& name, SceneObject* parent)
{
    SceneObject& object = Begin(name, parent);
    Complete(object);
    return object;
}

SceneObject& World::Begin(const std::string& name, SceneObject* parent)
{
    auto* object = new SceneObject(name, parent);
    object->m_IsCreating = true;
    if (!parent) {
        m_Roots.push_back(object);
        object->m_Scene = m_Scenes.empty() ? 0 : m_Scenes.back().Id;
    }
    return *object;
}

void World::Complete(SceneObject& whole)
{
    std::vector<SceneObject*> all;
    const auto gather = [&](const auto& self, SceneObject& object) -> void {
        object.m_IsCreating = false;
        all.push_back(&object);
        for (SceneObject* child : object.m_Children) self(self, *child);
    };
    gather(gather, whole);
    for (SceneObject* object : all) {
        for (size_t i = 0; i < object->m_Components.size(); ++i) {
            Component& component = *object->m_Components[i];
            if (component.m_IsCreated) continue;
            component.m_IsCreated = true;
            Guard(object->m_Name, [&] { component.OnCreate(); });
        }
    }
    if (!whole.m_IsDestroyed) whole.SetActive(whole.m_IsOn);
}

int World::BeginScene(const std::string& name)
{
    m_Scenes.push_back({++m_LastScene, name});
    m_SceneBegan = The<Clock>().Game();
    return m_LastScene;
}

void World::EndScene(int scene)
{
    std::erase_if(m_Scenes, [scene](const Scene& one) { return one.Id == scene; });
    for (size_t i = m_Roots.size(); i-- > 0;) {
        if (i < m_Roots.size() && m_Roots[i]->m_Scene == scene) m_Roots[i]->Destroy();
    }
}

void World::Keep(SceneObject& object) { object.m_Scene = 0; }
double World::Time() const { return The<Clock>().Game() - m_SceneBegan; }

SceneObject* World::Find(std::string_view nameOrPath) const
{
    const std::string_view rest = nameOrPath.starts_with('/') ? nameOrPath.substr(1) : nameOrPath;
    const size_t slash = rest.find('/');
    if (slash != rest.npos) {
        for (SceneObject* root : m_Roots) {
            if (!root->m_IsActive || root->m_Name != rest.substr(0, slash)) continue;
            SceneObject* found = root->Child(rest.substr(slash + 1));
            if (found && found->m_IsActive) return found;
        }
        return nullptr;
    }
    const auto search = [&](const auto& self, std::span<SceneObject* const> objects) -> SceneObject* {
        for (SceneObject* object : objects) {
            if (!object->m_IsActive) continue;
            if (object->m_Name == rest) return object;
            if (SceneObject* found = self(self, object->Children())) return found;
        }
        return nullptr;
    };
    return search(search, m_Roots);
}

std::vector<SceneObject*> World::AllTagged(Name tag) const
{
    std::vector<SceneObject*> found;
    const auto search = [&](const auto& self, std::span<SceneObject* const> objects) -> void {
        for (SceneObject* object : objects) {
            if (!object->m_IsActive) continue;
            if (object->m_Tag == tag) found.push_back(object);
            self(self, object->Children());
        }
    };
    search(search, m_Roots);
    return found;
}

SceneObject* World::FindTagged(Name tag) const
{
    const auto all = AllTagged(tag);
    return all.empty() ? nullptr : all.front();
}

void World::Frame(float realSeconds)
{
    Each("OnFrame", [&](Component& component, int64_t) { component.OnFrame(realSeconds); });
}

void World::Physics(float elapsed)
{
    Each("OnPhysics", [&](Component& component, int64_t step) {
        if (component.m_LiveSince < step) component.OnPhysics(elapsed);
    });
    The<engine::Physics>().Step(elapsed);
}

void World::Step(float elapsed)
{
    Each("OnStep", [&](Component& component, int64_t step) {
        if (component.m_LiveSince >= step) return; // made within this step: starts in the next
        if (!component.m_IsStarted) {
            component.m_IsStarted = true;
            component.OnStart();
        }
        if (component.m_IsLive) component.OnStep(elapsed);
    });
}

void World::Late(float elapsed)
{
    Each("OnLate", [&](Component& component, int64_t) {
        if (component.m_IsStarted) component.OnLate(elapsed);
    });
}

void World::EndFrame()
{
    std::vector<SceneObject*> destroyed;
    std::swap(destroyed, m_Destroyed);
    if (m_HasGaps && m_Walking == 0) Each("", [](Component&, int64_t) {});
    for (SceneObject* object : destroyed) delete object;
}

}
