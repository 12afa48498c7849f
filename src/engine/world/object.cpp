/*
 * Builds the tree of scene objects and carries changes of activity, transform and lifetime from a
 * parent down to its children. An object owns its components and children, and World keeps the
 * roots, the search lists and the destroyed objects. World transforms are calculated only when
 * read: setters store local values and mark the subtree as outdated. While a scene or template is
 * being created, activation and OnCreate are held back. Destruction first deactivates the subtree,
 * then ends its life, then leaves the memory to World.
 */
#include "engine/world/object.h"

#include "engine/base/log.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"

#include <mutex>

namespace engine {

namespace {
// Protected by a lock, because the packer reads files in several threads and each may use a new layer.
struct LayerNames {
    std::mutex Lock;
    // The index of a name is its layer number, so names must never be removed or reordered.
    std::vector<Name> All{"Default"};
};
LayerNames& KnownLayers()
{
    static LayerNames names;
    return names;
}
}

int LayerNumber(Name layer)
{
    const std::lock_guard lock(KnownLayers().Lock);
    auto& names = KnownLayers().All;
    const auto found = std::find(names.begin(), names.end(), layer);
    if (found != names.end()) return int(found - names.begin());
    // A LayerMask has 32 bits, one per layer, so number 31 is the last that fits.
    if (names.size() == 32) Fail("layer {0} cannot be added: 32 layers exist already", layer);
    names.push_back(layer);
    return int(names.size()) - 1;
}

Name LayerName(int number)
{
    const std::lock_guard lock(KnownLayers().Lock);
    // The name is copied while the lock is held, because push_back in another thread can move the
    // list. An unassigned number throws.
    return KnownLayers().All.at(size_t(number));
}

void LogException(const Hook& hook, const std::exception* error)
{
    const std::string origin = Format("{0}.{1}", TypeName(typeid(hook.Component)), hook.Name);
    WriteOnce(Level::Error, origin, ErrorText(error), hook.Component.Object().Path());
}

void Component::SetEnabled(bool isEnabled)
{
    if (m_IsEnabled == isEnabled) return;
    m_IsEnabled = isEnabled;
    // Before creation has finished, only the flag is stored.
    if (!m_IsCreated) return;
    if (isEnabled && m_Object->m_IsActive)
        The<World>().Add(*this);
    else
        The<World>().Remove(*this);
}

SceneObject::SceneObject(std::string name, SceneObject* parent) : m_Name(std::move(name)), m_Parent(parent)
{
    if (!parent) return;
    parent->m_Children.push_back(this);
    m_Scene = parent->m_Scene;
    m_Layer = parent->m_Layer;
    // The world values must first be calculated from the parent. A root starts with equal local
    // and world values.
    m_IsTransformStale = true;
}

SceneObject::~SceneObject()
{
    // Children do not unlink themselves here, so the list stays unchanged during the loop.
    for (SceneObject* child : m_Children) delete child;
}

// Returns false and logs an error if the object is destroyed. Changes would add it to the search lists again.
bool SceneObject::CanChange(const char* what) const
{
    if (m_IsDestroyed) LogMisuse(Format("{0} of the destroyed object {1} was changed", what, m_Name));
    return !m_IsDestroyed;
}

void SceneObject::SetName(std::string_view name)
{
    if (m_Name != name && CanChange("the name")) The<World>().Rename(*this, name);
}

void SceneObject::SetTag(engine::Name tag)
{
    if (!CanChange("the tag")) return;
    // Leaves the search lists while the old tag is still set, then enters them with the new one.
    The<World>().RemoveFromSearch(*this);
    m_Tag = tag;
    The<World>().AddToSearch(*this);
}

void SceneObject::SetLayer(int layer, bool withChildren)
{
    m_Layer = layer;
    InvalidateColliders();
    if (!withChildren) return;
    for (SceneObject* child : m_Children) child->SetLayer(layer, true);
}

void SceneObject::SetActive(bool isOn)
{
    m_IsSelfActive = isOn;
    // A child switched on under an inactive parent stays inactive. UpdateActive reads its switch
    // once the parent becomes active.
    if (!m_IsCreating) UpdateActive(isOn && !m_IsDestroyed && (!m_Parent || m_Parent->m_IsActive));
}

void SceneObject::UpdateActive(bool isActive)
{
    if (m_IsActive == isActive) return;
    m_IsActive = isActive;
    World& world = The<World>();
    CallEach(m_Components, [&](Component& component) {
        // The nested call has already handled all components and children, so going on would undo
        // its result.
        if (m_IsActive != isActive) return; // a component has changed the active state back
        if (isActive) {
            // The scope is open before the component goes live and closes only after it has been
            // removed.
            component.m_Scope.Begin();
            if (component.m_IsEnabled && component.m_IsCreated) world.Add(component);
        } else {
            world.Remove(component);
            component.m_Scope.End();
        }
    });
    CallEach(m_Children, [&](SceneObject& child) {
        if (m_IsActive == isActive) child.UpdateActive(isActive && child.m_IsSelfActive);
    });
}

const SceneObject& SceneObject::UpdateTransform() const
{
    if (!m_IsTransformStale) return *this;
    m_IsTransformStale = false;
    if (!m_Parent) {
        m_Position = m_LocalPosition;
        m_Rotation = m_LocalRotation;
        m_Scale = m_LocalScale;
    } else {
        const SceneObject& parent = m_Parent->UpdateTransform();
        m_Rotation = parent.m_Rotation * m_LocalRotation;
        m_Scale = parent.m_Scale * m_LocalScale;
        // Example without rotation: parent at x = 10 with scale 2 and local x = 1 gives 10 + 2 * 1
        // = 12.
        m_Position = parent.m_Position + parent.m_Rotation * (parent.m_Scale * m_LocalPosition);
    }
    return *this;
}

void SceneObject::InvalidateColliders()
{
    for (Collider* collider = m_Colliders; collider; collider = collider->m_Next) collider->MarkChanged();
}

void SceneObject::InvalidateTransform()
{
    // Does not stop at objects that are already outdated: their version must still change and
    // their colliders must be marked again.
    ++m_TransformVersion;
    m_IsTransformStale = true;
    InvalidateColliders();
    for (SceneObject* child : m_Children) child->InvalidateTransform();
}

void SceneObject::SetLocalPosition(Vec3 position)
{
    m_LocalPosition = position;
    InvalidateTransform();
}
void SceneObject::SetLocalRotation(const Quat& rotation)
{
    m_LocalRotation = rotation;
    InvalidateTransform();
}
void SceneObject::SetLocalScale(Vec3 scale)
{
    m_LocalScale = scale;
    InvalidateTransform();
}

namespace {
// Division by 0 returns the value unchanged. So the child of a parent with scale 0 has the right size when the parent
// grows.
Vec3 Divide(Vec3 a, Vec3 b) { return {a.X / (b.X ? b.X : 1), a.Y / (b.Y ? b.Y : 1), a.Z / (b.Z ? b.Z : 1)}; }
}

void SceneObject::SetPosition(Vec3 position)
{
    // Reverses the calculation in UpdateTransform: world x = 12 under a parent at 10 with scale 2
    // gives (12 - 10) / 2 = 1.
    SetLocalPosition(
        m_Parent ? Divide(m_Parent->Rotation().Inverse() * (position - m_Parent->Position()), m_Parent->Scale())
                 : position);
}
void SceneObject::SetRotation(const Quat& rotation)
{
    SetLocalRotation(m_Parent ? m_Parent->Rotation().Inverse() * rotation : rotation);
}
void SceneObject::SetScale(Vec3 scale) { SetLocalScale(m_Parent ? Divide(scale, m_Parent->Scale()) : scale); }
Matrix SceneObject::ToWorld() const { return Matrix::Of(Position(), Rotation(), Scale()); }

void SceneObject::LookAt(Vec3 point)
{
    // A point closer than 0.00001 gives no usable direction, so the rotation is kept.
    if (const Vec3 offset = point - Position(); LengthSquared(offset) > 1e-10f) SetRotation(LookRotation(offset));
}

void SceneObject::Turn(float degrees, Vec3 axis)
{
    // Multiplying on the right turns around the object's own axis. Normalizing stops rounding
    // errors from building up over many turns.
    SetLocalRotation(Normalize(m_LocalRotation * AngleAxis(degrees, axis)));
}

void SceneObject::SetParent(SceneObject* parent, engine::Keep keep)
{
    if (parent == m_Parent || !CanChange("the parent") || (parent && !parent->CanChange("a child"))) return;
    // Starts at the new parent itself, so this also catches an object being its own parent. A
    // cycle would make Path and UpdateTransform recurse forever. Nothing has been changed yet when
    // this fails.
    for (const SceneObject* above = parent; above; above = above->m_Parent) {
        if (above == this) Fail("{0} cannot be its own parent", Path());
    }
    // Must be read before relinking, as these values are calculated through the old parent.
    const Vec3 position = Position(), scale = Scale();
    const Quat rotation = Rotation();
    std::erase(m_Parent ? m_Parent->m_Children : The<World>().m_Roots, this);
    m_Parent = parent;
    (parent ? parent->m_Children : The<World>().m_Roots).push_back(this);
    if (keep == engine::Keep::World) {
        SetScale(scale);
        SetRotation(rotation);
        SetPosition(position);
    } else {
        // The local values stay, but they now give a different world position.
        InvalidateTransform();
    }
    if (!m_IsCreating) UpdateActive(m_IsSelfActive && !m_IsDestroyed && (!parent || parent->m_IsActive));
}

SceneObject* SceneObject::Find(std::string_view nameOrPath) const
{
    const size_t slash = nameOrPath.find('/');
    const std::string_view first = nameOrPath.substr(0, slash);
    // Each part before a slash matches a direct child only, but the last part is searched at all
    // depths: "A/B" also finds A/C/B. With two children named A, only the first is tried.
    if (slash != nameOrPath.npos) {
        SceneObject* next = nullptr;
        if (first == "..") next = m_Parent;
        for (SceneObject* child : m_Children) {
            if (!next && child->m_Name == first) next = child;
        }
        return next ? next->Find(nameOrPath.substr(slash + 1)) : nullptr;
    }
    if (first == "..") return m_Parent;
    for (SceneObject* child : m_Children) {
        if (child->m_Name == first) return child;
        // Searches the whole subtree of a child before its next sibling, so a deeper match can win
        // over a direct child further on.
        if (SceneObject* found = child->Find(first)) return found;
    }
    return nullptr;
}

std::string SceneObject::Path() const { return m_Parent ? m_Parent->Path() + "/" + m_Name : m_Name; }

Component& SceneObject::Add(std::unique_ptr<Component> component)
{
    Component& added = *component;
    added.m_Object = this;
    m_HasCollider |= dynamic_cast<Collider*>(&added) != nullptr;
    if (!m_IsActive) added.m_Scope.End();
    m_Components.push_back(std::move(component));
    if (m_IsCreating) return added;
    // Set before OnCreate, so that SetEnabled already takes effect inside it. The flags are read
    // again afterwards.
    added.m_IsCreated = true;
    TryCall(Hook{added, "OnCreate"}, [&] { added.OnCreate(); });
    if (m_IsActive && added.m_IsEnabled) The<World>().Add(added);
    return added;
}

bool SceneObject::Call(engine::Name operation, const CallValues& values)
{
    bool isAnswered = false;
    CallEach(m_Components, [&](Component& component) {
        // Every component is called, even after one has handled the operation.
        TryCall(Hook{component, "OnCall"}, [&] { isAnswered |= component.OnCall(operation, values); });
    });
    if (!isAnswered) LogOnce(Level::Warning, "{0}: no component handles {1}", m_Name, operation);
    return isAnswered;
}

void SceneObject::Destroy()
{
    if (m_IsDestroyed) return;
    // Set first, so that SetActive called from a callback cannot activate the object again.
    m_IsDestroyed = true;
    UpdateActive(false);
    End();
    std::erase(m_Parent ? m_Parent->m_Children : The<World>().m_Roots, this);
    m_Parent = nullptr;
    // Only the top object is queued, since its destructor deletes the children. End has marked
    // them as destroyed, so a later Destroy on a child returns at once and cannot queue it a
    // second time.
    The<World>().m_Destroyed.push_back(this);
}

void SceneObject::End()
{
    m_IsDestroyed = true;
    CallEach(m_Components, [](Component& component) {
        if (component.m_IsCreated) TryCall(Hook{component, "OnDestroy"}, [&] { component.OnDestroy(); });
        component.EndLife();
    });
    The<World>().RemoveFromSearch(*this);
    EndLife();
    CallEach(m_Children, [](SceneObject& child) { child.End(); });
}

void SceneObject::BeginUse()
{
    // Only the first use records the switch, so later uses return to the original state and not to
    // the one the last use left.
    if (!std::exchange(m_HasFirstUse, true)) m_WasOn = m_IsSelfActive;
    RefTarget::BeginUse();
    for (const auto& component : m_Components) component->BeginUse();
    for (SceneObject* child : m_Children) child->BeginUse();
}

void SceneObject::Reset()
{
    CallEach(m_Components, [](Component& component) {
        TryCall(Hook{component, "OnReset"}, [&] { component.OnReset(); });
        // Follows OnReset, so the component is still in use during the callback.
        component.EndUse();
    });
    EndUse();
    CallEach(m_Children, [](SceneObject& child) {
        child.Reset();
        // Restores the switches of the children only; the object's own switch is left to the
        // caller. A child added after the first BeginUse has no recorded state and keeps its
        // switch.
        if (child.m_HasFirstUse) child.SetActive(child.m_WasOn);
    });
}

void SceneObject::ThrowMissing(const std::string& component) const { Fail("{0} has no {1}", Path(), component); }

}
