#pragma once
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/motion/timeline.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

#include <functional>

// What scenes can add to cutscenes and to the figures in them.
namespace game {

// Points the battle's camera at another object when the cutscene starts. Does not restore the former target.
class ClipControl : public engine::Component {
public:
    engine::SceneObject* FogPoint() const { return m_FogPoint.Get(); } // the camera's former target
    void Fields(Archive& a) override { a("lookTarget", m_LookTarget); }
    void OnCreate() override;
    void OnEnable() override;

private:
    engine::Tied<engine::SceneObject> m_LookTarget;
    Ref<engine::SceneObject> m_FogPoint;
};

// A film without haze. A marker may give it back: "RestFog".
class ClipFogSwitch : public engine::Component {
public:
    void OnEnable() override;
    bool OnCall(engine::Name operation, const engine::CallValues&) override;
};

// Dust of a scene that settles while the film of its ClipControl plays.
class FXTimeLineDisplay : public engine::Component {
public:
    void OnEnable() override;
};

// A double of a figure, hidden while the entrance cutscene plays. Key B plays the cutscene, for developers.
class TimeLineActiveControl : public engine::Component {
public:
    void Fields(Archive& a) override { a("m_Entrance", m_Entrance); }
    void OnEnable() override;
    void OnFrame(float realElapsed) override;

private:
    engine::Tied<engine::Timeline> m_Entrance;
};

class ClipCameraCullMask : public engine::Component { // a marker, "ShowAll": the main camera sees everybody
public:
    bool OnCall(engine::Name operation, const engine::CallValues&) override;
};

class ClipZombieAnim : public engine::Component { // no two of a crowd in a film move alike
public:
    void OnStart() override;
};

// An extra who strolls about until a hero runs into him.
class ClipNavPlay : public engine::Component {
public:
    void Fields(Archive& a) override { a("reDirTime", m_ReDirTime)("_hit", m_Hit); }
    void OnStep(float elapsed) override;
    void OnEnter(engine::Collider& other) override;

private:
    engine::Tied<engine::ParticleSystem> m_Hit;
    float m_ReDirTime = 3, m_Time = 0; // seconds
};

// A clock in the world that runs out.
class TimeControl : public engine::Component {
public:
    void Fields(Archive& a) override;
    void OnStart() override;

private:
    void Tick();
    int m_TotilTime = 60, m_Most = 0; // seconds
    Color m_WarningA{1, 0.78f, 0.23f, 1}, m_WarningB{0.94f, 0.31f, 0.24f, 1};
};

using AnimatorEvent = std::function<void(engine::Animator&)>; // what a signal of a film does to a figure

// A boss's introduction whose parts are put together by the scene.
class SetClipBinding : public engine::Component {
public:
    struct ClipBossInfo {
        engine::Tied<engine::Animator> animationCameraPoint, animationActor, signalBossAnim, signalPageAnim;
        engine::Tied<engine::SceneObject> activationActor, activationBackground, activationPage;
        void Fields(Archive& a);
    };
    void PlayBossBegin(std::function<void()> action); // once it has lasted its time

    void Fields(Archive& a) override { a("info", m_Info); }
    void OnStart() override;

private:
    ClipBossInfo m_Info;
    Scope m_Play{m_Scope};
};

}
