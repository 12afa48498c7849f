/*
 * Turns music written as text into stereo sounds that can be looped, and packs the table that
 * refers to them. Perform first reads all lines into parts, then walks through the order and calls
 * Play for each note. Play chooses a recipe for the instrument, renders it once and mixes it into
 * the piece. At the end Perform folds the overhang back to the start and levels the loudness; this
 * order matters, because the folded notes add to the loudness. PackMusicPiece writes the result
 * and PackMusic the table.
 */
#include "engine/base/text.h"
#include "game/data/rows/system.h"
#include "pack/loudness.h"
#include "pack/synth.h"
#include "pack/tables.h"

#include <cmath>
#include <map>

namespace pack {

using namespace engine;

// A piece of music consists of parts with a few bars for each instrument, and the order in which they are played:
//     tempo 76
//     order A A B
//     A pad    Dm | Bb | F | C
//     A bass   d2 . d2 a1 | b-1 . . . | …       ".": rest; "-": hold the note; "b-": b flat
//     A drum   k . h . s . h h                   a line with fewer bars is repeated
namespace {

struct Stereo {
    Waveform Left, Right;
    // finished sounds by recipe, to reuse them
    std::map<std::string, Waveform> SoundsByRecipe;
    void Mix(const Waveform& wave, float at, float volume, float side) // `side`: -1 left, 1 right
    {
        // The squares of both factors add up to the square of `volume`, so a sound is equally
        // strong at each position: in the middle both sides get 0.71 of it. `side` must stay
        // between -1 and 1, or a root becomes NaN.
        MixInto(Left, wave, at, volume * std::sqrt((1 - side) / 2));
        MixInto(Right, wave, at, volume * std::sqrt((1 + side) / 2));
    }
};

int Semitone(std::string_view& text) // returns semitones above c; removes the note from `text`
{
    // The position of a letter is its semitone: c is 0, e is 4, f is 5, b is 11. The spaces stand
    // for the black keys, so a space must not count as a note.
    static constexpr std::string_view letters = "c d ef g a b";
    if (text.empty()) Fail("a note was expected");
    const size_t index = letters.find(char(std::tolower(text[0])));
    if (index == std::string_view::npos || text[0] == ' ') Fail("{0} is not a note", text);
    text.remove_prefix(1);
    int semitone = int(index);
    // A '-' right after the letter is always a flat: "b-1" gives 10 and leaves "1" as the octave.
    // C flat gives -1, which Hertz turns into the b below.
    if (!text.empty() && (text[0] == '#' || text[0] == '-' || text[0] == 'b')) {
        semitone += text[0] == '#' ? 1 : -1;
        text.remove_prefix(1);
    }
    return semitone;
}

// The a of octave 4 has semitone 9, so its exponent is 0 and the result 440. The a of octave 1
// lies 36 semitones lower, at 55. Semitones above 11 run on into the next octave.
float Hertz(int octave, int semitone) { return 440 * std::pow(2.f, float((octave - 4) * 12 + semitone - 9) / 12); }

float Note(std::string_view text)
{
    // This needs its own statement: it removes the note from `text`, and ToInt reads the octave
    // that is left.
    const int semitone = Semitone(text);
    return Hertz(ToInt(text), semitone);
}

std::vector<float> Chord(std::string_view text) // returns the frequencies of the notes in a chord like Dm, Bb or F7
{
    const int root = Semitone(text);
    // The middle note lies 3 semitones above the root for minor, 5 for a chord like "C4" and
    // otherwise 4. Dm has the root 2 and gives 2, 5 and 9, which are d, f and a.
    const int third = text.starts_with('m') ? 3 : text == "4" ? 5 : 4;
    std::vector<int> steps{0, third, 7};
    if (text.ends_with('7')) steps.push_back(10);
    if (!text.empty() && text != "m" && text != "7" && text != "m7" && text != "4") Fail("{0} is not a chord", text);
    std::vector<float> notes;
    for (const int step : steps) {
        const int semitone = root + step;
        notes.push_back(Hertz(semitone >= 8 ? 3 : 4, semitone)); // g sharp and above lie an octave lower
    }
    return notes;
}

// Adds one note of an instrument to the piece. `at`, `seconds`: its start and length.
void Play(Stereo& piece, std::string_view instrument, std::string_view note, float at, float seconds)
{
    // Start, volume and side are not part of the key, since Mix applies them. So a sound with the
    // same pitch and length is rendered once, however often it is played.
    const auto recipe = [&](const std::string& text, float volume, float side) {
        // A new recipe gets an empty wave here, which marks it as not yet rendered.
        Waveform& wave = piece.SoundsByRecipe[text];
        if (wave.empty()) wave = Render(ReadRecipe(text));
        piece.Mix(wave, at, volume, side);
    };
    if (instrument == "drum") {
        // The recipes of drums have fixed lengths, so `seconds` has no effect on them.
        if (note == "k") return recipe("sine 120>46 .22 + noise 1500>300 .03 v.3", 0.5f, 0);
        if (note == "s") return recipe("noise 3200>900 .16 + tri 190>150 .1 v.5", 0.22f, 0);
        if (note == "h") return recipe("noise 9000 .035", 0.09f, -0.2f);
        if (note == "t") return recipe("sine 160>80 .3 + noise 500>150 .1 v.3", 0.4f, 0.2f);
        if (note == "c") return recipe("noise 7000>3000 .9", 0.12f, 0.2f);
        Fail("{0}: unknown drum; allowed are k, s, h, t and c", note);
    }
    if (instrument == "pad") {
        const auto notes = Chord(note);
        float side = -0.5f;
        for (const float hertz : notes) {
            // A chord sounds a quarter longer than its step and so overlaps the next one. The
            // second saw is 0.4 % higher, which makes the two beat slowly against each other.
            const std::string length = NumberText(seconds * 1.25f);
            recipe(Format("saw {0} {1} soft lp700 + saw {2} {1} soft lp700 v.8 + sine {0} {1} soft v.5", hertz,
                          length, hertz * 1.004f),
                   0.075f, side);
            // Three notes stand at -0.5, 0 and 0.5. Chord returns at least three, so the divisor
            // is never 0.
            side += 1 / float(notes.size() - 1);
        }
        return;
    }
    const std::string hertz = NumberText(Note(note));
    if (instrument == "bass") // adds a plucked string, because small speakers cannot play low notes
        return recipe(Format("tri {0} {1} lp600 + sine {0} {1} v.7 + pluck {0} {1} v.6", hertz,
                             NumberText(std::max(0.2f, seconds * 0.95f))),
                      0.26f, 0);
    if (instrument == "saw")
        return recipe(Format("saw {0} {1} lp420 + saw {2} {1} lp420 v.7 + pluck {0} {1} v.6", hertz,
                             NumberText(seconds * 0.9f), NumberText(Note(note) * 1.006f)),
                      0.2f, 0);
    // 220 Hz is in the middle, 440 Hz at 0.25, and from about 505 Hz the limit of 0.3 holds. Harp
    // and pluck use opposite signs, so they lie on different sides at the same pitch.
    const float stereoPosition = std::clamp(std::log2(Note(note) / 220) / 4, -0.3f, 0.3f); // depends on the pitch
    if (instrument == "pluck")
        return recipe(Format("pluck {0} {1}", hertz, NumberText(std::max(1.2f, seconds))), 0.3f, -stereoPosition);
    if (instrument == "harp")
        return recipe(Format("pluck {0} {1}", hertz, NumberText(std::max(1.6f, seconds))), 0.24f, stereoPosition);
    if (instrument == "flute")
        return recipe(
            Format("tri {0} {1} soft vib5 lp1600 + noise {0} {1} soft v.08", hertz, NumberText(seconds * 1.05f)),
            0.13f, 0);
    Fail("{0}: unknown instrument; allowed are drum, pad, bass, saw, pluck, harp and flute", instrument);
}

// Parts, order and names are views into `text`, which must live until this function returns; the
// result holds none of them.
Stereo Perform(std::string_view text)
{
    struct Instrument {
        std::string_view Name;
        std::vector<std::vector<std::string_view>> Bars;
    };
    std::map<std::string_view, std::vector<Instrument>> parts;
    std::vector<std::string_view> order;
    float tempo = 90;
    for (const std::string_view line : Split(text, '\n')) {
        const auto all = Words(line);
        if (all.empty() || line.starts_with('#')) continue;
        if (all[0] == "tempo") {
            tempo = ToFloat(all.at(1));
        } else if (all[0] == "order") {
            order.assign(all.begin() + 1, all.end());
        } else {
            if (all.size() < 3) Fail("{0}: expected a part, an instrument and its notes", line);
            // The first bar exists from the start, because each "|" opens the next one. A bar
            // without notes is silent but takes its time.
            Instrument played{all[1], {{}}};
            for (size_t i = 2; i < all.size(); ++i) {
                if (all[i] == "|")
                    played.Bars.emplace_back();
                else
                    played.Bars.back().push_back(all[i]);
            }
            parts[all[0]].push_back(std::move(played));
        }
    }

    // A bar has four beats: at tempo 120 it lasts 2 s.
    const float bar = 4 * 60 / tempo;
    Stereo piece;
    float at = 0;
    for (const std::string_view name : order) {
        if (!parts.contains(name)) Fail("order: there is no part {0}", name);
        size_t bars = 0;
        // The instrument with the most bars sets the length of the part; the others start again
        // from their first bar.
        for (const Instrument& instrument : parts[name]) bars = std::max(bars, instrument.Bars.size());
        for (const Instrument& instrument : parts[name]) {
            for (size_t b = 0; b < bars; ++b) {
                const auto& notes = instrument.Bars[b % instrument.Bars.size()];
                // The entries share the bar evenly: at tempo 120, four last 0.5 s each and three
                // 0.67 s. The 1 prevents a division by zero in an empty bar.
                const float step = bar / float(std::max<size_t>(1, notes.size()));
                for (size_t i = 0; i < notes.size(); ++i) {
                    if (notes[i] == "." || notes[i] == "-") continue;
                    // In "d2 - . a1" the d lasts two steps. A note is held only within its bar: a
                    // "-" at the start of the next bar is silent like a rest.
                    size_t end = i + 1;
                    while (end < notes.size() && notes[end] == "-") ++end;
                    Play(piece, instrument.Name, notes[i], at + bar * float(b) + step * float(i),
                         step * float(end - i));
                }
            }
        }
        at += bar * float(bars);
    }
    // Notes that still sound at the end of the piece continue at its beginning, so that the loop has no gap.
    const size_t length = size_t(at * SampleRate);
    for (Waveform* wave : {&piece.Left, &piece.Right}) {
        for (size_t i = length; i < wave->size(); ++i) (*wave)[i - length] += (*wave)[i];
        wave->resize(length);
    }
    // Make all pieces equally loud and compress peaks.
    constexpr float loudness = 0.1f;
    double sum = 1e-9;
    for (const Waveform* wave : {&piece.Left, &piece.Right}) {
        // The filter remembers earlier samples, so each channel starts with a new one.
        EarFilter ear;
        for (const float value : *wave) sum += std::pow(double(ear(value)), 2);
    }
    // This brings the filtered root mean square of both channels to 0.1: a piece that has 0.05 is
    // doubled. The small numbers added to the sum and the count prevent a division by zero for a
    // silent or empty piece.
    const float factor = loudness / float(std::sqrt(sum / double(2 * length + 1)));
    for (Waveform* wave : {&piece.Left, &piece.Right}) {
        // tanh leaves quiet samples almost unchanged and keeps loud ones below 1 / 1.15, about
        // 0.87.
        for (float& value : *wave) value = std::tanh(value * factor * 1.15f) / 1.15f;
    }
    return piece;
}

}

void PackMusicPiece(Job& job)
{
    const std::string& file = job.Source();
    const std::string name = Stem(file);
    // A finished recording takes precedence; the text of the piece is then not read at all.
    if (job.Has("sounds/" + name + ".ogg"))
        return job.Write("Sounds/Music/" + name + ".ogg", job.Read("sounds/" + name + ".ogg"));
    try {
        const Stereo piece = Perform(job.Read(file));
        job.Write("Sounds/Music/" + name + ".ogg", OggBytes(piece.Left, piece.Right));
    } catch (const std::exception& error) {
        // Exceptions from Perform carry no line number, so the error is reported for the whole
        // file.
        job.Error(file, 0, error.what());
    }
}

void PackMusic(Job& job)
{
    std::vector<game::DRMusic> rows;
    EachLine(job, job.Source(), [&](const Line& line) {
        const std::string piece(line.Cell(3));
        // These are the two sources that PackMusicPiece can use. The check comes before the row is
        // added, so an unknown piece leaves no row behind.
        if (!job.Has("sounds/music/" + piece + ".txt") && !job.Has("sounds/" + piece + ".ogg"))
            Fail("there is no piece {0}", piece);
        auto& row = rows.emplace_back();
        row.Id = ToInt(line.Cell(1));
        row.AssetName = piece;
        row.Volume = ToFloat(line.Cell(4));
    });
    WriteTable(job, "Music", rows);
}

}
