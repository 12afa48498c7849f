#pragma once
#include <string>
#include <string_view>
#include <vector>

// Sounds from short recipes: layers of a wave, a pitch (or from>to), seconds and options, joined by "+".
//     pluck 190>90 .12 + noise 4000>900 .08        voice 110>70 .9 vib5 lp900
namespace pack {

inline constexpr int SampleRate = 44100;
using Wave = std::vector<float>; // one channel, −1…1

struct Layer {
    enum Shape { sine, tri, saw, square, noise, pluck, voice } Shape = sine;
    float From = 440, To = 440; // Hz; of noise: how bright it is
    float Seconds = 0.2f;
    float LowPass = 0; // lp900
    float Vibrato = 0; // vib5: so many times a second
    int Repeats = 1;   // x3/.08: three times, so many seconds apart
    float Apart = 0;
    float Volume = 1;       // v.5
    float Delay = 0;        // at.1
    bool IsSoft = false;    // soft: swells in place of a blow
    bool IsHeld = false;    // held: does not die away; for loops
    bool IsEndless = false; // of a loop: its end is not faded, see Close
};

std::vector<Layer> ReadRecipe(std::string_view recipe); // an error names the word
Wave Render(const std::vector<Layer>& layers, float pitch = 1, float length = 1, unsigned seed = 1);
void Add(Wave& into, const Wave& what, float at, float volume); // at: seconds
void Close(Wave& wave);                                         // to a loop: its end is laid over its beginning
void Level(Wave& wave, float loudness); // of its loudest twentieth of a second, as ears weigh it; never clipped
std::string OggBytes(const Wave& left, const Wave& right = {}); // the same sound gives the same bytes

}
