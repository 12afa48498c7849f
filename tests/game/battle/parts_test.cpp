/*
 * Tests the building blocks of a battle apart from the real modes: phases, parts, cutscenes, the
 * count-down and instructions. Two small modes defined here, TwoLayers and PreludeBattle, take the
 * place of a running battle through InitBattle and record what they were told, so that a test can
 * wait for it. The remaining tests play the first fight of a new player, with the guide either
 * imitated by handlers or really running. Many checks look at whether the clock is paused, since
 * pages before and during a fight stop it.
 */
#include "engine/app/settings.h"
#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "engine/motion/timeline.h"
#include "engine/world/world.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/control/battle_phases.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/population/monster_born_info.h"
#include "game/battle/queries.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/queries.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "game/dev/steer.h"
#include "game/lobby/new_guide_manager.h"
#include "game/save/views/role_view.h"
#include "tests/game/battle/battle_game.h"
#include "tests/pack/folder.h"

using namespace battles;

namespace {

// A battle of two layers in one scene. Each layer has three enemies to kill; the last one is a boss.
struct TwoLayers : BattleModeBase {
    // Number of the current layer. Preload raises it, so it is 0 before the first layer and the
    // test sees a new layer as soon as loading starts.
    int Layer = 0;
    bool IsCleared = false;

    TwoLayers() : BattleModeBase(BattleModeEnum::CHAPTER) {}
    void InitLogic() override { StartPhases<BattlePhasePreload, BattlePhaseBattle, BattlePhaseFinish>(); }
    void Preload(LoadGate& gate) override
    {
        EnemyPlan enemies;
        // Two normal enemies in the first wave and one elite enemy in the second: the three that
        // have to be killed. Each library list has one entry per wave, empty where that kind isn't
        // needed.
        enemies.Waves = {{2}, {0, 1}};
        enemies.NormalLibraries = {{{1101, 100}}, {}};
        enemies.EliteLibraries = {{}, {{4101, 100}}};
        // Only enemies of the waves count towards the goal; those that the trigger "Gate" spawns
        // do not.
        enemies.Rule = EnemyPlan::KillRule::WaveEnemies;
        enemies.Triggers = {{"Gate", "1", "0"}};
        enemies.TriggerLibraries = {{{1101, 100}}, {}};
        auto scene = The<SceneConfigComponent>().GetChapterModeSceneConfig(101).baseInfo.commonInfo;
        // The scene is a copy, so the changed camera stays out of the configuration. It lets the
        // test see that the second layer uses its own settings.
        if (++Layer == 2) scene.cameraPosType = CameraPosType::LEFT;
        // Must be reset for each layer, or the second fight would be over as soon as it began.
        IsCleared = false;
        BeginPart(scene, enemies);
        // Registered again for each layer, in the scope of the part. If the first handler lived
        // on, the second start would be counted twice and FightStarts would be 3 instead of 2.
        m_PartScope.On<BattleStartedResponseEventArgs>([this] { ++FightStarts; });
        // The team is placed once and walks on into the second layer, where the test still expects
        // one living hero.
        if (Layer == 1) PlaceTeam(gate, {std::make_shared<VONewRoleInfo>(1001, 10, 1, 1, 0, 1)});
        BattleEnemyManager().CreateFirstGroup();
    }
    bool IsFightOver() const override { return IsCleared || IsBattleFinish(); }
    void OnAllEnemiesDead() override
    {
        IsCleared = true;
        if (Layer == 2) BattleFinish(BattleFinishResultEnum::MISSION_SUCESS);
    }
    // Leads from a won layer back to loading, which makes the loop over the layers. In all other
    // cases void leaves the order to the list given to StartPhases.
    std::type_index PhaseAfter(std::type_index phase) const override
    {
        const bool goesOn = phase == typeid(BattlePhaseBattle) && !IsBattleFinish();
        return goesOn ? typeid(BattlePhasePreload) : typeid(void);
    }
    int FightStarts = 0; // number of fights started; too high if a layer's handler outlives the layer
};

TEST(BattleParts, PartsFollowEachOtherInOneBattle)
{
    BattleGame game;
    game.SetBattleRow(1, OneWave);
    game.Fight(1011);
    auto newBattle = std::make_unique<TwoLayers>();
    // The reference is taken before the pointer is moved away. The object itself stays where it is
    // and now belongs to the battle manager.
    TwoLayers& battle = *newBattle;
    The<BattleManager>().InitBattle(std::move(newBattle));
    const auto& enemies = battle.BattleEnemyManager();
    for (int layer = 1; layer <= 2; ++layer) {
        SCOPED_TRACE(layer);
        // Waits for both the start of this layer's fight and its first two enemies, because the
        // checks below need them on the field.
        ASSERT_TRUE(
            game.RunUntil([&] { return battle.FightStarts == layer && game.ActivatedEnemies().size() >= 2; }));
        EXPECT_EQ(battle.Layer, layer);
        EXPECT_EQ(enemies.TargetEnemyNumber(), 3);
        EXPECT_EQ(The<BattleManager>().CameraPosType(),
                  layer == 2 ? CameraPosType::LEFT : CameraPosType::STRAIGHT_BACKWARD);
        MonsterBornInfo born;
        born.bornGroupObj = The<engine::World>().Find("BornPosRoot/North");
        Fire(BattleEnemyTriggerCreateRequestEventArgs{"Gate", {born.ToRelatedInfo(false)}});
        game.RunUntil([&] { return game.ActivatedEnemies().size() == 4; });
        // Killing enemies that a trigger has spawned must not change the number of enemies to kill.
        for (Enemy* enemy : game.ActivatedEnemies()) {
            if (enemy->GetEnemyData().BeCreateType == EnemyBeCreateType::TRIGGER) enemy->EnemyDie();
        }
        game.Run(0.2f);
        EXPECT_EQ(enemies.TargetEnemyNumber(), 3);
        EXPECT_EQ(battle.BattleRoleGroup().GetAliveRoleCount(), 1);
        // Kills one enemy per step until the next layer loads or the battle is finished, so a kill
        // too many can't reach into the next layer.
        game.RunUntil([&] {
            game.Kill(1);
            return battle.Layer > layer || battle.IsBattleFinish();
        });
    }
    EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS);
}

// A battle with all phases that can come before a fight.
struct PreludeBattle : BattleModeBase {
    bool IsReady = false;

    PreludeBattle() : BattleModeBase(BattleModeEnum::CHAPTER) {}
    void InitLogic() override
    {
        StartPhases<BattlePhasePreload, BattlePhaseEntrance, BattlePhaseTeach, BattlePhaseReady, BattlePhaseBattle,
                    BattlePhaseFinish>();
    }
    void Preload(LoadGate& gate) override
    {
        // The empty plan has no enemies, so nothing can end the fight while the test watches its
        // beginning.
        BeginPart(The<SceneConfigComponent>().GetChapterModeSceneConfig(101).baseInfo.commonInfo, {});
        PlaceTeam(gate, {std::make_shared<VONewRoleInfo>(1001, 10, 1, 1, 0, 1)});
    }
    // Names the setting that remembers the cutscene. The second battle of the test finds it there
    // and must skip the cutscene.
    EntranceCutscene Entrance() const override { return {"Setting.SeenOverture", true}; }
    Teaching GetTeaching() const override
    {
        // Returns no instructions if the game has the form that shows them: the battle would wait until a player
        // closes this form.
        const bool hasPages = The<engine::Forms>().Has(UIFormId::BattleTeachingForm);
        return hasPages ? Teaching{} : Teaching{4, "Setting.TaughtOverture"};
    }
    void OnCountdownOver() override { IsReady = true; }
};

TEST(BattleParts, CutsceneOnceAndCountDownAlways)
{
    TestFolder cutscenes;
    // The test brings its own cutscene of two seconds, so it doesn't depend on the game's assets.
    cutscenes.Write("Assets/GameMain/Timelines/Overture.timeline", R"({"seconds": 2})");
    BattleGame game;
    The<engine::Assets>().Mount(cutscenes.Path.string());
    game.Fight(1011);
    auto& world = The<engine::World>();
    auto& cutscene = world.Make("Entrance", &world.Make("TimeLine")).Add<engine::Timeline>();
    cutscene.SetCutscene("Overture");
    for (const bool isFirst : {true, false}) {
        SCOPED_TRACE(isFirst);
        auto newBattle = std::make_unique<PreludeBattle>();
        PreludeBattle& battle = *newBattle;
        The<BattleManager>().InitBattle(std::move(newBattle));
        const auto isCounting = [] { return The<engine::Forms>().Find(UIFormId::BattleReadyForm) != nullptr; };
        bool hadCutscene = false;
        game.RunUntil([&] {
            // Collected over all steps, because the cutscene has already ended when the count-down
            // form appears.
            hadCutscene |= cutscene.IsPlaying();
            return isCounting();
        });
        EXPECT_EQ(hadCutscene, isFirst);
        EXPECT_TRUE(The<engine::Clock>().IsPaused());
        EXPECT_FALSE(battle.IsReady);
        // The count-down has to finish although the clock is paused; the clock runs again when it
        // is over.
        game.RunUntil([&] { return battle.IsReady; }, 3);
        EXPECT_FALSE(The<engine::Clock>().IsPaused());
        game.Run(1.5f);
        EXPECT_FALSE(isCounting());
        EXPECT_GT(BattlePassedTime(), 0);
        EXPECT_EQ(game.Result(), BattleFinishResultEnum::NONE);              // no victory without enemies to kill
        EXPECT_FALSE(The<engine::Settings>().Has("Setting.TaughtOverture")); // no instructions were shown
    }
}

}

// In the first fight a new player must read the instructions and cannot leave the battle.
TEST(BattleParts, NewPlayersMustReadInstructions)
{
    BattleGame game;
    game.SetBattleRow(1, OneWave);
    engine::Scope guide;
    int done = 0; // last completed step of the guide
    // These handlers replace the answers of the real guide for as long as the scope lives, which
    // is until the end of the test.
    IsGuideOn.SetHandler(guide, [] { return true; });
    IsGuideComplete.SetHandler( // the step SPECIAL_GUIDE_2 (walking) is always completed
        guide, [&done](int step) { return step <= done || step == NewGuideId::SPECIAL_GUIDE_2; });
    // Taps the button twice: at once, when the page must stay and keep the clock paused, and again
    // after three seconds, when it must close the page and let the fight go on.
    const auto read = [&](const std::string& page) {
        game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::BattleTeachingForm) != nullptr; });
        game.Run(0.5f);
        EXPECT_TRUE(The<engine::Clock>().IsPaused());
        const std::string button = "BattleTeachingForm." + page + ".btnGet";
        game.Press(button); // the button is still locked
        game.Run(3);
        EXPECT_TRUE(The<engine::Clock>().IsPaused());
        game.Press(button);
        game.Run(0.5f);
        EXPECT_FALSE(The<engine::Clock>().IsPaused());
    };
    game.Enter(1011);
    read("panelRisingStar");
    EXPECT_FALSE(game.At("BattleForm.btnPause").IsVisible());
    using Type = engine::InputEvent::Type;
    // Neither the Escape key nor losing or regaining the focus may pause this fight, since the
    // player has no pause button to go with it.
    for (const Type type : {Type::KeyDown, Type::FocusLost, Type::FocusGained}) {
        The<engine::Input>().Feed({.Kind = type, .Key = engine::KeyCode::Escape});
        game.Run(0.2f);
        EXPECT_FALSE(The<engine::Clock>().IsPaused());
    }
    game.KillAll();
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr; });
    // All steps up to 20003 now count as completed. The next battle therefore shows another lesson
    // and offers the pause button.
    done = 20003;
    Fire(BackToMenu{});
    game.RunTo<ProcedureMenu>();
    game.Enter(1011);
    read("panelSkill");
    EXPECT_TRUE(game.At("BattleForm.btnPause").IsVisible());
}

// Presses the button half a second after opening, twice in one game. The first time it is locked
// and the form stays; the second time the lesson is known and the form closes at once.
TEST(BattleParts, LessonLocksItsButtonOnlyTheFirstTime)
{
    TestGame game;
    for (const bool isFirst : {true, false}) {
        game.Open(UIFormId::BattleTeachingForm, BattleTeachingFormData{2});
        game.Run(0.5f);
        game.Press("BattleTeachingForm.panelSkill.btnGet");
        EXPECT_EQ(The<engine::Forms>().Find(UIFormId::BattleTeachingForm) != nullptr, isFirst);
        game.Run(3);
        The<engine::Forms>().Close(UIFormId::BattleTeachingForm);
    }
}

// Stands in for the guide's form and fails while it is being opened, to show that a broken hint
// can't stop the battle.
struct NoForm : engine::Form {
    void OnInit() override { throw std::runtime_error("no hint today"); }
};

// A new player reads "Drag anywhere to walk". Meanwhile the heroes shoot, until the first enemies are all dead.
TEST(BattleParts, PlayerCanWinAfterWaitingAtStart)
{
    for (const bool isReported : {true, false}) {
        SCOPED_TRACE(isReported);
        BattleGame game({.IsGuided = true});
        if (!isReported) The<engine::Forms>().Add<NoForm>("NewGuideForm");
        The<::game::Test::TestComponent>().IsRoleInvincible = true;
        game.RunUntil(
            [] {
                CloseInstructions();
                return The<NewGuideManager>().IsRunning(NewGuideId::SPECIAL_GUIDE_2);
            },
            60);
        // The player stands still for fifteen seconds while the heroes shoot, so the first enemies
        // can be dead before the guide's step is done.
        game.Run(15);
        // A short walk forward and a stop: the movement that the hint asks for.
        for (const Vec2 direction : {Vec2{0, 1}, Vec2{}}) {
            Steer(direction);
            game.Run(0.2f);
        }
        game.RunUntil([] { return The<BattleManager>().IsBattleFinish(); }, 400);
        EXPECT_EQ(game.Result(), BattleFinishResultEnum::MISSION_SUCESS) << game.RemainingText() << " are left";
        // The error must appear exactly in the pass that registered the failing form, and the
        // battle is won in both.
        EXPECT_EQ(game.TakeError("no hint today"), !isReported);
    }
}
