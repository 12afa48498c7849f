#pragma once
#include "engine/base/math.h"

namespace engine {

// A form in the world: a box, or a line widened by a radius (a sphere's line has no length).
struct Shape {
    Vec3 Place, Half; // the line lies along the second axis
    Vec3 Axes[3]{Right, Up, Forward};
    float Radius = 0;
    bool IsBox = false;

    void Turn(const Quat& turn);
    Vec3 Extent() const; // half the size of the upright box around it
};

float Gap(const Shape& a, const Shape& b);  // 0 or less: they touch. Two boxes may lie further apart than told
float Gap(const Shape& a, Vec3 point);      // 0 or less: inside
Vec3 NearestIn(const Shape& a, Vec3 point); // the point itself when it lies inside

// The part of the way, 0…1, after which the mover touches the other; more than 1: it never does.
float Sweep(Shape mover, Vec3 way, const Shape& other);

}
