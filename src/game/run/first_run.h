#pragma once

namespace game {

void PrepareInitData(); // what a new player begins with, once

}
