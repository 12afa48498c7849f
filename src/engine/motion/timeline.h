#pragma once
#include "engine/base/assets.h"
#include "engine/base/scope.h"
#include "engine/world/object.h"

#include <map>

namespace engine {

// The content of a cutscene file: named tracks, each of which controls one object.
struct TimelineData {
    struct Key {
        float Time = 0;
        std::vector<float> Values; // position, degrees, scale, or game speed during the cutscene
        std::string Text;          // name of a clip, sound, operation or signal
        float Seconds = 0;         // duration in seconds; for a clip: fade time
        bool IsOn = true;
        void Fields(Archive& a);
    };
    enum class TrackKind { Clip, Active, Position, Rotation, Scale, Sound, Particles, Call, Signal, Pause, Slow };
    struct Track {
        std::string Name, Object; // Object: path from the timeline's own object; Timeline::Bind can replace it
        TrackKind Kind = TrackKind::Clip;
        std::vector<Key> Keys;
        void Fields(Archive& a);
        void Check() const; // throws if a key has the wrong number of values
    };
    float Seconds = 0; // duration of the cutscene; 0: until the last key
    bool Loops = false;
    std::vector<Track> Tracks;

    void Fields(Archive& a);
    static std::shared_ptr<TimelineData> Read(const std::string& name, std::string_view bytes);
};
constexpr std::array<std::string_view, 11> EnumNames(TimelineData::TrackKind)
{
    return {"clip", "active", "place", "turn", "scale", "sound", "particles", "call", "signal", "pause", "slow"};
}

// Plays a cutscene. It runs in steps, or in frames if it uses real time. Objects keep their last state when it ends.
class Timeline : public Component {
public:
    void Play(); // plays the cutscene from the start
    void Pause();
    void Resume();
    void Stop();
    bool IsPlaying() const { return m_IsPlaying; } // true also while the cutscene is paused
    bool IsPaused() const { return m_IsPaused; }
    float Duration() const;
    float Time() const { return m_Time; }
    // true: the cutscene continues during a pause of the game
    void SetRealTime(bool isRealTime) { m_IsRealTime = isRealTime; }
    bool IsRealTime() const { return m_IsRealTime; }
    void SetCutscene(const std::string& name); // name of the cutscene, for example "Boss_Doctor"

    void Bind(engine::Name track, SceneObject* target); // changes only the first track with this name
    void WhenPlayed(Scope& scope, std::function<void()> call,
                    const SourceLocation& caller = SourceLocation::current())
    {
        m_Played.Add(scope, std::move(call), caller);
    }
    // Calls `call` when the cutscene stops, once for each call of Play.
    void WhenStopped(Scope& scope, std::function<void()> call,
                     const SourceLocation& caller = SourceLocation::current())
    {
        m_Stopped.Add(scope, std::move(call), caller);
    }
    void OnSignal(Scope& scope, engine::Name signal, std::function<void()> call,
                  const SourceLocation& caller = SourceLocation::current())
    {
        m_Signals[signal].Add(scope, std::move(call), caller);
    }

    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnStep(float elapsed) override;
    void OnFrame(float realElapsed) override;
    void OnDisable() override;

private:
    void Advance(float elapsed);
    bool RunKeys(float from, float to); // false: a callback has stopped or restarted the cutscene

    std::string m_CutsceneName;
    bool m_IsPlayedAtStart = false, m_IsRealTime = false, m_IsPlaying = false, m_IsPaused = false;
    float m_Time = 0;
    int m_Plays = 0; // number of calls of Play
    Asset<TimelineData> m_Cutscene;
    std::vector<Ref<SceneObject>> m_Bound;
    Callbacks m_Played, m_Stopped;
    std::map<engine::Name, Callbacks> m_Signals;
    Scope m_Play;
};

}
