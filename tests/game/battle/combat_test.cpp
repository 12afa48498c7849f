/*
 * The tests put single fighters into a bare arena with Show, act on them directly through buffs,
 * shields, status holds, skills and areas, and move time on with Step. One step is 1/60 s, so a
 * limit of one second is checked just before and after step 60. Timed changes work through the
 * fighter's attribute layers and must leave no trace there when they end. Effects, entities and
 * scene objects live in the shared services reached through The, so a test has to step before it
 * looks at what a call has started.
 */
#include "engine/base/json.h"
#include "engine/base/random.h"
#include "engine/draw/renderer.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/damage_control.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/fade_outs.h"
#include "game/battle/combat/shields.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/hud_events.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/fighters.h"
#include "tests/game/battle/arena.h"

using namespace arena;
using enum AttributeTypeEnum;

namespace {

using CombatTest = ArenaTest;

// Only the sum of the layers is clamped, and not the layers themselves. ConsumeHP(150) on 100 HP
// stores -150 and reads as 0. AddHP(60) then turns the stored value into -90, which gives 10 and
// not 60. A hit larger than the remaining health therefore still counts in full against later
// healing.
TEST_F(CombatTest, AttributeLayersAddUpBeforeClamping)
{
    Attributes attributes(MakeAttributes(100, 100));
    attributes.ConsumeHP(150);
    EXPECT_EQ(attributes.GetHP(), 0);
    attributes.AddHP(60);
    EXPECT_EQ(attributes.GetHP(), 10);
    EXPECT_EQ(attributes.ConsumeAttr.Get(HP), -90);
    // ChangeHP returns what it really added: 90 of the 200 fit between 10 and the maximum of 100.
    // The surplus is not kept, so the next 30 points of damage lead to 70.
    EXPECT_EQ(attributes.ChangeHP(200, &Attributes::BuffAttr), 90); // health never exceeds the maximum
    attributes.ConsumeHP(30);
    EXPECT_EQ(attributes.GetHP(), 70);
    attributes.StrengthAttr.AddAttr(ATTACK_MULTIPLE, 0.2f);
    attributes.ChipAttr.AddAttr(ATTACK_SPEED_MULTIPLE, 0.25f);
    attributes.BuffAttr.AddAttr(ADD_DAMAGE_MULTIPLE, -1.3f);
    EXPECT_FLOAT_EQ(attributes.GetAttack(), 120);
    // A higher attack speed gives a smaller number here, because the value is divided by the
    // multiplier: 1 / 1.25 = 0.8.
    EXPECT_FLOAT_EQ(attributes.GetAttackSpeed(), 0.8f);
    EXPECT_EQ(attributes.FinalAttr().Get(ADD_DAMAGE_MULTIPLE), 0);
}

// The using-declaration makes ScaleDamage public, so that the test can scale a hit directly,
// without the random part and the other steps of ApplyDamage.
struct Scaled : Fighter {
    using TargetableObject::ScaleDamage;
};

// 425 + 4 % is exactly 442, and 100 - 17 % is exactly 83, without rounding errors of floats.
TEST_F(CombatTest, PercentagesAreExact)
{
    auto& fighter = Show<Scaled>();
    for (int percent = 1; percent <= 90; ++percent) {
        for (const int whole : {100, 425, 3000}) {
            SCOPED_TRACE(engine::Format("{0} % of {1}", percent, whole));
            Attributes& attributes = fighter.GetAttributes();
            attributes.BaseAttr.Set(ATTACK, float(whole));
            // The change ends with the loop body. Each percentage thus starts from unchanged
            // multipliers, although the same fighter is used throughout.
            const AttributeChange change(
                attributes, &Attributes::BuffAttr,
                {{ATTACK_MULTIPLE, float(percent) * 0.01f}, {ADD_DAMAGE_MULTIPLE, float(percent) * -0.01f}});
            // Attack is rounded down and damage is rounded up. For 425 and 1 %, attack is 429.25
            // and becomes 429, while the damage of 420.75 becomes 421.
            EXPECT_EQ(fighter.GetObjectData().Attack(), whole * (100 + percent) / 100);
            DamageInfo hit;
            hit.Damage = whole;
            fighter.ScaleDamage(hit);
            EXPECT_EQ(hit.Damage, (whole * (100 - percent) + 99) / 100); // the damage is rounded up
        }
    }
}

// The changes overlap and end in a mixed order, and each defence value depends on the changes
// active when it is made. Undoing them by subtraction would leave small float errors. The vector
// also moves its elements when it grows or erases, so a moved change must still end exactly once.
TEST_F(CombatTest, EndedChangesRestoreExactValues)
{
    Attributes attributes(MakeAttributes(100, 1000, 100));
    std::vector<AttributeChange> changes;
    for (int i = 0; i < 1000; ++i) {
        const float share = 0.1f + 0.001f * float(i);
        changes.emplace_back(
            attributes, &Attributes::BuffAttr,
            AttributeChange::Values{{ATTACK, share * 7}, {DEFENSE, -share * attributes.GetDefense()}});
        // The second modulo keeps the index inside the vector, which has at least the element just
        // added. At i = 6 there are five changes, and the one at index 6 % 7 % 5 = 1 ends.
        if (i % 3 == 0) changes.erase(changes.begin() + i % 7 % std::ptrdiff_t(changes.size()));
    }
    changes.clear();
    // The cast cuts off the fraction, so even a result of 99.9999 would fail as 99.
    EXPECT_EQ(int(attributes.GetAttack()), 100);
    EXPECT_EQ(int(attributes.GetDefense()), 100);
}

// The damage is attack minus defence, at least 0, plus a random 0 to 5. A critical hit multiplies
// this by boost minus resistance in percent, but by no less than 100 %. In the second case 70 to
// 75 times 1.3 gives 91 to 97. In the last one 120 - 50 = 70 % is raised to 100 %, which leaves 70
// to 75.
TEST_F(CombatTest, DamageStaysInRange)
{
    struct Case {
        int Attack, Rate, Boost, Defense, Resist, Low, High;
    };
    const Case cases[] = {{100, 0, 150, 30, 20, 70, 75},
                          {100, 100, 150, 30, 20, 91, 97},
                          {50, 0, 200, 80, 0, 0, 5},
                          {50, 100, 200, 80, 0, 0, 10},
                          {100, 100, 120, 30, 50, 70, 75}};
    for (const Case& test : cases) {
        int low = 1000, high = 0;
        // The test expects both ends of the range exactly, so it needs enough draws to meet the
        // lowest and the highest random value.
        for (int i = 0; i < 500; ++i) {
            const int damage =
                DamageFormula::GetDamage(test.Attack, test.Rate, test.Boost, test.Defense, test.Resist);
            low = std::min(low, damage);
            high = std::max(high, damage);
        }
        EXPECT_EQ(low, test.Low);
        EXPECT_EQ(high, test.High);
    }
}

// A hit is shared by pointer and may reach several targets, so a target must not write its own
// result into it. A copy made by CopySelf starts without the UpDis of the original.
TEST_F(CombatTest, TargetsDoNotChangeSharedHit)
{
    Fighter &archer = Show(), &target = Show({0, 0, 2});
    const Hit hit = std::make_shared<DamageInfo>(&archer);
    hit->Damage = 100;
    hit->UpDis = 2;
    target.ApplyDamage(hit);
    EXPECT_EQ(hit->Damage, 100);
    EXPECT_NEAR(target.CurHp(), 897, 3);
    EXPECT_EQ(hit->CopySelf()->UpDis, 0);
    // The hit can outlive its attacker. Once the archer is hidden, the hit must report no
    // attacker, and copying it must still work, with a critical boost of 0.
    The<engine::Entities>().Hide(archer);
    EXPECT_EQ(hit->AttackObject(), nullptr);
    EXPECT_EQ(hit->CopySelf()->GetCritBoost(), 0);
}

TEST_F(CombatTest, EndedBuffsRestoreAttributes)
{
    Fighter& fighter = Show({}, MakeAttributes(100, 1000, 100));
    fighter.AddBuff(nullptr, 1);
    EXPECT_FLOAT_EQ(fighter.GetObjectData().MoveSpeedMultiple(), 0.7f);
    Step(120);
    fighter.AddBuff(nullptr, 6, 5); // a second buff of the same type only renews the first
    EXPECT_FLOAT_EQ(fighter.GetObjectData().MoveSpeedMultiple(), 0.7f);
    // The slow lasts 3 s, or 180 steps, counted from the renewal. It is still active 170 steps
    // after that, which is 290 steps after the first call, and it ends within the next 20.
    Step(170);
    EXPECT_TRUE(fighter.IsHaveBuff(BuffType::COMMON_SLOW));
    Step(20);
    EXPECT_FLOAT_EQ(fighter.GetObjectData().MoveSpeedMultiple(), 1);

    fighter.AddBuff(nullptr, 3); // this buff reduces the defence by 30 % for one second
    EXPECT_EQ(fighter.GetObjectData().Defense(), 70);
    Step(70);
    EXPECT_EQ(fighter.GetObjectData().Defense(), 100);

    fighter.AddBuff(nullptr, 4); // makes the fighter invincible: the next debuff must never change its speed
    fighter.AddBuff(nullptr, 1);
    EXPECT_EQ(fighter.GetObjectData().MoveSpeedMultiple(), 1);
    Step(200);
    EXPECT_EQ(fighter.GetObjectData().MoveSpeedMultiple(), 1);

    fighter.AddBuff(nullptr, 7);
    fighter.AddBuff(nullptr, 6); // refused: the active stun excludes this buff
    EXPECT_FALSE(fighter.IsHaveBuff(BuffType::COMMON_SLOW));

    // The fighter's defence of 100 does not weaken the poison: three times 100 HP are missing at
    // the end.
    fighter.AddBuff(nullptr, 5); // poison takes 10 % of the maximum HP three times
    Step(200);
    EXPECT_EQ(fighter.CurHp(), 700);
}

TEST_F(CombatTest, HealingBuffsGiveOnlyMissingHealth)
{
    constexpr int Orders = 12; // id of a buff that heals 5 % three times
    Fighter& fighter = Show();
    // The fighter has full health, so the three heals find nothing to restore. If they were stored
    // as a surplus, the health after ConsumeHP(999) would be about 151 and not 1.
    fighter.AddBuff(nullptr, Orders);
    Step(200);
    fighter.ConsumeHP(999);
    EXPECT_EQ(fighter.CurHp(), 1);
    fighter.AddBuff(nullptr, Orders);
    // The first heal comes at once in AddBuff: 1 + 50 = 51. The next line takes these 50 away
    // again, and the two heals that are left lead from 1 to 101.
    EXPECT_NEAR(fighter.CurHp(), 51, 1);
    fighter.ConsumeHP(50);
    Step(200);
    EXPECT_NEAR(fighter.CurHp(), 101, 1);
}

TEST_F(CombatTest, ThousandBuffsAndBonusesEndCleanly)
{
    Fighter& fighter = Show({}, MakeAttributes(100, 1000, 100));
    // Reads each layer and the final values for the types 1 to 10 and 101 to 106; the loop jumps
    // over the gap between them. HP is left out because health lost to poison does not come back
    // when the buff ends.
    const auto read = [&fighter] {
        std::vector<float> all;
        Attributes& attributes = fighter.GetAttributes();
        const AttributeData* const layers[] = {
            &attributes.BaseAttr,   &attributes.BuffAttr, &attributes.StrengthAttr, &attributes.ConsumeAttr,
            &attributes.TalentAttr, &attributes.ChipAttr, &attributes.RelicAttr,    &attributes.FinalAttr()};
        for (const AttributeData* layer : layers) {
            for (int type = 1; type <= 106; type = type == 10 ? 101 : type + 1) {
                if (AttributeTypeEnum(type) != HP) all.push_back(layer->Get(AttributeTypeEnum(type)));
            }
        }
        return all;
    };
    const std::vector<float> before = read();
    auto& random = The<engine::Random>();
    std::vector<AttributeChange> bonuses;
    const int buffs[] = {1, 3, 4, 5, 7, 8, 9, 10, 11};
    for (int i = 0; i < 1000; ++i) {
        // This relies on Int never returning its upper limit: buffs[9] would be out of bounds, and
        // so would the erase below.
        fighter.AddBuff(nullptr, buffs[random.Int(0, int(std::size(buffs)))]);
        ShieldData shield;
        shield.type = i % 2 ? ShieldTypeEnum::COMMON : ShieldTypeEnum::DECAY;
        shield.number = shield.numberMax = random.Int(1, 50);
        shield.lifeDuration = 1;
        fighter.AddShield(shield);
        bonuses.emplace_back(fighter.GetAttributes(), i % 3 ? &Attributes::ChipAttr : &Attributes::TalentAttr,
                             AttributeChange::Values{{ATTACK_MULTIPLE, 0.1f * float(i % 7)}, {CRIT_RATE, 3.3f}});
        if (i % 2) bonuses.erase(bonuses.begin() + random.Int(0, int(bonuses.size())));
        // Makes sure that the comparison at the end means something: halfway through, the values
        // must really differ from the start.
        if (i == 500) { EXPECT_NE(read(), before); }
        Step();
    }
    bonuses.clear();
    // Four seconds are enough for the last buffs and shields to run out. The floats are then
    // compared exactly, so values such as 3.3 and 0.1, which floats cannot hold exactly, must not
    // leave a rounding error behind.
    Step(60 * 4);
    EXPECT_EQ(read(), before);
    EXPECT_EQ(fighter.Shields().GetShield(), 0);
}

// Holds of one state overlap, and the fighter is told only when the first begins and the last
// ends. Ending `first` is therefore silent while `second` lives, and "go" follows when the inner
// scope closes.
TEST_F(CombatTest, StateLastsUntilLastHoldEnds)
{
    Fighter& fighter = Show();
    StatusHold first = fighter.Hold(StatusEffect::ActionStopped);
    {
        const StatusHold second = fighter.Hold(StatusEffect::ActionStopped);
        first.End();
        EXPECT_EQ(fighter.Calls, "stop ");
    }
    EXPECT_EQ(fighter.Calls, "stop go ");
    fighter.AddBuff(nullptr, 2);
    StatusHold late = fighter.Hold(StatusEffect::Invincible);
    fighter.MarkDead(); // death ends all states of the fighter, such as being frozen or invincible
    EXPECT_EQ(fighter.Calls, "stop go ice thaw ");
    // `next` holds the same state as `late`, but began after the death. With a plain count of
    // holds, ending `late` would take away the one that belongs to `next`.
    const StatusHold next = fighter.Hold(StatusEffect::Invincible);
    late.End(); // `late` began before the death, which has ended it: End changes nothing
    EXPECT_TRUE(fighter.IsInvincible());
}

// Having no HP blocks the poison but not the stop of time, so a body can still be frozen in place.
TEST_F(CombatTest, DeadFightersRefusePoison)
{
    Fighter& fighter = Show();
    fighter.GetObjectData().EmtyHP();
    fighter.AddBuff(nullptr, 5);
    fighter.AddBuff(nullptr, 8);
    EXPECT_FALSE(fighter.IsHaveBuff(BuffType::POISON));
    EXPECT_TRUE(fighter.IsBeStopTime());
}

TEST_F(CombatTest, ShieldsAbsorbInOrder)
{
    struct Case {
        int Damage, First, Second, Left;
    };
    // The shield added first is used up first. Of 70 damage the first takes 50 and the second 20,
    // so 10 remain there and nothing gets through; of 100 damage, 20 get through. An empty shield
    // can still be read right afterwards, with the number 0.
    for (const Case& test : {Case{70, 0, 10, 0}, {100, 0, 0, 20}, {50, 0, 30, 0}, {0, 50, 30, 0}}) {
        Fighter& fighter = Show();
        fighter.AddShield({.type = ShieldTypeEnum::COMMON, .number = 50});
        fighter.AddShield({.type = ShieldTypeEnum::ORISSA, .number = 30});
        EXPECT_EQ(fighter.Shields().ConsumeShield(test.Damage), test.Left);
        EXPECT_EQ(fighter.Shields().GetShield(ShieldTypeEnum::COMMON)->number, test.First);
        EXPECT_EQ(fighter.Shields().GetShield(ShieldTypeEnum::ORISSA)->number, test.Second);
    }
    Fighter& fighter = Show();
    // The decay value is a percentage of numberMax: 15 % of 200 is 30 per second. That leaves 170
    // after the first second and 20 after the sixth, and the seventh removes the shield.
    ShieldData decaying{
        .type = ShieldTypeEnum::DECAY, .numberMax = 200, .number = 200, .decayInterval = 1, .decayIntervalValue = 15};
    fighter.AddShield(decaying);
    Step(61);
    EXPECT_EQ(fighter.Shields().GetShield(), 170);
    Step(6 * 61);
    EXPECT_FALSE(fighter.Shields().HasShied());
}

// Both fighters stand within the radius of 5. A burst of 100 also breaks the neighbour's shield of
// 50, whose own burst then reaches back. A broken shield must not burst again, or the two would
// set each other off without end.
TEST_F(CombatTest, FrostShieldBurstsOnce)
{
    Fighter &first = Show(), &second = Show({1, 0, 0});
    for (Fighter* fighter : {&first, &second}) {
        ShieldData frost{.type = ShieldTypeEnum::FROST, .number = 50};
        frost.damage->Damage = 100;
        frost.damage->BoomRaduis = 5;
        fighter->AddShield(frost);
    }
    EXPECT_EQ(first.Shields().ConsumeShield(60), 10);
    EXPECT_LT(first.CurHp(), 1000);
    EXPECT_LT(second.CurHp(), 1000);
}

TEST_F(CombatTest, SilencedSkillsWait)
{
    Fighter& fighter = Show();
    SkillManager& skills = fighter.Skills();
    skills.AddSKill({.ID = 10012, .NormalTriggerNumber = 1, .NormalDuration = 0.5f, .SkillType = 2});
    skills.AddSKill({.ID = 10013,
                     .TriggerType = SkillData::Trigger::Condition,
                     .NormalTriggerNumber = 1,
                     .SkillAddAttr = {{1, 10}}});
    // An ID can be added only once; a second skill with the same ID throws.
    EXPECT_THROW(skills.AddSKill({.ID = 10013}), std::runtime_error);
    Step(59);
    EXPECT_FALSE(skills.IsCanUsedSkill(10012));
    Step(1);
    EXPECT_TRUE(skills.IsCanUsedSkill(10012));
    skills.UsedSkill(10012);
    // After use, the skill needs its duration of 0.5 s and then the full charge of 1 s, together
    // 90 steps, so it is not yet ready at step 89.
    Step(89);
    EXPECT_FALSE(skills.IsCanUsedSkill(10012));
    {
        const StatusHold silenced = fighter.Hold(StatusEffect::CannotCast);
        // Charging goes on during the silence, which only blocks the use. One step after the hold
        // ends, the skill is ready.
        Step(60);
        EXPECT_FALSE(skills.IsCanUsedSkill(10012));
    }
    Step(1);
    EXPECT_TRUE(skills.IsCanUsedSkill(10012));
    skills.PermanentReduceRoleSkillCd(0.7f);
    // The reduction stops at half of the original value: 70 % off would give 0.3, but 0.5 remains.
    EXPECT_FLOAT_EQ(skills.BigSkill()->TriggerNumber(), 0.5f);
    skills.PermanentReduceSpecifyRoleSkillCd(10012, 3);
    EXPECT_EQ(skills.BigSkill()->ChargeShare(), 1);
    // The chosen skill goes first, although the charged skill 10012 could be used as well.
    skills.SetNextValidDisposeSkill(10013);
    EXPECT_EQ(skills.GetOneCanUseSKill(), 10013);
    skills.AddAllSkillAttr();
    EXPECT_FLOAT_EQ(fighter.GetAttributes().GetAttack(), 110);
}

TEST_F(CombatTest, AreasHitOnlyTargetsInside)
{
    // A sector of 180 degrees includes even the point straight behind it, and one of 179 does not.
    // The distance limit of 5 belongs to the area.
    const Sector half{{}, engine::Forward, 5, 180}, less{{}, engine::Forward, 5, 179};
    EXPECT_TRUE(IsIn(half, {0, 0, -3}));
    EXPECT_FALSE(IsIn(less, {0, 0, -3}));
    EXPECT_TRUE(IsIn(less, {0, 0, 5}));
    EXPECT_FALSE(IsIn(less, {0, 0, 5.1f}));
    // The far edge belongs to the rectangle, but the near edge and the sides do not. A width of 2
    // reaches 1 to each side, so x = 0.9 is inside and x = 1 is outside.
    const Rectangle rectangle{{}, engine::Forward, 4, 2};
    EXPECT_FALSE(IsIn(rectangle, {0, 0, 0}));
    EXPECT_TRUE(IsIn(rectangle, {0.9f, 0, 4}));
    EXPECT_FALSE(IsIn(rectangle, {1, 0, 2}));

    Fighter &near = Show({0, 0, 2}), &beside = Show({0, 0, 3}), &far = Show({0, 0, 20});
    const Hit hit = std::make_shared<DamageInfo>();
    hit->Damage = 100;
    const std::vector<int> zombies{1}, elites{3};
    SkillUtility::UmbrellaDamage(less, hit, {.Types = elites});
    EXPECT_EQ(near.CurHp(), 1000);
    SkillUtility::UmbrellaDamage(less, hit, {.Types = zombies});
    EXPECT_LT(near.CurHp(), 1000);
    EXPECT_LT(beside.CurHp(), 1000);
    EXPECT_EQ(far.CurHp(), 1000);
    SkillUtility::PointDamage({0, 0, 18}, far.Object(), 2, 5, hit);
    EXPECT_LT(far.CurHp(), 1000);
    EXPECT_EQ(hit->Damage, 100);
}

// Fighters outside the area, and those that nothing can hurt, do not count towards the limit of a search.
TEST_F(CombatTest, SearchFindsTargetsBehindCrowd)
{
    const Sector ahead{{}, engine::Forward, 5, 90};
    // This crowd is created first and stands behind the sector. A search that counted its finds
    // before checking the area could use up its limit here.
    for (int i = 0; i < 110; ++i) Show({0, 0, -2});
    // These four share one position, so only their state decides which of them is found.
    Fighter &dead = Show({0, 0, 2}), &away = Show({0, 0, 2}), &safe = Show({0, 0, 2}), &invincible = Show({0, 0, 2});
    dead.ConsumeHP(1000);
    const StatusHold states[] = {away.Hold(StatusEffect::Inactive), safe.Hold(StatusEffect::CannotBeHurt),
                                 invincible.Hold(StatusEffect::Invincible)};
    const FoundTargets found = FindTargets(ahead, Constant::Layer::MonsterLayerMask);
    ASSERT_EQ(found.Count(), 1);
    EXPECT_EQ(*found.begin(), &invincible); // its "Miss" must be visible
}

TEST_F(CombatTest, EffectsEndWithTimeOrParent)
{
    auto& effects = The<EffectManager>();
    Fighter& parent = Show();
    const int timed = effects.AddGameEffect(7, 0.5f, {1, 0, 0}),
              endless = effects.AddGameEffect(7, GameEffectData::Endless, parent);
    Step();
    // The added time extends the life to 1 s in total. The effect is still there after 59 steps
    // and gone after 63.
    effects.GetGameEffect(timed)->AddLifeTime(0.5f);
    Step(58);
    EXPECT_TRUE(effects.GetGameEffect(timed));
    Step(4);
    EXPECT_FALSE(effects.GetGameEffect(timed));
    EXPECT_TRUE(effects.GetGameEffect(endless));
    // No step follows before the parent is hidden, so this effect ends while it is still new. It
    // must not stay behind without its parent.
    const int late = effects.AddGameEffect(7, 5, parent);
    The<engine::Entities>().Hide(parent);
    Step(2);
    EXPECT_FALSE(effects.GetGameEffect(endless) || effects.GetGameEffect(late));

    // Calls for effect 8 share one entity. A later call gets an id of its own but moves the entity
    // that is already there, which is still found under the first id.
    const int sharedEntityId = effects.AddGameEffect(8, 1, {});
    effects.AddGameEffect(8, 1, {1, 0, 0});
    Step();
    EXPECT_EQ(The<engine::Entities>().InGroup("Effect").size(), 1u);
    EXPECT_NE(effects.AddGameEffect(8, 1, {3, 0, 0}), sharedEntityId);
    EXPECT_EQ(effects.GetGameEffect(sharedEntityId)->Object().Position(), (engine::Vec3{3, 0, 0}));
    EXPECT_EQ(effects.AddGameEffect(99, 1, {}), 0);
    EXPECT_EQ(Errors.size(), 1u);
    Errors.clear();
}

// The barricade breaks gradually, reports its HP, and opens the path when it is destroyed.
TEST_F(CombatTest, BarricadeBreaksInStages)
{
    engine::SceneObject& fence = The<engine::World>().Make("fence");
    engine::SceneObject& marker = The<engine::World>().Make("place", &fence);
    marker.SetTag(Name(Constant::Obstructions));
    fence.Add<engine::BoxCollider>();
    auto& barricade = fence.Add<DamageControl>();
    auto& mesh = fence.Add<engine::MeshRenderer>();
    engine::ReadJson(engine::ParseJson(R"({"damageEffect": [7, 7], "damageMeshs": []})"), barricade);
    std::string reported;
    barricade.BindUpdateHPAction([&](int hp, int max) { reported += engine::Format("{0}/{1} ", hp, max); });
    std::vector<float> bars;
    engine::Scope events;
    events.On<BuildingBarEventArgs>([&](const auto& bar) { bars.push_back(bar.IsShown ? bar.Hp : -1); });
    Step(2);
    EXPECT_EQ(marker.Parent()->Name(), "targetParent");
    // A Ref becomes null when its object is destroyed, so it can show at the end that the marker
    // is gone. The reference `marker` must not be used after that.
    const engine::Ref<engine::SceneObject> there = &marker;
    barricade.BeInjure(33.333f);
    Fire(ObstacleUIHp{});
    Step();
    // HP is rounded to two decimals: 100 - 33.333 becomes 66.67. The bound action gets whole
    // numbers with the fraction cut off, hence 66 and 36. SetHp also sets the maximum, which is
    // why the later reports end in /50.
    EXPECT_FLOAT_EQ(barricade.Hp(), 66.67f);
    barricade.BeInjure(30);
    barricade.SetHp(50);
    barricade.BeInjure(60);
    barricade.BeInjure(60); // no effect: the barricade is already destroyed
    Step(3);
    EXPECT_EQ(reported, "66/100 36/100 50/50 -10/50 ");
    EXPECT_EQ(bars, (std::vector<float>{-1, -1, 36.67f, -1}));
    EXPECT_FALSE(fence.Get<engine::BoxCollider>()->IsEnabled());
    EXPECT_FALSE(mesh.IsEnabled());
    EXPECT_FALSE(there);
}

TEST_F(CombatTest, ResetRestoresFadedMaterial)
{
    engine::SceneObject& box = The<engine::World>().Make("box");
    auto& renderer = box.Add<engine::MeshRenderer>();
    auto& fade = box.Add<EffectFadeOutEntity1>();
    Step();
    const Name shader = renderer.SharedMaterial()->Shader();
    fade.FadeOut(0.2f);
    // Six steps are half of the 0.2 s fade, so Reset comes in the middle of it. The 20 steps after
    // Reset go past its planned end and show that it does not resume.
    Step(6);
    EXPECT_NE(renderer.OwnMaterial().Shader(), shader);
    fade.Reset(); // interrupts the fade
    EXPECT_EQ(renderer.OwnMaterial().Shader(), shader);
    Step(20);
    EXPECT_EQ(renderer.OwnMaterial().Shader(), shader);
}

TEST_F(CombatTest, BuffsExcludeAndRemoveOthers)
{
    Fighter& target = Show();
    BattleBuffManager& buffs = target.Buffs();
    EXPECT_TRUE(buffs.CheckCoexist(BuffType::FROZEN));
    target.AddBuff(nullptr, 7);
    EXPECT_FALSE(buffs.CheckCoexist(BuffType::FROZEN));
    EXPECT_TRUE(BattleBuffManager::IsCanMultipleBuff(BuffType::ROSE_MARK));
    DRBuff row;
    row.BuffWeedOutList = {int(BuffType::DIZZINESS)};
    // Removes the buffs that the row lists without adding a buff for the row itself.
    buffs.WeedOutBuff(row);
    EXPECT_FALSE(buffs.HasBuff(BuffType::DIZZINESS));
    target.AddBuff(nullptr, 1);
    buffs.AddBuffStorey(BuffEffectEnum::COMMON_SLOW);
    EXPECT_EQ(buffs.GetBuffEffectStorey(BuffEffectEnum::COMMON_SLOW), 2);
}

}
