#pragma once
#include "engine/world/object.h"

#include <memory>
#include <optional>
#include <vector>

struct dtCrowdAgent;
struct dtCrowdAgentParams;

namespace engine {

// Moves its object on the walkable mesh of the scene. When enabled, the agent is placed on the nearest point of the
// mesh within 2 m (4 m up or down). If there is no such point, it is off the mesh and ignores destinations until the
// game moves it.
class NavAgent : public Component {
public:
    ~NavAgent() override;

    // Also restarts the agent after Stop(). Setting the same destination again costs nothing.
    void SetDestination(Vec3 point);
    Vec3 Destination() const { return m_Destination; }
    void Stop();
    bool IsStopped() const { return m_IsStopped; }
    // True if the agent is within the stopping distance of its destination, or of the nearest point it can reach.
    bool HasArrived() const;
    bool IsOnMesh() const;
    Vec3 Velocity() const { return m_Velocity; } // real velocity in the last step, including pushes by other agents
    // Moves the agent directly by `offset`, without a destination. It slides along walls and never passes through
    // them. Returns the actual movement.
    Vec3 Move(Vec3 offset);
    bool Warp(Vec3 point); // jumps to the nearest point of the mesh within 2 m; false: no such point

    float Speed() const { return m_Speed; }
    float Radius() const { return m_Radius; }
    float Height() const { return m_Height; }
    float BaseOffset() const { return m_BaseOffset; }
    int Priority() const { return m_Priority; }
    void SetSpeed(float speed);                             // `speed`: metres per second
    void SetTurnSpeed(float speed) { m_TurnSpeed = speed; } // degrees per second; 0: does not turn
    void SetStoppingDistance(float distance) { m_StoppingDistance = distance; }
    void SetPriority(int priority); // 0–30: other agents cannot push it; higher: it makes room for others

    bool IsOnLink() const; // true: reached the start of a link and has not left its end yet
    Vec3 LinkStart() const { return m_LinkStart; }
    Vec3 LinkEnd() const { return m_LinkEnd; }
    // False: the agent waits at links until the game calls CompleteLink.
    void SetCrossesLinks(bool doesCross) { m_CrossesLinks = doesCross; }
    void CompleteLink(); // call when the agent has crossed the link: it continues at the link's end

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnReset() override;

private:
    dtCrowdAgentParams Parameters() const;
    void UpdateParameters(); // call after changing the agent's size, speed or priority
    bool IsFixed() const;    // true: other agents cannot push it
    bool PlaceOnMesh(Vec3 point);
    void LeaveCrowd();
    void MoveObject(Vec3 ground);     // moves the object to this point of the mesh
    void FollowObject();              // moves the agent to its object if the game has moved the object
    void StartPath();                 // starts to walk to the destination
    void UpdateObject(float elapsed); // updates the object after a step of the crowd
    void UpdateRemaining(dtCrowdAgent& detourAgent, Vec3 position);

    int m_Agent = -1; // index in the crowd; −1: not in the crowd
    uint32_t m_SeenVersion = 0;
    Vec3 m_LastPosition;                                // position of the object after the last MoveObject
    Vec3 m_Destination, m_Goal, m_LinkStart, m_LinkEnd; // m_Goal: point of the mesh closest to the destination
    Vec3 m_Velocity;
    float m_Remaining = 0; // metres to the goal; very large until the path is known
    float m_Speed = 3.5f, m_TurnSpeed = 360, m_StoppingDistance = 0, m_Radius = 0.3f, m_Height = 1.8f,
          m_BaseOffset = 0;
    int m_Priority = 50;
    bool m_HasDestination = false, m_IsStopped = false, m_IsResting = false, m_CrossesLinks = true;
    bool m_IsOnLink = false, m_IsSteered = false;
    friend class Navigation;
    friend struct Crowd;
};

// Blocks agents. On scenery it closes its area of the mesh. On a character with a disabled agent it is a
// standing body that others walk around.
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
    int m_Agent = -1;               // index of the agent that represents this obstacle in the crowd; −1: no agent
    std::vector<uint32_t> m_Closed; // polygons of the mesh that this obstacle closes
    friend class Navigation;
    friend struct Crowd;
};

// Connects two positions of a scene, for a jump, a climb or a window. It is part of the baked mesh.
class NavLink : public Component {
public:
    Vec3 From, To; // start and end of the link, relative to the object
    bool IsBothWays = true;
    void Fields(Archive& a) override;
};

enum class PathKind { Complete, Partial, None };
enum class ClosedAreas { GoRound, GoThrough }; // whether a path may lead through areas that obstacles have closed

struct Crowd;
struct NavMesh; // see nav_mesh.h

class Navigation {
public:
    Navigation();
    ~Navigation();

    PathKind FindPath(Vec3 from, Vec3 to, std::vector<Vec3>& corners, ClosedAreas closed = ClosedAreas::GoRound);
    // Returns the nearest point of the mesh. Empty: none within `distance` metres; the limit up and down is at
    // least 4.
    std::optional<Vec3> Nearest(Vec3 point, float distance);

    void SetMesh(std::shared_ptr<const NavMesh> mesh); // mesh of the current battle scene; null: agents do not move
    void Step(float elapsed);                          // called by World once per step; moves all agents

private:
    std::unique_ptr<Crowd> m_Crowd;
    friend struct Crowd;
};

}
