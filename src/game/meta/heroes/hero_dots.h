#pragma once
#include "engine/base/scope.h"

namespace engine {
class Widget;
}

namespace game {

enum class RedTagTypeEnum;

// True if a hero in one of the teams has this red dot.
bool GetHasRoleUp(RedTagTypeEnum check);

// Connects the marker to one of the hero's red dots, until the scope ends or the marker is bound again.
void BindHeroDot(engine::Scope& scope, int roleId, RedTagTypeEnum kind, engine::Widget& marker);

}
