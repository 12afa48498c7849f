/*
 * Makes an object for each model that a figure holds, up to one per hand, as a child of that hand,
 * and poses it once.
 */
#include "engine/draw/held_things.h"

#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "engine/world/world.h"

namespace engine {

void HeldThings::OnEnable()
{
    const ModelData* figure = Object().Need<Animator>().Model();
    // The flag is set only when there is a model. Enabling without one can therefore be repeated
    // later, while enabling again after success adds no second set of weapons.
    if (!figure || std::exchange(m_IsHeld, true)) return;
    const char* hands[] = {"WeaponR", "WeaponL"};
    for (size_t i = 0; i < std::min(figure->HeldModels.size(), std::size(hands)); ++i) {
        SceneObject* hand = Object().Find(hands[i]);
        if (!hand || figure->HeldModels[i].empty()) continue;
        SceneObject& thing = The<World>().Make(figure->HeldModels[i], hand);
        auto& body = thing.Add<Animator>();
        body.SetManual(true); // the weapon has no animation of its own: it only follows the hand
        body.SetModel(figure->HeldModels[i]);
        body.Animate(0);
        thing.Add<SkinnedRenderer>();
    }
}

}
