#pragma once
#include "game/core/engine_names.h"
#include "game/data/cell_types.h"

#include <functional>
#include <string>
#include <vector>

namespace game {

// The positions where air drops and recruits can land. A reserved position is not used again until Release is
// called.
class DropPoints {
public:
    void Read(const std::vector<std::string>& groups); // groups below "BornPosRoot" in the loaded scene
    void Add(Vec3 position) { m_Points.push_back({position}); }

    // Reserves a random free position in the ring. If the ring has none, reserves the free position nearest the
    // leader; if there is none at all, returns the leader's position. The result is always on the ground. Positions
    // to which no path leads, or where a crate or a recruit is, are not used.
    Vec3 Reserve(int ownerId, Vec3 leader, const Ints& ring); // ring: [minimum, maximum] metres from the leader
    void Release(int ownerId);

private:
    struct Point {
        Vec3 Position;
        int ReservedBy = 0;
    };
    std::vector<Point> m_Points;
};

// False: no path leads from the team to this position. Always true in MINIGUN battles, where no hero walks.
bool CanHeroesReach(Vec3 position);

// Drops one entry (a crate or a recruit) from each library in turn, each after its own waiting time.
struct DropSchedule {
    const char *TableName, *LibraryName; // names for error messages
    int Id;
    const std::vector<IntLists>& Libraries;
    const Floats& IntervalTime;
    const Ints& DropDistance;
};
Routine RunDropSchedule(DropSchedule schedule, std::function<void(const IntLists& library)> drop);

}
