#pragma once
#include "engine/base/name.h"
#include "engine/motion/model.h"

#include <memory>

namespace engine {

// Describes how an Animator combines the clips of a model: parameters, layers, blended states and transitions.
// Format:
//     { "parameters": { "IsMove": false, "SkillTrigger": "trigger" },
//       "layers": [ { "start": "Idle", "fade": 0.15,
//         "states": { "Run": { "clip": "Run", "speed": "MoveRoleSpeed" },
//                     "Aim": { "blend": ["AttackMoveSpeedX", "AttackMoveSpeedY"],
//                              "clips": { "AimF": [0, 1], "AimL": [-1, 0] } } },
//         "transitions": { "Idle > Run": "IsMove & !IsDead", "* > Die": "IsDead",
//                          "Skill > Idle": "SkillEnd | end" } },
//       { "from": "Bip001 Spine", … } ] }
struct Controller {
    struct Parameter {
        engine::Name Name;
        float Value = 0;
        bool IsTrigger = false;
    };
    struct BlendedClip {
        Name Clip;
        float X = 0, Y = 0;
    };
    struct State {
        engine::Name Name, Speed; // `Speed`: parameter that multiplies the playback speed
        engine::Name X, Y;        // parameters that control the blend; Y empty: only X
        std::vector<BlendedClip> Clips;
    };
    struct Condition {
        enum class Test { IsSet, IsNot, IsAbove, IsBelow, IsAtEnd } Kind = Test::IsSet;
        Name Parameter;
        float Value = 0;
    };
    struct Transition {
        Name From, To;                     // From empty: from any state
        std::vector<Condition> Conditions; // all conditions must be true
    };
    struct Layer {
        std::string RootBone; // the layer moves this bone and all below it; empty: all bones
        Name Start;           // empty: the layer has no effect until a state is played
        float Fade = 0.15f;
        std::vector<State> States;
        std::vector<Transition> Transitions;
    };
    std::vector<Parameter> Parameters;
    std::vector<Layer> Layers;

    static std::shared_ptr<Controller> Read(const std::string& name, std::string_view bytes);
};

}
