/*
 * Applies buffs with a limited duration to heroes and enemies and shows their effects. AddBuff
 * checks the buff's row and its conflicts, creates a Buff and lets OnAdd change attributes, hold
 * statuses and register the visual effect; Update then drives repeated changes and expiry, and
 * OnClear takes the results back. Constant tables map a buff type to its attributes, statuses and
 * effects. Callbacks to the owner can reach the manager again, so cleared buffs stay in the list
 * until m_IterationDepth is back at 0.
 */
#include "game/battle/combat/buffs.h"

#include "engine/app/tables.h"
#include "engine/base/random.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/effects.h"
#include "game/battle/enemies/enemy_data.h"
#include "game/battle/queries.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

#include <cmath>

namespace game {

constexpr GameEffectId WideIceEffect = 40013;
constexpr GameEffectId StrongEnemyEffect = 40015; // effect of COMBAT_EXPERT on enemies: red, like all their marks
constexpr GameSoundId RoseMarkSound = 20204;
constexpr GameSoundId OutstandingSound = 20508;
constexpr GameSoundId FirstFreezeSound = 20406;
constexpr GameSoundId LastFreezeSound = 20408;

using engine::The;
using enum AttributeTypeEnum;

namespace {

// The value by which a number from a buff's BuffFigureList is multiplied. Nothing: the number is used unchanged.
enum class Basis { Nothing, CasterAttack, OwnerMaxHp, OwnerDefense, OtherHeroes, LostHp };

// One attribute that a type of buff changes: by a number from BuffFigureList × Factor × a Basis.
struct Change {
    BuffType Type;
    AttributeTypeEnum Attribute;
    size_t FigureIndex; // index in the BuffFigureList of the buff's row
    float Factor;
    Basis Multiplier = Basis::Nothing;
};

// A type may have several entries and gets the changes of all of them; a type without an entry
// changes no attribute. A figure of 30 with factor -0.01 lowers a multiplier by 0.3. FindBuffRow
// derives from this table how many figures a row needs, so a new entry with a higher FigureIndex
// makes shorter rows invalid.
constexpr Change Changes[] = {
    {BuffType::FROZEN_SLOW, MOVE_SPEED_MULTIPLE, 0, -0.01f},
    {BuffType::COMMON_SLOW, MOVE_SPEED_MULTIPLE, 0, -0.01f},
    {BuffType::BLEED, HP, 0, -0.01f, Basis::CasterAttack},
    {BuffType::BURN, HP, 0, -0.01f, Basis::CasterAttack},
    {BuffType::FIRE_SCORCH, HP, 0, -0.01f, Basis::CasterAttack},
    {BuffType::POISON, HP, 0, -0.01f, Basis::OwnerMaxHp},
    {BuffType::STASIS, HP, 0, -0.01f, Basis::OwnerMaxHp},
    {BuffType::SELF_IGNITION, HP, 0, -0.01f, Basis::OwnerMaxHp},
    {BuffType::REGENERATION, HP, 0, 0.01f, Basis::OwnerMaxHp},
    {BuffType::HOLY_PRAYER, HP, 0, 0.01f, Basis::OwnerMaxHp},
    {BuffType::COMMON_ATTACK_SPEED_UP, ATTACK_SPEED_MULTIPLE, 0, 0.01f},
    {BuffType::COMMON_PERCENT_DAMAGE_REDUCTION, ADD_DAMAGE_MULTIPLE, 0, -0.01f},
    {BuffType::SPIDER_TERRITORY_BOOST, ATTACK_MULTIPLE, 0, 0.01f},
    {BuffType::SPIDER_TERRITORY_BOOST, MOVE_SPEED_MULTIPLE, 1, 0.01f},
    {BuffType::SURVIVAL_EXPERT, ATTACK_MULTIPLE, 0, 0.01f},
    {BuffType::PIERCING_BARRAGE, CRIT_RATE, 0, 1},
    {BuffType::FROZEN_DEFENSE_DOWN, DEFENSE, 0, -0.01f, Basis::OwnerDefense},
    {BuffType::OUTSTANDING, ATTACK_MULTIPLE, 0, 0.01f},
    {BuffType::OUTSTANDING, ATTACK_SPEED_MULTIPLE, 1, 0.01f},
    {BuffType::MOVE_SPEED_UP, MOVE_SPEED_MULTIPLE, 0, 0.01f},
    {BuffType::SELF_ATTACK_SPEED_UP, ATTACK_SPEED_MULTIPLE, 0, 0.01f, Basis::OtherHeroes},
    {BuffType::JUSTICE_PARTNER_1, MAX_HP_MULTIPLE, 0, 0.01f},
    {BuffType::JUSTICE_PARTNER_1, ATTACK_MULTIPLE, 0, 0.01f},
    {BuffType::JUSTICE_PARTNER_1, DEFENSE_MULTIPLE, 0, 0.01f},
    {BuffType::JUSTICE_PARTNER_1, ATTACK_SPEED_MULTIPLE, 0, 0.01f},
    {BuffType::STEADFAST_1, ADD_DAMAGE_MULTIPLE, 0, -0.01f},
    {BuffType::STEADFAST_2, ADD_DAMAGE_MULTIPLE, 0, -0.01f, Basis::LostHp},
    {BuffType::COMBAT_EXPERT, CRIT_RATE, 0, 1},
    {BuffType::COMBAT_EXPERT, CRIT_BOOST, 1, 1},
    {BuffType::RELAX, ATTACK_SPEED_MULTIPLE, 0, 0.01f},
    {BuffType::RALLY_CALL, ATTACK_MULTIPLE, 0, 0.01f},
    {BuffType::NANO_HORMONE, ATTACK_MULTIPLE, 0, 0.01f},
    {BuffType::NANO_HORMONE, ATTACK_SPEED_MULTIPLE, 0, 0.01f},
    {BuffType::MONSTER_MOVE_SPEED_UP, MOVE_SPEED_MULTIPLE, 0, 0.01f},
    {BuffType::MAX_HP_UP, MAX_HP_MULTIPLE, 0, 0.01f},
};

// OnAdd looks in this list by type and in the next one by effect, so a buff can hold one status
// from each.
constexpr std::pair<BuffType, StatusEffect> StatesByType[] = {
    {BuffType::NO_ATTACK, StatusEffect::CannotAttack}, {BuffType::NO_ULTIMATE_SKILL, StatusEffect::CannotCast},
    {BuffType::INVINCIBLE, StatusEffect::Invincible},  {BuffType::MISS_CONTROL, StatusEffect::ImmuneToControl},
    {BuffType::STOP_TIME, StatusEffect::TimeStopped},
};

constexpr std::pair<BuffEffectEnum, StatusEffect> StatesByEffect[] = {
    {BuffEffectEnum::FROZEN, StatusEffect::Frozen},
    {BuffEffectEnum::FROZEN_SLOW, StatusEffect::Slowed},
    {BuffEffectEnum::DIZZINESS, StatusEffect::Dizzy},
    {BuffEffectEnum::BIOCHEMICAL_MARK, StatusEffect::BiochemicalMark},
    {BuffEffectEnum::PARALYSIS, StatusEffect::Paralysed},
};

// A type that is not listed here gets the effect NONE: no visual effect, no storeys and no status
// from StatesByEffect.
constexpr std::pair<BuffType, BuffEffectEnum> Effects[] = {
    {BuffType::FROZEN_SLOW, BuffEffectEnum::FROZEN_SLOW},
    {BuffType::FROZEN, BuffEffectEnum::FROZEN},
    {BuffType::DIZZINESS, BuffEffectEnum::DIZZINESS},
    {BuffType::BLEED, BuffEffectEnum::BLEED},
    {BuffType::BURN, BuffEffectEnum::BURN},
    {BuffType::POISON, BuffEffectEnum::POISON},
    {BuffType::ROSE_MARK, BuffEffectEnum::ROSE_MARK},
    {BuffType::PHANTOM_MARK, BuffEffectEnum::PHANTOM_MARK},
    {BuffType::COMMON_SLOW, BuffEffectEnum::COMMON_SLOW},
    {BuffType::TAUNT, BuffEffectEnum::TAUNT},
    {BuffType::PARALYSIS, BuffEffectEnum::PARALYSIS},
    {BuffType::BIOCHEMICAL_MARK, BuffEffectEnum::BIOCHEMICAL_MARK},
    {BuffType::SELF_IGNITION, BuffEffectEnum::SELF_IGNITION},
    {BuffType::OUTSTANDING, BuffEffectEnum::OUTSTANDING},
    {BuffType::MOVE_SPEED_UP, BuffEffectEnum::MOVE_SPEED_UP},
    {BuffType::COMBAT_EXPERT, BuffEffectEnum::COMBAT_EXPERT},
    {BuffType::RADIANT_NOVA, BuffEffectEnum::RADIANT_NOVA},
    {BuffType::RELAX, BuffEffectEnum::RELAX},
    {BuffType::NANO_HORMONE, BuffEffectEnum::NANO_HORMONE},
    {BuffType::SPIDER_TERRITORY_BOOST, BuffEffectEnum::SPIDER_TERRITORY_BOOST},
};

// For effects with levels, the number is a base to which the level is added. An effect without an
// entry gets id 0 and stays invisible, but its buffs are still counted.
constexpr std::pair<BuffEffectEnum, int> EffectIds[] = {
    {BuffEffectEnum::BLEED, 40003},
    {BuffEffectEnum::FROZEN, 40001},
    {BuffEffectEnum::ROSE_MARK, 100205},
    {BuffEffectEnum::PHANTOM_MARK, 40004},
    {BuffEffectEnum::COMMON_SLOW, 40005},
    {BuffEffectEnum::BURN, 40006},
    {BuffEffectEnum::DIZZINESS, 40007},
    {BuffEffectEnum::POISON, 40008},
    {BuffEffectEnum::MOVE_SPEED_UP, 40009},
    {BuffEffectEnum::TAUNT, 40010},
    {BuffEffectEnum::STASIS, 40003},
    {BuffEffectEnum::NANO_HORMONE, 101903},
    {BuffEffectEnum::COMBAT_EXPERT, 100915},
    {BuffEffectEnum::OUTSTANDING, 100506},
    {BuffEffectEnum::OUTSTANDING_2, 100506},
    {BuffEffectEnum::SELF_IGNITION, 300203},
    {BuffEffectEnum::SPIDER_TERRITORY_BOOST, 40011},
    {BuffEffectEnum::PARALYSIS, 40014},
};

// Searches from the front and returns the first match, or the fallback if the key is not listed.
template <class K, class V, size_t N>
V Find(const std::pair<K, V> (&list)[N], K key, V fallback)
{
    for (const auto& [listedKey, value] : list) {
        if (listedKey == key) return value;
    }
    return fallback;
}

// For these types AddBuff creates a further Buff on every call; other types run once per owner at
// most.
bool CanStack(BuffType type)
{
    return type == BuffType::ROSE_MARK || type == BuffType::OUTSTANDING || type == BuffType::OUTSTANDING_2;
}
bool HasLevels(BuffEffectEnum effect)
{
    return effect == BuffEffectEnum::ROSE_MARK || effect == BuffEffectEnum::OUTSTANDING ||
           effect == BuffEffectEnum::OUTSTANDING_2;
}

// The column may hold the name of a category or its number; the name is tried first.
BuffCategory ReadCategory(const std::string& text)
{
    if (const auto category = engine::FromName<BuffCategory>(text)) return *category;
    return BuffCategory(engine::ToInt(text));
}

float BasisValue(Basis basis, const TargetableObject& owner, const TargetableObject* caster)
{
    switch (basis) {
    // The caster may be gone while the buff still runs; the change is then 0.
    case Basis::CasterAttack: return caster ? caster->GetAttributes().FinalAttr().Get(ATTACK) : 0;
    case Basis::OwnerMaxHp: return owner.GetAttributes().GetMaxHP();
    case Basis::OwnerDefense: return owner.GetAttributes().GetDefense();
    // The owner does not count: with three living heroes, the figure is multiplied by 2.
    case Basis::OtherHeroes: return float(AliveHeroCount() - 1);
    // Counts lost HP in units of 10%, including fractions. At 65% HP the result is 3.5, so a
    // figure of 4 with factor -0.01 gives -0.14.
    case Basis::LostHp: return (1 - owner.HpRatio()) / 0.1f;
    default: return 1;
    }
}

}

// ---- Buff

Buff::Buff(TargetableObject* caster, TargetableObject& owner, int buffId, float addTime)
    : m_Caster(caster), m_Owner(owner), m_BaseData(GetDRBuff(buffId)),
      m_EffectType(BuffUtility::GetBuffEffectByBuffType(m_BaseData.BuffType)),
      m_Category(ReadCategory(m_BaseData.BuffCategory)), m_AddTime(addTime),
      m_AttributeChange(owner.GetAttributes(), &Attributes::BuffAttr)
{}

BuffType Buff::Type() const { return m_BaseData.BuffType; }

void Buff::OnAdd()
{
    // The effect is counted before OnAddBuff is called, so the owner can already read the new
    // storey there.
    m_Owner.Buffs().AddBuffEffect(m_EffectType);
    AddAttr();
    // StatusEffect::Count stands for "not in the list", here and in the next lookup.
    if (const StatusEffect status = Find(StatesByType, Type(), StatusEffect::Count); status != StatusEffect::Count)
        m_TypeStatus = m_Owner.Hold(status);
    if (const StatusEffect status = Find(StatesByEffect, m_EffectType, StatusEffect::Count);
        status != StatusEffect::Count)
        m_EffectStatus = m_Owner.Hold(status);
    m_Owner.OnAddBuff(Type(), m_EffectType);
}

// Runs once when the buff is added and again after each BuffDot interval.
void Buff::AddAttr()
{
    for (const Change& change : Changes) {
        if (change.Type != Type()) continue;
        // at() finds its figure because AddBuff accepts only rows that FindBuffRow has checked
        // against Changes.
        float value = m_BaseData.BuffFigureList.at(change.FigureIndex) * change.Factor *
                      BasisValue(change.Multiplier, m_Owner, m_Caster.Get());
        // Negative changes are skipped for owners that do not accept debuffs, while positive
        // changes in the same buff still apply.
        if (!m_Owner.IsCanValidDeBuff() && value < 0) continue;
        // A loss that would leave less than 1 HP is dropped as a whole, not reduced, while
        // IsCanChangeState() is true. With 5 HP left, a tick of -6 does nothing.
        if (change.Attribute == HP && float(m_Owner.CurHp()) + value < 1 && m_Owner.IsCanChangeState()) continue;
        // HP changes go straight to the attributes and are not recorded in m_AttributeChange, so
        // the end of the buff does not give them back. The owner is told the value that ChangeHP
        // returns.
        if (change.Attribute == HP)
            value = m_Owner.GetAttributes().ChangeHP(value, &Attributes::BuffAttr);
        else
            m_AttributeChange.Add(change.Attribute, value);
        m_Owner.OnBuffAttrChange(change.Attribute, value);
    }
}

void Buff::OnUpdate(float elapsed)
{
    if (m_IsCleared) return;
    if (m_BaseData.BuffDot > 0) {
        m_IntervalTime += elapsed;
        // The counter starts again at 0. With a BuffDot of 0.5 and updates of 0.2 s, the changes
        // come at 0.6 s, 1.2 s and so on. A BuffDot of 0 means no repetition.
        if (m_IntervalTime > m_BaseData.BuffDot) {
            m_IntervalTime = 0;
            AddAttr();
            // AddAttr can lead to the removal of this very buff, for example through the owner's
            // reaction. Going on could call OnClear a second time and lower the effect's count
            // twice.
            if (m_IsCleared) return;
        }
    }
    m_Time += elapsed;
    if (m_Time > m_BaseData.BuffSec + m_AddTime) OnClear();
}

// The flag is set first, so lookups made from the callbacks below no longer find this buff. The
// object stays in the manager's list until EraseCleared drops it. This must run once per buff,
// since RemoveBuffEffect lowers a shared count.
void Buff::OnClear()
{
    m_IsCleared = true;
    m_Owner.Buffs().RemoveBuffEffect(m_EffectType);
    m_AttributeChange.End();
    m_TypeStatus.End();
    m_EffectStatus.End();
    m_Owner.OnRemoveBuff(Type(), m_EffectType);
}

// ---- BattleBuffManager

bool BattleBuffManager::IsExclusive(const DRBuff& buff) const
{
    // Despite the method's name, true means that the buff may be added: none of the types listed
    // before the first 0 is active on the owner.
    for (const int type : buff.BuffExclusiveList) {
        if (type == 0) return true; // a buff type of 0 marks the end of the list
        if (HasBuff(BuffType(type))) return false;
    }
    return true;
}

void BattleBuffManager::AddBuff(TargetableObject* caster, int buffId, float addTime)
{
    const DRBuff* row = BuffUtility::FindBuffRow(buffId);
    if (!row || !IsExclusive(*row)) return;
    // A running buff of the same type, even with another id, is kept and just has its time reset.
    // The new caster and addTime are not used in that case.
    if (Buff* running = CanStack(row->BuffType) ? nullptr : GetBuff(row->BuffType)) return running->RestTime();
    // The list stores pointers, so this reference stays valid if OnAdd leads to further buffs and
    // the vector grows.
    Buff& buff = *m_BuffList.emplace_back(std::make_unique<Buff>(caster, m_Owner, buffId, addTime));
    // While the depth is above 0, nested calls erase nothing, so the buff survives its own OnAdd
    // even if it is cleared there.
    ++m_IterationDepth;
    buff.OnAdd();
    --m_IterationDepth;
    EraseCleared();
}

void BattleBuffManager::Update(float elapsed)
{
    ++m_IterationDepth;
    // The count is read once, so buffs added during the loop get their first update in the next
    // call. Indices stay valid when the vector grows, and nothing is erased before the loop ends.
    for (size_t i = 0, count = m_BuffList.size(); i < count; ++i) m_BuffList[i]->OnUpdate(elapsed);
    --m_IterationDepth;
    EraseCleared();
}

void BattleBuffManager::EraseCleared()
{
    // Nested calls leave the erasing to the outermost one, which reaches depth 0.
    if (m_IterationDepth == 0) std::erase_if(m_BuffList, [](const auto& buff) { return buff->IsCleared(); });
}

// Clears at most one buff, the oldest match in the list. Of several stacked buffs, one call
// therefore removes a single one.
template <class F>
void BattleBuffManager::ClearFirst(F matches)
{
    for (size_t i = 0; i < m_BuffList.size(); ++i) {
        if (m_BuffList[i]->IsCleared() || !matches(*m_BuffList[i])) continue;
        ++m_IterationDepth;
        m_BuffList[i]->OnClear();
        --m_IterationDepth;
        return EraseCleared();
    }
}

void BattleBuffManager::RemoveBuff(int buffId)
{
    ClearFirst([&](const Buff& buff) { return buff.BaseData().Id == buffId; });
}

void BattleBuffManager::RemoveBuff(BuffType type)
{
    ClearFirst([&](const Buff& buff) { return buff.Type() == type; });
}

// In contrast to the other two overloads, this clears every running buff of the category, but not
// those that callbacks add during the loop.
void BattleBuffManager::RemoveBuff(BuffCategory category)
{
    ++m_IterationDepth;
    for (size_t i = 0, count = m_BuffList.size(); i < count; ++i) {
        if (!m_BuffList[i]->IsCleared() && m_BuffList[i]->Category() == category) m_BuffList[i]->OnClear();
    }
    --m_IterationDepth;
    EraseCleared();
}

// Drops the buffs without OnClear: the owner gets no OnRemoveBuff calls, and attribute changes are
// made permanent instead of being ended. Visual effects are removed directly, since
// RemoveBuffEffect does not run for them.
void BattleBuffManager::Clear()
{
    for (auto& [effect, shown] : m_VisibleEffects) {
        // The effect manager may already be gone when a battle is torn down, so its presence is
        // checked first.
        if (shown.EntityId && engine::Has<EffectManager>()) The<EffectManager>().RemoveGameEffect(shown.EntityId);
    }
    m_VisibleEffects.clear();
    for (const auto& buff : m_BuffList) {
        buff->m_IsCleared = true;
        buff->m_AttributeChange.MakePermanent();
    }
    EraseCleared();
}

Buff* BattleBuffManager::GetBuff(BuffType type) const
{
    for (const auto& buff : m_BuffList) {
        // Cleared buffs can still be in the list during an iteration and must not be found.
        if (!buff->IsCleared() && buff->Type() == type) return buff.get();
    }
    return nullptr;
}

// The pointers belong to the manager and become invalid when their buffs are erased, so they must
// not be kept across updates or removals.
std::vector<Buff*> BattleBuffManager::GetAllBuffCategory(BuffCategory category) const
{
    std::vector<Buff*> found;
    for (const auto& buff : m_BuffList) {
        if (!buff->IsCleared() && buff->Category() == category) found.push_back(buff.get());
    }
    return found;
}

void BattleBuffManager::ResetBuffTime(BuffType type)
{
    if (Buff* buff = GetBuff(type)) buff->RestTime();
}

// FROZEN and DIZZINESS exclude each other; other pairs of types may run together.
bool BattleBuffManager::CheckCoexist(BuffType type) const
{
    return !(type == BuffType::FROZEN && HasBuff(BuffType::DIZZINESS)) &&
           !(type == BuffType::DIZZINESS && HasBuff(BuffType::FROZEN));
}

void BattleBuffManager::WeedOutBuff(const DRBuff& buff)
{
    // A leading 0 marks an empty list.
    if (buff.BuffWeedOutList.empty() || buff.BuffWeedOutList.front() == 0) return;
    // The inner loop is needed because RemoveBuff clears one buff per call, while stacked types
    // can have many.
    for (const int type : buff.BuffWeedOutList) {
        while (HasBuff(BuffType(type))) RemoveBuff(BuffType(type));
    }
}

bool BattleBuffManager::IsCanMultipleBuff(BuffType type) { return CanStack(type); }

// Raises the count without adding a buff and without changing the visual effect. Nothing happens
// if the effect is not registered on the owner.
void BattleBuffManager::AddBuffStorey(BuffEffectEnum effect)
{
    if (const auto shown = m_VisibleEffects.find(effect); shown != m_VisibleEffects.end()) ++shown->second.Count;
}

// ProDamageBuff reads the storeys of ROSE_MARK here to scale its bonus damage.
int BattleBuffManager::GetBuffEffectStorey(BuffEffectEnum effect) const
{
    const auto shown = m_VisibleEffects.find(effect);
    return shown == m_VisibleEffects.end() ? 0 : shown->second.Count;
}

// Counts the buffs per effect, so that they share one visual effect. The first creates it; further
// ones change it if the effect has levels.
void BattleBuffManager::AddBuffEffect(BuffEffectEnum effect)
{
    if (effect == BuffEffectEnum::NONE) return;
    VisibleEffect& shown = m_VisibleEffects[effect];
    ++shown.Count;
    const bool isOutstanding = effect == BuffEffectEnum::OUTSTANDING || effect == BuffEffectEnum::OUTSTANDING_2;
    if (shown.EntityId == 0) {
        // OUTSTANDING effects begin at level 0. ROSE_MARK begins at level 1, which gives effect id
        // 100205 + 1 = 100206.
        shown.EntityId = BuffUtility::AddBuffEffect(effect, isOutstanding ? 0 : 1, m_Owner);
    } else if (effect == BuffEffectEnum::ROSE_MARK) {
        // The second mark shows level 2, the third and later ones level 3.
        if (shown.Count >= 2) ReplaceEffect(effect, std::min(shown.Count, 3), RoseMarkSound);
    } else if (isOutstanding) {
        // OUTSTANDING reaches level 1 at 10 buffs, level 2 at 20 and level 3 at 30; OUTSTANDING_2
        // needs 20, 40 and 60.
        const int level = std::min(shown.Count / (effect == BuffEffectEnum::OUTSTANDING ? 10 : 20), 3);
        // From 11 to 19 OUTSTANDING buffs the level stays 1, so the effect is not rebuilt and the
        // sound does not play again.
        if (level == 0 || level == m_LastLevel) return;
        m_LastLevel = level;
        ReplaceEffect(effect, level, OutstandingSound);
    }
}

void BattleBuffManager::ReplaceEffect(BuffEffectEnum effect, int level, int soundId)
{
    VisibleEffect& shown = m_VisibleEffects[effect];
    The<EffectManager>().RemoveGameEffect(shown.EntityId);
    // The new entity id must be stored, because RemoveBuffEffect and Clear use it to remove the
    // effect.
    shown.EntityId = BuffUtility::AddBuffEffect(effect, level, m_Owner);
    PlayGameSound(soundId);
}

void BattleBuffManager::RemoveBuffEffect(BuffEffectEnum effect)
{
    const auto shown = m_VisibleEffects.find(effect);
    // The visual effect remains until the count reaches 0. NONE is not registered, so buffs
    // without an effect leave here.
    if (shown == m_VisibleEffects.end() || --shown->second.Count > 0) return;
    if (shown->second.EntityId) The<EffectManager>().RemoveGameEffect(shown->second.EntityId);
    m_VisibleEffects.erase(shown);
}

// Returns a row only if its figures suffice for the code that reads them, so callers can use at()
// on them. Id 0 means "no buff" and gives null without a message; a missing or too short row gives
// null and is logged.
const DRBuff* BuffUtility::FindBuffRow(int buffId)
{
    if (buffId == 0) return nullptr;
    const DRBuff* row = engine::Rows<DRBuff>().Find(buffId);
    if (!row) {
        LogOnce(engine::Level::Error, DRBuff::Missing, buffId);
        return nullptr;
    }
    // COLD_PURSUIT, ROSE_MARK and PHANTOM_MARK need at least one value in BuffFigureList, which skills and shots
    // read. `Changes` defines how many values other types need.
    size_t needed = row->BuffType == BuffType::COLD_PURSUIT || row->BuffType == BuffType::ROSE_MARK ||
                    row->BuffType == BuffType::PHANTOM_MARK;
    for (const Change& change : Changes) {
        // An index of 1 needs two values: OUTSTANDING reads figures 0 and 1, so its rows must have
        // at least 2.
        if (change.Type == row->BuffType) needed = std::max(needed, change.FigureIndex + 1);
    }
    if (row->BuffFigureList.size() >= needed) return row;
    // The size of the list is also the index of the first missing value: a list with one figure
    // lacks value 1.
    LogOnce(engine::Level::Error, "Buff {0}: BuffFigureList has no value {1}", buffId, row->BuffFigureList.size());
    return nullptr;
}

// ---- Visual effects

BuffDatas BuffUtility::GetBuffDataList(std::span<const int> buffIds, TargetableObject* caster)
{
    BuffDatas list;
    for (const int id : buffIds) {
        // Ids below 1 are placeholders for "no buff" and are left out.
        if (id >= 1) list.push_back({id, caster, 0});
    }
    return list;
}

BuffEffectEnum BuffUtility::GetBuffEffectByBuffType(BuffType type)
{
    return Find(Effects, type, BuffEffectEnum::NONE);
}

int BuffUtility::GetEffectIdByBuffEffectType(BuffEffectEnum effect, int storey)
{
    const int id = Find(EffectIds, effect, 0);
    // OUTSTANDING at level 2 gives 100506 + 2 = 100508, while BLEED gives 40003 for any storey.
    return HasLevels(effect) ? id + storey : id;
}

namespace {
int EffectIdOnEnemy(BuffEffectEnum effect, const EnemyData& enemy, int defaultId)
{
    if (effect == BuffEffectEnum::COMBAT_EXPERT) return StrongEnemyEffect;
    const bool isWide = enemy.ClassName.ends_with("_DustSpider");
    return effect == BuffEffectEnum::FROZEN && isWide ? WideIceEffect : defaultId;
}
}

// Returns the entity id of the new effect, or 0 if there is nothing to show. The caller must keep
// the id, because the effect has no end of its own and has to be removed by it.
int BuffUtility::AddBuffEffect(BuffEffectEnum effect, int storey, TargetableObject& parent)
{
    int id = GetEffectIdByBuffEffectType(effect, storey);
    // The type of the object data tells enemies from heroes; enemies may get a different effect
    // id.
    if (const auto* enemy = dynamic_cast<const EnemyData*>(&parent.GetObjectData()))
        id = EffectIdOnEnemy(effect, *enemy, id);
    if (id < 1) return 0;
    auto data = engine::MakePooled<GameEffectData>(id);
    // The effect is scaled with the shape of its owner, so it fits large and small targets.
    data->Scale = engine::Vec3{1, 1, 1} * parent.ShapeFactor();
    if (effect == BuffEffectEnum::COMMON_SLOW) data->ResetRotation = engine::Euler(parent.Object().Forward());
    auto* role = dynamic_cast<RoleBase*>(&parent);
    data->SetParent(parent, role ? &role->GetRoleAngleGameObj() : nullptr); // the effect turns with the hero
    data->IsResetPositionAndRotation = true;
    data->LifeTime = GameEffectData::Endless;
    data->Name = engine::FormatWithoutCopy("BuffEffect_{0}_{1}", id, data->Id);
    const int entityId = The<EffectManager>().AddGameEffect(data);
    if (effect == BuffEffectEnum::FROZEN)
        PlayGameSound(The<engine::VisualRandom>().Int(FirstFreezeSound, LastFreezeSound));
    return entityId;
}

}
