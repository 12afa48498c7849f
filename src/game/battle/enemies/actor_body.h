#pragma once
#include "engine/base/math.h"
#include "engine/base/ref.h"

#include <string>
#include <string_view>

namespace engine {
class Animator;
}

namespace game {

class Troupemesh;

// Plays an enemy's animation clips by name, either baked clips or clips with bones.
class ActorBody {
public:
    virtual ~ActorBody() = default;
    virtual void Play(const std::string& clip, float fade = 0) = 0; // does not restart the running clip
    virtual void Pause() = 0;
    virtual void Resume() = 0;
    virtual bool IsPaused() const = 0;
    virtual void Stop() = 0;
    virtual void SetSpeed(float speed) = 0;
    virtual float GetAnimationTime() const = 0;                        // length in seconds; 0: no clip is playing
    virtual float GetAnimationTime(const std::string& clip) const = 0; // length in seconds; 0: clip missing
    virtual const std::string& CurrentClip() const = 0;                // the last clip passed to Play
    virtual float Progress() const = 0;                                // progress of the current clip, 0–1

    // Returns how many seconds an action with this clip lasts. 1 if the clip is missing: with 0, an enemy without the
    // clip would attack in every step.
    float ClipSeconds() const { return SecondsOrOne(GetAnimationTime()); }
    float ClipSeconds(const std::string& clip) const { return SecondsOrOne(GetAnimationTime(clip)); }

private:
    static float SecondsOrOne(float seconds) { return seconds > 0 ? seconds : 1; }
};

// Plays baked clips.
class AnimController final : public ActorBody {
public:
    void BindAnimInstance(Troupemesh& instance);
    Troupemesh* AnimIns() const;
    const std::string& CurPlayAnimationName() const { return m_CurPlayAnimationName; }
    void PlayEnemyAnim(const std::string& animationName, float duration);
    float CurAnimationFrame() const;
    float GetAnimationTime() const override;                                 // rounded to 0.01 s
    float GetAnimationTime(const std::string& animationName) const override; // rounded to 0.001 s

    void Play(const std::string& clip, float fade) override { PlayEnemyAnim(clip, fade); }
    void Pause() override;
    void Resume() override;
    bool IsPaused() const override;
    void Stop() override;
    void SetSpeed(float speed) override;
    const std::string& CurrentClip() const override { return m_CurPlayAnimationName; }
    float Progress() const override;

private:
    engine::Ref<Troupemesh> m_Instance;
    std::string m_CurPlayAnimationName;
};

// Plays the clips of an animator with bones.
class AnimatorBody final : public ActorBody {
public:
    void Bind(engine::Animator& animator);

    void Play(const std::string& clip, float fade) override;
    void Pause() override;
    void Resume() override;
    bool IsPaused() const override { return m_IsPaused; }
    void Stop() override { Pause(); }
    void SetSpeed(float speed) override;
    float GetAnimationTime() const override { return GetAnimationTime(m_Current); }
    float GetAnimationTime(const std::string& clip) const override;
    const std::string& CurrentClip() const override { return m_Current; }
    float Progress() const override;

private:
    engine::Ref<engine::Animator> m_Animator;
    std::string m_Current;
    float m_Speed = 1;
    bool m_IsPaused = false;
};

// Changes the appearance of an enemy that is drawn with baked clips.
namespace EnemyBody {
bool FreezeBody(bool isFreeze, Troupemesh* instance);  // returns false if `instance` is null
void BloodBody(Troupemesh* instance, float randomNum); // shows a random blood pattern between 0 and `randomNum`
void SetVariant(Troupemesh* instance, bool isOpenVariant = true, int index = -1); // index −1: keeps the variant
}

}
