#include "engine/app/values.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/queries.h"
#include "game/core/scene_events.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/dev/sample_player.h"
#include "game/dev/self_play.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/new_guide_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/save/views/role_view.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

#include <filesystem>
#include <map>
#include <set>

using namespace game;
using engine::The;

namespace {

constexpr int Daric = 1001;
const std::string Guide = "NewGuideForm.window";

// A new player who only presses what the guide shows, and closes pages that open automatically.
class Newcomer {
public:
    Newcomer() { Begin(); }

    TestGame& Game() { return *m_Game; }
    void StartAgain() // ends the game and starts it again with the same saves
    {
        m_Game = nullptr;
        Begin();
    }
    // Plays until the condition is true. False: for a long time the guide did not show what to do.
    bool Play(const std::function<bool()>& condition, const std::function<void()>& afterStep = {})
    {
        constexpr float Timeout = 40;
        float idleSeconds = 0;
        for (;;) {
            m_Game->Run(0.5f);
            if (condition()) return true;
            CloseInstructions();
            if (The<engine::Forms>().Find(UIFormId::PlotForm)) game::Press("PlotForm.bg");
            const bool isLobby = IsLobbyOpen();
            if (The<engine::Forms>().Find(UIFormId::BattleForm)) The<BattleManager>().BattleFinish(Result);
            const bool isLeaving = LeaveFinishForm(), hasFollowed = FollowGuide();
            idleSeconds = hasFollowed || isLeaving ? 0 : idleSeconds + 0.5f;
            if (isLobby && idleSeconds > 2) CloseFormOverLobby();
            if (idleSeconds > Timeout) return false;
            if (hasFollowed && afterStep) afterStep();
        }
    }

    BattleFinishResultEnum Result = BattleFinishResultEnum::MISSION_SUCESS;

private:
    void Begin()
    {
        m_Game = std::make_unique<TestGame>(TestGameOptions{.DataFolder = m_Folder.Path, .IsGuided = true});
        m_Game->RunUntil([] { return IsGuideOn.HasHandler(); });
    }

    engine::TemporaryFolder m_Folder;
    std::unique_ptr<TestGame> m_Game;
};

bool IsGuideFinished() { return The<NewGuideManager>().IsComplete(NewGuideId::Farewell); }

void ExpectTrained()
{
    const DBNewRoleInfo& daric = *The<NewRoleManager>().GetDBRoleInfo(Daric);
    EXPECT_GE(daric.roleLevel, 3);
    EXPECT_GE(daric.weaponInfo->weaponLevel, 2);
    EXPECT_TRUE(The<ChapterManager>().IsStagePassed(1051));
    EXPECT_FALSE(The<ChapterManager>().IsStagePassed(1061));
}

// When only one button can be pressed, the hole in the mask shows the whole button.
void ExpectWholeButton()
{
    const int step = The<NewGuideManager>().WillGuideId();
    if (!The<engine::Forms>().Find(UIFormId::NewGuideForm) || WidgetAt(Guide).PageIndex("CtrlMask") != 0) return;
    engine::Widget& hole = WidgetAt(Guide + ".mask.pointCircle");
    if (!hole.IsShown()) return;
    engine::Widget& button = WidgetAt(engine::Join(GetDRNewGuide(step).GuideShowTargetPath, "."));
    for (const engine::Vec2 corner : {engine::Vec2{0, 0}, {0, button.Height()}, {button.Width(), button.Height()}}) {
        const engine::Vec2 position = button.PointIn(hole, corner);
        const float x = 2 * position.X / hole.Width() - 1, y = 2 * position.Y / hole.Height() - 1;
        EXPECT_LE(x * x + y * y, 1) << "step " << step;
    }
}

// Widgets that Daric's text mentions at some steps, besides the button to press.
const std::map<int, std::vector<std::string>> Topics{
    {20002,
     {"MenuReadyBattleForm.MonsterPanel.MonsterList", "MenuReadyBattleForm.RewardsPanel.RewardsList",
      "MenuReadyBattleForm.TeamPanel.RoleSelectList.Role_0"}},
    {60004,
     {"RoleEquipCultivateForm.rolePanel.roleInfoPanel.propertyList",
      "RoleEquipCultivateForm.rolePanel.roleInfoPanel.level"}},
    {60006, {"MenuReadyBattleForm.TeamPanel.RoleSelectList.Role_3"}}, // the lent hero
    {62005, {"RoleEquipCultivateForm.armsPanel.values"}},
    {62007, {"MenuReadyBattleForm.MonsterPanel.MonsterList"}},
    {120002, {"OffLineRewardForm.receiveBtn", "OffLineRewardForm.closeBtn"}},
    {120003, {"MenuReadyBattleForm.MonsterPanel.BossInfo"}},
};

// On every screen, Daric's picture and text do not cover the button to press or the widgets that the text mentions.
void ExpectUncoveredPage(TestGame& game)
{
    const auto& guide = The<NewGuideManager>();
    if (!The<engine::Forms>().Find(UIFormId::NewGuideForm) || !WidgetAt(Guide + ".mask.pointCircle").IsShown())
        return;
    std::vector<std::string> parts{engine::Join(GetDRNewGuide(guide.WillGuideId()).GuideShowTargetPath, ".")};
    if (const auto topic = Topics.find(guide.WillGuideId()); topic != Topics.end())
        parts.insert(parts.end(), topic->second.begin(), topic->second.end());
    auto& gui = The<engine::Gui>();
    for (const float height : {1280.f, 1440.f, 1560.f, 1600.f}) {
        gui.SetWindow({720, height});
        game.Frames(2);
        for (const std::string& path : parts) {
            const engine::Widget& part = WidgetAt(path);
            for (const char* name : {".dialogBox", ".role"}) {
                const engine::Widget& speech = WidgetAt(Guide + name);
                const engine::Vec2 corner = speech.PointIn(gui.Root()), other = part.PointIn(gui.Root());
                const bool isBeside = corner.X >= other.X + part.Width() || other.X >= corner.X + speech.Width();
                const bool isApart = corner.Y >= other.Y + part.Height() || other.Y >= corner.Y + speech.Height();
                EXPECT_TRUE(isBeside || isApart)
                    << "step " << guide.WillGuideId() << name << " on " << path << ", height " << height;
            }
        }
    }
    gui.SetWindow({720, 1440});
    game.Frames(1);
}

}

// Follows the guide from the first start of the game until stage 1-5 is won.
TEST(Guide, LeadsNewPlayersThroughTheFirstStages)
{
    Newcomer player;
    std::set<int> steps;
    const auto count = [&] { steps.insert(The<NewGuideManager>().WillGuideId()); };
    const auto isFinished = [&] {
        ExpectWholeButton();
        ExpectUncoveredPage(player.Game());
        return IsGuideFinished();
    };
    ASSERT_TRUE(player.Play(isFinished, count)) << "stuck before " << The<NewGuideManager>().WillGuideId();
    ExpectTrained();
    EXPECT_GT(steps.size(), 15u);
}

TEST(Guide, ContinuesAfterACrashAtEachStep)
{
    Newcomer player;
    std::set<int> killed; // steps of the guide at which the game was killed
    const auto kill = [&] {
        if (!killed.insert(The<NewGuideManager>().WillGuideId()).second) return;
        if (killed.size() % 2 == 0) player.Game().Run(0.2f);
        player.StartAgain();
    };
    ASSERT_TRUE(player.Play(IsGuideFinished, kill)) << "stuck before " << The<NewGuideManager>().WillGuideId();
    ExpectTrained();
    EXPECT_GT(killed.size(), 15u);
}

// After a defeat the guide leads back to the same stage, without repeating finished lessons.
TEST(Guide, DefeatLeadsBackToTheSameStage)
{
    Newcomer player;
    auto& guide = The<NewGuideManager>();
    ASSERT_TRUE(player.Play([&] { return guide.IsComplete(NewGuideId::PASS_1_2); }));
    player.Result = BattleFinishResultEnum::ROLE_ALL_DEAD;
    int lost = 0;
    engine::Scope events;
    events.On<BackToMenu>([&] { ++lost; });
    ASSERT_TRUE(player.Play([&] { return lost == 3; })) << guide.WillGuideId();
    EXPECT_FALSE(guide.IsComplete(NewGuideId::PASS_1_3));
    EXPECT_TRUE(guide.IsComplete(60003));
    player.Result = BattleFinishResultEnum::MISSION_SUCESS;
    EXPECT_TRUE(player.Play([&] { return guide.IsComplete(NewGuideId::PASS_1_3); }));
}

// After the player gives up a battle, a hand shows the button for a new battle. Finished lessons are not repeated.
TEST(Guide, GivingUpRepeatsNoLessons)
{
    Newcomer player;
    TestGame& game = player.Game();
    auto& guide = The<NewGuideManager>();
    ASSERT_TRUE(player.Play([&] { return guide.IsComplete(20002); }));
    int frame = 0;
    game.RunUntil(
        [&] {
            ActInBattle(frame++);
            return The<engine::Forms>().Find(UIFormId::BattleForm) != nullptr;
        },
        60);
    game.Run(0.5f);
    game.Press("BattleForm.btnPause");
    game.Press("PauseForm.window.botton_pause_GiveUp");
    game.LeaveBattle();
    EXPECT_TRUE(game.RunUntil([&] { return IsLobbyOpen() && game.At("MenuForm.main.Hand").IsShown(); }));
    game.Press("MenuForm.main.beginBattle");
    game.Run(1);
    game.CloseEnemyTip();
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::NewGuideForm));
    EXPECT_TRUE(CanPress(game.At("MenuReadyBattleForm.TeamPanel.RoleSelectList.Role_0")));
}

// A step must not block the game if a page covers its button or if the hero cannot be upgraded.
TEST(Guide, NeverBlocksTheGame)
{
    Newcomer player;
    TestGame& game = player.Game();
    auto& guide = The<NewGuideManager>();
    const auto isPointing = [&] { return game.At(Guide + ".mask.pointCircle").IsShown(); };
    ASSERT_TRUE(player.Play([&] { return guide.IsRunning(20001); }));
    game.Run(1);
    EXPECT_TRUE(isPointing());
    EXPECT_FALSE(CanPress(game.At("MenuForm.main.chapterBtn")));
    game.Press(Guide + ".settings"); // the settings stay usable
    game.Run(0.5f);
    EXPECT_FALSE(isPointing());
    The<engine::Forms>().Close(UIFormId::SettingForm);
    game.Run(0.5f);
    EXPECT_TRUE(isPointing());
    game.Open(UIFormId::ChapterSelectForm); // this page covers the button of the guide's step
    game.Run(0.5f);
    EXPECT_FALSE(isPointing());
    game.Press("ChapterSelectForm.btnReturn");
    game.Run(0.5f);
    EXPECT_TRUE(isPointing());

    ASSERT_TRUE(player.Play([&] { return guide.IsRunning(20002); }));
    game.CloseEnemyTip();
    game.Run(1);
    EXPECT_TRUE(isPointing());
    game.Press("MenuReadyBattleForm.ReturnBtn"); // going back is allowed
    game.Run(1);
    EXPECT_TRUE(game.At("MenuForm.main.Hand").IsShown());

    ASSERT_TRUE(player.Play([&] { return guide.IsRunning(60002); }));
    The<ItemManager>().RemoveItemHas(int(ItemIdEnum::Bill), "test");
    game.Run(1);
    ASSERT_TRUE(FollowGuide());
    game.Run(1);
    ASSERT_TRUE(guide.IsRunning(60003));
    EXPECT_FALSE(CanPress(game.At("RoleEquipCultivateForm.backBtn")));
    game.Run(31);
    game.Press("RoleEquipCultivateForm.backBtn");
    game.Press("MenuForm.bottomCom.battle");
    game.Run(1);
    EXPECT_TRUE(game.At("MenuForm.main.Hand").IsShown()); // points to the next battle, which earns the missing money
    EXPECT_EQ(guide.WillGuideId(), 60006);
}

// A hint about heroes does not block the button for the next battle; the guide continues after that battle.
TEST(Guide, HintAboutHeroesCanBeSkipped)
{
    Newcomer player;
    TestGame& game = player.Game();
    auto& guide = The<NewGuideManager>();
    ASSERT_TRUE(player.Play([&] { return guide.IsRunning(60001); }));
    game.Run(1);
    game.Press("MenuForm.main.beginBattle");
    game.Run(1);
    game.CloseEnemyTip();
    game.Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
    ASSERT_TRUE(player.Play([&] { return guide.IsComplete(NewGuideId::PASS_1_3); }));
    EXPECT_FALSE(guide.IsComplete(60003));
    EXPECT_TRUE(player.Play(IsGuideFinished)) << "stuck before " << guide.WillGuideId();
}

// The hint about "Heroes" waits while the player looks into the bag.
TEST(Guide, CoveredHintBlocksNothing)
{
    constexpr int HeroesHint = 60001;
    Newcomer player;
    ASSERT_TRUE(player.Play([] { return The<NewGuideManager>().IsRunning(HeroesHint); }));
    TestGame& game = player.Game();
    game.Open(UIFormId::BackpackForm);
    game.Run(1);
    game.Press("BackpackForm.main.list.0");
    game.Run(0.2f);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::PropInfoForm));
    EXPECT_TRUE(The<NewGuideManager>().IsRunning(HeroesHint));
}

// A restart or a defeat completes a hint that the guide has shown, but not a hint that waits for a stage.
TEST(Guide, HintWaitsForItsStage)
{
    constexpr int ShopHint = 140001, Stage = 1011;
    TestGame game;
    auto& guide = The<NewGuideManager>();
    Edit(GetDRNewGuide(ShopHint)).StartGuideCondition = {{"StagePass", "1", std::to_string(Stage)}};
    guide.CompleteGuide(NewGuideId::FIRST_CHARGE_CLOSE);
    guide.CheckResetGuide();
    EXPECT_EQ(guide.WillGuideId(), ShopHint);
    EXPECT_FALSE(guide.IsComplete(ShopHint));
    The<ChapterManager>().StagePass(Stage);
    guide.CheckResetGuide();
    EXPECT_TRUE(guide.IsComplete(ShopHint));
}

// For a save that is older than the guide, the steps of all won stages are completed.
TEST(Guide, SkipsStepsOfWonStages)
{
    struct {
        int Won, Next;
    } cases[] = {{1011, 20001}, {1031, 150001}, {1051, 130001}, {2051, 0}};
    for (const auto& it : cases) {
        SCOPED_TRACE(it.Won);
        const engine::TemporaryFolder folder;
        {
            TestGame game({.DataFolder = folder.Path});
            for (const DRChapterStage* stage : GetDRChapterStageList()) {
                The<ChapterManager>().StagePass(stage->Id);
                if (stage->Id == it.Won) break;
            }
        }
        std::filesystem::remove(folder.Path + "/NewGuide.txt");
        std::filesystem::remove(folder.Path + "/NewGuide.txt.old");
        TestGame game({.DataFolder = folder.Path, .IsGuided = true});
        game.RunUntil([] { return IsGuideOn.HasHandler(); });
        EXPECT_EQ(The<NewGuideManager>().WillGuideId(), it.Next);
        EXPECT_TRUE(game.RunUntil(IsLobbyOpen));
    }
}
