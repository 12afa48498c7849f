/*
 * Plays runs of the tower from entry to payout and checks the gold, layers, talents and health
 * that they leave behind. TowerRun keeps the heroes from firing and from being hurt, so the tests
 * decide when anyone dies. A test enters 500001, moves on with Climb or ToNextFight, which also
 * make the choices between fights, and may finish with End. Progress lives in shared managers, so
 * values that a later step changes are read beforehand.
 */
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "game/battle/enemies/enemy_data.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/queries.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/trial.h"
#include "game/data/tables.h"
#include "game/dev/tower_choices.h"
#include "game/meta/activities/role_talent_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "tests/game/battle/battle_game.h"

using namespace battles;

namespace {

int Gold() { return The<ItemManager>().GetItemNum(ItemIdEnum::Gold); }
TrialLandManager& Tower() { return The<TrialLandManager>(); }
// Callers switch invincibility off first, because TowerRun starts with it on.
void Hurt(RoleBase& hero, int damage)
{
    const Hit hit = MakeHit();
    hit->DamageType = DamageType::REAL;
    hit->Damage = damage;
    hero.ReduceHP(hit);
}

struct TowerRun : BattleGame {
    explicit TowerRun(const std::string& folder = "") : BattleGame(TestGameOptions{.DataFolder = folder})
    {
        The<game::Test::TestComponent>().RoleStopFire = true;
        SetInvincible(true);
    }
    static void SetInvincible(bool is) { The<game::Test::TestComponent>().IsRoleInvincible = is; }
    // Kills all enemies and chooses talents and enemy groups by itself, until `layers` more layers are cleared.
    void Climb(int layers)
    {
        // The goal is relative: from layer 1, Climb(2) stops on layer 3 with two layers cleared.
        const int goal = Tower().GetCurrentLayer() + layers;
        int frame = 0;
        RunUntil(
            [&] {
                if (++frame % 10 == 0) ChooseInTower();
                Kill();
                // The second condition is needed at the top. Climb(10) from layer 3 aims at layer
                // 13, but the tower has ten layers, so the finished battle ends the wait.
                return Tower().GetCurrentLayer() >= goal || The<BattleManager>().IsBattleFinish();
            },
            60.f * float(layers));
    }
    // Makes the choices between fights but kills nobody, so it returns with the battle form open
    // and living enemies on the field.
    void ToNextFight()
    {
        int frame = 0;
        RunUntil([&] {
            if (++frame % 10 == 0) ChooseInTower();
            return The<engine::Forms>().Find(UIFormId::BattleForm) && !ActivatedEnemies().empty();
        });
    }
    void End(BattleFinishResultEnum result)
    {
        // The pause button is on the battle form, and a defeat needs heroes in a fight, so every
        // ending starts from a running one.
        ToNextFight();
        if (result == BattleFinishResultEnum::GIVE_UP) {
            Press("BattleForm.btnPause");
            // Gives the next page time to open before its button is pressed.
            Run(0.5f);
            Press("TrialLandPauseForm.panel.giveUp");
            Run(0.5f);
            Press("CommonConfirmTipsForm.window.btnConfirm");
        } else if (result == BattleFinishResultEnum::ROLE_ALL_DEAD) {
            SetInvincible(false);
            for (RoleBase* hero : Battle().BattleRoleGroup().GetAllAliveRoles()) Hurt(*hero, 1000000);
        } else {
            // More layers than can be left, so this climbs until the battle is won.
            Climb(10);
        }
        RunUntil([] { return The<BattleManager>().IsBattleFinish(); });
    }
};

// A run pays its gold once, even on the top layer, uses one of the day's runs, and leaves no talents for the next.
TEST(RoadOfTrial, PaysOnceForEachResult)
{
    using enum BattleFinishResultEnum;
    for (const auto result : {GIVE_UP, ROLE_ALL_DEAD, MISSION_SUCESS}) {
        TowerRun game;
        const int before = Gold();
        int reported = 0; // kills reported to the tasks
        game.Events.On<StatisticsEnemyEvent>([&](const StatisticsEnemyEvent& event) {
            for (const auto& [type, number] : event.KillEnemyDic) reported += number;
        });
        game.Enter(500001);
        game.Climb(2);
        ASSERT_EQ(Tower().GetCurrentLayer(), 3);
        // Both are read on layer 3, before the run is over. The purse then holds the gold of the
        // two cleared layers, and the run has not yet been taken off the day's number.
        const int runs = Tower().GetSweepChalleng(), purse = Tower().GetRewardInfo()->Number;
        EXPECT_GT(purse, 0);
        game.End(result);
        EXPECT_EQ(game.Result(), result);
        int all = 0; // gold for all layers of the difficulty, if the easiest enemies are chosen in each
        for (const DRBattleBaseRoadOfTrial* layer : GetTrialLandLibByDiff(1))
            all += GetRoadOfTrialStrategy(layer->PushTowermonstergroup.at(0)).Integral;
        game.Run(1); // until the last enemies are dead
        // Read before the return to the lobby, while the battle still holds its count.
        const int killed = TowerRun::Battle().BattleEnemyManager().KillNumber();
        game.ToLobby();
        EXPECT_EQ(Gold() - before, result == MISSION_SUCESS ? all : purse);
        EXPECT_FALSE(Tower().GetRewardInfo() || CanResumeTower());
        EXPECT_EQ(Tower().GetCurrentLayer(), 1);
        // Layer 3 was entered but not cleared, so a lost or abandoned run counts only 2.
        EXPECT_EQ(Tower().GetHighestLayer(), result == MISSION_SUCESS ? 10 : 2);
        EXPECT_EQ(Tower().GetSweepChalleng(), runs - 1);
        EXPECT_EQ(reported, killed);
        EXPECT_EQ(The<RoleTalentManager>().GetTalentIdLibs().Count(), 0);
    }
}

// The battle form opens again on each floor.
TEST(RoadOfTrial, KeepsSelectedSpeedOnAllFloors)
{
    TowerRun game;
    engine::Scope vip;
    // With this bonus the battle starts at 2.5. The button then switches to 1, and the form of the
    // next floor must not put the bonus speed back.
    VipBonus_SpeedUp.SetHandler(vip, [] { return 2.5f; });
    game.Enter(500001);
    game.ToNextFight();
    EXPECT_EQ(The<engine::Clock>().Speed(), 2.5f);
    game.Press("BattleForm.SpeedUpBtn");
    game.Climb(1);
    game.ToNextFight();
    EXPECT_EQ(The<engine::Clock>().Speed(), 1);
}

// The last enemies of a layer die together with a spider, from which small spiders would split off.
TEST(RoadOfTrial, ClearedLayerStaysEmpty)
{
    constexpr int Spider = 20200;
    TowerRun game;
    game.Enter(500001);
    game.ToNextFight();
    const auto spider = engine::MakePooled<EnemyData>(Spider);
    Fire(BattleEnemyCreateRequestEventArgs{spider, true});
    // The spider has to be active before the climb, so that it dies together with the rest of the
    // layer.
    game.RunUntil([&] {
        const auto* shown = The<engine::Entities>().Find<Enemy>(spider->Id);
        return shown && shown->IsActive();
    });
    game.Climb(1);
    int appeared = 0;
    // Subscribes only after the layer is cleared, so that its own enemies are not counted. The
    // cast leaves out entities that are not enemies.
    game.Events.On<engine::EntityShown>(
        [&](const engine::EntityShown& event) { appeared += dynamic_cast<Enemy*>(event.Entity.Get()) != nullptr; });
    game.Run(2);
    EXPECT_EQ(appeared, 0);
}

TEST(RoadOfTrial, DefeatNamesHeroWhoCouldJoin)
{
    constexpr int Julia = 1007;
    TowerRun game;
    The<NewRoleManager>().RewardRoleUnlock(Julia, "test");
    // Julia is now owned but in none of the teams for this stage, which makes her the hero whom
    // the hint can suggest.
    for (const int team : TeamsFor(500001)) The<NewRoleManager>().RemoveFromTeam(Julia, team);
    game.Enter(500001);
    game.Climb(1);
    game.End(BattleFinishResultEnum::ROLE_ALL_DEAD);
    game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::FinishForm) != nullptr; });
    game.Run(3);
    const engine::Widget& hint = game.At("FinishForm.Hint");
    EXPECT_TRUE(hint.IsShown());
    EXPECT_EQ(hint.Text(), engine::Text("text_defeat_hint_team", engine::Text("text_name_role_1007")));
}

// A talent for a random hero acts on the same hero each time it is taken, also when the run is resumed.
TEST(RoadOfTrial, RandomTalentKeepsItsHero)
{
    constexpr int MoreHealth = 1013;
    TowerRun game;
    for (const int id : {1002, 1005, 1007}) {
        The<NewRoleManager>().RewardRoleUnlock(id, "test");
        The<NewRoleManager>().AddToTeam(id, 0);
    }
    game.Enter(500001);
    game.ToNextFight();
    const auto heroes = TowerRun::Battle().BattleRoleGroup().GetAllAliveRoles();
    // The three heroes added above and one who was in the team already.
    ASSERT_EQ(heroes.size(), 4u);
    std::vector<int> health;
    for (const RoleBase* hero : heroes) health.push_back(hero->GetRoleData().MaxHp());
    auto& talents = The<RoleTalentManager>();
    // One talent could hit the same hero by luck. If each of the eight picked anew among four
    // heroes with equal chances, all would agree only once in 4^7 = 16,384 runs.
    for (int i = 0; i < 8; ++i) talents.AddTalent(MoreHealth);
    for (int i = 0; i < 8; ++i) {
        // The talents are stored before ClearTalent drops them, then dealt again from the stored
        // list, as when a run is resumed.
        The<TrialLandManager>().UpdateTalentAndRoleInfo();
        talents.ClearTalent();
        talents.DealReconnectTalent(The<TrialLandManager>().GetTalentInfos());
    }
    int grown = 0;
    // Counts the heroes whose maximum has grown. A second one would mean that a talent changed its
    // hero on the way.
    for (size_t i = 0; i < heroes.size(); ++i) grown += heroes[i]->GetRoleData().MaxHp() > health[i];
    EXPECT_EQ(grown, 1);
}

// The program ends on the tower's fourth layer. After a restart, the lobby asks whether to continue the run: "yes"
// returns to the fourth layer, "no" ends the run and gives its gold to the player. Then the lobby does not ask again.
TEST(RoadOfTrial, RunContinuesAfterCrash)
{
    // All four games below use this folder one after the other, so each finds what the previous
    // one saved. It is declared first to outlive them.
    engine::TemporaryFolder folder;
    const auto asks = [] { return The<engine::Forms>().Find(UIFormId::CommonConfirmTipsForm) != nullptr; };
    int gold = 0, purse = 0, health = 0, talent = 0;
    {
        TowerRun game(folder.Path);
        gold = Gold();
        game.Enter(500001);
        game.Climb(3);
        game.SetInvincible(false);
        RoleBase& hero = *The<BattleManager>().GetMainRole();
        Hurt(hero, 300);
        health = hero.CurHp();
        // Health is noted before this call, which can still choose talents. The check after the
        // restart therefore allows a deviation of half the value.
        game.ToNextFight();
        ASSERT_EQ(Tower().GetCurrentLayer(), 4);
        purse = Tower().GetRewardInfo()->Number;
        // Needs at least one talent, which the choices during the climb provide.
        talent = The<RoleTalentManager>().GetTalentIdLibs().begin()->first;
    }
    {
        // The game must not go to the lobby by itself here, because the test wants to meet the
        // question and answer it.
        TestGameOptions options{.DataFolder = folder.Path, .IsToLobby = false};
        TestGame game(options);
        game.RunUntil(asks);
        game.Run(1);
        game.Press("CommonConfirmTipsForm.window.btnConfirm");
        game.RunTo<ProcedureBattle>();
        game.RunUntil([] { return The<engine::Forms>().Find(UIFormId::TrialLandBuffSelectForm) != nullptr; });
        EXPECT_EQ(Tower().GetCurrentLayer(), 4);
        EXPECT_TRUE(The<RoleTalentManager>().HasTalentById(talent));
        EXPECT_NEAR(The<BattleManager>().GetMainRole()->CurHp(), health, health / 2);
    }
    {
        // The resumed run was broken off as well, so the same save brings the question up a second
        // time.
        TestGameOptions options{.DataFolder = folder.Path, .IsToLobby = false};
        TestGame game(options);
        game.RunUntil(asks);
        game.Run(1);
        game.Press("CommonConfirmTipsForm.window.btnCancel");
        game.Run(1);
        // The purse was noted in the first game, so this also shows that resuming neither lost nor
        // doubled it.
        EXPECT_EQ(Gold(), gold + purse);
        EXPECT_EQ(Tower().GetCurrentLayer(), 1);
    }
    // This game goes on to the lobby by itself. No question may be open there, and the gold must
    // not be paid again.
    TestGame game({.DataFolder = folder.Path});
    EXPECT_FALSE(asks() || CanResumeTower());
    EXPECT_EQ(Gold(), gold + purse);
}

}
