/*
 * Loads cutscenes from JSON and plays them on scene objects. Read sorts and checks the keys;
 * SetCutscene then looks up an object for each track, so that m_Bound and Tracks share their
 * indices. Play starts at 0, and Advance, driven by steps or by frames, moves m_Time on and lets
 * RunKeys handle the interval just passed. Callbacks run in the middle of this and may stop or
 * restart the cutscene; m_IsPlaying and m_Plays tell the interrupted code to give up.
 */
#include "engine/motion/timeline.h"

#include "engine/base/clock.h"
#include "engine/base/fields.h"
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/sound/sounds.h"

#include <algorithm>

namespace engine {

void TimelineData::Key::Fields(Archive& a)
{
    a("time", Time)("values", Values)("text", Text)("seconds", Seconds)("on", IsOn);
}

void TimelineData::Track::Fields(Archive& a) { a("name", Name)("object", Object)("does", Kind)("keys", Keys); }

void TimelineData::Fields(Archive& a) { a("seconds", Seconds)("loops", Loops)("tracks", Tracks); }

namespace {
bool IsMoving(const TimelineData::Track& track) // true: the track's value changes continuously between its keys
{
    using Kind = TimelineData::TrackKind;
    return track.Kind == Kind::Position || track.Kind == Kind::Rotation || track.Kind == Kind::Scale;
}
}

void TimelineData::Track::Check() const
{
    // RunKeys reads three values for a moving track and one for Slow without testing the size. For
    // other kinds, 0 means that nothing is checked.
    const size_t count = IsMoving(*this) ? 3 : Kind == TrackKind::Slow ? 1 : 0;
    for (const Key& key : Keys) {
        if (count > 0 && key.Values.size() != count)
            Fail("track {0}: a key has {1} values; expected {2}", Name, int(key.Values.size()), int(count));
    }
}

std::shared_ptr<TimelineData> TimelineData::Read(const std::string&, std::string_view bytes)
{
    auto data = std::make_shared<TimelineData>();
    ReadJson(bytes, *data, FieldCheck::Known);
    float last = 0;
    for (Track& track : data->Tracks) {
        // Stable, so that keys with equal times run in the order of the file. RunKeys relies on
        // the sorting to find the keys around a moment.
        std::stable_sort(track.Keys.begin(), track.Keys.end(),
                         [](const Key& a, const Key& b) { return a.Time < b.Time; });
        // The duration of a key counts too: a clip at 2 s with a fade of 0.5 s gives 2.5 s.
        for (const Key& key : track.Keys) last = std::max(last, key.Time + key.Seconds);
        track.Check();
    }
    if (data->Seconds <= 0) data->Seconds = last;
    return data;
}

void Timeline::Fields(Archive& a)
{
    a("film", m_CutsceneName)("playsAtStart", m_IsPlayedAtStart)("realTime", m_IsRealTime);
}

void Timeline::OnCreate()
{
    if (!m_CutsceneName.empty()) SetCutscene(m_CutsceneName);
}

void Timeline::SetCutscene(const std::string& name)
{
    Stop();
    m_CutsceneName = name;
    m_Cutscene = The<Assets>().LoadNow<TimelineData>("Assets/GameMain/Timelines/" + name + ".timeline");
    m_Bound.clear();
    if (!m_Cutscene) return;
    for (const auto& track : m_Cutscene->Tracks) {
        SceneObject* object = track.Object.empty() ? &Object() : Object().Find(track.Object);
        // Stored even if no object was found, or later tracks would get the wrong index.
        m_Bound.push_back(Ref<SceneObject>::UntilDestroyed(object));
    }
}

void Timeline::OnEnable()
{
    if (m_IsPlayedAtStart) Play();
}

void Timeline::OnDisable() { Stop(); }

void Timeline::Play()
{
    Stop();
    if (!m_Cutscene) return;
    m_IsPlaying = true;
    m_IsPaused = false;
    m_Time = 0;
    m_Play.Begin();
    // Identifies this run. If a callback below stops or restarts the cutscene, the old run must
    // not go on to its first keys.
    const int play = ++m_Plays;
    m_Played.Call();
    // RunKeys leaves out keys exactly at `from`, so it takes -1 to include those at 0 s.
    if (m_IsPlaying && play == m_Plays) RunKeys(-1, 0);
}

// A cutscene that is not playing cannot be paused; the flag then stays false.
void Timeline::Pause() { m_IsPaused = m_IsPlaying; }

void Timeline::Resume() { m_IsPaused = false; }

void Timeline::Stop()
{
    if (!m_IsPlaying) return;
    // Cleared before the callbacks: a nested Stop then does nothing, and a callback can call Play
    // without its new state being overwritten.
    m_IsPlaying = m_IsPaused = false;
    m_Play.End();
    m_Stopped.Call();
}

float Timeline::Duration() const { return m_Cutscene ? m_Cutscene->Seconds : 0; }

// The binding lasts until the next SetCutscene, which fills m_Bound anew.
void Timeline::Bind(engine::Name track, SceneObject* target)
{
    if (!m_Cutscene) return;
    for (size_t i = 0; i < m_Bound.size(); ++i) {
        if (m_Cutscene->Tracks[i].Name != track.Text()) continue;
        m_Bound[i] = target;
        return;
    }
    LogOnce(Level::Warning, "{0}: the cutscene has no track {1}, it binds nothing", m_CutsceneName, track);
}

void Timeline::OnStep(float elapsed)
{
    if (!m_IsRealTime) Advance(elapsed);
}

void Timeline::OnFrame(float realElapsed)
{
    if (m_IsRealTime) Advance(realElapsed);
}

void Timeline::Advance(float elapsed)
{
    if (!m_IsPlaying || m_IsPaused) return;
    const float from = m_Time, end = m_Cutscene->Seconds;
    m_Time = std::min(m_Time + elapsed, end);
    // After false, m_Time may already belong to a new run, so it must not be touched here.
    if (!RunKeys(from, m_Time) || m_Time < end - 1e-4f) return;
    if (!m_Cutscene->Loops) return Stop();
    // The rest of the step is dropped: if the end is 2 s, a step of 0.1 s from 1.95 s continues at
    // 0, not at 0.05 s.
    m_Time = 0;
    RunKeys(-1, 0);
}

// Runs the keys after `from` and up to `to`, both in seconds, and sets moving objects to their state at `to`.
bool Timeline::RunKeys(float from, float to)
{
    const Asset<TimelineData> data = m_Cutscene; // copied: a signal may set another cutscene
    const int play = m_Plays;
    using Kind = TimelineData::TrackKind;
    for (size_t i = 0; i < data->Tracks.size(); ++i) {
        const auto& track = data->Tracks[i];
        SceneObject* object = m_Bound[i].Get();
        if (IsMoving(track)) {
            if (!object || track.Keys.empty()) continue;
            // Finds the keys around `to`: with keys at 1 s and 3 s, 1.5 s gives a share of 0.25.
            // Before the first key and after the last one, both are the same key, so the duration
            // is 0, the share 1, and the object gets the values of that key.
            const auto after =
                std::find_if(track.Keys.begin(), track.Keys.end(), [to](const auto& key) { return key.Time > to; });
            const auto& next = after == track.Keys.end() ? track.Keys.back() : *after;
            const auto& last = after == track.Keys.begin() ? next : *(after - 1);
            const float duration = next.Time - last.Time, share = duration > 0 ? (to - last.Time) / duration : 1;
            const Vec3 a{last.Values[0], last.Values[1], last.Values[2]},
                b{next.Values[0], next.Values[1], next.Values[2]};
            if (track.Kind == Kind::Position)
                object->SetLocalPosition(Lerp(a, b, share));
            else if (track.Kind == Kind::Scale)
                object->SetLocalScale(Lerp(a, b, share));
            else
                object->SetLocalRotation(Slerp(Euler(a), Euler(b), share));
            continue;
        }
        for (const auto& key : track.Keys) {
            // `from` is excluded and `to` included, so that a key on the border of two steps runs
            // once.
            if (key.Time <= from || key.Time > to) continue;
            if (track.Kind == Kind::Signal) {
                m_Signals[engine::Name(key.Text)].Call();
            } else if (track.Kind == Kind::Pause) {
                Pause();
            } else if (track.Kind == Kind::Slow) {
                The<Clock>().Slow(m_Play, key.Values.front());
            } else if (!object) {
                // Signal, Pause and Slow above work without an object; the kinds below need one.
                continue;
            } else if (track.Kind == Kind::Clip) {
                if (auto* animator = object->FindInChildren<Animator>())
                    animator->CrossFade(engine::Name(key.Text), key.Seconds);
            } else if (track.Kind == Kind::Active) {
                object->SetActive(key.IsOn);
            } else if (track.Kind == Kind::Sound) {
                The<Sounds>().Play(key.Text, "Sound", {.FollowedObject = object});
            } else if (track.Kind == Kind::Particles) {
                if (auto* particles = object->FindInChildren<ParticleSystem>())
                    key.IsOn ? particles->Play() : particles->Stop();
            } else {
                object->Call(engine::Name(key.Text), {0, key.Seconds, key.Text, object});
            }
            // Tested after each key, because its callback may have ended this run. A pause does
            // not end it: the remaining keys up to `to` still run.
            if (!m_IsPlaying || play != m_Plays) return false;
        }
    }
    return true;
}

}
