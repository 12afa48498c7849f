/*
 * Plays one battle without a person, from the lobby through the fight and back. Play is a linear
 * script of waits, and the Frame override acts for the player during them: it aims, steers, closes
 * forms and takes pictures. Both share m_Frame, which each Reach sets back to zero, so everything
 * timed by it restarts with a wait. A run ends by returning from Play, by Enough at the end time,
 * or by another exception, and PlayBattle turns these into the exit code.
 */
#include "game/dev/self_play.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/base/clock.h"
#include "engine/gui/gui.h"
#include "engine/gui/widget.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/core/enums/heroes.h"
#include "game/core/form_ids.h"
#include "game/core/loading_page.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/dev/aim_gun.h"
#include "game/dev/player.h"
#include "game/dev/press.h"
#include "game/dev/steer.h"
#include "game/dev/tower_choices.h"
#include "game/dev/visibility_walk.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/run/procedures.h"
#include "game/save/views/role_view.h"

#include <algorithm>
#include <cstdio>

namespace game {

void CloseInstructions()
{
    if (!The<engine::Forms>().Find(UIFormId::BattleTeachingForm)) return;
    // A button that the Gui still counts as new is left alone, and a later call tries again.
    const auto hasSeen = [](engine::Widget& button) { return CanPress(button) && !The<engine::Gui>().IsNew(button); };
    for (const char* page : {"panelRisingStar", "panelSkill", "panelHowToPlaySpider", "panelHowToPlayMiniGun"}) {
        engine::Widget& button = WidgetAt(Format("BattleTeachingForm.{0}.btnGet", page));
        // The return limits a call to one press: the remaining pages and the monster tip wait for
        // another frame.
        if (button.PageIndex() == 1 && hasSeen(button)) return PressWidget(button);
    }
    engine::Widget& tip = WidgetAt("BattleTeachingForm.panelMonsterTip.confirmBtn");
    if (hasSeen(tip)) PressWidget(tip);
}

void ActInBattle(int frame)
{
    AimGun();
    // In modes other than these two the stick is not touched. RUNAWAY keeps 3 m away from enemies.
    if (The<BattleManager>().IsInBattle(BattleModeEnum::STORY)) Steer(StoryDirection());
    if (The<BattleManager>().IsInBattle(BattleModeEnum::RUNAWAY)) Steer(RunawayDirection(3));
    CloseInstructions();
    // Tower choices fall on frames 15, 45, 75 and dialogue presses on frames 0, 30, 60, so the two
    // never share a frame. The argument is true on layers 2, 5, 8 and so on.
    if (frame % 30 == 15) ChooseInTower(The<TrialLandManager>().GetCurrentLayer() % 3 == 2);
    // Skips the dialogue's text animation.
    if (frame % 30 == 0 && The<engine::Forms>().Find(UIFormId::PlotForm)) Press("PlotForm.bg");
}

namespace {

struct Enough {}; // thrown when the run reaches its end time PictureTimes::Until

class SelfPlayer : public Player {
public:
    SelfPlayer(engine::RunOptions options, PictureTimes pictures) : Player(std::move(options)), m_Pictures(pictures)
    {
        Timeout = 900;
    }

    void Reach(const char* what, const std::function<bool()>& condition)
    {
        // Must precede the wait, because Frame counts on from here. A wait that is shorter than
        // the picture interval therefore takes no interval picture.
        m_Frame = 0;
        WaitFor(what, condition);
        PrintMoment(what);
    }
    void PrintMoment(const char* what)
    {
        std::printf("%7.1f s  %s\n", The<engine::Clock>().RealTime(), what);
        // The text also names the file: "five seconds later" becomes five_seconds_later.png. The
        // line above is printed even if no picture is taken.
        SavePicture(engine::Replace(what, " ", "_"));
    }

    bool Frame() override
    {
        // Input is fed before the base class handles the frame. If that returns false, the frame
        // is not counted and takes no picture.
        ActInBattle(m_Frame);
        if (m_Pictures.WalksThroughScene) m_VisibilityWalk.Frame();
        if (!Player::Frame()) return false;
        // Counts consecutive frames with the form open; one frame without it starts again at zero.
        m_FinishFormFrames = The<engine::Forms>().Find(UIFormId::FinishForm) ? m_FinishFormFrames + 1 : 0;
        // Called late, so that the last picture shows the complete page.
        if (m_Frame % 30 == 29 && m_FinishFormFrames > (App->HasWindow() ? 240 : 0)) LeaveFinishForm();
        // Until 0 means no end time. The exception leaves Play from inside whichever wait is
        // running, so the visibility result has to be printed here first.
        if (m_Pictures.Until > 0 && The<engine::Clock>().RealTime() >= m_Pictures.Until) {
            if (m_Pictures.WalksThroughScene) m_VisibilityWalk.PrintResult();
            throw Enough();
        }
        // Converts seconds to frames at 60 per second: 0.5 gives 30, so pictures come at frames
        // 29, 59, 89. Less than 1/60 is cut to 0 and takes none.
        const int every = int(m_Pictures.Every * 60);
        if (every > 0 && m_Frame % every == every - 1)
            SavePicture(Format("{0:0000.00}", The<engine::Clock>().RealTime()));
        ++m_Frame;
        return true;
    }

    void SavePicture(const std::string& name)
    {
        // From applies to the pictures of moments as well as to those of the interval.
        if (!App->HasWindow() || The<engine::Clock>().RealTime() < m_Pictures.From) return;
        const std::string file = Format("build/pictures/{0}.png", name);
        if (App->SavePicture(file)) std::printf("           %s\n", file.c_str());
    }

    void ReachLobby(const char* what)
    {
        int shown = 0; // frames since the lobby opened; after a second its fade-in has ended
        // The order of the conditions matters: shown grows only in a check where the lobby is open
        // and CloseFormOverLobby returns false. Other checks pause the count without resetting it,
        // and the 61st counted check ends the wait.
        Reach(what, [&] { return IsLobbyOpen() && !CloseFormOverLobby() && ++shown > 60; });
    }

    double Play(int stageId, const std::vector<int>& heroes)
    {
        ReachLobby("the lobby is open");
        const std::vector<int> stages = AllStages();
        const bool isMission = engine::Rows<DRDailyMissionStage>().Find(stageId); // true for locked missions, too
        // Missions are looked up in their own table, so only other stages have to be in the list.
        if (!isMission && !Contains(stages, stageId)) {
            std::string names;
            for (const int stage : stages) names += " " + std::to_string(stage);
            engine::Fail("There is no stage {0}. These can be played:{1}", stageId, names);
        }
        // The team has to be complete before the stage is entered.
        SendTeam(stageId, heroes);
        EnterStage(stageId);
        // 1.5 seconds after its start, the cutscene shows the complete boss.
        m_Scope.On<BattleBossShowRequestEventArgs>([this](const BattleBossShowRequestEventArgs& event) {
            if (event.boss)
                m_Scope.After(
                    1.5f, [this] { PrintMoment("the boss appears"); }, engine::Time::Real);
        });
        Reach("the battle has begun",
              [this] { return App->Procedures().IsIn<ProcedureBattle>() && !The<LoadingPageComponent>().IsShown(); });
        const double since = The<engine::Clock>().GameTime();
        Reach("five seconds later", [since] { return The<engine::Clock>().GameTime() > since + 5; });
        // Both times count from the same start, so this wait lasts about 17 seconds after the
        // previous one. A battle that is decided earlier ends it at once.
        Reach("the battle after 22 seconds", [since] {
            return The<engine::Clock>().GameTime() > since + 22 || The<BattleManager>().IsBattleFinish();
        });
        Reach("the battle is decided", [] { return The<BattleManager>().IsBattleFinish(); });
        if (m_Pictures.WalksThroughScene) m_VisibilityWalk.PrintResult();
        // The kills and the result are read before the way back to the lobby, while this battle is
        // still the current one.
        const int kills = The<BattleManager>().BattleEnemyManager().KillNumber();
        const BattleFinishResultEnum result = The<BattleManager>().BattleFinishResult();
        std::printf("           %s, %d enemies killed\n", std::string(NameOf(result)).c_str(), kills);
        // Even a won battle fails the run if nothing was killed.
        if (kills == 0) engine::Fail("no enemy was killed");
        ReachLobby("back in the lobby");
        const double seconds = The<engine::Clock>().RealTime();
        App->Quit();
        App->Frame(1 / 60.f);
        return seconds;
    }

private:
    // Adds the named heroes to the teams of the stage. For missions they get a higher level, because players reach
    // missions later.
    static void SendTeam(int stageId, std::vector<int> heroes)
    {
        auto& all = The<NewRoleManager>();
        const auto* mission = engine::Rows<DRDailyMissionStage>().Find(stageId);
        // Only a mission without named heroes gets this pair.
        if (mission && heroes.empty()) heroes = {HeroId::Daric, HeroId::Julia};
        const auto* stage = engine::Rows<DRChapterStage>().Find(stageId);
        if (stage) heroes.insert(heroes.begin(), HeroId::Daric); // Daric gets the level of the stage's lent hero
        for (const int hero : heroes) {
            UnlockHero(hero);
            for (const int team : TeamsFor(stageId)) JoinTeam(hero, team);
            // If the id is in neither table, the hero still joins the teams but keeps the present
            // level.
            if (!mission && !stage) continue;
            // A mission with Order 4 asks for level 10 + 3 * 4 = 22. A chapter stage takes the
            // second value of its first TryRole entry.
            const int level = mission ? 10 + 3 * mission->Order : stage->TryRole.at(0).at(1);
            // Never lowers a level: a hero at 30 stays at 30 when 22 is asked for.
            SetLevel(hero, std::max(all.GetDBRoleInfo(hero)->roleLevel, level));
        }
        all.LoadText(all.ModuleText()); // loading the saved text again unlocks the skills for the heroes' new levels
    }

    PictureTimes m_Pictures;
    VisibilityWalk m_VisibilityWalk;
    engine::Scope m_Scope;
    int m_Frame = 0;            // frames since the current wait began
    int m_FinishFormFrames = 0; // frames since the finish form opened
};

}

int PlayBattle(engine::RunOptions options, int stageId, PictureTimes pictures, double* played,
               const std::vector<int>& heroes)
{
    try {
        const double seconds = SelfPlayer(std::move(options), pictures).Play(stageId, heroes);
        // Written only after a complete run; reaching Until or failing leaves the caller's value
        // unchanged.
        if (played) *played = seconds;
        return 0;
    } catch (const Enough&) {
        // Enough does not derive from std::exception, so without its own handler it would leave
        // this function.
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}

}
