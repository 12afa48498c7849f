#include "game/lobby/chapter_manager.h"

#include "game/data/rows/progress.h"
#include "game/data/tables.h"

namespace game {

const DRChapterStage& ChapterManager::GetCurrentStage() const { return GetDRChapterStage(m_CurrentStageId); }

}
