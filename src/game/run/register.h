#pragma once

namespace game {

void RegisterAll(); // the classes that data names: components, entities, forms, rows. Each folder adds its own

}
