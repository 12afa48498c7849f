/*
 * Builds the shapes of one named part of a figure from lines of commands. Make blanks the lines of
 * other parts, and Run carries out the rest in order: first the conditions of a line, then its
 * command, which takes its words from left to right through the Read functions. Shapes that need
 * rings or corners wait in m_Pending until a different command or the end makes Flush draw them.
 * Unit, side, colours, measures and bone are shared state, so a line depends on what the lines
 * above it have set.
 */
#include "engine/base/text.h"
#include "engine/base/type_names.h"
#include "pack/figures_body.h"

#include <algorithm>
#include <cctype>
#include <functional>
#include <map>

namespace pack::figures {

using engine::Fail;
using engine::ToFloat;

namespace {

using Words = std::vector<std::string_view>;

// The words are views into the given text, which must outlive them.
Words WordsOf(std::string_view line) { return engine::Words(line.substr(0, line.find('#'))); }

// Builds the shapes of a part from its lines in content/models/parts/.
class PartReader {
public:
    PartReader(FigureBuilder& builder, int side)
        : m_Builder(builder), m_Colors{{"main", builder.Main},  {"dark", builder.Dark}, {"light", builder.Light},
                                       {"skin", builder.Skin},  {"top", builder.Top},   {"legs", builder.Legs},
                                       {"boots", builder.Boots}},
          m_Side(float(side))
    {
        const Biped& b = builder.Body;
        // "m" is 1, so ".02m" keeps its size whatever the unit of the part is. The map is a copy,
        // and "let" can change measures without touching the body.
        m_Measures = {{"m", 1.f},
                      {"wide", b.WidthFactor},
                      {"head", b.Head},
                      {"neck", b.Neck},
                      {"chest", b.Chest},
                      {"shoulder", b.Shoulder},
                      {"shoulders", b.ShoulderX},
                      {"waist", b.Waist},
                      {"hip", b.Hip},
                      {"hips", b.HipX},
                      {"knee", b.Knee},
                      {"ankle", b.Ankle},
                      {"upper", b.UpperArm},
                      {"fore", b.Forearm},
                      {"hand", b.Hand}};
    }

    void Make(Scripts::Script script, std::string_view part)
    {
        std::vector<Words> lines;
        bool isInPart = true; // true: this line applies to `part`; lines above the first part apply to all parts
        for (const std::string_view line : engine::Split(m_Builder.Scripts.*script, '\n')) {
            Words words = WordsOf(line);
            if (!words.empty() && words[0] == "part") isInPart = words.size() > 1 && words[1] == part;
            // Lines of other parts become empty instead of being left out, so that an index in
            // lines plus 1 is still the line number in the script.
            if (!isInPart) words.clear();
            lines.push_back(std::move(words));
        }
        try {
            Run(lines, 0, lines.size());
            // A loft, sheet or face at the end of the part has no command after it that would draw
            // it.
            Flush();
        } catch (const std::exception& error) {
            throw ScriptError(Scripts::FileOf(script), int(m_Line + 1), error.what());
        }
    }

private:
    void Run(const std::vector<Words>& lines, size_t begin, size_t end)
    {
        for (size_t i = begin; i < end; ++i) {
            m_Line = i;
            m_Words = lines[i];
            m_WordIndex = 0;
            // Must run before the command is read, because it moves m_WordIndex past the
            // conditions.
            const bool isUsed = IsForFigure();
            if (!HasMore()) continue;
            const std::string_view command = NextWord();
            // true: the text line adds to an earlier shape
            const bool isDetail = command == "ring" || command == "corner";
            // Rings and corners leave this as it is, so they share the fate of their shape: if a
            // loft is skipped, its rings are too, while a condition on one ring drops just that
            // ring.
            if (!isDetail) m_IsSkipped = !isUsed;
            if (command != "both") {
                if (isUsed && !(isDetail && m_IsSkipped)) RunCommand(command);
                continue;
            }
            // The first "end" after this line closes the block, so a "both" can't stand inside
            // another one.
            const auto last = std::find(lines.begin() + long(i), lines.end(), Words{"end"});
            if (last == lines.end()) Fail("missing \"end\"");
            const size_t stop = size_t(last - lines.begin());
            for (const float side : {-1.f, 1.f}) {
                if (!isUsed) break;
                m_Side = side;
                Run(lines, i + 1, stop);
                // Draws the last shape of this side before m_Side changes, because a waiting sheet
                // mirrors its corners at the time it is drawn.
                Flush();
            }
            m_Side = 0;
            // Continues after "end", which is not a command that RunCommand knows.
            i = stop;
        }
    }

    // Checks conditions like "[fine] [not brute machine]" at the start of a line. false: the figure skips the line.
    bool IsForFigure()
    {
        // The words in one pair of brackets are alternatives, while several pairs must all hold.
        // "[fine] [not brute machine]" needs a detailed figure that matches neither of the two
        // words.
        bool isUsed = true;
        while (HasMore() && m_Words[m_WordIndex][0] == '[') {
            bool isListed = false, isNot = false;
            for (bool isOpen = true; isOpen;) {
                std::string_view word = NextWord();
                isOpen = !word.ends_with(']');
                // Takes off a leading '[' and a final ']': "[fine]" gives "fine", "[not" gives
                // "not" and "machine]" gives "machine".
                word = word.substr(word.starts_with('['), word.find(']') - word.starts_with('['));
                if (word == "not")
                    isNot = true;
                else
                    isListed |= Matches(word);
            }
            isUsed &= isListed != isNot;
        }
        return isUsed;
    }
    bool Matches(std::string_view word) const
    {
        const FigureDesign& figure = m_Builder.Figure;
        if (word == "fine") return m_Builder.IsDetailed;
        if (word == "person") return figure.IsPerson();
        // In the middle, m_Side is 0 and neither word matches.
        if (word == "left" || word == "right") return word == "left" ? m_Side < 0 : m_Side > 0;
        if (word == "small") return figure.height < 1.6f;
        // "star3" matches figures with star 3 or higher.
        if (word.starts_with("star")) return figure.star >= engine::ToInt(word.substr(4));
        return word == EnumNames(BodyPlan())[size_t(figure.plan)] || word == figure.motion || figure.Has(word);
    }

    void RunCommand(std::string_view command)
    {
        if (command == "ring") {
            // Inside braces, C++ evaluates from left to right, so the four reads follow the order
            // of the words. Function arguments in parentheses would not guarantee this.
            Ring ring{ReadNumber(), ReadNumber(), ReadNumber(), ReadColor()};
            ring.OffsetZ = ReadNumberOr(0);
            ring.OffsetX = MirrorX(ReadNumberOr(0));
            if (HasMore()) ring.Bone = ReadBone();
            if (HasMore()) ring.SecondBone = ReadBone();
            return m_Rings.push_back(ring);
        }
        if (command == "corner") return m_Corners.push_back(ReadSize());
        // Must come before the command takes effect: "on" and "stand" change the bone and the
        // transform of the mesh, and a waiting shape still belongs to the old ones.
        Flush();
        if (command == "part") {
            NextWord();
            m_Unit = HasMore() ? Measure(NextWord()) : 1;
            // With one factor, it counts for all body plans; with two, the second is for those
            // that are not human. "hand 1 .8" makes the unit 1 or 0.8 times the measure "hand".
            const float human = ReadNumberOr(1, 1), others = ReadNumberOr(human, 1);
            m_Unit *= m_Builder.Figure.plan == BodyPlan::human ? human : others;
        } else if (command == "colour") {
            const std::string name(NextWord());
            m_Colors[name] = ReadColor();
        } else if (command == "let") {
            const std::string name(NextWord());
            // The number is read before the name is added, so "let head head*.9" works with the
            // old value, and a new name can't be used in its own definition.
            m_Measures[name] = ReadNumber();
        } else if (command == "on") {
            m_Builder.Mesh.SetBone(ReadBone());
        } else if (command == "stand") {
            const Vec3 position = HasMore() ? ReadPoint() : Vec3();
            const float x = ReadNumberOr(0, 1), y = ReadNumberOr(0, 1), z = ReadNumberOr(0, 1);
            // Mirroring along X turns round the rotations about y and z but not the one about x.
            // Without any words, the command sets position and angles back to zero.
            m_Builder.Mesh.SetTransform(position, engine::Euler(x, MirrorX(y), MirrorX(z)));
        } else if (command == "around") { // draws the given shape several times, in a circle
            const int count = ReadCount();
            const float radius = ReadNumber();
            // Each round goes back to this word and reads the same shape again; the places differ
            // through m_Offset, which ReadPoint adds. With 4 shapes, the second is at 90 degrees,
            // thus at (0, radius).
            const size_t at = m_WordIndex;
            for (int i = 0; i < count; ++i) {
                const float angle = float(i) / float(count) * 2 * engine::Pi;
                m_Offset = {std::cos(angle) * radius, std::sin(angle) * radius, 0};
                m_WordIndex = at;
                RunCommand(NextWord());
            }
            m_Offset = {};
        } else if (command == "trail") { // adds two bones that swing, for cloth or hair
            const int parent = ReadBone();
            const Vec3 position = ReadPoint();
            // Must be called anew for the second bone, after the first has been added; otherwise
            // both would get the same number.
            const auto name = [&] { // returns a name with the next free number
                int count = 1;
                while (m_Builder.FindBone("Cloth" + std::to_string(count)) >= 0) ++count;
                return "Cloth" + std::to_string(count);
            };
            m_Trail.first = m_Builder.AddBone(name(), parent, position);
            // The second bone is half the given length below the first: with length .4, it is .2
            // lower.
            m_Trail.second = m_Builder.AddBone(name(), m_Trail.first, position - Vec3{0, ReadNumber() / 2, 0});
        } else if (command == "bone") {
            const std::string name(NextWord());
            m_Builder.AddBone(name, 0, ReadPoint());
        } else if (command == "clip") { // adds a clip that moves a weapon or prop; its keys follow
            const std::string name(NextWord());
            const float seconds = ReadNumber(1);
            // The clip begins with one empty track, which "key" fills through front(). The time is
            // read with unit 1, so the unit of the part does not stretch it.
            m_Builder.Model.Clips.push_back({name, seconds, HasMore() && NextWord() == "loop", {{}}, {}});
        } else if (command == "key") { // reads time in seconds, rotation in degrees and size
            if (m_Builder.Model.Clips.empty()) Fail("expected a clip above this key");
            engine::BoneTrack& track = m_Builder.Model.Clips.back().Tracks.front();
            const float time = ReadNumber(1), x = ReadNumber(1), y = ReadNumber(1), z = ReadNumber(1),
                        size = ReadNumberOr(1, 1);
            // Rotation and size get the same times, so both lists of times and values grow
            // together.
            track.Rotation.Times.push_back(time);
            track.Rotation.Values.push_back(engine::Euler(x, y, z));
            track.Scale.Times.push_back(time);
            track.Scale.Values.push_back(Vec3{1, 1, 1} * size);
        } else {
            DrawShape(command);
        }
        // Catches words that the command has not read, such as a number too many.
        if (HasMore()) Fail("{0} is not allowed here", NextWord());
    }

    void DrawShape(std::string_view command)
    {
        // Values are read into variables first, because C++ does not fix the order in which
        // arguments are evaluated. A call below has at most one read among its arguments.
        MeshBuilder& shape = m_Builder.Mesh;
        if (command == "loft") {
            const int sides = ReadCount();
            // Unit 1 marks a plain ratio or angle, which does not grow with the unit of the part.
            const float square = ReadNumberOr(0, 1);
            const std::string_view open = HasMore() ? NextWord() : "";
            // The function runs after DrawShape has returned. It has copies of the numbers, while
            // shape refers to the builder's mesh and "open" to the text of the script, which both
            // still exist then.
            DrawLater([=, this, &shape] {
                if (m_Rings.size() < 2) Fail("a loft needs at least two rings");
                shape.Loft(m_Rings, sides, square, open != "below" && open != "ends",
                           open != "above" && open != "ends");
            });
        } else if (command == "sheet") {
            const Vec3 thick = ReadPoint();
            const Paint front = ReadColor(), back = ReadColor();
            DrawLater([=, this, &shape] {
                // Corners are stored as written, so the copy is mirrored here and m_Corners stays
                // as it is.
                std::vector<Vec3> outline = Outline();
                for (Vec3& corner : outline) corner.X = MirrorX(corner.X);
                shape.Sheet(outline, thick, front, back);
            });
        } else if (command == "face") {
            const Paint paint = ReadColor();
            DrawLater([=, this, &shape] { shape.Face(Outline(), paint); });
        } else if (command == "box") {
            const Vec3 centre = ReadPoint(), size = ReadSize();
            const Paint above = ReadColor(), below = HasColor() ? ReadColor() : above;
            const float taper = ReadNumberOr(1, 1);
            shape.Box(centre, size, above, below, taper, ReadNumberOr(0));
        } else if (command == "bar") { // draws a box along z with its narrow end in front
            const Vec3 centre = ReadPoint(), size = ReadSize();
            const Paint paint = ReadColor();
            // The turn by 90 degrees puts the height of the box along z, so Y and Z of the size
            // change places in the call below. This replaces the transform of an earlier "stand",
            // and shapes after the bar begin without one.
            shape.SetTransform(centre, engine::AngleAxis(90, engine::Right));
            shape.Box({}, {size.X, size.Z, size.Y}, Shade(paint, 1.08f), Shade(paint, 0.88f), ReadNumberOr(1, 1));
            shape.SetTransform({});
        } else if (command == "barrel") { // draws a tube along z
            const Vec3 from = ReadPoint();
            const float length = ReadNumber(), width = ReadNumber();
            const Paint paint = ReadColor();
            shape.Tube(from, from + Vec3{0, 0, length}, width, ReadNumberOr(width), 8, Shade(paint, 0.9f),
                       Shade(paint, 1.08f));
        } else if (command == "tube") {
            const Vec3 from = ReadPoint(), to = ReadPoint();
            const float width = ReadNumber(), end = ReadNumber();
            const int sides = ReadCount();
            const Paint first = ReadColor();
            // A second colour is recognised only by a name, since a number could not be told from
            // other values. Without it, both ends get the first colour.
            shape.Tube(from, to, width, end, sides, first, HasColor() ? ReadColor() : first);
        } else if (command == "spike") {
            const Vec3 from = ReadPoint(), to = ReadPoint();
            const float width = ReadNumber();
            const int sides = ReadCount();
            const Paint foot = ReadColor();
            shape.Spike(from, to, width, foot, HasColor() ? ReadColor() : foot, sides);
        } else if (command == "ball") {
            const Vec3 centre = ReadPoint(), radii = ReadSize();
            const int sides = ReadCount(), rings = ReadCount();
            const Paint above = ReadColor(), below = HasColor() ? ReadColor() : above;
            shape.Ball(centre, radii, sides, rings, above, below, ReadNumberOr(0, 1));
        } else if (command == "patch") {
            const Vec3 centre = ReadPoint();
            const float width = ReadNumber(), height = ReadNumber();
            const Paint paint = ReadColor();
            shape.Patch(centre, width, height, paint, MirrorX(ReadNumberOr(0, 1)));
        } else {
            Fail("unknown word {0}", command);
        }
    }

    // Delays drawing a shape until the following lines of the description have defined its rings or corners.
    void DrawLater(std::function<void()> draw) { m_Pending = {m_Line, std::move(draw)}; }
    void Flush()
    {
        // Empties m_Pending first, so that a shape is drawn once.
        const auto [line, draw] = std::exchange(m_Pending, {});
        const size_t now = m_Line;
        if (draw) {
            // If draw() throws, m_Line stays at the line of the shape, and Make reports this line
            // instead of the one being read now.
            m_Line = line;
            draw();
            m_Line = now;
        }
        // The next shape begins with empty lists; otherwise it would also get the points of this
        // one.
        m_Rings.clear();
        m_Corners.clear();
    }
    const std::vector<Vec3>& Outline() const
    {
        if (m_Corners.size() < 3 || m_Corners.size() > 16) Fail("expected 3 to 16 corners");
        return m_Corners;
    }

    bool HasMore() const { return m_WordIndex < m_Words.size(); }
    std::string_view NextWord()
    {
        if (!HasMore()) Fail("{0}: expected more words after it", m_Words.back());
        return m_Words[m_WordIndex++];
    }
    float MirrorX(float x) const { return m_Side < 0 ? -x : x; }

    float Measure(std::string_view name) const
    {
        const auto found = m_Measures.find(name);
        if (found == m_Measures.end()) Fail("unknown measure {0}", name);
        return found->second;
    }
    // Reads a length like ".2" (in `unit`), "neck-.2", ".02m" or "knee*.7".
    float ReadNumber(float unit)
    {
        const std::string_view all = NextWord();
        std::string_view text = all;
        float sum = 0;
        while (!text.empty()) {
            const char sign = text[0];
            if (sign == '+' || sign == '-') text.remove_prefix(1);
            const size_t digits = std::min(text.find_first_not_of("0123456789."), text.size());
            // A name without a number counts once. With unit 0.5 and neck 1.5, "neck-.2" gives 1.5
            // - 0.2 * 0.5 = 1.4.
            float value = digits > 0 ? ToFloat(text.substr(0, digits)) : 1;
            text.remove_prefix(digits);
            const size_t letters = std::min(text.find_first_of("+-*"), text.size());
            if (letters == 0 && digits == 0) Fail("{0} is not a number", all);
            // Letters up to the next sign name a measure, which takes the place of the unit.
            // ".02m" is therefore 0.02 * 1, while ".2" is 0.2 * unit.
            value *= letters > 0 ? Measure(text.substr(0, letters)) : unit;
            text.remove_prefix(letters);
            while (text.starts_with('*')) {
                const size_t end = std::min(text.find_first_of("+-*", 1), text.size());
                const std::string_view factor = text.substr(1, end - 1);
                // A factor is a measure or a plain number and is not multiplied by the unit:
                // "knee*.7" is 0.7 times the measure "knee".
                value *= m_Measures.contains(factor) ? Measure(factor) : ToFloat(factor);
                text.remove_prefix(end);
            }
            sum += sign == '-' ? -value : value;
        }
        return sum;
    }
    float ReadNumber() { return ReadNumber(m_Unit); }
    float ReadNumberOr(float fallback) { return HasMore() ? ReadNumber() : fallback; }
    float ReadNumberOr(float fallback, float unit) { return HasMore() ? ReadNumber(unit) : fallback; }
    int ReadCount() // reads a number; "8/6" means 8, or 6 for figures in a crowd
    {
        const auto counts = engine::Split(NextWord(), '/');
        // A single number is both front and back, so it counts for detailed and simple figures
        // alike.
        const int count = engine::ToInt(m_Builder.IsDetailed ? counts.front() : counts.back());
        if (count < 3 || count > 16) Fail("{0}: expected 3 to 16", count);
        return count;
    }
    // Reads three lengths as they stand. Sizes, radii and corners use this, because ReadPoint
    // would mirror and move them.
    Vec3 ReadSize()
    {
        const float x = ReadNumber(), y = ReadNumber();
        return {x, y, ReadNumber()};
    }
    Vec3 ReadPoint()
    {
        const Vec3 point = ReadSize();
        // The offset is added after mirroring, so the circle of "around" is the same on both
        // sides.
        return Vec3{MirrorX(point.X), point.Y, point.Z} + m_Offset;
    }

    int ReadBone() // reads a bone: "Head", "ArmR", or "Arm" for the current side
    {
        static constexpr auto names = engine::NamesUpTo<FootR>();
        const std::string_view name = NextWord();
        // These are the two bones of the latest "trail". They need names of their own, because the
        // list of names covers just the fixed bones up to FootR.
        if (name == "First") return m_Trail.first;
        if (name == "Second") return m_Trail.second;
        const char* side = m_Side < 0 ? "L" : "R";
        for (size_t i = 0; i < names.size(); ++i) {
            // The position in the list is the number of the bone. In the middle, where m_Side is
            // 0, "Arm" means the right arm.
            if (names[i] == name || names[i] == std::string(name) + side) return int(i);
        }
        Fail("unknown bone {0}", name);
    }

    bool HasColor() const { return HasMore() && std::isalpha(uint8_t(m_Words[m_WordIndex][0])); }
    // Reads a colour: "146 156 176", "main*.8" (darker), "main~dark*.3" (a mixture) or "light!235" (glowing).
    Paint ReadColor()
    {
        if (!HasColor()) {
            Paint paint{};
            // Takes up to four numbers; with three, the fourth stays 0. If another number follows
            // a colour in numbers, all four must be written, or it would be taken as the fourth.
            for (size_t i = 0; i < 4 && HasMore(); ++i) paint[i] = uint8_t(engine::ToInt(NextWord()));
            return paint;
        }
        const std::string_view text = NextWord();
        // The first sign decides: in "main~dark*.3" it is '~', so the '*' belongs to the mixture
        // and .3 is the share passed to Mix.
        const size_t end = std::min(text.find_first_of("*~!"), text.size());
        Paint paint = FindColor(text.substr(0, end));
        if (end == text.size()) return paint;
        const std::string_view rest = text.substr(end + 1);
        if (text[end] == '*') return Shade(paint, ToFloat(rest));
        if (text[end] == '~')
            return Mix(paint, FindColor(rest.substr(0, rest.find('*'))), ToFloat(rest.substr(rest.find('*') + 1)));
        paint[3] = uint8_t(engine::ToInt(rest));
        return paint;
    }
    Paint FindColor(std::string_view name) const
    {
        const auto found = m_Colors.find(name);
        if (found == m_Colors.end()) Fail("unknown colour {0}", name);
        return found->second;
    }

    FigureBuilder& m_Builder;
    std::map<std::string, Paint, std::less<>> m_Colors;
    std::map<std::string, float, std::less<>> m_Measures;
    float m_Side, m_Unit = 1; // m_Side: -1 left, 1 right, 0 middle
    Vec3 m_Offset;
    std::pair<int, int> m_Trail;
    // Set by the latest command other than "ring" and "corner".
    bool m_IsSkipped = false; // true: the last shape was skipped, so skip its rings and corners too
    size_t m_Line = 0, m_WordIndex = 0;
    Words m_Words;
    std::vector<Ring> m_Rings;
    std::vector<Vec3> m_Corners;
    std::pair<size_t, std::function<void()>> m_Pending; // line number and function of a shape to draw later
};

}

void MakePart(FigureBuilder& builder, Scripts::Script script, std::string_view part, int side)
{
    PartReader(builder, side).Make(script, part);
    // Takes back the last "stand", so that it does not move shapes which are added to the mesh
    // after this part.
    builder.Mesh.SetTransform({});
}

bool HasPart(std::string_view text, std::string_view part)
{
    for (const std::string_view line : engine::Split(text, '\n')) {
        // Splits lines as PartReader does, so a name in a comment does not count and "part" must
        // be the first word.
        const Words words = WordsOf(line);
        if (words.size() > 1 && words[0] == "part" && words[1] == part) return true;
    }
    return false;
}

}
