#include "game/ui/red_tag_markers.h"

#include "game/save/red_tags.h"

namespace game {

using engine::The;

RedTagMarkers::RedTagMarkers()
{
    m_Scope.On<RedTagsUpdated>([this] {
        for (const auto& [node, marker] : m_Markers) {
            if (marker) marker->SetVisible(The<RedTags>().GetRedTag(node));
        }
    });
}

void RedTagMarkers::Bind(engine::Scope& scope, int node, engine::Widget& marker)
{
    m_Markers[node] = &marker;
    marker.SetVisible(The<RedTags>().GetRedTag(node));
    The<RedTags>().RefreshRedTag();
    scope.AtEnd([this, node, own = engine::Ref<engine::Widget>(&marker)] {
        if (!engine::Has<RedTagMarkers>()) return; // at the end of the run this goes before the last forms
        if (const auto bound = m_Markers.find(node); bound != m_Markers.end() && bound->second == own)
            m_Markers.erase(bound);
    });
}

}
