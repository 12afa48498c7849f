#pragma once
#include "engine/base/commands.h"

namespace game {

// Opens several pages in a row and saves each as build/pictures/NAME_….png. The argument is the name: guide, modes or
// return.
int DrawPages(engine::Arguments arguments);

}
