#pragma once

namespace engine {
class Component;
template <class Base>
class Registry;
}

namespace game {

void RegisterExecuters(engine::Registry<engine::Component>& components); // what triggers can set off

}
