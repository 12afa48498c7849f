#pragma once
#include "pack/figures.h"
#include "pack/job.h"
#include "pack/sheet.h"
#include "pack/suggest_name.h"

#include <span>

namespace pack {

enum class PortraitView { Head, Bust, FullBody };

// Draws a figure on a transparent background, lit from the upper left. heldModels: the things in its right and left
// hand.
Picture DrawPortrait(const engine::ModelData& figure, const std::string& clip,
                     std::span<const engine::ModelData> heldModels, PortraitView view, int width, int height);

// Adds the portraits of heroes, monsters and weapons, except those in `pictures` that were drawn by hand.
void AddPortraits(Job& job, const std::string& package, std::vector<SheetPicture>& pictures);
NameSet PortraitNames(Job& job, const std::string& package);

// Draws all figures side by side as the battle camera sees them, once in colour and once as black shapes.
void DrawAllFigures(Job& job);

}
