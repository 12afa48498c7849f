/*
 * Implements the rotation, vector and matrix functions that are too long for the header. Rotations
 * are quaternions that are expected to have length 1; functions that build them from directions
 * normalize their result. Degenerate input, such as a zero vector or a flattened matrix, mostly
 * yields a zero vector or an identity instead of a division by zero.
 */
#include "engine/base/math.h"

#include <algorithm>

namespace engine {

Quat Quat::operator*(const Quat& b) const
{
    return {W * b.X + X * b.W + Y * b.Z - Z * b.Y, W * b.Y - X * b.Z + Y * b.W + Z * b.X,
            W * b.Z + X * b.Y - Y * b.X + Z * b.W, W * b.W - X * b.X - Y * b.Y - Z * b.Z};
}

Vec3 Quat::operator*(Vec3 v) const
{
    // Gives the same result as q * v * inverse(q) with two cross products, but only if the
    // quaternion has length 1.
    const Vec3 axis{X, Y, Z};
    const Vec3 t = Cross(axis, v) * 2;
    return v + t * W + Cross(axis, t);
}

Vec2 Normalize(Vec2 v)
{
    const float length = Length(v);
    return length > 1e-6f ? v / length : Vec2{};
}

Vec3 Normalize(Vec3 v)
{
    const float length = Length(v);
    // The exact zero returned for tiny vectors is what LookRotation and FromToRotation compare
    // with.
    return length > 1e-6f ? v / length : Vec3{};
}

Vec3 ClampLength(Vec3 v, float longest)
{
    const float length = Length(v);
    return length > longest ? v * (longest / length) : v;
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float step)
{
    const Vec3 offset = to - from;
    const float length = Length(offset);
    return length <= step || length < 1e-6f ? to : from + offset * (step / length);
}

float MoveTowards(float from, float to, float step)
{
    return std::abs(to - from) <= step ? to : from + (to > from ? step : -step);
}

float Angle(Vec3 a, Vec3 b)
{
    const float lengths = std::sqrt(LengthSquared(a) * LengthSquared(b));
    if (lengths < 1e-12f) return 0;
    // Rounding can push the quotient slightly past 1, for which acos returns NaN.
    return Degrees(std::acos(std::clamp(Dot(a, b) / lengths, -1.f, 1.f)));
}

// The cross product shows the side: from Forward to Right it is Up, so about Up the angle is +90.
float SignedAngle(Vec3 a, Vec3 b, Vec3 axis) { return Dot(axis, Cross(a, b)) < 0 ? -Angle(a, b) : Angle(a, b); }

float Yaw(Vec3 direction) { return Degrees(std::atan2(direction.X, direction.Z)); }

Quat AngleAxis(float degrees, Vec3 axis)
{
    const float half = Radians(degrees) / 2;
    const Vec3 v = Normalize(axis) * std::sin(half);
    return {v.X, v.Y, v.Z, std::cos(half)};
}

Quat Euler(float x, float y, float z) { return AngleAxis(y, Up) * AngleAxis(x, Right) * AngleAxis(z, Forward); }

Vec3 EulerAngles(const Quat& q)
{
    // The turn about z comes first and leaves Forward in place, so this vector depends on x and y
    // alone. With x = 30 its Y is -0.5, and asin(0.5) gives 30 again.
    const Vec3 forward = q * Forward;
    const float x = Degrees(std::asin(std::clamp(-forward.Y, -1.f, 1.f)));
    // Looking straight up or down, `forward` has no usable yaw. The right axis does, 90 degrees
    // further on; y then absorbs the turn about z.
    const float y = std::abs(forward.Y) > 0.99999f ? Yaw(q * Right) - 90 : Yaw(forward);
    // Undoing y and x leaves only the turn about z.
    const Quat rest = (AngleAxis(y, Up) * AngleAxis(x, Right)).Inverse() * q;
    const float z = Degrees(2 * std::atan2(rest.Z, rest.W));
    const auto turn = [](float angle) {
        angle = std::fmod(angle, 360.f);
        return angle < 0 ? angle + 360 : angle;
    };
    return {turn(x), turn(y), turn(z)};
}

Quat LookRotation(Vec3 forward, Vec3 up)
{
    forward = Normalize(forward);
    if (forward == Vec3{}) return {};
    Vec3 right = Normalize(Cross(up, forward));
    // `up` is parallel to `forward` or zero, so another axis that cannot be parallel takes its
    // place.
    if (right == Vec3{}) right = Normalize(Cross(std::abs(forward.Y) > 0.9f ? Forward : Up, forward));
    // Convert the matrix with the columns `right`, `top` and `forward` to a quaternion.
    const Vec3 top = Cross(forward, right);
    // Each branch computes the largest component first, as s / 4, so that s is never near zero
    // when the others are divided by it. Without rotation the trace is 3, s is 4 and W is 1.
    const float trace = right.X + top.Y + forward.Z;
    Quat q;
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        q = {(top.Z - forward.Y) / s, (forward.X - right.Z) / s, (right.Y - top.X) / s, s / 4};
    } else if (right.X > top.Y && right.X > forward.Z) {
        const float s = std::sqrt(1 + right.X - top.Y - forward.Z) * 2;
        q = {s / 4, (top.X + right.Y) / s, (forward.X + right.Z) / s, (top.Z - forward.Y) / s};
    } else if (top.Y > forward.Z) {
        const float s = std::sqrt(1 + top.Y - right.X - forward.Z) * 2;
        q = {(top.X + right.Y) / s, s / 4, (forward.Y + top.Z) / s, (forward.X - right.Z) / s};
    } else {
        const float s = std::sqrt(1 + forward.Z - right.X - top.Y) * 2;
        q = {(forward.X + right.Z) / s, (forward.Y + top.Z) / s, s / 4, (right.Y - top.X) / s};
    }
    return Normalize(q);
}

Quat FromToRotation(Vec3 from, Vec3 to)
{
    from = Normalize(from);
    to = Normalize(to);
    if (from == Vec3{} || to == Vec3{}) return {};
    const float dot = Dot(from, to);
    // For opposite vectors both the cross product and 1 + dot vanish, so the formula below has no
    // axis to offer.
    if (dot < -0.99999f) return AngleAxis(180, std::abs(from.Y) < 0.9f ? Cross(from, Up) : Right);
    const Vec3 axis = Cross(from, to);
    // The axis has length sin(angle) and W is 1 + cos(angle), which is in the ratio of the half
    // angle. For 90 degrees both are 1, normalized to 0.707, a quarter turn.
    return Normalize(Quat{axis.X, axis.Y, axis.Z, 1 + dot});
}

Quat Normalize(const Quat& q)
{
    const float length = std::sqrt(q.X * q.X + q.Y * q.Y + q.Z * q.Z + q.W * q.W);
    if (length < 1e-6f) return {};
    return {q.X / length, q.Y / length, q.Z / length, q.W / length};
}

Quat Slerp(const Quat& a, const Quat& b, float t)
{
    t = Clamp01(t);
    float dot = a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W;
    // q and -q are the same rotation; flipping the sign of `b` takes the shorter way.
    const float sign = dot < 0 ? -1.f : 1.f;
    dot *= sign;
    float from = 1 - t, to = t;
    // For nearly equal rotations `sine` approaches zero, so the linear weights are kept.
    if (dot < 0.9995f) {
        const float angle = std::acos(dot), sine = std::sin(angle);
        from = std::sin((1 - t) * angle) / sine;
        to = std::sin(t * angle) / sine;
    }
    to *= sign;
    return Normalize(
        Quat{a.X * from + b.X * to, a.Y * from + b.Y * to, a.Z * from + b.Z * to, a.W * from + b.W * to});
}

float Angle(const Quat& a, const Quat& b)
{
    const float dot = std::abs(a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W);
    // The dot product is the cosine of half the angle. Angles below about 0.16 degrees count as 0.
    return dot > 0.999999f ? 0 : Degrees(2 * std::acos(std::min(dot, 1.f)));
}

Quat RotateTowards(const Quat& from, const Quat& to, float degrees)
{
    const float angle = Angle(from, to);
    // Turning 30 of 90 degrees is a Slerp with t = 1/3.
    return angle <= degrees ? to : Slerp(from, to, degrees / angle);
}

Matrix Matrix::operator*(const Matrix& inner) const
{
    return {TransformDirection(inner.X), TransformDirection(inner.Y), TransformDirection(inner.Z),
            TransformPoint(inner.Position)};
}

Matrix Matrix::Inverse() const
{
    const Vec3 a = Cross(Y, Z), b = Cross(Z, X), c = Cross(X, Y);
    // The determinant, the volume spanned by the axes. It is near zero for a flattened matrix, but
    // also for a uniform scale of 0.00005; both return the identity.
    const float size = Dot(X, a);
    if (std::abs(size) < 1e-12f) return {};
    const float f = 1 / size;
    Matrix result{Vec3{a.X, b.X, c.X} * f, Vec3{a.Y, b.Y, c.Y} * f, Vec3{a.Z, b.Z, c.Z} * f, {}};
    // Uses the inverted axes, so these must be set first.
    result.Position = -result.TransformDirection(Position);
    return result;
}

Matrix Matrix::Of(Vec3 position, const Quat& rotation, Vec3 scale)
{
    // Relies on the order of the fields in Quat.
    const auto [x, y, z, w] = rotation;
    const float xx = 2 * x * x, yy = 2 * y * y, zz = 2 * z * z;
    const float xy = 2 * x * y, xz = 2 * x * z, yz = 2 * y * z, wx = 2 * w * x, wy = 2 * w * y, wz = 2 * w * z;
    return {Vec3{1 - (yy + zz), xy + wz, xz - wy} * scale.X, Vec3{xy - wz, 1 - (xx + zz), yz + wx} * scale.Y,
            Vec3{xz + wy, yz - wx, 1 - (xx + yy)} * scale.Z, position};
}

}
