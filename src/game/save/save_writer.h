#pragma once
#include "engine/base/ordered_map.h"

#include <condition_variable>
#include <functional>
#include <mutex>
#include <string>
#include <thread>

namespace game {

// Writes modules in its own thread, so that the game does not wait for the disk. If a module gets a newer text before
// its turn, only that text is written.
class SaveWriter {
public:
    using Texts = engine::OrderedMap<std::string, std::string>;
    // Starts a thread that calls `write` for each module to save. `write` returns false if saving failed.
    explicit SaveWriter(std::function<bool(const std::string& module, const std::string& text)> write);
    ~SaveWriter(); // waits until everything is written

    void Put(const std::string& module, std::string text);
    void Finish(const std::string& module); // waits until this module is written
    void Cancel(const std::string& module); // waits for a running write of this module and cancels a pending one
    Texts TakeFailed();                     // returns each text that could not be written, unless a newer one exists

private:
    void Run();

    const std::function<bool(const std::string&, const std::string&)> m_Write;
    std::mutex m_Mutex; // protects all members below
    std::condition_variable m_Wake, m_Done;
    Texts m_Texts, m_Failed;
    std::string m_Writing; // module being written now
    bool m_IsEnding = false;
    std::thread m_Thread; // last member: starts after all others are initialised
};

}
