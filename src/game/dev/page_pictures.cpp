/*
 * Plays the game by itself and saves pictures of its pages under build/pictures. DrawPages picks
 * one of three courses by name: the guide for new players, the pages around battles of several
 * modes, or the lobby of an advanced player. They share Photographer, which adds saving to Player,
 * and let the game run before most pictures so that pages can open and settle. The order of the
 * steps matters, because progress made in one step stays in the game for the next.
 */
#include "game/dev/page_pictures.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/gui/widget.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/finish/finish_data.h"
#include "game/core/engine_names.h"
#include "game/core/enums/heroes.h"
#include "game/core/enums/teams.h"
#include "game/core/guide_events.h"
#include "game/core/queries.h"
#include "game/core/scene_events.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/dev/follow_guide.h"
#include "game/dev/player.h"
#include "game/dev/press.h"
#include "game/dev/sample_player.h"
#include "game/dev/self_play.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/new_guide_manager.h"
#include "game/lobby/ready_data.h"
#include "game/meta/items/item_manager.h"
#include "game/run/game_entry.h"
#include "game/save/views/daily_mission_view.h"

#include <cstdio>

namespace game {

namespace {

class Photographer : public Player {
public:
    using Player::Player;

    void Save(const std::string& name) const
    {
        const std::string file = "build/pictures/" + name + ".png";
        if (!App->SavePicture(file)) engine::Fail("{0} cannot be drawn", file);
        std::printf("%s\n", file.c_str());
    }
    void PressAndSave(const std::string& path, const std::string& picture)
    {
        Press(path);
        Run(1.5f);
        Save(picture);
    }
    void SaveOpened(const std::string& name) // saves a picture of each automatically opened form, from the top down
    {
        Run(1.5f);
        Save(name);
        // The condition closes a form before each round, so picture `i` shows what was visible
        // after `i` forms were closed. The first picture has no number.
        for (int i = 1; CloseFormOverLobby(); ++i) {
            Run(1);
            Save(Format("{0}_{1}", name, i));
        }
    }
};

engine::RunOptions ForPages() { return WithPictures(Headless(), 720, 1440); }

void WinAllStages()
{
    // All stages of difficulty 1 are passed before the first of difficulty 2.
    for (const int difficulty : {1, 2}) {
        for (const DRChapterStage* stage : engine::Rows<DRChapterStage>().All()) {
            if (stage->StageDifficulty == difficulty) The<ChapterManager>().StagePass(stage->Id);
        }
    }
}

// Draws each step of the guide for new players. Battles are won at once. After the step `Farewell` the guide leads to
// no battle, so all stages are won then: later hints can wait for any of them.
void DrawGuide()
{
    engine::RunOptions options = ForPages();
    options.Begin = GameEntry::Begin;
    Photographer player(std::move(options));
    player.WaitFor("the guide", [] { return IsGuideOn.HasHandler(); });
    const auto& guide = The<NewGuideManager>();
    bool hasWonAll = false;
    for (int quiet = 0; guide.WillGuideId() > 0;) { // quiet: half seconds without a guide step
        player.Run(0.5f);
        if (!hasWonAll && guide.IsComplete(NewGuideId::Farewell)) {
            WinAllStages();
            hasWonAll = true;
        }
        CloseInstructions();
        auto& forms = The<engine::Forms>();
        if (forms.Find(UIFormId::PlotForm)) Press("PlotForm.bg");
        // Noted before the calls below, because finishing a battle, leaving its result or
        // following the guide can change the page.
        const bool isLobby = IsLobbyOpen();
        if (forms.Find(UIFormId::BattleForm))
            The<BattleManager>().BattleFinish(BattleFinishResultEnum::MISSION_SUCESS);
        // Both are called in every round, in this order; joining them with || would skip
        // FollowGuide after a finish form was left.
        const bool isLeaving = LeaveFinishForm(), isLed = FollowGuide();
        quiet = isLed || isLeaving ? 0 : quiet + 1;
        // Acts after more than four quiet rounds in the lobby. Each such round closes one form
        // over it, and only when there is none left is the main page opened.
        if (isLobby && quiet > 4 && !CloseFormOverLobby()) // most steps begin on this page
            forms.Open(UIFormId::MenuForm, MenuPanelIndexEnum::MenuMain);
        // Each round runs half a second, so the guide may rest for about 40 seconds before this
        // counts as a stop.
        if (quiet > 80) engine::Fail("the guide stops at step {0}", guide.WillGuideId());
        // A step that takes several rounds writes the same file again, so its last picture
        // remains.
        if (isLed) player.Save(Format("guide_{0}", guide.WillGuideId()));
    }
}

// Draws the page before a battle of each mode, and the pages after a defeat and a victory.
void DrawModes()
{
    Photographer player(ForPages());
    player.WaitForLobby();
    player.ClearLobby();
    for (const int hero : {HeroId::Daisy, HeroId::Julia, HeroId::Omega, HeroId::Carl}) UnlockHero(hero);
    JoinTeam(HeroId::Carl, TeamId::StoryGuards);
    JoinTeam(HeroId::Julia, TeamId::StorySearchers);
    auto& forms = The<engine::Forms>();
    for (const int id : {1031, 100002, 200002, 300001, 400002, 500001}) {
        // An id in the table of daily missions gets its stage from that row; for other ids the
        // ChapterManager supplies it.
        const auto* mission = engine::Rows<DRDailyMissionStage>().Find(id);
        const VOStageInfo stage =
            mission ? VOStageInfo(VODailyMissionStageInfo(*mission, 1)) : The<ChapterManager>().GetVOStageInfo(id);
        const BattleModeEnum mode = ModeOf(id);
        forms.Open(UIFormId::MenuReadyBattleForm, MenuReadyBattleFormData{mode, stage});
        player.Run(0.6f);
        // The hint may take a moment to appear, hence the run before. The condition closes
        // instructions each time it is checked, until the hint is gone.
        player.WaitFor("the hint", [&] {
            CloseInstructions();
            return !forms.Find(UIFormId::BattleTeachingForm);
        });
        player.Save(Format("mode_{0}_before", int(mode)));
        forms.Close(UIFormId::MenuReadyBattleForm);

        EnterStage(id);
        int frame = 0;
        // Modes differ in the form they show in battle, so any of the three counts as the
        // beginning. ActInBattle is called on each check with a rising number until then.
        player.WaitFor("the battle", [&] {
            ActInBattle(frame++);
            return forms.Find(UIFormId::BattleForm) || forms.Find(UIFormId::BattleMiniGunForm) ||
                   forms.Find(UIFormId::BattleStoryForm);
        });
        player.Run(3);
        for (const auto& [result, name] : {std::pair{BattleFinishResultEnum::ROLE_ALL_DEAD, "lost"},
                                           {BattleFinishResultEnum::MISSION_SUCESS, "won"}}) {
            // The result page is opened directly with a chosen result, so one battle serves for
            // both the defeat and the victory.
            forms.Open(UIFormId::FinishForm, FinishFormData{result, stage});
            player.Run(4);
            player.Save(Format("mode_{0}_{1}", int(mode), name));
            forms.Close(UIFormId::FinishForm);
            player.Run(0.2f);
        }
        Fire(BackToMenu{});
        player.WaitForLobby();
        player.ClearLobby();
    }
}

class AdvancedPlayer : public Photographer {
public:
    // The sample is written once here and not in Enter, so a second Enter continues with the
    // progress of the first.
    AdvancedPlayer() { WriteSamplePlayer("content/samples/player", Folder()); }
    void Enter(engine::DateTime date = {2024, 5, 1, 10}) // starts or restarts the game
    {
        // Ends the old game before the new one starts, since both would use the same global
        // services.
        App = nullptr;
        engine::RunOptions options = ForPages();
        options.Date = date;
        Start(std::move(options));
        WaitForLobby();
    }
};

// Draws the lobby of an advanced player in three situations: all stages won, no items left, back after a month.
void DrawReturn()
{
    {
        AdvancedPlayer winner;
        winner.Enter();
        WinAllStages();
        // Restarts the game, so that the lobby opens for a player who has already won all stages.
        winner.Enter();
        winner.SaveOpened("return_won");
    }
    {
        AdvancedPlayer spender;
        spender.Enter();
        for (const DRItem* item : engine::Rows<DRItem>().All())
            The<ItemManager>().RemoveItemHas(item->Id, "pictures");
        spender.SaveOpened("return_poor");
        for (const char* tab : {"relic", "adventure", "shop", "role"})
            spender.PressAndSave(std::string("MenuForm.bottomCom.") + tab, std::string("return_poor_") + tab);
        spender.PressAndSave("RoleForm.List.unlockedList.Role_1001", "return_poor_daric");
    }
    AdvancedPlayer traveller;
    traveller.Enter({2024, 6, 5, 19});
    traveller.SaveOpened("return_month");
    traveller.PressAndSave("MenuForm.main.offLine", "return_month_patrol");
}

}

int DrawPages(engine::Arguments arguments)
{
    // Only a single argument counts as a name; none or several lead to the error below.
    const std::string name = arguments.size() == 1 ? arguments[0] : "";
    if (name == "guide")
        DrawGuide();
    else if (name == "modes")
        DrawModes();
    else if (name == "return")
        DrawReturn();
    else
        engine::Fail("pages guide, pages modes or pages return");
    return 0;
}

}
