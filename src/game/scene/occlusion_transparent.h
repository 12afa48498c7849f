#pragma once
#include "engine/motion/particles.h"
#include "game/core/engine_names.h"

#include <vector>

namespace engine {
class Renderer;
}

namespace game {

// Component of the battle camera. Makes objects transparent while they hide the leader. Only objects on the layer
// "TransparentObj" are checked.
class OcclusionTransparent : public engine::Component {
public:
    void Fields(Archive& a) override { a("fadeInTime", m_FadeInTime); }
    void OnFrame(float elapsed) override;
    engine::SceneObject* TargetObject() const { return m_TargetObject.Get(); }

private:
    struct FadeParam {
        Ref<engine::Renderer> FadedRenderer;
        Ref<engine::ParticleSystem> InitialPS; // smoke or sparks of the object, stopped while it is transparent
        bool isTransparent = false;            // true: made transparent, because the object would hide the leader
        bool wasTransparent = false;           // value of isTransparent in the previous frame
        float currentFadeTime = 0;             // seconds since isTransparent last changed
    };
    void FindBlockers();
    void AddBlocker(engine::SceneObject& blocker);
    bool Fade(FadeParam& faded, float elapsed) const; // returns false when the object is fully visible again

    Ref<engine::SceneObject> m_TargetObject;
    std::vector<FadeParam> m_Faded;
    float m_FadeInTime = 1; // seconds until an object that hides the leader is transparent
};

}
