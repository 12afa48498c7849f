#pragma once
#include "game/lobby/chapter_manager.h"

// Marks all normal stages before this one as won.
inline void WinAllBefore(int stageId)
{
    auto& chapters = engine::The<game::ChapterManager>();
    for (int stage = 1011; stage > 0 && stage != stageId; stage = chapters.GetNextStageId(stage))
        chapters.StagePass(stage);
}
