#pragma once

namespace game {

void PrepareInitData(); // gives a new player the first heroes and items; does nothing at later starts

}
