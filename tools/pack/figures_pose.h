#pragma once
#include "pack/figures_body.h"

#include <functional>

// Motions are written as stances: where hands and feet are, how the trunk is bent. The joints follow from that.
namespace pack::figures {

struct Hand {
    Vec3 At{0.06f, -0.94f, 0.12f};     // from the shoulder, in arms' lengths: out, up, ahead of the chest
    Vec3 Elbow{0.55f, -0.35f, -0.75f}; // where the elbow points to
    Vec3 Turn;                         // against the forearm, degrees
    Vec3 Point;                        // where its weapon points to, seen from the trunk: pitch, yaw, roll
    float Aim = 0;                     // 1: by Point, 0: by Turn
    float Grip = 0;                    // 1: lies on the weapon of the other hand
};
struct Foot {
    Vec3 At;   // from its place at rest, in legs' lengths: out, up, ahead; of the ground, not of the body
    Vec3 Turn; // pitch (toes down), yaw (out), roll
};
struct Stance {
    Vec3 Hips, HipsTurn; // in legs' lengths; degrees: forward, to the right, to the left shoulder
    Vec3 Spine, Chest, Head;
    Hand L, R;
    Foot FootL, FootR;
    float Stoop = 1; // how much of its hunch is to be seen
    float Spin = 0;  // of the whole figure, feet and all
};
inline constexpr size_t StanceFloats = sizeof(Stance) / sizeof(float);

Stance MixStances(const Stance& a, const Stance& b, float share);

// A film of stances: each begins as the one before. Between them all goes smoothly.
class Film {
public:
    Film(float seconds, const Stance& first) : m_Seconds(seconds), m_Keys{{0, first}} {}
    void AddKey(float share)
    {
        if (share > 0) m_Keys.push_back({share, Last()});
    }
    Stance& Last() { return m_Keys.back().Is; }
    Stance At(float share) const; // head and hands come a little later: follow-through

private:
    struct Key {
        float Share;
        Stance Is;
    };
    Stance Plain(float share) const;
    float m_Seconds;
    std::vector<Key> m_Keys;
};

using StanceAt = std::function<Stance(float share)>;

// Two bones, each hanging along −y, that reach for a place and bend towards the pole.
struct Limb {
    int First, Second;
    float Upper, Lower;
    bool BendsBack; // like an elbow: the pole is behind it
};
Vec3 Reach(const ModelData& model, engine::Pose& local, engine::Pose& whole, const Limb& limb, Vec3 goal, Vec3 pole);

// Turns stances into the tracks of a clip. Bodies of any plan read the same stances in their own way.
class Animation {
public:
    Animation(const ModelData& model, const Figure& line);
    engine::ClipData Make(const std::string& name, float seconds, bool isLoop, const StanceAt& at) const;
    engine::Pose Solve(const Stance& stance, float share) const;

private:
    engine::Pose SolveBiped(const Stance& stance) const;
    engine::Pose SolveCrawler(const Stance& stance) const;
    engine::Pose SolveWorm(const Stance& stance, float share) const;
    void Hang(std::vector<engine::Pose>& frames, bool isLoop) const; // what trails behind
    const ModelData& m_Model;
    const Figure& m_Line;
    Biped m_Body;
};

// Keys that say nothing new are left out.
engine::ClipData ToTracks(const ModelData& model, const std::string& name, float seconds, bool isLoop,
                          const std::vector<engine::Pose>& frames);

}
