#pragma once
#include "engine/motion/animator.h"
#include "game/battle/enemies/baked_clips.h"

#include <functional>

namespace game {

// Plays baked clips by counting frames. It needs no bones: the shader reads the pose from a texture.
class BakedPlayer {
public:
    void SetClips(const InstanceAnimationInfo* clips) { aniInfo = clips ? &clips->listAniInfo : nullptr; }

    void PlayAnimation(std::string_view name); // no effect while this clip plays; if it is paused, it restarts
    void PlayAnimation(int index);
    void CrossFade(std::string_view name, float duration);
    void CrossFade(int index, float duration);
    void Pause();
    void Resume();
    void Stop(); // also hides the model
    bool IsPause() const { return speedParameter == 0; }
    bool IsPlaying() const { return aniIndex >= 0; }
    bool IsReady() const { return aniInfo != nullptr; }
    bool IsLoop() const { return wrapMode == WrapMode::Loop; }
    int GetAnimationCount() const { return aniInfo ? int(aniInfo->size()) : 0; }
    const AnimationInfo* GetAnimationInfo(std::string_view name) const; // null: not found (logs a warning)
    const AnimationInfo* GetCurrentAnimationInfo() const { return Clip(aniIndex); }
    const AnimationInfo* GetPreAnimationInfo() const { return Clip(preAniIndex); }

    void UpdateAnimation(float elapsed, const std::function<void(const AnimationEvent&)>& onEvent);

    float FrameIndex() const;    // current frame in the bone texture
    float PreFrameIndex() const; // frame to blend with; −1: no blending

    float playSpeed = 1, curFrame = 0, preAniFrame = 0;
    float transitionDuration = 0, transitionTimer = 0, transitionProgress = 1;
    bool isInTransition = false;
    int aniIndex = -1, preAniIndex = -1, aniTextureIndex = -1, preAniTextureIndex = -1;

private:
    const AnimationInfo* Clip(int index) const;
    int FindClip(std::string_view name) const;
    void PlayAnimationN(int index);

    const std::vector<AnimationInfo>* aniInfo = nullptr;
    const AnimationEvent* aniEvent = nullptr; // the next event of the clip
    int eventIndex = -1;
    float speedParameter = 1, cacheParameter = 1; // clip speed now and before a pause; 0: paused, below 0: backwards
    WrapMode wrapMode = WrapMode::Default;
};

// Draws an enemy with baked clips. The numbers below control its appearance.
class Troupemesh : public engine::Component, public BakedPlayer, private engine::Animated {
public:
    void SetPrototype(const std::string& name); // name of the model and of its baked clips
    const std::string& Prototype() const { return prototype; }

    int frozenColIndex = 0, variantIndex = 0, varArrayIndex = 0;
    float bloodPosIndex = 0, ledSpeedIndex = 0;
    bool isFallen = false; // dead enemies are darker and their eyes are off
    float flash = 0;       // white flash after a hit, from 1 to 0 in 0.1 s
    bool visible = false;
    bool applyRootMotion = false;           // true: root motion of clips moves the object
    engine::Ref<Troupemesh> parentInstance; // this instance shows the parent's clip and frame; null: its own

    // Chooses the level of detail: 0 near the camera, 2 far away. Recalculated twice a second.
    void UpdateLod(engine::Vec3 cameraPosition, float elapsed);
    int lodLevel = 0;

    const BakedPlayer& ShownPlayer() const { return parentInstance ? *parentInstance : *this; }

    void Fields(engine::Archive& a) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Animate(float elapsed) override;
    void MoveRoot(float elapsed);
    std::string prototype;
    float lodFrequencyCount = lodCalculateFrequency; // makes the first frame calculate the level of detail
    static constexpr float lodCalculateFrequency = 0.5f;
};

}
