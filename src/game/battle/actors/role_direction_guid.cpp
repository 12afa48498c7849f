/*
 * Turns direction events into placing, showing and hiding an arrow. A set event only stores the
 * goal and a later show event reads it, so showing without a goal hides the arrow.
 */
#include "game/battle/actors/role_direction_guid.h"

#include "game/battle/population/role_events.h"
#include "game/core/enums/battles.h"

namespace game {

void RoleDirectionGuid::OnEnable()
{
    CloseDir();
    m_Scope.On<UIRoleMoveDirArgs>([this](const UIRoleMoveDirArgs& event) {
        switch (event.eventType) {
        case BattleRoleForwardTipsEnum::SET_DIR: m_GuidePoint = event.DirObject.Get(); break;
        case BattleRoleForwardTipsEnum::SHOW_DIR: ShowDir(event.FollowObj.Get()); break;
        case BattleRoleForwardTipsEnum::CLOSE_DIR: CloseDir(); break;
        }
    });
}

void RoleDirectionGuid::ShowDir(const engine::SceneObject* followObj)
{
    if (!m_GuidePoint) return CloseDir();
    if (!m_DirObj || !followObj) return;
    const Vec3 direction = Normalize(m_GuidePoint->Position() - followObj->Position());
    m_DirObj->SetActive(true);
    // At the goal itself the direction is zero and gives no rotation, so the arrow keeps its old
    // one.
    if (direction != Vec3{}) m_DirObj->SetRotation(engine::LookRotation(direction));
    m_DirObj->SetPosition(followObj->Position() + direction * m_OffsetDis);
}

void RoleDirectionGuid::CloseDir()
{
    if (m_DirObj) m_DirObj->SetActive(false);
}

}
