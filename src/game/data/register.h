#pragma once

namespace engine {
struct DataRow;
template <class Base>
class Registry;
}

namespace game {

// Registers the row classes by name. "DRItem" reads the tables Item, Item_b …
void RegisterRows(engine::Registry<engine::DataRow>& rows);

}
