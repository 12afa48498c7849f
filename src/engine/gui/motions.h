#pragma once
#include "engine/gui/package.h"
#include "engine/gui/widget.h"

#include <memory>
#include <vector>

namespace engine::gui {

// Runs all motions and fades of widgets, in real time.
class Motions {
public:
    void Play(Widget& widget, const MotionPlan& plan, Handler done);
    void Stop(Widget& widget, const MotionPlan* plan); // `plan` null: stops all motions and the fade
    // Ends all motions of the widget without calling handlers. Loops stop, other motions jump to their end state.
    void FinishAll(Widget& widget);
    bool IsPlaying(const Widget& widget, const MotionPlan& plan) const;
    void Finish(Widget& widget, const MotionPlan& plan, bool withCalls);
    // sets all motions except loops to their end state, without calling handlers
    void FinishAllIn(const Widget& form);
    void StartTransition(Widget& widget, float seconds, const Skin& skin, Vec2 position, Vec2 size, float alpha,
                         Vec2 scale, float rotation, Color color);
    void Frame(float seconds);

private:
    struct Step {
        Ref<Widget> Target;
        bool HasBegun = false, IsOver = false;
        Color From[8]; // start values of the properties that this step of the motion changes
    };
    struct Run : Pooled {
        Ref<Widget> Owner;
        const MotionPlan* Plan;
        float Time = 0;
        PooledVector<Step> Steps;
        Handler Done;
        bool IsOver = false;
    };
    struct Transition {
        Ref<Widget> Target;
        float Seconds, Time = 0;
        Vec2 Position, Size, Scale;
        float Alpha, Rotation;
        Color Tint;
        Vec2 ScaleTo;
        float AlphaTo, RotationTo;
        Color TintTo;
        Skin SkinFrom; // skin of the widget before the change
    };
    static void Write(Run& run, size_t i, bool toTheEnd);
    static void Call(Run& run, const MotionStep& step);
    void EndTransition(Widget& widget);
    void Advance(Run& run, float seconds, bool withCalls);

    std::vector<std::unique_ptr<Run>> m_Runs;
    std::vector<Transition> m_Transitions;
};

}
