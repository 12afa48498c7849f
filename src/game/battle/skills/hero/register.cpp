#include "game/battle/register.h"

namespace game {

// One for each skill that is a task
void RegisterSkill10012(engine::Tasks& tasks);
void RegisterSkill10022(engine::Tasks& tasks);
void RegisterSkill10042(engine::Tasks& tasks);
void RegisterSkill10072(engine::Tasks& tasks);
void RegisterSkill10074(engine::Tasks& tasks);
void RegisterSkill10092(engine::Tasks& tasks);
void RegisterSkill10094(engine::Tasks& tasks);
void RegisterSkill10104(engine::Tasks& tasks);
void RegisterSkill10112(engine::Tasks& tasks);
void RegisterSkill10182(engine::Tasks& tasks);

void RegisterHeroSkills(engine::Tasks& tasks)
{
    RegisterSkill10012(tasks);
    RegisterSkill10022(tasks);
    RegisterSkill10042(tasks);
    RegisterSkill10072(tasks);
    RegisterSkill10074(tasks);
    RegisterSkill10092(tasks);
    RegisterSkill10094(tasks);
    RegisterSkill10104(tasks);
    RegisterSkill10112(tasks);
    RegisterSkill10182(tasks);
}

}
