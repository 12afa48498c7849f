#pragma once

namespace game {

void StartFeatures();              // all, in their order
void TickFeatures(bool isInLobby); // a second of real time has passed

}
