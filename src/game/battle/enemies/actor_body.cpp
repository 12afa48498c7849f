/*
 * Plays enemy animations through one interface, either on a mesh with baked clips or on an
 * animator with bones. Both bodies get their target from a bind call; without one, playing only
 * stores the clip's name, and lengths and progress are 0. AnimController passes pauses and speed
 * on to the mesh, while AnimatorBody keeps both itself, because it pauses by setting the
 * animator's speed to 0. The functions at the end write an enemy's appearance directly into the
 * mesh.
 */
#include "game/battle/enemies/actor_body.h"

#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "game/battle/enemies/troupemesh.h"

#include <cmath>

namespace game {

void AnimController::BindAnimInstance(Troupemesh& instance) { m_Instance = &instance; }

Troupemesh* AnimController::AnimIns() const { return m_Instance.Get(); }

void AnimController::PlayEnemyAnim(const std::string& animationName, float duration)
{
    m_CurPlayAnimationName = animationName;
    Troupemesh* body = m_Instance.Get();
    if (!body) return;
    if (duration > 0)
        body->CrossFade(animationName, duration);
    else
        body->PlayAnimation(animationName);
}

float AnimController::CurAnimationFrame() const { return m_Instance ? m_Instance->curFrame : 0; }

float AnimController::GetAnimationTime() const
{
    const AnimationInfo* clip = m_Instance ? m_Instance->GetCurrentAnimationInfo() : nullptr;
    if (!clip) return 0;
    // Rounds to 0.01 seconds; a value exactly between two becomes the even one. Integers avoid rounding errors.
    const int hundredths = clip->totalFrame * 100, whole = hundredths / clip->fps, twice = hundredths % clip->fps * 2;
    // 3 frames at 8 per second give 300 / 8 = 37, remainder 4: exactly halfway, and 37 is odd, so
    // the result is 0.38. 1 frame gives 12, remainder 4, and stays at 0.12.
    const bool isUp = twice > clip->fps || (twice == clip->fps && whole % 2);
    return float(whole + isUp) / 100;
}

float AnimController::GetAnimationTime(const std::string& animationName) const
{
    const AnimationInfo* clip = m_Instance ? m_Instance->GetAnimationInfo(animationName) : nullptr;
    return clip ? std::round(clip->Seconds() * 1000) / 1000 : 0;
}

float AnimController::Progress() const
{
    const AnimationInfo* clip = m_Instance ? m_Instance->GetCurrentAnimationInfo() : nullptr;
    // The last frame has index totalFrame − 1, so a clip of 30 frames reaches 1 at frame 29. The
    // maximum avoids a division by zero for a single frame.
    return clip ? m_Instance->curFrame / float(std::max(clip->totalFrame - 1, 1)) : 0;
}

void AnimController::Pause()
{
    if (m_Instance) m_Instance->Pause();
}

void AnimController::Resume()
{
    if (m_Instance) m_Instance->Resume();
}

bool AnimController::IsPaused() const { return m_Instance && m_Instance->IsPause(); }

void AnimController::Stop()
{
    if (m_Instance) m_Instance->Stop();
}

void AnimController::SetSpeed(float speed)
{
    if (m_Instance) m_Instance->playSpeed = speed;
}

void AnimatorBody::Bind(engine::Animator& animator)
{
    m_Animator = &animator;
    m_Current.clear();
    m_Speed = 1;
    m_IsPaused = false;
}

void AnimatorBody::Play(const std::string& clip, float fade)
{
    // Must be compared before m_Current changes. A clip that has reached its end does not count as
    // the same, so it is played again.
    const bool isSame = clip == m_Current && m_Animator && m_Animator->Progress() < 1;
    m_Current = clip;
    if (!m_Animator || (isSame && !m_IsPaused)) return;
    // A pause left the animator's speed at 0, so the new clip would stand still without this.
    Resume();
    if (fade > 0)
        m_Animator->CrossFade(clip, fade);
    else
        m_Animator->Play(clip);
}

void AnimatorBody::Pause()
{
    m_IsPaused = true;
    if (m_Animator) m_Animator->SetSpeed(0);
}

void AnimatorBody::Resume()
{
    m_IsPaused = false;
    if (m_Animator) m_Animator->SetSpeed(m_Speed);
}

void AnimatorBody::SetSpeed(float speed)
{
    m_Speed = speed;
    // During a pause the speed is only stored, since passing it on would set the clip moving
    // again. Resume applies it.
    if (m_Animator && !m_IsPaused) m_Animator->SetSpeed(speed);
}

float AnimatorBody::GetAnimationTime(const std::string& clip) const
{
    return m_Animator && !clip.empty() ? m_Animator->Length(clip) : 0;
}

float AnimatorBody::Progress() const { return m_Animator && !m_Current.empty() ? m_Animator->Progress() : 0; }

bool EnemyBody::FreezeBody(bool isFreeze, Troupemesh* instance)
{
    if (instance) instance->frozenColIndex = isFreeze;
    return instance != nullptr;
}

void EnemyBody::BloodBody(Troupemesh* instance, float randomNum)
{
    if (instance) instance->bloodPosIndex = engine::The<engine::VisualRandom>().Float(0, randomNum);
}

void EnemyBody::SetVariant(Troupemesh* instance, bool isOpenVariant, int index)
{
    if (!instance) return;
    instance->variantIndex = isOpenVariant;
    if (isOpenVariant && index >= 0) instance->varArrayIndex = index;
}

}
