/*
 * Lycuris throws a fan of toy soldiers that unfold, look for enemies and explode. Play builds one
 * hit for the whole throw and calls Release for each soldier, which works out its landing place
 * and delay. SoldierBomb then runs on its own timers from landing to search. The cast ends soon
 * after the throw, but its damage record is kept longer.
 */
#include "engine/motion/tween.h"
#include "game/battle/actors/role1017_lycuris.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/enums/fighting.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"

#include <cmath>
#include <cstdlib>

namespace game {

constexpr GameEffectId ToySoldierEffect = 101703;
constexpr GameEffectId ToySoldierWithMedalsEffect = 101715;

namespace {

struct ToySoldiers : SkillValues<ToySoldiers, 10172> {
    static constexpr auto UsedAttack = AttackKind::Current;
    int Soldiers = 0;
    float Range = 0;
    Percent ExtraDamage; // extra damage from chips, share of the attack
    void Read(SkillReader& row)
    {
        row("Soldiers", Soldiers, ChipType::Licorice_10172_AddMinesNum, TalentTypeEnum::AddSkillMinesNumber_1017);
        // The chip's share is kept apart from the row's values; Play turns it into damage.
        row("range", Range, {}, TalentTypeEnum::AddSkillMinesScope_1017)(ChipType::AttackPercent, ExtraDamage);
    }
};

// A toy soldier. It lands as a box, unfolds and hops to the nearest enemy.
class SoldierBomb : public WalkingBomb {
    void OnInit() override
    {
        WalkingBomb::OnInit();
        m_Body = Object().Find("Body");
        // OnShow and OnUpdate use the body without a check, so a model that lacks it must fail
        // here.
        if (!m_Body) engine::Fail("{0} has no child \"Body\"", Object().Name());
    }
    void OnShow(engine::EntityData& data) override
    {
        WalkingBomb::OnShow(data);
        // Sets back hop state, position and scale, so that a soldier shown again does not start
        // with values from its last use.
        m_IsHopping = false;
        m_HopTime = 0;
        m_Body->SetLocalPosition({});
        m_Body->SetLocalScale(Vec3{1, 1, 1} * Packed);
        // The sideways speed is 0.8 of the distance to the landing place, so soldiers with a
        // longer way are thrown faster.
        Throw((Data().TargetPosition - Object().Position()) * 0.8f + engine::Up * 1.5f);
        // Unfolding takes 0.3 s and is done 0.1 s before the search starts. With an ActiveDelay of
        // 0.15 it runs from 0.85 s to 1.15 s, and the search begins at 1.25 s. Both timers need
        // the same delay to keep this order.
        m_Scope.After(0.7f + Data().ActiveDelay, [this] { engine::LocalScaleTo(m_Scope, *m_Body, 1, 0.3f); });
        m_Scope.After(1.1f + Data().ActiveDelay, [this] { StartSearch(); });
    }
    void OnUpdate(float elapsed, float realElapsed) override
    {
        WalkingBomb::OnUpdate(elapsed, realElapsed);
        if (!m_IsHopping) return;
        m_HopTime += elapsed;
        // The absolute value turns each half wave into a hop, so the body never sinks below its
        // base. It rises up to 0.3 and lands about every 0.22 s (pi / 14). Only the body moves,
        // not the entity itself.
        m_Body->SetLocalPosition(engine::Up * (0.3f * std::abs(std::sin(m_HopTime * 14))));
    }
    void SetMoving(bool isMoving) override { m_IsHopping = isMoving; }

    static constexpr float Packed = 0.55f;
    engine::SceneObject* m_Body = nullptr;
    bool m_IsHopping = false;
    float m_HopTime = 0;
};

// Throws toy soldiers in a half circle in front of Lycuris. The damage report ends 3 s after the cast.
struct RoleSkill_10172 : HeroSkill<RoleSkill_10172, Role1017, ToySoldiers> {
    bool UseSkill() override { return CanStart() && StartCast(nullptr); }

private:
    Routine Play(Cast& cast) override
    {
        Role1017& role = Self();
        cast.Begin();
        co_await Seconds(0.5f);
        role.AnimController().PlaySkillAttack();
        // An attack of 200 with 10 percent from chips gives 220. The value is fixed here, before
        // the soldiers are released.
        const Hit hit = role.MakeShotHit(Attack() + m_Numbers.ExtraDamage.Of(Attack()));
        hit->DamageType = DamageType::BOOM;
        hit->BoomRaduis = m_Numbers.Range;
        hit->PenetrateNumber = 1;
        hit->ObsDamageValue = Row().ObsDamageValue;
        hit->SkillId = SKILL_ID;
        hit->BuffList = BuffUtility::GetBuffDataList(Row().SkillBuff, &role);
        co_await Seconds(0.6f);
        PlayGameSound(GameSounds::SpringIsWound);
        for (int i = 0; i < m_Numbers.Soldiers; ++i) Release(i, hit);
        co_await Seconds(0.3f);
        // The record is taken out of the cast so that it survives End. This local keeps it alive
        // through the 3 s wait, while the soldiers are still at work, so it must not be removed as
        // unused.
        const DamageRecord record = cast.TakeDamageRecord();
        cast.End();
        co_await Seconds(3);
    }

    void Release(int i, const Hit& hit)
    {
        constexpr float Reach = 3;
        const Role1017& role = Self();
        const engine::SceneObject& model = role.GetRoleAngleGameObj();
        const int soldiers = m_Numbers.Soldiers;
        // Each soldier gets the middle of an equal slice of the half circle. Four soldiers give
        // steps of 45 degrees and angles of -67.5, -22.5, 22.5 and 67.5 from the facing direction.
        // The loop in Play makes no call for zero soldiers, so the division has a valid divisor.
        const float step = 180.f / float(soldiers);
        const engine::Quat rotation =
            engine::Euler(0, engine::Yaw(model.Forward()) - 90 + step * (float(i) + 0.5f), 0);
        // Level 70 still gets the plain soldier, level 71 the one with medals.
        auto soldier = engine::MakePooled<BulletNormalData>(
            role.VORoleInfo().RoleLevel < 71 ? ToySoldierEffect : ToySoldierWithMedalsEffect);
        soldier->Position = model.Position() + model.Forward() + engine::Up * 1.3f;
        // The landing place is measured from the role, 3 away at the soldier's angle, while the
        // throw starts in front of the model.
        soldier->TargetPosition = role.Object().Position() + rotation * Vec3{0, 0, Reach};
        soldier->Scale = Vec3{1, 1, 1} * 0.7f;
        soldier->LifeTime = 15;
        soldier->Speed = 0.25f;
        soldier->Angle = engine::Yaw(role.Object().Forward());
        soldier->Damage = hit;
        soldier->TargetMask = Constant::Layer::MonsterLayerMask;
        soldier->BombRange = hit->BoomRaduis;
        soldier->BombEffectId = GameEffects::CakeBlast;
        soldier->BombSoundId = GameSounds::CakeBlast;
        // With 5 soldiers the delays are 0.3, 0.15, 0, 0.15 and 0.3 s. An even number has no true
        // middle: of 4 soldiers the third starts first.
        soldier->ActiveDelay = float(std::abs(i - soldiers / 2)) * 0.15f; // toys in the middle start first
        The<engine::Entities>().Show<SoldierBomb>(soldier);
    }
};

}

}
