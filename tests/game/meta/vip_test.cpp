/*
 * Compares the VIP privileges of grade 6 with their descriptions. A table joins a privilege type
 * to a word that its description must contain and to a function that measures its effect in the
 * running game. The test runs these functions once before the grade rises and once after it. It
 * then compares the difference with the number in the text. The setup has to come before the first
 * measurement, or its effects would be counted as those of the grade.
 */
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "game/battle/finish/finish_rewards.h"
#include "game/battle/queries.h"
#include "game/core/queries.h"
#include "game/data/rows/activities.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/activities/activity_events.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/off_line_reward_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/permanent_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {

constexpr int Bills = 1001;

// Returns how much money the VIP grade adds to the money in the list, in percent.
float Share(const std::vector<VOUIItemInfo>& items)
{
    // Plain money and VIP money are summed apart. For example, 1000 plain bills and 150 marked as
    // VIP give 150 / 1000 * 100 = 15. Without plain money the result is 0, which avoids a division
    // by zero.
    float plain = 0, more = 0;
    for (const VOUIItemInfo& item : items) {
        if (item.ID == Bills && item.PropSituation != 3) (item.IsVip ? more : plain) += float(item.Number);
    }
    return plain > 0 ? more / plain * 100 : 0;
}

float OfBattle(BattleModeEnum mode, int stageId)
{
    // The reward is replaced in a local variable by exactly 1000 bills, so the share does not
    // depend on what the stage's own row grants.
    VOStageInfo stage = The<ChapterManager>().GetVOStageInfo(stageId);
    stage.RewardCommon = {RewardUtility::VOItemInfoToVOUIItemInfo({Bills, 1000})};
    return Share(GrantRewards(mode, stage, {}, "test").Items);
}

// Returns by how many percent the VIP privilege `type` increases the money that a task grants.
float OfReward(VipPrevilegeEnum type)
{
    // The first task row is enough, because the reward is given here as 1000 bills and the
    // privilege type is passed separately.
    return Share(RewardUtility::ReceiveReward(*engine::Rows<DRTaskLib>().All()[0], {{1, Bills, 1000}}, "test", type)
                     .OriginUIItemInfos);
}

float OfQuickPatrol(TestGame& game)
{
    // Stays -1 if no event arrives, which differs from the 0 of a reward without VIP money.
    float share = -1;
    engine::Scope events;
    // The callback writes to the local `share`, so the subscription must not outlive this
    // function. The scope is declared after `share` and is therefore destroyed before it.
    events.On<DBOffLineRewardHangupEvent>([&](const auto& event) { share = Share(event.Reward.OriginUIItemInfos); });
    The<OffLineRewardManager>().FastHangup();
    game.Run(0.1f);
    return share;
}

// One row of the table. Measure runs before and after the grade rises, so it must return a state
// that can be compared, such as a percentage, a count, hours or 0 and 1, and not a change since
// its last call.
struct Privilege {
    using enum VipPrevilegeEnum;
    VipPrevilegeEnum Type;
    const char* Names; // text key or word that the privilege's description must contain
    std::function<float()> Measure;
};

// Returns the last number of the text, ignoring colour tags.
float NumberIn(std::string text)
{
    // The colour code contains digits too. Without this step a coloured text that has no number
    // would give 488 instead of 1.
    text = engine::Replace(engine::Replace(text, "[color=#95e488]", ""), "[/color]", "");
    const size_t end = text.find_last_of("0123456789");
    if (end == text.npos) return 1; // no number: the privilege is on or off
    size_t begin = end;
    while (begin > 0 && (std::isdigit(text[begin - 1]) || text[begin - 1] == '.')) --begin;
    // The scan goes backwards from the last digit over digits and points: "+12.5%" ends at the 5
    // and gives 12.5, and "from 2 to 10" gives 10.
    return engine::ToFloat(text.substr(begin, end + 1 - begin));
}

}

// Each privilege must have the effect that its description promises, with the same number and for the same thing.
TEST(VipPrivileges, EffectsMatchTheirDescriptions)
{
    TestGame game;
    // Progress and items are prepared before the first measurement, so that they do not count as
    // an effect of the grade. The loop passes ten stages: 1011, 1021 and so on up to 1101.
    for (int stage = 1011; stage <= 1101; stage += 10) The<ChapterManager>().StagePass(stage);
    The<ItemManager>().AddItem(1002, 5000, "test");
    game.Run(0.2f);
    // The helpers return functions that run after the helper has returned, so the inner functions
    // hold their arguments by value.
    const auto sweeps = [](int mission) {
        return [mission] { return float(The<DailyMissionManager>().GetDailyMissionInfo(mission).MaxSweepTimes); };
    };
    const auto battle = [](BattleModeEnum mode, int stage) { return [=] { return OfBattle(mode, stage); }; };
    const auto task = [](VipPrevilegeEnum type) { return [type] { return OfReward(type); }; };
    auto& mall = The<MallManager>();
    auto& patrols = The<OffLineRewardManager>();
    using enum VipPrevilegeEnum;
    // The mode CHAPTER is used twice: stage 1011 measures the normal reward and stage 1012 the
    // difficult one, so there the stage id makes the difference.
    const Privilege all[] = {
        {expMissionReward, "text_Dailycopy_title_10001", battle(BattleModeEnum::MINIGUN, 1011)},
        {monenyMissionReward, "text_Dailycopy_title_10003", battle(BattleModeEnum::RUNAWAY, 1011)},
        {breakThroughReward, "text_Dailycopy_title_10002", battle(BattleModeEnum::SPIDER, 1011)},
        {TrialRoadReward, "Tower", battle(BattleModeEnum::ROADOFTRIAL, 1011)},
        {normalMissionReward, "of stages", battle(BattleModeEnum::CHAPTER, 1011)},
        {difficultMissionReward, "hard stages", battle(BattleModeEnum::CHAPTER, 1012)},
        {expMissionCount, "text_Dailycopy_title_10001", sweeps(10001)},
        {moneyMissionCount, "text_Dailycopy_title_10003", sweeps(10003)},
        {breakthroughMissionCount, "text_Dailycopy_title_10002", sweeps(10002)},
        {TrialLandCount, "climb", [] { return float(The<TrialLandManager>().GetSweepChalleng()); }},
        {hangupCount, "Quick patrols", [&] { return float(patrols.GetHangupMaxNum()); }},
        {diamondBagCount, "text_name_item_1002",
         [&] { return float(mall.VideoGift.GetAllVOVideoInfo()[0].Surplus); }},
        {boxCount, "text_shop_1_box0", [&] { return float(mall.Chests.GetVOInfo()[0].Surplus); }},
        {dailyMissionReward, "Daily tasks", task(dailyMissionReward)},
        {weeklyMissionReward, "Weekly tasks", task(weeklyMissionReward)},
        {AchievementReward, "Feats", task(AchievementReward)},
        {SignReward, "Daily gifts",
         [] {
             // The remainder removes a base of 1000 if the last entry includes it: 1150 and 150
             // both give 150, and so 15 percent. This holds for a bonus below 100 percent; an
             // entry of just 1000 gives 0.
             return float(
                        The<VipManager>().VipBonus_RewardNew(DBRewardInfo({1, Bills, 1000}), SignReward).back().num %
                        1000) /
                    10;
         }},
        {receiveReward, "patrols",
         [&] {
             // The clock moves on by 10 hours for each measurement, so that the patrol has time to
             // earn something. The amount may differ between the two calls, because only the share
             // is compared.
             The<engine::Calendar>().Set(The<engine::Calendar>().Now() + TimeSpan::Hours(10));
             return Share(patrols.GetViewData().Reward);
         }},
        {hangupReward, "Quick patrols", [&] { return OfQuickPatrol(game); }},
        {hangupTime, "hours", [&] { return float(patrols.GetMaxOffLineTime().TotalHours()); }},
        {speedup, "speed", [] { return VipBonus_SpeedUp(); }},
        {normalNoAds, "normal", [] { return float(IsAdFree(1)); }},
        {difficultNoAds, "hard", [] { return float(IsAdFree(2)); }},
    };
    // Keeps the order of the table, because the loop below finds the old value by the position of
    // the row.
    std::vector<float> before;
    for (const Privilege& one : all) before.push_back(one.Measure());
    The<VipManager>().CollectExp(20000);
    game.Run(0.2f);
    // The rest is pointless with another grade, so the test stops here if the experience leads
    // elsewhere.
    ASSERT_EQ(The<VipManager>().GetPlayerCurrentVipGrade(), 6);

    const DRVip& grade = *GetDrVipById(The<VipManager>().GetPlayerCurrentVipId());
    std::set<VipPrevilegeEnum> seen;
    for (const int id : grade.VIPprivilege) {
        const VipPrevilegeEnum type = TryGetVipPrevilegeById(id)->PrivilegeType;
        const auto known =
            std::find_if(std::begin(all), std::end(all), [&](const auto& item) { return item.Type == type; });
        // Must stop the test, because `known` is dereferenced next.
        ASSERT_NE(known, std::end(all)) << id;
        const std::string words = PrivilegeText(id), name = engine::Text(known->Names);
        // The speed is compared as a whole and not as an increase, so nothing is subtracted from
        // it.
        const float was = type == speedup ? 0 : before[size_t(known - all)];
        // In a reward of 1000, one bill is 0.1 percent. The tolerance of 0.11 therefore allows a
        // share to be rounded by one bill.
        EXPECT_NEAR(known->Measure() - was, NumberIn(words), 0.11f) << words;
        // Changing D to d on both sides lets "Daily tasks" match "daily tasks" in the middle of a
        // sentence.
        EXPECT_NE(engine::Replace(words, "D", "d").find(engine::Replace(name, "D", "d")), words.npos)
            << words << " does not name " << name;
        seen.insert(type);
    }
    // Each type in `seen` was found in the table, so equal sizes mean that no row of the table was
    // left unchecked.
    EXPECT_EQ(seen.size(), std::size(all)); // the highest grade has all privileges
}
