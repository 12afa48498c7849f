#pragma once
#include "game/save/response_event.h"

namespace game {

struct DBChapterUnlockEvent : DBResponseEvent {
    int Chapter = 0; // id of the chapter
};
struct DBChapterStageUnlockEvent : DBResponseEvent {
    int StageId = 0;
};
struct DBChapterStagePassEvent : DBResponseEvent {
    int StageId = 0;
};
struct SceneChapterUpDateCompletEvent {}; // fired when the map shows the player's current progress
struct UISelectChapterEventArgs {         // fired when the player selects a chapter in the list
    int ChapterId;
};
struct UpdateMenuUnlock {}; // fired when lobby buttons may have to appear or disappear, for example after an unlock

}
