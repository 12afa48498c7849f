#pragma once
#include "game/core/engine_names.h"

#include <map>
#include <span>
#include <string>
#include <vector>

namespace engine {
class SceneObject;
}

namespace game {

// The points where enemies can spawn. A scene has groups of such points; each battle uses some of these groups.
class SpawnPoints {
public:
    void Read(const engine::SceneObject& root); // each child is a group, each child of a group is a point
    void Add(const std::string& group, std::vector<Vec3> points);
    void EnableGroup(const std::string& group); // unknown names add no points

    const std::vector<Vec3>* Group(const std::string& name) const; // also unused groups; null: unknown or empty group
    const std::vector<Vec3>& Usable() const { return m_Usable; }   // points of the enabled groups, in scene order

    // Returns the n nearest points that are farther away than `distance`. Empty: fewer than n such points exist.
    std::vector<Vec3> NearestBeyond(Vec3 from, float distance, int n) const;
    // Returns a random point between `min` and `max` metres away with a chance of `percent`, otherwise any usable
    // point. Also returns any usable point if no point is in this range.
    Vec3 RandomInRing(Vec3 from, float min, float max, float percent) const;
    // Returns n random points. Points repeat only if n is greater than their number.
    static std::vector<Vec3> RandomPoints(std::span<const Vec3> points, int n);

private:
    std::vector<std::string> m_Order;
    std::map<std::string, std::vector<Vec3>> m_Groups;
    std::vector<std::string> m_EnabledGroups;
    std::vector<Vec3> m_Usable;
};

}
