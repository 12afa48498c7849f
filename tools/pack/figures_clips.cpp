/*
 * Computes walking stances and turns the stance clips of a figure into clips of its model.
 * AddMotions chooses a script by the kind of figure, reads the clips for its motion, applies the
 * figure's own replacements and hands the playable ones to a ClipBuilder. Walk stands apart from
 * that: it changes a copy of the stance it gets and keeps nothing between calls, so its result
 * depends only on its arguments.
 */
#include "pack/figures_clips.h"

#include "engine/base/text.h"

#include <algorithm>
#include <cctype>

namespace pack::figures {

namespace {
constexpr float FullCircle = 2 * engine::Pi;
constexpr std::string_view Names[] = {"archer",    "soldier", "heavy", "caster", "gunner", "fencer", "guard",
                                      "trickster", "shamble", "run",   "stomp",  "crawl",  "sway",   "bud"};
}

std::span<const std::string_view> MotionNames() { return Names; }

Stance Walk(const Gait& g, const Stance& stance, float share)
{
    Stance s = stance;
    const auto foot = [&](Foot& foot, float phase, float drag) {
        // Wraps into one cycle, since the right foot gets share + 0.5: 0.8 becomes 1.3 and then
        // 0.3.
        phase -= std::floor(phase);
        const float stepLength = g.Stride * (1 - 0.35f * drag);
        float along, lift = 0, pitch = 0;
        if (phase < g.Ground) { // on the ground the foot moves back at constant speed
            const float t = phase / g.Ground;
            along = stepLength * (0.5f - t);
            pitch = t > 0.72f ? (t - 0.72f) / 0.28f * 38 : t < 0.15f ? -(0.15f - t) / 0.15f * 16 : 0;
            lift = t > 0.72f ? (t - 0.72f) * 0.12f : 0;
        } else {
            const float t = (phase - g.Ground) / (1 - g.Ground), eased = t * t * (3 - 2 * t);
            along = stepLength * (eased - 0.5f);
            lift = std::sin(t * engine::Pi) * g.Lift * (1 - 0.85f * drag) + (1 - t) * 0.03f;
            // With no drag the angle is 38 at the start, 48 halfway and -16 at the end. The ground
            // branch ends at 38 and starts at -16, so the foot does not jerk between the two.
            pitch = (t < 0.5f ? 38 + 20 * t : 48 - (t - 0.5f) * 128) * (1 - 0.7f * drag) + 24 * drag;
        }
        foot.Offset.X *= 0.35f; // while walking, the feet are closer together than while standing
        foot.Offset.X += g.Wide;
        foot.Offset.Z = foot.Offset.Z * 0.15f + along * g.Ahead;
        foot.Offset.Y = lift;
        foot.Rotation.X = g.Ahead == 0 ? pitch * 0.3f : g.Ahead < 0 ? -pitch * 0.4f : pitch;
        foot.Rotation.Y *= 0.4f;
        // Returned without g.Ahead, because sideways walking scales the same path by g.Aside.
        return along;
    };
    const float left = foot(s.LeftFoot, share, g.Limp), right = foot(s.RightFoot, share + 0.5f, 0);
    s.LeftFoot.Offset.X -= left * g.Aside; // X points outwards for both feet, so their signs differ
    s.RightFoot.Offset.X += right * g.Aside;
    // The body is highest while one foot passes below it, and leans over this foot.
    const float step = std::cos((share - g.Ground / 2) * 2 * FullCircle),
                side = std::cos((share - g.Ground / 2) * FullCircle);
    const float stride = std::sin((share - g.Ground / 2) * FullCircle);
    // Below 0.5 there are moments with both feet in the air, so the bounce is reversed: the body
    // is lowest over the foot.
    s.HipsOffset.Y += -g.Low + g.Bounce * (g.Ground < 0.5f ? -step : step);
    s.HipsOffset.X -= g.Sway * side;
    s.HipsRotation.Y += g.Twist * stride * g.Ahead;
    s.HipsRotation.Z += (2 + g.Sway * 60) * side * 0.6f;
    s.HipsRotation.X += g.Lean * 0.45f;
    s.Spine.X += g.Lean * 0.3f;
    s.Chest.X += g.Lean * 0.25f + g.Bounce * 40 * std::sin((share - g.Ground / 2) * 2 * FullCircle);
    s.Chest.Y -= g.Twist * 1.7f * stride * g.Ahead;
    s.Head.X -= g.Lean * 0.85f;
    s.Head.Y += g.Twist * 0.7f * stride * g.Ahead;
    // The signs come out opposite, so with g.Ahead above 0 each hand swings against the foot on
    // its own side.
    s.LeftHand.Position.Z -= g.Swing * stride * -1;
    s.RightHand.Position.Z += g.Swing * stride * -1;
    const float bend = g.Swing * 0.3f;
    s.LeftHand.Position.Y += bend * (0.6f + 0.4f * stride);
    s.RightHand.Position.Y += bend * (0.6f - 0.4f * stride);
    s.RightHand.Position.Y += g.Bounce * 0.5f * step;
    if (g.Limp > 0) {
        // Sinks only over the left foot, as side is negative over the right one.
        s.HipsOffset.Y -= 0.05f * g.Limp * std::max(side, 0.f);
        s.HipsRotation.Z += 7 * g.Limp * side;
        s.Chest.Z -= 5 * g.Limp * side;
    }
    return s;
}

void AddMotions(ModelData& model, const FigureDesign& figure, const Scripts& scripts, std::string_view onlyClip)
{
    if (figure.plan == BodyPlan::thing) return;
    const Scripts::Script script = figure.IsPerson() ? &Scripts::Heroes
                                   : figure.crowd    ? &Scripts::Crowd
                                                     : &Scripts::Giants;
    std::vector<StanceClip> clips = ReadStanceClips(scripts, script, figure.motion);
    // The order counts: an entry sees the clips that earlier entries have replaced or added.
    for (const auto& [name, other] : figure.clips) {
        const auto find = [&](const std::string& wanted) {
            return std::find_if(clips.begin(), clips.end(),
                                [&](const StanceClip& clip) { return clip.Name == wanted; });
        };
        const auto from = find(other), to = find(name);
        if (from == clips.end()) engine::Fail("there is no motion \"{0}\" for {1}", other, name);
        // Copied before push_back, which can move the vector's storage and leave `from` dangling.
        const StanceClip taken{name, from->Seconds, from->IsLoop, from->StanceAt};
        if (to == clips.end())
            clips.push_back(taken);
        else
            *to = taken;
    }
    const ClipBuilder clipBuilder(model, figure);
    for (const StanceClip& clip : clips) {
        // The cast matters because isupper is undefined for negative char values.
        const bool isClip = std::isupper(uint8_t(clip.Name[0])); // lower-case names: only used by other motions
        if (isClip && (onlyClip.empty() || clip.Name == onlyClip))
            model.Clips.push_back(clipBuilder.Make(clip.Name, clip.Seconds, clip.IsLoop, clip.StanceAt));
    }
}

}
