/*
 * Runs a hero whose attack holds several enemies in the air at once. Fire triggers the animation
 * and, a quarter of a second later, UpdateTargets fills the free places in m_AttackTargetList with
 * near enemies and AttackTarget starts a lift for each new one. An enemy keeps its place until it
 * is destroyed or RemoveEnemyFormAttackList releases it. Apart from the attack, enemy deaths can
 * raise a bonus whose level is kept in m_Skill3BuffLayers.
 */
#include "game/battle/actors/role1005_omega.h"

#include "engine/base/random.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/searches.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/skills/hero/gravity.h"
#include "game/battle/skills/hero/skills_1005_omega.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/heroes.h"

#include <algorithm>

namespace game {

constexpr GameEffectId LiftEffect = 100503;
constexpr GameEffectId LiftedHitEffect = 100504;

void Role1005::OnShow(engine::EntityData& data)
{
    RoleBase::OnShow(data);
    m_AttackTargetList.clear();
    m_Skill3BuffLayers = 0;
    // The skill is tested once, at showing: a Rising skill gained later does not subscribe until
    // the next OnShow.
    if (Skills().HasSkill(Rising::Skill)) m_Scope.On<BattleEnemyDeadResponseEventArgs>([this] { AddKillBonus(); });
}

void Role1005::StopAttack()
{
    RoleBase::StopAttack();
    PlayHum(false);
}

void Role1005::PlayHum(bool isOn)
{
    static const std::vector<int> hums{20501, 20502, 20503};
    // The ID is set to 0 as it is handed over, so a later call cannot stop the same sound twice.
    // Stopping comes first, so hums of successive attacks do not pile up.
    StopSound(std::exchange(m_AttackHitID, 0));
    if (isOn) m_AttackHitID = PlayGameSoundRandom(hums);
}

// ---- Enemies that Omega lifts

bool Role1005::Fire(TargetableObject& target)
{
    if (!RoleBase::Fire(target)) return false;
    AnimController().FireTrigger();
    AddGameEffect(LiftEffect, 2);
    m_Scope.After(0.25f, [this] {
        if (IsDead()) return;
        UpdateTargets();
        // The wait may outlast the attack. The argument is then false, and the call silences the
        // hum instead of starting it.
        PlayHum(IsAttacking() && !m_AttackTargetList.empty());
    });
    return true;
}

void Role1005::RemoveEnemyFormAttackList(const Enemy* enemy)
{
    std::erase_if(m_AttackTargetList,
                  [enemy](const Ref<Enemy>& liftedEnemy) { return !liftedEnemy || liftedEnemy.Get() == enemy; });
}

void Role1005::UpdateTargets()
{
    // Removes only destroyed enemies. RemoveEnemyFormAttackList removes living ones when Omega releases them.
    std::erase_if(m_AttackTargetList, [](const Ref<Enemy>& enemy) { return !enemy; });
    // The cast to int keeps the result signed: with Held at 3 and 4 enemies in the list it is -1
    // and the method returns, where an unsigned result would wrap to a huge number.
    const int free = ReadSkill<UpYouGo>(*this).Held - int(m_AttackTargetList.size());
    if (free <= 0) return;
    Enemies near = SkillUtility::FindEnemyListSortByDistance(Object().Position(), AttackRange(), true, false);
    // The minimum makes this a pure cut. Growing the list would append null pointers, which the
    // loop dereferences.
    near.resize(std::min(near.size(), size_t(free)));
    for (Enemy* enemy : near) {
        const auto isSameEnemy = [enemy](const Ref<Enemy>& liftedEnemy) { return liftedEnemy.Get() == enemy; };
        if (std::any_of(m_AttackTargetList.begin(), m_AttackTargetList.end(), isSameEnemy)) continue;
        m_AttackTargetList.emplace_back(enemy);
        AttackTarget(*enemy);
    }
}

void Role1005::AttackTarget(Enemy& enemy)
{
    const Hit hit = MakeHit(this);
    hit->Damage = GetRoleData().Attack();
    hit->DamageType = DamageType::FLOATING;
    hit->UpDis = 0.8f;
    hit->AddHitEffectToParent = true;
    hit->DelayedDamage = 0.5f;
    hit->HitEffectId = LiftedHitEffect;
    AirAtkEntity::Show(*this, enemy, hit, GetRoleData().AttackSpeed(), ReadSkill<UpYouGo>(*this).Harder.Share());
}

// ---- Omega's bonus for kills

void Role1005::AddKillBonus()
{
    const auto numbers = ReadSkill<Rising>(*this);
    if (IsDead() || m_Skill3BuffLayers >= numbers.Most || !The<engine::Random>().Percent(numbers.Chance.Value))
        return;
    ++m_Skill3BuffLayers;
    // at(0) throws if the skill's row lists no buff, so the row needs at least one.
    AddBuff(this, SkillRow(Rising::Skill).SkillBuff.at(0));
    const Buff* buff = Buffs().GetBuff(BuffType::OUTSTANDING);
    if (!buff) return;
    // The bonuses last as long as the OUTSTANDING buff, and their size follows the level: an extra
    // attack of 5% passes 0.05 at the first successful roll and 0.10 at the second.
    const float seconds = buff->BaseData().BuffSec, steps = float(m_Skill3BuffLayers);
    if (numbers.ExtraAttack.Value > 0)
        Bonuses().AddTemporarily(AttributeTypeEnum::ATTACK_MULTIPLE, numbers.ExtraAttack.Share() * steps, seconds);
    if (numbers.ExtraAttackSpeed.Value > 0)
        Bonuses().AddTemporarily(AttributeTypeEnum::ATTACK_SPEED_MULTIPLE, numbers.ExtraAttackSpeed.Share() * steps,
                                 seconds);
}

}
