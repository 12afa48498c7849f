#include "engine/world/physics.h"

#include "engine/base/fields.h"
#include "engine/base/log.h"
#include "engine/base/services.h"
#include "engine/world/physics_inner.h"

namespace engine {

// Functions of Collider

Collider::Collider() : m_Proxy(new ColliderProxy) {}
Collider::~Collider() = default;

void Collider::SetTrigger(bool isTrigger)
{
    m_IsTrigger = isTrigger;
    Changed();
}

void Collider::Changed()
{
    if (!IsLive() || m_Proxy->IsChanged || m_Proxy->Place < 0) return;
    m_Proxy->IsChanged = true;
    The<Physics>().m_World->Changed.push_back(this);
}

Vec3 Collider::Nearest(Vec3 point) const
{
    if (IsLive()) The<Physics>().m_World->UpdateProxies();
    return NearestIn(m_Proxy->Form, point);
}

void Collider::OnEnable() { The<Physics>().m_World->Add(*this); }
void Collider::OnDisable() { The<Physics>().m_World->Remove(*this); }
void Collider::Fields(Archive& a) { a("trigger", m_IsTrigger)("centre", m_Centre); }

void SphereCollider::Fields(Archive& a)
{
    Collider::Fields(a);
    a("radius", m_Radius);
}

void SphereCollider::Form(Shape& shape, Vec3 scale) const
{
    const Vec3 sizes = Abs(scale);
    shape.Radius = m_Radius * std::max({sizes.X, sizes.Y, sizes.Z});
}

void CapsuleCollider::Fields(Archive& a)
{
    Collider::Fields(a);
    a("radius", m_Radius)("height", m_Height);
}

void CapsuleCollider::Form(Shape& shape, Vec3 scale) const
{
    const Vec3 sizes = Abs(scale);
    shape.Radius = m_Radius * std::max(sizes.X, sizes.Z);
    shape.Half = {0, std::max(m_Height * sizes.Y / 2 - shape.Radius, 0.f), 0};
}

void BoxCollider::Fields(Archive& a)
{
    Collider::Fields(a);
    a("size", m_Size);
}

void BoxCollider::Form(Shape& shape, Vec3 scale) const
{
    shape.IsBox = true;
    shape.Half = Abs(scale * m_Size) / 2;
}

// List and search tree of the enabled colliders

PhysicsWorld::PhysicsWorld() = default;
PhysicsWorld::~PhysicsWorld() = default;

void PhysicsWorld::Add(Collider& collider)
{
    ColliderProxy& proxy = Of(collider);
    proxy.Age = ++LastAge;
    proxy.Place = int(Live.size());
    proxy.HasLastPosition = false;
    Live.push_back(&collider);
    SceneObject& object = collider.Object();
    collider.m_Next = std::exchange(object.m_Colliders, &collider);
    proxy.IsChanged = true;
    Changed.push_back(&collider);
}

void PhysicsWorld::Remove(Collider& collider)
{
    ColliderProxy& proxy = Of(collider);
    if (proxy.Place < 0) return;
    for (Collider** next = &collider.Object().m_Colliders; *next; next = &(*next)->m_Next) {
        if (*next != &collider) continue;
        *next = collider.m_Next;
        break;
    }
    Live[size_t(proxy.Place)] = Live.back();
    Of(*Live.back()).Place = proxy.Place;
    Live.pop_back();
    proxy.Place = -1;
    if (proxy.IsChanged) std::erase(Changed, &collider);
    proxy.IsChanged = false;
    if (proxy.Leaf) Tree.remove(std::exchange(proxy.Leaf, nullptr));
    if (Bodies) Bodies->Forget(collider);
    Forget(collider);
}

void PhysicsWorld::UpdateProxies()
{
    for (size_t i = 0; i < Changed.size(); ++i) UpdateProxy(*Changed[i]);
    Changed.clear();
}

void PhysicsWorld::UpdateProxy(Collider& collider)
{
    ColliderProxy& proxy = Of(collider);
    proxy.IsChanged = false;
    SceneObject& object = collider.Object();
    const Vec3 scale = object.Scale();
    proxy.Form = {};
    proxy.Form.Turn(object.Rotation());
    proxy.Form.Place = object.Position() + object.Rotation() * (scale * collider.m_Centre);
    collider.Form(proxy.Form, scale);
    proxy.IsTrigger = collider.m_IsTrigger;
    proxy.IsFree = object.m_Body && object.m_Body->m_IsFree;
    proxy.Layer = 1u << object.Layer();
    static const LayerMask queryOnly = Layers("TransparentObj", "CameraBounds");
    proxy.IsBullet = proxy.Layer & BulletLayer();
    proxy.IsQueryOnly = proxy.Layer & queryOnly;
    proxy.Actor = &object;
    for (SceneObject* above = object.Parent(); above; above = above->Parent()) {
        if (above->m_HasCollider) proxy.Actor = above;
    }
    btDbvtVolume volume = Around(proxy.Form.Place, proxy.Form.Extent());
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

bool CanTouch(const ColliderProxy& a, const ColliderProxy& b)
{
    if (a.IsQueryOnly || b.IsQueryOnly) return false;
    return (a.IsTrigger || b.IsTrigger || a.IsFree || b.IsFree) && a.Actor != b.Actor;
}

bool IsBefore(const Contact& a, const Contact& b) { return a.AgeA != b.AgeA ? a.AgeA < b.AgeA : a.AgeB < b.AgeB; }

}

void PhysicsWorld::Find(Collider& collider)
{
    ColliderProxy& proxy = Of(collider);
    const Vec3 place = collider.Object().Position();
    const Vec3 way = proxy.IsBullet && proxy.HasLastPosition ? place - proxy.LastPosition : Vec3{};
    const Vec3 from = place - way;
    proxy.LastPosition = place;
    proxy.HasLastPosition = true;
    const bool isSeeking = proxy.IsTrigger || proxy.IsFree;
    if ((!isSeeking && !proxy.IsBullet) || proxy.IsQueryOnly) return;

    constexpr float near = 0.03f; // free bodies rest this far above the ground, in metres
    Shape shape = proxy.Form;
    shape.Place -= way;
    const Vec3 reach = Abs(way) / 2;
    Within(Around(shape.Place + way / 2, shape.Extent() + reach + Vec3{near, near, near}), [&](Collider& other) {
        const ColliderProxy& its = Of(other);
        if (&other == &collider || !CanTouch(proxy, its)) return;
        // This contact is reported when Find runs for `other`, so that it is not reported twice.
        if (!proxy.IsBullet && (its.IsTrigger || its.IsFree) && its.Age < proxy.Age) return;
        float when = 0;
        if (way == Vec3{}) {
            const bool areSolid = !proxy.IsTrigger && !its.IsTrigger;
            if (Gap(shape, its.Form) > (areSolid ? near : 0)) return;
        } else {
            when = Sweep(shape, way, its.Form);
            if (when > 1) return;
        }
        const bool isOlder = proxy.Age < its.Age;
        Contact contact;
        contact.A = isOlder ? &collider : &other;
        contact.B = isOlder ? &other : &collider;
        contact.AgeA = std::min(proxy.Age, its.Age);
        contact.AgeB = std::max(proxy.Age, its.Age);
        contact.When = when;
        if (way != Vec3{}) {
            contact.Mover = &collider;
            contact.At = from + way * when;
        }
        Touching.push_back(contact);
    });
}

void PhysicsWorld::Contacts()
{
    UpdateProxies();
    std::swap(Ended, Touching);
    Touching.clear();
    for (Collider* collider : Live) {
        Of(*collider).Contacts.clear();
        Find(*collider);
    }
    std::sort(Touching.begin(), Touching.end(), IsBefore);

    // Contacts that continue keep their flags. All other contacts have ended.
    size_t next = 0;
    for (Contact& contact : Touching) {
        while (next < Ended.size() && IsBefore(Ended[next], contact)) ++next;
        if (next == Ended.size() || IsBefore(contact, Ended[next]) || Ended[next].IsOver) continue;
        contact.HasEnteredA = Ended[next].HasEnteredA;
        contact.HasEnteredB = Ended[next].HasEnteredB;
        Ended[next].IsOver = true;
    }
    std::erase_if(Ended, [](const Contact& contact) { return contact.IsOver; });
    for (auto* contacts : {&Ended, &Touching}) {
        for (Contact& contact : *contacts) {
            for (const Collider* side : {contact.A, contact.B}) Of(*side).Contacts.push_back(&contact);
        }
    }
    for (Contact& contact : Ended) CallHooks(contact, &Component::OnExit);

    // Report the contacts of each bullet in the order of its path, and all others in the order in which their
    // colliders were enabled.
    Order.clear();
    for (Contact& contact : Touching) {
        const bool isMoverB = contact.Mover && contact.Mover == contact.B;
        Order.emplace_back(isMoverB ? contact.AgeB : contact.AgeA, contact.When, &contact);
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
            object->SetPosition(contact->At);
            const Vec3 at = object->Position();
            CallHooks(*contact, &Component::OnEnter);
            if (!object || !mover.IsLive()) continue;
            if (object->Position() == at) {
                object->SetPosition(Of(mover).LastPosition);
                continue;
            }
            Of(mover).LastPosition = object->Position();
            for (Contact* other : Of(mover).Contacts) {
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
        hasEntered = !isExit;
        CallHooksOf(isA ? *contact.A : *contact.B, isA ? *contact.B : *contact.A, hook, isExit ? nullptr : &contact);
    }
}

void PhysicsWorld::CallHooksOf(Collider& side, Collider& other, void (Component::*hook)(Collider&),
                               const Contact* contact)
{
    const char* name = hook == &Component::OnEnter ? "OnEnter" : hook == &Component::OnStay ? "OnStay" : "OnExit";
    CallEach(side.Object().Components(), [&](Component& component) {
        if (component.IsLive() && !(contact && contact->IsOver))
            Guard(Hook{component, name}, [&] { (component.*hook)(other); });
    });
}

void PhysicsWorld::Forget(Collider& collider)
{
    std::vector<Contact*>& contacts = Of(collider).Contacts;
    for (size_t i = 0; i < contacts.size(); ++i) { // by index: OnExit may disable the collider and clear `contacts`
        Contact& contact = *contacts[i];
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
        m_World->UpdateProxies();
        m_World->Bodies->Step(elapsed);
    }
    m_World->Contacts();
}

int Physics::Sphere(Vec3 centre, float radius, LayerMask layers, std::span<Collider*> found, engine::Which which)
{
    auto& hits = m_World->Hits;
    hits.clear();
    radius = std::max(radius, 0.f);
    const btDbvtVolume box = Around(centre, {radius, radius, radius});
    m_World->Query(box, layers, which, [&](Collider& collider, const ColliderProxy& proxy) {
        if (Gap(proxy.Form, centre) <= radius) hits.push_back({proxy.Age, &collider});
    });
    const size_t count = std::min(hits.size(), found.size());
    const auto end = hits.begin() + long(count);
    std::nth_element(hits.begin(), end, hits.end()); // with std::sort, faster than std::partial_sort
    std::sort(hits.begin(), end);
    for (size_t i = 0; i < count; ++i) found[i] = hits[i].second;
    std::fill(found.begin() + long(count), found.end(), nullptr);
    return int(count);
}

Collider* Physics::Nearest(Vec3 centre, float radius, LayerMask layers, engine::Which which)
{
    Collider* nearest = nullptr;
    float least = std::max(radius, 0.f);
    const btDbvtVolume box = Around(centre, {least, least, least});
    m_World->Query(box, layers, which, [&](Collider& collider, const ColliderProxy& proxy) {
        const float gap = std::max(Gap(proxy.Form, centre), 0.f);
        if (gap > least || (nearest && gap == least && proxy.Age > PhysicsWorld::Of(*nearest).Age)) return;
        nearest = &collider;
        least = gap;
    });
    return nearest;
}

std::vector<RayHit> Physics::RayAll(Vec3 from, Vec3 direction, float length, LayerMask layers, engine::Which which)
{
    std::vector<RayHit> hits;
    const Vec3 way = Normalize(direction) * std::max(length, 0.f);
    Shape point;
    point.Place = from;
    const btDbvtVolume box = Around(from + way / 2, Abs(way) / 2);
    m_World->Query(box, layers, which, [&](Collider& collider, const ColliderProxy& proxy) {
        if (Gap(proxy.Form, from) <= 0) return;
        const float when = engine::Sweep(point, way, proxy.Form);
        if (when <= 1) hits.push_back({&collider, from + way * when, Length(way) * when});
    });
    std::sort(hits.begin(), hits.end(), [](const RayHit& a, const RayHit& b) {
        if (a.Distance != b.Distance) return a.Distance < b.Distance;
        return PhysicsWorld::Of(*a.What).Age < PhysicsWorld::Of(*b.What).Age;
    });
    return hits;
}

std::optional<RayHit> Physics::Ray(Vec3 from, Vec3 direction, float length, LayerMask layers, engine::Which which)
{
    const auto hits = RayAll(from, direction, length, layers, which);
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}

}
