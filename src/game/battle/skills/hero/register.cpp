/*
 * Gathers the registration of the hero skills behind one function, which hands the same task
 * collection to one function per skill and then to the one for the skill parameters. The functions
 * are declared here by hand, so a new skill needs both a declaration and a call.
 */
#include "game/battle/register.h"

namespace game {

// One for each skill that is a task
void RegisterSkill10012(engine::Tasks& tasks);
void RegisterSkill10022(engine::Tasks& tasks);
void RegisterSkill10042(engine::Tasks& tasks);
void RegisterSkill10052(engine::Tasks& tasks);
void RegisterSkill10054(engine::Tasks& tasks);
void RegisterSkill10062(engine::Tasks& tasks);
void RegisterSkill10064(engine::Tasks& tasks);
void RegisterSkill10072(engine::Tasks& tasks);
void RegisterSkill10074(engine::Tasks& tasks);
void RegisterSkill10082(engine::Tasks& tasks);
void RegisterSkill10085(engine::Tasks& tasks);
void RegisterSkill10092(engine::Tasks& tasks);
void RegisterSkill10094(engine::Tasks& tasks);
void RegisterSkill10104(engine::Tasks& tasks);
void RegisterSkill10112(engine::Tasks& tasks);
void RegisterSkill10172(engine::Tasks& tasks);
void RegisterSkill10174(engine::Tasks& tasks);
void RegisterSkill10182(engine::Tasks& tasks);
void RegisterSkill10192(engine::Tasks& tasks);
void RegisterSkill10194(engine::Tasks& tasks);
void RegisterSkill10195(engine::Tasks& tasks);
void RegisterSkillParameters(engine::Tasks& tasks);

void RegisterHeroSkills(engine::Tasks& tasks)
{
    // The calls follow the order of the declarations above, one call for each. A function that is
    // declared but not called still compiles, and its skill is then simply not registered, so
    // compare both lists after a change.
    RegisterSkill10012(tasks);
    RegisterSkill10022(tasks);
    RegisterSkill10042(tasks);
    RegisterSkill10052(tasks);
    RegisterSkill10054(tasks);
    RegisterSkill10062(tasks);
    RegisterSkill10064(tasks);
    RegisterSkill10072(tasks);
    RegisterSkill10074(tasks);
    RegisterSkill10082(tasks);
    RegisterSkill10085(tasks);
    RegisterSkill10092(tasks);
    RegisterSkill10094(tasks);
    RegisterSkill10104(tasks);
    RegisterSkill10112(tasks);
    RegisterSkill10172(tasks);
    RegisterSkill10174(tasks);
    RegisterSkill10182(tasks);
    RegisterSkill10192(tasks);
    RegisterSkill10194(tasks);
    RegisterSkill10195(tasks);
    RegisterSkillParameters(tasks);
}

}
