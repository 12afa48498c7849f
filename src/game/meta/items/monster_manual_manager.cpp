/*
 * Decides whether an album entry is locked, ready or collected, and grants its reward once. That
 * state is not stored: GetManualState derives it from the saved list of collected monsters and
 * from the stage progress in ChapterManager. The red dot, the scroll target and the collection all
 * use it, so they agree. A second saved list remembers which monsters have been shown and has no
 * effect on rewards.
 */
#include "game/meta/items/monster_manual_manager.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "game/battle/queries.h"
#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/activities.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/lobby_entry.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"

#include <algorithm>

namespace game {

MonsterManualManager::MonsterManualManager() : SavedFeature(Constant::DBModule::MonsterManual) {}

void MonsterManualManager::Subscribe()
{
    // The game:: prefix selects the query outside the class; inside the lambda, the plain name is
    // the member function.
    game::IsCheckShowMonster.SetHandler(m_Scope, [this](int monsterId) { return IsCheckShowMonster(monsterId); });
    The<RedTags>().Check(RedDots::NewMonster, [this] { return HasRedTagForManualBtn(); });
    The<LobbyEntries>().Add({.Slot = LobbySlot::Right,
                             .Order = 2,
                             .Form = UIFormId::MonsterManualForm,
                             .RequiredFunction = Function::MonsterManual,
                             .Picture = "main_Icon_tujian",
                             .TextKey = "text_main_btn_Pokédex",
                             .RedDot = RedDots::MonsterManual,
                             .Sound = 40005,
                             .OnClick = [this] {
                                 CheckUnLockMonsterManual();
                                 The<engine::Forms>().Open(UIFormId::MonsterManualForm);
                             }});
}

std::vector<const DRMonsterManual*> MonsterManualManager::GetAllInfo() const
{
    const auto rows = GetDRMonsterManuals();
    return {rows.begin(), rows.end()};
}

bool MonsterManualManager::IsReceived(int monsterId) const
{
    return Contains(m_Saved.monsterInfo.ReceivedMonsterList, monsterId);
}

int MonsterManualManager::GetManualState(int id) const
{
    const DRMonsterManual& row = GetDRMonsterManual(id);
    // Tested before the stage, so a collected monster counts as taken whatever the stage progress
    // says. The list holds monster ids, so collecting one entry also marks another entry for the
    // same monster.
    if (IsReceived(row.UnlockMonsterId)) return RewardState::Taken;
    return The<ChapterManager>().IsStagePassed(row.UnlockStageId) ? RewardState::Ready : RewardState::NotReached;
}

int MonsterManualManager::GetNextInfo() const
{
    const auto all = GetAllInfo();
    // The returned lambda copies `state`, because the parameter no longer exists when the search
    // runs.
    const auto isIn = [&](int state) {
        return [=, this](const auto* row) { return GetManualState(row->Id) == state; };
    };
    // Searches from the end, then turns the reverse iterator into a normal index. With 5 rows and
    // rewards ready at 1 and 3, rend() - ready is 4, so the result is 3.
    const auto ready = std::find_if(all.rbegin(), all.rend(), isIn(RewardState::Ready));
    if (ready != all.rend()) return int(all.rend() - ready) - 1;
    const auto locked = std::find_if(all.begin(), all.end(), isIn(RewardState::NotReached));
    return locked == all.end() ? -1 : int(locked - all.begin());
}

bool MonsterManualManager::HasRedTagForManualBtn() const
{
    const auto all = GetAllInfo();
    return std::any_of(all.begin(), all.end(),
                       [&](const DRMonsterManual* row) { return GetManualState(row->Id) == RewardState::Ready; });
}

void MonsterManualManager::CheckUnLockMonsterManual() { m_Saved.monsterInfo.IsUnlock = true; }

void MonsterManualManager::ReceiveManualReward(int id)
{
    const DRMonsterManual& row = GetDRMonsterManual(id);
    // Stops locked entries as well as collected ones, before anything is granted or saved.
    if (GetManualState(id) != RewardState::Ready)
        return Fire(DBMonsterManualEvent{{DBResponseResultEnum::FAILURE, "奖励已领取了"}});
    // Saves the granted items together with the mark that the reward is taken, so one is not
    // stored without the other.
    const DBService::Transaction transaction;
    auto reward = RewardUtility::Grant(RewardUtility::ParseRewardCells(row, row.Rewards), "图鉴");
    m_Saved.monsterInfo.ReceivedMonsterList.push_back(row.UnlockMonsterId);
    Save();
    ShowGetReward(std::move(reward));
    Fire(DBMonsterManualEvent{{DBResponseResultEnum::SUCCESS, "奖励领取成功！"}});
}

bool MonsterManualManager::IsCheckShowMonster(int monsterId)
{
    auto& shown = m_Saved.monsterInfo.ShowMonsterList;
    // The first call for a monster records it and returns false; later calls return true and save
    // nothing.
    if (Contains(shown, monsterId)) return true;
    shown.push_back(monsterId);
    Save(false);
    return false;
}

}
