/*
 * Connects scene objects to cutscenes. Most components subscribe to a Timeline's start or stop in
 * OnEnable, passing m_Scope, and then switch a camera target, haze, dust or a renderer when it
 * plays. Others react to markers: OnCall returns true only for the operation it knows.
 * SetClipBinding fills the tracks and signals of its own Timeline in OnStart, which has to happen
 * before PlayBossBegin for the assigned figures to take part. The remaining components animate
 * background figures and a countdown.
 */
#include "game/unused/cutscene_props.h"

#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/draw/material.h"
#include "engine/draw/renderer.h"
#include "engine/input/input.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"
#include "game/scene/camera_moves.h"
#include "game/scene/style_scenes_setting.h"
#include "game/scene/vcam.h"

namespace game {

using namespace engine;

void ClipControl::OnCreate()
{
    // Saved at creation, before the callback set up in OnEnable can replace the camera's target.
    if (const auto* point = The<World>().First<LookatPoint>()) m_FogPoint = point->FollowTarget();
}

void ClipControl::OnEnable()
{
    Object().Need<Timeline>().WhenPlayed(m_Scope, [this] {
        if (auto* point = The<World>().First<LookatPoint>()) point->SetFollowTarget(m_LookTarget.Get());
    });
}

void ClipFogSwitch::OnEnable()
{
    Object().Need<Timeline>().WhenPlayed(m_Scope, [] { The<Shaders>().Switch("STYLEFOG_ON", false); });
}

bool ClipFogSwitch::OnCall(Name operation, const CallValues&)
{
    static const Name rest = "RestFog";
    if (operation != rest) return false;
    const auto* setting = The<World>().First<StyleScenesSetting>();
    // Haze returns only if the current style uses it, so a style without haze stays clear after
    // the cutscene.
    if (setting && setting->CurrStyle() && setting->CurrStyle()->isFog) The<Shaders>().Switch("STYLEFOG_ON", true);
    return true;
}

void FXTimeLineDisplay::OnEnable()
{
    auto* control = The<World>().First<ClipControl>();
    if (!control) return;
    auto& cutscene = control->Object().Need<Timeline>();
    auto& dust = Object().Need<ParticleSystem>();
    cutscene.WhenPlayed(m_Scope, [&dust] { dust.Stop(); });
    cutscene.WhenStopped(m_Scope, [&dust] { dust.Play(); });
}

void TimeLineActiveControl::OnEnable()
{
    if (!m_Entrance) return;
    auto& double_ = Object().Need<Renderer>();
    m_Entrance->WhenPlayed(m_Scope, [&double_] { double_.SetEnabled(false); });
    m_Entrance->WhenStopped(m_Scope, [&double_] { double_.SetEnabled(true); });
}

void TimeLineActiveControl::OnFrame(float)
{
    if (m_Entrance && The<Input>().WasKeyPressed(KeyCode::B)) m_Entrance->Play();
}

bool ClipCameraCullMask::OnCall(Name operation, const CallValues&)
{
    static const Name showAll = "ShowAll";
    if (operation != showAll) return false;
    // The mask is inverted: the main camera gets every layer except these two.
    if (Camera* main = Camera::Main()) main->SetLayers(~Layers("TrackLayer", "DecalLayer"));
    return true;
}

void ClipZombieAnim::OnStart()
{
    if (auto* animator = Object().FindInChildren<Animator>()) animator->Set("Blend", The<VisualRandom>().Float(0, 1));
}

void ClipNavPlay::OnStep(float elapsed)
{
    m_Time += elapsed;
    if (m_Time < m_ReDirTime) return;
    m_Time = 0;
    const Vec2 direction = The<VisualRandom>().InCircle();
    // The circle's Y becomes the world's Z, so the destination keeps the figure's present height.
    // The first one is chosen only after m_ReDirTime seconds.
    Object().Need<NavAgent>().SetDestination(Object().Position() + Vec3{direction.X, 0, direction.Y});
}

void ClipNavPlay::OnEnter(Collider& other)
{
    if (!IsTeamHero(other)) return;
    if (m_Hit) m_Hit->Play();
    if (auto* figure = Object().FindInChildren<SkinnedRenderer>()) figure->SetEnabled(false);
}

void TimeControl::Fields(Archive& a) { a("totilTime", m_TotilTime)("warningA", m_WarningA)("warningB", m_WarningB); }

void TimeControl::OnStart()
{
    // Must come before the first Tick, which already lowers m_TotilTime; Tick needs the full time
    // for its colour ratio.
    m_TotalSeconds = m_TotilTime;
    Tick();
    m_Scope.Every(1, [this] { Tick(); });
}

void TimeControl::Tick()
{
    if (m_TotilTime <= 0) return;
    --m_TotilTime;
    auto& text = Object().Need<Text3D>();
    // Hours, minutes and seconds: 3725 gives 01'02'05.
    text.SetText(Format("{0:00}'{1:00}'{2:00}", m_TotilTime / 3600, m_TotilTime / 60 % 60, m_TotilTime % 60));
    // m_TotalSeconds cannot be 0 here, because the check above lets only a positive countdown
    // through. With 60 seconds, m_WarningA applies from 29 and m_WarningB from 17.
    const float remaining = float(m_TotilTime) / float(m_TotalSeconds);
    if (remaining < 0.5f) text.SetColor(remaining < 0.3f ? m_WarningB : m_WarningA);
}

void SetClipBinding::ClipBossInfo::Fields(Archive& a)
{
    a("animationCameraPoint", animationCameraPoint)("animationActor", animationActor);
    a("signalBossAnim", signalBossAnim)("signalPageAnim", signalPageAnim);
    a("activationActor", activationActor)("activationBackground", activationBackground);
    a("activationPage", activationPage);
}

void SetClipBinding::OnStart()
{
    auto& cutscene = Object().Need<Timeline>();
    const auto bind = [&cutscene](const char* track, const auto& object) {
        // A component reference is bound through the object that carries it, a SceneObject
        // reference directly. An empty component reference binds null.
        if constexpr (requires { object->Object(); })
            cutscene.Bind(track, object ? &object->Object() : nullptr);
        else
            cutscene.Bind(track, object.Get());
    };
    bind("AnimationCameraPoint", m_Info.animationCameraPoint);
    bind("ActivationActor", m_Info.activationActor);
    bind("AnimationActor", m_Info.animationActor);
    bind("ActivationBackground", m_Info.activationBackground);
    bind("ActivationPage", m_Info.activationPage);
    const AnimatorEvent begins = [](Animator& object) { object.Set("Begin", 1); };
    const auto connect = [&](const char* signal, const engine::PathRef<Animator>& object) {
        // `object` refers to a member of m_Info, so it stays valid as long as this component and
        // is checked when the signal arrives. `begins` is a local and must be copied.
        cutscene.OnSignal(m_Scope, signal, [&object, begins] {
            if (object) begins(*object);
        });
    };
    connect("bossAnim", m_Info.signalBossAnim);
    connect("pageAnim", m_Info.signalPageAnim);
}

void SetClipBinding::PlayBossBegin(std::function<void()> action)
{
    auto& cutscene = Object().Need<Timeline>();
    cutscene.Play();
    m_Play.Begin();
    // The end is a delay of the Timeline's duration, not its stop event, so `action` does not
    // depend on the Timeline reporting a stop.
    m_Play.After(cutscene.Duration(), std::move(action));
}

}
