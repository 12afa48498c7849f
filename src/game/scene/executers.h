#pragma once
#include "engine/motion/animator.h"
#include "engine/world/template.h"

#include <string>
#include <vector>

namespace engine {
template <class Base>
class Registry;
}

// What triggers can set off.
namespace game {

void RegisterExecuters(engine::Registry<engine::Component>& components);

using Objects = std::vector<engine::Tied<engine::SceneObject>>;
void ShowAll(const Objects& objects, bool isShown);                                     // skips those that are gone
void PlayClip(const engine::Tied<engine::Animator>& animator, const std::string& clip); // either may be missing

}
