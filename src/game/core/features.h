#pragma once

namespace game {

void StartFeatures();               // all, in their order; those that began earlier are left as they are
bool AreFeaturesStarted();          // since this run began
void TickFeatures(bool isInBattle); // a second of real time has passed

}
