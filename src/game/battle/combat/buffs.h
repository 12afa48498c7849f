#pragma once
#include "game/battle/actors/targetable_object.h"

#include <span>

namespace game {

struct DRBuff;
enum class BuffCategory;

// One active buff of a fighter.
class Buff : public engine::Pooled {
public:
    Buff(TargetableObject* caster, TargetableObject& owner, int buffId, float addTime);

    const DRBuff& BaseData() const { return m_BaseData; }
    game::BuffType Type() const;
    BuffCategory Category() const { return m_Category; }
    bool IsCleared() const { return m_IsCleared; }

private:
    void OnAdd();
    void OnUpdate(float elapsed);
    void OnClear();
    void AddAttr(); // applies the buff's changes once; periodic buffs call it repeatedly
    void RestTime() { m_Time = 0; }

    engine::Ref<TargetableObject> m_Caster;
    TargetableObject& m_Owner;
    const DRBuff& m_BaseData;
    BuffEffectEnum m_EffectType;
    BuffCategory m_Category;
    float m_Time = 0, m_IntervalTime = 0, m_AddTime;
    bool m_IsCleared = false;
    AttributeChange m_AttributeChange; // changes by this buff, reverted when it ends; changes of HP are not included
    StatusHold m_TypeStatus, m_EffectStatus;
    friend class BattleBuffManager;
};

// The active buffs of one fighter. Buffs with the same BuffEffectEnum share one visual effect.
class BattleBuffManager : public engine::Pooled {
public:
    explicit BattleBuffManager(TargetableObject& owner) : m_Owner(owner) {}
    ~BattleBuffManager() { Clear(); }

    // Does nothing while a buff of an excluding type is active. If a buff of the same type is active, this only
    // restarts its time, unless the type stacks.
    void AddBuff(TargetableObject* caster, int buffId, float addTime);
    void Update(float elapsed);
    void RemoveBuff(int buffId);            // removes the first buff with this id
    void RemoveBuff(BuffType type);         // removes the first buff of this type
    void RemoveBuff(BuffCategory category); // removes all buffs of this category
    void Clear(); // removes a dead or hidden fighter's buffs without OnRemoveBuff; changed attributes stay changed

    bool HasBuff(BuffType type) const { return GetBuff(type) != nullptr; }
    Buff* GetBuff(BuffType type) const;
    std::vector<Buff*> GetAllBuffCategory(BuffCategory category) const;
    void ResetBuffTime(BuffType type);
    bool CheckCoexist(BuffType type) const; // false: a FROZEN buff prevents DIZZINESS, or the reverse
    void WeedOutBuff(const DRBuff& buff);   // removes all buffs of the types in its BuffWeedOutList
    static bool IsCanMultipleBuff(BuffType type);
    void AddBuffStorey(BuffEffectEnum effect);            // adds 1 to the number of active buffs with this effect
    int GetBuffEffectStorey(BuffEffectEnum effect) const; // number of active buffs with this effect
    bool HasBuffEffect(BuffEffectEnum effect) const { return GetBuffEffectStorey(effect) > 0; }

private:
    struct VisibleEffect {
        int Count = 0;
        int EntityId = 0; // id of the visual effect's entity; 0: no effect shown
    };
    bool IsExclusive(const DRBuff& buff) const; // true, despite the name: no active buff prevents adding `buff`
    void AddBuffEffect(BuffEffectEnum effect);
    void RemoveBuffEffect(BuffEffectEnum effect);
    void ReplaceEffect(BuffEffectEnum effect, int level, int soundId);
    void EraseCleared();
    template <class F>
    void ClearFirst(F is);

    TargetableObject& m_Owner;
    engine::PooledVector<std::unique_ptr<Buff>> m_BuffList;
    engine::PooledSortedMap<BuffEffectEnum, VisibleEffect> m_VisibleEffects;
    int m_LastLevel = 0;      // last level shown for OUTSTANDING buffs, 1–3
    int m_IterationDepth = 0; // above 0: a loop uses m_BuffList, so no buff may be erased from it yet
    friend class Buff;
};

namespace BuffUtility {

const DRBuff* FindBuffRow(int buffId); // null: buffId 0, no such row, or too few numbers in the row
// Returns one entry per buff; skips ids below 1.
BuffDatas GetBuffDataList(std::span<const int> buffIds, TargetableObject* caster);
BuffEffectEnum GetBuffEffectByBuffType(BuffType type);
int GetEffectIdByBuffEffectType(BuffEffectEnum effect, int storey); // returns 0 if the buff has no visible effect
// Shows the effect of a buff on a fighter and returns the id of its entity. 0: nothing to show.
int AddBuffEffect(BuffEffectEnum effect, int storey, TargetableObject& parent);

}

}
