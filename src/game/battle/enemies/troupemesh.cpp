/*
 * Advances clips whose poses are stored as texture frames, and turns the result into frame numbers
 * for drawing. The play and fade methods choose the clip and reset its state; UpdateAnimation then
 * moves curFrame and reports clip events. Animate drives a Troupemesh: root motion first, then the
 * clip, whose events become calls on the object. SetClips must come first, because no clip can
 * start without a clip list.
 */
#include "game/battle/enemies/troupemesh.h"

#include "engine/base/fields.h"
#include "engine/base/log.h"
#include "game/battle/enemies/anim_gpu_component.h"
#include "game/battle/enemies/troupemesh_mgr.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Level;
using engine::LogOnce;

const AnimationInfo* BakedPlayer::Clip(int index) const
{
    return aniInfo && index >= 0 && size_t(index) < aniInfo->size() ? &(*aniInfo)[size_t(index)] : nullptr;
}

// The binary search needs the clips sorted by ascending animationNameHash. For an unknown name it
// can stop at another clip, so the name itself is compared too. Returns -1 if there is no match.
int BakedPlayer::FindClip(std::string_view name) const
{
    if (!aniInfo) return -1;
    const int hash = AnimationNameHash(name);
    const auto found =
        std::lower_bound(aniInfo->begin(), aniInfo->end(), hash,
                         [](const AnimationInfo& clip, int hash) { return clip.animationNameHash < hash; });
    return found != aniInfo->end() && found->animationName == name ? int(found - aniInfo->begin()) : -1;
}

const AnimationInfo* BakedPlayer::GetAnimationInfo(std::string_view name) const
{
    const AnimationInfo* clip = Clip(FindClip(name));
    if (!clip) LogOnce(Level::Warning, "{0}", name);
    return clip;
}

void BakedPlayer::PlayAnimation(std::string_view name)
{
    const int index = FindClip(name);
    if (index < 0 && aniInfo) LogOnce(Level::Warning, "{0}", name);
    PlayAnimation(index);
}

// A clip that ended in mode Once is paused, so a new request for it passes the check and restarts
// it. A restart also cuts off a running fade.
void BakedPlayer::PlayAnimation(int index)
{
    if (!aniInfo || (index == aniIndex && !IsPause())) return;
    transitionProgress = 1;
    transitionDuration = 0;
    isInTransition = false;
    PlayAnimationN(index);
}

void BakedPlayer::CrossFade(std::string_view name, float duration)
{
    const int index = FindClip(name);
    if (index < 0 && aniInfo) LogOnce(Level::Warning, "animationName = {0}", name);
    CrossFade(index, duration);
}

void BakedPlayer::CrossFade(int index, float duration)
{
    // This must come first: PlayAnimation clears the transition fields, which are then set for the
    // fade.
    PlayAnimation(index);
    // A duration of 0 or less switches at once, so UpdateAnimation does not divide by it.
    if (duration > 0) {
        transitionTimer = 0;
        isInTransition = true;
        transitionProgress = 0;
    } else {
        transitionProgress = 1;
    }
    transitionDuration = duration;
}

void BakedPlayer::PlayAnimationN(int index)
{
    const AnimationInfo* clip = Clip(index);
    if (!clip) {
        LogOnce(Level::Warning, "The requested animation index is out of the count，animationIndex={0}", index);
        return;
    }
    eventIndex = -1;
    aniEvent = nullptr;
    // The old clip and frame are saved before they are overwritten, because PreFrameIndex blends
    // from them.
    preAniIndex = aniIndex;
    aniIndex = index;
    preAniFrame = curFrame + 0.5f;
    curFrame = 0;
    preAniTextureIndex = aniTextureIndex;
    aniTextureIndex = clip->textureIndex;
    wrapMode = clip->wrapMode;
    // Also ends a pause or the backward half of a PingPong clip.
    speedParameter = 1;
}

void BakedPlayer::Pause()
{
    if (IsPause()) return; // pausing twice would overwrite the stored speed
    cacheParameter = speedParameter;
    speedParameter = 0;
}

void BakedPlayer::Resume()
{
    if (IsPause()) speedParameter = cacheParameter;
}

void BakedPlayer::Stop()
{
    aniIndex = preAniIndex = eventIndex = -1;
    aniEvent = nullptr;
    curFrame = 0;
}

void BakedPlayer::UpdateAnimation(float elapsed, const std::function<void(const AnimationEvent&)>& onEvent)
{
    const AnimationInfo* clip = GetCurrentAnimationInfo();
    if (!clip || IsPause()) return;
    if (isInTransition) {
        transitionTimer += elapsed;
        transitionProgress = std::min(transitionTimer / transitionDuration, 1.f);
        if (transitionProgress >= 1) {
            isInTransition = false;
            // Without a previous clip, PreFrameIndex returns -1, which ends the blending.
            preAniIndex = -1;
            preAniFrame = -1;
        }
    }
    curFrame += playSpeed * speedParameter * elapsed * float(clip->fps);
    const auto last = float(clip->totalFrame - 1);
    bool isNewRound = false;
    switch (wrapMode) {
    case WrapMode::Default:
    case WrapMode::Once:
        // With 31 frames, last is 30: frame 30.4 pauses the clip, and the clamp below holds it at
        // 30.
        if (curFrame < 0 || curFrame > last) Pause();
        break;
    case WrapMode::Loop: // skips the last frame, which equals the first one
        // Tested before the wrap hides it: with last = 30, frame 30.4 becomes 0.4.
        isNewRound = curFrame > last;
        if (curFrame < 0) curFrame += last;
        if (curFrame > last) curFrame -= last;
        break;
    case WrapMode::PingPong:
        if (curFrame < 0) {
            curFrame = std::abs(curFrame);
            speedParameter = std::abs(speedParameter);
            isNewRound = true;
        }
        if (curFrame > last) {
            // Mirrors the overshoot: with last = 30, frame 30.4 becomes 29.6 and the clip turns
            // back.
            curFrame = 2 * last - curFrame;
            speedParameter = -std::abs(speedParameter);
        }
        break;
    case WrapMode::ClampForever: break;
    }
    curFrame = std::clamp(curFrame, 0.f, last);

    // Fires at most one clip event per step; other due events follow later. Each loop starts with the first event.
    const float time = curFrame / float(clip->fps);
    const auto& events = clip->eventList;
    const auto at = [&](int i) { return size_t(i) < events.size() ? &events[size_t(i)] : nullptr; };
    // In a new round, the event still pending from the old one fires whatever its time, because
    // time has already wrapped: an event at 0.95 s is due although time is now 0.01 s.
    const AnimationEvent* due = isNewRound || (aniEvent && aniEvent->time <= time) ? aniEvent : nullptr;
    if (isNewRound || eventIndex < 0) {
        eventIndex = 0;
        while (at(eventIndex) && at(eventIndex)->time <= time) ++eventIndex;
    } else if (due) {
        ++eventIndex;
    }
    aniEvent = at(eventIndex);
    if (due) onEvent(*due); // called last, because the handler may play another clip
}

float BakedPlayer::FrameIndex() const
{
    const AnimationInfo* clip = GetCurrentAnimationInfo();
    // animationIndex is the offset of the clip's first frame: 120 + 7.5 gives 127.5.
    return clip ? float(clip->animationIndex) + curFrame : 0;
}

float BakedPlayer::PreFrameIndex() const
{
    const AnimationInfo* clip = GetPreAnimationInfo();
    // PlayAnimationN adds half a frame, which can pass the end: in a clip of 31 frames, 30.5 is
    // cut to 30.
    return clip ? float(clip->animationIndex) + std::clamp(preAniFrame, 0.f, float(clip->totalFrame - 1)) : -1;
}

void Troupemesh::Fields(engine::Archive& a) { a("model", prototype); }

void Troupemesh::UpdateLod(engine::Vec3 cameraPosition, float elapsed)
{
    lodFrequencyCount += elapsed;
    if (lodFrequencyCount < lodCalculateFrequency) return;
    lodFrequencyCount = 0;
    const float away = DistanceSquared(cameraPosition, Object().Position());
    // The distances are squared: the limits are about 7.1 and 22.4 units.
    lodLevel = away < 50 ? 0 : away < 500 ? 1 : 2;
}

void Troupemesh::OnCreate()
{
    if (!prototype.empty()) SetPrototype(prototype);
}

void Troupemesh::SetPrototype(const std::string& name)
{
    prototype = name;
    SetClips(engine::The<AnimGPUComponent>().GetOrLoad(name)); // loads missing clips
}

void Troupemesh::OnEnable()
{
    visible = true;
    playSpeed = 1.3f;
    engine::The<TroupemeshMgr>().AddInstance(*this);
    engine::The<engine::Animators>().Add(*this);
}

void Troupemesh::OnDisable()
{
    visible = false;
    playSpeed = 0;
    // The manager keeps a plain pointer, so the figure must leave its list before it is destroyed.
    engine::The<TroupemeshMgr>().RemoveInstance(*this);
    engine::The<engine::Animators>().Remove(*this);
}

void Troupemesh::MoveRoot(float elapsed)
{
    const AnimationInfo* clip = GetCurrentAnimationInfo();
    if (!clip || !clip->rootMotion || IsPause()) return;
    // At frame 7.25, entries 7 and 8 are mixed with share 0.25. Without a next entry the object
    // stays where it is. angularVelocity needs as many entries as velocity.
    const auto from = size_t(curFrame), to = size_t(curFrame + 1);
    if (to >= clip->velocity.size()) return;
    const float share = curFrame - float(from);
    const engine::Vec3 turn = Lerp(clip->angularVelocity[from], clip->angularVelocity[to], share) * elapsed;
    const engine::Vec3 offset = Lerp(clip->velocity[from], clip->velocity[to], share) * elapsed;
    Object().SetLocalRotation(Object().LocalRotation() * engine::Euler(turn));
    // The offset is turned by the rotation just set, so the rotation must come first.
    Object().SetLocalPosition(Object().LocalPosition() + Object().LocalRotation() * offset);
}

void Troupemesh::Animate(float elapsed)
{
    flash = std::max(flash - elapsed * 10, 0.f);
    // Reads curFrame before UpdateAnimation advances it or an event handler changes the clip.
    if (applyRootMotion) MoveRoot(elapsed);
    UpdateAnimation(elapsed, [this](const AnimationEvent& event) {
        Object().Call(engine::Name(event.function),
                      {event.intParameter, event.floatParameter, event.stringParameter, {}});
    });
}

}
