#pragma once
#include "engine/motion/model.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Clips of a crowd's figure, baked into pictures of bones: each frame holds a matrix for every bone.
namespace game {

struct AnimationEvent {
    std::string function, stringParameter, objectParameter;
    int intParameter = 0;
    float floatParameter = 0, time = 0; // seconds from the clip's start
};

enum class WrapMode { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };

struct AnimationInfo {
    std::string animationName;
    int animationNameHash = 0; // not stored
    int animationIndex = 0;    // its first frame in the picture
    int textureIndex = 0, totalFrame = 0, fps = 0;
    bool rootMotion = false;
    WrapMode wrapMode = WrapMode::Default;
    std::vector<engine::Vec3> velocity, angularVelocity; // for each frame, with root motion only
    std::vector<AnimationEvent> eventList;
    float Seconds() const { return fps > 0 ? float(totalFrame) / float(fps) : 0; }
};

struct ExtraBoneInfo {
    std::vector<std::string> extraBone;
    std::vector<std::array<float, 16>> extraBindPose; // column by column
};

struct InstanceAnimationInfo {
    std::vector<AnimationInfo> listAniInfo; // by animationNameHash
    std::optional<ExtraBoneInfo> extraBoneInfo;
};

struct BoneTexture {
    int Width = 0, Height = 0;
    std::string Texels; // four half floats each; three texels are the rows of a matrix
};

struct AnimationTexture {
    std::string name; // of the model
    std::vector<BoneTexture> boneTexture;
    int blockWidth = 0, blockHeight = 0; // of one frame
};

struct BakedModel {
    InstanceAnimationInfo Clips;
    AnimationTexture Texture;
    static std::shared_ptr<BakedModel> Read(const std::string& name, std::string_view bytes); // an asset
};

int AnimationNameHash(std::string_view name);
BakedModel ParseBytesData(const std::string& name, std::string_view bytes); // an error says what is wrong
std::string WriteBytesData(const BakedModel& model);

// For the packer. Names that share a motion share its frames.
BakedModel BakeClips(const engine::ModelData& model, const std::string& name);

// Where frame f, bone b begins: x = (f mod 84) × 12 + (b mod 4) × 3, y = (f div 84) × 6 + b div 4.
inline constexpr int BakedRate = 30, BakedFramesInRow = 84, BakedBlockWidth = 12, BakedBlockHeight = 6;
inline constexpr int BakedBonesAtMost = BakedBlockWidth / 3 * BakedBlockHeight;

}
