/*
 * Takes percentages from the skill rows and checks that heroes really deal, heal or shield that
 * much in a tiny battle with one caster, one friend and one victim. Begin builds this scene anew
 * for each case. The tests then advance it step by step and read the change of health or shield
 * after each step. RoleStopFire is a shared setting, so each of these tests switches it on before
 * its cases and off at its end. A separate test covers the percentage arithmetic on which the
 * healing expectations rest.
 */
#include "game/battle/combat/shields.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/skills/skill_reader.h"
#include "game/core/test_component.h"
#include "game/data/rows/heroes.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

// Compares the numbers in skill texts with small fights.
namespace {

constexpr float Attack = 1000;
constexpr int Guard = 10183; // id of a skill that Orissa's skill 10184 needs

struct SkillTexts : BaseTest, HeroesInTurn {
    // Begin sets these three for the scene it builds, so references taken from them must not be
    // kept across another Begin.
    RoleBase *Caster = nullptr, *Friend = nullptr;
    Enemy* Victim = nullptr;

    // The hero knows only this skill, and the victim has no armour.
    void Begin(int skill, Vec3 victim)
    {
        Restart();
        // Both heroes get the same base values, so the expected numbers do not depend on who is
        // the caster.
        const auto plain = [](RoleData& data) {
            using enum AttributeTypeEnum;
            data.Attributes.BaseAttr.Set(ATTACK, Attack);
            data.Attributes.BaseAttr.Set(CRIT_BOOST, 100);
            data.Attributes.BaseAttr.Set(DEFENSE, 0);
        };
        // A skill id is the hero's id followed by one digit: 10072 / 10 gives hero 1007.
        Caster = &Hero(skill / 10, {}, 30, plain);
        // The friend must be another hero than the caster, so skills of 1007 get 1001 as the
        // friend and the others get 1007.
        Friend = &Hero(skill / 10 == 1007 ? 1001 : 1007, {-1.5f, 0, -1}, 1, plain);
        Victim = &Target(victim);
        for (const auto type : {AttributeTypeEnum::DEFENSE, AttributeTypeEnum::CRIT_RESIST})
            Victim->GetAttributes().BaseAttr.Set(type, 0);
        Friend->Skills().ClearSkill();
        // The ids are gathered first and removed afterwards, so that the loop above does not walk
        // over a collection that is changing.
        std::vector<int> others;
        for (const SkillData& own : Caster->Skills().All()) {
            if (own.ID != skill && own.ID != Guard) others.push_back(own.ID);
        }
        for (const int other : others) Caster->Skills().RemoveSkill(other);
        // The skill must belong to the hero derived from its id, because the result is
        // dereferenced without a check.
        SkillData& own = *Caster->Skills().GetSkillDataByID(skill);
        if (own.TriggerType == SkillData::Trigger::Time) own.Number = own.NormalTriggerNumber = 1000;
    }
    void HoldVictim(Vec3 position) // holds the victim, because hits would push it away
    {
        // The position is set before the step, so the hits of this step meet the victim at the
        // intended place even if the previous step moved it.
        Victim->Object().SetPosition(position);
        Step();
    }
};

// Members that a case leaves out keep these defaults: {10012} places the victim at distance 4 for
// 7 * 60 = 420 steps, without growth or extra action.
struct HitCase {
    int Skill;
    Vec3 Position{0, 0, 4}; // position of the victim
    float Seconds = 7;
    float GrowthPerHit = 0; // percent
    // Runs before each step, for skills that need something to happen to the hero.
    void (*EachStep)(SkillTexts&) = nullptr;
    bool StepsCloser = false; // after two seconds the victim steps onto the hero's bombs
};

void HurtHer(SkillTexts& test) { test.Caster->ApplyDamage(HeroField::NewHit(1, DamageType::REAL)); }
// The first call takes a full hero from 100 % to about 40 % of her health, and later calls leave
// it alone because it is no longer above half. From then on each shield is broken by a hit one
// point larger than the shield.
void BreakShield(SkillTexts& test)
{
    RoleBase& hero = *test.Caster;
    if (hero.HpRatio() > 0.5f) hero.GetRoleData().ConsumeHP(0.6f * float(hero.MaxHp()));
    if (hero.Shields().GetShield() > 0) hero.ApplyDamage(HeroField::NewHit(hero.Shields().GetShield() + 1));
}

}

TEST_F(SkillTexts, SkillDamageMatchesText)
{
    const HitCase all[] = {{10012},
                           {.Skill = 10022, .Position = {0, 0, 3}},
                           {10042},
                           {.Skill = 10044, .Position = {0, 0, 2}, .EachStep = BreakShield},
                           {.Skill = 10045, .Position = {0, 0, 0.5f}},
                           {10052},
                           {10072, {0, 0, 6}, 7, 15},
                           {.Skill = 10074, .StepsCloser = true},
                           {.Skill = 10082, .Position = {0, 0, 2.5f}},
                           {10085},
                           {.Skill = 10092},
                           {10094},
                           {10104},
                           {10112},
                           {.Skill = 10174, .Position = {0, 0, 6}, .Seconds = 14},
                           {.Skill = 10184, .EachStep = HurtHer}};
    The<game::Test::TestComponent>().RoleStopFire = true;
    for (const HitCase& testCase : all) {
        SCOPED_TRACE(testCase.Skill);
        Begin(testCase.Skill, testCase.Position);
        // The first skill value is a percentage of the attack: 250 with an attack of 1200 gives
        // 3000.
        const float described = engine::ToFloat(Caster->SkillRow(testCase.Skill).SkillValue.at(0)) * 0.01f *
                                float(Caster->GetRoleData().Attack()); // includes the attack of the hero's weapon
        std::vector<int> hits;
        for (int i = 0, hp = Victim->CurHp(); i < int(testCase.Seconds * 60); ++i) {
            if (testCase.EachStep) testCase.EachStep(*this);
            HoldVictim(testCase.StepsCloser && i > 120 ? Vec3{} : testCase.Position);
            // std::exchange stores the new health and returns the old one, so this is the loss of
            // this step alone: from 5000 to 4000 gives 1000.
            const int lost = std::exchange(hp, Victim->CurHp()) - Victim->CurHp();
            if (lost > 7) hits.push_back(lost); // smaller hits only push the victim back
        }
        // Without a hit the loop below would check nothing and the case would pass.
        ASSERT_FALSE(hits.empty());
        float expected = described;
        for (const int hit : hits) { // one step can contain several hits; the damage of each hit varies by 0 to 5
            // Estimates how many hits landed together: 2004 lost at 1000 per hit gives 2. At least
            // one is assumed, so a hit that is far too weak fails instead of being compared with
            // zero. Growing skills count as single hits, because the fourth hit at 15 % growth is
            // already 1.52 times as strong and would round to two.
            const float count =
                testCase.GrowthPerHit > 0 ? 1 : std::max(std::round(float(hit) / described - 0.001f), 1.f);
            // The random 0 to 5 per hit is centred at 2.5. For two hits of 1000 the middle is 2005
            // and the tolerance 5 + 1.5 + 2 = 8.5.
            EXPECT_NEAR(float(hit), count * expected + count * 2.5f, count * 2.5f + 1.5f + 0.002f * expected)
                << "of " << hits.size();
            // With 15 % growth the expectation runs 1000, 1150, 1322.5 and so on.
            expected *= 1 + testCase.GrowthPerHit * 0.01f;
        }
    }
    The<game::Test::TestComponent>().RoleStopFire = false;
}

// Skills that give health or shields to a hero who has lost most of his health.
TEST_F(SkillTexts, HealingAndShieldsMatchText)
{
    // "His" refers to the friend who receives the help, "Her" to the caster who gives it.
    enum BaseValue { HisHealth, HerHealth, HerAttack };
    struct Help {
        int Skill;
        size_t Number; // index in OtherParams
        BaseValue Base;
        bool IsShield = false;
    };
    const Help all[] = {{10182, 0, HerHealth, true}, {10044, 0, HisHealth, true}, {10195, 0, HerAttack, true},
                        {10192, 1, HisHealth},       {10105, 3, HisHealth},       {10063, 3, HisHealth}};
    The<game::Test::TestComponent>().RoleStopFire = true;
    for (const Help& testCase : all) {
        SCOPED_TRACE(testCase.Skill);
        Begin(testCase.Skill, {0, 0, 3});
        // Leaves the caster 45 % of her health, because this shield is expected only when she
        // herself is below half.
        if (testCase.Skill == 10044) Caster->GetRoleData().ConsumeHP(0.55f * float(Caster->MaxHp()));
        if (testCase.Skill == 10063) Wait(9); // until a fairy exists and has looked for hurt heroes once
        // The friend keeps a fifth of his health, which leaves room for healing up to 80 % of his
        // maximum.
        Friend->ReduceHP(NewHit(int(0.8f * float(Friend->MaxHp())), DamageType::REAL));
        const double share = engine::ToFloat(Caster->SkillRow(testCase.Skill).OtherParams.at(testCase.Number)) * 0.01;
        const int whole = testCase.Base == HisHealth   ? Friend->MaxHp()
                          : testCase.Base == HerHealth ? Caster->MaxHp()
                                                       : int(Attack);
        int received = 0;
        // Stops at the first step with a change, at the latest after 240 steps, so that later
        // healing is not added to the amount. A loss of health gives a negative number and also
        // ends the loop.
        for (int i = 0, before = Friend->CurHp(); i < 60 * 4 && received == 0; ++i) {
            Step();
            received = testCase.IsShield ? Friend->Shields().GetShield()
                                         : Friend->CurHp() - std::exchange(before, Friend->CurHp());
        }
        EXPECT_EQ(received, ShareOf(share, whole));
    }
    The<game::Test::TestComponent>().RoleStopFire = false;
}

// Percentages are exact, without rounding errors of floats.
TEST(Share, IsExact)
{
    for (int percent = 0; percent <= 400; ++percent) {
        // The integer division drops the fraction: 1 % of 999 is 9. The largest product, 400 *
        // 123456, still fits into an int.
        for (const int whole : {1, 100, 999, 1000, 1234, 5000, 123456})
            ASSERT_EQ(Percent{float(percent)}.Of(whole), percent * whole / 100) << percent << " % of " << whole;
    }
    // The float nearest to 0.29 is slightly smaller, so cutting off its exact product with 1000
    // would give 289.
    EXPECT_EQ(ShareOf(0.29f, 1000), 290);
    EXPECT_EQ(Percent{32.4f}.Of(1000), 324);
    EXPECT_EQ(ShareOf(-0.3, 1000), -300);
}

// Strength gained in battle increases the damage of all shots, and of those skills that use the current attack.
TEST_F(SkillTexts, CrateBonusHelpsSkillsThatUseCurrentAttack)
{
    const std::pair<int, float> skills[] = {{10052, 1}, {10074, 1}, {10174, 1.5f}}; // skill, expected factor
    The<game::Test::TestComponent>().RoleStopFire = true;
    for (const auto& [skill, times] : skills) {
        SCOPED_TRACE(skill);
        const Vec3 position{0, 0, 6};
        Begin(skill, position);
        // Raises the attack by half. Only the skill with factor 1.5 is expected to follow it.
        Caster->GetAttributes().StrengthAttr.Set(AttributeTypeEnum::ATTACK_MULTIPLE, 0.5f);
        const float described = engine::ToFloat(Caster->SkillRow(skill).SkillValue.at(0)) * 0.01f * Attack * times;
        int lost = 0;
        for (int i = 0, hp = Victim->CurHp(); i < 60 * 14 && lost < 8; ++i) {
            HoldVictim(skill == 10074 && i > 120 ? Vec3{} : position);
            lost = std::exchange(hp, Victim->CurHp()) - Victim->CurHp();
        }
        const float count = std::round(float(lost) / described); // two bombs can go off together
        // A skill that wrongly ignored the bonus would give 0.67 here, and one that wrongly used
        // it 1.5, and both are far outside the tolerance. No damage at all gives 0 against 1.
        EXPECT_NEAR(float(lost) / described, std::max(count, 1.f), 0.05f);
    }
    The<game::Test::TestComponent>().RoleStopFire = false;
}
