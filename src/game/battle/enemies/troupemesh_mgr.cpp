/*
 * Collects the enabled figures before each frame and draws them in crowds. DrawInstances empties
 * the lists of all groups, skips figures that are hidden or out of view, and writes one instance
 * for each other figure into the group that GroupOf finds or creates. Then it draws each filled
 * list, separately for each level of detail. Groups are kept between frames, so models and bone
 * textures are set up once.
 */
#include "game/battle/enemies/troupemesh_mgr.h"

#include "engine/base/clock.h"
#include "game/battle/enemies/anim_gpu_component.h"

#include <algorithm>

namespace game {

using engine::The;

TroupemeshMgr::TroupemeshMgr()
{
    if (engine::HasDisplay()) The<engine::Drawing>().BeforeFrame(m_Scope, [this] { DrawInstances(); });
}

// The returned pointer is valid only until the next call, because a new group can move the others
// in memory. Returns null without bone textures; nothing is stored then, so the next frame tries
// again.
TroupemeshMgr::Group* TroupemeshMgr::GroupOf(const Troupemesh& figure)
{
    // The index is -1 before the first clip; 0 keeps it valid for boneTexture.
    const int textureIndex = std::max(figure.ShownPlayer().aniTextureIndex, 0), layer = figure.Object().Layer();
    for (Group& group : m_Groups) {
        if (group.TextureIndex == textureIndex && group.Layer == layer && group.Prototype == figure.Prototype())
            return &group;
    }
    const AnimationTexture* bones = The<AnimGPUComponent>().GetAnimationTexture(figure.Prototype());
    if (!bones) return nullptr;
    Group group{figure.Prototype(), textureIndex, layer, {}, engine::Material::Make("Figure"), {}};
    group.Model =
        The<engine::Assets>().LoadNow<engine::ModelData>("Assets/GameMain/Models/" + group.Prototype + ".model");
    const BoneTexture& texels = bones->boneTexture[size_t(textureIndex)];
    group.Material->Set("_boneTexture",
                        std::make_shared<engine::Texture>(texels.Width, texels.Height, engine::PixelFormat::Float,
                                                          texels.Texels.data(), engine::Filter::Nearest));
    m_Groups.push_back(std::move(group));
    return &m_Groups.back();
}

void TroupemeshMgr::DrawInstances()
{
    for (Group& group : m_Groups) {
        for (auto& level : group.Instances) level.clear();
    }
    const engine::Camera* camera = engine::Camera::Main();
    for (Troupemesh* figure : m_Instances) {
        const engine::SceneObject& object = figure->Object();
        if (!figure->visible || !figure->ShownPlayer().IsPlaying()) continue;
        if (camera && !camera->Sees(object.Position() + engine::Up, 2.5f * object.Scale().Y)) continue;
        Group* group = GroupOf(*figure);
        if (!group) continue;
        // Runs after the view test, so the timer for the level of detail stands still while a
        // figure is out of view.
        if (camera) figure->UpdateLod(camera->Object().Position(), The<engine::Clock>().RealElapsed());
        // lodLevel is 0 to 2 and is used as an array index, so LevelCount must be at least 3.
        engine::CrowdInstance& instance = group->Instances[figure->lodLevel].emplace_back();
        instance.SetTransform(object.ToWorld());
        instance.Frame = figure->ShownPlayer().FrameIndex();
        instance.PreviousFrame = figure->ShownPlayer().PreFrameIndex();
        instance.Blend = figure->ShownPlayer().transitionProgress;
        instance.Frozen = float(figure->frozenColIndex);
        instance.BloodPattern = figure->bloodPosIndex + float(figure->isFallen);
        // One number carries two effects: a flash of 0.5 gives -0.35 and replaces ledSpeedIndex
        // until the flash is over.
        instance.Glow = figure->flash > 0 ? -0.7f * figure->flash : figure->ledSpeedIndex;
        instance.Variant = float(figure->variantIndex);
        instance.Index = float(figure->varArrayIndex);
    }
    for (const Group& group : m_Groups) {
        for (int level = 0; level < engine::Meshes::LevelCount; ++level) {
            if (group.Instances[level].empty()) continue;
            for (const engine::MeshRef& mesh : The<engine::Meshes>().Get(group.Model, level))
                engine::DrawCrowd(mesh, group.Material, group.Instances[level], group.Layer);
        }
    }
}

}
