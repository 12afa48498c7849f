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

// Carries an enemy over a link of the walkable mesh: it turns to the link's end, then jumps, climbs or drops there.
// Stopped time holds it where it is.
class AgentLinkMover : public engine::Component {
public:
    float CurveTime = 0.5f, FaceTime = 0.1f; // seconds
    std::vector<float> curve;                // heights above the straight way, evenly spaced; for Curve

    void LinkMove(Enemy& enemy, OffMeshLinkMoveMethod method); // on its way already: nothing
    void Reset();                                              // a new life walks and turns by itself

    void Fields(engine::Archive& a) override;

private:
    engine::Routine Cross(Enemy& enemy, OffMeshLinkMoveMethod method);
    float CurveHeight(float share) const;
    engine::Ref<engine::RoutineRun> m_Crossing;
};

namespace AIUtility {
// Spreads the search for paths: whether an enemy that counted so many ticks may ask for one now.
bool IsEnemyCanSeek(int frameCount, EnemyType enemyType);
}

}
