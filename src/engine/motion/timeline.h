#pragma once
#include "engine/base/assets.h"
#include "engine/base/scope.h"
#include "engine/world/object.h"

#include <map>

namespace engine {

// A cut scene as it is written: named tracks, each with the object that it moves.
struct TimelineData {
    struct Key {
        float Time = 0;
        std::vector<float> Values; // a place, a turn in degrees, or how slow the game runs until the film ends
        std::string Text;          // a clip, a sound, an operation, a signal
        float Seconds = 0;         // how long it is on; of a clip, its fade
        bool IsOn = true;
        void Fields(Archive& a);
    };
    enum class Kind { Clip, Active, Place, Turn, Scale, Sound, Particles, Call, Signal, Pause, Slow };
    struct Track {
        std::string Name, Object; // Object: a path from the timeline's own object; it may be bound later
        Kind Does = Kind::Clip;
        std::vector<Key> Keys;
        void Fields(Archive& a);
    };
    float Seconds = 0; // 0: until the last key
    bool Loops = false;
    std::vector<Track> Tracks;

    void Fields(Archive& a);
    static std::shared_ptr<TimelineData> Read(const std::string& name, std::string_view bytes);
};
constexpr std::array<std::string_view, 11> EnumNames(TimelineData::Kind)
{
    return {"clip", "active", "place", "turn", "scale", "sound", "particles", "call", "signal", "pause", "slow"};
}

// Runs in steps, on real time in frames. What it moved stays as the last moment left it.
class Timeline : public Component {
public:
    void Play(); // from the start
    void Pause();
    void Resume();
    void Stop();
    bool Playing() const { return m_IsPlaying; } // paused ones too
    bool Paused() const { return m_IsPaused; }
    float Duration() const;
    float Time() const { return m_Time; }
    void SetRealTime(bool isReal) { m_IsReal = isReal; } // runs in a pause
    bool IsRealTime() const { return m_IsReal; }
    void SetFilm(const std::string& name); // "Boss_Doctor"

    void Bind(engine::Name track, SceneObject* target); // the first track of that name counts
    void WhenPlayed(Scope& scope, std::function<void()> call, const Place& place = Place::current())
    {
        m_Played.Add(scope, std::move(call), place);
    }
    // Calls `call` once for each play, when it stops.
    void WhenStopped(Scope& scope, std::function<void()> call, const Place& place = Place::current())
    {
        m_Stopped.Add(scope, std::move(call), place);
    }
    void OnSignal(Scope& scope, engine::Name signal, std::function<void()> call,
                  const Place& place = Place::current())
    {
        m_Signals[signal].Add(scope, std::move(call), place);
    }

    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnStep(float elapsed) override;
    void OnFrame(float realElapsed) override;
    void OnDisable() override;

private:
    void Advance(float elapsed);
    bool Show(float from, float to); // false: a handler stopped the film or started another play

    std::string m_FilmName;
    bool m_IsPlayedAtStart = false, m_IsReal = false, m_IsPlaying = false, m_IsPaused = false;
    float m_Time = 0;
    int m_Plays = 0; // calls of Play
    Asset<TimelineData> m_Film;
    std::vector<Ref<SceneObject>> m_Bound;
    Hearers m_Played, m_Stopped;
    std::map<engine::Name, Hearers> m_Signals;
    Scope m_Play;
};

}
