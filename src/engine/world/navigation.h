#pragma once
#include "engine/world/object.h"

#include <memory>
#include <optional>
#include <vector>

struct dtCrowdAgent;
struct dtCrowdAgentParams;

namespace engine {

// Walks its object over the scene's walkable mesh. Enabling puts it on the nearest place within 2 m (4 m up or down);
// where there is none it is off the mesh and ignores destinations until it is moved.
class NavAgent : public Component {
public:
    ~NavAgent() override;

    void SetDestination(Vec3 point); // also starts it again after Stop(); the same one again costs nothing
    Vec3 Destination() const { return m_Destination; }
    void Stop();
    bool Stopped() const { return m_IsStopped; }
    bool Arrived() const; // within the stopping distance of the destination, or of the nearest place to be reached
    bool OnMesh() const;
    Vec3 Velocity() const { return m_Velocity; } // as it went in the last step, pushes included
    Vec3 Move(Vec3 way);   // steered by hand: slides along walls, never through; gives the way that was gone
    bool Warp(Vec3 point); // to the nearest place within 2 m; false: none

    float Speed() const { return m_Speed; }
    float Radius() const { return m_Radius; }
    float Height() const { return m_Height; }
    float BaseOffset() const { return m_BaseOffset; }
    int Priority() const { return m_Priority; }
    void SetSpeed(float speed);                             // metres a second
    void SetTurnSpeed(float speed) { m_TurnSpeed = speed; } // degrees a second; 0 never turns
    void SetStoppingDistance(float distance) { m_StoppingDistance = distance; }
    void SetPriority(int priority); // up to 30: no other agent pushes it; above: it makes room

    bool OnLink() const; // it came to the beginning of a link and did not leave its end yet
    Vec3 LinkStart() const { return m_LinkStart; }
    Vec3 LinkEnd() const { return m_LinkEnd; }
    void SetCrossesLinks(bool doesCross) { m_CrossesLinks = doesCross; } // false: waits, the game carries it over
    void CompleteLink();                                                 // goes on at the far end

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnRenew() override;

private:
    dtCrowdAgentParams Parameters() const;
    void Renewed();       // they changed
    bool IsFixed() const; // pushed by nobody
    bool Place(Vec3 point);
    void Leave();              // the crowd
    void Write(Vec3 ground);   // to its object
    void Follow();             // its object, when that was moved by hand
    void Head();               // for its destination
    void Watch(float elapsed); // what the crowd made of it
    void Measure(dtCrowdAgent& figure, Vec3 place);

    int m_Agent = -1; // in the crowd
    uint32_t m_SeenMoves = 0;
    Vec3 m_Written;                                     // where it put its object
    Vec3 m_Destination, m_Goal, m_LinkStart, m_LinkEnd; // goal: the place on the mesh that it heads for
    Vec3 m_Velocity;
    float m_Remaining = 0; // metres to the goal, as far as it is known
    float m_Speed = 3.5f, m_TurnSpeed = 360, m_StoppingDistance = 0, m_Radius = 0.3f, m_Height = 1.8f,
          m_BaseOffset = 0;
    int m_Priority = 50;
    bool m_HasDestination = false, m_IsStopped = false, m_IsResting = false, m_CrossesLinks = true;
    bool m_IsOnLink = false, m_IsSteered = false;
    friend class Navigation;
    friend struct Crowd;
};

// On scenery it closes its own patch of the mesh. On an actor whose agent is off it is a standing body that others
// walk around.
class NavObstacle : public Component {
public:
    ~NavObstacle() override;
    Vec3 Size() const { return m_Size; }
    void SetSize(Vec3 size) { m_Size = size; }
    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Vec3 m_Centre, m_Size{1, 2, 1};
    int m_Agent = -1;               // the standing body
    std::vector<uint32_t> m_Closed; // polygons of the mesh
    friend class Navigation;
    friend struct Crowd;
};

// Joins two places of a scene: a jump, a climb, a window. Baked into the mesh.
class NavLink : public Component {
public:
    Vec3 From, To; // in the object's space
    bool IsBothWays = true;
    void Fields(Archive& a) override;
};

enum class PathKind { Complete, Partial, None };
enum class Closed { GoRound, GoThrough }; // what an obstacle closes

struct Crowd;
struct WalkMesh; // see walk.h

class Navigation {
public:
    Navigation();
    ~Navigation();

    PathKind Path(Vec3 from, Vec3 to, std::vector<Vec3>& corners, Closed closed = Closed::GoRound);
    std::optional<Vec3> Nearest(Vec3 point, float distance);

    void SetMesh(std::shared_ptr<const WalkMesh> mesh); // of the scene that is fought in; none: nobody walks
    void Step(float elapsed);                           // for the world alone: all agents move

private:
    std::unique_ptr<Crowd> m_Crowd;
    friend struct Crowd;
};

}
