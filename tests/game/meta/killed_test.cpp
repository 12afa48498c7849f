/*
 * Checks that a process killed at any point of saving leaves a consistent save. Both tests follow
 * the same path: they copy the saves to a start folder, take the write folder away from the parent
 * process, and then fork one child per file to be written. Each child works in a fresh copy of the
 * start folder and is killed at a later file than the one before, until a child finishes unharmed.
 * The parent then reads what the child left on disk. For purchases it loads this into its own
 * managers and compares it with the states of an undisturbed run; for a victory it reads the saved
 * records directly.
 */
#include "engine/base/random.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/off_line_reward_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/recruit/recruit_manager.h"
#include "game/meta/relics/relic_manager.h"
#include "game/save/records/progress_records.h"
#include "tests/killed_at_rename.h"
#include "tests/test_game.h"

#include <filesystem>

using namespace game;
using engine::The;

namespace {

constexpr int Daric = 1001, Experience = 2001, Ticket = 1003, Key = 6001, Diamond = 1002, Radio = 21651,
              Spiders = 10002, FirstSpiders = 100001, HelpOffer = 201;

int OwnedCount(int item) { return The<ItemManager>().GetItemNum(item); }
// Returns the number of all items except those with the id `price`, plus 1000 for each owned hero.
int CountWithout(int price)
{
    // A draw can bring a hero instead of an item, so heroes must raise the count too.
    int all = 1000 * The<NewRoleManager>().GetUnlockRoleInfoCount();
    for (const VOItemInfo& item : The<ItemManager>().GetAllItemInfo()) all += item.Id == price ? 0 : item.Num;
    return all;
}
int CountOpenSlots()
{
    const auto& all = *The<RelicManager>().GetRoleRelicGridInfo(Daric);
    return int(std::count_if(all.begin(), all.end(),
                             [](const auto& slot) { return slot.Status != DBRelicGridInfo::Locked; }));
}
void UnlockSlot()
{
    // Opens the first locked slot and returns at once, so the loop does not go on over a list that
    // the purchase has just changed. If no slot is locked, nothing happens.
    for (const DBRelicGridInfo& slot : *The<RelicManager>().GetRoleRelicGridInfo(Daric)) {
        if (slot.Status == DBRelicGridInfo::Locked) return The<RelicManager>().UnlockGridByDiamond(Daric, slot.Id);
    }
}

int LeftSweeps()
{
    const DBDailyMissionInfo& mission = *The<DailyMissionManager>().GetDBDailyMissionInfo(Spiders);
    return mission.sweepTimes + mission.adsSweepTimes;
}

// Describes one kind of purchase by plain function pointers, so the lambdas in the table below
// must not capture anything. Got must rise and Left must fall over the three purchases, or the
// test stops.
struct Purchase {
    const char* Name;
    void (*Buy)();
    int (*Left)(); // returns how many of the items that Buy costs are left
    int (*Got)();  // amount of the goods received
};
constexpr Purchase Purchases[] = {
    {"a level", [] { The<NewRoleManager>().RoleLevelUpOnce(Daric); }, [] { return OwnedCount(Experience); },
     [] { return The<NewRoleManager>().GetDBRoleInfo(Daric)->roleLevel; }},
    {"a draw", [] { The<RecruitManager>().Recruit(1, 1, false); }, [] { return OwnedCount(Ticket); },
     [] { return CountWithout(Ticket); }},
    {"a relic box", [] { The<RelicManager>().OpenRelicBox(Key, 1); }, [] { return OwnedCount(Key); },
     [] { return int(The<RelicManager>().GetRoleAllRelicInfo(Daric).size()); }},
    {"a merged relic", [] { The<RelicManager>().RelicLevelUp(Radio); },
     [] { return The<RelicManager>().GetHaveRelicNumber(Radio); },
     [] { return The<RelicManager>().GetHaveRelicNumber(Radio + 1); }},
    {"a relic slot", UnlockSlot, [] { return OwnedCount(Diamond); }, CountOpenSlots},
    {"a patrol", [] { The<OffLineRewardManager>().FastHangup(); }, [] { return OwnedCount(Diamond); },
     [] { return CountWithout(Diamond); }},
    {"a sweep", [] { The<DailyMissionManager>().SwipeDailyMissionStage(FirstSpiders); }, LeftSweeps,
     [] { return CountWithout(0); }},
    {"a tower pack", [] { The<TrialLandManager>().BuyHelpReward(HelpOffer); }, [] { return OwnedCount(Diamond); },
     [] { return CountWithout(Diamond); }},
};

}

// Each forked process makes the same purchase three times and is killed: the n-th process before the n-th file that
// it writes. Afterwards, the save must contain a purchase together with its price, or neither.
TEST(Killed, PurchasesAreSavedWithTheirPrices)
{
    TestGame game;
    // The modules whose state is compared and restored. A module that a purchase changes must be
    // listed here, or its state would carry over into the next run.
    const std::vector<SavedBase*> saved{
        &The<ItemManager>(),          &The<NewRoleManager>(),      &The<RelicManager>(),     &The<RecruitManager>(),
        &The<OffLineRewardManager>(), &The<DailyMissionManager>(), &The<TrialLandManager>(), &The<PlayerManager>()};
    // Replaces the state of all listed modules in memory with the given texts.
    const auto take = [&saved](const ArchivedTexts& texts) {
        for (SavedBase* feature : saved) feature->LoadText(texts.Get(feature->Module()));
    };
    for (const int item : {1001, Experience, Ticket, Key, Diamond}) The<ItemManager>().AddItem(item, 3000, "test");
    The<RelicManager>().AddRelic({{Radio, 9}});
    The<DailyMissionManager>().StagePass(Spiders, FirstSpiders);
    for (int layer = 0; layer < 2; ++layer) The<TrialLandManager>().UpdateDbData(1, 0);
    // Sends each module through its own saved text once, so that the first run starts from a
    // loaded state, just like the later ones that begin with take(before).
    for (SavedBase* feature : saved) feature->LoadText(feature->ModuleText());
    const ArchivedTexts before = CollectArchivedTexts(saved);
    const engine::TemporaryFolder start;
    // The copy must be made before the folder is taken away in the next line.
    game.CopySavesTo(start.Path);
    The<DBService>().SetFolder(""); // only the forked processes write

    for (const Purchase& purchase : Purchases) {
        SCOPED_TRACE(purchase.Name);
        constexpr int times = 3;
        // The same seed is set before each child, so random goods come out the same as in this
        // undisturbed run and the states can be compared exactly.
        The<engine::Random>().Seed(5);
        // Holds the state before the first purchase and after each one: four pairs for three
        // purchases.
        std::vector<std::pair<int, int>> steps{{purchase.Got(), purchase.Left()}};
        for (int i = 0; i < times; ++i) {
            purchase.Buy();
            steps.emplace_back(purchase.Got(), purchase.Left());
        }
        // If nothing was bought or paid, all steps would be equal and the comparison below would
        // prove nothing.
        ASSERT_GT(steps.back().first, steps.front().first);
        ASSERT_LT(steps.back().second, steps.front().second);

        int cutOff = 0; // number of killed processes that had saved some purchases, but not all
        bool isKilled = true;
        // Ends with the first child that survives. If the purchases write five files, children 1
        // to 5 are killed and the sixth completes them all.
        for (int file = 1; isKilled; ++file) {
            take(before);
            The<engine::Random>().Seed(5);
            const engine::TemporaryFolder killed;
            std::filesystem::copy(start.Path, killed.Path, std::filesystem::copy_options::recursive);
            // The body runs in the forked child. Its folder and its purchases do not reach the
            // parent, whose memory is separate.
            isKilled = KilledAtRename(file, [&] {
                The<DBService>().SetFolder(killed.Path);
                for (int i = 0; i < times; ++i) purchase.Buy();
            });
            // A second service reads the child's folder, so the shared one stays without a folder
            // and the parent writes nothing.
            DBService files;
            files.SetFolder(killed.Path);
            ArchivedTexts texts;
            for (const SavedBase* feature : saved) texts.Set(feature->Module(), files.Load(feature->Module()));
            take(texts);
            const std::pair now{purchase.Got(), purchase.Left()};
            // Goods and price must match as a pair. The goods of step 1 with the money of step 0
            // would be a purchase without payment, and such a pair is not in the list.
            EXPECT_TRUE(engine::Contains(steps, now)) << "before file " << file;
            cutOff += now != steps.front() && now != steps.back();
        }
        // At least one child must have died between the first and the last state; otherwise the
        // kills never hit the interesting moments.
        EXPECT_GT(cutOff, 0);
        // The parent still holds the last child's state, and the next purchase must be measured
        // from the common start.
        take(before);
    }
}

// If the game is killed right after a victory, the save must contain the victory together with its reward, or
// neither.
TEST(Killed, VictoriesAreSavedWithTheirRewards)
{
    constexpr int stage = 1011, won = 2;
    TestGame game;
    EnterStage(stage);
    ASSERT_TRUE(game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::BattleForm) != nullptr; }));
    const int bills = OwnedCount(1001);
    const engine::TemporaryFolder start;
    game.CopySavesTo(start.Path);
    The<DBService>().SetFolder(""); // only the forked processes write

    bool isKilled = true, isWon = false;
    for (int file = 1; isKilled; ++file) {
        const engine::TemporaryFolder killed;
        std::filesystem::copy(start.Path, killed.Path, std::filesystem::copy_options::recursive);
        isKilled = KilledAtRename(file, [&] {
            The<DBService>().SetFolder(killed.Path);
            The<BattleManager>().BattleFinish(BattleFinishResultEnum::MISSION_SUCESS);
            // The child goes on until the result page appears and a little longer, so files
            // written in that time are covered as well.
            game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr; });
            game.Run(0.1f);
        });
        DBService files;
        files.SetFolder(killed.Path);
        // The records are read into local objects, so the parent's managers keep the running
        // battle from which the next child is forked.
        ItemSave bag;
        ReadModule(files.Load("Item"), bag);
        ChapterSave chapters;
        ReadModule(files.Load("Chapter"), chapters);
        isWon = chapters.DBSimpleChapterInfoDict.begin()->second.DBStageInfoList.at(0).stageState == won;
        // Fails if the save holds the victory but no more bills than before the battle.
        EXPECT_TRUE(!isWon || bag.Get(1001).num > bills) << "before file " << file;
    }
    // The value comes from the last child, which was not killed, so its victory must be on disk.
    // Without this check, a victory that is never saved would pass.
    EXPECT_TRUE(isWon);
}
