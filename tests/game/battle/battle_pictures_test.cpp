/*
 * Plays real battles with a picture, brings them to a chosen moment and saves what is on the
 * screen. Most tests enter a stage through BattleGame, run the game until a form or object
 * appears, and then let SavePicture() inspect the form's widgets as well. Further checks compare
 * positions of panels, heroes and icons in the coordinates of the GUI. The moments depend on the
 * running times between the steps, so changing one of them shifts the pictures after it.
 */
#include "engine/app/entity.h"
#include "engine/base/clock.h"
#include "engine/draw/camera.h"
#include "engine/draw/drawing.h"
#include "engine/draw/renderer.h"
#include "engine/gui/gui.h"
#include "engine/gui/inspect.h"
#include "engine/input/input.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"
#include "game/battle/combat/bombs.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/line_bullets.h"
#include "game/battle/combat/missile.h"
#include "game/battle/combat/residue.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/air_drops.h"
#include "game/battle/population/battle_role_group.h"
#include "game/core/enums/heroes.h"
#include "game/core/form_ids.h"
#include "game/save/views/role_view.h"
#include "tests/game/battle/battle_game.h"

using namespace battles;

namespace {

// Saves pictures of battles as build/pictures/battle_….png. Texts must be readable, and no panel may cover the
// leader.
struct BattlePictures : testing::Test {
    // The form must be open, since its root widget is inspected first. Each trouble found is a
    // failure of its own but doesn't stop the test, so the picture is still saved to look at.
    static void SavePicture(TestGame& game, UIFormId form, const std::string& name)
    {
        for (const std::string& trouble : engine::gui::Inspect(*The<engine::Forms>().Find(form)->RootWidget()))
            ADD_FAILURE() << name << ": " << trouble;
        EXPECT_TRUE(game.App->SavePicture("build/pictures/battle_" + name + ".png"));
    }

    // The leader is taken as a box around the feet: 60 to each side, 130 up and 30 down, with Y
    // growing downward. With feet at (360, 640) it spans 300 to 420 across and 510 to 670 down. A
    // widget passes if it is clear of the box along one axis; one that begins at X 430 passes at
    // any height.
    static bool IsBesideTheLeader(const engine::Widget& widget)
    {
        auto& gui = The<engine::Gui>();
        const Vec3 seen = engine::Camera::Main()->ToScreen(The<BattleManager>().GetMainRole()->Object().Position());
        const Vec2 feet = gui.FromPixels({seen.X, seen.Y}), corner = widget.PointIn(gui.Root());
        const bool isBeside = corner.X > feet.X + 60 || corner.X + widget.Width() < feet.X - 60;
        const bool isAboveOrBelow = corner.Y > feet.Y + 30 || corner.Y + widget.Height() < feet.Y - 130;
        return isBeside || isAboveOrBelow;
    }
};

TEST_F(BattlePictures, Fight)
{
    BattleGame game(1, true);
    The<game::Test::TestComponent>().IsRoleInvincible = true;
    game.Enter(1021);
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::PlotForm) != nullptr; });
    game.Run(1.5f);
    SavePicture(game, UIFormId::PlotForm, "plot");
    // The plot can have several texts, so the background is pressed until the form is gone.
    while (The<engine::Forms>().Find(UIFormId::PlotForm)) {
        game.Press("PlotForm.bg");
        game.Run(0.5f);
    }
    game.Run(15.5f);
    using EventType = engine::InputEvent::Type;
    auto& input = The<engine::Input>();
    // The finger stays down while the picture is taken, because the stick has to be seen in use;
    // TouchUp follows only afterwards.
    input.Feed({.Kind = EventType::TouchDown, .Position = {360, 260}});
    input.Feed({.Kind = EventType::TouchMove, .Position = {300, 330}});
    game.Run(0.5f);
    EXPECT_TRUE(game.At("BattleForm.stick.0").IsShown());
    SavePicture(game, UIFormId::BattleForm, "fight");
    input.Feed({.Kind = EventType::TouchUp, .Position = {300, 330}});
    // Fires the report directly, so the banner doesn't depend on the damage that the fight
    // happened to deal.
    Fire(ShowReportDamage{1007, 123456});
    game.Run(1);
    SavePicture(game, UIFormId::BattleForm, "banner");
    for (const char* panel : {"btnPause", "btnUpSpeed", "panelTargetNumber", "roleItemPanel", "battleReportPanel"}) {
        const engine::Widget& widget = game.At(std::string("BattleForm.") + panel);
        EXPECT_TRUE(widget.IsShown()) << panel;
        EXPECT_TRUE(IsBesideTheLeader(widget)) << panel;
    }
    game.Press("BattleForm.btnPause");
    game.Run(0.5f);
    SavePicture(game, UIFormId::PauseForm, "pause");
}

// Objects between the camera and the leader turn transparent, and solid again after the leader has moved.
TEST_F(BattlePictures, LeaderBehindTree)
{
    BattleGame game(1, true);
    game.Fight(1011);
    game.Run(1);
    game::RoleBase& leader = *The<BattleManager>().GetMainRole();
    const auto stand = [&](Vec3 position) {
        // Warp() moves the leader at once, without a walk; the run afterwards gives the objects
        // time to fade.
        leader.Object().Need<engine::NavAgent>().Warp(position);
        game.Run(5);
    };
    const auto countTransparent = [] {
        int count = 0;
        // Counts renderers, not objects, so a tree of several meshes can count more than once.
        // Those that have faded only partly, to 0.2 or above, are left out.
        for (engine::MeshRenderer* one : The<engine::World>().All<engine::MeshRenderer>())
            count += one->OwnMaterial().Get("_FadeAlpha").Float() < 0.2f;
        return count;
    };
    // The count has to start at zero, otherwise the increase behind the tree would prove nothing.
    EXPECT_EQ(countTransparent(), 0);
    stand({-5.9f, 0, -4});
    EXPECT_GT(countTransparent(), 0);
    SavePicture(game, UIFormId::BattleForm, "tree");
    stand({0, 0, 6});
    EXPECT_EQ(countTransparent(), 0);
}

// After a victory, hats and weapons of all heroes are between the title and the rewards, even if a short page shows
// two rows of rewards.
TEST_F(BattlePictures, AllWinnersAreSeen)
{
    BattleGame game({.HasPicture = true, .Height = 1280});
    game.Fight(1011);
    auto& group = game.Battle().BattleRoleGroup();
    game::RoleBase& leader = *The<BattleManager>().GetMainRole();
    leader.Object().Need<engine::NavAgent>().Warp({-4.8f, 0, 15.5f}); // behind a lamp
    for (const int hero :
         {game::HeroId::Daisy, game::HeroId::Julia, game::HeroId::Omega, game::HeroId::Carl, game::HeroId::Jarrow}) {
        // Five heroes join at the leader's position, which makes the six expected below.
        group.CreateRole(std::make_shared<game::VONewRoleInfo>(hero, 1, 1, 1, 0, 1), leader.Object().Position(),
                         game::RoleCreateType::Normal, 0);
    }
    game.Run(1);
    for (const int item : {2001, 2002, 2003, 3001})
        game.Battle().Rewards().AddBattleRewardList(std::array{game::Reward{game::ItemReward, item, 1}});
    game.Battle().BattleFinish(BattleFinishResultEnum::MISSION_SUCESS);
    game.RunUntil([&] { return game.FinishForms == 1; });
    game.Run(3);
    EXPECT_EQ(game.At("FinishForm").PageIndex("rows"), 2);
    const auto heroes = group.GetAllAliveRoles();
    EXPECT_GE(heroes.size(), 6u);
    const engine::Widget &page = game.At("FinishForm"), &title = game.At("FinishForm.title");
    // The free band reaches from the lower edge of the title to the upper edge of the rewards,
    // both measured within the page.
    const float top = title.PointIn(page, {0, title.Height()}).Y,
                bottom = game.At("FinishForm.RewardsPanel").PointIn(page).Y;
    for (const game::RoleBase* hero : heroes) {
        // Two points stand for each hero, one low on the body and one near the head, so a hat
        // hidden by the title fails too.
        for (const float height : {0.5f, 1.8f}) {
            // value() throws if the point has no place on the screen, which fails the test as
            // well.
            const Vec2 point = The<engine::Gui>().FromWorld(hero->Object().Position() + engine::Up * height).value();
            EXPECT_TRUE(point.X > 40 && point.X < 680 && point.Y > top && point.Y < bottom)
                << hero->Object().Name() << " " << height << ": " << point.X << " " << point.Y;
        }
    }
    EXPECT_TRUE(game.App->SavePicture("build/pictures/battle_winners.png"));
}

TEST_F(BattlePictures, SpiderLand)
{
    BattleGame game(1, true);
    The<game::Test::TestComponent>().IsRoleInvincible = true;
    game.Enter(100001);
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::BattleTeachingForm) != nullptr; });
    game.Run(1);
    SavePicture(game, UIFormId::BattleTeachingForm, "spiders_teaching");
    game.WaitForFight();
    game.Run(4);
    SavePicture(game, UIFormId::BattleForm, "spiders");
    const auto drops = The<engine::Entities>().InGroup("Drop"); // all are traps: no other items exist yet
    ASSERT_FALSE(drops.empty());
    // Puts one trap at a fixed spot, so the next pictures don't depend on where it was dropped.
    // They are taken 0.8 and 2.0 after the move.
    drops.front()->Object().SetPosition({2, 0, 2.2f});
    game.Run(0.8f);
    SavePicture(game, UIFormId::BattleForm, "trap_bows");
    game.Run(1.2f);
    SavePicture(game, UIFormId::BattleForm, "trap");
    game.Run(14);
    SavePicture(game, UIFormId::BattleForm, "spiders_thick");
}

TEST_F(BattlePictures, NewEnemies)
{
    BattleGame game(1, true);
    for (const int monster : {1102, 3101, 4101}) {
        game.Open(UIFormId::BattleTeachingForm, BattleTeachingFormData{5, {}, monster});
        game.Run(1);
        SavePicture(game, UIFormId::BattleTeachingForm, "new_" + std::to_string(monster));
        game.Run(2.2f);
        // Confirms the tip before the next round opens the same form for another monster.
        game.Press("BattleTeachingForm.panelMonsterTip.confirmBtn");
    }
}

// A full team whose skills are all ready.
TEST_F(BattlePictures, SevenHeroes)
{
    BattleGame game(1, true);
    game.Fight(1011);
    // A cast to a reference throws if the group has another type, so the test fails here and not
    // at a null pointer later.
    auto& group = dynamic_cast<BattleRoleGroupBase&>(The<BattleManager>().BattleRoleGroup());
    for (const int hero : {1004, 1005, 1006, 1007, 1008, 1010}) {
        // The last digit of the id spreads the heroes along X: 1004 stands at -1, 1008 at 3 and
        // 1010 at -5, so no two share a place.
        group.CreateRole(std::make_shared<VONewRoleInfo>(hero, 30, 2, 20, 2, 3), {float(hero % 10) - 5, 0, 2}, 1, 0);
        game.Run(1);
    }
    game.Run(30);
    engine::Widget& cards = game.At("BattleForm.roleItemPanel.cards");
    std::vector<Vec2> faces;
    for (int second = 0; second < 60 && faces.size() < 9; ++second) { // not all skills are ready at once
        game.Run(1);
        // Starts anew every second, because the icons must be visible at the same time; adding up
        // icons from different moments would count cards twice.
        faces.clear();
        for (int i = 0; i < cards.ChildCount(); ++i) {
            const engine::Widget& face = cards.Child(i).At("icon");
            if (cards.Child(i).Order() >= 100 || !face.IsShown()) continue; // the card is still moving, or hidden
            // Takes the middle of the icon in root coordinates, since the positions of icons in
            // different cards can't be compared otherwise.
            faces.push_back(face.PointIn(The<engine::Gui>().Root(), {face.Width() / 2, face.Height() / 2}));
            EXPECT_LT(faces.back().X, 684); // the whole icon is on the screen: 720 minus half its width
        }
    }
    EXPECT_GE(faces.size(), 9u);
    for (size_t i = 0; i < faces.size(); ++i) {
        // `k` stays below `i`, so each pair is checked once and no icon is compared with itself.
        for (size_t k = 0; k < i; ++k) EXPECT_GT(Length(faces[i] - faces[k]), 45) << i << " " << k;
    }
    EXPECT_TRUE(game.App->SavePicture("build/pictures/battle_seven.png"));
}

// Saves a picture of the battle form with the panels of each mode.
TEST_F(BattlePictures, SixModes)
{
    BattleGame game(1, true);
    game.Fight(1011);
    // Fills in a distance and a gun life by hand, as a chapter stage is running here; the loop
    // then switches only the page of the form, not the mode of the battle.
    BattleGame::Battle().UI().UpdateDistance(860);
    BattleGame::Battle().UI().UpdateMiniGunLife(0.84f);
    for (int mode = 0; mode < 6; ++mode) {
        game.At("BattleForm").SetPage(mode);
        game.Run(0.3f);
        SavePicture(game, UIFormId::BattleForm, "mode_" + std::to_string(mode));
    }
}

TEST_F(BattlePictures, BossFight)
{
    BattleGame game(1, true);
    // Stage 1051 fights battle 5, so the row has to be replaced before Fight() enters the stage.
    game.SetBattleRow(5, BossWave);
    game.Fight(1051);
    game.KillUntil(BattleGame::IsBossCalled);
    game.RunUntil([] { return The<engine::World>().Find("TimeLine/BossEnter") != nullptr; });
    game.Run(0.5f);
    SavePicture(game, UIFormId::BossWarningForm, "warning"); // the picture shows the warning at the boss's feet
    // These pictures come 2.1 and 3.7 after the entrance has been found. They skip the inspection
    // of widgets, as no form is the subject.
    for (const char* moment : {"arrives", "cries"}) {
        game.Run(1.6f);
        EXPECT_TRUE(game.App->SavePicture(std::string("build/pictures/battle_boss_") + moment + ".png"));
    }
    // The form has been open since Fight(), so finding it is not enough; it must be visible again
    // after the entrance.
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::BattleForm)->IsVisible(); });
    game.Run(0.4f);
    EXPECT_TRUE(game.At("BattleForm.bossInfoPanel").IsShown());
    EXPECT_TRUE(IsBesideTheLeader(game.At("BattleForm.bossInfoPanel")));
    // Fight() has stopped the heroes from firing. They stay invincible, so the leader survives
    // until the picture.
    The<game::Test::TestComponent>().RoleStopFire = false;
    game.Run(9);
    SavePicture(game, UIFormId::BattleForm, "boss");
}

// The entity and the caller share the returned data, so a test can still change it after the
// projectile is shown. With the default speed of 0 it has no speed of its own, and the life of 20
// outlasts the test's pictures.
template <class T, class Data = BulletNormalData>
std::shared_ptr<Data> ShowProjectile(int effect, Vec3 position, Vec3 goal, float speed = 0)
{
    auto data = std::make_shared<Data>(effect);
    data->Position = position;
    data->TargetPosition = goal;
    data->Speed = speed;
    data->LifeTime = 20;
    data->Damage = MakeHit();
    The<engine::Entities>().Show<T>(data);
    return data;
}

TEST_F(BattlePictures, ProjectilesAndPools)
{
    BattleGame game(1, true);
    game.Fight(1081);
    game.Run(1);
    game::RoleBase& leader = *The<BattleManager>().GetMainRole();
    const int pools[] = {1001, 1004, 2005, 4001};
    // The four pools lie in a row behind the projectiles, at X -4.2, -1.4, 1.4 and 4.2.
    for (int i = 0; i < 4; ++i) ResidueBase::Create(pools[i], {float(i) * 2.8f - 4.2f, 0, -5}, &leader, 0);
    ShowProjectile<Bomb>(101701, {-3, 0, 3}, {});
    ShowProjectile<Bomb>(101714, {-1.5f, 0, 3}, {});
    ShowProjectile<CakeBomb>(101707, {0, 1, 3}, {0, 0, 3});
    ShowProjectile<CakeBombThrow>(101710, {3, 1, 3}, {3, 0, 3});
    ShowProjectile<FlyingAxe>(400102, {-4, 1, 6}, {4, 1, 6}, 3);
    ShowProjectile<BulletBomb, Bullet1011SuperlBombData>(101101, {2, 1, -2}, {}, 0.05f);
    const auto beam = ShowProjectile<BulletLineRender, BulletLineRenderData>(101901, {}, {});
    The<EffectManager>().AddGameEffect(100709, 5, {-2.5f, 0, 0}); // shows a mirage of Julia
    game.Run(0.1f);
    // The beam gets its gun only now, through the shared data, after it has already been shown for
    // a moment.
    beam->GunFireTransform = leader.Object().Find("GunDirection");
    // One for each ShowProjectile() above; a smaller number means that one has vanished too early.
    EXPECT_EQ(The<engine::Entities>().InGroup("Bullet").size(), 7u);
    game.Run(0.4f);
    SavePicture(game, UIFormId::BattleForm, "bombs");
}

TEST_F(BattlePictures, TracksInSnow)
{
    BattleGame game(1, true);
    game.Fight(1091);
    using EventType = engine::InputEvent::Type;
    auto& input = The<engine::Input>();
    input.Feed({.Kind = EventType::TouchDown, .Position = {360, 260}});
    // The finger stays down and moves around its first point, to (360, 360), (460, 260), (360,
    // 160) and (260, 280), so the leader walks on without a pause and leaves a winding track.
    for (const Vec2 direction : {Vec2{0, 1}, {1, 0}, {0, -1}, {-1, 0.2f}}) {
        input.Feed({.Kind = EventType::TouchMove, .Position = Vec2{360, 260} + direction * 100});
        game.Run(1);
    }
    SavePicture(game, UIFormId::BattleForm, "snow");
    const auto all = The<engine::Drawing>().Cameras();
    // The camera of the tracks is recognized by its target, as it draws into a texture and not to
    // the screen.
    const auto tracks = std::find_if(all.begin(), all.end(), [](const auto* camera) { return camera->Target(); });
    ASSERT_NE(tracks, all.end());
    (*tracks)->Target()->Begin();
    // Reads the pixels of the target that Begin() has just made current, so the two lines must
    // stay together.
    const std::vector<uint8_t> seen = engine::ReadPicture().Pixels;
    size_t trodden = 0;
    // A pixel has four bytes, and only its first channel is compared, so each trodden pixel counts
    // once.
    for (size_t i = 0; i < seen.size(); i += 4) trodden += seen[i] > 100;
    EXPECT_GT(trodden, 3000u);
}

}
