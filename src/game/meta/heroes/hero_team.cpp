#include "game/meta/heroes/hero_team.h"

#include "game/core/engine_names.h"

#include <algorithm>

namespace game {

bool HeroTeam::Has(int roleId) const { return Contains(m_Places, roleId); }

bool HeroTeam::Add(int roleId)
{
    const auto place = std::find(m_Places.begin(), m_Places.end(), 0);
    if (Has(roleId) || place == m_Places.end()) return false;
    *place = roleId;
    return true;
}

bool HeroTeam::Remove(int roleId)
{
    const auto place = std::find(m_Places.begin(), m_Places.end(), roleId);
    if (roleId < 1 || place == m_Places.end()) return false;
    *place = 0;
    return true;
}

bool HeroTeam::RemoveGaps()
{
    const std::vector<int> before = m_Places;
    std::stable_partition(m_Places.begin(), m_Places.end(), [](int id) { return id > 0; });
    return m_Places != before;
}

bool HeroTeam::Limit(int limit)
{
    const std::vector<int> before = m_Places;
    if (limit > 0 && limit < Places) std::fill(m_Places.begin() + limit, m_Places.end(), 0);
    return m_Places != before;
}

bool HeroTeam::IsFull(int limit) const
{
    const auto end = m_Places.begin() + std::clamp(limit, 0, Places);
    return std::find(m_Places.begin(), end, 0) == end;
}

bool HeroTeam::IsEmpty() const
{
    return std::none_of(m_Places.begin(), m_Places.end(), [](int id) { return id > 0; });
}

}
