/*
 * Runs the hero with the crossbow, whose shots are normal ones or, while he holds a heavy bolt,
 * heavy ones. OnUpdate puts heavy bolts on the ground when their skill is ready and remembers the
 * positions. AddSuperCrossbowNumber takes a collected bolt off that list and raises the count that
 * Fire checks. AddHpOverflow turns excess healing into a shield with a buff, and the callback set
 * in OnShow removes the buff when that shield goes.
 */
#include "game/battle/actors/role1001_daric.h"

#include "engine/base/random.h"
#include "engine/motion/tween.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/searches.h"
#include "game/battle/combat/shields.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/skills/hero/skills_1001_daric.h"
#include "game/battle/skills/hero/super_crossbow.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/enums/heroes.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

#include <algorithm>

namespace game {

constexpr GameEffectId LuckyBoltEffect = 100105;
constexpr GameSoundId BoltSound = 20101;
constexpr GameSoundId SecondBoltSound = 20102;
constexpr GameSoundId FoundHeavyBoltSound = 20107;
constexpr GameSoundId HeavyBoltSound = 20108;

namespace {
constexpr size_t MAX_SUPER_CROSSBOW = 3;
}

// The values come from the skill types themselves, so that SkillRow and IsCanUsedSkill get the
// same skill that ReadSkill and DamageOf are given as a type.
enum Role1001::SkillId : int {
    SKILL_ID_ONE = LuckyBolt::Skill,
    SKILL_ID_THREE = TheBigOne::Skill,
    SKILL_ID_FOUR = ThickCoat::Skill
};

void Role1001::OnShow(engine::EntityData& data)
{
    RoleBase::OnShow(data);
    IsAddingSuperCrossbow = false;
    m_SuperCrossbowNumber = 0;
    m_SuperCrossbowPointList.clear();
    // Counterpart of AddHpOverflow, which adds the first buff of this skill together with a new
    // shield. The skill row is read when the shield is removed, not when this function is set.
    Shields().ShieldRemove = [this](ShieldTypeEnum type) {
        if (type != ShieldTypeEnum::DARIC) return; // a shield from another hero
        const Ints& buffs = SkillRow(SKILL_ID_FOUR).SkillBuff;
        if (!buffs.empty()) RemoveBuff(buffs.front());
    };
}

void Role1001::OnUpdate(float elapsed, float realElapsed)
{
    RoleBase::OnUpdate(elapsed, realElapsed);
    // With 3 or more bolts on the ground the skill is not marked as used, so it can be used once a
    // bolt has been collected.
    if (IsDead() || !IsActive() || m_SuperCrossbowPointList.size() >= MAX_SUPER_CROSSBOW ||
        !Skills().IsCanUsedSkill(SKILL_ID_THREE))
        return;
    // One use of the skill pays for the whole batch, however many of its bolts find a place.
    Skills().UsedSkill(SKILL_ID_THREE);
    for (int i = ReadSkill<TheBigOne>(*this).Bolts; i > 0; --i) SpawnSuperCrossbow();
}

void Role1001::SpawnSuperCrossbow()
{
    std::vector<Vec3> points = The<BattleManager>().BattleEnemyManager().GetEnemyBornPointUsableList();
    // Keeps the enemies' spawn points that are at most 1 high and nearer than 10 to Daric; a point
    // at exactly 10 is dropped.
    std::erase_if(points, [this](Vec3 point) { return point.Y > 1 || Distance(point, Object().Position()) >= 10; });
    if (points.empty()) return;
    const Vec3 point = The<engine::Random>().OneOf(points);
    auto& boltPositions = m_SuperCrossbowPointList;
    // A place that already has a bolt is not replaced by another choice, so a batch of 2 can yield
    // 1 bolt. This also keeps the positions in the list unique.
    if (Contains(boltPositions, point)) return;
    boltPositions.push_back(point);
    SuperCrossbow::Show(point);
}

void Role1001::AddSuperCrossbowNumber(int number, Vec3 point)
{
    IsAddingSuperCrossbow = false;
    m_SuperCrossbowNumber += number;
    // A team can have several Darics. Removes the collected bolt from the list of each Daric.
    for (RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetRolesById(HeroId::Daric)) {
        // Positions are compared by value, so `point` must equal the one that SpawnSuperCrossbow
        // stored. Only the list changes for the other Darics; the bolt count rises for this one
        // alone.
        if (auto* daric = dynamic_cast<Role1001*>(hero)) std::erase(daric->m_SuperCrossbowPointList, point);
    }
    PlayGameSound(FoundHeavyBoltSound);
}

bool Role1001::Fire(TargetableObject& target)
{
    // If the base class refuses the shot, this returns before a hit is built or a heavy bolt is
    // spent.
    if (!RoleBase::Fire(target)) return false;
    const Hit hit = MakeShotHit(GetRoleData().Attack());
    Bonuses().ProWeaponSkill4(*hit);
    if (m_SuperCrossbowNumber > 0)
        SuperShot(hit);
    else
        NormalShot(target, hit);
    return true;
}

void Role1001::NormalShot(TargetableObject& target, const Hit& hit)
{
    if (IsMoving()) { // animates the recoil of the crossbow while Daric moves
        engine::SceneObject& bow = MainWeapon()->Object();
        const auto turn = [this, &bow](float angle) {
            return engine::TweenTo(
                m_Scope, [&bow] { return bow.LocalRotation(); }, [&bow](const Quat& q) { bow.SetLocalRotation(q); },
                engine::Euler(angle, 0, 0), 0.1f);
        };
        // The two turns run one after the other: to -30, then back to 0, so the bow ends in its
        // rest position.
        engine::Sequence(m_Scope).Add(turn(-30)).Add(turn(0));
    } else {
        static const Name attack{"Attack"};
        AnimController().PlayAnimation(attack, 0.1f);
    }
    if (Skills().IsCanUsedSkill(SKILL_ID_ONE)) {
        // The heal travels in the hit, so it must be set before ShootBullet. The lower limit of 1
        // matters when the share of maximum HP comes to 0.
        hit->AddHp = std::max(1, ReadSkill<LuckyBolt>(*this).Heal.Of(MaxHp()));
        AddGameEffect(LuckyBoltEffect, 3);
    }
    MainWeapon()->ShootBullet(target, hit, 1);
    static const std::vector<int> sounds{BoltSound, SecondBoltSound};
    PlayGameSoundRandom(sounds);
}

void Role1001::SuperShot(const Hit& hit)
{
    static const Name skill02{"Skill02"};
    AnimController().PlayAnimation(skill02, 0.1f);
    --m_SuperCrossbowNumber;
    const DRNewRoleSkill& row = SkillRow(SKILL_ID_THREE);
    hit->ObsDamageValue = row.ObsDamageValue;
    // Replaces the damage that Fire calculated from the attack value; the rest of the hit is kept.
    hit->Damage = DamageOf<TheBigOne>(*this);
    // The target given to Fire plays no part here. The search covers a radius of 10 around Daric,
    // and he turns to the result before the bolt leaves.
    const Sphere around{Object().Position(), 10};
    TargetableObject* target =
        SkillUtility::FindMaxHitTarget(FindTargets(around, Constant::Layer::MonsterLayerMask), 4);
    if (!target) return;
    TowardsTargetDirectly(target->Object().Position());
    MainWeapon()->ShootSuperBullet(*target, hit);
    m_attack_time = 2;
    PlayGameSound(HeavyBoltSound);
}

void Role1001::AddHpOverflow(int hp)
{
    if (IsDeaded() || !Skills().IsCanUsedSkill(SKILL_ID_FOUR)) return;
    const int max = ReadSkill<ThickCoat>(*this).MaxShield.Of(MaxHp());
    ShieldData shield;
    shield.type = ShieldTypeEnum::DARIC;
    const ShieldData* existing = Shields().GetShield(ShieldTypeEnum::DARIC);
    // Tops up a shield that still holds. With a maximum of 100, 80 left and 50 healed, min(100,
    // 130) gives 100. If nothing is gained, AddShield is not called. The buff was added with the
    // new shield, so it is not added again.
    if (existing && existing->number > 0) {
        shield = *existing;
        shield.number = std::min(max, existing->number + hp);
        if (shield.number > existing->number) AddShield(shield);
        return;
    }
    // No shield, or one that is down to 0: starts a new one. With a maximum of 100, healing of 50
    // gives a shield of 50 and healing of 130 one of 100.
    shield.number = shield.numberMax = std::min(max, hp);
    AddShield(shield);
    const Ints& buffs = SkillRow(SKILL_ID_FOUR).SkillBuff;
    if (!buffs.empty()) AddBuff(this, buffs.front());
}

}
