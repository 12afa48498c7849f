#pragma once
#include "pack/picture.h"

#include <string>
#include <string_view>
#include <vector>

// Collects the pictures of the user interface on a few large pages.
namespace pack {

struct SheetPicture {
    std::string Name; // name of the picture, for example "icon_item_1001"
    Picture Image;
    float UnitsWide, UnitsHigh; // size in the interface; there are 1.5 pixels per unit
};

// Reads an SVG at 1.5 times the size of its viewBox, or a PNG at its own size. Throws if it is neither.
SheetPicture ReadSheetPicture(const std::string& name, std::string_view bytes);

// Returns the bytes of Assets/GameMain/UI/PACKAGE.pics. The same pictures always give the same bytes.
std::string MakeSheet(std::vector<SheetPicture> pictures);

}
