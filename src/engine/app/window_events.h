#pragma once

namespace engine {

class Input;

bool FeedWindowEvents(Input& input); // fingers, mouse, keys; false: the player closed the window

}
