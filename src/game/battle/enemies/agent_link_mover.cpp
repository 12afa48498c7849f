#include "game/battle/enemies/agent_link_mover.h"

#include "engine/base/clock.h"
#include "engine/world/navigation.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/names.h"
#include "game/data/config/game_config.h"

namespace game {

void AgentLinkMover::Fields(engine::Archive& a) { a("CurveTime", CurveTime)("FaceTime", FaceTime); }

void AgentLinkMover::Reset()
{
    if (auto* agent = Object().Get<engine::NavAgent>()) agent->SetCrossesLinks(true);
}

void AgentLinkMover::LinkMove(Enemy& enemy, OffMeshLinkMoveMethod method)
{
    if (!enemy.IsOffLink()) return;
    m_Scope.Run([this, &enemy, method] { return Cross(enemy, method); });
}

Routine AgentLinkMover::Cross(Enemy& enemy, OffMeshLinkMoveMethod method)
{
    enemy.Agent().SetCrossesLinks(false);
    engine::SceneObject& object = Object();
    const float step = engine::Clock::Step;
    const Vec3 end = enemy.Agent().LinkEnd() + engine::Up * enemy.Agent().BaseOffset();
    const Quat before = object.Rotation(), after = engine::LookRotation((end - object.Position()).Level());
    for (float t = 0; t < 1; t += enemy.IsBeStopTime() ? 0 : step / FaceTime) {
        object.SetRotation(Slerp(before, after, t));
        co_await NextStep{};
    }

    const Vec3 start = object.Position();
    const float speed = enemy.GetEnemyData().RunSpeed();
    if (method == OffMeshLinkMoveMethod::NormalSpeed) {
        while (object.Position() != end) {
            if (!enemy.IsBeStopTime()) object.SetPosition(MoveTowards(object.Position(), end, speed * step));
            co_await NextStep{};
        }
    } else if (method != OffMeshLinkMoveMethod::Teleport) {
        const float seconds = method == OffMeshLinkMoveMethod::Curve ? CurveTime : 0.5f;
        const float arc = method == OffMeshLinkMoveMethod::Curve ? 0 : start.Y - end.Y;
        for (float t = 0; t < 1; t += enemy.IsBeStopTime() ? 0 : step / seconds) {
            object.SetPosition(Lerp(start, end, t) + engine::Up * (arc * (t - t * t)));
            co_await NextStep{};
        }
    }
    enemy.Agent().CompleteLink();
    enemy.Agent().SetCrossesLinks(true);
}

bool AIUtility::IsEnemyCanSeek(int frameCount, EnemyType enemyType)
{
    const GameConfigInfo& config = GameConfig();
    const int interval =
        IsEliteOrBoss(enemyType) ? config.ELITE_BOSS_SEEk_INTERVAL_FRAME : config.ENEMY_SPECIAL_SEEK_INTERVAL_FRAME;
    return interval <= 0 || frameCount % interval == 0;
}

}
