#pragma once
#include "engine/world/physics.h"
#include "engine/world/shapes.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <tuple>

class btCollisionObject;

// Shared by physics.cpp and bodies.cpp.
namespace engine {

struct Contact {
    Collider *A = nullptr, *B = nullptr; // A was enabled before B
    int64_t OrderA = 0, OrderB = 0;
    Collider* Mover = nullptr;                     // the bullet that touched the other collider; null: no bullet
    Vec3 Position;                                 // position of the bullet's object at the contact
    float ImpactTime = 0;                          // part of the mover's path before the contact, 0–1
    bool HasEnteredA = false, HasEnteredB = false; // OnEnter was called, and OnExit must follow
    bool IsOver = false;                           // contact ended: A or B was disabled, or OnEnter moved the bullet
};

struct ColliderProxy {
    Shape WorldShape;
    int64_t EnableOrder = 0;      // order in which colliders were enabled
    btDbvtNode* Leaf = nullptr;   // null: the collider is disabled or a bullet
    SceneObject* Actor = nullptr; // topmost object with a collider, from the collider's object upwards
    LayerMask Layer = 0;
    int Index = -1; // index of the collider in PhysicsWorld::Live
    bool IsTrigger = false, IsDynamic = false, IsBullet = false, IsChanged = false;
    bool IsQueryOnly = false; // found by queries, but has no contacts
    bool HasLastPosition = false;
    Vec3 LastPosition;                       // position of the collider's object at the last search for contacts
    std::vector<Contact*> Contacts;          // this collider's contacts in PhysicsWorld::Ended and Touching
    btCollisionObject* StaticBody = nullptr; // the collider as an obstacle for dynamic bodies
};

class Bodies; // simulates the dynamic bodies with the physics library

struct PhysicsWorld {
    btDbvt Tree;      // all enabled colliders except bullets, which queries rarely search for
    btNodeStack Open; // tree nodes to visit, kept to reuse its memory
    std::vector<Collider*> Live, Changed;
    std::vector<Contact> Touching, Ended; // contacts of the last step, in the order in which colliders were enabled
    // The contacts in `Touching` in the order in which they are reported, each with the values that decide the order.
    std::vector<std::tuple<int64_t, float, Contact*>> Order;
    std::vector<std::pair<int64_t, Collider*>> Hits; // colliders found by a sphere query, in the order of enabling
    std::unique_ptr<engine::Bodies> Bodies;
    int64_t LastEnableOrder = 0;

    PhysicsWorld();
    ~PhysicsWorld();

    void Add(Collider& collider);
    void Remove(Collider& collider);
    void UpdateProxies(); // updates the proxies of changed colliders
    void UpdateProxy(Collider& collider);
    void UpdateContacts();
    void FindContacts(Collider& collider);
    void CallHooks(Contact& contact, void (Component::*hook)(Collider&)); // calls the components of both colliders
    void CallHooksOf(Collider& side, Collider& other, void (Component::*hook)(Collider&), const Contact* contact);
    void Forget(Collider& collider); // ends all contacts of `collider`: calls OnExit of the colliders that it touched

    static ColliderProxy& ProxyOf(const Collider& collider) { return *collider.m_Proxy; }

    // Calls `found` for each collider whose box overlaps `volume`, except bullets.
    template <class F>
    void Within(const btDbvtVolume& volume, F found)
    {
        struct Leaves : btDbvt::ICollide {
            F& Found;
            explicit Leaves(F& found) : Found(found) {}
            void Process(const btDbvtNode* leaf) override { Found(*static_cast<Collider*>(leaf->data)); }
        } leaves(found);
        Tree.collideTVNoStackAlloc(Tree.m_root, volume, Open, leaves);
    }

    // Updates the positions of all moved colliders, then calls `found` for each collider near `volume` that is on one
    // of `layers`.
    template <class F>
    void Query(const btDbvtVolume& volume, LayerMask layers, ColliderFilter filter, F found)
    {
        UpdateProxies();
        const auto check = [&](Collider& collider) {
            const ColliderProxy& proxy = ProxyOf(collider);
            if ((proxy.Layer & layers) && (filter == ColliderFilter::All || !proxy.IsTrigger)) found(collider, proxy);
        };
        Within(volume, check);
        if (!(layers & BulletLayer())) return;
        for (Collider* collider : Live) {
            if (ProxyOf(*collider).IsBullet) check(*collider);
        }
    }
    static LayerMask BulletLayer()
    {
        static const LayerMask layer = Layers("Bullet");
        return layer;
    }
};

inline btVector3 ToBullet(Vec3 v) { return {v.X, v.Y, v.Z}; }
inline Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline btDbvtVolume Around(Vec3 position, Vec3 half)
{
    return btDbvtVolume::FromCE(ToBullet(position), ToBullet(half));
}

class Bodies {
public:
    Bodies();
    ~Bodies();
    void UpdateObstacle(Collider& collider); // adds, updates or removes the collider as an obstacle
    void Forget(Collider& collider);
    void Add(Body& body);
    void Remove(Body& body);
    void Step(float elapsed);

private:
    struct Inner;
    std::unique_ptr<Inner> m_Inner;
};

}
