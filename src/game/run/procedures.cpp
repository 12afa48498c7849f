/*
 * Gives the procedures their common logging and error handling, and starts the state machine. An
 * exception in a procedure's routine goes to the recovery function set here: during a battle or
 * the change into one it leads back to the lobby with a notice, otherwise to the launch page.
 */
#include "game/run/procedures.h"

#include "engine/app/texts.h"
#include "game/core/chosen_battle.h"
#include "game/core/launch_page.h"
#include "game/core/scene_events.h"
#include "game/run/procedure_init_resource.h"

namespace game {

void ProcedureBase::OnEnter() { Log(engine::Level::Debug, "{0}", ProcedureName()); }

void ProcedureBase::FailStart(const std::vector<std::string>& reasons) { The<LaunchPageComponent>().Fail(reasons); }

void ProcedureBase::RunRoutine(std::function<Routine()> work)
{
    // `work` is moved into the closure because the routine can still run after this call has
    // returned.
    m_Scope.Run([this, work = std::move(work)]() -> Routine {
        // Holds a copy of the message, because the exception no longer exists when Recover is
        // called after the handler.
        std::string error;
        try {
            co_await work();
            co_return;
        } catch (const std::exception& thrown) {
            error = thrown.what();
        }
        Owner().Procedures().Recover(error);
    });
}

namespace {
// Holds the subscription outside the procedures, so that changing the procedure does not end it.
struct GameEvents {
    Scope Events;
};
}

static void ReturnToLobby(engine::StateMachine<engine::App>& procedures, const std::string& message)
{
    // Set before the change, so that the notice is already there when the next procedure is
    // entered.
    The<ChosenBattle>().Notice = message;
    procedures.Change<ProcedureChangeSceneBattleToMenu>();
}

void StartProcedures(engine::App& app)
{
    auto& procedures = app.Procedures();
    The<GameEvents>().Events.On<BattleAborted>(
        [&procedures](const BattleAborted& event) { ReturnToLobby(procedures, event.Message); });
    // Set before Start, so that it also covers errors in the first procedure.
    procedures.SetRecovery([&app, &procedures](const std::string& message) {
        if (procedures.IsIn<ProcedureBattle>() || procedures.IsIn<ProcedureChangeSceneMenuToBattle>()) {
            Log(engine::Level::Warning, "battle aborted, returning to the lobby: {0}", message);
            return ReturnToLobby(procedures, engine::Text("text_core_battlefailed"));
        }
        The<LaunchPageComponent>().Fail({message});
    });
    procedures.Start<ProcedureLaunch, ProcedureSplash, ProcedureCheckVersion, ProcedureCheckResource,
                     ProcedureUpdateResource, ProcedureInitResource, ProcedurePreload, ProcedurePrepare,
                     ProcedureChangeScenePrepareToMenu, ProcedureMenu, ProcedureChangeSceneMenuToBattle,
                     ProcedureBattle, ProcedureChangeSceneBattleToMenu>();
}

}
