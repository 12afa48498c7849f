/*
 * Plays the game through its managers and lobby buttons and checks that progress follows. TaskGame
 * prepares a rich player and notes the progress of each kind of task; a test then acts, and Undone
 * names the kinds that have not moved since. The order matters: the note is taken before items are
 * given and stages are passed, so these count as actions too. The second test goes through the
 * real pages, from the mission list to the battle and back, by pressing widgets by their paths.
 */
#include "engine/app/tables.h"
#include "engine/base/calendar.h"
#include "game/battle/population/battle_role_compose_manager.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "game/dev/tower_choices.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/off_line_reward_manager.h"
#include "game/meta/activities/signin_manager.h"
#include "game/meta/activities/survive_way_manager.h"
#include "game/meta/activities/task_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/heroes/chip_system_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/recruit/recruit_manager.h"
#include "game/meta/relics/relic_manager.h"
#include "tests/game/battle/battle_game.h"
#include "tests/game/data/put_rows.h"

using namespace battles;

namespace {

// The last id is an item, the others are heroes.
constexpr int Daric = 1001, Julia = 1007, Carl = 1008, PlayerExperience = 4001;

// A player with plenty of all items and with every kind of task.
struct TaskGame : BattleGame {
    TaskManager& Tasks = The<TaskManager>();
    SurviveWayManager& BeginnerTasks = The<SurviveWayManager>();
    NewRoleManager& Roles = The<NewRoleManager>();
    // Must stay below the references, because members are initialized in the order of their
    // declaration and Progress() uses Tasks and BeginnerTasks. The constructor overwrites the
    // value once the beginner page has changed.
    std::map<std::string, float> Before = Progress();

    // Puts all beginner tasks on the first page, so that one page covers all their kinds.
    TaskGame()
    {
        auto& page = Edit(*GetAllDRSurviveWayPage().front());
        page.Survivaltask.clear();
        for (const DRSurviveWayTask* row : engine::Rows<DRSurviveWayTask>().All())
            page.Survivaltask.push_back(row->Id);
        // Loads an empty save, which makes the manager build its page anew from the edited row.
        BeginnerTasks.LoadText("{}");
        Before = Progress();
        for (const DRItem* item : engine::Rows<DRItem>().All()) {
            // Leaves out the two kinds of experience, so this gift does not hand them out in bulk.
            if (item->Id != PlayerExperience && item->Id != int(ItemIdEnum::VIP_EXP))
                The<ItemManager>().AddItem(item->Id, 20000, "test");
        }
        // Unlocks weapon upgrades.
        for (int stage = 1011; stage <= 1041; stage += 10) The<ChapterManager>().StagePass(stage);
        ClearLobby();
    }
    // Returns the highest progress for each kind of task and target.
    std::map<std::string, float> Progress() const
    {
        std::map<std::string, float> all;
        // Several tasks can share a kind, and the furthest one counts: progress 2 and 5 give 5. A
        // kind that is not in the map yet starts at 0.
        const auto put = [&all](const std::string& kind, float now) { all[kind] = std::max(all[kind], now); };
        for (const int list : {1, 2, 3}) {
            for (const auto& task : Tasks.GetTaskProgressInfoList(list))
                put(Format("task {0}", int(task.TaskType)), task.TaskCurrentProgress);
        }
        // Here the target is part of the key, so tasks of the same type with different targets
        // must each advance. The tasks above are merged by type alone.
        for (const auto& task : BeginnerTasks.GetSurviveWayVOData().Tasks)
            put(Format("way {0} {1}", int(task.TaskType), task.TargetId), float(task.CurrentProgress));
        return all;
    }
    // Lists the kinds whose progress is not above the noted value: 3 before and 3 now is listed, 4
    // now is not. An empty text means that all have advanced. A kind that did not exist when
    // Before was taken makes at() throw.
    std::string Undone() const
    {
        std::string all;
        for (const auto& [kind, now] : Progress()) {
            if (now <= Before.at(kind)) all += kind + ", ";
        }
        return all;
    }
    // Checks the result while the battle still exists, and only then returns to the lobby.
    void Win(int stage)
    {
        Fight(stage);
        KillAll();
        EXPECT_EQ(Result(), BattleFinishResultEnum::MISSION_SUCESS);
        ToLobby();
    }
    // Takes each upgrade of the hero once.
    void Grow(int roleId)
    {
        // The hero must be unlocked already, since the record is dereferenced. The values below
        // are written straight into it; the upgrades that should count as progress go through the
        // manager.
        DBNewRoleInfo& hero = *Roles.GetDBRoleInfo(roleId);
        hero.roleLevel = hero.weaponInfo->weaponLevel = 39;
        hero.roleStar = hero.weaponInfo->weaponStar = 1;
        hero.roleStarPhase = 4;
        Roles.LoadText(Roles.ModuleText()); // reloading the save unlocks the skills for the hero's new level
        Roles.RoleLevelUpOnce(roleId);
        Roles.RoleStarUpOnce(roleId);
        Roles.WeaponLevelUp(roleId);
        Roles.WeaponStarUp(roleId);
        const int skill = GetDRRoleBaseNew(roleId).RoleSkill.front();
        EXPECT_TRUE(Roles.RoleSkillLevelUp(roleId, skill));
        // Buys the first chip listed for the skill, so the skill needs at least one row in the
        // chip table.
        The<ChipSystemManager>().BuyChip(roleId, skill,
                                         The<ChipSystemManager>().GetSkillDrChipData(skill).front()->Id);
        Run(0.1f);
    }
};

}

// Every kind of task must be possible: a player who does everything once must progress in each of them.
TEST(PlayerActions, EveryKindOfTaskCanBeAdvancedByPlaying)
{
    TaskGame game;
    TaskGame::SetBattleRow(5, "[5,1,12,0,20,0,0]\t[1101,100]\t[3101,100]\t4101\t\t");
    game.Fight(1051);
    // Asks for a recruit at the position of the main role, so that no walking is needed to reach
    // it.
    Fire(BattleRoleComposeEntityCreateRequestEventArgs{Daric, 0,
                                                       The<BattleManager>().GetMainRole()->Object().Position()});
    game.Run(2); // the recruit spawns at the leader's position: touching it counts for the task CollectAirBox
    game.KillAll();
    game.ToLobby();
    game.Win(1012);
    game.Win(100001);
    game.Enter(500001);
    // Remembers the starting layer. The loop below fights until the layer has risen, for up to 60
    // seconds, and makes a tower choice in each tenth frame.
    const int floor = The<TrialLandManager>().GetCurrentLayer();
    int frame = 0;
    game.RunUntil(
        [&] {
            if (++frame % 10 == 0) ChooseInTower();
            TaskGame::Kill();
            return The<TrialLandManager>().GetCurrentLayer() > floor;
        },
        60);
    // A cleared layer does not end the run, so it is given up before the return to the lobby.
    TaskGame::Battle().BattleFinish(BattleFinishResultEnum::GIVE_UP);
    game.ToLobby();

    // Has to come before Grow, which expects the record of an unlocked hero.
    EXPECT_TRUE(game.Roles.RoleUnlock(Julia));
    for (const int hero : {Daric, Julia}) game.Grow(hero);
    The<RecruitManager>().Recruit(1, 10, false);
    for (const int key : {6001, 6002, 6003}) The<RelicManager>().OpenRelicBox(key, 50);
    The<PlayerManager>().AddPlayerExp(1000);
    The<SigninManager>().ReceiveSigninReward(1);
    The<engine::Calendar>().Set(DateTime::Parse("2024-05-02 10:00"));
    The<OffLineRewardManager>().Receive();
    The<OffLineRewardManager>().FastHangup();
    // Time spent in the game is a kind of task as well, so the clock simply runs on for a while.
    game.Run(70);
    EXPECT_EQ(game.Undone(), "") << "no action above advances these kinds: add one that player_actions.cpp counts";
}

// Starts each kind of mission with the lobby's buttons, wins it and returns to the mission's page.
TEST(PlayerActions, EveryMissionCanBeWonFromTheLobby)
{
    BattleGame game;
    auto& missions = The<DailyMissionManager>();
    auto& heroes = The<NewRoleManager>();
    for (int stage = 1011; stage <= 1101; stage += 10) The<ChapterManager>().StagePass(stage);
    The<PlayerManager>().AddPlayerExp(1300); // unlocks all missions
    for (const int hero : {Julia, Carl}) {
        // Heroes that the player owns by now are not awarded a second time.
        if (!heroes.IsRoleUnLock(hero)) heroes.RewardRoleUnlock(hero, "test");
    }
    // A story mission does not start while a team is empty.
    heroes.AddToTeam(Carl, 1);
    heroes.AddToTeam(Julia, 2);
    // Keeps the team alive, so that a lost fight cannot be the reason for a failure here.
    The<game::Test::TestComponent>().IsRoleInvincible = true;
    game.ClearLobby();
    const auto isOpen = [](UIFormId form) { return The<engine::Forms>().Find(form) != nullptr; };
    // Waits a second after each press, because the next path usually lies on a page that this
    // press opens.
    const auto touch = [&](const std::string& path) {
        game.Press(path);
        game.Run(1);
    };
    for (size_t i = 0; i < missions.GetDailyMissionInfoList().size(); ++i) {
        // Fetches the list again for each mission and copies the entry, so that a victory cannot
        // change the data while it is in use.
        const auto mission = missions.GetDailyMissionInfoList()[i];
        SCOPED_TRACE(mission.Name);
        // The tower has its own page and its own start button; the other missions share one page
        // with a list of stages.
        const bool isTower = mission.Type == DailyMissionType::ROADOFTRIAL;
        const UIFormId page = isTower ? UIFormId::TrialLandForm : UIFormId::DailyMissionDetailsForm;
        touch("MenuForm.bottomCom.adventure");
        // Brings the entry into view before it is pressed by its index.
        game.At("DailyMissionForm.list").ScrollTo(int(i));
        game.Run(0.3f);
        touch(Format("DailyMissionForm.list.Item_{0}.click", i));
        touch(isTower ? "TrialLandForm.currentLayer.beginBattleBtn"
                      : "DailyMissionDetailsForm.list.Item_0.challenge");
        game.CloseEnemyTip();
        // The button is not there for each mission, so the other team is visited only if it is
        // offered.
        if (game.At("MenuReadyBattleForm.BottomPanel.NextTeamBtn").IsShown())
            touch("MenuReadyBattleForm.BottomPanel.NextTeamBtn");
        touch("MenuReadyBattleForm.BottomPanel.BattleBtn");
        // Declines to add more heroes, and starts the battle.
        if (isOpen(UIFormId::CommonConfirmTipsForm)) game.Press("CommonConfirmTipsForm.window.btnCancel");
        int frame = 0;
        // Stops the test if the final page does not appear, since the steps after it depend on
        // that page. The enemies are killed in each 60th frame only, and only during a battle,
        // which leaves ActInBattle frames to handle what comes up in between.
        ASSERT_TRUE(game.RunUntil(
            [&] {
                ActInBattle(++frame);
                if (frame % 60 == 0 && game.App->Procedures().IsIn<ProcedureBattle>()) game.Kill();
                return isOpen(UIFormId::FinishForm);
            },
            600));
        EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
        game.LeaveBattle();
        // Leaving the battle must lead back to the page from which the mission was started.
        ASSERT_TRUE(game.RunUntil([&] { return isOpen(page); }));
        // The first stage is the one to check, because the test pressed the first entry of the
        // stage list.
        EXPECT_TRUE(missions.IsStagePass(mission.ID, mission.DailyMissionStageInfoList.front().StageId));
        game.ToLobby();
    }
}
