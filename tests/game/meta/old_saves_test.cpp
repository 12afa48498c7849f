/*
 * Changes the stored save modules of a game and checks that the next start copes with what it
 * finds. In the tests that use a temporary folder, a first TestGame in an inner scope writes its
 * modules there, the test edits them through DBService, and a second TestGame with the same
 * options loads the result after the first one is gone. The two tests about beginner pages need no
 * folder: they pass text straight into SurviveWayManager with LoadText and read it back with
 * ModuleText. Checks on a manager show what the player would see, while checks through Read show
 * what remains stored.
 */
#include "engine/base/json.h"
#include "game/core/enums/states.h"
#include "game/core/enums/teams.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/off_line_reward_manager.h"
#include "game/meta/activities/signin_manager.h"
#include "game/meta/activities/survive_way_manager.h"
#include "game/meta/activities/task_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/check_sum.h"
#include "game/save/records/activity_records.h"
#include "game/save/records/hero_records.h"
#include "game/save/records/mall_records.h"
#include "game/save/saved_module.h"
#include "game/save/views/role_view.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

#include <algorithm>

using namespace game;
using engine::The;

namespace {

// Names under which DBService stores the modules. A name that has no stored module yet is skipped
// by the test that uses this list.
const char* const Modules[] = {"Task", "Signin", "DailyMission", "TrialLand", "SurviveWay", "OffLineReward"};

// Removes every second key, starting with the key at index `first`.
std::string Half(const std::string& module, size_t first)
{
    // Keeps the members at `first`, `first` + 2 and so on. Of the keys a, b, c, d a start at 0
    // leaves a and c, and a start at 1 leaves b and d, so the two starts together lose each key
    // exactly once.
    const engine::Json json = engine::ParseJson(module);
    std::string half = "{";
    for (size_t i = first; i < json.Members.size(); i += 2) {
        // The text holds just the opening brace until a member has been added, so the first member
        // gets no comma.
        if (half.size() > 1) half += ',';
        engine::AppendJsonText(half, json.Members[i].first);
        half += ':';
        // Copies the Text of the value and writes it in the same way as the key. This suits
        // modules whose members are stored as texts.
        engine::AppendJsonText(half, json.Members[i].second.Text);
    }
    // If no member was kept, the result is {}, which is still a valid object.
    return half + "}";
}

// Loads a module's stored text from DBService and parses it into a new Saved. The caller has to
// name the type, because it cannot be deduced from the argument, and it must be the type that
// belongs to the module.
template <class Saved>
Saved Read(const std::string& module)
{
    Saved saved;
    ReadModule(The<DBService>().Load(module), saved);
    return saved;
}

}

// Runs twice with complementary halves of the same save, so that each top-level key of the stored
// modules is missing in one of the runs.
TEST(OldSaves, MissingKeysDoNotBlockActivities)
{
    for (const size_t first : {0, 1}) {
        // Each pass gets its own folder. Otherwise the second pass would start from the save that
        // the first one had already shortened.
        const engine::TemporaryFolder saves;
        const TestGameOptions options{.DataFolder = saves.Path};
        {
            TestGame game(options);
            The<SigninManager>().ReceiveSigninReward(1);
            // Passes one stage of the mission, so that its list of passed stages has exactly one
            // entry to keep or to lose.
            The<DailyMissionManager>().StagePass(
                10001, The<DailyMissionManager>().GetDailyMissionInfo(10001).DailyMissionStageInfoList.at(0).StageId);
            game.Run(1);
            for (const char* module : Modules) {
                // Half parses plain JSON, so the check sum has to come off first.
                if (The<DBService>().HasModule(module))
                    The<DBService>().Save(module, Half(RemoveCheckSum(The<DBService>().Load(module)), first));
            }
        }
        TestGame game(options);
        // The number of days must not depend on which half of the keys was lost.
        EXPECT_EQ(The<SigninManager>().GetAllSigninInfo().size(), 8u);
        EXPECT_FALSE(The<TaskManager>().GetTaskProgressInfoList(3).empty());
        EXPECT_FALSE(The<SurviveWayManager>().GetSurviveWayVOData().Tasks.empty());
        EXPECT_TRUE(The<TrialLandManager>().GetCurrentTrialInfo());
        const auto mission = The<DailyMissionManager>().GetDailyMissionInfo(10001);
        // If `first` is 0, the shortened save still contains the list of passed stages.
        EXPECT_EQ(mission.StageList.size(), first == 0 ? 1u : 0u);
    }
}

// The save contains gifts, offers and items that were removed from the tables. All pages must still open. After the
// loss of the saved stages, the tasks must keep their progress.
TEST(OldSaves, RemovedRowsDoNotBlockPages)
{
    const engine::TemporaryFolder saves;
    const TestGameOptions options{.DataFolder = saves.Path};
    // Lives outside the inner scope, because it carries the text of the task module over the
    // restart.
    std::string tasks;
    {
        TestGame game(options);
        // Passes the nine stages 1011, 1021 and so on up to 1091.
        for (int stage = 1011; stage <= 1091; stage += 10) The<ChapterManager>().StagePass(stage);
        game.Run(0.1f);
        // The high counts complete tasks of these two kinds. The loop below then claims those in
        // state 1, so the saved text contains claimed rewards as well as progress.
        The<TaskManager>().CountActions({{TaskEnum::OnLineTime, 1000}, {TaskEnum::TotalSignIn, 1000}});
        for (const auto& task : The<TaskManager>().GetTaskProgressInfoList(3)) {
            if (task.TaskState == 1) The<TaskManager>().ReceiveTaskReward(3, task.TaskId);
        }
        // Taken after the claims and before the stages are lost, because the second game must
        // reproduce exactly this text.
        tasks = The<TaskManager>().ModuleText();
        // Loads a module, applies the edit and stores it again. The first half of the pair only
        // tells the lambda which save type to read; its value is not used.
        const auto change = [](const char* module, const auto& what) {
            auto saved = Read<std::decay_t<decltype(what.first)>>(module);
            what.second(saved);
            The<DBService>().Save(module, ModuleText(saved));
        };
        // Spoils three days in different ways: an unknown id, a changed reward type and no reward
        // at all. The loop at the end of the test still expects something to show for each day.
        change("Signin", std::pair(SigninSave(), [](SigninSave& days) {
                   days.SigninInfoList[0].RewardInfo->id = 7771;
                   days.SigninInfoList[1].RewardInfo->rewardType = 3;
                   days.SigninInfoList[2].RewardInfo = nullptr;
                   days.CurrentSigninDays = 8;
               }));
        change("Mall", std::pair(MallSave(), [](MallSave& shop) {
                   shop.OnLineGiftInfo.CurrentGiftID = 7772;
                   // Replaces the first item of each panel. Every panel must have at least one
                   // item here, because begin() is dereferenced without a check.
                   for (auto& [kind, panel] : shop.ExchangeModule.RoleShopData) panel.Items.begin()->second.Id = 7773;
               }));
        change("Item", std::pair(ItemSave(), [](ItemSave& bag) {
                   // The key stays 1001 while the entry itself names 7774. The test later expects
                   // five pieces of item 1001, so the key decides which item is meant.
                   bag[1001] = {7774, 5};
                   // Old versions saved a check sum as item 0; item 7775 does not exist.
                   bag[0] = {0, 9};
                   bag[7775] = {7775, 1};
               }));
        // Forgets the passed stages but leaves the task module alone, so the two modules no longer
        // agree.
        The<DBService>().ClearModule("Chapter");
    }
    TestGame game(options);
    // Compared before the stages are passed again, so that new progress cannot hide a loss during
    // loading.
    EXPECT_EQ(The<TaskManager>().ModuleText(), tasks);
    for (int stage = 1011; stage <= 1091; stage += 10) The<ChapterManager>().StagePass(stage);
    game.Run(0.1f);
    for (const UIFormId page : {UIFormId::SigninForm, UIFormId::BackpackForm}) {
        EXPECT_TRUE(game.Open(page)) << FormName(page);
        The<engine::Forms>().Close(page);
    }
    // The mall is reached through a panel of the menu, so the game has to run for a moment before
    // its own form can be found.
    The<engine::Forms>().Open(UIFormId::MenuForm, MenuPanelIndexEnum::Mall);
    game.Run(1);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::MallForm));
    EXPECT_EQ(The<ItemManager>().GetItemNum(1001), 5);
    // The nine pieces stored under item 0 must not turn up as an item.
    EXPECT_EQ(The<ItemManager>().GetItemNum(0), 0);
    EXPECT_TRUE(The<MallManager>().OnLineGift.GetVOOnLineInfo().Id > 0);
    for (const auto& day : The<SigninManager>().GetAllSigninInfo())
        EXPECT_TRUE(day.RewardInfo.ItemInfo.Num > 0 || day.RewardInfo.RoleInfo) << day.SignDayIndex;
}

// An older version of the game has fewer levels than the save of a newer one. The newer one must find them again.
TEST(OldSaves, HigherLevelsOfANewerVersionStaySaved)
{
    const engine::TemporaryFolder saves;
    const TestGameOptions options{.DataFolder = saves.Path};
    // Lies above the highest level in the tables, as the capped values expected further down show.
    constexpr int newer = 1000;
    {
        TestGame game(options);
        auto player = Read<PlayerSave>("Player");
        player.PlayerInfo.playerLevel = newer;
        // Marks a reward as ready for a level that the tables do not have. It must stay stored,
        // but it must not be announced to the player.
        player.PlayerLevelRewardInfoList = {{newer, RewardState::Ready}};
        auto vip = Read<VipSave>("Vip");
        vip.DBVipInfo.CurrentVipGrade = newer;
        // The id is the grade plus 10000, so grade 1000 belongs to id 11000.
        vip.DBVipInfo.CurrentVipId = 10000 + newer;
        The<DBService>().Save("Player", ModuleText(player));
        The<DBService>().Save("Vip", ModuleText(vip));
    }
    TestGame game(options);
    // The managers report the highest level that exists in the tables, although the save says
    // 1000.
    EXPECT_EQ(The<PlayerManager>().GetPlayerLevel(), GetPlayerLevelMax());
    EXPECT_EQ(The<VipManager>().GetPlayerCurrentVipGrade(), GetAllVip().back()->VIPgrade);
    EXPECT_FALSE(The<PlayerManager>().CheckHasReward()); // no page could grant it
    // Changes the data of both managers after loading. The capped level must not replace the
    // stored one when they save.
    The<PlayerManager>().AddPlayerExp(1'000'000);
    The<VipManager>().CollectExp(1'000'000);
    // Reads the stored module instead of asking the manager, which would answer with the capped
    // level.
    const auto player = Read<PlayerSave>("Player");
    EXPECT_EQ(player.PlayerInfo.playerLevel, newer);
    EXPECT_EQ(player.PlayerLevelRewardInfoList.at(0).state, RewardState::Ready);
    EXPECT_EQ(Read<VipSave>("Vip").DBVipInfo.CurrentVipGrade, newer);
}

// The same for heroes, skills, relics, pages and other rows that only the newer version has.
TEST(OldSaves, UnknownProgressStaysSavedForANewerVersion)
{
    const engine::TemporaryFolder saves;
    const TestGameOptions options{.DataFolder = saves.Path};
    // The same huge number serves as level, id and difficulty, so each entry made from it is
    // beyond the tables.
    constexpr int newer = 1'000'000, known = 1001, strong = 1007;
    constexpr auto filled = DBRelicGridInfo::Filled;
    {
        TestGame game(options);
        JoinTeam(known, TeamId::Main);
        UnlockHero(strong);
        JoinTeam(strong, TeamId::Main);
        auto heroes = Read<NewRoleSave>("NewRole");
        // One hero gets an unknown level and the other an unknown skill level, so that each case
        // is tested on its own. Both are in the main team and must still be there after loading.
        heroes.RoleInfoDict[strong].roleLevel = newer;
        heroes.RoleInfoDict[known].roleSkillInfoList.at(0).skillLevel = newer;
        auto relics = Read<RelicSave>("Relic");
        // The slot keeps its own id and counts as filled, but with a relic that does not exist.
        relics.GridInfo[known].at(0) = {relics.GridInfo[known].at(0).Id, filled, newer};
        auto tasks = Read<TaskSave>("Task");
        // Unknown rows are appended, and the checks at the end expect to find them at the back of
        // their lists again.
        tasks.TaskAchieveProgressList.push_back({newer, 3, 10});
        auto missions = Read<DailyMissionSave>("DailyMission");
        missions.DailyMissionInfoList.push_back({newer, {1}, 1, 1, 1});
        auto tower = Read<TrialLandSave>("TrialLand");
        tower.TrialLandInfo.CurrentDiff = newer;
        auto shop = Read<MallSave>("Mall");
        // The offer carries a time one day ahead, so an elapsed time cannot be the reason for
        // losing it.
        shop.RecommendGiftInfo.AllOpenGift = {
            {newer, The<engine::Calendar>().Now() + engine::TimeSpan::Days(1), true}};
        const SurviveWaySave beginnerTasks{{newer, false, {{newer}}}};
        const auto save = [](const char* module, auto& saved) { The<DBService>().Save(module, ModuleText(saved)); };
        save("NewRole", heroes);
        save("Relic", relics);
        save("Task", tasks);
        save("DailyMission", missions);
        save("TrialLand", tower);
        save("Mall", shop);
        save("SurviveWay", beginnerTasks);
    }
    TestGame game(options);
    for (const int hero : {known, strong}) EXPECT_TRUE(The<NewRoleManager>().GetTeam(TeamId::Main).Has(hero)) << hero;
    EXPECT_EQ(The<NewRoleManager>().GetUnlockRoleInfo(known)->SkillInfoList.at(0).SkillLevel,
              GetRoleSkillLevelMax(GetDRRoleBaseNew(known).RoleSkill.at(0)));
    // The stored page is unknown, yet the page that is shown instead must pay its reward. The
    // stored page id must survive even that claim.
    EXPECT_TRUE(The<SurviveWayManager>().ReceivePageReward());
    EXPECT_TRUE(game.Open(UIFormId::TrialLandForm));
    The<engine::Forms>().Open(UIFormId::MenuForm, MenuPanelIndexEnum::Role);
    game.Run(1);
    const auto heroes = Read<NewRoleSave>("NewRole");
    EXPECT_EQ(heroes.RoleInfoDict.Find(strong)->roleLevel, newer);
    EXPECT_EQ(heroes.RoleInfoDict.Find(known)->roleSkillInfoList.at(0).skillLevel, newer);
    EXPECT_EQ(Read<RelicSave>("Relic").GridInfo.Find(known)->at(0).RelicId, newer);
    EXPECT_EQ(Read<TaskSave>("Task").TaskAchieveProgressList.back().taskId, newer);
    EXPECT_EQ(Read<DailyMissionSave>("DailyMission").DailyMissionInfoList.back().id, newer);
    EXPECT_EQ(Read<TrialLandSave>("TrialLand").TrialLandInfo.CurrentDiff, newer);
    EXPECT_EQ(Read<MallSave>("Mall").RecommendGiftInfo.AllOpenGift.at(0).GiftId, newer);
    EXPECT_EQ(Read<SurviveWaySave>("SurviveWay").SurviveWayInfo.PageId, newer);
}

// An update has replaced one task of the current page. The rewards of the other tasks must not be paid again, and an
// older version must find its task again.
TEST(OldSaves, ReplacedBeginnerTaskKeepsTheOthers)
{
    TestGame game;
    auto& manager = The<SurviveWayManager>();
    SurviveWaySave save;
    ReadModule(manager.ModuleText(), save);
    // Refers into `save`, so after the second ReadModule it shows the list that the manager has
    // written.
    auto& tasks = save.SurviveWayInfo.Task;
    for (DBSurviveWayTaskInfo& task : tasks) task.Receive = true;
    // Puts 7774 in place of the second task and returns the id that stood there. Seen from this
    // save, the task with that id is the one that an update has added.
    const int added = std::exchange(tasks.at(1).TaskId, 7774);
    manager.LoadText(ModuleText(save));
    const VOSurviveWayInfo page = manager.GetSurviveWayVOData();
    ASSERT_EQ(page.Tasks.size(), tasks.size());
    // All tasks were stored as received, so each must be shown as taken except the one that the
    // save does not mention.
    for (const VOSurviveWayTaskInfo& task : page.Tasks)
        EXPECT_EQ(task.TaskStatus == RewardState::Taken, task.TaskId != added) << task.TaskId;
    ReadModule(manager.ModuleText(), save);
    // The unknown task is not shown, but it is written back behind the known ones together with
    // its flag.
    EXPECT_EQ(tasks.back().TaskId, 7774);
    EXPECT_TRUE(tasks.back().Receive);
}

// An update has removed the current page. The rewards of earlier pages must not be paid again.
TEST(OldSaves, RemovedBeginnerPageContinuesWithTheNext)
{
    TestGame game;
    auto& manager = The<SurviveWayManager>();
    constexpr int Removed = 200000, Next = 200001;
    // Gives the last page the id 200001, while the save names page 200000, which has no row. The
    // manager has to go on with the next higher id instead of starting again at the first page.
    Edit(*GetAllDRSurviveWayPage().back()).Id = Next;
    SurviveWaySave save;
    save.SurviveWayInfo.PageId = Removed;
    manager.LoadText(ModuleText(save));
    ReadModule(manager.ModuleText(), save);
    EXPECT_EQ(save.SurviveWayInfo.PageId, Next);
}

// Plants an unknown id in four modules. The next start has to name each of them in the log and
// keep the data around them.
TEST(OldSaves, UnknownIdsAreLoggedAndOtherDataRemains)
{
    const engine::TemporaryFolder saves;
    const TestGameOptions options{.DataFolder = saves.Path};
    {
        TestGame game(options);
        // Passing these stages unlocks the page of daily tasks, weekly tasks and achievements.
        for (int stage = 1011; stage <= 1091; stage += 10) The<ChapterManager>().StagePass(stage);
        The<SigninManager>().ReceiveSigninReward(1);
        auto tasks = Read<TaskSave>("Task");
        tasks.TaskAchieveProgressList.push_back({7771, 3, 10});
        auto missions = Read<DailyMissionSave>("DailyMission");
        missions.DailyMissionInfoList.push_back({7772, {1}, 1, 1, 1});
        SurviveWaySave beginnerTasks;
        // Both the page and its task are unknown. The log is searched for the page's id, not for
        // that of the task.
        beginnerTasks.SurviveWayInfo = {7773, false, {{7774}}};
        TrialLandSave tower;
        tower.TrialLandInfo.Run.CurrentLayer = 7775;
        // A valid value beside the unknown layer: dropping the run must not take this record with
        // it.
        tower.TrialLandInfo.HighestLayer = 9;
        const auto save = [](const char* module, auto& saved) { The<DBService>().Save(module, ModuleText(saved)); };
        save("Task", tasks);
        save("DailyMission", missions);
        save("SurviveWay", beginnerTasks);
        save("TrialLand", tower);
    }
    TestGame game(options);
    for (const char* id : {"7771", "7772", "7773", "7775"}) {
        EXPECT_TRUE(std::any_of(game.LogLines.begin(), game.LogLines.end(), [&](const std::string& line) {
            return line.find(id) != line.npos;
        })) << id;
    }
    EXPECT_TRUE(The<SigninManager>().GetIsTodaySigned());
    // An unknown page falls back to the page with index 1.
    EXPECT_EQ(The<SurviveWayManager>().GetSurviveWayVOData().PageIndex, 1);
    EXPECT_TRUE(The<TrialLandManager>().GetCurrentTrialInfo());
    EXPECT_EQ(Read<TrialLandSave>("TrialLand").TrialLandInfo.HighestLayer, 9);
}
