/*
 * Lets a hero with two pistols choose a target for each hand, turn the arm and shoot with one hand
 * at a time. OnUpdate searches at intervals and turns the arm a little in each step. Fire searches
 * again, lets FireHand use up the target of one hand, and then draws the hand for the next shot,
 * which is also the one that TurnArm follows. BuildHit puts the effects of the skills into the hit
 * before the bullet is created.
 */
#include "game/battle/actors/role1002_jarrow.h"

#include "engine/base/random.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/skills_1002_jarrow.h"
#include "game/core/constants.h"
#include "game/data/rows/heroes.h"

#include <algorithm>

namespace game {

namespace {
constexpr float SearchInterval = 0.1f; // seconds
constexpr float ArmSpeed = 1;          // degrees per step
constexpr float ArmReach = 85;
}

enum Role1002::SkillId : int {
    SKILL_ID_ONE = CoinToss::Skill,
    SKILL_ID_THREE = Thorns::Skill,
    SKILL_ID_FOUR = LastOrders::Skill
};

void Role1002::OnShow(engine::EntityData& data)
{
    RoleBase::OnShow(data);
    m_Targets[Left] = m_Targets[Right] = {};
    m_WantedAngle = m_SearchTime = 0;
    m_EndReadyFireCount = 0;
}

void Role1002::OnUpdate(float elapsed, float realElapsed)
{
    RoleBase::OnUpdate(elapsed, realElapsed);
    if (IsDead() || !IsActive()) return;
    m_SearchTime += elapsed;
    // FindTargets sets the timer back to 0 itself, so a search made by Fire also delays the next
    // one here.
    if (m_SearchTime >= SearchInterval) FindTargets();
    TurnArm();
    // The timer stands still while the count is 2. After a shot lowers it to 1, a full 2 seconds
    // pass before it rises again.
    if (m_EndReadyFireCount > 1) return;
    m_EndReadyFireTimer += elapsed;
    if (m_EndReadyFireTimer < 2) return;
    m_EndReadyFireTimer = 0;
    ++m_EndReadyFireCount;
}

// Each hand targets the nearest enemy on its side; both can target an enemy straight ahead. If special enemies are in
// range, other enemies are ignored.
void Role1002::FindTargets()
{
    m_SearchTime = 0;
    const engine::SceneObject& model = GetRoleAngleGameObj();
    const Vec3 position = Object().Position();
    bool hasSpecial = false;
    float nearest[2] = {};
    m_Targets[Left] = m_Targets[Right] = {};
    for (Enemy* enemy : SkillUtility::FindEnemiesInSector({model.Position(), model.Forward(), AttackRange(), 120})) {
        const bool isSpecial = enemy->EnemyKind() == EnemyType::SPECIAL;
        if (hasSpecial && !isSpecial) continue;
        // The exchange returns the old value, so the targets are cleared only at the first special
        // enemy. Ordinary enemies found before it are dropped, and the line above skips those that
        // follow.
        if (isSpecial && !std::exchange(hasSpecial, true)) m_Targets[Left] = m_Targets[Right] = {};
        const Vec3 offset = (enemy->Object().Position() - position).Horizontal();
        const float bearing = engine::SignedAngle(model.Forward(), offset, engine::Up),
                    distance = LengthSquared(offset);
        for (const Hand hand : {Left, Right}) {
            // Bearings are positive to the right. An enemy at 20 degrees is left to the right
            // hand, one at -20 to the left, and one at 0.5 passes for both, because each side
            // reaches 1 degree past the middle.
            if ((hand == Left ? bearing : -bearing) > 1) continue;
            // `nearest` counts only while the hand has a target, so old values do no harm after
            // the targets are cleared. The distances are squared, which is enough to compare them.
            if (m_Targets[hand] && distance >= nearest[hand]) continue;
            m_Targets[hand] = enemy;
            m_Bearings[hand] = bearing;
            nearest[hand] = distance;
        }
    }
}

// Turns the arm that fires next towards its target.
void Role1002::TurnArm()
{
    // Without a target the last wanted angle stays, and the arm goes on turning towards it.
    if (m_Targets[m_FirstHand]) m_WantedAngle = std::clamp(m_Bearings[m_FirstHand], -ArmReach, ArmReach);
    const float angle = AnimController().GetShootAngle();
    // Limits the change per call, whatever the elapsed time: from 10 degrees towards 40 the arm
    // goes to 11, and from 39.5 it goes straight to 40.
    AnimController().SetShootAngle(angle + std::clamp(m_WantedAngle - angle, -ArmSpeed, ArmSpeed));
}

bool Role1002::Fire(TargetableObject& target)
{
    if (!RoleBase::Fire(target)) return false;
    // Brings the targets up to date at the moment of the shot. FireHand takes its enemy from
    // m_Targets, not from the `target` parameter.
    FindTargets();
    const Hand other = m_FirstHand == Left ? Right : Left;
    // The other hand shoots only if the first could not, so one call fires at most one bullet.
    if (!FireHand(m_FirstHand)) FireHand(other);
    auto& random = The<engine::Random>();
    m_FirstHand = random.Int(0, 2) == 0 ? Left : Right;
    if (m_EndReadyFireCount > 0 && random.Int(0, 100) > 60) {
        AnimController().EndReadyFire();
        --m_EndReadyFireCount;
    }
    return true;
}

bool Role1002::FireHand(Hand hand)
{
    // Takes the target out of the array, so this hand has none until the next search. Get gives
    // null if there is no enemy to shoot at.
    Enemy* target = std::exchange(m_Targets[hand], {}).Get();
    WeaponBase* weapon = hand == Right ? MainWeapon() : SecondaryWeapon();
    if (!target || !weapon) return false;
    AnimController().SetAttackMode(hand);
    AnimController().FireTrigger();
    weapon->ShootBullet(*target, BuildHit(*target), hand);
    return true;
}

Hit Role1002::BuildHit(TargetableObject& target)
{
    const int attack = GetRoleData().Attack();
    const Hit hit = MakeShotHit(attack);
    hit->UsesTargetMarks = true; // marks on the target can change the damage
    Bonuses().ProWeaponSkill4(*hit);
    const bool isDeadly = Skills().IsCanUsedSkill(SKILL_ID_ONE);
    // Appends to the list, so one shot can carry the buffs of both skills below.
    const auto addBuffs = [&](const DRNewRoleSkill& row) {
        for (const BuffData& buff : BuffUtility::GetBuffDataList(row.SkillBuff, &target))
            hit->BuffList.push_back(buff);
    };
    if (Skills().IsCanUsedSkill(SKILL_ID_FOUR)) {
        const auto numbers = ReadSkill<LastOrders>(*this);
        hit->OtherTriggerHpRatio = numbers.ExtraHpLimit.Share();
        // The share is added to the full attack: with a share of 0.5 and an attack of 200, this is
        // 300.
        hit->EffectDamage = ShareOf(1 + numbers.Damage.Share(), attack);
        addBuffs(SkillRow(SKILL_ID_FOUR));
    }
    if (Skills().HasSkill(SKILL_ID_THREE)) {
        const auto numbers = ReadSkill<Thorns>(*this);
        // Owning the skill is not enough: each hit draws its own chance, and the buffs and extra
        // damage come together or not at all.
        if (The<engine::Random>().Percent(numbers.Chance.Value)) {
            addBuffs(SkillRow(SKILL_ID_THREE));
            hit->OtherAddDamagePercent = numbers.ExtraDamage.Share();
        }
    }
    hit->IsSecKill = isDeadly;
    return hit;
}

void Role1002::OnAttackStateChange()
{
    if (IsMoving()) return; // RoleMotionController animates Jarrow while he moves
    if (!IsAttacking())
        AnimController().PlayIdle();
    else if (IsUsingSkill())
        AnimController().PlaySkillAttack();
    else
        AnimController().PlayIdleAttack();
}

}
