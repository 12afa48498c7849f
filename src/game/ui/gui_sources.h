#pragma once
#include "engine/app/texts.h"

namespace game {

void FillGuiSources();                          // what the interface asks the game for: texts by key, effects by id
void SetGuiLanguage(engine::Language language); // of its pictures

}
