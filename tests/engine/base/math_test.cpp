#include "engine/base/math.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {
void ExpectNear(Vec3 a, Vec3 b) { EXPECT_LT(Distance(a, b), 1e-4f) << a.X << " " << a.Y << " " << a.Z; }
}

TEST(Math, YawGrowsClockwiseFromForwardToRight)
{
    ExpectNear(Euler(0, 90, 0) * Forward, Right);
    ExpectNear(Euler(90, 0, 0) * Forward, -Up); // 90° around the X axis: looking down
    EXPECT_NEAR(SignedAngle(Forward, Right, Up), 90, 1e-3);
    EXPECT_NEAR(Yaw(Right), 90, 1e-3);
}

TEST(Math, LookRotationAndEulerAgree)
{
    for (const Vec3 direction :
         {Vec3{1, 0, 0}, {-1, 0, 0}, {0, 0, -1}, {0.3f, -0.8f, 0.5f}, {0, 1, 0}, {0, -1, 0}, {-2, 1, -3}}) {
        const Quat look = LookRotation(direction);
        ExpectNear(look * Forward, Normalize(direction));
        const Vec3 angles = EulerAngles(look);
        ExpectNear(Euler(angles) * Forward, Normalize(direction));
    }
    EXPECT_EQ(LookRotation({}), Quat{});
    const Quat turned = Euler(20, 130, 45);
    const Vec3 back = EulerAngles(turned);
    EXPECT_LT(Angle(Euler(back), turned), 0.1f);
}

TEST(Math, MatrixInverseUndoesTheMatrix)
{
    const Matrix m = Matrix::Of({1, 2, 3}, Euler(10, 200, 30), {2, 1, 0.5f});
    ExpectNear(m.Inverse().TransformPoint(m.TransformPoint({4, -5, 6})), {4, -5, 6});
}
