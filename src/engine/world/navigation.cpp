#include "engine/world/navigation.h"

#include "engine/base/fields.h"
#include "engine/base/log.h"
#include "engine/base/services.h"
#include "engine/world/spread.h"
#include "engine/world/walk_inner.h"

#include <DetourCommon.h>
#include <DetourCrowd.h>

namespace engine {

namespace {

constexpr int MostAgents = 512;
// Radius of an agent in metres. It also sets the cell size of the crowd, which must stay small: an agent only checks
// a few neighbours in each cell.
constexpr float FigureRadius = 0.35f;
constexpr float LookAround = 1.2f, Separation = 4;
constexpr float Reach = 2, ReachHeight = 4; // maximum metres from an agent to the mesh: horizontal, vertical
constexpr float SamePlace = 0.05f, Near = 0.1f;
constexpr float Unknown = 1e9f;
constexpr int MaxFixedPriority = 30; // agents with priorities up to this value cannot be pushed

Vec3 At(const float* v) { return {v[0], v[1], v[2]}; }
void Put(float* v, Vec3 place)
{
    v[0] = place.X;
    v[1] = place.Y;
    v[2] = place.Z;
}

// Returns the length of the path to the goal in metres. If the path has more corners than the crowd stores, the last
// part is a straight line.
float PathLeft(const dtCrowdAgent& figure)
{
    float left = 0;
    const float* last = figure.npos;
    for (int i = 0; i < figure.ncorners; ++i) {
        const float* corner = &figure.cornerVerts[i * 3];
        left += dtVdist(last, corner);
        last = corner;
    }
    return left + dtVdist(last, figure.corridor.getTarget());
}

}

struct Crowd {
    std::shared_ptr<const WalkMesh> Source;
    DetourMesh Mesh;
    DetourQuery Query;
    dtQueryFilter Filter;
    LibraryPtr<dtCrowd, dtFreeCrowd> Figures;
    std::vector<NavAgent*> Agents;
    std::vector<NavObstacle*> Obstacles;
    // Agents that the library still moves along a link, although their NavAgent no longer uses them.
    std::vector<int> Crossing;
    std::vector<unsigned char> Closed; // for each polygon: number of obstacles that close it
    std::vector<dtPolyRef> Way = std::vector<dtPolyRef>(512);
    CrowdSpacing Spacing;
    std::vector<CrowdBody> Blocking; // the bodies in Spacing that others must walk around
    bool IsChanged = false;          // an obstacle was added or removed: agents need new paths

    Crowd() { Filter.setExcludeFlags(WalkFlags::Closed); }

    dtCrowdAgent* Find(int agent) const { return agent < 0 ? nullptr : Figures->getEditableAgent(agent); }
    auto Nearest(Vec3 point, float distance, float height) const
    {
        return Query ? NearestOn(*Query, Filter, point, distance, height)
                     : std::optional<std::pair<dtPolyRef, Vec3>>();
    }

    void Open(std::shared_ptr<const WalkMesh> mesh)
    {
        Figures = nullptr;
        Query = nullptr;
        Mesh = nullptr;
        Crossing.clear();
        Source = std::move(mesh);
        if (!Source) return;
        Mesh = OpenWalk(*Source);
        Query.reset(dtAllocNavMeshQuery());
        Figures.reset(dtAllocCrowd());
        if (dtStatusFailed(Query->init(Mesh.get(), 2048)) || !Figures->init(MostAgents, FigureRadius, Mesh.get()))
            Fail("not enough memory for the crowd of agents");
        Figures->getEditableFilter(0)->setExcludeFlags(WalkFlags::Closed);
        Closed.assign(size_t(std::as_const(*Mesh).getTile(0)->header->polyCount), 0);
    }

    int Add(Vec3 place, const dtCrowdAgentParams& params)
    {
        const int agent = Figures->addAgent(&place.X, &params);
        if (agent < 0) LogOnce(Level::Error, "more than {0} agents are enabled: the others cannot walk", MostAgents);
        return agent;
    }

    void ClearGoal(int agent)
    {
        dtCrowdAgent* figure = Find(agent);
        if (!figure) return;
        Figures->resetMoveTarget(agent);
        Put(figure->vel, {});
    }

    void Close(NavObstacle& obstacle)
    {
        if (!Query) return;
        const SceneObject& object = obstacle.Object();
        const Matrix place = object.ToWorld(), inverse = place.Inverse();
        const Vec3 centre = place.Point(obstacle.m_Centre);
        const Vec3 size = obstacle.m_Size * object.Scale();
        const float reach = Length(Vec2{size.X, size.Z}) / 2 + WalkRadius * 2;
        const float half[3]{reach, 100, reach};
        dtQueryFilter all;
        int count = 0;
        Query->queryPolygons(&centre.X, half, &all, Way.data(), &count, int(Way.size()));
        for (int i = 0; i < count; ++i) {
            const dtMeshTile* tile = nullptr;
            const dtPoly* polygon = nullptr;
            Mesh->getTileAndPolyByRefUnsafe(Way[size_t(i)], &tile, &polygon);
            if (polygon->getType() != DT_POLYTYPE_GROUND || polygon->getArea() == PlainGround) continue;
            // Skip polygons whose middle is not in the obstacle's area, which the mesh enlarges by WalkRadius.
            Vec3 middle;
            for (int v = 0; v < polygon->vertCount; ++v) middle += At(&tile->verts[polygon->verts[v] * 3]);
            const Vec3 off = (inverse.Point(middle / float(polygon->vertCount)) - obstacle.m_Centre) * object.Scale();
            if (std::abs(off.X) > std::abs(size.X) / 2 + WalkRadius ||
                std::abs(off.Z) > std::abs(size.Z) / 2 + WalkRadius)
                continue;
            obstacle.m_Closed.push_back(Way[size_t(i)]);
            Change(Way[size_t(i)], 1);
        }
    }

    void Reopen(NavObstacle& obstacle)
    {
        if (Mesh) {
            for (const dtPolyRef polygon : obstacle.m_Closed) Change(polygon, -1);
        }
        obstacle.m_Closed.clear();
    }

    void Change(dtPolyRef polygon, int by)
    {
        auto& closed = Closed[Mesh->decodePolyIdPoly(polygon)];
        closed = (unsigned char)(closed + by);
        Mesh->setPolyFlags(polygon, closed ? WalkFlags::Open | WalkFlags::Closed : WalkFlags::Open);
        IsChanged = true;
    }

    // Adds a body to the crowd for a character whose agent is disabled, so that others walk around the character.
    // Removes the body when it is no longer needed.
    void UpdateBody(NavObstacle& obstacle)
    {
        const auto* agent = obstacle.Object().Get<NavAgent>();
        const bool doesStand = Figures && agent && !agent->IsLive() && obstacle.IsLive();
        const Vec3 place = obstacle.Object().Position();
        const dtCrowdAgent* figure = Find(obstacle.m_Agent);
        if (figure && (!doesStand || Distance(At(figure->npos).Level(), place.Level()) > Near)) {
            Figures->removeAgent(std::exchange(obstacle.m_Agent, -1));
            figure = nullptr;
        }
        if (!doesStand || figure) return;
        const auto ground = Nearest(place, Near, ReachHeight);
        if (!ground) return;
        dtCrowdAgentParams params{};
        const Vec3 size = obstacle.m_Size * obstacle.Object().Scale();
        params.radius = std::max(size.X, size.Z) / 2;
        params.height = std::max(size.Y, 0.1f);
        params.collisionQueryRange = 0.001f;
        params.pathOptimizationRange = 1;
        obstacle.m_Agent = Add(ground->second, params);
    }

    void Step(float elapsed)
    {
        for (NavObstacle* obstacle : Obstacles) UpdateBody(*obstacle);
        if (!Figures) return;
        for (NavAgent* agent : Agents) agent->FollowObject();
        if (std::exchange(IsChanged, false)) {
            for (NavAgent* agent : Agents) agent->StartPath();
        }
        Figures->update(elapsed, nullptr);
        // The navigation library reuses the index of a removed agent, and would then move the new agent along the old
        // link. So an agent on a link is only removed after it has crossed the link. Until then, it is far below the
        // ground, where other agents do not avoid it.
        std::erase_if(Crossing, [&](int figure) {
            if (Find(figure)->state == DT_CROWDAGENT_STATE_OFFMESH) {
                Find(figure)->npos[1] -= 100;
                return false;
            }
            Figures->removeAgent(figure);
            return true;
        });
        KeepApart(elapsed);
        for (NavAgent* agent : Agents) agent->UpdateObject(elapsed);
    }

    // The library only separates agents from their nearest neighbours, so a dense crowd would collapse into one
    // point.
    void KeepApart(float elapsed)
    {
        auto& standing = Spacing.All;
        standing.clear();
        for (const NavAgent* agent : Agents) {
            const dtCrowdAgent* figure = Find(agent->m_Agent);
            if (!figure || figure->state != DT_CROWDAGENT_STATE_WALKING) continue;
            const bool isWalking = figure->targetState != DT_CROWDAGENT_TARGET_NONE;
            using Way = CrowdBody::Way;
            const Way does = agent->IsFixed() ? Way::Fixed : (isWalking ? Way::Walking : Way::Resting);
            const float left = isWalking ? PathLeft(*figure) : 0;
            standing.push_back(
                {{figure->npos[0], figure->npos[2]}, figure->params.radius, does, left, agent->m_Agent});
        }
        for (const NavObstacle* obstacle : Obstacles) {
            const dtCrowdAgent* figure = Find(obstacle->m_Agent);
            if (!figure) continue;
            standing.push_back({{figure->npos[0], figure->npos[2]},
                                figure->params.radius,
                                CrowdBody::Way::Fixed,
                                0,
                                obstacle->m_Agent});
        }
        Blocking.clear();
        std::copy_if(standing.begin(), standing.end(), std::back_inserter(Blocking),
                     [](const CrowdBody& one) { return one.Does == CrowdBody::Way::Fixed; });
        for (CrowdBody& one : standing) {
            if (one.Does == CrowdBody::Way::Walking) PassBlockingBody(one, elapsed);
        }
        Spacing.Spread();
        for (const CrowdBody& one : standing) {
            dtCrowdAgent* figure = Find(one.Figure);
            const float to[3]{one.Place.X, figure->npos[1], one.Place.Y};
            if (to[0] == figure->npos[0] && to[2] == figure->npos[2]) continue;
            figure->corridor.movePosition(to, Query.get(), &Filter);
            dtVcopy(figure->npos, figure->corridor.getPos());
        }
    }

    // Paths ignore other agents. If a fixed agent blocks a walking one, the walking agent passes it on the nearer
    // side, or on the other side if there is a wall.
    void PassBlockingBody(CrowdBody& one, float elapsed) const
    {
        constexpr float Touch = 0.05f, Ground = 0.1f; // metres: gap at which agents touch; search distance for ground
        const dtCrowdAgent& figure = *Find(one.Figure);
        if (figure.ncorners == 0) return;
        const auto seen = [](const float* place) { return Vec2{place[0], place[2]}; };
        for (const CrowdBody& body : Blocking) {
            const float apart = one.Radius + body.Radius;
            const Vec2 to = body.Place - one.Place;
            if (Length(to) > apart + Touch) continue;
            const Vec2 ahead = Normalize(seen(figure.cornerVerts) - one.Place), aside{-ahead.Y, ahead.X};
            if (Dot(to, ahead) <= 0 || std::abs(Dot(to, aside)) >= apart) continue; // not in the way
            // The blocking agent is at the destination, so there is no need to walk around it.
            if (Distance(seen(figure.corridor.getTarget()), body.Place) < apart + Touch) return;
            const auto isFree = [&](Vec2 side) {
                const Vec2 flank = body.Place + side * apart;
                return Nearest({flank.X, figure.npos[1], flank.Y}, Ground, 1).has_value();
            };
            Vec2 side = Dot(to, aside) > 0 ? -aside : aside;
            if (!isFree(side)) side = -side;
            if (!isFree(side)) return;
            const Vec2 round = Normalize(Vec2{-to.Y, to.X});
            const Vec2 speed = round * (Dot(round, side) < 0 ? -figure.params.maxSpeed : figure.params.maxSpeed);
            one.Place += (speed - seen(figure.vel)) * elapsed; // moves around `body` in this step, not along the path
            return;
        }
    }

    static Crowd& One() { return *The<Navigation>().m_Crowd; }
};

// Functions of NavAgent

NavAgent::~NavAgent() = default;

void NavAgent::Fields(Archive& a)
{
    a("speed", m_Speed)("turnSpeed", m_TurnSpeed)("stoppingDistance", m_StoppingDistance);
    a("radius", m_Radius)("height", m_Height)("baseOffset", m_BaseOffset);
    a("priority", m_Priority)("crossesLinks", m_CrossesLinks);
}

void NavAgent::OnEnable()
{
    Crowd& crowd = Crowd::One();
    crowd.Agents.push_back(this);
    m_HasDestination = m_IsStopped = m_IsResting = m_IsSteered = false;
    Place(Object().Position());
}

void NavAgent::OnDisable()
{
    LeaveCrowd();
    m_IsOnLink = false;
    std::erase(Crowd::One().Agents, this);
}

void NavAgent::OnRenew() { m_CrossesLinks = true; }

void NavAgent::LeaveCrowd()
{
    Crowd& crowd = Crowd::One();
    if (m_Agent >= 0 && crowd.Figures) crowd.Figures->removeAgent(m_Agent);
    m_Agent = -1;
}

bool NavAgent::Place(Vec3 point)
{
    LeaveCrowd();
    Crowd& crowd = Crowd::One();
    m_Velocity = {};
    m_Written = point;
    m_SeenMoves = Object().Moves();
    const auto ground = crowd.Nearest(point - Up * m_BaseOffset, Reach, ReachHeight);
    if (!ground) return false;
    m_Agent = crowd.Add(ground->second, Parameters());
    if (m_Agent < 0) return false;
    MoveObject(ground->second);
    StartPath();
    return true;
}

dtCrowdAgentParams NavAgent::Parameters() const
{
    const bool isPushed = !IsFixed() && !m_IsResting;
    dtCrowdAgentParams params{};
    const Vec3 scale = Object().Scale();
    params.radius = m_Radius * std::max(scale.X, scale.Z);
    params.height = m_Height * scale.Y;
    params.maxSpeed = m_Speed;
    params.maxAcceleration = std::max(m_Speed * 10, 20.f);
    params.collisionQueryRange = isPushed ? LookAround : 0.001f; // an agent that sees no others is not pushed
    params.pathOptimizationRange = 12;
    params.separationWeight = Separation;
    params.updateFlags = (unsigned char)(DT_CROWD_OPTIMIZE_VIS | (isPushed ? DT_CROWD_SEPARATION : 0));
    return params;
}

bool NavAgent::IsFixed() const { return m_Priority <= MaxFixedPriority || m_IsSteered; }

void NavAgent::UpdateParameters()
{
    if (m_Agent < 0) return;
    const dtCrowdAgentParams params = Parameters();
    Crowd::One().Figures->updateAgentParameters(m_Agent, &params);
}

void NavAgent::MoveObject(Vec3 ground)
{
    m_Written = ground + Up * m_BaseOffset;
    if (Object().Position() != m_Written) Object().SetPosition(m_Written);
    m_SeenMoves = Object().Moves();
}

void NavAgent::FollowObject()
{
    if (m_IsOnLink || m_SeenMoves == Object().Moves()) return;
    m_SeenMoves = Object().Moves();
    const Vec3 place = Object().Position();
    dtCrowdAgent* figure = Crowd::One().Find(m_Agent);
    const float distance = Distance(place, m_Written);
    if (figure && distance < 1e-4f) { // the object was only rotated or scaled
        if (figure->params.height != Parameters().height) UpdateParameters();
        return;
    }
    if (figure && distance < 0.5f) { // a small push: the agent keeps its path
        const Vec3 ground = place - Up * m_BaseOffset;
        figure->corridor.movePosition(&ground.X, Crowd::One().Query.get(), &Crowd::One().Filter);
        const Vec3 reached = At(figure->corridor.getPos());
        if (Distance(reached.Level(), ground.Level()) < 0.02f) {
            Put(figure->npos, reached);
            return MoveObject(reached);
        }
    }
    Place(place);
}

void NavAgent::StartPath()
{
    const bool wasStill = m_IsResting || m_IsSteered;
    m_IsResting = false;
    m_Remaining = Unknown;
    if (m_Agent < 0 || !m_HasDestination || m_IsStopped || m_Speed <= 0) return;
    Crowd& crowd = Crowd::One();
    auto goal = crowd.Nearest(m_Destination, Reach, ReachHeight);
    if (!goal) goal = crowd.Nearest(m_Destination, 10, 10);
    if (!goal) goal = crowd.Nearest(m_Destination, 100, 100);
    if (!goal) return;
    m_IsSteered = false;
    if (wasStill) UpdateParameters();
    crowd.Figures->requestMoveTarget(m_Agent, goal->first, &goal->second.X);
}

void NavAgent::UpdateObject(float elapsed)
{
    if (m_IsOnLink) {
        if (!m_CrossesLinks) return;
        const Vec3 end = m_LinkEnd + Up * m_BaseOffset;
        Object().SetPosition(MoveTowards(Object().Position(), end, m_Speed * elapsed));
        if (Object().Position() == end) CompleteLink();
        return;
    }
    dtCrowdAgent* figure = Crowd::One().Find(m_Agent);
    if (!figure) return;
    if (figure->state == DT_CROWDAGENT_STATE_INVALID) { // an obstacle closed the walkable area below the agent
        Place(m_Written);
        return;
    }
    const Vec3 place = At(figure->npos);
    m_Velocity = (place + Up * m_BaseOffset - m_Written) / elapsed;
    if (figure->state == DT_CROWDAGENT_STATE_OFFMESH) { // at a link: the crowd no longer moves this agent
        m_LinkStart = place;
        m_LinkEnd = At(figure->corridor.getPos());
        Crowd::One().Crossing.push_back(std::exchange(m_Agent, -1));
        m_IsOnLink = true;
        return;
    }
    MoveObject(place);
    if (m_HasDestination && !m_IsStopped) UpdateRemaining(*figure, place);

    const Vec3 way = At(figure->vel).Level();
    if (m_TurnSpeed <= 0 || figure->targetState == DT_CROWDAGENT_TARGET_NONE || Length(way) < m_Speed * 0.2f) return;
    Object().SetRotation(RotateTowards(Object().Rotation(), LookRotation(way), m_TurnSpeed * elapsed));
    m_SeenMoves = Object().Moves();
}

void NavAgent::UpdateRemaining(dtCrowdAgent& figure, Vec3 place)
{
    const float enough = std::max(m_StoppingDistance, Near);
    if (m_IsResting) {
        m_Remaining = Distance(place, m_Goal);
        if (m_Remaining > enough + 0.5f) StartPath(); // another agent has pushed this one away
    } else if (figure.targetState == DT_CROWDAGENT_TARGET_VALID) {
        m_Goal = At(figure.corridor.getTarget());
        m_Remaining = PathLeft(figure);
        if (m_Remaining > enough) return;
        m_IsResting = true;
        UpdateParameters();
        Crowd::One().ClearGoal(m_Agent);
    }
}

void NavAgent::SetDestination(Vec3 point)
{
    if (m_Agent < 0 && !m_IsOnLink) return;
    if (m_HasDestination && !m_IsStopped && Distance(point, m_Destination) < SamePlace) return;
    m_Destination = point;
    m_HasDestination = true;
    m_IsStopped = false;
    StartPath();
}

void NavAgent::Stop()
{
    m_IsStopped = true;
    Crowd::One().ClearGoal(m_Agent);
}

bool NavAgent::Arrived() const { return m_HasDestination && m_Remaining <= std::max(m_StoppingDistance, Near); }
bool NavAgent::OnMesh() const { return m_Agent >= 0 || m_IsOnLink; }
bool NavAgent::OnLink() const { return m_IsOnLink; }

Vec3 NavAgent::Move(Vec3 way)
{
    FollowObject();
    dtCrowdAgent* figure = Crowd::One().Find(m_Agent);
    if (!figure) return {};
    if (!std::exchange(m_IsSteered, true)) {
        UpdateParameters();
        Crowd::One().ClearGoal(m_Agent);
        m_HasDestination = false;
    }
    const Vec3 from = At(figure->npos), to = from + way;
    figure->corridor.movePosition(&to.X, Crowd::One().Query.get(), &Crowd::One().Filter);
    const Vec3 reached = At(figure->corridor.getPos());
    Put(figure->npos, reached);
    MoveObject(reached);
    return reached - from;
}

bool NavAgent::Warp(Vec3 point)
{
    if (!IsLive() || !Crowd::One().Nearest(point - Up * m_BaseOffset, Reach, ReachHeight)) return false;
    m_IsOnLink = false;
    return Place(point);
}

void NavAgent::CompleteLink()
{
    if (!std::exchange(m_IsOnLink, false)) return;
    Place(m_LinkEnd + Up * m_BaseOffset);
}

void NavAgent::SetSpeed(float speed)
{
    if (m_Speed == speed) return;
    const bool wasStill = std::exchange(m_Speed, speed) <= 0;
    UpdateParameters();
    // An agent with speed 0 must have no goal: near a link, the library would start to cross the link and never
    // finish.
    if (speed <= 0) return Crowd::One().ClearGoal(m_Agent);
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
    Crowd& crowd = Crowd::One();
    crowd.Obstacles.push_back(this);
    if (!Object().Get<NavAgent>()) crowd.Close(*this);
}

void NavObstacle::OnDisable()
{
    Crowd& crowd = Crowd::One();
    std::erase(crowd.Obstacles, this);
    crowd.Reopen(*this);
    if (m_Agent >= 0) crowd.Figures->removeAgent(std::exchange(m_Agent, -1));
}

void NavLink::Fields(Archive& a) { a("from", From)("to", To)("bothWays", IsBothWays); }

// Functions of Navigation

Navigation::Navigation() : m_Crowd(new Crowd) {}
Navigation::~Navigation() = default;

void Navigation::Step(float elapsed) { m_Crowd->Step(elapsed); }

void Navigation::SetMesh(std::shared_ptr<const WalkMesh> mesh)
{
    if (mesh == m_Crowd->Source) return;
    for (NavAgent* agent : m_Crowd->Agents) {
        agent->m_Agent = -1;
        agent->m_IsOnLink = false;
    }
    for (NavObstacle* obstacle : m_Crowd->Obstacles) {
        obstacle->m_Agent = -1;
        obstacle->m_Closed.clear();
    }
    m_Crowd->Open(std::move(mesh));
    for (NavObstacle* obstacle : m_Crowd->Obstacles) {
        if (!obstacle->Object().Get<NavAgent>()) m_Crowd->Close(*obstacle);
    }
    for (NavAgent* agent : m_Crowd->Agents) agent->Place(agent->Object().Position());
}

std::optional<Vec3> Navigation::Nearest(Vec3 point, float distance)
{
    const auto found = m_Crowd->Nearest(point, distance, std::max(distance, ReachHeight));
    return found ? std::optional(found->second) : std::nullopt;
}

PathKind Navigation::Path(Vec3 from, Vec3 to, std::vector<Vec3>& corners, Closed closed)
{
    static const dtQueryFilter all;
    const dtQueryFilter& filter = closed == Closed::GoThrough ? all : m_Crowd->Filter;
    corners.clear();
    const auto start = m_Crowd->Nearest(from, Reach, ReachHeight), end = m_Crowd->Nearest(to, Reach, ReachHeight);
    if (!start || !end) return PathKind::None;
    auto& way = m_Crowd->Way;
    int count = 0;
    m_Crowd->Query->findPath(start->first, end->first, &start->second.X, &end->second.X, &filter, way.data(), &count,
                             int(way.size()));
    if (count == 0) return PathKind::None;
    const bool isWhole = way[size_t(count) - 1] == end->first;
    Vec3 last = end->second;
    if (!isWhole) m_Crowd->Query->closestPointOnPoly(way[size_t(count) - 1], &end->second.X, &last.X, nullptr);
    corners.resize(256);
    int found = 0;
    m_Crowd->Query->findStraightPath(&start->second.X, &last.X, way.data(), count, &corners[0].X, nullptr, nullptr,
                                     &found, int(corners.size()));
    corners.resize(size_t(found));
    return isWhole ? PathKind::Complete : PathKind::Partial;
}

}
