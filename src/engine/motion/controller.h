#pragma once
#include "engine/base/name.h"
#include "engine/motion/model.h"

#include <memory>

namespace engine {

// How the clips of a model hang together: parameters, layers, blends and transitions, written as
// { "parameters": { "IsMove": false, "SkillTrigger": "trigger" },
//   "layers": [ { "start": "Idle", "fade": 0.15,
//     "states": { "Run": { "clip": "Run", "speed": "MoveRoleSpeed" },
//                 "Aim": { "blend": ["AttackMoveSpeedX", "AttackMoveSpeedY"], "clips": { "AimF": [0, 1], "AimL": [-1,
//                 0] } } },
//     "transitions": { "Idle > Run": "IsMove & !IsDead", "* > Die": "IsDead", "Skill > Idle": "SkillEnd | end" } },
//   { "from": "Bip001 Spine", … } ] }
struct Controller {
    struct Parameter {
        Name Is;
        float Value = 0;
        bool IsTrigger = false;
    };
    struct Blended {
        Name Clip;
        float X = 0, Y = 0;
    };
    struct State {
        Name Is, Speed; // of the parameter that its speed is multiplied by
        Name X, Y;      // the parameters of the blend
        std::vector<Blended> Clips;
    };
    struct Condition {
        enum class Test { IsSet, IsNot, IsAbove, IsBelow, IsAtEnd } Is = Test::IsSet;
        Name Parameter;
        float Value = 0;
    };
    struct Transition {
        Name From, To;               // no From: from each
        std::vector<Condition> When; // all of them
    };
    struct Layer {
        std::string From; // the bone from which on it counts; empty: the whole body
        Name Start;       // none: the layer is silent until something is played
        float Fade = 0.15f;
        std::vector<State> States;
        std::vector<Transition> Transitions;
    };
    std::vector<Parameter> Parameters;
    std::vector<Layer> Layers;

    static std::shared_ptr<Controller> Read(const std::string& name, std::string_view bytes);
};

}
