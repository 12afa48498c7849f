#pragma once
#include "game/battle/population/born_places.h"
#include "game/battle/population/enemy_plan.h"
#include "game/battle/population/i_battle_enemy_manager.h"
#include "game/battle/population/wave_runner.h"

#include <functional>

namespace game {

class BattleModeBase;
enum class EnemyType;
struct SaveMonsterBornInfo;
struct BattleEnemyDeadResponseEventArgs;
struct BattleEnemyTriggerCreateRequestEventArgs;

// Lets enemies in as their plan says, wakes them, knows who is there and who fell, and tells its mode.
class BattleEnemyManagerBase : public IBattleEnemyManager {
public:
    explicit BattleEnemyManagerBase(BattleModeBase& battle) : m_Battle(battle) {}

    // A battle or a part of it begins, in its scene: reads the born points, takes in whoever appears.
    virtual void Init(EnemyPlan plan = {});
    void Clear(); // it is over: nobody comes any more, and who is left vanishes
    const EnemyPlan& Plan() const { return m_Plan; }

    int TargetEnemyNumber() const override;

    void CreateFirstGroup();                              // the first wave, spread over the born groups
    void StartFirstGroup() { m_Waves.StartFirstGroup(); } // or one after the other, as the others come
    void StartCreateEnemyByFightTime() { m_Waves.StartCreateEnemyByFightTime(); }
    void StopCreateEnemy(); // neither waves nor triggers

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
    void ActivationEnemyAll() { ActivationEnemy(int(m_CreateEnemyList.size())); }
    void ActivationEnemy(int number);                              // the oldest waiting ones, one a step
    int ComingEnemyNumber() const { return int(m_Coming.size()); } // asked for, not there yet
    bool IsSomebodyToKill() const;                                 // awake, waiting, or still to come
    bool CallNextWave(); // forgets whoever vanished without a death; false: it was the last one

    // Spread over the points of a group, each with its own data; the number of those that will come.
    int CreateEnemyByGroup(const std::string& bornGroupName, int enemyNumber,
                           const std::function<std::shared_ptr<EnemyData>()>& make);
    void CreateEnemyByAuto(std::shared_ptr<EnemyData> enemyData, const std::vector<Vec3>& points = {}); // placed here

    void StopTakingIn() { m_Taking.End(); }         // the battle is decided
    void NotifyKillEnemyCount();                    // reports the kills since the previous report
    int KillNumber() const { return m_KillNumber; } // of the whole battle

protected:
    virtual void OnMissing(const EnemyData& enemyData, const std::string& why); // one that was asked for never comes
    virtual void OnTakenIn(Enemy&) {}
    virtual void OnEnemyDead(const BattleEnemyDeadResponseEventArgs& dead);
    bool IsEnemyNumMax() const { return GetActivatedEnemyNumber() >= m_Plan.MostAwake; }
    virtual Vec3 GetAutoCreatePoint(const EnemyData& enemyData);
    virtual const SaveMonsterBornInfo* GroupOf(const Wave&) const { return nullptr; } // none: it comes all round
    Vec3 LeaderPosition() const;        // the last one known while nobody leads
    Vec3 WithinReach(Vec3 place) const; // or the nearest place from which one gets to the leader
    std::shared_ptr<EnemyData> MakeData(int monsterId) const; // as all that come by themselves are made

    BattleModeBase& m_Battle;
    BornPlaces m_Places;
    Scope m_Scope; // of the part

private:
    struct Listed {
        int Id;
        EnemyType Type;
        bool DoesCount;
        Ref<Enemy> Who; // none once its body is gone
    };
    bool DoesCount(const EnemyData& enemyData) const; // to those that are to be killed
    void HideAll();
    void ClearEnemies(Vec3 startPoint, int direction, int type);

    WaveRunner::Policy WavePolicy();
    void CreateFirstGroup(int number, const std::vector<IntLists>& libraries);
    void CreateWaveEnemy(int monsterId, const std::vector<Vec3>& points);
    void CreateTriggerEnemy(const BattleEnemyTriggerCreateRequestEventArgs& trigger);

    EnemyPlan m_Plan;
    WaveRunner m_Waves{m_Plan, WavePolicy()};
    std::vector<Listed> m_CreateEnemyList, m_ActivedEnemyList;
    OrderedMap<EnemyType, int> m_KillEnemyNums; // not reported yet
    int m_KillNumber = 0;
    mutable Vec3 m_BeforePos;
    bool m_IsStandOut = false;
    engine::PooledVector<int> m_Coming;            // by entity id
    int m_TriggerTime = 0;                         // how many triggers have asked
    std::vector<Ref<engine::RoutineRun>> m_Called; // by them, one after the other
    Scope m_Taking{m_Scope}, m_Activation{m_Scope}, m_Triggers{m_Scope};
};

}
