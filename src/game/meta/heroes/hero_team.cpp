/*
 * Edits a team directly in the caller's vector, so changes reach the saved list at once and the
 * vector must outlive this object. The constructor brings it to five entries, which the other
 * methods rely on.
 */
#include "game/meta/heroes/hero_team.h"

#include "game/core/engine_names.h"

#include <algorithm>

namespace game {

bool HeroTeam::Has(int roleId) const { return Contains(m_Slots, roleId); }

bool HeroTeam::Add(int roleId)
{
    const auto slot = std::find(m_Slots.begin(), m_Slots.end(), 0);
    // Id 0 is refused too: it counts as present while a slot is empty, and otherwise the team is
    // full.
    if (Has(roleId) || slot == m_Slots.end()) return false;
    *slot = roleId;
    return true;
}

bool HeroTeam::Remove(int roleId)
{
    const auto slot = std::find(m_Slots.begin(), m_Slots.end(), roleId);
    // Without the first test, id 0 would match an empty slot and report a removal.
    if (roleId < 1 || slot == m_Slots.end()) return false;
    *slot = 0;
    return true;
}

bool HeroTeam::RemoveGaps()
{
    const std::vector<int> before = m_Slots;
    // {0, 7, 0, 9, 0} becomes {7, 9, 0, 0, 0}.
    std::stable_partition(m_Slots.begin(), m_Slots.end(), [](int id) { return id > 0; });
    return m_Slots != before;
}

bool HeroTeam::Truncate(int limit)
{
    const std::vector<int> before = m_Slots;
    // A limit of 0 or less, or of 5 or more, removes nothing.
    if (limit > 0 && limit < SlotCount) std::fill(m_Slots.begin() + limit, m_Slots.end(), 0);
    return m_Slots != before;
}

bool HeroTeam::IsFull(int limit) const
{
    // The clamp keeps the end inside the vector. A limit of 0 leaves no slots to check, so the
    // team counts as full.
    const auto end = m_Slots.begin() + std::clamp(limit, 0, SlotCount);
    return std::find(m_Slots.begin(), end, 0) == end;
}

bool HeroTeam::IsEmpty() const
{
    return std::none_of(m_Slots.begin(), m_Slots.end(), [](int id) { return id > 0; });
}

}
