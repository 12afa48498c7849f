#pragma once
#include <vector>

namespace game {

class SavedBase;

void StartFeatures();                       // creates all features in the order of their list
void TickFeatures(bool isInLobby);          // called once per second of real time
std::vector<SavedBase*> ArchivedFeatures(); // features whose saves are part of the archive

}
