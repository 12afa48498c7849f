#pragma once
#include "engine/base/routine.h"
#include "engine/world/object.h"
#include "game/core/enums/fighting.h"

namespace engine {
class NavAgent;
}

namespace game {

enum class OffMeshLinkMoveMethod { Teleport, NormalSpeed, Parabola, Curve };
constexpr auto EnumNames(OffMeshLinkMoveMethod) { return engine::NamesUpTo<OffMeshLinkMoveMethod::Curve>(); }

class Enemy;

// Moves an enemy over an off-mesh link (a connection between two separate parts of the navigation mesh). The enemy
// turns towards the link's end, then jumps, climbs or drops. Pauses while time is stopped for the enemy.
class AgentLinkMover : public engine::Component {
public:
    float CurveTime = 0.5f, FaceTime = 0.1f; // seconds: to move along a curve, to turn towards the link
    std::vector<float> curve;                // heights of the curve: metres above the straight line, evenly spaced

    void LinkMove(Enemy& enemy, OffMeshLinkMoveMethod method); // ignored while the enemy is already crossing a link
    void Reset(); // call when the enemy is shown: lets its agent cross links by itself again

    void Fields(engine::Archive& a) override;

private:
    engine::Routine Cross(Enemy& enemy, OffMeshLinkMoveMethod method);
    float CurveHeight(float share) const;
    engine::Ref<engine::RoutineRun> m_Crossing;
};

namespace AIUtility {
// True if an enemy of this type may search for a path in frame `frameCount`. Spreads the searches of many enemies
// over several frames.
bool IsEnemyCanSeek(int frameCount, EnemyType enemyType);
}

}
