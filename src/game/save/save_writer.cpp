/*
 * Runs a queue with one worker thread. Put keeps the latest text of each module and wakes Run,
 * which takes the first entry and calls the write function with the mutex unlocked, so callers can
 * queue more meanwhile. Finish and Cancel wait for the signal that Run gives after each write.
 * Failed texts stay in m_Failed until TakeFailed collects them or a newer Put replaces them.
 */
#include "game/save/save_writer.h"

#include <utility>

namespace game {

SaveWriter::SaveWriter(std::function<bool(const std::string&, const std::string&)> write)
    : m_Write(std::move(write)), m_Thread([this] { Run(); })
{}

SaveWriter::~SaveWriter()
{
    {
        const std::lock_guard lock(m_Mutex);
        m_IsEnding = true;
    }
    m_Wake.notify_one();
    m_Thread.join();
}

void SaveWriter::Put(const std::string& module, std::string text)
{
    {
        const std::lock_guard lock(m_Mutex);
        m_Failed.Remove(module);
        m_Texts.Set(module, std::move(text));
    }
    m_Wake.notify_one();
}

void SaveWriter::Finish(const std::string& module)
{
    std::unique_lock lock(m_Mutex);
    m_Done.wait(lock, [&] { return m_Writing != module && !m_Texts.Has(module); });
}

void SaveWriter::Cancel(const std::string& module)
{
    std::unique_lock lock(m_Mutex);
    m_Texts.Remove(module);
    m_Done.wait(lock, [&] { return m_Writing != module; });
    m_Failed.Remove(module);
}

SaveWriter::Texts SaveWriter::TakeFailed()
{
    const std::lock_guard lock(m_Mutex);
    return std::exchange(m_Failed, {});
}

void SaveWriter::Run()
{
    std::unique_lock lock(m_Mutex);
    for (;;) {
        m_Wake.wait(lock, [this] { return m_IsEnding || !m_Texts.IsEmpty(); });
        // Reached with an empty queue only when ending, so the destructor's join waits until every
        // queued text has been tried.
        if (m_Texts.IsEmpty()) return;
        const auto [module, text] = *m_Texts.begin();
        m_Texts.Remove(module);
        m_Writing = module;
        lock.unlock();
        const bool isWritten = m_Write(module, text);
        lock.lock();
        // A newer text queued during the write makes this failure obsolete; keeping the old text
        // could later overwrite newer data.
        if (!isWritten && !m_Texts.Has(module)) m_Failed.Set(module, text);
        m_Writing.clear();
        m_Done.notify_all();
    }
}

}
