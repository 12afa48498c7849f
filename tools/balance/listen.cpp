#include "balance/listen.h"

#include "engine/app/tables.h"
#include "engine/base/assets.h"
#include "engine/base/text.h"
#include "engine/sound/sounds.h"
#include "game/data/rows/system.h"
#include "pack/loudness.h"
#include "players/game.h"
#include "players/runs.h"
#include "players/stages.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <numbers>
#include <set>
#include <string>
#include <vector>

using engine::The;
using pack::Lufs;

namespace {
constexpr int Rate = 44100, FrameSamples = Rate / 60;
constexpr size_t Begins = 2 * Rate; // samples in the first two seconds of a sound
SDL_AudioSpec Mixer;                // the format that the mixer requested
}

// The mixer gets no sound device. Its output is read after each frame of the game, so that a minute takes seconds,
// also on a busy machine, and each run sounds the same.
SDL_AudioDeviceID SDL_OpenAudioDevice(const char*, int, const SDL_AudioSpec* wanted, SDL_AudioSpec* given, int)
{
    Mixer = *wanted;
    Mixer.size = Uint32(wanted->samples * wanted->channels * 2);
    Mixer.silence = 0;
    *given = Mixer;
    return 1000; // an unused device id, so that pausing or locking this device does nothing
}

namespace {

std::array<int16_t, FrameSamples * 2> ReadMixer() // returns the mixer's output for one frame of the game
{
    std::array<int16_t, FrameSamples * 2> samples;
    Mixer.callback(Mixer.userdata, reinterpret_cast<Uint8*>(samples.data()), int(sizeof samples));
    return samples;
}

struct Stereo {
    pack::EarFilter Left, Right;
    double operator()(float left, float right) // returns the power of the filtered sound
    {
        const double l = Left(left), r = Right(right);
        return l * l + r * r;
    }
};

struct Voice {
    std::string Name; // name of the sound: "UISound/20100"
    size_t Begin = 0; // frame of the game in which the sound starts, counted from 0
    size_t Samples = 0, Length = 0;
    double Power = 0; // sum of the sound's power, weighted like human hearing
    double First = 0; // like Power, but only for the first two seconds of the sound
    bool IsWarning = false, IsCut = false;
    Stereo Weigh = {};
};

struct Recording {
    std::vector<int16_t> Samples; // samples, alternately for left and right
    std::vector<Voice> Voices;
    std::vector<double> Powers; // power of all sounds except warnings, for each frame of the game
};

// Records each channel of the mixer, and their sum.
class MixerRecorder {
public:
    explicit MixerRecorder(Recording& recording) : m_Recording(recording)
    {
        Current = this;
        for (const std::string& asset : The<engine::Assets>().List("Assets/GameMain/Sounds/")) {
            m_Assets.push_back(The<engine::Assets>().LoadNow<engine::SoundAsset>(asset));
            const size_t folder = asset.rfind('/', asset.rfind('/') - 1) + 1;
            m_Names[m_Assets.back()->Chunk] = asset.substr(folder, asset.rfind('.') - folder);
        }
        const auto findWarnings = [&](const auto& rows, const std::string& folder) {
            for (const auto* row : rows) {
                if (row->Volume >= 1) m_Warnings.insert(folder + row->AssetName);
            }
        };
        findWarnings(engine::Rows<game::DRGameSound>().All(), "GameSound/");
        findWarnings(engine::Rows<game::DRUISound>().All(), "UISound/");
    }
    ~MixerRecorder() { Current = nullptr; }

    void ListenToFrame()
    {
        m_Recording.Powers.push_back(0);
        for (int channel = 0; channel < Mix_AllocateChannels(-1); ++channel) {
            if (!Mix_Playing(channel) || m_Taps[size_t(channel)] != 0) continue;
            const Mix_Chunk* chunk = Mix_GetChunk(channel);
            const std::string& name = m_Names[chunk];
            m_Recording.Voices.push_back({.Name = name,
                                          .Begin = m_Recording.Powers.size() - 1,
                                          .Length = chunk->alen / 4,
                                          .IsWarning = m_Warnings.contains(name)});
            m_Taps[size_t(channel)] = m_Recording.Voices.size();
            Mix_RegisterEffect(channel, Tap, End, nullptr);
        }
        const auto samples = ReadMixer();
        m_Recording.Samples.insert(m_Recording.Samples.end(), samples.begin(), samples.end());
    }

private:
    static Voice& At(int channel) { return Current->m_Recording.Voices[Current->m_Taps[size_t(channel)] - 1]; }
    static void Tap(int channel, void* stream, int size, void*)
    {
        Voice& voice = At(channel);
        const auto* samples = static_cast<const int16_t*>(stream);
        constexpr float scale = 4.f / 32768; // the mixer plays all channels at a quarter of their volume
        double power = 0;
        for (int i = 0; i < size / 4; ++i)
            power += voice.Weigh(float(samples[2 * i]) * scale, float(samples[2 * i + 1]) * scale);
        voice.Samples += size_t(size / 4);
        voice.Power += power;
        if (voice.Samples <= Begins) voice.First += power;
        if (!voice.IsWarning) Current->m_Recording.Powers.back() += power;
    }
    static void End(int channel, void*)
    {
        if (!Current) return; // the recording has ended
        At(channel).IsCut = At(channel).Samples < At(channel).Length;
        Current->m_Taps[size_t(channel)] = 0;
    }

    static inline MixerRecorder* Current = nullptr;
    Recording& m_Recording;
    std::array<size_t, 64> m_Taps{}; // for each channel: index of its sound in Voices, plus 1; 0: no sound
    std::vector<engine::Asset<engine::SoundAsset>> m_Assets;
    std::map<const Mix_Chunk*, std::string> m_Names;
    std::set<std::string> m_Warnings;
};

// Returns the average loudness of blocks of 0.4 s. Much quieter blocks are ignored.
double Loudness(const std::vector<double>& powers)
{
    std::vector<double> blocks;
    for (size_t at = 0; at + 24 <= powers.size(); at += 6) {
        double sum = 0;
        for (size_t i = at; i < at + 24; ++i) sum += powers[i];
        blocks.push_back(sum / 24 / FrameSamples);
    }
    double floor = -70;
    for (int round = 0; round < 2; ++round) {
        double sum = 0;
        int count = 0;
        for (const double block : blocks) {
            if (Lufs(block) > floor) {
                sum += block;
                ++count;
            }
        }
        if (round == 1 || count == 0) return count == 0 ? -100 : Lufs(sum / count);
        floor = Lufs(sum / count) - 10;
    }
    return 0;
}

// Returns the highest peak, also between the samples: uses four times as many interpolated samples.
double TruePeak(const std::vector<int16_t>& samples)
{
    constexpr int Reach = 8;
    float weights[4][2 * Reach];
    for (int phase = 0; phase < 4; ++phase) {
        for (int i = 0; i < 2 * Reach; ++i) {
            const double at = i - Reach + 1 - phase / 4.0, x = std::numbers::pi * at;
            weights[phase][i] = float((at == 0 ? 1 : std::sin(x) / x) * (0.5 + 0.5 * std::cos(x / Reach)));
        }
    }
    float peak = 0;
    for (size_t ear = 0; ear < 2; ++ear) {
        for (size_t at = 2 * Reach; at + 2 * Reach < samples.size() / 2; ++at) {
            if (std::abs(samples[2 * at + ear]) < peak / 2) continue;
            for (const auto& phase : weights) {
                float sum = 0;
                for (int i = 0; i < 2 * Reach; ++i) sum += phase[i] * samples[2 * (at + size_t(i) - Reach + 1) + ear];
                peak = std::max(peak, std::abs(sum));
            }
        }
    }
    return 20 * std::log10(std::max(peak, 1.f) / 32768);
}

double Decibels(double power) { return 10 * std::log10(power + 1e-12); }

// Returns how many decibels louder this sound begins than all other sounds together, except warnings.
double LoudnessOverRest(const Recording& recording, const Voice& voice)
{
    double all = 0;
    for (size_t i = 0;
         i <= std::min(voice.Samples, Begins) / FrameSamples && voice.Begin + i < recording.Powers.size(); ++i)
        all += recording.Powers[voice.Begin + i];
    return Decibels(voice.First) - Decibels(voice.IsWarning ? all : std::max(all - voice.First, 0.0));
}

void PrintSounds(const Recording& recording)
{
    struct Kind {
        int Times = 0, Cut = 0;
        double Power = 0, LoudnessOverRest = 0, Least = 100;
    };
    std::map<std::string, Kind> kinds;
    for (const Voice& voice : recording.Voices) {
        Kind& kind = kinds[voice.Name];
        const double over = LoudnessOverRest(recording, voice);
        ++kind.Times;
        kind.Power += voice.Power;
        kind.LoudnessOverRest += over;
        kind.Least = std::min(kind.Least, over);
        kind.Cut += voice.IsCut;
    }
    for (const auto& [name, kind] : kinds)
        std::printf("%-20s %4d times  %3d cut  %6.1f LUFS in all  %6.1f dB over the rest, at the least %6.1f\n",
                    name.c_str(), kind.Times, kind.Cut,
                    Lufs(kind.Power / double(recording.Powers.size()) / FrameSamples),
                    kind.LoudnessOverRest / kind.Times, kind.Least);
}

double StereoDifference(const std::vector<int16_t>& samples) // largest difference in loudness between left and right
{
    double max = 0;
    constexpr size_t part = 5 * Rate;
    for (size_t begin = 0; (begin + part) * 2 <= samples.size(); begin += part) {
        pack::EarFilter ears[2];
        double power[2] = {};
        for (size_t i = begin * 2; i < (begin + part) * 2; ++i) {
            const double value = ears[i % 2](float(samples[i]) / 32768);
            power[i % 2] += value * value;
        }
        if (power[0] + power[1] < 1e-6 * part) continue;
        max = std::max(max, std::abs(Decibels(power[0]) - Decibels(power[1])));
    }
    return max;
}

void WriteWav(const std::string& name, const std::vector<int16_t>& sound) // writes a .wav file
{
    std::FILE* file = std::fopen(name.c_str(), "wb");
    if (!file) return;
    const uint32_t size = uint32_t(sound.size() * 2);
    const uint32_t numbers[] = {0x46464952, size + 36, 0x45564157, 0x20746d66, 16,  0x00020001,
                                Rate,       Rate * 4,  0x00100004, 0x61746164, size};
    std::fwrite(numbers, 4, std::size(numbers), file);
    std::fwrite(sound.data(), 2, sound.size(), file);
    std::fclose(file);
}

struct Report {
    int Index;
    bool HasSucceeded;
    char Line[400];
};

constexpr int Lobby = 0, SevenHeroes = 7;

std::string NameOf(int stage)
{
    return stage == Lobby ? "lobby" : stage == SevenHeroes ? "seven heroes" : Title(stage);
}

void RecordStage(Recording& recording, int stage)
{
    Game game(3);
    game.EachFrame = ReadMixer; // also before the recording: a stopped sound ends when the mixer has faded it out
    game.WaitForLobby();
    if (stage == SevenHeroes)
        game.ToBattle(1081, {1001, 1004, 1005, 1006, 1007, 1008, 1009}, 12);
    else if (stage != Lobby)
        game.ToBattle(stage);
    MixerRecorder recorder(recording);
    game.EachFrame = [&] { recorder.ListenToFrame(); };
    if (stage != Lobby) game.PlayFight(Tactic::Fetches);
    game.Run(stage == Lobby ? 60 : 10);
}

Report Evaluate(const Recording& recording, int index, int stage)
{
    std::vector<double> powers; // power of the mixer's output, one value per frame of the game
    Stereo both;
    for (size_t i = 0; i < recording.Samples.size(); i += 2) {
        if (i % (FrameSamples * 2) == 0) powers.push_back(0);
        powers.back() += both(float(recording.Samples[i]) / 32768, float(recording.Samples[i + 1]) / 32768);
    }
    double music = 0, heroes = 0, others = 0, hidden = 100;
    std::string warning = "none";
    int cutSounds = 0;
    for (const Voice& voice : recording.Voices) {
        const bool isHero = voice.Name.starts_with("GameSound/2"); // sounds of heroes have numbers that begin with 2
        (voice.Name.starts_with("Music") ? music : isHero ? heroes : others) += voice.Power;
        // Ignores sounds that others cover: a full group ends its least important sound, even if it is new.
        cutSounds += voice.IsCut && voice.Samples < Rate / 20 && LoudnessOverRest(recording, voice) > -6;
        if (!voice.IsWarning || voice.IsCut || LoudnessOverRest(recording, voice) > hidden) continue;
        hidden = LoudnessOverRest(recording, voice);
        warning = voice.Name;
    }
    const auto part = [&](double power) { return Lufs(power / double(powers.size()) / FrameSamples); };
    const double loudness = Loudness(powers), peak = TruePeak(recording.Samples),
                 ears = StereoDifference(recording.Samples);
    Report report{.Index = index, .HasSucceeded = true};
    const auto mark = [&](bool hasSucceeded) {
        report.HasSucceeded &= hasSucceeded;
        return hasSucceeded ? ' ' : '!';
    };
    const bool isLoudEnough = stage == SevenHeroes ? loudness < -12 : loudness > -18 && loudness < -14;
    std::snprintf(report.Line, sizeof report.Line,
                  "%-13s %7.1f%c %5.1f%c %5.1f%c %7.1f%c %-16s %4d%c  %6.1f %6.1f %6.1f", NameOf(stage).c_str(),
                  loudness, mark(isLoudEnough), peak, mark(peak < -1), ears, mark(ears < 1), hidden, mark(hidden > 6),
                  warning.c_str(), cutSounds, mark(cutSounds == 0), part(music), part(heroes), part(others));
    return report;
}

}

bool Listen(int only)
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    std::vector<int> stages{Lobby, 1011, 1051, 2031, 1101, 100001, 200001, 300001, 400001, 500001, SevenHeroes};
    if (only >= 0) stages = {only};
    std::vector<Report> reports;
    const bool didPlay = PlayRuns<Report>(int(stages.size()), reports, [&](int run, const auto& send) {
        engine::Sounds::OpenDevice();
        Recording recording;
        RecordStage(recording, stages[size_t(run)]);
        WriteWav("build/" + NameOf(stages[size_t(run)]) + ".wav", recording.Samples);
        if (only >= 0) {
            PrintSounds(recording);
            std::fflush(stdout);
        }
        send(Evaluate(recording, run, stages[size_t(run)]));
    });
    std::sort(reports.begin(), reports.end(), [](const auto& a, const auto& b) { return a.Index < b.Index; });
    bool hasSucceeded = didPlay;
    std::printf("%-13s %7s %6s %6s   %-24s %5s   %6s %6s %6s\n", "", "LUFS", "peak", "ears", "weakest warning", "cut",
                "music", "heroes", "others");
    for (const Report& report : reports) {
        std::printf("%s\n", report.Line);
        hasSucceeded &= report.HasSucceeded;
    }
    return hasSucceeded;
}
