#pragma once
#include "game/battle/population/enemy_plan.h"
#include "game/core/engine_names.h"

#include <functional>

namespace game {

// Lets the timed waves of a battle come, one after the other: elites first, evenly over the wave's time. A wave
// follows after its pause, or earlier when the field runs empty.
class WaveRunner {
public:
    // What differs between modes.
    struct Policy {
        std::function<bool()> IsFull; // no wave begins now
        std::function<bool()> IsOver; // the battle is
        std::function<void(const Wave&)> Announce;
        std::function<void(float seconds)> Rest; // all of a wave are there, and another one follows after this time
        std::function<void(int monsterId, const std::vector<Vec3>& points)> Create; // no points: by distance
        std::function<void(const std::string& why)> Missing;                        // one enemy less will come
        std::function<std::vector<Vec3>(int n)> Points;                             // of a rush
    };

    WaveRunner(const EnemyPlan& plan, Policy policy) : m_Plan(plan), m_Policy(std::move(policy)) {}

    void Begin();           // the plan is a new one
    void StartFirstGroup(); // of a street where it does not stand there: one after the other, beside all else
    // The next wave. It cuts a pause short, and never a wave of which somebody is still to come.
    void StartCreateEnemyByFightTime();
    void StopCreateEnemyByFightTime() { m_Scope.End(), m_First.End(); }
    void Refill() // the field runs empty
    {
        if (m_Plan.IsNeedActiveEnemyLessLimitCreateEnemy && m_IsCurWaveRefreshComplete && IsMoreToCome())
            StartCreateEnemyByFightTime();
    }
    bool IsSomebodyDue() const // if only after a pause
    {
        return (m_FirstRun && !m_FirstRun->IsOver()) || (IsRunning() && !m_Policy.IsFull());
    }
    bool IsMoreToCome() const { return m_FightTime + 1 < int(m_Plan.Waves.size()); }
    int FightTime() const { return m_FightTime; } // the wave that came last

private:
    bool IsRunning() const { return m_Run && !m_Run->IsOver(); }
    Routine Play();
    Routine CreateAutoEnemyList(int time, int count, const std::vector<IntLists>& libraries, float interval);

    const EnemyPlan& m_Plan; // outlives this
    Policy m_Policy;
    int m_FightTime = 0;
    bool m_IsCurWaveRefreshComplete = false; // before the first one is through nothing is refilled
    Ref<engine::RoutineRun> m_Run, m_FirstRun;
    Scope m_Scope, m_First;
};

}
