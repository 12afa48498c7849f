#include "engine/base/fast_cast.h"

#include <gtest/gtest.h>

using engine::FastCast;

namespace {

struct Thing {
    virtual ~Thing() = default;
    int Number = 0;
};
struct Bomb {
    virtual ~Bomb() = default;
    int Fuse = 0;
};
struct Crate : Thing {};
struct LargeCrate : Crate {};
struct Grenade : Thing, Bomb {};
struct Rocket : Bomb, Thing {}; // here, Thing is not at the beginning of the object

TEST(FastCast, EqualsDynamicCastForClassesInAnyOrder)
{
    Crate crate;
    LargeCrate large;
    Grenade grenade;
    Rocket rocket;
    for (Thing* thing : {(Thing*)&crate, (Thing*)&large, (Thing*)&large, (Thing*)&grenade, (Thing*)&rocket,
                         (Thing*)&rocket, (Thing*)&grenade, (Thing*)&crate, (Thing*)nullptr, (Thing*)&rocket}) {
        EXPECT_EQ(FastCast<Bomb>(thing), dynamic_cast<Bomb*>(thing));
        EXPECT_EQ(FastCast<Crate>(thing), dynamic_cast<Crate*>(thing));
        EXPECT_EQ(FastCast<const LargeCrate>(thing), dynamic_cast<const LargeCrate*>(thing));
    }
}

}
