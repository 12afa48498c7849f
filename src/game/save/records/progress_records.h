/*
 * Holds the records of player progress that go into the save files. Each record names its members
 * to an archive in Fields, and records nest, so one call on an outer record reaches the stages,
 * rewards or lists inside it. The strings in Fields are the keys of the saved text, so a renamed
 * key no longer matches existing files, and a member missing from Fields is not stored.
 */
#pragma once
#include "engine/base/fields.h"

namespace game {

using engine::Archive;
using engine::DateTime;
using engine::OrderedMap;

struct DBStageInfo {
    int stageId = 0;
    int stageState = 0; // values: see StageState; a stage without a record is locked
    void Fields(Archive& a) { a("stageId", stageId)("stageState", stageState); }
};

struct DBChapterInfo {
    int ChapterId = 0;
    int ChapterIndex = 0; // counted from 1
    std::vector<DBStageInfo> DBStageInfoList;
    bool IsUnlock = false;
    void Fields(Archive& a)
    {
        a("ChapterId", ChapterId)("ChapterIndex", ChapterIndex)("DBStageInfoList", DBStageInfoList);
        a("IsUnlock", IsUnlock);
    }
};

// The two maps have the same type but are stored under separate keys, so progress in one leaves
// the other unchanged.
struct ChapterSave {
    OrderedMap<int, DBChapterInfo> DBSimpleChapterInfoDict, DBDifficultChapterInfoDict;
    void Fields(Archive& a)
    {
        a("DBSimpleChapterInfoDict", DBSimpleChapterInfoDict);
        a("DBDifficultChapterInfoDict", DBDifficultChapterInfoDict);
    }
};

struct DBPlayer {
    int playerId = 0;
    std::string playerNickName, playerIcon;
    int playerExp = 0, nextLevelNeedExp = 0, playerLevel = 0;
    OrderedMap<int, int> recruitLevelDict; // key: card group; value: recruiting level
    int taskLevel = 0;                     // decides which daily and weekly tasks the player gets
    int vipLevel = 0;
    void Fields(Archive& a)
    {
        a("playerId", playerId)("playerNickName", playerNickName)("playerIcon", playerIcon)("playerExp", playerExp);
        a("nextLevelNeedExp", nextLevelNeedExp)("playerLevel", playerLevel)("recruitLevelDict", recruitLevelDict);
        a("taskLevel", taskLevel)("vipLevel", vipLevel);
    }
};

struct DBPlayerLevelRewardInfo {
    int playerLevel = 0;
    int state = 0; // values: see RewardState
    void Fields(Archive& a) { a("playerLevel", playerLevel)("state", state); }
};

struct PlayerSave {
    DBPlayer PlayerInfo;
    std::vector<DBPlayerLevelRewardInfo> PlayerLevelRewardInfoList;
    std::string APIUserId; // user id from the report server
    DateTime RegisterTime;
    void Fields(Archive& a)
    {
        a("PlayerInfo", PlayerInfo)("PlayerLevelRewardInfoList", PlayerLevelRewardInfoList);
        a("APIUserId", APIUserId)("RegisterTime", RegisterTime);
    }
};

// VOItemInfo takes only these two values from a saved item and looks up the rest in the item
// table. ItemSave has no Fields of its own, so its file is plain JSON without texts inside it.
struct DBItemInfo {
    int id = 0, num = 0;
    void Fields(Archive& a) { a("id", id)("num", num); }
};

using ItemSave = OrderedMap<int, DBItemInfo>;

// A monster that was met but whose reward is not collected yet is in ShowMonsterList and not in
// ReceivedMonsterList.
struct DBMonsterManualInfo {
    bool IsUnlock = false;
    std::vector<int> ReceivedMonsterList, ShowMonsterList; // monsters whose reward was collected; monsters met
    void Fields(Archive& a)
    {
        a("IsUnlock", IsUnlock)("ReceivedMonsterList", ReceivedMonsterList)("ShowMonsterList", ShowMonsterList);
    }
};

struct MonsterManualSave {
    DBMonsterManualInfo monsterInfo;
    void Fields(Archive& a) { a("monsterInfo", monsterInfo); }
};

struct NewGuideSave {
    int WillGuideId = 0, CurrentGuideId = 0, CurrentGuideGroupId = 0;
    std::vector<int> CompleteGuideIdList, CompleteGuideGroupIdList;
    void Fields(Archive& a)
    {
        a("WillGuideId", WillGuideId)("CurrentGuideId", CurrentGuideId)("CurrentGuideGroupId", CurrentGuideGroupId);
        a("CompleteGuideIdList", CompleteGuideIdList)("CompleteGuideGroupIdList", CompleteGuideGroupIdList);
    }
};

}
