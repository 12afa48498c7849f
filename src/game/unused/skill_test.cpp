/*
 * Turns key presses into skills in one of two ways. Most heroes send an event with the skill's id
 * to their behaviour tree, which has to react to it. Some skills are started directly as routines
 * in the hero's scope and bypass the tree.
 */
#include "engine/input/input.h"
#include "game/battle/actors/role1005_omega.h"
#include "game/battle/actors/role1006_mr_v.h"
#include "game/battle/actors/role1007_julia.h"
#include "game/battle/actors/role1008_carl.h"
#include "game/battle/actors/role1009_jero.h"
#include "game/battle/actors/role1010_rosalia.h"
#include "game/battle/actors/role1017_lycuris.h"
#include "game/battle/actors/role1018_orissa.h"
#include "game/battle/actors/role1019_jessyca.h"

// For developers who test skills: call SkillTest of a hero (Skill4Test of Rosalia) in each frame. The key S then
// makes the hero use one skill at once, and the key X another.
namespace game {

using engine::KeyCode;

namespace {

bool IsPressed(KeyCode key) { return The<engine::Input>().WasKeyPressed(key); }

// The hero's object must have a Tree.
void Use(const RoleBase& hero, int skillId) { hero.Object().Need<engine::Tree>().Send(Name("UseSkill"), skillId); }

void UseByKeys(const RoleBase& hero, int skillOfS, int skillOfX)
{
    // The keys are tested independently, so pressing both in one frame sends two events.
    if (IsPressed(KeyCode::S)) Use(hero, skillOfS);
    if (IsPressed(KeyCode::X)) Use(hero, skillOfX);
}

}

void Role1005::SkillTest() { UseByKeys(*this, 10052, 10054); }
void Role1006::SkillTest() { UseByKeys(*this, 10062, 10064); }
void Role1007::SkillTest() { UseByKeys(*this, 10072, 10074); }
void Role1009::SkillTest() { UseByKeys(*this, 10092, 10094); }
void Role1017::SkillTest() { UseByKeys(*this, 10172, 10174); }
void Role1019::SkillTest() { UseByKeys(*this, 10195, 10194); }

void Role1008::SkillTest()
{
    // Returning here gives S priority if both keys are pressed in the same frame.
    if (IsPressed(KeyCode::S)) return Use(*this, 10082);
    // Prevents a second taunt from starting while one is still running.
    if (IsPressed(KeyCode::X) && !m_CarlState.IsTaunting) m_Scope.Run([this] { return TauntEnemies(); });
}

void Role1010::Skill4Test()
{
    if (IsPressed(KeyCode::S)) m_Scope.Run([this] { return UseSkill2(); });
    if (IsPressed(KeyCode::X)) Use(*this, 10104);
}

void Role1018::SkillTest()
{
    // Both skills below bypass the tree, so the check for a running skill has to happen here.
    if (IsUsingSkill()) return;
    if (IsPressed(KeyCode::S))
        m_Scope.Run([this] { return SpecilAttack(); });
    else if (IsPressed(KeyCode::X))
        m_Scope.Run([this] { return Guard(); });
}

}
