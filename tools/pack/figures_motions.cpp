/*
 * Turns a motion script into clips for one motion; a clip holds a function that gives the Stance
 * at a share of its length. MotionReader goes through the lines once and keeps one entry open,
 * whose values the following lines change. The next entry, a "for" line or the end of the text
 * closes it, and Finish stores it as a stance, a gait or a clip. Entries find earlier ones by
 * name, so the order of the lines matters. The Scripts functions load the texts and try the motion
 * scripts with the known motion names.
 */
#include "engine/base/files.h"
#include "engine/base/lists.h"
#include "engine/base/text.h"
#include "pack/figures_clips.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <map>

namespace pack::figures {

using engine::Contains;
using engine::Fail;
using engine::ToFloat;

namespace {

// A value that motions set by its name: one or three floats of a Stance or a Gait. Each of three floats can also be
// set alone, as NAME.x, NAME.y or NAME.z.
struct NamedValue {
    std::string_view Name;
    // Bytes from the start of the record that the table is for, a Stance or a Gait. SetValue gets
    // a bare pointer and can't check that the two belong together.
    size_t Offset;
    size_t Count = 1;
};
constexpr size_t Left = offsetof(Stance, LeftHand), Right = offsetof(Stance, RightHand);
constexpr size_t LeftFoot = offsetof(Stance, LeftFoot), RightFoot = offsetof(Stance, RightFoot);
// An entry with 3 needs three floats without gaps in the order x, y, z: values are written in
// steps of sizeof(float), and NAME.y means the second one.
constexpr NamedValue StanceValues[] = {{"hips", offsetof(Stance, HipsOffset), 3},
                                       {"turn", offsetof(Stance, HipsRotation), 3},
                                       {"spine", offsetof(Stance, Spine), 3},
                                       {"chest", offsetof(Stance, Chest), 3},
                                       {"head", offsetof(Stance, Head), 3},
                                       {"l", Left + offsetof(Hand, Position), 3},
                                       {"r", Right + offsetof(Hand, Position), 3},
                                       {"l.elbow", Left + offsetof(Hand, Elbow), 3},
                                       {"r.elbow", Right + offsetof(Hand, Elbow), 3},
                                       {"l.hand", Left + offsetof(Hand, Rotation), 3},
                                       {"r.hand", Right + offsetof(Hand, Rotation), 3},
                                       {"l.point", Left + offsetof(Hand, WeaponRotation), 3},
                                       {"r.point", Right + offsetof(Hand, WeaponRotation), 3},
                                       {"l.aim", Left + offsetof(Hand, Aim)},
                                       {"r.aim", Right + offsetof(Hand, Aim)},
                                       {"l.grip", Left + offsetof(Hand, Grip)},
                                       {"footl", LeftFoot + offsetof(Foot, Offset), 3},
                                       {"footr", RightFoot + offsetof(Foot, Offset), 3},
                                       {"footl.turn", LeftFoot + offsetof(Foot, Rotation), 3},
                                       {"footr.turn", RightFoot + offsetof(Foot, Rotation), 3},
                                       {"stoop", offsetof(Stance, Stoop)},
                                       {"spin", offsetof(Stance, Spin)}};
// No name here is also in StanceValues. A walk takes names from both tables and looks here first,
// so a shared name would hide the value of the stance.
constexpr NamedValue GaitValues[] = {
    {"stride", offsetof(Gait, Stride)}, {"lift", offsetof(Gait, Lift)},   {"ground", offsetof(Gait, Ground)},
    {"bounce", offsetof(Gait, Bounce)}, {"low", offsetof(Gait, Low)},     {"sway", offsetof(Gait, Sway)},
    {"lean", offsetof(Gait, Lean)},     {"twist", offsetof(Gait, Twist)}, {"wide", offsetof(Gait, Wide)},
    {"swing", offsetof(Gait, Swing)},   {"limp", offsetof(Gait, Limp)},   {"ahead", offsetof(Gait, Ahead)},
    {"aside", offsetof(Gait, Aside)}};

// A curve that is added to one float of a Stance. Waves are kept apart from the stance, because
// their value depends on the share and is worked out again at each call of the clip's function.
struct Wave {
    size_t Offset;
    bool IsBump;
    // With IsBump, the curve is a bump between From and To, as shares of the clip (0–1).
    // Otherwise it has From waves per clip, delayed by To radians.
    float Height, From, To;
    void AddTo(Stance& stance, float share) const
    {
        // Stays 0 outside a bump. The strict comparisons below also keep out From == To, which
        // would divide by zero. A bump from 0.2 to 0.6 reaches 1 at share 0.4.
        float value = 0;
        // With From = 2 and To = 0, share 0.125 gives sin(pi / 2) = 1, the top of the first of two
        // waves. A whole number of waves ends where it began, so the loop does not jump.
        if (!IsBump)
            value = std::sin(share * 2 * engine::Pi * From - To);
        else if (share > From && share < To)
            value = std::sin((share - From) / (To - From) * engine::Pi);
        float old;
        // Copying with memcpy reaches the float through its byte offset without breaking the
        // aliasing rules. The wave is added, not set, so several waves can work on the same value.
        char* address = reinterpret_cast<char*>(&stance) + Offset;
        std::memcpy(&old, address, sizeof old);
        old += Height * value;
        std::memcpy(address, &old, sizeof old);
    }
};

using Words = std::vector<std::string_view>;

// An object is good for a single Read: clips, names and the skip state stay in its members, and
// Read moves the clips out at the end.
class MotionReader {
public:
    explicit MotionReader(std::string_view motion) : m_Motion(motion) {}

    std::vector<StanceClip> Read(const Scripts& scripts, Scripts::Script script)
    {
        // Counts blank, skipped and comment lines too, so that the number matches the line in the
        // script.
        int number = 0;
        for (const std::string_view line : engine::Split(scripts.*script, '\n')) {
            ++number;
            try {
                ReadLine(engine::Trim(line.substr(0, line.find('#'))));
            } catch (const std::exception& error) {
                // Any std::exception from the line, such as the std::out_of_range of words.at(1)
                // in ReadValues, becomes a ScriptError with file and line. Reading ends at this
                // first mistake.
                throw ScriptError(Scripts::FileOf(script), number, error.what());
            }
        }
        // An entry is stored when something after it begins, so the last one needs this call.
        // Without it, the last clip of a script would be lost.
        Finish();
        return std::move(m_Clips);
    }

private:
    enum class Entry { None, Stance, Gait, Film, Loop, Walk };

    // Checks whether a line with a condition like "[run stomp]" is for this motion, and removes the condition.
    bool IsForMotion(std::string_view& line) const
    {
        if (!line.starts_with('[')) return true;
        const size_t end = line.find(']');
        if (end == line.npos) Fail("missing ]");
        const auto names = engine::Split(line.substr(1, end - 1), ' ');
        line = engine::Trim(line.substr(end + 1));
        const bool isListed = Contains(names, m_Motion);
        // For the motion "run", "[run stomp]" gives true != false and the line counts; "[not run]"
        // gives true != true and it doesn't. "not" has this meaning only as the first word.
        return isListed != (names.front() == "not");
    }

    void ReadLine(std::string_view line)
    {
        if (!IsForMotion(line)) return;
        const Words words = engine::Words(line);
        if (words.empty()) return;
        // Stands before the test of m_IsSkipped, because a later "for" line is what ends the
        // skipping.
        if (words[0] == "for") return ReadFor(words);
        if (m_IsSkipped) return;
        const auto word = [&](size_t i) {
            if (i >= words.size()) Fail("{0}: expected more words after it", words.back());
            return words[i];
        };
        // "part" and "same" are complete after their one line. Their kind is None, so Finish has
        // nothing to store for them and value lines below them are refused.
        static constexpr std::pair<std::string_view, Entry> entries[] = {
            {"stance", Entry::Stance}, {"gait", Entry::Gait}, {"film", Entry::Film}, {"loop", Entry::Loop},
            {"walk", Entry::Walk},     {"part", Entry::None}, {"same", Entry::None}};
        const auto entry =
            std::find_if(std::begin(entries), std::end(entries), [&](auto& e) { return e.first == words[0]; });
        if (entry == std::end(entries)) return ReadValues(words);
        // Stores the previous entry before names are looked up, so that this line can already
        // refer to it. It must also come before m_Name and the other members are overwritten,
        // since Finish reads them.
        Finish();
        m_Entry = entry->second;
        m_Name = word(1);
        m_Force = 1;
        // With "like", the entry begins as a copy of an earlier one, and its changes leave that
        // one as it was.
        const bool isLike = words.size() > 2 && words[2] == "like";
        if (m_Entry == Entry::Stance) {
            m_Stance = isLike ? FindByName(m_Stances, word(3)) : Stance();
        } else if (m_Entry == Entry::Gait) {
            m_Gait = isLike ? FindByName(m_Gaits, word(3)) : Gait();
        } else if (m_Entry == Entry::None) {
            // "same" takes the range 0 to 1, thus the whole clip, while "part" reads its own
            // beginning and end as shares of the other clip.
            const bool isPart = words[0] == "part";
            AddPartOfClip(word(2), isPart ? ToFloat(word(3)) : 0, isPart ? ToFloat(word(4)) : 1,
                          words.back() == "loop");
        } else {
            m_Seconds = ToFloat(word(2));
            // Written with ! so that NaN is refused as well.
            if (!(m_Seconds > 0)) Fail("{0} is not a length in seconds", word(2));
            if (m_Entry == Entry::Walk) m_Gait = FindByName(m_Gaits, word(3));
            m_Stance = FindByName(m_Stances, word(m_Entry == Entry::Walk ? 4 : 3));
            m_Track = StanceTrack(m_Seconds, m_Stance);
        }
    }

    // Reads "for gunner guard": the next lines are only for these motions, until the next "for".
    void ReadFor(const Words& words)
    {
        // The open entry still belongs to the "for" line above, so it is stored before the skip
        // state changes.
        Finish();
        // Skips the lines unless the first name is "all" or the loop finds this motion. The loop
        // goes on after a match, so a misspelt name fails whichever motion is being read.
        m_IsSkipped = words.size() < 2 || words[1] != "all";
        for (const std::string_view name : std::span(words).subspan(1)) {
            const auto all = MotionNames();
            if (name != "all" && !Contains(all, name)) Fail("there is no motion \"{0}\"", name);
            if (name == m_Motion) m_IsSkipped = false;
        }
    }

    void ReadValues(const Words& words)
    {
        if (m_Entry == Entry::None) Fail("{0} is not allowed here", words[0]);
        size_t i = 0;
        const bool isFilm = m_Entry == Entry::Film;
        // Scales the += and -= of the following lines. The next entry sets it back to 1.
        if (isFilm && words[0] == "force") {
            m_Force = ToFloat(words.at(1));
            return;
        }
        // A first word of digits and dots opens a new key, as in ".5 chest.x 24". A line without
        // it goes on changing the last key. Last() is called after AddKey, so that the values go
        // into the new key.
        if (isFilm && words[0].find_first_not_of("0123456789.") == words[0].npos) m_Track.AddKey(ToFloat(words[i++]));
        Stance& stance = isFilm ? m_Track.Last() : m_Stance;
        while (i < words.size()) {
            // Replaces the whole stance, including values set earlier on the same line, so changes
            // to the named stance belong after it.
            if (words[i] == "=") {
                if (i + 1 >= words.size()) Fail("expected the name of a stance after =");
                stance = FindByName(m_Stances, words[i + 1]);
                i += 2;
            } else if (!ReadNamedValue(words, i, GaitValues, m_Entry == Entry::Gait || m_Entry == Entry::Walk,
                                       &m_Gait) &&
                       !ReadNamedValue(words, i, StanceValues, m_Entry != Entry::Gait, &stance)) {
                Fail("unknown word {0}", words[i]);
            }
        }
    }

    // Reads a name with its values, like "chest.x 24", "hips 0 -.1 .2" or "arms.y ~.02:1:.7". false: unknown name.
    bool ReadNamedValue(const Words& words, size_t& i, std::span<const NamedValue> parts, bool isAllowed,
                        void* record)
    {
        if (!isAllowed) return false;
        const std::string_view name = words[i];
        const bool isArms = name.starts_with("arms"), isFeet = name.starts_with("feet");
        size_t end = i;
        // "arms.y" is set as "l.y" and then as "r.y", "feet.turn" as "footl.turn" and
        // "footr.turn", both with the same numbers. Other names leave the loop after the first
        // round.
        for (const std::string_view side : {"l", "r"}) {
            std::string one(name);
            if (isArms) one.replace(0, 4, side);
            if (isFeet) one.replace(0, 4, "foot" + std::string(side));
            const bool isAxis =
                one.size() > 2 && one[one.size() - 2] == '.' && one.back() >= 'x' && one.back() <= 'z';
            const std::string_view whole = std::string_view(one).substr(0, isAxis ? one.size() - 2 : one.size());
            const auto part =
                std::find_if(parts.begin(), parts.end(), [&](const NamedValue& p) { return p.Name == whole; });
            // A single float has no axes, so "stoop.x" counts as an unknown name.
            if (part == parts.end() || (isAxis && part->Count == 1)) return false;
            // For "footl.turn.y", the value found is "footl.turn", and y adds 1 * sizeof(float) to
            // its offset.
            const size_t first = part->Offset + (isAxis ? size_t(one.back() - 'x') * sizeof(float) : 0);
            const size_t count = isAxis ? 1 : part->Count;
            if (i + count >= words.size()) Fail("{0}: expected {1} numbers", name, int(count));
            for (size_t k = 0; k < count; ++k) SetValue(words[i + 1 + k], record, first + k * sizeof(float));
            end = i + 1 + count;
            if (!isArms && !isFeet) break;
        }
        // Moves on only now: both sides read the same words, and after an unknown name the caller
        // tries its other table from the same word.
        i = end;
        return true;
    }

    void SetValue(std::string_view text, void* record, size_t offset)
    {
        // Waves need a function that adds them at each share, and only those of loop and walk do
        // so.
        if (text.starts_with('~') || text.starts_with('^')) {
            if (m_Entry != Entry::Loop && m_Entry != Entry::Walk)
                Fail("{0}: waves are only allowed in loop and walk", text);
            const auto numbers = engine::Split(text.substr(1), ':');
            const auto number = [&](size_t i, float fallback) {
                return i < numbers.size() ? ToFloat(numbers[i]) : fallback;
            };
            // "~.02:1:.7" has height .02, one wave per clip and a delay of .7 radians. After ~,
            // missing numbers mean one wave without delay. The record itself is not changed here.
            m_Waves.push_back({offset, text[0] == '^', number(0, 0), number(1, 1), number(2, 0)});
            return;
        }
        char* address = static_cast<char*>(record) + offset;
        float value;
        std::memcpy(&value, address, sizeof value);
        // The second character decides: "-.1" sets a negative number, "-=.1" subtracts from the
        // present value.
        const bool isChange = text.size() > 2 && text[1] == '=';
        // With m_Force 0.5, "+=20" adds 10. Plain numbers and *= take no notice of the force.
        const float by = ToFloat(isChange ? text.substr(2) : text);
        if (!isChange)
            value = by;
        else if (text[0] == '*')
            value *= by;
        else if (text[0] == '+' || text[0] == '-')
            value += (text[0] == '+' ? by : -by) * m_Force;
        else
            Fail("{0}: expected a number, or += -= *= and a number", text);
        std::memcpy(address, &value, sizeof value);
    }

    template <class T>
    static const T& FindByName(const std::map<std::string, T, std::less<>>& all, std::string_view name)
    {
        const auto found = all.find(name);
        if (found == all.end()) Fail("there is no {0} above this line", name);
        return found->second;
    }

    // Adds a part of another clip. With `isLoop`, the part plays forwards and then backwards, so that the motion does
    // not jump. A whole clip only plays forwards, because it ends as it begins.
    void AddPartOfClip(std::string_view other, float from, float to, bool isLoop)
    {
        const auto whole =
            std::find_if(m_Clips.begin(), m_Clips.end(), [&](const StanceClip& clip) { return clip.Name == other; });
        if (whole == m_Clips.end()) Fail("there is no clip {0} above this line", other);
        const float length = to - from;
        if (!(length > 0)) Fail("the end must be after the beginning");
        // Passes a copy of the function, because Add takes a reference and may erase or move the
        // clips in m_Clips, this one among them.
        if (length == 1) return Add(whole->Seconds, isLoop || whole->IsLoop, StanceFunction(whole->StanceAt));
        // The part from 0.2 to 0.6 of a clip of 2 seconds lasts 0.8 seconds, and with isLoop 1.6,
        // for the way there and back.
        Add(whole->Seconds * length * (isLoop ? 2 : 1), isLoop,
            [at = whole->StanceAt, from, length, isLoop](float share) {
                // The cosine term goes from 0 to 1 and back to 0, slowing down at both turning
                // points. From 0.2 to 0.6, share 0.25 gives 0.4 and share 0.5 gives 0.6.
                return at(from + length * (isLoop ? 0.5f - std::cos(share * 2 * engine::Pi) / 2 : share));
            });
    }

    void Add(float seconds, bool isLoop, const StanceFunction& at)
    {
        // "Hit_1-3" stands for Hit_1, Hit_2 and Hit_3 with the same function. The search begins at
        // the last '_', so a '-' before it is a normal part of the name. Without '_', line + 1
        // wraps round to 0 and the numbers begin at the first character.
        const size_t line = m_Name.rfind('_'), dash = m_Name.find('-', line == m_Name.npos ? 0 : line);
        if (dash == m_Name.npos) {
            // replace an older clip
            std::erase_if(m_Clips, [&](const StanceClip& clip) { return clip.Name == m_Name; });
            return m_Clips.push_back({m_Name, seconds, isLoop, at});
        }
        const std::string name = m_Name.substr(0, line + 1);
        const int last = engine::ToInt(std::string_view(m_Name).substr(dash + 1));
        for (int i = engine::ToInt(std::string_view(m_Name).substr(line + 1, dash - line - 1)); i <= last; ++i)
            m_Clips.push_back({name + std::to_string(i), seconds, isLoop, at});
    }

    void Finish()
    {
        // Leaves None behind, so that a second call stores nothing twice.
        const Entry entry = std::exchange(m_Entry, Entry::None);
        switch (entry) {
        case Entry::None: break;
        // Replaces a stance of the same name. Clips made before keep the old values, because their
        // functions hold copies.
        case Entry::Stance: m_Stances[m_Name] = m_Stance; break;
        case Entry::Gait: m_Gaits[m_Name] = m_Gait; break;
        case Entry::Film:
            Add(m_Seconds, false, [film = m_Track](float share) { return film.StanceAt(share); });
            break;
        case Entry::Loop:
        case Entry::Walk:
            Add(m_Seconds, true,
                [gait = m_Gait, stance = m_Stance, waves = m_Waves, isWalk = entry == Entry::Walk](float share) {
                    // Begins with a fresh stance at each call; otherwise the waves would add up
                    // from one call to the next.
                    Stance now = isWalk ? Walk(gait, stance, share) : stance;
                    for (const Wave& wave : waves) wave.AddTo(now, share);
                    return now;
                });
            break;
        }
        // Without this, the next loop or walk would get these waves too.
        m_Waves.clear();
    }

    // A view, so the text it was made from must outlive the reader.
    const std::string_view m_Motion;
    std::vector<StanceClip> m_Clips;
    // std::less<> lets find() take a string_view without making a std::string.
    std::map<std::string, Stance, std::less<>> m_Stances;
    std::map<std::string, Gait, std::less<>> m_Gaits;

    bool m_IsSkipped = false;    // true: the lines being read are for other motions and are skipped
    Entry m_Entry = Entry::None; // kind of the entry that is being read
    std::string m_Name;
    float m_Seconds = 1, m_Force = 1;
    Stance m_Stance;
    Gait m_Gait;
    StanceTrack m_Track{1, {}};
    std::vector<Wave> m_Waves;
};

}

std::vector<StanceClip> ReadStanceClips(const Scripts& scripts, Scripts::Script script, std::string_view motion)
{
    return MotionReader(motion).Read(scripts, script);
}

namespace {
// Both Read functions and FileOf go through this table, so a script without a line here is neither
// loaded nor found by FileOf.
constexpr std::pair<const char*, Scripts::Script> Files[] = {
    {"models/motions/heroes.txt", &Scripts::Heroes}, {"models/motions/giants.txt", &Scripts::Giants},
    {"models/motions/crowd.txt", &Scripts::Crowd},   {"models/parts/body.txt", &Scripts::Body},
    {"models/parts/gear.txt", &Scripts::Gear},       {"models/parts/weapons.txt", &Scripts::Weapons}};
}

Scripts Scripts::Read(Job& job)
{
    Scripts scripts;
    for (const auto& [file, text] : Files) scripts.*text = job.Read(file);
    return scripts;
}

Scripts Scripts::Read(const std::filesystem::path& content)
{
    Scripts scripts;
    for (const auto& [file, text] : Files) scripts.*text = engine::ReadFile(content / file).value();
    return scripts;
}

const char* Scripts::FileOf(Script script)
{
    const auto isIt = [script](const auto& item) { return item.second == script; };
    // The result is used without a test for the end, so the script must be one of those in Files.
    return std::find_if(std::begin(Files), std::end(Files), isIt)->first;
}

std::vector<ScriptError> Scripts::CheckMotions() const
{
    std::vector<ScriptError> mistakes;
    // Reads each script once per motion, since conditions and "for" lines let different lines
    // through. One reading gives at most one mistake, and a mistake in lines for several motions
    // is listed once for each of them.
    for (const Script script : {&Scripts::Heroes, &Scripts::Giants, &Scripts::Crowd}) {
        for (const std::string_view motion : MotionNames()) {
            try {
                ReadStanceClips(*this, script, motion);
            } catch (const ScriptError& error) {
                mistakes.push_back(error);
            }
        }
    }
    return mistakes;
}

}
