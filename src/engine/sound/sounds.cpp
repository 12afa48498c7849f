#include "engine/sound/sounds.h"

#include "engine/base/log.h"

#include <SDL.h>
#include <SDL_mixer.h>

namespace engine {

namespace {
bool HasDevice = false;
constexpr float SilentSeconds = 1; // how long a sound that nobody hears counts as playing

// Voices are mixed at half their loudness, and their sum is doubled here: up to the knee as it is, above it bent, so
// that thirty at once press against the top and never break there.
void Limit(int, void* samples, int bytes, void*)
{
    constexpr int Top = 32767, Knee = 26000, Room = Top - Knee;
    for (int16_t *at = static_cast<int16_t*>(samples), *end = at + bytes / 2; at != end; ++at) {
        const int loud = std::abs(2 * int(*at)), over = loud - Knee;
        const int bent = over > 0 ? Knee + int(int64_t(Room) * over / (Room + over)) : loud;
        *at = int16_t(*at < 0 ? -bent : bent);
    }
}
}

std::shared_ptr<SoundAsset> SoundAsset::Read(const std::string&, std::string_view bytes)
{
    auto sound = std::make_shared<SoundAsset>();
    if (!HasDevice) return sound;
    SDL_RWops* source = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
    sound->Chunk = Mix_LoadWAV_RW(source, 0); // told to close it, it forgets that for some broken files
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
    for (const SoundGroup& group : m_Groups) voices += group.m_Voices;
    if (HasDevice) Mix_AllocateChannels(voices);
}

Sounds::~Sounds()
{
    if (HasDevice) Mix_HaltChannel(-1);
}

void Sounds::Hold(bool isHeld)
{
    if (HasDevice) isHeld ? Mix_Pause(-1) : Mix_Resume(-1);
}

void Sounds::OpenDevice()
{
    if (HasDevice) return;
    const bool isReady = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    HasDevice = isReady && Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024) == 0;
    if (HasDevice) return void(Mix_RegisterEffect(MIX_CHANNEL_POST, Limit, nullptr, nullptr));
    Log(Level::Info, "no sound: {0}", SDL_GetError());
    if (isReady) SDL_QuitSubSystem(SDL_INIT_AUDIO); // its thread would look for devices beyond the end of the program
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

// In a full group the least important voice gives way, among equals the oldest.
bool Sounds::MakeRoom(const SoundGroup& group, int priority)
{
    int count = 0;
    Voice* least = nullptr;
    for (Voice& voice : m_Voices) {
        if (voice.Group != &group || voice.Id == 0) continue;
        ++count;
        if (!least || voice.Options.Priority > least->Options.Priority) least = &voice;
    }
    if (count < group.m_Voices) return true;
    if (!least || least->Options.Priority < priority) return false;
    End(*least);
    return true;
}

int Sounds::Play(const std::string& asset, const std::string& group, const SoundOptions& options)
{
    SoundGroup* into = Group(group);
    if (!into || into->m_Voices == 0) {
        LogOnce(Level::Warning, "there is no sound group \"{0}\"", group);
        return 0;
    }
    if ((options.In && !options.In->IsOpen()) || !MakeRoom(*into, options.Priority)) return 0;
    const int id = ++m_Last;
    Voice voice{.Id = id, .Group = into, .Options = options, .What = The<Assets>().Load<SoundAsset>(asset, 30)};
    voice.Place = options.At.value_or(options.Follow ? options.Follow->Position() : Vec3{});
    if (options.FadeIn > 0) voice.Fade = 0, voice.FadeStep = 1 / options.FadeIn;
    if (options.In)
        options.In->AtEnd([id] {
            if (Has<Sounds>()) The<Sounds>().Stop(id);
        });
    voice.Options.In = nullptr;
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
    if (voice.What.IsFailed()) return End(voice);
    if (!voice.What->Chunk) return;
    voice.Channel = Mix_PlayChannel(-1, voice.What->Chunk, voice.Options.Loop ? -1 : 0);
    if (voice.Channel < 0) End(voice);
}

void Sounds::End(Voice& voice)
{
    if (voice.Channel >= 0) Mix_HaltChannel(voice.Channel);
    voice.Id = 0;
    voice.Channel = -1;
}

void Sounds::Hear(Voice& voice) const
{
    if (voice.Channel < 0) return;
    constexpr float half = 0.5f * 0.68f; // see Limit
    float loudness = half * voice.Options.Volume * voice.Fade * voice.Group->Loudness() * m_Groups.back().Loudness(),
          side = 0;
    if (voice.Options.Spatial > 0) {
        const Vec3 way = m_EarTurn.Inverse() * (voice.Place - m_Ear);
        const float near = 1 - Clamp01(Length(way) / std::max(voice.Options.MaxDistance, 0.01f));
        loudness *= Lerp(1.f, near, voice.Options.Spatial);
        side = Normalize(way).X * voice.Options.Spatial * Clamp01(Length(way) / 3) * 0.8f;
    }
    Mix_Volume(voice.Channel, int(Clamp01(loudness) * MIX_MAX_VOLUME + 0.5f));
    Mix_SetPanning(voice.Channel, Uint8(255 * (1 - std::max(side, 0.f))), Uint8(255 * (1 + std::min(side, 0.f))));
}

void Sounds::Frame(float realSeconds)
{
    m_FadeTime += realSeconds;
    for (; m_FadeTime >= 0.1f; m_FadeTime -= 0.1f) {
        for (SoundGroup& group : m_Groups) group.m_Fade = MoveTowards(group.m_Fade, group.m_FadeTo, 0.02f);
    }
    for (Voice& voice : m_Voices) {
        if (voice.Id != 0 && !voice.IsStarted && voice.What.IsDone()) Begin(voice);
        if (voice.Id == 0 || !voice.IsStarted) continue;
        voice.Age += realSeconds;
        if (voice.Options.Follow) voice.Place = voice.Options.Follow->Position();
        voice.Fade = Clamp01(voice.Fade + voice.FadeStep * realSeconds);
        const bool isOver =
            voice.Channel >= 0 ? !Mix_Playing(voice.Channel) : !voice.Options.Loop && voice.Age > SilentSeconds;
        if (isOver || (voice.FadeStep < 0 && voice.Fade <= 0))
            End(voice);
        else
            Hear(voice);
    }
    std::erase_if(m_Voices, [](const Voice& voice) { return voice.Id == 0; });
}

}
