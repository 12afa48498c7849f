#pragma once
#include "game/save/views/stage_view.h"

#include <functional>
#include <vector>

// With what the forms of a battle are opened.
namespace game {

struct BattleFormData {
    VOStageInfo StageInfo;
};

struct PauseFormData {
    std::function<void()> SkipCallBack; // the player gives up
};

struct BossWarningFormData {
    int Type = 0; // see BossWarning
    int MonsterID = 0;
};

struct BattleTeachingFormData {
    int ShowMode = 0;                     // 1 merging, 2 skills, 3 the gun, 4 the spiders, 5 somebody new
    std::function<void()> CompleteAction; // it is read
    int ImageId = 0;                      // 5: which monster
};

struct BattleStoryFormData {
    int StoryMode = 0; // see BattleModeStory
};

struct PlotFormData {
    std::vector<int> RoleIdList; // who speaks in place of the numbers 0 to 10
    int GroupId = 0;
    std::function<void()> CallBack; // when it was played; the form is still open
};

}
