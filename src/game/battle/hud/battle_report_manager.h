#pragma once
#include "game/core/engine_names.h"

#include <map>

namespace game {

// Adds up the damage of one cast of an ultimate skill. A banner shows the sum when the skill ends.
class BattleReportManager {
public:
    void Init(Scope& battle);

    void StartRecord(int skillId); // starts the sum of damage at 0, also if called again
    void RecordDamage(int skillId, int damage);
    void EndRecord(int skillId);

private:
    struct Recorder {
        bool IsStarted = false;
        int64_t Sum = 0;
    };
    std::map<int, Recorder> m_ReportRecorderDict;
};

}
