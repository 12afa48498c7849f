/*
 * Keeps the player's level and experience, and the state of each level reward. AddPlayerExp raises
 * the level, records a reward entry for each level gained, grants heroes at once and leaves items
 * for ReceivePlayerLevelReward. It saves before it fires events, then queues the level-up for
 * display. Recruiting and task levels are derived from the tables after loading and after each
 * level-up. Saved reward states are read through StateOf, which adapts them to the current tables,
 * so the red dot, the list and the collection agree.
 */
#include "game/meta/items/player_manager.h"

#include "engine/app/tables.h"
#include "engine/base/calendar.h"
#include "engine/base/random.h"
#include "game/core/date_time.h"
#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/core/enums/states.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/role_view.h"

namespace game {

PlayerManager::PlayerManager() : SavedFeature(Constant::DBModule::Player) {}

void PlayerManager::CreateData()
{
    DBPlayer& player = m_Saved.PlayerInfo;
    player.playerId = The<engine::Random>().Int(1000000, 2000000);
    player.playerNickName = Format("玩家{0}", player.playerId);
    player.playerLevel = player.taskLevel = 1;
    m_Saved.RegisterTime = The<engine::Calendar>().Now();
}

// The player only has to collect rewards that are items. If changed tables now grant a hero or feature at this level,
// or do not have it, the reward counts as collected. The saved state remains for tables that grant items there again.
static int StateOf(const DBPlayerLevelRewardInfo& reward)
{
    // Only a ready reward depends on the current tables; other states are returned as saved.
    if (reward.state != RewardState::Ready) return reward.state;
    const DRPlayerLevel* row = engine::Rows<DRPlayerLevel>().Find<&DRPlayerLevel::PlayerGrade>(reward.playerLevel);
    // The first reward decides for the whole level. A missing row gives false here and so ends up
    // as taken.
    const bool isItem = row && ReadLevelRewards(*row, row->PlayerReward).at(0).Kind == LevelItem;
    return isItem ? RewardState::Ready : RewardState::Taken;
}

void PlayerManager::OnLoaded()
{
    CorrectSavedTime(m_Saved.RegisterTime);
    DBPlayer& player = m_Saved.PlayerInfo;
    // Lifts a saved level of 0 to 1, because GetPlayerLevel uses 0 to mean that no save is loaded.
    player.playerLevel = std::max(player.playerLevel, 1);
    // Takes the requirement from the table again, so a changed table replaces the saved value.
    player.nextLevelNeedExp = GetDRPlayerLevelByLevel(GetPlayerLevel()).PlayerEXP;
    UpdateRecruitLevel();
    UpdateTaskLevel(); // the tables may have new rows since the last level-up
}

void PlayerManager::Subscribe()
{
    GetRegisterTime.SetHandler(m_Scope, [this] { return m_Saved.RegisterTime; });
    PlayerLevel.SetHandler(m_Scope, [this] { return GetPlayerLevel(); });
    PlayerLevelProgress.SetHandler(m_Scope, [this] {
        const DBPlayer& player = m_Saved.PlayerInfo;
        // The limit of 1 prevents a division by zero if the level needs no experience.
        return float(player.playerExp) / float(std::max(player.nextLevelNeedExp, 1));
    });
    The<RedTags>().Check(RedDots::LevelRewardReady, [this] { return CheckHasReward(); });
}

VOPlayer PlayerManager::GetPlayerInfo() const
{
    const DBPlayer& player = m_Saved.PlayerInfo;
    return {player.playerId,  player.playerNickName,   player.playerIcon,
            player.playerExp, player.nextLevelNeedExp, GetPlayerLevel(),
            player.taskLevel, player.vipLevel,         player.recruitLevelDict};
}

int PlayerManager::GetPlayerLevel() const
{
    const int saved = m_Saved.PlayerInfo.playerLevel; // higher than in the tables if a newer version has saved it
    // Limits what callers see without changing the save: a saved 60 with tables up to 50 gives 50.
    return saved == 0 ? 0 : std::min(saved, GetPlayerLevelMax());
}

bool PlayerManager::IsMaxPlayerLevel() const { return GetPlayerLevel() >= GetPlayerLevelMax(); }

void PlayerManager::UpdatePlayerLevel(int addExp)
{
    DBPlayer& player = m_Saved.PlayerInfo;
    for (;;) {
        // Goes up one level per round. At 80 of 100 with 150 added, the gap is 20: the next level
        // starts at 0 with 130 left, which stays there if that level needs more than 130. If the
        // table now needs less than the player already has, the gap is negative and the surplus
        // carries over: 120 of 100 with 5 added leaves 25.
        const int gap = player.nextLevelNeedExp - player.playerExp;
        if (addExp < gap) {
            player.playerExp += addExp;
            return;
        }
        // Comes after the test above, so at the highest level the bar still grows, but does not
        // fill.
        if (IsMaxPlayerLevel()) return;
        ++player.playerLevel;
        player.playerExp = 0;
        player.nextLevelNeedExp = GetDRPlayerLevelByLevel(GetPlayerLevel()).PlayerEXP;
        addExp -= gap;
    }
}

void PlayerManager::AddPlayerExp(int addExp)
{
    // Rejects zero and negative amounts before any change, so experience cannot be taken away
    // here.
    if (addExp < 1) return Fire(DBPlayerExpUpdateEvent{{DBResponseResultEnum::FAILURE, "增加的经验必须大于0！"}});
    const int before = GetPlayerLevel();
    UpdatePlayerLevel(addExp);
    const int now = GetPlayerLevel();
    if (now > before) {
        VOPlayerUpgradeTipData tip{before, now};
        std::vector<VOUIItemInfo> heroes;
        // Covers every level that was gained: going from 3 to 5 handles 4 and 5, so no reward is
        // skipped.
        for (int level = before + 1; level <= now; ++level) {
            const DRPlayerLevel& row = GetDRPlayerLevelByLevel(level);
            const Reward first = ReadLevelRewards(row, row.PlayerReward).at(0);
            // Items wait as ready until the player collects them. Heroes and features are marked
            // as taken at once, because this method handles them itself.
            m_Saved.PlayerLevelRewardInfoList.push_back(
                {level, first.Kind == LevelItem ? RewardState::Ready : RewardState::Taken});
            // Items do not go into the level-up popup; the player finds them in the list of
            // levels.
            if (first.Kind == LevelItem) continue;
            tip.Rewards.push_back({row.Id, first.Id, first.Kind});
            if (first.Kind == LevelHero)
                heroes.push_back(RewardUtility::VORoleInfoToVOUIItemInfo(VONewRoleInfo(first.Id)));
        }
        // Both updates come before Save, so the new recruiting and task levels are stored with the
        // new player level.
        UpdateRecruitLevel();
        UpdateTaskLevel();
        // Grants the heroes at once, not when the player closes the popup.
        if (!heroes.empty()) tip.Granted = RewardUtility::Grant(std::move(heroes), "成长之路获得");
        Save();
        // Copies tip.Rewards into the event; `tip` itself is moved into the queue only afterwards.
        Fire(DBPlayerLevelUpEvent{{DBResponseResultEnum::SUCCESS, "玩家升级成功！"}, before, now, tip.Rewards});
        VoPlayerUpgradeTipData.push_back(std::move(tip));
    } else {
        Save();
    }
    Fire(DBPlayerExpUpdateEvent{{DBResponseResultEnum::SUCCESS, "玩家经验增加!"}});
}

void PlayerManager::UpdateRecruitLevel()
{
    DBPlayer& player = m_Saved.PlayerInfo;
    for (const DRRecruitCard* card : GetAllDRRecruitCard()) { // a card group gets the level of its last unlocked row
        if (card->RecruitUnlock <= GetPlayerLevel())
            player.recruitLevelDict.Set(card->RecruitGroup, card->RecruitLevel);
    }
}

void PlayerManager::UpdateTaskLevel()
{
    DBPlayer& player = m_Saved.PlayerInfo;
    for (const DRTaskDaily* row : GetDRTaskDailyAll()) {
        // The last matching row wins, so the result depends on the table order. With rows that
        // unlock at 1, 5 and 10, a player at level 7 gets the task level of the second row.
        if (row->UnlockPlayerLevel <= GetPlayerLevel()) player.taskLevel = row->DailyTaskLevel;
    }
}

// Returns null if the level has no entry yet. The pointer leads into the saved vector, so it
// becomes invalid when an entry is added that makes the vector grow.
const DBPlayerLevelRewardInfo* PlayerManager::GetDBPlayerLvRewardInfo(int playerLevel) const
{
    for (const auto& reward : m_Saved.PlayerLevelRewardInfoList) {
        if (reward.playerLevel == playerLevel) return &reward;
    }
    return nullptr;
}

void PlayerManager::ReceivePlayerLevelReward(int playerLevel)
{
    const DBPlayerLevelRewardInfo* reward = GetDBPlayerLvRewardInfo(playerLevel);
    // A level without an entry has not been reached. StateOf also turns a ready entry into a taken
    // one if the level no longer grants items, so the grant below runs only for items.
    const int state = reward ? StateOf(*reward) : RewardState::NotReached;
    if (state == RewardState::NotReached)
        return Fire(DBPlayerLevelRewardReceiveEvent{{DBResponseResultEnum::FAILURE, "条件未达到，奖励不可领取！"},
                                                    playerLevel});
    if (state == RewardState::Taken)
        return Fire(DBPlayerLevelRewardReceiveEvent{{DBResponseResultEnum::FAILURE, "该奖励已领取！"}, playerLevel});
    const DRPlayerLevel& row = GetDRPlayerLevelByLevel(playerLevel);
    const auto rewards = RewardUtility::ParseRewardInfo(row, row.PlayerReward);
    // Saves the items and the taken mark together, so a reward is not stored as granted while it
    // can still be collected.
    const DBService::Transaction transaction;
    auto granted = RewardUtility::Grant(RewardUtility::VORewardInfoListToVOUIItemInfoList(rewards), "成长之路奖励");
    // Looks up the entry again, because Grant may have moved it.
    const_cast<DBPlayerLevelRewardInfo*>(GetDBPlayerLvRewardInfo(playerLevel))->state = RewardState::Taken;
    Save();
    ShowGetReward(granted);
    // Moves `granted` into the event, so the popup above has to receive it first.
    Fire(DBPlayerLevelRewardReceiveEvent{
        {DBResponseResultEnum::SUCCESS, "奖励领取成功！"}, playerLevel, std::move(granted)});
}

bool PlayerManager::CheckHasReward() const
{
    const auto& list = m_Saved.PlayerLevelRewardInfoList;
    // Asks StateOf instead of the saved state, so a level that no longer grants items does not
    // light the red dot.
    return std::any_of(list.begin(), list.end(),
                       [](const auto& reward) { return StateOf(reward) == RewardState::Ready; });
}

std::vector<VOPlayerLevelRewardInfo> PlayerManager::GetPlayerLevelRewardInfoList() const
{
    std::vector<VOPlayerLevelRewardInfo> levels;
    for (const DRPlayerLevel* one : GetDRPlayerLevelAll()) {
        const DRPlayerLevel& row = *one;
        if (row.PlayerGrade == 1) continue;
        const auto rewards = ReadLevelRewards(row, row.PlayerReward);
        // More than two rewards count as a table error; the cell in the level list has only two
        // item slots.
        if (rewards.size() > 2) engine::Fail("玩家等级表.xlsx中playerLevel={0}奖励列数据不正确！", row.PlayerGrade);
        VOPlayerLevelRewardInfo& node = levels.emplace_back();
        node.Id = row.Id;
        node.PlayerLevel = row.PlayerGrade;
        node.LevelUpExp = row.PlayerEXP;
        node.StageLevelCondition = row.StageLevelCondition;
        // Without a saved entry, State keeps its default 0, which means not reached.
        if (const auto* saved = GetDBPlayerLvRewardInfo(row.PlayerGrade)) node.State = StateOf(*saved);
        for (const Reward& reward : rewards) {
            // One value serves the whole level: with two rewards, the kind of the second one
            // remains.
            node.RewardType = reward.Kind;
            if (reward.Kind == LevelItem)
                node.ItemInfo.push_back(RewardUtility::VOItemInfoToVOUIItemInfo({reward.Id, reward.Count}));
            else if (reward.Kind == LevelHero)
                node.RoleInfo = std::make_shared<VONewRoleInfo>(reward.Id);
            else
                node.FunctionId = reward.Id;
        }
    }
    return levels;
}

void PlayerManager::SetAPIUserId(const std::string& id)
{
    m_Saved.APIUserId = id;
    // Replaces the registration time even if the id is the same as before.
    m_Saved.RegisterTime = The<engine::Calendar>().Now();
    Save();
}

}
