#pragma once
#include "pack/figures.h"
#include "pack/job.h"
#include "pack/nearest.h"
#include "pack/sheet.h"

#include <span>

namespace pack {

enum class Cut { Head, Bust, Whole };

// A figure as the light of a street lamp shows it, from the upper left, on nothing. `held`: what lies in its right
// hand, and in its left.
Picture DrawPortrait(const engine::ModelData& figure, const std::string& clip,
                     std::span<const engine::ModelData> held, Cut cut, int width, int height);

// The pictures that code asks for by a hero's or monster's number; those made by hand are there already.
void AddPortraits(Job& job, const std::string& package, std::vector<SheetPicture>& pictures);
NameSet PortraitNames(Job& job, const std::string& package);

// All figures side by side as the battle camera sees them, in colour and as black shapes.
void DrawAllFigures(Job& job);

}
