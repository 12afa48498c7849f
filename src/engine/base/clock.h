#pragma once
#include <cstdint>
#include <vector>

namespace engine {

class Scope;

// Measures game time and real time, and controls the game's speed: the player's setting × the factor of a running
// cutscene, or 0 during a pause.
class Clock {
public:
    static constexpr float StepSeconds = 1 / 60.f;
    static constexpr float TimeTolerance = 1e-4f; // tolerance for rounding errors in sums of steps, in seconds

    float Elapsed() const { return m_Elapsed; }              // game seconds of the current step or frame
    double GameTime() const { return double(m_Steps) / 60; } // game seconds since the game started or restarted

    // Real seconds, for everything that players see: RealElapsed of this step or frame, RealTime since the run began.
    // A frame adds at most 0.1, so that an animation that starts in a long frame does not end immediately.
    float RealElapsed() const { return m_RealElapsed; }
    double RealTime() const { return m_Real; }

    // Real time without the limit of 0.1 seconds per frame, for the calendar, time limits of loads and other waits
    // for the outside world.
    float WallElapsed() const { return m_WallElapsed; } // real duration of the current frame in seconds
    double WallTime() const { return m_Wall; }

    int64_t StepCount() const { return m_Steps; }
    int64_t FrameCount() const { return m_Frames; }

    void SetSpeed(float playerSpeed); // the player's setting: 1, 1.5 or 2
    float SpeedSetting() const { return m_PlayerSpeed; }
    float Speed() const; // player's setting × cutscene factor; ignores a pause
    // Multiplies the speed by `factor` until the scope ends, for cutscenes and the camera at the end of a battle. The
    // smallest factor is 0.01, because at 0 a cutscene would never end.
    void Slow(Scope& scope, float factor);
    void Pause() { m_IsPaused = true; } // one Resume ends any number of pauses
    void Resume() { m_IsPaused = false; }
    bool IsPaused() const { return m_IsPaused; }

    // Only for the main loop: BeginFrame, IsStepDue, NextStep and EndSteps.
    void BeginFrame(float realSeconds);
    bool IsStepDue() const { return !m_IsPaused && m_DueSeconds >= 1 / 60.0 - 1e-6; }
    bool NextStep(); // begins the next step; false: no step is due
    void EndSteps();

private:
    struct Factor {
        int Id;
        float Value;
    };
    std::vector<Factor> m_Factors; // from calls of Slow that still apply; only the newest one is used
    int m_LastFactor = 0;
    float m_PlayerSpeed = 1, m_Elapsed = 0, m_RealElapsed = 0, m_WallElapsed = 0, m_FrameReal = 0;
    double m_Real = 0, m_Wall = 0, m_DueSeconds = 0;
    int64_t m_Steps = 0, m_Frames = 0;
    bool m_IsPaused = false;
};

}
