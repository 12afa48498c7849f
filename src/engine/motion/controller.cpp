#include "engine/motion/controller.h"

#include "engine/base/json.h"
#include "engine/base/text.h"

namespace engine {

namespace {

[[noreturn]] void FailAt(const Json& json, const std::string& text) { throw JsonError(json.Line, text); }

float Number(const Json& json)
{
    if (json.IsBool()) return json.Kind == JsonKind::True;
    if (json.Kind != JsonKind::Number) FailAt(json, "a number is expected");
    return ToFloat(json.Text);
}

Controller::Condition ReadCondition(std::string_view text)
{
    using Test = Controller::Condition::Test;
    text = Trim(text);
    if (text == "end") return {Test::IsAtEnd, {}, 0};
    if (text.starts_with('!')) return {Test::IsNot, Name(Trim(text.substr(1))), 0};
    const size_t sign = text.find_first_of("<>");
    if (sign == text.npos) return {Test::IsSet, Name(text), 0};
    return {text[sign] == '>' ? Test::IsAbove : Test::IsBelow, Name(Trim(text.substr(0, sign))),
            ToFloat(Trim(text.substr(sign + 1)))};
}

Controller::State ReadState(const std::string& name, const Json& json)
{
    Controller::State state{.Name = Name(name)};
    for (const auto& [key, value] : json.Members) {
        if (key == "clip") {
            state.Clips = {{Name(value.Text), 0, 0}};
        } else if (key == "speed") {
            state.Speed = Name(value.Text);
        } else if (key == "blend") {
            if (value.Members.empty() || value.Members.size() > 2) FailAt(value, "a blend has one or two parameters");
            state.X = Name(value.Members[0].second.Text);
            if (value.Members.size() == 2) state.Y = Name(value.Members[1].second.Text);
        } else if (key == "clips") {
            for (const auto& [clip, at] : value.Members) {
                const bool isPoint = at.Kind == JsonKind::List;
                if (isPoint && at.Members.size() != 2) FailAt(at, "a clip needs one or two numbers");
                state.Clips.push_back({Name(clip), Number(isPoint ? at.Members[0].second : at),
                                       isPoint ? Number(at.Members[1].second) : 0});
            }
        } else {
            FailAt(value, Format("a state has no \"{0}\"", key));
        }
    }
    if (state.Clips.empty()) FailAt(json, Format("state {0} has no clip", name));
    return state;
}

Controller::Layer ReadLayer(const Json& json)
{
    Controller::Layer layer;
    for (const auto& [key, value] : json.Members) {
        if (key == "from") {
            layer.RootBone = value.Text;
        } else if (key == "start") {
            layer.Start = Name(value.Text);
        } else if (key == "fade") {
            layer.Fade = Number(value);
        } else if (key == "states") {
            for (const auto& [name, state] : value.Members) layer.States.push_back(ReadState(name, state));
        } else if (key == "transitions") {
            for (const auto& [states, conditions] : value.Members) {
                const auto ends = Split(states, '>');
                if (ends.size() != 2)
                    FailAt(conditions, Format("\"{0}\" is not a transition such as \"Idle > Run\"", states));
                const auto from = Trim(ends[0]);
                for (const auto alternative : Split(conditions.Text, '|')) {
                    Controller::Transition transition{from == "*" ? Name() : Name(from), Name(Trim(ends[1])), {}};
                    for (const auto condition : Split(alternative, '&'))
                        transition.Conditions.push_back(ReadCondition(condition));
                    layer.Transitions.push_back(std::move(transition));
                }
            }
        } else {
            FailAt(value, Format("a layer has no \"{0}\"", key));
        }
    }
    return layer;
}

}

std::shared_ptr<Controller> Controller::Read(const std::string&, std::string_view bytes)
{
    const Json json = ParseJson(bytes);
    auto controller = std::make_shared<Controller>();
    for (const auto& [key, value] : json.Members) {
        if (key == "parameters") {
            for (const auto& [name, at] : value.Members) {
                const bool isTrigger = at.Text == "trigger";
                controller->Parameters.push_back({Name(name), isTrigger ? 0 : Number(at), isTrigger});
            }
        } else if (key == "layers") {
            for (const auto& [none, layer] : value.Members) controller->Layers.push_back(ReadLayer(layer));
        } else {
            FailAt(value, Format("a controller has no \"{0}\"", key));
        }
    }
    if (controller->Layers.empty()) FailAt(json, "a controller has at least one layer");
    const auto has = [&](Name name) {
        const auto& all = controller->Parameters;
        return name.IsEmpty() ||
               std::any_of(all.begin(), all.end(), [&](const Parameter& p) { return p.Name == name; });
    };
    for (const Layer& layer : controller->Layers) {
        for (const State& state : layer.States) {
            for (const Name name : {state.X, state.Y, state.Speed}) {
                if (!has(name)) Fail("state {0} uses the unknown parameter {1}", state.Name, name);
            }
        }
        for (const Transition& transition : layer.Transitions) {
            for (const Condition& condition : transition.Conditions) {
                if (!has(condition.Parameter))
                    Fail("the transition to {0} uses the unknown parameter {1}", transition.To, condition.Parameter);
            }
        }
    }
    return controller;
}

}
