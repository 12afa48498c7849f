#pragma once
#include "game/ui/confirm_data.h"
#include "game/ui/reward_data.h"

// To tell and to ask, for whoever knows no form. (Floating tips: CommonUtility::FlyUIText.)
namespace game {

void Confirm(ConfirmTipsFormData data);
void ConfirmOnTop(ConfirmTipsFormData data); // above the cover of something under way
void ShowGetReward(CommonGetRewardFormData data); // one after the other

}
