/*
 * Plays a model's clips in layers, chooses states by a controller's rules and poses the bones and
 * the child objects attached to them. Prepare loads the assets and matches children to bones, then
 * Reset fills the parameters and layers and starts the initial states. In a step, Animate goes
 * through the layers: it looks for a transition, advances the phases and calls clip events, and
 * finally MakePose blends the layers into one pose. Game code influences transitions and blending
 * through the parameters. Events run foreign code that can change the state, model or activity of
 * this object, so the code checks again after calling them.
 */
#include "engine/motion/animator.h"

#include "engine/base/clock.h"
#include "engine/base/fields.h"
#include "engine/world/world.h"

#include <algorithm>

namespace engine {

void Animator::Fields(Archive& a) { a("model", m_ModelName)("controller", m_ControllerName); }

void Animator::OnCreate() { Prepare(); }

void Animator::SetModel(const std::string& name)
{
    // The same name still loads if there is no model yet.
    if (name == m_ModelName && m_Model) return;
    m_ModelName = name;
    // Prepare ends with Reset, which puts the parameters back to the controller's defaults. The
    // controller stays the same, so the saved values still fit.
    const std::vector<Controller::Parameter> parameters = m_Parameters;
    Prepare();
    m_Parameters = parameters;
}

void Animator::Prepare()
{
    // The old attachments are needed below: their objects have been moved along with the bones, so
    // their present positions no longer tell the offsets.
    const std::vector<BoneAttachment> before = std::exchange(m_Attachments, {});
    m_ClipNames.clear();
    // Own event lists are indexed by the clips of the old model and can't be used with the new
    // one.
    m_Events = nullptr;
    m_Model = {};
    m_Controller = {};
    auto& assets = The<Assets>();
    if (!m_ModelName.empty()) m_Model = assets.LoadNow<ModelData>("Assets/GameMain/Models/" + m_ModelName + ".model");
    if (!m_ControllerName.empty())
        m_Controller = assets.LoadNow<Controller>("Assets/GameMain/Models/" + m_ControllerName + ".controller");
    if (m_Model) {
        // Names and clips share their indices, so a position found in m_ClipNames is also valid in
        // m_Model->Clips.
        for (const Clip& clip : m_Model->Clips) m_ClipNames.push_back(clip.Name);
        RestPose(*m_Model.Get(), m_Pose);
        ToModelSpace(*m_Model.Get(), m_Pose, m_ModelPose);
        for (size_t i = 0; i < m_Model->Bones.size(); ++i) {
            // If the object already has a child with the name of this bone, the child keeps its position relative to
            // the bone.
            SceneObject* attached = AttachmentOf(int(i));
            if (!attached) attached = &The<World>().Make(m_Model->Bones[i].Name, &Object());
            const auto known = std::find_if(before.begin(), before.end(), [attached](const BoneAttachment& one) {
                return one.Object.Get() == attached;
            });
            // A child met for the first time takes its present local position and rotation as its
            // offset from the bone.
            if (known == before.end())
                m_Attachments.push_back({int(i), attached,
                                         Matrix::Of(attached->LocalPosition(), attached->LocalRotation()),
                                         attached->LocalRotation()});
            else // the object already follows a bone: keep its offset from the bone
                m_Attachments.push_back({int(i), attached, known->Offset, known->Rotation});
        }
    }
    Reset();
}

SceneObject* Animator::AttachmentOf(int bone) const
{
    SceneObject* attached = nullptr;
    for (SceneObject* child : Object().Children()) {
        // Only direct children are searched. If several have the bone's name, the last one is
        // used.
        if (child->Name() == m_Model->Bones[size_t(bone)].Name) attached = child;
    }
    return attached;
}

void Animator::OnEnable()
{
    // renew references that became null while the animated object was hidden
    for (BoneAttachment& attachment : m_Attachments) {
        if (!attachment.Object) attachment.Object = AttachmentOf(attachment.Bone);
    }
    The<Animators>().Add(*this);
    // Poses the bones and children at once instead of leaving them in their old pose until the
    // next step.
    MakePose();
}

void Animator::OnDisable()
{
    The<Animators>().Remove(*this);
    // Parameters and states are not kept while the animator is disabled; it continues from the
    // start states.
    Reset();
}

void Animator::OnReset()
{
    // Reset leaves the speed alone, so it survives disabling and a change of the model, but not
    // this call.
    m_Speed = 1;
    Reset();
}

void Animator::Reset()
{
    m_Parameters.clear();
    if (m_Controller) m_Parameters = m_Controller->Parameters;
    // Without a controller there is one layer without rules, in which Play and CrossFade accept
    // clip names directly.
    m_Layers.assign(m_Controller ? m_Controller->Layers.size() : 1, {});
    if (!m_Model) return;
    for (size_t i = 0; i < m_Layers.size(); ++i) {
        Layer& layer = m_Layers[i];
        if (!m_Controller) continue;
        layer.Rules = &m_Controller->Layers[i];
        // Limits the layer to the root bone and its descendants. With parents -1, 0, 1, 0 and root
        // bone 1, only bones 1 and 2 are marked. If the root bone isn't found, the list stays
        // empty, which MakePose takes as all bones.
        if (const int from = m_Model->FindBone(layer.Rules->RootBone); from >= 0) {
            layer.Bones.assign(m_Model->Bones.size(), false);
            layer.Bones[size_t(from)] = true;
            // One pass is enough only if parents stand before their children in the bone list.
            for (size_t bone = size_t(from) + 1; bone < layer.Bones.size(); ++bone) {
                const int parent = m_Model->Bones[bone].Parent;
                layer.Bones[bone] = parent >= 0 && layer.Bones[size_t(parent)];
            }
        }
        if (!layer.Rules->Start.IsEmpty()) Start(layer.Rules->Start, int(i), 0, 0);
    }
}

Controller::Parameter* Animator::Parameter(engine::Name name)
{
    // The returned pointer leads into m_Parameters, so it must not be kept beyond a Reset.
    for (auto& parameter : m_Parameters) {
        if (parameter.Name == name) return &parameter;
    }
    LogOnce(Level::Warning, "{0}: the animator has no parameter {1}", m_ModelName, name);
    return nullptr;
}

void Animator::Set(engine::Name parameter, float value)
{
    if (auto* found = Parameter(parameter)) found->Value = value;
}

float Animator::Value(engine::Name parameter) const
{
    const auto* found = const_cast<Animator*>(this)->Parameter(parameter);
    // An unknown parameter reads as 0, so a condition that tests for zero holds for it.
    return found ? found->Value : 0;
}

// A trigger stays at 1 until a transition that has it among its conditions starts, or until it is
// reset.
void Animator::Trigger(engine::Name parameter) { Set(parameter, 1); }

void Animator::ResetTrigger(engine::Name parameter) { Set(parameter, 0); }

void Animator::Play(engine::Name state, int layer, float from) { Start(state, layer, from, 0); }

void Animator::CrossFade(engine::Name state, float seconds, int layer) { Start(state, layer, 0, seconds); }

bool Animator::Find(engine::Name state, const Layer& layer, Playing& found) const
{
    found.Name = state;
    const auto add = [&](engine::Name clip, float x, float y) {
        const auto match = std::find(m_ClipNames.begin(), m_ClipNames.end(), clip);
        // Clips that this model lacks are left out. A state can be played as long as one of its
        // clips exists.
        if (match != m_ClipNames.end()) found.Clips.push_back({int(match - m_ClipNames.begin()), x, y, 1});
    };
    if (layer.Rules) {
        for (const auto& rules : layer.Rules->States) {
            // A controller state hides a clip of the same name. If none of the state's clips
            // exist, the search fails rather than trying that clip.
            if (rules.Name != state) continue;
            found.State = &rules;
            for (const auto& clip : rules.Clips) add(clip.Clip, clip.X, clip.Y);
            return !found.Clips.empty();
        }
    }
    add(state, 0, 0);
    return !found.Clips.empty();
}

bool Animator::Start(engine::Name state, int number, float from, float fade)
{
    if (!m_Model || number < 0 || size_t(number) >= m_Layers.size()) return false;
    Layer& layer = m_Layers[size_t(number)];
    Playing next;
    // An empty name is allowed: the layer then has no current clips and the previous state fades
    // out.
    if (!state.IsEmpty() && !Find(state, layer, next)) {
        LogOnce(Level::Warning, "{0}: there is no clip or state {1}", m_ModelName, state);
        return false;
    }
    next.Phase = Clamp01(from);
    layer.FadeSeconds = layer.FadeRemaining = fade;
    // Only one previous state is kept. Starting a third state during a fade drops the one that was
    // still fading out.
    layer.Previous = std::move(layer.Current);
    layer.Current = std::move(next);
    return true;
}

engine::Name Animator::State(int layer) const
{
    return layer >= 0 && size_t(layer) < m_Layers.size() ? m_Layers[size_t(layer)].Current.Name : engine::Name();
}

float Animator::Progress(int layer) const
{
    if (layer < 0 || size_t(layer) >= m_Layers.size()) return 0;
    const Playing& now = m_Layers[size_t(layer)].Current;
    // A looping clip counts as at its end in the step in which it wraps, so the progress is 1
    // there even if the phase is already 0.05.
    return now.IsAtEnd ? 1 : now.Phase;
}

float Animator::Length(engine::Name clip) const
{
    const auto found = std::find(m_ClipNames.begin(), m_ClipNames.end(), clip);
    if (found != m_ClipNames.end()) return m_Model->Clips[size_t(found - m_ClipNames.begin())].Seconds;
    LogOnce(Level::Warning, "{0}: there is no clip {1}", m_ModelName, clip);
    return 0;
}

std::span<const Clip> Animator::Clips() const
{
    return m_Model ? std::span<const Clip>(m_Model->Clips) : std::span<const Clip>();
}

void Animator::AddAnimationEvent(const std::string& clipName, const std::string& operation, float progress,
                                 int intValue, float floatValue, const std::string& text, Ref<SceneObject> object)
{
    const Clip* clip = m_Model ? m_Model->FindClip(clipName) : nullptr;
    if (!clip) return;
    // Events store seconds, while `progress` is a fraction: 0.25 of a clip of 2 seconds gives 0.5.
    // An empty text is replaced by the clip's name.
    const ClipEvent event{
        clip->Seconds * progress, operation, text.empty() ? clipName : text, intValue, floatValue, object};
    EventLists lists;
    // The lists are copied, because the clips' own events belong to the model and CallEvents may
    // be going through the present lists. Once set, m_Events replaces the events of all clips for
    // this animator.
    for (size_t i = 0; i < Clips().size(); ++i) lists.push_back(m_Events ? (*m_Events)[i] : Clips()[i].Events);
    auto& events = lists[size_t(clip - Clips().data())];
    const auto isSame = [&](const ClipEvent& other) {
        return other.Call == event.Call && std::abs(other.Time - event.Time) < 1e-5f && other.Text == event.Text &&
               other.Int == event.Int && other.Float == event.Float && other.Object == event.Object;
    };
    // Adding the same event again has no effect, so repeated setup code doesn't multiply the
    // calls.
    if (std::any_of(events.begin(), events.end(), isSame)) return;
    const auto isEarlier = [](const ClipEvent& a, const ClipEvent& b) { return a.Time < b.Time; };
    // Keeps the list sorted by time; an event with an equal time goes behind those already there.
    events.insert(std::upper_bound(events.begin(), events.end(), event, isEarlier), event);
    m_Events = std::make_shared<EventLists>(std::move(lists));
}

// One empty list per clip silences the events. A null pointer would bring the clips' own events
// back.
void Animator::CleanAllEvent() { m_Events = std::make_shared<EventLists>(Clips().size()); }

void Animator::SetLayerWeight(int layer, float weight)
{
    if (layer >= 0 && size_t(layer) < m_Layers.size()) m_Layers[size_t(layer)].Weight = Clamp01(weight);
}

void Animator::Animate(float elapsed)
{
    if (!m_Model) return;
    // At speed 0 neither transitions nor time go on, but the pose is still made.
    if (m_Speed != 0) {
        for (size_t i = 0; i < m_Layers.size(); ++i) {
            // The transition comes first, so a state started here already advances by this step's
            // time.
            StartTransition(m_Layers[i]);
            Advance(m_Layers[i], elapsed * m_Speed);
            if (!IsLive()) return; // a clip's event has deactivated the object
        }
    }
    MakePose();
}

// Starts at most one transition per step: the first one whose conditions are true and whose state this model can
// play.
void Animator::StartTransition(Layer& layer)
{
    if (!layer.Rules) return;
    using Test = Controller::Condition::Test;
    for (const auto& transition : layer.Rules->Transitions) {
        // A transition from any state would restart its own target in every step while its
        // conditions hold. It is therefore skipped if the target is playing, unless one of its
        // conditions is a trigger.
        const bool isAgain =
            transition.To == layer.Current.Name &&
            std::none_of(transition.Conditions.begin(), transition.Conditions.end(), [&](const auto& condition) {
                // A trigger can restart the state that is playing.
                return condition.Kind == Test::IsSet && Parameter(condition.Parameter)->IsTrigger;
            });
        if (transition.From.IsEmpty() ? isAgain : transition.From != layer.Current.Name) continue;
        const auto holds = [&](const Controller::Condition& condition) {
            // Answered before Value is called, because this test reads no parameter.
            if (condition.Kind == Test::IsAtEnd) return layer.Current.IsAtEnd;
            const float value = Value(condition.Parameter);
            switch (condition.Kind) {
            case Test::IsNot: return value == 0;
            case Test::IsAbove: return value > condition.Value;
            case Test::IsBelow: return value < condition.Value;
            default: return value != 0;
            }
        };
        // A transition without conditions passes here and starts as soon as its `From` fits.
        if (!std::all_of(transition.Conditions.begin(), transition.Conditions.end(), holds)) continue;
        // the model has no such clip
        if (Playing there; !transition.To.IsEmpty() && !Find(transition.To, layer, there)) continue;
        // Triggers are used up only once the transition is certain to start. One that fails an
        // earlier check leaves them set for others.
        for (const auto& condition : transition.Conditions) {
            if (condition.Parameter.IsEmpty()) continue;
            if (auto* parameter = Parameter(condition.Parameter); parameter->IsTrigger) parameter->Value = 0;
        }
        // The layer's number comes from its address, so `layer` must be an element of m_Layers and
        // not a copy.
        Start(transition.To, int(&layer - m_Layers.data()), 0, layer.Rules->Fade);
        return;
    }
}

// Calculates the weights of blended clips: the nearer a clip's point is to the current parameters, the higher its
// weight. A clip exactly at the parameters has the full weight.
void Animator::CalculateWeights(Playing& playing) const
{
    // A single clip keeps the weight 1 it got in Find.
    if (!playing.State || playing.Clips.size() < 2) return;
    const float x = Value(playing.State->X), y = playing.State->Y.IsEmpty() ? 0 : Value(playing.State->Y);
    float sum = 0;
    if (playing.State->Y.IsEmpty()) {
        // If the state has only one parameter, blend the two clips nearest to its value.
        const BlendedClip *below = nullptr, *above = nullptr;
        for (const BlendedClip& clip : playing.Clips) {
            if (clip.X <= x && (!below || clip.X > below->X)) below = &clip;
            if (clip.X >= x && (!above || clip.X < above->X)) above = &clip;
        }
        // With clips at 0, 1 and 3 and the value 1.5, the range is 2 and the weights are 0, 0.75
        // and 0.25. Beyond the outermost clips, or exactly on a clip, the range is 0 and one clip
        // gets the full weight.
        const float range = below && above ? above->X - below->X : 0;
        for (BlendedClip& clip : playing.Clips) {
            clip.Weight = 0;
            if (&clip == below)
                clip.Weight = range > 0 ? (above->X - x) / range : 1;
            else if (&clip == above)
                clip.Weight = range > 0 ? (x - below->X) / range : 1;
        }
        return;
    }
    for (BlendedClip& clip : playing.Clips) {
        // `away` is the squared distance and is squared once more, so distant clips fade quickly.
        // The small constant prevents a division by zero: a clip at the point gets 10000, one at
        // distance 1 about 1.
        const float away = (clip.X - x) * (clip.X - x) + (clip.Y - y) * (clip.Y - y);
        clip.Weight = 1 / (away * away + 1e-4f);
        sum += clip.Weight;
    }
    for (BlendedClip& clip : playing.Clips) clip.Weight /= sum;
}

void Animator::Advance(Layer& layer, float elapsed)
{
    // The absolute value lets a fade finish when the animation runs backwards too.
    if (layer.FadeRemaining > 0) layer.FadeRemaining = std::max(layer.FadeRemaining - std::abs(elapsed), 0.f);
    const auto move = [&](Playing& playing, bool callsEvents) {
        if (playing.Clips.empty()) return;
        CalculateWeights(playing);
        float seconds = 0;
        const BlendedClip* heaviest = &playing.Clips.front();
        for (const BlendedClip& clip : playing.Clips) {
            // Blended clips share one phase, which moves by their weighted mean length. With 1 and
            // 2 seconds at equal weights, the mean is 1.5 seconds, and 0.3 seconds move the phase
            // by 0.2.
            seconds += m_Model->Clips[size_t(clip.Clip)].Seconds * clip.Weight;
            if (clip.Weight > heaviest->Weight) heaviest = &clip;
        }
        // The heaviest clip alone decides whether the state loops and which events are called, so
        // blending doesn't call the events of several clips.
        const int clip = heaviest->Clip;
        const Clip& eventClip = m_Model->Clips[size_t(clip)];
        const float factor = playing.State && !playing.State->Speed.IsEmpty() ? Value(playing.State->Speed) : 1;
        const float from = playing.Phase;
        float to = seconds > 1e-4f ? from + elapsed * factor / seconds : 1;
        const bool wasAtEnd = playing.IsAtEnd, isFresh = std::exchange(playing.IsFirstStep, false);
        const float first = isFresh && from == 0 ? -1 : from; // the first step includes an event at time 0
        if (to >= 1 - 1e-4f && !eventClip.Loops) {
            playing.Phase = 1;
            playing.IsAtEnd = true;
            // The limit 2 lies beyond any phase, so that rounding can't cut off an event at the
            // very end. `wasAtEnd` keeps a finished clip from calling its events in every later
            // step.
            if (callsEvents && !wasAtEnd) CallEvents(clip, first, 2);
            return;
        }
        // From 0.9 to 2.3 there are 2 rounds and the phase becomes 0.3: the events after 0.9 are
        // called, then one whole loop, then those up to 0.3. Playing backwards wraps as well: -0.2
        // gives phase 0.8.
        const float rounds = std::floor(to);
        playing.Phase = to - rounds;
        playing.IsAtEnd = rounds > 0; // true: a looping clip has reached its end, so the condition "end" is met
        if (!callsEvents) return;
        if (rounds <= 0) return CallEvents(clip, first, playing.Phase);
        const engine::Name stateName = playing.Name; // copied: an event may start another state
        CallEvents(clip, first, 2);
        // If the clip is shorter than the step, call all events once for each complete loop.
        for (float round = 1; round < rounds && layer.Current.Name == stateName; ++round) CallEvents(clip, -1, 2);
        // `playing` refers to the layer's current state. If an event has started another one, the
        // phase read here would belong to that state, hence the comparison of names.
        if (layer.Current.Name == stateName) CallEvents(clip, -1, playing.Phase);
    };
    // The fading state goes first, because an event of the current one can start a new state and
    // so move the current one into Previous. It calls no events.
    if (layer.FadeRemaining > 0) move(layer.Previous, false);
    move(layer.Current, true);
}

// Calls the events after `from` and up to `to`, which are positions in the clip from 0 to 1. If an event changes the
// model, the remaining events are skipped.
void Animator::CallEvents(int number, float from, float to)
{
    const engine::Name name = m_ClipNames[size_t(number)];
    // A separate handle, so that `clip` doesn't depend on m_Model, which an event can replace.
    const Asset<ModelData> model = m_Model;
    const Clip& clip = model->Clips[size_t(number)];
    const std::shared_ptr<const EventLists> events = m_Events; // kept, because an event may replace the lists
    const float seconds = std::max(clip.Seconds, 1e-4f);
    for (const ClipEvent& event : events ? (*events)[size_t(number)] : clip.Events) {
        // The start is excluded and the end included, so an event at 0.4 is called once by the
        // steps from 0.2 to 0.4 and from 0.4 to 0.6.
        if (event.Time / seconds <= from || event.Time / seconds > to) continue;
        Call(event);
        if (!m_Model || size_t(number) >= m_ClipNames.size() || m_ClipNames[size_t(number)] != name) return;
    }
}

// Calls the first component that handles the operation, from this object upwards.
void Animator::Call(const ClipEvent& event)
{
    const CallValues values{event.Int, event.Float, event.Text, event.Object};
    const engine::Name operation(event.Call);
    for (SceneObject* object = &Object(); object; object = object->Parent()) {
        bool isAnswered = false;
        CallEach(object->Components(), [&](Component& component) {
            // After one component has answered, the rest of this object's components are passed
            // over and the parents are not asked.
            if (!isAnswered)
                TryCall(Hook{component, "OnCall"}, [&] { isAnswered = component.OnCall(operation, values); });
        });
        if (isAnswered) return;
    }
    LogOnce(Level::Warning, "{0}: no component handles {1}", m_ModelName, event.Call);
}

// `pose` must hold the rest pose on entry. It must not be m_Blend, which is overwritten here for
// the second and later clips.
void Animator::MixIn(const Playing& playing, Pose& pose)
{
    float sum = 0;
    for (const BlendedClip& blended : playing.Clips) {
        if (blended.Weight < 0.01f && playing.Clips.size() > 1) continue;
        const Clip& clip = m_Model->Clips[size_t(blended.Clip)];
        sum += blended.Weight;
        // True only for the first clip used, which is sampled straight into `pose` because there
        // is nothing to mix it with yet.
        if (sum == blended.Weight) {
            SamplePose(clip, playing.Phase * clip.Seconds, pose);
            continue;
        }
        RestPose(*m_Model.Get(), m_Blend);
        SamplePose(clip, playing.Phase * clip.Seconds, m_Blend);
        // Dividing by the sum so far gives each clip its share in the end. Weights 0.5, 0.25 and
        // 0.25 are mixed in with 1, 1/3 and 1/4, which leaves the first clip at 1 * 2/3 * 3/4 =
        // 0.5.
        MixPose(pose, m_Blend, blended.Weight / sum);
    }
}

void Animator::MakePose()
{
    if (!m_Model) return;
    const ModelData& model = *m_Model.Get();
    RestPose(model, m_Pose);
    for (const Layer& layer : m_Layers) {
        // The share of the previous state, falling from 1 to 0: with 0.05 of 0.2 seconds remaining
        // it is 0.25.
        const float fade = layer.FadeSeconds > 0 ? layer.FadeRemaining / layer.FadeSeconds : 0;
        const bool isBase = &layer == &m_Layers.front();
        const bool hasNow = !layer.Current.Clips.empty(), hasBefore = fade > 0 && !layer.Previous.Clips.empty();
        if (!hasNow && !hasBefore) continue;
        float weight = layer.Weight; // reduced while the layer's clip fades in or out
        // If both states have clips, they are blended with each other below and the layer keeps
        // its weight. If only one has, the whole layer fades in or out over the layers beneath.
        if (!isBase) weight *= hasNow && hasBefore ? 1 : hasNow ? 1 - fade : fade;
        if (isBase) {
            // The base layer ignores its weight and bone list. Without current clips, m_Pose still
            // holds the rest pose, so the previous state fades into that.
            if (hasNow) MixIn(layer.Current, m_Pose);
            if (hasBefore) {
                RestPose(model, m_Other);
                MixIn(layer.Previous, m_Other);
                MixPose(m_Pose, m_Other, fade);
            }
            continue;
        }
        Pose& upper = m_Other;
        RestPose(model, upper);
        MixIn(hasNow ? layer.Current : layer.Previous, upper);
        if (hasNow && hasBefore) {
            // m_ModelPose serves as a spare buffer here; its real content is calculated after the
            // last layer.
            RestPose(model, m_ModelPose);
            MixIn(layer.Previous, m_ModelPose);
            MixPose(upper, m_ModelPose, fade);
        }
        for (size_t i = 0; i < upper.size(); ++i) {
            if (layer.Bones.empty() || layer.Bones[i]) continue;
            // Bones outside the layer take the pose of the layers below, so mixing leaves them as
            // they are.
            upper[i] = m_Pose[i];
        }
        MixPose(m_Pose, upper, weight);
    }
    ToModelSpace(model, m_Pose, m_ModelPose);
    m_SkinMatrices.resize(m_ModelPose.size());
    for (size_t i = 0; i < m_ModelPose.size(); ++i) m_SkinMatrices[i] = SkinMatrix(model.Bones[i], m_ModelPose[i]);
    for (const BoneAttachment& attachment : m_Attachments) {
        SceneObject* object = attachment.Object.Get();
        if (!object) continue;
        const BonePose& bone = m_ModelPose[size_t(attachment.Bone)];
        // The offset is scaled and turned with the bone. A bone at (0, 1, 0) with scale 2 and no
        // rotation puts an offset of (0, 0.1, 0) at (0, 1.2, 0).
        object->SetLocalPosition(bone.Position + bone.Rotation * (bone.Scale * attachment.Offset.Position));
        object->SetLocalRotation(bone.Rotation * attachment.Rotation);
    }
}

void Animators::Step()
{
    // Read once, so that all animations of this step advance by the same time.
    const float elapsed = The<Clock>().Elapsed();
    m_Live.ForEach([&](Animated& one) {
        // Manual ones are passed over here and move only when other code calls Animate.
        if (!one.IsManual()) TryCall("an animation", [&] { one.Animate(elapsed); });
    });
}

}
