#include "engine/sound/sounds.h"

#include "engine/base/log.h"

#include <atomic>
#include <SDL.h>
#include <SDL_mixer.h>

namespace engine {

namespace {
bool HasDevice = false;
constexpr float SilentSeconds = 1; // a sound without a channel ends after this time
constexpr float WarningSeconds = 2;
// For this many seconds after its start, a sound is not started again: both would sound like a single louder one.
constexpr float RepeatSeconds = 0.05f;

// Volume of one side of a channel. It changes from Current to Target during one audio buffer, because a jump would be
// a click.
struct Side {
    std::atomic<float> Target = 0, Current = 0;
};
constexpr int SpareChannels = 16; // channels for sounds that fade out
std::array<std::array<Side, 2>, 64> Sides;

void Smooth(int channel, void* samples, int bytes, void*)
{
    const int count = bytes / 4;
    for (size_t side = 0; side < 2; ++side) {
        auto& [to, now] = Sides[size_t(channel)][side];
        const float end = to;
        float loudness = now;
        const float step = (end - loudness) / float(count);
        int16_t* at = static_cast<int16_t*>(samples) + side;
        for (int i = 0; i < count; ++i, at += 2) {
            loudness += step;
            *at = int16_t(float(*at) * loudness);
        }
        now = end;
    }
}

bool IsSilent(int channel) // true: the mixer has faded the channel out
{
    const auto& [left, right] = Sides[size_t(channel)];
    return left.Current == 0 && right.Current == 0;
}

// Limits the total volume. Sounds are mixed at a quarter of their volume, so that their sum does not overflow. If the
// sum is too loud, the total volume falls immediately and recovers in about 0.2 seconds.
constexpr float MixVolume = 0.25f, Loudness = 1.4f, MaxLevel = 22500;
void Limit(int, void* samples, int bytes, void*)
{
    static float gain = 1;
    constexpr float back = 1 / (0.2f * 44100);
    for (int16_t *at = static_cast<int16_t*>(samples), *end = at + bytes / 2; at != end; at += 2) {
        const float left = float(at[0]) / MixVolume, right = float(at[1]) / MixVolume;
        gain = std::min(gain + (1 - gain) * back, MaxLevel / std::max({std::abs(left), std::abs(right), 1.f}));
        at[0] = int16_t(left * gain);
        at[1] = int16_t(right * gain);
    }
}
}

std::shared_ptr<SoundAsset> SoundAsset::Read(const std::string&, std::string_view bytes)
{
    auto sound = std::make_shared<SoundAsset>();
    if (!HasDevice) return sound;
    SDL_RWops* source = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
    sound->Chunk = Mix_LoadWAV_RW(source, 0); // not freesrc = 1, which leaks `source` for some corrupt files
    if (source) SDL_RWclose(source);
    if (!sound->Chunk) Fail("{0}", Mix_GetError());
    return sound;
}

SoundAsset::~SoundAsset()
{
    if (Chunk && HasDevice) Mix_FreeChunk(Chunk);
}

Sounds::Sounds()
    : m_Groups{SoundGroup{"Music", 1}, {"Sound", 16},   {"ZombieSound", 8},
               {"UISound", 8},         {"EnvSound", 6}, {"Master", 0}}
{
    int voices = 0;
    for (const SoundGroup& group : m_Groups) voices += group.m_MaxVoices;
    if (HasDevice) Mix_AllocateChannels(voices + SpareChannels);
}

Sounds::~Sounds()
{
    if (HasDevice) Mix_HaltChannel(-1);
}

void Sounds::SetPaused(bool isPaused)
{
    if (HasDevice) isPaused ? Mix_Pause(-1) : Mix_Resume(-1);
}

void Sounds::OpenDevice()
{
    if (HasDevice) return;
    const bool isReady = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    if (isReady) Mix_Init(MIX_INIT_OGG); // must run before several threads decode sounds
    HasDevice = isReady && Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024) == 0;
    if (HasDevice) return void(Mix_RegisterEffect(MIX_CHANNEL_POST, Limit, nullptr, nullptr));
    Log(Level::Info, "no sound: {0}", SDL_GetError());
    if (isReady) SDL_QuitSubSystem(SDL_INIT_AUDIO); // SDL's audio thread must not outlive the program
}

void Sounds::CloseDevice()
{
    if (!HasDevice) return;
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    HasDevice = false;
}

SoundGroup* Sounds::Group(std::string_view name)
{
    for (SoundGroup& group : m_Groups) {
        if (group.m_Name == name) return &group;
    }
    return nullptr;
}

// Returns whether the same sound began less than RepeatSeconds ago or is still loading. If a loading sound were
// played again, both copies would begin in the same frame.
bool Sounds::HasJustBegun(Name asset) const
{
    return std::any_of(m_Voices.begin(), m_Voices.end(), [asset](const Voice& voice) {
        return voice.Id != 0 && voice.Age < RepeatSeconds && voice.AssetName == asset;
    });
}

// Returns a channel that no voice uses; −1: all are in use. A voice keeps its channel after its sound has ended,
// until the voice is removed.
int Sounds::FreeChannel() const
{
    for (int channel = 0; channel < Mix_AllocateChannels(-1); ++channel) {
        const auto isIts = [channel](const Voice& voice) { return voice.Channel == channel; };
        if (std::none_of(m_Voices.begin(), m_Voices.end(), isIts)) return channel;
    }
    return -1;
}

// Returns whether the group has room for a sound of this priority. In a full group, ends the least important voice;
// among equal ones, the oldest.
bool Sounds::MakeRoom(const SoundGroup& group, int priority)
{
    int count = 0;
    Voice* least = nullptr;
    for (Voice& voice : m_Voices) {
        if (voice.Group != &group || voice.Id == 0 || voice.IsFadingOut()) continue;
        ++count;
        if (!least || voice.Options.Priority > least->Options.Priority) least = &voice;
    }
    if (count < group.m_MaxVoices) return true;
    if (!least || least->Options.Priority < priority) return false;
    End(*least);
    return true;
}

// Returns whether a group with a single voice, such as the music, is loading its next sound. Its old sound fades out
// when the next one is loaded.
bool Sounds::IsNextLoading(const SoundGroup& group) const
{
    return group.m_MaxVoices == 1 && std::any_of(m_Voices.begin(), m_Voices.end(), [&](const Voice& voice) {
               return voice.Group == &group && voice.Id != 0 && !voice.IsStarted;
           });
}

int Sounds::Play(Name asset, const std::string& group, const SoundOptions& options)
{
    SoundGroup* into = Group(group);
    if (!into || into->m_MaxVoices == 0) {
        LogOnce(Level::Warning, "sound group \"{0}\" is unknown, playing nothing", group);
        return 0;
    }
    if (options.Owner && !options.Owner->IsOpen()) return 0;
    if ((!options.Loop && HasJustBegun(asset)) || !MakeRoom(*into, options.Priority)) return 0;
    const int id = ++m_Last;
    const auto what = The<Assets>().Load<SoundAsset>(asset.Text(), 30);
    Voice voice{.Id = id, .Group = into, .Options = options, .AssetName = asset, .Sound = what};
    if (options.Position || options.FollowedObject)
        voice.Position = options.Position ? *options.Position : options.FollowedObject->Position();
    else
        voice.Options.SpatialBlend = 0;
    if (options.FadeIn > 0) {
        voice.Fade = 0;
        voice.FadeStep = 1 / options.FadeIn;
    }
    if (options.Owner)
        options.Owner->AtEnd([id] {
            if (Has<Sounds>()) The<Sounds>().Stop(id);
        });
    voice.Options.Owner = nullptr;
    m_Voices.push_back(std::move(voice));
    return id;
}

void Sounds::Stop(int id, float fade)
{
    for (Voice& voice : m_Voices) {
        if (voice.Id != id || id == 0) continue;
        if (fade > 0 && voice.IsStarted)
            voice.FadeStep = -1 / fade;
        else
            End(voice);
    }
}

void Sounds::StopAll(float fade)
{
    for (size_t i = m_Voices.size(); i-- > 0;) {
        if (i < m_Voices.size()) Stop(m_Voices[i].Id, fade);
    }
}

bool Sounds::IsPlaying(int id) const
{
    return id != 0 &&
           std::any_of(m_Voices.begin(), m_Voices.end(), [id](const Voice& voice) { return voice.Id == id; });
}

void Sounds::Begin(Voice& voice)
{
    voice.IsStarted = true;
    if (voice.Sound.IsFailed()) return End(voice);
    if (!voice.Sound->Chunk) return;
    voice.Channel = FreeChannel();
    if (voice.Channel < 0) return End(voice);
    UpdateVolume(voice);
    for (Side& side : Sides[size_t(voice.Channel)]) side.Current = side.Target.load();
    Mix_RegisterEffect(voice.Channel, Smooth, nullptr, nullptr); // smooths volume changes until the sound is over
    Mix_PlayChannel(voice.Channel, voice.Sound->Chunk, voice.Options.Loop ? -1 : 0);
}

void Sounds::End(Voice& voice) // makes the voice's id invalid and fades it out
{
    voice.Id = 0;
    voice.Fade = 0;
    voice.FadeStep = -1;
}

void Sounds::UpdateVolume(const Voice& voice) const
{
    if (voice.Channel < 0) return;
    float loudness = Loudness * voice.Options.Volume * std::max(voice.Fade, 0.f) * voice.Group->Loudness() *
                     m_Groups.back().Loudness(),
          side = 0;
    if (!voice.Options.IsWarning) loudness *= m_OtherVolume;
    if (voice.Options.SpatialBlend > 0) {
        const Vec3 offset = m_ListenerRotation.Inverse() * (voice.Position - m_ListenerPosition);
        const float near = 1 - Clamp01(Length(offset) / std::max(voice.Options.MaxDistance, 0.01f));
        loudness *= Lerp(1.f, near, voice.Options.SpatialBlend);
        side = Normalize(offset).X * voice.Options.SpatialBlend * Clamp01(Length(offset) / 3) * 0.8f;
    }
    auto& [left, right] = Sides[size_t(voice.Channel)];
    left.Target = MixVolume * loudness * (1 - std::max(side, 0.f));
    right.Target = MixVolume * loudness * (1 + std::min(side, 0.f));
}

void Sounds::Frame(float realSeconds)
{
    m_FadeTime += realSeconds;
    for (; m_FadeTime >= 0.1f; m_FadeTime -= 0.1f) {
        for (SoundGroup& group : m_Groups) group.m_Fade = MoveTowards(group.m_Fade, group.m_FadeTo, 0.02f);
    }
    const bool isWarned = std::any_of(m_Voices.begin(), m_Voices.end(), [](const Voice& voice) {
        return voice.Options.IsWarning && voice.IsStarted && voice.Age < WarningSeconds && !voice.IsFadingOut() &&
               voice.Group->Loudness() > 0;
    });
    m_OtherVolume = isWarned ? MoveTowards(m_OtherVolume, 0.3f, 20 * realSeconds)
                             : MoveTowards(m_OtherVolume, 1, 2 * realSeconds);
    for (Voice& voice : m_Voices) {
        if (voice.Id != 0 && !voice.IsStarted && voice.Sound.IsDone()) Begin(voice);
        if (!voice.IsStarted) continue;
        voice.Age += realSeconds;
        if (voice.Options.FollowedObject) voice.Position = voice.Options.FollowedObject->Position();
        if (!voice.IsFadingOut() || !IsNextLoading(*voice.Group))
            voice.Fade = std::min(voice.Fade + voice.FadeStep * realSeconds, 1.f);
        UpdateVolume(voice);
        const bool hasFadedOut = voice.IsFadingOut() && voice.Fade <= 0;
        if (hasFadedOut) voice.Id = 0;
        const bool isOver = voice.Channel >= 0
                                ? !Mix_Playing(voice.Channel) || (hasFadedOut && IsSilent(voice.Channel))
                                : !voice.Options.Loop && voice.Age > SilentSeconds;
        if (!isOver) continue;
        if (voice.Channel >= 0) Mix_HaltChannel(std::exchange(voice.Channel, -1));
        voice.Id = 0;
    }
    std::erase_if(m_Voices, [](const Voice& voice) { return voice.Id == 0 && voice.Channel < 0; });
}

}
