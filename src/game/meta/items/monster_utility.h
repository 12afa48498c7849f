#pragma once
#include <vector>

namespace game::MonsterUtility {

bool IsBoss(int monsterId);
bool IsElite(int monsterId);
int TryGetBoss(const std::vector<int>& monsterIds); // the first one; 0: none

}
