#pragma once
#include "engine/world/template.h"
#include "game/core/engine_names.h"

// Ways to change a scene behind the player's back. On a camera; idle ones cost nothing.
namespace game {

class CameraFade : public engine::Component {
public:
    // The picture closes within half a second, `shrink` runs behind it, it opens again, then `magnify`. Both may be
    // empty.
    void StartFadeScene(std::function<void()> shrink, std::function<void()> magnify);

protected:
    struct Look {
        const char *Shader, *Value;
        float Open, Closed, OpenAgain;
    };
    CameraFade(const Look& look, float waitTime) : m_WaitTime(waitTime), m_Look(look) {}
    float m_WaitTime; // seconds that it stays closed

private:
    const Look m_Look;
    Scope m_Fade{m_Scope};
};

class CameraRadiaBlur : public CameraFade { // all runs towards the middle
public:
    CameraRadiaBlur() : CameraFade({"RadialBlur", "_Level", 0, 100, 1}, 0.5f) {}
};

class CameraTransition : public CameraFade { // a circle closes
public:
    CameraTransition() : CameraFade({"Circle", "_Radius", 1.5f, 0, 1.5f}, 0.5f) {}
    void Fields(Archive& a) override { a("m_WaitTime", m_WaitTime); }
};

}
