#include "game/battle/skills/enemy/skill_single.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "game/battle/actors/targetable_object.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/battle/questions.h"
#include "game/core/common_utility.h"
#include "game/core/constants.h"

namespace game {

const SkillSingleKind& SkillSingleKind::Get(const std::string& name)
{
    static constexpr SkillSingleKind kinds[] = {
        {.Name = "SkillAcidMucusEntity", .Trail = 31103, .Landing = 400111},
        {.Name = "SkillGreenVenomEntity", .Trail = 31103, .Landing = 400111},
        {.Name = "SkillSpiderGreenVenomEntity",
         .MoveType = SkillMoveType::STRAIGHT_LINE,
         .Trail = 31103,
         .Landing = 400111},
    };
    for (const SkillSingleKind& kind : kinds) {
        if (name == kind.Name) return kind;
    }
    engine::Fail("nobody throws a {0}", name);
}

SkillSingleBaseData::SkillSingleBaseData(const std::string& kind, const std::string& assetName)
    : Kind(SkillSingleKind::Get(kind))
{
    Name = assetName;
    AssetName = assetName;
}

void SkillSingleBaseEntity::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Data = &dynamic_cast<SkillSingleBaseData&>(data);
    m_Now = {};
    if (m_Data->Kind.Trail > 0) The<EffectManager>().AddGameEffect(m_Data->Kind.Trail, 99, *this);
    Aim();
}

void SkillSingleBaseEntity::Aim()
{
    const SkillSingleKind& kind = m_Data->Kind;
    float seconds = m_Data->Speed > 0 ? m_Data->MaxDistance / m_Data->Speed : 0;
    if (kind.MoveType == SkillMoveType::NONE) m_Now.IsEndMove = true;
    if (kind.MoveType == SkillMoveType::STRAIGHT_LINE && m_Data->TargetTrans)
        m_Now.EndPoint = m_Data->TargetTrans->Position();
    if (kind.MoveType == SkillMoveType::BEZIER_CURVE) {
        const Vec3 from = m_Now.StartPoint = Object().Position();
        const float farthest = m_Data->MaxDistance;
        const Vec3 to = m_Now.EndPoint =
            farthest > 0 ? from + Normalize(Object().Forward()) * farthest : m_Data->TargetPos;
        const float length = farthest > 0 ? farthest : Distance(from, to);
        if (m_Data->BezierHight <= 0)
            m_Data->BezierHight = Distance(from, to) * The<engine::Random>().Float(0.4f, 0.6f);
        m_Now.CenterPoint = (from + to) / 2 + engine::Up * m_Data->BezierHight;
        m_Now.Offset = length > 0 ? std::max(CommonUtility::GetRound(m_Data->Speed / (length * 10), 2), 0.01f) : 1;
        seconds = engine::Clock::Step / m_Now.Offset;
    }
    if (kind.IsShowSkillRange)
        SkillUtility::ShowSkillRange(seconds, m_Now.EndPoint, m_Data->SkillDamageType, m_Data->DamageRange1,
                                     m_Data->DamageRange2, engine::Forward);
}

void SkillSingleBaseEntity::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    if (!m_Now.IsEndMove) Move(elapsed);
    const auto applies = m_Data->Kind.DamageType;
    if (applies == game::SkillDamageType::TIMEINTERVAL && !m_Now.IsEndMove) {
        m_Now.InterValTimeCount += elapsed;
        if (m_Now.InterValTimeCount >= m_Data->DamageIntervalTime) m_Now.InterValTimeCount = 0, OnApplySkill();
    }
    if (applies == game::SkillDamageType::MOVEEND && m_Now.IsEndMove && !std::exchange(m_Now.IsApplyDamage, true))
        OnApplySkill();
    // Whoever had no time to apply is over with its move.
    const bool isPending = applies == game::SkillDamageType::MOVEEND || m_Now.IsApplyDamage;
    if (m_Now.IsEndMove && (m_Now.IsSkillOver || !isPending)) HideSelf();
}

void SkillSingleBaseEntity::Move(float elapsed)
{
    if (m_Data->Kind.MoveType == SkillMoveType::BEZIER_CURVE) return MoveOnCurve();
    engine::SceneObject& object = Object();
    if (m_Data->Kind.MoveType == SkillMoveType::FOLLOW_MOVE) {
        const engine::SceneObject* target = m_Data->TargetTrans.Get();
        const Vec3 way = target ? target->Position() - object.Position() : Vec3{};
        m_Now.IsEndMove = Length(way) < 1; // or its target is gone
        if (m_Now.IsEndMove) return;
        object.SetRotation(RotateTowards(object.Rotation(), engine::LookRotation(way.Level()), m_Data->RotaSpeed));
    } else {
        m_Now.MoveDis += m_Data->Speed * elapsed;
        m_Now.MoveTicker += elapsed;
        m_Now.IsEndMove = (m_Data->MaxDistance > 0 && m_Now.MoveDis >= m_Data->MaxDistance) ||
                          (m_Data->MoveTime > 0 && m_Now.MoveTicker >= m_Data->MoveTime);
    }
    object.SetPosition(object.Position() + object.Forward() * (m_Data->Speed * elapsed));
}

void SkillSingleBaseEntity::MoveOnCurve()
{
    const float t = m_Now.Progress = std::min(m_Now.Progress + m_Now.Offset, 1.f);
    const Vec3 next =
        Lerp(Lerp(m_Now.StartPoint, m_Now.CenterPoint, t), Lerp(m_Now.CenterPoint, m_Now.EndPoint, t), t);
    if (next != Object().Position()) Object().LookAt(next);
    Object().SetPosition(next);
    m_Now.IsEndMove = t > 0.999f;
}

void SkillSingleBaseEntity::OnApplySkill()
{
    m_Now.IsApplyDamage = true;
    const SkillSingleKind& kind = m_Data->Kind;
    if (kind.Landing > 0) The<EffectManager>().AddGameEffect(kind.Landing, 5, Object().Position());
    m_Scope.After(kind.Wait, [this] {
        SkillDamage();
        m_Now.IsSkillOver = true;
    });
}

void SkillSingleBaseEntity::SkillDamage()
{
    const engine::SceneObject* target = m_Data->TargetTrans.Get();
    const BattleModeEnum mode = CurrentBattleMode();
    if (mode == BattleModeEnum::STORY && target && target->Tag() == Name(Constant::GuardAttackTarget)) {
        if (auto* guarded = target->Above<TargetableObject>()) guarded->ApplyDamage(m_Data->damageInfo);
    }
    if (mode == BattleModeEnum::MINIGUN && target && target->Tag() == Name(Constant::Obstructions)) {
        if (auto* thing = FindAt<IBeInjure>(*target)) thing->BeInjure(float(m_Data->damageInfo->Damage));
        return;
    }
    const Vec3 here = Object().Position(), ahead = Object().Forward().Level();
    SkillUtility::AreaHit how{m_Data->TargetLayer, {}, m_Data->SkillId, &Object()};
    if (!m_Data->ApplyDamageObjectTypes.empty()) how.Types = m_Data->ApplyDamageObjectTypes;
    const float first = m_Data->DamageRange1, second = m_Data->DamageRange2;
    if (m_Data->SkillDamageType == SkillDamageCountType::SECTOR)
        SkillUtility::UmbrellaDamage({here, ahead, first, second}, m_Data->damageInfo, how);
    else
        SkillUtility::RectangleDamage({here, ahead, first, second}, m_Data->damageInfo, how);
}

}
