/*
 * Plays one chapter stage from the lobby to the rewards with a team that the test picks by
 * tapping, as a player would. It first prepares the save: heroes unlocked and levelled, earlier
 * stages passed. Then it swaps the team on the page before the battle and subscribes to skill and
 * damage events before it starts the fight. The team must win by its own strength, and the
 * collected events, the cards and the finish form show that each chosen hero took part.
 */
#include "game/battle/hud_events.h"
#include "game/battle/population/role_events.h"
#include "game/core/form_ids.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/save/records/hero_records.h"
#include "tests/game/battle/battle_game.h"

using namespace battles;

// The player replaces Daric by three other heroes. Their cards, skills and damage banners must all appear.
TEST(OwnTeam, CarlRosaliaAndLycurisWinWithoutDaric)
{
    BattleGame game(3);
    auto& heroes = The<NewRoleManager>();
    for (const DRNewRoleBase* hero : GetDRRoleBaseCanUse()) {
        if (!heroes.IsRoleUnLock(hero->Id)) heroes.RewardRoleUnlock(hero->Id, "");
        // A reference into the stored record, so the levels set here are part of the text that is
        // loaded again below.
        DBNewRoleInfo& saved = *heroes.GetDBRoleInfo(hero->Id);
        saved.roleLevel = saved.weaponInfo->weaponLevel = 14;
    }
    heroes.LoadText(heroes.ModuleText()); // loads the save again: the new levels unlock skills
    // Passing the four stages before 1051 puts the save in the state of a player who has arrived
    // there.
    for (const int stage : {1011, 1021, 1031, 1041}) The<ChapterManager>().StagePass(stage);
    The<ChapterManager>().SetCurrentStage(1051);
    game.ToLobby();
    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    game.CloseEnemyTip();
    const std::string page = "MenuReadyBattleForm.";
    for (int i = 0; i < 2; ++i) { // the first tap shows who can leave, the second removes the hero
        game.Press(page + "TeamPanel.RoleSelectList.Role_0");
        game.Run(0.4f);
    }
    EXPECT_TRUE(heroes.IsTeamEmpty(0));
    // The list of owned heroes scrolls, so each hero is looked up by name and brought into view
    // before the tap. The search relies on the hero being in the list, which the unlocking above
    // provides.
    engine::Widget& owned = game.At(page + "RoleLibPanel.RoleLibList");
    for (const char* hero : {"Role_1008", "Role_1010", "Role_1017"}) {
        int index = 0;
        while (owned.Child(index).Name() != hero) ++index;
        owned.ScrollTo(index);
        game.Press(page + "RoleLibPanel.RoleLibList." + hero);
        game.Run(0.4f); // a faster tap would count as the second half of a double tap
    }
    // Heroes fill the slots in the order of the taps, and 0 stands for an empty slot.
    EXPECT_EQ(heroes.GetTeam(0).HeroIdsBySlot(), (std::vector{1008, 1010, 1017, 0, 0}));

    std::map<int, int> casts;
    std::map<int, int64_t> banners;
    // Subscribed before the battle begins, so that the earliest skills and banners are counted
    // too.
    game.Events.On<BattleRoleStartUseSkill2EventArgs>([&](const auto& event) { ++casts[event.RoleId]; });
    game.Events.On<ShowReportDamage>([&](const auto& reported) { banners[reported.RoleId] += reported.TotalDamage; });
    game.Press(page + "BottomPanel.BattleBtn");
    game.RunTo<ProcedureBattle>();
    game.WaitForFight();
    game.Run(5);
    for (const char* hero : {"1008", "1010", "1017"})
        EXPECT_TRUE(game.At("BattleForm.roleItemPanel.cards.Item_" + std::string(hero)).IsShown()) << hero;
    std::vector<engine::Vec2> faces; // middles of the skill icons, which must not cover each other
    engine::Widget& cards = game.At("BattleForm.roleItemPanel.cards");
    for (int i = 0; i < cards.ChildCount(); ++i) {
        const engine::Widget& face = cards.Child(i).At("icon");
        // Middles are converted to the coordinates of the common parent; otherwise icons on
        // different cards could not be compared.
        if (cards.Child(i).Order() < 100 && face.IsShown())
            faces.push_back(face.PointIn(cards, {face.Width() / 2, face.Height() / 2}));
    }
    EXPECT_GE(faces.size(), 3u);
    for (size_t i = 0; i < faces.size(); ++i) {
        // Compares each pair once: three icons give the pairs (1, 0), (2, 0) and (2, 1).
        for (size_t j = 0; j < i; ++j)
            EXPECT_GT(std::hypot(faces[i].X - faces[j].X, faces[i].Y - faces[j].Y), 45) << i << " " << j;
    }
    // Nothing is killed by the test here. It only closes instructions, and the team has 500
    // seconds to finish the stage.
    game.RunUntil(
        [] {
            CloseInstructions();
            return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr;
        },
        500);
    for (const int hero : {1008, 1010, 1017}) EXPECT_GT(casts[hero], 0) << hero;
    EXPECT_GT(banners[1017], 0);
    // Asks with count, because the index operator would add an entry for the hero who must be
    // absent.
    EXPECT_EQ(casts.count(1001), 0u);
    // Gives the finish form time to fill its list of rewards before the cells are counted.
    game.Run(4);
    EXPECT_GE(game.At("FinishForm.RewardsPanel.RewardsList").CellCount(), 5);
    EXPECT_TRUE(The<ChapterManager>().IsStagePassed(1051));
}
