/*
 * Finds fighters and damageable objects in a sphere, sector or rectangle and deals skill damage to
 * them. A physics search in a sphere around the area yields colliders, IsIn narrows them by
 * position, and Find lists the fighters that can be hit before any of them is damaged. Area
 * attacks then filter this list by target type and pass the same Hit to each remaining fighter.
 * Other functions hit a single target or compute points in space.
 */
#include "game/battle/combat/areas.h"

#include "engine/base/lists.h"
#include "engine/base/random.h"
#include "engine/world/physics.h"
#include "game/battle/actors/targetable_object.h"
#include "game/core/constants.h"
#include "game/core/enums/fighting.h"
#include "game/data/config/game_config.h"

namespace game {

using engine::Contains;
using engine::LayerMask;
using engine::The;
using engine::Vec3;

bool IsIn(const Sphere&, Vec3) { return true; } // the search finds only colliders that touch the sphere

// An angle of 90° reaches 45° to either side of Forward. The clamp also keeps rounding errors
// above 1 away from acos, which would return NaN.
bool IsIn(const Sector& sector, Vec3 point)
{
    const Vec3 offset = point - sector.Apex;
    // A point behind the sector is treated as 90° to the side, so a sector of 180° reaches all around.
    const float cosine = engine::Clamp01(Dot(Normalize(offset), Normalize(sector.Forward)));
    return engine::Degrees(std::acos(cosine)) <= sector.Angle / 2 && Length(offset) <= sector.Radius;
}

// With Length 4 and Width 2, a point 4 ahead and 0.5 aside is inside, but a point exactly 1 aside
// or on the near edge is not.
bool IsIn(const Rectangle& rectangle, Vec3 point)
{
    const Vec3 offset = point - rectangle.Near, forward = Normalize(rectangle.Forward);
    const float ahead = Dot(offset, forward), aside = Dot(offset, Cross(engine::Up, forward));
    return ahead > 0 && ahead <= rectangle.Length && std::abs(aside) < rectangle.Width / 2;
}

void FoundTargets::Add(TargetableObject& target)
{
    if (m_Count < int(m_Found.size())) m_Found[size_t(m_Count++)] = &target;
}

// Id 0 marks a hidden fighter. If all the remaining ones are hidden, the index stops at m_Count
// and equals end().
void FoundTargets::Iterator::Skip()
{
    while (m_Index < m_Targets.m_Count && m_Targets.m_Found[size_t(m_Index)]->Id() == 0) ++m_Index;
}

namespace {

Sphere SphereAround(const Sphere& sphere) { return sphere; }
Sphere SphereAround(const Sector& sector) { return {sector.Apex, sector.Radius}; }
Sphere SphereAround(const Rectangle& rectangle) { return {rectangle.Near, rectangle.Length}; }

template <class Area, class F>
void ForEach(const Area& area, LayerMask layers, F call)
{
    std::array<engine::Collider*, 500> found; // more colliders than are ever in one area
    const Sphere sphere = SphereAround(area);
    const int count = The<engine::Physics>().FindInSphere(sphere.Centre, sphere.Radius, layers, found);
    for (int i = 0; i < count; ++i) {
        // Tests the object's position, so a collider that merely overlaps the edge of a sector or
        // rectangle does not count.
        if (IsIn(area, found[size_t(i)]->Object().Position())) call(found[size_t(i)]->Object());
    }
}

template <class Area>
FoundTargets Find(const Area& area, LayerMask layers)
{
    FoundTargets targets;
    ForEach(area, layers, [&](engine::SceneObject& object) {
        auto* target = object.Get<TargetableObject>();
        if (target && target->CanBeHit()) targets.Add(*target);
    });
    return targets;
}

template <class Area>
void DamageObjects(float damageValue, const Area& area)
{
    if (damageValue == 0) return;
    ForEach(area, Constant::Layer::BeInjureLayerMask, [&](engine::SceneObject& object) {
        if (auto* thing = object.Get<IBeInjure>()) thing->BeInjure(damageValue);
    });
}

template <class Area>
void DamageTargets(const Area& area, const Hit& hit, const SkillUtility::AreaAttack& areaHit)
{
    if (areaHit.SkillId != 0) DamageObjects(hit->ObsDamageValue, area);
    const int damage = hit->Damage;
    const bool isSpecial = SkillUtility::IsChangeDamageValue(areaHit.SkillId);
    for (TargetableObject* target : Find(area, SkillUtility::GetApplyLayerMask(areaHit.Layers, areaHit.Types))) {
        if (!SkillUtility::IsCanApplyDamage(*target, areaHit.Types, &target->Object() == areaHit.Attacker)) continue;
        // Starts from the saved damage each time, so the factor does not build up: with 10, an
        // ordinary zombie gets 40 and a boss after it 10 again.
        hit->Damage = isSpecial && target->IsOrdinaryZombie() ? damage * 4 : damage;
        target->ApplyDamage(hit);
    }
    hit->Damage = damage;
}

}

FoundTargets FindTargets(const Sphere& sphere, LayerMask layers) { return Find(sphere, layers); }
FoundTargets FindTargets(const Sector& sector, LayerMask layers) { return Find(sector, layers); }
FoundTargets FindTargets(const Rectangle& rectangle, LayerMask layers) { return Find(rectangle, layers); }

// Special values in a skill's list of targets; all other values are an EnemyType.
constexpr int HeroTargets = 5, AttackerItself = 6;

// With a list of types, `layers` is ignored. NORMAL and SPECIAL share a layer, so IsCanApplyDamage
// must still tell them apart. AttackerItself adds no layer: {5, 6} gives just the player layer.
LayerMask SkillUtility::GetApplyLayerMask(LayerMask layers, const ApplyTypes& types)
{
    if (!types) return layers;
    const auto holds = [&](EnemyType type) { return Contains(*types, int(type)); };
    LayerMask mask = 0;
    if (Contains(*types, HeroTargets)) mask |= Constant::Layer::PlayerLayerMask;
    if (holds(EnemyType::NORMAL) || holds(EnemyType::SPECIAL)) mask |= Constant::Layer::EnemyLayerMask;
    if (holds(EnemyType::ELITE)) mask |= Constant::Layer::EliteLayerMask;
    if (holds(EnemyType::BOSS)) mask |= Constant::Layer::BossLayerMask;
    return mask;
}

// An attacking hero needs both 5 and 6 in the list to be hit, an attacking enemy just 6, whatever
// its kind. With {5}, other heroes are hit but not the attacker. A fighter that is neither hero
// nor enemy is hit only when there is no list.
bool SkillUtility::IsCanApplyDamage(const TargetableObject& target, const ApplyTypes& types, bool isSelf)
{
    if (!types) return true;
    if (target.IsHero()) return Contains(*types, HeroTargets) && (!isSelf || Contains(*types, AttackerItself));
    const auto kind = target.EnemyKind();
    if (!kind) return false;
    // The limit at BOSS keeps a kind with a higher number from being mistaken for the special
    // values 5 and 6.
    return isSelf ? Contains(*types, AttackerItself) : *kind <= EnemyType::BOSS && Contains(*types, int(*kind));
}

bool SkillUtility::IsChangeDamageValue(int skillId)
{
    return skillId != 0 && Contains(GameConfig().SpecialDealSkillIds, skillId);
}

void SkillUtility::UmbrellaDamage(const Sector& sector, const Hit& hit, const AreaAttack& areaHit)
{
    DamageTargets(sector, hit, areaHit);
}
void SkillUtility::RectangleDamage(const Rectangle& rectangle, const Hit& hit, const AreaAttack& areaHit)
{
    DamageTargets(rectangle, hit, areaHit);
}

void SkillUtility::PointDamage(Vec3 from, engine::SceneObject& target, float minRange, float maxRange, const Hit& hit)
{
    const float distance = Distance(from, target.Position());
    if (distance < minRange || distance > maxRange) return;
    if (auto* fighter = FindInParentsOrChildren<TargetableObject>(target)) fighter->ApplyDamage(hit);
}

void SkillUtility::InjureSceneObject(float damageValue, const Sphere& sphere) { DamageObjects(damageValue, sphere); }
void SkillUtility::InjureSceneObject(float damageValue, const Sector& sector) { DamageObjects(damageValue, sector); }
void SkillUtility::InjureSceneObject(float damageValue, const Rectangle& rectangle)
{
    DamageObjects(damageValue, rectangle);
}

// A quadratic Bézier curve with its control point `high` above the middle, so the arc rises half
// as far. With high 2 and 4 points, t is 0, 0.25, 0.5 and 0.75, and the third point lies 1 above
// the middle.
std::vector<Vec3> SkillUtility::GetBezierCurve(Vec3 from, Vec3 to, float high, int number)
{
    std::vector<Vec3> points;
    const Vec3 control = (from + to) / 2 + engine::Up * high;
    for (int i = 0; i < number; ++i) {
        const float t = float(i) / float(number);
        points.push_back(Lerp(Lerp(from, control, t), Lerp(control, to, t), t));
    }
    return points;
}

Vec3 SkillUtility::FindRadomPositonInSphere(float outSideRaduis, float inSideRaduis, float y)
{
    const engine::Vec2 spread = The<engine::Random>().InCircle() * outSideRaduis;
    // Pushes the point outwards, so outSideRaduis is the width of the ring, not its outer radius:
    // a spread of length 1.5 with inSideRaduis 2 ends 3.5 from the origin.
    const engine::Vec2 position = Normalize(spread) * (Length(spread) + inSideRaduis);
    return {position.X, y, position.Y};
}

}
