#pragma once
namespace game {

void FillGuiSources(); // sets the functions that provide texts, figures and effects to the interface

}
