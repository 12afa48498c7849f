#pragma once
#include "engine/base/pool.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

template <class List, class T>
bool Contains(const List& list, const T& item)
{
    return std::find(std::begin(list), std::end(list), item) != std::end(list);
}

// Functions and lists that call `call` for each item. `call` may add and remove items; it is not called for items
// that were added or removed meanwhile.

// Calls `call` for each item of any list of pointers. The engine must call functions of several game objects only
// through this function or the lists below; tools/hooks.awk checks this.
template <class List, class F>
void CallEach(const List& list, F call)
{
    using Item = decltype(std::to_address(*std::begin(list)));
    const size_t count = list.size();
    Item few[12]; // enough for nearly all lists, so that no memory has to be allocated
    PooledVector<Item> many(count > std::size(few) ? count : 0);
    Item* const all = many.empty() ? few : many.data();
    std::transform(list.begin(), list.end(), all, [](const auto& item) { return std::to_address(item); });
    for (size_t i = 0; i < count; ++i) {
        const auto isThis = [&](const auto& item) { return std::to_address(item) == all[i]; };
        if ((i < list.size() && isThis(list[i])) || std::any_of(list.begin(), list.end(), isThis)) call(*all[i]);
    }
}

// Owns items until their `IsOver()` is true, in the order in which they were added.
template <class T>
class OwnedList {
public:
    ~OwnedList()
    {
        ++m_IterationDepth; // prevents Sweep while the items are destroyed
        while (!m_All.empty()) {
            const std::unique_ptr<T> newest = std::move(m_All.back());
            m_All.pop_back();
        }
    }
    void Add(std::unique_ptr<T> one) { m_All.push_back(std::move(one)); }
    template <class F>
    void ForEach(F call)
    {
        ++m_IterationDepth;
        for (size_t i = 0, count = m_All.size(); i < count; ++i) {
            T* item = m_All[i].get();
            if (!item) continue;
            if (!item->IsOver()) call(*item);
            m_HasOver |= item->IsOver();
        }
        --m_IterationDepth;
        if (m_HasOver) Sweep();
    }
    void Sweep() // destroys items whose IsOver() is true; called during ForEach: does so when ForEach ends
    {
        m_HasOver = true;
        if (m_IterationDepth > 0) return;
        ++m_IterationDepth;
        while (std::exchange(m_HasOver, false)) { // destructors may add or end other items
            for (size_t i = 0, count = m_All.size(); i < count; ++i) {
                if (m_All[i] && m_All[i]->IsOver()) std::exchange(m_All[i], nullptr);
            }
        }
        --m_IterationDepth;
        std::erase(m_All, nullptr);
    }
    int Count() const
    {
        int count = 0;
        for (const auto& item : m_All) count += item && !item->IsOver();
        return count;
    }

private:
    std::vector<std::unique_ptr<T>> m_All;
    int m_IterationDepth = 0;
    bool m_HasOver = false;
};

// A list of items that other objects own, in the order in which they were added. `Index` is the member of an item
// that stores its index in this list.
template <class T, int T::*Index>
class UnownedList {
public:
    void Add(T& item)
    {
        item.*Index = int(m_All.size());
        m_All.push_back(&item);
    }
    void Remove(T& item)
    {
        const size_t index = size_t(item.*Index);
        if (index >= m_All.size() || m_All[index] != &item) return; // the item belonged to a list that is destroyed
        m_All[index] = nullptr;
        if (++m_Gaps * 2 > m_All.size() && m_IterationDepth == 0) RemoveGaps();
    }
    template <class F>
    void ForEach(F call)
    {
        if (m_IterationDepth == 0 && m_Gaps > 0) RemoveGaps();
        ++m_IterationDepth;
        for (size_t i = 0, count = m_All.size(); i < count; ++i) {
            if (T* item = m_All[i]) call(*item);
        }
        --m_IterationDepth;
    }
    const std::vector<T*>& All() const { return m_All; } // contains null in place of removed items

private:
    void RemoveGaps()
    {
        m_Gaps = 0;
        std::erase(m_All, nullptr);
        for (size_t i = 0; i < m_All.size(); ++i) m_All[i]->*Index = int(i);
    }
    std::vector<T*> m_All;
    size_t m_Gaps = 0;
    int m_IterationDepth = 0;
};

}
