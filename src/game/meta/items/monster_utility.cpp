/*
 * Classifies monsters by the type in their base table row; TryGetBoss applies the same boss test
 * in list order, so the earliest boss in the list wins.
 */
#include "game/meta/items/monster_utility.h"

#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

#include <algorithm>

namespace game {

bool MonsterUtility::IsBoss(int monsterId) { return GetDRMonsterBase(monsterId).MonsterType == EnemyType::BOSS; }
bool MonsterUtility::IsElite(int monsterId) { return GetDRMonsterBase(monsterId).MonsterType == EnemyType::ELITE; }

int MonsterUtility::TryGetBoss(const std::vector<int>& monsterIds)
{
    const auto boss = std::find_if(monsterIds.begin(), monsterIds.end(), IsBoss);
    return boss == monsterIds.end() ? 0 : *boss;
}

}
