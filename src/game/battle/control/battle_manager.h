#pragma once
#include "game/core/enums.h"
#include "game/core/names.h"

#include <memory>

namespace game {

// One battle from its entrance to its end.
class BattleManager {
public:
    void InitBattle(BattleModeEnum mode);
    void Update(float elapsed, float realElapsed);
    void ClearBattle();
    void PlayBgMusic(bool isPlaying);

    bool IsFinished() const { return m_IsFinished; }
    int Kills() const { return m_Kills; }

private:
    void ShowZombie();

    int m_Coming = 0, m_Left = 0, m_Kills = 0;
    bool m_IsFinished = true;
    Scope m_Scope; // one battle
};

}
