/*
 * Runs whole battles in BattleGame and checks what the player sees: tips, banners, health bars,
 * flying numbers and arrows. Each test starts a fight, triggers the interface by an event, a
 * direct call or an opened form, lets time pass with Run, and then reads widgets by their dotted
 * path. The arguments of Run are seconds, so most expectations depend on how long a message stays,
 * slides or fades. Some tests stop the clock so that the battle stands still while the interface
 * is still updated.
 */
#include "engine/app/texts.h"
#include "engine/app/values.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/hud/boss_warning_form.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/role_events.h"
#include "game/core/form_ids.h"
#include "game/meta/activities/task_popups.h"
#include "game/save/views/role_view.h"
#include "tests/game/battle/battle_game.h"

using namespace battles;

// The text that an arrow must show for a distance: 12 gives "12[size=15]M[/size]".
static std::string Metres(int distance) { return Format("{0}[size=15]M[/size]", distance); }

namespace {

TEST(BattleHud, TipsAndBannersAppearOneAfterAnother)
{
    BattleGame game;
    game.Fight(1011);
    game.Press("BattleForm.btnPause");
    // The second argument is the time in seconds. The first tip fills 0 to 1 s and the second 1 to
    // 3 s, so the checks at 0.5, 1.5, 2.7 and 3.3 s see first, second, still second, and nothing.
    // If both times ran from the start, the second tip would already be gone at 2.7 s.
    TipManger::ShowTip("first", 1);
    TipManger::ShowTip("second", 2);
    game.Run(0.5f);
    EXPECT_EQ(game.At("InfoTipForm.tip.tip").Text(), "first");
    game.Run(1);
    EXPECT_EQ(game.At("InfoTipForm.tip.tip").Text(), "second");
    game.Run(1.2f);
    EXPECT_TRUE(game.At("InfoTipForm.tip").IsVisible());
    game.Run(0.6f);
    EXPECT_FALSE(game.At("InfoTipForm.tip").IsVisible());

    Fire(ShowReportDamage{1001, 25'000'000});
    // The second report must wait for the first. The two numbers also cover both ways of writing
    // them: 25 million is shortened to "25M", and 9999 is written in full.
    Fire(ShowReportDamage{1007, 9999});
    game.Run(4);
    const float aside = game.At("BattleForm.battleReportPanel").X();
    EXPECT_LT(aside, -200); // while the game is paused, the banner with the damage stays outside the screen
    The<engine::Clock>().Resume();
    // Counted from Resume, the checks are at 1, 2.2 and 3.2 s. The first banner ends at 2.7 s, so
    // only the last check sees the second number.
    game.Run(1);
    EXPECT_EQ(game.At("BattleForm.battleReportPanel.num").Text(), "25M");
    game.Run(1.2f); // less than the 2.7 s for which a banner is visible
    EXPECT_EQ(game.At("BattleForm.battleReportPanel.num").Text(), "25M");
    game.Run(1);
    EXPECT_EQ(game.At("BattleForm.battleReportPanel.num").Text(), "9999");
}

TEST(BattleHud, DeathTipsYieldAndResultEndsAllTips)
{
    BattleGame game;
    game.Fight(1011);
    // Gives an empty text while the tip is hidden, so that a text still held by the hidden label
    // does not count.
    const auto line = [&] {
        return game.At("InfoTipForm.tip").IsVisible() ? game.At("InfoTipForm.tip.tip").Text() : "";
    };
    for (const int hero : {1001, 1007}) {
        TipManger::RoleDown(hero);
        game.Run(1);
        EXPECT_EQ(line(), engine::Text("text_Tips_1003", engine::Text(Format("text_name_role_{0}", hero))));
    }
    TipManger::ShowTip("a boss", 3);
    // Both deaths come while "a boss" has 3 s to run. At 2.5 s it must still be there, and at 3.5
    // s the line names 1007, the later of the two.
    TipManger::RoleDown(1001);
    TipManger::RoleDown(1007);
    game.Run(2.5f); // the previous tip's time is over: this must not hide the current tip "a boss"
    EXPECT_EQ(line(), "a boss");
    game.Run(1);
    EXPECT_EQ(line(), engine::Text("text_Tips_1003", engine::Text("text_name_role_1007")));
    TipManger::ShowTip("a recruit", 5);
    game.Battle().BattleFinish(BattleFinishResultEnum::ROLE_ALL_DEAD);
    game.Run(0.1f);
    EXPECT_EQ(line(), "");
}

TEST(BattleHud, MessagesDoNotCoverEachOther)
{
    BattleGame game;
    game.Fight(1011);
    game.Open(UIFormId::BossWarningForm, BossWarningFormData{BossWarning::Boss, 4101});
    game.Open(UIFormId::TaskCompleteTipForm, TaskCompleteTipForm::Sample());
    TipManger::ShowTip("a tip", 5);
    game.Run(0.1f);
    const char* messages[] = {"InfoTipForm.tip", "BossWarningForm.band", "TaskCompleteTipForm.banner",
                              "BattleForm.battleReportPanel", "BattleForm.panelTargetNumber"};
    // The inner loop stops at the widget itself, so each pair is compared once: five widgets make
    // ten pairs. Only the vertical ranges count, and widgets side by side at the same height fail
    // as well. Visibility is not tested, so the places must be free even for messages that are not
    // shown now.
    for (const char* one : messages) {
        for (const char* other : messages) {
            if (one == other) break;
            const engine::Widget &a = game.At(one), &b = game.At(other);
            EXPECT_TRUE(a.Y() + a.Height() <= b.Y() || b.Y() + b.Height() <= a.Y()) << one << ", " << other;
        }
    }
}

TEST(BattleHud, PictureOfNewEnemyWaitsForBanner)
{
    BattleGame game;
    game.Fight(1011);
    const engine::Widget& picture = game.At("BattleForm.MonsterIcon");
    for (const int elite : {3101, 3102}) { // the second appears while the picture of the first is shown
        OpenBossWarningForm(BossWarning::Elite, elite);
        // At 0.3 s the banner is still running. In the second round this also shows that the
        // picture of the first enemy was taken away, because it was visible at the end of the
        // round before.
        game.Run(0.3f);
        EXPECT_FALSE(picture.IsVisible());
        game.Run(3);
        EXPECT_TRUE(picture.IsVisible());
    }
    // No further enemy is announced, so the picture has to disappear by itself.
    game.Run(10);
    EXPECT_FALSE(picture.IsVisible());
}

// BossShowForm has no row in the game's own table, so the test adds one.
TEST(BattleHud, BattleFormReturnsAfterBossShow)
{
    // Static, so that the lambda below can use it without a capture and the pointer it returns
    // stays valid after the test.
    static const engine::FormInfo row{"BossShowForm", "Middle"};
    BattleGame game;
    game.Fight(1011);
    auto& forms = The<engine::Forms>();
    forms.SetTable([](int id) { return id == 9000 ? &row : nullptr; });
    // The form is hidden by hand, so it can only become visible again because the boss show ends.
    forms.SetVisible(UIFormId::BattleForm, false);
    int reported = 0;
    game.Open(9000, BossShowFormData{[&reported] { ++reported; }, 1});
    // The checks at 0.8 and 1.2 s lie on both sides of the 1 in the form's data. After the end,
    // the callback must have run exactly once and the form must be gone.
    game.Run(0.8f);
    EXPECT_FALSE(forms.Find(UIFormId::BattleForm)->IsVisible());
    game.Run(0.4f);
    EXPECT_TRUE(forms.Find(UIFormId::BattleForm)->IsVisible());
    EXPECT_EQ(reported, 1);
    EXPECT_EQ(forms.Find(9000), nullptr);
}

TEST(BattleHud, WhiteBarOfHealedBossShowsOnlyNewDamage)
{
    BattleGame game;
    game.Fight(1011);
    Fire(UIShowBossWarningFormEventArgs{0, 4101});
    game.Run(4);
    // Reports the boss's new HP out of 1000, then lets the bar move for the given time.
    const auto change = [&](int hp, bool isHealed, float seconds) {
        Fire(BattleBossHpUptadeEventArgs{4101, hp, 1000, isHealed});
        game.Run(seconds);
    };
    const std::string bar = "BattleForm.bossInfoPanel.bossHp.";
    for (const float healing : {0.3f, 1.5f}) { // the hero is hit during the healing animation, and after it
        // 850, 960 and 950 all lie between 800 and 1000, within one layer of 200 HP, so the
        // positions of the two bars can be compared directly.
        change(850, false, 1);
        change(960, true, healing);
        // The time is short, so that the white bar has not yet caught up with the front bar and
        // the loss can still be measured.
        change(950, false, 0.05f);
        const float loss = game.At(bar + "hplight").X() - game.At(bar + "hp1").X();
        EXPECT_GT(loss, 0);
        // 10 of 200 HP are 0.05 of the width, and the limit of 0.051 leaves a little room for
        // rounding. A white bar that had not followed the healing properly would give a different
        // distance.
        EXPECT_LE(loss, game.At(bar + "hp1").Width() * 0.051f); // 10 HP are lost, and a layer of the bar shows 200 HP
    }
}

TEST(BattleHud, PoisonsAndRevivalsAreCounted)
{
    BattleGame game;
    game.Fight(1011);
    // A missing key gives an empty text, which differs from the "0" that must be there from the
    // start.
    const auto report = [](const char* key) { return The<engine::Values>().Get<std::string>(key, ""); };
    EXPECT_EQ(report("SDKReportRoleRevive"), "0");
    // The sign depends on a count of poisonings: it goes 1, 2, 1, 0, and the sign disappears only
    // at 0. A simple on/off state would already hide it at the first −1.
    for (const auto& [change, alpha] : {std::pair(1, 1.f), {1, 1}, {-1, 1}, {-1, 0}}) {
        Fire(BattleUIRolePoisoningUpdateRequestEventArgs{change});
        game.Run(0.5f);
        EXPECT_EQ(game.At("BattleForm.poison").Alpha(), alpha);
    }
    // Only the two creations of type Revive add an id to the list. The normal one between them
    // must leave no trace.
    for (const int type : {RoleCreateType::Revive, RoleCreateType::Normal, RoleCreateType::Revive})
        BattleGame::Battle().BattleRoleGroup().CreateRole(1001, {}, type);
    Fire(BattleRoleComposeRequestEventArgs{1005, 2, 3});
    game.Run(0.1f);
    EXPECT_EQ(report("SDKReportRoleRevive"), "0,1001,1001");
    EXPECT_EQ(report("SDKReportAirDropCount"), "3");
    // The 3 is the level after the merge, the last value of the event, not the 2 from before it.
    EXPECT_EQ(report("SDKReportAttrGrowth"), "1005 合成等级:3");
}

TEST(BattleHud, HealthBarStartsAboveOwner)
{
    BattleGame game;
    game.SetBattleRow(1, TwoWaves);
    game.Fight(1011);
    engine::Widget& heads = game.At("BattleForm.heads");
    // The condition also ends the wait, so the test sees the bar at the moment when it first
    // becomes visible. A later look could miss a bar that starts in the wrong place and then moves
    // to its owner.
    game.RunUntil([&] {
        BattleGame::Kill(0);
        return heads.ChildCount() > 0 && heads.Child(0).IsVisible();
    });
    // A widget that has not been placed yet is at 0, 0, where the sum is 0.
    EXPECT_GT(heads.Child(0).X() + heads.Child(0).Y(), 20) << "not in the corner";
}

TEST(BattleHud, DragBesideTheInterfaceSteers)
{
    // The covered part reaches from x = 540 to x = 900, so the touch at 200 to 300 lies to the
    // left of every widget of the interface.
    BattleGame game({.HasPicture = true, .Width = 1440, .Height = 720}); // the interface covers the middle 360 pixels
    game.Fight(1011);
    const engine::SceneObject& leader = The<BattleManager>().GetMainRole()->Object();
    // A copy, because the leader moves before the comparison.
    const Vec3 start = leader.Position();
    using EventType = engine::InputEvent::Type;
    The<engine::Input>().Feed({.Kind = EventType::TouchDown, .Position = {200, 300}});
    The<engine::Input>().Feed({.Kind = EventType::TouchMove, .Position = {300, 300}});
    game.Run(1);
    EXPECT_GT(leader.Position().X, start.X + 1);
}

TEST(BattleHud, ArrowsPointToElitesOutOfSight)
{
    BattleGame game;
    game.SetBattleRow(1, TwoWaves);
    game.Fight(1011);
    Enemy* elite = nullptr;
    // The search comes before Kill, so the pass that finds the elite already uses 0 instead of
    // 1000.
    game.RunUntil([&elite] {
        for (Enemy* enemy : BattleGame::ActivatedEnemies()) {
            if (enemy->EnemyKind() == EnemyType::ELITE) elite = enemy;
        }
        BattleGame::Kill(elite ? 0 : 1000);
        return elite != nullptr;
    });
    ASSERT_TRUE(elite);
    engine::Widget& panel = game.At("BattleForm.pointParent");
    const engine::Widget& skills = game.At("BattleForm.roleItemPanel");
    // Places the elite, updates the interface briefly and returns the visible arrow, or null if
    // there is none. Only children with a "dir" label count as arrows.
    const auto shown = [&](Vec3 from) { // `from`: position relative to the leader
        elite->Object().SetPosition(The<BattleManager>().GetMainRole()->Object().Position() + from);
        game.Run(0.05f);
        engine::Widget* found = nullptr;
        for (int i = 0; i < panel.ChildCount(); ++i) {
            if (panel.Child(i).IsVisible() && panel.Child(i).Find("dir")) found = &panel.Child(i);
        }
        return found;
    };
    // At 3 m the enemy is on the screen, so it needs no arrow.
    EXPECT_FALSE(shown({3, 0, 0}));
    const struct {
        Vec3 From;
        int Metres;
        Vec2 Side; // screen edge where the arrow must be: −1 left or upper, 1 right or lower
    } cases[] = {{{12.5f, 0, 0}, 12, {1, 0}}, {{-12.5f, 0, 0}, 12, {-1, 0}}, {{0, 0, -25.5f}, 25, {0, 1}}};
    // The distances end in .5, so that the elite can walk a little during the update without
    // changing the whole metres that are shown.
    for (const auto& [from, metres, side] : cases) {
        engine::Widget* arrow = shown(from);
        ASSERT_TRUE(arrow) << metres;
        EXPECT_EQ(arrow->At("dir").Text(), Metres(metres));
        // Maps the arrow's range of movement to −1 to 1 on both axes. At the left edge X is 0,
        // which gives −1; multiplied by a side of −1 this is 1, so a product near 1 means that the
        // arrow touches the wanted edge.
        const Vec2 edge{arrow->X() / (panel.Width() - arrow->Width()) * 2 - 1,
                        arrow->Y() / (panel.Height() - arrow->Height()) * 2 - 1};
        EXPECT_GT(edge.X * side.X + edge.Y * side.Y, 0.99f) << metres;
        // The arrow's middle in the coordinates of the skill panel. It must be left of, above or
        // below the panel, or it would hide the cards.
        const Vec2 middle = arrow->PointIn(skills, Vec2{arrow->Width(), arrow->Height()} * 0.5f);
        EXPECT_TRUE(middle.X < 0 || middle.Y < 0 || middle.Y > skills.Height()) << "beside the skill cards";
        // At 0 degrees the arrow points right, and at 90 degrees down, because Y grows downwards
        // on the screen. A product above 0.9 allows an error of about 25 degrees.
        const float turn = engine::Radians(arrow->At("arrow").Rotation());
        EXPECT_GT(std::cos(turn) * side.X + std::sin(turn) * side.Y, 0.9f) << metres;
    }
    The<BattleManager>().GetMainRole()->Object().SetPosition({0, 0, 22});
    game.Run(2);
    engine::Widget* behind = shown({0, 0, -45.5f}); // this target is behind the camera
    ASSERT_TRUE(behind);
    // A point behind the camera is mirrored by the projection, so an arrow that simply followed it
    // would point up instead of down.
    EXPECT_GT(std::sin(engine::Radians(behind->At("arrow").Rotation())), 0.9f);
    elite->EnemyDie();
    game.Run(3);
    EXPECT_FALSE(panel.Child(0).IsVisible());
}

// Each kind of target has its own arrow. A thousand updates must not create new arrows.
TEST(BattleHud, ArrowsAreReused)
{
    BattleGame game;
    game.Fight(1011);
    The<engine::Clock>().Pause(); // so that the battle itself does not move the arrows that point at targets
    game.Run(0.1f);
    engine::Widget& panel = game.At("BattleForm.pointParent");
    const Vec3 leader = The<BattleManager>().GetMainRole()->Object().Position();
    // Sends the targets of four kinds, or empty lists that withdraw them, runs one frame and
    // counts the visible children of the panel.
    const auto show = [&](bool areThere) {
        for (const GuideTypeEnum type : {GuideTypeEnum::AirBox, GuideTypeEnum::SpiderCocoon,
                                         GuideTypeEnum::StoryCollection, GuideTypeEnum::RoleCompose}) {
            GuidePoints points;
            const bool isRole = type == GuideTypeEnum::RoleCompose;
            if (areThere)
                points = {{1, leader + Vec3{0, 0, -30.5f}, isRole ? 1007 : 0}, {2, leader + Vec3{20, 0, 0}, 11}};
            // Only one recruit is used, so the four kinds give 2 + 2 + 2 + 1 = 7 arrows. The
            // minimum keeps an empty list empty; a plain resize to 1 would add a point.
            if (isRole) points.resize(std::min<size_t>(points.size(), 1));
            Fire(BattleShowGuidePointEventArgs{type, std::move(points)});
        }
        game.Run(1 / 60.f);
        int shown = 0;
        for (int i = 0; i < panel.ChildCount(); ++i) shown += panel.Child(i).IsVisible();
        return shown;
    };
    // Children that are visible without these targets, so that the comparison below counts only
    // the new arrows.
    const int others = show(false);
    EXPECT_EQ(show(true), others + 7);
    const int made = panel.ChildCount();
    // The last pass has i = 499 and shows the arrows, which the checks of the recruit's arrow
    // below need.
    for (int i = 0; i < 500; ++i) show(i % 2 == 1);
    EXPECT_EQ(panel.ChildCount(), made);

    // The arrow to a recruit is on a ring around the middle of the screen and shows the recruit's face.
    engine::Widget& recruit = panel.Child(panel.ChildCount() - 1);
    // RoleCompose is the last kind that show sends, so its arrow was made last and is the last
    // child.
    EXPECT_TRUE(recruit.IsVisible());
    EXPECT_EQ(recruit.At("dir").Text(), Metres(30));
    EXPECT_NEAR(recruit.X() + recruit.Width() / 2, panel.Width() / 2, 2);
    // The recruit is straight behind the leader, which is down on the screen. The ring's radius is
    // half the panel's width minus half the arrow's: with a panel of 600 and an arrow of 100, the
    // arrow's middle is 250 below the centre.
    EXPECT_NEAR(recruit.Y() + recruit.Height() / 2, panel.Height() / 2 + panel.Width() / 2 - recruit.Width() / 2, 2);
}

// A marker at the edge of the screen moves aside gradually when it would cover a passing hero. It never jumps to the
// hero's other side.
TEST(BattleHud, MarkerMakesRoomForHero)
{
    BattleGame game;
    game.Fight(1011);
    The<engine::Clock>().Pause();
    game.Run(0.1f);
    engine::Widget& panel = game.At("BattleForm.pointParent");
    const Vec3 leader = The<BattleManager>().GetMainRole()->Object().Position();
    // The last hero in the line, so that the leader, from whom all positions are measured, stays
    // where he is.
    engine::SceneObject& hero = BattleGame::Battle().BattleRoleGroup().GetAllAliveRoles().back()->Object();
    const auto show = [&](Vec3 passer) {
        hero.SetPosition(leader + passer);
        Fire(BattleShowGuidePointEventArgs{GuideTypeEnum::SpiderCocoon, {{2, leader + Vec3{0, 0, -30.5f}, 0}}});
        game.Run(1 / 60.f);
    };
    // The hero stands in front of the leader, away from the marker below, so this gives the
    // marker's place at rest.
    show({0, 0, 2});
    engine::Widget& marker = panel.Child(panel.ChildCount() - 1);
    const float start = marker.X(), height = marker.PointIn(panel, {0, marker.Height() / 2}).Y;
    Vec3 offset; // from the leader to a hero whose chest is at the marker's height on the screen
    // Moves the point back in small steps until it is low enough on the screen. FromWorld counts
    // from the corner of the whole interface, so the panel's own Y is subtracted.
    while (The<engine::Gui>().FromWorld(leader + offset + Vec3{0, 1.1f, 0})->Y - panel.Y() < height)
        offset.Z -= 0.02f;
    float max = 0, farthest = 0, last = start;
    // The hero crosses the marker from left to right in about 150 frames. For each frame the loop
    // records the marker's step since the last one and its distance from the place at rest.
    for (offset.X = -3; offset.X < 3; offset.X += 0.04f) {
        show(offset);
        max = std::max(max, std::abs(marker.X() - last));
        last = marker.X();
        farthest = std::max(farthest, std::abs(last - start));
    }
    // The marker must really have given way, but in steps smaller than a sixth of its width. A
    // jump to the hero's other side would be one large step. When the hero is 3 m past, it must be
    // back.
    EXPECT_GT(farthest, marker.Width() / 4);
    EXPECT_LT(max, marker.Width() / 6);
    EXPECT_NEAR(last, start, 2);
}

// Skill cards and messages cannot move aside, so they become transparent: quickly, but only those that cover a hero.
TEST(BattleHud, SignsBecomeTransparentOverHeroes)
{
    BattleGame game;
    game.Fight(1011);
    OpenBossWarningForm(BossWarning::Elite, 3101);
    game.Run(4);
    Fire(ShowReportDamage{1001, 5000});
    game.Run(1);
    // The loop below runs for 18 s, much longer than a damage banner lasts, so the clock is
    // stopped while all three signs are on the screen.
    The<engine::Clock>().Pause();
    auto& gui = The<engine::Gui>();
    engine::SceneObject& hero = BattleGame::Battle().BattleRoleGroup().GetAllAliveRoles().back()->Object();
    const Vec3 before = hero.Position();
    const std::vector<engine::Widget*> signs{&game.At("BattleForm.roleItemPanel.cards.0.icon"),
                                             &game.At("BattleForm.MonsterIcon"),
                                             &game.At("BattleForm.battleReportPanel")};
    for (const engine::Widget* sign : signs) {
        ASSERT_TRUE(sign->IsShown()) << sign->Path();
        const Vec2 middle = sign->PointIn(gui.Root(), Vec2{sign->Width(), sign->Height()} * 0.5f);
        // Each pass turns the remaining distance on the screen into a small step on the ground:
        // 100 pixels to the right become 0.5 m. Down on the screen is −Z in the world, hence the
        // minus. Repeating this replaces an exact inverse of the projection.
        for (int i = 0; i < 200; ++i) { // moves the hero behind the sign
            const Vec2 offset = middle - *gui.FromWorld(hero.Position() + Vec3{0, 1, 0});
            hero.SetPosition(hero.Position() + Vec3{offset.X, 0, -offset.Y} * 0.005f);
        }
        game.Run(0.5f);
        // Compares two truth values, so it checks both directions: the covered sign must be faint,
        // and the other two must not be.
        for (const engine::Widget* other : signs) EXPECT_EQ(other->Alpha() < 0.4f, other == sign) << other->Path();
        hero.SetPosition(before);
        game.Run(0.5f);
        // Half a second after the hero has left, the sign is still fairly transparent, since it
        // returns more slowly than it fades. After 5 more seconds it must be almost opaque.
        EXPECT_LT(sign->Alpha(), 0.7f) << "it does not flicker when heroes walk past";
        game.Run(5);
        EXPECT_GT(sign->Alpha(), 0.95f);
    }
}

TEST(BattleHud, NumbersDoNotCoverEachOther)
{
    BattleGame game;
    game.Fight(1011);
    const Roles heroes = BattleGame::Battle().BattleRoleGroup().GetAllAliveRoles();
    ASSERT_EQ(heroes.size(), 2u); // both stand side by side
    engine::Widget& heads = game.At("BattleForm.heads");
    size_t max = 0;
    for (int i = 0; i < 200; ++i) {
        // A new pair of hits every third of a second, before the older numbers have gone, so that
        // they compete for space.
        if (i % 20 == 0) { // repeated hits on both heroes
            for (RoleBase* hero : heroes) Fire(FlyTextEventArgs{hero, -148, i % 40 == 0});
        }
        game.Run(1 / 60.f);
        struct Letters {
            Vec2 Middle, Size;
        };
        std::vector<Letters> seen;
        for (int k = 0; k < heads.ChildCount(); ++k) {
            engine::Widget *item = &heads.Child(k), *text = item->Find("text");
            // The damage of −148 is written without its sign. Labels that are already fading are
            // left out, so they may be covered.
            if (!text || text->Text() != "148" || !item->IsVisible() || item->Alpha() < 0.9f) continue;
            const Vec2 size = Vec2{text->Width(), text->Height() * 0.7f} * item->Scale(); // digits have no descenders
            seen.push_back({text->PointIn(heads, Vec2{text->Width(), text->Height()} * 0.5f), size});
        }
        max = std::max(max, seen.size());
        for (size_t a = 0; a < seen.size(); ++a) {
            for (size_t b = 0; b < a; ++b) {
                // Two texts are apart if their middles differ by at least half the sum of their
                // sizes on one axis. One axis is enough.
                const Vec2 gap = seen[a].Middle - seen[b].Middle, size = (seen[a].Size + seen[b].Size) * 0.5f;
                EXPECT_TRUE(std::abs(gap.X) >= size.X || std::abs(gap.Y) >= size.Y) << "in frame " << i;
            }
        }
    }
    // Without this, the test would also pass if hardly any numbers were ever visible together.
    EXPECT_GE(max, 3u);
}

TEST(BattleHud, OneMissTextFollowsHero)
{
    BattleGame game;
    game.Fight(1011);
    const Roles heroes = BattleGame::Battle().BattleRoleGroup().GetAllAliveRoles();
    // Searches again at each call, because labels are reused and a kept pointer could show another
    // text later.
    const auto misses = [&] {
        std::vector<engine::Widget*> found;
        engine::Widget& heads = game.At("BattleForm.heads");
        for (int i = 0; i < heads.ChildCount(); ++i) {
            engine::Widget* text = heads.Child(i).Find("text");
            if (text && text->Text() == "Miss" && heads.Child(i).IsVisible()) found.push_back(&heads.Child(i));
        }
        return found;
    };
    Fire(FlyTextEventArgs{.Owner = heroes[0], .Number = 36}); // the word "Miss" will reuse this label
    game.Run(1.6f);
    for (RoleBase* hero : heroes) Fire(FlyTextEventArgs{.Owner = hero, .IsInvincible = true});
    game.Run(0.3f);
    // Two heroes avoid a hit in the same moment, but only one word may appear.
    ASSERT_EQ(misses().size(), 1u);
    const float before = misses()[0]->X();
    const Vec3 position = heroes[0]->Object().Position() + Vec3{2, 0, 0};
    heroes[0]->Object().SetPosition(position);
    game.Run(0.1f);
    ASSERT_EQ(misses().size(), 1u);
    // The label must follow its hero within 0.1 s, not stay where it appeared.
    EXPECT_GT(misses()[0]->X(), before + 40);
    game.Run(2);
    EXPECT_TRUE(misses().empty());
}

}
