#pragma once
#include "game/core/query.h"

#include <any>

// Functions that several features call without including the one that implements them; see query.h. Functions for
// a single caller are in other headers, such as battle/queries.h.
namespace game {

inline const Query<bool()> IsGuideOn{"IsGuideOn", false}; // true: the guide for new players is on
inline const Query<bool()> IsGuiding{"IsGuiding", false}; // true: the guide waits for the player to do something
// True: the player has completed this step of the guide. Without a guide, all steps count as complete.
inline const Query<bool(int guideId)> IsGuideComplete{"IsGuideComplete", true};
// True: the player has an unfinished run in the tower.
inline const Query<bool()> CanResumeTower{"CanResumeTower", false};
// Selects a stage of a daily mission. False: the stage does not exist.
inline const Query<bool(int missionId, int stageId)> ChooseDailyStage{"ChooseDailyStage", false};
// Returns the data that the form for the stages of a daily mission needs.
inline const Query<std::any(int missionId)> GetDailyMissionInfo{"GetDailyMissionInfo"};
// True: the player has the privilege to play stages of this difficulty without adverts.
inline const Query<bool(int difficulty)> IsAdFree{"IsAdFree", false};
inline const Query<int(int itemId)> GetItemNum{"GetItemNum", 0};          // number of such items in the player's bag
inline const Query<bool(int roleId)> IsRoleUnLock{"IsRoleUnLock", false}; // true: the player owns this hero
// Returns the additional combat power from relics, as a share of the hero's power.
inline const Query<float(int roleId)> GetRelicCombatpowerAddition{"GetRelicCombatpowerAddition", 0};
inline const Query<int(int roleId, int talentType)> GetRoleRelicTalentAddition{"GetRoleRelicTalentAddition", 0};
inline const Query<int(int roleId)> GetRoleRelicNum{"GetRoleRelicNum", 0}; // number of relics that the hero wears
inline const Query<int(int skillId)> GetChipCe{"GetChipCe", 0};

}
