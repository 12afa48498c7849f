#pragma once
#include <cmath>

// Plain vectors, rotations and colours. Left-handed: x right, y up, z forward; angles in degrees.
namespace engine {

struct Vec2 {
    float X = 0, Y = 0;
    bool operator==(const Vec2&) const = default;
    Vec2 operator+(Vec2 b) const { return {X + b.X, Y + b.Y}; }
    Vec2 operator-(Vec2 b) const { return {X - b.X, Y - b.Y}; }
    Vec2 operator-() const { return {-X, -Y}; }
    Vec2 operator*(float f) const { return {X * f, Y * f}; }
    Vec2 operator*(Vec2 b) const { return {X * b.X, Y * b.Y}; }
    Vec2 operator/(float f) const { return {X / f, Y / f}; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    Vec2& operator*=(float f) { return *this = *this * f; }
};

struct Vec3 {
    float X = 0, Y = 0, Z = 0;
    bool operator==(const Vec3&) const = default;
    Vec3 operator+(Vec3 b) const { return {X + b.X, Y + b.Y, Z + b.Z}; }
    Vec3 operator-(Vec3 b) const { return {X - b.X, Y - b.Y, Z - b.Z}; }
    Vec3 operator-() const { return {-X, -Y, -Z}; }
    Vec3 operator*(float f) const { return {X * f, Y * f, Z * f}; }
    Vec3 operator*(Vec3 b) const { return {X * b.X, Y * b.Y, Z * b.Z}; }
    Vec3 operator/(float f) const { return {X / f, Y / f, Z / f}; }
    Vec3& operator+=(Vec3 b) { return *this = *this + b; }
    Vec3& operator-=(Vec3 b) { return *this = *this - b; }
    Vec3& operator*=(float f) { return *this = *this * f; }
    Vec3 Horizontal() const { return {X, 0, Z}; } // this vector without its height
};

struct Vec4 {
    float X = 0, Y = 0, Z = 0, W = 0;
    bool operator==(const Vec4&) const = default;
    Vec4 operator+(Vec4 b) const { return {X + b.X, Y + b.Y, Z + b.Z, W + b.W}; }
    Vec4 operator-(Vec4 b) const { return {X - b.X, Y - b.Y, Z - b.Z, W - b.W}; }
    Vec4 operator*(float f) const { return {X * f, Y * f, Z * f, W * f}; }
};

struct Color {
    float R = 1, G = 1, B = 1, A = 1;
    bool operator==(const Color&) const = default;
    Color operator+(Color b) const { return {R + b.R, G + b.G, B + b.B, A + b.A}; }
    Color operator-(Color b) const { return {R - b.R, G - b.G, B - b.B, A - b.A}; }
    Color operator*(float f) const { return {R * f, G * f, B * f, A * f}; }
    Color operator*(Color b) const { return {R * b.R, G * b.G, B * b.B, A * b.A}; }
};

struct Quat {
    float X = 0, Y = 0, Z = 0, W = 1;
    bool operator==(const Quat&) const = default;
    Quat operator*(const Quat& b) const; // rotates by `b` first, then by this rotation
    Vec3 operator*(Vec3 v) const;
    Quat Inverse() const { return {-X, -Y, -Z, W}; }
};

inline constexpr Vec3 Right{1, 0, 0}, Up{0, 1, 0}, Forward{0, 0, 1};
inline constexpr float Pi = 3.14159265358979f;
inline constexpr float Radians(float degrees) { return degrees * (Pi / 180); }
inline constexpr float Degrees(float radians) { return radians * (180 / Pi); }

inline float Clamp01(float f) { return f > 0 ? (f < 1 ? f : 1) : 0; }
template <class T>
T Lerp(const T& a, const T& b, float t)
{
    return a + (b - a) * Clamp01(t);
}

inline float Dot(Vec2 a, Vec2 b) { return a.X * b.X + a.Y * b.Y; }
inline float Dot(Vec3 a, Vec3 b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
inline Vec3 Abs(Vec3 v) { return {std::abs(v.X), std::abs(v.Y), std::abs(v.Z)}; }
inline Vec3 Cross(Vec3 a, Vec3 b) { return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X}; }
inline float Length(Vec2 v) { return std::sqrt(Dot(v, v)); }
inline float Length(Vec3 v) { return std::sqrt(Dot(v, v)); }
inline float LengthSquared(Vec3 v) { return Dot(v, v); }
inline float Distance(Vec2 a, Vec2 b) { return Length(a - b); }
inline float Distance(Vec3 a, Vec3 b) { return Length(a - b); }
inline float DistanceSquared(Vec3 a, Vec3 b) { return LengthSquared(a - b); }

Vec2 Normalize(Vec2 v); // returns the zero vector unchanged
Vec3 Normalize(Vec3 v);
Vec3 ClampLength(Vec3 v, float longest);
Vec3 MoveTowards(Vec3 from, Vec3 to, float step); // moves by `step` at most, never past `to`
float MoveTowards(float from, float to, float step);

float Angle(Vec3 a, Vec3 b);                  // angle in degrees, 0–180; 0 if either vector is zero
float SignedAngle(Vec3 a, Vec3 b, Vec3 axis); // angle in degrees; about Up, positive is to the right
float Yaw(Vec3 direction);                    // angle about Up in degrees; 0: forward

Quat AngleAxis(float degrees, Vec3 axis); // clockwise when seen from the tip of the axis
Quat Euler(float x, float y, float z);    // angles in degrees; rotates about z, then x, then y
inline Quat Euler(Vec3 degrees) { return Euler(degrees.X, degrees.Y, degrees.Z); }
Vec3 EulerAngles(const Quat& q);               // three angles in degrees, each 0–360
Quat LookRotation(Vec3 forward, Vec3 up = Up); // no rotation if `forward` is zero
Quat FromToRotation(Vec3 from, Vec3 to);
Quat Normalize(const Quat& q);
Quat Slerp(const Quat& a, const Quat& b, float t);
float Angle(const Quat& a, const Quat& b);
Quat RotateTowards(const Quat& from, const Quat& to, float degrees);

// An affine transformation, stored as its axes X, Y, Z and its position. It moves a point p to
// X * p.X + Y * p.Y + Z * p.Z + Position.
struct Matrix {
    Vec3 X{1, 0, 0}, Y{0, 1, 0}, Z{0, 0, 1}, Position;
    Vec3 TransformPoint(Vec3 p) const { return X * p.X + Y * p.Y + Z * p.Z + Position; }
    Vec3 TransformDirection(Vec3 d) const { return X * d.X + Y * d.Y + Z * d.Z; }
    Matrix operator*(const Matrix& inner) const; // applies `inner` first, then this matrix
    Matrix Inverse() const;
    static Matrix Of(Vec3 position, const Quat& rotation, Vec3 scale = {1, 1, 1});
};

}
