/*
 * Plays the coin show of a special reward. Show draws one living hero and stores him in the
 * chest's data; when the chest appears, it creates 66 coins in five rings and hands each the same
 * hero. From then on every coin moves by itself, first under gravity, then towards him, and hides
 * on arrival.
 */
#include "game/battle/population/battle_special_reward.h"

#include "engine/base/random.h"
#include "engine/motion/tween.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/flight.h"

namespace game {

namespace {
constexpr int Chest = 1003, Coin = 1004;
constexpr float FlyDuration = 2; // seconds from the coin's appearance until it starts to fly to its hero

struct Ring {
    int Count;
    float Radius;
};
constexpr Ring Rings[] = {{8, 2}, {10, 3}, {12, 4}, {16, 5}, {20, 6}};

engine::Quat RandomRotation(int below)
{
    return engine::AngleAxis(float(The<engine::VisualRandom>().Int(0, below)), engine::Up);
}
}

BattleSpecialRewardEntityData::BattleSpecialRewardEntityData(int typeId, RoleBase* target)
    : SceneEntityData(typeId), Target(target)
{
    AssetName = engine::Name(engine::FormatWithoutCopy("BattleReward/BattleReward_{0}", typeId));
}

// ---- The chest

void BattleSpecailRewardEntity::Show(Vec3 position)
{
    // The list is valid only until the next such call, so the hero is drawn at once. With nobody
    // alive the target is null and the coins hide at their first update.
    const auto& roles = The<BattleManager>().BattleRoleGroup().GetAllAliveRoles();
    auto data = engine::MakePooled<BattleSpecialRewardEntityData>(
        Chest, roles.empty() ? nullptr : The<engine::VisualRandom>().OneOf(roles));
    data->Position = position.Horizontal();
    data->Rotation = RandomRotation(180);
    The<engine::Entities>().Show<BattleSpecailRewardEntity>(std::move(data));
}

void BattleSpecailRewardEntity::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    for (const Ring& ring : Rings) {
        const float step = 360 / float(ring.Count);
        for (int i = 0; i < ring.Count; ++i) {
            // The half step puts each coin in the middle of its sector: a ring of 8 has steps of
            // 45 degrees, from -157.5 to 157.5.
            const auto rotation = engine::AngleAxis(step * (float(i) + 0.5f) - 180, engine::Up);
            ThrowItem(Object().Position() + Object().Rotation() * (rotation * engine::Forward) * ring.Radius);
        }
    }
}

void BattleSpecailRewardEntity::ThrowItem(Vec3 endPos) const
{
    auto& random = The<engine::VisualRandom>();
    const auto& chestData = dynamic_cast<const BattleSpecialRewardEntityData&>(GetSceneEntityData());
    auto data = engine::MakePooled<BattleSpecialRewardEntityData>(Coin, chestData.Target.Get());
    data->Position = Object().Position() + engine::Up * 2;
    data->Rotation = RandomRotation(360);
    // endPos sets direction and strength, not the landing place. With factor 1, lift 5 and a chest
    // at height 0, an endPos 4 m away gives 2 m/s sideways and 4 m/s up; the coin lands after
    // about 1.2 seconds, 2.3 m out.
    data->Throw = (endPos - data->Position) * (random.Float(1, 1.5f) / FlyDuration) + engine::Up * random.Float(4, 6);
    The<engine::Entities>().Show<BattleSpecailRewardItemEntity>(std::move(data));
}

// ---- A coin

void BattleSpecailRewardItemEntity::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Data = &dynamic_cast<BattleSpecialRewardEntityData&>(data);
    m_FlyTimer = 0;
    m_Velocity = m_Data->Throw;
}

void BattleSpecailRewardItemEntity::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    constexpr float Speed = 17, Gravity = 9.81f;
    const RoleBase* role = m_Data->Target.Get();
    if (!role) return HideSelf();
    m_FlyTimer += elapsed;
    const Vec3 position = Object().Position(), heroPosition = role->Object().Position();
    if (m_FlyTimer <= FlyDuration) { // the thrown coin falls to the ground; after FlyDuration it flies to the hero
        // A landed coin lies still while its timer runs on. The clamp to 0 below makes this test
        // hold at the next update.
        if (position.Y <= 0) return;
        m_Velocity.Y -= Gravity * elapsed;
        const Vec3 next = position + m_Velocity * elapsed;
        return Object().SetPosition({next.X, std::max(next.Y, 0.f), next.Z});
    }
    if (FlyTo(Object(), heroPosition, Speed * elapsed, 1)) return HideSelf();
    ShrinkNearHero(Object(), heroPosition, elapsed);
}

}
