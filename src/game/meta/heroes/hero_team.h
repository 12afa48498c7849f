#pragma once
#include <vector>

namespace game {

// A team with five positions. Works on the saved list of hero ids; 0: empty position.
class HeroTeam {
public:
    static constexpr int SlotCount = 5;

    explicit HeroTeam(std::vector<int>& slots) : m_Slots(slots) { m_Slots.resize(SlotCount); }

    bool Has(int roleId) const;
    bool Add(int roleId);     // uses the first empty position; false: team full or hero already in it
    bool Remove(int roleId);  // leaves the position empty
    bool RemoveGaps();        // moves the heroes to the front and keeps their order; true: changed
    bool Truncate(int limit); // removes heroes after the first `limit` positions; true: changed
    bool IsFull(int limit = SlotCount) const;
    bool IsEmpty() const;
    const std::vector<int>& Ids() const { return m_Slots; }

private:
    std::vector<int>& m_Slots;
};

}
