#pragma once
#include <string>
#include <string_view>
#include <vector>

// Makes sounds from short recipes: layers of a wave, a pitch (or from>to), seconds and options, joined by "+".
//     pluck 190>90 .12 + noise 4000>900 .08        voice 110>70 .9 vib5 lp900
namespace pack {

inline constexpr int SampleRate = 44100;
using Waveform = std::vector<float>; // samples of one channel, −1 to 1

struct Layer {
    enum Shape { sine, tri, saw, square, noise, pluck, voice } Shape = sine;
    float StartHertz = 440, EndHertz = 440; // pitch; noise: higher values sound brighter
    float Seconds = 0.2f;
    float LowPass = 0; // option lp900: removes frequencies above 900 Hz
    float Vibrato = 0; // option vib5: the pitch swings 5 times per second
    int Repeats = 1;   // option x3/.08: plays 3 times, every 0.08 seconds
    float RepeatSeconds = 0;
    float Volume = 1;       // option v.5: half as loud
    float Delay = 0;        // option at.1: starts after 0.1 seconds
    bool IsSoft = false;    // option soft: slowly becomes louder
    bool IsHeld = false;    // option held: the sound does not become quieter, for loops
    bool IsEndless = false; // true: does not fade out, for loops; see MakeLoop
};

std::vector<Layer> ReadRecipe(std::string_view recipe); // throws if a word of the recipe is wrong
Waveform Render(const std::vector<Layer>& layers, float pitch = 1, float length = 1, unsigned seed = 1);
void MixInto(Waveform& into, const Waveform& sound, float at, float volume); // `at`: start in seconds
void MakeLoop(Waveform& wave); // mixes the end into the beginning, for loops
// Scales a sound so that its loudest twentieth of a second has this loudness, or less if it would clip.
void SetLoudness(Waveform& wave, float loudness);
std::string OggBytes(const Waveform& left, const Waveform& right = {}); // the same sound always gives the same bytes

}
