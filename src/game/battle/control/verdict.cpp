/*
 * Counts the enemies still to kill, and Judge turns that count into the next step; Win is only an
 * answer to the caller, and the battle is over when Finish stores a result.
 */
#include "game/battle/control/verdict.h"

namespace game {

void Verdict::Begin(int toKill, bool hasBoss)
{
    m_Remaining = toKill;
    m_Killed = 0;
    m_HasBoss = hasBoss;
    m_IsFighting = m_IsBossCalled = m_IsBossDead = false;
}

Verdict::Next Verdict::BeginFight()
{
    m_IsFighting = true;
    return Judge();
}

Verdict::Next Verdict::CountKill()
{
    if (IsOver()) return Next::GoOn;
    --m_Remaining;
    ++m_Killed;
    return Judge();
}

Verdict::Next Verdict::AddEnemies(int enemies)
{
    m_Remaining += enemies;
    return Judge();
}

Verdict::Next Verdict::CountMissingEnemy()
{
    --m_Remaining;
    return Judge();
}

Verdict::Next Verdict::OnNoEnemiesLeft()
{
    m_Remaining = 0;
    m_IsBossDead = m_IsBossCalled;
    return Judge();
}

Verdict::Next Verdict::Judge()
{
    if (!m_IsFighting || IsOver() || m_Remaining > 0) return Next::GoOn;
    // Counting the boss's death can take m_Remaining from 0 to -1, so the win rests on
    // m_IsBossDead, not on the count.
    if (m_IsBossCalled) return m_IsBossDead ? Next::Win : Next::GoOn;
    if (!m_HasBoss) return m_Killed > 0 ? Next::Win : Next::NoEnemies; // a stage without enemies is not won
    // Set here so that CallBoss is returned once per part.
    m_IsBossCalled = true;
    return Next::CallBoss;
}

bool Verdict::Finish(BattleFinishResultEnum result)
{
    if (IsOver()) return false;
    m_Result = result;
    return true;
}

}
