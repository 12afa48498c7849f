/*
 * Adds the heroes, their weapons, their components and the tasks of their behaviour trees to the
 * engine's registries. Each of the three functions fills the one registry that its caller passes
 * in, and keeps no state. Entities and most components are named here as template arguments, which
 * is why so many headers are included; tasks and effect controls are added by functions from
 * elsewhere.
 */
#include "game/battle/register.h"

#include "engine/base/registry.h"
#include "game/battle/actors/role1001_daric.h"
#include "game/battle/actors/role1002_jarrow.h"
#include "game/battle/actors/role1004_daisy.h"
#include "game/battle/actors/role1005_omega.h"
#include "game/battle/actors/role1006_mr_v.h"
#include "game/battle/actors/role1007_julia.h"
#include "game/battle/actors/role1008_carl.h"
#include "game/battle/actors/role1009_jero.h"
#include "game/battle/actors/role1010_rosalia.h"
#include "game/battle/actors/role1011_talon.h"
#include "game/battle/actors/role1017_lycuris.h"
#include "game/battle/actors/role1018_orissa.h"
#include "game/battle/actors/role1019_jessyca.h"
#include "game/battle/actors/role_direction_guid.h"
#include "game/battle/combat/effect_controls.h"
#include "game/battle/combat/frost_gun.h"
#include "game/battle/combat/weapon.h"
#include "game/battle/combat/weapon1018_orissa_control.h"
#include "game/battle/skills/hero/swords.h"

namespace game {

// The next three functions are defined in the files that contain the tasks of the heroes' behaviour trees.
void RegisterRoleActions(engine::Tasks& tasks);
void RegisterRoleConditions(engine::Tasks& tasks);
void RegisterRole1004Conditions(engine::Tasks& tasks);

void RegisterHeroes(engine::EntityClasses& entities)
{
    // Add receives types, not objects. A hero class has to be in this list, and its weapon classes
    // in the next one, to be registered here.
    entities.Add<Role1001, Role1002, Role1004, Role1005, Role1006, Role1007, Role1008, Role1009, Role1010, Role1011,
                 Role1017, Role1018, Role1019>();
    entities
        .Add<Weapon10010, Weapon10020, Weapon10040, Weapon10050, Weapon10060, Weapon10070, Weapon10080, Weapon10090,
             Weapon10091, Weapon10100, Weapon10110, Weapon10170, Weapon10180, Weapon10181, Weapon10190>();
}

void RegisterHeroComponents(engine::Registry<engine::Component>& components)
{
    components.Add<Effect10092Control, RoleBehaviorTreeConfig, RoleTraits, Parry, RoleDirectionGuid, Weapon1018Attack,
                   Weapon1018Control, WeaponShots>();
    // Fills the same registry with the effect controls, so they need no entries in the list above.
    RegisterEffectControls(components);
}

void RegisterHeroTasks(engine::Tasks& tasks)
{
    RegisterRoleActions(tasks);
    RegisterRoleConditions(tasks);
    // Daisy's condition classes are in an unnamed namespace, so only a function in their own
    // source file can name them.
    RegisterRole1004Conditions(tasks);
    RegisterHeroSkills(tasks);
}

}
