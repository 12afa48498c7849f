#pragma once
#include "engine/base/fields.h"
#include "engine/draw/renderer.h"

namespace engine {

// A constant or something between two, times a factor. Code that scales an effect sets the factor, never the value,
// so nothing adds up.
struct ParticleValue {
    float Least = 0, Most = 0, Factor = 1;

    ParticleValue(float constant = 0) : Least(constant), Most(constant) {}
    ParticleValue(float least, float most) : Least(least), Most(most) {}
    bool IsConstant() const { return Least == Most; }
    void Field(Archive& a, const char* name); // one number, or [least, most]
};

// The particle's own look. All are drawn by formula.
enum class ParticleLook { Spark, Smoke, Ring, Drop, Flame, Star, Streak, Shard, Disc, Arc, Blot };
constexpr auto EnumNames(ParticleLook)
{
    return std::array{"spark", "smoke", "ring", "drop", "flame", "star", "streak", "shard", "disc", "arc", "blot"};
}
// Where they begin, and whither: from a point or sphere to all sides; in a cone ahead; from a disc or ring upwards.
enum class ParticleSource { Point, Sphere, Cone, Disc, Ring };
constexpr auto EnumNames(ParticleSource) { return std::array{"point", "sphere", "cone", "disc", "ring"}; }

struct ParticleSettings {
    ParticleLook Look = ParticleLook::Spark;
    float Duration = 1; // seconds of emitting
    bool Loop = false;
    float Delay = 0;
    float Rate = 0;                                            // a second
    int Burst = 0;                                             // at the start
    int Most = 300;                                            // alive at a time
    ParticleValue Life = 1, Speed, Gravity, Spin, Size = 0.2f; // seconds, m/s, × 9.81 m/s², °/s, metres at the start
    float Growth = 1;                                          // size at the end, of that at the start
    std::vector<Color> Colours;                                // over its life; none: white
    ParticleSource Source = ParticleSource::Point;
    float Radius = 0, Angle = 25; // of the source
    float Height = 0;             // metres above it
    bool IsUpward = false;        // a cone opens up, not ahead
    float Drag = 0;               // 1: after a second a third of the speed is left
    float Stretch = 0;            // along its way, times its size
    bool IsFlat = false;          // lies on the ground, or Height above it; in a form it faces the eye
    bool IsLocal = false;         // moves with its object
    bool IsRingBuffer = false;    // half way through its life it stays, until a newer one needs the place
    bool PlaysOnAwake = true;
    bool Collides = false; // each particle tells its object of the first collider that it touches
    MeshRef Mesh;          // drawn instead of the look

    void Fields(Archive& a);
};

struct Particle {
    Vec3 Place, Speed; // in the world
    float Life = 1, Left = 1;
    float Size = 0, Turn = 0, Spin = 0;
    uint8_t Seed = 0;
    bool HasTouched = false;
};

// Sparks, smoke and the like. They live without a display too.
class ParticleSystem : public Renderer {
public:
    void Play();  // with those below it; while it emits nothing changes, else it starts anew
    void Stop();  // with those below it; live ones finish
    void Clear(); // takes away the live ones, with those below it
    void Emit(int count);
    bool Emitting() const { return m_IsEmitting; }
    bool Playing() const { return m_IsEmitting || !m_Live.empty(); }
    ParticleSettings& Settings() { return m_Settings; }
    std::span<Particle> Live() { return m_Live; }
    void SetSpeed(float speed) { m_Speed = speed; } // playback; 0 freezes
    float Speed() const { return m_Speed; }
    void SetRealTime(bool isReal) { m_IsReal = isReal; } // inside forms: there is no ground either

    void Fields(Archive& a) override { m_Settings.Fields(a); }
    void OnEnable() override;
    void OnDisable() override;
    void OnLate(float elapsed) override;
    void OnFrame(float realElapsed) override;
    void OnRenew() override;
    void Show(DrawList& list) override;

private:
    const char* UsualShader() const override { return "Particle"; }
    void Begin();
    void Advance(float elapsed);
    void Move(float elapsed);
    void Touch();

    ParticleSettings m_Settings;
    std::vector<Particle> m_Live; // the oldest first
    Matrix m_Place;               // of the object at the last step
    float m_Time = 0, m_Due = 0, m_Speed = 1;
    bool m_IsEmitting = false, m_HasBurst = false, m_IsReal = false;
};

// A ribbon along the way of its object.
class Trail : public Renderer {
public:
    void Clear() { m_Points.clear(); } // before it is shown elsewhere
    void SetWidth(float start, float end) { m_Start = start, m_End = end; }
    void SetColor(const Color& color) { m_Color = color; }

    void Fields(Archive& a) override;
    void OnEnable() override { Renderer::OnEnable(), Clear(); }
    void OnLate(float elapsed) override;
    void OnRenew() override { Renderer::OnRenew(), Clear(); }
    void Show(DrawList& list) override;

private:
    const char* UsualShader() const override { return "Particle"; }
    struct Point {
        Vec3 Place;
        float Age;
    };
    std::vector<Point> m_Points; // the oldest first
    float m_Time = 0.3f, m_Start = 0.15f, m_End = 0;
    Color m_Color;
    bool m_IsEmitting = true;
};

}
