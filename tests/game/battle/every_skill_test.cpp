/*
 * Casts the heroes' skills in a small scene and checks that they clean up after themselves and
 * that chips change them by the amounts in the chip table. Begin builds the scene: a hurt caster,
 * a friend and six zombies, with timed skills held back except the one under test. EverySkill
 * interrupts that skill and then looks for held heroes, floating enemies and sounds that go on.
 * Chips shares the scene and answers the game's question for equipped chips, so a test must set
 * SkillId and Equipped before it creates the hero.
 */
#include "engine/draw/renderer.h"
#include "engine/sound/sounds.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/population/role_events.h"
#include "game/battle/skills/skill_reader.h"
#include "game/core/sounds.h"
#include "game/core/test_component.h"
#include "game/data/rows/heroes.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {

constexpr int StopBuff = 11905;
constexpr float Charge = 1000; // charge time of all skills: too long for a second cast in a test

struct InterruptedSkills : BaseTest, HeroesInTurn {
    RoleBase *Caster = nullptr, *Friend = nullptr;
    std::vector<Enemy*> Zombies;
    int FirstSound = 0;

    // Sets up one round from scratch. Chips must be chosen before this call, because the heroes
    // are created here.
    void Begin(int heroId, int skillId)
    {
        Restart();
        Caster = &Hero(heroId, {}, 30);
        // The friend must be a different hero from the caster: usually 1007, but 1001 when 1007 is
        // the caster.
        Friend = &Hero(heroId == 1007 ? 1001 : 1007, {1.5f, 0, -1});
        for (RoleBase* hero : {Caster, Friend}) SetHealth(*hero);
        Zombies.clear();
        for (const Vec3 position :
             {Vec3{-1, 0, 2.2f}, {0, 0, 2.5f}, {1, 0, 2.2f}, {0, 0, 4.5f}, {0.5f, 0, 5}, {2, 0, -3}})
            Zombies.push_back(&Target(position));
        Caster->GetRoleData().ConsumeHP(0.6f * float(Caster->MaxHp())); // some skills only help hurt heroes
        // Serves as a marker: sounds started later in this round get higher numbers.
        FirstSound = PlayGameSound(10001);
        for (RoleBase* hero : {Caster, Friend}) {
            for (const SkillData& skill : hero->Skills().All()) {
                SkillData& own = *hero->Skills().GetSkillDataByID(skill.ID);
                if (own.TriggerType == SkillData::Trigger::Time) {
                    // Emptying the charge of both heroes' timed skills and making it last 1000
                    // seconds keeps them from casting by themselves. Only the skill named at the
                    // end of Begin is released.
                    own.NormalTriggerNumber = Charge;
                    own.Number = 0;
                }
            }
        }
        Caster->Skills().SetNextValidDisposeSkill(skillId);
    }
    // Infers the cast from the skill no longer being usable. This also catches a skill that is
    // over before IsUsingSkill could be seen.
    bool HasCast(int skillId) const { return !Caster->Skills().IsCanUsedSkill(skillId); }

    void RunWithSound(float seconds) // runs steps, and removes sounds that have ended
    {
        // Seconds become whole steps of 1/60 s: 0.9 gives 54 steps, and 1 / 60.f gives one.
        for (int i = 0; i < int(seconds * 60); ++i) {
            Step();
            The<engine::Sounds>().Frame(1 / 60.f);
        }
    }

    static void ExpectFree(const RoleBase& hero)
    {
        EXPECT_TRUE(hero.Object().IsActive());
        // Goes through every status effect by number, so a new one placed before Count is tested
        // too.
        for (int state = 0; state < int(StatusEffect::Count); ++state)
            EXPECT_FALSE(hero.Has(StatusEffect(state))) << hero.Object().Name() << " is held by state " << state;
        const auto* skin = hero.Object().FindInChildren<engine::SkinnedRenderer>();
        EXPECT_TRUE(skin && skin->Object().IsActive() && skin->IsEnabled())
            << hero.Object().Name() << " is invisible";
    }
    static void ExpectStanding(const Enemy& enemy)
    {
        EXPECT_TRUE(enemy.IsCanSelected() && enemy.IsCanHurt());
        EXPECT_FALSE(enemy.IsInAir() || enemy.IsBeStopTime());
        // A lifted enemy must have come down again, to within 5 centimetres of the ground.
        EXPECT_NEAR(enemy.Object().Position().Y, 0, 0.05f);
    }
};

struct Interruption {
    const char* Name;
    // A plain function pointer, so the lambdas below cannot capture anything and get the fixture
    // as their argument.
    void (*Interrupt)(InterruptedSkills&);
    // False if the interruption removes the caster; then the friend is examined instead.
    bool IsCasterAlive = true;
};
const Interruption Interruptions[] = {
    {"the caster dies", [](InterruptedSkills& test) { test.Caster->GetRoleData().EmtyHP(); }, false},
    {"the caster is merged", [](InterruptedSkills& test) { The<engine::Entities>().Hide(*test.Caster); }, false},
    {"another hero leads",
     [](InterruptedSkills& test) {
         Fire(BattleRoleChangeMainRequestEventArgs{1001, test.Friend->Id()});
     }},
    {"the targets die",
     [](InterruptedSkills& test) {
         for (Enemy* zombie : test.Zombies) zombie->EnemyDie();
     }},
    {"time stops",
     [](InterruptedSkills& test) {
         test.Caster->AddBuff(nullptr, StopBuff); // the caster may already have killed all zombies
         test.RunWithSound(2);
         test.Caster->RemoveBuff(StopBuff);
     }},
    {"the battle is cleared", [](InterruptedSkills&) { Fire(ClearBattleEvent{}); }},
};

class EverySkill : public InterruptedSkills, public testing::WithParamInterface<int> {};

}

TEST_P(EverySkill, EndsCleanlyWhenInterrupted)
{
    std::vector<int> skills;
    // This hero only serves to list the timed skills. Begin creates the scene anew for each round.
    Hero(GetParam(), {}, 30);
    for (const SkillData& skill : The<BattleManager>().GetMainRole()->Skills().All()) {
        if (skill.TriggerType == SkillData::Trigger::Time) skills.push_back(skill.ID);
    }
    constexpr int Guard = 10184; // id of a skill that Orissa casts when other heroes are hit
    if (GetParam() == 1018) skills.push_back(Guard);
    for (const int skill : skills) {
        for (const Interruption& interruption : Interruptions) {
            for (const float moment : {0.1f, 0.9f}) {
                SCOPED_TRACE(Format("{0}, {1} after {2} s", skill, interruption.Name, moment));
                Begin(GetParam(), skill);
                // Waits at most 6 seconds for the cast. Guard has no charge to wait for, so the
                // friend is hit in each step to provoke it.
                for (int i = 0; i < 60 * 6 && !Caster->IsUsingSkill() && !HasCast(skill); ++i) {
                    if (skill == Guard) Friend->ApplyDamage(NewHit(100));
                    RunWithSound(1 / 60.f);
                }
                EXPECT_TRUE(Caster->IsUsingSkill() || HasCast(skill)) << "the skill is never cast";
                RunWithSound(moment);
                interruption.Interrupt(*this);
                RunWithSound(6);
                Zombies.push_back(&Target({0, 0, 5})); // heroes who still aim need a target
                if (interruption.IsCasterAlive) RunWithSound(9);
                The<game::Test::TestComponent>().RoleStopFire = true; // no shots, because these also lift and stun
                RunWithSound(5);
                // The switch belongs to a shared component, so it is reset before the checks and
                // before the early return below; otherwise heroes in later tests would not shoot.
                The<game::Test::TestComponent>().RoleStopFire = false;
                if (interruption.IsCasterAlive) {
                    ExpectFree(*Caster);
                    const float charge = Caster->Skills().GetSkillDataByID(skill)->Number;
                    // The charge restarts with the cast and counts seconds. At most about 0.9 + 2
                    // + 6 + 9 + 5 = 22.9 seconds have passed since, the 2 coming from the stopped
                    // time, so 25 is a tight upper limit.
                    EXPECT_TRUE(skill == Guard || (charge >= 0 && charge < 25)) << charge;
                } else if (Friend->Id() != 0) {
                    ExpectFree(*Friend);
                }
                // Omega keeps enemies in the air until he is hidden.
                if (Caster->Id() != 0) The<engine::Entities>().Hide(*Caster);
                RunWithSound(1);
                for (const Enemy* zombie : Zombies) {
                    // Id 0 marks an entity that has already been hidden; its state says nothing
                    // about the skill.
                    if (zombie->Id() != 0 && !zombie->IsDead()) ExpectStanding(*zombie);
                }
                The<engine::Entities>().HideAll();
                RunWithSound(6);
                const int last = PlayGameSound(10001);
                // The two marker sounds enclose the sounds of this round. If FirstSound is 5 and
                // last is 9, sounds 6, 7 and 8 must have ended.
                for (int sound = FirstSound + 1; sound < last; ++sound)
                    EXPECT_FALSE(The<engine::Sounds>().IsPlaying(sound)) << "sound " << sound - FirstSound;
                // Ends at the first failed round, so that the messages belong to one skill,
                // interruption and moment.
                if (HasFailure()) return;
            }
        }
    }
}

namespace {
// Reads a skill's numbers and marks those that a chip of the type `Wanted` increases.
struct ReadNumbers final : SkillReader {
    SkillReader& Own;
    ChipType Wanted;
    std::vector<std::pair<float, bool>> All;
    ReadNumbers(SkillReader& own, ChipType wanted) : Own(own), Wanted(wanted) {}

private:
    // Passes each request on to the wrapped reader, as a plain number if the unit is 1 and as a
    // Percent otherwise, and records the result before returning it to the skill.
    float Number(std::string_view name, ChipType chip, TalentTypeEnum talent, float unit) override
    {
        Percent share;
        float number = 0;
        unit == 1 ? Own(name, number, chip, talent) : Own(name, share, chip, talent);
        return All.emplace_back(unit == 1 ? number : share.Value, chip == Wanted).first;
    }
};

struct Chips : InterruptedSkills {
    std::vector<EquippedChip> Equipped; // chips equipped for the skill SkillId
    int SkillId = 0;
    Chips()
    {
        ReadTables({"SkillChipLib"});
        // The handler looks at the members when it is asked, so later changes to them take effect.
        // Other skills get an empty list.
        GetEquippedChips.SetHandler(
            Events, [this](int skill) { return skill == SkillId ? Equipped : std::vector<EquippedChip>(); });
    }

    struct Numbers {
        std::vector<std::pair<float, bool>> Read;
        float Damage = 0, Duration = 0, Charge = 0; // Damage: percent of the hero's attack; others: seconds
    };
    // Creates the hero with or without the chip, collects the skill's numbers and hides the hero
    // again, so that two calls can be compared.
    Numbers Measure(const DRSkillChipLib& chip, bool isEquipped)
    {
        SkillId = chip.SkillId;
        Equipped.clear();
        if (isEquipped) Equipped.push_back({chip.Chiptype, chip.Chipvalue});
        RoleBase& hero = Hero(chip.Roleid, {}, 30);
        // With such a large attack, rounding hardly matters: one point of damage is about 0.001
        // percent, far below the tolerance of 0.05.
        hero.GetAttributes().BaseAttr.Set(AttributeTypeEnum::ATTACK, 1e5f);
        Numbers seen;
        HeroSkillReader own(hero, hero.SkillRow(chip.SkillId));
        ReadNumbers reported(own, chip.Chiptype);
        for (const SkillEntry& entry : SkillEntries::All()) {
            if (entry.Skill == chip.SkillId) entry.Read(reported);
        }
        seen.Read = reported.All;
        // Damage stays 0 for skills without values; the test then expects no change in damage.
        if (!hero.SkillRow(chip.SkillId).SkillValue.empty())
            seen.Damage =
                float(hero.SkillDamage(chip.SkillId, AttackKind::Current)) / float(hero.GetRoleData().Attack()) * 100;
        const SkillData& skill = *hero.Skills().GetSkillDataByID(chip.SkillId);
        seen.Duration = skill.Duration();
        seen.Charge = skill.TriggerNumber();
        The<engine::Entities>().Hide(hero);
        Step(2);
        return seen;
    }
};
}

TEST_F(Chips, ChangeSkillsAsDescribed)
{
    using enum ChipType;
    for (const DRSkillChipLib* chip : engine::Rows<DRSkillChipLib>().All()) {
        SCOPED_TRACE(Format("{0}, kind {1}", chip->SkillId, int(chip->Chiptype)));
        // Type 1 is an absolute amount. Other values are in thousandths and become percent here:
        // 150 means 15 %.
        const float described = chip->CalculationType == 1 ? chip->Chipvalue : chip->Chipvalue * 0.1f;
        const Numbers without = Measure(*chip, false), with = Measure(*chip, true);
        if (chip->Chiptype == Common_SkillCdTimeReduce) {
            // This chip shortens the charge time, so the difference is taken the other way round.
            EXPECT_NEAR(without.Charge - with.Charge, described, 0.01f);
        } else if (chip->Chiptype < Common_RevetHpPercent) {
            int changed = 0;
            // Must stop the test on a mismatch, because the loop uses the same index for both
            // lists.
            ASSERT_EQ(with.Read.size(), without.Read.size());
            for (size_t i = 0; i < with.Read.size(); ++i) {
                const auto [number, isItsOwn] = with.Read[i];
                // Numbers of the chip's own type must grow by the described amount, and the others
                // must stay as they are.
                EXPECT_NEAR(number - without.Read[i].first, isItsOwn ? described : 0, 0.01f) << "number " << i;
                changed += isItsOwn;
            }
            const float harder = with.Damage - without.Damage, longer = with.Duration - without.Duration;
            EXPECT_NEAR(harder, chip->Chiptype == AttackPercent && with.Damage > 0 ? described : 0, 0.05f);
            EXPECT_TRUE(longer == 0 || (chip->Chiptype == AddKeepTime && std::abs(longer - described) < 0.01f))
                << longer;
            // Catches a chip that has no effect at all, which the comparisons above would accept
            // if no number belongs to it.
            EXPECT_TRUE(changed > 0 || harder > 0 || longer > 0) << "nothing changes";
        }
    }
}

// Tests chips that act at the beginning of a skill, or for a time after its end.
TEST_F(Chips, TemporaryBonusesEnd)
{
    using enum ChipType;
    using enum AttributeTypeEnum;
    const std::map<ChipType, AttributeTypeEnum> gains = {
        {Common_SkillOverWithIn3s_AddDamagePercent, ATTACK_MULTIPLE},
        {Common_SkillOverWithIn3s_AddDefencePercent, DEFENSE_MULTIPLE},
        {Common_SkillOverWithIn3s_AddAttackSpeedPercent, ATTACK_SPEED_MULTIPLE},
        {Common_SkillReduceDefencePercent, ADD_DAMAGE_MULTIPLE}};
    for (const DRSkillChipLib* chip : engine::Rows<DRSkillChipLib>().All()) {
        // Relies on the order of the enumerators: the kinds from Common_RevetHpPercent up to, but
        // not including, Common_SkillCdTimeReduce are tested here.
        if (chip->Chiptype < Common_RevetHpPercent || chip->Chiptype >= Common_SkillCdTimeReduce) continue;
        SCOPED_TRACE(Format("{0}, kind {1}", chip->SkillId, int(chip->Chiptype)));
        SkillId = chip->SkillId;
        Equipped = {{chip->Chiptype, chip->Chipvalue}};
        Begin(chip->Roleid, chip->SkillId);
        const auto gain = gains.find(chip->Chiptype);
        const auto seen = [&] {
            if (chip->Chiptype == Common_RevetHpPercent) return float(Caster->CurHp()) / float(Caster->MaxHp());
            if (chip->Chiptype == Common_SkillInvincibleTime) return float(Caster->IsInvincible());
            // Reached only by kinds that are listed in `gains`; for the two above, `gain` is the
            // end iterator. A new kind in this range needs an entry there. The absolute value lets
            // reductions count as well.
            return std::abs(Caster->GetAttributes().ChipAttr.Get(gain->second));
        };
        float max = 0, steps = 0, healed = 0;
        for (int i = 0, before = Caster->CurHp(); i < 60 * 20; ++i) {
            if (i < 12) Friend->ApplyDamage(NewHit(100)); // makes Orissa cast her skill
            Step();
            max = std::max(max, seen());
            steps += seen() > 0;
            // Keeps the largest rise of health within one step. With 400 before and 500 now, it is
            // 100. Begin has taken 60 % of the health, which leaves room to heal.
            healed = std::max(healed, float(Caster->CurHp() - std::exchange(before, Caster->CurHp())));
        }
        const float share = chip->Chipvalue * 0.001f;
        if (chip->Chiptype == Common_RevetHpPercent) {
            EXPECT_NEAR(healed / float(Caster->MaxHp()), share, 0.01f);
        } else if (chip->Chiptype == Common_SkillInvincibleTime) {
            // Here the chip's value is already in seconds: a value of 2 means 120 steps.
            EXPECT_NEAR(steps / 60, chip->Chipvalue, 0.1f);
        } else {
            EXPECT_NEAR(max, share, 0.001f);
            // The bonus must last 3 seconds, which is 180 steps, give or take 6.
            EXPECT_NEAR(steps / 60, 3, 0.1f);
        }
        // No bonus may remain after the 20 seconds. Healing is exempt, because there `seen`
        // returns the share of health left.
        EXPECT_TRUE(chip->Chiptype == Common_RevetHpPercent || seen() == 0) << seen();
    }
}

// Each id becomes a test of its own. A new hero is only covered once his id is added here.
INSTANTIATE_TEST_SUITE_P(Heroes, EverySkill,
                         testing::Values(1001, 1002, 1004, 1005, 1006, 1007, 1008, 1009, 1010, 1011, 1017, 1018,
                                         1019));
