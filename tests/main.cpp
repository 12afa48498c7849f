#include "engine/base/files.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <map>
#include <sstream>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

namespace {

// Checks for memory leaks before global objects and driver threads are destroyed.
int RunTests()
{
    const int result = RUN_ALL_TESTS();
#ifdef __SANITIZE_ADDRESS__
    __lsan_do_leak_check();
#endif
    return result;
}

constexpr unsigned MaxSeconds = 600; // a test that runs longer hangs; it ends with "Alarm clock"

struct Running {
    std::string Name;
    std::FILE* Output; // output of the test process
    std::chrono::steady_clock::time_point Since;
};

std::vector<std::string> TestsWith(const std::vector<std::string>& words)
{
    const auto isWanted = [&words](const std::string& name) {
        const auto has = [&name](const std::string& word) { return name.find(word) != name.npos; };
        return !has("DISABLED_") && (words.empty() || std::any_of(words.begin(), words.end(), has));
    };
    std::vector<std::string> names;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
        const testing::TestSuite& suite = *all.GetTestSuite(i);
        for (int j = 0; j < suite.total_test_count(); ++j) {
            const std::string name = std::string(suite.name()) + "." + suite.GetTestInfo(j)->name();
            if (isWanted(name)) names.push_back(name);
        }
    }
    return names;
}

void Start(const std::string& name, std::map<pid_t, Running>& running)
{
    const Running one{name, std::tmpfile(), std::chrono::steady_clock::now()};
    const pid_t child = fork();
    if (child < 0) {
        std::perror("fork");
        std::exit(1);
    }
    if (child > 0) {
        running[child] = one;
        return;
    }
    dup2(fileno(one.Output), STDOUT_FILENO);
    dup2(fileno(one.Output), STDERR_FILENO);
    alarm(MaxSeconds);
    testing::GTEST_FLAG(filter) = name;
    testing::GTEST_FLAG(brief) = true;
    std::exit(RunTests());
}

std::string ReadAll(std::FILE* file)
{
    std::string all;
    std::rewind(file);
    char part[4096];
    while (const size_t size = std::fread(part, 1, sizeof part, file)) all.append(part, size);
    return all;
}

// Runs each test in its own process, on all processors. Starts with the tests that were slowest last time, so that no
// slow test runs alone at the end.
int RunInParallel(const std::vector<std::string>& words, const std::string& timesFile)
{
    std::map<std::string, int> times; // milliseconds that each test took last time
    std::istringstream last(engine::ReadFile(timesFile).value_or(""));
    for (std::string name; last >> name;) last >> times[name];

    std::vector<std::string> waiting = TestsWith(words);
    // New tests start first, because they can be slow.
    for (const std::string& name : waiting) times.try_emplace(name, 1'000'000);
    std::stable_sort(waiting.begin(), waiting.end(),
                     [&](const std::string& a, const std::string& b) { return times[a] < times[b]; });
    std::map<pid_t, Running> running;
    std::map<std::string, int> leakCheckFailures; // for each test: how often the leak checker itself has failed
    int passed = 0, failed = 0;
    while (!waiting.empty() || !running.empty()) {
        if (!waiting.empty() && running.size() < std::max(std::thread::hardware_concurrency(), 1u)) {
            Start(waiting.back(), running);
            waiting.pop_back();
            continue;
        }
        int state = 0;
        const auto ended = running.find(wait(&state));
        if (ended == running.end()) continue;
        const Running& one = ended->second;
        const auto took = std::chrono::steady_clock::now() - one.Since;
        times[one.Name] = int(std::chrono::duration_cast<std::chrono::milliseconds>(took).count());
        if (state == 0) {
            ++passed;
        } else if (const std::string output = ReadAll(one.Output);
                   output.find("LeakSanitizer has encountered a fatal error") != output.npos &&
                   ++leakCheckFailures[one.Name] < 5) {
            waiting.push_back(one.Name); // the leak checker itself failed, not the test: run the test again
        } else {
            ++failed;
            std::fwrite(output.data(), 1, output.size(), stdout);
            std::printf("%s %s\n\n", one.Name.c_str(), WIFSIGNALED(state) ? strsignal(WTERMSIG(state)) : "failed");
            std::fflush(stdout);
        }
        std::fclose(one.Output);
        running.erase(ended);
    }
    std::ostringstream now;
    for (const auto& [name, time] : times) now << name << ' ' << time << '\n';
    engine::WriteFile(timesFile, now.str());
    std::printf("%d passed, %d failed\n", passed, failed);
    return failed == 0 && passed > 0 ? 0 : 1;
}

}

// `tests Scope Timer` runs all tests whose name contains one of these words; without words, all tests. With
// GoogleTest's own flags, all tests run in one process, as in other test programs.
int main(int count, char** arguments)
{
    // Saves are written to memory, because flushing them to the disk takes longer than the tests.
    std::error_code error;
    const auto memory = std::filesystem::space("/dev/shm", error);
    if (!error && memory.available > 4ull << 30) setenv("TMPDIR", "/dev/shm", false);
    const int all = count;
    testing::InitGoogleTest(&count, arguments); // removes its flags from the arguments
    if (count < all) return RunTests();
    return RunInParallel({arguments + 1, arguments + count}, std::string(arguments[0]) + ".times");
}
