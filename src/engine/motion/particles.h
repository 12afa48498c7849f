#pragma once
#include "engine/base/fields.h"
#include "engine/draw/renderer.h"

namespace engine {

// A constant or a random value from Min to Max, multiplied by Factor. Code that scales an effect must set only
// Factor, so that repeated scaling does not add up.
struct ParticleValue {
    float Min = 0, Max = 0, Factor = 1;

    ParticleValue(float constant = 0) : Min(constant), Max(constant) {}
    ParticleValue(float min, float max) : Min(min), Max(max) {}
    bool IsConstant() const { return Min == Max; }
    void Field(Archive& a, const char* name); // reads one number or [min, max]
};

// Shape of a particle. The shader calculates all shapes, without textures.
enum class ParticleShape { Spark, Smoke, Ring, Drop, Flame, Star, Streak, Shard, Disc, Arc, Blot, Alert };
constexpr auto EnumNames(ParticleShape)
{
    return std::array{"spark",  "smoke", "ring", "drop", "flame", "star",
                      "streak", "shard", "disc", "arc",  "blot",  "alert"};
}
// Where particles begin, and their direction. Point and sphere: in all directions; cone: forwards; disc and ring:
// upwards.
enum class ParticleSource { Point, Sphere, Cone, Disc, Ring };
constexpr auto EnumNames(ParticleSource) { return std::array{"point", "sphere", "cone", "disc", "ring"}; }

struct ParticleSettings {
    ParticleShape Shape = ParticleShape::Spark;
    float Duration = 1; // seconds during which particles are emitted
    bool Loop = false;
    float Delay = 0;
    float Rate = 0;     // particles per second
    int Burst = 0;      // particles emitted at the start
    int MaxCount = 300; // maximum number of particles
    // Life in seconds, Speed in m/s, Gravity in 9.81 m/s², Spin in degrees per second, Size in metres at the start.
    ParticleValue Life = 1, Speed, Gravity, Spin, Size = 0.2f;
    float Growth = 1;          // size at the end, as a multiple of the size at the start
    std::vector<Color> Colors; // colours during a particle's life; empty: white
    ParticleSource Source = ParticleSource::Point;
    float Radius = 0, Angle = 25; // size of the source: radius in metres, angle in degrees
    float Height = 0;             // height of the source above the object, in metres
    bool IsUpward = false;        // true: a cone points upwards, not forwards
    float Drag = 0;               // 1: the speed falls to 37% within a second
    float Stretch = 0;            // length of a particle in its direction of movement, as a multiple of its size
    bool IsFlat = false;          // true: particles lie flat, Height above the ground; in a form they face the camera
    bool IsLocal = false;         // true: particles move with their object
    bool IsRingBuffer = false;    // true: particles stop ageing at half of their life, until newer ones replace them
    bool PlaysOnAwake = true;
    bool Collides = false; // each particle reports its first contact to OnParticle of the object that emits it
    MeshRef Mesh;          // mesh that is drawn instead of `Shape`

    void Fields(Archive& a);
};

struct Particle {
    Vec3 Position, Velocity; // in world coordinates
    float Life = 1, Remaining = 1;
    float Size = 0, Rotation = 0, Spin = 0;
    uint8_t Seed = 0;
    bool HasTouched = false;
};

// Emits and moves particles such as sparks and smoke, also without a display.
class ParticleSystem : public Renderer {
public:
    void Play();  // also starts child objects' particles; does nothing if it is already emitting
    void Stop();  // emits no new particles, also in child objects; existing particles stay until their end
    void Clear(); // removes all particles, also on child objects
    void Emit(int count);
    bool IsEmitting() const { return m_IsEmitting; }
    bool IsPlaying() const { return m_IsEmitting || !m_Live.empty(); }
    ParticleSettings& Settings() { return m_Settings; }
    std::span<Particle> Live() { return m_Live; }
    void SetSpeed(float speed) { m_Speed = speed; } // playback speed; 0: frozen
    float Speed() const { return m_Speed; }
    // for forms: particles use real time and ignore the ground
    void SetRealTime(bool isRealTime) { m_IsRealTime = isRealTime; }

    void Fields(Archive& a) override { m_Settings.Fields(a); }
    void OnEnable() override;
    void OnDisable() override;
    void OnLateStep(float elapsed) override;
    void OnFrame(float realElapsed) override;
    void OnReset() override;
    void AddToDrawList(DrawList& list) override;

private:
    const char* DefaultShader() const override { return "Particle"; }
    void Begin();
    void Advance(float elapsed);
    void Move(float elapsed);
    void CheckCollisions();

    ParticleSettings m_Settings;
    std::vector<Particle> m_Live; // existing particles, the oldest first
    Matrix m_Transform;           // transformation of the object when local particles were last moved
    float m_Time = 0, m_Due = 0, m_Speed = 1;
    bool m_IsEmitting = false, m_HasBurst = false, m_IsRealTime = false;
};

// Draws a ribbon along the path of its object.
class Trail : public Renderer {
public:
    void Clear() { m_Points.clear(); } // call it before the object jumps to another position
    void SetWidth(float start, float end)
    {
        m_Start = start;
        m_End = end;
    }
    void SetColor(const Color& color) { m_Color = color; }

    void Fields(Archive& a) override;
    void OnEnable() override
    {
        Renderer::OnEnable();
        Clear();
    }
    void OnLateStep(float elapsed) override;
    void OnReset() override
    {
        Renderer::OnReset();
        Clear();
    }
    void AddToDrawList(DrawList& list) override;

private:
    const char* DefaultShader() const override { return "Particle"; }
    struct Point {
        Vec3 Position;
        float Age;
    };
    std::vector<Point> m_Points; // points of the ribbon, the oldest first
    float m_Time = 0.3f, m_Start = 0.15f, m_End = 0;
    Color m_Color;
    bool m_IsEmitting = true;
};

}
