/*
 * Declares registration functions for hero skills, with engine::Tasks only forward-declared.
 */
#pragma once

namespace engine {
class Tasks;
}

namespace game {

void RegisterHeroSkills(engine::Tasks& tasks);

void RegisterSkill10012(engine::Tasks& tasks);
void RegisterSkill10072(engine::Tasks& tasks);

}
