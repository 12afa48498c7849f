#pragma once
#include <functional>
#include <type_traits>
#include <vector>

// Returns the number of the first random player, from the environment variable FIRST. Another number gives other
// players.
int FirstPlayerNumber();

using SendRecord = std::function<void(const void* record)>;
// Each run has its own process. False: a run crashed, or logged a warning or an error, which is printed.
bool PlayRuns(int runs, size_t recordSize, const std::function<void(int run, const SendRecord&)>& play,
              const std::function<void(const void* record)>& receive);

// Collects the records that the runs report, in any order. Uses all processors; `taskset` limits them.
template <class Record>
bool PlayRuns(int runs, std::vector<Record>& records,
              const std::function<void(int run, const std::function<void(const Record&)>&)>& play)
{
    static_assert(std::is_trivially_copyable_v<Record>);
    return PlayRuns(
        runs, sizeof(Record),
        [&](int run, const SendRecord& send) { play(run, [&](const Record& record) { send(&record); }); },
        [&](const void* record) { records.push_back(*static_cast<const Record*>(record)); });
}
