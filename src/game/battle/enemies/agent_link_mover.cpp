/*
 * Carries an enemy over a link in the navigation mesh, spread over many steps, and limits how
 * often enemies may search for a path. LinkMove starts Cross in the enemy's pausable scope. Cross
 * takes the crossing of links away from the agent, turns and moves the object itself, and gives
 * control back at the end. Reset gives it back too, for a crossing that never got that far.
 */
#include "game/battle/enemies/agent_link_mover.h"

#include "engine/base/clock.h"
#include "engine/world/navigation.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/engine_names.h"
#include "game/data/config/game_config.h"

#include <cmath>

namespace game {

void AgentLinkMover::Fields(engine::Archive& a) { a("CurveTime", CurveTime)("FaceTime", FaceTime)("curve", curve); }

void AgentLinkMover::Reset()
{
    if (auto* agent = Object().Get<engine::NavAgent>()) agent->SetCrossesLinks(true);
}

void AgentLinkMover::LinkMove(Enemy& enemy, OffMeshLinkMoveMethod method)
{
    if (!enemy.IsOffLink() || m_Crossing) return;
    m_Crossing = enemy.PausableScope().Run([this, &enemy, method] { return Cross(enemy, method); });
}

float AgentLinkMover::CurveHeight(float share) const
{
    if (curve.empty()) return 0;
    // With 5 heights, a share of 0.3 gives 1.2: a fifth of the way from curve[1] to curve[2]. At a
    // share of 1, the limit on the second index keeps it inside the list.
    const float at = share * float(curve.size() - 1);
    const auto before = size_t(at), after = std::min(before + 1, curve.size() - 1);
    return std::lerp(curve[before], curve[after], at - float(before));
}

Routine AgentLinkMover::Cross(Enemy& enemy, OffMeshLinkMoveMethod method)
{
    enemy.Agent().SetCrossesLinks(false);
    engine::SceneObject& object = Object();
    const float step = engine::Clock::StepSeconds;
    const Vec3 end = enemy.Agent().LinkEnd() + engine::Up * enemy.Agent().BaseOffset();
    const Quat before = object.Rotation(), after = engine::LookRotation((end - object.Position()).Horizontal());
    for (float t = 0; t < 1; t += step / FaceTime) {
        object.SetRotation(Slerp(before, after, t));
        co_await NextStep{};
    }

    const Vec3 start = object.Position();
    const float speed = enemy.GetEnemyData().RunSpeed();
    if (method == OffMeshLinkMoveMethod::NormalSpeed) {
        // Ends only when the position equals the end exactly, so it relies on MoveTowards landing
        // on its target.
        while (object.Position() != end) {
            object.SetPosition(MoveTowards(object.Position(), end, speed * step));
            co_await NextStep{};
        }
    } else if (method != OffMeshLinkMoveMethod::Teleport) {
        const bool isCurve = method == OffMeshLinkMoveMethod::Curve;
        const float seconds = isCurve ? CurveTime : 0.5f;
        for (float t = 0; t < 1; t += step / seconds) {
            // t − t² is 0 at both ends and 0.25 in the middle, so a drop of 4 m rises 1 m above
            // the straight line halfway. A climb makes the height negative, and a level link stays
            // straight.
            const float height = isCurve ? CurveHeight(t) : (start.Y - end.Y) * (t - t * t);
            object.SetPosition(Lerp(start, end, t) + engine::Up * height);
            co_await NextStep{};
        }
    }
    // Teleport skips both kinds of movement above and goes straight from the turn to this call.
    enemy.Agent().CompleteLink();
    enemy.Agent().SetCrossesLinks(true);
}

bool AIUtility::IsEnemyCanSeek(int frameCount, EnemyType enemyType)
{
    const GameConfigInfo& config = GameConfig();
    const int interval =
        IsEliteOrBoss(enemyType) ? config.ELITE_BOSS_SEEk_INTERVAL_FRAME : config.ENEMY_SPECIAL_SEEK_INTERVAL_FRAME;
    // An interval of 5 allows frames 0, 5, 10 and so on. Testing for 0 first also avoids a
    // division by zero.
    return interval <= 0 || frameCount % interval == 0;
}

}
