/*
 * Takes HP from an obstacle and shows the result. BeInjure is the centre: it lowers the HP, tells
 * the bound callback and the HP bar, restarts the flash and then picks one of three reactions, for
 * a light hit, visible damage or destruction. OnStart has to run before that, since it finds the
 * mesh and particles and gathers the attack points under one parent, which destruction removes as
 * a whole.
 */
#include "game/battle/combat/damage_control.h"

#include "engine/base/random.h"
#include "engine/draw/renderer.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/combat/effects.h"
#include "game/battle/hud_events.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"

namespace game {

using engine::SceneObject;

namespace {
constexpr float BarHeight = 1.1f; // metres from the ground to the HP bar; a barricade's planks are at this height
size_t damageIndex = 0;           // next index in damageMeshs; shared, so that neighbouring obstacles look different

void PlayAudio(const std::vector<int>& sounds, Vec3 position)
{
    // The upper bound of Int is exclusive, so the index stays within the list. An empty list plays
    // nothing.
    if (!sounds.empty())
        PlayEnvSound(sounds[size_t(The<engine::VisualRandom>().Int(0, int(sounds.size())))], position);
}
}

void DamageControl::Fields(Archive& a)
{
    a("tempHpNum", tempHpNum)("damageSoundId1", damageSoundId1)("damageSoundId2", damageSoundId2);
    a("damageSoundId3", damageSoundId3)("litEffect", litEffect)("damageEffect", damageEffect)("exEffect", exEffect);
    a("damageMeshs", damageMeshs)("exDamageMesh", exDamageMesh);
}

void DamageControl::OnStart()
{
    hpNum = tempHpNum;
    m_Render = Object().FindInChildren<engine::MeshRenderer>(engine::Inactive::Include);
    m_InitialPS = Object().FindInChildren<engine::ParticleSystem>();
    // The index is shared by all obstacles, so each one that has models sets it back to the first
    // model when it starts.
    if (!damageMeshs.empty()) damageIndex = 0;
    m_Scope.On<ObstacleUIHp>([this](const ObstacleUIHp&) { m_IsShowHp = true; });
    GetAttackTargetList();
    ShowBar(false);
}

void DamageControl::GetAttackTargetList()
{
    // Collected before any is moved, because SetParent changes the children that the loop walks
    // through.
    std::vector<SceneObject*> places;
    for (SceneObject* child : Object().Children()) {
        if (child->Tag() == Name(Constant::Obstructions)) places.push_back(child);
    }
    if (places.empty()) return;
    SceneObject& parent = The<engine::World>().Make("targetParent", &Object());
    for (SceneObject* marker : places) marker->SetParent(&parent);
    m_AttackTargetParent = &parent;
}

void DamageControl::SetHp(float hp)
{
    tempHpNum = hpNum = hp;
    UpdateHpAction();
}

void DamageControl::UpdateHpAction() const
{
    if (m_UpdateHPAction) m_UpdateHPAction(int(hpNum), int(tempHpNum));
}

void DamageControl::BeInjure(float damageValue)
{
    // A destroyed obstacle ignores further hits, so its destruction plays once unless SetHp gives
    // it HP again.
    if (hpNum <= 0) return;
    hpNum = CommonUtility::GetRound(hpNum - damageValue, 2);
    UpdateHpAction();
    ShowBar(m_IsShowHp && hpNum > 0);
    // Two flashes at once would both write _ShineCol, so the running one ends first.
    if (m_Flash) m_Flash->Stop();
    m_Flash = m_Scope.Run([this] { return HitFlash(); });
    // With 100 HP at most, a hit that leaves 60 is light and one that leaves 45 is visible. If
    // damageEffect has one entry, the next hit, leaving 30, counts as light again because the only
    // step is used up.
    if (hpNum <= 0)
        DamageChangeEx();
    else if (hpNum < CommonUtility::GetRound(tempHpNum / 2, 2) && m_StepsDone < damageEffect.size())
        DamageChangeIntense();
    else
        DamageChangeLit();
}

void DamageControl::DamageChangeLit()
{
    PlayAll(litEffect, 2);
    PlayAudio(damageSoundId1, Object().Position());
}

void DamageControl::DamageChangeIntense()
{
    // The step counts even if no model is left to show; then only the sound plays.
    ++m_StepsDone;
    if (damageIndex < damageMeshs.size()) {
        PlayAll(damageEffect, 5);
        ShowMesh(damageMeshs[damageIndex++]);
    }
    PlayAudio(damageSoundId2, Object().Position());
}

void DamageControl::DamageChangeEx()
{
    The<EffectManager>().AddGameEffect(GameEffects::ObjectBreaks, 5, Object().Position());
    PlayAll(exEffect, 5);
    if (!exDamageMesh.empty())
        ShowMesh(exDamageMesh);
    else if (m_Render)
        m_Render->SetEnabled(false);
    // From here on the wreck blocks neither path finding nor collisions, while the object itself
    // remains.
    if (auto* obstacle = Object().Get<engine::NavObstacle>()) obstacle->SetEnabled(false);
    if (auto* collider = Object().Get<engine::Collider>()) collider->SetEnabled(false);
    if (m_InitialPS)
        m_InitialPS->Object().ForEachInChildren<engine::ParticleSystem>(
            [](engine::ParticleSystem& one) { one.Stop(); });
    PlayAudio(damageSoundId3, Object().Position());
    if (m_AttackTargetParent) m_AttackTargetParent->Destroy();
}

void DamageControl::ShowBar(bool isShown) const
{
    Fire(BuildingBarEventArgs{&Object(), BarHeight, hpNum, tempHpNum, isShown});
}

void DamageControl::ShowMesh(const std::string& model)
{
    if (m_Render) m_Render->SetModel(model);
}

void DamageControl::PlayAll(const std::vector<int>& effects, float seconds) const
{
    for (const int effect : effects)
        The<EffectManager>().AddGameEffect(effect, seconds, Object().Position(), Object().Rotation());
}

Routine DamageControl::HitFlash()
{
    // Fades over 11 steps from 0.2 to 0. The last step writes 0, so no shine is left on the mesh.
    for (int brightness = 10; brightness >= 0; --brightness) {
        if (m_Render) m_Render->Override("_ShineCol", engine::Color{1, 1, 1, float(brightness) * 0.02f});
        co_await engine::NextStep{};
    }
}

}
