#pragma once

namespace game {

void AimGun(); // at the rampart, in each frame: holds the gun on whoever is nearest

}
