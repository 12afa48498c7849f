#pragma once
#include "game/save/records/progress_records.h"
#include "game/save/response_event.h"
#include "game/save/saved_feature.h"

#include <vector>

namespace game {

struct DRMonsterManual;

// Fired when the player collects an entry's reward, or when that fails.
struct DBMonsterManualEvent : DBResponseEvent {};

// Stores which monsters the player knows. An entry unlocks when the player passes the stage where its monster first
// appears, and grants one reward. Two entries for the same monster share one reward.
class MonsterManualManager : public SavedFeature<MonsterManualSave> {
public:
    MonsterManualManager();

    std::vector<const DRMonsterManual*> GetAllInfo() const;
    int GetManualState(int id) const; // a RewardState: 0 stage not passed, 1 reward ready, 2 reward collected
    // Index of the last entry with a reward ready, else of the first locked entry; −1: all collected.
    int GetNextInfo() const;
    bool HasRedTagForManualBtn() const;     // true if a reward is ready
    void CheckUnLockMonsterManual();        // called when the player opens the album of enemies
    void ReceiveManualReward(int id);       // grants the entry's reward; fires DBMonsterManualEvent
    bool IsCheckShowMonster(int monsterId); // true if the player has met this monster before; remembers the monster

private:
    void Subscribe() override;
    bool IsReceived(int monsterId) const;
};

}
