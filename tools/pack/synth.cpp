/*
 * Turns recipes into samples and samples into Ogg Vorbis bytes. ReadRecipe parses the text into
 * layers, and Render computes each repeat of each layer, adds them up and removes the rumble.
 * MakeLoop and SetLoudness then change the finished wave in place, and OggBytes encodes it. For a
 * loop, the caller sets IsEndless in the layers before Render and calls MakeLoop afterwards. Noise
 * comes from a seeded generator, so equal arguments give equal sounds.
 */
#include "pack/synth.h"

#include "engine/base/text.h"
#include "pack/loudness.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vorbis/vorbisenc.h>

namespace pack {

using namespace engine;

namespace {

constexpr float Pi2 = 2 * std::numbers::pi_v<float>;

struct NoiseSource { // random numbers that are the same on all machines
    unsigned State;
    float operator()() // returns a random number from −1 to 1
    {
        // The multiplication is meant to overflow: unsigned arithmetic wraps around.
        State = State * 1664525u + 1013904223u;
        // Uses the upper 24 bits, which a float holds exactly. 0 gives −1, 8388608 gives 0, and 1
        // itself is not reached.
        return float(State >> 8) / float(1 << 23) - 1;
    }
};

// Moves its output towards the input by Share with each sample; a lower frequency gives a smaller
// share. At 1800 Hz, Share is about 0.23. Value carries over between calls, so each signal needs
// its own filter.
struct LowPass {
    float Value = 0, Hertz = 0, Share = 0;
    float operator()(float in, float hertz)
    {
        // Avoids computing std::exp for each sample while the pitch glides. Hertz starts at 0, so
        // the first call with a positive frequency sets Share.
        if (std::abs(hertz - Hertz) > Hertz * 0.01f) {
            Hertz = hertz;
            Share = 1 - std::exp(-Pi2 * hertz / SampleRate);
        }
        Value += Share * (in - Value);
        return Value;
    }
};

// A filter for the frequencies around a pitch, which makes the vowels of voices.
struct Formant {
    float Pull, Damp, Gain; // factors for the last output, the output before it, and the returned value
    // The last two inputs and the last two outputs.
    float X1 = 0, X2 = 0, Y1 = 0, Y2 = 0;
    Formant(float hertz, float width, float gain)
    {
        // Below 1 for a positive width, so the ringing dies away. A narrower band gives a value
        // nearer to 1 and rings longer.
        const float r = std::exp(-Pi2 / 2 * width / SampleRate);
        Pull = 2 * r * std::cos(Pi2 * hertz / SampleRate);
        Damp = r * r;
        // The factor 1 - r makes up for narrow bands ringing louder.
        Gain = gain * (1 - r);
    }
    float operator()(float in)
    {
        // Subtracting the input before the last cancels a constant input, so an offset in the
        // source does not pass through.
        const float y = in - X2 + Pull * Y1 - Damp * Y2;
        X2 = X1;
        X1 = in;
        Y2 = Y1;
        Y1 = y;
        return y * Gain;
    }
};

// Computes one repeat of one layer, without its delay. `pitch` and `length` are factors for the
// layer's own values. Each sample is a raw wave, then filtered, then multiplied by the volume
// curves.
Waveform RenderOne(const Layer& layer, float pitch, float length, unsigned seed)
{
    // At least one sample, because the steps below divide by count.
    const int count = std::max(1, int(layer.Seconds * length * SampleRate));
    Waveform wave(size_t(count), 0.f);
    NoiseSource dice{seed};
    LowPass noiseFilter, soft, soft2;
    Formant vowels[] = {{470, 110, 1}, {850, 140, 0.6f}, {2300, 260, 0.2f}};
    std::vector<float> string; // one period of a plucked string
    size_t at = 0;
    float phase = 0, breath = 0, glide = layer.StartHertz * pitch, fall = 1;
    // Multiplying by a constant factor makes the pitch glide evenly to the ear: 900>250 is at
    // about 474 Hz halfway, not 575. Both pitches must be above 0, which ReadRecipe ensures.
    const float glideStep = std::pow(layer.EndHertz / layer.StartHertz, 1 / float(count));
    // Lets the volume fall to exp(-3.5), about 3%, at the end.
    const float fallStep = layer.IsHeld || layer.IsSoft ? 1 : std::exp(-3.5f / float(count));
    // Length of the fade-out in samples: 0.03 seconds, or 30% of a layer shorter than 0.1 seconds.
    // With 1, the fade factor below stays at 1 up to the last sample.
    const float fade = layer.IsEndless ? 1 : std::min(0.03f, layer.Seconds * 0.3f) * SampleRate;
    for (int i = 0; i < count; ++i, glide *= glideStep, fall *= fallStep) {
        float hertz = glide;
        if (layer.Vibrato > 0) hertz *= 1 + 0.03f * std::sin(Pi2 * layer.Vibrato * float(i) / SampleRate);
        // Adding up the phase keeps the wave free of jumps while the pitch changes; computing it
        // from time and the current pitch would not.
        phase += hertz / SampleRate;
        if (phase >= 1) phase -= 1;
        float value = 0;
        switch (layer.Shape) {
        case Layer::sine: value = std::sin(Pi2 * phase); break;
        case Layer::tri: value = 4 * std::abs(phase - 0.5f) - 1; break;
        case Layer::saw: value = 2 * phase - 1; break;
        case Layer::square: value = phase < 0.5f ? 0.8f : -0.8f; break;
        // For noise, the pitch is the limit of the low-pass filter.
        case Layer::noise: value = 1.8f * noiseFilter(dice(), hertz); break;
        case Layer::pluck:
            if (string.empty()) {
                // The length is fixed by the pitch at the first sample: 440 Hz gives 100 samples.
                // At least 2, so that each sample has a neighbour.
                string.resize(size_t(std::max(2.f, SampleRate / hertz)));
                for (float& s : string) s = noiseFilter(dice(), 1800) * 2.5f;
            }
            value = string[at];
            // Averaging neighbours dulls the string with each pass, as high frequencies fade
            // first. Twice 0.497 is below 1, so the low ones fade too.
            string[at] = 0.497f * (string[at] + string[at + 1 < string.size() ? at + 1 : 0]);
            at = at + 1 < string.size() ? at + 1 : 0;
            break;
        case Layer::voice: {
            breath += 0.0004f * (dice() - breath * 0.02f); // small random changes, as in a real voice
            const float source = 2 * phase - 1 + 0.25f * dice() + breath;
            for (Formant& vowel : vowels) value += vowel(source);
            // tanh keeps the sum of the three filters between −1 and 1.
            value = std::tanh(value + 0.12f * source);
            break;
        }
        }
        // Two filters in a row cut high frequencies more steeply than one.
        if (layer.LowPass > 0) value = soft2(soft(value, layer.LowPass), layer.LowPass);
        // A soft layer swells to the middle and sinks again. The others rise within 90 samples,
        // about 2 milliseconds, which avoids a click.
        const float begin = layer.IsSoft ? std::sin(Pi2 / 2 * float(i) / float(count)) : std::min(1.f, float(i) / 90);
        wave[size_t(i)] = value * begin * fall * std::min(1.f, float(count - i) / fade) * layer.Volume;
    }
    return wave;
}

}

// The first three words of a layer are found by position: wave, pitch, seconds. The options after
// them can be in any order, and a repeated option replaces the earlier value.
std::vector<Layer> ReadRecipe(std::string_view recipe)
{
    static constexpr std::string_view shapes[] = {"sine", "tri", "saw", "square", "noise", "pluck", "voice"};
    std::vector<Layer> layers;
    for (const std::string_view text : Split(recipe, '+')) {
        Layer layer;
        int index = 0;
        for (const std::string_view word : Words(text)) {
            const auto after = [&](size_t count) { return ToFloat(word.substr(count)); };
            if (index == 0) {
                const auto found = std::find(std::begin(shapes), std::end(shapes), word);
                if (found == std::end(shapes))
                    Fail("{0}: unknown wave; allowed are sine, tri, saw, square, noise, pluck and voice", word);
                // The names in `shapes` must stay in the order of the enum: "saw" is at index 2,
                // which is Layer::saw.
                layer.Shape = decltype(layer.Shape)(found - std::begin(shapes));
            } else if (index == 1) {
                // Without ">" there is one part, so front and back are the same pitch.
                const auto ends = Split(word, '>');
                layer.StartHertz = ToFloat(ends.front());
                layer.EndHertz = ToFloat(ends.back());
                if (ends.size() > 2 || layer.StartHertz < 10 || layer.EndHertz < 10)
                    Fail("{0} is not a pitch like 440 or 900>250, in Hz from 10 up", word);
            } else if (index == 2) {
                layer.Seconds = ToFloat(word);
                if (layer.Seconds <= 0 || layer.Seconds > 30) Fail("{0} is not a length from 0 to 30 seconds", word);
            } else if (word == "soft") {
                layer.IsSoft = true;
            } else if (word == "held") {
                layer.IsHeld = true;
            } else if (word.starts_with("lp")) {
                layer.LowPass = after(2);
            } else if (word.starts_with("vib")) {
                layer.Vibrato = after(3);
            } else if (word.starts_with("at")) {
                layer.Delay = after(2);
            } else if (word.starts_with("v")) {
                // Must be tested after "vib", which also starts with "v".
                layer.Volume = after(1);
            } else if (word.starts_with("x") && word.find('/') != std::string_view::npos) {
                // In x3/.08 the slash is at 2: the count is "3" and the interval is ".08".
                const size_t slash = word.find('/');
                layer.Repeats = ToInt(word.substr(1, slash - 1));
                layer.RepeatSeconds = after(slash + 1);
            } else {
                Fail("{0}: unknown option; allowed are soft, held, lp, vib, at, v and x", word);
            }
            ++index;
        }
        if (index < 3) Fail("\"{0}\": expected a wave, a pitch and seconds", Trim(text));
        layers.push_back(layer);
    }
    return layers;
}

// Lengthens `into` if needed, so sounds can be added in any order. `at` must not be negative. The
// sum can exceed 1.
void MixInto(Waveform& into, const Waveform& sound, float at, float volume)
{
    const size_t begin = size_t(at * SampleRate);
    if (into.size() < begin + sound.size()) into.resize(begin + sound.size(), 0.f);
    for (size_t i = 0; i < sound.size(); ++i) into[begin + i] += sound[i] * volume;
}

Waveform Render(const std::vector<Layer>& layers, float pitch, float length, unsigned seed)
{
    Waveform wave;
    for (const Layer& layer : layers) {
        // The seed changes for each repeat, so noise is not the same twice. `length` scales the
        // starts as well: x3/.08 with length 0.95 starts at 0, 0.076 and 0.152 seconds.
        for (int i = 0; i < layer.Repeats; ++i)
            MixInto(wave, RenderOne(layer, pitch, length, seed += 77),
                    (layer.Delay + layer.RepeatSeconds * float(i)) * length, 1);
    }
    LowPass rumble; // its output, frequencies below 40 Hz, is removed: it is hardly audible
    for (float& value : wave) value -= rumble(value, 40);
    return wave;
}

// The first sample becomes the one that followed the new last sample, so the jump back to the
// start is smooth. The wave gets shorter by the seam: one second loses 1323 of 44100 samples.
void MakeLoop(Waveform& wave)
{
    // With at most half the wave, the samples read from the end are not yet overwritten.
    const size_t seam = std::min(wave.size() / 2, size_t(0.03f * SampleRate)), length = wave.size() - seam;
    for (size_t i = 0; i < seam; ++i) {
        const float share = float(i) / float(seam);
        // The squares of the two factors add up to 1, which keeps the loudness even where the two
        // parts are unrelated.
        wave[i] = wave[i] * std::sqrt(share) + wave[length + i] * std::sqrt(1 - share);
    }
    wave.resize(length);
}

void SetLoudness(Waveform& wave, float loudness)
{
    constexpr size_t window = SampleRate / 20;
    constexpr float max = 0.75f; // maximum peak, below 1 because decoding can increase it
    EarFilter ear;
    // Not 0, so that silence does not cause a division by zero below.
    float peak = 1e-6f;
    // Only this copy is filtered, for measuring; the wave itself is just scaled.
    Waveform filtered = wave;
    for (float& value : filtered) {
        peak = std::max(peak, std::abs(value));
        value = ear(value);
    }
    float loudest = 1e-6f;
    for (size_t at = 0; at < filtered.size(); at += window / 2) {
        float sum = 0;
        for (size_t i = at; i < std::min(at + window, filtered.size()); ++i) sum += filtered[i] * filtered[i];
        // Divides by the full window even at the end, so a sound shorter than the window counts as
        // quieter.
        loudest = std::max(loudest, std::sqrt(sum / window));
    }
    // With loudness 0.2, a loudest window of 0.1 asks for factor 2, but a peak of 0.5 allows only
    // 1.5.
    const float factor = std::min(loudness / loudest, max / peak);
    for (float& value : wave) value *= factor;
}

// `left` sets the length: a shorter `right` is filled up with silence, a longer one is cut. An
// empty `right` gives one channel.
std::string OggBytes(const Waveform& left, const Waveform& right)
{
    const int channels = right.empty() ? 1 : 2;
    vorbis_info info;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, channels, SampleRate, 0.35f) != 0) Fail("the sound cannot be encoded");
    vorbis_comment comment;
    vorbis_comment_init(&comment);
    vorbis_dsp_state state;
    vorbis_analysis_init(&state, &info);
    vorbis_block block;
    vorbis_block_init(&state, &block);
    ogg_stream_state stream;
    // A fixed stream number instead of a random one keeps the bytes the same in each run.
    ogg_stream_init(&stream, 1);

    std::string bytes;
    ogg_page page;
    // The page points into memory of the stream, so its bytes are copied before the next call.
    const auto append = [&] {
        bytes.append(reinterpret_cast<char*>(page.header), size_t(page.header_len));
        bytes.append(reinterpret_cast<char*>(page.body), size_t(page.body_len));
    };
    ogg_packet packets[3];
    vorbis_analysis_headerout(&state, &comment, &packets[0], &packets[1], &packets[2]);
    // The headers are flushed to pages of their own, because Vorbis audio must begin on a new
    // page.
    for (ogg_packet& packet : packets) ogg_stream_packetin(&stream, &packet);
    while (ogg_stream_flush(&stream, &page) != 0) append();

    // "<=" allows the last round with count 0: 2000 samples give counts of 1024, 976 and 0.
    for (size_t at = 0; at <= left.size();) {
        const size_t count = std::min<size_t>(1024, left.size() - at);
        if (count > 0) {
            float** buffer = vorbis_analysis_buffer(&state, int(count));
            std::copy_n(left.begin() + std::ptrdiff_t(at), count, buffer[0]);
            if (channels == 2) {
                for (size_t i = 0; i < count; ++i) buffer[1][i] = at + i < right.size() ? right[at + i] : 0;
            }
        }
        vorbis_analysis_wrote(&state, int(count)); // a count of 0 marks the end of the sound
        // The encoder collects samples into blocks, so one round can yield none or several.
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            ogg_packet packet;
            while (vorbis_bitrate_flushpacket(&state, &packet) != 0) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page) != 0) append();
            }
        }
        if (count == 0) break;
        at += count;
    }
    while (ogg_stream_flush(&stream, &page) != 0) append();

    // The info goes last, because the encoder state refers to it.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return bytes;
}

}
