#pragma once
#include <string>

namespace engine {

// A PNG file of these pixels: four bytes each, top row first. Effort 1 is quickest, 9 gives the smallest file.
std::string WritePng(int width, int height, const void* pixels, int effort);

}
