#pragma once
#include "game/battle/population/battle_enemy_manager.h"

namespace game {

class BattleModeStory;

// In the guard part, each wave spawns at one group of points in the scene. In the search part, small groups patrol.
class BattleEnemyManagerStory : public BattleEnemyManagerBase {
public:
    explicit BattleEnemyManagerStory(BattleModeStory& battleModeStory);

    void TryCreateSearchModeEnemy(); // spawns one more group unless the limit is reached
    bool IsSearchModeEnemyMax() const;

private:
    const SaveMonsterBornInfo* GroupOf(const Wave& wave) const override;
    Routine CreatePatrol(int number);

    BattleModeStory& m_BattleModeStory;
    size_t m_CurSearchModeRefreshIndex = 0; // spawn group of the newest patrol; kept for the next part of the battle
};

}
