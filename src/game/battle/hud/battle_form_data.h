#pragma once
#include "game/save/views/stage_view.h"

#include <functional>
#include <vector>

// Data that is passed to Open for each form of a battle.
namespace game {

struct BattleFormData {
    VOStageInfo StageInfo;
};

struct PauseFormData {
    std::function<void()> SkipCallBack; // called when the player gives up the battle
};

struct BossWarningFormData {
    int Type = 0; // see BossWarning
    int MonsterID = 0;
};

struct BattleTeachingFormData {
    int ShowMode = 0; // what the form explains: 1: merging, 2: skills, 3: gun, 4: spiders, 5: new monster
    std::function<void()> CompleteAction; // called when the player closes the page
    int ImageId = 0;                      // only for ShowMode 5: id of the monster that the page shows
};

struct BattleStoryFormData {
    int StoryMode = 0; // current part of the battle: BattleModeStory::GuardPart or SearchPart
};

struct PlotFormData {
    std::vector<int> RoleIdList; // heroes that replace the role ids 0 to 10 in the dialogue
    int GroupId = 0;
    std::function<void()> CallBack; // called after the last line of the dialogue, before the form closes
};

}
