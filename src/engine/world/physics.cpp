/*
 * Keeps the enabled colliders in a list and a search tree, finds which of them touch in each step,
 * and answers sphere and ray queries. A changed collider is only queued in the shared
 * PhysicsWorld; its world shape and tree entry are computed when a step or query next needs them.
 * A step moves the dynamic bodies, collects the contacts, compares them with those of the step
 * before, and then calls OnExit, OnEnter and OnStay. These hooks may disable or move colliders
 * during the reporting, so a contact that ends then is flagged and skipped, not erased.
 */
#include "engine/world/physics.h"

#include "engine/base/fields.h"
#include "engine/base/log.h"
#include "engine/base/services.h"
#include "engine/world/physics_inner.h"

namespace engine {

// Functions of Collider

Collider::Collider() : m_Proxy(new ColliderProxy) {}
// Defined here because the header only declares ColliderProxy, and unique_ptr needs the complete
// type to delete it.
Collider::~Collider() = default;

void Collider::SetTrigger(bool isTrigger)
{
    m_IsTrigger = isTrigger;
    MarkChanged();
}

void Collider::MarkChanged()
{
    // IsChanged keeps a collider from being queued twice. With Index below 0 it is not in the
    // world yet, and Add will queue it.
    if (!IsLive() || m_Proxy->IsChanged || m_Proxy->Index < 0) return;
    m_Proxy->IsChanged = true;
    The<Physics>().m_World->Changed.push_back(this);
}

Vec3 Collider::Nearest(Vec3 point) const
{
    // Changes are only queued, so they must be applied before WorldShape is read.
    if (IsLive()) The<Physics>().m_World->UpdateProxies();
    return ClosestPoint(m_Proxy->WorldShape, point);
}

void Collider::OnEnable() { The<Physics>().m_World->Add(*this); }
void Collider::OnDisable() { The<Physics>().m_World->Remove(*this); }
void Collider::Fields(Archive& a) { a("trigger", m_IsTrigger)("centre", m_Centre); }

void SphereCollider::Fields(Archive& a)
{
    Collider::Fields(a);
    a("radius", m_Radius);
}

// The absolute value keeps the radius positive for mirrored objects: radius 0.5 with scale (1, -2,
// 3) gives 1.5.
void SphereCollider::FillShape(Shape& shape, Vec3 scale) const
{
    const Vec3 sizes = Abs(scale);
    shape.Radius = m_Radius * std::max({sizes.X, sizes.Y, sizes.Z});
}

void CapsuleCollider::Fields(Archive& a)
{
    Collider::Fields(a);
    a("radius", m_Radius)("height", m_Height);
}

void CapsuleCollider::FillShape(Shape& shape, Vec3 scale) const
{
    const Vec3 sizes = Abs(scale);
    shape.Radius = m_Radius * std::max(sizes.X, sizes.Z);
    // The half length of the straight part, without the round ends: height 2 and radius 0.5 at
    // scale 1 give 0.5. If the ends alone are higher than the capsule, this is 0 and a sphere
    // remains.
    shape.HalfSize = {0, std::max(m_Height * sizes.Y / 2 - shape.Radius, 0.f), 0};
}

void BoxCollider::Fields(Archive& a)
{
    Collider::Fields(a);
    a("size", m_Size);
}

void BoxCollider::FillShape(Shape& shape, Vec3 scale) const
{
    shape.IsBox = true;
    shape.HalfSize = Abs(scale * m_Size) / 2;
}

// List and search tree of the enabled colliders

PhysicsWorld::PhysicsWorld() = default;
PhysicsWorld::~PhysicsWorld() = default;

void PhysicsWorld::Add(Collider& collider)
{
    ColliderProxy& proxy = ProxyOf(collider);
    proxy.EnableOrder = ++LastEnableOrder;
    proxy.Index = int(Live.size());
    // A bullet that is enabled again must not sweep from the place where it was disabled.
    proxy.HasLastPosition = false;
    Live.push_back(&collider);
    SceneObject& object = collider.Object();
    collider.m_Next = std::exchange(object.m_Colliders, &collider);
    // The shape and the tree leaf do not exist yet. The next UpdateProxies creates them.
    proxy.IsChanged = true;
    Changed.push_back(&collider);
}

void PhysicsWorld::Remove(Collider& collider)
{
    ColliderProxy& proxy = ProxyOf(collider);
    if (proxy.Index < 0) return;
    // Walks over the links instead of the colliders, so that the first collider of the object is
    // unlinked like any other.
    for (Collider** next = &collider.Object().m_Colliders; *next; next = &(*next)->m_Next) {
        if (*next != &collider) continue;
        *next = collider.m_Next;
        break;
    }
    // The last entry fills the gap, so nothing else has to shift: removing index 1 of 4 moves
    // entry 3 to index 1. Live therefore loses the order of enabling, which EnableOrder keeps. If
    // the collider is itself the last entry, the next line writes its own index, so Index may
    // become -1 only afterwards.
    Live[size_t(proxy.Index)] = Live.back();
    ProxyOf(*Live.back()).Index = proxy.Index;
    Live.pop_back();
    proxy.Index = -1;
    // Changed holds plain pointers; one left behind would be used by the next UpdateProxies.
    if (proxy.IsChanged) std::erase(Changed, &collider);
    proxy.IsChanged = false;
    if (proxy.Leaf) Tree.remove(std::exchange(proxy.Leaf, nullptr));
    if (Bodies) Bodies->Forget(collider);
    // Comes last because it runs OnExit hooks. By now the collider is out of the list and the
    // tree, so queries made in a hook do not find it.
    Forget(collider);
}

void PhysicsWorld::UpdateProxies()
{
    for (size_t i = 0; i < Changed.size(); ++i) UpdateProxy(*Changed[i]);
    Changed.clear();
}

void PhysicsWorld::UpdateProxy(Collider& collider)
{
    ColliderProxy& proxy = ProxyOf(collider);
    proxy.IsChanged = false;
    SceneObject& object = collider.Object();
    const Vec3 scale = object.Scale();
    // Starts from a default shape, because each FillShape sets only the fields that its kind of
    // collider needs.
    proxy.WorldShape = {};
    proxy.WorldShape.Turn(object.Rotation());
    // The centre is scaled, then rotated, then moved: centre (0, 1, 0) on an unrotated object at
    // (10, 0, 0) with scale 2 lands at (10, 2, 0).
    proxy.WorldShape.Centre = object.Position() + object.Rotation() * (scale * collider.m_Centre);
    collider.FillShape(proxy.WorldShape, scale);
    proxy.IsTrigger = collider.m_IsTrigger;
    proxy.IsDynamic = object.m_Body && object.m_Body->m_IsDynamic;
    proxy.Layer = 1u << object.Layer();
    static const LayerMask queryOnly = Layers("TransparentObj", "CameraBounds");
    proxy.IsBullet = proxy.Layer & BulletLayer();
    proxy.IsQueryOnly = proxy.Layer & queryOnly;
    proxy.Actor = &object;
    // Goes up to the root without stopping, so the topmost object with a collider wins. Colliders
    // with the same Actor, such as the parts of one character, do not touch each other.
    for (SceneObject* above = object.Parent(); above; above = above->Parent()) {
        if (above->m_HasCollider) proxy.Actor = above;
    }
    btDbvtVolume volume = Around(proxy.WorldShape.Centre, proxy.WorldShape.Extent());
    // A collider that has become a bullet leaves the tree. Other leaves get a margin of 0.1 when
    // they outgrow their box, so small moves leave the tree as it is. Boxes in the tree can thus
    // be too large, and callers must test the exact shape.
    if (proxy.Leaf && proxy.IsBullet)
        Tree.remove(std::exchange(proxy.Leaf, nullptr));
    else if (proxy.Leaf)
        Tree.update(proxy.Leaf, volume, 0.1f);
    else if (!proxy.IsBullet)
        proxy.Leaf = Tree.insert(volume, &collider);
    if (Bodies) Bodies->UpdateObstacle(collider);
}

// Search for contacts

namespace {

// Two solid colliders that are both not dynamic make no contact; at least one must be a trigger or
// dynamic.
bool CanTouch(const ColliderProxy& a, const ColliderProxy& b)
{
    if (a.IsQueryOnly || b.IsQueryOnly) return false;
    return (a.IsTrigger || b.IsTrigger || a.IsDynamic || b.IsDynamic) && a.Actor != b.Actor;
}

// Each collider has its own EnableOrder, so the two orders identify a pair. UpdateContacts needs
// the same order for sorting and for matching old and new contacts.
bool IsBefore(const Contact& a, const Contact& b)
{
    return a.OrderA != b.OrderA ? a.OrderA < b.OrderA : a.OrderB < b.OrderB;
}

}

void PhysicsWorld::FindContacts(Collider& collider)
{
    ColliderProxy& proxy = ProxyOf(collider);
    const Vec3 position = collider.Object().Position();
    // Only a bullet with a known last position is swept along its path. For all others the offset
    // is zero, and they are tested for overlap where they are.
    const Vec3 offset = proxy.IsBullet && proxy.HasLastPosition ? position - proxy.LastPosition : Vec3{};
    const Vec3 from = position - offset;
    proxy.LastPosition = position;
    proxy.HasLastPosition = true;
    const bool isSeeking = proxy.IsTrigger || proxy.IsDynamic;
    if ((!isSeeking && !proxy.IsBullet) || proxy.IsQueryOnly) return;

    constexpr float near = 0.03f; // dynamic bodies rest this far above the ground, in metres
    Shape shape = proxy.WorldShape;
    shape.Centre -= offset;
    // The box must cover the whole path: for a move of 4 along X, its centre lies 2 after the
    // start and it grows by 2 to each side. The tree holds no bullets, so two bullets never make a
    // contact.
    const Vec3 reach = Abs(offset) / 2;
    Within(Around(shape.Centre + offset / 2, shape.Extent() + reach + Vec3{near, near, near}), [&](Collider& other) {
        const ColliderProxy& its = ProxyOf(other);
        if (&other == &collider || !CanTouch(proxy, its)) return;
        // This contact is reported when FindContacts runs for `other`, so that it is not reported twice.
        if (!proxy.IsBullet && (its.IsTrigger || its.IsDynamic) && its.EnableOrder < proxy.EnableOrder) return;
        float when = 0;
        if (offset == Vec3{}) {
            const bool areSolid = !proxy.IsTrigger && !its.IsTrigger;
            // Two solid colliders with a gap of 0.02 count as touching, but a trigger must really
            // reach the other shape.
            if (SignedDistance(shape, its.WorldShape) > (areSolid ? near : 0)) return;
        } else {
            when = Sweep(shape, offset, its.WorldShape);
            if (when > 1) return;
        }
        const bool isOlder = proxy.EnableOrder < its.EnableOrder;
        Contact contact;
        contact.A = isOlder ? &collider : &other;
        contact.B = isOlder ? &other : &collider;
        contact.OrderA = std::min(proxy.EnableOrder, its.EnableOrder);
        contact.OrderB = std::max(proxy.EnableOrder, its.EnableOrder);
        contact.ImpactTime = when;
        if (offset != Vec3{}) {
            contact.Mover = &collider;
            contact.Position = from + offset * when;
        }
        Touching.push_back(contact);
    });
}

void PhysicsWorld::UpdateContacts()
{
    UpdateProxies();
    // Ended now holds the contacts of the last step, still sorted, which the matching below relies
    // on.
    std::swap(Ended, Touching);
    Touching.clear();
    for (Collider* collider : Live) {
        ProxyOf(*collider).Contacts.clear();
        FindContacts(*collider);
    }
    std::sort(Touching.begin(), Touching.end(), IsBefore);

    // Contacts that continue keep their flags. All other contacts have ended.
    size_t next = 0;
    for (Contact& contact : Touching) {
        while (next < Ended.size() && IsBefore(Ended[next], contact)) ++next;
        // With old pairs (1, 4), (2, 3) and new pairs (2, 3), (2, 5), the pair (2, 3) keeps its
        // flags, (2, 5) is new, and (1, 4) stays in Ended for OnExit. An old contact that was
        // already over is not continued, so its pair enters again.
        if (next == Ended.size() || IsBefore(contact, Ended[next]) || Ended[next].IsOver) continue;
        contact.HasEnteredA = Ended[next].HasEnteredA;
        contact.HasEnteredB = Ended[next].HasEnteredB;
        Ended[next].IsOver = true;
    }
    std::erase_if(Ended, [](const Contact& contact) { return contact.IsOver; });
    // Pointers are taken only now because sorting and erasing move the contacts. Neither vector
    // may change its size while hooks run.
    for (auto* contacts : {&Ended, &Touching}) {
        for (Contact& contact : *contacts) {
            for (const Collider* side : {contact.A, contact.B}) ProxyOf(*side).Contacts.push_back(&contact);
        }
    }
    for (Contact& contact : Ended) CallHooks(contact, &Component::OnExit);

    // Report the contacts of each bullet in the order of its path, and all others in the order in which their
    // colliders were enabled.
    Order.clear();
    for (Contact& contact : Touching) {
        const bool isMoverB = contact.Mover && contact.Mover == contact.B;
        // Bullet 7 that hits collider 2 at 0.6 and collider 3 at 0.2 gives the keys (7, 0.6) and
        // (7, 0.2), so collider 3 is reported first. Equal keys are ordered by address, which is
        // the order in Touching.
        Order.emplace_back(isMoverB ? contact.OrderB : contact.OrderA, contact.ImpactTime, &contact);
    }
    std::sort(Order.begin(), Order.end());
    for (const auto& [age, when, contact] : Order) {
        if (contact->IsOver) continue;
        if (contact->HasEnteredA && contact->HasEnteredB) {
            CallHooks(*contact, &Component::OnStay);
        } else if (!contact->Mover) {
            CallHooks(*contact, &Component::OnEnter);
        } else {
            // While OnEnter runs, the bullet is at the point of contact. Then it continues its flight, unless OnEnter
            // has hidden or moved it.
            Collider& mover = *contact->Mover;
            const Ref<SceneObject> object = &mover.Object();
            object->SetPosition(contact->Position);
            // Read back instead of using contact->Position, so that rounding in the object's
            // transform is not taken for a move by OnEnter.
            const Vec3 at = object->Position();
            CallHooks(*contact, &Component::OnEnter);
            // `object` is tested first, so that `mover` is not used after OnEnter has destroyed
            // its object.
            if (!object || !mover.IsLive()) continue;
            if (object->Position() == at) {
                // FindContacts stored the end of this step's path in LastPosition.
                object->SetPosition(ProxyOf(mover).LastPosition);
                continue;
            }
            // The next sweep starts at the new place and does not cross the jump. Contacts further
            // along the old path that have not been reported no longer happen.
            ProxyOf(mover).LastPosition = object->Position();
            for (Contact* other : ProxyOf(mover).Contacts) {
                if (other->Mover == &mover && !other->HasEnteredA) other->IsOver = true;
            }
        }
    }
}

void PhysicsWorld::CallHooks(Contact& contact, void (Component::*hook)(Collider&))
{
    const bool isExit = hook == &Component::OnExit;
    for (const bool isA : {true, false}) {
        bool& hasEntered = isA ? contact.HasEnteredA : contact.HasEnteredB;
        if (contact.IsOver || (isExit && !hasEntered)) continue;
        // Set before the hook runs: if the hook disables a collider, Forget reads these flags to
        // decide who still needs OnExit, and no side gets it twice.
        hasEntered = !isExit;
        CallHooksOf(isA ? *contact.A : *contact.B, isA ? *contact.B : *contact.A, hook, isExit ? nullptr : &contact);
    }
}

void PhysicsWorld::CallHooksOf(Collider& side, Collider& other, void (Component::*hook)(Collider&),
                               const Contact* contact)
{
    const char* name = hook == &Component::OnEnter ? "OnEnter" : hook == &Component::OnStay ? "OnStay" : "OnExit";
    CallEach(side.Object().Components(), [&](Component& component) {
        // When a component ends the contact, the remaining ones are not told of it. OnExit passes
        // no contact and so reaches every live component.
        if (component.IsLive() && !(contact && contact->IsOver))
            TryCall(Hook{component, name}, [&] { (component.*hook)(other); });
    });
}

void PhysicsWorld::Forget(Collider& collider)
{
    std::vector<Contact*>& contacts = ProxyOf(collider).Contacts;
    for (size_t i = 0; i < contacts.size(); ++i) { // by index: OnExit may disable the collider and clear `contacts`
        Contact& contact = *contacts[i];
        // Marked as over before the hook, so that a nested Forget or a running UpdateContacts
        // skips it. Only the other collider gets OnExit.
        if (std::exchange(contact.IsOver, true)) continue;
        const bool isA = contact.A == &collider;
        if (isA ? contact.HasEnteredB : contact.HasEnteredA)
            CallHooksOf(isA ? *contact.B : *contact.A, collider, &Component::OnExit, nullptr);
    }
    contacts.clear();
}

// Functions of Physics

Physics::Physics() : m_World(new PhysicsWorld) {}
Physics::~Physics() = default;

void Physics::Step(float elapsed)
{
    if (m_World->Bodies) {
        // The simulation needs current obstacles, which UpdateProxy passes on. Contacts come after
        // it, so that they see the moved bodies.
        m_World->UpdateProxies();
        m_World->Bodies->Step(elapsed);
    }
    m_World->UpdateContacts();
}

int Physics::FindInSphere(Vec3 centre, float radius, LayerMask layers, std::span<Collider*> found,
                          engine::ColliderFilter filter)
{
    auto& hits = m_World->Hits;
    hits.clear();
    radius = std::max(radius, 0.f);
    const btDbvtVolume box = Around(centre, {radius, radius, radius});
    m_World->Query(box, layers, filter, [&](Collider& collider, const ColliderProxy& proxy) {
        if (SignedDistance(proxy.WorldShape, centre) <= radius) hits.push_back({proxy.EnableOrder, &collider});
    });
    const size_t count = std::min(hits.size(), found.size());
    const auto end = hits.begin() + long(count);
    // Brings the `count` oldest hits to the front, then only these are sorted: orders 9, 2, 7, 4,
    // 1 with room for 3 give 1, 2, 4.
    std::nth_element(hits.begin(), end, hits.end()); // with std::sort, faster than std::partial_sort
    std::sort(hits.begin(), end);
    for (size_t i = 0; i < count; ++i) found[i] = hits[i].second;
    std::fill(found.begin() + long(count), found.end(), nullptr);
    return int(count);
}

Collider* Physics::NearestCollider(Vec3 centre, float radius, LayerMask layers, engine::ColliderFilter filter)
{
    Collider* nearest = nullptr;
    float min = std::max(radius, 0.f);
    const btDbvtVolume box = Around(centre, {min, min, min});
    m_World->Query(box, layers, filter, [&](Collider& collider, const ColliderProxy& proxy) {
        // Inside a collider the gap counts as 0. `min` shrinks with each better hit, and on equal
        // gaps the older collider wins, whatever order the tree returns them in.
        const float gap = std::max(SignedDistance(proxy.WorldShape, centre), 0.f);
        if (gap > min || (nearest && gap == min && proxy.EnableOrder > PhysicsWorld::ProxyOf(*nearest).EnableOrder))
            return;
        nearest = &collider;
        min = gap;
    });
    return nearest;
}

std::vector<RayHit> Physics::RayCastAll(Vec3 from, Vec3 direction, float length, LayerMask layers,
                                        engine::ColliderFilter filter)
{
    std::vector<RayHit> hits;
    const Vec3 offset = Normalize(direction) * std::max(length, 0.f);
    Shape point;
    point.Centre = from;
    const btDbvtVolume box = Around(from + offset / 2, Abs(offset) / 2);
    m_World->Query(box, layers, filter, [&](Collider& collider, const ColliderProxy& proxy) {
        // Colliders that contain the start of the ray are not hit.
        if (SignedDistance(proxy.WorldShape, from) <= 0) return;
        const float when = engine::Sweep(point, offset, proxy.WorldShape);
        // `when` is a part of the path: 0.25 on a ray of 10 metres is a hit at 2.5 metres.
        if (when <= 1) hits.push_back({&collider, from + offset * when, Length(offset) * when});
    });
    std::sort(hits.begin(), hits.end(), [](const RayHit& a, const RayHit& b) {
        if (a.Distance != b.Distance) return a.Distance < b.Distance;
        return PhysicsWorld::ProxyOf(*a.Collider).EnableOrder < PhysicsWorld::ProxyOf(*b.Collider).EnableOrder;
    });
    return hits;
}

std::optional<RayHit> Physics::RayCast(Vec3 from, Vec3 direction, float length, LayerMask layers,
                                       engine::ColliderFilter filter)
{
    const auto hits = RayCastAll(from, direction, length, layers, filter);
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}

}
