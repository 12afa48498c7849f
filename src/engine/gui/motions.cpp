/*
 * Plays motions on widgets and blends a widget from an old look to a new one. Play creates a run
 * for a plan, Frame moves the runs on by the elapsed time, Advance begins the steps that are due,
 * and Write computes and sets the values. A run that ends is just marked as over and is erased
 * after the loop in Frame, so handlers may start and stop motions while the list is in use.
 * Transitions are a separate list that Frame updates after the runs.
 */
#include "engine/gui/motions.h"

#include "engine/base/log.h"
#include "engine/gui/parts.h"
#include "engine/motion/tween.h"

#include <algorithm>

namespace engine::gui {

namespace {
using EventType = MotionStep::Property;

Color Mix(const Color& from, const Color& to, float part) { return from + (to - from) * part; } // `part` may exceed 1
}

// Takes the start values on the first call for a step, then sets the step's properties for the
// current time. Taking them this late lets a step continue from where an earlier step has left the
// widget.
void Motions::Write(Run& run, size_t i, bool toTheEnd)
{
    const MotionStep& step = run.Plan->Steps[i];
    Step& state = run.Steps[i];
    if (!state.HasBegun) {
        state.HasBegun = true;
        Widget* target = run.Owner->Find(step.Target);
        if (!target)
            LogOnce(Level::Error, "{0}: motion {1} refers to a missing widget \"{2}\"", run.Owner->Path(),
                    run.Plan->Name, step.Target);
        state.Target = target;
        for (size_t c = 0; target && c < step.Changes.size() && c < std::size(state.From); ++c) {
            const MotionStep::Change& change = step.Changes[c];
            Color now;
            switch (change.ChangedProperty) {
            case EventType::Dx: now.R = target->m_Shift.X; break;
            case EventType::Dy: now.R = target->m_Shift.Y; break;
            // X may be negative, so Y gives the size. Writing 0.5 to a scale of {-1, 1} gives
            // {-0.5, 0.5}.
            case EventType::Scale: now.R = target->m_Scale.Y; break;
            case EventType::Alpha: now.R = target->m_Alpha; break;
            case EventType::Rot: now.R = target->m_Rotation; break;
            case EventType::Color: now = target->m_Color; break;
            case EventType::Amount:
                if (!target->HasAmount())
                    LogOnce(Level::Error,
                            "{0}: motion {1} sets the amount of \"{2}\", which is neither a bar nor a picture",
                            run.Owner->Path(), run.Plan->Name, step.Target);
                now.R = target->m_Amount;
                break;
            case EventType::Wipe: now.R = target->m_Wipe; break;
            }
            state.From[c] = change.From.value_or(now);
        }
    }
    Widget* target = state.Target.Get();
    // Example: a step that starts at 0.2 and lasts 0.5 has gone 0.2 of its way at time 0.3. A
    // duration of 0 counts as finished, which avoids a division by zero.
    const float t = toTheEnd || step.Duration <= 0 ? 1 : (run.Time - step.Start) / step.Duration;
    state.IsOver = t >= 1;
    if (!target) return;
    const float eased = Eased(step.Ease, t);
    for (size_t c = 0; c < step.Changes.size() && c < std::size(state.From); ++c) {
        const MotionStep::Change& change = step.Changes[c];
        // The last write takes the end value itself, so neither rounding nor an ease that
        // overshoots leaves a remainder.
        const Color value = state.IsOver ? change.To : Mix(state.From[c], change.To, eased);
        switch (change.ChangedProperty) {
        case EventType::Dx: target->m_Shift.X = value.R; break;
        case EventType::Dy: target->m_Shift.Y = value.R; break;
        case EventType::Scale: target->m_Scale = {target->m_Scale.X < 0 ? -value.R : value.R, value.R}; break;
        case EventType::Alpha: target->m_Alpha = value.R; break;
        case EventType::Rot: target->m_Rotation = value.R; break;
        case EventType::Color: target->SetColor(value); break;
        case EventType::Amount: target->m_Amount = Clamp01(value.R); break;
        case EventType::Wipe: target->m_Wipe = value.R; break;
        }
    }
}

void Motions::Call(Run& run, const MotionStep& step)
{
    Widget* owner = run.Owner.Get();
    if (!owner) return;
    if (!step.Play.empty()) {
        TryCall("a motion", [&] { owner->At(step.Target).Play(step.Play); });
        return;
    }
    for (const auto& [name, handler] : owner->EnsureParts().MotionCalls) {
        if (name == step.Call) return CallHandler("a motion's call", handler);
    }
}

// An active run of the same plan on this widget is replaced, without calling its `done`. `plan` is
// kept by address and must outlive the run.
void Motions::Play(Widget& widget, const MotionPlan& plan, Handler done)
{
    Stop(widget, &plan);
    auto run = std::make_unique<Run>();
    run->Owner = &widget;
    run->Plan = &plan;
    run->Steps.resize(plan.Steps.size());
    run->Done = std::move(done);
    // Apply the changes of time 0 immediately, so that no frame shows the widget's old state.
    for (size_t i = 0; i < plan.Steps.size() && plan.Steps[i].Start <= 0; ++i) {
        // Calls at time 0 wait for the next Advance, so Play itself runs no handler.
        if (!plan.Steps[i].Changes.empty()) Write(*run, i, false);
    }
    m_Runs.push_back(std::move(run));
}

void Motions::Stop(Widget& widget, const MotionPlan* plan)
{
    for (const auto& run : m_Runs) {
        // Marks the run instead of erasing it, because a handler may call Stop while Frame or
        // Advance is still working with the list.
        if (run->Owner == &widget && (!plan || run->Plan == plan)) run->IsOver = true;
    }
    if (!plan) EndTransition(widget);
}

void Motions::FinishAll(Widget& widget)
{
    for (size_t i = 0; i < m_Runs.size(); ++i) {
        Run& run = *m_Runs[i];
        if (run.IsOver || run.Owner != &widget) continue;
        // Adding the whole length plus 1 passes the end from wherever the motion stands: with
        // length 0.5, time 0.2 becomes 1.7.
        if (!run.Plan->IsLoop) Advance(run, run.Plan->Length + 1, false);
        run.IsOver = true;
    }
    EndTransition(widget);
}

void Motions::EndTransition(Widget& widget)
{
    std::erase_if(m_Transitions, [&](const Transition& transition) { return transition.Target == &widget; });
    if (widget.m_Parts) widget.m_Parts->ChangingSkin.reset();
}

bool Motions::IsPlaying(const Widget& widget, const MotionPlan& plan) const
{
    return std::any_of(m_Runs.begin(), m_Runs.end(),
                       [&](const auto& run) { return !run->IsOver && run->Plan == &plan && run->Owner == &widget; });
}

void Motions::Advance(Run& run, float seconds, bool withCalls)
{
    run.Time += seconds;
    const MotionPlan& plan = *run.Plan;
    for (size_t i = 0; i < plan.Steps.size() && plan.Steps[i].Start <= run.Time; ++i) {
        const MotionStep& step = plan.Steps[i];
        // A handler of an earlier step may have destroyed the owner, so this is tested again for
        // each step.
        if (run.Steps[i].IsOver || !run.Owner) continue;
        if (!step.Changes.empty()) Write(run, i, false);
        if (step.Call.empty() && step.Play.empty()) {
            run.Steps[i].IsOver |= step.Changes.empty();
            continue;
        }
        // Set before the call, so that a handler which finishes this motion does not trigger the
        // same step again.
        run.Steps[i].IsOver = true;
        if (withCalls) Call(run, step);
        if (run.IsOver) return; // the called handler has stopped or restarted this motion
    }
    if (run.Time < plan.Length) return;
    if (plan.IsLoop && plan.Length > 0) {
        // Keeps the surplus so that the loop stays in time: with length 2, time 2.3 becomes 0.3.
        // The steps begin anew and take fresh start values where the plan gives none.
        run.Time = std::fmod(run.Time, plan.Length);
        for (Step& step : run.Steps) step.HasBegun = step.IsOver = false;
        return;
    }
    run.IsOver = true;
    if (withCalls && run.Owner) CallHandler("the end of a motion", std::move(run.Done));
}

void Motions::Finish(Widget& widget, const MotionPlan& plan, bool withCalls)
{
    for (size_t i = 0; i < m_Runs.size(); ++i) {
        Run& run = *m_Runs[i];
        if (run.IsOver || run.Plan != &plan || run.Owner != &widget) continue;
        if (plan.IsLoop) {
            run.IsOver = true;
        } else {
            Advance(run, plan.Length + 1, withCalls);
        }
        return;
    }
}

void Motions::FinishAllIn(const Widget& form)
{
    for (size_t i = 0; i < m_Runs.size(); ++i) {
        Run& run = *m_Runs[i];
        if (run.IsOver || run.Plan->IsLoop) continue;
        if (run.Owner && run.Owner->IsWithin(form)) Advance(run, run.Plan->Length + 1, false);
    }
}

// The parameters describe the old look; the goals are read from the widget, so the new state must
// be set before this call.
void Motions::StartTransition(Widget& widget, float seconds, const Skin& skin, Vec2 position, Vec2 size, float alpha,
                              Vec2 scale, float rotation, Color color)
{
    EndTransition(widget);
    Transition transition;
    transition.Target = &widget;
    transition.Seconds = seconds;
    transition.Position = position;
    transition.Size = size;
    transition.Alpha = alpha;
    transition.Scale = scale;
    transition.Rotation = rotation;
    transition.Tint = color;
    transition.AlphaTo = widget.m_Alpha;
    transition.ScaleTo = widget.m_Scale;
    transition.RotationTo = widget.m_Rotation;
    transition.TintTo = widget.m_Color;
    transition.SkinFrom = skin;
    m_Transitions.push_back(transition);
}

void Motions::Frame(float seconds)
{
    for (size_t i = 0, count = m_Runs.size(); i < count; ++i) { // new motions start in the next frame
        if (!m_Runs[i]->IsOver && m_Runs[i]->Owner) Advance(*m_Runs[i], seconds, true);
    }
    std::erase_if(m_Runs, [](const auto& run) { return run->IsOver || !run->Owner; });

    for (Transition& transition : m_Transitions) {
        Widget* widget = transition.Target.Get();
        transition.Time += seconds;
        if (!widget) continue;
        const float t = Eased(Ease::OutQuad, transition.Time / transition.Seconds);
        // The layout is computed anew first, because SetBounds below overwrites the bounds with
        // mixed ones, and the next frame would take those as the goal. At half the time OutQuad
        // gives 0.75, so a move from 0 to 100 stands at 75.
        if (widget->m_Parent) widget->m_Parent->InvalidateLayout(); // a new text may have another size
        widget->UpdateLayout();
        widget->SetBounds(Lerp(transition.Position, widget->m_Position, t), Lerp(transition.Size, widget->m_Size, t));
        // Writes just the values that differ between the two states, so a motion can drive the
        // others meanwhile.
        if (transition.Alpha != transition.AlphaTo) widget->m_Alpha = Lerp(transition.Alpha, transition.AlphaTo, t);
        if (transition.Scale != transition.ScaleTo) widget->m_Scale = Lerp(transition.Scale, transition.ScaleTo, t);
        if (transition.Rotation != transition.RotationTo)
            widget->m_Rotation = Lerp(transition.Rotation, transition.RotationTo, t);
        if (transition.Tint != transition.TintTo) widget->m_Color = Lerp(transition.Tint, transition.TintTo, t);
        if (transition.SkinFrom == widget->m_Props->Skin) continue;
        Skin skin = widget->m_Props->Skin;
        // Only these four colours are mixed; radius, line width and the rest of the skin change at
        // once.
        for (Color Skin::*color : {&Skin::TopColor, &Skin::BottomColor, &Skin::LineColor, &Skin::LipColor})
            skin.*color = Lerp(transition.SkinFrom.*color, skin.*color, t);
        widget->EnsureParts().ChangingSkin = skin;
        if (transition.Time >= transition.Seconds) widget->EnsureParts().ChangingSkin.reset();
    }
    std::erase_if(m_Transitions, [](const Transition& transition) {
        return !transition.Target || transition.Time >= transition.Seconds;
    });
}

}
