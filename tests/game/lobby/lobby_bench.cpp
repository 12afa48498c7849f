#include "engine/app/forms.h"
#include "engine/base/events.h"
#include "engine/gui/widget.h"
#include "game/core/form_ids.h"
#include "game/core/test_component.h"
#include "game/dev/player.h"
#include "game/dev/sample_player.h"
#include "game/meta/mall/mall_manager.h"
#include "game/sdk/cloud_archive.h"
#include "game/sdk/report_server.h"
#include "game/sdk/reports.h"

#include <benchmark/benchmark.h>

using namespace game;
using engine::The;

namespace {

// A player in the lobby with all buttons, without a display.
struct Lobby : Player {
    Lobby()
    {
        WriteSamplePlayer("content/samples/player", Folder());
        Start(Headless());
        ToLobby();
        ClearLobby();
        Run(1);
    }
};

void LobbyFrame(benchmark::State& state)
{
    Lobby lobby;
    The<Test::TestComponent>().IsGuide = true;
    for (auto _ : state) lobby.Frame();
}

void Report(benchmark::State& state) // time that a click report costs the main thread, with a slow server
{
    Lobby lobby;
    auto& server = The<ReportServer>();
    server.Begin("http://127.0.0.1:9");
    for (auto _ : state)
        server.Send("click", {{"uid", "u-77"}, {"position", "13"}, {"name", "主页角色按钮"}, {"result", "1"}});
    server.Begin("");
}

void Archive(benchmark::State& state)
{
    Lobby lobby;
    for (auto _ : state) benchmark::DoNotOptimize(The<CloudArchive>().Text());
}

void MallTick(benchmark::State& state) // one second of the shop, without saving
{
    Lobby lobby;
    auto& mall = The<MallManager>();
    for (auto _ : state) {
        for (MallModule* module : std::initializer_list<MallModule*>{
                 &mall.OnLineGift, &mall.VideoGift, &mall.RecommendGift, &mall.Chests, &mall.ExchangeModule})
            module->Update();
    }
}

void MallOpens(benchmark::State& state) // opens the shop with its first page, the hero shop
{
    Lobby lobby;
    auto& forms = The<engine::Forms>();
    for (auto _ : state) {
        forms.Open(UIFormId::MallForm);
        lobby.Frame();
        state.PauseTiming();
        forms.Close(UIFormId::MallForm);
        lobby.Frame();
        state.ResumeTiming();
    }
}

BENCHMARK(LobbyFrame)->Unit(benchmark::kMicrosecond);
BENCHMARK(Report)->Unit(benchmark::kMicrosecond);
BENCHMARK(Archive)->Unit(benchmark::kMicrosecond);
BENCHMARK(MallTick)->Unit(benchmark::kMicrosecond);
BENCHMARK(MallOpens)->Unit(benchmark::kMicrosecond);

}
