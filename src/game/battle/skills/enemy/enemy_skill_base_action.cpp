/*
 * Turns the row of an enemy's skill into a prepared hit and applies that hit to an area. OnStart
 * looks up the row, lets the derived class read its own numbers, then builds the hit; row,
 * duration and hit stay in the object for later calls. SkillDamage depends on that preparation and
 * may run many times for one start. It first offers the strike to StrikeGuardTarget, and searches
 * the skill's area only if that returns false.
 */
#include "game/battle/skills/enemy/enemy_skill_base_action.h"

#include "game/battle/combat/areas.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/queries.h"
#include "game/core/constants.h"
#include "game/core/engine_names.h"
#include "game/core/exact_share.h"
#include "game/core/test_component.h"
#include "game/data/rows/fighters.h"

namespace game {

void EnemySkillBaseAction::Fields(Archive& a) { a("LockTarget", LockTarget)("SkillId", SkillId); }

void EnemySkillBaseAction::OnStart()
{
    Enemy& enemy = Self();
    if (!enemy.Skills().HasSkill(SkillId)) {
        LogOnce(engine::Level::Warning, "没有{0}的数据", SkillId.Get());
        return;
    }
    m_Row = enemy.GetEnemyData().SkillDatas().at(SkillId);
    EnemySkillReader numbers(m_Row->OtherParams);
    Read(numbers);
    // A derived class that times its skill by an animation calls SetSkillTime after this method,
    // because this line overwrites the duration.
    m_SkillTime = m_Row->SkillDuration;
    m_Damage = MakeHit(&enemy);
    m_Damage->BuffList = BuffUtility::GetBuffDataList(m_Row->SkillBuff, &enemy);
    m_Damage->Damage = GetSKillDamageValue();
    m_Damage->ObsDamageValue = m_Row->ObsDamageValue;
}

Status EnemySkillBaseAction::OnUpdate() { return Status::Success; }

int EnemySkillBaseAction::GetSKillDamageValue() const
{
    // SkillApplyValue is a percentage: 150 with an attack of 200 gives a share of 1.5, so 300
    // damage.
    return ShareOf(m_Row->SkillApplyValue * 0.01, Self().GetAttributes().GetAttack());
}

bool StrikeGuardTarget(Enemy& enemy, engine::SceneObject* target)
{
    if (!target) return false;
    const BattleModeEnum mode = CurrentBattleMode();
    // Guarded objects and barricades take the enemy's plain attack; the percentage in the skill's
    // row plays no part.
    const int attack = enemy.GetEnemyData().Attack();
    if (mode == BattleModeEnum::STORY && enemy.GetEnemyData().BaseData().BehaviorType == DRMonsterBase::AtCar &&
        target->Tag() == Name(Constant::GuardAttackTarget)) {
        if (auto* guarded = target->FindInParents<TargetableObject>()) {
            const Hit hit = MakeHit(&enemy);
            hit->Damage = attack;
            guarded->ApplyDamage(hit);
        }
        // Mode, behaviour and tag decide the result, so this is true even if no TargetableObject
        // was found to damage.
        return true;
    }
    if (mode == BattleModeEnum::MINIGUN && target->Tag() == Name(Constant::Obstructions)) {
        if (auto* obstacle = FindInParentsOrChildren<IBeInjure>(*target)) obstacle->BeInjure(float(attack));
        return true;
    }
    return false;
}

void EnemySkillBaseAction::SkillDamage(Vec3 startPos, Vec2 more) const
{
    if (!m_Row || StrikeGuardTarget(Self(), LockTarget.Get().Get())) return;
    const Vec3 forward = Owner().Forward();
    const float first = m_Row->SkillRange.at(0) + more.X, second = m_Row->SkillRange.at(1) + more.Y;
    const auto kind = SkillDamageCountType(m_Row->SkillRangeType);
    if (The<Test::TestComponent>().IsShowDebugSkillRange)
        SkillUtility::ShowSkillRange(1, startPos, kind, first, second, forward);
    const SkillUtility::AreaAttack areaHit{Constant::Layer::PlayerLayerMask, m_Row->SkillObject, SkillId, &Owner()};
    // Each strike works on its own copy, so the prepared hit is unchanged for the next one.
    const Hit hit = m_Damage->CopySelf();
    if (kind == SkillDamageCountType::SECTOR)
        SkillUtility::UmbrellaDamage({startPos, forward, first, second}, hit, areaHit);
    else if (kind == SkillDamageCountType::RECTANGLE)
        SkillUtility::RectangleDamage({startPos, forward, first, second}, hit, areaHit);
}

}
