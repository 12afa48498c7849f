/*
 * Keeps marker widgets in step with the red-dot tree by refreshing every bound marker whenever
 * RedTagsUpdated arrives.
 */
#include "game/ui/red_tag_markers.h"

#include "game/core/red_tags.h"

namespace game {

using engine::The;

RedTagMarkers::RedTagMarkers()
{
    m_Scope.On<RedTagsUpdated>([this] {
        for (const auto& binding : m_Bindings) {
            if (binding->Marker) binding->Marker->SetVisible(The<RedTags>().GetRedTag(binding->Node));
        }
    });
}

void RedTagMarkers::Bind(engine::Scope& scope, int node, engine::Widget& marker)
{
    std::erase_if(m_Bindings, [&](const auto& item) { return item->Node == node || item->Marker == &marker; });
    marker.SetVisible(The<RedTags>().GetRedTag(node));
    // With a scope that has ended, the marker keeps the state just set but isn't updated later.
    if (!scope.IsOpen()) return;
    scope.Add(*m_Bindings.emplace_back(std::make_unique<Binding>(*this, node, marker)));
    The<RedTags>().RefreshRedTag();
}

void RedTagMarkers::Binding::End()
{
    // Destroys this binding, so nothing may use its members after this line.
    std::erase_if(Markers.m_Bindings, [this](const auto& item) { return item.get() == this; });
}

}
