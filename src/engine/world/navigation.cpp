/*
 * Moves agents over the walkable mesh with Detour's crowd and copies the results to their scene
 * objects. Agents, obstacles and Navigation share one Crowd. Its Step first takes over changes
 * made to the objects from outside, then restarts paths if closed areas have changed, lets the
 * library move the agents, pushes them apart, and finally updates the objects. Obstacles either
 * close polygons of the mesh or, on a character, stand in the crowd as a body. An m_Agent of -1
 * means that there is no place in the crowd. Indices and polygon references belong to one opened
 * mesh, so SetMesh discards them before it opens another.
 */
#include "engine/world/navigation.h"

#include "engine/base/fields.h"
#include "engine/base/log.h"
#include "engine/base/services.h"
#include "engine/world/crowd_spacing.h"
#include "engine/world/nav_mesh_inner.h"

#include <DetourCommon.h>
#include <DetourCrowd.h>

namespace engine {

namespace {

// Bodies of characters with a disabled agent, and agents that the library still moves along a
// link, also take up places.
constexpr int MostAgents = 512;
// Radius of an agent in metres. It also sets the cell size of the crowd, which must stay small: an agent only checks
// a few neighbours in each cell.
constexpr float FigureRadius = 0.35f;
constexpr float LookAround = 1.2f, Separation = 4;
constexpr float Reach = 2, ReachHeight = 4; // maximum metres from an agent to the mesh: horizontal, vertical
// Metres. A new destination closer than SamePlace to the old one is ignored. Near is the smallest
// stopping distance, and also how far a standing character may move before its body is replaced.
constexpr float SamePlace = 0.05f, Near = 0.1f;
// Remaining path while none has been calculated. It is so large that HasArrived stays false.
constexpr float Unknown = 1e9f;
constexpr int MaxFixedPriority = 30; // agents with priorities up to this value cannot be pushed

Vec3 ToVec3(const float* v) { return {v[0], v[1], v[2]}; }
void Put(float* v, Vec3 position)
{
    v[0] = position.X;
    v[1] = position.Y;
    v[2] = position.Z;
}

// Returns the length of the path to the goal in metres. If the path has more corners than the crowd stores, the last
// part is a straight line.
float RemainingPath(const dtCrowdAgent& detourAgent)
{
    // From (0,0,0) with corners (3,0,0) and (3,0,4) and the goal at the last corner, this gives 3
    // + 4 + 0 = 7. Without corners it is the straight distance to the goal.
    float length = 0;
    const float* last = detourAgent.npos;
    for (int i = 0; i < detourAgent.ncorners; ++i) {
        const float* corner = &detourAgent.cornerVerts[i * 3];
        length += dtVdist(last, corner);
        last = corner;
    }
    return length + dtVdist(last, detourAgent.corridor.getTarget());
}

}

// Holds the library's objects and the registered agents and obstacles, which it does not own.
// Mesh, Query and Detour are null while there is no source. Query and Detour point into Mesh, so
// they are declared after it and destroyed before it.
struct Crowd {
    std::shared_ptr<const NavMesh> Source;
    DetourMesh Mesh;
    DetourQuery Query;
    dtQueryFilter Filter;
    LibraryPtr<dtCrowd, dtFreeCrowd> Detour;
    std::vector<NavAgent*> Agents;
    std::vector<NavObstacle*> Obstacles;
    // Agents that the library still moves along a link, although their NavAgent no longer uses them.
    std::vector<int> Crossing;
    std::vector<unsigned char> ObstacleCounts; // for each polygon: number of obstacles that close it
    // Buffer shared by Close and FindPath. Its contents last only until the next of these calls,
    // and its size limits how many polygons one call can return.
    std::vector<dtPolyRef> PathPolygons = std::vector<dtPolyRef>(512);
    CrowdSpacing Spacing;
    std::vector<CrowdBody> Blocking; // the bodies in Spacing that others must walk around
    bool IsChanged = false;          // an obstacle was added or removed: agents need new paths

    // Searches with this filter treat polygons that an obstacle has closed as if they did not
    // exist.
    Crowd() { Filter.setExcludeFlags(NavMeshFlags::Closed); }

    // Returns null for -1. For other values it does not tell whether the place is still in use, so
    // an index must be reset to -1 when its agent is removed. While Detour is null, the index must
    // be -1.
    dtCrowdAgent* Find(int agent) const { return agent < 0 ? nullptr : Detour->getEditableAgent(agent); }
    auto Nearest(Vec3 point, float distance, float height) const
    {
        return Query ? NearestOn(*Query, Filter, point, distance, height)
                     : std::optional<std::pair<dtPolyRef, Vec3>>();
    }

    // Replaces the mesh and the crowd. The caller must already have reset the indices and polygon
    // references of agents and obstacles, because they mean nothing in the new crowd.
    void Open(std::shared_ptr<const NavMesh> mesh)
    {
        // The crowd and the query point into the mesh, so they go first.
        Detour = nullptr;
        Query = nullptr;
        Mesh = nullptr;
        Crossing.clear();
        Source = std::move(mesh);
        if (!Source) return;
        Mesh = OpenNavMesh(*Source);
        Query.reset(dtAllocNavMeshQuery());
        Detour.reset(dtAllocCrowd());
        if (dtStatusFailed(Query->init(Mesh.get(), 2048)) || !Detour->init(MostAgents, FigureRadius, Mesh.get()))
            Fail("not enough memory for the crowd of agents");
        // The crowd plans paths with its own filter, so it needs the same exclusion as Filter.
        // Filter 0 applies because the agents' parameters leave the filter type at zero.
        Detour->getEditableFilter(0)->setExcludeFlags(NavMeshFlags::Closed);
        // The baked mesh is a single tile, so the polygon's index in it is enough to find its
        // counter.
        ObstacleCounts.assign(size_t(std::as_const(*Mesh).getTile(0)->header->polyCount), 0);
    }

    // Returns -1 if the crowd is full. The caller stores the result as it is, since -1 also means
    // "not in the crowd".
    int Add(Vec3 position, const dtCrowdAgentParams& params)
    {
        const int agent = Detour->addAgent(&position.X, &params);
        if (agent < 0) LogOnce(Level::Error, "more than {0} agents are enabled: the others cannot walk", MostAgents);
        return agent;
    }

    void ClearGoal(int agent)
    {
        dtCrowdAgent* detourAgent = Find(agent);
        if (!detourAgent) return;
        Detour->resetMoveTarget(agent);
        // Without this the agent would brake gradually and slide on past the place where it should
        // stop.
        Put(detourAgent->vel, {});
    }

    // Closes the polygons that were baked for obstacles and whose middle lies below this one. It
    // records them in m_Closed, so that Reopen undoes exactly these changes even if the object has
    // moved since.
    void Close(NavObstacle& obstacle)
    {
        if (!Query) return;
        const SceneObject& object = obstacle.Object();
        const Matrix transform = object.ToWorld(), inverse = transform.Inverse();
        const Vec3 centre = transform.TransformPoint(obstacle.m_Centre);
        const Vec3 size = obstacle.m_Size * object.Scale();
        // Half the diagonal covers the obstacle in any rotation about the vertical axis. A size of
        // 3 by 4 m gives 2.5 + 0.8 = 3.3 m.
        const float reach = Length(Vec2{size.X, size.Z}) / 2 + AgentRadius * 2;
        const float half[3]{reach, 100, reach};
        // Uses a filter without exclusions, because polygons closed by another obstacle must be
        // found and counted too.
        dtQueryFilter all;
        int count = 0;
        Query->queryPolygons(&centre.X, half, &all, PathPolygons.data(), &count, int(PathPolygons.size()));
        for (int i = 0; i < count; ++i) {
            const dtMeshTile* tile = nullptr;
            const dtPoly* polygon = nullptr;
            Mesh->getTileAndPolyByRefUnsafe(PathPolygons[size_t(i)], &tile, &polygon);
            // Links and ground that was not baked for an obstacle stay open.
            if (polygon->getType() != DT_POLYTYPE_GROUND || polygon->getArea() == PlainGround) continue;
            // Skip polygons whose middle is outside the obstacle's area, which is enlarged by the agents' radius.
            Vec3 middle;
            for (int v = 0; v < polygon->vertCount; ++v) middle += ToVec3(&tile->verts[polygon->verts[v] * 3]);
            // The inverse transform removes rotation and scale. Multiplying by the scale turns the
            // offset back into metres along the object's axes, so that AgentRadius can be added to
            // the limits. With a size of 1 and a scale of 2 the limit is 1 + 0.4 = 1.4 m.
            const Vec3 offset =
                (inverse.TransformPoint(middle / float(polygon->vertCount)) - obstacle.m_Centre) * object.Scale();
            if (std::abs(offset.X) > std::abs(size.X) / 2 + AgentRadius ||
                std::abs(offset.Z) > std::abs(size.Z) / 2 + AgentRadius)
                continue;
            obstacle.m_Closed.push_back(PathPolygons[size_t(i)]);
            Change(PathPolygons[size_t(i)], 1);
        }
    }

    void Reopen(NavObstacle& obstacle)
    {
        // Without a mesh there are no flags to restore, and the references are just dropped.
        if (Mesh) {
            for (const dtPolyRef polygon : obstacle.m_Closed) Change(polygon, -1);
        }
        obstacle.m_Closed.clear();
    }

    // Counts the obstacles on a polygon. If two overlap, the count goes 0, 1, 2, and removing one
    // leaves 1, so the polygon stays closed until the second is gone as well. Paths are not
    // restarted here but once in the next Step, however many polygons have changed.
    void Change(dtPolyRef polygon, int by)
    {
        auto& closed = ObstacleCounts[Mesh->decodePolyIdPoly(polygon)];
        closed = (unsigned char)(closed + by);
        Mesh->setPolyFlags(polygon, closed ? NavMeshFlags::Open | NavMeshFlags::Closed : NavMeshFlags::Open);
        IsChanged = true;
    }

    // Adds a body to the crowd for a character whose agent is disabled, so that others walk around the character.
    // Removes the body when it is no longer needed.
    void UpdateBody(NavObstacle& obstacle)
    {
        const auto* agent = obstacle.Object().Get<NavAgent>();
        // A body is needed only while the object has an agent that is not live and the obstacle
        // itself is live.
        const bool doesStand = Detour && agent && !agent->IsLive() && obstacle.IsLive();
        const Vec3 position = obstacle.Object().Position();
        const dtCrowdAgent* detourAgent = Find(obstacle.m_Agent);
        // A body that is no longer needed is removed. One that is more than 0.1 m away from the
        // character is also removed, and is then added again at the new position below.
        if (detourAgent &&
            (!doesStand || Distance(ToVec3(detourAgent->npos).Horizontal(), position.Horizontal()) > Near)) {
            Detour->removeAgent(std::exchange(obstacle.m_Agent, -1));
            detourAgent = nullptr;
        }
        if (!doesStand || detourAgent) return;
        const auto ground = Nearest(position, Near, ReachHeight);
        // Without ground below the character there is no body, and the next step tries again.
        if (!ground) return;
        dtCrowdAgentParams params{};
        const Vec3 size = obstacle.m_Size * obstacle.Object().Scale();
        params.radius = std::max(size.X, size.Z) / 2;
        params.height = std::max(size.Y, 0.1f);
        // With so small a range the body sees no neighbours and is not pushed by the library. Its
        // maximum speed is zero as well.
        params.collisionQueryRange = 0.001f;
        params.pathOptimizationRange = 1;
        obstacle.m_Agent = Add(ground->second, params);
    }

    // The order matters: changes from outside must reach the crowd before it moves, and objects
    // are updated only after the agents have been pushed apart, so that they show the final
    // positions.
    void Step(float elapsed)
    {
        for (NavObstacle* obstacle : Obstacles) UpdateBody(*obstacle);
        if (!Detour) return;
        for (NavAgent* agent : Agents) agent->FollowObject();
        // The flag is cleared first, so a change made while the paths are restarted leads to
        // another restart in the next step.
        if (std::exchange(IsChanged, false)) {
            for (NavAgent* agent : Agents) agent->StartPath();
        }
        Detour->update(elapsed, nullptr);
        // The navigation library reuses the index of a removed agent, and would then move the new agent along the old
        // link. So an agent on a link is only removed after it has crossed the link. Until then, it is far below the
        // ground, where other agents do not avoid it.
        std::erase_if(Crossing, [&](int figure) {
            if (Find(figure)->state == DT_CROWDAGENT_STATE_OFFMESH) {
                // The library sets the position anew in each update while it crosses the link, so
                // the agent is lowered again every time.
                Find(figure)->npos[1] -= 100;
                return false;
            }
            Detour->removeAgent(figure);
            return true;
        });
        KeepApart(elapsed);
        for (NavAgent* agent : Agents) agent->UpdateObject(elapsed);
    }

    // The library only separates agents from their nearest neighbours, so a dense crowd would collapse into one
    // point.
    void KeepApart(float elapsed)
    {
        // Bodies are collected in 2D, corrected there, and written back to the library at the end.
        // Spread sorts them, so AgentIndex is what leads back to the agent.
        auto& standing = Spacing.All;
        standing.clear();
        for (const NavAgent* agent : Agents) {
            const dtCrowdAgent* detourAgent = Find(agent->m_Agent);
            // Agents on a link or without valid ground are left out, so they are neither moved nor
            // avoided here.
            if (!detourAgent || detourAgent->state != DT_CROWDAGENT_STATE_WALKING) continue;
            const bool isWalking = detourAgent->targetState != DT_CROWDAGENT_TARGET_NONE;
            using Movement = CrowdBody::Movement;
            const Movement movement =
                agent->IsFixed() ? Movement::Fixed : (isWalking ? Movement::Walking : Movement::Resting);
            const float remainingPath = isWalking ? RemainingPath(*detourAgent) : 0;
            standing.push_back({{detourAgent->npos[0], detourAgent->npos[2]},
                                detourAgent->params.radius,
                                movement,
                                remainingPath,
                                agent->m_Agent});
        }
        for (const NavObstacle* obstacle : Obstacles) {
            const dtCrowdAgent* detourAgent = Find(obstacle->m_Agent);
            if (!detourAgent) continue;
            standing.push_back({{detourAgent->npos[0], detourAgent->npos[2]},
                                detourAgent->params.radius,
                                CrowdBody::Movement::Fixed,
                                0,
                                obstacle->m_Agent});
        }
        // These are copies, because walking bodies are changed while the list is read. Fixed
        // bodies do not move in this loop, so the copies stay correct.
        Blocking.clear();
        std::copy_if(standing.begin(), standing.end(), std::back_inserter(Blocking),
                     [](const CrowdBody& body) { return body.Mode == CrowdBody::Movement::Fixed; });
        // Comes before Spread, which then resolves overlaps caused by walking round a body.
        for (CrowdBody& body : standing) {
            if (body.Mode == CrowdBody::Movement::Walking) PassBlockingBody(body, elapsed);
        }
        Spacing.Spread();
        for (const CrowdBody& body : standing) {
            dtCrowdAgent* detourAgent = Find(body.AgentIndex);
            const float to[3]{body.Position.X, detourAgent->npos[1], body.Position.Y};
            // The comparison can be exact: a body that nobody pushed still has the very numbers
            // copied from the agent.
            if (to[0] == detourAgent->npos[0] && to[2] == detourAgent->npos[2]) continue;
            // Moves along the surface of the mesh and keeps the path consistent with the new
            // position. An agent pushed against a wall stops there, so the position actually
            // reached is read back.
            detourAgent->corridor.movePosition(to, Query.get(), &Filter);
            dtVcopy(detourAgent->npos, detourAgent->corridor.getPos());
        }
    }

    // Paths ignore other agents. If a fixed agent blocks a walking one, the walking agent passes it on the nearer
    // side, or on the other side if there is a wall.
    void PassBlockingBody(CrowdBody& agent, float elapsed) const
    {
        constexpr float Touch = 0.05f, Ground = 0.1f; // metres: gap at which agents touch; search distance for ground
        const dtCrowdAgent& detourAgent = *Find(agent.AgentIndex);
        // Without a next corner there is no direction in which something could block the agent.
        if (detourAgent.ncorners == 0) return;
        const auto seen = [](const float* place) { return Vec2{place[0], place[2]}; };
        for (const CrowdBody& body : Blocking) {
            const float apart = agent.Radius + body.Radius;
            const Vec2 to = body.Position - agent.Position;
            if (Length(to) > apart + Touch) continue;
            // `aside` is `ahead` turned by 90°: (1, 0) becomes (0, 1). The dot products below tell
            // how far `body` lies ahead and to the side.
            const Vec2 ahead = Normalize(seen(detourAgent.cornerVerts) - agent.Position), aside{-ahead.Y, ahead.X};
            if (Dot(to, ahead) <= 0 || std::abs(Dot(to, aside)) >= apart) continue; // `body` does not block the path
            // The blocking agent is at the destination, so there is no need to walk around it.
            if (Distance(seen(detourAgent.corridor.getTarget()), body.Position) < apart + Touch) return;
            // Tests whether there is open ground where the agent would stand when it is level with
            // `body` and touches it.
            const auto isFree = [&](Vec2 side) {
                const Vec2 flank = body.Position + side * apart;
                return Nearest({flank.X, detourAgent.npos[1], flank.Y}, Ground, 1).has_value();
            };
            // Passes on the side away from the body's centre. With `ahead` = (1, 0) and `to` =
            // (0.7, 0.2) the body lies towards (0, 1), so the agent goes towards (0, -1).
            Vec2 side = Dot(to, aside) > 0 ? -aside : aside;
            if (!isFree(side)) side = -side;
            // There is no ground on either side, so the agent stays on its path and is held back
            // by Spread.
            if (!isFree(side)) return;
            // Tangent to the circle around `body`. For `to` = (0.7, 0.2) it is about (-0.27,
            // 0.96). That points away from the side (0, -1), so the speed is negated.
            const Vec2 round = Normalize(Vec2{-to.Y, to.X});
            // The library has already moved the agent by its own velocity in this step. That is
            // why it is subtracted below, which leaves one step at full speed along the tangent.
            const Vec2 speed =
                round * (Dot(round, side) < 0 ? -detourAgent.params.maxSpeed : detourAgent.params.maxSpeed);
            // moves around `body` in this step, not along the path
            agent.Position += (speed - seen(detourAgent.vel)) * elapsed;
            return;
        }
    }

    static Crowd& Get() { return *The<Navigation>().m_Crowd; }
};

// Functions of NavAgent

NavAgent::~NavAgent() = default;

void NavAgent::Fields(Archive& a)
{
    a("speed", m_Speed)("turnSpeed", m_TurnSpeed)("stoppingDistance", m_StoppingDistance);
    a("radius", m_Radius)("height", m_Height)("baseOffset", m_BaseOffset);
    a("priority", m_Priority)("crossesLinks", m_CrossesLinks);
}

// Registers the agent even if there is no ground nearby. It is placed later, when the object moves
// or another mesh is set.
void NavAgent::OnEnable()
{
    Crowd& crowd = Crowd::Get();
    crowd.Agents.push_back(this);
    m_HasDestination = m_IsStopped = m_IsResting = m_IsSteered = false;
    PlaceOnMesh(Object().Position());
}

// On a link, m_Agent is already -1 and the library's agent is in Crossing, so LeaveCrowd has
// nothing to remove and Step does it later.
void NavAgent::OnDisable()
{
    LeaveCrowd();
    m_IsOnLink = false;
    std::erase(Crowd::Get().Agents, this);
}

void NavAgent::OnReset() { m_CrossesLinks = true; }

void NavAgent::LeaveCrowd()
{
    Crowd& crowd = Crowd::Get();
    if (m_Agent >= 0 && crowd.Detour) crowd.Detour->removeAgent(m_Agent);
    m_Agent = -1;
}

// Gives the agent a new place in the crowd on the nearest ground, moves the object there and
// resumes the path to its destination. Returns false without ground in reach or without a free
// place; the object then stays where it is.
bool NavAgent::PlaceOnMesh(Vec3 point)
{
    LeaveCrowd();
    Crowd& crowd = Crowd::Get();
    m_Velocity = {};
    // Stored before the search, so that after a failure FollowObject tries again only when the
    // object has changed.
    m_LastPosition = point;
    m_SeenVersion = Object().TransformVersion();
    const auto ground = crowd.Nearest(point - Up * m_BaseOffset, Reach, ReachHeight);
    if (!ground) return false;
    m_Agent = crowd.Add(ground->second, Parameters());
    if (m_Agent < 0) return false;
    MoveObject(ground->second);
    StartPath();
    return true;
}

// Derives the library's settings from the agent's state. They are copied into the crowd, so after
// a change of speed, priority, m_IsResting or m_IsSteered, UpdateParameters must be called.
dtCrowdAgentParams NavAgent::Parameters() const
{
    const bool isPushed = !IsFixed() && !m_IsResting;
    dtCrowdAgentParams params{};
    const Vec3 scale = Object().Scale();
    params.radius = m_Radius * std::max(scale.X, scale.Z);
    params.height = m_Height * scale.Y;
    params.maxSpeed = m_Speed;
    // A speed of 3 gives 30, while speeds below 2 still get 20, so slow agents start and stop
    // quickly too.
    params.maxAcceleration = std::max(m_Speed * 10, 20.f);
    params.collisionQueryRange = isPushed ? LookAround : 0.001f; // an agent that sees no others is not pushed
    params.pathOptimizationRange = 12;
    params.separationWeight = Separation;
    // The library's own obstacle avoidance stays off. Agents keep apart through separation and
    // through Crowd::KeepApart.
    params.updateFlags = (unsigned char)(DT_CROWD_OPTIMIZE_VIS | (isPushed ? DT_CROWD_SEPARATION : 0));
    return params;
}

// A priority of 30 is fixed, 31 is not. Agents steered by Move are fixed whatever their priority.
bool NavAgent::IsFixed() const { return m_Priority <= MaxFixedPriority || m_IsSteered; }

void NavAgent::UpdateParameters()
{
    if (m_Agent < 0) return;
    const dtCrowdAgentParams params = Parameters();
    Crowd::Get().Detour->updateAgentParameters(m_Agent, &params);
}

void NavAgent::MoveObject(Vec3 ground)
{
    m_LastPosition = ground + Up * m_BaseOffset;
    if (Object().Position() != m_LastPosition) Object().SetPosition(m_LastPosition);
    // Read after the position was set, so FollowObject does not mistake this change for one from
    // outside.
    m_SeenVersion = Object().TransformVersion();
}

// Takes over changes that others made to the object since the last MoveObject. Small moves keep
// the path; larger ones, or those that a wall stops, place the agent anew. On a link the object
// may be moved freely, so changes are ignored there.
void NavAgent::FollowObject()
{
    if (m_IsOnLink || m_SeenVersion == Object().TransformVersion()) return;
    m_SeenVersion = Object().TransformVersion();
    const Vec3 position = Object().Position();
    dtCrowdAgent* detourAgent = Crowd::Get().Find(m_Agent);
    const float distance = Distance(position, m_LastPosition);
    if (detourAgent && distance < 1e-4f) { // the object was only rotated or scaled
        if (detourAgent->params.height != Parameters().height) UpdateParameters();
        return;
    }
    if (detourAgent && distance < 0.5f) { // a small push: the agent keeps its path
        const Vec3 ground = position - Up * m_BaseOffset;
        detourAgent->corridor.movePosition(&ground.X, Crowd::Get().Query.get(), &Crowd::Get().Filter);
        const Vec3 reached = ToVec3(detourAgent->corridor.getPos());
        // If the agent got within 2 cm of the wanted place, nothing stopped it. Otherwise it
        // continues to PlaceOnMesh below, which searches for ground near the object instead of
        // following the surface.
        if (Distance(reached.Horizontal(), ground.Horizontal()) < 0.02f) {
            Put(detourAgent->npos, reached);
            return MoveObject(reached);
        }
    }
    PlaceOnMesh(position);
}

// Requests a path to the stored destination, and does nothing if the agent has none, is stopped,
// has no speed or is not in the crowd. Callers can therefore use it after any change that might
// need a new path.
void NavAgent::StartPath()
{
    const bool wasStill = m_IsResting || m_IsSteered;
    m_IsResting = false;
    m_Remaining = Unknown;
    if (m_Agent < 0 || !m_HasDestination || m_IsStopped || m_Speed <= 0) return;
    Crowd& crowd = Crowd::Get();
    // Searches close by first and widens the search only if that fails. Closed areas are not
    // found, so a goal inside one becomes the nearest open ground.
    auto goal = crowd.Nearest(m_Destination, Reach, ReachHeight);
    if (!goal) goal = crowd.Nearest(m_Destination, 10, 10);
    if (!goal) goal = crowd.Nearest(m_Destination, 100, 100);
    if (!goal) return;
    m_IsSteered = false;
    // While resting or steered the agent was not pushed. Both flags must be cleared before the
    // parameters are calculated again.
    if (wasStill) UpdateParameters();
    // This only queues the request. The path is calculated in later updates, and until then
    // m_Remaining stays Unknown.
    crowd.Detour->requestMoveTarget(m_Agent, goal->first, &goal->second.X);
}

void NavAgent::UpdateObject(float elapsed)
{
    if (m_IsOnLink) {
        // The agent does not cross by itself, so other code moves the object and then calls
        // CompleteLink.
        if (!m_CrossesLinks) return;
        const Vec3 end = m_LinkEnd + Up * m_BaseOffset;
        Object().SetPosition(MoveTowards(Object().Position(), end, m_Speed * elapsed));
        if (Object().Position() == end) CompleteLink();
        return;
    }
    dtCrowdAgent* detourAgent = Crowd::Get().Find(m_Agent);
    if (!detourAgent) return;
    if (detourAgent->state == DT_CROWDAGENT_STATE_INVALID) { // an obstacle closed the walkable area below the agent
        PlaceOnMesh(m_LastPosition);
        return;
    }
    const Vec3 position = ToVec3(detourAgent->npos);
    // Measured from the actual movement, so it includes pushes by KeepApart.
    m_Velocity = (position + Up * m_BaseOffset - m_LastPosition) / elapsed;
    if (detourAgent->state == DT_CROWDAGENT_STATE_OFFMESH) { // at a link: the crowd no longer moves this agent
        m_LinkStart = position;
        // When the library starts to cross a link, it sets the path's position to the far end at
        // once, so this is where the link ends.
        m_LinkEnd = ToVec3(detourAgent->corridor.getPos());
        // The index now belongs to Crossing. With m_Agent at -1, nothing else can remove the
        // library's agent while it is still on the link.
        Crowd::Get().Crossing.push_back(std::exchange(m_Agent, -1));
        m_IsOnLink = true;
        return;
    }
    MoveObject(position);
    if (m_HasDestination && !m_IsStopped) UpdateRemaining(*detourAgent, position);

    // Below a fifth of the speed the direction is not followed, so that small pushes do not turn
    // the agent. At a speed of 3 the limit is 0.6 m/s.
    const Vec3 offset = ToVec3(detourAgent->vel).Horizontal();
    if (m_TurnSpeed <= 0 || detourAgent->targetState == DT_CROWDAGENT_TARGET_NONE || Length(offset) < m_Speed * 0.2f)
        return;
    Object().SetRotation(RotateTowards(Object().Rotation(), LookRotation(offset), m_TurnSpeed * elapsed));
    // The rotation changed the object too, so the version is stored again.
    m_SeenVersion = Object().TransformVersion();
}

// Updates the distance to the goal and switches between walking and resting. Resting begins at the
// stopping distance but ends 0.5 m farther out. With a stopping distance of 0, the agent rests at
// 0.1 m and sets off again beyond 0.6 m, so slight pushes do not make it start and stop.
void NavAgent::UpdateRemaining(dtCrowdAgent& detourAgent, Vec3 position)
{
    const float enough = std::max(m_StoppingDistance, Near);
    if (m_IsResting) {
        m_Remaining = Distance(position, m_Goal);
        if (m_Remaining > enough + 0.5f) StartPath(); // another agent has pushed this one away
    } else if (detourAgent.targetState == DT_CROWDAGENT_TARGET_VALID) {
        // The point on the mesh that the path leads to, which can differ from m_Destination. It is
        // kept because ClearGoal removes the target from the library.
        m_Goal = ToVec3(detourAgent.corridor.getTarget());
        m_Remaining = RemainingPath(detourAgent);
        if (m_Remaining > enough) return;
        // Set before UpdateParameters, which reads it.
        m_IsResting = true;
        UpdateParameters();
        Crowd::Get().ClearGoal(m_Agent);
    }
}

void NavAgent::SetDestination(Vec3 point)
{
    // On a link the destination is stored, and the path starts when PlaceOnMesh runs at the end of
    // the link.
    if (m_Agent < 0 && !m_IsOnLink) return;
    // Allows calls in every frame without restarting the path. It compares with the stored
    // destination, so a slowly moving target still counts once it is 5 cm away from that.
    if (m_HasDestination && !m_IsStopped && Distance(point, m_Destination) < SamePlace) return;
    m_Destination = point;
    m_HasDestination = true;
    m_IsStopped = false;
    StartPath();
}

// Keeps the destination. Calling SetDestination with the same point starts the agent again,
// because the test for the same place does not apply to a stopped agent.
void NavAgent::Stop()
{
    m_IsStopped = true;
    Crowd::Get().ClearGoal(m_Agent);
}

bool NavAgent::HasArrived() const { return m_HasDestination && m_Remaining <= std::max(m_StoppingDistance, Near); }
bool NavAgent::IsOnMesh() const { return m_Agent >= 0 || m_IsOnLink; }
bool NavAgent::IsOnLink() const { return m_IsOnLink; }

// Moves the agent directly and returns the movement that was possible, which is shorter at a wall.
// The first call drops the destination and makes the agent fixed. This lasts until a new path
// starts or the agent is enabled again.
Vec3 NavAgent::Move(Vec3 offset)
{
    // Takes over outside changes first. Otherwise MoveObject below would overwrite them.
    FollowObject();
    dtCrowdAgent* detourAgent = Crowd::Get().Find(m_Agent);
    if (!detourAgent) return {};
    if (!std::exchange(m_IsSteered, true)) {
        UpdateParameters();
        Crowd::Get().ClearGoal(m_Agent);
        m_HasDestination = false;
    }
    const Vec3 from = ToVec3(detourAgent->npos), to = from + offset;
    detourAgent->corridor.movePosition(&to.X, Crowd::Get().Query.get(), &Crowd::Get().Filter);
    const Vec3 reached = ToVec3(detourAgent->corridor.getPos());
    Put(detourAgent->npos, reached);
    MoveObject(reached);
    return reached - from;
}

bool NavAgent::Warp(Vec3 point)
{
    // Tests the target first, so that a failed warp leaves the agent where it is, even on a link.
    if (!IsLive() || !Crowd::Get().Nearest(point - Up * m_BaseOffset, Reach, ReachHeight)) return false;
    m_IsOnLink = false;
    return PlaceOnMesh(point);
}

void NavAgent::CompleteLink()
{
    // Does nothing if the agent is not on a link, so a second call has no effect.
    if (!std::exchange(m_IsOnLink, false)) return;
    PlaceOnMesh(m_LinkEnd + Up * m_BaseOffset);
}

void NavAgent::SetSpeed(float speed)
{
    if (m_Speed == speed) return;
    const bool wasStill = std::exchange(m_Speed, speed) <= 0;
    // Passes the new speed on before a path starts.
    UpdateParameters();
    // An agent with speed 0 must have no goal: near a link, the library would start to cross the link and never
    // finish.
    if (speed <= 0) return Crowd::Get().ClearGoal(m_Agent);
    // A speed of 0 had cleared the goal, so the path to the stored destination must be requested
    // again.
    if (wasStill) StartPath();
}

void NavAgent::SetPriority(int priority)
{
    m_Priority = priority;
    UpdateParameters();
}

// Functions of NavObstacle and NavLink

NavObstacle::~NavObstacle() = default;

void NavObstacle::Fields(Archive& a) { a("centre", m_Centre)("size", m_Size); }

void NavObstacle::OnEnable()
{
    Crowd& crowd = Crowd::Get();
    crowd.Obstacles.push_back(this);
    // A character moves, so it does not close any ground. Crowd::UpdateBody adds a body for it
    // while its agent is disabled.
    if (!Object().Get<NavAgent>()) crowd.Close(*this);
}

void NavObstacle::OnDisable()
{
    Crowd& crowd = Crowd::Get();
    std::erase(crowd.Obstacles, this);
    // Does nothing for characters, whose list of closed polygons is empty.
    crowd.Reopen(*this);
    if (m_Agent >= 0) crowd.Detour->removeAgent(std::exchange(m_Agent, -1));
}

void NavLink::Fields(Archive& a) { a("from", From)("to", To)("bothWays", IsBothWays); }

// Functions of Navigation

Navigation::Navigation() : m_Crowd(new Crowd) {}
Navigation::~Navigation() = default;

void Navigation::Step(float elapsed) { m_Crowd->Step(elapsed); }

// Replaces the mesh while agents and obstacles stay registered. Agents keep their destinations and
// continue on the new mesh if there is ground near them. The same mesh again changes nothing.
void Navigation::SetMesh(std::shared_ptr<const NavMesh> mesh)
{
    if (mesh == m_Crowd->Source) return;
    for (NavAgent* agent : m_Crowd->Agents) {
        // Must happen before Open. An old index would otherwise make PlaceOnMesh remove some other
        // agent from the new crowd.
        agent->m_Agent = -1;
        agent->m_IsOnLink = false;
    }
    for (NavObstacle* obstacle : m_Crowd->Obstacles) {
        obstacle->m_Agent = -1;
        obstacle->m_Closed.clear();
    }
    m_Crowd->Open(std::move(mesh));
    // Obstacles close their areas before the agents are placed, so that no agent is put on closed
    // ground.
    for (NavObstacle* obstacle : m_Crowd->Obstacles) {
        if (!obstacle->Object().Get<NavAgent>()) m_Crowd->Close(*obstacle);
    }
    for (NavAgent* agent : m_Crowd->Agents) agent->PlaceOnMesh(agent->Object().Position());
}

std::optional<Vec3> Navigation::Nearest(Vec3 point, float distance)
{
    // Searches at least 4 m up and down, even if the horizontal distance is small.
    const auto found = m_Crowd->Nearest(point, distance, std::max(distance, ReachHeight));
    return found ? std::optional(found->second) : std::nullopt;
}

PathKind Navigation::FindPath(Vec3 from, Vec3 to, std::vector<Vec3>& corners, ClosedAreas closed)
{
    // A default filter excludes nothing, so paths with it lead through closed areas.
    static const dtQueryFilter all;
    const dtQueryFilter& filter = closed == ClosedAreas::GoThrough ? all : m_Crowd->Filter;
    corners.clear();
    // Both ends are searched with the crowd's filter, so they must be near open ground even if the
    // path may go through closed areas.
    const auto start = m_Crowd->Nearest(from, Reach, ReachHeight), end = m_Crowd->Nearest(to, Reach, ReachHeight);
    if (!start || !end) return PathKind::None;
    auto& path = m_Crowd->PathPolygons;
    int count = 0;
    m_Crowd->Query->findPath(start->first, end->first, &start->second.X, &end->second.X, &filter, path.data(), &count,
                             int(path.size()));
    if (count == 0) return PathKind::None;
    const bool isWhole = path[size_t(count) - 1] == end->first;
    Vec3 last = end->second;
    // The path stops short of the goal, so it ends at the point of its last polygon that is
    // closest to the goal.
    if (!isWhole) m_Crowd->Query->closestPointOnPoly(path[size_t(count) - 1], &end->second.X, &last.X, nullptr);
    // Makes room for up to 256 corners, which the library writes straight into the vector. It is
    // then cut to the number found.
    corners.resize(256);
    int found = 0;
    m_Crowd->Query->findStraightPath(&start->second.X, &last.X, path.data(), count, &corners[0].X, nullptr, nullptr,
                                     &found, int(corners.size()));
    corners.resize(size_t(found));
    return isWhole ? PathKind::Complete : PathKind::Partial;
}

}
