#pragma once
#include "engine/world/object.h"

#include <optional>
#include <span>
#include <vector>

namespace engine {

struct ColliderProxy;
struct BodyProxy;
struct PhysicsWorld;
struct Shape;

// A shape that detects contacts. It follows its object and its scale. Round shapes use the largest scale of all axes.
class Collider : public Component {
public:
    ~Collider() override;

    bool IsTrigger() const { return m_IsTrigger; } // true: reports contacts, but does not stop bodies
    void SetTrigger(bool isTrigger);
    Vec3 Centre() const { return m_Centre; } // centre of the shape, relative to the object
    Vec3 Nearest(Vec3 point) const; // nearest point of the shape in the world; `point` itself if it is inside

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    Collider();
    virtual void FillShape(Shape& shape, Vec3 scale) const = 0; // sets the shape's size in the world
    void MarkChanged(); // call after any change of shape or position; the next query takes it into account

private:
    std::unique_ptr<ColliderProxy> m_Proxy;
    Collider* m_Next = nullptr; // next enabled collider of the same object
    Vec3 m_Centre;
    bool m_IsTrigger = false;
    friend class SceneObject;
    friend struct PhysicsWorld;
};

class SphereCollider : public Collider {
public:
    float Radius() const { return m_Radius; }
    void SetRadius(float radius)
    {
        m_Radius = radius;
        MarkChanged();
    }
    void Fields(Archive& a) override;

private:
    void FillShape(Shape& shape, Vec3 scale) const override;
    float m_Radius = 0.5f;
};

class CapsuleCollider : public Collider { // a capsule that is vertical in its object's space
public:
    float Radius() const { return m_Radius; }
    float Height() const { return m_Height; } // height of the capsule, including the round ends
    void SetRadius(float radius)
    {
        m_Radius = radius;
        MarkChanged();
    }
    void SetHeight(float height)
    {
        m_Height = height;
        MarkChanged();
    }
    void Fields(Archive& a) override;

private:
    void FillShape(Shape& shape, Vec3 scale) const override;
    float m_Radius = 0.5f, m_Height = 2;
};

class BoxCollider : public Collider {
public:
    Vec3 Size() const { return m_Size; }
    void SetSize(Vec3 size)
    {
        m_Size = size;
        MarkChanged();
    }
    void Fields(Archive& a) override;

private:
    void FillShape(Shape& shape, Vec3 scale) const override;
    Vec3 m_Size{1, 1, 1};
};

// An object that moves by physics: thrown bombs, debris, props. If the first collider of the object is solid, solid
// colliders on the layers Default and EnvRigidbody stop it. Otherwise it falls through the ground, and the game must
// end its flight.
class Body : public Component {
public:
    Body();
    ~Body() override;

    Vec3 Velocity() const;
    void SetVelocity(Vec3 velocity);
    void SetSpin(Vec3 spin);          // `spin`: degrees per second around each axis
    void SetDynamic(bool isDynamic);  // true: physics moves the object; false: only the game moves it
    void SetGravity(bool hasGravity); // true: the body falls with 9.81 m/s²
    // Applies the force of an explosion for one step. The force falls to 0 at `radius`.
    void AddExplosionForce(float force, Vec3 from, float radius);

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnReset() override;

private:
    void Recreate(); // call when the component is enabled or m_IsDynamic changes: creates or removes the physics body
    std::unique_ptr<BodyProxy> m_Proxy;
    Vec3 m_Velocity, m_Spin;
    float m_Mass = 1;
    bool m_IsDynamic = true, m_HasGravity = true;
    friend class Bodies;
    friend struct PhysicsWorld;
};

struct RayHit {
    engine::Collider* Collider = nullptr;
    Vec3 Point;
    float Distance = 0;
};

enum class ColliderFilter { All, Solid };

// Finds contacts and colliders. Queries always use the current state: changed positions and new or disabled colliders
// take effect at once.
class Physics {
public:
    Physics();
    ~Physics();

    // Writes the colliders that touch the sphere to `found`, oldest first, and returns their number. Further
    // colliders are ignored; unused entries become null.
    int FindInSphere(Vec3 centre, float radius, LayerMask layers, std::span<Collider*> found,
                     engine::ColliderFilter filter = ColliderFilter::All);
    // Returns the collider whose surface is nearest; null: no collider within `radius`.
    Collider* NearestCollider(Vec3 centre, float radius, LayerMask layers,
                              engine::ColliderFilter filter = ColliderFilter::All);
    std::optional<RayHit> RayCast(Vec3 from, Vec3 direction, float length, LayerMask layers,
                                  engine::ColliderFilter filter = ColliderFilter::All);
    // Returns all hits, nearest first.
    std::vector<RayHit> RayCastAll(Vec3 from, Vec3 direction, float length, LayerMask layers,
                                   engine::ColliderFilter filter = ColliderFilter::All);

    void Step(float elapsed); // called by World once per step; moves dynamic bodies and reports contacts

private:
    std::unique_ptr<PhysicsWorld> m_World;
    friend class Collider;
    friend class Body;
};

}
