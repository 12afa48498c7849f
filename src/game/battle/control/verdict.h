#pragma once
#include "game/core/enums/modes.h"

namespace game {

// Who has won? Told what happens, it answers what follows. The first result stands.
class Verdict {
public:
    enum class Next { GoOn, CallBoss, Win, NobodyCame };

    explicit Verdict(int toKill = 0, bool hasBoss = false) { Begin(toKill, hasBoss); }

    void Begin(int toKill, bool hasBoss = false); // again for each part of a battle; a result stays
    Next FightBegins();                           // until then the count only changes
    Next Killed();
    Next More(int enemies);                     // that others brought along
    Next Missing();                             // one that could not be made
    Next NobodyLeft();                          // to be killed, whatever the count says
    void BossFell() { m_IsBossDead = true; }    // before its death is counted
    bool Finish(BattleFinishResultEnum result); // false: a result stands already

    int Left() const { return m_Left; } // still to be killed; the boss comes on top
    int Killed() const { return m_Killed; }
    bool IsWaiting() const { return m_IsFighting && !IsOver() && (m_Left > 0 || m_IsBossCalled); } // for a death
    bool IsOver() const { return m_Result != BattleFinishResultEnum::NONE; }
    BattleFinishResultEnum Result() const { return m_Result; }
    bool IsBossCalled() const { return m_IsBossCalled; }

private:
    Next Judge();

    int m_Left = 0, m_Killed = 0;
    bool m_HasBoss = false, m_IsFighting = false, m_IsBossCalled = false, m_IsBossDead = false;
    BattleFinishResultEnum m_Result = BattleFinishResultEnum::NONE;
};

}
