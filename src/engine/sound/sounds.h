#pragma once
#include "engine/base/assets.h"
#include "engine/base/math.h"
#include "engine/world/object.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

struct Mix_Chunk;

namespace engine {

class SoundAsset {
public:
    static std::shared_ptr<SoundAsset> Read(const std::string& name, std::string_view bytes);
    ~SoundAsset();
    Mix_Chunk* Chunk = nullptr; // the decoded sound; null: no sound device
};

struct SoundOptions {
    float Volume = 1;
    bool Loop = false;
    Ref<SceneObject> FollowedObject = {}; // object that the sound follows; destroyed: the sound stays where it is
    int Priority = 128;                   // a lower number is more important
    float FadeIn = 0;
    std::optional<Vec3> Position = {};
    float SpatialBlend = 0; // 0–1: how much the position changes the volume; needs FollowedObject or Position
    float MaxDistance = 30; // distance in metres at which the volume has fallen to 0
    bool IsWarning = false; // lowers all other sounds to 30% for 2 seconds
    Scope* Owner = nullptr; // the sound ends with this scope; use it for loops
};

class SoundGroup {
public:
    SoundGroup(std::string name, int voices) : m_Name(std::move(name)), m_MaxVoices(voices) {}
    const std::string& Name() const { return m_Name; }
    void SetMuted(bool isMuted) { m_IsMuted = isMuted; }
    bool IsMuted() const { return m_IsMuted; }
    void SetVolume(float volume) { m_Volume = Clamp01(volume); }
    float Volume() const { return m_Volume; }
    void FadeTo(float share) { m_FadeTo = share; } // changes the volume by 0.02 every 0.1 seconds
    void SetFaded(float share) { m_Fade = m_FadeTo = share; }
    float Loudness() const { return m_IsMuted ? 0 : m_Volume * m_Fade; }

private:
    std::string m_Name;
    int m_MaxVoices;
    bool m_IsMuted = false;
    float m_Volume = 1, m_Fade = 1, m_FadeTo = 1;
    friend class Sounds;
};

// Plays sounds. Without a sound device, all calls work silently. Sounds continue during a pause and do not depend on
// the game's speed.
class Sounds {
public:
    Sounds();
    ~Sounds();
    void SetPaused(bool isPaused); // true: pauses all sounds; false: continues them

    // Returns at once, even if the sound must still be loaded. Stop accepts the returned id.
    int Play(Name asset, const std::string& group, const SoundOptions& options = {});
    void Stop(int id, float fade = 0); // also stops a loading sound; ignores 0 and ended sounds
    void StopAll(float fade = 0);
    bool IsPlaying(int id) const;
    SoundGroup* Group(std::string_view name); // null: unknown group
    std::array<SoundGroup, 6>& Groups() { return m_Groups; }

    void SetListener(Vec3 position, const Quat& rotation)
    {
        m_ListenerPosition = position;
        m_ListenerRotation = rotation;
    }
    void Frame(float realSeconds);
    static void OpenDevice();  // call before the first sound; without a device, all sounds are silent
    static void CloseDevice(); // call after the last sound

private:
    struct Voice {
        int Id = 0;
        SoundGroup* Group = nullptr;
        SoundOptions Options;
        Name AssetName;
        Asset<SoundAsset> Sound;
        Vec3 Position;
        int Channel = -1;                      // the mixer's channel; −1: the sound is loading or silent
        float Age = 0, Fade = 1, FadeStep = 0; // age in seconds; volume factor; its change per second
        bool IsStarted = false;
        bool IsFadingOut() const { return FadeStep < 0; }
    };
    void Begin(Voice& voice);
    static void End(Voice& voice);
    void UpdateVolume(const Voice& voice) const;
    bool HasJustBegun(Name asset) const;
    int FreeChannel() const; // −1: all channels are in use
    bool MakeRoom(const SoundGroup& group, int priority);
    bool IsNextLoading(const SoundGroup& group) const;

    std::array<SoundGroup, 6> m_Groups;
    std::vector<Voice> m_Voices; // sounds that are playing or loading, the oldest first
    int m_Last = 0;
    float m_FadeTime = 0, m_OtherVolume = 1; // m_OtherVolume: volume factor of other sounds during a warning
    Vec3 m_ListenerPosition;
    Quat m_ListenerRotation;
};

}
