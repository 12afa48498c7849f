#pragma once
#include "game/core/question.h"

#include <any>

// Questions that several features call. Those of a single feature are in its own headers.
namespace game {

inline const Question<bool()> IsGuideOn{"IsGuideOn", false}; // there is a guide for new players
inline const Question<bool()> IsGuiding{"IsGuiding", false}; // one of its steps waits for the player
inline const Question<bool(int guideId)> IsGuideComplete{"IsGuideComplete",
                                                         true}; // without a guide there is nothing to do
inline const Question<bool()> CanResumeTower{"CanResumeTower",
                                             false}; // a run on the road of trial was left unfinished
inline const Question<bool(int missionId, int stageId)> ChooseDailyStage{"ChooseDailyStage",
                                                                         false}; // false: there is no such stage
inline const Question<std::any(int missionId)> GetDailyMissionInfo{
    "GetDailyMissionInfo"}; // its view, with which the page of its stages is opened
inline const Question<int()> CurrentDailyStage{"CurrentDailyStage", 0}; // of the mission chosen last; 0: none
inline const Question<bool(int difficulty)> OwnsNoAds{"OwnsNoAds", false};
inline const Question<int(int itemId)> GetItemNum{"GetItemNum", 0};          // in the player's bag
inline const Question<bool(int roleId)> IsRoleUnLock{"IsRoleUnLock", false}; // does the player own this hero?
inline const Question<float(int roleId)> GetRelicCombatpowerAddition{"GetRelicCombatpowerAddition",
                                                                     0}; // a share of the power
inline const Question<int(int roleId, int talentType)> GetRoleRelicTalentAddition{"GetRoleRelicTalentAddition", 0};
inline const Question<int(int roleId)> GetRoleRelicNum{"GetRoleRelicNum", 0}; // that the hero wears
inline const Question<int(int skillId)> GetChipCe{"GetChipCe", 0};

}
