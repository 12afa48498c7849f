#pragma once
#include "game/save/response_event.h"

namespace game {

struct DBChapterUnlockEvent : DBResponseEvent {
    int Chapter = 0; // its id
};
struct DBChapterStageUnlockEvent : DBResponseEvent {
    int StageId = 0;
};
struct DBChapterStagePassEvent : DBResponseEvent {
    int StageId = 0;
};
struct SceneChapterUpDateCompletEvent {}; // the map shows how far the player is
struct UISelectChapterEventArgs {         // in the list of chapters
    int ChapterId;
};
struct UpdateMenuUnlock {}; // a function has opened: the lobby draws its buttons anew

}
