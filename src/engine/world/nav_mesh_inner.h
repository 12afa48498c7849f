#pragma once
#include "engine/world/nav_mesh.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshQuery.h>

// Details of a baked mesh that only navigation needs.
namespace engine {

struct NavMeshFlags {
    enum : unsigned short { Open = 1, Closed = 2 };
};

constexpr float AgentRadius = 0.4f;       // radius of the characters in metres; obstacles are widened by it
constexpr unsigned char PlainGround = 63; // area id of ground that no obstacle can close

template <class T, void (*Free)(T*)>
struct LibraryDeleter {
    void operator()(T* what) const { Free(what); }
};
template <class T, void (*Free)(T*)>
using LibraryPtr = std::unique_ptr<T, LibraryDeleter<T, Free>>; // for objects allocated by the navigation library
using DetourMesh = LibraryPtr<dtNavMesh, dtFreeNavMesh>;
using DetourQuery = LibraryPtr<dtNavMeshQuery, dtFreeNavMeshQuery>;

DetourMesh OpenNavMesh(const NavMesh& mesh);

// Returns the nearest point of the mesh. Empty: no point within `distance` metres horizontally and `height` metres
// vertically.
std::optional<std::pair<dtPolyRef, Vec3>> NearestOn(const dtNavMeshQuery& query, const dtQueryFilter& filter,
                                                    Vec3 point, float distance, float height);

}
