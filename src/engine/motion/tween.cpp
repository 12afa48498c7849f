/*
 * Changes values over time along easing curves, alone or grouped in sequences. Tween and Sequence
 * are handles that configure a shared Motion. StartMotion ties it to a scope and plays it, which
 * puts it in the list of Tweens; Update then advances it, and SetTime turns the time into an eased
 * share for Move. Members of a sequence leave that list, because SequenceMotion sets their time
 * itself. A motion that reaches its end calls Then; one that is stopped, or whose target is gone,
 * does not.
 */
#include "engine/motion/tween.h"

#include "engine/base/random.h"

namespace engine {

float Eased(Ease ease, float t)
{
    t = Clamp01(t);
    const float remaining = 1 - t;
    const auto both = [t](Ease in) { // the second half mirrors the first one
        // With InQuad, 0.25 gives 0.5 * 0.5 / 2 = 0.125, and 0.75 gives 1 - 0.125 = 0.875.
        return t < 0.5f ? Eased(in, t * 2) / 2 : 1 - Eased(in, 2 - t * 2) / 2;
    };
    switch (ease) {
    case Ease::Linear: return t;
    case Ease::InQuad: return t * t;
    case Ease::OutQuad: return 1 - remaining * remaining;
    case Ease::InOutQuad: return both(Ease::InQuad);
    case Ease::InCubic: return t * t * t;
    case Ease::OutCubic: return 1 - remaining * remaining * remaining;
    case Ease::InOutCubic: return both(Ease::InCubic);
    case Ease::InQuint: return t * t * t * t * t;
    case Ease::InOutQuint: return both(Ease::InQuint);
    case Ease::InSine: return 1 - std::cos(t * Pi / 2);
    case Ease::OutSine: return std::sin(t * Pi / 2);
    case Ease::InOutSine: return (1 - std::cos(t * Pi)) / 2;
    // The power alone would give about 0.001 at 0, so the value would jump at the start.
    case Ease::InExpo: return t <= 0 ? 0 : t >= 1 ? 1 : std::pow(2.f, 10 * t - 10);
    case Ease::OutExpo: return 1 - Eased(Ease::InExpo, remaining);
    // Falls below 0 first: 0.5 gives about -0.088, so the value moves back before it goes
    // forwards.
    case Ease::InBack: return t * t * (2.70158f * t - 1.70158f);
    case Ease::OutBack: return 1 - Eased(Ease::InBack, remaining);
    case Ease::InOutBack: return both(Ease::InBack);
    case Ease::OutElastic:
        // Without the test for 1, the curve would end at about 1.0005.
        return t <= 0 ? 0 : t >= 1 ? 1 : 1 + std::pow(2.f, -10 * t) * std::sin((t * 10 - 0.75f) * Pi * 2 / 3);
    case Ease::OutBounce: {
        // Four parabolas that meet at height 1: the first ends at 7.5625 * (4/11)² = 1, the second
        // begins at 7.5625 * (2/11)² + 0.75 = 1. `middle` is the time of the lowest point of a
        // bounce, `low` its height.
        float height = 7.5625f;
        if (t < 4 / 11.f) return height * t * t;
        const float middle = t < 8 / 11.f ? 6 / 11.f : t < 10 / 11.f ? 9 / 11.f : 10.5f / 11;
        const float low = t < 8 / 11.f ? 0.75f : t < 10 / 11.f ? 0.9375f : 0.984375f;
        return height * (t - middle) * (t - middle) + low;
    }
    }
    return t;
}

namespace detail {

void StartMotion(Scope& scope, const std::shared_ptr<Motion>& motion, const SourceLocation& caller)
{
    motion->Caller = caller;
    // In a closed scope the motion counts as ended, so Play below does nothing and Then is not
    // called.
    motion->m_IsEnded = !scope.IsOpen();
    if (scope.IsOpen()) scope.Add(*motion);
    motion->Play();
}

void Motion::End()
{
    Unlink();
    // Unlike Stop alone, this is final: Play refuses an ended motion, so Restart has no effect on
    // it.
    m_IsEnded = true;
    Stop();
}

void Motion::Play()
{
    if (m_IsEnded) return;
    IsPlaying = true;
    m_Time = 0;
    m_Round = 0;
    Rewind();
    auto& playing = The<Tweens>().m_Playing;
    auto self = shared_from_this();
    // A member is advanced by its sequence. A motion restarted before Update has removed it is
    // still in the list, and a second entry would advance it twice per update.
    if (!IsMember && !Contains(playing, self)) playing.push_back(std::move(self));
}

void Motion::Stop()
{
    if (!IsPlaying) return;
    IsPlaying = false;
    // A motion that is still in its delay has not begun, so there is nothing to undo.
    if (m_IsBegun) OnStopped();
}

void Motion::Complete()
{
    if (!IsPlaying) return;
    // A looping motion is never over in SetTime, so looping is off for this one call.
    const bool wasLooping = std::exchange(IsLooping, false);
    const State state = SetTime(TotalSeconds());
    IsLooping = wasLooping;
    // Set before Then, so that a callback can restart this motion and it stays playing.
    IsPlaying = false;
    if (state == State::Over && Then) Then();
}

bool Motion::Advance(float elapsed)
{
    m_Time += elapsed;
    const State state = SetTime(m_Time);
    if (state == State::Playing) return true;
    IsPlaying = false;
    if (state == State::Over && Then) Then();
    return false;
}

// `time` includes the delay. During the delay nothing moves; the first call after it runs Begin,
// once until the next Rewind.
Motion::State Motion::SetTime(double time)
{
    const double passed = time - Delay;
    if (!m_IsBegun) {
        if (passed < -Clock::TimeTolerance) return State::Playing;
        m_IsBegun = true;
        if (!Begin()) return State::TargetDestroyed;
    }
    // A motion without a duration goes straight to its end, which also avoids a division by 0.
    double t = m_Seconds > Clock::TimeTolerance ? std::max(passed, 0.0) / m_Seconds : 1;
    const bool isOver = !IsLooping && passed >= m_Seconds - Clock::TimeTolerance;
    if (isOver) {
        // The tolerance can end a motion slightly early; 1 makes it reach its final value exactly.
        t = 1;
    } else if (IsLooping) {
        // With a length of 2 s, 5 s gives 2.5: round 2, share 0.5. Yoyo runs odd rounds backwards,
        // so 2.5 s gives 1.25, and 0.25 becomes 0.75.
        const int round = int(t);
        t -= round;
        if (Loop == Yoyo && round % 2) t = 1 - t;
        if (round != m_Round && Loop == FromStart) {
            // Finishes the old round first, so that a sequence still runs the members it has not
            // reached. If one step skips several rounds, this happens only once.
            Move(1);
            Rewind();
            // Keeps the next call from testing the delay and running Begin again.
            m_IsBegun = true;
        }
        m_Round = round;
    }
    if (!Move(Eased(Ease, float(t)))) return State::TargetDestroyed;
    return isOver ? State::Over : State::Playing;
}

namespace {

struct SequenceMotion final : Motion {
    struct Member {
        float From;
        std::shared_ptr<Motion> Child;
        bool IsDone;
    };
    PooledVector<Member> Members; // tweens of the sequence, sorted by start time
    float LastFrom = 0, Now = 0;

    // Linear, so that members run at their own pace.
    SequenceMotion() { Ease = engine::Ease::Linear; }

    void Add(float from, const std::shared_ptr<Motion>& motion)
    {
        if (!motion) return;
        // From now on Tweens::Update skips the motion and drops it from its list.
        motion->IsMember = true;
        // Behind members with the same start, so that these run in the order in which they were
        // added.
        const auto after = std::upper_bound(Members.begin(), Members.end(), from,
                                            [](float from, const Member& member) { return from < member.From; });
        Members.insert(after, {from, motion, false});
        LastFrom = from;
        // The length of the tween is read only here, so its delay must be set before it is added.
        // A tween of 2 s at 2 s extends a sequence of 3 s to 4 s.
        m_Seconds = std::max(m_Seconds, from + motion->TotalSeconds());
    }
    void Wait(float seconds) { m_Seconds += seconds; }
    float Length() const { return m_Seconds; }

    void Rewind() override
    {
        Motion::Rewind();
        Now = 0;
        for (Member& member : Members) {
            member.IsDone = false;
            member.Child->IsPlaying = true;
            member.Child->Rewind();
        }
    }
    bool Move(float t) override
    {
        const float time = t * m_Seconds;
        // Time runs backwards in the odd rounds of Yoyo. The members are then visited in reverse
        // order, so that the earliest one has the last word on a value they share.
        const bool isForward = time >= Now;
        Now = time;
        for (size_t i = 0; i < Members.size(); ++i) { // by index, because a callback may add members
            Member& member = Members[isForward ? i : Members.size() - 1 - i];
            // Copied, because Then may add members, which can move the elements of Members.
            const auto motion = member.Child;
            const float passed = time - member.From;
            // Forwards, skips members that are done or not yet due; backwards, those whose end has
            // not been reached again.
            if (!motion->IsPlaying ||
                (isForward ? member.IsDone || passed < -Clock::TimeTolerance : passed > motion->TotalSeconds()))
                continue;
            if (!isForward) {
                member.IsDone = false;
                // Before its start, a member is held at its first value: with a start at 1 s and
                // no delay, 0.4 s gives -0.6, which becomes 0. Then is not called backwards.
                motion->SetTime(std::max(passed, motion->Delay));
            } else if (const State state = motion->SetTime(passed); state != State::Playing) {
                // IsPlaying stays true, so that a backward round can run the member again. Set
                // before Then, after which `member` may no longer be valid.
                member.IsDone = true;
                if (state == State::Over && motion->Then) TryCall(motion->Caller, motion->Then);
            }
        }
        return true;
    }
    void OnStopped() override
    {
        for (Member& member : Members) member.Child->Stop();
    }
};

struct CallMotion final : Motion {
    bool Move(float) override { return true; }
};

struct ShakeMotion final : Motion {
    ShakeMotion(SceneObject& object, float strength, float seconds) : Object(&object), Strength(strength)
    {
        m_Seconds = seconds;
    }
    bool Move(float t) override
    {
        if (!Object) return false;
        auto& random = The<VisualRandom>();
        // Fades out: a strength of 0.4 leaves at most 0.1 per axis at 0.75, and 0 at the end,
        // which puts the object back.
        const float strength = Strength * (1 - t);
        const Vec3 away{random.Float(-strength, strength), random.Float(-strength, strength),
                        random.Float(-strength, strength)};
        // Replaces only the previous offset, so that other movements of the object during the
        // shake are kept.
        Object->SetLocalPosition(Object->LocalPosition() - Away + away);
        Away = away;
        return true;
    }
    void OnStopped() override
    {
        if (Object) Object->SetLocalPosition(Object->LocalPosition() - Away);
        Away = {};
    }
    Ref<SceneObject> Object;
    float Strength;
    Vec3 Away;
};

// The cast is unchecked; it is valid for the motion of a Sequence, whose constructor creates a
// SequenceMotion.
SequenceMotion& AsSequence(const std::shared_ptr<Motion>& motion) { return static_cast<SequenceMotion&>(*motion); }

}

}

// Like the other setters, does nothing on a Tween without a motion.
Tween& Tween::Ease(engine::Ease ease)
{
    if (m_Motion) m_Motion->Ease = ease;
    return *this;
}

Tween& Tween::Delay(float seconds)
{
    if (m_Motion) m_Motion->Delay = seconds;
    return *this;
}

Tween& Tween::Then(std::function<void()> call)
{
    if (m_Motion) m_Motion->Then = std::move(call);
    return *this;
}

// Has no effect on a member of a sequence, which follows the time of the sequence.
Tween& Tween::RealTime()
{
    if (m_Motion) m_Motion->IsRealTime = true;
    return *this;
}

Tween& Tween::Loop(Repeat repeat)
{
    if (m_Motion) {
        m_Motion->IsLooping = true;
        m_Motion->Loop = repeat;
    }
    return *this;
}

// Does not call Then. Restart can play the motion again while its scope is open.
void Tween::Kill()
{
    if (m_Motion) m_Motion->Stop();
}

void Tween::Complete()
{
    const auto motion = m_Motion; // copied: the callback may destroy this Tween
    if (motion) motion->Complete();
}

void Tween::Restart()
{
    if (m_Motion) m_Motion->Play();
}

Sequence::Sequence(Scope& scope, const SourceLocation& caller) : Tween(MakePooled<detail::SequenceMotion>())
{
    detail::StartMotion(scope, m_Motion, caller);
}

// Starts at the current end, including waits: after a tween of 1 s and Wait(0.5), the next one
// starts at 1.5 s.
Sequence& Sequence::Add(const Tween& tween) { return At(detail::AsSequence(m_Motion).Length(), tween); }

Sequence& Sequence::With(const Tween& tween) { return At(detail::AsSequence(m_Motion).LastFrom, tween); }

Sequence& Sequence::At(float seconds, const Tween& tween)
{
    detail::AsSequence(m_Motion).Add(seconds, tween.m_Motion);
    return *this;
}

Sequence& Sequence::Wait(float seconds)
{
    detail::AsSequence(m_Motion).Wait(seconds);
    return *this;
}

Sequence& Sequence::Call(std::function<void()> call)
{
    return CallAt(detail::AsSequence(m_Motion).Length(), std::move(call));
}

Sequence& Sequence::CallAt(float seconds, std::function<void()> call)
{
    const auto motion = MakePooled<detail::CallMotion>();
    // This motion does not go through StartMotion, so its state and caller are set here; the
    // sequence would skip a member that is not playing.
    motion->IsPlaying = true;
    motion->Then = std::move(call);
    motion->Caller = m_Motion->Caller;
    const float last = detail::AsSequence(m_Motion).LastFrom;
    detail::AsSequence(m_Motion).Add(seconds, motion);
    detail::AsSequence(m_Motion).LastFrom = last; // so that With() uses the start of the last tween, not of `call`
    return *this;
}

Tween MoveTo(Scope& scope, SceneObject& object, Vec3 point, float seconds, const SourceLocation& caller)
{
    return detail::StartTween(
        scope, &object, [&object] { return object.Position(); }, [&object](Vec3 p) { object.SetPosition(p); }, point,
        seconds, caller);
}

Tween MoveYTo(Scope& scope, SceneObject& object, float y, float seconds, const SourceLocation& caller)
{
    // Reads X and Z anew each time, so that other code can move the object sideways meanwhile.
    const auto set = [&object](float y) {
        const Vec3 now = object.Position();
        object.SetPosition({now.X, y, now.Z});
    };
    return detail::StartTween(
        scope, &object, [&object] { return object.Position().Y; }, set, y, seconds, caller);
}

Tween LocalMoveTo(Scope& scope, SceneObject& object, Vec3 point, float seconds, const SourceLocation& caller)
{
    return detail::StartTween(
        scope, &object, [&object] { return object.LocalPosition(); },
        [&object](Vec3 p) { object.SetLocalPosition(p); }, point, seconds, caller);
}

Tween TurnTo(Scope& scope, SceneObject& object, const Quat& rotation, float seconds, const SourceLocation& caller)
{
    return detail::StartTween(
        scope, &object, [&object] { return object.Rotation(); }, [&object](const Quat& q) { object.SetRotation(q); },
        rotation, seconds, caller);
}

Tween LocalScaleTo(Scope& scope, SceneObject& object, Vec3 scale, float seconds, const SourceLocation& caller)
{
    return detail::StartTween(
        scope, &object, [&object] { return object.LocalScale(); }, [&object](Vec3 s) { object.SetLocalScale(s); },
        scale, seconds, caller);
}

Tween LocalScaleTo(Scope& scope, SceneObject& object, float scale, float seconds, const SourceLocation& caller)
{
    return LocalScaleTo(scope, object, Vec3{scale, scale, scale}, seconds, caller);
}

Tween Shake(Scope& scope, SceneObject& object, float strength, float seconds, const SourceLocation& caller)
{
    const auto motion = MakePooled<detail::ShakeMotion>(object, strength, seconds);
    detail::StartMotion(scope, motion, caller);
    return Tween(motion);
}

int Tweens::Count() const
{
    // Stopped motions stay in the list until the next Update, so its size would be too large.
    return int(
        std::count_if(m_Playing.begin(), m_Playing.end(), [](const auto& motion) { return motion->IsPlaying; }));
}

void Tweens::Update(bool isRealTime, float elapsed)
{
    CallEach(m_Playing, [&](detail::Motion& motion) {
        // Each call advances the motions of one clock only. Suspension does not hold back those in
        // real time.
        if (!motion.IsPlaying || motion.IsMember || motion.IsRealTime != isRealTime ||
            (motion.IsSuspended && !isRealTime))
            return;
        // A motion whose step fails is taken out of play, so that it does not fail again in each
        // update.
        if (!TryCall(motion.Caller, [&] { motion.Advance(elapsed); })) motion.IsPlaying = false;
    });
    // Removed only after the loop, so that a motion restarted by its own callback keeps its place.
    std::erase_if(m_Playing, [](const auto& motion) { return !motion->IsPlaying || motion->IsMember; });
}

}
