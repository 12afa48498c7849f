#pragma once
#include "engine/draw/renderer.h"
#include "game/core/engine_names.h"

namespace game {

// Moves the edge of a picture continuously, such as the clouds over the chapter map or the pattern behind a page.
class ScrollEdgeControl : public engine::Component {
public:
    bool isScroll = false;

    void Fields(Archive& a) override { a("isScroll", isScroll); }
    void OnStart() override { m_Renderer = Object().Get<engine::Renderer>(); }
    void OnFrame(float elapsed) override;

private:
    engine::Renderer* m_Renderer = nullptr;
    float m_Time = 0; // seconds since the scene was loaded
};

}
