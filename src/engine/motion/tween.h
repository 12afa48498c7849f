#pragma once
#include "engine/base/clock.h"
#include "engine/base/scope.h"
#include "engine/world/object.h"

#include <memory>

namespace engine {

enum class Ease : uint8_t {
    Linear,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuint,
    InOutQuint,
    InSine,
    OutSine,
    InOutSine,
    InExpo,
    OutExpo,
    InBack,  // the value first moves away from its target
    OutBack, // the value moves past its target, then returns
    InOutBack,
    OutElastic,
    OutBounce
};
constexpr auto EnumNames(Ease) { return NamesUpTo<Ease::OutBounce>(); }
float Eased(Ease ease, float t); // t: share of the tween's time that has passed, 0–1

enum Repeat { FromStart, Yoyo };

namespace detail {

// A tween or a sequence of tweens. Its scope ends it. It stays in memory while a Tween refers to it, so that it can
// be played again.
class Motion : public ScopeItem, public std::enable_shared_from_this<Motion> {
public:
    virtual ~Motion() = default;
    void End() override;
    void SetSuspended(bool isSuspended) override { IsSuspended = isSuspended; }
    void Play();
    void Stop(); // stops the motion at its current value
    void Complete();
    bool Advance(float elapsed); // false: the motion has ended
    enum class State { Playing, Over, TargetDestroyed };
    State SetTime(double time); // time: seconds since the start, including the delay
    float TotalSeconds() const { return Delay + m_Seconds; }
    virtual void Rewind() { m_IsBegun = false; }

    engine::Ease Ease = engine::Ease::OutQuad;
    Repeat Loop = FromStart;
    bool IsLooping = false, IsRealTime = false, IsPlaying = false, IsSuspended = false;
    bool IsMember = false; // true: a sequence updates this motion
    float Delay = 0;
    std::function<void()> Then;
    engine::SourceLocation Caller;

protected:
    virtual bool Begin() { return true; } // returns false if the moved object no longer exists
    virtual bool Move(float t) = 0;
    virtual void OnStopped() {}
    float m_Seconds = 0;

private:
    double m_Time = 0; // double: as a float, it would stop a looping tween after some days
    int m_Round = 0;
    bool m_IsBegun = false, m_IsEnded = false;
    friend void StartMotion(Scope& scope, const std::shared_ptr<Motion>& motion,
                            const engine::SourceLocation& caller);
};

void StartMotion(Scope& scope, const std::shared_ptr<Motion>& motion, const engine::SourceLocation& caller);

// Changes a value gradually to `to`, beginning with the value that `get` returns when the motion begins.
template <class V, class Alive, class Get, class Set>
struct ValueMotion final : Motion {
    ValueMotion(Alive alive, Get get, Set set, V to, float seconds)
        : IsAlive(std::move(alive)), Read(std::move(get)), Write(std::move(set)), To(to)
    {
        m_Seconds = seconds;
    }
    bool Begin() override
    {
        if (!IsAlive()) return false;
        From = Read();
        return true;
    }
    bool Move(float t) override
    {
        if (!IsAlive()) return false;
        if constexpr (std::is_integral_v<V>)
            Write(V(std::lround(double(From) + double(To - From) * t)));
        else if constexpr (std::is_same_v<V, Quat>)
            Write(t >= 1 ? To : Slerp(From, To, t));
        else
            Write(t == 1 ? To : From + (To - From) * t);
        return true;
    }
    Alive IsAlive;
    Get Read;
    Set Write;
    V From{}, To;
};

}

// Refers to a running tween; copies refer to the same one. Tweens run in steps and first change the value in the next
// step. The default ease is OutQuad.
class Tween {
public:
    Tween() = default;
    explicit Tween(std::shared_ptr<detail::Motion> motion) : m_Motion(std::move(motion)) {}

    Tween& Ease(engine::Ease ease);
    Tween& Delay(float seconds);
    Tween& Then(std::function<void()> call); // calls `call` at the tween's end, not after Kill
    Tween& RealTime();                       // runs the tween in real time: once per frame, also during a pause
    Tween& Loop(Repeat repeat = FromStart);  // repeats the tween until it is killed

    void Kill();     // stops the tween at its current value
    void Complete(); // jumps to the end of the tween and calls the function of Then
    void Restart();
    bool IsPlaying() const { return m_Motion && m_Motion->IsPlaying; }

protected:
    std::shared_ptr<detail::Motion> m_Motion;
    friend class Sequence;
};

// Plays tweens one after another or at the same time.
class Sequence : public Tween {
public:
    explicit Sequence(Scope& scope, const SourceLocation& caller = SourceLocation::current());
    Sequence& Add(const Tween& tween);  // starts after all tweens added so far
    Sequence& With(const Tween& tween); // starts together with the tween added last
    Sequence& At(float seconds, const Tween& tween);
    Sequence& Wait(float seconds);
    Sequence& Call(std::function<void()> call);
    Sequence& CallAt(float seconds, std::function<void()> call);
};

namespace detail {
// `owner`: the object that moves; when it is destroyed, the tween ends without calling Then.
template <class T, class Get, class Set, class V>
Tween StartTween(Scope& scope, T* owner, Get get, Set set, V to, float seconds, const SourceLocation& caller)
{
    auto alive = [ref = Ref<T>(owner)] { return bool(ref); };
    using M = ValueMotion<V, decltype(alive), Get, Set>;
    auto motion = MakePooled<M>(alive, std::move(get), std::move(set), to, seconds);
    StartMotion(scope, motion, caller);
    return Tween(motion);
}
}

// Changes a float, int, vector, colour or rotation from the result of `get` to `to`, by calling `set`.
template <class Get, class Set, class V>
Tween TweenTo(Scope& scope, Get get, Set set, V to, float seconds,
              const SourceLocation& caller = SourceLocation::current())
{
    using Value = std::decay_t<std::invoke_result_t<Get&>>;
    auto alive = [] { return true; };
    using M = detail::ValueMotion<Value, decltype(alive), Get, Set>;
    auto motion = MakePooled<M>(alive, std::move(get), std::move(set), Value(to), seconds);
    detail::StartMotion(scope, motion, caller);
    return Tween(motion);
}

Tween MoveTo(Scope& scope, SceneObject& object, Vec3 point, float seconds,
             const SourceLocation& caller = SourceLocation::current());
Tween MoveYTo(Scope& scope, SceneObject& object, float y, float seconds,
              const SourceLocation& caller = SourceLocation::current());
Tween LocalMoveTo(Scope& scope, SceneObject& object, Vec3 point, float seconds,
                  const SourceLocation& caller = SourceLocation::current());
// Turns the object to the rotation `rotation`, in the shorter direction.
Tween TurnTo(Scope& scope, SceneObject& object, const Quat& rotation, float seconds,
             const SourceLocation& caller = SourceLocation::current());
Tween LocalScaleTo(Scope& scope, SceneObject& object, Vec3 scale, float seconds,
                   const SourceLocation& caller = SourceLocation::current());
Tween LocalScaleTo(Scope& scope, SceneObject& object, float scale, float seconds,
                   const SourceLocation& caller = SourceLocation::current());
// Shakes the object; it ends at its former position.
Tween Shake(Scope& scope, SceneObject& object, float strength, float seconds,
            const SourceLocation& caller = SourceLocation::current());

class Tweens {
public:
    void Step() { Update(false, The<Clock>().Elapsed()); }
    void Frame() { Update(true, The<Clock>().RealElapsed()); }
    int Count() const;

private:
    void Update(bool isRealTime, float elapsed);
    std::vector<std::shared_ptr<detail::Motion>> m_Playing; // sorted by start time: the last one overrides the others
    friend class detail::Motion;
};

}
