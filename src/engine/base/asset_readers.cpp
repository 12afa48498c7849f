/*
 * Reads assets on a few threads, the most urgent job first. Add queues a job and wakes one thread;
 * Work reads it without holding m_Lock, stores the result in the job and signals m_Changed. Find
 * only looks at a finished result, while Finish removes the job and hands its result over. While
 * Run is active, FinishOnGameThread collects calls in that run's result instead of running them.
 */
#include "engine/base/asset_readers.h"

#include <algorithm>
#include <exception>
#include <SDL_thread.h>
#include <utility>

namespace engine {

namespace {
constexpr size_t ThreadCount = 3; // several, so that long files do not delay short ones
// Set only while Run is active in this thread. Being thread_local, it lets each thread collect
// deferred calls without a lock.
thread_local AssetReaders::Result* InProgress = nullptr;
}

bool IsReadingAsset() { return InProgress != nullptr; }

void FinishOnGameThread(std::function<void()> call)
{
    if (!InProgress) return call();
    InProgress->DeferredCalls.push_back(std::move(call));
}

AssetReaders::Result AssetReaders::Run(const ReadFunction& read)
{
    Result result;
    Result* const outer = std::exchange(InProgress, &result);
    try {
        result.Value = read();
    } catch (const std::exception& error) {
        result.Error = error.what();
        // The read gave no value, so the calls that should complete it are dropped.
        result.DeferredCalls.clear();
    }
    InProgress = outer;
    return result;
}

AssetReaders::AssetReaders()
{
    while (m_Threads.size() < ThreadCount) {
        m_Threads.emplace_back([this] {
            Work();
            SDL_TLSCleanup(); // frees the error text that SDL keeps for this thread
        });
    }
}

AssetReaders::~AssetReaders()
{
    {
        const std::lock_guard lock(m_Lock);
        // Set under the lock, or a thread that has just tested the condition but does not sleep
        // yet would miss the wake-up.
        m_IsOver = true;
    }
    m_Wake.notify_all();
    for (std::thread& thread : m_Threads) thread.join();
}

void AssetReaders::Add(const void* key, int priority, ReadFunction read)
{
    {
        const std::lock_guard lock(m_Lock);
        m_Jobs.push_back({key, priority, std::move(read)});
    }
    m_Wake.notify_one();
}

AssetReaders::Job* AssetReaders::MostUrgent()
{
    Job* first = nullptr;
    for (Job& job : m_Jobs) {
        // The strict comparison keeps the order of requests for equal priorities: of 50, 70, 70
        // the first 70 wins.
        if (job.Phase == Job::State::Waiting && (!first || job.Priority > first->Priority)) first = &job;
    }
    return first;
}

void AssetReaders::Work()
{
    std::unique_lock lock(m_Lock);
    for (;;) {
        Job* job = nullptr;
        m_Wake.wait(lock, [&] { return m_IsOver || (job = MostUrgent()); });
        if (m_IsOver) return;
        job->Phase = Job::State::Reading;
        // Add and Find must not wait for a read. `job` stays valid meanwhile: list nodes do not
        // move, and Finish waits for a job in this phase before erasing it.
        lock.unlock();
        Result result = Run(job->Function);
        lock.lock();
        job->Result = std::move(result);
        job->Phase = Job::State::Done;
        m_Changed.notify_all();
    }
}

AssetReaders::Result* AssetReaders::Find(const void* key)
{
    const std::lock_guard lock(m_Lock);
    const auto job = std::find_if(m_Jobs.begin(), m_Jobs.end(), [key](const Job& one) { return one.Key == key; });
    // The caller uses this pointer without the lock. The result stays in place until Finish erases
    // the job.
    return job != m_Jobs.end() && job->Phase == Job::State::Done ? &job->Result : nullptr;
}

AssetReaders::Result AssetReaders::Finish(const void* key, const ReadFunction& read)
{
    std::unique_lock lock(m_Lock);
    const auto job = std::find_if(m_Jobs.begin(), m_Jobs.end(), [key](const Job& one) { return one.Key == key; });
    if (job == m_Jobs.end() || job->Phase == Job::State::Waiting) {
        // Erased before unlocking, so that no thread reads the same asset again.
        if (job != m_Jobs.end()) m_Jobs.erase(job);
        lock.unlock();
        return Run(read);
    }
    m_Changed.wait(lock, [&] { return job->Phase == Job::State::Done; });
    Result result = std::move(job->Result);
    m_Jobs.erase(job);
    return result;
}

}
