#include "engine/app/texts.h"
#include "game/core/form_ids.h"
#include "game/core/scene_events.h"
#include "game/core/test_component.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/go_to.h"
#include "game/lobby/ready_data.h"
#include "game/lobby/substitutes.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/run/procedures.h"
#include "game/save/views/daily_mission_view.h"
#include "tests/game/data/put_rows.h"
#include "tests/game/lobby/won_stages.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

static const std::string Form = "MenuReadyBattleForm.";

// Starts with an empty team, fills it and enters the battle. Before that, tries everything that the page must refuse.
TEST(ReadyBattle, EmptyTeamIsRefused)
{
    TestGame game;
    auto& roles = The<NewRoleManager>();
    const auto team = [&] { return roles.GetTeam(0).HeroIdsBySlot(); };
    const auto isLibOpen = [&] { return game.At("MenuReadyBattleForm").PageIndex("SelectRoleCtrl") == 1; };
    int battles = 0;
    engine::Scope events;
    events.On<EnterToBattle>([&](const auto&) { ++battles; });

    roles.RewardRoleUnlock(1007, "");
    roles.RemoveFromTeam(1001, 0);
    roles.RemoveFromTeam(1007, 0);
    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    game.Press(Form + "BottomPanel.BattleBtn");
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::CommonConfirmTipsForm));

    EXPECT_EQ(game.At(Form + "BottomPanel").PageIndex("isEmpty"), 1);
    game.Run(3);                                          // the tip has faded out
    game.Press(Form + "TeamPanel.RoleSelectList.Role_4"); // the stage locks this position of the team: shows a tip
    game.Run(0.1f);
    EXPECT_EQ(game.At("TipsForm.inexactEnunciation.content").Text(),
              engine::Text("text_chapter_2_prompt_shut", GetDRChapterStage(1011).BattleRoleLimited));
    EXPECT_FALSE(isLibOpen());
    game.Press(Form + "TeamPanel.RoleSelectList.Role_0");
    EXPECT_TRUE(isLibOpen());
    game.Press(Form + "RoleLibPanel.RoleLibList.Role_1007");
    Press(Form + "RoleLibPanel.RoleLibList.0"); // second tap of a double tap: must not choose the next hero
    EXPECT_EQ(team(), (std::vector{1007, 0, 0, 0, 0}));
    game.Run(0.4f);
    game.Press(Form + "RoleLibPanel.RoleLibList.Role_1001");
    EXPECT_EQ(team(), (std::vector{1007, 1001, 0, 0, 0}));
    game.Press(Form + "TeamPanel.RoleSelectList.Role_0"); // removes the hero; the slot stays empty for now
    EXPECT_EQ(team(), (std::vector{0, 1001, 0, 0, 0}));
    game.Press(Form + "ReturnBtn");
    Press(Form + "ReturnBtn"); // second tap of a double tap: must not close the page, too
    EXPECT_FALSE(isLibOpen());
    EXPECT_TRUE(game.At("MenuReadyBattleForm").IsShown());

    game.Press(Form + "BottomPanel.BattleBtn"); // the game asks whether to fill the free position in the team
    game.Run(0.3f);
    game.Press("CommonConfirmTipsForm.window.btnConfirm");
    game.Run(0.3f);
    EXPECT_TRUE(isLibOpen());
    game.Press(Form + "BottomPanel.BattleBtn");
    game.Run(0.3f);
    EXPECT_EQ(battles, 0);
    game.Press("CommonConfirmTipsForm.window.btnCancel");
    game.RunTo<ProcedureBattle>();
    EXPECT_EQ(battles, 1);
}

// With two teams, the tip names the empty one. The page of the next battle shows its normal buttons again.
TEST(ReadyBattle, SecondTeamDoesNotChangeTheNextPage)
{
    TestGame game;
    const VOStageInfo stage = The<ChapterManager>().GetVOStageInfo(1011);
    game.Open(UIFormId::MenuReadyBattleForm, MenuReadyBattleFormData{BattleModeEnum::STORY, stage});
    game.Run(1);
    The<NewRoleManager>().AddToTeam(1001, 2);
    game.Press(Form + "BottomPanel.NextTeamBtn");
    EXPECT_EQ(game.At(Form + "BottomPanel").PageIndex("isEmpty"), 1) << "the first team is empty";
    game.Press(Form + "BottomPanel.BattleBtn");
    EXPECT_EQ(game.At("TipsForm.inexactEnunciation.content").Text(), "First team: At least one hero has to go.");
    game.Press(Form + "ReturnBtn");
    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    game.Press(Form + "BottomPanel.BattleBtn");
    game.RunTo<ProcedureBattle>();
}

// Heroes move to free slots before the slots beyond the stage's limit are emptied.
TEST(ReadyBattle, HeroesMoveToFreePlaces)
{
    TestGame game;
    auto& roles = The<NewRoleManager>();
    roles.RewardRoleUnlock(1007, "");
    roles.LoadText([&] {
        std::string saved = roles.ModuleText();
        const auto at = saved.find('[', saved.find("\"CurrentTeamRoleIdList\""));
        return saved.replace(at, saved.find(']', at) + 1 - at, "[0, 1007, 0, 0, 1001]");
    }());
    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    EXPECT_EQ(roles.GetTeam(0).HeroIdsBySlot(), (std::vector{1007, 1001, 0, 0, 0}));

    game.Press(Form + "RewardsPanel.RewardsList.0");
    game.Run(0.3f);
    EXPECT_EQ(game.At("PropInfoForm.normalPanel.name").Text(), "Bills");
    EXPECT_EQ(game.At("PropInfoForm.normalPanel.number").Text(), "You have: 0");
    game.Press("PropInfoForm.bg");
    game.Run(0.3f);

    auto& scene = Edit(GetDRChapterStage(1011).SceneConfigId);
    const int street = std::exchange(scene, 999); // 999: an unknown scene
    game.Press(Form + "BottomPanel.BattleBtn");   // no other hero can join, so the battle starts at once
    game.Run(1);
    EXPECT_TRUE(game.TakeError("999"));
    scene = street;
    game.Press(Form + "BottomPanel.BattleBtn");
    game.RunTo<ProcedureBattle>();
}

// A new player has one hero, and the stage lends another.
TEST(ReadyBattle, LentHeroIsShown)
{
    TestGame game;
    const std::string slot = Form + "TeamPanel.RoleSelectList.Role_";
    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    EXPECT_EQ(game.At(slot + "0.ShowRole.RoleNameText").Text(), "Daric");
    EXPECT_FALSE(game.At(slot + "1.AddRole.SelectText").IsShown()); // no hero can be added
    EXPECT_EQ(game.At(slot + "3.ShowRole.RoleNameText").Text(), "Julia");
    EXPECT_EQ(game.At(slot + "3.ShowRole.LevelText").Text(), "5");
    EXPECT_EQ(game.At(slot + "4").PageIndex(), 2);
    game.Press(slot + "3"); // a lent hero cannot be removed
    EXPECT_EQ(game.At("TipsForm.inexactEnunciation.content").Text(), "Julia joins you on this street.");
    EXPECT_EQ(game.At("MenuReadyBattleForm").PageIndex("SelectRoleCtrl"), 0);

    The<NewRoleManager>().RewardRoleUnlock(1007, ""); // now the player owns this hero
    game.Press(Form + "ReturnBtn");
    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    EXPECT_TRUE(game.At(slot + "1.AddRole.SelectText").IsShown());
    EXPECT_EQ(game.At(slot + "3").PageIndex(), 2);
}

// When all stages are won, the map's button is disabled, but tasks can still lead to stages.
TEST(ReadyBattle, TasksOpenStagesWhenAllAreWon)
{
    TestGame game;
    WinAllBefore(0);
    game.ClearLobby();
    The<engine::Forms>().Open(UIFormId::SurviveWayForm); // this page leads to other pages and stays open below them
    game.Run(0.5f);
    EXPECT_TRUE(GoTo(Jump::Map, {}));
    game.Run(1);
    ASSERT_TRUE(The<engine::Forms>().Find(UIFormId::MenuReadyBattleForm));
    Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    ASSERT_TRUE(game.RunUntil([&] { return game.App->Procedures().IsIn<ProcedureBattle>(); }));
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::SurviveWayForm));
}

// Each stage and mission has a description. A hard stage has its own only if its boss differs from that of the normal
// stage.
TEST(ReadyBattle, ShowsDescription)
{
    TestGame game;
    const auto shown = [&](BattleModeEnum mode, const VOStageInfo& stage) {
        game.Open(UIFormId::MenuReadyBattleForm, MenuReadyBattleFormData{mode, stage});
        game.Run(0.5f);
        const std::string text = game.At(Form + "TitlePanel.DescText").Text();
        for (const UIFormId form : {UIFormId::BattleTeachingForm, UIFormId::MenuReadyBattleForm})
            The<engine::Forms>().Close(form);
        game.Run(0.5f);
        return text;
    };
    const auto chapter = [&](int stageId) {
        return shown(BattleModeEnum::CHAPTER, The<ChapterManager>().GetVOStageInfo(stageId));
    };
    EXPECT_EQ(chapter(1051), engine::Text("text_des_stage_1_5"));
    EXPECT_EQ(chapter(1052), engine::Text("text_des_stage_1_5_hard"));
    EXPECT_EQ(chapter(1062), engine::Text("text_des_stage_1_6"));
    EXPECT_EQ(shown(BattleModeEnum::SPIDER, VOStageInfo(VODailyMissionStageInfo(GetDRDailyMissionStage(100001), 1))),
              engine::Text("text_Dailycopy_des_10002"));

    const auto& texts = The<engine::Texts>();
    for (const auto* stage : GetDRChapterStageList()) {
        const std::string key = engine::Format("text_des_stage_{0}_{1}", stage->Chapter, stage->StageNumber);
        EXPECT_TRUE(texts.Has(key) || stage->Id == The<game::Test::TestComponent>().TEST_STAGE_ID) << key;
    }
}

// The strength of the gun depends on the average level of its team. The heroes of the team shoot, too.
TEST(ReadyBattle, GunsTeamIsAdvisedByLevel)
{
    TestGame game;
    constexpr auto Gun = BattleModeEnum::MINIGUN;
    const int team = TeamFor(300001);
    SetLevel(1001, 20);
    SetLevel(1007, 12);
    SetLevel(1004, 1);
    JoinTeam(1001, team);
    EXPECT_TRUE(FindSubstitutes(Gun, {}, {team}).empty()) << "both would weaken the gun";
    EXPECT_FALSE(FindWeakeningHero(Gun, {team}));
    JoinTeam(1007, team);
    EXPECT_FALSE(FindWeakeningHero(Gun, {team})) << "hero 1007 makes the team stronger";
    JoinTeam(1004, team);
    EXPECT_EQ(FindWeakeningHero(Gun, {team}).value_or(VONewRoleInfo{}).RoleId, 1004);

    const VOStageInfo stage(VODailyMissionStageInfo(GetDRDailyMissionStage(300001), 1));
    game.Open(UIFormId::MenuReadyBattleForm, MenuReadyBattleFormData{Gun, stage});
    EXPECT_EQ(game.At(Form + "TitlePanel.DescText").Text(), "[color=gold]The gun is stronger without Daisy.[/color]");
    The<NewRoleManager>().RemoveFromTeam(1004, team);
    game.Run(0.1f);
    EXPECT_EQ(game.At(Form + "TitlePanel.DescText").Text(), stage.StageDesc);
}
