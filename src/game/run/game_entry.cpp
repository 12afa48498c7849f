/*
 * Brings the game up on an engine application and ends it on request. Begin registers the classes,
 * creates the services, subscribes to shutdown requests and then hands control to the procedures.
 * Register also gives the engine a lookup that turns form ids into form descriptions.
 */
#include "game/run/game_entry.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "game/core/config_asset.h"
#include "game/core/date_time.h"
#include "game/core/input_manager.h"
#include "game/core/launch_page.h"
#include "game/core/loading_page.h"
#include "game/core/setting_manager.h"
#include "game/core/test_component.h"
#include "game/core/time_stamp.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/system.h"
#include "game/dev/cheats.h"
#include "game/run/procedures.h"
#include "game/run/register.h"
#include "game/ui/gui_sources.h"

#include <map>

namespace game {

namespace {

struct FormTable {
    std::map<int, engine::FormInfo> Forms;

    // Builds a description at the first request and keeps it. std::map does not move its nodes, so
    // a returned pointer stays valid while other forms are added. An id without a row gives null
    // and is not stored, so the next request searches the rows again.
    const engine::FormInfo* Find(int id)
    {
        const auto known = Forms.find(id);
        if (known != Forms.end()) return &known->second;
        const DRUIForm* row = engine::Rows<DRUIForm>().Find(id);
        if (!row) return nullptr;
        return &Forms
                    .emplace(id, engine::FormInfo{row->AssetName, row->UIGroupName, row->AllowMultiInstance,
                                                  row->PauseCoveredUIForm})
                    .first->second;
    }
};

}

// The scope lives in this shared object and not in Begin, so the subscriptions outlast that call.
struct GameEntry::GameEvents {
    Scope Events;
};

void GameEntry::Register()
{
    RegisterAll();
    The<engine::Forms>().SetTable([](int id) { return The<FormTable>().Find(id); });
    FillGuiSources();
}

void GameEntry::Begin(engine::App& app)
{
    Register();
    ReadConfig("test", The<Test::TestComponent>());

    // The services below are created in this order, because they are destroyed in the reverse order.
    The<GameConfigComponent>();
    The<SettingManager>();
    The<TimeStampComponent>();
    The<DateTimeComponent>();
    The<InputManager>();
    The<LaunchPageComponent>();
    The<LoadingPageComponent>();
    The<GameEvents>().Events.On<ShutdownRequest>([](const ShutdownRequest& request) { Shutdown(request.Type); });
    Test::HandleCheatKeys(The<GameEvents>().Events);
    StartProcedures(app);
}

void GameEntry::Shutdown(ShutdownType shutdownType)
{
    if (shutdownType == ShutdownType::Quit) engine::TheApp().Quit();
    if (shutdownType == ShutdownType::Restart) engine::TheApp().Restart();
}

}
