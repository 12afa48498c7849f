#pragma once
#include <vector>

namespace game {

// Five places of a team, over the list that is saved: hero ids, 0 an empty place.
class HeroTeam {
public:
    static constexpr int Places = 5;

    explicit HeroTeam(std::vector<int>& places) : m_Places(places) { m_Places.resize(Places); }

    bool Has(int roleId) const;
    bool Add(int roleId);    // into the first empty place; false: full, or there already
    bool Remove(int roleId); // leaves a gap
    bool CloseUp();          // heroes to the front, in their order; whether anything moved
    bool Limit(int limit);   // empties the places behind it
    bool IsFull(int limit = Places) const;
    bool IsEmpty() const;
    const std::vector<int>& Ids() const { return m_Places; }

private:
    std::vector<int>& m_Places;
};

}
