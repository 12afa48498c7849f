/*
 * Builds the skeleton and mesh of crawling figures and of worms, and turns a motion made for a
 * person into a pose for them. Each build function adds its bones in a fixed order and hangs
 * shapes on them. The matching solve function later addresses those bones by number, so the two
 * have to change together. Both crawler functions take their leg measures from the same struct,
 * which keeps the bone lengths of mesh and pose equal. The solvers start from the rest pose, then
 * set the trunk, then the tail and legs; a worm is only a chain of bones bent one by one.
 */
#include "pack/figures_pose.h"

#include <algorithm>

namespace pack::figures {

using engine::AngleAxis;
using engine::BonePose;
using engine::Euler;
using engine::Pose;

namespace {

// Bone numbers of a crawler, which have to match the order of the AddBone calls in BuildCrawler.
// From FirstLeg on there are four bones per pair of legs, and the tail comes after the last leg.
enum Crawler { Thorax, Rear, Brow, FirstLeg };
// A worm has Rings segments but Rings + 1 bones, because the head bone sits on top of the last
// segment.
constexpr int Tails = 4, Rings = 8;

// Sizes and positions of the legs of a spider, scorpion or dog, in metres.
struct Legs {
    // The division drops an odd leg, so 5 legs give two pairs. The design is kept by reference and
    // has to outlive this object.
    explicit Legs(const FigureDesign& figure)
        : Figure(figure), Count(figure.legs / 2), H(figure.height), W(figure.height * figure.bulk)
    {}
    // Exactly four legs make a dog. Any other number gets the proportions of a spider.
    bool IsHound() const { return Figure.legs == 4; }
    float HipY() const { return (IsHound() ? 0.6f : 0.46f) * H; }
    // A dog's two leg parts add up to 0.66 H for a hip at 0.6 H, so the leg stands almost
    // straight. A spider's add up to 1.46 H for a hip at 0.46 H, which leaves enough length for a
    // wide arch.
    float Upper() const { return (IsHound() ? 0.32f : 0.6f) * H; }
    float Lower() const { return (IsHound() ? 0.34f : 0.86f) * H; }
    Vec3 Hip(int pair, float side) const
    {
        // Runs from 1 at the front pair to -1 at the last: four pairs give 1, 0.33, -0.33 and -1.
        // A single pair gets 0, which also avoids a division by zero.
        const float along = Count > 1 ? 1 - 2 * float(pair) / float(Count - 1) : 0;
        return IsHound() ? Vec3{side * 0.15f * W, HipY(), along * 0.34f * H}
                         : Vec3{side * 0.17f * W, HipY(), along * 0.17f * H + 0.04f * H};
    }
    Vec3 Foot(int pair, float side) const
    {
        if (IsHound()) return {Hip(pair, side).X * 1.1f, 0, Hip(pair, side).Z};
        // The angle is measured from straight ahead, so the feet fan out from front to back: four
        // pairs stand at 42, 75, 109 and 142 degrees. std::max keeps the divisor at 1 when there
        // is a single pair.
        const float angle = engine::Radians(42 + 100 * float(pair) / float(std::max(Count - 1, 1)));
        return {side * std::sin(angle) * 0.92f * W, 0, std::cos(angle) * 0.9f * H};
    }
    const FigureDesign& Figure;
    int Count;
    float H, W;
};

}

// Models the rest pose, in which the legs hang straight down and the tail points straight back;
// SolveCrawler bends both into shape. A spider's legs therefore end at 0.46 h - 0.6 h - 0.86 h =
// -1.0 h, below the ground.
void BuildCrawler(FigureBuilder& builder)
{
    const Legs legs(builder.Figure);
    const float h = legs.H, w = legs.W, y = legs.HipY();
    const bool isHound = legs.IsHound();
    const Paint light = Shade(builder.Main, 1.1f), dark = Shade(builder.Main, 0.66f),
                shell = Shade(builder.Dark, 1.1f), eye{230, 255, 138, 255}, glow{240, 80, 60, 255},
                nose{34, 30, 34, 0};
    // These three bones come first so that they get the numbers Thorax, Rear and Brow.
    builder.AddBone("Bip001", -1, {0, y, 0});
    builder.AddBone("Bip001 Spine", Thorax, {0, y + 0.04f * h, (isHound ? -0.1f : -0.16f) * h});
    builder.AddBone("Bip001 Head", Thorax, {0, y + (isHound ? 0.16f : 0.02f) * h, (isHound ? 0.42f : 0.22f) * h});
    // The left leg comes before the right one and the upper bone before the shin. SolveCrawler
    // computes its bone numbers from this order.
    for (int pair = 0; pair < legs.Count; ++pair) {
        for (const float side : {-1.f, 1.f}) {
            const std::string name = std::to_string(pair + 1) + (side < 0 ? "L" : "R");
            const Vec3 hip = legs.Hip(pair, side);
            const int upper = builder.AddBone("Leg" + name, Thorax, hip);
            const int lower = builder.AddBone("Shin" + name, upper, hip - Vec3{0, legs.Upper(), 0});
            const float thick = (isHound ? 0.07f : 0.055f) * w, knee = hip.Y - legs.Upper(),
                        end = knee - legs.Lower();
            const int sides = builder.IsDetailed ? 6 : 3;
            // Rings are listed from the bottom up. The upper part starts at the knee and the lower
            // part ends 0.01 h above it, so the two overlap at the joint.
            std::vector<Ring> above{
                {knee, thick * 0.75f, thick * 0.75f, shell, hip.Z, hip.X, upper},
                {hip.Y - legs.Upper() * 0.4f, thick * 1.15f, thick * 1.15f, dark, hip.Z, hip.X, upper},
                {hip.Y + 0.02f * h, thick, thick, builder.Main, hip.Z, hip.X, upper}};
            // A spider's lowest ring has radius 0, which makes the leg end in a point. A dog's is
            // widened into a paw and moved forward by 0.03 h.
            std::vector<Ring> below{{end, isHound ? thick * 0.9f : 0, isHound ? thick * 1.1f : 0, Shade(shell, 0.6f),
                                     hip.Z + (isHound ? 0.03f * h : 0), hip.X, lower},
                                    {end + legs.Lower() * (isHound ? 0.14f : 0.5f), thick * 0.6f, thick * 0.6f,
                                     Shade(shell, 0.8f), hip.Z, hip.X, lower},
                                    {knee + 0.01f * h, thick * 0.8f, thick * 0.8f, shell, hip.Z, hip.X, lower}};
            // In a crowd, each part of a spider's leg keeps just its two end rings. Index 1 is the
            // middle ring only while both lists have three entries.
            if (!builder.IsDetailed && !isHound) {
                above.erase(above.begin() + 1);
                below.erase(below.begin() + 1);
            }
            builder.Mesh.Loft(above, sides, 0, !builder.IsDetailed, false);
            builder.Mesh.Loft(below, sides, 0, isHound, true);
        }
    }
    const int sides = builder.IsDetailed ? 10 : 6, rings = builder.IsDetailed ? 6 : 4;
    if (isHound) {
        // The trunk is described as an upright column and tipped over by 90 degrees, so a ring's
        // height becomes its place along the body, from the rump at -0.42 h to the chest at 0.42
        // h.
        builder.Mesh.SetTransform({0, y, 0}, AngleAxis(90, engine::Right));
        // These rings name their bones themselves. The third one names both Rear and Thorax,
        // because there the body passes from one bone to the other.
        builder.Mesh.Loft(std::array{Ring{-0.42f * h, 0.11f * w, 0.1f * h, dark, 0, 0, Rear},
                                     Ring{-0.28f * h, 0.17f * w, 0.16f * h, builder.Main, 0, 0, Rear},
                                     Ring{0.05f * h, 0.15f * w, 0.15f * h, builder.Light, 0, 0, Rear, Thorax},
                                     Ring{0.3f * h, 0.2f * w, 0.21f * h, builder.Main, 0, 0, Thorax},
                                     Ring{0.42f * h, 0.12f * w, 0.13f * h, light, -0.06f * h, 0, Thorax}},
                          sides, 0.3f);
        // The head is placed with BonePosition, which gives coordinates of the model, so the
        // tipping has to end here.
        builder.Mesh.SetTransform({});
        const Vec3 head = builder.BonePosition(Brow);
        builder.Mesh.SetBone(Brow);
        builder.Mesh.Tube({0, y + 0.06f * h, 0.32f * h}, head + Vec3{0, 0.05f, 0.06f} * h, 0.12f * w, 0.1f * w, sides,
                          builder.Main, light);
        builder.Mesh.Ball(head + Vec3{0, 0.09f, 0.1f} * h, Vec3{0.15f * w, 0.14f * h, 0.17f * h}, sides, rings, light,
                          dark, 0.4f);
        // The long muzzle and tall ears make the dog recognisable from the front.
        builder.Mesh.Box(head + Vec3{0, 0.08f, 0.36f} * h, {0.13f * w, 0.1f * h, 0.36f * h}, light, dark, 0.7f);
        builder.Mesh.Box(head + Vec3{0, 0.12f, 0.54f} * h, {0.08f * w, 0.06f * h, 0.06f * h}, nose, nose);
        builder.Mesh.Box(head + Vec3{0, -0.02f, 0.31f} * h, {0.11f * w, 0.05f * h, 0.3f * h}, dark, {110, 50, 58, 0});
        for (const float side : {-1.f, 1.f}) {
            // The factor w / h cancels the multiplication by h at the end, so the sideways
            // distance follows w while the other two follow h. With h = 2 and w = 3, x is 0.075 *
            // 3 / 2 * 2 = 0.225, the same as 0.075 * w.
            builder.Mesh.Box(head + Vec3{side * 0.075f * w / h, 0.16f, 0.22f} * h, Vec3{0.05f, 0.05f, 0.05f} * h, eye,
                             eye);
            builder.Mesh.Spike(head + Vec3{side * 0.11f * w / h, 0.15f, 0.03f} * h,
                               head + Vec3{side * 0.21f * w / h, 0.42f, -0.02f} * h, 0.1f * h, light, builder.Main);
            for (const float z : {0.34f, 0.48f})
                builder.Mesh.Spike(head + Vec3{side * 0.05f * w / h, 0.055f, z} * h,
                                   head + Vec3{side * 0.05f * w / h, -0.02f, z} * h, 0.018f * h, {232, 226, 200, 0},
                                   {232, 226, 200, 0}, 3);
        }
    } else {
        builder.Mesh.SetBone(Thorax);
        builder.Mesh.Ball({0, y + 0.02f * h, 0.05f * h}, {0.25f * w, 0.17f * h, 0.28f * h}, sides, rings, light, dark,
                          0.2f);
        builder.Mesh.SetBone(Rear);
        // With a tail the rear is shorter. Its centre moves along, from -0.48 h to -0.38 h, so
        // that the front end stays close to the thorax.
        const float back = builder.Figure.tail ? 0.26f : 0.36f;
        builder.Mesh.Ball({0, y + 0.13f * h, -(0.12f + back) * h}, {0.34f * w, 0.28f * h, back * 1.15f * h}, sides,
                          rings, Shade(builder.Light, 1.1f), Shade(builder.Light, 0.55f), 0.2f);
        for (const float z : {-0.34f, -0.52f})
            builder.Mesh.Box({0, y + 0.37f * h, z * h}, {0.22f * w, 0.06f * h, 0.09f * h}, glow, glow, 0.6f);
        const Vec3 head = builder.BonePosition(Brow);
        builder.Mesh.SetBone(Brow);
        builder.Mesh.Ball(head + Vec3{0, 0.02f, 0.07f} * h, {0.18f * w, 0.14f * h, 0.15f * h}, sides, rings,
                          Shade(builder.Main, 1.15f), dark, 0.3f);
        for (const float side : {-1.f, 1.f}) {
            builder.Mesh.Box(head + Vec3{side * 0.09f, 0.07f, 0.19f} * h, Vec3{0.07f, 0.07f, 0.05f} * h, eye, eye);
            builder.Mesh.Box(head + Vec3{side * 0.035f, 0.12f, 0.18f} * h, Vec3{0.04f, 0.04f, 0.05f} * h, eye, eye);
            builder.Mesh.Spike(head + Vec3{side * 0.08f, -0.06f, 0.17f} * h,
                               head + Vec3{side * 0.03f, -0.2f, 0.26f} * h, 0.04f * h, shell, {232, 226, 200, 0});
        }
    }
    if (builder.Figure.tail) {
        const float length = 0.36f * h;
        Vec3 at{0, y + 0.2f * h, -0.6f * h};
        int parent = Rear;
        // Each tail bone is the child of the one before, the first a child of Rear, so equal turns
        // of the bones add up to a curl.
        for (int i = 0; i < Tails; ++i) {
            parent = builder.AddBone("Tail" + std::to_string(i + 1), parent, at);
            builder.Mesh.SetBone(parent);
            // A segment narrows to 0.86 of its width, close to where the next one starts: 0.13 w
            // shrinks to 0.112 w, and the second segment starts with 0.112 w. The colours swap
            // with each segment for the same reason, so that neighbours meet in one colour.
            const float thick = (0.13f - 0.018f * float(i)) * w;
            builder.Mesh.Tube(at, at - Vec3{0, 0, length}, thick, thick * 0.86f, builder.IsDetailed ? 8 : 5,
                              i % 2 ? builder.Light : builder.Main, i % 2 ? builder.Main : builder.Light);
            at.Z -= length;
        }
        // After the loop `at` is the end of the last segment, 4 * 0.36 h behind the start. The
        // sting still belongs to the last tail bone, because SetBone was last called with it.
        builder.Mesh.Ball(at, Vec3{0.12f, 0.12f, 0.14f} * h, sides, rings, light, dark);
        builder.Mesh.Spike(at, at + Vec3{0, 0.12f, -0.42f} * h, 0.07f * h, glow, {255, 190, 150, 255}, 6);
        for (const float side : {-1.f, 1.f}) { // draws the pincers
            // Crawlers have no arm bones, so the pincers hang on the head bone and move with it.
            const Vec3 arm = builder.BonePosition(Brow) + Vec3{side * 0.34f * w, -0.08f * h, 0.36f * h};
            builder.Mesh.SetBone(Brow);
            builder.Mesh.Tube(builder.BonePosition(Brow) + Vec3{side * 0.12f * w, -0.04f * h, 0.04f * h}, arm,
                              0.07f * h, 0.06f * h, 6, builder.Main, shell);
            builder.Mesh.Ball(arm + Vec3{0, 0, 0.1f} * h, Vec3{0.13f, 0.1f, 0.18f} * h, sides, rings, light, dark,
                              0.3f);
            for (const float tip : {-1.f, 1.f})
                builder.Mesh.Spike(arm + Vec3{tip * 0.07f, 0, 0.2f} * h, arm + Vec3{tip * 0.02f, 0, 0.5f} * h,
                                   0.06f * h, builder.Main, {236, 230, 206, 0});
        }
    }
    // The extra bones come after legs and tail, which keeps the other bone numbers equal in the
    // detailed and the crowd version. All of them share one point, 0.4 h in front of the head
    // bone.
    if (!builder.IsDetailed) return;
    for (const char* name : {"Bip001 R Forearm", "Bip001 R Finger0", "Bip001 Prop1", "SkillStartPos", "ReleaseTran"})
        builder.AddBone(name, Brow, builder.BonePosition(Brow) + Vec3{0, 0, 0.4f * h});
}

// Sets body, rear, head and tail in `local` first, then lets ToModelSpace work out where the hips
// have ended up, and finally bends each leg from its hip to a foot target in the space of the
// model.
Pose ClipBuilder::SolveCrawler(const Stance& s) const
{
    const Legs legs(m_Figure);
    Pose local, modelPose;
    RestPose(m_Model, local);
    const float h = legs.H, size = legs.HipY();
    // A motion that makes a person fall turns a crawler on its back, with its legs in the air.
    const float fallen =
        engine::Clamp01((std::max(std::abs(s.HipsRotation.X), std::abs(s.HipsRotation.Z)) - 45) / 35);
    // Turns the whole figure about the vertical axis. It has to be applied to the thorax and also
    // to the foot targets, which don't hang on any bone.
    const Quat spin = AngleAxis(s.Spin, engine::Up);
    // Limits an angle without a hard stop: small angles stay almost unchanged and the result can't
    // pass `max`. With a limit of 24, an angle of 24 becomes about 18.3.
    const auto soft = [](float angle, float max) { return max * std::tanh(angle / max); };
    // Offsets are scaled by the hip height. For offsets from -1 up, the body sinks by at most 0.62
    // of that height: a dog at -0.9 would sink by 0.72, but stops at 0.62 and keeps room for its
    // legs.
    local[Thorax].Position =
        spin * Vec3{s.HipsOffset.X * size,
                    size + std::max(s.HipsOffset.Y * size * (legs.IsHound() ? 0.8f : 0.9f),
                                    s.HipsOffset.Y < -1 ? s.HipsOffset.Y * size * 2.2f : -size * 0.62f),
                    s.HipsOffset.Z * size * 1.4f};
    // `fallen` is 0 up to a tilt of 45 degrees, 0.5 at 62.5 and 1 from 80 on. As it grows, the
    // normal pitch and roll fade out and a roll of 176 degrees takes their place.
    local[Thorax].Rotation =
        spin * Euler(soft(s.HipsRotation.X * 0.5f + s.Chest.X * 0.45f, 24) * (1 - fallen),
                     soft(s.HipsRotation.Y + s.Chest.Y * 0.4f, 40),
                     soft(s.HipsRotation.Z * 0.6f + s.Chest.Z * 0.3f, 12) * (1 - fallen) + 176 * fallen);
    // The rear turns against the chest, so the body bends in the middle instead of tilting as one
    // stiff piece.
    local[Rear].Rotation = Euler(soft(-s.Chest.X * 0.5f, 22), -s.Chest.Y * 0.4f, 0);
    local[Brow].Rotation = Euler(soft(s.Head.X * 0.7f, 28), soft(s.Head.Y * 0.6f, 34), s.Head.Z * 0.6f);
    // The tail is bent over the back. It strikes when the motion moves the right hand forward.
    const float strike = engine::Clamp01(s.RightHand.Position.Z) * engine::Clamp01(s.RightHand.Position.Y + 0.75f),
                cock = engine::Clamp01(s.RightHand.Position.Y);
    // The tail is found by name because its bone numbers depend on the number of legs. With the
    // right hand at height 0.25 and 0.5 forward, `strike` is 0.5 and `cock` 0.25, so an even bone
    // bends by 40 + 5.5 - 2.25 = 43.25 degrees.
    for (size_t i = 0; i < m_Model.Bones.size(); ++i) {
        if (!m_Model.Bones[i].Name.starts_with("Tail")) continue;
        local[i].Rotation = Euler((i % 2 ? 36.f : 40.f) + 11 * strike - 9 * cock - 26 * fallen, s.Chest.Y * 0.2f,
                                  s.HipsOffset.X * 60);
    }
    // Has to run after the thorax is set and before the legs are solved, since the loop below
    // reads the hip positions and the thorax rotation from `modelPose`.
    ToModelSpace(m_Model, local, modelPose);

    const bool isStanding = s.HipsOffset.Y > -1;
    // The first left leg and the second right leg follow the person's left foot, the other two of
    // these pairs the right foot. A dog therefore moves diagonal legs together.
    for (int pair = 0; pair < legs.Count; ++pair) {
        for (const float side : {-1.f, 1.f}) {
            // Repeats the order of BuildCrawler: the right leg of pair 2 is 3 + 2 * 4 + 2 = 13,
            // and its shin is 14.
            const int first = FirstLeg + pair * 4 + (side < 0 ? 0 : 2);
            // neighbouring legs step alternately
            const Foot& step = (pair + (side < 0)) % 2 ? s.LeftFoot : s.RightFoot;
            const Hand& hand = side < 0 ? s.LeftHand : s.RightHand;
            Vec3 foot = legs.Foot(pair, side);
            // Negative step heights are cut off, so that a step doesn't push the foot into the
            // ground.
            foot += {0, std::max(step.Offset.Y, 0.f) * h * 0.55f,
                     (step.Offset.Z - (isStanding ? 0 : 0.1f)) * h * (legs.IsHound() ? 0.42f : 0.4f)};
            if (pair == 0 && hand.Position.Y > -0.5f) { // if the motion raises the hands, the front legs do the same
                // Fades from walking to raised legs: nothing at a hand height of -0.5, half at
                // -0.3 and full from -0.1 on. Without the fade the leg would jump as the hand
                // comes up.
                const float raised = engine::Clamp01((hand.Position.Y + 0.5f) / 0.4f);
                foot = Lerp(foot,
                            Vec3{side * (0.2f + 0.5f * hand.Position.X) * h, size + hand.Position.Y * h * 0.85f,
                                 (0.45f + hand.Position.Z * 0.7f) * h},
                            raised);
            }
            // Comes after the mix with the raised position, because both targets are still given
            // for a figure that looks along +z.
            foot = spin * foot;
            // Foot targets don't follow the thorax, so they have to be lowered separately when the
            // figure sinks into the ground.
            if (!isStanding) foot.Y += s.HipsOffset.Y * size * 2.2f;
            // The curled position is relative to the hip, so it already contains the turn and the
            // shift of the body. Each further pair is curled 0.12 h further back, which keeps the
            // legs of a fallen spider apart.
            const Vec3 hip = modelPose[size_t(first)].Position;
            const Vec3 curled =
                hip + Vec3{side * 0.16f * h, (0.42f + 0.07f * float(pair % 2)) * h, (0.1f - 0.12f * float(pair)) * h};
            foot = Lerp(foot, curled, fallen);
            // The direction in which the middle joint bends. A dog's front legs bend backwards and
            // its hind legs forwards, turned along with the thorax. A spider's knees point up, and
            // swing outwards when it lies on its back.
            const Vec3 pole = legs.IsHound() ? modelPose[Thorax].Rotation * Vec3{0, 0, pair == 0 ? -1.f : 1.f}
                                             : Lerp(Vec3{side * 0.35f, 1, 0}, Vec3{side, 0.2f, 0}, fallen);
            Reach(m_Model, local, modelPose,
                  {first, first + 1, legs.Upper(), legs.Lower(), legs.IsHound() && pair == 0}, foot, pole);
        }
    }
    return local;
}

// Builds a worm that stands upright in the ground, with its mouth on top. With the gear "spikes" its head is an open
// flower, with "belly" a swollen bud.
void BuildWorm(FigureBuilder& builder)
{
    // The bones form one chain from the ground to the head and are added first, so that bone i
    // stands at the foot of segment i and the loops can use their counter as a bone number.
    const float h = builder.Figure.height, w = h * 0.17f * builder.Figure.bulk;
    const float ring = h * 0.86f / Rings;
    const Paint eye{230, 255, 138, 255}, maw{150, 44, 58, 0}, tooth{236, 230, 206, 0};
    // A bud counts as a flower too, since it shares the thin stem. The branches below therefore
    // have to ask for the bud first.
    const bool isBud = builder.Has("belly"), isFlower = builder.Has("spikes") || isBud;
    int parent = -1;
    for (int i = 0; i <= Rings; ++i)
        parent = builder.AddBone(i == 0       ? "Bip001"
                                 : i == Rings ? "Bip001 Head"
                                              : "Bip001 Spine" + std::to_string(i),
                                 parent, {0, ring * float(i), 0});
    // Width at segment border i. A worm tapers from 1.2 w at the ground to about 0.78 w at the
    // top, with slight waves; a stem stays between 0.32 w and 0.52 w.
    const auto thick = [&](float i) {
        return w * (isFlower ? 0.42f + 0.1f * std::cos(i) : 1.2f - 0.06f * i + 0.1f * std::sin(i * 1.1f));
    };
    const int sides = builder.IsDetailed ? 10 : 6;
    for (int i = 0; i < Rings; ++i) {
        const float y = ring * float(i), t = thick(float(i)), next = thick(float(i + 1));
        const Paint band = i % 2 ? builder.Light : builder.Main;
        // A detailed segment is narrow at both ends and bulges to 1.12 times the average width in
        // the middle. It starts 0.04 h too low and ends a little too high, so that it overlaps its
        // neighbours when the worm bends.
        if (builder.IsDetailed)
            builder.Mesh.Loft(
                std::array{Ring{y - 0.04f * h, t * 0.86f, t * 0.86f, Shade(band, 0.6f), 0, 0, i},
                           Ring{y + ring * 0.45f, (t + next) * 0.56f, (t + next) * 0.56f, Shade(band, 1.1f), 0, 0, i},
                           Ring{y + ring * 1.02f, next * 0.86f, next * 0.86f, Shade(band, 0.7f), 0, 0, i, i + 1}},
                sides, 0, i == 0, false);
        else
            builder.Mesh.Loft(std::array{Ring{y, t, t, Shade(band, 0.7f), 0, 0, i},
                                         Ring{y + ring * 1.05f, next, next, Shade(band, 1.08f), 0, 0, i + 1}},
                              5, 0, false, false);
    }
    const float top = ring * Rings, t = thick(Rings) * (isFlower ? 1.6f : 1.05f);
    builder.Mesh.SetBone(Rings);
    if (isBud) {
        // The ball's centre is just half of r above the stem, so its lower part hides the stem's
        // end.
        const float r = 2.2f * w;
        const Vec3 middle{0, top + r * 0.5f, 0};
        const Paint glow{builder.Light[0], builder.Light[1], builder.Light[2], 160};
        builder.Mesh.Ball(middle, Vec3{1, 1.15f, 1} * r, 12, 8, Shade(builder.Main, 1.2f), Shade(builder.Main, 0.6f));
        for (int i = 0; i < 12; ++i) { // draws glowing spots
            const float a = float(i) * 2.4f, up = -0.6f + 0.13f * float(i), size = (i % 3 ? 0.13f : 0.2f) * r;
            // The vector before the division has the length sqrt(1 + up * up), so each spot ends
            // up at distance r from the centre. With up = -0.6 it lies 0.857 r outwards and 0.514
            // r down.
            const Vec3 out = Vec3{std::sin(a), up, std::cos(a)} * (r / std::sqrt(1 + up * up));
            builder.Mesh.Ball(middle + out, Vec3{size, size, size}, 6, 3, glow, glow);
        }
        // The leaves belong to the lowest bone, not to the head, so they stay at the ground when
        // the stem bends.
        builder.Mesh.SetBone(0);
        for (int i = 0; i < 7; ++i) { // draws leaves around the worm's foot
            // The product first tips the upright leaf outwards and then turns it to its place in
            // the circle. The tilt alternates between 48 and 62 degrees.
            builder.Mesh.SetTransform({0, 0.02f * h, 0}, AngleAxis(360.f / 7 * float(i), engine::Up) *
                                                             AngleAxis(i % 2 ? 62.f : 48.f, engine::Right));
            builder.Mesh.Sheet(
                std::array{Vec3{-0.15f, 0.1f, 0} * r, Vec3{-0.42f, 1.1f, 0.05f} * r, Vec3{0, 2.3f, 0.5f} * r,
                           Vec3{0.42f, 1.1f, 0.05f} * r, Vec3{0.15f, 0.1f, 0} * r},
                Vec3{0, 0, 0.06f} * r, Shade(builder.Dark, i % 2 ? 1.1f : 1.5f), Shade(builder.Dark, 0.8f));
        }
        builder.Mesh.SetTransform({});
    } else if (isFlower) {
        builder.Mesh.Ball({0, top + t * 0.5f, 0}, {t, t * 0.9f, t}, sides, 4, maw, Shade(builder.Main, 0.7f));
        const int petals = builder.IsDetailed ? 7 : 5;
        for (int i = 0; i < petals; ++i) {
            builder.Mesh.SetTransform({0, top + t * 0.5f, 0},
                                      AngleAxis(360.f * float(i) / float(petals), engine::Up) *
                                          AngleAxis(52, engine::Right));
            builder.Mesh.Sheet(std::array{Vec3{-0.3f, 0.6f, 0} * t, Vec3{-0.75f, 1.8f, -0.1f} * t,
                                          Vec3{0, 2.9f, -0.5f} * t, Vec3{0.75f, 1.8f, -0.1f} * t,
                                          Vec3{0.3f, 0.6f, 0} * t},
                               Vec3{0, 0, 0.16f} * t, i % 2 ? builder.Light : Shade(builder.Light, 1.15f),
                               Shade(builder.Main, 0.8f));
        }
        // The eyes are given in model space, so the transform of the last petal must not stay in
        // force.
        builder.Mesh.SetTransform({});
        for (const float side : {-1.f, 1.f})
            builder.Mesh.Box({side * 0.4f * t, top + t * 0.75f, t * 0.82f}, Vec3{0.3f, 0.3f, 0.3f} * t, eye, eye);
    } else {
        // The rings first rise along the outside, then step inwards at the same height to form the
        // lip, and finally go down again to form the throat.
        builder.Mesh.Loft(std::array{Ring{top - 0.02f * h, t * 0.84f, t * 0.84f, Shade(builder.Main, 0.6f)},
                                     Ring{top + 0.07f * h, t * 1.18f, t * 1.18f, Shade(builder.Main, 1.1f)},
                                     Ring{top + 0.13f * h, t * 1.02f, t * 1.02f, builder.Light},
                                     Ring{top + 0.13f * h, t * 0.8f, t * 0.8f, maw},
                                     Ring{top + 0.05f * h, t * 0.3f, t * 0.3f, Shade(maw, 0.4f)}},
                          sides, 0, false, true);
        const int teeth = builder.IsDetailed ? 10 : 5;
        for (int i = 0; i < teeth; ++i) {
            // Spreads the teeth evenly around the lip. Each starts at 0.92 t from the middle and
            // leans inwards to 0.56 t.
            const float a = 2 * engine::Pi * float(i) / float(teeth);
            const Vec3 out{std::sin(a), 0, std::cos(a)};
            builder.Mesh.Spike(out * (t * 0.92f) + Vec3{0, top + 0.12f * h, 0},
                               out * (t * 0.56f) + Vec3{0, top + 0.25f * h, 0}, t * 0.15f, builder.Main, tooth);
        }
        for (const float side : {-1.f, 1.f})
            builder.Mesh.Box({side * t * 0.55f, top + 0.07f * h, t * 1.05f}, Vec3{0.28f, 0.28f, 0.2f} * t, eye, eye);
    }
    if (!builder.IsDetailed) return;
    for (const char* name :
         {"RaySweepingPoint", "RoarPoint", "SkillStartPos", "Bip001 R Forearm", "Bip001 R Finger0", "Bip001 Prop1"})
        builder.AddBone(name, Rings, {0, top + 0.2f * h, 0});
}

// Bends the bones from the ground up, so that each turn carries the whole rest of the worm.
// `share` drives the swaying: the waves have the same values at 0 and at 1, so a looped motion has
// no jump.
Pose ClipBuilder::SolveWorm(const Stance& s, float share) const
{
    Pose local;
    RestPose(m_Model, local);
    const float h = m_Figure.height;
    // `fallen` goes from 0 at a pitch of 40 degrees to 1 at 80. `sunk` is a share of the height:
    // an offset of -0.5 lowers the worm by 0.06 h, one of -2 pulls it 0.6 h into the ground.
    const float fallen = engine::Clamp01((std::abs(s.HipsRotation.X) - 40) / 40),
                sunk = s.HipsOffset.Y < -1 ? 0.5f * (s.HipsOffset.Y + 1) - 0.1f : 0.12f * s.HipsOffset.Y;
    local[0].Position = Vec3{s.HipsOffset.X * 0.3f, sunk, s.HipsOffset.Z * 0.3f} * h;
    const float bend =
        std::clamp(s.HipsRotation.X * 0.4f + s.Chest.X * 1.5f, -50.f, 80.f) * (1 - fallen) + 92 * fallen;
    const float reach = engine::Clamp01(s.RightHand.Position.Z) * 26,
                side = s.Chest.Y * 0.5f + s.HipsRotation.Y * 0.4f;
    for (int i = 0; i <= Rings; ++i) {
        const float height = float(i) / Rings, wave = share * 2 * engine::Pi - height * 3.4f;
        // The worm has the shape of a question mark, with its mouth to the front.
        const float rest = (1 - fallen) * (i < Rings / 2 ? -7.f : 13.f);
        // Without other motion, the lower four bones lean back by 28 degrees in total, the upper
        // five lean forward by 65, and the head adds 14, so the mouth points 51 degrees forward.
        // When fully fallen, the two lowest bones take 46 degrees each and lay the worm flat.
        const float more = fallen > 0 && i < 2 ? bend * 0.5f * fallen : (bend * (1 - fallen) + reach) / Rings;
        local[size_t(i)].Rotation =
            Euler(rest + more + 3 * std::sin(wave * 2) * (1 - fallen), side / Rings * 2,
                  (5 * std::sin(wave) + s.Chest.Z / Rings + s.HipsOffset.X * 40 / Rings) * (1 - fallen * 0.7f));
    }
    // Has to follow the loop, which overwrites this rotation. Multiplying from the left turns the
    // finished curve about the vertical axis.
    local[0].Rotation = AngleAxis(s.Spin, engine::Up) * local[0].Rotation;
    local[Rings].Rotation = local[Rings].Rotation * Euler(s.Head.X * 0.6f + 14 * (1 - fallen), s.Head.Y * 0.5f, 0);
    return local;
}

}
