/*
 * Looks up rows for chapters and their stages, player levels and daily missions. Rows can be
 * reached by id or by the numbers that the game counts with, such as a chapter index or a player
 * level, and the two kinds of number must not be mixed. A search for one row raises an error if it
 * finds none. Of the filtered lists, only the stages of a chapter may be empty; the others are
 * checked by RequireRows.
 */
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/data/tables/require_rows.h"

namespace game {

const DRChapterBase& GetDRChapterBaseById(int id) { return Rows<DRChapterBase>().Get(id); }
// The index is the value in the Chapter column, which is a different key from the row's id.
const DRChapterBase& GetDRChapterBaseByIndex(int chapterIndex)
{
    return Rows<DRChapterBase>().Need<&DRChapterBase::Chapter>(
        "章节基础表.xlsx 中没找到chapterIndex={0}的数据！请检查！", chapterIndex);
}
RowList<DRChapterBase> GetDRChapterBaseAll() { return Rows<DRChapterBase>().All(); }

const DRChapterStage& GetDRChapterStage(int id) { return Rows<DRChapterStage>().Get(id); }
// All parameters of the GetDRChapterStage overloads are int, so only their number selects the
// overload. Here the stage number comes second and the difficulty last; in the overload with four
// parameters the route comes second and the stage number last. The compiler cannot notice swapped
// arguments.
const DRChapterStage& GetDRChapterStage(int chapterIndex, int index, int difficulty)
{
    return Rows<DRChapterStage>()
        .Need<&DRChapterStage::Chapter, &DRChapterStage::StageNumber, &DRChapterStage::StageDifficulty>(
            "章节关卡表.xlsx 中没找到章节={0}关卡编号={1}的数据！请检查！", chapterIndex, index, difficulty);
}
const DRChapterStage& GetDRChapterStage(int chapterIndex, int stageRoute, int stageDifficulty, int stageNumber)
{
    return Rows<DRChapterStage>()
        .Need<&DRChapterStage::Chapter, &DRChapterStage::StageRoute, &DRChapterStage::StageDifficulty,
              &DRChapterStage::StageNumber>(
            "章节关卡表.xlsx中找不到chapter={0},stageRoute={1},stageDifficulty={2},stageNumber={3}的数据！",
            chapterIndex, stageRoute, stageDifficulty, stageNumber);
}
RowList<DRChapterStage> GetDRChapterStageList() { return Rows<DRChapterStage>().All(); }
// Joins the stages of all routes, because StageRoute is not compared. A chapter without stages at
// this difficulty gives an empty list and no error.
RowList<DRChapterStage> GetDRChapterStageList(int chapterIndex, int stageDifficulty)
{
    return Rows<DRChapterStage>().Where<&DRChapterStage::Chapter, &DRChapterStage::StageDifficulty>(chapterIndex,
                                                                                                    stageDifficulty);
}

const DRPlayerLevel& GetDRPlayerLevel(int id) { return Rows<DRPlayerLevel>().Get(id); }
const DRPlayerLevel& GetDRPlayerLevelByLevel(int playerLevel)
{
    return Rows<DRPlayerLevel>().Need<&DRPlayerLevel::PlayerGrade>(
        "玩家等级表.xlsx中找不到对应PlayerGrade = {0}的数据！", playerLevel);
}
// Includes the row of the given level itself: level 3 returns the rows for 1, 2 and 3. Compares
// every row, so the result does not depend on the table's order. A level below the first one
// raises an error.
RowVector<DRPlayerLevel> GetDRPlayerLevelByLessLevel(int playerLevel)
{
    RowVector<DRPlayerLevel> rows;
    for (const auto* row : Rows<DRPlayerLevel>().All()) {
        if (row->PlayerGrade <= playerLevel) rows.push_back(row);
    }
    return RequireRows(std::move(rows), "玩家等级表.xlsx中找不到PlayerGrade < {0}的数据！", playerLevel);
}
RowList<DRPlayerLevel> GetDRPlayerLevelAll() { return Rows<DRPlayerLevel>().All(); }
int GetPlayerLevelMax()
{
    // Reads the last row and does not compare grades, so the row with the highest PlayerGrade must
    // stay at the end of the table.
    return RequireRows(Rows<DRPlayerLevel>().All(), "玩家等级表.xlsx中找不到数据！").back()->PlayerGrade;
}

const DRDailyMissionBase& GetDRDailyMissionBase(int id) { return Rows<DRDailyMissionBase>().Get(id); }
const DRDailyMissionBase& GetDRDailyMissionBaseByID(int id)
{
    return Rows<DRDailyMissionBase>().Need<&DRDailyMissionBase::Id>("日常本基础表.xlsx 中找不到类型={0}的数据！", id);
}
RowList<DRDailyMissionBase> GetDRDailyMissionBaseAll() { return Rows<DRDailyMissionBase>().All(); }
const DRDailyMissionStage& GetDRDailyMissionStage(int stageId) { return Rows<DRDailyMissionStage>().Get(stageId); }
RowList<DRDailyMissionStage> GetDRDailyMissionStagesByID(int id)
{
    return RequireRows(Rows<DRDailyMissionStage>().Where<&DRDailyMissionStage::DailyMissionId>(id),
                       "日常本关卡表.xlsx 中找不到DailyMissionId={0}的数据！", id);
}

}
