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

// Loads baked clips and keeps them until the program ends.
class AnimGPUComponent {
public:
    engine::Loading LoadAnimData(const std::string& modelName); // fires a success or failure event when finished
    const InstanceAnimationInfo* GetAnimData(const std::string& modelName) const; // null: not loaded
    // loads missing clips and waits; null: no file
    const InstanceAnimationInfo* GetOrLoad(const std::string& modelName);
    bool UnloadAnimData(const std::string& modelName); // keeps the bone texture; false: not loaded
    const AnimationTexture* GetAnimationTexture(const std::string& name) const;
    int FindAnimationTextureIndex(const std::string& name) const; // −1: not found
    std::span<const AnimationTexture* const> GetAnimationTextureList() const { return m_AnimTextureList; }

private:
    void AddModel(const std::string& modelName, const engine::Asset<BakedModel>& model);
    std::map<std::string, engine::Asset<BakedModel>> m_AnimaInfoDict;
    std::vector<engine::Asset<BakedModel>> m_Unloaded;      // removed models whose clips enemies may still play
    std::vector<const AnimationTexture*> m_AnimTextureList; // in the order in which the models were loaded
    engine::Scope m_Scope;
};

}
