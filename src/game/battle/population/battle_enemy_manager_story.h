#pragma once
#include "game/battle/population/battle_enemy_manager.h"

namespace game {

class BattleModeStory;

// At the car each wave comes out of a circle of the scene. Where the heroes search, small groups make their rounds.
class BattleEnemyManagerStory : public BattleEnemyManagerBase {
public:
    explicit BattleEnemyManagerStory(BattleModeStory& battleModeStory);

    void TryCreateSearchModeEnemy(); // one more group, if there is room for it
    bool IsSearchModeEnemyMax() const;

private:
    const SaveMonsterBornInfo* GroupOf(const Wave& wave) const override;
    Routine CreatePatrol(int number);

    BattleModeStory& m_BattleModeStory;
    size_t m_CurSearchModeRefreshIndex = 0; // of the whole battle
};

}
