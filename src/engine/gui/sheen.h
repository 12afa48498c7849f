#pragma once

namespace engine {

// The light that passes over marked buttons. It sets out anew when a form opens, so that each form shimmers soon.
struct Sheen {
    double Since = 0; // real seconds
};

}
