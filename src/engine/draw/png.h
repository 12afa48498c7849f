#pragma once
#include <string>

namespace engine {

// Returns a PNG file. `pixels` has four bytes per pixel, top row first. `effort` 1: fastest, 9: smallest file.
std::string WritePng(int width, int height, const void* pixels, int effort);

}
