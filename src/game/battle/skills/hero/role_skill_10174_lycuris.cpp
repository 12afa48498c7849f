/*
 * Plays a skill that throws one bomb forward. UseSkill only checks and starts the cast; Play runs
 * as a coroutine, prepares the hit and the goal, waits for the animation and then shows a
 * CakeBombThrow. The explosion range travels from the skill's row through the hit into the bullet
 * data.
 */
#include "game/battle/actors/role1017_lycuris.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/enums/fighting.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

namespace game {

constexpr GameEffectId LargeCakeEffect = 101710;
constexpr GameEffectId LargeCakeBlastEffect = 101711;
constexpr GameSoundId BirthdaySound = 21705;

namespace {

struct Birthday : SkillValues<Birthday, 10174> {
    static constexpr auto UsedAttack = AttackKind::Current;
    float Range = 0; // metres: explosion range of each small cake
    void Read(SkillReader& row) { row("range", Range); }
};

// Lycuris throws a large cake 6 m ahead.
struct RoleSkill_10174 : HeroSkill<RoleSkill_10174, Role1017, Birthday> {
    bool UseSkill() override
    {
        return CanStart() && StartCast(nullptr, {.ReportsStart = false, .ReportsEnd = false, .RecordsDamage = false});
    }

private:
    Routine Play(Cast&) override
    {
        Role1017& role = Self();
        role.AnimController().PlaySkillAttack();
        // The hit is complete before the wait, so changes to the hero's damage in the next 0.6 s
        // no longer count.
        const Hit hit = role.MakeShotHit(Damage());
        hit->DamageType = DamageType::BOOM;
        hit->BoomRaduis = m_Numbers.Range;
        hit->PenetrateNumber = 1;
        hit->ObsDamageValue = Row().ObsDamageValue;
        hit->BuffList = BuffUtility::GetBuffDataList(Row().SkillBuff, &role);
        const engine::SceneObject& model = role.GetRoleAngleGameObj();
        // The goal is fixed before the wait but the start point is read after it: a hero who moves
        // meanwhile throws from the new place to the old goal.
        const Vec3 goal = role.Object().Position() + model.Forward() * 6;
        PlayGameSound(BirthdaySound);
        co_await Seconds(0.6f);
        auto cake = engine::MakePooled<BulletNormalData>(LargeCakeEffect);
        cake->Position = model.Position() + model.Forward() + engine::Up * 1.3f;
        cake->TargetPosition = goal;
        cake->LifeTime = 10;
        cake->Angle = engine::Yaw(role.Object().Forward());
        cake->Damage = hit;
        cake->TargetMask = Constant::Layer::MonsterLayerMask;
        // Taken from the hit, so that both carry the same radius.
        cake->BombRange = hit->BoomRaduis;
        cake->BombEffectId = LargeCakeBlastEffect;
        cake->BombSoundId = GameSounds::CakeBlast;
        The<engine::Entities>().Show<CakeBombThrow>(cake);
    }
};

}

}
