#pragma once
#include "engine/world/physics.h"
#include "engine/world/shapes.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

class btCollisionObject;

// What physics.cpp and bodies.cpp share.
namespace engine {

struct ColliderProxy {
    Shape Form;
    int64_t Age = 0; // a number that rises with each switching on
    btDbvtNode* Leaf = nullptr;
    SceneObject* Actor = nullptr; // the topmost object above with a collider
    LayerMask Layer = 0;
    int Place = -1; // in the list of live ones
    bool IsTrigger = false, IsFree = false, IsBullet = false, IsChanged = false;
    bool IsOnlyAsked = false; // glass and the camera's bounds: questions find them, and they touch nothing
    bool HasFormer = false;
    Vec3 Former;                        // where its object stood when contacts were last looked for
    btCollisionObject* Solid = nullptr; // what free bodies meet
};

struct Contact {
    Collider *A = nullptr, *B = nullptr; // the older and the younger one
    int64_t AgeA = 0, AgeB = 0;
    Collider* Mover = nullptr;             // one of them, when its way was swept
    Vec3 At;                               // where its object stands when they touch
    float When = 0;                        // the part of the way
    bool IsToldA = false, IsToldB = false; // had its OnEnter, and will have its OnExit
    bool IsOver = false;                   // a side went, or was moved away
};

class Bodies; // the free ones, on the library's dynamics

struct PhysicsWorld {
    btDbvt Tree;
    std::vector<Collider*> Live, Changed;
    std::vector<Contact> Touching, Former;
    std::vector<Contact*> Order;
    std::vector<std::pair<int64_t, Collider*>> Hits; // of a question, by age
    std::unique_ptr<engine::Bodies> Bodies;
    int64_t LastAge = 0;

    PhysicsWorld();
    ~PhysicsWorld();

    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Settle(); // takes in what has changed
    void Settle(Collider& collider);
    void Contacts();
    void Find(Collider& collider);
    void Tell(Contact& contact, void (Component::*hook)(Collider&)); // both sides
    void TellSide(Collider& side, Collider& other, void (Component::*hook)(Collider&), const Contact* contact);
    void Forget(Collider& collider); // the others get their exit

    static ColliderProxy& Of(const Collider& collider) { return *collider.m_Proxy; }

    template <class F>
    void Within(const btDbvtVolume& volume, F each) const
    {
        const btDbvtNode* open[128];
        int count = 0;
        if (Tree.m_root) open[count++] = Tree.m_root;
        while (count > 0) {
            const btDbvtNode* node = open[--count];
            if (!Intersect(node->volume, volume)) continue;
            if (node->isleaf())
                each(*static_cast<Collider*>(node->data));
            else if (count + 2 <= 128)
                open[count++] = node->childs[0], open[count++] = node->childs[1];
        }
    }
};

inline btVector3 ToBullet(Vec3 v) { return {v.X, v.Y, v.Z}; }
inline Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline btDbvtVolume Around(Vec3 place, Vec3 half) { return btDbvtVolume::FromCE(ToBullet(place), ToBullet(half)); }

class Bodies {
public:
    Bodies();
    ~Bodies();
    void Settle(Collider& collider); // a solid that stops bodies is one, or no longer
    void Forget(Collider& collider);
    void Add(Body& body);
    void Remove(Body& body);
    void Step(float elapsed);

private:
    struct Inner;
    std::unique_ptr<Inner> m_Inner;
};

}
