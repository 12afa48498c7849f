/*
 * Builds every animation move of a large figure, each with a name, a length in seconds, a loop
 * flag and a function that turns a share of the clip, from 0 to 1, into a Stance. One resting
 * stance is the common base: Idle and the two gaits compute from it, while the other clips are
 * Films, rows of key stances timed by share. The six skill films are gathered in a list of their
 * own, then numbered by their place in it and added whole and in parts. The stored functions
 * outlive the call, so they hold copies of what they use.
 */
#include "pack/figures_moves.h"

namespace pack::figures {

namespace {
// One full turn in radians. A sine of share * Round ends where it began, so a looping clip closes
// without a jump.
constexpr float Round = 2 * engine::Pi;
}

// Elites and bosses: slow to begin, heavy to stop. Every blow lands 45 % into its clip.
std::vector<Move> GiantMoves(const Figure& figure)
{
    // Any motion but these two counts as heavy. That only sets the feet wider here and raises Sway
    // and Wide of the gaits below; clip lengths and key times are the same for both kinds.
    const bool isHeavy = figure.motion != "run" && figure.motion != "sway";
    Stance stand;
    stand.Hips.Y = -0.06f;
    // Left and right both take a positive X, so X counts outward from the body on either side. A
    // hand with a negative X has crossed over to the other side.
    stand.FootL = {{isHeavy ? 0.16f : 0.08f, 0, 0.08f}, {0, 16, 0}};
    stand.FootR = {{isHeavy ? 0.18f : 0.1f, 0, -0.08f}, {0, 24, 0}};
    stand.L.At = {0.3f, -0.82f, 0.2f};
    stand.R.At = {0.34f, -0.84f, 0.16f};
    std::vector<Move> moves;
    // The film is captured by value because the Film variables are locals of GiantMoves, and the
    // stored function can be called long after they are gone.
    const auto film = [&](const char* name, const Film& f) {
        moves.push_back({name, f.Seconds(), f.IsLoop(), [f](float share) { return f.At(share); }});
        return moves.back();
    };

    moves.push_back({"Idle", 2, true, [=](float share) {
                         Stance s = stand;
                         // One breath per two-second loop. The chest and hands follow 0.8 radians
                         // behind the hips, about an eighth of a turn or 0.25 s. Any wave added
                         // here must also make whole turns within the loop, or the figure twitches
                         // at the seam.
                         const float breath = std::sin(share * Round), late = std::sin(share * Round - 0.8f);
                         s.Hips.Y += 0.014f * breath;
                         s.Chest.X -= 3.5f * late;
                         s.Head.Y += 9 * std::sin(share * Round - 0.4f);
                         s.Head.X += 3 * late;
                         for (Hand* hand : {&s.L, &s.R}) hand->At.Y += 0.03f * late, hand->At.X += 0.02f * late;
                         return s;
                     }});
    const Gait walk{.Stride = 0.85f,
                    .Lift = 0.15f,
                    .Ground = 0.6f,
                    .Bounce = 0.045f,
                    .Low = 0.06f,
                    .Sway = isHeavy ? 0.06f : 0.03f,
                    .Lean = 7,
                    .Twist = 10,
                    .Wide = isHeavy ? 0.1f : 0.03f,
                    .Swing = 0.3f};
    // Low, Sway, Twist and Wide stay as in walk, so changing them there changes both gaits. The
    // lambdas below copy their gait, so it has to be complete before its move is added.
    Gait run = walk;
    run.Stride = 1.05f, run.Lift = 0.28f, run.Ground = 0.42f, run.Bounce = 0.07f, run.Lean = 20, run.Swing = 0.45f;
    moves.push_back({"Walk", 1.1f, true, [=](float share) { return Walk(walk, stand, share); }});
    moves.push_back({"Run", 0.7f, true, [=](float share) { return Walk(run, stand, share); }});

    Film show(2.5f, stand);
    // A key at share 0 starts the clip crouched with the hands low in front, although the film was
    // made with the resting stance.
    show.Back(0, [&] {
        Stance s = stand;
        s.Hips.Y = -0.4f;
        s.HipsTurn.X = 12;
        s.Chest.X = 34;
        s.Head.X = 28;
        s.L.At = {0.16f, -0.8f, 0.45f};
        s.R.At = {0.16f, -0.8f, 0.45f};
        return s;
    }());
    show.To(0.18f, [](Stance& s) {
        s.Hips.Y = -0.43f;
        s.Chest.X = 38;
    });
    show.To(0.4f, [](Stance& s) {
        s.Hips.Y = 0;
        s.HipsTurn.X = -6;
        s.Chest.X = -16;
        s.Head.X = -24;
        s.L.At = {0.88f, 0.06f, 0.1f};
        s.R.At = {0.88f, 0.1f, 0.1f};
    });
    // Five keys at 0.46, 0.515, 0.57, 0.625 and 0.68, each turning head and chest opposite ways.
    // They must stay before the next key at 0.84: with eight of them, the last would fall at
    // 0.845.
    for (int i = 0; i < 5; ++i) // it shakes with its own cry
        show.To(0.46f + float(i) * 0.055f, [i](Stance& s) {
            s.Head.Y = i % 2 ? 9.f : -9.f;
            s.Chest.Y = i % 2 ? -4.f : 4.f;
            s.L.At.Y = i % 2 ? 0.1f : 0.02f;
            s.R.At.Y = i % 2 ? 0.04f : 0.12f;
        });
    // Starting over from the resting stance drops the turned head and chest of the last shake and
    // the spread arms in one go; a slight crouch and bend are put on top.
    show.To(0.84f, [&](Stance& s) {
        s = stand;
        s.Hips.Y = -0.12f;
        s.Chest.X = 10;
    });
    show.Back(1, stand);
    film("Show", show);

    Film blow(1.2f, stand);
    // Winding up lasts until 0.36, about 0.43 s, and the stroke from there to 0.46 only 0.12 s.
    // Moving either key changes how heavy the blow looks.
    blow.To(0.28f, [](Stance& s) {
        s.Hips.Z = -0.1f;
        s.HipsTurn.Y = 16;
        s.Chest = {-12, 30, 0};
        s.Head.Y = -34;
        s.R.At = {0.62f, 0.52f, -0.35f};
        s.L.At = {0.2f, -0.4f, 0.6f};
    });
    blow.To(0.36f, [](Stance& s) {
        s.R.At = {0.58f, 0.62f, -0.4f};
        s.Chest.Y = 33;
    });
    blow.To(0.46f, [](Stance& s) {
        s.Hips = {0, -0.16f, 0.14f};
        s.HipsTurn.Y = -14;
        s.Chest = {22, -30, 0};
        s.Head = {-12, 26, 0};
        s.R.At = {-0.12f, -0.3f, 0.88f};
        s.L.At = {0.5f, -0.6f, -0.3f};
        // Added to the resting foot, so the step takes Z from 0.08 to 0.22.
        s.FootL.At.Z += 0.14f;
    });
    blow.To(0.6f, [](Stance& s) {
        s.R.At = {-0.42f, -0.62f, 0.55f};
        s.Chest = {26, -38, 0};
    });
    blow.Back(1, stand);
    film("Atk", blow);

    // Flat on the back, and up again over one knee.
    Stance down = stand;
    down.Stoop = 0.1f;
    down.Hips = {0, -0.8f, -0.1f};
    // Nearly a quarter turn backwards lays the body flat. This stance ends Down and Die and starts
    // Up, so those clips join without a jump as long as all three share it.
    down.HipsTurn = {-86, 0, 0};
    down.Head = {10, 12, 0};
    down.L.At = {0.8f, -0.4f, -0.12f};
    down.R.At = {0.85f, -0.2f, -0.12f};
    down.FootL = {{0.12f, 0.04f, 0.78f}, {-66, 24, 0}};
    down.FootR = {{0.14f, 0.1f, 0.55f}, {-30, 20, 0}};
    // The halfway stance of Up: the left foot is flat in front, the right one behind and pitched
    // by 62 degrees.
    Stance kneel = stand;
    kneel.Hips = {0, -0.46f, 0};
    kneel.Chest.X = 30;
    kneel.Head.X = -8;
    kneel.L.At = {0.1f, -0.75f, 0.5f};
    kneel.R.At = {0.2f, -0.9f, 0.3f};
    kneel.FootL = {{0.12f, 0, 0.24f}, {0, 8, 0}};
    kneel.FootR = {{0.12f, 0.05f, -0.42f}, {62, 8, 0}};
    Film fall(1.2f, stand);
    fall.To(0.16f, [](Stance& s) {
        s.Chest.X = -24;
        s.Head.X = -18;
        s.Hips.Z = -0.12f;
        s.L.At = {0.8f, 0.1f, 0.3f};
        s.R.At = {0.8f, 0.2f, 0.3f};
        s.FootR.At.Z -= 0.2f;
    });
    // The body bounces on landing: the hips rise from -0.8 to -0.73 and drop again by 0.8.
    // Repeating the stance at 1 holds it still for the last 0.24 s; with the last key alone, the
    // settling would stretch to the end.
    fall.Back(0.55f, down)
        .To(0.66f,
            [](Stance& s) {
                s.Hips.Y += 0.07f;
                s.Head.X += 14;
            })
        .Back(0.8f, down)
        .Back(1, down);
    film("Down", fall);
    Film rise(1.2f, down);
    rise.To(0.2f, [](Stance& s) {
        s.HipsTurn.X = -52;
        s.Chest.X = 34;
        s.Head.X = 20;
        s.L.At = {0.5f, -0.8f, -0.2f};
    });
    // The chest dips from 30 to 36 on the knee before the figure pushes itself up.
    rise.Back(0.55f, kneel).To(0.68f, [](Stance& s) { s.Chest.X = 36; }).Back(1, stand);
    film("Up", rise);

    Film die(1.6f, stand);
    die.To(0.1f, [](Stance& s) {
        s.Chest = {-26, 12, 0};
        s.Head.X = -26;
        s.Hips.Z = -0.1f;
        s.L.At = {0.8f, 0.2f, 0.2f};
        s.R.At = {0.7f, 0, 0.4f};
    });
    die.To(0.26f, [](Stance& s) {
        s.Chest = {-10, -16, 8};
        // The right foot goes back from -0.08 to -0.3 to catch the stagger.
        s.FootR.At.Z -= 0.22f;
        s.Hips = {0.04f, -0.1f, -0.12f};
        s.Head.X = -8;
    });
    die.To(0.44f,
           [](Stance& s) { // it holds on for a moment, then goes over backwards: whoever felled it stands in front
               s.Hips = {0, -0.26f, -0.06f};
               s.Chest = {30, 8, 0};
               s.Head.X = 26;
               s.L.At = {0.24f, -0.86f, 0.3f};
               s.R.At = {0.3f, -0.86f, 0.2f};
           });
    die.To(0.58f, [](Stance& s) {
        s.Hips = {0, -0.2f, -0.16f};
        s.HipsTurn.X = -18;
        s.Chest = {-18, 0, 0};
        s.Head.X = -28;
        s.L.At = {0.85f, 0.2f, 0.1f};
        s.R.At = {0.85f, 0.3f, 0.1f};
    });
    // The landing of Down with a smaller bounce. The clip ends lying down and does not return to
    // the resting stance.
    die.Back(0.78f, down).To(0.84f, [](Stance& s) { s.Hips.Y += 0.05f; }).Back(0.91f, down).Back(1, down);
    film("Die", die);

    // Six great motions, and the parts of each by name.
    std::vector<Move> great;
    // The name is filled in later from the order of these calls: slam becomes Skill_1, spin
    // Skill_6. Charge has to stay fourth, because the loop at the end treats index 3 differently.
    const auto skill = [&](const Film& f) {
        great.push_back({"", f.Seconds(), false, [f](float share) { return f.At(share); }});
    };
    Film slam(2.2f, stand);
    slam.To(0.2f, [](Stance& s) {
        s.Hips.Y = -0.26f;
        s.Chest.X = 22;
        s.Head.X = -4;
        s.L.At = {0.2f, -0.7f, 0.5f};
        s.R.At = {0.2f, -0.7f, 0.5f};
    });
    slam.To(0.36f, [](Stance& s) {
        s.Hips.Y = 0.05f;
        s.Chest.X = -26;
        s.Head.X = -18;
        s.L.At = {0.06f, 0.94f, -0.12f};
        s.R.At = {0.06f, 0.94f, -0.12f};
        s.FootL.Turn.X = 14;
        s.FootR.Turn.X = 14;
    });
    slam.To(0.41f, [](Stance& s) {
        s.Chest.X = -29;
        s.Hips.Y = 0.06f;
    });
    // The hands come down at 0.455, just before the parts are cut at 0.46, so the first part
    // includes the impact. The feet were tilted by 14 on the way up and have to be set flat again
    // here.
    slam.To(0.455f, [](Stance& s) {
        s.Hips = {0, -0.4f, 0.08f};
        s.HipsTurn.X = 18;
        s.Chest.X = 40;
        s.Head.X = -22;
        s.L.At = {0, -0.55f, 0.82f};
        s.R.At = {0, -0.55f, 0.82f};
        s.FootL.Turn.X = s.FootR.Turn.X = 0;
    });
    // The hips jolt up by 0.05 and sink back. At 0.72 only the head changes, so the figure stays
    // bent over the spot before it rises.
    slam.To(0.5f,
            [](Stance& s) {
                s.Hips.Y = -0.35f;
                s.Chest.X = 35;
            })
        .To(0.56f,
            [](Stance& s) {
                s.Hips.Y = -0.4f;
                s.Chest.X = 41;
            })
        .To(0.72f, [](Stance& s) { s.Head.X = 6; });
    slam.Back(1, stand);
    skill(slam);
    Film swing(1.4f, stand);
    swing.To(0.32f, [](Stance& s) {
        s.Hips.Y = -0.16f;
        s.HipsTurn.Y = 34;
        s.Chest = {6, 44, 0};
        s.Head.Y = -62;
        s.R.At = {0.92f, -0.12f, -0.3f};
        s.L.At = {-0.1f, -0.4f, 0.6f};
    });
    swing.To(0.38f, [](Stance& s) {
        s.Chest.Y = 48;
        s.HipsTurn.Y = 37;
    });
    // Between 0.38 and 0.56, about 0.25 s, the hips turn from 37 to -40 and the chest from 48 to
    // -44. The hand is straight ahead at 0.46, in the middle of that sweep.
    swing.To(0.46f, [](Stance& s) {
        s.HipsTurn.Y = -16;
        s.Chest.Y = -18;
        s.Head.Y = 20;
        s.R.At = {0.3f, -0.16f, 0.92f};
        s.Hips.Z = 0.1f;
    });
    swing.To(0.56f, [](Stance& s) {
        s.HipsTurn.Y = -40;
        s.Chest.Y = -44;
        s.R.At = {-0.6f, -0.1f, 0.72f};
        s.L.At = {0.7f, -0.4f, -0.4f};
    });
    swing.To(0.68f, [](Stance& s) { s.Chest.Y = -47; }).Back(1, stand);
    skill(swing);
    Film toss(1.6f, stand);
    toss.To(0.18f, [](Stance& s) {
        s.Hips.Y = -0.38f;
        s.Chest.X = 36;
        s.R.At = {0.1f, -0.85f, 0.45f};
    });
    toss.To(0.36f, [](Stance& s) {
        s.Hips = {0, 0, -0.14f};
        s.Chest = {-20, 28, 0};
        s.Head.Y = -26;
        s.R.At = {0.36f, 0.72f, -0.5f};
        s.L.At = {0.1f, 0, 0.86f};
        // The left foot steps forward from 0.08 to 0.28 while lifted, and the key at 0.46 sets it
        // down as the throwing hand comes forward.
        s.FootL.At.Z += 0.2f;
        s.FootL.At.Y = 0.1f;
    });
    toss.To(0.46f, [](Stance& s) {
        s.Hips = {0, -0.12f, 0.16f};
        s.Chest = {22, -26, 0};
        s.Head.Y = 22;
        s.R.At = {-0.05f, 0.24f, 0.94f};
        s.L.At = {0.5f, -0.6f, -0.2f};
        s.FootL.At.Y = 0;
    });
    toss.To(0.58f,
            [](Stance& s) {
                s.R.At = {-0.4f, -0.5f, 0.7f};
                s.Chest = {30, -34, 0};
            })
        .Back(1, stand);
    skill(toss);
    Film charge(1.6f, stand);
    charge.To(0.3f, [](Stance& s) {
        s.Hips = {0, -0.26f, -0.22f};
        s.HipsTurn = {20, 14, 0};
        s.Chest = {20, 16, 0};
        s.Head = {-38, -28, 0};
        s.L.At = {0.3f, -0.3f, 0.5f};
        s.R.At = {0.3f, -0.5f, -0.5f};
        s.FootR.At.Z = -0.4f;
    });
    charge.To(0.38f, [](Stance& s) { s.Hips.Z = -0.26f; });
    // The feet take fixed Z values here, and the right one passes the left. Hips and chest lean
    // forward by 26 and 24 while the head bends back by 44, so the face stays up and ahead.
    charge.To(0.46f, [](Stance& s) {
        s.Hips = {0, -0.2f, 0.34f};
        s.HipsTurn = {26, -22, 0};
        s.Chest = {24, -24, 0};
        s.Head = {-44, 40, 0};
        s.L.At = {0.2f, -0.4f, -0.3f};
        s.R.At = {0.1f, -0.3f, 0.7f};
        s.FootR.At.Z = 0.5f;
        s.FootL.At.Z = -0.35f;
        s.FootL.Turn.X = 30;
    });
    charge
        .To(0.7f,
            [](Stance& s) {
                s.Hips.Z = 0.32f;
                s.Hips.Y = -0.22f;
            })
        .Back(1, stand);
    skill(charge);
    Film roar(2, stand);
    roar.To(0.26f, [](Stance& s) {
        s.Hips.Y = -0.26f;
        s.Chest.X = 30;
        s.Head.X = 24;
        s.L.At = {-0.1f, -0.5f, 0.55f};
        s.R.At = {-0.1f, -0.5f, 0.55f};
    });
    roar.To(0.42f, [](Stance& s) {
        s.Hips.Y = -0.04f;
        s.HipsTurn.X = -8;
        s.Chest.X = -20;
        s.Head.X = -26;
        s.L.At = {0.86f, 0.2f, 0.2f};
        s.R.At = {0.86f, 0.2f, 0.2f};
    });
    // Six keys from 0.47 to 0.72, one hand at 0.26 while the other is at 0.18. The first two fall
    // into the middle part cut out below.
    for (int i = 0; i < 6; ++i)
        roar.To(0.47f + float(i) * 0.05f, [i](Stance& s) {
            s.Head.Y = i % 2 ? 8.f : -8.f;
            s.Hips.Y = i % 2 ? -0.03f : -0.06f;
            s.L.At.Y = i % 2 ? 0.26f : 0.18f;
            s.R.At.Y = i % 2 ? 0.18f : 0.26f;
        });
    roar.Back(1, stand);
    skill(roar);
    Film spin(1.6f, stand);
    spin.To(0.24f, [](Stance& s) {
        s.Hips.Y = -0.2f;
        s.Spin = -38;
        s.Chest = {8, -26, 0};
        s.L.At = {0.3f, -0.3f, 0.6f};
        s.R.At = {0.1f, -0.3f, 0.7f};
    });
    // Spin is a running total of degrees and must not be wrapped: from -38 it climbs through 180
    // and 660 to 730, a little too far. One foot is lifted at a time, first the left, then the
    // right.
    spin.To(0.45f, [](Stance& s) {
        s.Spin = 180;
        s.Chest = {4, 14, 0};
        s.L.At = {0.94f, -0.06f, 0.1f};
        s.R.At = {0.94f, -0.06f, 0.1f};
        s.FootL.At.Y = 0.06f;
    });
    spin.To(0.72f, [](Stance& s) {
        s.Spin = 660;
        s.FootL.At.Y = 0;
        s.FootR.At.Y = 0.06f;
    });
    spin.To(0.84f, [](Stance& s) {
        s.Spin = 730;
        s.FootR.At.Y = 0;
        s.Chest.Y = 20;
        s.L.At = {0.7f, -0.5f, 0.2f};
        s.R.At = {0.7f, -0.5f, 0.3f};
    });
    // 720 is two full turns and faces the same way as the start. Ending in the plain resting
    // stance would unwind both turns in the last sixth of the clip.
    spin.Back(1, [&] {
        Stance s = stand;
        s.Spin = 720;
        return s;
    }());
    skill(spin);

    for (size_t i = 0; i < great.size(); ++i) {
        const std::string name = "Skill_" + std::to_string(i + 1);
        great[i].Name = name;
        moves.push_back(great[i]);
        // This is charge. Its whole length appears twice, as Skill_4 and as Skill_4_1.
        if (i == 3) { // one part only
            moves.push_back(Piece(great[i], name + "_1", 0, 1, false));
            continue;
        }
        // The second and third parts both start at 0.46, in the stance where the first one ends,
        // so either can follow it. For the 2.2 s of slam, the three cover about 1.01 s, 0.22 s and
        // 1.19 s.
        moves.push_back(Piece(great[i], name + "_1", 0, 0.46f, false));
        moves.push_back(Piece(great[i], name + "_2", 0.46f, 0.56f, true));
        moves.push_back(Piece(great[i], name + "_3", 0.46f, 1, false));
    }
    return moves;
}

}
