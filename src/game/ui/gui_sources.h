#pragma once
namespace game {

void FillGuiSources(); // what the interface asks the game for: texts by key, effects by id

}
