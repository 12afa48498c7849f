#pragma once

namespace engine {

int GraphicsMemoryMegabytes(); // of the card; 0: it does not tell, or there is none

}
