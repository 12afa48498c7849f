/*
 * Turns stances into animation clips. A stance holds angles of the trunk and goals for hands and
 * feet; StanceTrack blends its keys into one stance per moment. ClipBuilder::Make solves a stance
 * for each frame, lets cloth swing across the whole row of frames and hands them to MakeClip,
 * which drops keys that interpolation can replace. This order matters: cloth follows the finished
 * body, and keys can be dropped only once rotations are final.
 */
#include "pack/figures_pose.h"

#include <algorithm>
#include <cstring>

namespace pack::figures {

using engine::AngleAxis;
using engine::BonePose;
using engine::Euler;
using engine::Pose;

namespace {

constexpr int FramesPerSecond = 30; // key frames per second

using Floats = std::array<float, StanceFloats>;
// Stance must consist of floats alone: the blend treats its bytes as one array and would mix any
// other member as if it were a float.
Floats ToFloats(const Stance& stance)
{
    Floats floats;
    std::memcpy(floats.data(), &stance, sizeof stance);
    return floats;
}
Stance ToStance(const Floats& floats)
{
    Stance stance;
    std::memcpy(static_cast<void*>(&stance), floats.data(), sizeof stance);
    return stance;
}

}

// Delays in seconds become shares of the motion: 0.035 s of a 0.7 s motion is a share of 0.05.
// They stop at 0, so all parts start from the first key.
Stance StanceTrack::StanceAt(float share) const
{
    const auto delayBy = [&](float seconds) { return Interpolate(std::max(share - seconds / m_Seconds, 0.f)); };
    Stance now = Interpolate(share);
    const Stance slightlyDelayed = delayBy(0.035f), moreDelayed = delayBy(0.06f);
    now.Chest = slightlyDelayed.Chest;
    now.Head = moreDelayed.Head;
    now.LeftHand = slightlyDelayed.LeftHand;
    now.RightHand = slightlyDelayed.RightHand;
    // The hands were replaced whole above, so their rotations must be set afterwards. Wrists thus
    // trail the arms by another 0.025 s.
    now.LeftHand.Rotation = moreDelayed.LeftHand.Rotation;
    now.RightHand.Rotation = moreDelayed.RightHand.Rotation;
    return now;
}

// Returns the stance on a smooth curve through the keys. The curve never goes beyond a key's values.
Stance StanceTrack::Interpolate(float share) const
{
    const size_t count = m_Keys.size();
    if (count == 1) return m_Keys.front().Value;
    // Finds the keys on both sides of `share`, which requires keys in ascending order of time. The
    // last pair also serves everything after it.
    size_t i = 0;
    while (i + 2 < count && share >= m_Keys[i + 1].Time) ++i;
    const Key &from = m_Keys[i], &to = m_Keys[i + 1];
    // The minimum avoids a division by zero if two keys have the same time. Clamping t holds the
    // last stance after the last key.
    const float duration = std::max(to.Time - from.Time, 1e-4f), t = engine::Clamp01((share - from.Time) / duration);
    const Floats a = ToFloats(from.Value), b = ToFloats(to.Value);
    Floats before = a, after = b, mixed;
    float durationBefore = 0, durationAfter = 0;
    if (i > 0) {
        before = ToFloats(m_Keys[i - 1].Value);
        durationBefore = from.Time - m_Keys[i - 1].Time;
    }
    if (i + 2 < count) {
        after = ToFloats(m_Keys[i + 2].Value);
        durationAfter = m_Keys[i + 2].Time - to.Time;
    }
    const float t2 = t * t, t3 = t2 * t;
    for (size_t f = 0; f < a.size(); ++f) {
        const float slope = (b[f] - a[f]) / duration;
        const auto tangent = [&](float other) { // returns the harmonic mean of `slope` and `other`
            // Slopes of 1 and 3 give 1.5, nearer the gentler one. If the direction reverses or one
            // side is level, the tangent is 0, so the curve cannot overshoot the key.
            return slope * other <= 0 ? 0 : 2 * slope * other / (slope + other);
        };
        const float in = durationBefore > 0 ? tangent((a[f] - before[f]) / durationBefore) : 0;
        const float out = durationAfter > 0 ? tangent((after[f] - b[f]) / durationAfter) : 0;
        // A cubic Hermite curve: t = 0 gives a, t = 1 gives b. Tangents are per unit of share, so
        // `duration` scales them to this segment.
        mixed[f] = (2 * t3 - 3 * t2 + 1) * a[f] + (t3 - 2 * t2 + t) * duration * in + (3 * t2 - 2 * t3) * b[f] +
                   (t3 - t2) * duration * out;
    }
    return ToStance(mixed);
}

// The builder keeps references to the model and the figure, so both must outlive it.
ClipBuilder::ClipBuilder(const ModelData& model, const FigureDesign& figure)
    : m_Model(model), m_Figure(figure), m_Body(Biped::Of(figure))
{}

// Solves a triangle whose sides are the two bones and the distance to the goal. Beforehand,
// modelPose must hold the first bone's position and its parent's rotation. Both bones are updated
// in both poses, but the caller must place the hand or foot at the returned end.
Vec3 Reach(const ModelData& model, Pose& local, Pose& modelPose, const Limb& limb, Vec3 goal, Vec3 pole)
{
    BonePose &first = modelPose[size_t(limb.First)], &second = modelPose[size_t(limb.Second)];
    const Vec3 from = first.Position;
    Vec3 offset = goal - from;
    // Keeps the triangle solvable: with two bones of 0.4, the distance stays between 0.004 and
    // 0.7992, so the limb is never fully folded or straight.
    const float reach = std::clamp(Length(offset), std::abs(limb.Upper - limb.Lower) + 0.01f * limb.Upper,
                                   (limb.Upper + limb.Lower) * 0.999f);
    offset = LengthSquared(offset) > 1e-8f ? Normalize(offset) : -engine::Up;
    // By the law of cosines, `along` is the joint's distance along the line to the goal and
    // `aside` its distance from that line. Two bones of 0.4 and a reach of 0.48 give 0.24 and
    // 0.32.
    const float along = (limb.Upper * limb.Upper - limb.Lower * limb.Lower + reach * reach) / (2 * reach);
    const float aside = std::sqrt(std::max(limb.Upper * limb.Upper - along * along, 0.f));
    Vec3 out = pole - offset * Dot(pole, offset);
    out = LengthSquared(out) > 1e-6f ? Normalize(out) : Normalize(Cross(offset, engine::Right));
    const Vec3 joint = from + offset * along + out * aside, end = from + offset * reach;
    // Returns the rotation of a bone: its −y axis points along `direction`, its +z axis to the front of the limb.
    const auto turn = [&](Vec3 direction) {
        const Vec3 side = Normalize(Cross(-direction, limb.BendsBack ? -out : out));
        return engine::LookRotation(Cross(side, -direction), -direction);
    };
    const int parent = model.Bones[size_t(limb.First)].Parent;
    first.Rotation = turn(Normalize(joint - from));
    second.Position = joint;
    second.Rotation = turn(Normalize(end - joint));
    local[size_t(limb.First)].Rotation = modelPose[size_t(parent)].Rotation.Inverse() * first.Rotation;
    local[size_t(limb.Second)].Rotation = first.Rotation.Inverse() * second.Rotation;
    return end;
}

Pose ClipBuilder::Solve(const Stance& stance, float share) const
{
    if (m_Figure.plan == BodyPlan::spider) return SolveCrawler(stance);
    if (m_Figure.plan == BodyPlan::worm) return SolveWorm(stance, share);
    return SolveBiped(stance);
}

Pose ClipBuilder::SolveBiped(const Stance& s) const
{
    Pose local, modelPose;
    RestPose(m_Model, local);
    const float leg = m_Body.Hip - m_Body.Ankle, arm = m_Body.UpperArm + m_Body.Forearm,
                hunch = m_Figure.hunch * s.Stoop;
    const Quat spin = AngleAxis(s.Spin, engine::Up);
    local[Hips].Position = spin * (local[Hips].Position + s.HipsOffset * leg);
    local[Hips].Rotation = spin * Euler(s.HipsRotation);
    // Spine and chest share the hunch, and the head turns back by 0.9 of it. With a hunch of 20
    // and full stoop, the spine bends by 9, the chest by 11, and a person's head turns back by 18.
    local[Spine].Rotation = Euler(s.Spine + Vec3{hunch * 0.45f, 0, 0});
    local[Chest].Rotation = Euler(s.Chest + Vec3{hunch * 0.55f, 0, 0});
    // Zombies look up, so that players see their faces from above.
    local[Head].Rotation = Euler(s.Head - Vec3{hunch * 0.9f + (m_Figure.IsPerson() ? 0 : 11 * s.Stoop), 0, 0});
    // Limbs are solved in model space from the positions of thighs and shoulders, so the trunk
    // must be complete here.
    ToModelSpace(m_Model, local, modelPose);

    for (const float side : {-1.f, 1.f}) {
        const int first = side < 0 ? ThighL : ThighR;
        const Foot& foot = side < 0 ? s.LeftFoot : s.RightFoot;
        // The goal is measured from the figure's origin, not from the hips, so the feet stay
        // planted while the hips move. `side` mirrors the outward direction.
        const Vec3 goal = spin * Vec3{side * (m_Body.HipX + foot.Offset.X * leg), m_Body.Ankle + foot.Offset.Y * leg,
                                      foot.Offset.Z * leg};
        const Quat flat = spin * Euler(foot.Rotation.X, side * foot.Rotation.Y, side * foot.Rotation.Z);
        const Vec3 pole = modelPose[Hips].Rotation * Vec3{side * 0.12f, 0, 1} + flat * engine::Forward * 0.6f;
        modelPose[size_t(first + 2)].Position =
            Reach(m_Model, local, modelPose,
                  {first, first + 1, m_Body.Hip - m_Body.Knee, m_Body.Knee - m_Body.Ankle, false}, goal, pole);
        // Cancels the shin's rotation, so the foot keeps its angle to the ground however the leg
        // bends.
        local[size_t(first + 2)].Rotation = modelPose[size_t(first + 1)].Rotation.Inverse() * flat;
    }
    const Quat trunk = modelPose[Chest].Rotation * Euler(-hunch, 0, 0); // hunched shoulders do not move the hands
    const auto reach = [&](float side, const Hand& hand, Vec3 goal) {
        const int first = side < 0 ? ArmL : ArmR;
        modelPose[size_t(first + 2)].Position =
            Reach(m_Model, local, modelPose, {first, first + 1, m_Body.UpperArm, m_Body.Forearm, true}, goal,
                  trunk * Vec3{side * hand.Elbow.X, hand.Elbow.Y, hand.Elbow.Z});
        const Quat fore = modelPose[size_t(first + 1)].Rotation;
        const Quat loose = Euler(hand.Rotation.X, side * hand.Rotation.Y, side * hand.Rotation.Z);
        // The inverse of the forearm's rotation makes this independent of how the arm bends. The
        // −90° turn is undone by the +90° turn for `weapon` below, so at Aim 1 the weapon's
        // rotation is exactly trunk times WeaponRotation.
        const Quat aimed = fore.Inverse() * trunk * Euler(hand.WeaponRotation) * AngleAxis(-90, engine::Right);
        local[size_t(first + 2)].Rotation = engine::Slerp(loose, aimed, hand.Aim);
        modelPose[size_t(first + 2)].Rotation = fore * local[size_t(first + 2)].Rotation;
    };
    const auto goal = [&](float side, const Hand& hand) {
        return modelPose[size_t(side < 0 ? ArmL : ArmR)].Position +
               trunk * Vec3{side * hand.Position.X, hand.Position.Y, hand.Position.Z} * arm;
    };
    // The right hand must come first: the point that the left hand grips depends on its final
    // position and rotation.
    reach(1, s.RightHand, goal(1, s.RightHand));
    const Quat weapon = modelPose[HandR].Rotation * AngleAxis(90, engine::Right);
    const Vec3 grip = modelPose[HandR].Position + weapon * Vec3{-0.02f, -0.03f, 0.42f} * arm;
    reach(-1, s.LeftHand, engine::Lerp(goal(-1, s.LeftHand), grip, s.LeftHand.Grip));
    return local;
}

// Moves the bones of cloth and braids: they swing behind the body's movement, as if on springs.
void ClipBuilder::SwingCloth(std::vector<Pose>& frames, bool isLoop) const
{
    // A cloth bone that hangs on another must come later in the list, because it follows the swing
    // already written for its parent.
    for (size_t bone = 0; bone < m_Model.Bones.size(); ++bone) {
        if (!m_Model.Bones[bone].Name.starts_with("Cloth")) continue;
        const bool isEnd = m_Model.Bones[size_t(m_Model.Bones[bone].Parent)].Name.starts_with("Cloth");
        const float stiff = isEnd ? 70 : 110, loss = isEnd ? 6.5f : 9;
        Vec3 tip, speed;
        bool isFirst = true;
        // A loop is simulated four times with tip and speed carried over, so that the swing
        // settles and its end leads into its start.
        const int rounds = isLoop ? 4 : 1;
        for (int round = 0; round < rounds; ++round) {
            for (size_t frame = 0; frame < frames.size(); ++frame) {
                Pose modelPose;
                ToModelSpace(m_Model, frames[frame], modelPose);
                const BonePose& above = modelPose[size_t(m_Model.Bones[bone].Parent)];
                const Vec3 root = above.Position + above.Rotation * frames[frame][bone].Position;
                // The direction of cloth and braids at rest: down and a little away from the back.
                const Vec3 back = above.Rotation * -engine::Forward;
                const Vec3 target =
                    root + Normalize(Vec3{0, -1, 0} + back * 0.28f + above.Rotation * Vec3{0, -0.6f, 0}) * 0.4f;
                if (isFirst) {
                    tip = target;
                    isFirst = false;
                }
                for (int i = 0; i < 4; ++i) {
                    const float dt = 1.f / FramesPerSecond / 4;
                    speed += ((target - tip) * stiff - speed * loss) * dt;
                    tip += speed * dt;
                }
                const Vec3 down = above.Rotation.Inverse() * Normalize(tip - root);
                frames[frame][bone].Rotation =
                    engine::FromToRotation(-engine::Up, {down.X * 0.8f, down.Y, std::min(down.Z, 0.08f)});
            }
        }
        if (isLoop) frames.back()[bone] = frames.front()[bone];
    }
}

engine::ClipData ClipBuilder::Make(const std::string& name, float seconds, bool isLoop,
                                   const StanceFunction& at) const
{
    // There is one frame more than there are steps: 0.5 s gives 15 steps and 16 frames. At least
    // one step avoids a division by zero below.
    const int count = std::max(int(std::lround(seconds * FramesPerSecond)), 1);
    std::vector<Pose> frames;
    for (int i = 0; i <= count; ++i) {
        const float share = isLoop && i == count ? 0 : float(i) / float(count);
        frames.push_back(Solve(at(share), share));
    }
    SwingCloth(frames, isLoop);
    return MakeClip(m_Model, name, seconds, isLoop, frames);
}

namespace {

// Extends a straight stretch from the last kept key until some key inside it is too far from the
// interpolated value, then keeps the key before the stretch's end. Values 0, 1, 2, 3, 3 keep the
// first, the fourth and the last: stretching to the fifth would put 0.75 where 1 belongs. Needs at
// least one key, and keys evenly spaced in time, as shares are computed from indices.
template <class T, class Far, class Between>
void RemoveKeys(engine::Keys<T>& keys, const Far& isFar, const Between& between)
{
    engine::Keys<T> kept;
    const size_t count = keys.Values.size();
    size_t last = 0;
    const auto keep = [&](size_t i) {
        kept.Times.push_back(keys.Times[i]);
        kept.Values.push_back(keys.Values[i]);
        last = i;
    };
    keep(0);
    for (size_t next = 2; next < count; ++next) {
        for (size_t i = last + 1; i < next; ++i) {
            const float share = float(i - last) / float(next - last);
            if (!isFar(between(keys.Values[last], keys.Values[next], share), keys.Values[i])) continue;
            keep(next - 1);
            break;
        }
    }
    // The last key is needed to end the motion, but a track that never changes shrinks to its
    // single first key.
    if (count > 1 && (kept.Values.size() > 1 || isFar(keys.Values.front(), keys.Values.back()))) keep(count - 1);
    keys = std::move(kept);
}

}

engine::ClipData MakeClip(const ModelData& model, const std::string& name, float seconds, bool isLoop,
                          const std::vector<Pose>& frames)
{
    engine::ClipData clip{name, seconds, isLoop, {}, {}};
    for (size_t bone = 0; bone < model.Bones.size(); ++bone) {
        engine::BoneTrack track;
        track.Bone = int(bone);
        for (size_t i = 0; i < frames.size(); ++i) {
            const float time = frames.size() > 1 ? seconds * float(i) / float(frames.size() - 1) : 0;
            track.Position.Times.push_back(time);
            track.Position.Values.push_back(frames[i][bone].Position);
            track.Rotation.Times.push_back(time);
            track.Rotation.Values.push_back(frames[i][bone].Rotation);
        }
        const auto isMoved = [](Vec3 a, Vec3 b) { return DistanceSquared(a, b) > 1e-6f; };
        const auto isTurned = [](const Quat& a, const Quat& b) {
            // The product is the cosine of half the angle between the rotations, so the limit is
            // about 0.7 degrees. The absolute value is needed because a quaternion and its
            // negative are the same rotation.
            return std::abs(a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W) < 0.99998f;
        };
        RemoveKeys(track.Position, isMoved, [](Vec3 a, Vec3 b, float t) { return Lerp(a, b, t); });
        RemoveKeys(track.Rotation, isTurned, [](const Quat& a, const Quat& b, float t) { return Slerp(a, b, t); });
        // A single key equal to the bone's rest position adds nothing, so the track is emptied; a
        // bone with both tracks empty is left out of the clip.
        if (track.Position.Values.size() == 1 && !isMoved(track.Position.Values[0], model.Bones[bone].Position))
            track.Position = {};
        if (track.Rotation.Values.size() == 1 && !isTurned(track.Rotation.Values[0], model.Bones[bone].Rotation))
            track.Rotation = {};
        if (!track.Position.Times.empty() || !track.Rotation.Times.empty()) clip.Tracks.push_back(std::move(track));
    }
    return clip;
}

}
