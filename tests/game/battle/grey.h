#pragma once
#include "engine/draw/renderer.h"
#include "game/battle/actors/targetable_object.h"

namespace battles {

// Returns how grey stopped time has made a hero, an elite enemy or a boss, 0–1. Ordinary enemies have no value of
// their own: 0.
inline float GreyOf(const game::TargetableObject& fighter)
{
    struct Values : engine::SkinnedRenderer {
        using Renderer::ActiveValue; // not public in Renderer
    };
    const auto* figure = fighter.Object().FindInChildren<engine::SkinnedRenderer>(engine::Inactive::Include);
    return figure ? (figure->*&Values::ActiveValue)(engine::Name("_ActorGray")).Float() : 0;
}

}
