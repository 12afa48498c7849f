#include "engine/motion/particles.h"

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/services.h"
#include "engine/world/physics.h"

namespace engine {

void ParticleValue::Field(Archive& a, const char* name)
{
    if (!a.BeginField(name)) return;
    if (a.IsReading() && !a.IsList()) {
        a.Value(Min);
        Max = Min;
    } else {
        Vec2 both{Min, Max};
        a.Serialize(both);
        Min = both.X;
        Max = both.Y;
    }
    a.EndField();
}

void ParticleSettings::Fields(Archive& a)
{
    a("draw", Shape)("duration", Duration)("loop", Loop)("delay", Delay);
    a("rate", Rate)("burst", Burst)("most", MaxCount);
    a("life", Life)("speed", Speed)("gravity", Gravity)("spin", Spin);
    ParticleValue size{Size.Min, Size.Min * Growth}; // content files store the start and end size, not Growth
    a("size", size);
    Size = size.Min;
    Growth = size.Min != 0 ? size.Max / size.Min : 1;
    a("colour", Colors)("shape", Source)("radius", Radius)("angle", Angle)("height", Height)("up", IsUpward);
    a("drag", Drag)("stretch", Stretch)("flat", IsFlat)("local", IsLocal);
    a("ringBuffer", IsRingBuffer)("playsOnAwake", PlaysOnAwake)("collides", Collides);
}

namespace {
float PickValue(const ParticleValue& value)
{
    const float drawn = value.IsConstant() ? value.Min : The<VisualRandom>().Float(value.Min, value.Max);
    return drawn * value.Factor;
}

Vec3 RandomDirection()
{
    auto& random = The<VisualRandom>();
    const float up = random.Float(-1, 1), angle = random.Float(0, 2 * Pi), side = std::sqrt(1 - up * up);
    return {side * std::cos(angle), up, side * std::sin(angle)};
}
}

void ParticleSystem::Begin()
{
    if (m_IsEmitting || !IsLive()) return;
    m_IsEmitting = true;
    m_HasBurst = false;
    m_Time = m_Due = 0;
}

void ParticleSystem::Play()
{
    Object().ForEachInChildren<ParticleSystem>([](auto& system) { system.Begin(); }, Inactive::Include);
}
void ParticleSystem::Stop()
{
    Object().ForEachInChildren<ParticleSystem>([](auto& system) { system.m_IsEmitting = false; }, Inactive::Include);
}
void ParticleSystem::Clear()
{
    Object().ForEachInChildren<ParticleSystem>([](auto& system) { system.m_Live.clear(); }, Inactive::Include);
}

void ParticleSystem::OnEnable()
{
    Renderer::OnEnable();
    if (m_Settings.PlaysOnAwake) Begin();
}

void ParticleSystem::OnDisable()
{
    Renderer::OnDisable();
    m_IsEmitting = false;
    m_Live.clear();
}

void ParticleSystem::OnReset()
{
    Renderer::OnReset();
    m_IsEmitting = false;
    m_Speed = 1;
    m_Live.clear();
    m_Settings.Speed.Factor = m_Settings.Life.Factor = m_Settings.Gravity.Factor = 1;
}

void ParticleSystem::OnLateStep(float elapsed)
{
    if (!m_IsRealTime) Advance(elapsed * m_Speed);
}
void ParticleSystem::OnFrame(float realElapsed)
{
    if (m_IsRealTime) Advance(std::min(realElapsed, 0.1f) * m_Speed);
}

void ParticleSystem::Emit(int count)
{
    if (count <= 0) return;
    const Matrix transform = Object().ToWorld();
    if (m_Live.empty()) m_Transform = transform;
    const Quat rotation = Object().Rotation();
    const float scale = Object().Scale().Y;
    auto& random = The<VisualRandom>();
    for (int i = 0; i < count; ++i) {
        if (int(m_Live.size()) >= m_Settings.MaxCount) {
            if (!m_Settings.IsRingBuffer) return;
            m_Live.erase(m_Live.begin());
        }
        Vec3 from, direction;
        const Vec2 flat = random.InCircle();
        switch (m_Settings.Source) {
        case ParticleSource::Point: direction = RandomDirection(); break;
        case ParticleSource::Sphere:
            direction = RandomDirection();
            from = direction * m_Settings.Radius;
            break;
        case ParticleSource::Cone: {
            const float wide = std::tan(Radians(std::min(m_Settings.Angle, 85.f)));
            direction = Normalize(Vec3{flat.X * wide, flat.Y * wide, 1});
            from = Vec3{flat.X, flat.Y, 0} * m_Settings.Radius;
            if (m_Settings.IsUpward) {
                direction = {direction.X, direction.Z, direction.Y};
                from = {from.X, 0, from.Y};
            }
            break;
        }
        case ParticleSource::Disc:
            direction = Up;
            from = Vec3{flat.X, 0, flat.Y} * m_Settings.Radius;
            break;
        case ParticleSource::Ring: {
            const Vec2 edge = Normalize(flat);
            direction = Up;
            from = Vec3{edge.X, 0, edge.Y} * m_Settings.Radius;
            break;
        }
        }
        from.Y += m_Settings.Height;
        Particle made;
        made.Position = transform.TransformPoint(from);
        made.Velocity = rotation * direction * (PickValue(m_Settings.Speed) * scale);
        made.Life = made.Remaining = std::max(PickValue(m_Settings.Life), 0.01f);
        made.Size = PickValue(m_Settings.Size) * scale;
        made.Spin = PickValue(m_Settings.Spin);
        made.Rotation = m_Settings.Spin.Max != 0 ? random.Float(0, 360) : 0;
        made.Seed = uint8_t(random.Int(0, 256));
        m_Live.push_back(made);
    }
}

void ParticleSystem::Advance(float elapsed)
{
    if (elapsed <= 0) return;
    Move(elapsed);
    if (!m_IsEmitting) return;
    m_Time += elapsed;
    if (m_Time < m_Settings.Delay) return;
    if (!m_HasBurst) {
        m_HasBurst = true;
        Emit(m_Settings.Burst);
    }
    m_Due += m_Settings.Rate * elapsed;
    if (const int due = int(m_Due); due > 0) {
        m_Due -= float(due);
        Emit(due);
    }
    if (!m_Settings.Loop && m_Time >= m_Settings.Delay + m_Settings.Duration) m_IsEmitting = false;
}

void ParticleSystem::Move(float elapsed)
{
    if (m_Live.empty()) return;
    if (m_Settings.IsLocal) {
        const Matrix transform = Object().ToWorld(),
                     moved = transform * std::exchange(m_Transform, transform).Inverse();
        for (Particle& particle : m_Live) {
            particle.Position = moved.TransformPoint(particle.Position);
            particle.Velocity = moved.TransformDirection(particle.Velocity);
        }
    }
    const float fall = 9.81f * m_Settings.Gravity.Min * m_Settings.Gravity.Factor * elapsed;
    const bool hasGround = fall > 0 && !m_IsRealTime;
    const float kept = std::exp(-m_Settings.Drag * elapsed);
    for (Particle& particle : m_Live) {
        particle.Velocity.Y -= fall;
        particle.Velocity *= kept;
        particle.Position += particle.Velocity * elapsed;
        if (hasGround && particle.Position.Y < 0.02f) { // particles stay on the ground and slow down
            particle.Position.Y = 0.02f;
            particle.Velocity = particle.Velocity.Horizontal() * 0.5f;
        }
        particle.Rotation += particle.Spin * elapsed;
        particle.Remaining -= elapsed;
        if (m_Settings.IsRingBuffer) particle.Remaining = std::max(particle.Remaining, particle.Life / 2);
    }
    if (!m_Settings.IsRingBuffer)
        std::erase_if(m_Live, [](const Particle& particle) { return particle.Remaining <= 0; });
    if (m_Settings.Collides) CheckCollisions();
}

void ParticleSystem::CheckCollisions()
{
    static const LayerMask layers = ~Layers("Bullet"); // bullets are ignored: too many to check
    PooledVector<Ref<Collider>> all;                   // collected first: a handler may clear the particles
    for (Particle& particle : m_Live) {
        if (particle.HasTouched) continue;
        Collider* touched[1]{};
        particle.HasTouched = The<Physics>().FindInSphere(particle.Position, particle.Size / 2, layers, touched) > 0;
        if (particle.HasTouched) all.push_back(touched[0]);
    }
    for (const Ref<Collider>& other : all) {
        CallEach(Object().Components(), [&](Component& component) {
            if (other && component.IsLive())
                TryCall(Hook{component, "OnParticle"}, [&] { component.OnParticle(*other); });
        });
    }
}

namespace {
struct ShapeStyle {
    uint8_t Shape, Additivity; // Additivity: 0 covers the background, 255 only brightens it
};
constexpr ShapeStyle ShapeStyles[] = {{FlatVertex::Spark, 255},  {FlatVertex::Smoke, 0},  {FlatVertex::Ring, 130},
                                      {FlatVertex::Drop, 0},     {FlatVertex::Flame, 60}, {FlatVertex::Star, 200},
                                      {FlatVertex::Streak, 200}, {FlatVertex::Shard, 0},  {FlatVertex::Disc, 0},
                                      {FlatVertex::Arc, 160},    {FlatVertex::Blot, 0},   {FlatVertex::Alert, 0}};

Color ColorAt(std::span<const Color> colors, float share)
{
    if (colors.empty()) return {};
    const float at = Clamp01(share) * float(colors.size() - 1);
    const auto first = size_t(at);
    return first + 1 < colors.size() ? Lerp(colors[first], colors[first + 1], at - float(first)) : colors.back();
}
}

void ParticleSystem::AddToDrawList(DrawList& list)
{
    if (m_Live.empty()) return;
    Vec3 middle;
    for (const Particle& particle : m_Live) middle += particle.Position;
    middle = middle / float(m_Live.size());
    float reach = 0;
    for (const Particle& particle : m_Live)
        reach = std::max(reach, Distance(particle.Position, middle) + particle.Size * 2);
    if (!list.Sees(middle, reach)) return;
    MarkVisible();

    if (m_Settings.Mesh) {
        for (const Particle& particle : m_Live) {
            const Quat rotation = AngleAxis(particle.Rotation, Normalize(Vec3{1, float(particle.Seed) / 128, 0.5f}));
            const float size = particle.Size * Lerp(1.f, m_Settings.Growth, 1 - particle.Remaining / particle.Life);
            list.Add(*m_Settings.Mesh, ActiveMaterial(), Overrides(),
                     Matrix::Of(particle.Position, rotation, {size, size, size}));
        }
        return;
    }

    static const Name dissolve{"_DissolveInt"};
    Color tint = Tint();
    tint.A *= Clamp01((ActiveMaterial().Get(dissolve).Float() + 1) / 2);
    // Flat particles are drawn earlier than the objects that stand on them, so that the objects cover the particles.
    const bool isFlat = m_Settings.IsFlat && !m_IsRealTime;
    const Vec3 order = isFlat ? list.Eye().Z * 4 : Vec3{};
    const Vec3 ahead = Object().Forward().Horizontal(); // horizontal, even if the object is tilted
    const Vec3 flatUp = LengthSquared(ahead) > 0.01f ? Normalize(ahead) : Forward, flatRight = Cross(Up, flatUp);
    const bool isAbove = !isFlat && !m_IsRealTime && list.Eye().Z.Y < -0.3f; // the camera looks down
    FlatVertex* vertices = list.AddFlat(ActiveMaterial(), nullptr, int(m_Live.size()), middle + order);
    const auto [shape, additivity] = ShapeStyles[int(m_Settings.Shape)];
    for (const Particle& particle : m_Live) {
        const float share = 1 - Clamp01(particle.Remaining / particle.Life);
        const float half = particle.Size * Lerp(1.f, m_Settings.Growth, share) / 2;
        Vec3 right = isFlat ? flatRight : list.Eye().X, up = isFlat ? flatUp : list.Eye().Y;
        float length = half;
        if (m_Settings.Stretch > 0) {
            const Vec3 direction =
                LengthSquared(particle.Velocity) > 0.0001f ? Normalize(particle.Velocity) : Object().Forward();
            const Vec3 side = Cross(direction, list.Eye().Position - particle.Position);
            up = direction;
            right = LengthSquared(side) > 1e-6f ? Normalize(side) : right;
            length = half * std::max(m_Settings.Stretch, 1.f);
        } else if (particle.Rotation != 0) {
            const float sine = std::sin(Radians(particle.Rotation)), cosine = std::cos(Radians(particle.Rotation));
            const Vec3 turned = right * cosine + up * sine;
            up = up * cosine - right * sine;
            right = turned;
        }
        Vec3 position = particle.Position;
        if (isFlat) position.Y = m_Settings.Height + 0.04f;
        if (isAbove && m_Settings.Stretch <= 0) { // moves the particle towards the camera, in front of the ground
            const float low = position.Y - half * list.Eye().Y.Y;
            if (low < 0.05f && position.Y > 0) position += list.Eye().Z * ((0.05f - low) / list.Eye().Z.Y);
        }
        const Color color = ColorAt(m_Settings.Colors, share) * tint;
        static constexpr Vec2 sides[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
        for (const Vec2 side : sides) {
            vertices->Position = position + right * (side.X * half) + up * (side.Y * length);
            vertices->Uv = {side.X * 0.5f + 0.5f, side.Y * 0.5f + 0.5f};
            vertices->Shape = shape;
            vertices->Additivity = additivity;
            vertices->Seed = particle.Seed;
            vertices->SetColor(color);
            ++vertices;
        }
    }
}

void Trail::Fields(Archive& a) { a("time", m_Time)("startWidth", m_Start)("endWidth", m_End)("colour", m_Color); }

void Trail::OnLateStep(float elapsed)
{
    for (Point& point : m_Points) point.Age += elapsed;
    std::erase_if(m_Points, [this](const Point& point) { return point.Age > m_Time; });
    const Vec3 position = Object().Position();
    if (m_IsEmitting && (m_Points.empty() || DistanceSquared(m_Points.back().Position, position) > 0.0025f))
        m_Points.push_back({position, 0});
}

void Trail::AddToDrawList(DrawList& list)
{
    if (m_Points.size() < 2) return;
    const auto parts = int(m_Points.size()) - 1;
    const Color tint = m_Color * Tint();
    FlatVertex* vertices = list.AddFlat(ActiveMaterial(), nullptr, parts, m_Points.back().Position);
    const auto put = [&](FlatVertex* vertex, size_t i, float side) {
        const Vec3 direction =
            m_Points[std::min(i + 1, m_Points.size() - 1)].Position - m_Points[i > 0 ? i - 1 : 0].Position;
        const Vec3 across = Normalize(Cross(list.Eye().Position - m_Points[i].Position, direction));
        const float share = Clamp01(m_Points[i].Age / m_Time);
        vertex->Position = m_Points[i].Position + across * (side * Lerp(m_Start, m_End, share) / 2);
        vertex->Uv = {side * 0.5f + 0.5f, 0.5f};
        vertex->Shape = FlatVertex::Streak;
        vertex->Additivity = 200;
        Color color = tint;
        color.A *= 1 - share;
        vertex->SetColor(color);
    };
    for (size_t i = 0; i + 1 < m_Points.size(); ++i, vertices += 4) {
        put(vertices, i, -1);
        put(vertices + 1, i + 1, -1);
        put(vertices + 2, i + 1, 1);
        put(vertices + 3, i, 1);
    }
    MarkVisible();
}

}
