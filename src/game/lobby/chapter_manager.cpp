#include "game/lobby/chapter_manager.h"

#include "game/data/rows/progress.h"
#include "game/data/tables.h"

namespace game {

const DRChapterStage& ChapterManager::GetCurrentStage() const { return GetDRChapterStage(m_CurrentStageId); }
VOStageInfo ChapterManager::GetCurrentStageInfo() const
{
    return {m_CurrentStageId, m_Passed.contains(m_CurrentStageId) ? 2 : 1};
}

}
