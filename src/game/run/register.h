#pragma once

namespace game {

void RegisterAll(); // registers all components, entities, forms and table rows that data files can name

}
