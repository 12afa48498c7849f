#pragma once
#include "pack/figures_body.h"

#include <functional>

// Motions consist of stances: positions of hands and feet and angles of the trunk, from which joints are computed.
namespace pack::figures {

struct Hand {
    // hand's position from the shoulder: outwards, up, forwards; in arm lengths
    Vec3 Position{0.06f, -0.94f, 0.12f};
    Vec3 Elbow{0.55f, -0.35f, -0.75f}; // direction in which the elbow points
    Vec3 Rotation;                     // relative to the forearm, in degrees
    Vec3 WeaponRotation;               // relative to the trunk, in degrees: pitch, yaw, roll
    float Aim = 0;                     // 0: the hand follows Rotation; 1: it follows WeaponRotation
    float Grip = 0;                    // 1: this hand also holds the weapon of the other hand; 0: it does not
};
struct Foot {
    Vec3 Offset;   // foot's offset from its rest position: outwards, up, forwards; in leg lengths
    Vec3 Rotation; // in degrees: pitch (toes down), yaw (outwards), roll
};
struct Stance {
    Vec3 HipsOffset, HipsRotation; // offset: 1 is the length of a leg; rotation: degrees
    Vec3 Spine, Chest, Head;       // rotations in degrees
    Hand LeftHand, RightHand;
    Foot LeftFoot, RightFoot;
    float Stoop = 1; // 0-1: how much of its hunch the figure shows
    float Spin = 0;  // rotation of the whole figure in degrees
};
inline constexpr size_t StanceFloats = sizeof(Stance) / sizeof(float);

// A motion through several stances, with smooth movement between them.
class StanceTrack {
public:
    StanceTrack(float seconds, const Stance& first) : m_Seconds(seconds), m_Keys{{0, first}} {}
    void AddKey(float share) // adds a key that begins as a copy of the last stance
    {
        if (share > 0) m_Keys.push_back({share, Last()});
    }
    Stance& Last() { return m_Keys.back().Value; }
    // returns the stance at a time, 0-1; head and hands follow the body a little later
    Stance StanceAt(float share) const;

private:
    struct Key {
        float Time;
        Stance Value;
    };
    Stance Interpolate(float share) const;
    float m_Seconds;
    std::vector<Key> m_Keys;
};

using StanceFunction = std::function<Stance(float share)>;

// An arm or leg of two bones, which point along −y at rest.
struct Limb {
    int First, Second;
    float Upper, Lower;
    bool BendsBack; // true: the bent joint points backwards, like an elbow; false: forwards, like a knee
};
// Turns a limb so that its end reaches `goal`, or as near as possible, and its joint bends towards `pole`. Returns
// the position of the end.
Vec3 Reach(const ModelData& model, engine::Pose& local, engine::Pose& modelPose, const Limb& limb, Vec3 goal,
           Vec3 pole);

// Turns stances into the tracks of a clip. Spiders and worms interpret a stance's values differently from people.
class ClipBuilder {
public:
    ClipBuilder(const ModelData& model, const FigureDesign& figure);
    engine::ClipData Make(const std::string& name, float seconds, bool isLoop, const StanceFunction& at) const;
    engine::Pose Solve(const Stance& stance, float share) const;

private:
    engine::Pose SolveBiped(const Stance& stance) const;
    engine::Pose SolveCrawler(const Stance& stance) const;
    engine::Pose SolveWorm(const Stance& stance, float share) const;
    void SwingCloth(std::vector<engine::Pose>& frames, bool isLoop) const; // moves cloth and hair
    const ModelData& m_Model;
    const FigureDesign& m_Figure;
    Biped m_Body;
};

// Returns the tracks of a clip, without keys that interpolation between other keys replaces.
engine::ClipData MakeClip(const ModelData& model, const std::string& name, float seconds, bool isLoop,
                          const std::vector<engine::Pose>& frames);

}
