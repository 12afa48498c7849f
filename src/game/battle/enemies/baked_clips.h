#pragma once
#include "engine/motion/model.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Animation clips of crowd enemies, baked into textures: each frame has a matrix for every bone.
namespace game {

struct AnimationEvent {
    std::string function, stringParameter, objectParameter;
    int intParameter = 0;
    float floatParameter = 0, time = 0; // time: seconds from the clip's start
};

enum class WrapMode { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };

struct AnimationInfo {
    std::string animationName;
    int animationNameHash = 0; // calculated from the name, not stored
    int animationIndex = 0;    // index of the clip's first frame in the texture, not of the clip
    int textureIndex = 0, totalFrame = 0, fps = 0;
    bool rootMotion = false;
    WrapMode wrapMode = WrapMode::Default;
    std::vector<engine::Vec3> velocity, angularVelocity; // one value per frame; empty without root motion
    std::vector<AnimationEvent> eventList;
    float Seconds() const { return fps > 0 ? float(totalFrame) / float(fps) : 0; }
};

struct ExtraBoneInfo {
    std::vector<std::string> extraBone;
    std::vector<std::array<float, 16>> extraBindPose; // 4 × 4 matrices, column by column
};

struct InstanceAnimationInfo {
    std::vector<AnimationInfo> listAniInfo; // sorted by animationNameHash
    std::optional<ExtraBoneInfo> extraBoneInfo;
};

struct BoneTexture {
    int Width = 0, Height = 0;
    std::string Texels; // a texel is 4 half floats; 3 texels are the rows of a bone matrix
};

struct AnimationTexture {
    std::string name; // name of the model
    std::vector<BoneTexture> boneTexture;
    int blockWidth = 0, blockHeight = 0; // size of one frame in texels
};

struct BakedModel {
    InstanceAnimationInfo Clips;
    AnimationTexture Texture;
    static std::shared_ptr<BakedModel> Read(const std::string& name, std::string_view bytes); // called by Assets
};

int AnimationNameHash(std::string_view name);
BakedModel ParseBytesData(const std::string& name, std::string_view bytes); // throws if the data is invalid
std::string WriteBytesData(const BakedModel& model);

// Called by the packer. Clips with identical motion share their frames.
BakedModel BakeClips(const engine::ModelData& model, const std::string& name);

// Position of the first texel of frame f, bone b: x = (f mod 84) × 12 + (b mod 4) × 3, y = (f div 84) × 6 + b div 4.
inline constexpr int BakedFramesPerSecond = 30, BakedFramesInRow = 84, BakedBlockWidth = 12, BakedBlockHeight = 6;
inline constexpr int MaxBakedBones = BakedBlockWidth / 3 * BakedBlockHeight;

}
