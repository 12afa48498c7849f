#pragma once
#include "game/save/records/ads_reward_record.h"
#include "game/save/response_event.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"

namespace game {

struct DBAdsBoxRefreshEvent : DBResponseEvent {}; // fired when a new supply box is available

// Decides when a supply box is on the chapter's map: one at each daily refresh, and some more per day, each some time
// after the previous one was opened.
class AdsRewardManager : public SavedFeature<AdsRewardSave> {
public:
    AdsRewardManager();
    void Tick() override;

    bool IsRefreshBox() const; // true: a box is available and its function is unlocked
    int BoxesLeft() const { return m_Saved.AdBoxTime; }
    void SetBoxAlready(bool isOut);       // true: the box is on the map; false: it was removed
    CommonGetRewardFormData TakeReward(); // grants the content of the box and removes the box

private:
    void OnLoaded() override;
    bool PlaceNextBox(); // if its time has come; false: not yet
};

}
