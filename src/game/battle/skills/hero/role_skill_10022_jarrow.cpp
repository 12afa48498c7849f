#include "game/battle/actors/role1002_jarrow.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/bullet.h"
#include "game/battle/combat/searches.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

namespace game {

constexpr GameEffectId PistolShotEffect = 100203;
constexpr GameEffectId BothPistolsEffect = 100204;
constexpr GameSoundId LeftPistolSound = 20202;
constexpr GameSoundId RightPistolSound = 20203;

namespace {

struct OpeningHours : SkillValues<OpeningHours, 10022> {
    static constexpr auto UsedAttack = AttackKind::Current;
    Percent Damage; // damage of each shot, share of the attack
    void Read(SkillReader& row)
    {
        row("damage", Damage, ChipType::AttackPercent, TalentTypeEnum::AddSkillAttackValue_1002);
    }
};

// A bullet that flies through all enemies on its path. Relics and the targets' buffs do not change its damage.
class SkillStraightFly : public BulletEntity {
    void HitTargetableObject(TargetableObject& target, const Hit& damage) override { target.ApplyDamage(damage); }
};

// Jarrow fires both pistols quickly, always at the enemy that has the most other enemies around it.
struct RoleSkill_10022 : HeroSkill<RoleSkill_10022, Role1002, OpeningHours> {
    bool UseSkill() override
    {
        const Enemy* target = CanStart() ? FindTarget() : nullptr;
        return target && StartCast(target);
    }

private:
    static constexpr int LaunchTime = 40;      // number of shots, not a time
    static constexpr float WaitingTime = 0.1f; // seconds between two shots

    Enemy* FindTarget() const
    {
        return SkillUtility::FindNearlyTargetEnemy(Self().Object().Position(), 20, true, true);
    }

    Routine Play(Cast& cast) override
    {
        Role1002& role = Self();
        cast.Begin();
        co_await Seconds(0.5f);
        role.AnimController().PlaySkillAttack();
        if (const Ints& buffs = Row().SkillBuff; !buffs.empty()) {
            role.AddBuff(&role, buffs.front());
            cast.AtEnd([hero = Ref<Role1002>(&role), buff = buffs.front()] {
                if (hero) hero->RemoveBuff(buff);
            });
        }
        role.MotionController().SetRotateSpeed(20);
        cast.AtEnd([hero = Ref<Role1002>(&role)] { // hero is null if the battle ends during the cast
            if (!hero) return;
            hero->MotionController().SetRotateSpeed(hero->Traits().RotateSpeed);
            hero->AnimController().SkillEnd();
        });
        for (int i = 0; i < LaunchTime; ++i) {
            Shoot(i % 2 == 0 ? -0.25f : 0.25f);
            co_await Seconds(WaitingTime);
        }
        co_await Seconds(0.3f);
    }

    void Shoot(float aside)
    {
        Role1002& role = Self();
        const engine::SceneObject& model = role.GetRoleAngleGameObj();
        const Vec3 hand = model.Position() + model.Right() * aside;
        const float yaw = engine::Yaw(model.Forward());
        TowardsTarget();

        const Hit hit = MakeHit(&role);
        hit->Damage = m_Numbers.Damage.Of(Attack());
        hit->DamageType = DamageType::NORMAL;
        hit->ObsDamageValue = Row().ObsDamageValue;
        hit->SkillId = SKILL_ID;
        auto shot = engine::MakePooled<BulletNormalData>(PistolShotEffect);
        shot->Position = hand + engine::Up * 1.3f;
        shot->LifeTime = 0.7f;
        shot->Speed = 1;
        shot->Angle = yaw;
        shot->Damage = hit;
        shot->TargetMask = Constant::Layer::MonsterLayerMask;
        shot->HitEffectId = GameEffects::BloodHit;
        shot->PenetrateNumber = 999;
        The<engine::Entities>().Show<SkillStraightFly>(shot);

        role.AnimController().SetAttackMode(aside > 0);
        role.AnimController().FireTrigger();
        // Position of the muzzle.
        ShowSkillEffect(role, BothPistolsEffect, 0.2f, hand + model.Forward() * 0.95f + engine::Up * 1.25f);
        static const std::vector<int> sounds{LeftPistolSound, RightPistolSound};
        PlayGameSoundRandom(sounds);
    }

    // Turns Jarrow to the enemy within 6 m with the most enemies around it, or to the nearest if all are farther.
    void TowardsTarget()
    {
        const Vec3 position = Self().Object().Position();
        const Enemies near = SkillUtility::FindEnemyListSortByDistance(position, 6, true, true);
        const Enemy* target = near.empty() ? FindTarget() : SkillUtility::FindMaxHitEnemy(near, 6);
        if (target) Self().TowardsTarget(target->Object().Position());
    }
};

}

}
