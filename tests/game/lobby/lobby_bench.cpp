#include "game/core/test_component.h"
#include "game/dev/player.h"
#include "game/dev/sample_player.h"

#include <benchmark/benchmark.h>

using namespace game;

namespace {

// Measures a frame in the lobby of an advanced player, with all buttons but without a display.
void LobbyFrame(benchmark::State& state)
{
    Player player;
    WriteSamplePlayer("content/samples/player", player.Folder());
    player.Start(Headless());
    player.WaitForLobby();
    player.ClearLobby();
    player.Run(1);
    engine::The<Test::TestComponent>().IsGuide = true;
    for (auto _ : state) player.Frame();
}
BENCHMARK(LobbyFrame)->Unit(benchmark::kMicrosecond);

}
