/*
 * Flies the projectiles of enemies and applies their damage. The data picks its kind by name and
 * skill, ShowSingleSKill picks the entity class, and OnShow resets the flight and aims. Each
 * update moves the projectile first and then decides about damage, either at intervals or once on
 * arrival. OnApplySkill shows effects and residue, waits for the damage delay, strikes and calls
 * SkillOver; the entity hides when both its movement and its skill are over. The warnings repeat
 * the arithmetic of the flight, so the two have to change together.
 */
#include "game/battle/skills/enemy/skill_single.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "game/battle/actors/targetable_object.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/residue.h"
#include "game/battle/queries.h"
#include "game/core/common_utility.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"

namespace game {

SkillSingleBaseData::SkillSingleBaseData(std::string_view kind, std::string_view assetName, int skillId)
    : Kind(SkillSingleKind::Get(kind, skillId)), SkillId(skillId)
{
    Name = assetName;
    AssetName = engine::Name(assetName);
}

namespace {
// Share of a curve covered in one step: speed 12 over 10 metres gives 12 / 100 = 0.12, so the
// curve is complete in the ninth step. The minimum of 0.01 keeps a slow projectile moving and
// FlightSeconds from dividing by 0; it limits a flight to about 100 steps. Without a distance, one
// step completes the curve.
float ProgressPerStep(float speed, float distance)
{
    return distance > 0 ? std::max(CommonUtility::GetRound(speed / (distance * 10), 2), 0.01f) : 1;
}
}

// Uses the same rounded progress as the flight itself, so it can differ from distance divided by
// speed. It does not apply to projectiles with a MoveTime.
float FlightSeconds(float speed, float distance)
{
    return engine::Clock::StepSeconds / ProgressPerStep(speed, distance);
}

void ShowHitWarning(const SkillSingleBaseData& thrown, float seconds)
{
    using engine::Clock;
    // Damage is checked once per step, so the interval is rounded up to whole steps. With steps of
    // 0.02 seconds, an interval of 0.31 becomes 0.32, which is 3.2 metres at speed 10. Subtracting
    // 0.01 prevents a small float error from adding a step. Interval and speed have to be above 0,
    // as the result is a divisor below.
    const float hitDistance =
        std::ceil(thrown.DamageIntervalTime / Clock::StepSeconds - 0.01f) * Clock::StepSeconds * thrown.Speed;
    // Seconds from a hit to its damage. Damage that is due after the projectile's flight is lost.
    const float wait = thrown.Kind.Class ? 0 : thrown.Kind.DamageDelay;
    // Finds the last multiple of hitDistance whose damage still comes in time. With 10 metres,
    // speed 10, a delay of 0.1 and a hit every 3 metres: 9.01 / 3 rounds down to 3, so the last
    // hit is at 9 metres.
    const float last = std::floor((thrown.MaxDistance - wait * thrown.Speed + 0.01f) / hitDistance) * hitDistance;
    const Vec3 forward = thrown.Rotation * engine::Forward, first = thrown.Position + forward * hitDistance;
    if (thrown.SkillDamageType == SkillDamageCountType::SECTOR)
        SkillUtility::ShowSkillPath(seconds, first.Horizontal(), (thrown.Position + forward * last).Horizontal(),
                                    thrown.DamageRange1);
    else
        SkillUtility::ShowSkillRange(seconds, first.Horizontal(), thrown.SkillDamageType,
                                     last - hitDistance + thrown.DamageRange1, thrown.DamageRange2, forward);
}

void ShowSingleSKill(std::shared_ptr<SkillSingleBaseData> data)
{
    // Read before the call, because `data` is moved away in the same argument list. A kind without
    // its own class uses the base entity.
    const auto kind = data->Kind.Class;
    The<engine::Entities>().Show(kind ? kind() : engine::EntityClass::Of<SkillSingleBaseEntity>(), std::move(data));
}

void SkillSingleBaseEntity::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Data = &dynamic_cast<SkillSingleBaseData&>(data);
    // Clears progress and flags from an earlier flight. InitProperty comes before Aim because Aim
    // already reads speed, distance and height from the data.
    m_Flight = {};
    if (m_Data->Kind.TrailEffect > 0) The<EffectManager>().AddGameEffect(m_Data->Kind.TrailEffect, 99, *this);
    if (m_Data->Kind.TrailSound > 0) PlayGameSound(m_Data->Kind.TrailSound);
    InitProperty();
    Aim();
}

void SkillSingleBaseEntity::Aim()
{
    const SkillSingleKind& kind = m_Data->Kind;
    float seconds = m_Data->Speed > 0 ? m_Data->MaxDistance / m_Data->Speed : 0;
    // Without movement the flight counts as ended from the start, so MoveOver is not called and
    // damage on arrival comes with the first update.
    if (kind.MoveType == SkillMoveType::NONE) m_Flight.IsEndMove = true;
    // In a straight flight EndPoint only places the warning; the projectile itself flies along its
    // own forward direction.
    if (kind.MoveType == SkillMoveType::STRAIGHT_LINE && m_Data->TargetTrans)
        m_Flight.EndPoint = m_Data->TargetTrans->Position();
    if (kind.MoveType == SkillMoveType::BEZIER_CURVE) {
        const Vec3 from = m_Flight.StartPoint = Object().Position();
        const float farthest = m_Data->MaxDistance;
        // A MaxDistance above 0 takes precedence: the curve then ends that far ahead and TargetPos
        // is ignored.
        const Vec3 to = m_Flight.EndPoint =
            farthest > 0 ? from + Normalize(Object().Forward()) * farthest : m_Data->TargetPos;
        const float length = farthest > 0 ? farthest : Distance(from, to);
        // The height of the kind wins over that of the data. If both are 0, a random height is
        // used, 4 to 6 metres for a flight of 10 metres. This is the height of the control point;
        // the curve itself rises to half of it.
        if (kind.BezierHight > 0) m_Data->BezierHight = kind.BezierHight;
        if (m_Data->BezierHight <= 0)
            m_Data->BezierHight = Distance(from, to) * The<engine::Random>().Float(0.4f, 0.6f);
        m_Flight.CenterPoint = (from + to) / 2 + engine::Up * m_Data->BezierHight;
        m_Flight.Offset = m_Data->MoveTime > 0 ? engine::Clock::StepSeconds / m_Data->MoveTime
                                               : ProgressPerStep(m_Data->Speed, length);
        seconds = engine::Clock::StepSeconds / m_Flight.Offset;
    }
    if (kind.IsShowSkillRange)
        SkillUtility::ShowSkillRange(seconds, m_Flight.EndPoint, m_Data->SkillDamageType, m_Data->DamageRange1,
                                     m_Data->DamageRange2, engine::Forward);
}

void SkillSingleBaseEntity::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    if (!m_Flight.IsEndMove) {
        Move(elapsed);
        if (m_Flight.IsEndMove) MoveOver();
    }
    const auto applies = m_Data->Kind.DamageType;
    if (applies == game::SkillDamageType::TIMEINTERVAL && !m_Flight.IsEndMove) {
        m_Flight.InterValTimeCount += elapsed;
        // The counter restarts at 0 and drops the surplus, which is why ShowHitWarning rounds up
        // to whole steps. The step that ends the flight deals no interval damage.
        if (m_Flight.InterValTimeCount >= m_Data->DamageIntervalTime) {
            m_Flight.InterValTimeCount = 0;
            m_Flight.IsApplyDamage = true;
            OnApplySkill();
        }
    }
    // The exchange makes sure that damage on arrival is applied once, although IsEndMove stays
    // true in later updates.
    if (applies == game::SkillDamageType::MOVEEND && m_Flight.IsEndMove &&
        !std::exchange(m_Flight.IsApplyDamage, true))
        OnApplySkill();
    // A projectile that deals damage at intervals ends without a hit if it arrives before the first interval is over.
    const bool isPending =
        applies != game::SkillDamageType::TIMEINTERVAL || m_Flight.IsApplyDamage || m_Data->Kind.Class;
    // After a landing hit the entity has to stay until SkillOver, or the delayed damage would be
    // lost. With an interval of 0.5 and a flight of 0.4 seconds no hit is pending, so it hides at
    // once.
    if (m_Flight.IsEndMove && (m_Flight.IsSkillOver || !isPending)) HideSelf();
}

void SkillSingleBaseEntity::Move(float elapsed)
{
    if (m_Data->Kind.MoveType == SkillMoveType::BEZIER_CURVE) return MoveOnCurve();
    engine::SceneObject& object = Object();
    if (m_Data->Kind.MoveType == SkillMoveType::FOLLOW_MOVE) {
        const engine::SceneObject* target = m_Data->TargetTrans.Get();
        const Vec3 offset = target ? target->Position() - object.Position() : Vec3{};
        m_Flight.IsEndMove = Length(offset) < 1; // also true if the target was removed
        if (m_Flight.IsEndMove) return;
        // RotaSpeed is applied per step and not scaled by `elapsed`. Only the horizontal offset
        // counts, so the projectile does not tilt towards the target's height.
        object.SetRotation(
            RotateTowards(object.Rotation(), engine::LookRotation(offset.Horizontal()), m_Data->RotaSpeed));
    } else {
        m_Flight.MoveDis += m_Data->Speed * elapsed;
        m_Flight.MoveTicker += elapsed;
        m_Flight.IsEndMove = (m_Data->MaxDistance > 0 && m_Flight.MoveDis >= m_Data->MaxDistance) ||
                             (m_Data->MoveTime > 0 && m_Flight.MoveTicker >= m_Data->MoveTime);
    }
    // Also runs in the step that ends a straight flight, so it can overshoot: at 0.2 metres per
    // step, a MaxDistance of 1.1 ends at 1.2 metres.
    object.SetPosition(object.Position() + object.Forward() * (m_Data->Speed * elapsed));
}

void SkillSingleBaseEntity::MoveOnCurve()
{
    // Progress grows by a fixed amount per call and ignores the elapsed time. Float sums may stay
    // just below 1, so the flight already ends above 0.999.
    const float t = m_Flight.Progress = std::min(m_Flight.Progress + m_Flight.Offset, 1.f);
    const Vec3 next =
        Lerp(Lerp(m_Flight.StartPoint, m_Flight.CenterPoint, t), Lerp(m_Flight.CenterPoint, m_Flight.EndPoint, t), t);
    if (next != Object().Position()) Object().LookAt(next);
    Object().SetPosition(next);
    m_Flight.IsEndMove = t > 0.999f;
}

void SkillSingleBaseEntity::OnApplySkill()
{
    const SkillSingleKind& kind = m_Data->Kind;
    const Vec3 position = Object().Position();
    if (kind.LandingEffect > 0)
        The<EffectManager>().AddGameEffect(kind.LandingEffect, 5, position, Object().Rotation());
    if (kind.LandingSound > 0) PlayGameSound(kind.LandingSound);
    if (kind.Residue > 0)
        ResidueBase::Create(kind.Residue, position, m_Data->AttackObject.Get(), Constant::Layer::PlayerLayerMask);
    if (!kind.HasDirectDamage) return SkillOver();
    // The position is kept from the moment of the hit, because a projectile with interval damage
    // flies on during the delay. SkillOver does not stop such a flight; it only allows the entity
    // to hide once the movement has ended.
    m_Scope.Run([this, position]() -> engine::Routine {
        co_await engine::Seconds(m_Data->Kind.DamageDelay);
        // hits around the point where the projectile landed
        SkillDamage(position - engine::Up * m_Data->Kind.DamageDepth);
        SkillOver();
    });
}

bool SkillSingleBaseEntity::StrikeGuarded()
{
    const engine::SceneObject* target = m_Data->TargetTrans.Get();
    if (!target || target->Tag() != Name(Constant::GuardAttackTarget)) return false;
    if (auto* guarded = target->FindInParents<TargetableObject>()) guarded->ApplyDamage(m_Data->damageInfo);
    // Also true if no TargetableObject was found: the result tells what the target is, not whether
    // damage was dealt.
    return true;
}

void SkillSingleBaseEntity::SkillDamage(Vec3 position)
{
    const engine::SceneObject* target = m_Data->TargetTrans.Get();
    const BattleModeEnum mode = CurrentBattleMode();
    // The guarded object is struck wherever the projectile landed, and the area hit below still
    // follows.
    if (mode == BattleModeEnum::STORY) StrikeGuarded();
    if (mode == BattleModeEnum::MINIGUN && target && target->Tag() == Name(Constant::Obstructions)) {
        if (auto* obstacle = FindInParentsOrChildren<IBeInjure>(*target))
            obstacle->BeInjure(float(m_Data->damageInfo->Damage));
        // An obstacle as target replaces the area hit, even if nothing on it can be injured.
        return;
    }
    StrikeAround(position, m_Data->SkillDamageType, m_Data->DamageRange1, m_Data->DamageRange2);
}

void SkillSingleBaseEntity::StrikeAround(Vec3 position, SkillDamageCountType shape, float first, float second)
{
    const Vec3 forward = Object().Forward().Horizontal();
    SkillUtility::AreaAttack areaHit{m_Data->TargetLayer, {}, m_Data->SkillId, &Object()};
    // An empty list leaves the default of areaHit, so the types are not restricted.
    if (!m_Data->ApplyDamageObjectTypes.empty()) areaHit.Types = m_Data->ApplyDamageObjectTypes;
    // For a sector, `first` is the radius and `second` the angle. Every other shape is treated as
    // a rectangle, with `first` as its length along the projectile's direction.
    if (shape == SkillDamageCountType::SECTOR)
        SkillUtility::UmbrellaDamage({position, forward, first, second}, m_Data->damageInfo, areaHit);
    else
        SkillUtility::RectangleDamage({position, forward, first, second}, m_Data->damageInfo, areaHit);
}

}
