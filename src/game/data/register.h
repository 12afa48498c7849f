#pragma once

namespace engine {
struct DataRow;
template <class Base>
class Registry;
}

namespace game {

void RegisterRows(engine::Registry<engine::DataRow>& rows); // by class name; "DRItem" reads the tables Item, Item_b …

}
