#pragma once

namespace game {

void AimGun(); // call in each frame of a battle with the machine gun: aims at the nearest enemy and fires

}
