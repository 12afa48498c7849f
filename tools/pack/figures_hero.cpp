/*
 * Builds the list of a hero's moves, each with a name, a length in seconds, whether it loops, and
 * a function that gives the stance for a share of the move from 0 to 1. BearingOf first turns the
 * figure's motion into a standing stance, an aiming stance and a gait, and the moves start from
 * these. Loops are computed with sines or Walk, single actions are films of key stances. The
 * functions outlive HeroMoves, so they hold copies of what they need.
 */
#include "pack/figures_moves.h"

namespace pack::figures {

namespace {

// A full turn in radians: a sine of share * Round ends where it began, which lets a move loop
// without a jump.
constexpr float Round = 2 * engine::Pi;

// How a hero carries and aims what he fights with.
struct Bearing {
    Stance Stand, Aim;
    Gait Run;
    // Scales the recoil in the Attack move: 1.5 for the heavy one, 0.8 for the caster.
    float Kick = 1; // of a shot
};

// Sets what the motions share, then lets one branch change it. A motion with no branch of its own
// is treated as a caster.
Bearing BearingOf(const std::string& motion)
{
    Bearing b;
    Stance& s = b.Stand;
    s.Hips.Y = -0.025f;
    s.FootL = {{0.06f, 0, 0.08f}, {0, 12, 0}};
    s.FootR = {{0.08f, 0, -0.07f}, {0, 22, 0}};
    // Both hands get the same x, as it counts outwards from the body on either side; a negative x
    // reaches across the middle.
    s.L.At = {0.12f, -0.86f, 0.16f};
    s.R.At = {0.12f, -0.86f, 0.16f};
    b.Run = {.Stride = 0.95f,
             .Lift = 0.3f,
             .Ground = 0.4f,
             .Bounce = 0.055f,
             .Low = 0.08f,
             .Sway = 0.02f,
             .Lean = 14,
             .Twist = 11,
             .Swing = 0.5f};

    if (motion == "archer" || motion == "soldier") {
        const bool isArcher = motion == "archer";
        // The weapon lies across the body, both hands on it.
        s.R.At = {0.05f, isArcher ? -0.62f : -0.66f, 0.42f};
        s.R.Elbow = {0.9f, -0.5f, -0.5f};
        s.R.Point = isArcher ? Vec3{18, -42, 0} : Vec3{-22, -50, 0};
        s.R.Aim = 1;
        s.L.Grip = 1;
        s.L.Elbow = {0.7f, -0.9f, -0.2f};
        // Hands that hold a weapon can hardly swing, so this falls from 0.5 to 0.05.
        b.Run.Swing = 0.05f;
        // Aiming starts as a copy of the standing stance, so changes to s have to come before this
        // line, or Aim misses them. The other branches do the same.
        b.Aim = s;
        b.Aim.Hips.Y = -0.06f;
        b.Aim.HipsTurn = {0, 22, 0};
        b.Aim.Chest = {2, 16, 0};
        b.Aim.Head = {2, -30, isArcher ? 4.f : 8.f};
        b.Aim.R.At = {-0.02f, isArcher ? -0.17f : -0.12f, 0.5f};
        // Takes back the turn of the body, so that the weapon points straight ahead: hips 22 and
        // chest 16 make 38. The heavy one has 18 + 8 = 26 and the dancer 14 + 6 = 20. Change these
        // numbers together.
        b.Aim.R.Point = {0, -38, 0};
        b.Aim.R.Elbow = {0.8f, -0.5f, -0.3f};
        b.Aim.FootL = {{0.05f, 0, 0.2f}, {0, 4, 0}};
        b.Aim.FootR = {{0.13f, 0, -0.2f}, {0, 46, 0}};
    } else if (motion == "heavy") {
        s.FootL.At.X = s.FootR.At.X = 0.17f;
        s.Hips.Y = -0.05f;
        s.R.At = {0.12f, -0.72f, 0.3f};
        s.R.Point = {14, -22, 0};
        s.R.Aim = 1;
        s.R.Elbow = {1, -0.2f, -0.7f};
        s.L.Grip = 1;
        b.Run.Lean = 8;
        b.Run.Bounce = 0.04f;
        b.Run.Sway = 0.05f;
        b.Run.Swing = 0.04f;
        b.Run.Wide = 0.08f;
        b.Aim = s;
        b.Aim.Hips.Y = -0.11f;
        b.Aim.HipsTurn = {-3, 18, 0};
        b.Aim.Chest = {-4, 8, 0};
        b.Aim.Head = {4, -26, 0};
        b.Aim.R.At = {0.14f, -0.6f, 0.4f};
        b.Aim.R.Point = {0, -26, 0};
        b.Aim.FootL = {{0.16f, 0, 0.24f}, {0, 10, 0}};
        b.Aim.FootR = {{0.2f, 0, -0.22f}, {0, 48, 0}};
        b.Kick = 1.5f;
    } else if (motion == "dancer") {
        s.HipsTurn = {0, 10, 3};
        s.Chest = {0, 0, -4};
        s.R.At = {0.32f, -0.72f, 0.24f};
        s.R.Turn = {-12, 0, 10};
        s.L.At = {0.34f, -0.76f, 0.1f};
        s.FootL = {{0.03f, 0, 0.14f}, {0, 8, 0}};
        b.Run.Bounce = 0.075f;
        b.Run.Lean = 18;
        b.Run.Swing = 0.42f;
        b.Aim = s;
        b.Aim.HipsTurn = {0, 14, 0};
        b.Aim.Chest = {0, 6, 0};
        b.Aim.Head = {0, -20, 0};
        b.Aim.R.At = {0.02f, -0.06f, 0.92f};
        b.Aim.R.Point = {0, -20, 0};
        // The dancer aims with both hands, and neither grips the other's weapon, so each needs its
        // own Aim and Point.
        b.Aim.R.Aim = 1;
        b.Aim.L.At = {0.16f, -0.14f, 0.84f};
        b.Aim.L.Point = {0, -20, 0};
        b.Aim.L.Aim = 1;
        b.Aim.FootL = {{0.04f, 0, 0.17f}, {0, 6, 0}};
        b.Aim.FootR = {{0.08f, 0, -0.2f}, {0, 38, 0}};
    } else { // caster: open hands that draw in the air
        s.R.At = {0.3f, -0.55f, 0.42f};
        s.R.Turn = {-35, 0, 0};
        s.L.At = {0.3f, -0.62f, 0.34f};
        s.L.Turn = {-35, 0, 0};
        b.Run.Swing = 0.16f;
        b.Run.Bounce = 0.03f;
        b.Aim = s;
        b.Aim.R.At = {0.02f, 0.04f, 0.88f};
        b.Aim.R.Turn = {-62, 0, 0};
        b.Aim.L.At = {0.42f, -0.3f, 0.42f};
        b.Aim.L.Turn = {-50, 0, 0};
        b.Aim.HipsTurn = {0, 12, 0};
        b.Aim.Head = {0, -14, 0};
        b.Aim.FootL = {{0.05f, 0, 0.15f}, {0, 8, 0}};
        b.Aim.FootR = {{0.1f, 0, -0.18f}, {0, 40, 0}};
        b.Kick = 0.8f;
    }
    return b;
}

// Lays slow sines over a stance. The number of rounds must be whole, or the loop jumps at its end.
// Depth scales all the movement, so 0.5 gives the calmer breathing used while aiming.
StanceAt Breathe(const Stance& stance, float depth, float rounds = 1)
{
    return [=](float share) {
        Stance s = stance;
        // The late wave trails by 0.7 of 6.28 radians, a ninth of a round, so chest and hands
        // follow the hips. It is not 0 at the start, so the first frame differs slightly from the
        // given stance.
        const float breath = std::sin(share * Round * rounds), late = std::sin(share * Round * rounds - 0.7f);
        s.Hips.Y += 0.008f * depth * breath;
        s.Hips.X += 0.008f * depth * std::sin(share * Round);
        s.Chest.X -= 2.2f * depth * late;
        s.Spine.X += 0.8f * depth * breath;
        s.Head.X += 1.6f * depth * std::sin(share * Round * rounds - 1.2f);
        s.Head.Y += 5 * depth * std::sin(share * Round);
        for (Hand* hand : {&s.L, &s.R}) hand->At.Y += 0.018f * depth * late;
        return s;
    };
}

// Copies the film into the function, because the films in HeroMoves are local and end before the
// move is played.
StanceAt Play(const Film& film)
{
    return [film](float share) { return film.At(share); };
}

// Makes a walk that keeps the weapon on its target: ahead is 1 or -1, or aside is, with -1 for
// back and left. The arms don't swing and the body hardly twists.
StanceAt Aiming(const Bearing& b, float ahead, float aside)
{
    Gait gait = b.Run;
    gait.Ahead = ahead;
    gait.Aside = aside;
    // Steps are shorter than in a run, most of all sideways: a stride of 0.95 becomes 0.741 ahead,
    // 0.589 back and 0.57 aside.
    gait.Stride *= ahead < 0 ? 0.62f : aside != 0 ? 0.6f : 0.78f;
    gait.Lean = ahead * 7;
    gait.Lift *= 0.75f;
    gait.Bounce *= 0.55f;
    gait.Twist = 3;
    gait.Swing = 0;
    return [=](float share) { return Walk(gait, b.Aim, share); };
}

}

std::vector<Move> HeroMoves(const Figure& figure)
{
    const Bearing b = BearingOf(figure.motion);
    const Stance &stand = b.Stand, &aim = b.Aim;
    std::vector<Move> moves;
    const auto film = [&](const char* name, const Film& f) {
        moves.push_back({name, f.Seconds(), f.IsLoop(), Play(f)});
    };

    // Drops in from above, lands low, rises and shows what he has.
    Film show(2, stand);
    // Back sets a whole stance as the key, while To edits a copy of the key before it. This first
    // key replaces the start of the film and lifts hips and feet into the air.
    show.Back(0, [&] {
        Stance s = stand;
        s.Hips.Y = 0.5f;
        s.FootL = {{0.1f, 0.42f, 0.1f}, {35, 0, 0}};
        s.FootR = {{0.1f, 0.58f, -0.1f}, {40, 0, 0}};
        s.Chest.X = -6;
        return s;
    }());
    show.To(0.17f, [](Stance& s) {
        s.Hips.Y = -0.34f;
        s.Hips.Z = -0.03f;
        s.HipsTurn.X = 14;
        s.Chest.X = 18;
        s.Head.X = -14;
        s.FootL = {{0.12f, 0, 0.2f}, {0, 10, 0}};
        s.FootR = {{0.14f, 0, -0.22f}, {22, 20, 0}};
    });
    show.To(0.3f, [](Stance& s) {
        s.Hips.Y = -0.37f;
        s.Chest.X = 24;
        s.Head.X = 4;
    });
    // Assigning the aim drops the crouch that this key would otherwise inherit. The small rise and
    // the bent back overshoot the pose, and the next key settles them.
    show.To(0.5f, [&](Stance& s) {
        s = aim;
        s.Hips.Y += 0.015f;
        s.Chest.X -= 6;
    });
    show.To(0.74f, [&](Stance& s) { s = aim; });
    show.Back(1, stand);
    film("Show", show);

    moves.push_back({"Idle", 2, true, Breathe(stand, 1)});
    // The length is that of one whole cycle of steps, shared with the four aiming walks below.
    moves.push_back({"Run", 0.7f, true, [=](float share) { return Walk(b.Run, stand, share); }});
    moves.push_back({"AimIdle", 1.6f, true, Breathe(aim, 0.5f)});
    moves.push_back({"AimF", 0.7f, true, Aiming(b, 1, 0)});
    moves.push_back({"AimB", 0.7f, true, Aiming(b, -1, 0)});
    moves.push_back({"AimL", 0.7f, true, Aiming(b, 0, -1)});
    moves.push_back({"AimR", 0.7f, true, Aiming(b, 0, 1)});

    // The shot goes with the first frames, so the kick comes at once and dies away.
    Film attack(0.35f, aim);
    const float k = b.Kick;
    // The kick peaks after 0.16 * 0.35 = 0.056 seconds. With a Kick of 1.5 the hand goes back by
    // 0.24.
    attack.To(0.16f, [&](Stance& s) {
        s.R.At.Z -= 0.16f * k;
        s.R.At.Y += 0.05f * k;
        s.R.Point.X -= 9 * k;
        s.Chest.X -= 7 * k;
        s.Chest.Y += 5 * k;
        s.Hips.Z -= 0.03f * k;
        s.Head.X += 4 * k;
        // A left hand that grips the weapon follows it anyway; only a free one is moved here.
        if (s.L.Grip == 0) s.L.At.Z += 0.05f;
    });
    // Works on the key before: 0.13 of the 0.16 comes back, while the muzzle and the chest swing 1
    // degree past the aim, times k. The last key removes what is left.
    attack.To(0.5f, [&](Stance& s) {
        s.R.At.Z += 0.13f * k;
        s.R.Point.X += 10 * k;
        s.Chest.X += 8 * k;
    });
    attack.Back(1, aim);
    film("Attack", attack);

    // The ultimate: winds up with the whole body, then holds against the force of it.
    Film skill(1.2f, aim);
    skill.To(0.2f, [](Stance& s) {
        s.Hips.Y -= 0.13f;
        s.Hips.Z -= 0.06f;
        s.HipsTurn.Y += 26;
        s.Chest.X -= 6;
        s.Chest.Y += 18;
        s.R.At.Z -= 0.2f;
        s.R.At.Y -= 0.1f;
        s.Head.Y -= 26;
    });
    // Starts again from the aim, so nothing of the wind-up remains in the thrust or in the keys
    // after it.
    skill.To(0.33f, [&](Stance& s) {
        s = aim;
        s.Hips.Y -= 0.09f;
        s.Hips.Z += 0.1f;
        s.Chest.X += 9;
        s.R.At.Z += 0.12f;
        s.R.At.Y += 0.04f;
        s.FootL.At.Z += 0.1f;
    });
    // From here three jolts of changing sign shake the pose. Against the aim, the right hand's z
    // goes 0.12, -0.02, 0.08, -0.02, and the chest's tilt 9, -4, 5, -4.
    skill.To(0.46f, [](Stance& s) {
        s.Chest.X -= 13;
        s.R.At.Z -= 0.14f;
        s.R.Point.X -= 8;
    });
    skill.To(0.6f, [](Stance& s) {
        s.Chest.X += 9;
        s.R.At.Z += 0.1f;
        s.R.Point.X += 8;
    });
    skill.To(0.74f, [](Stance& s) {
        s.Chest.X -= 9;
        s.R.At.Z -= 0.1f;
        s.R.Point.X -= 5;
    });
    skill.Back(1, aim);
    film("Skill", skill);

    // A throw with the free hand.
    Film second(0.8f, stand);
    // Archers, soldiers and the heavy one hold the weapon with this hand, so it must let go first.
    // Later keys inherit that until the last one brings the grip back.
    second.To(0.28f, [](Stance& s) {
        s.L.Grip = 0;
        s.L.At = {0.45f, 0.32f, -0.42f};
        s.L.Turn = {-30, 0, 0};
        s.Chest = {-8, -32, 0};
        s.Head.Y = 26;
        s.Hips.Z = -0.07f;
    });
    // The hand flies from 0.42 behind to 0.95 ahead in 0.2 of the film, which is 0.16 seconds; the
    // chest turns 58 degrees with it.
    second.To(0.48f, [](Stance& s) {
        s.L.At = {0, 0.12f, 0.95f};
        s.L.Turn = {25, 0, 0};
        s.Chest = {14, 26, 0};
        s.Head.Y = -18;
        s.Hips.Z = 0.09f;
        s.Hips.Y = -0.07f;
    });
    second.To(0.64f, [](Stance& s) {
        s.L.At = {-0.16f, -0.4f, 0.7f};
        s.Chest = {17, 32, 0};
    });
    second.Back(1, stand);
    film("Skill02", second);

    // A cry with a raised fist: for those who help others.
    Film fourth(1, stand);
    // A crouch gathers strength for the cry, and the hand lets go before it is raised.
    fourth.To(0.22f, [](Stance& s) {
        s.Hips.Y = -0.14f;
        s.Chest.X = 16;
        s.Head.X = 10;
        s.L.Grip = 0;
        s.L.At = {0.1f, -0.7f, 0.4f};
    });
    fourth.To(0.42f, [](Stance& s) {
        s.Hips.Y = 0.02f;
        s.Chest = {-12, 12, 0};
        s.Head.X = -14;
        s.L.At = {0.12f, 0.93f, 0.16f};
        s.FootL.Turn.X = 12;
    });
    // The fist stays up, sinking by just 0.03, so the pose can be read before the film returns to
    // standing.
    fourth.To(0.72f, [](Stance& s) {
        s.Hips.Y = 0;
        s.Chest.X = -9;
        s.L.At.Y = 0.9f;
        s.FootL.Turn.X = 0;
    });
    fourth.Back(1, stand);
    film("Skill4", fourth);

    // Hanging from a rope, it holds by one hand.
    Stance rope = stand;
    rope.Hips.Y = 0.1f;
    rope.HipsTurn = {-8, 0, 4};
    rope.L.Grip = 0;
    rope.L.At = {-0.1f, 0.95f, 0.18f};
    rope.Head.X = 14;
    rope.FootL = {{-0.02f, 0.26f, 0.16f}, {38, 0, 0}};
    rope.FootR = {{0, 0.36f, -0.04f}, {44, 0, 0}};
    // The sines lag behind each other by up to 1.4 radians, so the legs trail the hips like
    // something hanging. Each makes one full round, which closes the loop.
    moves.push_back({"Descent", 1, true, [rope](float share) {
                         Stance s = rope;
                         const float swing = std::sin(share * Round);
                         s.HipsTurn.Z += 4 * swing;
                         s.HipsTurn.Y += 7 * std::sin(share * Round - 0.6f);
                         s.FootL.At.Z += 0.05f * std::sin(share * Round - 1);
                         s.FootR.At.Z += 0.06f * std::sin(share * Round - 1.4f);
                         return s;
                     }});

    // Struck, one knee, then down on the back; the hand lets go last.
    Film die(1.6f, aim);
    // The film starts from the aim, so the left hand's grip and the right hand's aiming are
    // switched off here, and the later keys inherit that.
    die.To(0.08f, [](Stance& s) {
        s.Chest = {-22, 14, 0};
        s.Head = {-22, 0, 0};
        s.Hips.Z = -0.07f;
        s.L.Grip = 0;
        s.L.At = {0.5f, -0.4f, 0.3f};
        s.R.Aim = 0;
    });
    // From here most values are set outright instead of added, so that heroes with different aims
    // fall in nearly the same way.
    die.To(0.3f, [](Stance& s) {
        s.Hips = {0, -0.44f, 0.02f};
        s.Chest = {26, 0, 0};
        s.Head = {24, 0, 0};
        s.L.At = {0.1f, -0.55f, 0.45f};
        s.R.At = {0.2f, -0.8f, 0.4f};
        s.FootR = {{0.1f, 0.06f, -0.42f}, {60, 10, 0}};
        s.FootL = {{0.08f, 0, 0.18f}, {0, 5, 0}};
    });
    die.To(0.44f, [](Stance& s) {
        s.Chest.X = 32;
        s.Head.X = 32;
        s.Hips.Y = -0.46f;
    });
    die.To(0.66f, [](Stance& s) {
        s.Hips = {0, -0.84f, -0.22f};
        s.HipsTurn = {-82, 10, 0};
        s.Chest = {-4, 0, 0};
        s.Head = {14, 0, 0};
        s.L.At = {0.78f, -0.3f, -0.1f};
        s.R.At = {0.7f, -0.5f, -0.05f};
        s.FootL = {{0.1f, 0.03f, 0.62f}, {-60, 20, 0}};
        s.FootR = {{0.16f, 0.16f, 0.36f}, {-20, 20, 0}};
    });
    // A small bounce on landing: the hips go from -0.84 up to -0.8 and then down to -0.85.
    die.To(0.74f, [](Stance& s) {
        s.Hips.Y = -0.8f;
        s.L.At.Z = 0.06f;
    });
    die.To(0.84f, [](Stance& s) {
        s.Hips.Y = -0.85f;
        s.HipsTurn.X = -86;
        s.Head = {4, 24, 0};
        s.L.At.Z = -0.12f;
        s.FootR = {{0.2f, 0.03f, 0.56f}, {-60, 34, 0}};
    });
    // An empty edit repeats the key before, which holds the body still for the last quarter of a
    // second. There is no return to a stance, as the hero stays down.
    die.To(1, [](Stance&) {});
    film("Die", die);
    return moves;
}

}
