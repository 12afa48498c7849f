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

// Threads that read assets. While this service exists, loading delays no frame: an asset is finished when a thread
// has read it. Without this service, Assets reads on the game thread in the frame after the request. Tests need that,
// because the same input then always takes the same number of frames.
class AssetReaders {
public:
    using ReadFunction = std::function<std::shared_ptr<void>()>;
    struct Result {
        std::shared_ptr<void> Value;
        std::string Error; // why reading failed; empty: Value is complete
        std::list<std::function<void()>> DeferredCalls;
    };

    AssetReaders();
    ~AssetReaders(); // waits for the reads in progress, drops the others

    void Add(const void* key, int priority, ReadFunction read);
    Result* Find(const void* key); // null: the asset is not read yet
    // waits if a thread is reading the asset, else reads it here
    Result Finish(const void* key, const ReadFunction& read);
    static Result Run(const ReadFunction& read); // calls `read` in the current thread

private:
    struct Job {
        const void* Key;
        int Priority;
        ReadFunction Function;
        enum class State { Waiting, Reading, Done } Phase = State::Waiting;
        AssetReaders::Result Result;
    };
    void Work();
    Job* MostUrgent();

    std::mutex m_Lock; // guards the members below
    std::condition_variable m_Wake, m_Changed;
    std::list<Job> m_Jobs; // assets to read, in the order of the requests
    bool m_IsOver = false;
    std::vector<std::thread> m_Threads;
};

// Defers work of an asset's `Read`, which runs in a thread and must not use services or the graphics card. `call`
// runs on the game thread before the asset is finished. Each frame runs such calls for up to 2 ms, so divide long
// work into several. Outside of AssetReaders, `call` runs immediately.
void FinishOnGameThread(std::function<void()> call);
bool IsReadingAsset(); // true: FinishOnGameThread defers its call

}
