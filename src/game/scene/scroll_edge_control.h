#pragma once
#include "engine/draw/renderer.h"
#include "game/core/engine_names.h"

namespace game {

// Moves the clouds that the shaders Clouds and DarkClouds draw along the edges of the picture.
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
