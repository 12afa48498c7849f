/*
 * Joins the test base with the enemy field and drops ParticleSystem errors at the end while no
 * such component is registered.
 */
#pragma once
#include "tests/engine/base/beat.h"
#include "tests/game/battle/enemies/enemy_field.h"

namespace enemy_arena {

struct EnemyArena : BaseTest, EnemyField {
    using EnemyField::Step;
    ~EnemyArena() override
    {
        if (!The<engine::Registry<engine::Component>>().Has("ParticleSystem")) // effects are not seen yet
            std::erase_if(Errors, [](const auto& line) { return line.find("ParticleSystem") != line.npos; });
    }
};

}
