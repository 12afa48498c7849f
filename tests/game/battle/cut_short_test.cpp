/*
 * Casts each time-triggered skill of a hero in a fresh battle, interrupts it in one of several
 * ways, and checks that no trace of it stays behind. Begin sets up the battle and makes one skill
 * ready, a Way's Cut interrupts the cast, and Heard moves world and sounds on together. After the
 * waits, IsFree examines a hero and IsOnItsFeet the surviving enemies. The sounds come last, since
 * they are checked only after everything has been hidden.
 */
#include "engine/draw/renderer.h"
#include "engine/sound/sounds.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/skill_slots.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/population/role_events.h"
#include "game/core/sounds.h"
#include "game/core/test_component.h"
#include "tests/engine/base/beat.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {

constexpr int StopBuff = 11905;
constexpr float Charge = 1000; // a skill that has ended is not ready again in this test

struct CutShort : BaseTest, HeroField {
    RoleBase *Caster = nullptr, *Friend = nullptr;
    std::vector<Enemy*> Zombies;
    int FirstSound = 0;

    // Must run before each cast. It clears what the previous run left, then points Caster, Friend,
    // Zombies and FirstSound at the new battle.
    void Begin(int heroId, int skillId)
    {
        The<engine::Entities>().HideAll();
        The<BattleManager>().ClearBattle();
        Step(2);
        The<BattleManager>().InitBattle(std::make_unique<BattleModeBase>());
        Caster = &Hero(heroId, {}, 30);
        // The friend has to be a different hero from the caster, so caster 1007 gets 1001 and the
        // others get 1007.
        Friend = &Hero(heroId == 1007 ? 1001 : 1007, {1.5f, 0, -1});
        for (RoleBase* hero : {Caster, Friend}) Lasts(*hero);
        Zombies.clear();
        for (const Vec3 place :
             {Vec3{-1, 0, 2.2f}, {0, 0, 2.5f}, {1, 0, 2.2f}, {0, 0, 4.5f}, {0.5f, 0, 5}, {2, 0, -3}})
            Zombies.push_back(&Target(place));
        Caster->GetRoleData().ConsumeHP(0.6f * float(Caster->MaxHp())); // some only help the hurt
        // The returned number marks the start of this run. Sounds begun later are found by
        // counting up from it.
        FirstSound = PlayGameSound(10001);
        // The loop walks a copy of the list, so changes reach the hero's own data only through the
        // lookup by ID.
        for (const SkillData& skill :
             std::vector<SkillData>(Caster->Skills().All().begin(), Caster->Skills().All().end())) {
            SkillData& own = *Caster->Skills().GetSkillDataByID(skill.ID);
            if (own.TriggerType == SkillData::Trigger::Time) own.NormalTriggerNumber = Charge, own.Number = 0;
        }
        Caster->Skills().SetNextValidDisposeSkill(skillId);
    }
    // Also recognises skills that are over before IsUsingSkill can be seen. It works only after
    // Begin, which makes the skill usable and its next charge unreachable.
    bool HasCast(int skillId) const { return !Caster->Skills().IsCanUsedSkill(skillId); }

    void Heard(float seconds) // steps, with sounds that can end
    {
        // The number of steps is cut to a whole number: 0.1 s gives 6 steps, 1 / 60 s gives one,
        // and anything clearly shorter gives none.
        for (int i = 0; i < int(seconds * 60); ++i) Step(), The<engine::Sounds>().Frame(1 / 60.f);
    }

    static void IsFree(const RoleBase& hero)
    {
        EXPECT_TRUE(hero.Object().Active());
        for (int state = 0; state < int(Held::Count); ++state)
            EXPECT_FALSE(hero.Is(Held(state))) << hero.Object().Name() << " is held by state " << state;
        const auto* skin = hero.Object().Below<engine::SkinnedRenderer>();
        EXPECT_TRUE(skin && skin->Object().Active() && skin->Enabled()) << hero.Object().Name() << " is not seen";
    }
    static void IsOnItsFeet(const Enemy& enemy)
    {
        EXPECT_TRUE(enemy.IsCanSelected() && enemy.IsCanHurt());
        EXPECT_FALSE(enemy.IsInAir() || enemy.IsBeStopTime());
        EXPECT_NEAR(enemy.Object().Position().Y, 0, 0.05f);
    }
};

// Cut is a plain function pointer, so its lambdas cannot capture anything and get the test as an
// argument.
struct Way {
    const char* Name;
    void (*Cut)(CutShort&);
    // If false, the caster is not examined afterwards. His friend is, provided he is still there.
    bool DoesHeLive = true;
};
const Way Ways[] = {
    {"he falls", [](CutShort& test) { test.Caster->GetRoleData().EmtyHP(); }, false},
    {"he is merged", [](CutShort& test) { The<engine::Entities>().Hide(*test.Caster); }, false},
    {"another leads",
     [](CutShort& test) {
         Fire(BattleRoleChangeMainRequestEventArgs{1001, test.Friend->Id()});
     }},
    {"the targets fall",
     [](CutShort& test) {
         for (Enemy* zombie : test.Zombies) zombie->EnemyDie();
     }},
    {"time stops",
     [](CutShort& test) {
         test.Caster->AddBuff(test.Zombies[0], StopBuff);
         test.Heard(2);
         // The buff is taken off by hand after 2 s, so the cast can go on and the later checks may
         // demand a hero without held states.
         test.Caster->RemoveBuff(StopBuff);
     }},
    {"the battle is cleared", [](CutShort&) { Fire(ClearBattleEvent{}); }},
};

class EverySkill : public CutShort, public testing::WithParamInterface<int> {};

}

TEST_P(EverySkill, EndsCleanlyHoweverItIsCutShort)
{
    std::vector<int> skills;
    // This hero serves only to list the skills. Their IDs are stored because Begin hides him and
    // clears the battle.
    Hero(GetParam(), {}, 30);
    for (const SkillData& skill : The<BattleManager>().GetMainRole()->Skills().All()) {
        if (skill.TriggerType == SkillData::Trigger::Time) skills.push_back(skill.ID);
    }
    // Without skills the loops below would do nothing and the test would pass.
    ASSERT_FALSE(skills.empty());
    for (const int skill : skills) {
        for (const Way& way : Ways) {
            for (const float moment : {0.1f, 0.9f}) {
                SCOPED_TRACE(Format("{0}, {1} after {2} s", skill, way.Name, moment));
                Begin(GetParam(), skill);
                // Waits up to 6 s in single steps, so that the moment of the cut is counted from
                // the very start of the cast.
                for (int i = 0; i < 60 * 6 && !Caster->IsUsingSkill() && !HasCast(skill); ++i) Heard(1 / 60.f);
                EXPECT_TRUE(Caster->IsUsingSkill() || HasCast(skill)) << "he never casts it";
                Heard(moment);
                way.Cut(*this);
                Heard(6);
                Zombies.push_back(&Target({0, 0, 5})); // whoever still aims waits for one
                if (way.DoesHeLive) Heard(9);
                The<game::Test::TestComponent>().RoleStopFire = true; // shots lift and stun too
                // With no new shots, lifts and stuns already under way have 5 s to run out before
                // the checks.
                Heard(5);
                The<game::Test::TestComponent>().RoleStopFire = false;
                if (way.DoesHeLive) {
                    IsFree(*Caster);
                    const float charge = Caster->Skills().GetSkillDataByID(skill)->Number;
                    // At most 22.9 s pass between cast and check: 0.9 + 2 of stopped time + 6 + 9
                    // + 5. A charge counted in seconds from the cast therefore stays below 25.
                    EXPECT_TRUE(charge >= 0 && charge < 25) << charge;
                } else if (Friend->Id() != 0) {
                    IsFree(*Friend);
                }
                // A merged caster has been hidden already and must not be hidden twice.
                if (Caster->Id() != 0)
                    The<engine::Entities>().Hide(*Caster); // Omega holds them as long as he is there
                Heard(1);
                for (const Enemy* zombie : Zombies) {
                    if (zombie->Id() != 0 && !zombie->IsDead()) IsOnItsFeet(*zombie);
                }
                The<engine::Entities>().HideAll();
                Heard(6);
                // The same sound is played again to get the upper bound. If the first number was
                // 40 and this one is 47, sounds 41 to 46 must have ended.
                const int last = PlayGameSound(10001);
                for (int sound = FirstSound + 1; sound < last; ++sound)
                    EXPECT_FALSE(The<engine::Sounds>().IsPlaying(sound)) << "sound " << sound - FirstSound;
                // Stops at the first failing combination, so the trace names just that one.
                if (HasFailure()) return;
            }
        }
    }
}
INSTANTIATE_TEST_SUITE_P(Heroes, EverySkill,
                         testing::Values(1001, 1002, 1004, 1005, 1006, 1007, 1008, 1009, 1010, 1011, 1017, 1018,
                                         1019));
