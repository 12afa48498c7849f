/*
 * Drives the real game from a test: it changes table rows, enters a stage, waits for the fight and
 * kills enemies until a condition holds. Row changes belong before Enter() or Fight(), which start
 * the battle. Event handlers collect results and finish forms meanwhile, so a test can read them
 * after the battle.
 */
#pragma once
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/finish/finish_data.h"
#include "game/core/form_ids.h"
#include "game/core/scene_events.h"
#include "game/core/test_component.h"
#include "game/data/rows/battles.h"
#include "game/data/tables.h"
#include "game/dev/self_play.h"
#include "game/lobby/chapter_manager.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

namespace battles {

using namespace game;
using engine::The;

// Runs the real game for a test, which can change stages and fighters.
struct BattleGame : TestGame {
    engine::Scope Events;
    std::vector<StagePassEvent> Results; // results of the finished battles
    int FinishForms = 0;                 // number of finish forms that have opened

    explicit BattleGame(uint64_t seed = 1, bool hasPicture = false)
        : BattleGame(TestGameOptions{.Seed = seed, .HasPicture = hasPicture})
    {}
    explicit BattleGame(TestGameOptions options) : TestGame(std::move(options))
    {
        Events.On<StagePassEvent>([this](const StagePassEvent& event) { Results.push_back(event); });
        Events.On<engine::FormOpened>(
            [this](const engine::FormOpened& form) { FinishForms += form.Id == int(UIFormId::FinishForm); });
    }
    // The handlers capture `this`. Members are destroyed in reverse order, so Results would go
    // before Events; ending the events here keeps a late event from reaching a destroyed vector.
    ~BattleGame() { Events.End(); }

    // Entities of the group that are not a T are skipped. The pointers are borrowed from the
    // entities.
    template <class T>
    static std::vector<T*> FindEntities(const char* group)
    {
        std::vector<T*> found;
        for (engine::Entity* one : The<engine::Entities>().InGroup(group)) {
            if (auto* entity = dynamic_cast<T*>(one)) found.push_back(entity);
        }
        return found;
    }
    // Replaces a battle's row. `columns`: its values, beginning with the column NaturalRefresh.
    static void SetBattleRow(int battleId, const std::string& columns)
    {
        // Starts from a new row, so no value of the old one survives. For battle 5 the text begins
        // with "\t5\t\t": an empty column, the id and another empty column, then `columns`.
        DRBattleBase row;
        engine::ReadTextRow("\t" + std::to_string(battleId) + "\t\t" + columns, row);
        Edit(GetDRBattleBase(battleId)) = row;
    }
    void Enter(int stageId) // starts a chapter stage or a daily mission
    {
        // 100001 is a daily mission, 1011 a chapter stage, which must be made current before the
        // event is fired.
        if (stageId > 100000) {
            EnterStage(stageId);
        } else {
            The<ChapterManager>().SetCurrentStage(stageId);
            Fire(EnterToBattle{BattleModeEnum::CHAPTER});
        }
        RunTo<ProcedureBattle>();
    }
    void Fight(int stageId, bool areHeroesIdle = true)
    {
        // Both flags are set before the battle starts. With `areHeroesIdle` false they are
        // cleared, so values from an earlier fight don't linger.
        The<Test::TestComponent>().RoleStopFire = The<Test::TestComponent>().IsRoleInvincible = areHeroesIdle;
        Enter(stageId);
        WaitForFight();
        Run(0.1f);
    }
    void WaitForFight() // waits until the fight begins
    {
        RunUntil([] {
            CloseInstructions();
            return The<engine::Forms>().Find(UIFormId::BattleForm) != nullptr;
        });
    }
    static BattleModeBase& Battle() { return The<BattleManager>().Battle(); }
    static Enemies ActivatedEnemies() { return Battle().BattleEnemyManager().GetEnemyBySight({}, 1000); }
    // Returns how many enemies this call has killed. Dead and inactive ones don't count toward
    // `max`.
    static int Kill(int max = 1000)
    {
        int killed = 0;
        for (Enemy* enemy : ActivatedEnemies()) {
            if (killed < max && !enemy->IsDead() && enemy->IsActive()) {
                enemy->EnemyDie();
                ++killed;
            }
        }
        return killed;
    }
    // Kills all enemies as soon as they are active, until `isTrue` returns true.
    void KillUntil(const std::function<bool()>& isTrue, float seconds = 30)
    {
        // Kills before it asks, so enemies that are active at the first check die even if `isTrue`
        // holds already.
        const auto kill = [&] {
            Kill();
            return isTrue();
        };
        RunUntil(kill, seconds);
    }
    void KillAll(float seconds = 200)
    {
        KillUntil([] { return The<BattleManager>().IsBattleFinish(); }, seconds);
    }
    static bool IsBossCalled() { return Battle().Verdict().IsBossCalled(); }
    std::string RemainingText() { return At("BattleForm.panelTargetNumber.amount").Text(); }
    BattleFinishResultEnum Result() const { return Battle().BattleFinishResult(); }
};

// The tab-separated columns start with waves, zombies and elites. Both waves need their own entry
// in each, and `*` separates the entries of zombies and elites.
inline const std::string TwoWaves =
    "[5,1,12,0,20,0,0][8,2,10,0,15,0,2]\t[1101,100]*[1101,100]\t[3101,100]*[3101,100]\t0\t\t";
inline const std::string OneWave = "[3,0,0,0,0,0,0]\t[1101,100]\t[3101,100]\t0\t\t";
inline const std::string BossWave = "[2,0,0,0,0,0,0]\t[1101,100]\t[3101,100]\t4101\t\t";

}
