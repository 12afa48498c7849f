#pragma once
#include "pack/job.h"
#include "pack/sheet.h"

namespace pack {

// Adds icons for table rows that have no drawing. ui/icons.tsv describes how they are made from ui/signs/.
void AddIcons(Job& job, const std::string& package, std::vector<SheetPicture>& pictures);

}
