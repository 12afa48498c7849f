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

// Where enemies may come in: the groups of born points of a scene, of which a battle uses some.
class BornPlaces {
public:
    void Read(const engine::SceneObject& root); // each child a group, each child of a group a point
    void Add(const std::string& group, std::vector<Vec3> points);
    void Use(const std::string& group); // unknown ones have no points

    const std::vector<Vec3>* Group(const std::string& name) const; // of all, used or not
    const std::vector<Vec3>& Usable() const { return m_Usable; }   // of the used groups, in the scene's order

    // The nearest n beyond this distance; none at all when there are fewer.
    std::vector<Vec3> NearestBeyond(Vec3 from, float distance, int n) const;
    // In the ring with this chance in percent, else anywhere; anywhere too when the ring is empty.
    Vec3 InRing(Vec3 from, float least, float most, float percent) const;
    // So many of a group, each at most once unless they are more than its points.
    static std::vector<Vec3> Spread(std::span<const Vec3> points, int n);

private:
    std::vector<std::string> m_Order;
    std::map<std::string, std::vector<Vec3>> m_Groups;
    std::vector<std::string> m_Used;
    std::vector<Vec3> m_Usable;
};

}
