/*
 * Runs the fight against a bride who is protected by her mirrors. The bride counts the mirrors,
 * and while the count is above zero SetMainRender keeps her in ghost form. A mirror renews a buff
 * on her, sends ghosts at intervals and lowers the count through UpdateMirrorCount when its life
 * ends; at zero she gets her normal state back. A ghost picks its own hero, flies after him and
 * deals the attack value that the bride had when it was sent. A mirror whose creator is no bride
 * gives no buff and sends no ghosts.
 */
#include "game/battle/enemies/boss_bride.h"

#include "engine/base/random.h"
#include "engine/draw/renderer.h"
#include "engine/motion/tween.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/fade_outs.h"
#include "game/battle/hud_events.h"
#include "game/battle/queries.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"

namespace game {

constexpr int MirrorBuff = 11401; // buff that the bride has while a mirror exists
constexpr GameEffectId MirrorBreaksEffect = 200124;
constexpr GameEffectId GhostLeavesEffect = 200126;
constexpr GameEffectId LeavesMirrorEffect = 200127;
constexpr GameEffectId GhostEffect = 200128;
constexpr GameEffectId MirrorHoldsBrideEffect = 200129;
constexpr GameEffectId MirrorRisesEffect = 200130;
constexpr GameSoundId MirrorRisesSound = 50306;
constexpr GameSoundId LeavesMirrorSound = 50307;
constexpr GameSoundId MirrorBreaksSound = 50308;

using engine::SceneObject;

void Boss_Bride::OnInit()
{
    BossEnemy::OnInit();
    downDis = 5;
    downTime = 1;
    // Includes inactive renderers, so that parts hidden at this moment take the ghost colour too.
    m_Renderers = Object().FindAllInChildren<engine::SkinnedRenderer>(engine::Inactive::Include);
}

void Boss_Bride::OnShow(engine::EntityData& data)
{
    BossEnemy::OnShow(data);
    MirrorCount = 0;
    SetFightState(FightStateEnum::SELECTED_AND_HURT);
    if (GetEnemyData().IsRebirth) Say("text_Tips_10002");
}

void Boss_Bride::ShowRenderer(bool isActive)
{
    BossEnemy::ShowRenderer(isActive);
    if (auto* trail = Object().FindInChildren<EffectMotionGhost>(engine::Inactive::Include))
        trail->SetEnabled(isActive);
    if (isActive) SetMainRender(true);
}

void Boss_Bride::SetMainRender(bool isMain)
{
    // A mirror outweighs the request: with MirrorCount 1, even SetMainRender(true) gives the ghost
    // form. ShowRenderer can therefore pass true without looking at the count.
    isMain &= MirrorCount < 1;
    SetFightState(isMain ? FightStateEnum::SELECTED_AND_HURT : FightStateEnum::NO_SELECTED_AND_NO_HURT);
    ShowHeadBar(isMain);
    EndFlash(); // else the hit flash would overwrite the ghost's colour
    for (auto* renderer : m_Renderers)
        renderer->Override("_ShineCol", isMain ? engine::Color{1, 1, 1, 0} : engine::Color{0.55f, 0.85f, 1, 0.75f});
}

// Adding a mirror changes just the count; the ghost form needs a separate SetMainRender(false).
// With two mirrors, the first loss leaves 1 and returns early, the second reaches 0 and restores
// the bride.
void Boss_Bride::UpdateMirrorCount(bool isAdd)
{
    MirrorCount += isAdd ? 1 : -1;
    if (MirrorCount > 0) return;
    SetMainRender(true);
    RemoveBuff(MirrorBuff);
}

// ---- Mirrors

void Mirror::OnShow(engine::EntityData& data)
{
    SkillEnemy::OnShow(data);
    m_Creator = dynamic_cast<Boss_Bride*>(GetEnemyData().Creator.Get());
    UntilDeath().AtEnd([this] {
        if (m_Creator) m_Creator->UpdateMirrorCount(false);
    });
    AddBuffIntervalCount = AddGhostIntervalCount = 0;
    // The first ghost waits for the plain attack interval; AddGhost draws a random one for those
    // after it.
    m_IntervalTime = GetEnemyData().AttackSpeed();
    PlaySound(MirrorRisesSound);
    ShowEffect(MirrorRisesEffect, 4);
    if (m_Creator) {
        const engine::Vec3 away = (Object().Position() - m_Creator->Object().Position()).Horizontal();
        if (away != engine::Vec3{}) Object().SetForward(away);
    }
    // Must be read before the height is flattened, or the mirror would stay 0.05 high.
    const engine::Vec3 size = Object().LocalScale(); // the mirror grows out of the floor up to this size
    Object().SetLocalScale({size.X, 0.05f, size.Z});
    engine::LocalScaleTo(m_Scope, Object(), size, 0.8f).Ease(engine::Ease::OutBack);
    Body().Play("Boss_41030_Specular_Idle");
    m_Scope.After(0.5f, [this] { The<EffectManager>().AddGameEffect(MirrorHoldsBrideEffect, 999, *this); });
    // The growth takes 0.8 s, so it is over when the HP bar is requested.
    m_Scope.After(1, [this] {
        ShowRenderer(true);
        Fire(HeadBarRequestEventArgs{this, 3.6f});
    });
}

void Mirror::OnUpdate(float elapsed, float realElapsed)
{
    SkillEnemy::OnUpdate(elapsed, realElapsed);
    // Returning here also halts both timers, so a stopped mirror does not save up ghosts. AddGhost
    // uses m_Creator without a check of its own and relies on this one.
    if (IsBattleFinish() || !m_Creator || IsDead() || IsBeStopTime()) return;
    if (m_Creator->IsDead()) return Kill(nullptr); // mirrors are destroyed when their boss dies
    AddBuffIntervalCount += elapsed;
    if (AddBuffIntervalCount >= 0.4f) {
        AddBuffIntervalCount = 0;
        m_Creator->AddBuff(this, MirrorBuff);
    }
    AddGhostIntervalCount += elapsed;
    // WaitTime is the lower limit: with WaitTime 3 and an interval of 2.2, the next ghost leaves
    // after 3 s.
    if (AddGhostIntervalCount >= std::max(GetEnemyData().WaitTime, m_IntervalTime)) AddGhost();
}

void Mirror::ApplyDamage(const Hit& hit)
{
    if (!CanBeHit()) return;
    // The damage is reduced in a copy, because the caller may give the same hit to further
    // targets.
    const Hit hitCopy = hit->CopySelf();
    if (hitCopy->Damage > 0) {
        ReduceDamage(*hitCopy);
        ConsumeHP(hitCopy->Damage);
        engine::Shake(m_Scope, Object(), 0.06f, 0.15f);
        if (hitCopy->DamageType == DamageType::FLOATING) PlayHitEffect(*hitCopy);
    }
    // A deadly hit ends here, so its buffs are not added. A hit without damage skips the block
    // above but still delivers its buffs.
    if (IsDead()) return Kill(hitCopy);
    AddBuffList(hitCopy->BuffList);
}

void Mirror::OnDead()
{
    SkillEnemy::OnDead();
    PlaySound(MirrorBreaksSound);
    ShowEffect(MirrorBreaksEffect, 5);
    HideSelf();
}

// ---- Ghosts of a mirror

namespace {

struct SkillGhostData : SceneEntityData {
    SkillGhostData()
    {
        Name = "Ghost";
        AssetName = "Skill/Ghost";
    }
    int DamageValue = 0;
};

// Returns null if no hero is alive. The index relies on Int leaving out its upper bound: with 3
// heroes it is 0, 1 or 2.
TargetableObject* RandomHero()
{
    const auto heroes = AllAliveRoles();
    return heroes.empty() ? nullptr : heroes[size_t(The<engine::Random>().Int(0, int(heroes.size())))];
}

// Follows a random hero. Disappears when it hits heroes or after LifeTime.
class SkillGhost : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::SkillObject;

protected:
    void OnShow(engine::EntityData& data) override
    {
        SceneEntity::OnShow(data);
        m_Data = &dynamic_cast<SkillGhostData&>(data);
        // An object without its own GhostData gets one with the default settings.
        m_BaseData = &Object().GetOrAdd<GhostData>();
        m_LifeTimeCount = m_WaitTimeCount = 0;
        m_DamageIntervalCount = 0;
        Target = nullptr;
        m_Scope.After(AppearDelay, [this] { The<EffectManager>().AddGameEffect(GhostEffect, 99, *this); });
    }
    void OnUpdate(float elapsed, float realElapsed) override
    {
        SceneEntity::OnUpdate(elapsed, realElapsed);
        m_WaitTimeCount += elapsed;
        // Until it appears, the ghost neither moves nor ages nor hits. With the default LifeTime
        // of 8 it is therefore gone after about 8.5 s.
        if (m_WaitTimeCount < AppearDelay) return;
        if (!Target || Target->IsDead()) Target = RandomHero();
        if (!Target) return Vanish();
        SceneObject& object = Object();
        const engine::Vec3 offset = (Target->Object().Position() - object.Position()).Horizontal();
        // A zero offset has no direction to turn to. The turn is limited per update, not per
        // second: at RotaSpeed 4, a half turn takes 45 updates.
        if (offset != engine::Vec3{})
            object.SetRotation(RotateTowards(object.Rotation(), engine::LookRotation(offset), m_BaseData->RotaSpeed));
        // Flies along its own front instead of straight at the hero, so it makes a curve while it
        // is still turning.
        object.SetPosition(object.Position() + object.Forward() * (m_BaseData->MoveSpeed * elapsed));
        m_LifeTimeCount += elapsed;
        if (m_LifeTimeCount >= m_BaseData->LifeTime) return Vanish();
        // Looks for heroes on every third update: 3, 6, 9 and so on.
        if (++m_DamageIntervalCount % 3 != 0) return;
        bool isHit = false;
        for (TargetableObject* hero :
             FindTargets(Sphere{object.Position(), 1.5f}, Constant::Layer::PlayerLayerMask)) {
            const Hit hit = MakeHit(nullptr);
            hit->Damage = m_Data->DamageValue;
            hero->ApplyDamage(hit);
            isHit = true;
        }
        // Comes after the loop, so that all heroes within reach are hit and not just the first.
        if (isHit) Vanish();
    }

private:
    static constexpr float AppearDelay = 0.5f; // seconds until the ghost is visible
    void Vanish()
    {
        The<EffectManager>().AddGameEffect(GhostLeavesEffect, 3, Object().Position() + engine::Up * 1.2f);
        HideSelf();
    }
    SkillGhostData* m_Data = nullptr;
    GhostData* m_BaseData = nullptr;
    float m_LifeTimeCount = 0, m_WaitTimeCount = 0;
    int m_DamageIntervalCount = 0;
    engine::Ref<TargetableObject> Target;
};

}

void Mirror::AddGhost()
{
    auto& random = The<engine::Random>();
    // Reset before the search for a hero; without one, the next attempt waits for a full interval
    // instead of coming on the next update.
    AddGhostIntervalCount = 0;
    // With an AttackSpeed of 4, the upper limit lies between 4 and 5 s and the interval between 1
    // s and that limit.
    m_IntervalTime = random.Float(1, GetEnemyData().AttackSpeed() + random.Float(0, 1));
    // This hero only sets the direction in which the ghost starts. SkillGhost draws its target
    // anew, which may be another hero.
    const TargetableObject* hero = RandomHero();
    if (!hero) return;
    PlaySound(LeavesMirrorSound);
    ShowEffect(LeavesMirrorEffect, 3);
    ShowEffect(GhostEffect, 4); // shows a ghost inside the mirror
    Body().Play("Boss_41030_Specular_Atk", 0.2f);
    PausableScope().After(Body().ClipSeconds("Boss_41030_Specular_Atk"),
                          [this] { Body().Play("Boss_41030_Specular_Idle", 0.2f); });
    auto ghost = engine::MakePooled<SkillGhostData>();
    const engine::Vec3 offset = (hero->Object().Position() - Object().Position()).Horizontal();
    // Starts one unit in front of the mirror. OnShow turned that side away from the bride.
    ghost->Position = Object().Position() + Normalize(Object().Forward());
    if (offset != engine::Vec3{}) ghost->Rotation = engine::LookRotation(offset);
    ghost->AttackObject = this;
    ghost->TargetLayer = Constant::Layer::PlayerLayerMask;
    ghost->DamageValue = m_Creator->GetEnemyData().Attack();
    The<engine::Entities>().Show<SkillGhost>(std::move(ghost));
}

}
