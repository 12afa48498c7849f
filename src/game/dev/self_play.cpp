#include "game/dev/self_play.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/base/clock.h"
#include "engine/gui/widget.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/core/form_ids.h"
#include "game/core/questions.h"
#include "game/core/scene_events.h"
#include "game/core/test_component.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/dev/aim_gun.h"
#include "game/dev/climb.h"
#include "game/dev/press.h"
#include "game/dev/steer.h"
#include "game/dev/stroll.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/mode_rules.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/run/procedures.h"
#include "game/save/views/role_view.h"

#include <algorithm>
#include <cstdio>

namespace game {

namespace {
BattleModeEnum ModeOf(int stageId)
{
    const auto* daily = engine::Rows<DRDailyMissionStage>().Find(stageId);
    return daily ? BattleModeEnum(GetDailyMissionType(daily->DailyMissionId))
                 : BattleModeEnum::CHAPTER; // same numbers
}
}

std::vector<int> AllStages()
{
    std::vector<int> stages;
    for (const auto* stage : GetDRChapterStageList()) {
        if (stage->Id != The<Test::TestComponent>().TEST_STAGE_ID) stages.push_back(stage->Id);
    }
    for (const auto* mission : GetDRDailyMissionBaseAll()) {
        if (mission->UnlockPlayerLevel < 0) continue; // closed to everybody
        for (const auto* stage : GetDRDailyMissionStagesByID(mission->Id)) stages.push_back(stage->Id);
    }
    return stages;
}

std::vector<int> TeamsFor(int stageId)
{
    const BattleModeEnum mode = ModeOf(stageId);
    const bool isChapter = mode == BattleModeEnum::CHAPTER;
    return GetModeRules(mode).TeamsOf(isChapter ? The<ChapterManager>().GetVOStageInfo(stageId) : VOStageInfo());
}

int TeamFor(int stageId) { return TeamsFor(stageId).front(); }

void EnterStage(int stageId)
{
    auto& heroes = The<NewRoleManager>();
    for (const int team : TeamsFor(stageId)) {
        if (heroes.IsTeamEmpty(team)) heroes.AddToTeam(heroes.GetUnlockRoleInfoList().at(0).RoleId, team);
    }
    const BattleModeEnum mode = ModeOf(stageId);
    if (mode == BattleModeEnum::CHAPTER)
        The<ChapterManager>().SetCurrentStage(stageId);
    else
        ChooseDailyStage(GetDRDailyMissionStage(stageId).DailyMissionId, stageId);
    Fire(EnterToBattle{mode});
}

void ReadTeaching()
{
    if (!The<engine::Forms>().Find(UIFormId::BattleTeachingForm)) return;
    for (const char* page : {"panelRisingStar", "panelSkill", "panelHowToPlaySpider", "panelHowToPlayMiniGun"}) {
        engine::Widget& button = WidgetAt(Format("BattleTeachingForm.{0}.btnGet", page));
        if (button.Page() == 1 && CanPress(button)) return PressWidget(button);
    }
    engine::Widget& tip = WidgetAt("BattleTeachingForm.panelMonsterTip.confirmBtn");
    if (CanPress(tip)) PressWidget(tip);
}

void TakePart(int frame)
{
    AimGun();
    if (The<BattleManager>().IsInBattle(BattleModeEnum::STORY)) Steer(WayInStory());
    if (The<BattleManager>().IsInBattle(BattleModeEnum::RUNAWAY)) Steer(WayOut(3));
    ReadTeaching();
    if (frame % 30 == 15) ChooseInTower(The<TrialLandManager>().GetCurrentLayer() % 3 == 2);
    if (frame % 30 == 0 && The<engine::Forms>().Find(UIFormId::PlotForm)) Press("PlotForm.bg"); // reads fast
}

namespace {

struct Enough {}; // the part that was asked for has been played

class Player {
public:
    Player(engine::RunOptions options, PictureTimes pictures) : m_App(std::move(options)), m_Pictures(pictures) {}

    void WaitFor(const char* what, float seconds, const std::function<bool()>& isThere)
    {
        for (int frame = 0; !isThere(); ++frame) {
            if (frame > int(seconds * 60)) engine::Fail("waited {0} seconds for {1}", seconds, what);
            TakePart(frame);
            if (m_Pictures.Strolls) m_Stroll.Frame();
            if (!m_App.Frame(1 / 60.f)) engine::Fail("the run ended before {0}", what);
            m_Reading = The<engine::Forms>().Find(UIFormId::FinishForm) ? m_Reading + 1 : 0;
            if (frame % 30 == 29 && m_Reading > (m_App.HasWindow() ? 240 : 0))
                LeaveFinishForm(); // pictures want it whole
            if (m_Pictures.Until > 0 && The<engine::Clock>().Real() >= m_Pictures.Until) {
                if (m_Pictures.Strolls) m_Stroll.Tell();
                throw Enough();
            }
            const int every = int(m_Pictures.Every * 60);
            if (every > 0 && frame % every == every - 1)
                SavePicture(Format("{0:0000.00}", The<engine::Clock>().Real()));
        }
        std::printf("%7.1f s  %s\n", The<engine::Clock>().Real(), what);
        SavePicture(engine::Replace(what, " ", "_"));
    }

    void SavePicture(const std::string& name)
    {
        if (!m_App.HasWindow() || The<engine::Clock>().Real() < m_Pictures.From) return;
        const std::string file = Format("build/pictures/{0}.png", name);
        if (m_App.SavePicture(file)) std::printf("           %s\n", file.c_str());
    }

    void WaitForLobby(const char* what, float seconds)
    {
        int shown = 0; // frames: a second lets everything fade in
        WaitFor(what, seconds, [&] { return IsLobbyOpen() && !ClearLobby() && ++shown > 60; });
    }

    double Play(int stageId, const std::vector<int>& heroes)
    {
        WaitForLobby("the lobby is open", 60);
        const std::vector<int> stages = AllStages();
        const bool isMission = engine::Rows<DRDailyMissionStage>().Find(stageId); // open or not
        if (!isMission && !Contains(stages, stageId)) {
            std::string names;
            for (const int stage : stages) names += " " + std::to_string(stage);
            engine::Fail("There is no stage {0}. These can be played:{1}", stageId, names);
        }
        SendTeam(stageId, heroes);
        EnterStage(stageId);
        WaitFor("the battle has begun", 60, [this] { return m_App.Procedures().Is<ProcedureBattle>(); });
        const double since = The<engine::Clock>().Game();
        WaitFor("five seconds later", 60, [since] { return The<engine::Clock>().Game() > since + 5; });
        WaitFor("in the thick of it", 60, [since] {
            return The<engine::Clock>().Game() > since + 22 || The<BattleManager>().IsBattleFinish();
        });
        WaitFor("the battle is decided", 900, [] { return The<BattleManager>().IsBattleFinish(); });
        if (m_Pictures.Strolls) m_Stroll.Tell();
        const int kills = The<BattleManager>().BattleEnemyManager().KillNumber();
        const BattleFinishResultEnum result = The<BattleManager>().BattleFinishResult();
        std::printf("           %s, %d enemies fell\n", std::string(NameOf(result)).c_str(), kills);
        if (kills == 0) engine::Fail("nobody fought");
        WaitForLobby("back in the lobby", 60);
        const double seconds = The<engine::Clock>().Real();
        m_App.Quit();
        m_App.Frame(1 / 60.f);
        return seconds;
    }

private:
    // Who is named, else whom the player has. Nobody goes on a mission who has not fought his way to it.
    static void SendTeam(int stageId, std::vector<int> heroes)
    {
        auto& all = The<NewRoleManager>();
        const auto* mission = engine::Rows<DRDailyMissionStage>().Find(stageId);
        if (mission && heroes.empty()) heroes = {1001, 1007};
        const auto* stage = engine::Rows<DRChapterStage>().Find(stageId);
        if (stage) heroes.insert(heroes.begin(), 1001); // he is as good by then as whom he is lent
        for (const int hero : heroes) {
            if (!all.IsRoleUnLock(hero)) all.RewardRoleUnlock(hero, "self-play");
            for (const int team : TeamsFor(stageId)) {
                if (!all.IsInTeam(hero, team)) all.AddToTeam(hero, team);
            }
            if (!mission && !stage) continue;
            DBNewRoleInfo& saved = *all.GetDBRoleInfo(hero);
            const int level = mission ? 10 + 3 * mission->Order : stage->TryRole.at(0).at(1);
            saved.roleLevel = saved.weaponInfo->weaponLevel = std::max(saved.roleLevel, level);
        }
        all.TakeText(all.ModuleText()); // his level has opened skills
    }

    engine::App m_App;
    PictureTimes m_Pictures;
    Stroll m_Stroll;
    int m_Reading = 0; // frames that the finish form has been there
};

}

int PlayBattle(engine::RunOptions options, int stageId, PictureTimes pictures, double* played,
               const std::vector<int>& heroes)
{
    try {
        const double seconds = Player(std::move(options), pictures).Play(stageId, heroes);
        if (played) *played = seconds;
        return 0;
    } catch (const Enough&) {
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}

}
