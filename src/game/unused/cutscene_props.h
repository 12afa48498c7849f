#pragma once
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/motion/timeline.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

#include <functional>

// Components for cutscenes and for the figures in them.
namespace game {

// Points the battle's camera at another object when the cutscene starts. Does not restore the former target.
class ClipControl : public engine::Component {
public:
    engine::SceneObject* FogPoint() const { return m_FogPoint.Get(); } // not fog: camera target before the cutscene
    void Fields(Archive& a) override { a("lookTarget", m_LookTarget); }
    void OnCreate() override;
    void OnEnable() override;

private:
    engine::PathRef<engine::SceneObject> m_LookTarget;
    Ref<engine::SceneObject> m_FogPoint;
};

// Disables haze during a cutscene. The marker "RestFog" restores it.
class ClipFogSwitch : public engine::Component {
public:
    void OnEnable() override;
    bool OnCall(engine::Name operation, const engine::CallValues&) override;
};

// Stops the dust of a scene while the cutscene of its ClipControl plays.
class FXTimeLineDisplay : public engine::Component {
public:
    void OnEnable() override;
};

// For a copy of a figure: hides the copy while the entrance cutscene plays. Key B plays the cutscene, for developers.
class TimeLineActiveControl : public engine::Component {
public:
    void Fields(Archive& a) override { a("m_Entrance", m_Entrance); }
    void OnEnable() override;
    void OnFrame(float realElapsed) override;

private:
    engine::PathRef<engine::Timeline> m_Entrance;
};

// The marker "ShowAll" makes all layers visible to the main camera.
class ClipCameraCullMask : public engine::Component {
public:
    bool OnCall(engine::Name operation, const engine::CallValues&) override;
};

class ClipZombieAnim : public engine::Component { // gives the zombie of a cutscene a random mix of animations
public:
    void OnStart() override;
};

// A background figure that walks around until a hero touches it.
class ClipNavPlay : public engine::Component {
public:
    void Fields(Archive& a) override { a("reDirTime", m_ReDirTime)("_hit", m_Hit); }
    void OnStep(float elapsed) override;
    void OnEnter(engine::Collider& other) override;

private:
    engine::PathRef<engine::ParticleSystem> m_Hit;
    float m_ReDirTime = 3, m_Time = 0; // seconds between changes of direction; seconds since the last change
};

// A countdown that is shown in the scene.
class TimeControl : public engine::Component {
public:
    void Fields(Archive& a) override;
    void OnStart() override;

private:
    void Tick();
    int m_TotilTime = 60, m_TotalSeconds = 0; // remaining seconds; seconds at the start
    Color m_WarningA{1, 0.78f, 0.23f, 1}, m_WarningB{0.94f, 0.31f, 0.24f, 1};
};

using AnimatorEvent = std::function<void(engine::Animator&)>; // called with the figure when a cutscene sends a signal

// A boss's introduction. The scene assigns its animations, figures and sounds.
class SetClipBinding : public engine::Component {
public:
    struct ClipBossInfo {
        engine::PathRef<engine::Animator> animationCameraPoint, animationActor, signalBossAnim, signalPageAnim;
        engine::PathRef<engine::SceneObject> activationActor, activationBackground, activationPage;
        void Fields(Archive& a);
    };
    void PlayBossBegin(std::function<void()> action); // calls `action` when the introduction has ended

    void Fields(Archive& a) override { a("info", m_Info); }
    void OnStart() override;

private:
    ClipBossInfo m_Info;
    Scope m_Play{m_Scope};
};

}
