#pragma once
#include "engine/draw/renderer.h"
#include "engine/motion/particles.h"
#include "engine/motion/tween.h"
#include "engine/world/template.h"
#include "game/battle/combat/effects.h"
#include "game/core/engine_names.h"

// What vanishes slowly, leaves ghosts of itself, or bursts into pieces.
namespace game {

// A share of visibility that sinks from 1; Reset shows all again at once.
class EffectFadeOut : public engine::Component, public IEffectFadeOut {
public:
    void Reset() override;
    void FadeOut(float seconds) override { Sink(seconds, 0); }

protected:
    void Sink(float seconds, float to);
    virtual void Apply(float share) = 0;

private:
    engine::Tween m_Sinking;
    float m_FadeFactor = 1;
};

// All that is drawn on and below its object, through a transparent look.
class EffectFadeOutEntity1 : public EffectFadeOut {
public:
    void FadeOut(float seconds) override;
    void Reset() override;

private:
    void Apply(float share) override;
};

// Fades the first two materials of a renderer through their colours.
class EffectFadeOutEntity2 : public EffectFadeOut {
public:
    void Init(); // reads the materials; the first FadeOut or Reset calls it
    void Fields(Archive& a) override { a("m_Renderer", m_Renderer); }

private:
    void Apply(float share) override;
    engine::Tied<engine::MeshRenderer> m_Renderer;
    std::vector<engine::Color> m_ColorList; // empty: not read yet
};

// Particles dissolve.
class EffectParticleFadeOut : public EffectFadeOut {
public:
    void Fields(Archive& a) override { a("m_ParticleList", m_ParticleList); }
    void FadeOut(float seconds) override { Sink(seconds, -1); }

private:
    void Apply(float share) override;
    std::vector<engine::Tied<engine::ParticleSystem>> m_ParticleList;
};

// While it is on, its figure leaves pictures of itself behind: somebody is faster than the eye.
class EffectMotionGhost : public engine::Component {
public:
    void ClearList();
    void Fields(Archive& a) override { a("Interval", Interval)("FadeoutTime", FadeoutTime)("Colour", Colour); }
    void OnEnable() override { m_Left = 0.3f; }
    void OnLate(float elapsed) override;
    void OnDisable() override { ClearList(); } // also when its figure goes

private:
    void CreateImage();
    float Interval = 0.2f, FadeoutTime = 1; // seconds
    engine::Color Colour{0, 0, 1, 1};
    float m_Left = 0.3f;
    std::vector<Ref<engine::SceneObject>> m_ImageList;
};

// A thing of the scene that bursts when a hero walks into it.
class EffectCollisionPlay : public engine::Component {
public:
    void Fields(Archive& a) override { a("ps", m_Ps)("meshs", m_Meshs)("subObjSize", m_SubObjSize); }
    void OnCreate() override;
    void OnEnter(engine::Collider& other) override;

protected:
    bool Breaks(const engine::Collider& other) const; // for whom, and has it pieces at all
    void Burst(Vec3 from);

private:
    engine::Tied<engine::ParticleSystem> m_Ps; // of one piece
    std::vector<std::string> m_Meshs;          // models
    std::vector<engine::Asset<engine::ModelData>> m_Pieces;
    std::vector<int> m_SubObjSize; // the larger, the slower
};

// The same for anybody who bears the heroes' tag, on a ground without paths.
class EffectCollisionPlayTest : public EffectCollisionPlay {
public:
    void OnEnter(engine::Collider& other) override;
};

}
