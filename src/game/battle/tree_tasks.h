#pragma once
#include "engine/trees/movement.h"
#include "engine/trees/tasks.h"
#include "game/battle/actors/targetable_object.h"
#include "game/core/engine_names.h"

// Names and functions that all files with behaviour-tree tasks of fighters need.
namespace game {

using engine::Action;
using engine::Condition;
using engine::SceneObject;
using engine::Shared;
using engine::Status;

using Target = Ref<SceneObject>;
using Targets = std::vector<Target>;

inline TargetableObject* FighterOf(const Target& target)
{
    return target ? target->Get<TargetableObject>() : nullptr;
}

}
