#pragma once
#include "engine/draw/renderer.h"
#include "engine/motion/particles.h"
#include "engine/motion/tween.h"
#include "engine/world/template.h"
#include "game/battle/combat/effects.h"
#include "game/core/engine_names.h"

// Components that fade out an object, leave fading copies of it behind, or break it into pieces.
namespace game {

// Base class of components that fade out an object: a visibility factor falls from 1 to 0. Reset makes the object
// fully visible at once.
class EffectFadeOut : public engine::Component, public IEffectFadeOut {
public:
    void Reset() override;
    void FadeOut(float seconds) override { FadeTo(seconds, 0); }

protected:
    void FadeTo(float seconds, float to);
    virtual void Apply(float share) = 0;

private:
    engine::Tween m_Fading;
    float m_FadeFactor = 1;
};

// Fades out all renderers on and below its object. Figures get a transparent shader for this.
class EffectFadeOutEntity1 : public EffectFadeOut {
public:
    void FadeOut(float seconds) override;
    void Reset() override;

private:
    void Apply(float share) override;
};

// Fades out the first two materials of a renderer by changing their colours.
class EffectFadeOutEntity2 : public EffectFadeOut {
public:
    void Init(); // reads the materials; the first FadeOut or Reset calls it
    void Fields(Archive& a) override { a("m_Renderer", m_Renderer); }

private:
    void Apply(float share) override;
    engine::PathRef<engine::MeshRenderer> m_Renderer;
    std::vector<engine::Color> m_ColorList; // original colours of the materials; empty: not read yet
};

// Fades out particles with a dissolve effect.
class EffectParticleFadeOut : public EffectFadeOut {
public:
    void Fields(Archive& a) override { a("m_ParticleList", m_ParticleList); }
    void FadeOut(float seconds) override { FadeTo(seconds, -1); }

private:
    void Apply(float share) override;
    std::vector<engine::PathRef<engine::ParticleSystem>> m_ParticleList;
};

// While enabled, leaves fading copies of a figure behind it. Shows that the figure moves very fast.
class EffectMotionGhost : public engine::Component {
public:
    void ClearList();
    void Fields(Archive& a) override { a("Interval", Interval)("FadeoutTime", FadeoutTime)("Colour", Color); }
    void OnEnable() override { m_Remaining = 0.3f; }
    void OnLateStep(float elapsed) override;
    void OnDisable() override { ClearList(); } // also called when the object with this component is hidden

private:
    void CreateImage();
    float Interval = 0.2f, FadeoutTime = 1; // seconds between two copies; seconds that a copy takes to fade out
    engine::Color Color{0, 0, 1, 1};
    float m_Remaining = 0.3f;
    std::vector<Ref<engine::SceneObject>> m_ImageList;
};

// An object in the scene that breaks into pieces when a hero walks into it.
class EffectCollisionPlay : public engine::Component {
public:
    void Fields(Archive& a) override { a("ps", m_Ps)("meshs", m_Meshs)("subObjSize", m_SubObjSize); }
    void OnCreate() override;
    void OnEnter(engine::Collider& other) override;

protected:
    // Returns true if `other` has the heroes' tag and this component has particle settings, pieces and their sizes.
    bool IsBrokenBy(const engine::Collider& other) const;
    void BreakApart(Vec3 from);

private:
    engine::PathRef<engine::ParticleSystem> m_Ps; // particle settings for the pieces of the broken object
    std::vector<std::string> m_Meshs;             // names of models, one per piece
    std::vector<engine::Asset<engine::ModelData>> m_Pieces;
    std::vector<int> m_SubObjSize; // one size per piece of the broken object; larger pieces fly slower
};

// Like EffectCollisionPlay, but breaks when anything with the heroes' tag touches it. For scenes without navigation.
class EffectCollisionPlayTest : public EffectCollisionPlay {
public:
    void OnEnter(engine::Collider& other) override;
};

}
