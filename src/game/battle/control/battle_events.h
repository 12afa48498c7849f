#pragma once

namespace game {

struct BattleStartedResponseEventArgs {};    // the fight begins, after cutscenes and instructions
struct ClearBattleEvent {};                  // a part of the battle ends: removes mines, toys and decoys
struct BattleStopTimeCountRequestEventArgs { // stops the battle's clock
    float StopDuration = 0;                  // seconds for which the battle's clock stops
};

}
