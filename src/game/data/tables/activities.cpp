/*
 * Answers queries on the tables for VIP, the battle pass, tasks, sign-in, offline income, tower
 * rewards and the monster manual. Queries by id or column go to Rows, where Find gives null for a
 * missing row while Get and Need throw. Lists that must not be empty pass through RequireRows,
 * which turns an empty result into an error with the sheet's name.
 */
#include "game/data/rows/activities.h"
#include "game/data/tables.h"
#include "game/data/tables/require_rows.h"

namespace game {

const DRVip* GetDrVipById(int id) { return Rows<DRVip>().Find(id); }
RowList<DRVip> GetAllVip() { return Rows<DRVip>().All(); }
const DRVipDaliy* TryGetVipDaliyById(int id) { return Rows<DRVipDaliy>().Find(id); }
RowList<DRVipDaliy> GetAllVipDaily() { return Rows<DRVipDaliy>().All(); }
const DRVipPrivilegeLib* TryGetVipPrevilegeById(int id) { return Rows<DRVipPrivilegeLib>().Find(id); }
std::vector<int> GetVipPrevilegeByType(VipPrevilegeEnum type)
{
    // Builds a new vector that belongs to the caller, unlike the row lists. It stays empty if no
    // privilege has this type.
    std::vector<int> ids;
    for (const auto* row : Rows<DRVipPrivilegeLib>().Where<&DRVipPrivilegeLib::PrivilegeType>(type))
        ids.push_back(row->Id);
    return ids;
}
RowList<DRVipPrivilegeLib> GetAllVipPrivilege() { return Rows<DRVipPrivilegeLib>().All(); }
RowList<DRBattlePass> GetAllDRBattlePass() { return Rows<DRBattlePass>().All(); }

const DRTaskLib& GetDRTaskLib(int id) { return Rows<DRTaskLib>().Get(id); }
RowList<DRTaskLib> GetDRTaskLibListByCategory(int category)
{
    return RequireRows(Rows<DRTaskLib>().Where<&DRTaskLib::TaskCategory>(category),
                       "任务库表.xlsx 中找不到category={0}的配置数据!", category);
}
const DRTaskDaily& GetDRTaskDaily(int id) { return Rows<DRTaskDaily>().Get(id); }
const DRTaskDaily& GetDRTaskDailyByLevel(int type, int level)
{
    // The values must follow the order of the columns, so level comes before type although the
    // parameters are the other way round. For type 2 and level 5 the values are 5 and 2, and the
    // message, which has only {0}, names the level 5.
    return Rows<DRTaskDaily>().Need<&DRTaskDaily::DailyTaskLevel, &DRTaskDaily::Tasktype>(
        "任务库表.xlsx 中找不到DailyTaskLevel={0}的配置数据!", level, type);
}
RowList<DRTaskDaily> GetDRTaskDailyAll() { return Rows<DRTaskDaily>().All(); }
int GetMaxTaskDailyLevel()
{
    // Takes the level of the last row instead of searching for the maximum, so the table must end
    // with the highest DailyTaskLevel. RequireRows comes first because back() on an empty list is
    // undefined.
    return RequireRows(Rows<DRTaskDaily>().All(), "任务库表.xlsx 中找不到数据!").back()->DailyTaskLevel;
}
const DRSurviveWayPage& GetDRSurviveWayPage(int id) { return Rows<DRSurviveWayPage>().Get(id); }
RowList<DRSurviveWayPage> GetAllDRSurviveWayPage() { return Rows<DRSurviveWayPage>().All(); }
const DRSurviveWayTask& GetDRSurviveWayTask(int id) { return Rows<DRSurviveWayTask>().Get(id); }

// Row ids are the day plus 1000: day 1 reads row 1001 and day 8 reads row 1008.
const DRSignin& GetDRSigninByDayIndex(int dayIndex) { return Rows<DRSignin>().Get(dayIndex + 1000); }
const DROffLineReward& GetDrOffLineRewardData(int level)
{
    return Rows<DROffLineReward>().Need<&DROffLineReward::Offlinelevel>(
        "离线收益表.xlsx找不到对应Offlinelevel={0}的数据！", level);
}
const DROffLineReward* GetDrOffLineRewardDataByChapterId(int id)
{
    // Null means that no row is unlocked by exactly this stage; there is no fallback to an earlier
    // one.
    return Rows<DROffLineReward>().Find<&DROffLineReward::Unlocklevel>(id);
}
const DRTrialLandRewardLib& GetDRTrialLandRewardLib(int id) { return Rows<DRTrialLandRewardLib>().Get(id); }
RowList<DRTrialLandRewardLib> GetDRTrialLandRewardLibByType(int type)
{
    return RequireRows(Rows<DRTrialLandRewardLib>().Where<&DRTrialLandRewardLib::Typeofactivity>(type),
                       "爬塔奖励表.xlsx 中没找到类型={0}的数据！请检查！", type);
}
const DRMonsterManual& GetDRMonsterManual(int id) { return Rows<DRMonsterManual>().Get(id); }
RowList<DRMonsterManual> GetDRMonsterManuals() { return Rows<DRMonsterManual>().All(); }

}
