#pragma once
#include "engine/base/ordered_map.h"

#include <condition_variable>
#include <functional>
#include <mutex>
#include <string>
#include <thread>

namespace game {

// Writes the modules that only count, on a thread of its own: nobody waits for the disk. The newest text of each
// wins.
class SaveWriter {
public:
    using Texts = engine::OrderedMap<std::string, std::string>;
    explicit SaveWriter(std::function<bool(const std::string& module, const std::string& text)> write); // its thread
    ~SaveWriter(); // when all is written

    void Put(const std::string& module, std::string text);
    void Finish(const std::string& module); // returns when nothing of it is under way
    void Drop(const std::string& module);   // likewise, but what has not begun is not written any more
    Texts TakeFailed();                     // what could not be written and has no newer text

private:
    void Run();

    const std::function<bool(const std::string&, const std::string&)> m_Write;
    std::mutex m_Mutex; // of all below
    std::condition_variable m_Wake, m_Done;
    Texts m_Texts, m_Failed;
    std::string m_Writing; // the module that is being written
    bool m_IsEnding = false;
    std::thread m_Thread; // last: it begins when all else is there
};

}
