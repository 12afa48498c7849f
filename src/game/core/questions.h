#pragma once
#include "game/core/question.h"

#include <any>

// Questions that several features call. Those of a single feature are in its own headers.
namespace game {

inline const Question<bool()> IsGuideOn{"IsGuideOn", false}; // new players get a guide
inline const Question<bool()> IsGuiding{"IsGuiding", false}; // a step of the guide waits for the player
// Also true while the guide is off.
inline const Question<bool(int guideId)> IsGuideComplete{"IsGuideComplete", true};
// True if the player has an unfinished run in the tower.
inline const Question<bool()> CanResumeTower{"CanResumeTower", false};
// False: no such stage.
inline const Question<bool(int missionId, int stageId)> ChooseDailyStage{"ChooseDailyStage", false};
// Returns the VODailyMissionInfo that DailyMissionDetailsForm needs.
inline const Question<std::any(int missionId)> GetDailyMissionInfo{"GetDailyMissionInfo"};
inline const Question<int()> CurrentDailyStage{"CurrentDailyStage", 0}; // of the mission chosen last; 0: none
inline const Question<bool(int difficulty)> OwnsNoAds{"OwnsNoAds", false};
inline const Question<int(int itemId)> GetItemNum{"GetItemNum", 0};          // in the player's bag
inline const Question<bool(int roleId)> IsRoleUnLock{"IsRoleUnLock", false}; // does the player own this hero?
// As a share of the hero's combat power.
inline const Question<float(int roleId)> GetRelicCombatpowerAddition{"GetRelicCombatpowerAddition", 0};
inline const Question<int(int roleId, int talentType)> GetRoleRelicTalentAddition{"GetRoleRelicTalentAddition", 0};
inline const Question<int(int roleId)> GetRoleRelicNum{"GetRoleRelicNum", 0}; // that the hero wears
inline const Question<int(int skillId)> GetChipCe{"GetChipCe", 0};

}
