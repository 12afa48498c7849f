#pragma once
#include "game/battle/population/enemy_plan.h"
#include "game/core/engine_names.h"

#include <functional>

namespace game {

// Spawns the timed waves of a battle, one after another. All enemies of a wave spawn at equal intervals, elites
// first. The next wave follows after a pause, or earlier if few enemies are left.
class WaveRunner {
public:
    // Functions that differ between battle modes.
    struct Policy {
        std::function<bool()> IsFull; // true: the next wave has to wait
        std::function<bool()> IsOver; // true: the battle is over
        std::function<void(const Wave&)> OnWaveBegin;
        std::function<void(float seconds)> OnWaveEnd; // called after each wave; seconds: pause until the next one
        // Creates an enemy at one of `points`. If `points` is empty, the mode chooses the position.
        std::function<void(int monsterId, const std::vector<Vec3>& points)> Create;
        std::function<void(const std::string& reason)> OnMissing; // called when an enemy cannot be spawned
        std::function<std::vector<Vec3>(int n)> FindPoints;       // returns n spawn points for the enemies of a wave
    };

    WaveRunner(const EnemyPlan& plan, Policy policy) : m_Plan(plan), m_Policy(std::move(policy)) {}

    void Reset();           // stops spawning and resets to the first wave; called when the EnemyPlan has changed
    void StartFirstGroup(); // for battles that begin without enemies: spawns the first wave, one enemy after another
    // Starts the next wave. It can shorten a pause, but it never interrupts a wave that is still spawning.
    void StartCreateEnemyByFightTime();
    void StopCreateEnemyByFightTime()
    {
        m_Scope.End();
        m_FirstGroupScope.End();
    }
    void Refill() // called when few enemies are left
    {
        if (m_Plan.IsNeedActiveEnemyLessLimitCreateEnemy && m_IsCurWaveRefreshComplete && HasMoreWaves() &&
            !m_Policy.IsOver())
            StartCreateEnemyByFightTime();
    }
    bool HasPendingSpawns() const // also true during the pause between two waves
    {
        return (m_FirstGroupRun && !m_FirstGroupRun->IsOver()) || (IsRunning() && !m_Policy.IsFull());
    }
    bool HasMoreWaves() const { return m_FightTime + 1 < int(m_Plan.Waves.size()); }
    int WaveIndex() const { return m_FightTime; } // index of the wave that began last

private:
    bool IsRunning() const { return m_Run && !m_Run->IsOver(); }
    Routine RunWaves();
    Routine CreateAutoEnemyList(int time, int count, const std::vector<IntLists>& libraries, float interval);

    const EnemyPlan& m_Plan; // outlives this object
    Policy m_Policy;
    int m_FightTime = 0;
    bool m_IsCurWaveRefreshComplete = false; // true: the current wave has spawned, so Refill may start the next one
    Ref<engine::RoutineRun> m_Run, m_FirstGroupRun;
    Scope m_Scope, m_FirstGroupScope;
};

}
