#pragma once
#include "engine/world/template.h"
#include "game/core/engine_names.h"

// Camera effects that hide a change of scene. They are components of a camera; inactive ones cost nothing.
namespace game {

class CameraFade : public engine::Component {
public:
    // Hides the camera's picture within half a second, calls `shrink` while the picture is hidden, shows the picture
    // again, then calls `magnify`. Both functions can be empty.
    void StartFadeScene(std::function<void()> shrink, std::function<void()> magnify);

protected:
    struct Effect {
        const char *Shader, *Value;
        float Open, Closed, OpenAgain;
    };
    CameraFade(const Effect& look, float waitTime) : m_WaitTime(waitTime), m_Effect(look) {}
    float m_WaitTime; // seconds for which the picture stays hidden

private:
    const Effect m_Effect;
    Scope m_Fade{m_Scope};
};

class CameraRadiaBlur : public CameraFade { // blurs the picture towards its centre
public:
    CameraRadiaBlur() : CameraFade({"RadialBlur", "_Level", 0, 100, 1}, 0.5f) {}
};

class CameraTransition : public CameraFade { // covers the picture except for a circle that shrinks to nothing
public:
    CameraTransition() : CameraFade({"Circle", "_Radius", 1.5f, 0, 1.5f}, 0.5f) {}
    void Fields(Archive& a) override { a("m_WaitTime", m_WaitTime); }
};

}
