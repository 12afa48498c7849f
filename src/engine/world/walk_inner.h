#pragma once
#include "engine/world/walk.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>

// What only navigation needs of a baked mesh.
namespace engine {

struct WalkFlags {
    enum : unsigned short { Open = 1, Closed = 2 };
};

template <class T, void (*Free)(T*)>
struct DetourFreed {
    void operator()(T* what) const { Free(what); }
};
using DetourMesh = std::unique_ptr<dtNavMesh, DetourFreed<dtNavMesh, dtFreeNavMesh>>;
using DetourQuery = std::unique_ptr<dtNavMeshQuery, DetourFreed<dtNavMeshQuery, dtFreeNavMeshQuery>>;

DetourMesh OpenWalk(const WalkMesh& mesh);

// By its distance seen from above, and no more than `height` up or down.
std::optional<std::pair<dtPolyRef, Vec3>> NearestOn(const dtNavMeshQuery& query, const dtQueryFilter& filter,
                                                    Vec3 point, float distance, float height);

}
