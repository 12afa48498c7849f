#pragma once
#include "game/battle/population/born_places.h"
#include "game/battle/population/i_battle_enemy_manager.h"
#include "game/core/enums/fighting.h"

#include <functional>

namespace game {

struct BattleEnemyDeadResponseEventArgs;
struct SaveMonsterBornInfo;

// Lets enemies in, wakes them, knows who is there and who fell. Each mode adds when they come and what their number
// means.
class BattleEnemyManagerBase : public IBattleEnemyManager {
public:
    BattleEnemyManagerBase() = default;
    void Init(); // in the battle's scene: reads its born points, takes in whoever appears

    int TargetEnemyNumber() const override { return 0; }
    void SetTargetEnemyNumber(int) override {}

    void CreateSingleEnemy(std::shared_ptr<EnemyData> enemyData) override;
    bool AddEnemy(Enemy* enemy) override;
    bool RemoveEnemy(int entityId) override; // false: it was not awake, or does not count
    void ClearAllActiveEnemy() override;

    Enemies GetEnemyBySight(const Vec3& center, float sight) const override;
    Enemies GetValidEnemyBySight(const Vec3& center, float sight) const override;
    int GetValidEnemyBySightCount(const Vec3& center, float sight) const override;
    bool IsFindActiveEnemyBySight(const Vec3& center, float sight) const override;
    Enemies GetAllEnemy() const override;
    GuidePoints GetEnemyPoints(std::initializer_list<EnemyType> enemyTypes) const; // the three nearest to the leader
    int GetActivatedEnemyNumber() const override { return int(m_ActivedEnemyList.size()); }
    const std::vector<Vec3>& GetEnemyBornPointUsableList() const override { return m_Places.Usable(); }

    const BornPlaces& Places() const { return m_Places; }
    void InitConfigBornPoint(const std::vector<SaveMonsterBornInfo>& bornList);
    void ActivationEnemyAll() { ActivationEnemy(int(m_CreateEnemyList.size())); }
    void ActivationEnemy(int number);                  // the oldest waiting ones, one a step
    int ComingEnemyNumber() const { return m_Coming; } // asked for, not there yet

    // Spread over the points of a group, each with its own data; the number of those that will come.
    int CreateEnemyByGroup(const std::string& bornGroupName, int enemyNumber,
                           const std::function<std::shared_ptr<EnemyData>()>& make);
    void CreateEnemyByAuto(std::shared_ptr<EnemyData> enemyData, const std::vector<Vec3>& points = {}); // placed here

    void StopTakingIn() { m_Taking.End(); } // the battle is decided
    void NotifyKillEnemyCount() const;
    const OrderedMap<EnemyType, int>& KillEnemyNums() const { return m_KillEnemyNums; }
    int KillNumber() const; // in all

protected:
    // One that was asked for will never come.
    virtual void OnMissing(const EnemyData& enemyData, const std::string& why);
    virtual void OnTakenIn(Enemy&) {}
    virtual void OnEnemyDead(const BattleEnemyDeadResponseEventArgs& dead);
    virtual void OnFieldEmpties() {} // fewer are awake than the lower limit
    virtual bool IsEnemyNumMax() const { return false; }
    Vec3 GetAutoCreatePoint(const EnemyData& enemyData);
    Vec3 LeaderPosition();                                    // the last one known while nobody leads
    std::shared_ptr<EnemyData> MakeData(int monsterId) const; // as all that come by themselves are made

    BornPlaces m_Places;
    Scope m_Scope;

private:
    struct Listed {
        int Id;
        EnemyType Type;
        Ref<Enemy> Who; // none once its body is gone
    };
    void ClearEnemies(Vec3 startPoint, int direction, int type);

    std::vector<Listed> m_CreateEnemyList, m_ActivedEnemyList;
    OrderedMap<EnemyType, int> m_KillEnemyNums;
    Vec3 m_BeforePos;
    bool m_IsStandOut = false;
    int m_Coming = 0;
    Scope m_Taking{m_Scope}, m_Activation{m_Scope};
};

}
