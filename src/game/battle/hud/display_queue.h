#pragma once
#include "engine/base/pool.h"

#include <utility>

namespace game {

// A queue of entries that are shown one after the other.
template <class T>
class DisplayQueue {
public:
    bool Add(T entry) // true: the queue was empty, so show this entry now
    {
        m_Entries.push_back(std::move(entry));
        return m_Entries.size() == 1;
    }
    bool Next() // call when the shown entry is finished; true: show the next entry
    {
        m_Entries.pop_front();
        return !m_Entries.empty();
    }
    template <class F>
    void Remove(F isOver) // removes all entries for which isOver returns true, even the shown one
    {
        std::erase_if(m_Entries, isOver);
    }
    bool IsEmpty() const { return m_Entries.empty(); }
    const T& Shown() const { return m_Entries.front(); }
    void Clear() { m_Entries.clear(); }

private:
    engine::PooledDeque<T> m_Entries;
};

}
