#include "players/runs.h"

#include "engine/base/log.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <set>
#include <string>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

std::set<std::string> Complaints; // warnings and errors of this process, without repetitions

void Complain(const engine::LogLine& line)
{
    if (line.Severity < engine::Level::Warning || !Complaints.insert(line.Text).second) return;
    std::fprintf(stderr, "%s\n", line.Text.c_str());
}

}

int FirstPlayerNumber()
{
    const char* first = std::getenv("FIRST");
    return first ? std::atoi(first) : 0;
}

bool PlayRuns(int runs, size_t recordSize, const std::function<void(int run, const SendRecord&)>& play,
              const std::function<void(const void* record)>& receive)
{
    int ends[2];
    if (::pipe(ends) != 0) return false;
    std::fflush(stdout);
    const int workers = std::min(runs, int(std::max(std::thread::hardware_concurrency(), 1u)));
    for (int worker = 0; worker < workers; ++worker) {
        if (::fork() != 0) continue;
        engine::ListenToLog(Complain);
        const SendRecord send = [&](const void* record) { // one write per record: too short for the pipe to split it
            if (::write(ends[1], record, recordSize) != ssize_t(recordSize)) std::abort();
        };
        [&]() noexcept { // ends the process on an exception, so that no destructor deletes the parent's files
            for (int run = worker; run < runs; run += workers) play(run, send);
        }();
        ::_exit(Complaints.empty() ? 0 : 1);
    }
    ::close(ends[1]);
    std::vector<char> record(recordSize);
    while (::read(ends[0], record.data(), recordSize) == ssize_t(recordSize)) receive(record.data());
    ::close(ends[0]);
    bool hasSucceeded = true;
    for (int status = 0; ::wait(&status) > 0;) hasSucceeded &= status == 0;
    return hasSucceeded;
}
