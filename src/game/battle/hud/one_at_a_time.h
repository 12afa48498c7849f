#pragma once
#include "engine/base/pool.h"

#include <utility>

namespace game {

// Entries that are shown one after the other, each for its time.
template <class T>
class OneAtATime {
public:
    bool Add(T entry) // true: it is the one to be shown now
    {
        m_Entries.push_back(std::move(entry));
        return m_Entries.size() == 1;
    }
    bool Next() // the shown one has had its time; true: another one follows
    {
        m_Entries.pop_front();
        return !m_Entries.empty();
    }
    template <class F>
    void Remove(F isOver) // the shown one too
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
