#pragma once

namespace engine {
struct DataRow;
template <class Base>
class Registry;
}

namespace game {

// Registers the row classes by name, so that DRItem is used for the tables Item, Item_b and so on.
void RegisterRows(engine::Registry<engine::DataRow>& rows);

}
