#pragma once
#include <cstdint>
#include <vector>

namespace engine {

class Scope;

// Owns the speed of the game: the player's speed × the clip's factor × pause.
class Clock {
public:
    static constexpr float Step = 1 / 60.f;
    static constexpr float Nearly = 1e-4f; // sums of steps miss whole seconds by a little

    float Elapsed() const { return m_Elapsed; }          // game seconds of the running step or frame
    double Game() const { return double(m_Steps) / 60; } // seconds since the run began

    // Real time for everything that players see or do. A frame counts as at most 0.1 s, so that what begins after a
    // long frame is not over at once.
    float RealElapsed() const { return m_RealElapsed; }
    double Real() const { return m_Real; }

    // True time, for the calendar, load gates and other waits for the world outside.
    float WallElapsed() const { return m_WallElapsed; } // seconds of the frame
    double Wall() const { return m_Wall; }

    int64_t Steps() const { return m_Steps; }
    int64_t Frames() const { return m_Frames; }

    void SetSpeed(float player); // 1, 1.5, 2
    float PlayerSpeed() const { return m_Player; }
    float Speed() const; // with the clip's factor; not the pause
    // For cutscenes and finish cameras, until the scope ends. At least 0.01: at 0 no cutscene would reach its end.
    void Slow(Scope& scope, float factor);
    void Pause() { m_IsPaused = true; } // a flag, not a count
    void Resume() { m_IsPaused = false; }
    bool IsPaused() const { return m_IsPaused; }

    // For the run's loop alone.
    void BeginFrame(float realSeconds);
    bool IsStepDue() const { return !m_IsPaused && m_Due >= 1 / 60.0 - 1e-6; }
    bool NextStep(); // begins it; false when none is due
    void EndSteps();

private:
    struct Factor {
        int Id;
        float Value;
    };
    std::vector<Factor> m_Factors; // the one set last counts
    int m_LastFactor = 0;
    float m_Player = 1, m_Elapsed = 0, m_RealElapsed = 0, m_WallElapsed = 0, m_FrameReal = 0;
    double m_Real = 0, m_Wall = 0, m_Due = 0;
    int64_t m_Steps = 0, m_Frames = 0;
    bool m_IsPaused = false;
};

}
