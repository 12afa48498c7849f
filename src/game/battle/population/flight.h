#pragma once
#include "engine/world/object.h"

#include <algorithm>

namespace game {

// Shrinks an object that is less than 3 metres away from the hero who gets it.
inline void ShrinkNearHero(engine::SceneObject& object, engine::Vec3 hero, float elapsed)
{
    constexpr float Near = 3, Least = 0.1f; // metres from the hero within which the object shrinks; smallest scale
    if (Distance(object.Position(), hero) < Near)
        object.SetLocalScale(Lerp(object.LocalScale(), engine::Vec3{Least, Least, Least}, 5 * elapsed));
}

// Moves an object by `metres` towards the hero who gets it. True: the object has reached the hero.
inline bool FlyTo(engine::SceneObject& object, engine::Vec3 hero, float metres, float reach)
{
    const engine::Vec3 position = object.Position();
    const float distance = Distance(position, hero);
    if (distance > 0) object.SetPosition(Lerp(position, hero, std::min(metres / distance, 1.f)));
    return distance - metres < reach;
}

}
