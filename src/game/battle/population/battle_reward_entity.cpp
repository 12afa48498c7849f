/*
 * Shows rewards as objects that drop, wait and fly to a hero. CreateRewardEntity picks one living
 * hero for the whole batch and scatters the items. OnShow starts the drop and a timer, and
 * OnUpdate moves the item towards the hero once the timer has set m_IsTweenComplete.
 */
#include "game/battle/population/battle_reward_entity.h"

#include "engine/base/assets.h"
#include "engine/base/random.h"
#include "engine/motion/tween.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/flight.h"
#include "game/core/asset_ids.h"
#include "game/core/asset_names.h"

namespace game {

constexpr GameEffectId FoundItemEffect = 10019;

BattleRewardEntityData::BattleRewardEntityData(int itemId, RoleBase* targetRole)
    : SceneEntityData(itemId), TargetRole(targetRole)
{
    AssetName = engine::Name(engine::FormatWithoutCopy("BattleReward/BattleReward_{0}", itemId));
}

void BattleRewardEntity::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Data = &dynamic_cast<BattleRewardEntityData&>(data);
    m_IsTweenComplete = false;
    Object().SetName(engine::FormatWithoutCopy("BattleReward_{0}", m_Data->TypeId));
    Object().SetLocalScale({});
    MoveYTo(m_Scope, Object(), 0, 0.5f).Ease(engine::Ease::InQuad);
    LocalScaleTo(m_Scope, Object(), 1, 0.5f);
    // The drop takes half a second, so the reward stays on the ground for about a second and a
    // half before it flies.
    m_Scope.After(2, [this] { m_IsTweenComplete = true; });
}

void BattleRewardEntity::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    RoleBase* role = m_Data->TargetRole.Get();
    if (!role) return HideSelf();
    Object().SetRotation(engine::AngleAxis(240 * elapsed, engine::Up) * Object().Rotation());
    const Vec3 heroPosition = role->Object().Position();
    const bool isThere = Distance(Object().Position(), heroPosition) < 2;
    // A hero closer than 2 metres collects the reward even before the timer ends. Otherwise FlyTo
    // is called only after the timer, and its result decides whether the reward has arrived.
    if (isThere || (m_IsTweenComplete && FlyTo(Object(), heroPosition, FLY_SPEED * elapsed, 2))) {
        role->AddGameEffect(FoundItemEffect, 2);
        return HideSelf();
    }
    if (m_IsTweenComplete) ShrinkNearHero(Object(), heroPosition, elapsed);
}

void CreateRewardEntity(std::span<const Reward> items, Vec3 position)
{
    auto& random = The<engine::VisualRandom>(); // does not change the fight's random numbers
    const Roles& roles = The<BattleManager>().BattleRoleGroup().GetAllAliveRoles();
    // With a null target the rewards are still created, but each hides itself at its first
    // OnUpdate.
    RoleBase* target = roles.empty() ? nullptr : random.OneOf(roles);
    for (const Reward& item : items) {
        auto data = engine::MakePooled<BattleRewardEntityData>(item.Id, target);
        if (!The<engine::Assets>().Has(AssetUtility::GetEntityAsset(data->AssetName.Text()))) continue;
        // Rewards start 2 metres above the given position; OnShow then moves them down to height
        // 0.
        data->Position = position + Vec3{float(random.Int(0, 3)), 2, float(random.Int(0, 3))};
        data->Rotation = engine::AngleAxis(float(random.Int(0, 180)), engine::Up);
        The<engine::Entities>().Show<BattleRewardEntity>(std::move(data));
    }
}

}
