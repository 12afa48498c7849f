/*
 * Derives skills and rewards from the breakthroughs a hero has passed, and handles the player's
 * upgrades, resets and collecting. Nothing stores the breakthroughs themselves: CountBreakthroughs
 * works them out from the hero's level and the level table. CheckSkillLevelData and
 * ActivateBreakthroughReward then bring the saved skills and reward states up to that count, and
 * can be called repeatedly without undoing progress. The player's actions check first, then change
 * the save and the items inside one transaction, and report the result by an event.
 */
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "game/core/common_utility.h"
#include "game/core/engine_names.h"
#include "game/core/enums/heroes.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/data/cell_readers.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/lobby/go_to.h"
#include "game/meta/heroes/chip_system_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/role_view.h"

// What a hero's breakthroughs unlock: rewards, and skills, which the player then upgrades with item 6004.
namespace game {

using engine::Text;

namespace {

// Length of the saved list of reward states and upper limit of BreakthroughTime.
constexpr int Rewards = 9;
// These values are stored in the save as integers, so their order must not change. Taken is 0,
// which is why new entries need NotReached given explicitly.
enum State { Taken, Ready, NotReached };

// Counts the hero's breakthroughs; with a skillId, only those that belong to this skill.
int CountBreakthroughs(const DBNewRoleInfo& hero, int skillId = 0)
{
    const auto levels = engine::Rows<DRNewRoleLevel>().Where<&DRNewRoleLevel::RoleId>(hero.roleId);
    return int(std::count_if(levels.begin(), levels.end(), [&](const DRNewRoleLevel* row) {
        // The comparison is strict: a breakthrough row at level 20 counts from hero level 21,
        // while a hero standing at level 20 has not passed it yet.
        return row->LevelWay == LevelWay::Breakthrough && row->RoleLevel < hero.roleLevel &&
               (skillId == 0 || row->SkillGroup == skillId);
    }));
}

// Returns the price for upgrading a skill to this level.
Reward CostOf(const DRNewRoleSkill& level)
{
    // The cells have the order of Reward's fields: kind, item id, count.
    const Ints& cost = level.UpgradeConsumption;
    return {cost.at(0), cost.at(1), cost.at(2)};
}

// Looks at all skills of the hero, locked ones included, and gives 0 if there are no records.
int HighestLevel(const DBNewRoleInfo& hero)
{
    int highest = 0;
    for (const DBNewSkillInfo& skill : hero.roleSkillInfoList) highest = std::max(highest, skill.skillLevel);
    return highest;
}

}

// Unlocks the skills that the hero's breakthroughs grant. Unlocked skills keep their level, because the player paid
// for it.
void NewRoleManager::CheckSkillLevelData(DBNewRoleInfo& hero)
{
    const Ints& skills = GetDRRoleBaseNew(hero.roleId).RoleSkill;
    for (int i = 0; i < int(skills.size()); ++i) {
        auto& saved = hero.roleSkillInfoList;
        auto skill = std::find_if(saved.begin(), saved.end(), [i](const auto& item) { return item.skillIndex == i; });
        // Adds a locked record at level 1 for a skill that the save does not have. The iterator is
        // taken from insert, because inserting can move the other records.
        if (skill == saved.end()) skill = saved.insert(saved.end(), {false, i, 1});
        skill->skillLevel = std::max(skill->skillLevel, 1); // can be above the tables' levels, from a newer version
        // An unlocked skill is not counted again, so later breakthroughs do not raise it.
        const int passed = skill->isUnlock ? 0 : CountBreakthroughs(hero, skills[size_t(i)]);
        if (passed > 0) {
            skill->isUnlock = true;
            // Several breakthroughs can be found at once, for example for a hero created at the
            // highest level: two passed for a locked skill at level 1 unlock it at level 2.
            skill->skillLevel = std::max(skill->skillLevel, passed);
        }
    }
}

bool NewRoleManager::IsRoleSkillUnlock(int roleId, int skillId) const
{
    const DBNewSkillInfo* skill = GetDBRoleSkillInfo(roleId, skillId);
    return skill && skill->isUnlock;
}

// The skill's record must exist, so callers check IsRoleSkillUnlock first. The >= also covers a
// level above the tables from a newer save.
bool NewRoleManager::IsRoleSkillLevelLimit(int roleId, int skillId) const
{
    return GetDBRoleSkillInfo(roleId, skillId)->skillLevel >= GetRoleSkillLevelMax(skillId);
}

// The empty message is the success signal. The unlock test must come first, since the level test
// dereferences the record.
bool NewRoleManager::IsCanRoleSkillLevelUp(int roleId, int skillId, std::string& message) const
{
    message.clear();
    if (!IsRoleSkillUnlock(roleId, skillId))
        message = "角色未解锁";
    else if (IsRoleSkillLevelLimit(roleId, skillId))
        message = "角色技能等级达到上限！";
    return message.empty();
}

bool NewRoleManager::IsCanRoleSkillUp(int roleId, int skillId) const
{
    std::string message;
    if (!IsCanRoleSkillLevelUp(roleId, skillId, message)) return false;
    const int level = GetDBRoleSkillInfo(roleId, skillId)->skillLevel;
    const int relicLevels = GetRoleRelicTalentAddition(roleId, int(RelicTalentTypeEnum::AddSkillLevel));
    // With a limit of 10, a skill at level 7 with 3 levels from relics is already at the top, so
    // it is not recommended.
    if (level + relicLevels >= GetRoleSkillLevelMax(skillId)) return false; // another level would change nothing
    // This row is the one for the level to be reached; it holds that level's price and the number
    // of relics it needs. The limit check above ensures that the current level is below the
    // highest.
    const DRNewRoleSkill& next = *GetDRRoleSkillNew(skillId, level + 1);
    return GetRoleRelicNum(roleId) >= next.Upgradetounlock && !The<ItemManager>().FindMissing({CostOf(next)});
}

// Checks the level limit, then the relics, then the price, and changes nothing until all have
// passed. The skill's own level decides here; levels added by relics are not counted.
bool NewRoleManager::RoleSkillLevelUp(int roleId, int skillId)
{
    std::string message;
    const auto refuse = [&] {
        Fire(DBRoleSkillLevelUpEvent{{DBResponseResultEnum::FAILURE, message}, roleId, skillId});
        return false;
    };
    if (!IsCanRoleSkillLevelUp(roleId, skillId, message)) return refuse();
    DBNewRoleInfo& hero = *GetDBRoleInfo(roleId);
    DBNewSkillInfo& skill = *GetDBRoleSkillInfo(roleId, skillId);
    const DRNewRoleSkill& next = *GetDRRoleSkillNew(skillId, skill.skillLevel + 1);
    if (GetRoleRelicNum(roleId) < next.Upgradetounlock) return false; // too few worn relics, as the page shows
    const Reward cost = CostOf(next);
    // Besides firing the failure event, a missing item is named on screen and passed to
    // RequireItems together with the form it was needed in.
    if (The<ItemManager>().FindMissing({cost})) {
        message = "升级材料不足";
        CommonUtility::FlyUIText(Text("text_Skillupgrade_Notenoughprops", VOItemInfo(cost.Id, 0).Name));
        RequireItems(ItemIdEnum(cost.Id), cost.Count, {UIFormId::RoleEquipCultivateForm});
        return refuse();
    }
    // Covers both the raised level and the payment, so the two changes belong together.
    const DBService::Transaction purchase;
    ++skill.skillLevel;
    Save();
    The<ItemManager>().Pay({cost}, Format("角色{0}技能{1}升级消耗", roleId, skillId));
    Fire(CultivateReport{CultivateReport::Skill,
                         CultivateReport::Level,
                         {{ItemReward, cost.Id, 1}},
                         roleId,
                         skillId,
                         skill.skillLevel});
    Fire(DBRoleSkillLevelUpEvent{
        {DBResponseResultEnum::SUCCESS, "角色技能升级成功！"}, roleId, skillId, HighestLevel(hero)});
    return true;
}

// A row's price is what it costs to reach its level, so level 1 is left out. If levels 2, 3 and 4
// cost 2, 3 and 5, a skill at level 4 gives back 10. The skill must have a record.
int NewRoleManager::GetSkillRefund(int roleId, int skillId) const
{
    int paid = 0;
    for (const DRNewRoleSkill* row : GetDRRoleSkills(skillId)) {
        if (row->SkillLevel > 1 && row->SkillLevel <= GetDBRoleSkillInfo(roleId, skillId)->skillLevel)
            paid += CostOf(*row).Count;
    }
    return paid;
}

void NewRoleManager::RoleSkillReSet(int roleId, int skillId)
{
    const int price = GameConfig().SkillReSetCost;
    if (!RequireItems(ItemIdEnum::Diamond, price, {UIFormId::RoleEquipCultivateForm})) return;
    const DBService::Transaction purchase;
    // Must be computed before the level is set to 1, otherwise the refund would be 0.
    const int refund = GetSkillRefund(roleId, skillId);
    The<ItemManager>().AddItem(ItemIdEnum::ROLE_SKILL_ENHABCEMENT, refund,
                               Format("角色{0}技能{1}重置的获得{2}", roleId, skillId, refund));
    GetDBRoleSkillInfo(roleId, skillId)->skillLevel = 1;
    Save();
    The<ItemManager>().RemoveItem(ItemIdEnum::Diamond, price, Format("角色{0}技能{1}重置的消耗", roleId, skillId));
    // The reset event carries the same data as a level-up event. The highest level is read after
    // the reset, so it reflects the lowered skill.
    const DBRoleSkillLevelUpEvent reset{
        {DBResponseResultEnum::SUCCESS, "角色技能重置成功！"}, roleId, skillId, HighestLevel(*GetDBRoleInfo(roleId))};
    Fire(DBRoleSkillLevelReSetEvent{reset});
    The<ChipSystemManager>().UninstallAllChip(roleId, skillId);
}

// ---- Rewards

void NewRoleManager::ActivateBreakthroughReward(const DBNewRoleInfo& hero)
{
    DBBreakthroughRewardInfo& info = m_Saved.BreakthroughRewardInfoDic[hero.roleId];
    info.RoleId = hero.roleId;
    auto& states = info.BreakthroughRewardReceivedState;
    // Adds entries at the end if the list is too short and leaves existing ones alone: a list of 7
    // gets two more that are NotReached. A longer list is cut to 9.
    states.resize(Rewards, NotReached);
    info.BreakthroughTime = std::clamp(info.BreakthroughTime, 0, Rewards);
    // BreakthroughTime counts the rewards activated so far, so only new ones become Ready. From 2
    // with 4 passed, entries 2 and 3 are set and the count becomes 4. A second call does nothing,
    // so taken rewards are not offered again.
    for (const int passed = std::min(CountBreakthroughs(hero), Rewards); info.BreakthroughTime < passed;)
        states[size_t(info.BreakthroughTime++)] = Ready;
}

VOBreakthroughRewardInfo NewRoleManager::GetRoleBreakthroughRewardInfo(int roleId)
{
    return VOBreakthroughRewardInfo(m_Saved.BreakthroughRewardInfoDic.Get(roleId));
}

bool NewRoleManager::HasBreakthroughReward(int roleId) const
{
    const auto* info = m_Saved.BreakthroughRewardInfoDic.Find(roleId);
    // A hero without a reward record is treated as having an empty list, so the answer is false.
    const std::vector<int> none, &states = info ? info->BreakthroughRewardReceivedState : none;
    return Contains(states, Ready);
}

void NewRoleManager::ReceiveBreakthroughReward(int roleId, int index)
{
    auto* info = m_Saved.BreakthroughRewardInfoDic.Find(roleId);
    // The index is compared with BreakthroughTime before it is used on the list; the state must
    // then be Ready, so a second request for the same reward fails.
    if (!info || index < 0 || index >= info->BreakthroughTime ||
        info->BreakthroughRewardReceivedState[size_t(index)] != Ready)
        return Fire(DBReceiveBreakthroughRewardEvent{{DBResponseResultEnum::FAILURE}, roleId, index});
    auto& states = info->BreakthroughRewardReceivedState;
    std::vector<VOUIItemInfo> waiting;
    // Gives one skill point for each ready reward, not just for `index`: with three ready, three
    // entries are granted.
    for (const int state : states) {
        if (state == Ready)
            waiting.push_back(RewardUtility::VOItemInfoToVOUIItemInfo({ItemIdEnum::ROLE_SKILL_POINT, 1}));
    }
    const DBService::Transaction transaction;
    auto granted = RewardUtility::Grant(std::move(waiting), Format("领取角色{0}突破奖励", roleId));
    // Comes after the loop above, which still needs the Ready states, and before Save, so that the
    // rewards are stored as taken.
    std::replace(states.begin(), states.end(), int(Ready), int(Taken));
    Save();
    // Must stand before the event, which moves the granted list away.
    ShowGetReward(granted);
    Fire(DBReceiveBreakthroughRewardEvent{
        {DBResponseResultEnum::SUCCESS, "领取突破奖励成功！"}, roleId, index, std::move(granted)});
}

}
