#pragma once
#include <algorithm>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

template <class List, class T>
bool Contains(const List& list, const T& one)
{
    return std::find(std::begin(list), std::end(list), one) != std::end(list);
}

// Lists that live through their own update: what is called may add to them, end others or itself.

// Owns what runs until it is over, in the order of its start. T says so by `IsOver()`.
template <class T>
class RunList {
public:
    ~RunList()
    {
        ++m_Walks; // nobody sweeps any more
        while (!m_All.empty()) {
            const std::unique_ptr<T> newest = std::move(m_All.back());
            m_All.pop_back();
        }
    }
    void Add(std::unique_ptr<T> one) { m_All.push_back(std::move(one)); }
    template <class F>
    void Each(F call) // new ones have their first turn the next time
    {
        ++m_Walks;
        for (size_t i = 0, count = m_All.size(); i < count; ++i) {
            T* one = m_All[i].get();
            if (!one) continue;
            if (!one->IsOver()) call(*one);
            m_HasOver |= one->IsOver();
        }
        --m_Walks;
        if (m_HasOver) Sweep();
    }
    void Sweep() // lets go of those that are over; while somebody walks, after that
    {
        m_HasOver = true;
        if (m_Walks > 0) return;
        ++m_Walks;
        while (std::exchange(m_HasOver, false)) { // what one held may start and end others
            for (size_t i = 0, count = m_All.size(); i < count; ++i) {
                if (m_All[i] && m_All[i]->IsOver()) std::exchange(m_All[i], nullptr);
            }
        }
        --m_Walks;
        std::erase(m_All, nullptr);
    }
    int Count() const
    {
        int count = 0;
        for (const auto& one : m_All) count += one && !one->IsOver();
        return count;
    }

private:
    std::vector<std::unique_ptr<T>> m_All;
    int m_Walks = 0;
    bool m_HasOver = false;
};

// Things of others that come and go, in the order of their coming. `Place` is the member where each keeps its own.
template <class T, int T::*Place>
class GuestList {
public:
    void Add(T& one)
    {
        one.*Place = int(m_All.size());
        m_All.push_back(&one);
    }
    void Remove(T& one) // leaves a gap until the next walk
    {
        const size_t place = size_t(one.*Place);
        if (place >= m_All.size() || m_All[place] != &one) return; // at the end of a run the list can go first
        m_All[place] = nullptr;
        m_HasGaps = true;
    }
    template <class F>
    void Each(F call) // new ones have their first turn the next time
    {
        if (m_Walks == 0 && m_HasGaps) Close();
        ++m_Walks;
        for (size_t i = 0, count = m_All.size(); i < count; ++i) {
            if (T* one = m_All[i]) call(*one);
        }
        --m_Walks;
    }
    const std::vector<T*>& All() const { return m_All; } // with gaps

private:
    void Close()
    {
        m_HasGaps = false;
        std::erase(m_All, nullptr);
        for (size_t i = 0; i < m_All.size(); ++i) m_All[i]->*Place = int(i);
    }
    std::vector<T*> m_All;
    int m_Walks = 0;
    bool m_HasGaps = false;
};

}
