#pragma once
#include <vector>

namespace game {

class SavedBase;

void StartFeatures();                       // all, in their order
void TickFeatures(bool isInLobby);          // a second of real time has passed
std::vector<SavedBase*> ArchivedFeatures(); // whose saves the archive holds

}
