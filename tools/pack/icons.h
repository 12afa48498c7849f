#pragma once
#include "pack/job.h"
#include "pack/sheet.h"

namespace pack {

// Pictures of rows that nobody has drawn, put together from ui/signs/ as ui/icons.tsv says.
void AddIcons(Job& job, const std::string& package, std::vector<SheetPicture>& pictures);

}
