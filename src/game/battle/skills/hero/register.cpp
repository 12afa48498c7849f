#include "game/battle/register.h"

namespace game {

// One for each skill that is a task
void RegisterSkill10012(engine::Tasks& tasks);
void RegisterSkill10022(engine::Tasks& tasks);
void RegisterSkill10042(engine::Tasks& tasks);
void RegisterSkill10072(engine::Tasks& tasks);

void RegisterHeroSkills(engine::Tasks& tasks)
{
    RegisterSkill10012(tasks);
    RegisterSkill10022(tasks);
    RegisterSkill10042(tasks);
    RegisterSkill10072(tasks);
}

}
