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

// A shape that others touch. It follows its object and takes its scale, the largest side where it is round.
class Collider : public Component {
public:
    ~Collider() override;

    bool Trigger() const { return m_IsTrigger; } // a trigger reports and stops nobody
    void SetTrigger(bool isTrigger);
    Vec3 Centre() const { return m_Centre; } // in the object's space
    Vec3 Nearest(Vec3 point) const; // of the shape in the world; the point itself when that lies inside
    bool Holds(Vec3 point) const;

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    Collider();
    virtual void Form(Shape& shape, Vec3 scale) const = 0; // its size in the world
    void Changed(); // it may be or stand otherwise: looked at before the next question

private:
    std::unique_ptr<ColliderProxy> m_Proxy;
    Collider* m_Next = nullptr; // of its object's live ones
    Vec3 m_Centre;
    bool m_IsTrigger = false;
    friend class SceneObject;
    friend struct PhysicsWorld;
};

class SphereCollider : public Collider {
public:
    float Radius() const { return m_Radius; }
    void SetRadius(float radius) { m_Radius = radius, Changed(); }
    void Fields(Archive& a) override;

private:
    void Form(Shape& shape, Vec3 scale) const override;
    float m_Radius = 0.5f;
};

class CapsuleCollider : public Collider { // upright in its object
public:
    float Radius() const { return m_Radius; }
    float Height() const { return m_Height; } // from tip to tip
    void SetRadius(float radius) { m_Radius = radius, Changed(); }
    void SetHeight(float height) { m_Height = height, Changed(); }
    void Fields(Archive& a) override;

private:
    void Form(Shape& shape, Vec3 scale) const override;
    float m_Radius = 0.5f, m_Height = 2;
};

class BoxCollider : public Collider {
public:
    Vec3 Size() const { return m_Size; }
    void SetSize(Vec3 size) { m_Size = size, Changed(); }
    void Fields(Archive& a) override;

private:
    void Form(Shape& shape, Vec3 scale) const override;
    Vec3 m_Size{1, 1, 1};
};

// A loose thing: thrown bombs, pieces, props. Solid colliders of the layers Default and EnvRigidbody stop it when the
// first collider of its object is solid; otherwise it falls through the ground, and the game ends the flight.
class Body : public Component {
public:
    Body();
    ~Body() override;

    Vec3 Velocity() const;
    void SetVelocity(Vec3 velocity);
    void SetSpin(Vec3 spin); // degrees a second about each axis
    bool Free() const { return m_IsFree; }
    void SetFree(bool isFree);                        // false: moved by its position only
    void SetGravity(bool hasGravity);                 // 9.81 m/s² down
    void Blast(float force, Vec3 from, float radius); // for one step; falls to 0 at the radius

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnRenew() override;

private:
    void Renewed(); // to be made anew before the next step
    std::unique_ptr<BodyProxy> m_Proxy;
    Vec3 m_Velocity, m_Spin;
    float m_Mass = 1;
    bool m_IsFree = true, m_HasGravity = true;
    friend class Bodies;
    friend struct PhysicsWorld;
};

struct RayHit {
    Collider* What = nullptr;
    Vec3 Point;
    float Distance = 0;
};

enum class Which { All, Solid };

// Who touches whom, and what lies where. A question sees the present: a place, a switch or a new collider counts from
// the moment it is set.
class Physics {
public:
    Physics();
    ~Physics();

    // One entry for each collider that touches the sphere, the oldest first; surplus is dropped, free slots are none.
    int Sphere(Vec3 centre, float radius, LayerMask layers, std::span<Collider*> found,
               engine::Which which = Which::All);
    // Returns the collider whose surface is nearest to the centre. Null: no collider touches the sphere.
    Collider* Nearest(Vec3 centre, float radius, LayerMask layers, engine::Which which = Which::All);
    std::optional<RayHit> Ray(Vec3 from, Vec3 direction, float length, LayerMask layers,
                              engine::Which which = Which::All);
    // Returns the nearest hit first.
    std::vector<RayHit> RayAll(Vec3 from, Vec3 direction, float length, LayerMask layers,
                               engine::Which which = Which::All);

    void Step(float elapsed); // for the world alone: free bodies move, contacts are told

private:
    std::unique_ptr<PhysicsWorld> m_World;
    friend class Collider;
    friend class Body;
};

}
