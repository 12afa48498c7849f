#include "engine/app/texts.h"
#include "game/core/scene_events.h"
#include "game/core/setting_manager.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/scene_chapter.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

TEST(Lobby, ButtonsLeadWhereTheySay)
{
    TestGame game;
    EXPECT_EQ(game.At("MenuForm").Page("SwitchPanel"), 1);
    game.Press("MenuForm.bottomCom.role"); // locked: a tip, and nothing changes
    EXPECT_EQ(game.At("MenuForm.bottomCom.battle").Page(), 2);
    EXPECT_FALSE(game.At("MenuForm.main.switchDiff").IsVisible());
    game.Press("MenuForm.main.chapterBtn");
    game.Run(0.3f);
    EXPECT_EQ(game.At("ChapterSelectForm.chapterList").Count(), 2);
    EXPECT_EQ(game.At("ChapterSelectForm.chapterList.1").Page(), 2);
    game.Press("ChapterSelectForm.btnReturn");

    for (int stage = 1011; stage <= 1101; stage += 10) The<ChapterManager>().StagePass(stage);
    Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    game.RunTo<ProcedureBattle>();
    Fire(BackToMenu{});
    game.RunTo<ProcedureChangeSceneBattleToMenu>();
    ASSERT_TRUE(game.ToLobby());
    game.Run(0.5f);
    EXPECT_EQ(game.At("MenuForm.main.beginBattle").Page(), 0); // "next"
    game.Press("MenuForm.main.beginBattle");
    game.Run(2.5f);
    EXPECT_EQ(game.At("MenuForm.main.beginBattle").Page(), 1);
    EXPECT_EQ(The<ChapterManager>().Scene().ChapterIndex(), 2);
    game.Press("MenuForm.main.switchDiff.normal"); // the hard one
    game.Run(1);
    EXPECT_EQ(The<ChapterManager>().m_SelectDiff, 2);
}

TEST(Lobby, SettingsChangeAndANewLanguageStartsAnew)
{
    TestGame game;
    game.Press("MenuForm.main.top.top.settingBtn");
    game.Run(0.3f);
    game.Press("SettingForm.window.settingPanel_1.musicToggle");
    game.Press("SettingForm.window.settingPanel_1.fpsBtnHigh");
    EXPECT_FALSE(The<SettingManager>().IsMusicActive());
    EXPECT_EQ(game.App->FrameRate(), 60);
    EXPECT_EQ(game.At("SettingForm.window.settingPanel_1").Page("frame"), 0);
    game.Press("SettingForm.window.settingPanel_1.changeLanguage");
    game.Run(0.3f);
    game.Press("SettingForm.changeLanguagePanel.panel.list.1");
    game.Run(0.3f);
    game.Press("CommonConfirmTipsForm.window.btnConfirm");
    game.Run(0.3f);
    ASSERT_TRUE(game.ToLobby());
    EXPECT_EQ(engine::Text("text_settings_title"), "设置");
}
