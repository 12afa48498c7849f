#pragma once

namespace engine {

// The light that moves across highlighted buttons. It restarts when a form opens, so that it is soon visible there.
struct Sheen {
    double Since = 0; // real time in seconds when the light last started
};

}
