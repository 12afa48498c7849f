#pragma once
#include "engine/world/object.h"
#include "game/battle/combat/damage.h"

#include <array>
#include <optional>
#include <span>

// Areas on the battlefield, searches for fighters in an area, and the damage that skills deal in it.
namespace game {

struct Sphere {
    engine::Vec3 Centre;
    float Radius = 0;
};
struct Sector { // an angle of 180° and more covers all directions
    engine::Vec3 Apex, Forward;
    float Radius = 0, Angle = 0;
};
struct Rectangle { // a rectangle that extends along Forward; Near: middle of the edge where it begins
    engine::Vec3 Near, Forward;
    float Length = 0, Width = 0; // Length: along Forward; Width: across it
};

bool IsIn(const Sphere& sphere, engine::Vec3 point);
bool IsIn(const Sector& sector, engine::Vec3 point);
bool IsIn(const Rectangle& rectangle, engine::Vec3 point);

// The result of FindTargets: fighters in an area, oldest first. It is kept on the stack, because hitting a fighter
// may start another search. Iterating skips fighters that were hidden after the search.
class FoundTargets {
public:
    class Iterator {
    public:
        Iterator(const FoundTargets& targets, int index) : m_Targets(targets), m_Index(index) { Skip(); }
        TargetableObject* operator*() const { return m_Targets.m_Found[size_t(m_Index)]; }
        Iterator& operator++()
        {
            ++m_Index;
            Skip();
            return *this;
        }
        bool operator!=(const Iterator& other) const { return m_Index != other.m_Index; }

    private:
        void Skip();
        const FoundTargets& m_Targets;
        int m_Index;
    };
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, m_Count}; }
    int Count() const { return m_Count; }
    void Add(TargetableObject& target);

private:
    std::array<TargetableObject*, 100> m_Found;
    int m_Count = 0;
};

// Each FindTargets returns the fighters that can be hit, whose position is in the area and whose collider touches the
// sphere around the area, but at most 100.
FoundTargets FindTargets(const Sphere& sphere, engine::LayerMask layers);
FoundTargets FindTargets(const Sector& sector, engine::LayerMask layers);
FoundTargets FindTargets(const Rectangle& rectangle, engine::LayerMask layers);

// Returns the component T of an object, or else of its nearest ancestor or a descendant. null: not found.
template <class T>
T* FindInParentsOrChildren(const engine::SceneObject& object)
{
    T* found = object.FindInParents<T>();
    return found ? found : object.FindInChildren<T>(engine::Inactive::Include);
}

// A component of objects in the scene that can be damaged.
class IBeInjure {
public:
    virtual ~IBeInjure() = default;
    virtual void BeInjure(float damageValue) = 0;
};

namespace SkillUtility {

// Targets that a skill may hit, from its row. 1–4: an EnemyType, 5: heroes, 6: also the attacker. No value: all.
using ApplyTypes = std::optional<std::span<const int>>;
engine::LayerMask GetApplyLayerMask(engine::LayerMask layers, const ApplyTypes& types);
bool IsCanApplyDamage(const TargetableObject& target, const ApplyTypes& types, bool isSelf);
bool IsChangeDamageValue(int skillId); // true: the skill deals four times the damage to ordinary zombies

struct AreaAttack {
    engine::LayerMask Layers = 0;
    ApplyTypes Types;
    int SkillId = 0; // id of the skill; 0: the attack does not damage objects in the scene
    const engine::SceneObject* Attacker = nullptr;
};
// UmbrellaDamage and RectangleDamage hit all targets in an area. They change hit->Damage and restore it at the end.
void UmbrellaDamage(const Sector& sector, const Hit& hit, const AreaAttack& areaHit);
void RectangleDamage(const Rectangle& rectangle, const Hit& hit, const AreaAttack& areaHit);
void PointDamage(engine::Vec3 from, engine::SceneObject& target, float minRange, float maxRange, const Hit& hit);

void InjureSceneObject(float damageValue, const Sphere& sphere);
void InjureSceneObject(float damageValue, const Sector& sector);
void InjureSceneObject(float damageValue, const Rectangle& rectangle);

// Returns `number` points of an arc that begins at `from` and ends one step before `to`.
std::vector<engine::Vec3> GetBezierCurve(engine::Vec3 from, engine::Vec3 to, float high, int number);
// Returns a random point in a ring around the origin.
engine::Vec3 FindRadomPositonInSphere(float outSideRaduis, float inSideRaduis, float y);

}

}
