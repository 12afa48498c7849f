#pragma once

namespace game {

struct BattleStartedResponseEventArgs {};    // the fight begins: the entrance is over
struct ClearBattleEvent {};                  // between two parts of a battle: mines, toys and decoys go
struct BattleStopTimeCountRequestEventArgs { // the battle's clock waits
    float StopDuration = 0;                  // seconds
};

}
