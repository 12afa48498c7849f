/*
 * Works out walking stances and adds a figure's finished clips to its model. Walk depends on
 * nothing but its arguments: it changes a copy of the given stance, so shares can be asked for in
 * any order. AddMotions reads the moves for the figure's motion, lets the figure's own list
 * replace or extend them by name, and only then has Animation make the clips.
 */
#include "pack/figures_moves.h"

#include "engine/base/text.h"

#include <algorithm>
#include <cctype>

namespace pack::figures {

namespace {
constexpr float Round = 2 * engine::Pi;
constexpr std::string_view Names[] = {"archer",    "soldier", "heavy", "caster", "gunner", "fencer", "guard",
                                      "trickster", "shamble", "run",   "stomp",  "crawl",  "sway",   "bud"};
}

std::span<const std::string_view> MotionNames() { return Names; }

Stance Walk(const Gait& g, const Stance& stance, float share)
{
    Stance s = stance;
    const auto foot = [&](Foot& foot, float phase, float drag) {
        // Keeps the fraction, so that the right foot's share + 0.5 wraps: 0.7 becomes 1.2 and then
        // 0.2.
        phase -= std::floor(phase);
        const float way = g.Stride * (1 - 0.35f * drag);
        float along, lift = 0, pitch = 0;
        if (phase < g.Ground) { // on the ground the foot moves back at constant speed
            const float t = phase / g.Ground;
            along = way * (0.5f - t);
            // Without drag, pitch leaves the ground at 38 and comes back at -16, the same values
            // at which the swing below begins and ends, so the foot does not snap.
            pitch = t > 0.72f ? (t - 0.72f) / 0.28f * 38 : t < 0.15f ? -(0.15f - t) / 0.15f * 16 : 0;
            lift = t > 0.72f ? (t - 0.72f) * 0.12f : 0;
        } else {
            // Eased from 0 to 1 with no speed at either end. The foot goes from -way / 2 to way /
            // 2, which is where the ground phase begins again.
            const float t = (phase - g.Ground) / (1 - g.Ground), eased = t * t * (3 - 2 * t);
            along = way * (eased - 0.5f);
            lift = std::sin(t * engine::Pi) * g.Lift * (1 - 0.85f * drag) + (1 - t) * 0.03f;
            pitch = (t < 0.5f ? 38 + 20 * t : 48 - (t - 0.5f) * 128) * (1 - 0.7f * drag) + 24 * drag;
        }
        foot.Offset.X *= 0.35f; // while walking, the feet are closer together than while standing
        foot.Offset.X += g.Wide;
        foot.Offset.Z = foot.Offset.Z * 0.15f + along * g.Ahead;
        foot.Offset.Y = lift;
        foot.Turn.X = g.Ahead == 0 ? pitch * 0.3f : g.Ahead < 0 ? -pitch * 0.4f : pitch;
        foot.Turn.Y *= 0.4f;
        return along;
    };
    const float left = foot(s.FootL, share, g.Limp), right = foot(s.FootR, share + 0.5f, 0);
    s.FootL.Offset.X -= left * g.Aside; // X points outwards for both feet, so their signs differ
    s.FootR.Offset.X += right * g.Aside;
    // The body is highest while one foot passes below it, and leans over this foot.
    const float step = std::cos((share - g.Ground / 2) * 2 * Round), side = std::cos((share - g.Ground / 2) * Round);
    const float stride = std::sin((share - g.Ground / 2) * Round);
    // With Ground below 0.5 there are moments with both feet in the air. The bounce is then turned
    // round, and the body is lowest over the standing foot.
    s.Hips.Y += -g.Low + g.Bounce * (g.Ground < 0.5f ? -step : step);
    s.Hips.X -= g.Sway * side;
    s.HipsTurn.Y += g.Twist * stride * g.Ahead;
    s.HipsTurn.Z += (2 + g.Sway * 60) * side * 0.6f;
    // Hips, spine and chest share the lean as 0.45 + 0.3 + 0.25 = 1, and the head takes back 0.85
    // of it. The twist is split as 1 - 1.7 + 0.7 = 0.
    s.HipsTurn.X += g.Lean * 0.45f;
    s.Spine.X += g.Lean * 0.3f;
    s.Chest.X += g.Lean * 0.25f + g.Bounce * 40 * std::sin((share - g.Ground / 2) * 2 * Round);
    s.Chest.Y -= g.Twist * 1.7f * stride * g.Ahead;
    s.Head.X -= g.Lean * 0.85f;
    s.Head.Y += g.Twist * 0.7f * stride * g.Ahead;
    // The hands swing against each other, and each goes back while the foot on its side is in
    // front.
    s.L.Position.Z -= g.Swing * stride * -1;
    s.R.Position.Z += g.Swing * stride * -1;
    const float bend = g.Swing * 0.3f;
    s.L.Position.Y += bend * (0.6f + 0.4f * stride);
    s.R.Position.Y += bend * (0.6f - 0.4f * stride);
    s.R.Position.Y += g.Bounce * 0.5f * step;
    if (g.Limp > 0) {
        // side is above 0 around the middle of the left foot's time on the ground, so the hips
        // sink over the dragging leg only.
        s.Hips.Y -= 0.05f * g.Limp * std::max(side, 0.f);
        s.HipsTurn.Z += 7 * g.Limp * side;
        s.Chest.Z -= 5 * g.Limp * side;
    }
    return s;
}

void AddMotions(ModelData& model, const Figure& figure, const Texts& texts, std::string_view onlyClip)
{
    if (figure.plan == Plan::thing) return;
    const Texts::Text text = figure.IsPerson() ? &Texts::Heroes : figure.crowd ? &Texts::Crowd : &Texts::Giants;
    std::vector<Move> moves = ReadMoves(texts, text, figure.motion);
    for (const auto& [name, other] : figure.clips) {
        const auto find = [&](const std::string& wanted) {
            return std::find_if(moves.begin(), moves.end(), [&](const Move& move) { return move.Name == wanted; });
        };
        const auto from = find(other), to = find(name);
        if (from == moves.end()) engine::Fail("there is no motion \"{0}\" for {1}", other, name);
        // A copy, because push_back may move the moves and leave the iterators invalid.
        const Move taken{name, from->Seconds, from->IsLoop, from->At};
        if (to == moves.end())
            moves.push_back(taken);
        else
            *to = taken;
    }
    const Animation animation(model, figure);
    for (const Move& move : moves) {
        const bool isClip = std::isupper(uint8_t(move.Name[0])); // lower-case names: only used by other motions
        if (isClip && (onlyClip.empty() || move.Name == onlyClip))
            model.Clips.push_back(animation.Make(move.Name, move.Seconds, move.IsLoop, move.At));
    }
}

}
