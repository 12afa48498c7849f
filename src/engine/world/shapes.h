#pragma once
#include "engine/base/math.h"

namespace engine {

// A shape in the world: a box, or a line with a radius. A sphere is a line without length.
struct Shape {
    Vec3 Centre, HalfSize; // centre; half the size along Axes (a line lies along Axes[1])
    Vec3 Axes[3]{Right, Up, Forward};
    float Radius = 0;
    bool IsBox = false;

    void Turn(const Quat& rotation);
    Vec3 Extent() const; // half the size of the box around the shape, parallel to the world's axes
};

// Distance between two shapes; 0 or less: they touch. For two boxes it can be less than the real distance.
float SignedDistance(const Shape& a, const Shape& b);
float SignedDistance(const Shape& a, Vec3 point); // 0 or less: the point is inside
Vec3 ClosestPoint(const Shape& a, Vec3 point);    // returns `point` itself if it is inside the shape

// Returns the part of the path `offset` after which `mover` touches `other`, 0–1. Greater than 1: it never does.
float Sweep(Shape mover, Vec3 offset, const Shape& other);

}
