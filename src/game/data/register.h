#pragma once

namespace engine {
struct DataRow;
template <class Base>
class Registry;
}

namespace game {

void RegisterRows(engine::Registry<engine::DataRow>& rows); // "DRItem" for the tables Item, Item_b …

}
