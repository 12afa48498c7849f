/*
 * Builds the moves of crowd figures from stances written as numbers. The base stances, standing
 * and lying on back or face, come first; the films start from them, so a fall that ends in `back`
 * can be followed by one that gets up from it. A move is either a film of timed stances or a
 * function of the share of its cycle, such as the idle sway and the walks made with Walk. Both
 * kinds go through `add` into one vector, and the short names are copied from that vector last,
 * when the long names are all there.
 */
#include "pack/figures_moves.h"

namespace pack::figures {

namespace {

constexpr float Round = 2 * engine::Pi;

// A run of numbered names that share one move; From and To are both included.
struct Names {
    const char* Part;
    int From, To;
};

}

// 43 names from 21 motions; what shares a motion shares its frames later. Special ones ask by shorter names.
std::vector<Move> CrowdMoves(const Figure& figure)
{
    // A motion that is neither of these gets the plain values throughout, such as hips at -0.05
    // instead of the -0.12 for "run".
    const bool isQuick = figure.motion == "run", isHeavy = figure.motion == "stomp";
    Stance stand;
    stand.Hips.Y = isQuick ? -0.12f : -0.05f;
    stand.FootL = {{isHeavy ? 0.14f : 0.05f, 0, 0.09f}, {0, 20, 0}};
    stand.FootR = {{isHeavy ? 0.14f : 0.06f, 0, -0.08f}, {0, 8, 0}};
    stand.L.At = {0.14f, -0.86f, 0.3f};
    stand.R.At = {0.2f, -0.88f, 0.18f};
    stand.Head = {0, 0, 10};
    std::vector<Move> moves;
    // {"Walk", 3, 4} adds ZB001_Walk_3 and ZB001_Walk_4 with the same length and the same stances.
    const auto add = [&](Names names, float seconds, bool isLoop, const StanceAt& at) {
        for (int i = names.From; i <= names.To; ++i)
            moves.push_back({"ZB001_" + std::string(names.Part) + "_" + std::to_string(i), seconds, isLoop, at});
    };
    // The film is captured by value: those passed in are locals of this function, gone by the time
    // a move is asked for a stance.
    const auto film = [&](Names names, const Film& f) {
        add(names, f.Seconds(), f.IsLoop(), [f](float share) { return f.At(share); });
    };

    Stance back = stand; // flat on it
    back.Stoop = 0.1f;
    back.Hips = {0, -0.84f, -0.1f};
    back.HipsTurn = {-87, 0, 0};
    back.Head = {8, 20, 0};
    back.L.At = {0.8f, 0.3f, -0.1f};
    back.R.At = {0.75f, -0.5f, -0.1f};
    back.FootL = {{0.1f, 0.03f, 0.82f}, {-70, 26, 0}};
    back.FootR = {{0.14f, 0.12f, 0.58f}, {-20, 22, 0}};
    // Starts as a copy of `back` and so keeps its Stoop of 0.1. HipsTurn.X changes sign, from -87
    // to 86, which lays the body the other way round.
    Stance face = back;
    face.HipsTurn = {86, 0, 0};
    face.Hips = {0, -0.83f, 0.16f};
    face.Head = {-14, 44, 0};
    face.L.At = {0.5f, 0.62f, 0.1f};
    face.R.At = {0.7f, -0.4f, 0.12f};
    face.FootL = {{0.06f, 0.05f, -0.72f}, {84, 8, 0}};
    face.FootR = {{0.14f, 0.05f, -0.62f}, {84, 20, 0}};

    // Out of the ground: a hand first, then with a heave.
    Film climb(1.4f, stand);
    // Gives the film its own stance at 0 in place of `stand`. Hips and feet get the same -2.15, so
    // the body is sunk without folding the legs; the next two stances raise them together in the
    // same way.
    climb.Back(0, [&] {
        Stance s = stand;
        s.Hips.Y = -2.15f;
        s.FootL.At.Y = s.FootR.At.Y = -2.15f;
        s.L.At = {0.1f, 0.9f, 0.2f};
        s.R.At = {0.1f, 0.5f, 0.3f};
        s.Head.X = -20;
        return s;
    }());
    climb.To(0.24f, [](Stance& s) {
        s.Hips.Y = s.FootL.At.Y = s.FootR.At.Y = -1.7f;
        s.L.At = {0.2f, 0.94f, 0.1f};
        s.R.At = {0.1f, 0.8f, 0.4f};
    });
    climb.To(0.4f, [](Stance& s) {
        s.Hips.Y = s.FootL.At.Y = s.FootR.At.Y = -1.62f;
        s.L.At = {0.4f, 0.5f, 0.6f};
        s.R.At = {0.3f, 0.4f, 0.7f};
        s.Chest.X = 20;
    });
    // Here hips and feet part. The left foot leads at -0.5 while the right is at -0.74; at 0.78
    // the left one is at ground height and the right still 0.04 below it.
    climb.To(0.62f, [](Stance& s) {
        s.Hips.Y = -0.72f;
        s.FootL.At.Y = -0.5f;
        s.FootR.At.Y = -0.74f;
        s.Chest.X = 34;
        s.L.At = {0.4f, -0.5f, 0.6f};
        s.R.At = {0.3f, -0.5f, 0.7f};
        s.Head.X = -26;
    });
    climb.To(0.78f, [](Stance& s) {
        s.Hips.Y = -0.36f;
        s.FootL.At = {0.08f, 0, 0.24f};
        s.FootR.At = {0.06f, -0.04f, -0.2f};
        s.Chest.X = 30;
        s.Head = {10, -16, 0};
    });
    // Assigning `stand` clears what is left of the climb. The small changes after it overshoot,
    // with the chest at -4 and the hips 0.02 too high, before the film settles at 1.
    climb.To(0.9f, [&](Stance& s) {
        s = stand;
        s.Chest.X = -4;
        s.Hips.Y += 0.02f;
    });
    climb.Back(1, stand);
    film({"Show", 2, 2}, climb);
    Film rise(1, back);
    rise.To(0.26f, [](Stance& s) {
        s.HipsTurn.X = -46;
        s.Chest.X = 30;
        s.Head = {16, 0, 0};
        s.L.At = {0.4f, -0.7f, -0.4f};
    });
    // The whole stance is replaced, because the lying one also sets Stoop, the turn of the hips
    // and both feet; changing single values would leave some of that behind.
    rise.To(0.56f, [&](Stance& s) {
        s = stand;
        s.Hips.Y = -0.46f;
        s.Chest.X = 36;
        s.FootR = {{0.1f, 0.05f, -0.36f}, {50, 0, 0}};
        s.FootL.At.Z = 0.2f;
        s.L.At = {0.1f, -0.8f, 0.5f};
    });
    rise.To(0.82f, [&](Stance& s) {
        s = stand;
        s.Chest = {-6, 10, 0};
        s.Head.Z = -14;
    });
    rise.Back(1, stand);
    film({"Show", 3, 3}, rise);

    add({"Idle", 1, 1}, 2, true, [=](float share) {
        Stance s = stand;
        // Each wave here runs a whole number of times per cycle, so share 0 and 1 give the same
        // stance and the loop has no jump. `late` trails by one radian, about a sixth of the
        // cycle, so the chest follows the hips.
        const float sway = std::sin(share * Round), late = std::sin(share * Round - 1);
        s.Hips.X += 0.035f * sway;
        s.HipsTurn.Z += 3 * sway;
        s.Chest = {3 * std::sin(share * Round * 2), 8 * late, -4 * sway};
        s.Head.Z += 9 * late;
        s.Head.Y += 12 * std::sin(share * Round - 1.6f);
        // A short jerk of the head: 0.08 of 2 seconds is 0.16 seconds. The half wave is 0 at both
        // ends and 1 at share 0.66, where the head tilts by 18 more and the right hand rises by
        // 0.12.
        const float twitch = share > 0.62f && share < 0.7f ? std::sin((share - 0.62f) / 0.08f * engine::Pi) : 0;
        s.Head.Z += 18 * twitch;
        s.R.At.Y += 0.12f * twitch;
        return s;
    });

    // Arms that hang, arms that reach, and one that has forgotten its other half.
    Stance reach = stand, lurch = stand;
    reach.L.At = {0.02f, -0.1f, 0.9f};
    reach.R.At = {0.06f, -0.22f, 0.86f};
    reach.L.Turn = reach.R.Turn = {24, 0, 0};
    lurch.L.At = {0.1f, 0, 0.86f};
    lurch.R.At = {0.24f, -0.9f, -0.1f};
    lurch.HipsTurn.Y = -16;
    lurch.Chest = {0, -10, 10};
    // With Ground at 0.6 the feet overlap on the ground for a tenth of the cycle, twice per cycle,
    // so one of them is there to carry the body at any moment.
    const Gait drag{.Stride = 0.56f,
                    .Lift = 0.14f,
                    .Ground = 0.6f,
                    .Bounce = 0.035f,
                    .Low = 0.05f,
                    .Sway = isHeavy ? 0.075f : 0.05f,
                    .Lean = 5,
                    .Twist = 9,
                    .Wide = isHeavy ? 0.1f : 0.02f,
                    .Swing = 0.12f,
                    .Limp = 0.75f};
    // The gait comes by value, so `limp` and `swing` replace the values in a copy and `drag` and
    // `rush` stay as they are. The returned function holds its own gait and stance, since it
    // outlives this call.
    const auto walking = [](Gait gait, const Stance& stance, float limp, float swing) {
        gait.Limp = limp;
        gait.Swing = swing;
        return [=](float share) {
            Stance s = Walk(gait, stance, share);
            s.Head.Z += 9 * std::sin(share * Round - 0.6f);
            return s;
        };
    };
    add({"Walk", 1, 2}, 1.2f, true, walking(drag, stand, isHeavy ? 0.2f : 0.75f, 0.16f));
    add({"Walk", 3, 4}, 1.2f, true, walking(drag, reach, isHeavy ? 0 : 0.45f, 0.05f));
    // A limp of 1 shortens the left step to 65 percent in Walk: 0.56 becomes 0.364. Heavy figures
    // limp far less in these walks.
    add({"Walk", 5, 6}, 1.2f, true, walking(drag, lurch, isHeavy ? 0.3f : 1, 0.06f));
    // Ground is below 0.5 here, so there are moments with both feet in the air and Walk reverses
    // the bounce.
    const Gait rush{.Stride = 0.98f,
                    .Lift = isHeavy ? 0.2f : 0.34f,
                    .Ground = 0.4f,
                    .Bounce = 0.07f,
                    .Low = 0.09f,
                    .Sway = isHeavy ? 0.08f : 0.035f,
                    .Lean = isQuick ? 26.f : 17.f,
                    .Twist = 14,
                    .Wide = isHeavy ? 0.1f : 0.02f,
                    .Swing = 0.4f};
    Stance flail = stand, swept = stand;
    flail.L.At = {0.4f, 0.3f, 0.5f};
    flail.R.At = {0.5f, 0.1f, 0.4f};
    swept.L.At = {0.3f, -0.5f, -0.72f};
    swept.R.At = {0.3f, -0.55f, -0.7f};
    // Which arms go with which numbers depends on the figure: quick ones sweep them back in 1 to 3
    // and reach in 7 to 9, others reach first and flail later.
    add({"Run", 1, 3}, 0.8f, true, walking(rush, isQuick ? swept : reach, 0, 0.1f));
    add({"Run", 4, 6}, 0.8f, true, walking(rush, stand, 0.2f, 0.55f));
    add({"Run", 7, 9}, 0.8f, true, walking(rush, isQuick ? reach : flail, 0.1f, 0.3f));

    Film claw(1.2f, stand);
    claw.To(0.28f, [](Stance& s) {
        s.Hips.Z = -0.1f;
        s.Chest.X = -24;
        s.Head = {-16, 0, 0};
        s.L.At = {0.3f, 0.8f, 0};
        s.R.At = {0.3f, 0.8f, 0.05f};
    });
    claw.To(0.36f, [](Stance& s) {
        s.Chest.X = -28;
        s.L.At.Z = -0.1f;
        s.R.At.Z = -0.1f;
    });
    // The strike is much faster than the wind-up: from 0.36 to 0.45 of 1.2 seconds, about 0.11
    // seconds, while raising the arms took 0.43.
    claw.To(0.45f, [](Stance& s) {
        s.Hips = {0, -0.16f, 0.16f};
        s.Chest.X = 28;
        s.Head.X = -24;
        s.L.At = {0, -0.2f, 0.92f};
        s.R.At = {0, -0.26f, 0.9f};
        s.FootL.At.Z += 0.16f;
    });
    claw.To(0.58f,
            [](Stance& s) {
                s.L.At = {0, -0.7f, 0.55f};
                s.R.At = {-0.05f, -0.7f, 0.55f};
                s.Chest.X = 32;
            })
        .Back(1, stand);
    film({"Atk", 1, 2}, claw);
    Film swipe(1.2f, stand);
    swipe.To(0.3f, [](Stance& s) {
        s.HipsTurn.Y = 14;
        s.Chest = {-6, 34, 0};
        s.Head = {0, -36, 10};
        s.R.At = {0.86f, 0.22f, -0.3f};
        s.L.At = {0.1f, -0.3f, 0.7f};
    });
    swipe.To(0.37f, [](Stance& s) { s.Chest.Y = 38; });
    // The chest swings from 38 to -26 in 0.09 of the film and goes on to -38, while the right hand
    // moves from X 0.86 through 0.1 to -0.6.
    swipe.To(0.46f, [](Stance& s) {
        s.Hips = {0, -0.12f, 0.14f};
        s.HipsTurn.Y = -14;
        s.Chest = {16, -26, 0};
        s.Head = {-10, 26, -8};
        s.R.At = {0.1f, -0.1f, 0.94f};
        s.FootR.At.Z += 0.3f;
    });
    swipe
        .To(0.57f,
            [](Stance& s) {
                s.R.At = {-0.6f, -0.4f, 0.55f};
                s.Chest.Y = -38;
            })
        .Back(1, stand);
    film({"Atk", 3, 4}, swipe);

    // The same blow from two sides: 1 makes Hit 1 and 2, and -1 makes 3 and 4 with the turn and
    // tilt of chest and head mirrored. The arms are the same in both.
    for (const float side : {1.f, -1.f}) {
        Film hit(0.3f, stand);
        hit.To(0.25f, [side](Stance& s) {
            s.Chest = {-20, side * 24, side * 6};
            s.Head = {-20, side * 14, side * 14};
            s.Hips.Z = -0.05f;
            s.L.At = {0.5f, -0.5f, 0.4f};
            s.R.At = {0.5f, -0.5f, 0.3f};
        });
        hit.Back(1, stand);
        film({"Hit", side > 0 ? 1 : 3, side > 0 ? 2 : 4}, hit);
    }
    Film knock(0.9f, stand);
    knock.To(0.14f, [](Stance& s) {
        s.Hips = {0, 0.1f, -0.16f};
        s.HipsTurn.X = -30;
        s.Chest.X = 10;
        s.Head.X = 30;
        s.L.At = {0.3f, 0, 0.9f};
        s.R.At = {0.3f, 0.1f, 0.9f};
        s.FootL = {{0.1f, 0.2f, 0.4f}, {-30, 0, 0}};
        s.FootR = {{0.1f, 0.3f, 0.3f}, {-30, 0, 0}};
    });
    // Lands at 0.48, bounces with the hips 0.1 higher at 0.6 and lies still from 0.76, because the
    // last two stances are equal.
    knock.Back(0.48f, back)
        .To(0.6f,
            [](Stance& s) {
                s.Hips.Y += 0.1f;
                s.FootL.At.Y += 0.12f;
                s.Head.X += 16;
            })
        .Back(0.76f, back)
        .Back(1, back);
    film({"KO", 1, 3}, knock);
    Film whirl(0.9f, stand);
    whirl.To(0.18f, [](Stance& s) {
        s.Hips = {0.1f, 0.06f, -0.1f};
        s.Spin = 80;
        s.HipsTurn = {-20, 0, -24};
        s.L.At = {0.9f, 0.2f, 0.2f};
        s.R.At = {0.9f, 0, 0.2f};
        s.FootL.At.Y = 0.2f;
    });
    whirl
        .Back(0.52f,
              [&] {
                  // Works on a copy, so that the spin does not get into the `back` that later
                  // films use.
                  Stance s = back;
                  s.Spin = 160;
                  return s;
              }())
        .To(0.64f, [](Stance& s) { s.Hips.Y += 0.07f; })
        .Back(0.78f,
              [&] {
                  Stance s = back;
                  s.Spin = 180;
                  return s;
              }())
        .To(1, [](Stance&) {});
    film({"KO", 4, 5}, whirl);
    // Gets up like `rise`, but in 0.9 seconds and without the extra stance at 0.82.
    Film up(0.9f, back);
    up.To(0.3f, [](Stance& s) {
        s.HipsTurn.X = -44;
        s.Chest.X = 34;
        s.L.At = {0.4f, -0.7f, -0.4f};
    });
    up.To(0.62f, [&](Stance& s) {
        s = stand;
        s.Hips.Y = -0.42f;
        s.Chest.X = 34;
        s.FootR = {{0.1f, 0.05f, -0.3f}, {40, 0, 0}};
        s.L.At = {0.1f, -0.8f, 0.5f};
    });
    up.Back(1, stand);
    film({"Up", 1, 1}, up);

    Film die(1.2f, stand); // thrown on its back
    die.To(0.1f, [](Stance& s) {
        s.Chest = {-30, 10, 0};
        s.Head.X = -30;
        s.Hips.Z = -0.1f;
        s.L.At = {0.6f, 0.3f, 0.5f};
        s.R.At = {0.7f, 0.1f, 0.5f};
    });
    die.To(0.3f, [](Stance& s) {
        s.Hips = {0, -0.3f, -0.2f};
        s.HipsTurn.X = -40;
        s.FootL.At.Z += 0.2f;
        s.Chest.X = -10;
    });
    die.Back(0.52f, back)
        .To(0.62f,
            [](Stance& s) {
                s.Hips.Y += 0.05f;
                s.L.At.Z += 0.2f;
            })
        .Back(0.74f, back)
        .Back(1, back);
    film({"Die", 2, 3}, die);
    Film drop(1.2f, stand); // on its face, like a tree
    drop.To(0.14f, [](Stance& s) {
        s.Chest = {-14, -12, 0};
        s.Head.X = -22;
        s.L.At = {0.3f, -0.9f, 0};
        s.R.At = {0.3f, -0.9f, 0};
    });
    drop.To(0.34f, [](Stance& s) {
        s.Hips = {0, -0.34f, 0.02f};
        s.HipsTurn.X = 20;
        s.Chest.X = 14;
        s.FootL = {{0.08f, 0.05f, -0.3f}, {55, 0, 0}};
        s.FootR = {{0.08f, 0.05f, -0.34f}, {55, 0, 0}};
    });
    // The face-down landing has a rebound of 0.04 and then a rest, given by two equal stances at
    // 0.78 and 1.
    drop.Back(0.6f, face)
        .To(0.68f,
            [](Stance& s) {
                s.Hips.Y += 0.04f;
                s.Head.X -= 10;
            })
        .Back(0.78f, face)
        .Back(1, face);
    film({"Die", 4, 5}, drop);
    Film turn(1.2f, stand); // spun round by the shot
    turn.To(0.2f, [](Stance& s) {
        s.Spin = 110;
        s.Chest = {-10, 30, 10};
        s.Head.Z = 24;
        s.L.At = {0.9f, 0.1f, 0};
        s.R.At = {0.9f, -0.1f, 0};
        s.FootL.At.Y = 0.1f;
    });
    turn.To(0.38f, [](Stance& s) {
        s.Spin = 170;
        s.Hips.Y = -0.3f;
        s.Chest = {14, 10, -10};
        s.FootL.At.Y = 0;
    });
    // Spin goes 110, 170, 200, always the same way, so the body is still turning as it lands.
    // `face` itself stays without the spin.
    Stance turned = face;
    turned.Spin = 200;
    turn.Back(0.64f, turned).To(0.72f, [](Stance& s) { s.Hips.Y += 0.04f; }).Back(0.82f, turned).Back(1, turned);
    film({"Die", 6, 7}, turn);
    Film fold(1.2f, stand); // to its knees, and over to the side
    fold.To(0.28f, [](Stance& s) {
        s.Hips = {0, -0.52f, 0};
        s.Chest.X = 12;
        s.Head = {20, 0, 16};
        s.FootL = {{0.05f, 0.05f, -0.36f}, {70, 0, 0}};
        s.FootR = {{0.05f, 0.05f, -0.4f}, {70, 0, 0}};
        s.L.At = {0.2f, -0.9f, 0.1f};
        s.R.At = {0.2f, -0.9f, 0.1f};
    });
    fold.To(0.4f, [](Stance& s) {
        s.Chest.X = 24;
        s.Head.X = 30;
    });
    // This fall ends in a stance of its own: HipsTurn.Z at -84 lays the body on its side, which
    // neither `back` nor `face` does.
    fold.To(0.68f, [](Stance& s) {
        s.Stoop = 0.4f;
        s.Hips = {0.2f, -0.82f, 0};
        s.HipsTurn = {16, 0, -84};
        s.Head = {0, 0, -16};
        s.L.At = {0.1f, -0.4f, 0.8f};
        s.R.At = {-0.1f, 0.2f, 0.8f};
        s.FootL = {{-0.1f, 0.1f, -0.4f}, {60, 0, 40}};
        s.FootR = {{0.2f, 0.02f, -0.3f}, {60, 0, -40}};
    });
    // A small bounce of 0.03 up and down again, after which the empty change holds the pose to the
    // end.
    fold.To(0.76f, [](Stance& s) { s.Hips.Y += 0.03f; })
        .To(0.84f, [](Stance& s) { s.Hips.Y -= 0.03f; })
        .To(1, [](Stance&) {});
    film({"Die", 8, 11}, fold);

    Film land(0.6f, stand);
    // Starts in the air, with hips and left foot at 0.3 and the right foot at 0.42. Both feet
    // reach the ground at 0.36, where the hips sink to -0.4 to take the landing.
    land.Back(0, [&] {
        Stance s = stand;
        s.Hips.Y = 0.3f;
        s.FootL.At.Y = 0.3f;
        s.FootR.At.Y = 0.42f;
        s.L.At = {0.6f, 0.6f, 0.1f};
        s.R.At = {0.6f, 0.7f, 0.1f};
        return s;
    }());
    land.To(0.36f, [](Stance& s) {
        s.Hips.Y = -0.4f;
        s.FootL.At.Y = s.FootR.At.Y = 0;
        s.Chest.X = 30;
        s.L.At = {0.4f, -0.7f, 0.4f};
        s.R.At = {0.4f, -0.7f, 0.4f};
    });
    land.To(0.5f, [](Stance& s) { s.Hips.Y = -0.42f; }).Back(1, stand);
    film({"Drop", 1, 1}, land);

    // One move may serve several short names: "Atk" and "Skill_1" both take ZB001_Atk_1. An entry
    // whose long name matches nothing adds nothing, without an error.
    const std::vector<std::pair<const char*, const char*>> shorter{
        {"Show", "ZB001_Show_3"},   {"Idle", "ZB001_Idle_1"}, {"Walk", "ZB001_Walk_1"}, {"Walk_1", "ZB001_Walk_3"},
        {"Run", "ZB001_Run_1"},     {"Run_1", "ZB001_Run_4"}, {"Atk", "ZB001_Atk_1"},   {"Skill", "ZB001_Atk_3"},
        {"Skill_1", "ZB001_Atk_1"}, {"Die", "ZB001_Die_4"},   {"Die_1", "ZB001_Die_2"}, {"Down", "ZB001_Die_8"}};
    // Fixed before the loop, because the loop appends to the vector it searches; only the long
    // names are looked at.
    const size_t count = moves.size();
    for (const auto& [name, from] : shorter) {
        for (size_t i = 0; i < count; ++i) {
            // The new Move is complete before push_back runs, so it does not matter if the vector
            // moves its storage. The index stays valid too, where an iterator would not.
            if (moves[i].Name == from) moves.push_back({name, moves[i].Seconds, moves[i].IsLoop, moves[i].At});
        }
    }
    return moves;
}

}
