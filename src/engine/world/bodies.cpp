/*
 * Simulates Body components in a Bullet world and writes the movement back to their objects.
 * Body::Recreate creates the world for the first dynamic body and registers bodies in Live; their
 * rigid bodies are built only in the next Step. Step first passes on objects that the game has
 * moved, then simulates, then copies velocities and transforms back, and compares transform
 * versions to tell the game's moves from its own. Solid colliders take part as static obstacles,
 * which UpdateObstacle creates, moves or replaces and Forget removes.
 */
#include "engine/base/fields.h"
#include "engine/base/services.h"
#include "engine/world/physics_inner.h"

#include <btBulletDynamicsCommon.h>

namespace engine {

// What the physics library simulates: the shape of the object's first collider, around that collider's centre.
struct BodyProxy {
    // Rigid points to Shape, so Shape is declared first and destroyed last.
    std::unique_ptr<btCollisionShape> Shape;
    std::unique_ptr<btRigidBody> Rigid;
    engine::Shape ShapeSource; // the collider for which Shape was created: size and type
    Vec3 Centre;               // centre of the collider relative to the object, with scale applied
    // 0: collides with nothing, for a body without a live collider or with a trigger.
    int Group = 0;
    // The object's transform version at the last match with Rigid; a different one means that the
    // game has moved the object.
    uint32_t SeenVersion = 0;
};

namespace {

constexpr int Obstacles = 1, DynamicBodies = 2; // collision groups; dynamic bodies only collide with obstacles

btQuaternion ToBullet(const Quat& q) { return {q.X, q.Y, q.Z, q.W}; }

std::unique_ptr<btCollisionShape> MakeBulletShape(const Shape& shape)
{
    if (shape.IsBox) return std::make_unique<btBoxShape>(ToBullet(shape.HalfSize));
    // HalfSize.Y is half the distance between the centres of the capsule's round ends. With Radius
    // 0.5 and HalfSize.Y 1, Bullet gets height 2, and the capsule is 3 long in all.
    if (shape.HalfSize.Y > 0) return std::make_unique<btCapsuleShape>(shape.Radius, shape.HalfSize.Y * 2);
    return std::make_unique<btSphereShape>(std::max(shape.Radius, 0.01f));
}

btTransform TransformOf(const Shape& shape)
{
    // Bullet takes the matrix row by row, so each axis of the shape becomes a column.
    btMatrix3x3 rotation(shape.Axes[0].X, shape.Axes[1].X, shape.Axes[2].X, shape.Axes[0].Y, shape.Axes[1].Y,
                         shape.Axes[2].Y, shape.Axes[0].Z, shape.Axes[1].Z, shape.Axes[2].Z);
    return btTransform(rotation, ToBullet(shape.Centre));
}

// Ignores centre and axes: they belong to the transform, so a moved or turned collider can keep
// its Bullet shape.
bool IsLike(const Shape& a, const Shape& b)
{
    return a.IsBox == b.IsBox && a.HalfSize == b.HalfSize && a.Radius == b.Radius;
}

bool StopsBodies(const SceneObject& object)
{
    static const LayerMask layers = Layers("Default", "EnvRigidbody");
    return (layers >> object.Layer()) & 1;
}

// The static collision object holds it as its user pointer; whoever deletes that object must
// delete this too.
struct Obstacle { // a solid collider that stops dynamic bodies
    std::unique_ptr<btCollisionShape> Shape;
    engine::Shape ShapeSource;
};

btDefaultCollisionConstructionInfo Small()
{
    btDefaultCollisionConstructionInfo info;
    // Bullet reserves these pools in advance, by default with 4096 entries each. If a pool is
    // full, it allocates from the heap.
    info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = 512;
    return info;
}

}

// World uses the four members above it, so they must be declared before it.
struct Bodies::Inner {
    btDefaultCollisionConfiguration Configuration{Small()};
    btCollisionDispatcher Dispatcher{&Configuration};
    btDbvtBroadphase Broadphase;
    btSequentialImpulseConstraintSolver Solver;
    btDiscreteDynamicsWorld World{&Dispatcher, &Broadphase, &Solver, &Configuration};
    std::vector<Body*> Live;

    void Make(Body& body);
    void UpdateTransform(Body& body);
    // Bullet does not move sleeping bodies, so without this they would hang in the air when their
    // support moves or disappears.
    void WakeAll()
    {
        for (Body* body : Live) {
            // A new or changed body has no Rigid: the next step creates it in active state.
            if (body->m_Proxy->Rigid) body->m_Proxy->Rigid->activate();
        }
    }
};

Bodies::Bodies() : m_Inner(new Inner)
{
    m_Inner->World.setGravity({0, -9.81f, 0});
    // Bullet then skips the bounds of inactive objects in each step, so a moved obstacle needs
    // updateSingleAabb.
    m_Inner->World.setForceUpdateAllAabbs(false);
}

Bodies::~Bodies()
{
    while (!m_Inner->Live.empty()) Remove(*m_Inner->Live.back());
    // The rigid bodies are gone now, so each remaining object comes from UpdateObstacle and has an
    // Obstacle as its user pointer.
    auto& objects = m_Inner->World.getCollisionObjectArray();
    while (objects.size() > 0) {
        btCollisionObject* object = objects[objects.size() - 1];
        m_Inner->World.removeCollisionObject(object);
        delete static_cast<Obstacle*>(object->getUserPointer());
        delete object;
    }
}

void Bodies::UpdateObstacle(Collider& collider)
{
    ColliderProxy& proxy = PhysicsWorld::ProxyOf(collider);
    const bool isObstacle = !proxy.IsTrigger && !proxy.IsDynamic && StopsBodies(collider.Object());
    // Also drops an obstacle whose size or type has changed; the code below then builds a new one.
    // If it has only moved, it is kept.
    if (!isObstacle ||
        (proxy.StaticBody &&
         !IsLike(static_cast<Obstacle*>(proxy.StaticBody->getUserPointer())->ShapeSource, proxy.WorldShape)))
        Forget(collider);
    if (!isObstacle) return;
    auto& world = m_Inner->World;
    if (proxy.StaticBody) {
        proxy.StaticBody->setWorldTransform(TransformOf(proxy.WorldShape));
        world.updateSingleAabb(proxy.StaticBody);
        m_Inner->WakeAll();
        return;
    }
    auto* obstacle = new Obstacle{MakeBulletShape(proxy.WorldShape), proxy.WorldShape};
    proxy.StaticBody = new btCollisionObject;
    proxy.StaticBody->setCollisionShape(obstacle->Shape.get());
    proxy.StaticBody->setUserPointer(obstacle);
    proxy.StaticBody->setWorldTransform(TransformOf(proxy.WorldShape));
    proxy.StaticBody->setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT);
    proxy.StaticBody->setFriction(0.7f);
    proxy.StaticBody->setRestitution(0.3f);
    world.addCollisionObject(proxy.StaticBody, Obstacles, Obstacles | DynamicBodies);
}

void Bodies::Forget(Collider& collider)
{
    // Clearing the pointer first makes a second call do nothing.
    btCollisionObject* solid = std::exchange(PhysicsWorld::ProxyOf(collider).StaticBody, nullptr);
    if (!solid) return;
    m_Inner->World.removeCollisionObject(solid);
    delete static_cast<Obstacle*>(solid->getUserPointer());
    delete solid;
    m_Inner->WakeAll(); // objects that lay on the removed obstacle must fall
}

// Builds the rigid body from the current collider and the values stored in Body. Without a live
// collider, it uses a shape of radius 0.1 in group 0, which moves but hits nothing.
void Bodies::Inner::Make(Body& body)
{
    BodyProxy& proxy = *body.m_Proxy;
    SceneObject& object = body.Object();
    Shape shape;
    shape.Radius = 0.1f;
    // Reset because the same proxy is built again after each Recreate.
    proxy.Group = 0;
    proxy.Centre = {};
    if (const Collider* collider = object.Get<Collider>(); collider && collider->IsLive()) {
        shape = PhysicsWorld::ProxyOf(*collider).WorldShape;
        proxy.Centre = object.Scale() * collider->Centre();
        if (!collider->IsTrigger()) proxy.Group = StopsBodies(object) ? Obstacles : DynamicBodies;
    }
    // Step calls this only while Rigid is null, so nothing uses the old shape any more.
    if (!proxy.Shape || !IsLike(proxy.ShapeSource, shape)) proxy.Shape = MakeBulletShape(shape);
    proxy.ShapeSource = shape;

    btVector3 inertia{0, 0, 0};
    // With zero inertia, Bullet would never let the body rotate.
    proxy.Shape->calculateLocalInertia(body.m_Mass, inertia);
    btRigidBody::btRigidBodyConstructionInfo info(body.m_Mass, nullptr, proxy.Shape.get(), inertia);
    info.m_friction = 0.7f;
    info.m_restitution = 0.3f;
    info.m_angularDamping = 0.2f;
    proxy.Rigid = std::make_unique<btRigidBody>(info);
    // A body that moves more than 0.1 in a step is swept as a sphere, so that it does not jump
    // through thin walls.
    proxy.Rigid->setCcdMotionThreshold(0.1f);
    proxy.Rigid->setCcdSweptSphereRadius(std::max(shape.Radius, 0.05f));
    // Two objects collide only if each one's mask contains the other's group. Two DynamicBodies
    // fail this (2 & 1 = 0); a DynamicBody and an Obstacle pass (2 & 3 and 1 & 1).
    World.addRigidBody(proxy.Rigid.get(), proxy.Group,
                       proxy.Group == Obstacles ? Obstacles | DynamicBodies
                                                : (proxy.Group == DynamicBodies ? Obstacles : 0));
    // Must follow addRigidBody, which gives the body the world's gravity.
    proxy.Rigid->setGravity(body.m_HasGravity ? World.getGravity() : btVector3(0, 0, 0));
    proxy.Rigid->setLinearVelocity(ToBullet(body.m_Velocity));
    // m_Spin is in degrees per second, Bullet uses radians.
    proxy.Rigid->setAngularVelocity(ToBullet(body.m_Spin * Radians(1)));
    UpdateTransform(body);
}

// Bullet places a body by its collider's centre, not by the object's origin. An unrotated object
// at height 5 with Centre (0, 1, 0) gets its body at height 6; Step subtracts this again.
void Bodies::Inner::UpdateTransform(Body& body)
{
    BodyProxy& proxy = *body.m_Proxy;
    const SceneObject& object = body.Object();
    const Quat rotation = object.Rotation();
    const btTransform transform(ToBullet(rotation), ToBullet(object.Position() + rotation * proxy.Centre));
    proxy.Rigid->setWorldTransform(transform);
    proxy.Rigid->setInterpolationWorldTransform(transform);
    proxy.Rigid->activate();
    proxy.SeenVersion = object.TransformVersion();
}

void Bodies::Add(Body& body) { m_Inner->Live.push_back(&body); }

// Also works for a body that is not in Live or has no Rigid, which Recreate relies on. Rigid
// leaves the world before it is destroyed.
void Bodies::Remove(Body& body)
{
    std::erase(m_Inner->Live, &body);
    if (body.m_Proxy->Rigid) m_Inner->World.removeRigidBody(body.m_Proxy->Rigid.get());
    body.m_Proxy->Rigid = nullptr;
}

void Bodies::Step(float elapsed)
{
    for (Body* body : m_Inner->Live) {
        if (!body->m_Proxy->Rigid)
            m_Inner->Make(*body);
        else if (body->m_Proxy->SeenVersion != body->Object().TransformVersion())
            m_Inner->UpdateTransform(*body); // the game has moved the object: its body must follow
    }
    if (m_Inner->Live.empty()) return;
    // With 0 as the maximum of substeps, Bullet makes one step of exactly `elapsed` instead of
    // fixed steps with interpolation.
    m_Inner->World.stepSimulation(elapsed, 0);
    for (Body* body : m_Inner->Live) {
        BodyProxy& proxy = *body->m_Proxy;
        body->m_Velocity = FromBullet(proxy.Rigid->getLinearVelocity());
        body->m_Spin = FromBullet(proxy.Rigid->getAngularVelocity()) * Degrees(1);
        // A sleeping body has not moved, so its object is left alone.
        if (!proxy.Rigid->isActive()) continue;
        const btTransform& transform = proxy.Rigid->getWorldTransform();
        const btQuaternion q = transform.getRotation();
        const Quat rotation{q.x(), q.y(), q.z(), q.w()};
        body->Object().SetRotation(rotation);
        body->Object().SetPosition(FromBullet(transform.getOrigin()) - rotation * proxy.Centre);
        // Read after the writes above; otherwise the next step would take them for a move by the
        // game.
        proxy.SeenVersion = body->Object().TransformVersion();
    }
}

// Functions of Body

Body::Body() : m_Proxy(new BodyProxy) {}
Body::~Body() = default;

void Body::Fields(Archive& a)
{
    a("mass", m_Mass)("free", m_IsDynamic)("gravity", m_HasGravity)("velocity", m_Velocity);
}

void Body::OnEnable()
{
    Object().m_Body = this;
    Recreate();
}

void Body::OnDisable()
{
    // Bodies is null until the first dynamic body needs it.
    if (auto& bodies = The<Physics>().m_World->Bodies) bodies->Remove(*this);
    // Another Body may have registered itself with the object since; its entry must stay.
    if (Object().m_Body == this) Object().m_Body = nullptr;
    Object().InvalidateColliders();
}

void Body::OnReset()
{
    SetVelocity({});
    SetSpin({});
}

void Body::Recreate()
{
    Object().InvalidateColliders();
    PhysicsWorld& world = *The<Physics>().m_World;
    if (!world.Bodies && m_IsDynamic) {
        world.Bodies = std::make_unique<Bodies>();
        // Colliders that are older than the new world have no obstacle in it yet, so all are
        // marked as changed.
        for (Collider* collider : world.Live) collider->Object().InvalidateColliders();
    }
    // Removing first prevents a second entry in Live and makes the next step build a new Rigid.
    if (world.Bodies) world.Bodies->Remove(*this);
    if (m_IsDynamic && IsLive()) world.Bodies->Add(*this);
}

Vec3 Body::Velocity() const { return m_Velocity; }

void Body::SetVelocity(Vec3 velocity)
{
    // Stored even without a Rigid: Make applies it later.
    m_Velocity = velocity;
    if (!m_Proxy->Rigid) return;
    m_Proxy->Rigid->setLinearVelocity(ToBullet(velocity));
    m_Proxy->Rigid->activate();
}

void Body::SetSpin(Vec3 spin)
{
    m_Spin = spin;
    if (!m_Proxy->Rigid) return;
    m_Proxy->Rigid->setAngularVelocity(ToBullet(spin * Radians(1)));
    m_Proxy->Rigid->activate();
}

void Body::SetDynamic(bool isDynamic)
{
    if (m_IsDynamic == isDynamic) return;
    m_IsDynamic = isDynamic;
    // Step no longer updates these values for a body that is not dynamic, so the old motion must
    // not remain.
    if (!isDynamic) m_Velocity = m_Spin = {};
    if (IsLive()) Recreate();
}

void Body::SetGravity(bool hasGravity)
{
    m_HasGravity = hasGravity;
    if (!m_Proxy->Rigid) return;
    m_Proxy->Rigid->setGravity({0, hasGravity ? -9.81f : 0, 0});
    m_Proxy->Rigid->activate();
}

// Changes the velocity at once, as if the force acted for 1/60 second, and weakens linearly to
// zero at `radius`. Force 600, radius 10, distance 5 and mass 2 give 600 * 0.5 / 60 / 2 = 2.5.
void Body::AddExplosionForce(float force, Vec3 from, float radius)
{
    const Vec3 away = Object().Position() - from;
    const float distance = Length(away);
    // Also returns for a radius of 0, so the division below never gets one.
    if (!IsLive() || !m_IsDynamic || distance >= radius) return;
    // Almost at the centre there is no usable direction, so the body is thrown upwards.
    const Vec3 direction = distance > 1e-3f ? away / distance : Up;
    SetVelocity(m_Velocity + direction * (force * (1 - distance / radius) / 60 / m_Mass));
}

}
