#include "engine/draw/drawing.h"
#include "engine/world/world.h"

#include <benchmark/benchmark.h>
#include <cstdlib>

using namespace engine;

namespace {

// Measures the time per frame that 1000 figures cost the game thread: collecting, sorting and passing them to the
// driver. The driver's own time is measured separately (argument 1), because without a graphics card it uses the same
// processor.
void DrawThousandFigures(benchmark::State& state)
{
    const bool hasPicture = state.range(0) != 0;
    if (hasPicture) {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        if (!OpenWindow({"benchmark", 720, 1440, true})) return state.SkipWithError("no graphics driver");
    }
    {
        auto& world = The<World>();
        std::vector<SceneObject*> figures;
        for (int i = 0; i < 1000; ++i) {
            figures.push_back(&world.Make("figure"));
            figures.back()->SetPosition({float(i % 32) - 16, 0, float(i / 32)});
        }
        auto& eye = world.Make("eye");
        eye.SetPosition({0, 30, -14});
        eye.SetRotation(Euler(52, 0, 0));
        eye.Add<Camera>();
        const MaterialRef look = Material::Make("Figure");
        std::vector<CrowdInstance> crowd;
        Scope scope;
        The<Drawing>().Before(scope, [&] {
            crowd.clear();
            for (const SceneObject* figure : figures) {
                if (!Camera::Main()->Sees(figure->Position() + Up, 1.5f)) continue;
                crowd.emplace_back().SetPlace(figure->ToWorld());
            }
            DrawCrowd(The<Meshes>().Quad(), look, crowd);
        });
        The<Drawing>().Draw();
        int calls = 0;
        for (auto _ : state) {
            The<Drawing>().Draw();
            calls = DrawCalls();
            if (hasPicture) ShowFrame();
        }
        state.counters["figures"] = double(crowd.size());
        state.counters["calls"] = calls;
    }
    EndServices();
    CloseWindow();
}
BENCHMARK(DrawThousandFigures)->Arg(0)->Arg(1)->ArgName("picture")->Unit(benchmark::kMillisecond);

}
