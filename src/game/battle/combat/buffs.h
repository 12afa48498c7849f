#pragma once
#include "game/battle/actors/targetable_object.h"

#include <span>

namespace game {

struct DRBuff;
enum class BuffCategory;

// One running buff.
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
    void AddAttr(); // one application
    void RestTime() { m_Time = 0; }

    engine::Ref<TargetableObject> m_Caster;
    TargetableObject& m_Owner;
    const DRBuff& m_BaseData;
    BuffEffectEnum m_EffectType;
    BuffCategory m_Category;
    float m_Time = 0, m_IntervalTime = 0, m_AddTime;
    bool m_IsCleared = false;
    AttributeChange m_Given; // taken back at the end; health that was lost or healed is not part of it
    HeldState m_ByType, m_ByEffect;
    friend class BattleBuffManager;
};

// The buffs on one fighter, and one effect for each look that they have.
class BattleBuffManager : public engine::Pooled {
public:
    explicit BattleBuffManager(TargetableObject& owner) : m_Owner(owner) {}
    ~BattleBuffManager() { Clear(); }

    // Refused while an excluding type runs; renews the time of its own type unless that stacks.
    void AddBuff(TargetableObject* caster, int buffId, float addTime);
    void Update(float elapsed);
    void RemoveBuff(int buffId); // the first of that id, as of that type
    void RemoveBuff(BuffType type);
    void RemoveBuff(BuffCategory category); // all
    void Clear();                           // on death and hide: dropped without an end of their own

    bool HasBuff(BuffType type) const { return GetBuff(type) != nullptr; }
    Buff* GetBuff(BuffType type) const;
    std::vector<Buff*> GetAllBuffCategory(BuffCategory category) const;
    void ResetBuffTime(BuffType type);
    bool CheckCoexist(BuffType type) const; // ice and a stun keep each other off
    void WeedOutBuff(const DRBuff& buff);   // ends what its row weeds out
    static bool IsCanMultipleBuff(BuffType type);
    void AddBuffStorey(BuffEffectEnum effect);            // counts one more of those that run
    int GetBuffEffectStorey(BuffEffectEnum effect) const; // how many run; 0 when none did
    bool HasBuffEffect(BuffEffectEnum effect) const { return GetBuffEffectStorey(effect) > 0; }

private:
    struct Look {
        int Count = 0;
        int EntityId = 0; // of the effect that is shown
    };
    bool IsExclusive(const DRBuff& buff) const; // nothing that runs keeps it off
    void AddBuffEffect(BuffEffectEnum effect);
    void RemoveBuffEffect(BuffEffectEnum effect);
    void ShowAgain(BuffEffectEnum effect, int level, int soundId);
    void Sweep();
    template <class F>
    void EndFirst(F is);

    TargetableObject& m_Owner;
    engine::PooledVector<std::unique_ptr<Buff>> m_BuffList;
    engine::PooledSorted<BuffEffectEnum, Look> m_Looks;
    int m_LastLevel = 0; // of the outstanding marks
    int m_Walking = 0;   // a tick may kill the owner, which clears the list
    friend class Buff;
};

namespace BuffUtility {

const DRBuff* FindBuff(int buffId); // none, and told once, when its row is missing or says too little
// Skips ids below 1.
BuffDatas GetBuffDataList(std::span<const int> buffIds, TargetableObject* caster);
BuffEffectEnum GetBuffEffectByBuffType(BuffType type);
int GetEffectIdByBuffEffectType(BuffEffectEnum effect, int storey);             // 0: it has no look
int AddBuffEffect(BuffEffectEnum effect, int storey, TargetableObject& parent); // the effect's entity; 0: none

}

}
