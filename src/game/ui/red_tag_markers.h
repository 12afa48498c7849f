#pragma once
#include "engine/base/scope.h"
#include "engine/gui/widget.h"

#include <memory>
#include <vector>

namespace game {

// Shows nodes of the red-dot tree with marker widgets. Each node has one marker, and each marker shows one node: a
// new binding replaces the previous ones of both.
class RedTagMarkers {
public:
    RedTagMarkers();
    void Bind(engine::Scope& scope, int node, engine::Widget& marker); // connects node and marker until `scope` ends

private:
    struct Binding : engine::ScopeItem {
        RedTagMarkers& Markers;
        int Node;
        engine::Ref<engine::Widget> Marker;

        Binding(RedTagMarkers& all, int node, engine::Widget& marker) : Markers(all), Node(node), Marker(&marker) {}
        void End() override;
    };
    std::vector<std::unique_ptr<Binding>> m_Bindings;
    engine::Scope m_Scope;
};

}
