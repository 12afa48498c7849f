#pragma once
#include <vector>

namespace game {

// A team with five slots. Works on the saved list of hero ids; 0: empty slot.
class HeroTeam {
public:
    static constexpr int SlotCount = 5;

    explicit HeroTeam(std::vector<int>& slots) : m_Slots(slots) { m_Slots.resize(SlotCount); }

    bool Has(int roleId) const;
    bool Add(int roleId);     // uses the first empty slot; false: team full or hero already in it
    bool Remove(int roleId);  // leaves the slot empty
    bool RemoveGaps();        // moves the heroes to the front and keeps their order; true: changed
    bool Truncate(int limit); // removes heroes after the first `limit` slots; true: changed
    bool IsFull(int limit = SlotCount) const;
    bool IsEmpty() const;
    const std::vector<int>& HeroIdsBySlot() const { return m_Slots; } // one entry per slot; 0: empty slot

private:
    std::vector<int>& m_Slots;
};

}
