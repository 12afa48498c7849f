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
    Mix_Chunk* Chunk = nullptr; // none without a sound device
};

struct SoundOptions {
    float Volume = 1;
    bool Loop = false;
    Ref<SceneObject> Follow = {}; // when it goes, the sound stays where it was
    int Priority = 128;           // lower is more important
    float FadeIn = 0;
    std::optional<Vec3> At = {};
    float Spatial = 0;      // 0 ignores place, as does a sound that has none
    float MaxDistance = 30; // falls in a line to nothing there
    bool IsWarning = false; // at first all others are a third as loud
    Scope* In = nullptr;    // ends with it: right for loops
};

class SoundGroup {
public:
    SoundGroup(std::string name, int voices) : m_Name(std::move(name)), m_Voices(voices) {}
    const std::string& Name() const { return m_Name; }
    void SetMuted(bool isMuted) { m_IsMuted = isMuted; }
    bool Muted() const { return m_IsMuted; }
    void SetVolume(float volume) { m_Volume = Clamp01(volume); }
    float Volume() const { return m_Volume; }
    void FadeTo(float share) { m_FadeTo = share; } // from where it is, by 0.02 each 0.1 s
    void SetFaded(float share) { m_Fade = m_FadeTo = share; }
    float Loudness() const { return m_IsMuted ? 0 : m_Volume * m_Fade; }

private:
    std::string m_Name;
    int m_Voices;
    bool m_IsMuted = false;
    float m_Volume = 1, m_Fade = 1, m_FadeTo = 1;
    friend class Sounds;
};

// Without a sound device every call works and nothing is heard. Sounds go on in a pause and at every speed.
class Sounds {
public:
    Sounds();
    ~Sounds();
    void Hold(bool isHeld); // all of them, where they are

    // Returns the sound's number, before the sound is loaded.
    int Play(const std::string& asset, const std::string& group, const SoundOptions& options = {});
    void Stop(int id, float fade = 0); // also while it loads; 0 and ended sounds are ignored
    void StopAll(float fade = 0);
    bool IsPlaying(int id) const;
    SoundGroup* Group(std::string_view name); // none when missing
    std::array<SoundGroup, 6>& Groups() { return m_Groups; }

    void SetEar(Vec3 place, const Quat& turn) { m_Ear = place, m_EarTurn = turn; }
    void Frame(float realSeconds);
    static void OpenDevice();  // before the first sound; a failure is logged and means silence
    static void CloseDevice(); // after the last

private:
    struct Voice {
        int Id = 0;
        SoundGroup* Group = nullptr;
        SoundOptions Options;
        Name AssetName;
        Asset<SoundAsset> What;
        Vec3 Place;
        int Channel = -1;                      // −1: still loading, or silent
        float Age = 0, Fade = 1, FadeStep = 0; // a second
        bool IsStarted = false;
        bool IsLeaving() const { return FadeStep < 0; }
    };
    void Begin(Voice& voice);
    static void End(Voice& voice);
    void Hear(const Voice& voice) const;
    bool HasJustBegun(Name asset) const;
    int FreeChannel() const; // −1: all are in use
    bool MakeRoom(const SoundGroup& group, int priority);
    bool IsNextLoading(const SoundGroup& group) const;

    std::array<SoundGroup, 6> m_Groups;
    std::vector<Voice> m_Voices; // the oldest first
    int m_Last = 0;
    float m_FadeTime = 0, m_Others = 1; // how loud they are beside a warning
    Vec3 m_Ear;
    Quat m_EarTurn;
};

}
