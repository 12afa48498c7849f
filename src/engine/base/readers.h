#pragma once
#include <condition_variable>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace engine {

// Threads that read assets. While this service exists, no load delays a frame: an asset is done when a thread has
// read it. Without it Assets reads on the game's thread, in the frame after the request: the same input then always
// takes the same frames, which tests need.
class Readers {
public:
    using Read = std::function<std::shared_ptr<void>()>;
    struct Result {
        std::shared_ptr<void> Value;
        std::string Error; // empty: Value is complete
        std::list<std::function<void()>> Takes;
    };

    Readers();
    ~Readers(); // waits for the reads in progress, drops the others

    void Add(const void* key, int priority, Read read);
    Result* Find(const void* key);                    // null: not read yet
    Result Finish(const void* key, const Read& read); // waits if a thread is reading it, else reads it here
    static Result Run(const Read& read);              // in this thread

private:
    struct Job {
        const void* Key;
        int Priority;
        Read What;
        enum class State { Waiting, Reading, Done } Now = State::Waiting;
        Readers::Result Result;
    };
    void Work();
    Job* MostUrgent();

    std::mutex m_Lock; // guards the members below
    std::condition_variable m_Wake, m_Changed;
    std::list<Job> m_Jobs; // in the order of the requests
    bool m_IsOver = false;
    std::vector<std::thread> m_Threads;
};

// `Read` of an asset class runs in a thread, without services and graphics card. What needs them is left to `take`,
// which runs on the game's thread before the asset is done. Each frame runs as many as fit into 2 ms, so divide long
// work into several. Outside of Readers `take` runs immediately.
void ThenTake(std::function<void()> take);
bool IsReading(); // true: `take` runs later

}
