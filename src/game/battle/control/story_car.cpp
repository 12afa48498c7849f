/*
 * Runs the guarded car: hits lower its health, and its look follows from the health that is left.
 * ApplyDamage changes the health, starts the flash and reports the new value by event, but picks
 * no model. OnUpdate turns the health ratio into a stage for the damage control, which swaps model
 * and effect when the stage changes. AddEffect starts a separate fire and keeps its id, so that
 * OnUpdate can remove it once the health is gone.
 */
#include "game/battle/control/story_car.h"

#include "engine/draw/renderer.h"
#include "engine/world/navigation.h"
#include "game/battle/combat/effects.h"
#include "game/battle/hud_events.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/fighting.h"
#include "game/core/sounds.h"
#include "game/save/views/attribute_view.h"

#include <array>

namespace game {

constexpr GameEffectId CarBurnsEffect = 10501;
constexpr GameSoundId CarBreaksSound = 11019;

using engine::SceneObject;

namespace {
VOAttributeInfo MakeAttributes(int curHp, int maxHp)
{
    using enum AttributeTypeEnum;
    return {{ATTACK, 0},       {ATTACK_SPEED, 0}, {DEFENSE, 0},
            {SHIELD, 0},       {CRIT_RATE, 0},    {CRIT_BOOST, 0},
            {CRIT_RESIST, 0},  {MOVE_SPEED, 0},   {MAX_HP, float(maxHp)},
            {HP, float(curHp)}};
}
}

BattleStoryGuardCarEntityData::BattleStoryGuardCarEntityData(int curHp, int maxHp)
    : TargetableObjectData(MakeAttributes(curHp, maxHp))
{
    AssetName = engine::Name("StoryMode/GuardCar");
    IsActive = true;
}

// ---- Models and effects of the damage

void BattleStoryGuardCarDamageControl::Fields(Archive& a)
{
    a("m_DefaultMesh", m_DefaultMesh)("m_DamageMeshArr", m_DamageMeshArr)("m_DamageEffectArr", m_DamageEffectArr);
}

void BattleStoryGuardCarDamageControl::OnStart()
{
    // No stage has the index -1, so the first ChangeDamage after this applies even stage 0.
    m_CurDamageIndex = -1;
    if (auto* body = Object().FindInChildren<engine::MeshRenderer>(engine::Inactive::Include))
        body->SetModel(m_DefaultMesh);
    for (const std::string& effect : m_DamageEffectArr) {
        if (SceneObject* child = Object().Find(effect)) child->SetActive(false);
    }
}

void BattleStoryGuardCarDamageControl::ChangeDamage(int index)
{
    // OnUpdate passes the current stage on every call, so an unchanged index must end here, before
    // the searches below.
    if (std::exchange(m_CurDamageIndex, index) == index) return;
    if (auto* body = Object().FindInChildren<engine::MeshRenderer>(engine::Inactive::Include))
        body->SetModel(m_DamageMeshArr.at(size_t(index)));
    for (size_t i = 0; i < m_DamageEffectArr.size(); ++i) {
        if (SceneObject* child = Object().Find(m_DamageEffectArr[i])) child->SetActive(int(i) == index);
    }
}

// ---- The car

void BattleStoryGuardCarEntity::OnInit()
{
    TargetableObject::OnInit();
    m_DamageControl = Object().FindInChildren<BattleStoryGuardCarDamageControl>(engine::Inactive::Include);
    if (const SceneObject* body = Object().Find("Map_guard_vehicle/Map_guard_vehicle"))
        m_Renderer = body->Get<engine::MeshRenderer>();
    if (!m_DamageControl || !m_Renderer) engine::Fail("{0}: damage control or mesh not found", Object().Name());
}

void BattleStoryGuardCarEntity::OnShow(engine::EntityData& data)
{
    TargetableObject::OnShow(data);
    m_IsBoomed = false;
    m_EffectId = 0;
    // Removes the red tint that remains if a flash stopped between its two colour changes.
    m_Renderer->Override("_Color", engine::Color{1, 1, 1, 1});
    if (auto* obstacle = Object().Get<engine::NavObstacle>()) { // the car now blocks paths at its new position
        obstacle->SetEnabled(false);
        obstacle->SetEnabled(true);
    }
}

void BattleStoryGuardCarEntity::OnUpdate(float elapsed, float realElapsed)
{
    TargetableObject::OnUpdate(elapsed, realElapsed);
    constexpr std::array m_DamageHpRatioList{1.f, 0.65f, 0.3f, 0.f}; // health (0–1) at which each damage stage begins
    int stage = 0;
    // The limits fall, so the last one that still holds wins: a ratio of 0.5 is below 1 and 0.65
    // but not below 0.3, which gives stage 1. Stage 3 needs a ratio of 0.
    for (int i = 0; i < int(m_DamageHpRatioList.size()); ++i) {
        if (HpRatio() <= m_DamageHpRatioList[size_t(i)]) stage = i;
    }
    m_DamageControl->ChangeDamage(stage);
    // The exchange is skipped while health is left, so m_IsBoomed is set at the first update
    // without health, and the fire is removed once per showing.
    if (HpRatio() > 0 || std::exchange(m_IsBoomed, true)) return;
    if (m_EffectId != 0) The<EffectManager>().RemoveGameEffect(m_EffectId);
}

void BattleStoryGuardCarEntity::AddEffect()
{
    const SceneObject* root = Object().Find("EffectRoot");
    if (!root) return Log(engine::Level::Error, "守护车辆下没找到根节点：EffectRoot!");
    auto fire = engine::MakePooled<GameEffectData>(CarBurnsEffect);
    fire->Position = root->Position();
    fire->LifeTime = GameEffectData::Endless;
    fire->Scale = {3, 3, 3};
    m_EffectId = The<EffectManager>().AddGameEffect(std::move(fire));
}

void BattleStoryGuardCarEntity::ApplyDamage(const Hit& hit)
{
    // The steps below change the damage, so they work on a copy and leave the damage of the
    // caller's hit as it was.
    const Hit hitCopy = hit->CopySelf();
    ScaleDamage(*hitCopy);
    if (IsDead()) return;
    if (hitCopy->Damage > 0 && hitCopy->DamageType != DamageType::REAL) ApplyDefense(*hitCopy);
    // Even a hit that scaling or defense brought down to 0 costs 1 point.
    hitCopy->Damage = std::max(hitCopy->Damage, 1);
    ConsumeHP(hitCopy->Damage);
    Fire(FlyTextEventArgs{this, -hitCopy->Damage});
    if (HpRatio() <= 0) PlayGameSound(CarBreaksSound);
    // While m_HitSequence is set, further hits start no second flash, so two routines don't
    // compete for the colour.
    if (!m_HitSequence) m_HitSequence = m_Scope.Run([this] { return HitFlash(); });
    Fire(Story::BattleStoryCarHpUpdateResponseEventArgs{CurHp()});
}

Routine BattleStoryGuardCarEntity::HitFlash()
{
    co_await Seconds{0.25f};
    m_Renderer->Override("_Color", engine::Color{1, 0.31f, 0.31f, 0.55f});
    co_await Seconds{0.25f};
    m_Renderer->Override("_Color", engine::Color{1, 1, 1, 1});
}

}
