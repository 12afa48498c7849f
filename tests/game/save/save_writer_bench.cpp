#include "game/save/check_sum.h"
#include "game/save/records/activity_records.h"
#include "game/save/records/mall_records.h"
#include "game/save/save_writer.h"
#include "game/save/saved_module.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

using namespace game;

namespace {

// Measures saving the tasks and the shop, which change all the time because they count the playing time. The disk
// needs 50 ms per file.
void SaveCounters(benchmark::State& state)
{
    TaskSave tasks;
    tasks.TaskAchieveProgressList.resize(120);
    tasks.DailyTaskProgressList.resize(12);
    const MallSave mall;
    SaveWriter writer([](const std::string&, const std::string&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        return true;
    });
    for (auto _ : state) {
        writer.Put("Task", AddCheckSum(ModuleText(tasks), CheckSumKind::Module));
        writer.Put("Mall", AddCheckSum(ModuleText(mall), CheckSumKind::Module));
    }
}
BENCHMARK(SaveCounters)->Name("Budget/two saves that only count, at most 0.2 ms each")->Unit(benchmark::kMillisecond);

}
