/*
 * Plays effects on heroes and checks where they appear and how they vanish. One test goes through
 * all effect rows and searches the "Effect" group for a match at the expected place, the other
 * fades out an endless effect and counts its particles on the way.
 */
#include "game/battle/combat/effects.h"

#include "engine/motion/particles.h"
#include "game/data/rows/system.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/hero_field.h"

using namespace hero_field;

namespace {
struct Effects : BaseTest, HeroField {};

bool IsSeenAt(int effectId, Vec3 position)
{
    for (engine::Entity* entity : The<engine::Entities>().InGroup("Effect")) {
        const auto* effect = dynamic_cast<GameEffect*>(entity);
        if (effect && effect->EffectData().TypeId == effectId &&
            Distance(effect->Object().Position(), position) < 0.01f)
            return true;
    }
    return false;
}
}

// Some effects use one object for all calls. They must appear at the hero of the latest call, even if he has moved.
TEST_F(Effects, AppearAtTheirHero)
{
    RoleBase &daric = Hero(1001, {}), &julia = Hero(1007, {3, 0, 0});
    for (const DRGameEffect* row : engine::Rows<DRGameEffect>().All()) {
        SCOPED_TRACE(row->Id);
        // Returning to the first hero shows whether a shared object follows. In the first row
        // Daric is at X 0.5, Julia at 3.5, then Daric at 1.
        for (RoleBase* hero : {&daric, &julia, &daric}) {
            const Vec3 position = hero->Object().Position() + Vec3{0.5f, 0, 0};
            // The agent is switched off first, so that it cannot steer the hero away from the
            // position compared below.
            hero->EnableNavMeshAgent(false);
            hero->Object().SetPosition(position);
            hero->AddGameEffect(row->Id, 0.05f);
            Step(2);
            EXPECT_TRUE(IsSeenAt(row->Id, position));
        }
        if (HasFailure()) return;
        Step(3);
    }
}

TEST_F(Effects, FadingEffectLosesParticlesGradually)
{
    RoleBase& hero = Hero(1001, {});
    auto fog = std::make_shared<GameEffectData>(100401);
    fog->LifeTime = GameEffectData::Endless;
    fog->FadeOutTime = 1;
    fog->SetParent(hero);
    const int id = The<EffectManager>().AddGameEffect(fog);
    Wait(1);
    // Looks the effect up anew at each call and returns 0 once it is gone.
    const auto count = [&] {
        size_t live = 0;
        if (const GameEffect* effect = The<EffectManager>().GetGameEffect(id))
            effect->Object().ForEachInChildren<engine::ParticleSystem>(
                [&](auto& system) { live += system.Live().size(); });
        return live;
    };
    const size_t whole = count();
    ASSERT_GT(whole, 10u);
    The<EffectManager>().GetGameEffect(id)->FadeOut();
    Wait(0.5f);
    // Halfway through the fade of 1 s, some particles must be left, but fewer than three quarters.
    EXPECT_TRUE(count() > 0 && count() < whole * 3 / 4) << count() << " of " << whole;
    // Now 1.1 s have passed since FadeOut, so the effect itself must be gone.
    Wait(0.6f);
    EXPECT_FALSE(The<EffectManager>().GetGameEffect(id));
}
