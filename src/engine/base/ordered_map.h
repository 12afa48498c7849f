/*
 * Keeps each entry in two places: a vector of owning pointers holds the order, and a hash map from
 * key to entry finds it quickly. Iteration and comparison go through the vector, lookups through
 * the hash map. What adds or removes entries must change both, or the hash map would point to
 * freed entries.
 */
#pragma once
#include "engine/base/pool.h"
#include "engine/base/text.h"

#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

// A map that keeps the order of insertion, also in saves. Pointers to an entry are valid until it is removed.
template <class K, class V>
class OrderedMap {
    // Each entry has its own allocation, so that growing or erasing in the vector moves only
    // pointers and the hash map stays right. The key is const because a changed key would no
    // longer match the hash map.
    struct Entry : std::pair<const K, V>, Pooled {
        using std::pair<const K, V>::pair;
    };
    using Entries = PooledVector<std::unique_ptr<Entry>>;

    template <class Inner, class E>
    struct Iterator {
        Inner Base;
        E& operator*() const { return **Base; }
        E* operator->() const { return Base->get(); }
        Iterator& operator++()
        {
            ++Base;
            return *this;
        }
        bool operator==(const Iterator&) const = default;
    };

public:
    using key_type = K;
    using mapped_type = V;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<std::pair<K, V>> entries)
    {
        for (const auto& [key, value] : entries) Set(key, value);
    }
    // Adds the entries one by one, because the hash map of the copy must point to the copy's own
    // entries.
    OrderedMap(const OrderedMap& other)
    {
        for (const auto& [key, value] : other) Set(key, value);
    }
    OrderedMap(OrderedMap&&) noexcept = default;
    // The parameter is already a copy or a moved map, so swapping suffices, also for
    // self-assignment. The old entries are destroyed with the parameter.
    OrderedMap& operator=(OrderedMap other) noexcept
    {
        std::swap(m_Entries, other.m_Entries);
        std::swap(m_ByKey, other.m_ByKey);
        return *this;
    }

    auto begin() { return Iterator<typename Entries::iterator, Entry>{m_Entries.begin()}; }
    auto end() { return Iterator<typename Entries::iterator, Entry>{m_Entries.end()}; }
    auto begin() const { return Iterator<typename Entries::const_iterator, const Entry>{m_Entries.begin()}; }
    auto end() const { return Iterator<typename Entries::const_iterator, const Entry>{m_Entries.end()}; }
    int Count() const { return int(m_Entries.size()); }
    bool IsEmpty() const { return m_Entries.empty(); }

    bool Has(const K& key) const { return m_ByKey.contains(key); }
    V* Find(const K& key)
    {
        const auto at = m_ByKey.find(key);
        return at == m_ByKey.end() ? nullptr : &at->second->second;
    }
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    V& Get(const K& key)
    {
        if (V* value = Find(key)) return *value;
        Fail("there is no entry {0}", key);
    }
    const V& Get(const K& key) const { return const_cast<OrderedMap*>(this)->Get(key); }
    V& operator[](const K& key) // adds an entry if the key is missing
    {
        if (V* value = Find(key)) return *value;
        // V{} gives a new entry a defined value, for example 0 for a number.
        Entry* entry = m_Entries.emplace_back(new Entry(key, V{})).get();
        m_ByKey.emplace(key, entry);
        return entry->second;
    }
    // An existing key keeps its place: after setting a, b and then a again, the order is still a,
    // b.
    void Set(const K& key, V value) { (*this)[key] = std::move(value); }
    bool Remove(const K& key)
    {
        const auto at = m_ByKey.find(key);
        if (at == m_ByKey.end()) return false;
        const Entry* gone = at->second; // `key` may be part of this entry: do not use `key` after this line
        m_ByKey.erase(at);
        // The hash map does not know the place in the vector, so this searches all entries:
        // removal takes time in proportion to their count. The others keep their order.
        std::erase_if(m_Entries, [gone](const auto& entry) { return entry.get() == gone; });
        return true;
    }
    void Clear()
    {
        m_Entries.clear();
        m_ByKey.clear();
    }
    bool operator==(const OrderedMap& b) const
    {
        // The order counts: a, b is not equal to b, a. The counts must be compared first, because
        // this form of std::equal reads as many items from the second map as the first has.
        return Count() == b.Count() &&
               std::equal(begin().Base, end().Base, b.begin().Base, [](auto& x, auto& y) { return *x == *y; });
    }

private:
    Entries m_Entries;
    PooledMap<K, Entry*> m_ByKey;
};

}
