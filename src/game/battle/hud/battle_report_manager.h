#pragma once
#include "game/core/engine_names.h"

#include <map>

namespace game {

// How much one cast of a big skill did. Told in a banner when the skill is over.
class BattleReportManager {
public:
    void Init(Scope& battle);

    void StartRecord(int skillId); // again: from nothing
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
