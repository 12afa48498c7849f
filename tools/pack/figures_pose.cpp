#include "pack/figures_pose.h"

#include <algorithm>
#include <cstring>

namespace pack::figures {

using engine::AngleAxis;
using engine::BonePose;
using engine::Euler;
using engine::Pose;

namespace {

constexpr int Rate = 30; // key frames per second

using Floats = std::array<float, StanceFloats>;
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

Stance MixStances(const Stance& a, const Stance& b, float share)
{
    Floats x = ToFloats(a);
    const Floats y = ToFloats(b);
    for (size_t i = 0; i < x.size(); ++i) x[i] += (y[i] - x[i]) * share;
    return ToStance(x);
}

Stance Film::At(float share) const
{
    const auto later = [&](float seconds) { return Interpolate(std::max(share - seconds / m_Seconds, 0.f)); };
    Stance now = Interpolate(share);
    const Stance soon = later(0.035f), late = later(0.06f);
    now.Chest = soon.Chest;
    now.Head = late.Head;
    now.L = soon.L;
    now.R = soon.R;
    now.L.Turn = late.L.Turn;
    now.R.Turn = late.R.Turn;
    return now;
}

// Returns the stance on a smooth curve through the keys. The curve never goes beyond a key's values.
Stance Film::Interpolate(float share) const
{
    const size_t count = m_Keys.size();
    if (count == 1) return m_Keys.front().Is;
    size_t i = 0;
    while (i + 2 < count && share >= m_Keys[i + 1].Share) ++i;
    const Key &from = m_Keys[i], &to = m_Keys[i + 1];
    const float way = std::max(to.Share - from.Share, 1e-4f), t = engine::Clamp01((share - from.Share) / way);
    const Floats a = ToFloats(from.Is), b = ToFloats(to.Is);
    Floats before = a, after = b, mixed;
    float wayBefore = 0, wayAfter = 0;
    if (i > 0) {
        before = ToFloats(m_Keys[i - 1].Is);
        wayBefore = from.Share - m_Keys[i - 1].Share;
    }
    if (i + 2 < count) {
        after = ToFloats(m_Keys[i + 2].Is);
        wayAfter = m_Keys[i + 2].Share - to.Share;
    }
    const float t2 = t * t, t3 = t2 * t;
    for (size_t f = 0; f < a.size(); ++f) {
        const float slope = (b[f] - a[f]) / way;
        const auto tangent = [&](float other) { // returns the harmonic mean of `slope` and `other`
            return slope * other <= 0 ? 0 : 2 * slope * other / (slope + other);
        };
        const float in = wayBefore > 0 ? tangent((a[f] - before[f]) / wayBefore) : 0;
        const float out = wayAfter > 0 ? tangent((after[f] - b[f]) / wayAfter) : 0;
        mixed[f] = (2 * t3 - 3 * t2 + 1) * a[f] + (t3 - 2 * t2 + t) * way * in + (3 * t2 - 2 * t3) * b[f] +
                   (t3 - t2) * way * out;
    }
    return ToStance(mixed);
}

Animation::Animation(const ModelData& model, const Figure& line)
    : m_Model(model), m_Line(line), m_Body(Biped::Of(line))
{}

Vec3 Reach(const ModelData& model, Pose& local, Pose& whole, const Limb& limb, Vec3 goal, Vec3 pole)
{
    BonePose &first = whole[size_t(limb.First)], &second = whole[size_t(limb.Second)];
    const Vec3 from = first.Place;
    Vec3 way = goal - from;
    const float reach = std::clamp(Length(way), std::abs(limb.Upper - limb.Lower) + 0.01f * limb.Upper,
                                   (limb.Upper + limb.Lower) * 0.999f);
    way = LengthSquared(way) > 1e-8f ? Normalize(way) : -engine::Up;
    const float along = (limb.Upper * limb.Upper - limb.Lower * limb.Lower + reach * reach) / (2 * reach);
    const float aside = std::sqrt(std::max(limb.Upper * limb.Upper - along * along, 0.f));
    Vec3 out = pole - way * Dot(pole, way);
    out = LengthSquared(out) > 1e-6f ? Normalize(out) : Normalize(Cross(way, engine::Right));
    const Vec3 joint = from + way * along + out * aside, end = from + way * reach;
    // Returns the rotation of a bone: its −y axis points along `direction`, its +z axis to the front of the limb.
    const auto turn = [&](Vec3 direction) {
        const Vec3 side = Normalize(Cross(-direction, limb.BendsBack ? -out : out));
        return engine::LookRotation(Cross(side, -direction), -direction);
    };
    const int parent = model.Bones[size_t(limb.First)].Parent;
    first.Turn = turn(Normalize(joint - from));
    second.Place = joint;
    second.Turn = turn(Normalize(end - joint));
    local[size_t(limb.First)].Turn = whole[size_t(parent)].Turn.Inverse() * first.Turn;
    local[size_t(limb.Second)].Turn = first.Turn.Inverse() * second.Turn;
    return end;
}

Pose Animation::Solve(const Stance& stance, float share) const
{
    if (m_Line.plan == Plan::spider) return SolveCrawler(stance);
    if (m_Line.plan == Plan::worm) return SolveWorm(stance, share);
    return SolveBiped(stance);
}

Pose Animation::SolveBiped(const Stance& s) const
{
    Pose local, whole;
    RestPose(m_Model, local);
    const float leg = m_Body.Hip - m_Body.Ankle, arm = m_Body.Upper + m_Body.Fore, hunch = m_Line.hunch * s.Stoop;
    const Quat spin = AngleAxis(s.Spin, engine::Up);
    local[Hips].Place = spin * (local[Hips].Place + s.Hips * leg);
    local[Hips].Turn = spin * Euler(s.HipsTurn);
    local[Spine].Turn = Euler(s.Spine + Vec3{hunch * 0.45f, 0, 0});
    local[Chest].Turn = Euler(s.Chest + Vec3{hunch * 0.55f, 0, 0});
    // Zombies look up, so that players see their faces from above.
    local[Head].Turn = Euler(s.Head - Vec3{hunch * 0.9f + (m_Line.IsPerson() ? 0 : 11 * s.Stoop), 0, 0});
    ToModelSpace(m_Model, local, whole);

    for (const float side : {-1.f, 1.f}) {
        const int first = side < 0 ? ThighL : ThighR;
        const Foot& foot = side < 0 ? s.FootL : s.FootR;
        const Vec3 goal =
            spin * Vec3{side * (m_Body.HipX + foot.At.X * leg), m_Body.Ankle + foot.At.Y * leg, foot.At.Z * leg};
        const Quat flat = spin * Euler(foot.Turn.X, side * foot.Turn.Y, side * foot.Turn.Z);
        const Vec3 pole = whole[Hips].Turn * Vec3{side * 0.12f, 0, 1} + flat * engine::Forward * 0.6f;
        whole[size_t(first + 2)].Place =
            Reach(m_Model, local, whole,
                  {first, first + 1, m_Body.Hip - m_Body.Knee, m_Body.Knee - m_Body.Ankle, false}, goal, pole);
        local[size_t(first + 2)].Turn = whole[size_t(first + 1)].Turn.Inverse() * flat;
    }
    const Quat trunk = whole[Chest].Turn * Euler(-hunch, 0, 0); // hunched shoulders do not move the hands
    const auto reach = [&](float side, const Hand& hand, Vec3 goal) {
        const int first = side < 0 ? ArmL : ArmR;
        whole[size_t(first + 2)].Place =
            Reach(m_Model, local, whole, {first, first + 1, m_Body.Upper, m_Body.Fore, true}, goal,
                  trunk * Vec3{side * hand.Elbow.X, hand.Elbow.Y, hand.Elbow.Z});
        const Quat fore = whole[size_t(first + 1)].Turn;
        const Quat loose = Euler(hand.Turn.X, side * hand.Turn.Y, side * hand.Turn.Z);
        const Quat aimed = fore.Inverse() * trunk * Euler(hand.Point) * AngleAxis(-90, engine::Right);
        local[size_t(first + 2)].Turn = engine::Slerp(loose, aimed, hand.Aim);
        whole[size_t(first + 2)].Turn = fore * local[size_t(first + 2)].Turn;
    };
    const auto goal = [&](float side, const Hand& hand) {
        return whole[size_t(side < 0 ? ArmL : ArmR)].Place +
               trunk * Vec3{side * hand.At.X, hand.At.Y, hand.At.Z} * arm;
    };
    reach(1, s.R, goal(1, s.R));
    const Quat weapon = whole[HandR].Turn * AngleAxis(90, engine::Right);
    const Vec3 grip = whole[HandR].Place + weapon * Vec3{-0.02f, -0.03f, 0.42f} * arm;
    reach(-1, s.L, engine::Lerp(goal(-1, s.L), grip, s.L.Grip));
    return local;
}

// Moves the bones of cloth and braids: they swing behind the body's movement, as if on springs.
void Animation::SwingCloth(std::vector<Pose>& frames, bool isLoop) const
{
    for (size_t bone = 0; bone < m_Model.Bones.size(); ++bone) {
        if (!m_Model.Bones[bone].Name.starts_with("Cloth")) continue;
        const bool isEnd = m_Model.Bones[size_t(m_Model.Bones[bone].Parent)].Name.starts_with("Cloth");
        const float stiff = isEnd ? 70 : 110, loss = isEnd ? 6.5f : 9;
        Vec3 tip, speed;
        bool isFirst = true;
        const int rounds = isLoop ? 4 : 1;
        for (int round = 0; round < rounds; ++round) {
            for (size_t frame = 0; frame < frames.size(); ++frame) {
                Pose whole;
                ToModelSpace(m_Model, frames[frame], whole);
                const BonePose& above = whole[size_t(m_Model.Bones[bone].Parent)];
                const Vec3 root = above.Place + above.Turn * frames[frame][bone].Place;
                // The direction of cloth and braids at rest: down and a little away from the back.
                const Vec3 back = above.Turn * -engine::Forward;
                const Vec3 wish =
                    root + Normalize(Vec3{0, -1, 0} + back * 0.28f + above.Turn * Vec3{0, -0.6f, 0}) * 0.4f;
                if (isFirst) {
                    tip = wish;
                    isFirst = false;
                }
                for (int i = 0; i < 4; ++i) {
                    const float dt = 1.f / Rate / 4;
                    speed += ((wish - tip) * stiff - speed * loss) * dt;
                    tip += speed * dt;
                }
                const Vec3 down = above.Turn.Inverse() * Normalize(tip - root);
                frames[frame][bone].Turn =
                    engine::FromTo(-engine::Up, {down.X * 0.8f, down.Y, std::min(down.Z, 0.08f)});
            }
        }
        if (isLoop) frames.back()[bone] = frames.front()[bone];
    }
}

engine::ClipData Animation::Make(const std::string& name, float seconds, bool isLoop, const StanceAt& at) const
{
    const int count = std::max(int(std::lround(seconds * Rate)), 1);
    std::vector<Pose> frames;
    for (int i = 0; i <= count; ++i) {
        const float share = isLoop && i == count ? 0 : float(i) / float(count);
        frames.push_back(Solve(at(share), share));
    }
    SwingCloth(frames, isLoop);
    return ToTracks(m_Model, name, seconds, isLoop, frames);
}

namespace {

template <class T, class Far, class Between>
void Thin(engine::Keys<T>& keys, const Far& isFar, const Between& between)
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
    if (count > 1 && (kept.Values.size() > 1 || isFar(keys.Values.front(), keys.Values.back()))) keep(count - 1);
    keys = std::move(kept);
}

}

engine::ClipData ToTracks(const ModelData& model, const std::string& name, float seconds, bool isLoop,
                          const std::vector<Pose>& frames)
{
    engine::ClipData clip{name, seconds, isLoop, {}, {}};
    for (size_t bone = 0; bone < model.Bones.size(); ++bone) {
        engine::BoneTrack track;
        track.Bone = int(bone);
        for (size_t i = 0; i < frames.size(); ++i) {
            const float time = frames.size() > 1 ? seconds * float(i) / float(frames.size() - 1) : 0;
            track.Place.Times.push_back(time);
            track.Place.Values.push_back(frames[i][bone].Place);
            track.Turn.Times.push_back(time);
            track.Turn.Values.push_back(frames[i][bone].Turn);
        }
        const auto isMoved = [](Vec3 a, Vec3 b) { return DistanceSquared(a, b) > 1e-6f; };
        const auto isTurned = [](const Quat& a, const Quat& b) {
            return std::abs(a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W) < 0.99998f;
        };
        Thin(track.Place, isMoved, [](Vec3 a, Vec3 b, float t) { return Lerp(a, b, t); });
        Thin(track.Turn, isTurned, [](const Quat& a, const Quat& b, float t) { return Slerp(a, b, t); });
        if (track.Place.Values.size() == 1 && !isMoved(track.Place.Values[0], model.Bones[bone].Place))
            track.Place = {};
        if (track.Turn.Values.size() == 1 && !isTurned(track.Turn.Values[0], model.Bones[bone].Turn)) track.Turn = {};
        if (!track.Place.Times.empty() || !track.Turn.Times.empty()) clip.Tracks.push_back(std::move(track));
    }
    return clip;
}

}
