#pragma once

namespace game {

struct BattleStartedResponseEventArgs {};    // the fight begins: the entrance is over
struct BattleStopTimeCountRequestEventArgs { // the battle's clock waits
    float StopDuration = 0;                  // seconds
};

}
