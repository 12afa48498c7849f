/*
 * Turns hits, buffs and animation events into what an enemy suffers and what the player sees and
 * hears. OnHit passes one hit on to the effect, the sound, the behaviour tree and the healing of
 * the attacker, while ReduceDamage, CheckDefenseDurability and ConsumeHP settle how much of a hit
 * costs HP. Effects go to the EffectManager, through ShowEffect or as a pooled GameEffectData.
 * Sounds chosen here end in PlaySound, where an id of 0 means silence. Animation clips enter
 * through OnCall, which finds the same effect and sound methods by name.
 */
#include "engine/base/random.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/effects.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/enemies/skill_effect_control.h"
#include "game/battle/hud_events.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/engine_names.h"
#include "game/core/exact_share.h"
#include "game/core/sounds.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

#include <span>
#include <unordered_map>

// Methods of Enemy for hits, buffs, effects and sounds.
namespace game {

constexpr GameEffectId ZombieChangesTargetEffect = 10024;
constexpr GameEffectId DropsFromRoofEffect = 20002;
constexpr GameEffectId DeathBloodEffect = 20003;
constexpr GameEffectId TornApartEffect = 20005;
constexpr GameEffectId ArmTornOffEffect = 20007;
constexpr GameEffectId MiniGunHitEffect = 30005;
constexpr GameEffectId IceBreaksEffect = 40002;
constexpr GameEffectId LargeIceBreaksEffect = 40012;
constexpr GameEffectId TornApartInAirEffect = 100505;

using engine::VisualRandom;

void Enemy::OnHit(const Hit& hit)
{
    if (The<VisualRandom>().Percent(75)) PlayHitEffect(*hit);
    PlayHitSound(*hit);
    SendHitEventToTree(hit);
    NotifityRole(*hit);
}

// The tree itself stores the name of the event that it wants for a hit; a tree without that
// variable gets no event. A frozen or dizzy enemy gets none either, so a hit cannot start a
// reaction in the tree while such a buff lasts.
void Enemy::SendHitEventToTree(const Hit& hit)
{
    const auto* event = BTree().Get<std::string>(Event_BeingAttack_Name);
    if (!event || IsHaveBuff(BuffType::FROZEN) || IsHaveBuff(BuffType::DIZZINESS)) return;
    BTree().Send(Name(*event), hit);
}

// Heals the attacker while this enemy carries a PHANTOM_MARK buff. The first figure of the buff is
// a percentage of the damage: with a figure of 20, a hit of 50 gives back 10 HP. The list must
// have at least one figure, because at(0) throws on an empty one.
void Enemy::NotifityRole(const DamageInfo& hit)
{
    const Buff* mark = Buffs().GetBuff(BuffType::PHANTOM_MARK);
    if (mark && hit.AttackObject())
        hit.AttackObject()->AddHP(ShareOf(mark->BaseData().BuffFigureList.at(0) * 0.01, hit.Damage));
}

void Enemy::PlayHitEffect(const DamageInfo& hit)
{
    if (hit.HitEffectId < 1) return;
    const DRMonsterBase& row = GetEnemyData().BaseData();
    const Vec3 position = Object().Position();
    const Vec3 from = hit.AttackObject() ? hit.AttackObjectPos() : hit.AttackPoint;
    auto effect = engine::MakePooled<GameEffectData>(hit.HitEffectId);
    // A zero AttackPoint counts as "no point given", and the effect then appears at the enemy. In
    // both cases the height is rebuilt from the enemy's own position below, so AttackPoint decides
    // only the horizontal place.
    effect->Position = hit.AttackPoint == Vec3{} ? position : hit.AttackPoint;
    effect->Position.Y = position.Y;
    // A FOOT hit matches neither branch and stays at the height of the enemy's position; each type
    // other than HEAD and FOOT uses the body height.
    if (hit.HitEffectType == HitEffectType::HEAD)
        effect->Position.Y += row.HeadHight;
    else if (hit.HitEffectType != HitEffectType::FOOT)
        effect->Position.Y += row.BodyHight;
    // The effect looks along the line from the attacker to the enemy, or from AttackPoint if the
    // hit has no attacker.
    effect->Rotation = engine::LookRotation(position - from);
    effect->LifeTime = 1;
    if (hit.AddHitEffectToParent) effect->SetParent(*this);
    The<EffectManager>().AddGameEffect(effect);
}

// Returns whether the hit is critical. REAL damage skips both defence and shield. IgnoreDefenses
// skips only ApplyDefense, so such a hit is never critical but still passes through ConsumeShield.
// The lower limit of 0 keeps negative damage away from the shield.
bool Enemy::ReduceDamage(DamageInfo& hit)
{
    if (hit.DamageType == DamageType::REAL) return false;
    const bool isCrit = !hit.IgnoreDefenses && ApplyDefense(hit);
    hit.Damage = ConsumeShield(std::max(hit.Damage, 0));
    return isCrit;
}

// Only damage that belongs to a skill is reported; a hit with a SkillId of 0 or less leaves no
// record.
void Enemy::ReportDamage(const DamageInfo& hit) const
{
    if (hit.SkillId > 0) Fire(BattleReportRecordDamageRequestEvent{hit.SkillId, GetEnemyData().Id, hit.Damage});
}

void Enemy::DamageNearbyHeroes(Vec3 centre)
{
    const Hit hit = MakeHit(this);
    hit->Damage = GetEnemyData().Attack();
    hit->DamageType = DamageType::BOOM;
    // The angle of 360 degrees turns the umbrella into a full circle, so the forward direction
    // does not restrict who is hit. The layer mask limits the search to the player layer.
    SkillUtility::UmbrellaDamage({centre, Object().Forward(), GetEnemyData().DamageDistance(), 360}, hit,
                                 {Constant::Layer::PlayerLayerMask, {}, 0, &Object()});
}

// An enemy in the air ignores the bomb completely: it gets neither the buffs nor the damage.
// Otherwise the buffs are added first, so they are already requested when the damage is applied.
void Enemy::BeBomb(const Hit& hit)
{
    if (IsInAir()) return;
    AddBuffList(hit->BuffList);
    ApplyDamage(hit);
}

// InjuryFreeRate is a fraction, not a percentage: at 0.25, a loss of 100 HP becomes 75.
void Enemy::ConsumeHP(int hp) { TargetableObject::ConsumeHP(ShareOf(1 - InjuryFreeRate, hp)); }

// Filters buffs by kind of enemy before the base class adds them. Elites and bosses are immune to
// FROZEN, DIZZINESS and PARALYSIS, and normal and special enemies to ROSE_MARK. An id without a
// row is ignored.
void Enemy::AddBuff(TargetableObject* caster, int buffId, float addTime)
{
    const DRBuff* row = BuffUtility::FindBuffRow(buffId);
    if (!row) return;
    const BuffType type = row->BuffType;
    const EnemyType kind = GetEnemyData().EnemyType;
    const bool isStrong = IsEliteOrBoss(kind);
    const bool isCommon = kind == EnemyType::NORMAL || kind == EnemyType::SPECIAL;
    if (isStrong && (type == BuffType::FROZEN || type == BuffType::DIZZINESS || type == BuffType::PARALYSIS)) return;
    if (isCommon && type == BuffType::ROSE_MARK) return;
    TargetableObject::AddBuff(caster, buffId, addTime);
}

void Enemy::OnAddBuff(BuffType type, BuffEffectEnum)
{
    if (type != BuffType::MAX_HP_UP) return;
    using enum AttributeTypeEnum;
    // Raises the current HP along with the maximum. With a base MAX_HP of 1000 and a multiple of
    // 0.2, the enemy gains 200 HP.
    AddHP(GetAttributes().BaseAttr.Get(MAX_HP) * GetAttributes().BuffAttr.Get(MAX_HP_MULTIPLE));
}

// ---- Armour points: each absorbs ten hits or one explosion without loss of HP

void Enemy::SetDefenseDurability(int durability)
{
    DefenseDurability = durability;
    // An enemy can be knocked down only when it has no armour point left, so this flag must change
    // together with the durability.
    SetEnemyCanKnockDown(durability < 1);
    ShowDurability();
}

// Returns true if the hit may cost HP, which is the case only without armour. The hit that removes
// the last point still returns false. With 2 points, the enemy withstands 20 ordinary hits, and
// the 21st is the first to return true.
bool Enemy::CheckDefenseDurability(DamageType type)
{
    if (DefenseDurability < 1) return true;
    // The test for BOOM comes first so that an explosion does not raise AtkCount. It takes a point
    // at once and keeps the hits counted so far: after 7 hits and an explosion, 3 more hits take
    // the next point.
    if (type != DamageType::BOOM && ++m_State.AtkCount < 10) return false;
    if (type != DamageType::BOOM) m_State.AtkCount = 0;
    SetDefenseDurability(DefenseDurability - 1);
    return false;
}

void Enemy::ShowDurability()
{
    // HasDurabilityBar remembers that the last event showed a positive value. This lets one final
    // event with 0 go out when the armour is used up, while enemies that never had armour send
    // nothing.
    if (DefenseDurability > 0 || m_State.HasDurabilityBar) Fire(DurabilityEventArgs{this, DefenseDurability});
    m_State.HasDurabilityBar = DefenseDurability > 0;
}

// ---- Effects

int Enemy::ShowEffect(int effectId, float lifeTime, bool isTurned, float scale)
{
    // A turned effect faces against the enemy's forward direction, flattened to the horizontal;
    // the others keep the identity rotation.
    const Quat rotation = isTurned ? engine::LookRotation(-Object().Forward().Horizontal()) : Quat{};
    return The<EffectManager>().AddGameEffect(effectId, lifeTime, Object().Position(), rotation, scale);
}

void Enemy::DropDownEffect() { ShowEffect(DropsFromRoofEffect, 5); }
void Enemy::BoomDeathEffect() { ShowEffect(DiedInAir ? TornApartInAirEffect : TornApartEffect, 5, true); }
void Enemy::MachineGunEffect() { ShowEffect(MiniGunHitEffect, 3, true); }
void Enemy::Effect_DeathBlood() { ShowEffect(DeathBloodEffect, 0); }
void Enemy::Effect_BrokenHand() { ShowEffect(ArmTornOffEffect, 120); }
void Enemy::FreezeBodyBrokenEffect()
{
    ShowEffect(GetEnemyData().BaseData().BodyHight > 1.5f ? LargeIceBreaksEffect : IceBreaksEffect, 3);
}

// Unlike the effects from ShowEffect, which get a position once, this one has the enemy as its
// parent. That needs a GameEffectData filled in by hand.
void Enemy::VariantEffect()
{
    auto effect = engine::MakePooled<GameEffectData>(ZombieChangesTargetEffect);
    effect->SetParent(*this);
    effect->IsResetPositionAndRotation = true;
    effect->Scale = {0.7f, 0.7f, 0.7f};
    effect->LifeTime = 999;
    The<EffectManager>().AddGameEffect(effect);
}

// ---- Sounds

namespace {

constexpr int Roars[2][6] = {{10001, 10002, 10003, 10004, 10005, 10006}, {10025, 10026, 10058, 10059, 10060, 10061}};
constexpr int Cries[2][6] = {{10007, 10008, 10009, 10010, 10011, 10012}, {10027, 10028, 10029, 10062, 10063, 10064}};

// The first index is SoundType - 1, so SoundType may be at most 2. A type of 0 or less has no
// voice and gives 0, which PlaySound skips.
int OneOf(const int (&voices)[2][6], int soundType)
{
    return soundType > 0 ? The<VisualRandom>().OneOf(voices[soundType - 1]) : 0;
}
// Int excludes its upper bound, hence the + 1 that makes last a possible result.
int RandomBetween(int first, int last) { return The<VisualRandom>().Int(first, last + 1); }

}

// Returns 0 if the id is not positive or the roll fails, so 0 tells a caller that no sound was
// started.
int Enemy::PlaySound(int soundId, float probability)
{
    return soundId > 0 && The<VisualRandom>().Percent(probability) ? PlayZombieSound(soundId) : 0;
}

void Enemy::PlayRoarSound() { PlaySound(OneOf(Roars, GetEnemyData().SoundType)); }
void Enemy::PlayHitSound() { PlaySound(OneOf(Cries, GetEnemyData().SoundType)); }
void Enemy::PlayHitBodySound() { PlaySound(RandomBetween(10018, 10024)); }
void Enemy::PlayDropDownSound() { PlaySound(RandomBetween(10030, 10031)); }
void Enemy::PlayDeathSound()
{
    static constexpr int ranges[2][2] = {{10013, 10017}, {10027, 10029}}; // first and last sound id of each voice
    const int voice = GetEnemyData().SoundType;
    // For voice 2 this picks 10027, 10028 or 10029, ids that also stand in the second row of
    // Cries. A voice of 0 dies silently.
    if (voice > 0) PlaySound(RandomBetween(ranges[voice - 1][0], ranges[voice - 1][1]));
}

int Enemy::AttackSoundId() const { return m_SkillEffectControl ? m_SkillEffectControl->AttackSoundId : 0; }

void Enemy::PlayEffect_Event(const std::string& clipName)
{
    if (m_SkillEffectControl) m_SkillEffectControl->Show(*this, clipName);
}

// Runs the operation that an event in an animation clip names.
bool Enemy::OnCall(Name operation, const engine::CallValues& values)
{
    using Call = void (*)(Enemy&, const engine::CallValues&);
    // Built once, at the first call. The lambdas capture nothing, as conversion to a plain
    // function pointer requires, and get the enemy as an argument. The empty entry for
    // PlayAudio_Event_2 marks that event as handled, so it does not reach the base class.
    static const std::pair<Name, Call> calls[] = {
        {"PlayEffect_Event", [](Enemy& me, const auto& with) { me.PlayEffect_Event(with.Text); }},
        {"PlayAudio_Event_1", [](Enemy& me, const auto& with) { me.PlayAudio_Event_1(with.Int); }},
        {"PlayAudio_Event_2", [](Enemy&, const auto&) {}},
        {"PlayAudio_Event_3", [](Enemy& me, const auto& with) { me.PlayAudio_Event_3(with.Int); }},
        {"Effect_BrokenHand", [](Enemy& me, const auto&) { me.Effect_BrokenHand(); }},
        {"VariantEffect", [](Enemy& me, const auto&) { me.VariantEffect(); }},
        {"BoomSound", [](Enemy& me, const auto&) { me.PlaySound(GameSounds::WalkingBombExplodes); }},
        {"Skill_1_Event", [](Enemy& me, const auto&) { me.PlayEffect_Event("Skill_1"); }},
        {"Skill_1_1_Event", [](Enemy& me, const auto&) { me.PlayEffect_Event("Skill_1_1"); }},
        {"Skill_1_3_Event", [](Enemy& me, const auto&) { me.PlayEffect_Event("Skill_1_3"); }},
        {"Skill_2_Event", [](Enemy& me, const auto&) { me.PlayEffect_Event("Skill_2"); }},
    };
    // Events that need nothing but one fixed sound. A new event of this kind needs only a row
    // here.
    static const std::unordered_map<Name, GameSoundId> clipSounds(
        {{"PlayShieldDefenseSound", 30101},        {"PlayShieldAttackSound", 30102},
         {"PlayShieldBeHitSound", 30103},          {"PlayEliteTankBornSound", 40201},
         {"PlayEliteTankDeathSound", 40202},       {"PlayEliteTankSkill1Sound", 40203},
         {"PlayEliteTankSkill2Sound", 40204},      {"PlayEliteTankSkill2EndSound", 40205},
         {"PlayBossChainsawShowDownSound", 50101}, {"PlayBossChainsawSawStartSound", 50102},
         {"PlayBossChainsawRoarSound", 50103},     {"PlayBossChainsawDeathSound", 50104},
         {"PlayBossChainsawChopSound", 50105},     {"PlayBossChainsawSpinSound", 50106},
         {"PlayBossChainsawFlyChopSound", 50107},  {"PlayBossChainsawFlyChopDownSound", 50108},
         {"PlayBossChainsawFlameSound", 50109},    {"PlayBossChainsawFireChopSound", 50110},
         {"PlayBossChainsawFireSpinSound", 50111}, {"PlayBossChainsawFireFlyChopSound", 50112},
         {"PlayBossChainsawFireDownSound", 50113}, {"PlayBossChainsawFirePitSound", 50114},
         {"PlayBossChainsawFireChop1Sound", 50115}});
    // The operations are searched before the sounds, so a name in both tables would run only its
    // operation.
    for (const auto& [name, call] : calls) {
        if (name != operation) continue;
        call(*this, values);
        return true;
    }
    if (const auto sound = clipSounds.find(operation); sound != clipSounds.end()) {
        PlaySound(sound->second);
        return true;
    }
    // Names in neither table are left to the base class, whose result tells whether the event was
    // handled.
    return TargetableObject::OnCall(operation, values);
}

}
