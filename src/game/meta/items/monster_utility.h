#pragma once
#include <vector>

namespace game::MonsterUtility {

bool IsBoss(int monsterId);
bool IsElite(int monsterId);
int TryGetBoss(const std::vector<int>& monsterIds); // returns the id of the first boss; 0: no boss

}
