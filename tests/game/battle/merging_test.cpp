/*
 * Checks how a hero and a recruit merge, and who leads the team afterwards. Begin replaces the
 * current battle by one with given rules and a team written as text, Merge sends the request, and
 * Step lets the game carry it out. TeamText turns the living heroes back into the same notation,
 * so that a whole line can be compared at once. AllDead counts reported defeats, since a merge
 * that takes a hero off the field for a moment must not look like one.
 */
#include "game/battle/control/battle_rules.h"
#include "game/battle/population/role_events.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

#include <sstream>

using namespace hero_field;

namespace {

// Teams are written as lines: "1001.1 1007.0" is Daric at merge level 1, then Julia. The leader comes first.
struct Merging : BaseTest, HeroField {
    engine::Scope Events;
    int AllDead = 0;

    void Begin(const std::string& line, const TeamRules& rules)
    {
        // A minimal battle mode that only hands over the two known heroes and the rules under
        // test. The heroes on the field are created later, from the line.
        struct Team : BattleModeBase {
            TeamRules Rules;
            explicit Team(const TeamRules& rules) : Rules(rules) {}
            void InitLogic() override
            {
                BattleRoleGroupBase::RoleInfos heroes;
                for (const int id : {1001, 1007})
                    heroes.push_back(std::make_shared<VONewRoleInfo>(id, 10, 1, 1, 0, 1));
                m_BattleRoleGroup.Init(heroes, Rules);
            }
        };
        // Tests call Begin several times, so the heroes of the battle before have to leave first.
        The<engine::Entities>().HideAll();
        The<BattleManager>().InitBattle(std::make_unique<Team>(rules));
        Events.Begin();
        AllDead = 0;
        Events.On<BattleRoleAllDeadResponseEventArgs>([this] { ++AllDead; });
        std::istringstream heroes(line);
        // For "1001.2", stoi stops at the dot and gives 1001, and the last character gives level
        // 2. Levels can therefore have only one digit.
        for (std::string hero; heroes >> hero;)
            Hero(std::stoi(hero), {}, 10, [&](RoleData& data) { data.ComposeLevel = hero.back() - '0'; });
    }
    // The handler holds a pointer to this object, so it has to be removed before the object is
    // gone.
    ~Merging() override { Events.End(); }

    static BattleRoleGroupBase& Team() { return The<BattleManager>().BattleRoleGroup(); }
    // Each hero is followed by a space, also the last one, so expected texts end with a space.
    static std::string TeamText()
    {
        std::string line;
        for (const RoleBase* role : Team().GetAllAliveRoles())
            line += Format("{0}.{1} ", role->GetRoleData().TypeId, role->GetRoleData().ComposeLevel);
        return line;
    }
    // The level before the merge must be that of a hero in the team, and the result is one higher:
    // 0 becomes 1.
    static void Merge(int roleId, int before) // merges a hero with a recruit
    {
        const BattleRoleComposeInfo recruit{roleId, before};
        engine::Fire(BattleRoleComposeRequestEventArgs{roleId, before, before + 1, {recruit, recruit}, {3, 0, 0}});
    }
};

TEST_F(Merging, MergingKeepsLeaderAndLine)
{
    struct Case {
        const char* Name;
        std::string Line;
        int RoleId, Level;
        int DyingHero; // index of the hero who dies in the step of the merge; -1: no hero
        std::string After;
        int AllDead = 0;
    };
    // RoleId and Level together choose the hero who merges. In "1001.1 1001.0 1007.0", level 1
    // chooses the first copy, which becomes 1001.2, and the weaker copy stays as it is.
    const Case cases[] = {
        {"a merged leader stays the leader", "1001.1 1007.0", 1001, 1, -1, "1001.2 1007.0 "},
        {"a merged leader leads before a weaker copy", "1001.1 1001.0 1007.0", 1001, 1, -1, "1001.2 1001.0 1007.0 "},
        {"a merged follower does not lead", "1007.0 1001.0", 1001, 0, -1, "1007.0 1001.1 "},
        {"the only hero merges: no defeat", "1001.0", 1001, 0, -1, "1001.1 "},
        {"another hero dies meanwhile", "1001.0 1007.0", 1001, 0, 1, "1001.1 "},
        {"the leader dies while another hero merges", "1007.0 1001.0", 1001, 0, 0, "1001.1 "},
        {"the merging hero dies", "1001.0", 1001, 0, 0, "1001.1 "},
        {"a full line", "1001.0 1007.0 1007.1 1007.2 1007.3 1007.1 1007.2", 1001, 0, -1,
         "1001.1 1007.0 1007.1 1007.2 1007.3 1007.1 1007.2 "},
        {"no hero of that level: no change", "1001.1 1007.0", 1001, 0, -1, "1001.1 1007.0 "},
    };
    for (const Case& testCase : cases) {
        SCOPED_TRACE(testCase.Name);
        Begin(testCase.Line, BattleRules::Of(BattleModeEnum::CHAPTER).Team);
        Merge(testCase.RoleId, testCase.Level);
        // The HP are emptied after the request but before the next step, so that death and merge
        // meet in the same update.
        if (testCase.DyingHero >= 0) Team().GetAllAliveRoles().at(size_t(testCase.DyingHero))->GetRoleData().EmtyHP();
        Step(5);
        EXPECT_EQ(TeamText(), testCase.After);
        ASSERT_TRUE(Team().GetMainRole());
        EXPECT_EQ(Team().GetMainRole(), Team().GetAllAliveRoles().front());
        EXPECT_TRUE(Team().GetMainRole()->IsMainRole);
        EXPECT_EQ(AllDead, 0);
        // A line of one hero has 6 characters. If he dies while he merges, he comes back stronger
        // and does not count as dead; in the longer lines the dying hero is another one and
        // counts.
        EXPECT_EQ(Team().GetDeadRoleCount(), testCase.DyingHero >= 0 && testCase.Line.size() > 6 ? 1 : 0);
    }
}

// A merge makes a hero one level stronger, also if crates have made him stronger before. A hero who has the highest
// level does not merge.
TEST_F(Merging, MakesOneLevelStrongerAfterCrates)
{
    for (const auto mode : {BattleModeEnum::CHAPTER, BattleModeEnum::STORY, BattleModeEnum::MINIGUN}) {
        for (int crates = 0; crates <= 3; ++crates) {
            SCOPED_TRACE(Format("mode {0}, {1} crates", int(mode), crates));
            Begin("1001.0 1007.0", BattleRules::Of(mode).Team);
            for (int i = 0; i < crates; ++i) Team().GetRoleById(1001)->RoleStrength();
            const int attack = Team().GetRoleById(1001)->GetRoleData().Attack();
            // Each crate raises the strength by one level, and 3 is the highest, so after three
            // crates nobody can merge although the merge level is still 0.
            EXPECT_EQ(Team().GetCanComposeRoles(1001, 0).empty(), crates == 3);
            if (crates == 3) continue;
            Merge(1001, 0);
            Step(3);
            ASSERT_EQ(TeamText(), "1001.1 1007.0 ");
            // The two levels count separately: after two crates and a merge the strength is 3,
            // while the merge level in the line is only 1.
            EXPECT_EQ(Team().GetRoleById(1001)->GetRoleData().RoleAttrStrengthLevel, crates + 1);
            EXPECT_GT(Team().GetRoleById(1001)->GetRoleData().Attack(), attack);
        }
    }
}

TEST_F(Merging, OnlyDeathOfLeaderChangesLeader)
{
    Begin("1001.1 1001.0 1007.0", BattleRules::Of(BattleModeEnum::CHAPTER).Team);
    // The weaker copy has the same id as the leader. Code that went by the id alone could take his
    // death for the leader's.
    Team().GetAllAliveRoles().at(1)->GetRoleData().EmtyHP();
    Step(3);
    EXPECT_EQ(TeamText(), "1001.1 1007.0 ");
    EXPECT_TRUE(Team().GetRoleById(1001)->IsMainRole);
}

TEST_F(Merging, RevivedHeroOnRopePreventsDefeat)
{
    Begin("1001.0 1007.0", BattleRules::Of(BattleModeEnum::CHAPTER).Team);
    Team().GetRoleById(1007)->GetRoleData().EmtyHP();
    Step(3);
    engine::Fire(BattleRoleReviveRequestEventArgs{.RevivePosition = {3, 0, 0}});
    // One second is not enough to come down the rope. When the leader dies next, nobody else
    // stands on the ground, but the hero on the rope must still count as alive.
    Step(60);
    Team().GetRoleById(1001)->GetRoleData().EmtyHP();
    Step(5 * 60);
    EXPECT_EQ(AllDead, 0);
    EXPECT_EQ(TeamText(), "1007.0 ");
    ASSERT_TRUE(Team().GetMainRole());
    EXPECT_EQ(Team().GetMainRole()->GetRoleData().TypeId, 1007);
    // Now no hero is left or on his way, so the defeat is reported, and only once.
    Team().GetMainRole()->GetRoleData().EmtyHP();
    Step(3);
    EXPECT_EQ(AllDead, 1);
}

TEST_F(Merging, ModesMergeDifferently)
{
    const auto charge = [] { return Team().GetRoleById(1001)->Skills().BigSkill()->Number; };
    for (const auto mode : {BattleModeEnum::CHAPTER, BattleModeEnum::STORY}) {
        Begin("1001.0 1007.0", BattleRules::Of(mode).Team);
        // Gives the skill a charge of 7 before the merge, so that a kept charge differs clearly
        // from a reset one.
        Team().GetRoleById(1001)->Skills().GetSkillDataByID(10012)->Number = 7;
        Merge(1001, 0);
        Step(3);
        EXPECT_EQ(TeamText(), "1001.1 1007.0 ");
        EXPECT_EQ(charge() > 6, mode == BattleModeEnum::CHAPTER); // in STORY, merging resets the skill's charge
        if (mode != BattleModeEnum::CHAPTER) continue;
        Team().GetRoleById(1001)->GetRoleData().EmtyHP();
        Step(3);
        EXPECT_EQ(TeamText(), "1007.0 ");
        engine::Fire(BattleRoleReviveRequestEventArgs{.RevivePosition = {3, 0, 0}});
        Step(5 * 60); // until the revived hero has descended on his rope
        EXPECT_EQ(TeamText(), "1007.0 1001.0 ");
        EXPECT_GT(charge(), 6); // the hero keeps the charge that he got by merging
    }
    // With these rules the request must change nothing: no level rises and no hero joins.
    Begin("1001.0 1007.0", BattleRules::Of(BattleModeEnum::SPIDER).Team);
    Merge(1001, 0);
    Step(3);
    EXPECT_EQ(TeamText(), "1001.0 1007.0 ");
}

TEST_F(Merging, MiniGunModeMergesInPlace)
{
    Begin("1001.0 1007.0", BattleRules::Of(BattleModeEnum::MINIGUN).Team);
    ASSERT_TRUE(Team().GetMainRole());
    Team().RemoveMainRole(); // removes Daric, who now operates the gun
    Step(2);
    EXPECT_EQ(TeamText(), "1007.0 ");
    EXPECT_FALSE(Team().GetMainRole());
    const RoleBase* julia = Team().GetRoleById(1007);
    const float attack = float(julia->GetRoleData().Attack());
    Merge(1007, 0);
    Step(3);
    // The same object as before: with these rules the hero is improved where he stands, not
    // replaced by a new one.
    EXPECT_EQ(Team().GetRoleById(1007), julia);
    EXPECT_GT(float(julia->GetRoleData().Attack()), attack);
    Merge(1001, 0); // the team has no Daric, so the recruit joins it
    Step(3);
    EXPECT_EQ(TeamText(), "1007.1 1001.0 ");
    // The recruit has the id of the removed leader, but he must not take over his role.
    EXPECT_FALSE(Team().GetMainRole());
    EXPECT_EQ(AllDead, 0);
}

TEST_F(Merging, MementoKeepsLostHealth)
{
    Begin("1001.0 1007.0", {});
    RoleBase& daric = *Team().GetRoleById(1001);
    daric.GetRoleData().ConsumeHP(300.f);
    const auto mementos = Team().GetMementos();
    // Worked out before the next Begin, which hides all heroes and makes the reference to this one
    // unusable.
    const int lost = daric.MaxHp() - daric.CurHp();
    Begin("", {}); // the next part of the battle
    Team().CreateRole(mementos.at(0), {1, 0, 0}, RoleCreateType::Normal);
    Step(3);
    ASSERT_TRUE(Team().GetRoleById(1001));
    const RoleData& back = Team().GetRoleById(1001)->GetRoleData();
    // Compares the lost HP, not the current HP, so the check also holds if the maximum differs in
    // the next part.
    EXPECT_EQ(back.MaxHp() - back.Hp(), lost);
}

}
