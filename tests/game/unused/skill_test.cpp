/*
 * Presses keys for heroes whose skills are only half charged and checks which skill each key sets
 * off. A round restarts the field, feeds the key through the engine's input, calls the hero's own
 * test method and then reads the charge of the skills. Where the charge doesn't tell enough, a
 * buff on the zombie or the state of the animation is checked instead.
 */
#include "game/battle/actors/role1005_omega.h"
#include "game/battle/actors/role1006_mr_v.h"
#include "game/battle/actors/role1007_julia.h"
#include "game/battle/actors/role1008_carl.h"
#include "game/battle/actors/role1009_jero.h"
#include "game/battle/actors/role1010_rosalia.h"
#include "game/battle/actors/role1017_lycuris.h"
#include "game/battle/actors/role1018_orissa.h"
#include "game/battle/actors/role1019_jessyca.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/enums/buffs.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;
using engine::KeyCode;

namespace {

// Heroes beside a zombie, none of whose skills is ready.
struct SkillKeys : BaseTest, HeroesInTurn {
    SkillKeys() { The<game::Test::TestComponent>().RoleStopFire = true; }

    template <class Role>
    Role& Begin(int id)
    {
        Restart();
        // The cast throws if the id belongs to another class than Role, so a wrong pair ends the
        // test here.
        Role& hero = dynamic_cast<Role&>(Hero(id, {}, 30));
        for (const SkillData& skill : hero.Skills().All()) {
            // All() gives read-only access in this loop, so the skill is looked up again by its id
            // to change it.
            SkillData& own = *hero.Skills().GetSkillDataByID(skill.ID);
            // At 500 of 1000 a skill is not ready, and a later value below 500 can only mean that
            // its charge was reset by use.
            own.NormalTriggerNumber = 1000;
            own.Number = 500;
        }
        Target({0, 0, 2.5f});
        return hero;
    }
    template <class Role>
    static void Press(KeyCode key, Role& hero, void (Role::*test)())
    {
        using EventType = engine::InputEvent::Type;
        // Pressing and releasing get a frame each, and the test method is called after both, so it
        // sees either state of the key whichever it reacts to.
        for (const EventType type : {EventType::KeyDown, EventType::KeyUp}) {
            The<engine::Input>().Feed({.Kind = type, .Key = key});
            The<engine::Input>().Frame({720, 1440});
            (hero.*test)();
        }
        Step();
    }
    static std::vector<int> UsedSkills(RoleBase& hero) // skills that charge from the start again
    {
        // Gives the skill time to run its course. Charge gained meanwhile must stay below 500 for
        // the skill to be found.
        Wait(5);
        std::vector<int> used;
        for (const SkillData& skill : hero.Skills().All()) {
            if (skill.Number < 500) used.push_back(skill.ID);
        }
        return used;
    }
    template <class Role>
    void ExpectUse(int id, void (Role::*test)(), int skillOfS, int skillOfX)
    {
        // Each key gets a new hero, so the skill used by the first can't show up in the result of
        // the second.
        for (const auto& [key, skill] : {std::pair{KeyCode::S, skillOfS}, {KeyCode::X, skillOfX}}) {
            Role& hero = Begin<Role>(id);
            Press(KeyCode::A, hero, test);
            // A is the counter-check: a key without a skill must leave the charges alone.
            EXPECT_EQ(UsedSkills(hero), std::vector<int>());
            Press(key, hero, test);
            EXPECT_EQ(UsedSkills(hero), std::vector{skill});
        }
    }
};

}

TEST_F(SkillKeys, UseSkillsBeforeTheyAreReady)
{
    ExpectUse(1005, &Role1005::SkillTest, 10052, 10054);
    ExpectUse(1006, &Role1006::SkillTest, 10062, 10064);
    ExpectUse(1007, &Role1007::SkillTest, 10072, 10074);
    ExpectUse(1009, &Role1009::SkillTest, 10092, 10094);
    ExpectUse(1010, &Role1010::Skill4Test, 10102, 10104);
    ExpectUse(1017, &Role1017::SkillTest, 10172, 10174);
    ExpectUse(1019, &Role1019::SkillTest, 10195, 10194);

    Role1008& carl = Begin<Role1008>(1008);
    const Enemy& zombie = Target({1, 0, 2});
    Press(KeyCode::X, carl, &Role1008::SkillTest);
    // The taunt is the sign that X worked. The list below contains only the skill of S, so X
    // doesn't lower a charge here.
    EXPECT_TRUE(zombie.IsHaveBuff(BuffType::TAUNT));
    Press(KeyCode::S, carl, &Role1008::SkillTest);
    EXPECT_EQ(UsedSkills(carl), std::vector{10082});

    // For this hero the two skills are told apart by the animation that plays half a second after
    // the key.
    for (const auto& [key, state] : {std::pair{KeyCode::S, "SpecilAttack"}, {KeyCode::X, "Skill3"}}) {
        Role1018& orissa = Begin<Role1018>(1018);
        Press(key, orissa, &Role1018::SkillTest);
        Wait(0.5f);
        EXPECT_EQ(orissa.AnimController().Animator()->State().Text(), state);
    }
}
