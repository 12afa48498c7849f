#pragma once
#include "engine/base/scope.h"

namespace engine {
class Widget;
}

namespace game {

enum class RedTagTypeEnum;

bool GetHasRoleUp(RedTagTypeEnum check); // whether this dot is lit for somebody in the teams

// This marker shows one of the hero's red dots, until the scope ends or it is bound to another.
void BindHeroDot(engine::Scope& scope, int roleId, RedTagTypeEnum kind, engine::Widget& marker);

}
