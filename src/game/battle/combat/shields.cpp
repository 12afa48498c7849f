/*
 * Keeps the shields of one fighter, lets them absorb damage and shows an effect for some types. A
 * shield that damage breaks reacts at once in ShieldBroken, but its entry stays in the list with
 * strength 0 until the next Update erases it. The running effects are stored by shield type, apart
 * from the shields, so an effect can end before its entry does.
 */
#include "game/battle/combat/shields.h"

#include "engine/base/services.h"
#include "game/battle/actors/targetable_object.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/exact_share.h"
#include "game/core/sounds.h"

namespace game {

constexpr GameEffectId IceShieldBreaksEffect = 100406;
constexpr GameEffectId HealingShieldBreaksEffect = 101906;
constexpr GameSoundId IceShieldBreaksSound = 20405;

using engine::The;

namespace {
// A result of 0 means that the type has no effect. Such a type gets no entry in m_Effects, so
// ShieldRemove is not called for it.
int EffectOf(ShieldTypeEnum type)
{
    switch (type) {
    case ShieldTypeEnum::FROST: return 100405;
    case ShieldTypeEnum::DARIC: return 100109;
    case ShieldTypeEnum::JESSYCA: return 101905;
    default: return 0;
    }
}
}

ShieldData ShieldData::CopySelf() const
{
    ShieldData copy = *this;
    copy.damage = damage->CopySelf();
    return copy;
}

void ShieldManager::AddShield(const ShieldData& shield)
{
    const auto existing = std::find_if(m_Shields.begin(), m_Shields.end(),
                                       [&](const ShieldData& one) { return one.type == shield.type; });
    if (existing == m_Shields.end()) {
        m_Shields.push_back(shield);
    } else if (existing->number < shield.number) {
        // With 80 left, a new shield of 120 raises the strength to 120, and one of 50 changes
        // nothing. Age, duration, decay values and numberMax remain those of the first shield.
        existing->number = shield.number;
        existing->damage = shield.damage;
    }
    Show(shield.type);
}

void ShieldManager::Show(ShieldTypeEnum type)
{
    const int effect = EffectOf(type);
    if (effect == 0) return;
    auto data = engine::MakePooled<GameEffectData>(effect);
    data->Name = engine::FormatWithoutCopy("ShieldEffect_{0}", effect);
    data->SetParent(m_Owner);
    data->IsResetPositionAndRotation = true;
    data->LifeTime = GameEffectData::Endless;
    int& shown = m_Effects[type];
    // Replaces the effect of this type without going through RemoveEffect, so ShieldRemove is not
    // called when a shield is merely renewed.
    The<EffectManager>().RemoveGameEffect(shown);
    shown = The<EffectManager>().AddGameEffect(data);
}

void ShieldManager::RemoveEffect(ShieldTypeEnum type)
{
    const auto shown = m_Effects.find(type);
    if (shown == m_Effects.end()) return;
    The<EffectManager>().RemoveGameEffect(shown->second);
    // The entry is erased before the callback runs. A second call for the same type then returns
    // early, which matters because both ShieldBroken and Update call this for a broken shield.
    m_Effects.erase(shown);
    if (ShieldRemove) ShieldRemove(type);
}

// Spends the shields in list order. With shields of 30 and 50, damage of 60 breaks the first,
// leaves 20 in the second and returns 0.
int ShieldManager::ConsumeShield(int damage)
{
    // Uses an index, because a breaking shield can deal damage, and the reaction to that may call this function
    // again.
    for (size_t i = 0; i < m_Shields.size() && damage > 0; ++i) {
        const int remaining = m_Shields[i].number;
        if (remaining <= 0) continue;
        // The new strength is stored before ShieldBroken runs, so a nested call finds 0 here and
        // skips this shield.
        m_Shields[i].number = std::max(remaining - damage, 0);
        damage = std::max(damage - remaining, 0);
        if (m_Shields[i].number == 0) ShieldBroken(m_Shields[i]);
    }
    return damage;
}

// Takes the shield by value, because the reactions below may change m_Shields while this function
// still reads it.
void ShieldManager::ShieldBroken(ShieldData shield)
{
    RemoveEffect(shield.type);
    if (shield.type == ShieldTypeEnum::JESSYCA && shield.brokenAddHp >= 1) m_Owner.AddHP(shield.brokenAddHp);
    if (shield.type != ShieldTypeEnum::FROST || shield.damage->Damage < 1) return;
    const engine::Vec3 centre = m_Owner.Object().Position();
    for (TargetableObject* target :
         FindTargets(Sphere{centre, shield.damage->BoomRaduis}, Constant::Layer::MonsterLayerMask))
        target->ApplyDamage(shield.damage);
    The<EffectManager>().AddGameEffect(IceShieldBreaksEffect, 3, centre);
    PlayGameSound(IceShieldBreaksSound);
}

// Ages the shields and erases those that are used up or too old. The index advances only past a
// shield that stays, because erasing moves the next one into its place.
void ShieldManager::Update(float elapsed)
{
    for (size_t i = 0; i < m_Shields.size();) {
        ShieldData& shield = m_Shields[i];
        if (shield.type == ShieldTypeEnum::DECAY) {
            shield.decayIntervalTimer += elapsed;
            if (shield.decayInterval <= shield.decayIntervalTimer) {
                shield.decayIntervalTimer = 0;
                // The loss is a share of the initial strength, so it stays equal from step to
                // step: 10 percent of 200 takes 20 each time.
                shield.number -= ShareOf(shield.decayIntervalValue * 0.01, shield.numberMax);
            }
        }
        if (shield.lifeDuration > 0) shield.lifeTimer += elapsed;
        if (shield.number >= 1 && (shield.lifeDuration <= 0 || shield.lifeTimer < shield.lifeDuration)) {
            ++i;
            continue;
        }
        // Copied first, because after the erase the reference no longer denotes this shield.
        const ShieldTypeEnum type = shield.type;
        m_Shields.erase(m_Shields.begin() + std::ptrdiff_t(i));
        RemoveEffect(type);
        // This effect appears whether the shield broke or its time ran out, while ShieldBroken
        // gives the HP only after a break by damage.
        if (type == ShieldTypeEnum::JESSYCA)
            The<EffectManager>().AddGameEffect(HealingShieldBreaksEffect, 2, m_Owner);
    }
}

void ShieldManager::Clear()
{
    m_Shields.clear();
    // The map is emptied before the loop, which works on the old contents. The effect manager may
    // already be gone at this point, hence the test inside. ShieldRemove is not called.
    for (const auto& [type, effect] : std::exchange(m_Effects, {})) {
        if (engine::Has<EffectManager>()) The<EffectManager>().RemoveGameEffect(effect);
    }
}

// The pointer leads into m_Shields, so use it before the next AddShield, Update or Clear. A broken
// shield is still found until Update erases it.
const ShieldData* ShieldManager::GetShield(ShieldTypeEnum type) const
{
    for (const ShieldData& shield : m_Shields) {
        if (shield.type == type) return &shield;
    }
    return nullptr;
}

int ShieldManager::GetShield() const
{
    int sum = 0;
    for (const ShieldData& shield : m_Shields) sum += shield.number;
    return sum;
}

}
