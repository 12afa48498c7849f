#pragma once
#include "engine/base/pool.h"
#include "game/battle/population/enemy_plan.h"
#include "game/battle/population/spawn_points.h"
#include "game/battle/population/wave_runner.h"

#include <functional>
#include <memory>
#include <vector>

namespace game {

class BattleModeBase;
class Enemy;
class EnemyData;
enum class EnemyType;
struct SaveMonsterBornInfo;
struct BattleEnemyDeadResponseEventArgs;
struct BattleEnemyTriggerCreateRequestEventArgs;

using Enemies = engine::PooledVector<Enemy*>; // pooled: created hundreds of times per step

struct GuidePoint { // a position to which an arrow guides the player
    int Id = 0;     // id of the entity that the guide arrow points to
    Vec3 Position;
    int IconId = 0; // hero id of a recruit, or content of a crate (AirDropItemTypeEnum)
};
using GuidePoints = engine::PooledVector<GuidePoint>;

// The enemies of a battle: creates them as the plan says, activates them, counts deaths and reports them to the mode.
// An enemy first waits where it was created and is active later. Searches find active enemies only, in the order of
// their activation.
class BattleEnemyManagerBase {
public:
    explicit BattleEnemyManagerBase(BattleModeBase& battle) : m_Battle(battle) {}
    virtual ~BattleEnemyManagerBase() = default;

    // Called when a battle or a part of it begins. Reads the scene's spawn points and accepts enemies from now on.
    virtual void Init(EnemyPlan plan = {});
    void Clear(); // stops spawning and removes all enemies
    const EnemyPlan& Plan() const { return m_Plan; }

    int TargetEnemyNumber() const; // enemies still to kill

    void CreateFirstGroup();                              // creates all enemies of the first wave at the same time
    void StartFirstGroup() { m_Waves.StartFirstGroup(); } // creates the first wave, one enemy after another
    void StartCreateEnemyByFightTime() { m_Waves.StartCreateEnemyByFightTime(); }
    void StopCreateEnemy();      // stops waves and triggers
    void StopAcceptingEnemies(); // from now on no enemy appears, not even those that are loading or waiting

    void CreateSingleEnemy(std::shared_ptr<EnemyData> enemyData); // creates the enemy at the position in its data
    bool AddEnemy(Enemy* enemy);                                  // called when the enemy has appeared
    bool RemoveEnemy(int entityId);                               // false: enemy not active, or its type is OTHER
    void ClearAllActiveEnemy();                                   // kills all active enemies

    Enemies GetValidEnemyBySight(const Vec3& center, float sight) const; // use this for every search for a target
    // Also returns enemies that are dead, in the air, still climbing out of the ground or cannot be hurt. To find a
    // target, use GetValidEnemyBySight.
    Enemies GetEnemyBySight(const Vec3& center, float sight) const;
    int GetValidEnemyBySightCount(const Vec3& center, float sight) const;
    bool IsFindActiveEnemyBySight(const Vec3& center, float sight) const;
    Enemies GetAllEnemy() const; // first waiting enemies, then active ones
    GuidePoints GetEnemyPoints(std::initializer_list<EnemyType> enemyTypes) const; // three enemies nearest the leader
    int GetActivatedEnemyNumber() const { return int(m_ActivedEnemyList.size()); }
    const std::vector<Vec3>& GetEnemyBornPointUsableList() const { return m_SpawnPoints.Usable(); }

    void ActivationEnemyAll() { ActivationEnemy(int(m_CreateEnemyList.size())); }
    void ActivationEnemy(int number);                                // wakes the oldest waiting enemies, one per step
    int PendingEnemyNumber() const { return int(m_Pending.size()); } // enemies that are still loading
    bool HasEnemiesLeft() const;                                     // true: enemies are active, or can still spawn
    bool StartNextWave(); // also forgets enemies that vanished without dying; false: no wave is left

    // Creates enemies at the points of a group and calls `make` once per enemy to get its data. Returns how many will
    // spawn.
    int CreateEnemyByGroup(const std::string& bornGroupName, int enemyNumber,
                           const std::function<std::shared_ptr<EnemyData>()>& make);
    // Creates an enemy at one of `points`; if `points` is empty, at a spawn point near the leader.
    void CreateEnemyByAuto(std::shared_ptr<EnemyData> enemyData, const std::vector<Vec3>& points = {});

    void NotifyKillEnemyCount();                    // reports the kills since the previous report
    int KillNumber() const { return m_KillNumber; } // kills in the whole battle

protected:
    virtual void OnMissing(const EnemyData& enemyData, const std::string& reason); // a requested enemy cannot spawn
    virtual void OnEnemyAdded(Enemy&) {}
    virtual void OnEnemyDead(const BattleEnemyDeadResponseEventArgs& dead);
    bool IsEnemyNumMax() const { return GetActivatedEnemyNumber() >= m_Plan.MaxActive; }
    virtual Vec3 GetAutoCreatePoint(const EnemyData& enemyData);
    virtual const SaveMonsterBornInfo* GroupOf(const Wave&) const { return nullptr; } // null: spawns on all sides
    Vec3 NearestReachable(Vec3 position) const; // returns `position` or the nearest position that heroes can reach
    std::shared_ptr<EnemyData> MakeData(int monsterId) const; // data of enemies that waves and triggers spawn

    BattleModeBase& m_Battle;
    game::SpawnPoints m_SpawnPoints;
    Scope m_Scope;             // ends when the current part of the battle ends
    Scope m_Spawning{m_Scope}; // also ends with StopAcceptingEnemies

private:
    struct TrackedEnemy {
        int Id;
        EnemyType Type;
        bool IsCounted;
        Ref<Enemy> Entity; // null after the enemy's body is removed
    };
    bool IsCounted(const EnemyData& enemyData) const; // true: this enemy's death counts as a kill
    void ClearEnemies(Vec3 startPoint, int direction, int type);

    WaveRunner::Policy WavePolicy();
    void CreateFirstGroup(int number, const std::vector<IntLists>& libraries);
    void CreateWaveEnemy(int monsterId, const std::vector<Vec3>& points);
    void CreateTriggerEnemy(const BattleEnemyTriggerCreateRequestEventArgs& trigger);

    EnemyPlan m_Plan;
    WaveRunner m_Waves{m_Plan, WavePolicy()};
    std::vector<TrackedEnemy> m_CreateEnemyList, m_ActivedEnemyList;
    OrderedMap<EnemyType, int> m_KillEnemyNums; // kills that are not reported yet
    int m_KillNumber = 0;
    bool m_IsStandOut = false;
    engine::PooledVector<int> m_Pending;                // ids of requested entities that are still loading
    int m_TriggerTime = 0;                              // number of triggers that have fired, not a time
    std::vector<Ref<engine::RoutineRun>> m_TriggerRuns; // spawning routines of the triggers
    Scope m_Activation{m_Spawning}, m_Triggers{m_Spawning};
};
using IBattleEnemyManager = BattleEnemyManagerBase;

}
