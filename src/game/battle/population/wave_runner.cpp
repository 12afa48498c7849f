/*
 * Spawns waves in routines that sleep between enemies. StartFirstGroup handles wave 0 in a scope
 * of its own, while RunWaves begins with wave 1 because it raises m_FightTime before use. The next
 * wave comes when the pause ends or when Refill restarts the run, which m_IsCurWaveRefreshComplete
 * allows only between waves.
 */
#include "game/battle/population/wave_runner.h"

#include "game/core/common_utility.h"

namespace game {

void WaveRunner::Reset()
{
    StopCreateEnemyByFightTime();
    m_FightTime = 0;
    m_IsCurWaveRefreshComplete = false;
}

void WaveRunner::StartFirstGroup()
{
    m_FirstGroupScope.Begin();
    m_FirstGroupRun = m_FirstGroupScope.Run([this]() -> Routine {
        constexpr float Interval = 0.05f;
        co_await CreateAutoEnemyList(0, m_Plan.Waves.front().Elite, m_Plan.EliteLibraries, Interval);
        co_await CreateAutoEnemyList(0, m_Plan.Waves.front().Normal, m_Plan.NormalLibraries, Interval);
    });
}

void WaveRunner::StartCreateEnemyByFightTime()
{
    // A run that has not begun a wave yet, with m_FightTime still 0, may be restarted too.
    if (IsRunning() && m_FightTime > 0 && !m_IsCurWaveRefreshComplete) return;
    m_Scope.Begin();
    m_Run = m_Scope.Run([this] { return RunWaves(); });
}

Routine WaveRunner::RunWaves()
{
    while (HasMoreWaves()) {
        while (m_Policy.IsFull()) {
            // After Reset the flag is false; without this line Refill could not start wave 1 once
            // the routine has returned.
            m_IsCurWaveRefreshComplete = true;
            if (m_Plan.IsNeedActiveEnemyLessLimitCreateEnemy) co_return; // Refill starts the next wave instead
            co_await NextStep{};
        }
        const Wave& wave = m_Plan.Waves[size_t(++m_FightTime)];
        m_IsCurWaveRefreshComplete = false;
        m_Policy.OnWaveBegin(wave);
        // A wave of 10 seconds with 3 normal enemies and 2 elites spawns one every 2 seconds. The
        // minimum of 1 avoids dividing by zero in an empty wave.
        const float interval = wave.Seconds / float(std::max(wave.Normal + wave.Elite, 1));
        co_await CreateAutoEnemyList(m_FightTime, wave.Elite, m_Plan.EliteLibraries, interval);
        co_await CreateAutoEnemyList(m_FightTime, wave.Normal, m_Plan.NormalLibraries, interval);
        // Set before the pause, so that Refill can cut the pause short.
        m_IsCurWaveRefreshComplete = true;
        if (!HasMoreWaves()) co_return;
        if (m_Policy.OnWaveEnd) m_Policy.OnWaveEnd(wave.Pause);
        co_await Seconds{wave.Pause};
    }
}

Routine WaveRunner::CreateAutoEnemyList(int time, int count, const std::vector<IntLists>& libraries, float interval)
{
    // The first group has no spawn points of its own.
    const std::vector<Vec3> points = m_Policy.FindPoints(time == 0 ? 0 : m_Plan.Waves[size_t(time)].BornPoints);
    for (int i = 0; i < count && !m_Policy.IsOver(); ++i) {
        const int monsterId = time < int(libraries.size()) ? CommonUtility::GetWeightID(libraries[size_t(time)]) : 0;
        if (monsterId == 0) {
            m_Policy.OnMissing(Format("wave {0} has no library", time));
            // Skips the interval too; the remaining enemies are still tried, and each failure is
            // reported.
            continue;
        }
        m_Policy.Create(monsterId, points);
        co_await Seconds{interval};
    }
}

}
