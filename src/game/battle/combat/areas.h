#pragma once
#include "engine/world/object.h"
#include "game/battle/combat/damage.h"

#include <array>
#include <optional>
#include <span>

// What an area reaches, and the hits that go with it.
namespace game {

struct Ball {
    engine::Vec3 Centre;
    float Radius = 0;
};
struct Sector { // of 180° and more it reaches all around
    engine::Vec3 Apex, Forward;
    float Radius = 0, Angle = 0;
};
struct Strip { // from the middle of its near edge on
    engine::Vec3 Near, Forward;
    float Length = 0, Width = 0; // the whole width
};

bool IsIn(const Ball& ball, engine::Vec3 point);
bool IsIn(const Sector& sector, engine::Vec3 point);
bool IsIn(const Strip& strip, engine::Vec3 point);

// Fighters whose collider touches the area's sphere and who stand in the area, the oldest first. Made on the stack: a
// hit may start another search. Whoever was hidden since is passed over.
class FoundTargets {
public:
    class Iterator {
    public:
        Iterator(const FoundTargets& all, int at) : m_All(all), m_At(at) { Skip(); }
        TargetableObject* operator*() const { return m_All.m_Found[size_t(m_At)]; }
        Iterator& operator++()
        {
            ++m_At, Skip();
            return *this;
        }
        bool operator!=(const Iterator& other) const { return m_At != other.m_At; }

    private:
        void Skip();
        const FoundTargets& m_All;
        int m_At;
    };
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, m_Count}; }
    int Count() const { return m_Count; }
    void Add(TargetableObject& target);

private:
    std::array<TargetableObject*, 100> m_Found;
    int m_Count = 0;
};

// Of more than so many colliders the others are not seen.
FoundTargets FindTargets(const Ball& ball, engine::LayerMask layers, size_t most = 50);
FoundTargets FindTargets(const Sector& sector, engine::LayerMask layers);
FoundTargets FindTargets(const Strip& strip, engine::LayerMask layers);

// Of the object that was hit, of what it belongs to, or of a part of it; none when there is none.
template <class T>
T* FindAt(const engine::SceneObject& object)
{
    T* found = object.Above<T>();
    return found ? found : object.Below<T>(engine::Inactive::Too);
}

// Things of the scene that can break.
class IBeInjure {
public:
    virtual ~IBeInjure() = default;
    virtual void BeInjure(float damageValue) = 0;
};

namespace SkillUtility {

// Whom a skill may hit, as its row says: 1 to 4 the kinds of enemies, 5 heroes, 6 the attacker too. None: no filter.
using ApplyTypes = std::optional<std::span<const int>>;
engine::LayerMask GetApplyLayerMask(engine::LayerMask layers, const ApplyTypes& types);
bool IsCanApplyDamage(const TargetableObject& target, const ApplyTypes& types, bool isSelf);
bool IsChangeDamageValue(int skillId); // four times as much for ordinary zombies

struct AreaHit {
    engine::LayerMask Layers = 0;
    ApplyTypes Types;
    int SkillId = 0; // 0: spares the scene
    const engine::SceneObject* Attacker = nullptr;
};
// The record's Damage is changed on the way and is again what it was afterwards.
void UmbrellaDamage(const Sector& sector, const Hit& hit, const AreaHit& how);
void RectangleDamage(const Strip& strip, const Hit& hit, const AreaHit& how);
void PointDamage(engine::Vec3 from, engine::SceneObject& target, float minRange, float maxRange, const Hit& hit);

void InjureSceneObject(float damageValue, const Ball& ball);
void InjureSceneObject(float damageValue, const Sector& sector);
void InjureSceneObject(float damageValue, const Strip& strip);

// Paths of things that fly.
std::vector<engine::Vec3> GetBezierCurve(engine::Vec3 from, engine::Vec3 to, float high, int number); // without `to`
engine::Vec3 FindRadomPositonInSphere(float outSideRaduis, float inSideRaduis, float y); // on a ring around 0

}

}
