/*
 * Keeps named groups of points and picks spawn positions from them. Read or Add fills the groups
 * first; EnableGroup then copies the points of the enabled ones into m_Usable. NearestBeyond and
 * RandomInRing search only that list, so a group added later is missing from it until the next
 * EnableGroup call.
 */
#include "game/battle/population/spawn_points.h"

#include "engine/base/random.h"
#include "engine/world/object.h"

#include <algorithm>

namespace game {

void SpawnPoints::Read(const engine::SceneObject& root)
{
    for (const engine::SceneObject* group : root.Children()) {
        std::vector<Vec3> points;
        for (const engine::SceneObject* point : group->Children()) points.push_back(point->Position());
        Add(group->Name(), std::move(points));
    }
}

void SpawnPoints::Add(const std::string& group, std::vector<Vec3> points)
{
    if (!m_Groups.emplace(group, std::move(points)).second)
        engine::Fail("two groups of born points are named {0}", group);
    // The map sorts by name, so the scene order has to be kept separately.
    m_Order.push_back(group);
}

void SpawnPoints::EnableGroup(const std::string& group)
{
    m_EnabledGroups.push_back(group);
    // Rebuilding the whole list keeps scene order whatever the order of the calls, and enabling a
    // group twice adds no duplicates.
    m_Usable.clear();
    for (const std::string& name : m_Order) {
        if (!Contains(m_EnabledGroups, name)) continue;
        const auto& points = m_Groups[name];
        m_Usable.insert(m_Usable.end(), points.begin(), points.end());
    }
}

const std::vector<Vec3>* SpawnPoints::Group(const std::string& name) const
{
    const auto found = m_Groups.find(name);
    return found == m_Groups.end() || found->second.empty() ? nullptr : &found->second;
}

std::vector<Vec3> SpawnPoints::NearestBeyond(Vec3 from, float distance, int n) const
{
    if (n < 1) return {};
    std::vector<Vec3> found;
    for (const Vec3& point : m_Usable) {
        // A point exactly at `distance` does not count. With points 5, 6 and 9 metres away and a
        // distance of 5, n = 2 returns those at 6 and 9, and n = 3 returns nothing.
        if (DistanceSquared(point, from) > distance * distance) found.push_back(point);
    }
    if (int(found.size()) < n) return {};
    std::stable_sort(found.begin(), found.end(),
                     [from](Vec3 a, Vec3 b) { return DistanceSquared(a, from) < DistanceSquared(b, from); });
    found.resize(size_t(n));
    return found;
}

Vec3 SpawnPoints::RandomInRing(Vec3 from, float min, float max, float percent) const
{
    if (m_Usable.empty()) return {};
    engine::PooledVector<Vec3> ring;
    for (const Vec3& point : m_Usable) {
        const float away = DistanceSquared(point, from);
        // Both limits belong to the ring.
        if (away >= min * min && away <= max * max) ring.push_back(point);
    }
    const bool isInRing = The<engine::Random>().Percent(percent);
    auto& dice = The<engine::Random>();
    return isInRing && !ring.empty() ? dice.OneOf(ring) : dice.OneOf(m_Usable);
}

std::vector<Vec3> SpawnPoints::RandomPoints(std::span<const Vec3> points, int n)
{
    std::vector<Vec3> remaining(points.begin(), points.end()), found;
    // Drawn points are removed only if there are enough: 3 points give 3 different ones for n = 3,
    // but can repeat for n = 5.
    const bool canRepeat = int(points.size()) < n;
    for (int i = 0; i < n && !remaining.empty(); ++i) {
        const int drawn = The<engine::Random>().Int(0, int(remaining.size()));
        found.push_back(remaining[size_t(drawn)]);
        if (!canRepeat) remaining.erase(remaining.begin() + drawn);
    }
    return found;
}

}
