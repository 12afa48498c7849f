/*
 * Runs the player's gun from its setup out of a config row to its destruction. Stick events only
 * change flags such as IsTouchDown; the phases of the state machine read these flags and call back
 * into ShowBullet and RotateMuzzlePart. OnUpdate turns the gun and the gunner and times the start
 * sound. OnShow must reset whatever an earlier use or OnDead left behind, and it leaves input off
 * until EnableInput is called. Hits pass from ApplyDamage to DoHit, and OnDead shuts down input,
 * collider, skills and buffs.
 */
#include "game/battle/control/mini_gun.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/draw/renderer.h"
#include "engine/world/physics.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/bullet.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/control/mini_gun_phases.h"
#include "game/battle/hud_events.h"
#include "game/battle/population/battle_role_compose_entity.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/input_manager.h"
#include "game/core/sounds.h"
#include "game/core/test_component.h"
#include "game/data/config/game_config.h"
#include "game/data/rows/fighters.h"
#include "game/save/views/attribute_view.h"

#include <algorithm>

namespace game {

constexpr GameEffectId MiniGunFlashEffect = 10020;
constexpr GameEffectId MiniGunCartridgesEffect = 10021;
constexpr GameEffectId MiniGunShotEffect = 10023;
constexpr GameSoundId MiniGunStartsSound = 60001;
constexpr GameSoundId MiniGunShotSound = 60002;
constexpr GameSoundId MiniGunStopsSound = 60003;

using engine::SceneObject;

namespace {
// HP and MAX_HP come from the same column, so the gun starts with full health. It has no movement,
// shield or resistance to critical hits.
VOAttributeInfo AttributesOf(const DRMiniGun& row)
{
    using enum AttributeTypeEnum;
    return {{ATTACK, float(row.Attack)},
            {ATTACK_SPEED, row.AttackSpeed},
            {MOVE_SPEED, 0},
            {DEFENSE, float(row.Defense)},
            {SHIELD, 0},
            {CRIT_RATE, row.CritRate},
            {CRIT_BOOST, float(row.CritBoost)},
            {CRIT_RESIST, 0},
            {MAX_HP, float(row.Hp)},
            {HP, float(row.Hp)}};
}
}

// AttackSpeed is used as the time between bursts, so a larger value means slower fire: 0.2 gives
// five bursts a second.
MiniGunData::MiniGunData(const DRMiniGun& row)
    : TargetableObjectData(AttributesOf(row), row.Id), FireInterval(row.AttackSpeed)
{
    Name = "MiniGun";
    AssetName = engine::Name("MiniGunMode/MiniGun");
}

void MiniGunBodyCtrl::Fields(engine::Archive& a)
{
    a("allMeshParts", allMeshParts)("baseParts", baseParts);
    a("damagedParts", damagedParts)("destroyParts", destroyParts);
}

void MiniGunBodyCtrl::ChangeStage(const std::vector<std::string>& parts)
{
    // Goes through all parts, not just the wanted ones, so a stage can follow any other without
    // knowing which was shown. A name that is missing from allMeshParts is never switched, even if
    // a stage lists it.
    for (const std::string& name : allMeshParts) {
        if (SceneObject* part = Object().Find(name)) part->SetActive(Contains(parts, name));
    }
}

// ---- From OnShow to OnHide

void MiniGun::OnInit()
{
    TargetableObject::OnInit();
    m_Collider = Object().Get<engine::Collider>();
    // Inactive children count too, because parts of other stages can be hidden at this moment.
    m_MiniGunBodyCtrl = Object().FindInChildren<MiniGunBodyCtrl>(engine::Inactive::Include);
    m_MeshRenderers = Object().FindAllInChildren<engine::Renderer>(engine::Inactive::Include);
    FirePointTrans = Object().Find("FirePointTrans");
}

void MiniGun::OnShow(engine::EntityData& data)
{
    TargetableObject::OnShow(data);
    m_Data = &dynamic_cast<MiniGunData&>(data);
    // These two paths come from the data and can differ with each show, while the fire point has a
    // fixed name and is found once in OnInit. A missing child fails here, since later code uses
    // the pointers without a test.
    turnPart = Object().Find(m_Data->GunTurnBodyPartPath);
    muzzlePart = Object().Find(m_Data->GunFirePartPath);
    if (!turnPart || !muzzlePart || !FirePointTrans)
        engine::Fail("{0}: child for turning, barrels or shots not found", Object().Name());
    IsCanInput = IsTouchDown = m_IsPlayingGunStartSound = false;
    m_TouchDownTimer = CurRotateMuzzlePartSpeed = 0;
    // OnDead turns the collider off and shows the destroyed parts; both are undone here for the
    // next use.
    m_Collider->SetEnabled(true);
    m_MiniGunBodyCtrl->Init();
    engine::Joystick& stick = The<InputManager>().Stick();
    stick.OnTouchStart(m_Scope, [this] { OnInputTouchStart(); });
    stick.OnTouchUp(m_Scope, [this] { OnInputTouchEnd(); });
    // Replaces the state machine of an earlier show, so no phase keeps its old timers.
    m_Fsm.emplace(*this, m_Scope);
    m_Fsm->Start<MiniGunPhaseIdle, MiniGunPhasePreFire, MiniGunPhaseFire, MiniGunPhaseStopFire>();
}

void MiniGun::OnUpdate(float elapsed, float realElapsed)
{
    TargetableObject::OnUpdate(elapsed, realElapsed);
    // OnDead clears IsActive, which freezes the gun and keeps it from turning after its
    // destruction.
    if (!m_Data->IsActive) return;
    // Runs again in each update below the limit, which is harmless because ChangeStage only sets
    // the same parts again.
    if (!IsDead() && HpRatio() < GameConfig().BATTLE_MINIGUN_DAMAGED_STAGE_HP_PERCENT)
        m_MiniGunBodyCtrl->DamagedStage();
    UpdateRotateGun(elapsed);
    UpdateTouchDown(elapsed);
}

void MiniGun::ShowGunner(int roleId)
{
    // The model arrives through a callback, so m_Gunner can still be null when other methods run;
    // they test it for that reason.
    LoadModelCopy(m_Scope, BattleRoleComposeEntityData::AssetOf(roleId), Object(), [this](SceneObject& gunner) {
        m_Gunner = &gunner;
        // Ties the model to the scope of this show. The Ref is tested because the model may
        // already be gone by then.
        m_Scope.AtEnd([gunner = m_Gunner] {
            if (gunner) gunner->Destroy();
        });
        PlaceGunner();
    });
}

Vec3 MiniGun::HideGunner()
{
    // Without a model the gun's own position is the best answer for the caller.
    if (!m_Gunner) return Object().Position();
    m_Gunner->SetActive(false);
    return m_Gunner->Position();
}

void MiniGun::PlaceGunner()
{
    constexpr float GunnerDistance = 1.05f; // metres from the gun to the hero behind it
    if (!m_Gunner) return;
    // Only the yaw is used, so the gunner stays upright however the fire point is tilted. With yaw
    // 0 and the gun at the origin, the gunner stands at Z = -1.05 and faces forward.
    const engine::Quat direction = engine::AngleAxis(engine::Yaw(FirePointTrans->Forward()), engine::Up);
    m_Gunner->SetRotation(direction);
    m_Gunner->SetPosition(Object().Position().Horizontal() - direction * engine::Forward * GunnerDistance);
}

// ---- Input

void MiniGun::EnableInput()
{
    const engine::Joystick& stick = The<InputManager>().Stick();
    // Must come before the call below, which does nothing while input is off. That call stands in
    // for a touch start that happened earlier and was ignored.
    IsCanInput = true;
    if (stick.IsHeld() || stick.Axis() != Vec2{}) OnInputTouchStart(); // the stick is held by a finger or by keys
}

void MiniGun::OnInputTouchStart()
{
    if (!IsCanInput) return;
    IsTouchDown = true;
    m_IsPlayingGunStartSound = false;
}

void MiniGun::OnInputTouchEnd()
{
    if (!IsCanInput) return;
    // The next touch has to last the full delay again before the start sound plays.
    m_TouchDownTimer = 0;
    IsTouchDown = m_IsPlayingGunStartSound = false;
    if (!The<engine::Clock>().IsPaused()) PlayGameSound(MiniGunStopsSound);
}

void MiniGun::UpdateRotateGun(float elapsed)
{
    // The stick sets an angle, not a turning speed: half deflection with a maximum of 60 aims at
    // 30 degrees, and a released stick brings the gun back to the middle.
    const float turn = The<InputManager>().GetAxisXY().X * float(GameConfig().BATTLE_MINIGUN_MAX_TURN_ANGLE);
    // Covers a share of the remaining angle per update: speed 5 and 0.02 s give a tenth. The limit
    // of 1 keeps a long frame from turning past the goal.
    const float share = std::min(float(GameConfig().BATTLE_MINIGUN_GUN_TURN_SPEED) * elapsed, 1.f);
    turnPart->SetLocalRotation(engine::Slerp(turnPart->LocalRotation(), engine::Euler(0, 0, turn), share));
    // Must follow the turn, because the gunner's place is derived from the direction of the fire
    // point.
    PlaceGunner();
}

void MiniGun::UpdateTouchDown(float elapsed)
{
    // The flag lets the start sound play once per touch, and a tap shorter than the delay stays
    // silent.
    if (!IsCanInput || !IsTouchDown || m_IsPlayingGunStartSound) return;
    m_TouchDownTimer += elapsed;
    if (m_TouchDownTimer <= GameConfig().BATTLE_MINIGUN_ROTATE_SOUND_DELAY_TIME) return;
    PlayGameSound(MiniGunStartsSound);
    m_IsPlayingGunStartSound = true;
}

void MiniGun::RotateMuzzlePart()
{
    // The angle is added per call and not scaled by time, so a pause has to be tested explicitly.
    if (The<engine::Clock>().IsPaused()) return;
    muzzlePart->SetLocalRotation(muzzlePart->LocalRotation() *
                                 engine::AngleAxis(CurRotateMuzzlePartSpeed, engine::Up));
}

// ---- Shots

Hit MiniGun::GetDamage()
{
    const Hit hit = MakeHit(this);
    hit->Damage = m_Data->Attack();
    hit->AttackPoint = Object().Position();
    hit->DamageType = DamageType::MACHINEGUNBIG;
    hit->BackDis = 1;
    return hit;
}

void MiniGun::ShowShotEffect()
{
    auto flash = engine::MakePooled<GameEffectData>(MiniGunFlashEffect);
    // Attached to the fire point, so the flash keeps to the muzzle while the gun turns.
    flash->SetParent(*this, FirePointTrans);
    flash->IsResetPositionAndRotation = true;
    flash->LifeTime = 1;
    The<EffectManager>().AddGameEffect(std::move(flash));
}

void MiniGun::ShowBullet(const Hit& damage)
{
    constexpr int BulletFixCount = 9; // bullets start at 9 positions side by side, each with its own angle
    ShowShotEffect();
    The<EffectManager>().AddGameEffect(MiniGunCartridgesEffect, 3, Object().Position());
    PlayGameSound(MiniGunShotSound);
    auto& random = The<engine::Random>();
    const float yaw = engine::Yaw(FirePointTrans->Forward());
    for (int remaining = random.Int(1, 3); remaining > 0; --remaining) {
        const int index = random.Int(0, BulletFixCount);
        auto shot = engine::MakePooled<BulletNormalData>(MiniGunShotEffect);
        // The index sets place and angle together, so the bullets fan out. Index 4 starts in the
        // middle and flies straight; index 0 starts 0.2 m to one side and turns 3.2 degrees to
        // that side, index 8 mirrors it.
        shot->Position = FirePointTrans->Position() + Vec3{float(index) * 0.05f - 0.2f, 0, 0};
        shot->LifeTime = 1;
        shot->Speed = 1.8f;
        shot->Damage = damage;
        shot->Angle = yaw + float(index - BulletFixCount / 2) * 0.8f;
        shot->TargetMask = Constant::Layer::MonsterLayerMask;
        shot->HitEffectId = GameEffects::BulletHit;
        The<engine::Entities>().Show<BulletEntity>(shot);
    }
}

// ---- Hits

void MiniGun::ApplyDamage(const Hit& hit)
{
    // Because a dead gun returns here, OnDead cannot run a second time through later hits.
    if (The<Test::TestComponent>().IsRoleInvincible || IsDead()) return;
    // The caller's hit may be used for other targets too, so the changes below go to a copy.
    const Hit hitCopy = hit->CopySelf();
    ScaleDamage(*hitCopy);
    if (hitCopy->Damage > 0 && hitCopy->DamageType != DamageType::REAL) {
        hitCopy->Damage = hit->Damage;
        ApplyDefense(*hitCopy);
    }
    DoHit(hitCopy);
    if (CurHp() < 1) OnDead();
}

void MiniGun::DoHit(const Hit& hit)
{
    if (!IsCanHurt() || IsInvincible() || !Object().IsActive()) return;
    // Even if defense absorbs everything, a hit that gets through costs at least one point.
    hit->Damage = std::max(hit->Damage, 1);
    ConsumeHP(hit->Damage);
    // Two flashes at once would both write the same colour, so the earlier one ends before a new
    // one starts at full strength.
    if (m_Flash) m_Flash->Stop();
    m_Flash = m_Scope.Run([this] { return HitChangeMeshColor(); });
    ShowDamageNumber(*hit, hit->Damage);
}

Routine MiniGun::HitChangeMeshColor()
{
    // Fades in five steps of 0.1 s. The last value must be 0, or the meshes would keep a white
    // tint.
    for (const float alpha : {0.61f, 0.44f, 0.27f, 0.1f, 0.f}) {
        for (engine::Renderer* part : m_MeshRenderers) part->Override("_ShineCol", engine::Color{1, 1, 1, alpha});
        co_await Seconds{0.1f};
    }
}

void MiniGun::OnDead()
{
    // IsTouchDown is cleared here because OnInputTouchEnd ignores the release once input is off;
    // otherwise the phases would still see a touch.
    m_Data->IsActive = IsCanInput = IsTouchDown = false;
    MarkDead();
    m_Collider->SetEnabled(false);
    Skills().ClearSkill();
    Buffs().Clear();
    const Vec3 position = Object().Position();
    The<EffectManager>().AddGameEffect(GameEffects::GroundCracks, 6, {position.X, 0.1f, position.Z});
    m_MiniGunBodyCtrl->DestroyStage();
    // Only hidden here; the scope from ShowGunner destroys the model later.
    if (m_Gunner) m_Gunner->SetActive(false);
}

}
