/*
 * Fades, copies or shatters scene objects. EffectFadeOut tweens one factor and hands each new
 * value to the Apply of a subclass, which writes it into materials or particles; Reset and FadeTo
 * stop the running tween first, so that two tweens never compete for the factor. EffectMotionGhost
 * instead builds still copies from mesh snapshots, and each copy has its own material and tween.
 * EffectCollisionPlay loads its models in OnCreate, throws them out as particles on contact and
 * hides the original meshes.
 */
#include "game/battle/combat/fade_outs.h"

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/queries.h"
#include "game/core/constants.h"

namespace game {

using engine::MeshRenderer;
using engine::ParticleSystem;
using engine::Renderer;
using engine::SceneObject;

void EffectFadeOut::Reset()
{
    m_Fading.Kill(); // else an unfinished fade continues when the object is shown again
    // Stored as well as applied, because the next FadeTo starts from this value.
    m_FadeFactor = 1;
    Apply(1);
}

// Starts from the current factor, so a new fade continues without a jump. If a fade is interrupted
// at 0.5, the next one runs from 0.5 to `to` in the full `seconds`.
void EffectFadeOut::FadeTo(float seconds, float to)
{
    m_Fading.Kill();
    m_Fading = engine::TweenTo(
        m_Scope, [this] { return m_FadeFactor; },
        [this](float share) {
            m_FadeFactor = share;
            Apply(share);
        },
        to, seconds);
}

// ---- Fade-out of all renderers

void EffectFadeOutEntity1::FadeOut(float seconds)
{
    // The check reads the shared material, but the change goes to the renderer's own one. The
    // shared material thus keeps the original shader, which Reset needs.
    Object().ForEachInChildren<Renderer>([](Renderer& renderer) {
        for (int slot = 0; slot < renderer.SlotCount(); ++slot) {
            if (renderer.SharedMaterial(slot) && renderer.SharedMaterial(slot)->Has("_IsFigure"))
                renderer.OwnMaterial(slot).SetShader("MyShader/Style_Transparent");
        }
    });
    EffectFadeOut::FadeOut(seconds);
}

void EffectFadeOutEntity1::Reset()
{
    // Takes the shaders from the shared materials, so no saved state is needed and a call without
    // an earlier FadeOut does no harm.
    Object().ForEachInChildren<Renderer>([](Renderer& renderer) {
        for (int slot = 0; slot < renderer.SlotCount(); ++slot) {
            if (renderer.SharedMaterial(slot))
                renderer.OwnMaterial(slot).SetShader(renderer.SharedMaterial(slot)->Shader());
        }
    });
    EffectFadeOut::Reset();
}

// Each call starts from the shared material's alpha, not from the last override, so factors do not
// pile up: an alpha of 0.8 gives 0.4 at share 0.5 and 0.8 again at share 1.
void EffectFadeOutEntity1::Apply(float share)
{
    static const Name alpha{"_FadeAlpha"};
    Object().ForEachInChildren<Renderer>([share](Renderer& renderer) { // multiplies the material's own alpha
        if (renderer.SharedMaterial())
            renderer.Override(alpha, share * renderer.SharedMaterial()->Get(alpha).Float());
    });
}

// ---- Fade-out of two materials

void EffectFadeOutEntity2::Init()
{
    m_ColorList.clear();
    // Both errors leave the list empty. Apply then changes nothing and calls Init again next time.
    if (!m_Renderer) return LogOnce(engine::Level::Error, "EffectFadeOutEntity2 上Render没赋值！");
    if (m_Renderer->SlotCount() < 2) return LogOnce(engine::Level::Error, "render 上的材质数量不对!");
    for (int slot = 0; slot < 2; ++slot)
        m_ColorList.push_back(m_Renderer->SharedMaterial(slot)->Get("_Color").Color());
}

void EffectFadeOutEntity2::Apply(float share)
{
    if (m_ColorList.empty()) Init();
    for (size_t slot = 0; slot < m_ColorList.size(); ++slot) {
        engine::Color color = m_ColorList[slot];
        // `color` is a copy, so the stored alpha stays the original: 0.6 becomes 0.3 at share 0.5
        // and returns to 0.6 at share 1.
        color.A *= share;
        m_Renderer->OwnMaterial(int(slot)).Set("_Color", color);
    }
}

// ---- Fade-out of particles

void EffectParticleFadeOut::Apply(float share)
{
    // The share runs from 1 to -1 here, because FadeOut of this class passes -1 as its end value.
    for (const auto& system : m_ParticleList) {
        if (system) system->Override("_DissolveInt", share);
    }
}

// ---- Fading copies of a moving figure

void EffectMotionGhost::OnLateStep(float elapsed)
{
    m_Remaining -= elapsed;
    // Outside CHAPTER mode the timer just keeps falling, so the first step after a change to that
    // mode can make a copy at once.
    if (m_Remaining > 0 || CurrentBattleMode() != BattleModeEnum::CHAPTER) return;
    // The overshoot is dropped: with an interval of 0.2 s and steps of 0.03 s, a copy appears
    // every 0.21 s.
    m_Remaining = Interval;
    // Copies destroy themselves after their fade. Without this the list would collect empty
    // references.
    std::erase_if(m_ImageList, [](const auto& image) { return !image; });
    CreateImage();
}

void EffectMotionGhost::CreateImage()
{
    // One material per copy, shared by all its poses: a single tween fades the whole figure and
    // leaves older copies alone.
    const engine::MaterialRef material = engine::Material::Make("MyShader/Monster_Ghost");
    material->Set("_Ramp", Color);
    SceneObject* image = nullptr;
    Object().ForEachInChildren<engine::SkinnedRenderer>([&](engine::SkinnedRenderer& skin) {
        engine::MeshRef pose = skin.Snapshot(); // copy of the figure's mesh in its current pose, in world space
        if (!pose) return;
        // The root is made with the first pose, so a figure without any pose leaves no empty
        // object behind.
        if (!image) image = &The<engine::World>().Make("GhostImange");
        auto& renderer = The<engine::World>().Make("Pose", image).Add<MeshRenderer>();
        renderer.SetMesh(std::move(pose));
        renderer.SetSharedMaterial(material);
    });
    if (!image) return;
    m_ImageList.push_back(image);
    // The start value is fixed, so alpha falls evenly from 0.5 to 0; with a FadeoutTime of 1 it is
    // 0.25 after half a second.
    engine::TweenTo(
        m_Scope, [] { return 0.5f; }, [material](float alpha) { material->Set("_ShadowAlpha", alpha); }, 0.f,
        FadeoutTime)
        .Ease(engine::Ease::Linear)
        .Then([image = Ref<SceneObject>(image)] {
            // ClearList may have destroyed the copy before its fade ended.
            if (image) image->Destroy();
        });
}

void EffectMotionGhost::ClearList()
{
    for (const auto& image : m_ImageList) {
        if (image) image->Destroy();
    }
    m_ImageList.clear();
}

// ---- Objects that break into pieces

void EffectCollisionPlay::OnCreate()
{
    for (const std::string& mesh : m_Meshs)
        m_Pieces.push_back(
            The<engine::Assets>().Load<engine::ModelData>("Assets/GameMain/Models/" + mesh + ".model"));
}

bool EffectCollisionPlay::IsBrokenBy(const engine::Collider& other) const
{
    // The sizes must match in number, because BreakApart uses the index of a piece for
    // m_SubObjSize too.
    return m_Ps && !m_Pieces.empty() && m_Pieces.size() == m_SubObjSize.size() &&
           other.Object().Tag() == Name(Constant::Player);
}

void EffectCollisionPlay::OnEnter(engine::Collider& other)
{
    if (!IsBrokenBy(other)) return;
    // Switched off before breaking, so that a second contact cannot break the object again.
    Object().Need<engine::Collider>().SetEnabled(false);
    if (auto* obstacle = Object().Get<engine::NavObstacle>()) obstacle->SetEnabled(false);
    const auto* hero = other.Object().Get<RoleBase>();
    if (!hero) return LogOnce(engine::Level::Warning, "未找到玩家节点上的RoleTest脚本");
    BreakApart(hero->Object().Position());
}

void EffectCollisionPlayTest::OnEnter(engine::Collider& other)
{
    if (!IsBrokenBy(other)) return;
    // Uses the position of the touching object itself, so no RoleBase is needed.
    BreakApart(other.Object().Position());
    Object().Need<engine::Collider>().SetEnabled(false);
}

void EffectCollisionPlay::BreakApart(Vec3 from)
{
    // Points from the hero to the object, so the pieces fly away from the hero. It is zero if both
    // stand on the same spot; the pieces then keep their default direction.
    const Vec3 offset = (Object().Position() - from).Horizontal();
    for (size_t i = 0; i < m_Pieces.size(); ++i) {
        SceneObject& piece = The<engine::World>().Make("Piece", &Object());
        piece.SetPosition(from + engine::Up * 0.4f);
        if (offset != Vec3{}) piece.SetForward(offset);
        auto& particles = piece.Add<ParticleSystem>();
        engine::ParticleSettings& settings = particles.Settings();
        // Copies all settings into the piece's own system. The changes below therefore do not
        // reach m_Ps or other pieces.
        settings = m_Ps->Settings();
        const auto meshes = The<engine::Meshes>().Get(m_Pieces[i]);
        if (!meshes.empty()) settings.Mesh = meshes.front();
        // Sizes below 1 count as 1, which also prevents a division by zero. Size 3 gives speed 7
        // and a spin of at most 191 either way; size 12 would give speed -2 and is raised to 1.
        const auto size = float(std::max(m_SubObjSize[i], 1));
        settings.Speed = std::clamp(10 - size, 1.f, 10.f);
        settings.Spin = The<engine::VisualRandom>().Float(-10, 10) / size * 57.3f;
        particles.Play();
    }
    // Only the mesh renderers go. The object must stay active, because the pieces are its children
    // and would disappear with it.
    Object().ForEachInChildren<MeshRenderer>([](MeshRenderer& renderer) { renderer.SetEnabled(false); });
}

}
