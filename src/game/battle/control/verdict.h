#pragma once
#include "game/core/enums/modes.h"

namespace game {

// Decides the battle: each event returns what to do next. The first result is final.
class Verdict {
public:
    enum class Next { GoOn, CallBoss, Win, NoEnemies };

    explicit Verdict(int toKill = 0, bool hasBoss = false) { Begin(toKill, hasBoss); }

    void Begin(int toKill, bool hasBoss = false); // called for each part of a battle; does not reset the result
    Next BeginFight();                            // deaths before this call are counted, but do not decide the battle
    Next CountKill();
    Next AddEnemies(int enemies);               // called when enemies have spawned more enemies
    Next CountMissingEnemy();                   // called when an enemy could not be created
    Next OnNoEnemiesLeft();                     // called when no enemy exists, even if too few were killed
    void OnBossDied() { m_IsBossDead = true; }  // called before the boss's death is counted
    bool Finish(BattleFinishResultEnum result); // false: the battle already has a result

    int RemainingEnemies() const { return m_Remaining; } // enemies still to kill, without the boss
    int KillCount() const { return m_Killed; }
    // True while the player must still kill enemies or the boss to win.
    bool IsWaiting() const { return m_IsFighting && !IsOver() && (m_Remaining > 0 || m_IsBossCalled); }
    bool IsOver() const { return m_Result != BattleFinishResultEnum::NONE; }
    BattleFinishResultEnum Result() const { return m_Result; }
    bool IsBossCalled() const { return m_IsBossCalled; }

private:
    Next Judge();

    int m_Remaining = 0, m_Killed = 0;
    bool m_HasBoss = false, m_IsFighting = false, m_IsBossCalled = false, m_IsBossDead = false;
    BattleFinishResultEnum m_Result = BattleFinishResultEnum::NONE;
};

}
