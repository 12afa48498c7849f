#pragma once
#include "pack/job.h"
#include "pack/nearest.h"
#include "pack/sheet.h"

namespace pack {

// All pictures of a package of the interface: drawn by hand, from figures, or put together from signs.
std::vector<SheetPicture> PicturesOf(Job& job, const std::string& package);

// Their names without drawing them, but for those made of signs; and whatever the package shows by a name.
NameSet PictureNames(Job& job, const std::string& package);

// Whatever players collect, on one sheet: a row for each hero with his weapon and skills, then all else.
void DrawAllPictures(Job& job);

}
