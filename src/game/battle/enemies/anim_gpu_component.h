#pragma once
#include "engine/base/assets.h"
#include "engine/base/scope.h"
#include "game/battle/enemies/baked_clips.h"

#include <map>

namespace game {

struct AnimGPUDataLoadSuccessEvent {
    std::string ModelName, AssetName;
};
struct AnimGPUDataLoadFailureEvent {
    std::string ModelName, AssetName, ErrorMsg;
};

// The baked clips of all crowds' figures, kept for the run.
class AnimGPUComponent {
public:
    engine::Loading LoadAnimData(const std::string& modelName); // for a gate; the events tell the same
    const InstanceAnimationInfo* GetAnimData(const std::string& modelName) const; // none: not loaded
    const InstanceAnimationInfo* Fetch(const std::string& modelName); // loads them now when they are still to come
    bool UnloadAnimData(const std::string& modelName); // its picture of bones stays; false: it was not there
    const AnimationTexture* GetAnimationTexture(const std::string& name) const;
    int FindAnimationTextureIndex(const std::string& name) const; // −1: none
    std::span<const AnimationTexture* const> GetAnimationTextureList() const { return m_AnimTextureList; }

private:
    void Keep(const std::string& modelName, const engine::Asset<BakedModel>& model);
    std::map<std::string, engine::Asset<BakedModel>> m_AnimaInfoDict;
    std::vector<engine::Asset<BakedModel>> m_Unloaded;      // whoever plays their clips still does
    std::vector<const AnimationTexture*> m_AnimTextureList; // in the order of loading
    engine::Scope m_Scope;
};

}
