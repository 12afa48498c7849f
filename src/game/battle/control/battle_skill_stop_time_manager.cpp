/*
 * Freezes one side of the battle with a buff while the picture fades to grey, then releases it.
 * StopEnemyTime and StopRoleTime collect the fighters, and Begin stops the particles and starts
 * Run, which fades, waits, resumes and fades back. End cuts this short at any point. Two flags
 * track the state: m_IsTimeStopingLoigc falls when the fighters move again, m_IsRunning only when
 * the colours are back. Init must come first, as it supplies the scope in which Run lives.
 */
#include "game/battle/control/battle_skill_stop_time_manager.h"

#include "engine/app/entity.h"
#include "engine/base/clock.h"
#include "engine/draw/material.h"
#include "engine/draw/renderer.h"
#include "engine/motion/particles.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/effects.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/queries.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/system.h"

namespace game {

namespace {
// Metres from the hero who stops the time. First: enemies that are stopped at once; second: enemies stopped later.
constexpr float FirstRadius = 100, LaterRadius = 50;

void SetShaderValues(float gray, float isStopped)
{
    auto& shaders = The<engine::Shaders>();
    shaders.Set("_Gray", gray);
    shaders.Set("_ActorGray", gray);
    shaders.Set("_SpeedToggle", isStopped);
}

// Returns false if the particles belong to the side that keeps moving.
bool IsParticleStopped(const engine::ParticleSystem& particles, bool areEnemiesStopped)
{
    // Climbs from the particles to the nearest parent that is an entity. Particles without one
    // belong to the scenery and stop for either side.
    const engine::Entity* owner = nullptr;
    for (const engine::SceneObject* object = &particles.Object(); object && !owner; object = object->Parent())
        owner = object->Get<engine::Entity>();
    if (!owner) return true;
    const std::string_view group = owner->Group();
    if (group != "Effect" && group != "Skill") return true;
    const auto* effect = dynamic_cast<const GameEffect*>(owner);
    if (!effect || !effect->EffectData().Row) return false;
    constexpr int InkEffect = 20001; // effect used by enemies, although its id is in the range of the heroes' effects
    const int id = effect->EffectData().Row->Id;
    // The id tells the side: 150000 belongs to the heroes, 300000 to the enemies. Ids on the
    // borders, 200000 and 500000, belong to neither and keep moving.
    const bool isOfEnemies = (id > 200000 && id < 500000) || id == InkEffect,
               isOfHeroes = id < 200000 && id != InkEffect;
    return areEnemiesStopped ? isOfEnemies : isOfHeroes;
}
}

void BattleSkillStopTimeManager::Init(Scope& battle)
{
    m_Battle = &battle;
    m_IsRunning = m_IsTimeStopingLoigc = false;
    m_IsAllowed = true;
    IsTimeStopActive.SetHandler(battle, [this] { return m_IsTimeStopingLoigc; });
    // Shader values are global and would stay grey after the battle.
    battle.AtEnd([] { SetShaderValues(0, 0); });
}

bool BattleSkillStopTimeManager::CanStop() const
{
    return m_IsAllowed && !m_IsRunning && m_Battle && !The<BattleManager>().IsBattleFinish();
}

bool BattleSkillStopTimeManager::StopEnemyTime(TargetableObject* caster, float time, int buffId)
{
    // A caster is required here because the search starts from its position. StopRoleTime needs no
    // position and accepts null.
    if (!caster || !CanStop()) return false;
    // The type names the side that stops time, so Role means that the enemies are frozen.
    TimeStop stop{TimeStopType::Role, time, buffId, caster};
    for (Enemy* enemy :
         The<BattleManager>().BattleEnemyManager().GetEnemyBySight(caster->Object().Position(), FirstRadius))
        StopFighter(stop, *enemy);
    Fire(BattleStopTimeCountRequestEventArgs{time});
    return Begin(std::move(stop));
}

bool BattleSkillStopTimeManager::StopRoleTime(TargetableObject* caster, float time, int buffId)
{
    if (!CanStop()) return false;
    TimeStop stop{TimeStopType::Enemy, time, buffId, caster};
    for (RoleBase* role : Roles(The<BattleManager>().BattleRoleGroup().GetAllAliveRoles())) StopFighter(stop, *role);
    return Begin(std::move(stop));
}

bool BattleSkillStopTimeManager::Begin(TimeStop stop)
{
    m_TimeStop = std::move(stop);
    m_IsRunning = m_IsTimeStopingLoigc = true;
    for (auto* particles : The<engine::World>().All<engine::ParticleSystem>()) {
        if (IsParticleStopped(*particles, m_TimeStop.Type == TimeStopType::Role)) particles->SetSpeed(0);
    }
    // Run gets a scope of its own so that End can cancel it without touching the rest of the
    // battle.
    m_StopScope.emplace(*m_Battle);
    m_StopScope->Run([this] { return Run(); });
    return true;
}

Routine BattleSkillStopTimeManager::Run()
{
    The<engine::Shaders>().Set("_SpeedToggle", 1.f);
    co_await Fade(0, 1);
    // If heroes have stopped time for enemies (TimeStopType::Role), enemies that approach later are stopped too.
    const bool stopsLateEnemies = m_TimeStop.Type == TimeStopType::Role && !m_TimeStop.StoppedFighters.empty();
    // The countdown begins after the fade, so fighters are held for longer than Time. It uses game
    // time: 3 seconds in steps of 0.5 make six rounds.
    for (float remaining = m_TimeStop.Time; remaining > 0; remaining -= The<engine::Clock>().Elapsed()) {
        if (stopsLateEnemies) StopNearbyEnemies();
        co_await NextStep{};
    }
    // Fighters move again before the colours return. m_IsRunning stays true during that fade, so
    // no new stop can replace m_TimeStop while the fade still needs its list of fighters.
    Resume();
    co_await Fade(1, 0);
    m_IsRunning = false;
}

void BattleSkillStopTimeManager::Resume()
{
    m_IsTimeStopingLoigc = false;
    for (auto* particles : The<engine::World>().All<engine::ParticleSystem>()) particles->SetSpeed(1);
    for (const auto& fighter : m_TimeStop.StoppedFighters) {
        if (fighter && !fighter->IsDead()) fighter->RemoveBuff(m_TimeStop.BuffId);
    }
    The<engine::Shaders>().Set("_SpeedToggle", 0.f);
}

void BattleSkillStopTimeManager::End()
{
    if (!std::exchange(m_IsRunning, false)) return;
    // Cancels Run first, otherwise it could go on to change the grey after the reset below.
    m_StopScope.reset();
    Resume();
    SetGray(0);
}

Routine BattleSkillStopTimeManager::Fade(float from, float to)
{
    constexpr int Steps = 10;
    // Starts at 1 because the picture already has the value `from`. Fading from 0 to 1 gives 0.1,
    // 0.2 and so on, and the last step lands on `to`.
    for (int i = 1; i <= Steps; ++i) {
        SetGray(from + (to - from) * float(i) / Steps);
        co_await NextStep{};
    }
}

void BattleSkillStopTimeManager::StopFighter(TimeStop& stop, TargetableObject& fighter) const
{
    if (fighter.IsDead()) return; // a dead fighter would never lose the buff
    fighter.AddBuff(stop.Caster.Get(), stop.BuffId);
    stop.StoppedFighters.push_back(&fighter);
    // Needed for enemies stopped late: the fade is over by then, so they take the current grey
    // here.
    UpdateGray(fighter);
}

void BattleSkillStopTimeManager::StopNearbyEnemies()
{
    // Stops the enemies found in the previous step. The exchange empties the list, so the search
    // below can refill it, and an enemy that has vanished since is skipped.
    for (const auto& fighter : std::exchange(m_TimeStop.AddNextFrameList, {})) {
        if (fighter) StopFighter(m_TimeStop, *fighter);
    }
    const DRBuff* buff = BuffUtility::FindBuffRow(m_TimeStop.BuffId);
    if (!m_TimeStop.Caster || !buff) return;
    auto& enemies = The<BattleManager>().BattleEnemyManager();
    for (Enemy* enemy : enemies.GetEnemyBySight(m_TimeStop.Caster->Object().Position(), LaterRadius)) {
        // Enemies that already have a buff of this type are left out. Otherwise each step would
        // add the same enemies to the stopped fighters again.
        if (!enemy->IsDead() && !enemy->IsHaveBuff(buff->BuffType)) m_TimeStop.AddNextFrameList.push_back(enemy);
    }
}

// Turns the picture grey (0–1): the scene and ordinary enemies globally, each stopped hero, elite and boss by itself.
void BattleSkillStopTimeManager::SetGray(float gray)
{
    // Remembered for UpdateGray, which also runs outside this method when a fighter is stopped.
    m_Gray = gray;
    The<engine::Shaders>().Set("_Gray", gray);
    if (m_TimeStop.Type == TimeStopType::Role) The<engine::Shaders>().Set("_ActorGray", gray);
    for (const auto& fighter : m_TimeStop.StoppedFighters) {
        if (fighter) UpdateGray(*fighter);
    }
}

void BattleSkillStopTimeManager::UpdateGray(TargetableObject& fighter) const
{
    // Heroes have no enemy kind and pass this check. Ordinary enemies need no value of their own,
    // as the global one covers them.
    if (const auto enemy = fighter.EnemyKind(); enemy && !IsEliteOrBoss(*enemy)) return;
    // Hidden renderers are included, so a part that is shown later has the right colour.
    for (auto* renderer : fighter.Object().FindAllInChildren<engine::SkinnedRenderer>(engine::Inactive::Include))
        renderer->Override("_ActorGray", m_Gray);
}

}
