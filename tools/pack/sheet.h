#pragma once
#include "pack/picture.h"

#include <string>
#include <string_view>
#include <vector>

// The interface's pictures, gathered on few large pages.
namespace pack {

struct SheetPicture {
    std::string Name; // as addresses call it: "icon_item_1001"
    Picture Pixels;
    float UnitsWide, UnitsHigh; // as it was drawn; the pixels are finer
};

// An SVG at 1.5 times its viewBox, or a PNG as it is; an error when it is neither.
SheetPicture ReadSheetPicture(const std::string& name, std::string_view bytes);

// What the game loads as Assets/GameMain/UI/PACKAGE.pics. The same pictures give the same bytes.
std::string MakeSheet(std::vector<SheetPicture> pictures);

}
