#pragma once
#include "game/save/records/progress_records.h"
#include "game/save/response_event.h"
#include "game/save/saved_feature.h"

#include <vector>

namespace game {

struct DRMonsterManual;

struct DBMonsterManualEvent : DBResponseEvent {}; // the reward of an entry was taken, or refused

// Which monsters the player knows. An entry opens with the stage in which its monster first comes and pays once; two
// for the same monster pay once together.
class MonsterManualManager : public SavedFeature<MonsterManualSave> {
public:
    MonsterManualManager();

    std::vector<const DRMonsterManual*> GetAllInfo() const;
    int GetManualState(int id) const; // 0 its stage is ahead, 1 its reward waits, 2 taken
    int GetNextInfo() const; // place of the last whose reward waits, else of the first that is ahead; −1: all taken
    bool HasRedTagForManualBtn() const;     // a reward waits
    void CheckUnLockMonsterManual();        // it is opened for the first time
    void ReceiveManualReward(int id);       // fires DBMonsterManualEvent
    bool IsCheckShowMonster(int monsterId); // met before? The first time is remembered

private:
    void Listen() override;
    bool IsReceived(int monsterId) const;
};

}
