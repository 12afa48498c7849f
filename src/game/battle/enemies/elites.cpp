/*
 * Adds special behaviour to six elites by overriding the hooks of EliteEnemy. OnInit looks up
 * parts of the model, and OnShow resets state from an earlier appearance. OnCall receives
 * operations by name and returns true once one is handled; the rest go to the base class. Several
 * elites delay work through m_Scope, and their callbacks read the enemy's state when they run, not
 * when they were scheduled. On death, OnDead starts the reaction and AfterDead deals with what is
 * left of the body.
 */
#include "game/battle/enemies/elites.h"

#include "engine/app/tables.h"
#include "engine/base/random.h"
#include "engine/draw/renderer.h"
#include "engine/motion/particles.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/residue.h"
#include "game/battle/combat/skill_effects.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/queries.h"
#include "game/battle/tree_tasks.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/enums/buffs.h"
#include "game/core/exact_share.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

namespace game {

constexpr GameEffectId VenomBodyBurstsEffect = 300131;
constexpr GameEffectId ArsonistShotEffect = 300203;
constexpr GameSoundId CarDoorFallsSound = 31222;
constexpr GameSoundId VenomBodyBurstsSound = 31252;
constexpr GameSoundId CurseSound = 31293;
constexpr ResidueId SmokerFog = 1004;
constexpr ResidueId BurningFootprint = 2009;

using engine::Line;
using engine::ParticleSystem;
using engine::SceneObject;

namespace {

// Reports a missing model part by name as soon as it is looked up, so callers can use the result
// without a null check.
SceneObject& Need(const SceneObject& object, const char* part)
{
    SceneObject* found = object.Find(part);
    if (!found) engine::Fail("{0} has no child object \"{1}\"", object.Name(), part);
    return *found;
}

// Shows the enemy's shot if `operation` is the clip event ShootEffect. False: it is another event.
bool HandleShootEvent(Enemy& enemy, Name operation, int effectId)
{
    if (operation != Name("ShootEffect")) return false;
    const Target* target = enemy.BTree().Get<Target>("LockTarget");
    // The tree may hold no LockTarget, or its target may be gone; both cases pass null.
    ShootEffect(effectId, enemy.Object(), target ? target->Get() : nullptr);
    return true;
}

}

// ---- Elite_BigMan

void Elite_BigMan::OnInit()
{
    EliteEnemy::OnInit();
    m_ShieldObj = &Need(Object(), "ShieldObj");
    m_FullShield = &Need(*m_ShieldObj, "Elite_Bigman_CarDoor_01");
    m_HalfShield = &Need(*m_ShieldObj, "Elite_Bigman_CarDoor_02");
}

void Elite_BigMan::OnShow(engine::EntityData& data)
{
    // The door must be whole and visible again at each appearance, because the last one may have
    // ended with it broken or hidden.
    EliteEnemy::OnShow(data);
    IsBeShield = true;
    ShowShieldState(false);
    ShieldVisible(true);
}

void Elite_BigMan::ShieldVisible(bool isShown) { m_ShieldObj->SetActive(isShown); }

void Elite_BigMan::ShowShieldState(bool isHalf)
{
    m_FullShield->SetActive(!isHalf);
    m_HalfShield->SetActive(isHalf);
}

void Elite_BigMan::FindTarget(SceneObject* target, bool)
{
    // Brings the door back after a skill has hidden it. OpenShield passes IsBeShield, so a door
    // that has fallen stays hidden.
    if (target) OpenShield();
}

float Elite_BigMan::UseSkill(int skillId, const std::string& actionName, float crossFadeTime)
{
    ShieldVisible(false); // hides the car door: the enemy needs both arms for skills
    return EliteEnemy::UseSkill(skillId, actionName, crossFadeTime);
}

void Elite_BigMan::ApplyDamage(const Hit& hit)
{
    // While a skill hides the door, hits neither wear it down nor switch on the damage reduction.
    if (IsBeShield && m_ShieldObj->IsSelfActive()) {
        // Runs before the damage is applied, so it sees the HP from before this hit. A hit that
        // takes the enemy from 60 % to 45 % leaves the door half broken, and the next one makes it
        // fall.
        SwitchShieldStats();
        InjuryFreeRate = 0.4f; // from now on, the enemy ignores 40 % of all damage, even after losing its car door
    }
    EliteEnemy::ApplyDamage(hit);
}

void Elite_BigMan::SwitchShieldStats()
{
    // Shares of the enemy's HP at which his car door falls off or looks half broken.
    constexpr float m_NoShieldPer = 0.5f, m_HalfShieldPer = 0.7f;
    if (HpRatio() <= m_HalfShieldPer) ShowShieldState(true);
    // At 60 % of the HP the method ends here with the half door showing; at 50 % or less it goes
    // on and drops the door.
    if (HpRatio() > m_NoShieldPer) return;
    // Closes the check in ApplyDamage, so the fall, its sound and the speed change happen once per
    // appearance.
    IsBeShield = false;
    ShieldVisible(false);
    The<EffectManager>().AddGameEffect(GameEffects::ObjectBreaks, 3,
                                       Object().Position() + Object().Forward() + engine::Up);
    PlaySound(CarDoorFallsSound);
    // Computed from the RunSpeed in the data and not from the current speed, so earlier speed
    // changes are not doubled too.
    SetEnemySeekSpeed(GetEnemyData().RunSpeed() * 2);
}

void Elite_BigMan::AfterDead(const Hit& hit)
{
    // An enemy killed with more than half of its HP before the last hit still carries the door.
    ShieldVisible(false);
    EliteEnemy::AfterDead(hit);
}

// ---- Elite_Smoker

void Elite_Smoker::OnShow(engine::EntityData& data)
{
    EliteEnemy::OnShow(data);
    // Ends a trail that was still running when the enemy was last removed.
    m_Remaining = 0;
}

void Elite_Smoker::StartSkillOne(float maxTime)
{
    m_Remaining = maxTime;
    // The first patch appears after a second, not at the start of the skill.
    m_SecondsToNextFog = 1;
    // Blocks further skills until OnUpdate sees the trail end.
    IsCanUsedSkill = false;
}

bool Elite_Smoker::OnCall(Name operation, const engine::CallValues& values)
{
    if (operation != Name("StartSkillOne")) return EliteEnemy::OnCall(operation, values);
    const DRMonsterSkill* row = engine::Rows<DRMonsterSkill>().Find(CurrentSkillId());
    // A positive duration in the call takes precedence over the SkillDuration of the current
    // skill.
    StartSkillOne(values.Float > 0 || !row ? values.Float : row->SkillDuration);
    return true;
}

void Elite_Smoker::OnUpdate(float elapsed, float realElapsed)
{
    EliteEnemy::OnUpdate(elapsed, realElapsed);
    // While time is stopped, both timers stand still, so the trail resumes with its remaining
    // seconds.
    if (m_Remaining <= 0 || IsDeaded() || IsBeStopTime()) return;
    m_Remaining -= elapsed;
    m_SecondsToNextFog -= elapsed;
    if (m_SecondsToNextFog <= 0) {
        // Restarts at a full second and drops the overshoot. With steps of 0.4 s, patches come at
        // 1.2 s and 2.4 s, and a trail of 3 s ends at 3.2 s with two patches.
        m_SecondsToNextFog = 1;
        ResidueBase::Create(SmokerFog, Object().Position(), this, Constant::Layer::PlayerLayerMask);
    }
    if (m_Remaining <= 0) IsCanUsedSkill = true;
}

// ---- Elite_Arsonist

void Elite_Arsonist::OnShow(engine::EntityData& data)
{
    EliteEnemy::OnShow(data);
    isSelfCombustion = false;
}

bool Elite_Arsonist::OnCall(Name operation, const engine::CallValues& values)
{
    if (HandleShootEvent(*this, operation, ArsonistShotEffect)) return true;
    if (operation != Name("AddResidue")) return EliteEnemy::OnCall(operation, values);
    // Footprints need the burning state, but the operation counts as handled either way.
    if (isSelfCombustion)
        ResidueBase::Create(BurningFootprint, Object().Position(), this, Constant::Layer::PlayerLayerMask);
    return true;
}

// Does not call the base method, because the explosion takes the place of the body.
void Elite_Arsonist::AfterDead(const Hit&)
{
    ShowEffect(GameEffects::SmallExplosion, 5);
    DamageNearbyHeroes(Object().Position());
    PlaySound(GameSounds::WalkingBombExplodes);
    HideSelf();
}

// ---- Elite_Boomer

namespace {
constexpr int SpecialDeath = 30042;
}

void Elite_Boomer::OnShow(engine::EntityData& data)
{
    EliteEnemy::OnShow(data);
    m_IsSpecialDead = false;
    // A special death changes this tree variable to Skill_2, which would otherwise carry over to
    // the next appearance.
    BTree().Set("DieAnimName", std::string("Die"));
}

bool Elite_Boomer::OnCall(Name operation, const engine::CallValues& values)
{
    return HandleShootEvent(*this, operation, GameEffects::EliteShot) || EliteEnemy::OnCall(operation, values);
}

// Death frees the enemy from the buff that stops its time. The red area on the ground still waits, so the burst must
// wait, too.
bool Elite_Boomer::IsTimeStopped() const { return m_IsSpecialDead && IsTimeStopActive(); }
void Elite_Boomer::OnTimeStopped(bool isTimeStopped)
{
    // Assigning an empty StatusHold gives up the old one, which lets the swelling go on.
    m_StoppedAction = isTimeStopped ? Hold(StatusEffect::ActionStopped) : StatusHold();
}

void Elite_Boomer::OnDead()
{
    if (m_IsSpecialDead) return; // the enemy already swells before it bursts
    // checked first: death removes the enemy's skills
    m_IsSpecialDead = !IsBattleFinish() && Skills().IsCanUsedSkill(SpecialDeath);
    if (m_IsSpecialDead) {
        BTree().Set("DieAnimName", std::string("Skill_2"));
        const DRMonsterSkill& row = GetDRMonsterSkill(SpecialDeath);
        // Uses the duration and range values that the burst uses too, so the marked area matches
        // where and when the venom strikes.
        SkillUtility::ShowSkillRange(row.SkillDuration, Object().Position(), SkillDamageCountType::SECTOR,
                                     row.SkillRange.at(0), row.SkillRange.at(1), Object().Forward());
    }
    if (!IsSpecialDead) EliteEnemy::OnDead();
    if (m_IsSpecialDead) m_Scope.After(GetDRMonsterSkill(SpecialDeath).SkillDuration, [this] { BoomSelf(); });
}

// Runs when the swelling ends. Damage, pool and effects are placed where the body is now, and only
// then is the body hidden.
void Elite_Boomer::BoomSelf()
{
    const DRMonsterSkill& row = GetDRMonsterSkill(SpecialDeath);
    const Vec3 position = Object().Position();
    const Hit hit = MakeHit(this);
    // A percentage of the attack: a SkillApplyValue of 200 deals twice the attack value.
    hit->Damage = ShareOf(row.SkillApplyValue * 0.01, GetEnemyData().BaseData().Attack);
    ShowEffect(VenomBodyBurstsEffect, 5);
    SkillUtility::UmbrellaDamage({position, Object().Forward(), row.SkillRange.at(0), row.SkillRange.at(1)}, hit,
                                 {Constant::Layer::PlayerLayerMask, {}, 0, &Object()});
    ResidueBase::Create(Residues::LargeVenomPool, position, this, Constant::Layer::PlayerLayerMask);
    ShowEffect(GameEffects::VenomPool, 5);
    PlaySound(VenomBodyBurstsSound);
    HideSelf();
}

// ---- Elite_Priestess

void Elite_Priestess::OnInit()
{
    EliteEnemy::OnInit();
    // The glows may be inactive at this point, so the search includes inactive objects.
    skill_R = Need(Object(), "Bip001 R Finger1").FindInChildren<ParticleSystem>(engine::Inactive::Include);
    skill_L = Need(Object(), "Bip001 L Finger1").FindInChildren<ParticleSystem>(engine::Inactive::Include);
}

void Elite_Priestess::PlayParticle(ParticleSystem* glow, bool isPlaying)
{
    // A hand without a particle system yields null from the search and simply has no glow.
    if (!glow) return;
    if (isPlaying) {
        glow->Play();
    } else {
        // Stop alone only ends the emission; Clear removes the particles that are already visible.
        glow->Clear();
        glow->Stop();
    }
}

void Elite_Priestess::ShowRenderer(bool isActive)
{
    EliteEnemy::ShowRenderer(isActive);
    PlayParticle(skill_R, isActive);
    PlayParticle(skill_L, isActive);
}

bool Elite_Priestess::OnCall(Name operation, const engine::CallValues& values)
{
    // The operation's name selects the hand. Other names, or a hand without glow, leave null and
    // go to the base class.
    ParticleSystem* glow = operation == Name("skill_R") ? skill_R : operation == Name("skill_L") ? skill_L : nullptr;
    if (!glow) return EliteEnemy::OnCall(operation, values);
    PlayParticle(glow, false);
    // Checks for death when the time is up, so a glow does not return to an enemy that died within
    // the 0.8 s.
    m_Scope.After(0.8f, [this, glow] { PlayParticle(glow, !IsDeaded()); });
    return true;
}

void Elite_Priestess::OnDead()
{
    PlayParticle(skill_R, false);
    PlayParticle(skill_L, false);
    EliteEnemy::OnDead();
}

// ---- Elite_Witcher

namespace {
constexpr int SKILL_ID_THREE = 30053;
// Returns 0 for a witcher without this skill, which makes LimitingRoles do nothing.
int CurseBuffId(const Enemy& witcher)
{
    const auto found = witcher.GetEnemyData().SkillDatas().find(SKILL_ID_THREE);
    return found == witcher.GetEnemyData().SkillDatas().end() ? 0 : found->second->SkillBuff.at(0);
}
}

void Elite_Witcher::OnInit()
{
    EliteEnemy::OnInit();
    SkillTargetList[0].Line = &Need(Object(), "Thread1").Need<Line>();
    SkillTargetList[1].Line = &Need(Object(), "Thread2").Need<Line>();
}

void Elite_Witcher::OnShow(engine::EntityData& data)
{
    EliteEnemy::OnShow(data);
    // Drops heroes from an earlier appearance; an empty first entry is also what lets ShowRenderer
    // choose new ones.
    for (Thread& thread : SkillTargetList) thread.Role = nullptr;
}

// Blocks the heroes' skills here and not in OnShow, when the heroes may not exist yet.
void Elite_Witcher::ShowRenderer(bool isActive)
{
    EliteEnemy::ShowRenderer(isActive);
    // ShowRenderer can run repeatedly. A hero in the first entry means that the curse is already
    // in place.
    if (isActive && !SkillTargetList[0].Role) LimitingRoles();
}

void Elite_Witcher::LimitingRoles()
{
    if (CurseBuffId(*this) == 0 || !Skills().IsCanUsedSkill(SKILL_ID_THREE)) return;
    // Registered before the first buff is added, so the heroes are freed even if the loop returns
    // early for lack of heroes.
    UntilDeath().AtEnd([this] { FreeRoles(); });
    const auto all = AllAliveRoles();
    std::vector<TargetableObject*> free(all.begin(), all.end());
    for (Thread& thread : SkillTargetList) {
        if (free.empty()) return;
        // Int excludes its upper bound, so the result is a valid index. Erasing the drawn hero
        // below keeps both threads from taking the same one.
        const auto drawn = free.begin() + The<engine::Random>().Int(0, int(free.size()));
        thread.Role = *drawn;
        free.erase(drawn);
        thread.Role->AddBuff(this, CurseBuffId(*this));
    }
    PlaySound(CurseSound);
}

void Elite_Witcher::OnUpdate(float elapsed, float realElapsed)
{
    EliteEnemy::OnUpdate(elapsed, realElapsed);
    for (Thread& thread : SkillTargetList) {
        const TargetableObject* role = thread.Role.Get();
        if (!role || !role->IsHaveBuff(BuffType::NO_ULTIMATE_SKILL)) { // dead, or another skill has lifted the curse
            thread.Role = nullptr;
            // An empty list of points makes the line disappear.
            thread.Line->SetPoints({});
            continue;
        }
        const Vec3 from = Object().Position() + engine::Up * 1.8f, to = role->Object().Position() + engine::Up;
        // The lowered middle point lets the line sag. With both on ground at height 0, the ends
        // are at 1.8 and 1, and the middle drops from 1.4 to 1.
        const Vec3 points[] = {from, Lerp(from, to, 0.5f) - engine::Up * 0.4f, to};
        thread.Line->SetPoints(points);
    }
}

// True if another living witcher also blocks this hero. All use the same buff, so it must not be removed yet.
bool Elite_Witcher::IsCursedByAnother(const TargetableObject& role) const
{
    for (engine::Entity* entity : The<engine::Entities>().InGroup(Group())) {
        const auto* other = dynamic_cast<Elite_Witcher*>(entity);
        // A dead witcher no longer counts; otherwise two that die together could each leave the
        // buff to the other.
        if (!other || other == this || other->IsDeaded()) continue;
        for (const Thread& thread : other->SkillTargetList) {
            if (thread.Role.Get() == &role) return true;
        }
    }
    return false;
}

void Elite_Witcher::FreeRoles()
{
    for (Thread& thread : SkillTargetList) {
        // If another witcher still holds this hero, the buff stays, and that witcher removes it at
        // its own death.
        if (thread.Role && !IsCursedByAnother(*thread.Role)) thread.Role->RemoveBuff(CurseBuffId(*this));
        thread.Role = nullptr;
        thread.Line->SetPoints({});
    }
}

}
