#pragma once
#include "engine/gui/widget.h"

#include <unordered_map>

namespace game {

// Which widget shows which node of the red dots: one for each, the newest.
class RedTagMarkers {
public:
    RedTagMarkers();
    void Bind(engine::Scope& scope, int node, engine::Widget& marker); // until the scope ends

private:
    std::unordered_map<int, engine::Ref<engine::Widget>> m_Markers;
    engine::Scope m_Scope;
};

}
