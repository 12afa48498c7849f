/*
 * Decides which chapters and stages of the campaign are open, and records what the player has
 * passed. The tables give the order and the conditions, m_Saved holds a record for each opened
 * chapter with a list of its stages, and the Find helpers connect the two. Questions about a
 * stage's state end in GetStageState. The public changes check their conditions, alter m_Saved,
 * fire an event and save. Both Unlock overloads check nothing and do not save, so their callers
 * must do that. UnlockAvailable applies the rules to the whole campaign after loading and after a
 * stage is passed.
 */
#include "game/lobby/chapter_manager.h"

#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_reward_manager.h"
#include "game/core/chosen_battle.h"
#include "game/core/db_modules.h"
#include "game/core/loading_page.h"
#include "game/core/test_component.h"
#include "game/data/cell_readers.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_events.h"
#include "game/save/known_rows.h"
#include "game/save/views/reward_rows.h"

#include <algorithm>

namespace game {

namespace {

constexpr int Normal = StageDifficulty::Normal, Hard = StageDifficulty::Hard;

// Takes the chapter's number, not its id. Null means that no chapter has this number, which
// callers use to detect the end of the campaign.
const DRChapterBase* ChapterAt(int index)
{
    return engine::Rows<DRChapterBase>().Find<&DRChapterBase::Chapter>(index);
}
const DRChapterStage* StageRow(int id) // null: removed from the tables; its record stays in the save
{
    return id == 0 ? nullptr : FindRowOrLog<DRChapterStage>("stage", id);
}

// Returns the saved records; they are const if the save is const.
template <class Save>
auto& Chapters(Save& save, int difficulty)
{
    // Any value other than Normal selects the hard records.
    return difficulty == Normal ? save.DBSimpleChapterInfoDict : save.DBDifficultChapterInfoDict;
}
template <class Save>
auto* Find(Save& save, int chapterIndex, int difficulty)
{
    // Callers pass a chapter number, but the records are keyed by id, so the row is needed to
    // translate. The result is null if either the row or the record is absent.
    const DRChapterBase* row = ChapterAt(chapterIndex);
    return row ? Chapters(save, difficulty).Find(row->Id) : nullptr;
}
template <class Save>
auto* Find(Save& save, const DRChapterStage& stage)
{
    auto* chapter = Find(save, stage.Chapter, stage.StageDifficulty);
    // The decltype keeps the constness of the save, so a const save gives a pointer to const. The
    // pointer leads into the vector, so adding a stage to that chapter can make it invalid.
    decltype(chapter->DBStageInfoList.data()) found = nullptr;
    // The list is in unlock order, so a stage's number cannot serve as an index and the search
    // must compare ids.
    for (size_t i = 0; chapter && !found && i < chapter->DBStageInfoList.size(); ++i) {
        if (chapter->DBStageInfoList[i].stageId == stage.Id) found = &chapter->DBStageInfoList[i];
    }
    return found;
}

// Returns the last stage in the order of the tables that has reached `state`; 0: no stage.
int LastStage(const ChapterSave& save, int difficulty, int state)
{
    int last = 0;
    for (const DRChapterStage* stage : GetDRChapterStageList()) {
        const DBStageInfo* saved = stage->StageDifficulty == difficulty ? Find(save, *stage) : nullptr;
        // This needs state values that rise from locked through unlocked to passed. If stages 1
        // and 2 are passed and stage 3 is unlocked, asking for Unlocked gives stage 3 and asking
        // for Passed gives stage 2.
        if (saved && saved->stageState >= state) last = stage->Id;
    }
    return last;
}

template <class E>
void Refuse(E event, const std::string& message)
{
    // `event` is a copy, so the caller's const event stays as it was. Nothing has been changed or
    // saved when this is called.
    event.ResponseResult = DBResponseResultEnum::FAILURE;
    event.Message = message;
    Fire(event);
}

std::string LandscapeOf(const DRChapterBase& chapter) // the picture has the same number as the chapter's icon
{
    // The suffix keeps its underscore: an icon name that ends in "_3" gives "Start/chapter_3". The
    // name must contain an underscore, because substr throws for the position that rfind returns
    // otherwise.
    return "Start/chapter" + chapter.ChapterIcon.substr(chapter.ChapterIcon.rfind('_'));
}

// Test data relaxes the rules: every chapter becomes playable, and ChapterUnlock and StageUnlock
// skip some of their order checks.
bool HasTestData() { return The<Test::TestComponent>().IsTestData; }

}

ChapterManager::ChapterManager() : SavedFeature(Constant::DBModule::Chapter) {}

void ChapterManager::OnLoaded()
{
    for (const int difficulty : {Normal, Hard}) {
        for (auto& [id, chapter] : Chapters(m_Saved, difficulty)) {
            chapter.ChapterId = id;
            // A chapter with stage records counts as unlocked even if its flag was not set.
            chapter.IsUnlock |= !chapter.DBStageInfoList.empty();
            for (const DBStageInfo& stage : chapter.DBStageInfoList) StageRow(stage.stageId); // logs unknown stages
        }
    }
    // Opens chapter 1 for an empty save, and also stages whose conditions are already met but
    // which have no record yet. The unlock events fire during loading.
    UnlockAvailable();
}

void ChapterManager::Subscribe()
{
    CoverPicture.SetHandler(m_Scope, [this] {
        // The stage is read when the handler runs, so the picture follows the stage chosen at that
        // moment.
        const DRChapterBase* chapter = ChapterAt(GetCurrentStage().Chapter);
        return chapter ? LandscapeOf(*chapter) : "Start/chapter_1";
    });
}

// ---- Queries

int ChapterManager::GetStageState(int stageId) const
{
    // Id 0, a stage that is no longer in the tables and a stage without a record all count as
    // locked. IsStagePassed and IsStageUnlock rely on this and accept such ids.
    const DRChapterStage* row = StageRow(stageId);
    const DBStageInfo* saved = row ? Find(m_Saved, *row) : nullptr;
    return saved ? saved->stageState : StageState::Locked;
}

int ChapterManager::GetChapterIndexById(int chapterId) const
{
    return chapterId == 0 ? 0 : GetDRChapterBaseById(chapterId).Chapter;
}
int ChapterManager::GetChapterIdByIndex(int chapterIndex) const { return GetDRChapterBaseByIndex(chapterIndex).Id; }

int ChapterManager::GetPrevChapterId(int chapterId) const
{
    const int index = GetChapterIndexById(chapterId);
    // Covers both chapter 1 and id 0, whose index is 0.
    return index < 2 ? 0 : GetChapterIdByIndex(index - 1);
}
int ChapterManager::GetNextChapterId(int chapterId) const
{
    // For id 0 the index is 0, so the result is the first chapter.
    const DRChapterBase* next = ChapterAt(GetChapterIndexById(chapterId) + 1);
    return next ? next->Id : 0;
}

bool ChapterManager::IsChapterUnlock(int chapterId, int difficulty) const
{
    const DBChapterInfo* saved = Chapters(m_Saved, difficulty).Find(chapterId);
    return saved && saved->IsUnlock;
}

int ChapterManager::GetHighestUnlockChapterId(int difficulty) const
{
    int highest = 0;
    for (const auto& [id, chapter] : Chapters(m_Saved, difficulty)) {
        // Records of removed chapters are passed over, so the result can be given to
        // GetChapterIndexById. The comparison uses ids, not chapter numbers.
        if (FindRowOrLog<DRChapterBase>("chapter", id)) highest = std::max(highest, id);
    }
    return highest;
}

bool ChapterManager::IsPlayable(const DRChapterBase& chapter) const
{
    return HasTestData() || (!chapter.IsTestChapter && chapter.Chapter != GameConfig().TEST_CHAPTER_INDEX);
}

std::vector<VOChapterInfo> ChapterManager::GetAllVOChapterInfo(int difficulty) const
{
    std::vector<VOChapterInfo> chapters;
    for (const DRChapterBase* row : GetDRChapterBaseAll()) {
        // Only the chapter with the test index is left out. Other test chapters stay in the list
        // and carry the IsTestChapter flag.
        if (row->Chapter == GameConfig().TEST_CHAPTER_INDEX && !HasTestData()) continue;
        VOChapterInfo& chapter = chapters.emplace_back();
        chapter.ChapterId = row->Id;
        chapter.ChapterIndex = row->Chapter;
        chapter.Difficulty = difficulty;
        chapter.ChapterName = engine::Text("text_name_chapter_" + std::to_string(row->Chapter));
        chapter.ChapterIcon = "Icon_Common/" + row->ChapterIcon;
        chapter.Landscape = LandscapeOf(*row);
        chapter.IsUnlock = IsChapterUnlock(row->Id, difficulty);
        chapter.IsTestChapter = row->IsTestChapter;
        for (const DRChapterStage* stage : GetDRChapterStageList(row->Chapter, difficulty))
            chapter.VOStageInfoList.push_back(GetVOStageInfo(stage->Id));
    }
    return chapters;
}

int ChapterManager::GetUnlockedHighestStageId(int difficulty) const
{
    return LastStage(m_Saved, difficulty, StageState::Unlocked);
}

int ChapterManager::GetStageToPlay(int difficulty) const
{
    const int newest = GetUnlockedHighestStageId(difficulty);
    // With no unlocked stage, `newest` is 0; that id counts as not passed, so 0 is returned here
    // too.
    return IsStagePassed(newest) ? 0 : newest;
}

int ChapterManager::GetPassHighestStageId(int difficulty) const
{
    const int last = LastStage(m_Saved, difficulty, StageState::Passed);
    // The fallback is the first normal stage, also when the hard difficulty was asked for.
    return last ? last : GetDRChapterStage(1, 1, Normal).Id;
}

int ChapterManager::GetNextStageId(int stageId) const
{
    const DRChapterStage& stage = GetDRChapterStage(stageId);
    const auto list = GetDRChapterStageList(stage.Chapter, stage.StageDifficulty);
    // The list holds pointers to the table rows, so comparing addresses finds the stage. After the
    // last stage of chapter 2, the search goes on with the first stage of chapter 3 in the same
    // difficulty.
    const auto at = std::find(list.begin(), list.end(), &stage);
    if (at != list.end() && at + 1 != list.end()) return at[1]->Id;
    const auto next = GetDRChapterStageList(stage.Chapter + 1, stage.StageDifficulty);
    return next.empty() ? 0 : next.front()->Id;
}

int ChapterManager::GetPrevStageId(int stageId) const
{
    const DRChapterStage& stage = GetDRChapterStage(stageId);
    const auto list = GetDRChapterStageList(stage.Chapter, stage.StageDifficulty);
    const auto at = std::find(list.begin(), list.end(), &stage);
    if (at != list.begin()) return at[-1]->Id;
    const auto previous = GetDRChapterStageList(stage.Chapter - 1, stage.StageDifficulty);
    // The value for "none" is -1 here but 0 in GetNextStageId, so callers must compare with -1.
    return previous.empty() ? -1 : previous.back()->Id;
}

bool ChapterManager::IsAllPassed(int chapterIndex, int difficulty) const
{
    const auto list = GetDRChapterStageList(chapterIndex, difficulty);
    // A chapter without stages counts as passed here, whereas IsLastNormalPassed returns false for
    // one.
    return std::all_of(list.begin(), list.end(), [this](const auto* stage) { return IsStagePassed(stage->Id); });
}

bool ChapterManager::IsLastNormalPassed(int chapterIndex) const
{
    const auto list = GetDRChapterStageList(chapterIndex, Normal);
    return !list.empty() && IsStagePassed(list.back()->Id);
}

std::string ChapterManager::CheckStageUnlockStatus(int stageId) const
{
    const DRChapterStage& stage = GetDRChapterStage(stageId);
    // The order decides which reason the player sees: first the closed chapter, then the previous
    // stage, then the normal difficulty. For the first stage of a chapter, the previous stage is
    // the last one of the chapter before.
    if (!IsChapterUnlock(GetChapterIdByIndex(stage.Chapter), stage.StageDifficulty))
        return engine::Text("text_chapter_1_prompt_unlockchapter");
    if (const int previous = GetPrevStageId(stageId); previous != -1 && !IsStagePassed(previous))
        return engine::Text("text_chapter_prompt_unlockstage");
    if (stage.StageDifficulty == Hard && !IsLastNormalPassed(stage.Chapter))
        return engine::Text("text_chapter_prompt_unlockstage1", stage.Chapter);
    return "";
}

std::vector<const DRChapterStage*> ChapterManager::GetHasBossId(int chapterIndex, int difficulty) const
{
    std::vector<const DRChapterStage*> found;
    for (const DRChapterStage* stage : GetDRChapterStageList(chapterIndex, difficulty)) {
        if (stage->StageType == StageType::Boss) found.push_back(stage);
    }
    return found;
}

std::string ChapterManager::GetStagePage(int stageId) const
{
    const DRChapterStage& stage = GetDRChapterStage(stageId);
    return Format("{0}-{1}", stage.Chapter, stage.StageNumber);
}

std::vector<VOItemInfo> ChapterManager::GetStageRewardList(int stageId) const
{
    const DRChapterStage& stage = GetDRChapterStage(stageId);
    std::vector<VOItemInfo> rewards;
    const auto add = [&](const IntLists& cell) {
        for (const Reward& reward : ReadRewards(stage, cell)) rewards.emplace_back(reward.Id, reward.Count);
    };
    // The first-time rewards are listed only until the stage is passed, so a list requested after
    // StagePass no longer has them.
    if (!IsStagePassed(stageId)) add(stage.RewardFirst);
    add(stage.RewardCommon);
    const auto& collected = The<BattleManager>().Rewards().GetBattleRewardList();
    rewards.insert(rewards.end(), collected.begin(), collected.end());
    return RewardUtility::GetRewardListExceptDuplicate(rewards);
}

const DRChapterStage& ChapterManager::GetCurrentStage() const { return GetDRChapterStage(GetCurrentStageId()); }
int ChapterManager::GetCurrentStageId() const { return The<ChosenBattle>().ChapterStageId; }
void ChapterManager::SetCurrentStage(int stageId) { The<ChosenBattle>().ChapterStageId = stageId; }

// ---- Changes

void ChapterManager::Unlock(const DRChapterBase& chapter, int difficulty)
{
    // The chapter opens together with its first stage, for which no separate stage event fires.
    // The new record replaces an existing one and its stage progress, so callers first check that
    // the chapter is still locked.
    const auto stages = GetDRChapterStageList(chapter.Chapter, difficulty);
    DBChapterInfo opened{chapter.Id, chapter.Chapter, {}, true};
    opened.DBStageInfoList.push_back(stages.empty() ? DBStageInfo()
                                                    : DBStageInfo{stages.front()->Id, StageState::Unlocked});
    Chapters(m_Saved, difficulty).Set(chapter.Id, opened);
    Fire(DBChapterUnlockEvent{{}, chapter.Id});
}

void ChapterManager::Unlock(const DRChapterStage& stage)
{
    // A known record is set to Unlocked whatever its state, so a passed stage must not get here.
    // Without a stage record, the chapter's record must exist, because the result of the second
    // Find is used without a test.
    if (DBStageInfo* known = Find(m_Saved, stage))
        known->stageState = StageState::Unlocked;
    else
        Find(m_Saved, stage.Chapter, stage.StageDifficulty)
            ->DBStageInfoList.push_back({stage.Id, StageState::Unlocked});
    Fire(DBChapterStageUnlockEvent{{}, stage.Id});
}

bool ChapterManager::UnlockAvailable()
{
    // One pass is enough: the conditions ask for passed stages, and unlocking does not make any
    // stage passed.
    bool isAny = false;
    for (const int difficulty : {Normal, Hard}) {
        // The loop ends at the first chapter number that is not in the tables, so numbers have to
        // be consecutive from 1.
        for (int index = 1; const DRChapterBase* chapter = ChapterAt(index); ++index) {
            const auto stages = GetDRChapterStageList(index, difficulty);
            if (stages.empty() || !IsPlayable(*chapter)) continue;
            if (!IsChapterUnlock(chapter->Id, difficulty)) {
                const bool isFirstDue = difficulty == Normal || IsLastNormalPassed(1);
                const DBChapterInfo* previous = Find(m_Saved, index - 1, difficulty);
                // Chapter 1 is open at once in normal, but in hard it waits for the last normal
                // stage of chapter 1. A later chapter needs a record of the chapter before it and
                // all stages of that chapter passed, in the same difficulty.
                if (index == 1 ? !isFirstDue : !previous || !IsAllPassed(index - 1, difficulty)) continue;
                Unlock(*chapter, difficulty);
                isAny = true;
            }
            // A hard chapter can open with just its first stage. Its second stage also waits until
            // the last normal stage of the same chapter is passed.
            const bool isOpenBeyondFirst = difficulty == Normal || IsLastNormalPassed(index);
            for (size_t i = 0; i < stages.size(); ++i) {
                if (IsStageUnlock(stages[i]->Id)) continue;
                // The first stage has no condition beyond its open chapter. If stage 2 has just
                // been passed, i = 2 finds it at stages[1] and unlocks stage 3.
                if (i > 0 && (!isOpenBeyondFirst || !IsStagePassed(stages[i - 1]->Id))) continue;
                Unlock(*stages[i]);
                isAny = true;
            }
        }
    }
    return isAny;
}

void ChapterManager::ChapterUnlock(int chapterId, int difficulty)
{
    const DBChapterUnlockEvent event{{}, chapterId};
    const DRChapterBase& chapter = GetDRChapterBaseById(chapterId);
    if (IsChapterUnlock(chapterId, difficulty)) return Refuse(event, "当前章节已解锁，不能重复解锁！");
    // Chapter 1 has no chapter before it to check, and test data allows chapters to be opened in
    // any order.
    if (chapter.Chapter > 1 && !HasTestData()) {
        if (!IsChapterUnlock(GetPrevChapterId(chapterId), difficulty)) return Refuse(event, "前一章节未解锁！");
        if (!IsAllPassed(chapter.Chapter - 1, difficulty)) return Refuse(event, "上一章节未通关所有主线普通关卡!");
    }
    if (!IsPlayable(chapter)) return Refuse(event, "");
    // The event fires inside Unlock, so its listeners run before Save is called.
    Unlock(chapter, difficulty);
    Save();
}

void ChapterManager::StageUnlock(int stageId)
{
    const DBChapterStageUnlockEvent event{{}, stageId};
    const DRChapterStage& stage = GetDRChapterStage(stageId);
    // Hard stages need the stage before them passed, unless there is none, and also the last
    // normal stage of the chapter. This applies with test data too.
    if (stage.StageDifficulty == Hard) {
        const int previous = GetPrevStageId(stageId);
        if ((previous != -1 && !IsStagePassed(previous)) || !IsLastNormalPassed(stage.Chapter)) return;
    }
    // Needed before Unlock, which would set a passed stage back to unlocked. The next check
    // guarantees the chapter record that Unlock uses.
    if (IsStageUnlock(stageId)) return Refuse(event, "当前关卡已解锁，不能重复解锁！");
    if (!Find(m_Saved, stage.Chapter, stage.StageDifficulty)) return Refuse(event, "当前关卡对应的章节未解锁！");
    if (!HasTestData()) {
        if (!IsPlayable(GetDRChapterBaseByIndex(stage.Chapter))) return Refuse(event, "");
        // On the main route, the stage before has to be unlocked, not passed: stage 3 asks for
        // stage 2. Stages on other routes skip this check.
        if (stage.StageRoute == DRChapterStage::MainRoute && stage.StageNumber > 1 &&
            !IsStageUnlock(GetDRChapterStage(stage.Chapter, DRChapterStage::MainRoute, stage.StageDifficulty,
                                             stage.StageNumber - 1)
                               .Id))
            return Refuse(event, "前一个主线关卡未解锁！stageId=" + std::to_string(stageId));
    }
    Unlock(stage);
    Save();
}

void ChapterManager::StagePass(int stageId)
{
    const DBChapterStagePassEvent event{{}, stageId};
    const DRChapterStage& stage = GetDRChapterStage(stageId);
    DBStageInfo* saved = Find(m_Saved, stage);
    if (!saved || saved->stageState == StageState::Locked) return Refuse(event, "关卡未解锁！");
    // This has to come before UnlockAvailable, which looks for passed stages. That call may also
    // add to the same list, so `saved` must not be used after it.
    saved->stageState = StageState::Passed;
    // Stored before any event fires, so that listeners already find it. ChapterMap::Show takes the
    // number and resets it.
    if (stage.StageType == StageType::Boss) m_PassBoss = stage.StageNumber;
    // Events for newly unlocked stages and chapters therefore fire before the pass event, which
    // comes last, after saving.
    UnlockAvailable();
    Save();
    Fire(event);
}

}
