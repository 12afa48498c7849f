/*
 * Gives renderers their materials and puts meshes into a camera's draw list. Each slot pairs a
 * shared material with an optional own copy, and the own one wins; values set by Override stay
 * apart and are handed to the list with each part. OnCreate has to run first, because it fills
 * slot 0, which ActiveMaterial relies on. AddToDrawList then walks the model's parts, tests a
 * bounding sphere and marks the renderer visible; the part's index selects the slot.
 */
#include "engine/draw/renderer.h"

#include "engine/base/clock.h"
#include "engine/base/fields.h"
#include "engine/draw/drawing.h"
#include "engine/motion/animator.h"

namespace engine {

void Renderer::OnCreate()
{
    if (!m_Slots.empty()) return;
    // A subclass names its shader through the virtual call; "Picture" steps in when that yields no
    // material.
    MaterialRef material = Material::Make(DefaultShader());
    SetSharedMaterial(material ? material : Material::Make("Picture"));
}

void Renderer::OnEnable() { The<Drawing>().Add(*this); }
void Renderer::OnDisable() { The<Drawing>().Remove(*this); }

void Renderer::OnReset()
{
    m_Overrides.Clear();
    // References from OwnMaterial must not be used after this; the next call copies the shared
    // material afresh.
    for (Slot& slot : m_Slots) slot.Own = nullptr;
}

const MaterialRef& Renderer::SharedMaterial(int slot) const
{
    // Gives the returned reference something to bind to when the slot does not exist.
    static const MaterialRef none;
    return slot >= 0 && slot < SlotCount() ? m_Slots[size_t(slot)].Shared : none;
}

void Renderer::SetSharedMaterial(MaterialRef material, int slot)
{
    if (slot < 0) return;
    if (!material && slot < SlotCount()) return; // the shader is missing: keep the current material
    if (!material) material = m_Slots.empty() ? Material::Make("Scenery") : m_Slots.front().Shared;
    // Gaps copy the first slot: with one slot, a call for slot 3 makes four, and 1 and 2 equal 0.
    if (slot >= SlotCount()) m_Slots.resize(size_t(slot) + 1, m_Slots.empty() ? Slot{} : m_Slots.front());
    // Clears the own copy too, which would otherwise go on hiding the new material.
    m_Slots[size_t(slot)] = {std::move(material), nullptr};
}

Material& Renderer::OwnMaterial(int slot)
{
    if (slot < 0 || slot >= SlotCount()) Fail("{0} has no material {1}", Object().Path(), slot);
    Slot& its = m_Slots[size_t(slot)];
    if (!its.Own) its.Own = its.Shared->Copy();
    return *its.Own;
}

const Material& Renderer::ActiveMaterial(int slot) const
{
    // Parts beyond the last slot share its material: with two slots, part 5 uses slot 1. An empty
    // list would break the clamp.
    const Slot& its = m_Slots[size_t(std::clamp(slot, 0, SlotCount() - 1))];
    return its.Own ? *its.Own : *its.Shared;
}

const Value& Renderer::ActiveValue(Name property) const
{
    const Value* value = m_Overrides.Find(property);
    return value ? *value : ActiveMaterial().Get(property);
}

Color Renderer::Tint() const
{
    static const Name colors[] = {"_Color", "_MainColor"}, fade{"_FadeAlpha"};
    Color tint;
    for (const Name name : colors) {
        // Skips a property the material lacks, even if an override sets it.
        if (ActiveMaterial().Has(name) || ActiveMaterial().OwnValues().Find(name))
            tint = tint * ActiveValue(name).Color();
    }
    if (ActiveMaterial().Has(fade)) tint.A *= Clamp01(ActiveValue(fade).Float());
    return tint;
}

void Renderer::MarkVisible() const { m_VisibleFrame = The<Clock>().FrameCount(); }
// Marked in frame 10, it stays true in frame 11 and turns false in 12; the start value -2 is false
// in frame 0.
bool Renderer::WasVisible() const { return m_VisibleFrame >= The<Clock>().FrameCount() - 1; }

void MeshRenderer::Fields(Archive& a) { a("model", m_ModelName)("shader", m_Shader); }

void MeshRenderer::OnCreate()
{
    Renderer::OnCreate();
    if (!m_ModelName.empty()) SetModel(m_ModelName);
}

void MeshRenderer::SetModel(const std::string& name)
{
    m_ModelName = name;
    m_Mesh = nullptr;
    m_Model = {};
    const std::string asset = "Assets/GameMain/Models/" + name + ".model";
    // Without a display the model is not loaded, to save time: loading the lobby's map alone takes longer than the
    // rest of the start. A missing file is still reported.
    if (HasDisplay() || !The<Assets>().Has(asset)) m_Model = The<Assets>().Load<ModelData>(asset);
}

void MeshRenderer::SetMesh(MeshRef mesh)
{
    m_Mesh = std::move(mesh);
    m_Model = {};
}

std::span<const MeshRef> MeshRenderer::Parts() const
{
    // The span points at the member, so it is valid only until the mesh changes.
    if (m_Mesh) return {&m_Mesh, 1};
    return The<Meshes>().Get(m_Model);
}

void MeshRenderer::AddToDrawList(DrawList& list)
{
    const Matrix transform = Object().ToWorld();
    const Vec3 scale = Abs(Object().Scale());
    // The largest axis keeps the sphere around a stretched mesh: scale (1, 3, 0.5) gives 3.
    const float size = std::max({scale.X, scale.Y, scale.Z});
    int slot = 0;
    for (const MeshRef& part : Parts()) {
        if (list.Sees(transform.TransformPoint(part->Centre()), part->Radius() * size)) {
            list.Add(*part, ActiveMaterial(slot), Overrides(), transform);
            MarkVisible();
        }
        // Counts hidden parts too, or later ones would get the wrong material.
        ++slot;
    }
}

void SkinnedRenderer::Fields(Archive& a) { a("outline", m_Outline)("shader", m_Shader); }

void SkinnedRenderer::OnCreate()
{
    Renderer::OnCreate();
    static const Name outline{"_Outline"};
    // Changes the shared material, so other renderers that hold it get this width too.
    m_Slots.front().Shared->Set(outline, m_Outline);
}

Animator* SkinnedRenderer::FindAnimator() const
{
    if (!m_Animator) m_Animator = Object().FindInParents<Animator>();
    return m_Animator.Get();
}

namespace {
const Asset<ModelData>* ModelOf(const Animator* animator) { return animator ? &animator->ModelAsset() : nullptr; }
}

float SkinnedRenderer::Radius() const
{
    const auto* model = ModelOf(FindAnimator());
    float radius = 0;
    if (model) {
        for (const MeshRef& part : The<Meshes>().Get(*model)) radius = std::max(radius, part->Radius());
    }
    return radius;
}

void SkinnedRenderer::AddToDrawList(DrawList& list)
{
    const Animator* animator = FindAnimator();
    const auto* model = ModelOf(animator);
    if (!model || animator->SkinMatrices().empty()) return;
    const Matrix transform = animator->Object().ToWorld();
    const float size = animator->Object().Scale().Y;
    int slot = 0;
    for (const MeshRef& part : The<Meshes>().Get(*model)) {
        // Moving arms can leave the bounds of the rest pose, so use a larger radius.
        if (list.Sees(transform.TransformPoint(part->Centre()), part->Radius() * size * 1.5f + 0.3f)) {
            list.Add(*part, ActiveMaterial(slot), Overrides(), transform, animator->SkinMatrices());
            MarkVisible();
        }
        ++slot;
    }
}

MeshRef SkinnedRenderer::Snapshot() const
{
    const Animator* animator = FindAnimator();
    const auto* model = ModelOf(animator);
    if (!model || !*model || animator->SkinMatrices().empty()) return nullptr;
    const Matrix transform = animator->Object().ToWorld();
    const std::span<const Matrix> skin = animator->SkinMatrices();
    auto posed = std::make_shared<MeshData>();
    for (const MeshData& mesh : (*model)->Meshes) {
        // Corner numbers restart in each mesh: after 100 vertices, corner 5 becomes 105.
        const auto first = uint32_t(posed->Vertices.size());
        for (MeshVertex vertex : mesh.Vertices) {
            Vec3 at, normal;
            for (size_t i = 0; i < 4; ++i) {
                if (vertex.Weights[i] == 0 || vertex.Bones[i] >= skin.size()) continue;
                // Weights are stored in 255ths: 51 gives 0.2.
                const float weight = float(vertex.Weights[i]) / 255;
                at += skin[vertex.Bones[i]].TransformPoint(vertex.Position) * weight;
                normal += skin[vertex.Bones[i]].TransformDirection(vertex.Normal) * weight;
            }
            vertex.Position = transform.TransformPoint(at);
            // Blending and scale change the length, so the normal is made a unit vector again.
            vertex.Normal = Normalize(transform.TransformDirection(normal));
            posed->Vertices.push_back(vertex);
        }
        for (const uint32_t corner : mesh.Triangles) posed->Triangles.push_back(first + corner);
    }
    return std::make_shared<Mesh>(std::move(posed));
}

void Light::Fields(Archive& a)
{
    a("kind", m_Kind)("colour", m_Color)("intensity", m_Intensity)("range", m_Range)("shadow", m_Shadow);
}
void Light::OnEnable() { The<Drawing>().Add(*this); }
void Light::OnDisable() { The<Drawing>().Remove(*this); }

}
