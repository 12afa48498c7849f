/*
 * Runs two battle items as scene entities that start working as soon as they are shown. The first
 * drops waves of bombs, choosing a fresh point for each bomb and letting the blast follow its
 * effect after a delay. The second gathers the ordinary enemies around the team once and spreads
 * one shared deadly hit over several steps. Both take the main hero in OnShow as the source of
 * their hits and run their timers in m_Scope.
 */
#include "game/battle/combat/battle_items.h"

#include "engine/base/random.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/blast.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/searches.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/asset_ids.h"

namespace game {

constexpr GameEffectId FreezeAllEffect = 10202;
constexpr GameEffectId LargeBombEffect = 10203;

namespace {
constexpr int FROZEN_BUFFID = 10207, FROZEN_SLOWDOWNSPEED_BUFFID = 10107, DeadlyDamage = 99999;
}

namespace UseItem {

SupperBoomData::SupperBoomData() { AssetName = engine::Name("BattleItem/BattleItemSupperBoomEffect"); }

void SupperBoomEntity::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Role = The<BattleManager>().GetMainRole();
    m_HitEnemies.clear();
    m_Scope.Run([this, &boomData = dynamic_cast<SupperBoomData&>(data)]() -> Routine {
        // With the default data, waves fall at 0, 1 and 2 s. The loop ends at 3 s, and the
        // remaining 25 - 3 = 22 s pass before the entity hides itself.
        for (int wave = 0; wave < boomData.WaveCount; ++wave) {
            for (int i = 0; i < boomData.Count; ++i) Drop(FindPoint());
            co_await Seconds(boomData.Interval);
        }
        co_await Seconds(boomData.LifeTime - boomData.Interval * float(boomData.WaveCount));
        HideSelf();
    });
}

// Takes the first enemy within 9 m that has not been bombed yet and remembers its id. If all found
// enemies have been bombed, the first of them is taken again; if none is found, a random point
// near the team is used.
Vec3 SupperBoomEntity::FindPoint()
{
    const Vec3 position = The<BattleManager>().TeamPosition();
    const Enemy* alreadyHit = nullptr;
    for (const Enemy* enemy : SkillUtility::FindEnemiesInSector({position, engine::Forward, 9, 360})) {
        if (!Contains(m_HitEnemies, enemy->Id())) {
            m_HitEnemies.push_back(enemy->Id());
            return enemy->Object().Position();
        }
        if (!alreadyHit) alreadyHit = enemy;
    }
    auto& random = The<engine::Random>();
    return alreadyHit ? alreadyHit->Object().Position()
                      : position + Vec3{float(random.Int(-5, 5)), 0, float(random.Int(-7, 7))};
}

void SupperBoomEntity::Drop(Vec3 position)
{
    The<EffectManager>().AddGameEffect(LargeBombEffect, 5, position);
    // The position is captured by value, so the blast strikes the chosen point even if the enemy
    // has walked on.
    m_Scope.After(0.85f, [this, position] {
        const Hit hit = MakeHit(m_Role.Get());
        hit->Damage = DeadlyDamage;
        hit->DamageType = DamageType::BOOM;
        hit->ObsDamageValue = 100;
        Blast blast;
        blast.Centre = position;
        blast.Range = 6;
        blast.Hit = hit;
        blast.IsHeavy = true;
        blast.Sound = GameSounds::Explosion;
        blast.SoundCount = 3;
        TriggerBlast(blast);
    });
}

}

SupperFrozenData::SupperFrozenData() { AssetName = engine::Name("BattleItem/BattleItemSupperFrozenEffect"); }

void SupperFrozenEntity::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Role = The<BattleManager>().GetMainRole();
    m_Scope.Run([this] { return Freeze(); });
    m_Scope.After(dynamic_cast<SupperFrozenData&>(data).LifeTime, [this] { HideSelf(); });
}

Routine SupperFrozenEntity::Freeze()
{
    const Vec3 position = The<BattleManager>().TeamPosition();
    // The victims are held by Ref because the hits are spread over several steps, in which an
    // enemy may disappear; each Ref is therefore tested again before its hit.
    engine::PooledVector<Ref<Enemy>> victims;
    for (Enemy* enemy : The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(position, 30)) {
        if (!enemy->IsInvincible() && !IsEliteOrBoss(enemy->GetEnemyData().EnemyType)) victims.push_back(enemy);
    }
    if (victims.empty()) co_return;
    const Hit hit = MakeHit(m_Role.Get());
    hit->Damage = DeadlyDamage;
    hit->BuffList = {{FROZEN_BUFFID, m_Role.Get()}, {FROZEN_SLOWDOWNSPEED_BUFFID, m_Role.Get()}};
    The<EffectManager>().AddGameEffect(FreezeAllEffect, 3, position);
    for (size_t i = 0; i < victims.size(); ++i) {
        if (victims[i]) victims[i]->ApplyDamage(hit);
        if (i % 7 == 6) co_await NextStep{}; // hits 7 enemies per step: hundreds at once would delay the frame
    }
}

}
