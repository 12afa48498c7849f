#pragma once
#include "pack/shape.h"

#include <string>
#include <string_view>
#include <vector>

namespace pack {

// What blocks the way, as a rectangle seen from above.
struct Block {
    Vec2 Low, High;
    float Height;
};

// A piece of scenery: it is walked on, blocks, or neither.
struct Piece {
    const char* Name;
    Vec2 Ground; // half the size of what is walked on
    std::vector<Block> Blocks;
    void (*Draw)(Shape& shape, Dice& dice); // the dice give each place its own colours and scratches
    Vec3 Lamp;                              // where it shines; zero: it does not
    bool IsThin = false;                    // nobody can hide behind it
    bool IsNeon = false;                    // its light is green and flickers by night
    float Height = 0;                       // of what is walked on
    // Draws its rooms, seen while the rest is see-through. Null: it has none.
    void (*DrawInside)(Shape& shape, Dice& dice) = nullptr;
};

const Piece* FindPiece(std::string_view name);
const std::vector<Piece>& AllPieces();

}
