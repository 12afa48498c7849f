#pragma once
#include "engine/base/fields.h"

// Values of table cells that consist of four numbers.
namespace engine {

struct ByteColor { // text of the cell: 255,128,0,255; empty cell: all four values are 0
    uint8_t R = 0, G = 0, B = 0, A = 0;
    bool operator==(const ByteColor&) const = default;
    void Serialize(Archive& a);
};

struct Rect {
    float X = 0, Y = 0, Width = 0, Height = 0;
    bool operator==(const Rect&) const = default;
    void Serialize(Archive& a) { a.Floats({&X, 4}); }
};

}
