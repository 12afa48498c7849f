#pragma once
#include "game/save/records/ads_reward_record.h"
#include "game/save/response_event.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"

namespace game {

struct DBAdsBoxRefreshEvent : DBResponseEvent {}; // a supply box has come

// When a supply box stands on the chapter's map: one a day at the refresh, and some more, each a while after the one
// before it was taken away.
class AdsRewardManager : public SavedFeature<AdsRewardSave> {
public:
    AdsRewardManager();
    void Tick() override;

    bool IsRefreshBox() const; // one is out, and the player knows of them
    int BoxesLeft() const { return m_Saved.AdBoxTime; }
    void SetBoxAlready(bool isOut);       // put out, or taken away
    CommonGetRewardFormData TakeReward(); // grants what is in the box, which is then gone

private:
    void Complete() override;
    bool PutOut(); // the box that is due; false: none is
};

}
