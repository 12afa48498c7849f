#include "engine/world/shapes.h"

#include <algorithm>

namespace engine {

namespace {

Vec3 ToBoxSpace(const Shape& box, Vec3 p) { return {Dot(p, box.Axes[0]), Dot(p, box.Axes[1]), Dot(p, box.Axes[2])}; }

Vec3 Excess(Vec3 p, Vec3 half) // offset from the nearest point of the box; 0 if inside
{
    const auto over = [](float x, float h) { return x > h ? x - h : (x < -h ? x + h : 0); };
    return {over(p.X, half.X), over(p.Y, half.Y), over(p.Z, half.Z)};
}

Vec3 NearestOnLine(const Shape& line, Vec3 point)
{
    const float along = Dot(point - line.Centre, line.Axes[1]);
    return line.Centre + line.Axes[1] * std::clamp(along, -line.HalfSize.Y, line.HalfSize.Y);
}

float LineGap(const Shape& a, const Shape& b)
{
    if (a.HalfSize.Y <= 0) return Distance(a.Centre, NearestOnLine(b, a.Centre));
    if (b.HalfSize.Y <= 0) return Distance(b.Centre, NearestOnLine(a, b.Centre));
    // Find the point on line a that is nearest to the infinite line b. Then correct the nearest points once, because
    // both lines have ends.
    const Vec3 between = b.Centre - a.Centre;
    const float ab = Dot(a.Axes[1], b.Axes[1]), square = 1 - ab * ab;
    float onA = 0;
    if (square > 1e-6f) onA = (Dot(between, a.Axes[1]) - ab * Dot(between, b.Axes[1])) / square;
    Vec3 p = a.Centre + a.Axes[1] * std::clamp(onA, -a.HalfSize.Y, a.HalfSize.Y), q = NearestOnLine(b, p);
    p = NearestOnLine(a, q);
    q = NearestOnLine(b, p);
    return Distance(p, q);
}

float BoxLineGap(const Shape& box, const Shape& line)
{
    const Vec3 position = ToBoxSpace(box, line.Centre - box.Centre);
    if (line.HalfSize.Y <= 0) return Length(Excess(position, box.HalfSize));
    // Along the line, the distance to the box first falls and then rises. Find the minimum by bisection.
    const Vec3 axis = ToBoxSpace(box, line.Axes[1]);
    float low = -line.HalfSize.Y, high = line.HalfSize.Y;
    const auto rises = [&](float t) { return Dot(Excess(position + axis * t, box.HalfSize), axis); };
    if (rises(low) >= 0) {
        high = low;
    } else if (rises(high) <= 0) {
        low = high;
    } else {
        for (int i = 0; i < 20; ++i) {
            const float middle = (low + high) / 2;
            (rises(middle) > 0 ? high : low) = middle;
        }
    }
    return Length(Excess(position + axis * low, box.HalfSize));
}

float BoxGap(const Shape& a, const Shape& b) // the largest gap along all possible separating axes
{
    const Vec3 between = b.Centre - a.Centre;
    float widest = -1e9f;
    const auto look = [&](Vec3 axis) {
        const float length = Length(axis);
        if (length < 1e-4f) return;
        float reach = 0;
        for (const Shape* box : {&a, &b}) {
            reach += std::abs(Dot(box->Axes[0], axis)) * box->HalfSize.X +
                     std::abs(Dot(box->Axes[1], axis)) * box->HalfSize.Y +
                     std::abs(Dot(box->Axes[2], axis)) * box->HalfSize.Z;
        }
        widest = std::max(widest, (std::abs(Dot(between, axis)) - reach) / length);
    };
    for (const Vec3 axis : a.Axes) look(axis);
    for (const Vec3 axis : b.Axes) look(axis);
    for (const Vec3 first : a.Axes) {
        for (const Vec3 second : b.Axes) look(Cross(first, second));
    }
    return widest;
}

}

void Shape::Turn(const Quat& rotation)
{
    const Matrix matrix = Matrix::Of({}, rotation);
    Axes[0] = matrix.X;
    Axes[1] = matrix.Y;
    Axes[2] = matrix.Z;
}

Vec3 Shape::Extent() const
{
    return Abs(Axes[0]) * HalfSize.X + Abs(Axes[1]) * HalfSize.Y + Abs(Axes[2]) * HalfSize.Z +
           Vec3{Radius, Radius, Radius};
}

float SignedDistance(const Shape& a, const Shape& b)
{
    if (a.IsBox && b.IsBox) return BoxGap(a, b);
    if (a.IsBox) return BoxLineGap(a, b) - b.Radius;
    if (b.IsBox) return BoxLineGap(b, a) - a.Radius;
    return LineGap(a, b) - a.Radius - b.Radius;
}

float SignedDistance(const Shape& a, Vec3 point)
{
    if (a.IsBox) return Length(Excess(ToBoxSpace(a, point - a.Centre), a.HalfSize));
    return Distance(point, NearestOnLine(a, point)) - a.Radius;
}

Vec3 ClosestPoint(const Shape& a, Vec3 point)
{
    if (a.IsBox) {
        const Vec3 over = Excess(ToBoxSpace(a, point - a.Centre), a.HalfSize);
        return point - a.Axes[0] * over.X - a.Axes[1] * over.Y - a.Axes[2] * over.Z;
    }
    const Vec3 core = NearestOnLine(a, point);
    return core + ClampLength(point - core, a.Radius);
}

float Sweep(Shape mover, Vec3 offset, const Shape& other)
{
    // Moves `mover` again and again by the current gap: over this distance, it cannot touch `other`. A gap of Touch
    // or less is a contact.
    constexpr float Touch = 1e-3f;
    const float length = Length(offset);
    const Vec3 start = mover.Centre;
    float gone = 0;
    for (int i = 0; i < 64; ++i) {
        const float gap = SignedDistance(mover, other);
        if (gap <= Touch) return length > 0 ? gone / length : 0;
        gone += gap;
        if (gone > length) return 2;
        mover.Centre = start + offset * (gone / length);
    }
    return 2; // `mover` passes close by without touching `other`
}

}
