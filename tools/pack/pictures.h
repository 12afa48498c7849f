#pragma once
#include "pack/job.h"
#include "pack/sheet.h"
#include "pack/suggest_name.h"

namespace pack {

// Returns all pictures of an interface package: drawn by hand, portraits of figures, and icons made from ui/signs/.
std::vector<SheetPicture> PicturesOf(Job& job, const std::string& package);

// Returns the names of a package's templates and pictures, except icons made from ui/signs/. Draws nothing.
NameSet PictureNames(Job& job, const std::string& package);

// Draws everything that players can collect on one sheet: one row for each hero, then items, relics and all else.
void DrawAllPictures(Job& job);

}
