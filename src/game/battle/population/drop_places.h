#pragma once
#include "game/core/engine_names.h"
#include "game/data/cell_types.h"

#include <functional>
#include <string>
#include <vector>

namespace game {

// Where things may fall from the sky. Whoever takes a place has it until he gives it back.
class DropPlaces {
public:
    void Read(const std::vector<std::string>& groups); // of the loaded scene, below "BornPosRoot"
    void Add(Vec3 place) { m_Places.push_back({place}); }

    // Any free place in the ring, else the nearest free one, else where the leader stands. Always on the ground.
    Vec3 Take(int who, Vec3 leader, const Ints& ring); // [beyond, up to] in metres; anything else is no ring at all
    void GiveBack(int who);

private:
    struct Place {
        Vec3 At;
        int TakenBy = 0;
    };
    std::vector<Place> m_Places;
};

// A row that lets things fall one after the other, each after its own wait.
struct DropSchedule {
    const char *Table, *Library; // as its complaints call them
    int Id;
    const std::vector<IntLists>& Libraries;
    const Floats& IntervalTime;
    const Ints& DropDistance;
};
Routine PlayDrops(DropSchedule schedule, std::function<void(const IntLists& library)> drop);

}
