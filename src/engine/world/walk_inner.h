#pragma once
#include "engine/world/walk.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>

// What only navigation needs of a baked mesh.
namespace engine {

struct WalkFlags {
    enum : unsigned short { Open = 1, Closed = 2 };
};

constexpr float WalkRadius = 0.4f;        // of the figures that it is baked for: obstacles are so much wider in it
constexpr unsigned char PlainGround = 63; // the area of what no obstacle closes

template <class T, void (*Free)(T*)>
struct Freed {
    void operator()(T* what) const { Free(what); }
};
template <class T, void (*Free)(T*)>
using Owned = std::unique_ptr<T, Freed<T, Free>>; // what the library has made
using DetourMesh = Owned<dtNavMesh, dtFreeNavMesh>;
using DetourQuery = Owned<dtNavMeshQuery, dtFreeNavMeshQuery>;

DetourMesh OpenWalk(const WalkMesh& mesh);

// By its distance seen from above, and no more than `height` up or down.
std::optional<std::pair<dtPolyRef, Vec3>> NearestOn(const dtNavMeshQuery& query, const dtQueryFilter& filter,
                                                    Vec3 point, float distance, float height);

}
