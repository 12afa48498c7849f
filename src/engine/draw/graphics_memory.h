#pragma once

namespace engine {

int GraphicsMemoryMegabytes(); // memory of the graphics card; 0: unknown or no card

}
