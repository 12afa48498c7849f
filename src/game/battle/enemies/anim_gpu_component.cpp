/*
 * Keeps baked models by name, together with a list of their bone textures in which a texture's
 * position serves as its index. LoadAnimData loads in the background and reports the result by
 * event, while GetOrLoad waits for the file; both register the model through AddModel. Unloading
 * takes a model out of the name table but keeps its data, so pointers to its clips and texture
 * remain valid.
 */
#include "game/battle/enemies/anim_gpu_component.h"

#include "game/core/asset_names.h"

#include <algorithm>

namespace game {

engine::Loading AnimGPUComponent::LoadAnimData(const std::string& modelName)
{
    const std::string asset = AssetUtility::GetAnimGpuBakedData(modelName);
    const auto model = engine::The<engine::Assets>().Load<BakedModel>(asset);
    // The names are captured by value, because the callback can run after this method has
    // returned.
    m_Scope.When(model, [this, modelName, asset](const engine::Asset<BakedModel>& loaded) {
        if (loaded) {
            AddModel(modelName, loaded);
            engine::Fire(AnimGPUDataLoadSuccessEvent{modelName, asset});
        } else { // loading failed: the battle continues without this model
            engine::Fire(AnimGPUDataLoadFailureEvent{modelName, asset, loaded.Reason()});
        }
    });
    return model;
}

void AnimGPUComponent::AddModel(const std::string& modelName, const engine::Asset<BakedModel>& model)
{
    // A name that is already in the table changes nothing, so two overlapping loads of a model do
    // not list its texture twice.
    if (m_AnimaInfoDict.emplace(modelName, model).second) m_AnimTextureList.push_back(&model->Texture);
}

const InstanceAnimationInfo* AnimGPUComponent::GetAnimData(const std::string& modelName) const
{
    const auto found = m_AnimaInfoDict.find(modelName);
    return found == m_AnimaInfoDict.end() ? nullptr : &found->second->Clips;
}

const InstanceAnimationInfo* AnimGPUComponent::GetOrLoad(const std::string& modelName)
{
    const std::string asset = AssetUtility::GetAnimGpuBakedData(modelName);
    auto& assets = engine::The<engine::Assets>();
    if (!GetAnimData(modelName) && assets.Has(asset)) {
        // A failed load adds nothing, and the lookup below then returns null.
        if (const auto model = assets.LoadNow<BakedModel>(asset)) AddModel(modelName, model);
    }
    return GetAnimData(modelName);
}

bool AnimGPUComponent::UnloadAnimData(const std::string& modelName)
{
    const auto found = m_AnimaInfoDict.find(modelName);
    if (found == m_AnimaInfoDict.end()) return false;
    // m_AnimTextureList holds plain pointers into the model, so the asset must be kept before its
    // entry is erased.
    m_Unloaded.push_back(std::move(found->second));
    m_AnimaInfoDict.erase(found);
    return true;
}

int AnimGPUComponent::FindAnimationTextureIndex(const std::string& name) const
{
    const auto& list = m_AnimTextureList;
    // Textures are only ever appended to the list, so an index that was found once stays valid.
    const auto found =
        std::find_if(list.begin(), list.end(), [&](const auto* texture) { return texture->name == name; });
    return found == list.end() ? -1 : int(found - list.begin());
}

const AnimationTexture* AnimGPUComponent::GetAnimationTexture(const std::string& name) const
{
    const int index = FindAnimationTextureIndex(name);
    return index < 0 ? nullptr : m_AnimTextureList[size_t(index)];
}

}
