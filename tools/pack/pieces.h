#pragma once
#include "pack/shape.h"

#include <string>
#include <string_view>
#include <vector>

namespace pack {

// A rectangle on the ground that blocks figures, in metres.
struct Block {
    Vec2 Low, High;
    float Height;
};

// A piece of scenery, such as a house or a street. Figures walk on its Ground, and cannot enter its Blocks.
struct Piece {
    const char* Name;
    Vec2 Ground; // half the size of the walkable area
    std::vector<Block> Blocks;
    void (*Draw)(Shape& shape, Dice& dice); // the dice vary colours and details
    Vec3 Lamp;                              // position of its light; 0, 0, 0: no light
    bool IsThin = false;                    // too thin to hide figures
    bool IsNeon = false;                    // its light is green and flickers at night
    float Height = 0;                       // of the walkable area
    // Draws its rooms, which are visible while the piece is transparent. null: no rooms.
    void (*DrawInside)(Shape& shape, Dice& dice) = nullptr;
};

const Piece* FindPiece(std::string_view name);
const std::vector<Piece>& AllPieces();

}
